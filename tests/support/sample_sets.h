/*
 * Fills one ImageSets from numbered names and short lists written by hand, without reading a file.
 * Numbers start at 1, so the entry at index 2 of a numbered set carries the number 3. Some lists
 * are copies of others, and therefore have to be filled after them. The result is returned by
 * value, so a test may change its own.
 */
#pragma once

#include <string>

#include "rules/image_sets.h"

namespace ravoz::test {

// Picture sets whose names tell the set and the value: "group3", "shape2". They are as long as
// those of the content.
inline ImageSets sampleSets() {
    ImageSets sets;
    // Appends and never clears: a set filled twice would hold both runs of names.
    auto fill = [](std::vector<std::string>& set, const std::string& name, int count) {
        for (int n = 1; n <= count; ++n) set.push_back(name + std::to_string(n));
    };
    fill(sets.firstImageSet, "number", 100);
    fill(sets.secondImageSet, "group", 10);
    fill(sets.thirdImageSet, "otherGroup", 10);
    fill(sets.fourthImageSet, "thirdGroup", 10);
    fill(sets.fifthImageSet, "dots", 10);
    fill(sets.sixthImageSet, "dotsCard", 10);
    fill(sets.dotImages, "dotStrip", 10);
    fill(sets.pictureSet, "picture", 12);
    fill(sets.singularNumbersSet, "singular", 20);
    fill(sets.pluralNumbersSet, "plural", 20);
    fill(sets.firstShapeSet, "shape", 10);
    fill(sets.firstShapeSetPlural, "shapes", 10);
    fill(sets.secondShapeSet, "shapeItem", 10);
    fill(sets.thirdShapeSet, "otherShapeItem", 10);
    fill(sets.firstColorSet, "colour", 8);
    fill(sets.secondColorSet, "colourItem", 8);
    fill(sets.thirdColorSet, "otherColourItem", 8);
    fill(sets.fourthColorSet, "colourWord", 8);
    // Here the two numbers add up to 3 at most. In the subtractions the larger one stands first.
    sets.additionEquations3 = {{1, 1}, {1, 2}, {2, 1}};
    sets.subtractionEquations3 = {{2, 1}, {3, 1}, {3, 2}};
    sets.additionEquations5 = {{1, 1}, {1, 2}, {2, 1}, {1, 3}, {2, 2},
                               {3, 1}, {1, 4}, {2, 3}, {3, 2}, {4, 1}};
    // The last pair, 5 and 5, is the only one that leaves 0.
    sets.subtractionEquations5 = {{2, 1}, {3, 1}, {3, 2}, {4, 1}, {4, 2}, {4, 3},
                                  {5, 1}, {5, 2}, {5, 3}, {5, 4}, {5, 5}};
    // Copies, so the addition lists must be complete by now.
    sets.oneToThreeEquations = sets.additionEquations3;
    sets.oneToFiveEquations = sets.additionEquations5;
    // Sums from 3 to 5: the pair 1 and 1 is left out, as it makes 2.
    sets.threeToFiveEquations = {{1, 2}, {2, 1}, {1, 3}, {2, 2}, {3, 1},
                                 {1, 4}, {2, 3}, {3, 2}, {4, 1}};

    fill(sets.howManyImageList, "thing", 7);
    fill(sets.howManyGroupList, "setOf", 6);
    sets.howManyApplesList = {"apples", "bananas"};
    fill(sets.howManyAreList, "coloured", 9);
    // The same names as in the list before, so "coloured1" to "coloured9" are in both and only 10
    // to 12 are new.
    fill(sets.howManyAreListAlt, "coloured", 12);
    sets.howManyAreCategories = {"blue", "red", "green", "circles", "squares", "stars"};
    sets.howManyAreCategoriesAlt = {"blue",    "red",     "green", "yellow",
                                    "circles", "squares", "stars"};
    sets.howManyAreCategoriesAlt2 = {"blue", "red", "circles", "squares", "stars"};
    for (int n = 1; n <= 26; ++n) {
        const std::string number = std::to_string(n);
        // In each fifth pair "-" stands in the second place: "odd4" goes with "odd4b", but "odd5"
        // with "-".
        sets.whichDifferentHSets.push_back(
            {"odd" + number, n % 5 == 0 ? "-" : "odd" + number + "b"});
        // The sets of equal things end at 12, while the odd ones go on to 26.
        if (n > 12) continue;
        // Even numbers get "-": "same3" goes with "same3b", "same4" with "-". Pictures and cards
        // get equal pairs.
        const std::string second = n % 2 == 0 ? "-" : "same" + number + "b";
        sets.whichSameSets.image.push_back({"same" + number, second});
        sets.whichSameSets.card.push_back({"same" + number, second});
    }
    // The second entry is uneven, two words against four.
    sets.whichDifferentCSets = {{{"cat", "dog", "owl", "pig"}, {"bus", "car", "boat", "train"}},
                                {{"hat", "sock"}, {"one", "two", "three", "four"}}};
    fill(sets.biggerSmaller, "size", 8);
    for (int n = 1; n <= 8; ++n) {
        const std::string name = "pattern" + std::to_string(n);
        sets.sequenceImageList.push_back({name, 100, 100, name, name + "Card"});
    }
    sets.sentenceImages = {{"cookie", "carrot"}, {"ball", "baby"}};
    for (int n = 1; n <= 20; ++n) {
        ImageSets::PictureLayout layout{50, 0.8, {}};
        // Up to 10, a layout has as many places as its number: 3 gives (0, 6), (50, 6) and (100,
        // 6). From 11 on the list of places stays empty.
        for (int i = 0; i < n && n <= 10; ++i) layout.places.push_back({50.0 * i, n * 2.0});
        sets.howManyPositions.push_back(layout);
        sets.sentencePositions.push_back(layout);
        if (n <= 10) sets.howManyGroupPositions.push_back(layout);
    }
    for (int n = 1; n <= 4; ++n) {
        std::vector<std::string> set;
        // Names carry both numbers, as in "sentence2card4".
        fill(set, "sentence" + std::to_string(n) + "card", 4);
        sets.additionSentences.push_back(set);
    }
    fill(sets.whatAnimalSoundList, "animal", 10);
    fill(sets.whatAnimalSoundWords, "call", 10);
    for (auto* buckets : {&sets.wordProblemsAddition, &sets.wordProblemsSubtraction})
        for (auto* bucket : {&buckets->num10, &buckets->num25, &buckets->num50, &buckets->num100,
                             &buckets->num1000})
            *bucket = {1, 2};
    // One problem comes in two parts and the other in a single one, so both shapes occur.
    sets.wordProblems.addition = {{"firstNum and", "secondNum more"},
                                  {"firstNum, secondNum, all?"}};
    sets.wordProblems.subtraction = {{"secondNum gone", "of firstNum"},
                                     {"firstNum less secondNum"}};
    return sets;
}

}  // namespace ravoz::test

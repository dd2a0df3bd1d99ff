#pragma once

#include <map>
#include <string>
#include <vector>

#include "geometry/geometry.h"

namespace ravoz {

// The keys of pictures and their spoken names from which the games deal. Entry n - 1 of a value
// set belongs to the number n; entry s - 1 of a shape or colour set to shape or colour s.
// Filled by the content when the program starts, then only read.
struct ImageSets {
    struct VariantPair {
        std::string first, second;  // a second key "-": the first picture mirrored
    };
    struct SequenceItem {
        std::string image;
        double w = 0, h = 0;
        std::string vo;    // its spoken name
        std::string card;  // its picture on an answer card
    };
    struct PictureLayout {
        double step = 50, scale = 1;
        std::vector<Vec2> places;  // of scattered pictures
    };
    struct Pair {
        int a = 0, b = 0;
        bool operator==(const Pair&) const = default;
    };
    struct WordProblemBuckets {
        std::vector<int> num10, num25, num50, num100, num1000;  // problems, counted from 1
    };

    std::vector<std::string> firstImageSet, secondImageSet, thirdImageSet, fourthImageSet,
        fifthImageSet, sixthImageSet, dotImages, pictureSet;
    std::vector<std::string> singularNumbersSet, pluralNumbersSet;  // "one", "ones"
    std::vector<std::string> altFirstImageSet;  // flat digits; entry d belongs to the digit d

    std::vector<std::string> firstShapeSet, secondShapeSet, thirdShapeSet, firstShapeSetPlural;
    std::vector<std::string> firstColorSet, secondColorSet, thirdColorSet, fourthColorSet;

    std::vector<std::string> howManyImageList, howManyGroupList, howManyApplesList;
    std::vector<std::string> howManyAreList, howManyAreListAlt;
    std::vector<std::string> howManyAreCategories, howManyAreCategoriesAlt,
        howManyAreCategoriesAlt2;

    struct SameSets {
        std::vector<VariantPair> image, card;  // indexed alike
    } whichSameSets;
    std::vector<VariantPair> whichDifferentHSets;
    std::vector<std::vector<std::vector<std::string>>> whichDifferentCSets;  // category, set, key
    std::map<std::string, std::string> pictureColors;  // of the pictures in these sets
    std::vector<std::string> biggerSmaller;
    std::vector<SequenceItem> sequenceImageList;
    std::vector<VariantPair> sentenceImages;
    std::vector<PictureLayout> sentencePositions;
    std::vector<std::vector<std::string>> additionSentences;
    std::vector<std::string> whatAnimalSoundList;
    std::vector<std::string> whatAnimalSoundWords;  // what each of them says

    std::vector<PictureLayout> howManyPositions, howManyGroupPositions;

    std::vector<Pair> oneToThreeEquations, threeToFiveEquations, oneToFiveEquations;
    std::vector<Pair> additionEquations3, additionEquations5, subtractionEquations3,
        subtractionEquations5;

    WordProblemBuckets wordProblemsAddition, wordProblemsSubtraction;
    // The lines of a story; "firstNum" and "secondNum" stand for its numbers.
    using WordProblem = std::vector<std::string>;
    struct WordProblems {
        std::vector<WordProblem> addition, subtraction;
    } wordProblems;
};

// What belongs to the number or id `value` in one of these sets; null when it has no entry.
inline const std::string* entry(const std::vector<std::string>& set, int value) {
    return value >= 1 && value <= std::ssize(set) ? &set[std::size_t(value) - 1] : nullptr;
}

}  // namespace ravoz

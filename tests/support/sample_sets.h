#pragma once

#include <string>

#include "rules/image_sets.h"

namespace ravoz::test {

// Picture sets whose names tell the set and the value: "group3", "shape2". They are as long as
// those of the content.
inline ImageSets sampleSets() {
    ImageSets sets;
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
    sets.additionEquations3 = {{1, 1}, {1, 2}, {2, 1}};
    sets.subtractionEquations3 = {{2, 1}, {3, 1}, {3, 2}};
    sets.additionEquations5 = {{1, 1}, {1, 2}, {2, 1}, {1, 3}, {2, 2},
                               {3, 1}, {1, 4}, {2, 3}, {3, 2}, {4, 1}};
    sets.subtractionEquations5 = {{2, 1}, {3, 1}, {3, 2}, {4, 1}, {4, 2}, {4, 3},
                                  {5, 1}, {5, 2}, {5, 3}, {5, 4}, {5, 5}};
    sets.oneToThreeEquations = sets.additionEquations3;
    sets.oneToFiveEquations = sets.additionEquations5;
    sets.threeToFiveEquations = {{1, 2}, {2, 1}, {1, 3}, {2, 2}, {3, 1},
                                 {1, 4}, {2, 3}, {3, 2}, {4, 1}};
    return sets;
}

}  // namespace ravoz::test

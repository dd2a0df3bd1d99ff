#pragma once

#include <string>
#include <vector>

#include "geometry/geometry.h"
#include "rules/rng.h"

namespace ravoz {

// A picture that is cut into pieces and put together again, or moved whole to its outline.
struct PuzzleSet {
    std::string image;  // "Egg": "Images/puzzleEgg.png", and its outline "Images/slotEgg.png"
    std::vector<std::string> voices;  // its name, one word after the other: "orange", "ballVO"
    Size size, slot;
    std::vector<int> maskSet;       // the ways to cut it
    int id = 0;                     // its row in the table of where the hand points
    double puzzleOffsetY = 0;       // from the puzzle's usual place
    double puzzleSlotsScale = 0.4;  // in the game that moves whole shapes to their outlines

    std::string file() const { return "Images/puzzle" + image + ".png"; }
    std::string slotFile() const { return "Images/slot" + image + ".png"; }
};

// The pictures of a pack's jigsaws and slot games.
struct PuzzleSets {
    std::vector<PuzzleSet> objectSets, colorSets, shapeSets;
    std::vector<PuzzleSet> puzzleNumberPictures;  // from 0 on; not all have an outline and cuts
    bool shapesInOrder = false;                   // levels name the shapes by their places

    // Every level shows them in an order of its own.
    void shuffle(Rng& rng) {
        rng.shuffle(objectSets);
        rng.shuffle(colorSets);
        if (!shapesInOrder) rng.shuffle(shapeSets);
    }
};

}  // namespace ravoz

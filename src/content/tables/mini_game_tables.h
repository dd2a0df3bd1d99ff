#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/content_file.h"
#include "content/tables/level_details.h"
#include "rules/draw.h"
#include "rules/minigames/counting.h"
#include "rules/minigames/puzzle_set.h"
#include "rules/minigames/touch_number.h"

namespace ravoz {

// A thing to count, by touch or into the basket.
struct CountingItem {
    std::string id;            // the picture
    int numColors = 1;         // above 1 there are so many pictures of it: "pepper1", "pepper2"
    std::string name, plural;  // as they are written
    std::string pluralVO;
    Size size;
    Vec2 number;              // where its number stands, in shares of its size from its middle
    AnimationInfo animation;  // how it leaves, with both sounds

    Noun noun() const { return {name, plural, pluralVO}; }
    // The file of its picture. As `turn` grows, the colours come in turn.
    std::string picture(int turn) const;
};

// What the things of the bubble game float in.
struct BubbleOption {
    Container kind = Container::bubble;
    std::string id;  // the picture
    int numColors = 1;
    Size size;
    Vec2 offset;             // of the picture from the middle of the things
    double thingsLower = 0;  // than their layout says

    std::string picture(int turn) const;
};

// A thing in them. One without a sound leaves with any of the rewards.
struct BubbleImageOption {
    CountingItem item;
    double digit = 50;    // the size of the digits that count it
    bool square = false;  // it fills the corners of its picture, and needs more room
};

struct ColorfulNumber {
    Size size;
    double tScale = 1, cScale = 1;  // alone; among others
};

// What the mini-games of a pack are played with. Lists start at 0 here.
struct MiniGameTables : PuzzleSets {
    std::vector<CountingItem> countingImageOptions, basketItemOptions;
    std::vector<TouchNumberStep> touchTheNumberOptions;
    std::vector<ColorfulNumber> colorfulNumbers;  // from 1 on
    std::vector<BubbleOption> game3BubbleOptions;
    std::vector<BubbleImageOption> game3ImageOptions;
    std::vector<std::string> randomRewardSounds;
    NamedMedia named;  // by the lists

    // Every level shows all of them in an order of its own.
    void shuffle(Rng& rng) {
        PuzzleSets::shuffle(rng);
        rng.shuffle(countingImageOptions);
        rng.shuffle(basketItemOptions);
        rng.shuffle(game3ImageOptions);
    }

    NumberPlan numberPlan() const { return {touchTheNumberOptions, int(colorfulNumbers.size())}; }
};

// The shared tables, with the lists that a pack has of its own in the folder `packFolder`.
MiniGameTables readMiniGameTables(const std::filesystem::path& contentFolder,
                                  std::string_view packFolder, Mistakes& mistakes);

}  // namespace ravoz

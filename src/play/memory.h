#pragma once

#include "content/tables/mini_game_tables.h"
#include "rules/equations/equation_deal.h"
#include "rules/instruction.h"
#include "rules/matching/match_memory.h"
#include "rules/questions/question_memory.h"
#include "rules/traits.h"

#include <any>
#include <map>
#include <memory>
#include <optional>
#include <typeindex>
#include <utility>
#include <vector>

namespace ravoz {

// Every mini-game writes down in a record of its own what it remembers, and finds it here by its
// type: `stage.runMemory.of<BasketMemory>()`. A record is made when it is first asked for.
class OwnMemories {
public:
    template <class Memory>
    Memory& of() {
        std::any& kept = kept_[typeid(Memory)];
        return kept.has_value() ? std::any_cast<Memory&>(kept) : kept.emplace<Memory>();
    }

private:
    std::map<std::type_index, std::any> kept_;
};

// What the games remember from the start of the program to its end, so that they ask something new.
// Owned by the play scene.
struct RunMemory : OwnMemories {
    QuestionMemory questions;
    MatchMemory matching;
    EquationMemory equations;
    InstructionMemory instructions;
    std::size_t currentImage = 0;  // the next thing to count, by touch and into the basket

    // The next of `kinds`, which are shuffled whenever their turn begins anew.
    const CountingItem& nextImage(std::vector<CountingItem>& kinds, Rng& rng) {
        if (currentImage >= kinds.size()) currentImage = 0;
        if (currentImage == 0) rng.shuffle(kinds);
        return kinds[currentImage++];
    }

    void startLevel(const PackTraits& traits) {
        questions.startLevel(traits.questions);
        matching.startLevel(traits.cards);
        equations.startLevel(traits.cards);
    }
};

class BoardView;

// The same for one level, with what its mini-games are played with. A new one for every level.
struct LevelMemory : OwnMemories {
    LevelMemory(MiniGameTables lists, Rng& rng) : tables(std::move(lists)) { tables.shuffle(rng); }

    int gamesWon = 0;
    std::shared_ptr<BoardView> board;  // that the next question asks about, too
    MiniGameTables tables;             // the jigsaws in this level's order
    int currentObjectSet = 0;          // the next jigsaw
    // Numbers put together, put into place, and counted, in the basket and by touch.
    Resting<int> usedPuzzleNums, usedSlotPuzzleNums, prevBasketItems, prevNumImagesOne;
    // The long instruction is heard until the first such game has been won.
    bool isPutNumOrderFirstPlay = true, isPutNumTogetherFirstPlay = true;
    std::optional<int> teachAgain;  // the row of the plan that a wrong answer has called for
};

}  // namespace ravoz

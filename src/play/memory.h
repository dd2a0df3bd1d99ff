#pragma once

#include "content/tables/mini_game_tables.h"
#include "rules/equations/equation_deal.h"
#include "rules/instruction.h"
#include "rules/matching/match_memory.h"
#include "rules/questions/question_memory.h"
#include "rules/traits.h"

#include <algorithm>
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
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

    // What is counted next, by touch, into the basket or in bubbles: the first of the kinds that
    // have rested longest.
    template <class Kind, class Item = std::identity>
    const Kind& nextImage(const std::vector<Kind>& kinds, Item item = {}) {
        const auto turn = [&](const Kind& kind) -> int& {
            return counted_[std::invoke(item, kind).id];
        };
        const Kind& next = *std::ranges::min_element(kinds, {}, turn);
        turn(next) = ++currentImage_;
        return next;
    }

    void startLevel(const PackTraits& traits) {
        questions.startLevel(traits.questions);
        matching.startLevel(traits.cards);
        equations.startLevel(traits.cards);
        instructions.startLevel();
    }

private:
    int currentImage_ = 0;
    std::map<std::string, int> counted_;  // the last turn of each kind
};

class BoardView;

// The same for one level, with what its mini-games are played with. A new one for every level.
struct LevelMemory : OwnMemories {
    LevelMemory(MiniGameTables lists, Rng& rng) : tables(std::move(lists)) { tables.shuffle(rng); }

    int gamesWon = 0;
    std::shared_ptr<BoardView> board;  // that the next question asks about, too
    MiniGameTables tables;             // in this level's order
    // The long instruction is heard until the first such game has been won.
    bool isPutNumOrderFirstPlay = true, isPutNumTogetherFirstPlay = true;
};

}  // namespace ravoz

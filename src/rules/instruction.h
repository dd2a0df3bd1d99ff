#pragma once

#include <vector>

#include "rules/equations/equation.h"
#include "rules/game_entry.h"
#include "rules/lines.h"
#include "rules/rng.h"
#include "rules/speech.h"
#include "rules/traits.h"

namespace ravoz {

struct MatchPrompt;

// What a game says when it starts and when the child asks to hear it again. Some sentences exist
// in several recordings; `turns` says which one is heard.
struct Instruction {
    enum class Turns {
        None,      // there is only one
        Equation,  // in turn from equation to equation of a kind; a replay gives the first
        Row,       // in turn from row to row that asks the same; a replay gives the first
        Odd,       // in turn, replays too
        Random,
    };
    std::vector<Speech> ways;  // empty: nothing is said
    Turns turns = Turns::None;

    Instruction() = default;
    Instruction(Speech speech) : ways{std::move(speech)} {}  // NOLINT: the usual case
    Instruction(std::vector<Speech> all, Turns order) : ways(std::move(all)), turns(order) {}
};

// Which recordings come next. One for the run, owned by the game.
struct InstructionMemory {
    int equation = 0, row = 0, odd = 0;
    Speech lastEquation, lastRow;  // the first way of the last instruction

    void startLevel() { equation = 0; }
    void levelWon() { equation = row = 0; }
};

// The clips to play now, with the time of each from the start.
Speech composeInstruction(const Instruction& instruction, bool replay, InstructionMemory& memory,
                          Rng& rng);

// `remote`: the game is played with a remote or a controller, which picks where fingers touch.
Instruction matchingInstruction(const GameEntry& record, const PackTraits& traits,
                                const MatchPrompt* asked, bool remote);
Instruction equationInstruction(const Equation& equation, const QuestionTraits& traits);
Lines equationLines(const GameEntry& record, const Equation& equation);

}  // namespace ravoz

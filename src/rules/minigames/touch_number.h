#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "rules/dealt.h"
#include "rules/draw.h"
#include "rules/game_entry.h"
#include "rules/minigames/prompt.h"

namespace ravoz {

// A row of the plan by which numbers are taught.
struct TouchNumberStep {
    enum class Mode {
        Teach,        // the number is shown and named
        TeachChoose,  // then the child touches it
        Choose,       // the child finds it among others
    } mode = Mode::Choose;
    std::vector<std::optional<int>> numbers;  // asked for in turn; empty: any
    Range numChoices{1, 1};
    std::optional<Range> choicesRange;  // of the others; absent: near the asked number
    bool randomOrder = false;
    bool single = false;  // a lone "any" is never followed by a second number
};

// A pack's plan, whose rows count from 1, and the numbers that it has pictures of. No row has
// a fault.
struct NumberPlan {
    std::span<const TouchNumberStep> rows;
    int highest = 10;

    bool has(int row) const { return row >= 1 && row <= std::ssize(rows); }
    const TouchNumberStep& operator[](int row) const { return rows[std::size_t(row - 1)]; }
};

// Why a row cannot be played with the numbers up to `highest`; nothing when it can.
std::optional<Unplayable> faultOf(const TouchNumberStep& step, int highest);

// The numbers that were last drawn to be asked first and second. One for the run.
struct AskedNumbers {
    std::optional<int> prevnumberCount, prevSecondGameCount;
};

// How far a level has come in the plan. A new one for every level.
struct PlanProgress {
    std::optional<int> teachAgain;  // the row that a wrong answer has called for
    int game2PrevMode = 0;          // the row of that answer
    // How often the last row but one has come up, and the last.
    int game2LoopingOne = 0, game2LoopingTwo = 0;
};

// One row of the plan, dealt.
struct NumberTurn {
    int row = 1;
    TouchNumberStep::Mode mode = TouchNumberStep::Mode::Choose;
    bool repeat = false;     // of a number that was missed: it is taught, and then touched
    std::vector<int> asked;  // one or two, in turn
    std::vector<int> shown;  // by their places
    bool mixed = false;      // not in their order
    bool canYou = false;     // the child is asked, not told

    bool teaches() const { return mode != TouchNumberStep::Mode::Choose; }
    bool takesTouch() const { return mode != TouchNumberStep::Mode::Teach || repeat; }
};

// One of the rows that the record names, or the row that teaches what was missed.
Dealt<NumberTurn> dealNumberTurn(const GameEntry& record, NumberPlan plan,
                                 const PlanProgress& progress, AskedNumbers& memory, Rng& rng);

// A turn while it is played. It keeps the level's progress, and belongs to the game on screen.
class NumberRound {
public:
    struct Lends {
        NumberPlan plan;
        PlanProgress& progress;
        AskedNumbers& memory;
        bool wrongTeaches = true;
    };
    NumberRound(NumberTurn turn, Lends lends);

    enum class Verdict {
        tryAgain,  // wrong, and nothing changes
        missed,    // wrong: the turn is over, and the next one teaches the asked number
        another,   // right, and a second number is asked for
        done,      // right, and the turn is over
    };
    Verdict touch(int number);

    const NumberTurn& turn() const { return turn_; }
    int asked() const { return turn_.asked[found_]; }
    // When it is done: no praise is said before a row that teaches, nor at the end of the plan.
    bool praised() const;

private:
    int rowAfterChoice();

    const NumberTurn turn_;
    Lends lends_;
    std::size_t found_ = 0;
    int rowLeft_ = 0;
};

enum class Asking { plainly, canYou, now };
// `word` is the number as it is written; `pick` says so instead of "touch".
Prompt askForNumber(int number, const std::string& word, Asking how, bool pick);

// "This is a seven."
Speech nameNumber(int number);

}  // namespace ravoz

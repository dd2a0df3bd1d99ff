#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "rules/calculation.h"
#include "rules/draw.h"
#include "rules/game_type.h"
#include "rules/game_words.h"
#include "rules/lines.h"
#include "rules/questions/question_kind.h"

namespace ravoz {

// A setting that is either a number or says how to draw it.
class NumberOrWord {
public:
    NumberOrWord() = default;
    NumberOrWord(int number) : number_(number) {}  // NOLINT: a plain number is the usual value
    NumberOrWord(Drawn drawn) : drawn_(drawn) {}   // NOLINT

    bool isNumber() const { return number_.has_value(); }
    bool is(Drawn drawn) const { return !number_ && drawn_ == drawn; }
    int number() const { return number_.value(); }
    const std::optional<int>& maybe() const { return number_; }

    bool operator==(const NumberOrWord&) const = default;

private:
    std::optional<int> number_;
    Drawn drawn_ = Drawn::Random;
};

struct Tint {
    double red = 1, green = 1, blue = 1;
    bool operator==(const Tint&) const = default;
};

// The written instruction above a game. An empty `line1` lets the game write its own.
struct QuestionOptions {
    std::string line1, line2;
    double scale = 1;
    double offsetY = 0;

    Lines lines(Lines ofGame = {}) const { return line1.empty() ? ofGame : Lines{line1, line2}; }
};

// Size and place of what stands on the message band.
struct EquationGroupOptions {
    double scale = 1;
    double offsetY = 0;
};

// The game's cards and its range of numbers, both ends included.
struct CardOptions {
    double scale = 1;
    double offsetX = 0, offsetY = 0;
    int startRange = 1, endRange = 10;
    std::optional<int> answerRange;  // how far wrong answers lie from the right one
    Regroup regroup{};               // whether sums make new tens, and differences open one
    CardKind category{};
    int rotation = 0;  // 90 turns the answer cards
    std::optional<double> spacing, vSpacing;
    int numStartRange = 1, numEndRange = 10;     // numbers on the items of the rule baskets
    int numCorrectMin = 0, numCorrectMax = 0;    // how many of them fit the rule; 0 and 0: all
    int groupStartRange = 1, groupEndRange = 1;  // how many containers of a bubble game

    Range range() const { return {startRange, endRange}; }
};

struct MatchingOptions {
    PairKind pairs{};
    bool faceUp = false;  // else a memory game
    int layout = 1;
    bool numRandom = true;
    std::optional<Sign> symbol;  // of equations; absent: plus or minus
    bool classic = true;
};

struct EquationsOptions {
    std::optional<Sign> sign = Sign::Plus;  // absent: plus or minus
    bool choiceOneBlank = false, choiceTwoBlank = false;
    bool answerBlank = false;
    int numChoices = 4;
    bool choicesRandom = true;
    double scale = 1;                          // of a row of three terms
    double dotsOffsetX = 0, dotsOffsetY = 27;  // the dots under the terms, from the band's middle
    std::optional<int> placeMatch;
};

struct CountingOptions {
    int rowNum = 5, columnNum = 2;  // cards across, cards down
    double spacing = 5;
    NumberOrWord startNum;
    int skip = 1;
    int placeMatch = 0;
};

struct SequenceOptions {
    NumberOrWord numItems = 5;
    double itemsScale = 1;
    std::optional<double> itemsSpacing;  // from item to item; absent: as their widths need it
    NumberOrWord blankLocation;
    NumberOrWord numChoices = 4;
    NumberOrWord startNum;
    NumberOrWord skip = 1;
    int skipMin = 1, skipMax = 1;
    bool growing = false;  // by one from step to step
    bool falling = false;
    int patternLength = 2;  // of pictures
    bool doubled = false;   // some of the pattern's pictures come twice
    NumberOrWord placeMatch = 0;
};

struct PuzzleOptions {
    std::string imageSet;              // of the slots; a row of the table in slot_sets.cpp
    std::optional<JigsawOf> pictures;  // absent: a number
    NumberOrWord number;
    std::vector<int> numbers;       // Kindergarten's slot games: the shapes to place
    int minRand = 1, maxRand = 10;  // of numbers, or of colors; 0 and 0: any color
    std::string otherSlot;
    Tint slotColor;
    double slotAlpha = 1;
    std::string bgSlot;
    Tint bgSlotColor;
    double bgSlotAlpha = 1;
    int incorrectChoices = 0;
    int minSlotNum = 0, maxSlotNum = 0;
};

// Options of question games; card-slot and puzzle-slot games read some of them too.
struct QuestionsOptions {
    QuestionKind kind{};
    // What is asked, of what the kind can ask. Absent: drawn.
    std::optional<Sign> sign;  // more or less, add or take away; an equation to judge has any
    std::optional<Rule> rule;  // also of a basket
    std::optional<std::string> thing;  // a picture, or the name of a shape, color or animal
    std::optional<int> total;          // to which cards add up
    enum class Pair : std::uint8_t { FirstLast, MostLeast, GreaterLess, BiggerSmaller };
    Pair pair = Pair::GreaterLess;  // the words of "Which number is"
    bool neverEqual = false;        // two numbers to compare
    bool twoSided = false;          // an equation to judge

    NumberOrWord numAnswers = 1;
    int numChoices = 4;
    bool scattered = true;
    NumberOrWord imageCount;
    NumberOrWord skip = 1;
    int skipMin = 1, skipMax = 1;
    std::optional<int> placeMatch;
    int rowSkip = 1, columnSkip = 10;
    std::optional<bool> showYellow, showGreen;

    bool falling = false;  // numbers in slots

    // card slots
    bool isEquation = false;
    int numExtraChoices = 0;
    int minSlotsNum = 3, maxSlotsNum = 3;
    bool randomOrder = false;

    // runs of the puzzle slots
    bool mayMissAny = false;  // "What's missing?", also where the last slot is open
    NumberOrWord startNum;
    bool growing = false;  // by one from step to step
};

// One game of a level as the content describes it. A record carries the option records that
// its game type reads; records are never changed after loading.
struct GameEntry {
    GameType gameType{};
    bool nextWaypoint = true;  // winning it moves the host one waypoint
    double grayBGY = 115;      // centre of the message band

    QuestionOptions question;
    EquationGroupOptions equation;
    CardOptions cards;

    std::optional<MatchingOptions> matching;
    std::optional<EquationsOptions> equations;
    std::optional<CountingOptions> counting;
    std::optional<SequenceOptions> sequence;
    std::optional<QuestionsOptions> questions;
    std::optional<PuzzleOptions> puzzle;
};

}  // namespace ravoz

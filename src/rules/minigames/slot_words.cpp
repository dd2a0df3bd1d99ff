/*
 * Words the slot games: the written question, the spoken instruction, and the speech that is timed
 * to the slots as they pop up. The puzzle question and the puzzle instruction each switch on the
 * set's task, so a new task has to be handled in both. Numbers and signs on the board are named
 * through speakValue, on which speakPiece, speakPlaced and the readers of rows build. Nothing is
 * kept between calls, and the times of a show are offsets from its start.
 */
#include "rules/minigames/slot_words.h"

#include <array>
#include <string>
#include <utility>

namespace ravoz {

using namespace std::chrono_literals;
using std::chrono::milliseconds;

namespace {

using Task = SlotSet::Task;

Instruction either(Speech one, Speech other) {
    return {{std::move(one), std::move(other)}, Instruction::Turns::Random};
}

// The first play gets one fixed long sentence, later ones either of two shorter ones by chance.
Instruction putBack(bool firstPlay) {
    if (firstPlay) return speakPhrase("canYouPutTheNumbersBackWhereTheyBelong");
    return either(speakPhrase("canYouPutTheNumbersBack"),
                  speakPhrase("putTheNumbersWhereTheyBelong"));
}

// The wait after this slot, before the next one pops up. Paced by value, 15 or a sign takes 700
// ms, 45 takes 1000 and 120 takes 2000, as longer names need more time. An open slot of a Gap set
// stays at 1000 even for 120.
milliseconds untilNextPop(const SlotSet& set, const SlotDeal::Slot& slot) {
    using Pace = SlotSet::Show::Pace;
    if (set.show.pace == Pace::Together) return 0ms;
    const int* number = std::get_if<int>(&slot.value);
    if (set.show.pace == Pace::Even || !number || *number <= 20) return 700ms;
    const bool unsaid = set.task == Task::Gap && slot.open;
    return *number >= 100 && !unsaid ? 2000ms : 1000ms;
}

}  // namespace

Speech speakValue(const SlotValue& value) {
    if (const int* number = std::get_if<int>(&value)) return speakNumber(*number);
    // The sign's enum value is the index here, so the order of the words must follow that of
    // SlotSign.
    static constexpr std::array words{"plus", "minus", "equals"};
    return speakWord(words[std::size_t(std::get<SlotSign>(value))]);
}

Lines cardSlotsQuestion(const QuestionsOptions& options) {
    // An equation goes first: `falling` has no effect on it, here or in the instruction.
    if (options.isEquation) return {"Build the equation.", ""};
    return {options.falling ? "Put the numbers in descending order." : "Put the numbers in order.",
            ""};
}

Instruction cardSlotsInstruction(const QuestionsOptions& options) {
    if (options.isEquation) return speakPhrase("buildTheEquation");
    Instruction instruction =
        either(speakPhrase("putTheNumbersInOrder"), speakPhrase("canYouPutTheNumbersInOrder"));
    // The empty slots don't tell the way, and a child who cannot read would start with the least.
    if (options.falling)
        for (Speech& way : instruction.ways)
            way = way + afterPause(300ms, speakPhrase("startWithTheBiggestNumber"));
    return instruction;
}

Speech readFullEquation(const std::vector<SlotValue>& row) {
    Speech speech;
    for (const SlotValue& value : row) speech = speech + speakValue(value);
    return speech;
}

Lines puzzleSlotsQuestion(const PuzzleSlotsDeal& deal) {
    switch (deal.set.task) {
        case Task::Digits: return {"Build the number.", ""};
        case Task::Gap: return {deal.asksForNext ? "What comes next?" : "What's missing?", ""};
        case Task::Order: return {"Put the numbers in order.", ""};
        case Task::Equation: return {"Build the equation.", ""};
        case Task::Shapes: return {"Put the shapes where they belong.", ""};
        // Both counting tasks leave the switch for the common sentence below it.
        case Task::CountOn:
        case Task::CountFromLowest: break;
    }
    return {"Put the numbers where they belong.", ""};
}

Instruction puzzleSlotsInstruction(const PuzzleSlotsDeal& deal, bool firstPlay) {
    // The whole number follows the recorded phrase, so one recording serves for every number.
    const auto build = [&](const char* recording) {
        return speakPhrase(recording) + speakNumber(deal.puzzleNumber);
    };
    switch (deal.set.task) {
        case Task::Digits: return either(build("buildTheNumber1"), build("buildTheNumber2"));
        case Task::Gap: return speakPhrase(deal.asksForNext ? "whatComesNext" : "whatsMissing");
        case Task::Order: return speakPhrase("putTheNumbersInOrder");
        case Task::Equation: return speakPhrase("buildTheEquation");
        case Task::Shapes:
            return either(speakPhrase("canYouPutTheShapesBackWhereTheyBelong"),
                          speakPhrase("putTheShapesBackWhereTheyBelong"));
        case Task::CountOn:
        case Task::CountFromLowest: break;
    }
    // Only the counting tasks arrive here, so `firstPlay` changes nothing for the others.
    return putBack(firstPlay);
}

Speech speakPiece(const PuzzleSlotsDeal& deal, const SlotValue& value, const PuzzleSets& pictures) {
    if (deal.set.task != Task::Shapes) return speakValue(value);
    Speech speech;
    // Shapes are numbered from 1: value 1 names the first entry of shapeSets. A shape may have
    // several words, spoken in their order.
    for (const std::string& word :
         pictures.shapeSets.at(std::size_t(std::get<int>(value)) - 1).voices)
        speech = speech + speakWord(word);
    return speech;
}

Speech speakPlaced(const PuzzleSlotsDeal& deal, const SlotValue& value, std::size_t slot,
                   const PuzzleSets& pictures) {
    Speech speech = speakPiece(deal, value, pictures);
    // The digit of a one-digit number has no place worth telling, and other tasks have no places
    // at all.
    if (deal.set.task != Task::Digits || deal.board.slots.size() == 1) return speech;
    static constexpr std::array places{"one", "ten", "hundred"};
    // Slots count from the left, places from the right: of three slots, slot 0 gives 3 - 1 - 0 =
    // 2, "hundred". A 3 there adds "hundredsPlace", a 1 "hundredPlace". More than three slots
    // would run past the array, and at() throws.
    const std::string place = places.at(deal.board.slots.size() - 1 - slot);
    return speech + speakWord(place + (value == SlotValue(1) ? "Place" : "sPlace"));
}

SlotShow showOf(const PuzzleSlotsDeal& deal, const PuzzleSets& pictures) {
    using Voice = SlotSet::Show::Voice;
    const SlotSet& set = deal.set;
    SlotShow show;
    milliseconds at{0};
    for (const SlotDeal::Slot& slot : deal.board.slots) {
        // The time is noted before the pause is added, so the first slot pops at 0. At an even
        // pace the slots come at 0, 700 and 1400 ms, and their voices 100 ms later each.
        show.pops.push_back(at);
        if (set.show.voice == Voice::Each)
            show.speech = show.speech + startingAt(at + SlotShow::kPop,
                                                   set.oneOpen && slot.open
                                                       ? speakPhrase("uhOh")
                                                       : speakPiece(deal, slot.value, pictures));
        at += untilNextPop(set, slot);
    }
    // Said once, after the last pop. This needs a board with at least one slot, as pops.back() is
    // read.
    if (set.show.voice == Voice::WholeNumber)
        show.speech = startingAt(show.pops.back() + SlotShow::kPop, speakNumber(deal.puzzleNumber));
    return show;
}

SlotShow readRow(const SlotDeal& board) {
    SlotShow show;
    milliseconds at = 200ms;  // the row comes closer
    for (const SlotDeal::Slot& slot : board.slots) {
        // Here the pause is added first: the slots pop at 900, 1600 and 2300 ms, and are spoken at
        // 1000, 1700 and 2400.
        show.pops.push_back(at += 700ms);
        show.speech = show.speech + startingAt(at + SlotShow::kPop, speakValue(slot.value));
    }
    return show;
}

}  // namespace ravoz

/*
 * Deals a record several times with the rules themselves and hands back the first refusal.
 * `tryOut` first compares the record with its pack, then calls `dealOnce`, which picks the
 * function for the game type. These functions share one Trial, whose random numbers and memory run
 * on from deal to deal. What they deal is thrown away: only success or the reason for a refusal
 * comes back.
 */
#include "content/trial.h"

#include <algorithm>
#include <any>
#include <string>
#include <utility>

#include "rules/equations/equation_deal.h"
#include "rules/matching/match_deal.h"
#include "rules/matching/match_layout.h"
#include "rules/minigames/basket.h"
#include "rules/minigames/card_slots.h"
#include "rules/minigames/counting.h"
#include "rules/minigames/puzzle.h"
#include "rules/minigames/puzzle_slots.h"
#include "rules/minigames/touch_number.h"
#include "rules/questions/questions.h"
#include "rules/traits.h"

namespace ravoz {

namespace {

// What one record is dealt from, again and again.
struct Trial {
    // Only references are held, so a Trial must not outlive the call of `tryOut` that makes it.
    const GameEntry& record;
    const PackTraits& traits;
    const ImageSets& sets;
    const MiniGameTables& tables;
    // Starts from the same value for each record, so a verdict does not depend on the records
    // tried before.
    Rng rng{1};
    std::any kept;

    // What the game remembers from deal to deal.
    template <class Memory>
    Memory& memory() {
        // The first call makes the memory and later ones find it again. `kept` holds one object,
        // so a game must ask for the same type in each deal, or the cast throws; a game that needs
        // two memories asks for a pair.
        return kept.has_value() ? std::any_cast<Memory&>(kept) : kept.emplace<Memory>();
    }
};

// Drops the deal and keeps the refusal, so that rules with different results can all be returned
// as one type.
template <class Deal>
Dealt<void> dealt(const Dealt<Deal>& deal) {
    if (!deal) return std::unexpected(deal.error());
    return {};
}

// ---- The games of cards

// The rules make do with fewer cards than a record asks for, but its author should know.
Dealt<void> allCards(const Trial& t, std::size_t cards, int wanted) {
    // `cards` is unsigned and `wanted` is not, so a plain comparison would turn a negative number
    // into a huge one. With 3 cards for 4 wanted the record is refused; a `wanted` of 0 always
    // passes.
    if (std::cmp_greater_equal(cards, wanted)) return {};
    return unplayable(std::to_string(wanted) + " answer cards, but only " + std::to_string(cards) +
                      " can be dealt from " + rangeText(t.record.cards.range()));
}

Dealt<void> matching(Trial& t) {
    // Checked before dealing, and only for a layout that has a card count above 0; other records
    // go straight to the rules.
    if (t.record.matching && matchCardCount(t.record.matching->layout) > 0 &&
        !matchCardsFit(t.record, t.traits.cards))
        return unplayable("its cards cover the question or the host, or leave the screen");
    return dealt(dealMatching(t.record, t.traits, t.sets, t.memory<MatchMemory>(), t.rng));
}

Dealt<void> equation(Trial& t) {
    const auto deal = dealEquation(t.record, t.traits, t.sets, t.memory<EquationMemory>(), t.rng);
    return deal ? allCards(t, deal->cards.size(), t.record.equations->numChoices) : dealt(deal);
}

Dealt<void> sum(Trial& t) {
    // The question is made first, and its total and numbers then decide the cards. Each step has
    // its own half of the pair to remember by.
    auto& [questions, equations] = t.memory<std::pair<QuestionMemory, EquationMemory>>();
    const auto asked = makeSumQuestion({t.record, t.traits, t.sets, questions, t.rng});
    if (!asked) return dealt(asked);
    const auto deal =
        dealSum(asked->total, asked->numbers, t.record, t.traits, t.sets, equations, t.rng);
    return deal ? allCards(t, deal->cards.size(), t.record.questions->numChoices) : dealt(deal);
}

Dealt<void> question(Trial& t) {
    // The answer rests on the record alone, so all deals of a trial go the same way and ask for
    // the same type of memory.
    if (asksForSum(t.record)) return sum(t);
    const auto round = makeRound({t.record, t.traits, t.sets, t.memory<QuestionMemory>(), t.rng});
    // Lets a refusal through, and also accepts a round with `across` above 0 without counting its
    // choices.
    if (!round || round->across > 0) return dealt(round);
    // A sequence without a settled number of choices counts as 0 wanted, which any number of cards
    // fulfils.
    return allCards(t, round->choices.size(),
                    t.record.sequence ? t.record.sequence->numChoices.maybe().value_or(0)
                                      : t.record.questions->numChoices);
}

// ---- The mini-games

Dealt<void> puzzle(Trial& t) {
    return dealt(dealPuzzle(*t.record.puzzle, t.tables, t.memory<PuzzleMemory>(), t.rng));
}

Dealt<void> basket(Trial& t) {
    // `dealBasket` is not given the tables, so it could not notice that they are empty.
    if (t.tables.basketItemOptions.empty()) return unplayable("there are no things for the basket");
    auto& [counts, thresholds] = t.memory<std::pair<BasketMemory, Resting<int>>>();
    return dealt(dealBasket(t.record, counts, thresholds, t.rng));
}

Dealt<void> cardSlots(Trial& t) { return dealt(dealCardSlots(t.record, t.rng)); }

Dealt<void> puzzleSlots(Trial& t) {
    auto& [run, level] = t.memory<std::pair<SlotRunMemory, SlotLevelMemory>>();
    return dealt(dealPuzzleSlots(
        {t.record, slotTraits(t.traits.pack), int(t.tables.shapeSets.size()), run, level, t.rng}));
}

Dealt<void> touchCounting(Trial& t) {
    return dealt(dealTouchCount(t.record.cards, t.memory<TouchCounts>(), t.rng));
}

Dealt<void> bubbleCounting(Trial& t) {
    return dealt(dealBubbles(t.record.cards, t.memory<BubbleAnswers>(), t.rng));
}

Dealt<void> touchTheNumber(Trial& t) {
    return dealt(
        dealNumberTurn(t.record, t.tables.numberPlan(), {}, t.memory<AskedNumbers>(), t.rng));
}

Dealt<void> dealOnce(Trial& t) {
    switch (t.record.gameType) {
        case GameType::matching: return matching(t);
        case GameType::equation:
        case GameType::complexEquation: return equation(t);
        case GameType::counting:
        case GameType::sequence:
        case GameType::question: return question(t);
        case GameType::puzzle: return puzzle(t);
        case GameType::basket:
        case GameType::basketEvenOdd:
        case GameType::basketGreaterLessThan: return basket(t);
        case GameType::cardSlots: return cardSlots(t);
        case GameType::puzzleSlots: return puzzleSlots(t);
        case GameType::touchCounting: return touchCounting(t);
        case GameType::bubbleCounting: return bubbleCounting(t);
        case GameType::touchTheNumber: return touchTheNumber(t);
    }
    // Without a default case the compiler can warn when a new game type is not handled above.
    // Getting here would be undefined behaviour.
    std::unreachable();
}

}  // namespace

Dealt<void> tryOut(const GameEntry& record, PackId pack, const ImageSets& sets,
                   const MiniGameTables& tables) {
    Trial trial{record, packTraits(pack), sets, tables};
    if (!packHas(pack, record.gameType))
        return unplayable("this pack has no " + std::string(wordOf(record.gameType)) + " games");
    // The range of a number to find counts the rows of a plan.
    if (record.gameType != GameType::touchTheNumber &&
        record.cards.endRange > trial.traits.largestNumber)
        return unplayable("this pack ends at " + std::to_string(trial.traits.largestNumber));
    // Later deals start from what the earlier ones left in the memory, so the first may succeed
    // and a later one still be refused.
    for (int deal = 0; deal < kTrialDeals; ++deal)
        if (Dealt<void> once = dealOnce(trial); !once) return once;
    return {};
}

}  // namespace ravoz

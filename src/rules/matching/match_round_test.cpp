/*
 * Checks the play of a matching round and the idle hint on deals built by hand, so that the
 * number, value and pair of a card are known beforehand. The cases pick cards and then settle
 * them, as the view would, and read the verdicts. A MatchMemory carries the delay and the last
 * hint from one object to another within a case.
 */
#include "rules/matching/match_round.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <set>
#include <vector>

namespace ravoz {

using namespace std::chrono_literals;

namespace {

// A round whose cards 2k and 2k + 1 make a pair.
MatchDeal orderedDeal(int pairs, bool faceUp) {
    MatchDeal deal{.faceUp = faceUp};
    // Pair i has the value i + 1, so two pairs give cards with the values 1, 1, 2, 2.
    for (int i = 0; i < pairs; ++i)
        for (auto side : {MatchCard::Side::First, MatchCard::Side::Second})
            deal.cards.push_back({NumberFace{i + 1}, {}, i + 1, side, i, {}});
    return deal;
}

}  // namespace

TEST_CASE("of three quick picks the first two are judged, whenever they come to rest") {
    using Pick = MatchRound::Pick;
    for (bool faceUp : {false, true}) {
        std::array order{0, 2, 1};  // 0 and 2 are no pair, 1 belongs to 0
        // next_permutation reaches all six orders only from the sorted one; begun at 0, 2, 1 it
        // would miss 0, 1, 2.
        std::ranges::sort(order);
        do {
            MatchMemory memory;
            MatchRound round(orderedDeal(2, faceUp), memory);
            CHECK(round.pick(0) == Pick::First);
            CHECK(round.pick(0) == Pick::Ignored);
            CHECK(round.pick(2) == Pick::Second);
            CHECK(round.pick(1) == Pick::First);
            std::vector<MatchRound::Verdict> verdicts;
            for (int card : order)
                for (const auto& verdict : round.settled(card)) verdicts.push_back(verdict);
            // Card 1 stays in the queue without a partner, so it brings no verdict of its own.
            REQUIRE(verdicts.size() == 1);
            CHECK(verdicts[0].first == 0);
            CHECK(verdicts[0].second == 2);
            CHECK_FALSE(verdicts[0].found);

            // Cards that lie face up are free at once, others when they have turned.
            CHECK(round.pickable(0) == faceUp);
            round.turnedDown(0);
            // Card 1 has waited since the third pick and has settled, so card 0 completes the pair
            // and needs only its own settled().
            CHECK(round.pick(0) == Pick::Second);
            const auto last = round.settled(0);
            REQUIRE(last.size() == 1);
            CHECK(last[0].found);
        } while (std::ranges::next_permutation(order).found);
    }
}

TEST_CASE("a wrong pair stays up the longer, the later it was dealt, and slows down later checks") {
    // Card 4 is in pair 2, card 6 in pair 3 and card 8 in pair 4; the later pair of the two sets
    // the delay.
    for (auto [a, b, delay] : {std::array{0, 4, 300}, {2, 6, 400}, {2, 8, 500}}) {
        MatchMemory memory;
        MatchRound hidden(orderedDeal(5, false), memory);
        hidden.pick(a);
        hidden.pick(b);
        hidden.settled(a);
        CHECK(hidden.settled(b).at(0).flipBackDelay == std::chrono::milliseconds(delay));
        CHECK(hidden.settleDelay() == 0ms);
        // A new face-up round on the same memory takes over the delay that the hidden round left
        // there.
        CHECK(MatchRound(orderedDeal(2, true), memory).settleDelay() ==
              std::chrono::milliseconds(delay));
    }
}

TEST_CASE("an equation takes any card that shows its answer, but two answers are no pair") {
    MatchDeal deal;
    using Side = MatchCard::Side;
    deal.cards = {{NumberFace{6}, {}, 6, Side::First, 0, {}},
                  {CalculationFace{{4, Sign::Plus, 2}}, {}, 6, Side::Second, 0, {}},
                  {NumberFace{6}, {}, 6, Side::First, 1, {}},
                  {CalculationFace{{5, Sign::Plus, 1}}, {}, 6, Side::Second, 1, {}}};
    auto judge = [&](int a, int b) {
        MatchMemory memory;
        MatchRound round(deal, memory);
        round.pick(a);
        round.pick(b);
        // This call gives no verdict, as b doesn't rest yet; the next one judges both.
        round.settled(a);
        return round.settled(b).at(0).found;
    };
    CHECK(judge(0, 1));
    CHECK(judge(0, 3));
    CHECK(judge(1, 2));
    CHECK_FALSE(judge(0, 2));
    CHECK_FALSE(judge(1, 3));
}

TEST_CASE("an idle child is shown a card that may be picked, never the same twice running") {
    Rng rng(6);
    MatchMemory memory;
    MatchRound round(orderedDeal(3, false), memory);
    IdleHint hint(memory);
    auto framesToHint = [&] {
        for (int frame = 1; frame < 2000; ++frame)
            if (auto card = hint.frame(round, rng)) {
                CHECK(round.pickable(*card));
                return frame;
            }
        return 0;
    };
    CHECK(framesToHint() == 500);
    for (int time = 0; time < 20; ++time) {
        const auto before = memory.lastHinted;
        CHECK(framesToHint() == 500);
        CHECK(memory.lastHinted != before);
    }
    // The partner of a picked card.
    round.pick(0);
    // Card 1 is the only one that matches, so it is hinted at again although it was the last.
    for (int time = 0; time < 2; ++time) {
        CHECK(framesToHint() == 500);
        CHECK(memory.lastHinted == 1);
    }
    round.pick(1);
    // Both cards are picked but not judged, so 1999 frames pass without a hint.
    CHECK(framesToHint() == 0);
    round.settled(0);
    round.settled(1);
    // 21 frames of rest come before the usual 500.
    CHECK(framesToHint() == 521);

    MatchDeal quiet = orderedDeal(2, true);
    quiet.hints = false;
    CHECK_FALSE(IdleHint(memory).frame(MatchRound(quiet, memory), rng));
}

}  // namespace ravoz

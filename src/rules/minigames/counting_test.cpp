/*
 * Checks the draws, the tally, the refusals and the wording of both counting games. The tests of
 * the draws pass one memory through many games, because what may come next depends on what came
 * before, and some fill it by hand to reach a certain state at once. Random numbers start from
 * fixed seeds, so each run sees the same draws.
 */
#include "rules/minigames/counting.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <set>

#include "rules/draw.h"

using namespace ravoz;
using namespace std::chrono_literals;

namespace {

// One record serves both games: touch counting uses only the range, the bubbles the containers
// too. Their number is fixed, not drawn.
CardOptions counts(int low, int high, int containers = 1) {
    return {.startRange = low,
            .endRange = high,
            .groupStartRange = containers,
            .groupEndRange = containers};
}

const Noun kBlocks{"block", "blocks", "blocks"};

}  // namespace

TEST_CASE("counting by touch takes every count of its range, and then draws afresh") {
    Rng rng(1);
    TouchCounts memory;
    std::set<std::vector<int>> orders;
    // The range has three counts, so the memory is full after each round of three games and the
    // next round starts afresh.
    for (int round = 0; round < 60; ++round) {
        std::vector<int> order;
        for (int game = 0; game < 3; ++game)
            order.push_back(*dealTouchCount(counts(3, 5), memory, rng));
        CHECK(std::set(order.begin(), order.end()) == std::set{3, 4, 5});
        orders.insert(order);
    }
    // Three counts have 3 * 2 * 1 = 6 orders. All of them have to turn up, so the draw isn't tied
    // to one sequence.
    CHECK(orders.size() == 6);
    // The memory still holds three counts of the old range. It is cleared as it isn't smaller than
    // the new range, which has one number; that one may then come twice running.
    CHECK(dealTouchCount(counts(4, 4), memory, rng) == 4);
    CHECK(dealTouchCount(counts(4, 4), memory, rng) == 4);
}

TEST_CASE("a thing is counted once, and the next one is the next that is left") {
    Tally tally(3);
    CHECK(tally.count(2) == 1);
    CHECK(tally.count(2) == std::nullopt);
    // Thing 2 is counted already, so the search goes round to 0. After 0 is counted too, it gets
    // to 1.
    CHECK(tally.openFrom(2) == 0);
    CHECK(tally.count(0) == 2);
    CHECK(tally.openFrom(2) == 1);
    CHECK_FALSE(tally.done());
    CHECK(tally.count(1) == 3);
    CHECK(tally.done());
}

TEST_CASE("the bubbles ask for every count before any comes again") {
    Rng rng(2);
    BubbleAnswers memory;
    std::vector<int> answers;
    for (int game = 0; game < 10; ++game)
        answers.push_back(dealBubbles(counts(1, 5, 3), memory, rng)->answer);
    CHECK(std::set(answers.begin(), answers.begin() + 5).size() == 5);
    // Four answers stay remembered for five numbers, so from the sixth game on only the oldest
    // answer is free, and the first order repeats.
    CHECK(std::equal(answers.begin(), answers.begin() + 5, answers.begin() + 5));

    // For three numbers at most two answers may stay. 5 and 1 are dropped as the oldest, 2 and 3
    // remain, and 1 is the only one free.
    memory = {{5, 1, 2, 3}};
    CHECK(dealBubbles(counts(1, 3, 2), memory, rng)->answer == 1);

    // Ten remembered answers are cleared together, so afterwards only the new one is there,
    // without the counts of the other containers.
    memory = {numbersIn({1, 10})};
    const BubbleDeal all = *dealBubbles(counts(1, 10, 10), memory, rng);
    CHECK(memory.prevBubbleAnswer == std::vector{all.answer});
    // Ten containers for ten numbers use up the whole range, each number once.
    CHECK(std::set(all.counts.begin(), all.counts.end()).size() == 10);
}

TEST_CASE("what cannot be counted is refused") {
    Rng rng(3);
    TouchCounts touched;
    BubbleAnswers asked;
    // The reasons are compared word for word, so a changed text in the rules has to be changed
    // here too.
    CHECK(dealTouchCount(counts(0, 5), touched, rng).error().why == "there is nothing to count");
    CHECK(dealTouchCount(counts(5, 11), touched, rng).error().why == "11 things, but at most 10");
    CHECK(dealBubbles(counts(5, 11, 2), asked, rng).error().why == "11 things, but at most 10");
    CHECK(dealBubbles(counts(1, 3, 0), asked, rng).error().why == "there is no bubble");
    CHECK(dealBubbles(counts(1, 3, 4), asked, rng).error().why ==
          "4 bubbles, but only 3 numbers in 1..3");
}

TEST_CASE("a bubble is asked for in the same words as it is written") {
    // The answer 3 is one of the two counts, and `true` makes it a question. The number is a step
    // of its own between the spoken phrases.
    const Prompt which = askForContainer({3, {3, 1}, true}, Container::balloon, kBlocks);
    CHECK(which.lines.first == "Which balloon has 3 blocks?");
    REQUIRE(which.speech.size() == 3);
    CHECK(which.speech[0].word == "whichBalloonHas");
    CHECK(which.speech[1].number == 3);
    CHECK(which.speech[2].word == "blocks");

    // An answer of 1 takes the singular, "1 block", and the order replaces the question.
    const Prompt pop = askForContainer({1, {3, 1}, false}, Container::cloud, kBlocks);
    CHECK(pop.lines.first == "Pop the cloud with 1 block.");
    CHECK(pop.speech[0].word == "popTheCloudWith");

    Rng rng(4);
    BubbleAnswers memory;
    // Repeated because the choice between question and order is a coin toss when there are several
    // containers.
    for (int game = 0; game < 20; ++game)
        CHECK_FALSE(dealBubbles(counts(1, 5), memory, rng)->which);  // of one there is no choice
}

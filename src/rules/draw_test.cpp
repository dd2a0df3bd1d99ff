/*
 * Tries the drawing helpers on many random draws, with generators of fixed seed so that a failure
 * comes again at the next run. A rule that binds every draw is checked inside the loop; where
 * chance itself is the matter, outcomes are counted and judged after it. The cases share no state
 * with each other.
 */
#include "rules/draw.h"

#include <doctest/doctest.h>

#include <array>
#include <map>
#include <set>

namespace ravoz {

TEST_CASE("wrong numbers lie near the right one and inside the bounds") {
    struct Row {
        const char* what;
        int right, want, step, reach;
        Range bounds;
        std::vector<int> banned;
        int expected;  // how many come
        std::vector<int> among;
    };
    // The reach is counted in steps. For 10 with step 10 and bounds from 1, nothing lies below and
    // 20 is banned, so 30 is left and, once the reach has grown, 40.
    const Row rows[] = {
        {"as near as asked", 10, 2, 1, 2, {1, 20}, {}, 2, {8, 9, 11, 12}},
        {"ten apart", 30, 2, 10, 2, {1, 100}, {}, 2, {10, 20, 40, 50}},
        {"10 less than 20: the reach grows until there are enough",
         10,
         2,
         10,
         1,
         {1, 999},
         {20},
         2,
         {30, 40}},
        {"1 less than 2", 1, 2, 1, 2, {1, 9}, {2}, 2, {3, 4}},
        {"the bounds hold no more", 3, 5, 1, 5, {2, 4}, {}, 2, {2, 4}},
        {"the right one far outside", 50, 2, 1, 1, {1, 10}, {}, 2, {9, 10}},
        {"none wanted", 5, 0, 1, 3, {1, 10}, {}, 0, {}},
    };
    Rng rng(1);
    for (const Row& row : rows) {
        CAPTURE(row.what);
        for (int time = 0; time < 100; ++time) {
            const auto near =
                pickNear(row.right, row.want, row.step, row.reach, row.bounds, row.banned, rng);
            REQUIRE(std::ssize(near) == row.expected);
            for (int n : near) {
                CHECK(contains(row.among, n));
                CHECK(std::ranges::count(near, n) == 1);
            }
        }
    }
}

TEST_CASE("where all right ones are to be picked, these are neither all nor nearly none") {
    struct Row {
        int right, wrong, count;
        Range expected;  // how many right ones come
    };
    Rng rng(2);
    // Both lists limit the split: with 10 right, 1 wrong and 4 wanted, at least 3 must be right;
    // with 5 of each and 10 wanted, exactly 5.
    for (const Row& row : {Row{10, 10, 6, {2, 4}}, Row{10, 10, 5, {1, 4}}, Row{5, 5, 10, {5, 5}},
                           Row{10, 1, 4, {3, 3}}, Row{1, 10, 6, {1, 1}}, Row{1, 1, 1, {1, 1}}}) {
        CAPTURE(row.count);
        std::set<int> came;
        for (int time = 0; time < 100; ++time) {
            const auto all = drawHalves(numbersIn({1, row.right}),
                                        numbersIn({101, 100 + row.wrong}), row.count, rng);
            REQUIRE(std::ssize(all) == row.count);
            came.insert(int(std::ranges::count_if(all, [](int n) { return n <= 100; })));
        }
        // As many different counts have to turn up as the range holds: three for 2 to 4, so a
        // fixed half would fail too.
        CHECK(came.size() == std::size_t(row.expected.size()));
        CHECK(*came.begin() == row.expected.low);
    }
}

TEST_CASE("the right number may be any of them by its place, and by its last digit") {
    Rng rng(4);
    for (const Range& bounds : {Range{1, 99}, {30, 32}}) {
        // Indexed by how many wrong numbers lie below the right one. Between 30 and 32 the right
        // one itself settles this: 30 has both above it.
        std::array<int, 3> places{};
        for (int time = 0; time < 3000; ++time) {
            const int right = rng.between(std::max(30, bounds.low), std::min(50, bounds.high));
            const auto wrong = pickNear(right, 2, 1, 4, bounds, {}, rng);
            ++places.at(
                std::size_t(std::ranges::count_if(wrong, [&](int n) { return n < right; })));
        }
        for (const int count : places) CHECK((count > 850 && count < 1150));
    }

    // With 47 right, 45 gives way to 37, as 57 is above 50. With 37 banned and room up to 99, 48
    // becomes 57 instead.
    std::vector<int> wrong{45, 48};
    missOneByTen(wrong, 47, {1, 50}, {});
    CHECK(wrong == std::vector{37, 48});
    wrong = {45, 48};
    missOneByTen(wrong, 47, {1, 99}, std::array{37});
    CHECK(wrong == std::vector{45, 57});
}

TEST_CASE("what is shown already comes only where the other numbers are too few") {
    Rng rng(5);
    const std::array shown{1, 2, 3, 4};
    // All numbers below 5 are shown already, so one from that side must be among the nearest, 3 or
    // 4.
    for (int time = 0; time < 100; ++time)
        for (const int n : pickNear(5, 2, 1, 3, {1, 9}, {}, rng, shown)) CHECK(n >= 3);
    for (int time = 0; time < 100; ++time)
        for (const int n : pickNear(5, 2, 1, 3, {1, 9}, {}, rng, std::array{3, 4}))
            CHECK(!contains(std::array{3, 4}, n));
}

TEST_CASE("the last value comes again only when nothing else is left") {
    Rng rng(2);
    std::optional<int> last = 4;
    for (int time = 0; time < 100; ++time) {
        // Copied first, since the draw overwrites `last`.
        const std::optional<int> before = last;
        const auto drawn = drawFresh(std::vector{3, 4, 5}, last, rng);
        CHECK(drawn != before);
        CHECK(drawn == last);
    }
    last = 4;
    CHECK(drawFresh(std::vector{4}, last, rng) == 4);
    CHECK_FALSE(drawFresh(std::vector<int>{}, last, rng));
    CHECK(last == 4);
}

TEST_CASE("a cycle deals everything once a round, in every order, and nothing twice running") {
    Rng rng(3);
    std::map<int, int> firsts;
    for (int time = 0; time < 400; ++time) {
        Cycle cycle(std::vector{1, 2, 3, 4});
        // Kept across the rounds, so that the seam between two rounds is checked too.
        int last = 0;
        for (int round = 0; round < 5; ++round) {
            int seen = 0;
            for (int i = 0; i < 4; ++i) {
                const int one = cycle.next(rng);
                CHECK(one != last);
                last = one;
                // One bit for each number; four draws make 0b11110 only if none is missing.
                seen |= 1 << one;
                if (round == 0 && i == 0) ++firsts[one];
            }
            CHECK(seen == 0b11110);
        }
    }
    for (int n = 1; n <= 4; ++n) CHECK(firsts[n] > 60);

    Cycle single(std::vector{7});
    CHECK(single.next(rng) == 7);
    CHECK(single.next(rng) == 7);
}

}  // namespace ravoz

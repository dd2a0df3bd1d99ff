#include "support/mini_game_table.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

using namespace ravoz;
using test::Played;

namespace {

constexpr Millis kLanded{3250}, kHandThere{4700};

struct Jigsaw : test::MiniGameTable {
    // On a tablet a piece stays under the finger.
    explicit Jigsaw(const std::string& line, Played how = Played::byTouch,
                    PixelSize screen = {1280, 960}, std::uint64_t seed = 7)
        : MiniGameTable(line, PackId::Kindergarten, how, seed, {.screen = screen}) {}

    bool win() {
        return world.passUntil(
            [this] {
                if (played.stage.inputOpen() && played.stage.toSay() == 0ms)
                    test::tryOne(*way, game, true);
                return played.result.has_value();
            },
            1min);
    }
    std::size_t loose() const {
        return std::size_t(std::ranges::count(game.moves(), true, &Move::right));
    }
};

}  // namespace

TEST_CASE("every way to cut a jigsaw is won by finger and by remote") {
    for (const Played how : {Played::byTouch, Played::byController})
        for (const char* line :
             {"puzzle 1-1", "puzzle 9-9", "puzzle 10-10", "puzzle 11-11",
              "puzzle shape puzzle.number=1", "puzzle shape puzzle.number=2", "puzzle object"}) {
            INFO(std::string(line), " ", std::string(test::nameOf(how)));
            Jigsaw jigsaw(line, how);
            CHECK(jigsaw.win());
            CHECK(jigsaw.played.result == GameResult::Won);
            CHECK(jigsaw.world->problems() == std::vector<std::string>{});
        }
}

TEST_CASE("a jigsaw is named, broken, explained, praised piece by piece and named again") {
    for (const bool asksEarly : {false, true}) {
        Jigsaw jigsaw("puzzle 7-7");
        jigsaw.world.pass(1s);
        if (asksEarly)  // hears it in its turn, and once
            jigsaw.world.touch(jigsaw.played.stage.game.layers.instructionsReplayButton->toStage());
        REQUIRE(jigsaw.win());
        const auto said = jigsaw.said();
        REQUIRE(said.size() == 7);
        CHECK(std::vector(said.begin(), said.begin() + 3) ==
              std::vector<std::string>{"seven", "uh oh", "put the number back together"});
        CHECK(std::ranges::adjacent_find(said) == said.end());
        CHECK(said.back() == "seven");
        CHECK(std::ranges::none_of(said, [](const auto& words) { return words.contains('|'); }));
        CHECK(jigsaw.question() == "Put the number together.");
    }
}

TEST_CASE("every picture of every pack has its name") {
    test::TestGame t;
    for (const PackId pack : kAllPacks) {
        Mistakes mistakes;
        const auto sets =
            readMiniGameTables(test::source() / "content", packFolder(pack), mistakes);
        for (const auto* list : {&sets.objectSets, &sets.colorSets, &sets.shapeSets})
            for (const PuzzleSet& set : *list)
                for (const std::string& voice : set.voices)
                    CHECK_MESSAGE(t.game.sounds.gameSounds(voice), voice);
    }
}

TEST_CASE("a piece cannot be taken while it flies") {
    Jigsaw jigsaw("puzzle shape puzzle.number=1");
    jigsaw.world.pass(2900ms);
    const NodeRef piece = jigsaw.world.find("piece1");
    jigsaw.world.press(piece->toStage());
    jigsaw.world.drag({256, 340});
    jigsaw.world.pass(1s);
    CHECK(std::abs(piece->x) == 180);
    CHECK(piece->xScale == doctest::Approx(0.8));
}

TEST_CASE("a piece is placed up to the edge of its own slot's box, and else goes home") {
    struct Case {
        Vec2 fromSlot;
        bool placed;
    };
    for (const Case c : {Case{{-70, 70}, true}, Case{{-71, 0}, false}, Case{{0, 71}, false},
                         Case{{137, 0}, false}}) {
        INFO(c.fromSlot.x, ", ", c.fromSlot.y);
        Jigsaw jigsaw("puzzle shape puzzle.number=1");
        jigsaw.world.pass(kLanded);
        const Move move = jigsaw.game.moves().front();
        const Vec2 home = move.thing->toStage(), slot = move.zone->toStage(), grip{20, 20};
        jigsaw.world.press(home + grip);
        jigsaw.world.drag(slot + c.fromSlot + grip);
        jigsaw.world.pass(2s);
        jigsaw.world.release();
        jigsaw.world.pass(450ms);
        const Vec2 off = move.thing->toStage() - (c.placed ? slot : home);
        CHECK(std::hypot(off.x, off.y) < (c.placed ? 0.001 : 2));
        CHECK(move.thing->xScale == doctest::Approx(c.placed ? 1 : 0.8));
        CHECK(jigsaw.loose() == (c.placed ? 3 : 4));
    }
}

TEST_CASE("a piece that only drifts into its slot's box goes home") {
    struct Case {
        Vec2 way;  // of the finger
        bool placed;
    };
    // In one game of two the middle of a number waits at the right, just beside its box.
    const auto atRight = [](std::uint64_t seed) {
        Jigsaw jigsaw("puzzle 6-6", Played::byTouch, {1024, 768}, seed);
        jigsaw.world.pass(kLanded);
        return jigsaw.world.find("piece2")->x > 0;
    };
    std::uint64_t seed = 1;
    while (!atRight(seed)) REQUIRE(++seed < 20);

    for (const Case c : {Case{{0, 0}, false}, Case{{3, 16}, false}, Case{{-40, 0}, true}}) {
        INFO(c.way.x, ", ", c.way.y);
        Jigsaw jigsaw("puzzle 6-6", Played::byTouch, {1024, 768}, seed);
        jigsaw.world.pass(kLanded);
        const Move move = *test::tries(jigsaw.game, true).at(1).move;
        const Vec2 home = move.thing->toStage();
        jigsaw.world.press(home, 1);
        jigsaw.world.drag(home + c.way, 200ms, 1);
        jigsaw.world.pass(1s);
        REQUIRE(move.zone->stageBounds().contains(move.thing->toStage()));
        jigsaw.world.release(1);
        CHECK(jigsaw.loose() == (c.placed ? 2 : 3));
    }
}

TEST_CASE("a quick hand leaves every piece where it belongs") {
    std::vector<std::string> lines{"puzzle object"};
    for (int n = 1; n <= 11; ++n)
        lines.push_back("puzzle " + std::to_string(n) + "-" + std::to_string(n));
    for (int n = 1; n <= 10; ++n)
        lines.push_back("puzzle shape puzzle.number=" + std::to_string(n));
    for (const std::string& line : lines)
        for (const int finger : {0, 1}) {  // the mouse, a finger
            INFO(line, " ", finger);
            Jigsaw jigsaw(line, Played::byTouch, {1024, 768});
            jigsaw.world.pass(kLanded);
            while (const std::size_t left = jigsaw.loose()) {
                const Move move = *test::tries(jigsaw.game, true).front().move;
                const Vec2 from = move.grip->toStage();
                jigsaw.world.press(from, finger);
                jigsaw.world.drag(from + (move.zone->toStage() - move.thing->toStage()), 200ms,
                                  finger);
                jigsaw.world.release(finger);
                REQUIRE(jigsaw.loose() == left - 1);
            }
        }
}

TEST_CASE("with a remote one piece is there at a time, and another slot only buzzes") {
    Jigsaw jigsaw("puzzle shape puzzle.number=1", Played::byController);
    const auto seen = [&] {
        return std::ranges::count_if(
            std::vector{"piece1", "piece2", "piece3", "piece4"},
            [&](const char* name) { return jigsaw.world.find(name) != nullptr; });
    };
    jigsaw.world.pass(kHandThere);
    CHECK(seen() == 1);

    REQUIRE(test::tryOne(*jigsaw.way, jigsaw.game, false));
    const std::size_t wrong = jigsaw.hand();
    jigsaw.world.pass(4s);
    CHECK(seen() == 1);
    CHECK(jigsaw.hand() == wrong);
    CHECK(jigsaw.played.stage.inputOpen());

    REQUIRE(test::tryOne(*jigsaw.way, jigsaw.game, true));
    CHECK(!jigsaw.played.stage.inputOpen());
    jigsaw.world.pass(3100ms);
    CHECK(seen() == 2);
    CHECK(jigsaw.played.stage.inputOpen());
}

TEST_CASE("no piece waits under a button, where a grab would leave the level") {
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1152, 768}}) {
        Jigsaw jigsaw("puzzle 10-10", Played::byTouch, screen);
        test::TestGame& t = jigsaw.t;
        t.world.pass(kLanded);
        const NodeRef one = t.world.find("piece1");
        const double top = one->toStage({0, -90}).y;
        CHECK(top > t.game.layers.backButton->stageBounds().bottom() - 2);
    }
}

TEST_CASE("a record can choose and tint the outline and what lies behind it") {
    Jigsaw jigsaw(
        "puzzle 3-3 puzzle.otherSlot=slot8 puzzle.slotAlpha=0.5 puzzle.bgSlot=puzzleCircle "
        "puzzle.bgSlotAlpha=0.25");
    jigsaw.world.pass(kLanded);
    CHECK(!jigsaw.world.find("Images/slot3.png"));
    CHECK(jigsaw.world.find("Images/slot8.png")->stageAlpha() == 0.5);
    CHECK(jigsaw.world.find("Images/puzzleCircle.png")->stageAlpha() == 0.25);
}

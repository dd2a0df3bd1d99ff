/*
 * Plays rounds of the basket game from lines such as "basket 3-3", by touch, remote or controller,
 * and checks what has landed, what was said and what can be seen. The moves come from the game
 * itself, so the cases need not know where a thing lies; places to let go are given as points on
 * the stage. said() is called once before play to throw away the instruction, and again for the
 * words that followed. The last case needs no game: it builds layouts alone and searches the
 * hand's ways through them.
 */
#include "minigames/basket_layout.h"
#include "support/mini_game_table.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::Played;
using test::Words;

namespace {

struct Basket : test::MiniGameTable {
    explicit Basket(const char* line, PackId pack = PackId::Second, Played how = Played::byTouch)
        : MiniGameTable(line, pack, how) {}

    // Each thing taken is one child of the heap. Without a heap the cast gives null, and the
    // answer is 0.
    std::size_t inside() {
        const auto heap = std::dynamic_pointer_cast<Group>(world.find("heap"));
        return heap ? heap->children().size() : 0;
    }
    // The grip's position is read at the press, so a thing still on its way home would be gripped
    // where it is at that moment.
    void drop(const Move& move, Vec2 finger) {
        world.press(move.grip->toStage());
        world.drag(finger);
        world.pass(400ms);
        world.release();
    }
};

}  // namespace

TEST_CASE("things are counted into the basket, and then all of them are named") {
    for (const Played how : {Played::byTouch, Played::byController}) {
        Basket b("basket 3-3", PackId::Starter, how);
        b.world.pass(5s);
        b.said();
        while (test::tryOne(*b.way, b.game, true)) b.world.pass(500ms);
        CHECK(b.inside() == 3);
        CHECK(!b.played.stage.inputOpen());
        // The result has to come between 3.9 and 4.2 s after the loop, for keys as for touches.
        b.world.pass(3900ms);
        CHECK(!b.played.result);
        b.world.pass(300ms);
        CHECK(b.played.result == GameResult::Won);
        CHECK(b.said() == Words{"one", "two", "three", "three", "apples"});
        CHECK(b.world->problems().empty());
    }
}

TEST_CASE("quick keys hear every number whole, and the basket shows the one that is heard") {
    Basket b("basket 7-7", PackId::Starter, Played::byController);
    b.world.pass(5s);
    b.said();
    // A key on each frame is far quicker than the voice, so the finale begins while numbers are
    // still to be said.
    while (!b.inFinale()) {
        b.world.key("buttonA");
        b.world.pass(kFrame);
    }
    const auto& front = dynamic_cast<const Group&>(*b.world.find("basket"));
    // The text is the last child of the basket. It has to name the file heard last, even in the
    // middle of the count.
    CHECK(b.audio.heard().back().file ==
          "Audio/" + numberWord(std::stoi(dynamic_cast<Text&>(*front.children().back()).text())) +
              ".mp3");
    b.untilOver();
    CHECK(b.said() ==
          Words{"one", "two", "three", "four", "five", "six", "seven", "seven", "apples"});
}

TEST_CASE("a counted thing has to be brought to the basket") {
    Basket b("basket 2-2");
    b.world.pass(1s);
    const Node& thing = *b.game.moves().front().thing;
    const double scale = thing.xScale;
    b.world.touch(thing.toStage());
    b.world.pass(100ms);
    CHECK(thing.xScale > scale);  // an answer, at least
    b.world.pass(300ms);
    CHECK(thing.xScale == scale);
    // The upper edge of the zone lies between 168 and 173: the first drop just misses it, the
    // second is just inside. The 300 ms between them are the thing's way home.
    b.drop(b.game.moves().front(), {290, 168});
    CHECK(b.inside() == 0);
    b.world.pass(300ms);
    b.drop(b.game.moves().front(), {290, 173});
    CHECK(b.inside() == 1);
}

TEST_CASE("a right number jumps in from anywhere, and a wrong one stays out") {
    Basket b("basketMore 6-6 in 100-999 cards.numCorrectMin=2");
    b.world.pass(1500ms);
    // The wrong number is let go over the basket and the right one far away from it, so the place
    // cannot be what decides.
    b.drop(*test::tries(b.game, false).front().move, {290, 250});
    CHECK(b.inside() == 0);
    b.world.pass(300ms);
    b.drop(*test::tries(b.game, true).front().move, {480, 370});
    CHECK(b.inside() == 1);
}

TEST_CASE("a thing that is taken before it has popped in keeps its size in the basket") {
    Basket b("basket 10-10");
    // The mover opens at 500 ms, when some of the ten things have yet to pop in. The one with the
    // least alpha is taken, and the check below makes sure that it is still unseen.
    b.world.pass(520ms);
    const auto moves = b.game.moves();
    const Move unseen =
        *std::ranges::min_element(moves, {}, [](auto& m) { return m.thing->alpha; });
    REQUIRE(unseen.thing->alpha == 0);
    b.world.press(unseen.grip->toStage());
    b.world.drag({290, 240}, 150ms);
    b.world.release();
    b.world.pass(6s);
    CHECK(b.inside() == 1);
    CHECK(unseen.thing->stageAlpha() == 1);
    // 0.5 is the size inside the basket in the row for ten things, and the basket's 0.54 is 0.45 *
    // 1.2 from the same row. The pop that was cut short may leave no trace in either.
    CHECK(unseen.thing->yScale == 0.5);
    CHECK(b.world.find("basket")->yScale == doctest::Approx(0.54));
    const Words said = b.said();
    REQUIRE((said.size() == 2 || said.size() == 3));  // of the instruction only the first words
    CHECK(said.back() == "one");
}

TEST_CASE("the hand hides no digit of the fruit that it points at") {
    for (const char* line : {"basketEven 3-3 in 10-99", "basketMore 9-9 in 100-999"})
        for (const Played how : {Played::byRemote, Played::byController}) {
            CAPTURE(line);
            Basket b(line, PackId::Second, how);
            b.world.pass(5s);
            for (const CursorItem& thing : b.game.cursorField().items) {
                if (!thing.available) continue;
                const auto& parts = dynamic_cast<const Group&>(*thing.node).children();
                const auto& number = dynamic_cast<const Text&>(*parts.back());
                // The digits are taken to end 0.25 of the line's height below its middle. The game
                // keeps the finger 0.3 away, which leaves a little room between them.
                const Vec2 bottom{number.x, number.y + 0.25 * number.height * number.yScale};
                const double finger = thing.node->toStage(thing.point).y - 22;  // its tip
                CHECK(finger > thing.node->toStage(bottom).y);
            }
        }
}

TEST_CASE("nothing in a full basket is seen through it when it fades") {
    Basket b("basketEven 5-5 in 1-20");
    b.world.pass(2s);
    while (!b.inFinale()) {
        test::tryOne(*b.way, b.game, true);
        b.world.pass(300ms);
    }
    const NodeRef heap = b.world.find("heap"), front = b.world.find("basket");
    const auto fades = [&] { return b.played.stage.layer()->alpha < 1; };
    REQUIRE(b.world.passUntil(fades, 10s));
    // The product is how much of the heap shows through the front. With both at 0.5 it would be
    // 0.25 and fail; a heap at 0.15 gives 0.075 and passes. So the heap has to go before the front
    // does.
    for (; front->stageAlpha() > 0.01; b.world.pass(kFrame))
        CHECK(heap->stageAlpha() * (1 - front->stageAlpha()) < 0.1);
}

TEST_CASE("whatever is left on the ground, the hand can go from every thing to every other") {
    Rng rng(1);
    for (const PackId pack : {PackId::Kindergarten, PackId::First, PackId::Second})
        for (const auto kind : {BasketRule::Kind::all, BasketRule::Kind::even})
            for (std::size_t count = 2; count <= BasketDeal::kMostThings; ++count) {
                // All numbers are 0, which is even, so the pile gets a spot for each thing under
                // both rules.
                const BasketLayout layout({{kind}, std::vector<int>(count)}, basketTraits(pack), {},
                                          rng);
                REQUIRE(layout.spots.size() == count);
                CursorField field{.passes = layout.passes};
                for (const Pose& pose : layout.ground) field.items.push_back({.place = pose.at});
                int trapped = 0;
                // left has one bit for each thing still on the ground and runs through all sets
                // but the empty one: for three things from 1 to 7.
                for (unsigned left = 1; left < 1U << count; ++left) {
                    for (std::size_t i = 0; i < count; ++i)
                        field.items[i].available = left >> i & 1;
                    // At first a thing reaches itself and its neighbour by each arrow; an arrow
                    // that leads nowhere counts as staying.
                    std::vector<unsigned> reach(count);
                    for (std::size_t i = 0; i < count; ++i)
                        for (const int arrow : {0, 1, 2, 3})
                            reach[i] |=
                                1U << i | 1U << nextItem(field, i, Direction(arrow)).value_or(i);
                    // Joins single steps into whole ways: whoever reaches via also reaches what
                    // via reaches. via has to be the outer loop, or longer ways would be missed.
                    for (std::size_t via = 0; via < count; ++via)
                        for (unsigned& from : reach)
                            if (from >> via & 1) from |= reach[via];
                    // The set reached must be just the set left: a missing bit is a thing out of
                    // reach, an extra one a place already empty.
                    for (std::size_t i = 0; i < count; ++i)
                        trapped += (left >> i & 1) && reach[i] != left;
                }
                INFO(packFolder(pack), ", ", count, " things");
                CHECK(trapped == 0);
            }
}

/*
 * Plays slot games in a simulated world, by touch and by controller, and checks what is said,
 * where pieces come to rest and how a game is won. A Table is built from a pack and a line of text
 * that sets the task, often with a range of one number so that the outcome is known. A move is
 * looked up only after settle or awaitMove has seen that input is open and a right try exists.
 * From there a test either lets win play on to the end or presses, drags and passes time itself.
 */
#include "rules/minigames/slot_sets.h"
#include "support/mini_game_table.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <string>

using namespace ravoz;
using enum PackId;
using enum test::Played;

namespace {

struct Table : test::MiniGameTable {
    Table(PackId pack, const std::string& line, test::Played how = byTouch)
        : MiniGameTable(line, pack, how) {}

    // Open input alone is not enough: a right try must exist too. Gives up after ten seconds and
    // returns false, which the callers turn into a failure with REQUIRE.
    bool awaitMove() {
        return world.passUntil(
            [&] { return played.stage.inputOpen() && !test::tries(game, true).empty(); }, 10s);
    }
    void settle() {
        REQUIRE(awaitMove());
        world.pass(4s);
    }

    // With a wrong try before every right one, where there is any.
    void win() {
        // The limit of ten turns keeps a game that never reaches its finale from looping forever.
        for (int turn = 0; turn < 10 && !inFinale(); ++turn) {
            settle();
            if (test::tryOne(*way, game, false)) world.pass(2s);
            // A wrong try must leave the game unfinished, or the right one after it would prove
            // nothing.
            REQUIRE(!inFinale());
            test::tryOne(*way, game, true);
            world.pass(400ms);
        }
        untilOver();
    }

    std::string sentence() {
        std::string text;
        for (const std::string& words : said()) text += (text.empty() ? "" : ", ") + words;
        return text;
    }
};

// One line or more for each task, so that each set of pictures is played with a task that it is
// made for. The two counting tasks share the line after the switch, which carries no name of a
// set.
std::vector<std::string> linesOf(const SlotSet& set) {
    const std::string named = set.name.empty() ? "" : " puzzle.imageSet=" + std::string(set.name);
    switch (set.task) {
        case SlotSet::Task::Digits: return {"slots digits 20-99 +2" + named};
        case SlotSet::Task::Gap: return {"slots gap 5-18 /4 +2" + named};
        case SlotSet::Task::Order: return {"slots order 5-20 /4" + named};
        case SlotSet::Task::Shapes: return {"slots shapes 1-7 /3 +1" + named};
        case SlotSet::Task::Equation:
            return {"slots ?+?=? 5-8", "slots a-?=c 6-12 +2",
                    "slots a+?=c 6-12 +2 puzzle.minSlotNum=2 puzzle.maxSlotNum=2"};
        case SlotSet::Task::CountOn:
        case SlotSet::Task::CountFromLowest: break;
    }
    return {"slots run 1-10 /4 +1"};
}

// Positions count as equal within two units, so the last remains of an animation don't matter.
bool near(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 2; }

}  // namespace

TEST_CASE("every set of slots is won by finger and by remote, and no voice is cut off") {
    std::set<std::string_view> names;
    for (const PackId pack : {Second, Kindergarten}) {
        std::vector<std::string> lines{"cards a±b=c 8-18 +1", "cards order down 1-20 /6",
                                       "cards run by10 10-100 /4"};
        for (const SlotSet& set : slotTraits(pack).sets(false)) {
            names.insert(set.name);
            for (const std::string& line : linesOf(set)) lines.push_back(line);
        }
        for (const std::string& line : lines)
            for (const test::Played how : {byTouch, byController}) {
                INFO(packFolder(pack), ": ", line, " ", std::string(test::nameOf(how)));
                Table table(pack, line, how);
                table.win();
                CHECK(table.played.result == GameResult::Won);
                CHECK(table.world->problems() == std::vector<std::string>{});
                const std::string said = table.sentence();
                CHECK_MESSAGE(!said.contains('|'), said);
            }
    }
    // Names are gathered over both packs and counted once each, sets without a name together as
    // one. A set that is added or renamed may change this number.
    CHECK(names.size() == 13);
}

TEST_CASE("a number is shown, blown apart, built place by place and read again") {
    // The range holds just 345, so the spoken words can be compared literally.
    Table table(Second, "slots digits 345-345");
    table.win();
    const std::string said = table.sentence();
    CHECK(said.starts_with(
        "three hundred, forty five, uh oh, build the number, three hundred, forty five"));
    for (const char* place : {"three, hundreds", "four, tens", "five, ones"})
        CHECK(said.contains(place));
    CHECK(said.ends_with("three hundred, forty five"));
    // Winning uses up the first play of building a number, while that of ordering numbers stays as
    // it was.
    CHECK(!table.played.level.isPutNumTogetherFirstPlay);
    CHECK(table.played.level.isPutNumOrderFirstPlay);
}

TEST_CASE("Replay is answered while the slots are shown, and then the task isn't said once more") {
    Table table(Second, "slots order 5-20 /6");
    // The second wait adds to the first, so the button is touched about 1 and 5.2 seconds into the
    // game, both times before settle has waited for a move.
    for (const Millis moment : {1000ms, 4200ms}) {
        table.world.pass(moment);
        table.world.touch(table.played.stage.game.layers.instructionsReplayButton->toStage());
        CHECK(table.played.stage.toSay() > 1s);
    }
    table.settle();
    const std::vector<std::string> said = table.said();
    // Two touches make two announcements; a third would mean that the game gave the task again by
    // itself.
    CHECK(std::ranges::count(said, "put the numbers in order") == 2);
}

TEST_CASE("a full equation is read as the child has built it") {
    Table table(Second, "cards a+b=c 7-7");
    table.settle();
    // Each card goes to the last slot that takes it, so the first part that is moved comes second.
    while (!table.inFinale()) {
        test::tries(table.game, true).back().make(*table.way, table.game);
        table.world.pass(900ms);
    }
    std::vector<std::string> words;
    // The sentence depends on which card went where, so the digits are read off the screen: a
    // digit picture that lies on a slot belongs to that slot.
    for (const NodeRef& slot : table.world.findAll("slot"))
        for (int digit = 1; digit <= 7; ++digit)
            for (const NodeRef& shown :
                 table.world.findAll("Images/" + std::to_string(digit) + "Digit.png"))
                if (near(shown->toStage(), slot->toStage())) {
                    words.resize(5);
                    // The five parts of the equation stand 69 units apart around x = 256. A slot
                    // at 118 gives -2 + 2 = 0, the first part; one at 256 gives 2, the second
                    // part; indexes 1 and 3 are the signs.
                    words[std::size_t(std::lround((slot->toStage().x - 256) / 69) + 2)] =
                        test::inWords(digit);
                }
    table.untilOver();
    // The list gets its five places only when a digit is found on a slot, so this fails if none
    // was.
    REQUIRE(words.size() == 5);
    CHECK(table.sentence().ends_with(words[0] + ", plus, " + words[2] + ", equals, seven"));
}

TEST_CASE("a card is taken when the finger is on the middle of its slot, although it hangs aside") {
    Table table(Second, "cards order 1-20 /6");
    table.settle();
    const Move move = *test::tries(table.game, true).front().move;
    table.world.press(move.grip->toStage(), 1);
    table.world.drag(move.zone->toStage(), 200ms, 1);
    table.world.pass(1s);
    // Makes sure that the case is the intended one: the finger is on the slot while the middle of
    // the card is outside it, so the position of the card alone could not explain a hit.
    REQUIRE(!move.zone->stageBounds().contains(move.thing->toStage()));
    table.world.release(1);
    table.world.pass(500ms);
    CHECK(near(move.thing->toStage(), move.zone->toStage()));
}

TEST_CASE("a tapped piece says its name and stays at home") {
    Table table(Kindergarten, "slots shapes 1-9 /1 puzzle.number=4");
    table.settle();
    const Move move = table.game.moves().front();
    // Place and scale are noted before the tap, since the nudge changes the piece for a while;
    // after 1.5 seconds both must be back.
    const Vec2 home = move.thing->toStage();
    const double scale = move.thing->xScale;
    table.world.touch(home);
    table.world.pass(1500ms);
    CHECK(table.sentence().ends_with("belong, rectangle"));
    CHECK(std::abs(move.thing->x - home.x) < 0.1);
    CHECK(move.thing->xScale == doctest::Approx(scale));
}

TEST_CASE("a piece that is caught in the air stays with the finger, and keeps its home") {
    Table table(Second, "slots digits 77-77");
    // Waits only until a move is possible, without the four more seconds of settle, because the
    // piece has to be caught while it still flies. The rotation below proves that it does.
    REQUIRE(table.awaitMove());
    const Move move = table.game.moves().front();
    const NodeRef other = table.game.moves().back().thing;
    REQUIRE(move.thing->rotation > 1);
    table.world.press(move.thing->toStage());
    table.world.drag({450, 330});
    table.world.pass(1s);
    // Had the flight gone on after the catch, it would have pulled the piece away from the finger
    // at y = 330.
    CHECK(move.thing->toStage().y > 300);
    table.world.release();
    table.world.pass(1s);
    // The homes of the two digits mirror each other around x = 256, so the home of one follows
    // from the other: with one at 300, the other belongs at 212.
    CHECK(move.thing->x == doctest::Approx(512 - other->x));
}

TEST_CASE("in Kindergarten, \"down\" puts a picked piece back without a buzz") {
    for (const PackId pack : {Kindergarten, First}) {
        Table table(pack, "slots digits 11-19", byController);
        table.settle();
        const std::size_t piece = table.hand();
        table.world.key("buttonA");
        table.world.pass(300ms);
        table.world.key("down");
        table.world.pass(300ms);
        // One check for both packs: in Kindergarten the hand must be on the same piece again, in
        // First it must not be.
        CHECK((table.hand() == piece) == (pack == Kindergarten));
        CHECK(table.times("bwip") == 0);
    }
}

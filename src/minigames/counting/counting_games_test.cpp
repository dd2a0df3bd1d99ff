/*
 * Plays the counting games in a test world, by touch or by controller, and checks what is said,
 * shown and decided. Time moves only when a test passes it, so the waits place each touch before,
 * during or after a step of the game. `Counted` finds the things through the game's own cursor
 * field, so a touch lands where a thing is at that moment. Words are taken out by `said`, and a
 * later call gives just the new ones, which is why some calls drop the result. The layout tests
 * need no game and check the poses directly.
 */
#include "fx/actor_kinds.h"
#include "minigames/counting/counting_layouts.h"
#include "support/mini_game_table.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <set>

using namespace ravoz;
using namespace ravoz::test;

namespace {

struct Counted : MiniGameTable {
    using MiniGameTable::MiniGameTable;

    std::vector<CursorItem> items() { return game.cursorField().items; }
    void touch(std::size_t item) { world.touch(items().at(item).node->toStage()); }
    // Gives the first item that is right, or the first that is wrong. If there is none it gives
    // the number of items, and `touch` then throws from `at`.
    std::size_t one(bool right) {
        std::size_t item = 0;
        while (item < items().size() && game.isRight(item) != right) ++item;
        return item;
    }
};

// Expects a group with at least one child, and reads the last child, where a label goes once the
// thing has been counted. Any other last child gives an empty string.
std::string labelOf(const CursorItem& item) {
    const auto* text =
        dynamic_cast<const Text*>(dynamic_cast<const Group&>(*item.node).children().back().get());
    return text ? text->text() : "";
}

// Leaves a few frames of play either way, as timers run in steps of a frame.
bool about(Millis time, Millis expected) { return std::chrono::abs(time - expected) < 5 * kFrame; }

constexpr Rect kLowestScreen{18, 51, 476, 309};

// Of round things.
bool apart(const std::vector<Pose>& spots, Size size) {
    for (const Pose& one : spots)
        for (const Pose& other : spots) {
            // Measures the way in units of the size. For things of 100 by 200 and scale 0.5, a way
            // of (30, 80) gives the hypotenuse of 0.3 and 0.4, which is 0.5 and just enough. Each
            // pair comes up in both orders, so the larger scale decides.
            const Vec2 way = one.at - other.at;
            if (&one != &other && std::hypot(way.x / size.w, way.y / size.h) < one.scale - 1e-6)
                return false;
        }
    return true;
}

}  // namespace

TEST_CASE("things get their numbers in the order of the touches, each once") {
    Counted c("touch 3-3", PackId::First);
    c.world.pass(400ms);
    // Too early to count: the question is still said to its end, and the labels below start from
    // 1.
    for (std::size_t item = 0; item < 3; ++item) c.touch(item);
    c.world.pass(2s);
    const Words question = c.said();
    REQUIRE(question.size() == 2);
    CHECK(c.question() == "How many " + question[1] + "?");

    // Item 2 gets 1, its second touch gives nothing, item 0 gets 2, and item 1 gets 3 after the
    // loop. Hence the labels 2, 3, 1 in the order of the items.
    for (const std::size_t item : {2, 2, 0, 2}) {
        c.touch(item);
        c.world.pass(900ms);
    }
    c.touch(1);
    CHECK(std::chrono::abs(c.untilOver() - 3600ms) < 300ms);  // as long as it takes to say
    CHECK(c.played.result == GameResult::Won);
    CHECK(Words{labelOf(c.items()[0]), labelOf(c.items()[1]), labelOf(c.items()[2])} ==
          Words{"2", "3", "1"});
    // The second "three" belongs to the closing sum, which says the total with the noun.
    CHECK(c.said() == Words{"one", "two", "three", "three", question[1]});
}

TEST_CASE("quick touches hear every number whole, and the things' sounds once") {
    for (const bool sounds : {true, false}) {
        Counted c("touch 10-10", PackId::Second);
        c.t.game.savedData().enableSounds = sounds;
        c.world.pass(1400ms);
        // Empties the words of the question, so that the list below starts with the count.
        c.said();
        for (std::size_t item = 0; item < 10; ++item) c.touch(item);
        const Millis over = c.untilOver();
        if (!sounds) {
            CHECK(over < 4s);  // nobody waits for what isn't heard
            continue;
        }
        CHECK(over > 7s);
        Words said = c.said();
        // Drops the noun at the end. What remains has "ten" twice, once for the last touch and
        // once for the sum.
        said.pop_back();
        CHECK(said == Words{"one", "two", "three", "four", "five", "six", "seven", "eight", "nine",
                            "ten", "ten"});
        const CountingItem& kind = c.played.level.tables.countingImageOptions.front();
        const SoundRef sound = c.t.game.sounds.gameSounds(kind.animation.sound);
        // Ten things leave together, yet the sound of their animation may be heard just once.
        CHECK(std::ranges::count_if(c.audio.heard(), [&](const SilentAudio::Heard& clip) {
                  return c.t.game.sounds.file(clip.file) == sound;
              }) == 1);
    }
}

TEST_CASE("the first count ends the question") {
    Counted c("touch 2-2", PackId::First);
    // Long enough for "how many" to be over and the noun to have begun. The bar at the end of a
    // word marks that it was cut off.
    c.world.pass(550ms);
    c.touch(0);
    c.world.pass(2s);
    const Words said = c.said();  // "how many", "peppers|", "one"
    REQUIRE(said.size() == 3);
    CHECK(said[1].ends_with("|"));
    CHECK(said[2] == "one");
}

TEST_CASE("keys count from thing to thing, with the hand that the pack has") {
    struct Case {
        PackId pack;
        bool seen;
        Words labels;  // in reading order
    };
    for (const Case& one :
         {Case{PackId::Second, true, {"5", "6", "7", "1", "2", "3", "4"}},
          Case{PackId::First, true, {"4", "5", "6", "7", "1", "2", "3"}},
          Case{PackId::Kindergarten, false, {"1", "2", "3", "4", "5", "6", "7"}}}) {
        Counted c("touch 7-7", one.pack, Played::byController);
        c.world.pass(2s);
        CHECK((c.world.find("cursor") != nullptr) == one.seen);
        c.world.key("right");
        // One press more than there are things, and still no label goes past 7. In the first case
        // the count starts at the fourth thing, runs to the last and comes round to the first.
        for (int press = 0; press < 8; ++press) c.world.key("buttonA");
        Words labels;
        for (const CursorItem& item : c.items()) labels.push_back(labelOf(item));
        CHECK(labels == one.labels);
        c.untilOver();
    }
}

TEST_CASE("things to count, and many bubbles, stand apart and below the question") {
    // A fixed seed, so the drawn places are the same in each run.
    Rng rng(1);
    // Looks at the upper and lower edge of a thing, not at its middle. The room given to the
    // layouts goes from 51 to 51 + 309 = 360, so the limits of 50 and 363 leave a little play.
    const auto below = [](const std::vector<Pose>& spots, Size size, double lowest = 363) {
        return std::ranges::all_of(spots, [&](const Pose& spot) {
            const double half = size.h * spot.scale / 2;
            return spot.at.y - half > 50 && spot.at.y + half < lowest;
        });
    };
    for (int count = 1; count <= 10; ++count) {
        CAPTURE(count);
        for (const Size thing : {Size{144, 204}, Size{162, 152}}) {
            const std::vector<Pose> spots = spotsToCount(count, thing, kLowestScreen, rng);
            CHECK(std::ssize(spots) == count);
            CHECK(apart(spots, thing));
            CHECK(below(spots, thing));
        }
        for (const PackId pack : {PackId::PreK, PackId::Kindergarten})
            for (const Size container : {Size{284, 280}, Size{280, 361}}) {
                const auto spots =
                    containerSpots(count, container, kLowestScreen, countingTraits(pack).bubbles);
                CHECK(std::ssize(spots) == count);
                CHECK(apart(spots, container));
                // The host is seen on its path, unless there are very many.
                CHECK(below(spots, container, count > 1 && count <= 4 ? 280 : 363));
            }
    }
}

TEST_CASE("blocks never touch each other, in a bubble or lined up") {
    for (const PackId pack : {PackId::PreK, PackId::Kindergarten}) {
        Mistakes mistakes;
        const auto things =
            readMiniGameTables(source() / "content", packFolder(pack), mistakes).game3ImageOptions;
        const auto block =
            std::ranges::find(things, "block", [](auto& one) { return one.item.id; });
        // Has to stop the test here, as the iterator is dereferenced below.
        REQUIRE(block != things.end());
        for (int count = 2; count <= 10; ++count) {
            CAPTURE(count);
            for (const auto& spots :
                 {spotsInContainer(count, *block),
                  lineUpSpots(count, *block, kLowestScreen, countingTraits(pack).bubbles)}) {
                std::vector<Rect> boxes;
                for (const Pose& spot : spots) {
                    const Size size = block->item.size * spot.scale;
                    // Room for blocks that stand a little askew: one 100 wide gets 2.5 more above
                    // and below.
                    const double askew = 0.025 * size.w;
                    const Rect room{spot.at.x - size.w / 2, spot.at.y - size.h / 2 - askew, size.w,
                                    size.h + 2 * askew};
                    // Compared with the boxes before it and added afterwards, so each pair is
                    // tested once and no box meets itself.
                    CHECK(
                        std::ranges::none_of(boxes, [&](Rect box) { return box.overlaps(room); }));
                    boxes.push_back(room);
                }
            }
        }
    }
}

TEST_CASE("what is to be counted stays on the screen when the window changes") {
    for (const char* line : {"touch 10-10", "bubbles 6-10 /4", "bubbles 1-10 /10", "find#38"})
        for (const PixelSize window : {PixelSize{960, 640}, PixelSize{1000, 800}}) {
            Counted c(line, PackId::Kindergarten);
            c.world.pass(4s);
            c.world->resize(window);
            // Lets a frame run with the new window before anything is measured.
            c.world.pass(kFrame);
            const Rect screen = c.world->stage().metrics().screen;
            for (const CursorItem& item : c.items()) {
                const Rect box = item.node->stageBounds();
                // The message names the level line, since the loops run several games through this
                // one check.
                CHECK_MESSAGE((box.x > screen.x && box.right() < screen.right() &&
                               box.bottom() < screen.bottom()),
                              line);
            }
        }
}

TEST_CASE("a wrong bubble shakes, and the things of the right one are counted aloud") {
    Counted c("bubbles 2-3 /2", PackId::PreK);
    // Past the arrival of the slowest kind, which takes 2100 ms. Before that `isRight` is false
    // for all of them, and `one(true)` would find nothing.
    c.world.pass(4s);
    const Words question = c.said();
    REQUIRE(question.size() == 3);
    const std::size_t right = c.one(true);

    c.touch(c.one(false));
    // Has to be ignored: the input is closed while the wrong one shakes. Otherwise the finale
    // would have begun, and the input would not be open a second later.
    c.touch(right);  // during the shake
    c.world.pass(1s);
    CHECK(c.times("bwip") == 1);
    REQUIRE(c.played.stage.inputOpen());

    c.touch(right);
    const bool three = question[1] == "three";
    // Takes off the fixed waits, so that the length of the last words remains. For three things
    // that is 300 for the lift, 2100 for the numbers, 100, and the 700 + 1000 of `sumUp`, together
    // 4200 ms.
    const Millis told = c.untilOver() - (300ms + 700ms * (three ? 3 : 2) + 100ms + 1700ms);
    CHECK((told > 600ms && told < 1200ms));  // "three stars"
    Words count{"one", "two"};
    if (three) count.push_back("three");
    count.push_back(question[2]);
    CHECK(c.said() == count);
    CHECK(c.played.result == GameResult::Won);
}

TEST_CASE("one thing in a bubble has its name for one, and a quick pop ends the question") {
    std::set<std::string> names;
    // Ten games, so that each of the three kinds turns up at least once. The set at the end also
    // fails if a plural slips in.
    for (std::uint64_t seed = 1; seed <= 10; ++seed) {
        Counted c("bubbles 1-1 /1", PackId::Kindergarten, Played::byTouch, seed);
        c.world.pass(1200ms);
        // Picked directly, as the container is still gliding in. `pick` doesn't wait for the hand
        // to be offered.
        c.game.pick(0);
        c.untilOver();
        const Words said = c.said();
        REQUIRE(said.size() == 3);
        CHECK(said[1] == "one");
        CHECK(c.question().ends_with("1 " + said[2] + "."));
        names.insert(said[2]);
    }
    CHECK(names == std::set<std::string>{"block", "heart", "star"});
}

TEST_CASE("the hand starts on the leftmost bubble, and arrows lead it from each to every other") {
    for (const PackId pack : {PackId::PreK, PackId::Kindergarten})
        for (int count = 2; count <= 10; ++count) {
            CAPTURE(count);
            Counted c("bubbles 1-10 /" + std::to_string(count), pack, Played::byController);
            // Before the hand of any kind: clouds are the first to have arrived, at 1500 ms. The 2
            // s that follow go past the 2100 ms of the balloons.
            c.world.pass(1400ms);
            CHECK(c.world.find("cursor") == nullptr);
            c.world.pass(2s);
            const CursorField field = c.game.cursorField();
            const auto left = [](const CursorItem& item) { return item.place.x; };
            CHECK(left(field.items[c.hand()]) == std::ranges::min(field.items, {}, left).place.x);
            for (std::size_t from = 0; from < field.items.size(); ++from) {
                std::vector reached{from};
                // Follows the arrows outwards from one bubble. The list grows while it is walked,
                // so the loop goes by index and asks for the size anew. An item is added only
                // once, which is why it ends.
                for (std::size_t i = 0; i < reached.size(); ++i)
                    for (const auto arrow :
                         {Direction::left, Direction::right, Direction::up, Direction::down})
                        if (const auto next = nextItem(field, reached[i], arrow);
                            next && !contains(reached, *next))
                            reached.push_back(*next);
                CHECK(std::ssize(reached) == count);
            }
        }
}

TEST_CASE("a number is taught without a touch") {
    Counted c("find#14 stays", PackId::First);
    c.world.pass(1s);
    c.touch(0);
    // Counted from the touch, which has no number to choose and only ends the lesson.
    CHECK(about(c.untilOver(), 1200ms));
    CHECK(c.said() == Words{"this is an", "eight"});
    CHECK(c.played.result == GameResult::TaughtOnly);
    CHECK(c.played.stage.cheer() == Cheer::none);
}

TEST_CASE("two numbers are asked for in turn") {
    Counted c("find#5", PackId::First, Played::byController);
    c.world.pass(2s);
    CHECK(c.question() == "Pick the three.");
    for (const bool first : {true, false}) {
        // The hand may already be on the right number. If not, one step is enough, as there are
        // two of them.
        if (c.hand() != c.one(true)) c.world.key("right");
        c.world.key("buttonA");
        // After the second pick no question follows, so the waits below are for the first round
        // only.
        if (!first) break;
        c.world.pass(3500ms);
        CHECK(c.question() == "Now pick the two.");
        // The new question is already written, but a pick is not yet let in. The next second opens
        // the input for the second round.
        CHECK_FALSE(c.played.stage.inputOpen());
        c.world.pass(1s);
    }
    CHECK(about(c.untilOver(), 2350ms));
    // Each number is heard twice, first in its question and then when it is picked.
    CHECK(c.said() == Words{"pick the", "three", "three", "now pick the", "two", "two"});
    CHECK(c.played.result == GameResult::Won);
    CHECK(c.played.stage.cheer() == Cheer::quietly);
}

TEST_CASE("a missed number is taught and touched, and its game comes again") {
    Counted c("find#19", PackId::First);
    c.world.pass(2s);
    c.touch(c.one(false));
    CHECK(c.played.result == GameResult::PlayAgain);
    CHECK(c.played.stage.cheer() == Cheer::none);
    c.said();

    std::optional<GameResult> result;
    PlayedGame& first = c.played;
    // Takes the things of the first game off the screen before the second one is built.
    first.stage.layer()->remove();
    // Built on the same record and the same memories of run and level, so the game that starts
    // here is the missed one. `result` is declared earlier because the callback writes to it by
    // reference.
    LevelStage again(
        c.t.game, {first.record, packTraits(PackId::First), first.run, first.level, first.effects},
        [&](GameResult how) { result = how; });
    REQUIRE(again.start(miniGames()));
    c.world.pass(5s);
    // This time the number is shown and named first, and then only a touch on it is asked for.
    CHECK(c.said() == Words{"this is a", "ten", "touch the", "ten"});
    // Given as a place, because `Counted::touch` would still ask the first game for its items.
    c.world.touch({256, 142});
    // A finale would save the level as won, if this is its last game.
    CHECK(again.show() == LevelStage::Show::interlude);
    c.world.pass(2s);
    // Touching the taught number doesn't make up for the miss: the result is still to play again.
    CHECK(result == GameResult::PlayAgain);
    CHECK(again.cheer() == Cheer::quietly);
}

TEST_CASE("before a number has been named nobody can miss it") {
    for (const auto& [line, pack] :
         {std::pair{"find#36", PackId::Kindergarten}, std::pair{"find#19", PackId::First}}) {
        Counted c(line, pack);
        const auto touchWrong = [&] {
            for (std::size_t item = 0; item < c.items().size(); ++item)
                if (!c.game.isRight(item)) c.touch(item);
        };
        // Five rounds of 120 ms, so the wrong numbers are touched at several moments of the first
        // 600 ms.
        for (int time = 0; time < 5; ++time) {
            c.world.pass(120ms);
            touchWrong();
        }
        CHECK_FALSE(c.played.result);
        c.world.pass(1s);
        const Words question = c.said();
        REQUIRE(question.size() == 2);
        // No bar at the end: the early touches haven't cut the question off either.
        CHECK_FALSE(question[0].ends_with("|"));
        for (const CursorItem& item : c.items()) CHECK(item.node->alpha == 1);

        touchWrong();
        // From here the packs differ. In this one a miss ends the game at once, while in the other
        // it only buzzes and the right number can still be picked.
        if (pack == PackId::First) {
            CHECK(c.played.result == GameResult::PlayAgain);
            continue;
        }
        CHECK(c.times("bwip") > 0);
        c.touch(c.one(true));
        CHECK(c.times("tinkle") == 1);
    }
}

TEST_CASE("numbers never stand so close that they are read as one") {
    for (const PackId pack : {PackId::PreK, PackId::Kindergarten, PackId::Second}) {
        Mistakes mistakes;
        const auto pictures =
            readMiniGameTables(source() / "content", packFolder(pack), mistakes).colorfulNumbers;
        // The number n has its picture at n - 1, so the count of pictures is also the highest
        // number that can be shown.
        const int most = int(pictures.size());
        for (const std::vector<int>& shown : std::vector<std::vector<int>>{
                 {4, 6}, {4, 10, 9}, {most, 6, 4}, {10, 4, 6, 9}, {most - 1, most, most - 4, 4}}) {
            const NumberLayout layout =
                numberLayout(shown, pictures, kLowestScreen, countingTraits(pack).numbers);
            std::vector<Rect> boxes;
            for (std::size_t i = 0; i < shown.size(); ++i) {
                const Pose& spot = layout.spots[i];
                const Size size = pictures[std::size_t(shown[i] - 1)].size;
                // Adds 22 to the width, 11 on each side, so two numbers side by side need a gap of
                // about 22. The height gets nothing, as numbers in different rows aren't read
                // together.
                const Size room{size.w * spot.scale + 22, size.h * spot.scale};
                const Rect box{spot.at.x - room.w / 2, spot.at.y - room.h / 2, room.w, room.h};
                CHECK((box.x > 0 && box.right() < 512));
                CHECK(std::ranges::none_of(boxes, [&](Rect other) { return other.overlaps(box); }));
                boxes.push_back(box);
            }
        }
    }
}

TEST_CASE("every kind of thing in every pack has its sounds and a way to leave") {
    for (const PackId pack : kAllPacks) {
        Counted c("touch 2-2", pack);
        const MiniGameTables& tables = c.played.level.tables;
        std::vector<CountingItem> kinds = tables.countingImageOptions;
        for (const BubbleImageOption& thing : tables.game3ImageOptions) kinds.push_back(thing.item);
        for (const CountingItem& kind : kinds) {
            // Looks each sound up without playing it. A name that leads nowhere is expected to
            // show among the `problems` checked at the end.
            for (const std::string& sound :
                 {kind.pluralVO, kind.animation.sound, kind.animation.soundTwo})
                c.t.game.sounds.gameSounds(sound);
            // Tests that the animation by which the things leave is one that the actors know.
            CHECK_MESSAGE(actorKind(kind.animation.id), kind.id);
        }
        CHECK(c.world->problems().empty());
    }
}

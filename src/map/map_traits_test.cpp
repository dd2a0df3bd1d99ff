/*
 * Plays the return from a won level in several packs and checks what MapTraits changes: the star,
 * the alarm, the music and the moment when the map steps on. SmallPack supplies short content,
 * MapVisit opens the map on it, and the tests then tap, win and let exact spans of time pass. The
 * order of the passes matters, as each check falls just before or after an expected event.
 */
#include "support/map_visit.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <string>

using namespace ravoz;
using test::MapVisit;
namespace fs = std::filesystem;

namespace {

// The content folder with six small levels in the place of a pack's own; all packs but the starter
// have a ring behind them.
struct SmallPack {
    explicit SmallPack(PackId shown) : pack(shown) {
        for (const auto& entry : fs::directory_iterator(test::source() / "content"))
            fs::create_symlink(entry, folder.path() / entry.path().filename());
        const fs::path own = folder.path() / packFolder(pack);
        // The entry is a link, so removing it leaves the real content alone. The pack's files then
        // go into a new folder instead of being written through the link.
        fs::remove(own);
        fs::create_directory(own);
        std::ofstream levels(own / "levels.txt");
        levels << "world 1\n  ground playMeadow\n  walks shortHop\n";
        for (int level = 1; level <= 6; ++level)
            levels << "level " << level << ": Count\n  host Chip\n  says Let's count!\n"
                   << "  count 1-5 /3\n  count 1-5 /3\n";
        // Without random levels the plan of the row gets no ring hosts, so this map has an end.
        if (pack == PackId::Starter) return;
        levels << "ring More\n  says Let's count!\n  host Pete\n  host Paco\n  host Moe\n";
        std::ofstream(own / "random.txt") << "random 1: Surprise\n  says Let's count!\n"
                                          << "  games few 1-2\n  groups 1 1\n  level 1\n"
                                          << "pool few\n  count 1-5 /3\n  count 1-5 /3\n";
    }
    MapVisit::Options visit(int finished) const {
        // With the promotion off, the row has neither a rate card nor a promotion card, and the
        // indices checked below hold for hosts alone.
        return {.finished = finished,
                .pack = pack,
                .before = [](Game& game) { game.savedData().enablePromo = false; },
                .content = folder.path()};
    }

    test::TemporaryFolder folder;
    PackId pack;
};

}  // namespace

TEST_CASE("each pack comes back in its own way from a level that was won again") {
    struct Case {
        PackId pack;
        bool starPops;
        Millis stepsOn;
        bool music;
    };
    for (const Case& c : {Case{PackId::Second, false, 2200ms, false},
                          {PackId::First, false, 2200ms, false},
                          {PackId::Kindergarten, false, 3100ms, true},
                          {PackId::PreK, true, 3100ms, false},
                          {PackId::Starter, false, 2200ms, false}}) {
        const SmallPack pack(c.pack);
        CAPTURE(pack.pack);
        MapVisit v(pack.visit(3));
        REQUIRE(v.game.packs.content().numFixedLevels() == 6);
        // Three levels are won, so the map opens at index 3; three taps at the left edge lead back
        // to index 0.
        for (int i = 0; i < 3; ++i) v.tap(10), v.pass(1s);
        v.tap();
        v.pass(1s);
        v.closeLevel(Outcome::Won);
        v.pass(1300ms);
        // A star that is going to pop is held back until then; otherwise it stands at the name of
        // the won level all along.
        CHECK(bool(v.t.world.find("Images/UI/selectionStar.png")) != c.starPops);
        v.pass(400ms);
        CHECK(v.game.layers.explosions->empty() != c.starPops);
        // 1300 + 400 have passed, so this ends 50 ms before the step on: at 2150 for 2200. The
        // next 100 ms lead to 2250, just behind it. PreK is expected at 3100 although its
        // replayStepsOn keeps the default of 2200.
        v.pass(c.stepsOn - 1750ms);
        CHECK(v.shown().itemIndex() == 0);
        v.pass(100ms);
        CHECK(v.shown().itemIndex() == 1);
        v.pass(700ms);
        CHECK(v.t.world->audio().busy(1) == c.music);
        v.pass(900ms);
        // The map has entered the next level by itself, without a tap.
        CHECK(v.entered() == 2);
    }
}

TEST_CASE("a slot of the ring pops its star however often it is won, but in Kindergarten") {
    for (const PackId id : {PackId::PreK, PackId::Kindergarten, PackId::First, PackId::Second}) {
        const SmallPack pack(id);
        CAPTURE(pack.pack);
        MapVisit::Options options = pack.visit(6);
        // This replaces the function that visit() has set, so the promotion must be switched off
        // here again.
        options.before = [](Game& game) {
            game.savedData().enablePromo = false;
            // Slots are numbered on from the six levels. With slot 7 won too, the map opens at
            // slot 8, and one step back leads to a slot that is won for the second time.
            game.packs.levels.complete(MapVisit::slot(7));
        };
        MapVisit v(std::move(options));
        v.tap(10);
        v.pass(1s);
        v.tap();
        v.pass(1s);
        REQUIRE(v.t.screens.entered.at(0).place == MapVisit::slot(7));
        v.closeLevel(Outcome::Won);
        v.pass(1700ms);
        CHECK(v.game.layers.explosions->empty() == (id == PackId::Kindergarten));
        v.pass(6s);
        REQUIRE(v.entered() == 2);
        CHECK(v.t.screens.entered.at(1).place == MapVisit::slot(8));
    }
}

TEST_CASE("only Kindergarten's alarm rings for a host that the child has woken already") {
    for (const PackId id : {PackId::Kindergarten, PackId::Second}) {
        const SmallPack pack(id);
        CAPTURE(pack.pack);
        MapVisit v(pack.visit(0));
        // Normally host 2 would wake only when level 1 is won; here that win finds it awake.
        v.game.packs.levels.wake({MapPlace::Kind::level, 2});
        v.tap();
        v.pass(1s);
        v.closeLevel(Outcome::Won);
        v.pass(3950ms);
        CHECK(v.t.world->audio().busy(channel::kAlarm) == (id == PackId::Kindergarten));
    }
}

TEST_CASE("the starter map ends with its last level, and takes input there") {
    const SmallPack pack(PackId::Starter);
    MapVisit v(pack.visit(5));
    // Taps at the right edge cannot lead beyond index 5, the last card.
    for (int i = 0; i < 5; ++i) v.tap(500), v.pass(1s);
    REQUIRE(v.centre() == 5);
    v.tap();
    v.pass(1s);
    v.closeLevel(Outcome::Won);
    v.pass(8s);
    CHECK(v.centre() == 5);
    CHECK(v.usable());
    CHECK(v.entered() == 1);
    CHECK(v.t.world->audio().busy(1));
}

/*
 * Leads a playing game through its screens, as a player would with touches or a remote, and has an
 * Album take named pictures on the way. A tour is one function that gets its own Album, or makes a
 * new one for each visit, so that no tour starts from what another left behind. The same number
 * variable goes into all the albums. Steps and pauses must stay in order: a picture shows whatever
 * the touches and the time before it have led to.
 */
#include "gallery/chapters.h"

#include "app/day_records.h"
#include "support/gate_words.h"

#include <string>

namespace ravoz::gallery {

namespace {

// Places on both the map and the calendar strip: the one in the middle, the one after it and the
// one before it.
constexpr Vec2 kHost{256, 192}, kNextHost{500, 192}, kHostBefore{12, 192};

// Reads from the gate which digits it asks for and touches the button named after each, in that
// order. If it asks for 4 and then 7, "4" is touched first, and 320 ms pass before "7".
void typeAtGate(Album& album) {
    for (const int digit : test::askedAtGate(album.world)) {
        album.touch(std::to_string(digit));
        album.pass(320ms);
    }
}

void menus(Album album) {
    album.after(1s, "logo");
    album.comeTo(ScreenState::title);
    album.after(600ms, "title");
    album.after(3s, "title-later");
    album.touch("openParentsMenu");
    album.after(1200ms, "gate");
    typeAtGate(album);
    album.after(2s, "parents-panel");
    album.touch("soundOn");
    album.after(100ms, "parents-panel-switched");
    album.touch("back");
    album.comeTo(ScreenState::title);
    album.after(600ms, "title-again");
    album.toChooser();
    album.after(1s, "chooser");
    // The visitor does not come at a fixed time, so the tour waits for its icon, at most 9 s,
    // before it lets the time for the picture run.
    album.passUntil([&] { return album.world.find("gameIcon") != nullptr; }, 9s);
    album.after(2500ms, "chooser-visitor");
}

void firstLevel(Album album) {
    album.toMap(0);
    album.after(1500ms, "map");
    album.world.touch(kHost);
    album.after(2500ms, "introduction");
    album.after(900ms, "introduction-read");
    // Skips to the first game only after the introduction has been pictured. The loop further down
    // relies on toNextGame returning false once the level has no more games.
    album.toNextGame();
    album.after(1s, "first-game");
    album.winGame();
    album.after(700ms, "host-walks");
    while (album.toNextGame()) album.winGame();
    album.after(1s, "star");
    album.after(1900ms, "balloons");
    album.after(1300ms, "good-job");
    album.passUntil([&] { return !album.math.play().playing(); }, 10s);
    album.after(1300ms, "map-again");
    album.after(700ms, "map-star");
    album.after(3s, "next-host-wakes");
    // Nothing is touched here: the next host begins its level by itself, and the last picture is
    // of its introduction.
    album.passUntil([&] { return album.math.play().playing(); }, 10s);
    album.after(2400ms, "next-introduction");
}

void worlds(const Album::Options& options, int& number) {
    // An Album lives for one visit only, so each look starts on a map with just the given count of
    // finished levels. The 1500 ms let the map settle first.
    const auto visit = [&](int finished, auto look) {
        Album album(options, number);
        album.toMap(finished);
        album.pass(1500ms);
        look(album);
    };
    visit(4, [](Album& album) {
        album.shoot("map-host-awake");
        album.world.touch(kNextHost);
        album.after(2s, "map-host-asleep");
        // The host that was touched before is now in the middle, so kHost means that one and no
        // longer the host that was awake at first.
        album.world.touch(kHost);
        album.after(120ms, "map-host-wakes");
        album.after(2s, "map-host-woken");
    });
    visit(18, [](Album& album) { album.shoot("map-world2"); });
    visit(27, [](Album& album) { album.shoot("map-world3"); });
    visit(35, [](Album& album) {
        album.shoot("map-last");
        for (const char* name : {"map-promotion", "map-ring"}) {
            // The touches add up: the second picture is taken one place further along the map than
            // the first.
            album.world.touch(kNextHost);
            album.after(2s, name);
        }
    });
}

// The youngest are greeted before the ground of their level, by day and by night.
void youngest(Album::Options options, int& number) {
    // Changes only this function's own copy of the options. The tours that follow keep the
    // caller's pack.
    options.pack = PackId::PreK;
    for (const int finished : {0, 21, 24}) {
        Album album(options, number);
        album.toMap(finished);
        album.pass(1500ms);
        album.world.touch(kHost);
        album.after(3500ms, "prek-introduction");
    }
}

void calendar(Album album) {
    album.comeTo(ScreenState::title);
    // The game has been here for a while: one day was missed, the last three were played.
    SavedData& saved = album.math.game.savedData();
    // Moving the start back by 11 days makes today the twelfth day. The pages for 1, 2, 3 and 5
    // days ago are marked as played, which leaves the one 4 days ago open.
    saved.startDate = daysLater(*saved.startDate, -11);
    for (const int ago : {1, 2, 3, 5})
        saved.days[dayKey(getNewDate(album.math.game, -ago))] = {.played = true, .daysInRow = true};
    album.after(600ms, "calendar-title");
    album.touch("calendar");
    for (const char* name : {"calendar-info1", "calendar-info2"}) {
        album.after(1600ms, name);
        album.world.touch(kHost);
    }
    album.after(2s, "calendar-today");
    // A touch goes back one page, so four of them lead from today to the day that was missed. Four
    // touches on the other side then return to today, whose game is played.
    for (int day = 0; day < 4; ++day) album.world.touch(kHostBefore);
    album.after(2s, "calendar-missed");
    for (int day = 0; day < 4; ++day) album.world.touch(kNextHost);
    album.pass(2s);
    album.world.touch(kHost);
    album.after(2500ms, "calendar-introduction");
    album.toNextGame();
    album.after(1s, "calendar-game");
    while (album.toNextGame()) album.winGame();
    album.passUntil([&] { return !album.math.play().playing(); }, 10s);
    album.after(2400ms, "calendar-check");
    album.after(2500ms, "calendar-tomorrow");
    album.touch("back");
    album.after(2500ms, "calendar-left");
}

void television(Album album) {
    album.comeTo(ScreenState::title);
    album.after(1s, "tv-title");
    album.world.key("select", 23);
    album.comeTo(ScreenState::select);
    album.after(1s, "tv-chooser");
    album.world.key("select", 23);
    album.comeTo(ScreenState::select);
    album.after(1s, "tv-map");
    album.world.key("select", 23);
    album.toNextGame();
    album.after(1s, "tv-game");
}

}  // namespace

// Runs the tours in a fixed order. The first four use the version that the caller gave. The store
// is changed only for the television, and the whole version is then replaced for the calendar, so
// a tour that is moved past one of these lines would run in another edition.
void screens(Album::Options options) {
    options.chapter = "screen";
    int number = 0;
    menus(Album(options, number));
    firstLevel(Album(options, number));
    worlds(options, number);
    youngest(options, number);
    options.version.appStore = "Amazon FTV";
    television(Album(options, number));
    options.version = readVersion(test::source() / "editions/calendar.txt");
    calendar(Album(options, number));
}

}  // namespace ravoz::gallery

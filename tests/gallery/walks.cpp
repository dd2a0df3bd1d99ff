/*
 * Films how a host celebrates won games and walks on, as a sheet of small pictures for each kind
 * of walk in the PreK content. walks picks the level entries that differ in host, collected items
 * or ground, and film sets up a bare game for one of them, plays four wins and saves the sheet.
 */
#include "gallery/chapters.h"

#include "content/pack_loading.h"
#include "support/test_game.h"
#include "support/walked_path.h"

#include <cstdio>
#include <set>
#include <string>

namespace ravoz::gallery {

namespace {

// The part of the screen that is kept: full width, from 230 down to 360, where the host walks.
constexpr Rect kStrip{0, 230, 512, 130};
constexpr int kWalks = 4;

// A row for each won game: glad, on its way, at its find, and at rest.
void film(const LevelEntry& row, const std::filesystem::path& file) {
    HeadlessOptions options;
    options.drawing = true;
    test::TestGame test(std::move(options));
    Scope scope(test.game.engine);
    const DisplayLayers& layers = test.game.layers;
    const BackgroundOption& ground = test.game.details.backgroundOptions.at(row.levelSetting);
    scope.own(layers.gameGround->add<Picture>("Images/UI/" + ground.image + ".png",
                                              Size{ground.width, ground.height}, Vec2{256, 270}));
    layers.bgTitle->alpha = 0;
    test::LivingWalk walk(test.game, scope, row);
    ContactSheet sheet({int(kStrip.w), int(kStrip.h)}, 4);
    for (int won = 0; won < kWalks; ++won) {
        // The face changes from win to win: happy for 0 and 2, surprised for 1 and 3.
        walk.host.face().gameIconChangeFace(won % 2 ? IconFace::Look::surprised
                                                    : IconFace::Look::happy);
        walk.celebration.gameWon({});
        // The steps add up, so the pictures are taken 330, 1450, 1980 and 3480 ms after the win.
        // Four steps fill one row of the sheet, which is four pictures wide.
        for (const Millis step : {330ms, 1120ms, 530ms, 1500ms}) {
            test.world.pass(step);
            sheet.add(test.world, kStrip);
        }
    }
    sheet.save(file);
    for (const std::string& problem : test.game.engine.problems())
        std::printf("%s: %s\n", file.filename().c_str(), problem.c_str());
}

}  // namespace

void walks(const std::filesystem::path& folder, const std::string& only) {
    std::set<std::string> seen;
    for (const LevelEntry& row : loadHosts(test::source() / "content", PackId::PreK)) {
        const std::string name =
            row.selectScreenNameText + "-" + row.collectItems + "-" + row.levelSetting;
        // A name goes into the set only if it matches, and insert tells whether it is new. Two
        // levels with the same host, items and ground therefore give one film, taken from the
        // first.
        if (name.contains(only) && seen.insert(name).second)
            film(row, folder / ("walk-" + name + ".png"));
    }
}

}  // namespace ravoz::gallery

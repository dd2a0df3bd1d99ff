/*
 * Puts the game together and passes control between its screens. Calls come in through the Screens
 * interface and go on to the menus, the map, the calendar or the play scene. The menus exist only
 * after buildMenus(), while the map and the calendar are made on first use and then kept; both
 * take the sky from start-up.
 */
#include "game/ravoz_math.h"

#include "minigames/mini_games.h"
#include "play/games/built_in_games.h"

#include <utility>

namespace ravoz {

GameFactories allGames() {
    GameFactories factories;
    addBuiltInGames(factories);
    addMiniGames(factories);
    return factories;
}

RavozMath::RavozMath(Engine& engine, GameOptions options)
    : game(engine, std::move(options)),
      promoKit_(game),
      startUp_(game,
               [this](Action done, Millis atLeast) {
                   promoKit_.init(game.version.promoKitID, std::move(done), atLeast);
               }),
      play_(game, allGames()) {
    // Set before init(), so that a call through game.screens finds this object even while start-up
    // begins.
    game.screens = this;
    startUp_.init();
}

void RavozMath::buildMenus() { menus_.emplace(game, startUp_.dots, promoKit_); }

void RavozMath::title() {
    // A level number alone is enough: sceneSkip 3 with no pack named tries level 3 of Starter. A
    // skip that fails falls through to the title.
    const bool skips = game.version.ravozMathSkip || game.version.sceneSkip != 0;
    if (!game.menu.appStart || !skips || !skipToLevel(game.version.sceneSkip))
        menus_->titleScreen.title();
}

// The title never comes in, so there is only its ground to take away.
bool RavozMath::skipToLevel(int level) {
    const PackId skipped = game.version.ravozMathSkip.value_or(PackId::Starter);
    const std::string pack(wordOf(skipped));
    const bool loaded = game.packs.choose(skipped);
    // Reported before the check of `loaded`, so that the mistakes are told even when the pack
    // can't be used.
    for (const std::string& mistake : game.packs.contentMistakes()) game.engine.report(mistake);
    if (!loaded) return false;
    // Only too high a number stops here: with 40 fixed levels, 40 passes and 41 is reported. 0
    // passes too.
    if (level > game.packs.content().numFixedLevels()) {
        game.engine.report("sceneSkip: " + pack + " has no level " + std::to_string(level));
        return false;
    }
    // Cleared only once the skip is certain; from then on title() shows the title.
    game.menu.appStart = false;
    menus_->ground.hide();
    levelMap().skipToLevel(level);
    return true;
}

LevelMap& RavozMath::levelMap() { return map_ ? *map_ : map_.emplace(game, *startUp_.sky); }

void RavozMath::countOpening() { menus_->rating.countOpening(); }
void RavozMath::showChooser() { menus_->chooser.showChooser(); }
// Needs a map that buildMap() or a skip has already made.
void RavozMath::leaveMap() { map_->leave(); }
void RavozMath::buildMap() { levelMap().open(); }

void RavozMath::openParentalGate(const std::string& nextScene) {
    menus_->gate.openParentalGate(nextScene);
}

void RavozMath::openRatePopup() { menus_->rating.openRatePopup(); }

bool RavozMath::openCalendar() {
    if (!calendar_) calendar_.emplace(game, *startUp_.sky);
    return calendar_->open();
}

void RavozMath::leaveCalendar() { calendar_->leave(); }

// The calendar stands on the title's ground, which goes and comes back under the white layer.
void RavozMath::enterLevel(const LevelStart& start) {
    if (start.day) menus_->ground.hide();
    play_.startLevel(start);
}

void RavozMath::leaveLevel() { play_.leave(); }

void RavozMath::levelClosed(const LevelStart& start, Outcome outcome) {
    // A level without a day belongs to the map. One with a day gets back the ground that
    // enterLevel() hid.
    if (!start.day) return map_->levelClosed(start, outcome);
    menus_->ground.show();
    calendar_->levelClosed(outcome);
}

}  // namespace ravoz

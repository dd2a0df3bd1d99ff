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
    game.screens = this;
    startUp_.init();
}

void RavozMath::buildMenus() { menus_.emplace(game, startUp_.dots, promoKit_); }
void RavozMath::title() { menus_->titleScreen.title(); }
void RavozMath::countOpening() { menus_->rating.countOpening(); }
void RavozMath::showChooser() { menus_->chooser.showChooser(); }
void RavozMath::leaveMap() { map_->leave(); }

void RavozMath::buildMap() {
    if (!map_) map_.emplace(game, *startUp_.sky);
    map_->loadScrollMenu();
}

void RavozMath::openParentalGate(const std::string& nextScene) {
    menus_->gate.openParentalGate(nextScene);
}

void RavozMath::openRatePopup() { menus_->rating.openRatePopup(); }
void RavozMath::enterLevel(const LevelStart& start) { play_.gameStartAnim1(start); }
void RavozMath::leaveLevel() { play_.leave(); }

void RavozMath::levelClosed(const LevelStart& start, Outcome outcome) {
    map_->levelClosed(start, outcome);
}

}  // namespace ravoz

#include "minigames/mini_games.h"

#include "minigames/basket_game.h"

namespace ravoz {

void addMiniGames(GameFactories& factories) {
    for (const GameType type :
         {GameType::basket, GameType::basketEvenOdd, GameType::basketGreaterLessThan})
        factories[type] = makeBasketGame;
}

}  // namespace ravoz

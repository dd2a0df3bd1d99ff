/*
 * Enters the makers of the mini-games in the factory table by game type; the three basket types
 * share one maker, which has to tell them apart by the stage it gets.
 */
#include "minigames/mini_games.h"

namespace ravoz {

void addMiniGames(GameFactories& factories) {
    for (const GameType type :
         {GameType::basket, GameType::basketEvenOdd, GameType::basketGreaterLessThan})
        factories[type] = makeBasketGame;
    factories[GameType::touchCounting] = makeTouchCounting;
    factories[GameType::bubbleCounting] = makeBubbleCounting;
    factories[GameType::touchTheNumber] = makeTouchTheNumber;
    factories[GameType::cardSlots] = makeCardSlots;
    factories[GameType::puzzleSlots] = makePuzzleSlots;
    factories[GameType::puzzle] = makePuzzleGame;
}

}  // namespace ravoz

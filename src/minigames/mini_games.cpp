#include "minigames/mini_games.h"

#include "minigames/basket_game.h"
#include "minigames/card_slots_game.h"
#include "minigames/counting/counting_games.h"
#include "minigames/puzzle_game.h"
#include "minigames/puzzle_slots_game.h"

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
    factories[GameType::puzzle] = PuzzleGame::make;
}

}  // namespace ravoz

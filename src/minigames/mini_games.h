/*
 * Declares one maker for each kind of mini-game, and the call that enters them in the factory
 * table; a maker gives either a game that the caller owns or the error of its deal.
 */
#pragma once

#include "play/level_game.h"

#include <memory>

namespace ravoz {

// Things are moved.
Dealt<std::unique_ptr<LevelGame>> makePuzzleGame(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeBasketGame(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeCardSlots(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makePuzzleSlots(LevelStage& stage);

// Things are touched.
Dealt<std::unique_ptr<LevelGame>> makeTouchCounting(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeBubbleCounting(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeTouchTheNumber(LevelStage& stage);

void addMiniGames(GameFactories& factories);

}  // namespace ravoz

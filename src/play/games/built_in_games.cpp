/*
 * Enters the makers of the card games into the table by game type. Questions, sequences and
 * counting share one maker, which deals a round first and lets its shape decide between a grid and
 * a row.
 */
#include "play/games/built_in_games.h"

#include "play/games/answer_row_game.h"
#include "play/games/equation_game.h"
#include "play/games/grid_game.h"
#include "play/games/matching_game.h"
#include "rules/questions/questions.h"

#include <utility>

namespace ravoz {

namespace {

Dealt<std::unique_ptr<LevelGame>> question(LevelStage& stage) {
    if (asksForSum(stage.record)) return EquationGame::makeSum(stage);
    Game& game = stage.game;
    QuestionMemory& memory = stage.runMemory.questions;
    // The things that the last question was about are still there, and this one counts them anew.
    const bool again = memory.board.has_value();
    auto round = makeRound(
        {stage.record, stage.traits, game.details.imageSets, memory, game.rng, stage.remote()});
    if (!round) return std::unexpected(round.error());
    // Takes the board out of the level's memory in any case, so one that isn't used again goes
    // away with this pointer.
    auto kept = std::exchange(stage.levelMemory.board, nullptr);
    if (round->across > 0) return std::make_unique<GridGame>(stage, std::move(*round));
    // A kept board is reused only if the last question left one and this one counts the same
    // things.
    if (!again || round->kind != QuestionKind::HowManyAre) kept.reset();
    return std::make_unique<AnswerRowGame>(stage, std::move(*round), std::move(kept));
}

}  // namespace

void addBuiltInGames(GameFactories& factories) {
    factories[GameType::matching] = MatchingGame::make;
    factories[GameType::equation] = factories[GameType::complexEquation] = EquationGame::make;
    for (const GameType type : {GameType::question, GameType::sequence, GameType::counting})
        factories[type] = question;
}

}  // namespace ravoz

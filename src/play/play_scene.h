#pragma once

#include "fx/celebration.h"
#include "play/level_exit.h"
#include "play/level_intro.h"
#include "play/level_stage.h"
#include "play/path_scene.h"
#include "play/test_label.h"

#include <memory>

namespace ravoz {

// Plays the levels of all packs, one at a time: the introduction, the games one after another, and
// the way out. It lives as long as the game.
//
// The map covers the screen with the white layer and calls `startLevel`. When a level closes,
// the scene calls Screens::levelClosed, which saves a won level and brings the map back.
class PlayScene {
public:
    PlayScene(Game& game, GameFactories factories);
    ~PlayScene();

    void startLevel(const LevelStart& start);
    // Back. Does nothing unless a game is being played.
    void leave();

    bool playing() const { return level_ != nullptr; }
    const LevelStart* currentLevel() const;
    int curGame() const;  // of the level that is played, from 1; 0 for none
    LevelGame* currentGame();
    const LevelStage* currentStage() const;
    const GameEntry* currentRecord() const;  // what it is dealt from
    bool currentGameOver() const;            // won, and being celebrated
    // Of the level before, over the map.
    bool countsBalloons() const { return balloons_ && balloons_->toCount(); }

private:
    struct Level;

    void skipIntro();
    void startGame();
    void showPath();
    void firstGame();
    void nextGame();
    bool start(int game);
    void gameEnded(GameResult result);
    void keepLevel();
    void celebrate();
    void giveUp();
    void goOn(int next);
    void closeGameScreen(Outcome outcome);
    void hideControls();

    Game& game_;
    GameFactories factories_;
    RunMemory memory_;
    std::unique_ptr<Level> level_, closed_;
    std::unique_ptr<Balloons> balloons_;  // of the level before, over the map
    LevelExit exit_;
    TestLabel testLabel_;
    Scope scope_;
};

}  // namespace ravoz

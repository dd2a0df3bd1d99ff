/*
 * A small but complete game for trying out a LevelStage. Its constructor lays out the boxes,
 * writes and speaks the question, and opens the input after a wait. Touches and the cursor both
 * end in the same pick, which either finishes the game or takes the wrong box away and lets the
 * player go on.
 */
#pragma once

#include "play/level_stage.h"

#include <memory>
#include <string>
#include <vector>

namespace ravoz::test {

// A game to try the play scene with: three boxes in a row, the middle one is right.
class ThreeBoxes : public LevelGame {
public:
    explicit ThreeBoxes(LevelStage& stage) : stage_(stage), scope_(stage.game.engine) {
        for (int i = 0; i < 3; ++i) {
            boxes_.push_back(scope_.own(stage.layer()->add<Box>(Size{60, 60}, Colour{})));
            boxes_.back()->place({156.0 + 100 * i, 230});
            boxes_.back()->name = "box" + std::to_string(i + 1);
            scope_.onTouch(boxes_.back(), [this, i](const TouchEvent& touch) {
                // Only the start of a touch picks; its later events are taken too, but do nothing.
                if (touch.began()) pick(std::size_t(i));
                return true;
            });
        }
        stage.writeQuestion({"Which one is in the middle?", ""});
        stage.instruct(speakPhrase("howMany"));
        // Until then a pick is dropped, since the input is not open yet.
        scope_.after(stage.remote() ? 1250ms : 550ms, [this] { stage_.openInput(); });
    }
    CursorField cursorField() override {
        CursorField field;
        // A box that is gone stays in the list as unavailable, so an item's index is still the
        // index of its box.
        for (const auto& box : boxes_)
            field.items.push_back({box, {}, box->position(), box->alpha > 0});
        return field;
    }
    void pick(std::size_t box) override {
        if (!stage_.inputOpen() || boxes_[box]->alpha == 0) return;
        stage_.closeInput();
        stage_.stopSaying();
        stage_.hideHand();
        if (box == 1) return stage_.finished(GameResult::Won);
        boxes_[box]->alpha = 0;
        // Reached by wrong boxes only: after the right one the input stays closed.
        scope_.after(150ms, [this] {
            stage_.openInput();
            stage_.showHand();
        });
    }

private:
    LevelStage& stage_;
    Scope scope_;
    std::vector<std::shared_ptr<Box>> boxes_;
};

// Every type of game is played with the boxes.
inline GameFactories threeBoxes() {
    GameFactories factories;
    for (const GameType type : kAllOf<GameType>)
        factories[type] = [](LevelStage& stage) { return std::make_unique<ThreeBoxes>(stage); };
    return factories;
}

}  // namespace ravoz::test

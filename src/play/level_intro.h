#pragma once

#include "app/game.h"
#include "fx/presenter.h"
#include "play/level_plan.h"
#include "play/scene_traits.h"

#include <memory>

namespace ravoz {

// Only the voice of an introduction.
void sayIntro(Game& game, Scope& scope, const LevelPlan::Intro& intro, const SceneTraits& traits);

// The presenter and the two lines with which it introduces a level, on the white sheet or, for the
// youngest, before its ground. Calls `done` when they have been read; what is left of the sheet
// then lifts with the texts, and whoever made this ends it.
class LevelIntro {
public:
    LevelIntro(Game& game, const LevelPlan::Intro& intro, const SceneTraits& traits, Action done);

private:
    struct Bubble;
    void fit();
    bool write(double size, double wrapWidth);  // true: the texts have room
    void place();

    Game& game_;
    const LevelPlan::Intro& intro_;
    const Bubble& look_;
    Scope scope_;
    Presenter presenter_;
    std::shared_ptr<Picture> bubble_;
    std::shared_ptr<Text> line1_, line5_;
};

}  // namespace ravoz

#pragma once

#include "menus/button_dispatcher.h"
#include "menus/grade_chooser.h"
#include "menus/parental_gate.h"
#include "menus/parents_panel.h"
#include "menus/rating_prompts.h"
#include "menus/title_screen.h"

namespace ravoz {

// The title, the grade chooser and the parents' area: made once, hidden, when the game starts, and
// kept as long as it runs.
struct Menus {
    Menus(Game& game, TitleDots& dots, PromoKit& promoKit);

    Game& game;
    PromoKit& promoKit;
    TitleGround ground;
    TitleScreen titleScreen;
    GradeChooser chooser;
    ParentsPanel panel;
    ParentalGate gate;
    RatingPrompts rating;
    ButtonDispatcher buttons;

private:
    void goToScene(const std::string& sceneName);  // behind the gate
};

}  // namespace ravoz

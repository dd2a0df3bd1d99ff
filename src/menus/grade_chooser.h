#pragma once

#include "menus/roaming_figures.h"
#include "menus/title_ground.h"
#include "play/hand_cursor.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz {

// Where the child picks its grade, between the title and the map. Made once, hidden; it comes and
// goes many times.
class GradeChooser {
public:
    GradeChooser(Game& game, TitleGround& ground);

    // The screen before it begins to leave; the chooser slides in after it.
    void showChooser();
    // Back to the title: only its own part.
    void leave();

    struct GradeButton {
        PackId pack;
        const char* voice;
        std::shared_ptr<Picture> picture;  // named by the id of its pack
    };
    const std::vector<GradeButton>& buttons() const { return buttons_; }
    // The pack becomes the active one, and its map comes. One that does not load falls asleep and
    // says why; the next touch tries it again.
    void choose(const GradeButton& button);

private:
    void build();
    void goToMainGameMenu();
    void enter();
    void tellFirstMistake();
    void goToMap();
    void slideAway(double x);
    void showHand();
    CursorField cursorField() const;

    Game& game_;
    TitleGround& ground_;
    std::vector<GradeButton> buttons_;
    std::shared_ptr<Picture> hill_;
    RoamingFigures figures_;
    Scope scope_;                     // as long as the chooser
    Scope visit_;                     // from its coming until it goes
    std::optional<HandCursor> hand_;  // of remotes and controllers
};

}  // namespace ravoz

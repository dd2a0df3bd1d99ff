#pragma once

#include "menus/title_ground.h"

#include <memory>
#include <vector>

namespace ravoz {

// The parents' options, behind the gate: music, sounds and promotions, and two links. Made once,
// hidden.
class ParentsPanel {
public:
    ParentsPanel(Game& game, TitleGround& ground);

    void open();   // after the title has begun to go
    void leave();  // Back; the title comes in again

    std::shared_ptr<Picture> rateAppButton, privacyPolicyButton;  // null where there are none

private:
    // Two pictures at one place, of which one is shown: the present state.
    struct Switch {
        std::shared_ptr<Picture> on, off;
        bool SavedData::*enabled;
        void show(bool isOn) const;
    };

    void updateParentsMenu();
    bool switchTouched(const Switch& toggle, const TouchEvent& touch);

    Game& game_;
    TitleGround& ground_;
    Scope scope_;  // as long as the panel
    Scope visit_;  // from its coming until it goes
    std::shared_ptr<Group> panel_;
    std::shared_ptr<Picture> stripes_, thankYouImage_, optionsLabels_;
    std::vector<Switch> switches_;  // from the top
    std::shared_ptr<Text> unsaved_;
};

}  // namespace ravoz

#pragma once

#include "app/build_flags.h"
#include "app/screen_layout.h"
#include "engine/display.h"
#include "engine/scope.h"

#include <memory>

namespace ravoz {

class Engine;

// The layers and long-lived things that all screens share, from the back to the front. Screens put
// their things into them, move and fade them, but never take them away.
struct DisplayLayers {
    DisplayLayers(Scope& run, const BuildFlags& flags, const ScreenLayout& layout);

    using GroupRef = std::shared_ptr<Group>;
    using PictureRef = std::shared_ptr<Picture>;

    // Grounds, 840 units wide: the three worlds, the title, the lighter ground of some levels.
    PictureRef bgThree, bgTwo, bg;
    // The sky over the worlds: filled when the logo has gone.
    GroupRef bgSunGroup, bgCloudsOneGroup, bgBirdGroup;
    PictureRef bgTitle, bgLighter;

    GroupRef titleDotsGroup;
    GroupRef titleGroup;      // what stands on the title's ground
    GroupRef mainContainer;   // the map
    GroupRef mainContainer2;  // the grade chooser
    GroupRef parentsMenuGroup;
    GroupRef gameGround;     // a level's own ground
    GroupRef gamePathGroup;  // the path with its markers and the host
    GroupRef roadGroup;      // cars and their dust
    GroupRef equationGroup, questionGroup, cardGroup;
    GroupRef characterHopGroup;
    GroupRef balloonGroup, explosions;
    GroupRef instructions;  // the texts of a level's introduction
    GroupRef parentalGateGroup;

    PictureRef bgWhite, bgWhiteTwo;
    GroupRef aboveWhite;  // what shows on the white sheet: introductions, the presenter
    PictureRef logoMain;

    // Shared controls, hidden at first.
    PictureRef backButton, instructionsReplayButton;
    PictureRef gameCornerCloud1;  // behind the back button while a level is played
    std::shared_ptr<Text> questionText, questionTextTwo;
    std::shared_ptr<Box> questionHitBox;  // around the written question: a touch says it again

    // At the screen's corners, again after every change of the window.
    void placeControls(const ScreenLayout& layout);
};

}  // namespace ravoz

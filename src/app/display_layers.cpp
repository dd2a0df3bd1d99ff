/*
 * Builds the display objects that all screens share and puts the controls into the screen's
 * corners. The constructor adds them to the stage's root from back to front, so the order of its
 * statements is the drawing order, and moving one changes what covers what. Much of it starts with
 * alpha 0 and waits for a screen to show it. placeControls runs once during construction and can
 * be called again with a new layout.
 */
#include "app/display_layers.h"

#include "app/tunables.h"
#include "engine/engine.h"

#include <cmath>

namespace ravoz {

namespace {

constexpr Size kWide{840, 384};
constexpr double kDisc = 22;  // the radius of a round button, in the middle of its clear canvas

// A touch beside its disc means whatever lies there.
class RoundButton final : public Picture {
public:
    using Picture::Picture;
    // The canvas is 64 by 64, so a touch in its corner is about 45 units from the centre and
    // misses, while one 20 across and 5 down is 20.6 away and hits.
    bool hit(Vec2 own) const override {
        const Vec2 off = own - bounds().centre();
        return std::hypot(off.x, off.y) <= kDisc;
    }
};

}  // namespace

DisplayLayers::DisplayLayers(Scope& run, const BuildFlags& flags, const ScreenLayout& layout) {
    Group& root = run.engine().stage().root();
    const Vec2 middle{layout.center, layout.contentHeight / 2};

    const auto ground = [&](const char* name, double alpha) {
        const auto picture =
            run.own(root.add<Picture>(std::string("Images/UI/") + name + ".png", kWide, middle));
        picture->alpha = alpha;
        return picture;
    };
    const auto group = [&](const char* name) {
        const auto layer = run.own(root.add<Group>());
        layer->name = name;
        return layer;
    };

    // Both lie behind bg, which starts at full alpha and has to fade before they can be seen
    // properly.
    bgThree = ground("bgWide3", 0);
    bgTwo = ground("bgWide2", 0);
    bg = ground("bgWide", 1);
    bg->touchableWhenInvisible = true;  // games that take touches anywhere listen on it
    bgLighter = ground("bgWideLighter", 0);
    bgSunGroup = group("bgSunGroup");
    bgCloudsOneGroup = group("bgCloudsOneGroup");
    bgBirdGroup = group("bgBirdGroup");
    // Starts visible in front of the worlds and the sky, so it is the ground that shows first.
    bgTitle = ground("bgWideTitle", 1);
    titleDotsGroup = group("titleDotsGroup");
    titleDotsGroup->alpha = 0;
    titleGroup = group("titleGroup");
    mainContainer = group("mainContainer");
    mainContainer2 = group("mainContainer2");
    parentsMenuGroup = group("parentsMenuGroup");
    gameCornerCloud1 = run.own(root.add<Picture>("Images/UI/cornerCloud.png", Size{126, 119}));
    // Anchored at its corner, so placeControls can give it the corner's position without adding
    // half its size.
    gameCornerCloud1->anchor(0, 0);
    gameCornerCloud1->alpha = 0;
    gameGround = group("gameGround");
    gamePathGroup = group("gamePathGroup");
    roadGroup = group("roadGroup");
    equationGroup = group("equationGroup");
    questionGroup = group("questionGroup");
    cardGroup = group("cardGroup");
    characterHopGroup = group("characterHopGroup");

    const bool touch = !flags.hasCursor();
    const auto control = [&](const std::string& disc, const std::string& label, Size labelSize,
                             const char* name) {
        // With touch the button is a disc that answers only inside its circle; with a cursor it is
        // a flat label in its own size. Either way it is kept as a Picture, so its users need not
        // know which one they have.
        const PictureRef button =
            run.own(touch ? root.add<RoundButton>("Images/UI/" + disc + ".png", Size{64, 64})
                          : root.add<Picture>("Images/UI/" + label + ".png", labelSize));
        button->alpha = 0;
        button->name = name;
        return button;
    };
    backButton = control("backButton", flags.isAppleTV ? "appleTVBackButton" : "fireTVBackButton",
                         {90, 20}, "back");
    instructionsReplayButton =
        control("replayInstructionsButton", "fireTVRepeatButton", {80, 20}, "replayInstructions");
    // Needs the cloud and both buttons, whose pointers it follows, so it cannot move further up.
    placeControls(layout);

    balloonGroup = group("balloonGroup");
    explosions = group("explosions");
    // The white sheets come after the controls and the game's layers and cover them when shown;
    // the groups added below stay in front.
    bgWhite = ground("bgWhite", 0);
    bgWhiteTwo = ground("bgWhite", 0);
    instructions = group("instructions");
    aboveWhite = group("aboveWhite");
    parentalGateGroup = group("parentalGateGroup");

    // Added before the texts so that it lies behind them. It has no size yet. Box and texts are
    // children of questionGroup and move and fade with it.
    questionHitBox = questionGroup->add<Box>(Size{}, Colour{});
    questionHitBox->alpha = 0;
    for (auto* line : {&questionText, &questionTextTwo}) {
        *line = questionGroup->add<Text>("", Text::Style{.font = layout.dynamicFont, .size = 26});
        (*line)->tint = tunables::kDarkText;
        (*line)->alpha = 0;
    }

    logoMain = run.own(root.add<Picture>("Images/UI/logo.png", Size{472, 180},
                                         Vec2{middle.x + 0.2, middle.y - 7}));
    logoMain->alpha = 0;
}

void DisplayLayers::placeControls(const ScreenLayout& layout) {
    // Round buttons carry wide transparent margins; the labels of remotes and controllers have
    // none.
    const auto inset = [](const Picture& button) {
        // The height tells the two kinds apart: discs are 64 high, labels 20. A disc's centre goes
        // 26 units in, so its canvas reaches 6 past the safe edge while the disc of radius 22
        // starts 4 inside. A label 90 wide gets its centre at 69 and 14, which leaves 24 beside it
        // and 4 above.
        return button.height > 40 ? Vec2{26, 26}
                                  : Vec2{24 + button.width / 2, 4 + button.height / 2};
    };
    const Vec2 back = inset(*backButton), replay = inset(*instructionsReplayButton);
    gameCornerCloud1->place({layout.safeScreenOriginX - 1, layout.safeScreenOriginY - 2});
    backButton->place({layout.safeScreenOriginX + back.x, layout.safeScreenOriginY + back.y});
    // Mirrors the back button: x is counted back from the right edge, so a label 80 wide has its
    // centre 64 units from it.
    instructionsReplayButton->place(
        {layout.safeScreenEdgeX - replay.x, layout.safeScreenOriginY + replay.y});
}

}  // namespace ravoz

#pragma once

#include "app/game.h"

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace ravoz {

// A host as a small figure whose face lives: it blinks, looks around and is happy in its own way.
// The body and each look are pictures that lie on each other. Some hosts are drawn from the side
// and from the front. Whoever shows the figure owns it; it goes with this object.
class CharIcon {
public:
    // `ending` and `scale` choose other cuts of the same pictures: "Title" is drawn twice as large.
    CharIcon(Game& game, const std::shared_ptr<Group>& layer, const CharacterEntry::Icon& icon,
             const std::string& ending = "", double scale = 1);

    const std::shared_ptr<Group>& gameIcon() const { return gameIcon_; }  // to be placed and moved
    double initY = 0;  // the ground on which it stands

    // Its joy: "wiggle", "hop" or "spin". A joy that it already shows goes on.
    void gameIconStartJump(std::string_view inPlaceAnim);
    void gameIconBlinkEyes();  // now, and again every few seconds

    // For hosts with two views; the face is the same in both.
    bool twoSided() const { return views_.size() > 1; }
    void gameIconShowFrontView() { turn(true); }
    void gameIconShowBaseView() { turn(false); }

private:
    using View = std::map<std::string_view, std::shared_ptr<Picture>>;  // by the name of the look
    enum class Joy { none, hop, wiggle };

    View build(const std::string& stem, const std::string& ending, Size size);
    void turn(bool front);
    void showFace();
    void gameIconOpenEyes();
    void gameIconAnim();

    Game& game_;
    Scope scope_;
    std::shared_ptr<Group> gameIcon_;
    std::vector<View> views_;
    std::size_t view_ = 0;

    std::string_view gaze_ = "LookRight";
    bool eyesOpen_ = true;

    Joy joy_ = Joy::none;
    Handle spin_;
    bool floating_ = false;
    int hops_ = 0, frame_ = 0;
    double ySpeed_ = 0, rv_ = 0;
    Millis joyStart_{0};
};

}  // namespace ravoz

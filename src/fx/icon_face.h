#pragma once

#include "app/game.h"

#include <memory>
#include <utility>
#include <vector>

namespace ravoz {

// The face of a small host: layers over its blank head, of which some show. Some hosts walk as a
// pair and have two views, one walking and one that looks at the child. Most hosts are one plain
// picture, whose face never changes. Part of a GameIcon.
class IconFace {
public:
    // Fills the icon's group. `large`: the pictures of twice the size.
    IconFace(Game& game, Scope& scope, const std::shared_ptr<Group>& icon,
             const CharacterEntry::Icon& entry, bool large);

    enum class Look { normal, happy, surprised };
    void gameIconChangeFace(Look look);  // back to normal by itself
    void gameIconBlinkEyes();            // and again from time to time
    void looksLeft(bool left) { left_ = left; }

    bool isPair() const { return front_.group != nullptr; }
    void gameIconShowBaseView() { showView(false); }
    void gameIconShowFrontView() { showView(true); }

private:
    enum class Layer {
        smile,
        bigSmile,
        openMouth,
        lookLeft,
        lookOut,
        lookRight,
        lids,
        blink,
        hair,
        eyebrows,
        eyebrowsUp
    };
    struct View {
        std::shared_ptr<Group> group;
        std::vector<std::pair<Layer, std::shared_ptr<Picture>>> layers;
    };
    struct Face {
        Layer mouth = Layer::smile, gaze = Layer::lookRight;
        bool lids = true, blink = false;
        Layer brows = Layer::eyebrows;
    };

    View make(const std::string& ending, Size size) const;
    void showView(bool front);
    void gameIconOpenEyes();
    void lookNormal();
    Layer ahead() const { return left_ ? Layer::lookLeft : Layer::lookRight; }
    bool shows(Layer layer) const;
    void show();

    Game& game_;
    Scope& scope_;
    std::shared_ptr<Group> icon_;
    std::string image_;
    View base_, front_;
    bool showsFront_ = false, left_ = false;
    Look state_ = Look::normal;
    Face face_;
    Handle blinkEyesTimer_, openEyesTimer_, resetStateTimer_;
};

}  // namespace ravoz

#pragma once

#include "fx/effects.h"
#include "fx/icon_face.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ravoz {

// A small host that lives: it blinks, is glad with the child, hops, wiggles or spins where it
// stands, and walks on with moves of its own. On the paths of the youngest and in the grade
// chooser. Whoever shows it owns it.
class GameIcon {
public:
    struct Options {
        bool large = false;                              // twice the size, as in the chooser
        const std::vector<MoveOption>* moves = nullptr;  // what it does at each waypoint
    };
    GameIcon(Effects& effects, const CharacterEntry& host, const std::shared_ptr<Group>& layer,
             Vec2 place, Options options);

    const std::shared_ptr<Group>& node() const { return icon_; }
    const std::shared_ptr<Picture>& shadow() const { return shadow_; }
    IconFace& face() { return face_; }

    // Where it stands, counted from 1: decides what it does and which way it looks.
    void standAt(int waypoint);
    int waypoint() const { return waypoint_; }

    // Glad: the move of its waypoint; in a game with its voice.
    void gameIconStartJump();

    // On to the next waypoint, which is `finish`, with the move of the one where it stands.
    void walk(const PathAnimation& stretch, Vec2 finish);

    std::function<void()> onLanded;  // after each hop, for things that it lands in

private:
    const MoveOption* move() const;
    void gameIconAnim();
    void hop();
    void floatOn();
    void spin();
    void land();

    Effects& effects_;
    Game& game_;
    Scope scope_;
    const CharacterEntry& host_;
    Options options_;
    Vec2 aboveGround_, shadowOffset_;
    std::shared_ptr<Picture> shadow_;
    std::shared_ptr<Group> icon_;
    IconFace face_;
    ActorRef actor_;
    int waypoint_ = 1;
    bool jumping_ = false;
    int hops_ = 0, frame_ = 0;
    double ySpeed_ = 0;
    Handle spinAnim_, walk_;
};

}  // namespace ravoz

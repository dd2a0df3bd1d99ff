#pragma once

#include "engine/display.h"
#include "engine/scope.h"

#include <memory>

namespace ravoz {

class Game;

// The dots that drift over the title's ground: 16 rows of 40, every second row half a step aside.
class TitleDots {
public:
    static constexpr int kRows = 16, kColumns = 40;

    explicit TitleDots(Game& game);

    void start();  // they drift until `stop`
    void stop();
    void moveTitleDots();  // one frame

    const std::vector<Swarm::Item>& dots() const { return swarm_->items; }

private:
    double homeX(int row, int column) const;

    Game& game_;
    std::shared_ptr<Swarm> swarm_;
    int currentLowestDots_ = kRows - 1;
    Handle drift_;
};

// The sky over the map's worlds: a sun that bobs, clouds that pass, a bird that flies by now and
// then. Built when the logo has gone; the screens show and hide its parts.
class Sky {
public:
    explicit Sky(Game& game);

    std::shared_ptr<Picture> sun, sunTwo, bird, ufo;

private:
    void addCloud();
    void hideBird();
    void fly();
    Vec2 sunHome() const;  // over the map; a level has it in the corner
    void sunFloat();

    Game& game_;
    int clouds_ = 0, sunFrame_ = 0;
    double birdHeight_ = 0;
    Handle birdFloat_;
};

}  // namespace ravoz

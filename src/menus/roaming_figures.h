#pragma once

#include "app/game.h"

#include <memory>

namespace ravoz {

// Animals that walk into the lower corners of the grade chooser, one after another, show their joy,
// look at the child and walk out again. Belongs to the chooser.
class RoamingFigures {
public:
    explicit RoamingFigures(Game& game);
    ~RoamingFigures();

    void start();  // the first one comes after a while
    void stop();   // whoever is there turns around and walks out

private:
    struct Figure;
    enum class Side { left, right };

    void showNext();
    void addAnimalCharacterAnim(Side side);
    void sendAway();

    Game& game_;
    Scope cycle_;
    Handle next_;  // the next one's coming
    std::unique_ptr<Figure> figure_;
    std::size_t prevSelectedCharAnim_;  // who came last
};

}  // namespace ravoz

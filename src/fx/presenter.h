#pragma once

#include "app/game.h"

#include <memory>

namespace ravoz {

// The bear who greets the children: rises from the bottom edge, waves, breathes, blinks and tilts
// its head until it is sent away. Owned by the screen that shows it; ends with that screen's scope.
class Presenter {
public:
    Presenter(Game& game, Scope& scope);
    ~Presenter();

    enum class Mode { title, intro };
    // Into the layer over the white sheet, or into another one.
    void startCharAnim(Mode mode) { startCharAnim(mode, game_.layers.aboveWhite); }
    void startCharAnim(Mode mode, const std::shared_ptr<Group>& layer);

    enum class Exit { down, fade };
    void removeCharAnim(Exit how);  // harmless when none is shown

private:
    struct Figure;
    Game& game_;
    Scope& scope_;
    std::unique_ptr<Figure> figure_;
};

}  // namespace ravoz

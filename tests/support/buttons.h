#pragma once

#include "app/display_layers.h"

#include <algorithm>

namespace ravoz::test {

// Whether a touch somewhere in the box leaves the level or repeats the question.
inline bool onButton(const DisplayLayers& layers, const Rect& box) {
    return std::ranges::any_of(
        std::initializer_list<const Node*>{layers.backButton.get(),
                                           layers.instructionsReplayButton.get()},
        [&box](const Node* button) {
            const Vec2 middle = button->stageBounds().centre();
            return button->hit(button->fromStage({std::clamp(middle.x, box.x, box.right()),
                                                  std::clamp(middle.y, box.y, box.bottom())}));
        });
}

}  // namespace ravoz::test

#pragma once

#include "engine/display.h"
#include "engine/scope.h"
#include "geometry/geometry.h"
#include "rules/face.h"

#include <memory>

namespace ravoz {

// One card on the table. Whatever lies on it moves and grows with its group. Its game owns it; the
// group goes with the table.
class CardView {
public:
    CardView(Group& table, Size size, Vec2 at);

    Group& node() const { return *node_; }
    const std::shared_ptr<Group>& ref() const { return node_; }
    const std::shared_ptr<Group>& sheet() const { return sheet_; }  // both sides: what turns over
    Size size() const { return size_; }

    // Its two sides. A card without a back always shows its face.
    void drawFace(const Face& face);
    void drawBack(int back);
    void show(bool face);

    void showCross();   // the red cross of a wrong answer
    void castShadow();  // of a card that has been lifted
    void dropShadow();

    bool gone() const { return node_->alpha == 0; }
    void vanish() { node_->alpha = 0; }

    Vec2 rest;              // where it lies when nothing happens to it
    bool floating = false;  // it bobs while it waits
    int frame = 0;          // of its bobbing
    Handle turning;

private:
    std::shared_ptr<Group> node_, sheet_;
    std::shared_ptr<Picture> shadow_;
    std::shared_ptr<Group> face_;
    std::shared_ptr<Picture> back_, cross_;
    Size size_;
};

}  // namespace ravoz

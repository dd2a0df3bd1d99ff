#pragma once

namespace ravoz {

// Where the row of cards stands: a spring pulls the card `itemIndex` into the middle, and a finger
// draws the row along with it. Lengths are units, speeds units a frame.
class MapScroll {
public:
    static constexpr double itemSpacing = 306;

    int itemIndex = 0;
    double dragOffsetX = 0;  // of the finger since it came down; 0: no finger draws

    void positionCards();  // one frame
    void letGo();          // the spring takes over where the finger left the row
    void jumpTo(int index);
    void standAt(double x);  // something else moves the row

    double x() const { return springX_ + dragOffsetX; }
    int shownItemIndex() const;  // nearest to the middle; below 0 when drawn far to the right
    bool resting() const {
        return dragOffsetX == 0 && mapScrollVelocity_ == 0 && springX_ == target();
    }

private:
    double target() const { return -itemIndex * itemSpacing; }

    double springX_ = 0, mapScrollVelocity_ = 0;
};

}  // namespace ravoz

#pragma once

#include "app/screen_layout.h"
#include "content/tables/characters.h"
#include "engine/display.h"

#include <array>
#include <memory>

namespace ravoz {

// One card of the map as it is seen: a host, who sleeps until its level is woken, or one of the two
// cards for parents, who never sleep. It stands in the map's row while it is near the middle.
class MapItem : public Group {
public:
    static std::shared_ptr<MapItem> host(const CharacterEntry& character, bool mirrored);
    static std::shared_ptr<MapItem> promotion(bool puzzles);
    static std::shared_ptr<MapItem> rate(const ScreenLayout& screen);

    Vec2 offset;  // from the card's place in the row
    Size board;   // of a card for parents: as much of it as is drawn, and takes a tap

    bool asleep() const { return asleep_; }
    void fallSilent() { asleep_ = false; }  // neither breathes nor dreams any more
    void openEyes();                        // at once, and the letters are gone

    void floatLetters();  // the sleep letters float on by one frame
    void tintLetters(Colour colour);

    // From the back to the front: the letters rise behind the host, the lids lie on its eyes.
    struct Letter {
        std::shared_ptr<Picture> picture;
        double initX = 0;
        int frame = 0;
    };
    std::array<Letter, 3> letters;
    std::shared_ptr<Picture> item, eyelids;

private:
    double zInitY_ = 0;
    bool asleep_ = false;
};

}  // namespace ravoz

#pragma once

#include "app/game.h"
#include "fx/particles.h"
#include "map/host_life.h"
#include "map/map_caption.h"
#include "map/map_item.h"
#include "map/map_row.h"
#include "map/map_scenery.h"
#include "map/map_scroll.h"
#include "map/map_traits.h"
#include "map/ring_levels.h"

#include <map>
#include <memory>

namespace ravoz {

// The map of the active pack on the screen: the cards near the middle, the caption under them and
// the world behind. It is made anew whenever a grade has been chosen, and stays, unseen, while a
// level is played. Cards are counted from 0.
class PackMap {
public:
    PackMap(Game& game, MapScenery& scenery);

    const MapRow row;
    const MapTraits& traits;

    // While it runs, the row moves and everything follows it.
    void run();
    void halt();

    int startIndex() const;  // where the map opens: at the first host whose level is not won
    void slideTo(int index, Millis time);
    void jumpTo(int index);
    void goTo(int index) { scroll_.itemIndex = row.nearest(index); }
    void nextItem();  // one card on
    void previousItem();
    void drag(double offset) { scroll_.dragOffsetX = offset; }
    void letGo() { scroll_.letGo(); }

    int itemIndex() const { return scroll_.itemIndex; }     // on its way to the middle
    int shownItemIndex() const { return shownItemIndex_; }  // nearest to the middle
    bool resting() const { return scroll_.resting() && !slide_.active(); }
    // Null unless the card stands within three places of the middle.
    std::shared_ptr<MapItem> item(int index) const;

    bool awake(int index) const;  // a host whose level can be played
    bool completed(int index) const;
    LevelStart levelAt(int index);

    // A host wakes in two steps: its letters go; it jumps up to an alarm and opens its eyes.
    static constexpr Millis kLettersGo{250}, kJump{100};
    void quieten(int index);
    void jumpUp(int index);
    void openAwakeEyes();  // at once, of all whose levels have been woken

    void growAway(int index, Millis time);  // the host's level begins
    void vanish();

    // Until the star is popped, none stands at the name in the middle.
    void holdStar(bool held) { starHeld_ = held; }
    void popStar();
    void arriveSilently() { silent_ = true; }  // no name is said at the card in the middle

private:
    void positionCards();
    void refresh();
    std::shared_ptr<MapItem> make(int index) const;
    void writeCaption();
    void watchHosts();
    void speakCentredName();
    int worldOf(const MapCard& card) const;
    void changeWorld();
    void colour();

    Game& game_;
    MapScenery& scenery_;
    Scope scope_;
    Particles particles_;
    std::shared_ptr<Group> menuGroup_;
    std::map<int, std::shared_ptr<MapItem>> items_;
    MapCaption caption_;
    HostLife hostLife_;
    RingLevels ringLevels_;
    MapScroll scroll_;
    Handle frames_, slide_;
    int shownItemIndex_ = 0;
    bool fresh_ = true;  // the card in the middle has not been shown yet
    bool toSpeak_ = false, silent_ = false, starHeld_ = false;
};

}  // namespace ravoz

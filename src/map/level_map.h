#pragma once

#include "map/map_input.h"
#include "map/map_return.h"
#include "map/map_scenery.h"
#include "map/pack_map.h"

#include <memory>

namespace ravoz {

// The level map from screen to screen: it slides in for the pack that has been chosen, hands over
// to a level, takes over from it again, and goes. It lives as long as the game, from its first map
// on.
//
// Screens calls what is public here. The sky comes and goes with the map; the ground and the dots
// of the title belong to the screens that stand on them.
class LevelMap : private MapMoves {
public:
    LevelMap(Game& game, Sky& sky);

    // Builds the map of the active pack and brings it in.
    void open();
    // Builds it unseen, centred on this level, and starts the level without its introduction. With
    // 0 it is the first one that is not won.
    void skipToLevel(int level);
    // Back. Calls Screens::showChooser at once, while the map slides away in `kScreenSlides`. Does
    // nothing unless the map takes input.
    void leave();
    // The level that the map has started begins to close. A won one is saved here.
    void levelClosed(const LevelStart& start, Outcome outcome);

    const PackMap* shown() const { return map_.get(); }

private:
    bool takesInput() const override;
    void step(int cards) override;
    bool pick(Vec2 fromMiddle) override;
    void drag(double offset) override;
    void letGo() override;

    void build();
    void enter();
    bool startLevel(int index, bool touched);
    void startNextLevel();
    bool wake(int index);
    void openRateCard();
    void endReturn();

    Game& game_;
    MapScenery scenery_;
    std::unique_ptr<PackMap> map_;
    std::unique_ptr<MapReturn> return_;
    Scope visit_;  // what the map has started since it last came onto the screen
    MapInput input_;
};

}  // namespace ravoz

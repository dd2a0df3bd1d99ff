#pragma once

#include "app/game.h"

#include <memory>
#include <string>

namespace ravoz {

// What stands under the host in the middle of the map: its name, what its level practises, and the
// star of a level that has been won, all on a soft panel. It stays while the cards pass.
class MapCaption {
public:
    MapCaption(Game& game, Scope& scope, const std::shared_ptr<Group>& container);

    // `row` moves and sizes the texts; the cards for parents have none.
    void show(const std::string& name, const std::string& subtitle, const LevelEntry* row);
    void showStar(bool shown);
    bool starShown() const { return star->alpha > 0; }
    void colour(bool night);

    std::shared_ptr<Group> group;
    std::shared_ptr<Text> levelNameText, levelSubtitleText;
    std::shared_ptr<Picture> star;

private:
    void arrange();

    std::shared_ptr<Box> panel_;
    double nameX_ = 0;
};

}  // namespace ravoz

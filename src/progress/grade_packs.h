#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "content/pack_content.h"
#include "content/tables/characters.h"
#include "content/tables/level_details.h"
#include "progress/level_progress.h"
#include "progress/player_store.h"
#include "rules/pack_id.h"

namespace ravoz {

// The active pack: its content and the child's progress in it always belong together. Choosing
// another pack swaps both.
class GradePacks {
public:
    // `details`, `hosts` and `media` know what the levels of all packs may name.
    GradePacks(const PlayerStore& store, std::filesystem::path contentFolder,
               const LevelDetails& details, const Characters& hosts, MediaFinder media = {});

    PackId active() const { return current_; }
    // Empty until a pack has been chosen.
    const PackContent& content() const { return content_; }
    LevelProgress levels;

    // Makes the pack the active one, as it was last saved. False when its content cannot be used;
    // then everything stays as it was.
    bool choose(PackId pack);

    // What is wrong with the pack that was looked at last. One that only lacks a picture or a
    // sound is played.
    const std::vector<std::string>& contentMistakes() const { return contentMistakes_; }

    // The last game of a level has been won. The disk has it at once, for the window may close
    // during the celebration; `levels` learns of it when the map shows its star.
    void saveAhead(MapPlace won);
    // Keeps that the level there is finished, and wakes the host behind it.
    void saveWin(MapPlace place);
    // Keeps that the child has woken the host there.
    void saveWake(MapPlace place);
    // What stands behind a place on the map: behind the last level the ring begins.
    MapPlace after(MapPlace place) const;

    // The Pre-K hosts, for the figures that roam the grade chooser whatever pack is active.
    const std::vector<LevelEntry>& preKLevels();

private:
    std::optional<PackContent> load(PackId pack);
    void loadProgress();
    void finish(LevelProgress& progress, MapPlace place) const;
    void save(const LevelProgress& progress);

    const PlayerStore& store_;
    std::filesystem::path contentFolder_;
    const LevelDetails& details_;
    const Characters& hosts_;
    MediaFinder media_;
    PackId current_ = PackId::Starter;
    PackContent content_;
    std::map<PackId, LevelProgress> kept_;  // in this session, whether or not the disk has it
    std::vector<std::string> contentMistakes_;
    std::vector<LevelEntry> preKLevels_;
};

}  // namespace ravoz

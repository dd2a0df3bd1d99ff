#pragma once

#include "app/build_flags.h"
#include "app/display_layers.h"
#include "app/screen_layout.h"
#include "app/screens.h"
#include "app/settings.h"
#include "app/sound_bank.h"
#include "app/states.h"
#include "app/version.h"
#include "content/calendar_content.h"
#include "content/tables/characters.h"
#include "content/tables/level_details.h"
#include "engine/engine.h"
#include "progress/grade_packs.h"
#include "progress/player_store.h"
#include "progress/saved_data.h"
#include "rules/rng.h"

#include <cstdint>
#include <filesystem>

namespace ravoz {

struct GameOptions {
    std::filesystem::path content;
    Version version;
    StoreSettings settings;
    std::uint64_t seed = 1;
};

// All that the screens of one running game share. There is nothing beside it: two games can live in
// one program.
class Game {
public:
    Game(Engine& engine, GameOptions options);

    Engine& engine;
    const Version version;
    const StoreSettings storeSettings;
    const BuildFlags flags;
    Scope run;  // ends with the game
    Rng rng;

    const LevelDetails details;
    const CalendarContent calendar;
    const Characters characterDetails;
    PlayerStore store;
    SaveData saveData;
    GradePacks packs;

    MenuState menu;
    int currentLevelPlayedNum = 0;  // levels won since the game was opened

    SoundBank sounds;
    DisplayLayers layers;

    Screens* screens = nullptr;  // set before anything is shown

    SavedData& savedData() { return saveData.savedData; }
    void save() { saveData.save(); }
    ScreenLayout screen() const { return ScreenLayout(engine.stage().metrics()); }
    bool musicOn() { return savedData().enableMusic; }

private:
    MediaFinder media();
};

}  // namespace ravoz

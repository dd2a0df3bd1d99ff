#include "app/game.h"

#include <utility>

namespace ravoz {

namespace {

constexpr const char* kDefaults = "parentsDefaults.txt";

}  // namespace

Game::Game(Engine& engineIn, GameOptions options)
    : engine(engineIn),
      version(std::move(options.version)),
      storeSettings(std::move(options.settings)),
      flags(BuildFlags::decide(version, engine.device())),
      run(engine),
      rng(options.seed),
      details(loadLevelDetails(options.content)),
      calendar(loadCalendar(options.content)),
      characterDetails(loadCharacters(engine.files().resource("hosts.tsv"))),
      store(engine.files(), flags.useSaveFiles ? nullptr : engine.services().cloudStore),
      saveData(store, engine.files().readResource(kDefaults).value_or("{}")),
      packs(store, options.content, details, characterDetails),
      sounds(
          engine, options.content, [this] { return savedData().enableSounds; },
          [this](std::string_view picture) { return details.voiceOf(picture); }),
      layers(run, flags, screen()) {
    saveData.load();
    run.onResize([this] { layers.placeControls(screen()); });
}

}  // namespace ravoz

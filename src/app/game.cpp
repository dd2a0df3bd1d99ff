#include "app/game.h"

#include "content/content_error.h"

#include <utility>

namespace ravoz {

namespace {

constexpr const char* kDefaults = "parentsDefaults.txt";

// Only where there is a calendar: elsewhere a slip in its challenges does no harm. One that cannot
// be read is empty, and does not open.
CalendarContent calendarFor(Engine& engine, const BuildFlags& flags,
                            const std::filesystem::path& content) {
    if (!flags.calendarEnabled) return {};
    try {
        return loadCalendar(content);
    } catch (const ContentError& error) {
        for (const std::string& mistake : error.mistakes()) engine.report(mistake);
        return {};
    }
}

}  // namespace

Game::Game(Engine& engineIn, GameOptions options)
    : engine(engineIn),
      version(std::move(options.version)),
      storeSettings(std::move(options.settings)),
      flags(BuildFlags::decide(version, engine.device())),
      run(engine),
      rng(options.seed),
      details(loadLevelDetails(options.content)),
      calendar(calendarFor(engine, flags, options.content)),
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

#include "app/game.h"

#include "content/content_error.h"

#include <utility>

namespace ravoz {

namespace {

constexpr const char* kDefaults = "parentsDefaults.txt";
constexpr Millis kSavesAgain{5000};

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

// Where only the one for the other resolution is there, it is shown.
bool hasPicture(const Files& files, const std::string& file) {
    return files.hasResource(file) ||
           files.hasResource(file.substr(0, file.rfind('.')) + "@2x.png");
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
      packs(store, options.content, details, characterDetails, media()),
      sounds(
          engine, options.content, [this] { return savedData().enableSounds; },
          [this](std::string_view picture) { return details.voiceOf(picture); }),
      layers(run, flags, screen()) {
    for (const std::string& mistake : media().missing(details.named)) engine.report(mistake);
    saveData.load();
    // What could not be saved is on the disk as soon as there is room, or the folder is back.
    run.every(kSavesAgain, [this] {
        if (engine.files().keepsUnwritten()) engine.files().writeAgain();
    });
    run.onResize([this] { layers.placeControls(screen()); });
}

MediaFinder Game::media() {
    return {
        .hasPicture = [this](auto& file) { return hasPicture(engine.files(), file); },
        .hasSound =
            [this](auto& word) { return engine.files().hasResource(sounds.gameSoundFile(word)); }};
}

}  // namespace ravoz

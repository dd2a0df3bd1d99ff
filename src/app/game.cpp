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

// Where only the one for the other resolution is there, it is shown.
bool hasPicture(const Files& files, const std::string& file) {
    std::error_code error;
    const std::string twin = file.substr(0, file.rfind('.')) + "@2x.png";
    return std::filesystem::exists(files.resource(file), error) ||
           std::filesystem::exists(files.resource(twin), error);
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
    run.onResize([this] { layers.placeControls(screen()); });
}

MediaFinder Game::media() {
    return {
        .hasPicture = [this](auto& file) { return hasPicture(engine.files(), file); },
        .hasSound =
            [this](auto& word) {
                return std::filesystem::exists(engine.files().resource(sounds.gameSoundFile(word)));
            }};
}

}  // namespace ravoz

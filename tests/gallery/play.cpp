// Opens one game of a pack in a window, to play it again and again. Nothing is saved.
#include "content/content_error.h"
#include "content/notation/game_notation.h"
#include "content/pack_loading.h"
#include "engine/platform/curl_http.h"
#include "engine/platform/sdl_audio.h"
#include "engine/platform/window_loop.h"
#include "gallery/written_game.h"
#include "game/ravoz_math.h"
#include "support/temporary_folder.h"

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <random>
#include <string>
#include <vector>

using namespace ravoz;

namespace {

constexpr const char* kUsage =
    "play PACK LINE        a game as it is written in the content: play grade2 \"basket 3-5\"\n"
    "play PACK LEVEL GAME  a game of a level: play grade2 12 3\n";

// The line that a level's game is written in.
std::string lineOf(PackId id, int level, int game) {
    const auto content = test::source() / "content";
    const PackContent pack = loadPack(content, id);
    const std::string place = std::string(packFolder(id)) + " level " + std::to_string(level);
    if (level < 1 || level > pack.numFixedLevels()) throw ContentError({"There is no " + place});
    if (game < 1 || game > int(pack.gamesOf(level).size()))
        throw ContentError({place + " has no game " + std::to_string(game)});

    Mistakes mistakes;
    const GameNotation notation(content, id, mistakes);
    const ContentFile file(content, std::string(packFolder(id)) + "/levels.txt", mistakes);
    const std::string start = "level " + std::to_string(level) + ":";
    const auto written = std::ranges::find_if(
        file.lines(), [&](const Line& line) { return line.text.starts_with(start); });
    int games = 0;
    for (const Line& line : written->inside) {
        std::vector<std::string> reasons;  // why a line is no game
        games += int(notation.read(line.text, reasons).size());
        if (games < game) continue;
        // The memory games of a pack take turns with their layouts; this one keeps its own.
        const GameEntry& record = pack.gamesOf(level)[std::size_t(game - 1)];
        if (!record.matching || record.matching->faceUp) return line.text;
        return line.text + " matching.layout=" + std::to_string(record.matching->layout);
    }
    throw ContentError({place + " cannot be read"});
}

int play(PackId pack, int level, const std::string& line) {
    const test::TemporaryFolder folder;
    const auto content = folder.path() / "content";
    gallery::writeContent(content, pack, line);
    loadPack(content, pack);  // tells what is wrong with the line

    GameOptions game{.content = content,
                     .version = readVersion(test::source() / "editions/desktop.txt"),
                     .seed = std::random_device{}()};
    game.version.ravozMathSkip = pack;
    game.version.sceneSkip = level;
    EngineOptions options;
    options.resources = test::assets();
    options.documents = folder.path();
    options.http = std::make_unique<CurlHttp>();
    return playInWindow({.title = line, .openAudio = [] { return SdlAudio::open(test::assets()); }},
                        std::move(options),
                        [&](Engine& engine) { return std::make_shared<RavozMath>(engine, game); });
}

}  // namespace

int main(int argc, char** argv) {
    const auto pack = argc > 1 ? packOfFolder(argv[1]) : std::nullopt;
    if (!pack || argc < 3 || argc > 4) return std::fputs(kUsage, stderr), 2;
    try {
        if (argc == 3) return play(*pack, 1, argv[2]);
        const int level = wholeNumber(argv[2]).value_or(0);
        return play(*pack, level, lineOf(*pack, level, wholeNumber(argv[3]).value_or(0)));
    } catch (const ContentError& error) {
        std::cerr << error.mistakes().front() << '\n';
        return 1;
    }
}

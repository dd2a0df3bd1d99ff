#include "content/content_error.h"
#include "engine/folder_lock.h"
#include "engine/platform/curl_http.h"
#include "engine/platform/sdl_audio.h"
#include "engine/platform/window_loop.h"
#include "game/ravoz_math.h"

#include <SDL.h>

#include <filesystem>
#include <iostream>
#include <memory>
#include <random>
#include <string>

namespace {

std::filesystem::path folder(char* fromSystem) {
    const std::unique_ptr<char, decltype(&SDL_free)> text(fromSystem, SDL_free);
    return text ? text.get() : "";
}

// Where the system keeps what belongs to the player. SDL names that folder only where it can be
// made; on a full disk, or without the player's home, it may be possible later.
std::filesystem::path playerFolder() {
    if (auto made = folder(SDL_GetPrefPath("", "ravoz-math")); !made.empty()) return made;
    std::cerr << "Nothing can be saved now: " << SDL_GetError() << '\n';
    if (const char* data = SDL_getenv("XDG_DATA_HOME"))
        return std::filesystem::path(data) / "ravoz-math";
    if (const char* home = SDL_getenv("HOME"))
        return std::filesystem::path(home) / ".local/share/ravoz-math";
    return {};
}

// "US" of an American player; empty where the system does not say.
std::string country() {
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(),
                                                                   SDL_free);
    return locales && locales->country ? locales->country : "";
}

}  // namespace

// `ravoz-math [NAME]`: what the version file is called in messages, where it is a copy.
int main(int argc, char** argv) {
    using namespace ravoz;
    const std::filesystem::path assets = folder(SDL_GetBasePath()) / "assets";

    EngineOptions options;
    options.device.country = country();
    options.resources = assets;
    options.documents = playerFolder();
    const FolderLock lock(options.documents);
    if (lock.heldByAnother()) {
        std::cerr << "Ravoz Math is already open.\n";
        return 1;
    }
    options.http = std::make_unique<CurlHttp>();
    const auto openAudio = [&] {
        auto audio = SdlAudio::open(assets);
        if (!audio) std::cerr << "Nothing will be heard: " << SDL_GetError() << '\n';
        return audio;
    };
    const WindowOptions window{.title = "Ravoz Math", .openAudio = openAudio};
    try {
        const GameOptions game{
            .content = assets / "content",
            .version = readVersion(assets / "version.txt", argc > 1 ? argv[1] : ""),
            .seed = std::random_device{}()};
        const auto start = [&](Engine& engine) {
            return std::make_shared<RavozMath>(engine, game);
        };
        return playInWindow(window, std::move(options), start);
    } catch (const ContentError& error) {  // in the version file, or in what all levels share
        std::cerr << error.what() << '\n';
        return 1;
    }
}

#pragma once

#include "engine/testing/headless.h"
#include "gallery/contact_sheet.h"
#include "game/ravoz_math.h"
#include "support/paths.h"
#include "support/way.h"

#include <filesystem>
#include <functional>
#include <string>

namespace ravoz::gallery {

// The screens on which everything is looked at.
struct Screen {
    const char* name;
    PixelSize size, filmSize;
};
inline constexpr Screen kScreens[]{{"4x3", {1024, 768}, {640, 480}},
                                   {"3x2", {1152, 768}, {720, 480}},  // cuts off the most
                                   {"16x9", {1366, 768}, {854, 480}}};

// Any text as a part of a file's name.
std::string fileWord(std::string text);

// The whole game on one screen, used like a child does it, and the pictures taken meanwhile. Their
// numbers keep them in the order of the game.
class Album {
public:
    struct Options {
        std::filesystem::path folder;
        std::string chapter;  // before the names of its pictures
        const Screen* screen = &kScreens[0];
        bool film = false;  // every picture becomes a sheet of all that led to it
        Version version{};
        PackId pack = PackId::Second;
        test::Played played = test::Played::byTouch;  // in the games; `version` must allow it
        std::filesystem::path content = test::source() / "content";
    };
    Album(const Options& options, int& number);
    ~Album();

    void shoot(const std::string& name);
    void after(Millis time, const std::string& name);

    // All waiting goes through here.
    void pass(Millis time);
    bool passUntil(const std::function<bool()>& condition, Millis atMost);

    void comeTo(ScreenState state);  // until that screen takes input
    void touch(const std::string& name);
    void toChooser();
    void toMap(int finished);  // so many levels are finished

    bool playing();         // a game takes picks
    bool toNextGame();      // false when the level is won
    bool pick(bool right);  // a card, or a thing to its place; false when there is none
    void winGame();

    Headless world;
    RavozMath math;
    Rng rng{7};
    const std::unique_ptr<test::Way> way;

private:
    const Options options_;
    int& number_;
    ContactSheet film_;
    Millis lastFrame_{-1000};
};

}  // namespace ravoz::gallery

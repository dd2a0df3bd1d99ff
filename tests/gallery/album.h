#pragma once

#include "engine/testing/headless.h"
#include "gallery/contact_sheet.h"
#include "game/ravoz_math.h"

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
    bool pick(bool right);  // touches a card; false when there is none
    void winGame();

    Headless world;
    RavozMath math;

private:
    const Options options_;
    int& number_;
    ContactSheet film_;
    Millis lastFrame_{-1000};
};

}  // namespace ravoz::gallery

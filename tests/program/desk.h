#pragma once

#include "geometry/geometry.h"
#include "program/process.h"
#include "support/temporary_folder.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz::test {

// Repeats `done` until it answers true. Throws only after a time that no machine needs.
void waitFor(const std::string& what, const std::function<bool()>& done);

// A virtual display with a pointer and a keyboard, and someone in front of it who knows the game's
// pictures by sight. It is as large as the stage, so that a pixel is a unit.
class Desk {
public:
    Desk();
    ~Desk();

    const std::string& display() const { return display_; }  // ":3"

    // Where the middle of "Images/UI/<name>.png" is to be seen now.
    std::optional<Vec2> sees(const std::string& name);
    void click(Vec2 place);
    void press(const std::string& key);  // as X names it: "Return"
    void closeWindow();                  // as the cross of its frame does

private:
    struct Sample {
        int x, y;
        unsigned long colour;
    };
    struct Sight {
        int w = 0, h = 0;
        std::vector<Sample> samples;
    };
    struct Connection;

    static Sight learn(const std::string& name);
    void xdotool(std::vector<std::string> words);

    TemporaryFolder folder_;
    Process server_;
    std::string display_;
    std::unique_ptr<Connection> x_;
    std::map<std::string, Sight> known_;
};

}  // namespace ravoz::test

#pragma once

#include "engine/engine.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace ravoz {

struct HeadlessOptions {
    Device device;
    DeviceServices services;
    PixelSize screen{1024, 768};
    PixelInsets safeInsets;
    bool drawing = false;  // needed for screenshots; ten minutes pass in a second without
    std::filesystem::path resources;  // default: the built assets
    std::filesystem::path documents;  // default: a new temporary folder, removed at the end
    std::unique_ptr<Http> http;
    // A window and a loudspeaker can take part too; then `frame` paces and draws the steps.
    std::unique_ptr<Painter> painter;
    std::unique_ptr<Audio> audio;
    std::function<void(Engine&)> frame;
    std::chrono::system_clock::time_point startTime{std::chrono::hours(24 * 365 * 50)};
};

// An engine without a window, in virtual time: a test touches, drags, presses keys, lets time pass,
// reads the display list and saves pictures.
class Headless {
public:
    explicit Headless(HeadlessOptions options = {});
    ~Headless();

    Engine& engine() { return *engine_; }
    Engine* operator->() { return engine_.get(); }

    void pass(Millis time);  // step by step
    bool passUntil(const std::function<bool()>& condition, Millis atMost);

    void touch(Vec2 place, int finger = 0);  // down and up, a frame apart
    void press(Vec2 place, int finger = 0);
    void drag(Vec2 to, Millis time = 200ms, int finger = 0);
    void release(int finger = 0);
    void key(const std::string& name, int nativeKeyCode = 0);  // down and up
    void axis(int axis, double value);
    Millis lastInput() const { return lastInput_; }  // when the last of these was

    // The first shown node with this name or picture file, from the front; null when there is none.
    NodeRef find(const std::string& nameOrFile);
    std::vector<NodeRef> findAll(const std::string& nameOrFile);
    // The middle of what must be there.
    Vec2 placeOf(const std::string& nameOrFile);

    bool screenshot(const std::string& path);

private:
    void step();

    std::unique_ptr<Engine> engine_;
    std::filesystem::path temporary_;
    std::map<int, Vec2> fingers_;  // where each finger lies that is down
    std::function<void(Engine&)> frame_;
    long steps_ = 0;
    Millis lastInput_{0};
};

}  // namespace ravoz

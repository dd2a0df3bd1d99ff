#pragma once

#include "engine/audio.h"
#include "engine/census.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/input.h"
#include "engine/render/painter.h"
#include "engine/scope.h"
#include "engine/stage.h"
#include "engine/time.h"
#include "geometry/geometry.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz {

class Timeline;
class InputHub;

struct EngineOptions {
    Device device;
    DeviceServices services;
    std::filesystem::path resources, documents;
    PixelSize screen{1024, 768};
    PixelInsets safeInsets;
    std::unique_ptr<Audio> audio;      // none: silent, but with the right lengths
    std::unique_ptr<Http> http;        // none: every request fails
    std::unique_ptr<Painter> painter;  // none: nothing is drawn
    // From here the date goes on with the steps. None: the system's, which also runs while the game
    // is held.
    std::optional<std::chrono::system_clock::time_point> startTime;
};

struct AlertOptions {
    std::string title, text;
    std::vector<std::string> buttons;
};

// The game's ground: one display list, one clock, one event thread. It knows nothing of the game
// and makes no window; a driver feeds it events and lets it step (WindowLoop in play, Headless in
// tests).
class Engine {
public:
    explicit Engine(EngineOptions options);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    // One sixtieth of a second: input, answers, timers, motions, frame handlers.
    void step();
    void draw();
    // The screen has another size now. Whoever keeps things at its edges hears of it.
    void resize(PixelSize pixels, PixelInsets insets = {});

    Stage& stage() { return *stage_; }
    Audio& audio() { return *audio_; }
    Http& http() { return *http_; }
    const Files& files() const { return files_; }
    const Device& device() const { return device_; }
    const DeviceServices& services() const { return services_; }

    Millis now() const;  // since the start
    std::chrono::system_clock::time_point wallClock() const;
    LocalDate today() const { return localDate(wallClock()); }

    // A key of a remote, by the name that the game knows it by.
    void remoteKey(const KeyEvent& event);

    // Events from the driver. They are dealt with at the next step.
    void touch(TouchEvent::Phase phase, int finger, Vec2 stagePoint);
    void key(KeyEvent event);
    void axis(AxisEvent event);
    void system(SystemEvent event);
    // All later events of this touch go to `node`, wherever the finger is.
    void capture(int finger, const NodeRef& node);

    // A message over everything; `chosen` gets the index of the button. It belongs to the run.
    void alert(AlertOptions options, std::function<void(int chosen)> chosen = {});
    bool alertShown() const;

    void openUrl(const std::string& url);
    void quit() { quitting_ = true; }
    bool quitting() const { return quitting_; }
    void keepAwake(bool awake);
    bool keptAwake() const { return keepAwake_; }
    // Called for links; the window opens them, a test writes them down.
    std::function<void(const std::string&)> urlOpener;

    // Missing pictures, sounds and fonts, each named once. Tests demand that there are none.
    void report(const std::string& problem);
    const std::vector<std::string>& problems() const { return problems_; }

    Census census() const;

    Timeline& timeline() { return *timeline_; }
    InputHub& input() { return *input_; }

private:
    Device device_;
    DeviceServices services_;
    Files files_;
    std::optional<std::chrono::system_clock::time_point> startTime_;
    std::vector<std::string> problems_;
    std::unique_ptr<Timeline> timeline_;
    std::unique_ptr<InputHub> input_;
    std::unique_ptr<Painter> painter_;
    std::unique_ptr<Stage> stage_;
    std::unique_ptr<Audio> audio_;
    std::unique_ptr<Http> http_;
    std::unique_ptr<Scope> own_;  // alerts
    bool quitting_ = false, keepAwake_ = false;
    int alerts_ = 0;
};

}  // namespace ravoz

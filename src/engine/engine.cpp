/*
 * Ties the clock, stage, input, sound and network together and passes the driver's calls on to
 * them. Events from the driver are pushed to the input hub and wait there for step(), which moves
 * the parts on in a fixed order with the timeline last. Parts that the options leave out are
 * replaced by silent or failing ones, except the painter, which may stay null. Problems from
 * painter, sound and fonts all end in report().
 */
#include "engine/engine.h"

#include "engine/input_hub.h"
#include "engine/render/fonts.h"
#include "engine/render/painter.h"
#include "engine/silent_audio.h"
#include "engine/task.h"
#include "engine/timeline.h"

#include <algorithm>
#include <iostream>
#include <utility>

namespace ravoz {

namespace {

// Stands in where the machine has no network: every request fails at the next frame.
class NoHttp : public Http {
public:
    Handle get(Scope& scope, std::string, std::function<void(const HttpAnswer&)> done,
               Millis) override {
        return fail(scope, std::move(done));
    }
    Handle download(Scope& scope, std::string, std::filesystem::path,
                    std::function<void(const HttpAnswer&)> done, Millis) override {
        return fail(scope, std::move(done));
    }
    void step() override {}

private:
    static Handle fail(Scope& scope, std::function<void(const HttpAnswer&)> done) {
        // `done` goes through a timer of the scope, so the caller has its handle before the
        // failure arrives, as with a real request.
        return scope.after(0ms, [done = std::move(done)] { done({.failed = true}); });
    }
};

}  // namespace

// The order in the body matters: the stage needs the painter, the input hub needs the stage's
// root, and the scope comes last because it is given the whole engine.
Engine::Engine(EngineOptions options)
    : device_(std::move(options.device)),
      services_(options.services),
      files_(options.resources, options.documents),
      startTime_(options.startTime),
      timeline_(std::make_unique<Timeline>()),
      painter_(std::move(options.painter)) {
    fonts::open(options.resources / "Fonts");
    // Keeping `this` in the callbacks is sound because an engine can be neither copied nor moved.
    const auto tell = [this](const std::string& problem) { report(problem); };
    if (painter_) painter_->report = tell;
    stage_ = std::make_unique<Stage>(painter_.get(), options.screen, options.safeInsets);
    input_ = std::make_unique<InputHub>(stage_->root());
    audio_ =
        options.audio ? std::move(options.audio) : std::make_unique<SilentAudio>(options.resources);
    audio_->report = tell;
    http_ = options.http ? std::move(options.http) : std::make_unique<NoHttp>();
    own_ = std::make_unique<Scope>(*this);
}

// The scope ends while all other members still live, so what it stops can still reach them. The
// destructor stands here because the header only declares Timeline and InputHub, and their owners
// need the full types.
Engine::~Engine() { own_.reset(); }

void Engine::step() {
    // The timeline steps last, so now() still gives the time before this frame; the sound is told
    // the time at its end.
    audio_->step(now() + kFrame);
    http_->step();
    input_->step();
    timeline_->step();
}

void Engine::draw() {
    stage_->draw();
    // Asked after drawing, so that what this frame ran into is included. Problems already told are
    // dropped by report().
    for (const auto& problem : fonts::problems()) report(problem);
}

void Engine::resize(PixelSize pixels, PixelInsets insets) {
    // The stage goes first, so that whoever the input hub tells finds the new measures.
    stage_->resize(pixels, insets);
    input_->resized();
}

Millis Engine::now() const { return timeline_->now(); }

std::chrono::system_clock::time_point Engine::wallClock() const {
    if (!startTime_) return std::chrono::system_clock::now();
    // With a start at 12:00:00 and 90 seconds of steps this is 12:01:30, however long the steps
    // really took.
    return *startTime_ + std::chrono::duration_cast<std::chrono::system_clock::duration>(now());
}

void Engine::remoteKey(const KeyEvent& event) { input_->remoteKey(event); }

Census Engine::census() const {
    Census census;
    // The lambda is handed to itself because it cannot name itself. The root is not counted: a
    // root with one group of two boxes adds 1 + 2 = 3.
    const auto count = [&census](const auto& self, const Group& group) -> void {
        census.nodes += group.children().size();
        for (const NodeRef& child : group.children())
            if (const auto* inner = dynamic_cast<const Group*>(child.get())) self(self, *inner);
    };
    count(count, stage_->root());
    timeline_->count(census);
    input_->count(census);
    return census;
}

void Engine::touch(TouchEvent::Phase phase, int finger, Vec2 stagePoint) {
    TouchEvent event;
    event.phase = phase;
    event.finger = finger;
    event.position = stagePoint;
    input_->push(event);
}

void Engine::key(KeyEvent event) {
    // The engine's clock overwrites whatever time the driver filled in, so the same steps give the
    // same times.
    event.time = now();
    input_->push(std::move(event));
}

void Engine::axis(AxisEvent event) {
    event.time = now();
    input_->push(event);
}

void Engine::system(SystemEvent event) { input_->push(event); }

void Engine::capture(int finger, const NodeRef& node) { input_->capture(finger, node); }

bool Engine::alertShown() const { return alerts_ > 0; }

// The beginnings are compared letter by letter in lower case, and any other link is dropped
// without a report. Without a `urlOpener` nothing happens.
void Engine::openUrl(const std::string& url) {
    // Links come from settings that a server may send: only the web is opened, never a program.
    const bool web = url.starts_with("https://") || url.starts_with("http://") ||
                     url.starts_with("market://") || url.starts_with("itms-apps://");
    if (web && urlOpener) urlOpener(url);
}

void Engine::keepAwake(bool awake) { keepAwake_ = awake; }

void Engine::report(const std::string& problem) {
    // Only the exact same text counts as known. A missing picture met in every frame is thus kept
    // and printed once, in the order of first appearance.
    if (std::ranges::find(problems_, problem) != problems_.end()) return;
    problems_.push_back(problem);
    std::cerr << problem << '\n';
}

}  // namespace ravoz

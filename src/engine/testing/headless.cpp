/*
 * Drives an Engine step by step for tests and looks things up in its display tree. The constructor
 * fills in the folders and picks a painter: the one given, one that paints in memory, or one that
 * only checks that pictures exist. Input methods hand an event to the engine and then take a step,
 * so the game has reacted by the time they return. Finding walks the tree from the front and
 * passes over what is not shown.
 */
#include "engine/testing/headless.h"

#include "engine/render/canvas_painter.h"
#include "engine/render/pixels.h"
#include "engine/testing/blind_painter.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <unordered_set>
#include <utility>

namespace ravoz {
namespace {

// Steps are a sixtieth of a second, so drawing on one in six gives ten drawings for a second of
// game time.
constexpr int stepsADrawing = 6;

// Draws nothing, but tells of missing pictures as if it did.
class Inspector : public BlindPainter {
public:
    explicit Inspector(Files files) : files_(std::move(files)) {}

    void picture(const std::string& file, Folder folder, const Picture::Mask& mask, Rect,
                 const Transform&, Colour) override {
        look(file, folder);
        if (!mask.file.empty()) look(mask.file, Folder::Resources);
    }
    void swarm(const std::string& file, std::span<const Swarm::Item> items, const Transform&,
               double) override {
        // A swarm without items shows no picture, so a missing file does not matter yet.
        if (!items.empty()) look(file, Folder::Resources);
    }
    void preload(const std::string& file, Folder folder) override { look(file, folder); }

private:
    void look(const std::string& file, Folder folder) {
        // The comparison picks the set: 1 for Documents, 0 for other folders, so equal names in
        // the two are checked apart. Inserting fails for a name seen before, so a missing picture
        // is reported once, however often it is drawn.
        if (!seen_[folder == Folder::Documents].insert(file).second) return;
        if (const auto found = pictureFile(files_, file, folder, true); !found.found && report)
            report("Picture missing: " + found.path.string());
    }
    Files files_;
    std::unordered_set<std::string> seen_[2];
};

// Goes from the last child to the first and into a group before looking at the group itself, so
// matches come out front to back. A hidden or fully transparent node is left out with all that is
// below it.
void collect(const Group& group, const std::string& wanted, std::vector<NodeRef>& found) {
    for (auto it = group.children().rbegin(); it != group.children().rend(); ++it) {
        const Node& node = **it;
        if (!node.visible || node.alpha <= 0) continue;
        if (const auto* inner = dynamic_cast<const Group*>(&node)) collect(*inner, wanted, found);
        const auto* picture = dynamic_cast<const Picture*>(&node);
        const auto* swarm = dynamic_cast<const Swarm*>(&node);
        if (node.name == wanted || (picture && picture->file() == wanted) ||
            (swarm && swarm->file() == wanted))
            found.push_back(*it);
    }
}

std::filesystem::path newFolder() {
    // mkdtemp writes the real name over the six X's, so it needs a string of its own that it may
    // change.
    std::string name = (std::filesystem::temp_directory_path() / "ravoz-XXXXXX").string();
    return mkdtemp(name.data()) ? name : throw std::runtime_error("No temporary folder: " + name);
}

}  // namespace

Headless::Headless(HeadlessOptions options) : frame_(std::move(options.frame)) {
    if (options.resources.empty()) options.resources = RAVOZ_ASSETS;
    // temporary_ is set only for a folder made here; one that the caller gave is therefore not
    // removed by the destructor.
    if (options.documents.empty()) options.documents = temporary_ = newFolder();
    EngineOptions engine;
    engine.device = std::move(options.device);
    engine.services = options.services;
    engine.resources = options.resources;
    engine.documents = options.documents;
    engine.screen = options.screen;
    engine.safeInsets = options.safeInsets;
    engine.http = std::move(options.http);
    engine.audio = std::move(options.audio);
    engine.startTime = options.startTime;
    Files files(options.resources, options.documents);
    if (options.painter)
        engine.painter = std::move(options.painter);
    else if (options.drawing)
        engine.painter = paintOffscreen(memoryCanvas(), std::move(files));
    else
        engine.painter = std::make_unique<Inspector>(std::move(files));
    engine_ = std::make_unique<Engine>(std::move(engine));
}

Headless::~Headless() {
    // The engine ends before the folder that holds its documents is removed.
    engine_.reset();
    // With an error code remove_all reports failure instead of throwing, which a destructor must
    // not do.
    std::error_code ignored;
    if (!temporary_.empty()) std::filesystem::remove_all(temporary_, ignored);
}

void Headless::step() {
    // The callback takes over the whole step, and steps_ does not count it. It must advance the
    // engine's clock, or the loops in pass and passUntil do not end.
    if (frame_) return frame_(*engine_);
    engine_->step();
    if (++steps_ % stepsADrawing == 0) engine_->draw();
}

void Headless::pass(Millis time) {
    // Ending a thousandth of a frame early keeps rounding from adding a step: 100 ms take six
    // steps, as five reach only 83.3 ms.
    const Millis end = engine_->now() + time - kFrame / 1000;
    while (engine_->now() < end) step();
}

bool Headless::passUntil(const std::function<bool()>& condition, Millis atMost) {
    const Millis end = engine_->now() + atMost;
    // The condition is looked at before the time, so one that already holds costs no step, and one
    // that comes true on the last step still counts.
    while (!condition()) {
        if (engine_->now() >= end) return false;
        step();
    }
    return true;
}

void Headless::touch(Vec2 place, int finger) {
    press(place, finger);
    release(finger);
}

void Headless::press(Vec2 place, int finger) {
    lastInput_ = engine_->now();
    fingers_[finger] = place;
    engine_->touch(TouchEvent::Phase::began, finger, place);
    step();
}

void Headless::drag(Vec2 to, Millis time, int finger) {
    // The finger must be down, as its start is the place that press or an earlier drag stored.
    const Vec2 from = fingers_[finger];
    // The 200 ms by default make 12 moves. There is at least one, so even a drag of no length
    // arrives at `to`.
    const int frames = std::max(1, static_cast<int>(std::lround(time / kFrame)));
    for (int i = 1; i <= frames; ++i) {
        fingers_[finger] = from + (to - from) * (static_cast<double>(i) / frames);
        engine_->touch(TouchEvent::Phase::moved, finger, fingers_[finger]);
        step();
    }
}

void Headless::release(int finger) {
    lastInput_ = engine_->now();
    // The finger lifts where it last lay, so its place is forgotten only after the event.
    engine_->touch(TouchEvent::Phase::ended, finger, fingers_[finger]);
    fingers_.erase(finger);
    step();
}

void Headless::key(const std::string& name, int nativeKeyCode) {
    lastInput_ = engine_->now();
    for (const auto phase : {KeyEvent::Phase::down, KeyEvent::Phase::up}) {
        engine_->key({.keyName = name, .phase = phase, .nativeKeyCode = nativeKeyCode});
        step();
    }
}

void Headless::axis(int axis, double value) {
    lastInput_ = engine_->now();
    engine_->axis({.axis = axis, .value = value});
    step();
}

NodeRef Headless::find(const std::string& nameOrFile) {
    const auto all = findAll(nameOrFile);
    return all.empty() ? nullptr : all.front();
}

std::vector<NodeRef> Headless::findAll(const std::string& nameOrFile) {
    std::vector<NodeRef> found;
    collect(engine_->stage().root(), nameOrFile, found);
    return found;
}

Vec2 Headless::placeOf(const std::string& nameOrFile) {
    const NodeRef node = find(nameOrFile);
    return node ? node->stageBounds().centre()
                : throw std::runtime_error("not on the screen: " + nameOrFile);
}

bool Headless::screenshot(const std::string& path) { return engine_->stage().screenshot(path); }

}  // namespace ravoz

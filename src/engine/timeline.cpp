/*
 * Keeps game time as a count of frames and runs what depends on it. A step first moves the clock,
 * then runs the timers, the motions and the frame handlers in this order, so a handler sees nodes
 * where the motions have just put them. Callers share the tasks and can pause or end them between
 * or during steps, which is why the loops look at `alive` and `paused` again.
 */
#include "engine/timeline.h"

#include <algorithm>
#include <array>

namespace ravoz {

namespace {

// A moment counts as reached when only rounding separates it from now.
constexpr Millis kRounding{1e-6};

// The order must be that of targets(), since begin() pairs the two by index.
constexpr std::array<double Node::*, 8> kProperties{&Node::x,      &Node::y,      &Node::rotation,
                                                    &Node::xScale, &Node::yScale, &Node::alpha,
                                                    &Node::width,  &Node::height};

std::array<std::optional<double>, 8> targets(const Motion& m) {
    return {m.x, m.y, m.rotation, m.xScale, m.yScale, m.alpha, m.width, m.height};
}

}  // namespace

struct Timeline::Timer : Task {
    // `due` is the next moment to act, in game time.
    Millis due{0}, period{0};
    int left = 1;  // -1: without end
    Action action;
};

struct Timeline::FrameHandler : Task {
    Action action;
};

struct Timeline::Moving : Task {
    struct Track {
        double Node::*property = nullptr;
        double from = 0, to = 0;
    };
    // Weak, so that a motion does not keep a node alive that the game has let go.
    std::weak_ptr<Node> node;
    Motion motion;
    Millis start{0};
    // `wasPlaced` tells a node that has lost its parent, whose motion ends, from one that has not
    // been given a parent yet, whose motion goes on.
    bool begun = false, wasPlaced = false;
    std::vector<Track> tracks;
};

Timeline::Timeline() = default;
Timeline::~Timeline() = default;

std::shared_ptr<Task> Timeline::timer(Millis delay, Action action, int times, Millis period) {
    auto timer = std::make_shared<Timer>();
    timer->due = now() + std::max(delay, Millis{0});
    timer->period = std::max(period, Millis{0});
    timer->left = times;
    timer->action = std::move(action);
    timers_.push_back(timer);
    return timer;
}

std::shared_ptr<Task> Timeline::eachFrame(Action action) {
    auto handler = std::make_shared<FrameHandler>();
    handler->action = std::move(action);
    frameHandlers_.push_back(handler);
    return handler;
}

std::shared_ptr<Task> Timeline::move(const NodeRef& node, Motion motion) {
    auto moving = std::make_shared<Moving>();
    moving->node = node;
    moving->start = now() + std::max(motion.delay, Millis{0});
    moving->wasPlaced = node && node->parent() != nullptr;
    moving->motion = std::move(motion);
    if (!node) {
        // Without a node the caller still gets a task, one that has already ended.
        moving->alive = false;
        return moving;
    }
    if (moving->motion.from) begin(*moving, *node);  // it stands at the start values from now on
    motions_.push_back(moving);
    return moving;
}

void Timeline::still(const Node& node) {
    for (const auto& motion : motions_)
        if (motion->node.lock().get() == &node) motion->end();
}

void Timeline::count(Census& census) const {
    const auto living = [](const auto& tasks) {
        return std::size_t(
            std::ranges::count_if(tasks, [](const auto& task) { return task->alive; }));
    };
    census.timers = living(timers_);
    census.motions = living(motions_);
    census.frameHandlers = living(frameHandlers_);
}

// Fixes both ends of each property given. With x at 10 and a motion to 50, the track runs from 10
// to 50; with `from` set, x jumps to 50 and runs back to 10.
void Timeline::begin(Moving& moving, Node& node) {
    moving.begun = true;
    const auto given = targets(moving.motion);
    for (std::size_t i = 0; i < kProperties.size(); ++i) {
        if (!given[i]) continue;
        double& value = node.*kProperties[i];
        const double start = moving.motion.from ? *given[i] : value;
        moving.tracks.push_back({kProperties[i], start, moving.motion.from ? value : *given[i]});
        value = start;
    }
    // What these properties did before ends.
    for (const auto& other : motions_) {
        // Older motions of the node lose only the properties that the new one takes. One that
        // moved x and alpha goes on with alpha, and its `done` still comes at its time, even with
        // no track left.
        if (other.get() == &moving || !other->alive || other->node.lock().get() != &node) continue;
        std::erase_if(other->tracks, [&](const Moving::Track& track) {
            return std::ranges::any_of(moving.tracks, [&](const Moving::Track& mine) {
                return mine.property == track.property;
            });
        });
    }
}

void Timeline::runTimers() {
    // Timers act in the order of their moments; one that is started meanwhile waits for the next
    // frame, so a chain of them always lets the frame end.
    std::vector<std::shared_ptr<Timer>> due;
    // The due timers are gathered first, as an action may add to timers_ and so upset a loop over
    // it.
    for (const auto& timer : timers_) {
        if (!timer->alive) continue;
        if (timer->paused)
            timer->due += kFrame;
        else if (timer->due <= now() + kRounding)
            due.push_back(timer);
    }
    // Stable, so timers with the same moment act in the order they were started.
    std::ranges::stable_sort(due, {}, [](const auto& timer) { return timer->due; });
    for (const auto& timer : due) {
        // An earlier action of this frame may have ended or paused it.
        if (!timer->alive || timer->paused) continue;
        if (timer->left > 0) --timer->left;
        // The next moment counts from the last due one, not from now, so lateness does not add up.
        // A period under a frame is stretched to one: 10 ms become 16.7.
        if (timer->left == 0)
            timer->alive = false;
        else
            timer->due += std::max(timer->period, kFrame);
        timer->action();
    }
    due.clear();
    runTasks(timers_, [](Timer&) {});
}

void Timeline::step() {
    ++frames_;
    runTimers();

    runTasks(motions_, [this](Moving& moving) {
        const NodeRef node = moving.node.lock();
        if (!node || (moving.wasPlaced && !node->parent())) return moving.end();
        if (moving.paused) {
            // The start moves along with the clock, so a pause uses up none of the delay or the
            // time.
            moving.start += kFrame;
            return;
        }
        moving.wasPlaced |= node->parent() != nullptr;
        if (now() + kRounding < moving.start) return;
        // Start values are read when the delay is over, not when the motion was asked for.
        if (!moving.begun) begin(moving, *node);
        const Millis length = moving.motion.time, passed = now() - moving.start;
        // A motion of no length is over at once, which also keeps the division below from meeting
        // zero.
        const bool over = passed + kRounding >= length;
        const double share = over ? 1 : eased(moving.motion.ease, passed / length);
        // From 10 to 50, a share of 0.25 gives 20. The last step sets the target itself, free of
        // rounding.
        for (const Moving::Track& track : moving.tracks)
            (*node).*track.property =
                over ? track.to : track.from + (track.to - track.from) * share;
        if (!over) return;
        // The motion is over before `done` runs, so that it can start the next one on the same
        // node.
        moving.alive = false;
        if (moving.motion.done) moving.motion.done();
    });

    runTasks(frameHandlers_, [](FrameHandler& handler) {
        if (!handler.paused) handler.action();
    });
}

}  // namespace ravoz

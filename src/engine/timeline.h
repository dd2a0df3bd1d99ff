#pragma once

#include "engine/census.h"
#include "engine/display.h"
#include "engine/scope.h"
#include "engine/task.h"
#include "engine/time.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace ravoz {

// The engine's clock and all that happens by it: timers, motions, frame handlers. Game code reaches
// it through a Scope, which ends what it started.
class Timeline {
public:
    Timeline();
    ~Timeline();

    Millis now() const { return kFrame * static_cast<double>(frames_); }
    std::int64_t frames() const { return frames_; }
    void step();

    std::shared_ptr<Task> timer(Millis delay, Action action, int times, Millis period);
    std::shared_ptr<Task> eachFrame(Action action);
    std::shared_ptr<Task> move(const NodeRef& node, Motion motion);
    void still(const Node& node);
    void count(Census& census) const;

private:
    struct Timer;
    struct FrameHandler;
    struct Moving;

    void runTimers();
    void begin(Moving& moving, Node& node);

    std::int64_t frames_ = 0;
    std::vector<std::shared_ptr<Timer>> timers_;
    std::vector<std::shared_ptr<FrameHandler>> frameHandlers_;
    std::vector<std::shared_ptr<Moving>> motions_;
};

}  // namespace ravoz

/*
 * Ties tasks and nodes to the life of a scope. Each starting method lets the timeline or the input
 * hub make a task and passes it through `keep`, which stores it and returns a handle. The scope
 * shares ownership of its tasks, while handles and the list of nodes refer weakly, so neither
 * keeps anything alive.
 */
#include "engine/scope.h"

#include "engine/engine.h"
#include "engine/input_hub.h"
#include "engine/task.h"
#include "engine/timeline.h"

#include <cassert>
#include <utility>

namespace ravoz {

// The lock holds the task while it ends, even if the scope lets go of it meanwhile. Once the task
// is gone, this does nothing.
void Handle::cancel() {
    if (const auto task = task_.lock()) task->end();
}

void Handle::pause() {
    if (const auto task = task_.lock()) task->paused = true;
}

void Handle::resume() {
    if (const auto task = task_.lock()) task->paused = false;
}

// A paused task still counts as active.
bool Handle::active() const {
    const auto task = task_.lock();
    return task && task->alive;
}

Scope::Scope(Engine& engine) : engine_(engine) {}

Scope::~Scope() {
    sweepAt_ = 0;  // from now on nothing can be started
    end();
}

void Scope::end() {
    // The lists are emptied first, so a handler that calls `end` again or starts something new
    // works on fresh lists and not on those being walked. The local copies keep each task alive
    // until all have ended.
    const auto tasks = std::exchange(tasks_, {});
    const auto nodes = std::exchange(nodes_, {});
    for (const auto& task : tasks) task->end();
    for (const auto& node : nodes)
        if (const NodeRef living = node.lock()) living->remove();
}

Handle Scope::keep(std::shared_ptr<Task> task) {
    assert(sweepAt_ > 0 &&
           "this scope is gone: start it in one that lives as long as it is needed");
    // Ended tasks and dead nodes are swept out only now and then. If 10 of 64 entries are left,
    // the next sweep comes at 84; as the limit grows with what lives, adding stays cheap.
    if (tasks_.size() + nodes_.size() >= sweepAt_) {
        std::erase_if(tasks_, [](const auto& old) { return !old->alive; });
        std::erase_if(nodes_, [](const auto& old) { return old.expired(); });
        sweepAt_ = 64 + 2 * (tasks_.size() + nodes_.size());
    }
    tasks_.push_back(task);
    return Handle(task);
}

Handle Scope::after(Millis delay, Action action) {
    return keep(engine_.timeline().timer(delay, std::move(action), 1, delay));
}

Handle Scope::every(Millis period, Action action, int times) {
    return keep(engine_.timeline().timer(period, std::move(action), times, period));
}

Handle Scope::eachFrame(Action action) {
    return keep(engine_.timeline().eachFrame(std::move(action)));
}

Handle Scope::move(const NodeRef& node, Motion motion) {
    return keep(engine_.timeline().move(node, std::move(motion)));
}

// Starts nothing, so there is no task to keep and no handle.
void Scope::still(const NodeRef& node) {
    if (node) engine_.timeline().still(*node);
}

Handle Scope::onTouch(const NodeRef& node, TouchHandler handler) {
    return keep(engine_.input().onTouch(node, std::move(handler)));
}

Handle Scope::onTouch(TouchHandler handler) {
    return keep(engine_.input().onTouch(std::move(handler)));
}

Handle Scope::onKey(KeyHandler handler) { return keep(engine_.input().onKey(std::move(handler))); }

Handle Scope::onAxis(AxisHandler handler) {
    return keep(engine_.input().onAxis(std::move(handler)));
}

Handle Scope::onSystem(std::function<void(const SystemEvent&)> handler) {
    return keep(engine_.input().onSystem(std::move(handler)));
}

Handle Scope::onRemoteKey(std::function<void(const KeyEvent&)> handler) {
    return keep(engine_.input().onRemoteKey(std::move(handler)));
}

Handle Scope::onResize(Action handler) {
    return keep(engine_.input().onResize(std::move(handler)));
}

// Held weakly: a node that is gone by the end of the scope is skipped, and its entry is cleared by
// a later sweep in `keep`.
void Scope::adopt(const NodeRef& node) {
    if (node) nodes_.push_back(node);
}

}  // namespace ravoz

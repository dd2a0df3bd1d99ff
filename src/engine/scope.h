#pragma once

#include "engine/display.h"
#include "engine/input.h"
#include "engine/time.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz {

class Engine;
struct Task;

// Something started in a scope: it can be ended, held and let go on, and asked whether it still
// runs. A handle may outlive what it stands for; a default-made one stands for nothing.
class Handle {
public:
    Handle() = default;
    explicit Handle(std::weak_ptr<Task> task) : task_(std::move(task)) {}
    void cancel();
    void pause();
    void resume();
    bool active() const;

private:
    std::weak_ptr<Task> task_;
};

// A tween: where a node is to go, and how. Only the properties that are given move.
struct Motion {
    std::optional<double> x{}, y{}, rotation{}, xScale{}, yScale{}, alpha{}, width{}, height{};
    Millis time{500};
    Ease ease = Ease::linear;
    Millis delay{0};
    bool from = false;  // start at the given values and end at the present ones
    Action done{};      // after the last step; not when cancelled or when the node is removed
};

// Everything that one part of the game has started: the run, a screen, a level, one game. When the
// scope ends, its timers, transitions, handlers, downloads and nodes end with it, and nothing of it
// happens afterwards (RAII). Ending the scope inside one of its own handlers is safe.
class Scope {
public:
    explicit Scope(Engine& engine);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

    void end();  // ends all that was started; the scope can be used anew
    Engine& engine() const { return engine_; }

    Handle after(Millis delay, Action action);
    Handle every(Millis period, Action action, int times = -1);  // -1: until it is ended
    Handle eachFrame(Action action);

    // Moves a node. A later motion of the same property takes it over from an earlier one.
    Handle move(const NodeRef& node, Motion motion);
    // Stops every motion of the node, whoever started it; nothing jumps.
    void still(const NodeRef& node);

    // Touches on a node, and touches anywhere that no node has dealt with.
    Handle onTouch(const NodeRef& node, TouchHandler handler);
    Handle onTouch(TouchHandler handler);
    // Keys and axes; the handler added last is asked first.
    Handle onKey(KeyHandler handler);
    Handle onAxis(AxisHandler handler);
    Handle onSystem(std::function<void(const SystemEvent&)> handler);

    // The keys of a TV box's remote, by the game's names (Engine::remoteKey).
    Handle onRemoteKey(std::function<void(const KeyEvent&)> handler);
    // The screen has another size now: whoever keeps things at its edges moves them.
    Handle onResize(Action handler);

    // Removes the node from the display list when the scope ends.
    template <class T>
    std::shared_ptr<T> own(std::shared_ptr<T> node) {
        adopt(node);
        return node;
    }

    // Ties a task made elsewhere in the engine to this scope.
    Handle keep(std::shared_ptr<Task> task);

private:
    void adopt(const NodeRef& node);

    Engine& engine_;
    std::vector<std::shared_ptr<Task>> tasks_;
    std::vector<std::weak_ptr<Node>> nodes_;
    std::size_t sweepAt_ = 64;
};

}  // namespace ravoz

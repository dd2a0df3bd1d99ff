#pragma once

#include "engine/census.h"
#include "engine/input.h"
#include "engine/task.h"

#include <functional>
#include <map>
#include <memory>
#include <unordered_map>
#include <variant>
#include <vector>

namespace ravoz {

// Brings every event to those who asked for it. A touch goes to the topmost visible node under the
// finger that has a handler, then to those behind it and to the groups that hold them, until one
// deals with it; then to the handlers of the whole screen.
class InputHub {
public:
    explicit InputHub(Group& root) : root_(root) {}

    void push(TouchEvent event) { queue_.emplace_back(std::move(event)); }
    void push(KeyEvent event) { queue_.emplace_back(std::move(event)); }
    void push(AxisEvent event) { queue_.emplace_back(event); }
    void push(SystemEvent event) { queue_.emplace_back(event); }
    void step();  // deals with all that came since the last frame

    void remoteKey(const KeyEvent& event);
    void resized();
    void capture(int finger, const NodeRef& node);
    void count(Census& census) const;

    std::shared_ptr<Task> onTouch(const NodeRef& node, TouchHandler handler);
    std::shared_ptr<Task> onTouch(TouchHandler handler);
    std::shared_ptr<Task> onKey(KeyHandler handler);
    std::shared_ptr<Task> onAxis(AxisHandler handler);
    std::shared_ptr<Task> onSystem(std::function<void(const SystemEvent&)> handler);
    std::shared_ptr<Task> onRemoteKey(std::function<void(const KeyEvent&)> handler);
    std::shared_ptr<Task> onResize(Action handler);

private:
    template <class F>
    struct Listening : Task {
        F handler;
        std::weak_ptr<Node> node;
    };
    template <class F>
    using Listeners = std::vector<std::shared_ptr<Listening<F>>>;

    struct Finger {
        Vec2 start;
        std::weak_ptr<Node> captor;
        bool captured = false;
    };

    void deliver(TouchEvent event);
    void deliver(const KeyEvent& event);
    void deliver(const AxisEvent& event);
    void deliver(const SystemEvent& event);
    bool ask(const NodeRef& node, TouchEvent& event);
    void forgetGone();

    Group& root_;
    std::vector<std::variant<TouchEvent, KeyEvent, AxisEvent, SystemEvent>> queue_;
    std::map<int, Finger> fingers_;
    std::unordered_map<const Node*, Listeners<TouchHandler>> nodeTouches_;
    std::size_t sweepAt_ = 64;  // nodes
    Listeners<TouchHandler> screenTouches_;
    Listeners<KeyHandler> keys_;
    Listeners<AxisHandler> axes_;
    Listeners<std::function<void(const SystemEvent&)>> systems_;
    Listeners<std::function<void(const KeyEvent&)>> remoteKeys_;
    Listeners<Action> resizes_;
};

}  // namespace ravoz

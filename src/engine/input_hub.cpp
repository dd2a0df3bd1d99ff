/*
 * Queues input events and hands them to the listeners when `step` is called. Touches, keys and the
 * handlers of the whole screen are asked from the latest listener back until one answers true;
 * axis and system events go to every listener that is alive and not paused. Each `on...` method
 * returns a task that its owner can end, and ended ones are cleared out later, after an event or
 * before a list grows. Remote keys and resizes skip the queue and are told at once.
 */
#include "engine/input_hub.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

template <class Listeners>
void forgetEnded(Listeners& listeners) {
    runTasks(listeners, [](auto&) {});
}

// The ended ones go before the list grows: an event of their kind may never come.
template <class F, class Listeners>
auto listen(Listeners& listeners, F handler) {
    // Clearing only when the list is full keeps adding cheap and still stops ended listeners from
    // making it grow.
    if (listeners.size() == listeners.capacity()) forgetEnded(listeners);
    auto listening = std::make_shared<typename Listeners::value_type::element_type>();
    listening->handler = std::move(handler);
    listeners.push_back(listening);
    return listening;
}

// Asks the handler that was added last first, until one answers true.
template <class Listeners, class Event>
bool askLatestFirst(Listeners& listeners, const Event& event) {
    const Listeners now = listeners;  // handlers may add and end others
    // The copy also keeps each listener in existence while its handler runs. `alive` is checked
    // just before each call, so one that was ended by an earlier handler is not asked, and one
    // that was just added waits for the next event.
    bool handled = false;
    for (auto it = now.rbegin(); it != now.rend() && !handled; ++it)
        if ((*it)->alive && !(*it)->paused) handled = (*it)->handler(event);
    forgetEnded(listeners);
    return handled;
}

template <class Listeners, class... Event>
void tellAll(Listeners& listeners, const Event&... event) {
    const Listeners now = listeners;
    for (const auto& listening : now)
        if (listening->alive && !listening->paused) listening->handler(event...);
    forgetEnded(listeners);
}

}  // namespace

void InputHub::step() {
    // The queue is emptied first, so what a handler pushes is dealt with at the next step.
    for (auto& event : std::exchange(queue_, {}))
        std::visit([this](auto& e) { deliver(std::move(e)); }, event);
}

bool InputHub::ask(const NodeRef& node, TouchEvent& event) {
    const auto it = nodeTouches_.find(node.get());
    if (it == nodeTouches_.end()) return false;
    event.target = node;
    // A copy, because a handler may call `onTouch`, whose sweep can erase this entry from the map.
    auto listeners = it->second;
    // An earlier node may have lived at the same address.
    std::erase_if(listeners, [](const auto& l) { return l->node.expired(); });
    return askLatestFirst(listeners, event);
}

void InputHub::deliver(TouchEvent event) {
    Finger& finger = fingers_[event.finger];
    // A new touch forgets the captor of an earlier one with the same finger number.
    if (event.began()) finger = {event.position, {}, false};
    event.start = finger.start;

    // `captured` is kept apart from the weak `captor`: when the captor is gone or off the stage,
    // the rest of the touch goes to nobody instead of to whatever lies under the finger.
    if (finger.captured) {
        const NodeRef captor = finger.captor.lock();
        if (captor && captor->isOnStage()) ask(captor, event);
    } else {
        const auto under = root_.touchedAt(event.position);
        // The nodes are found once, but a handler may take others off the stage, so each is
        // checked again before it is asked.
        const bool handled = std::ranges::any_of(
            under, [&](const NodeRef& node) { return node->isOnStage() && ask(node, event); });
        // `ask` has left the last node in here; handlers of the whole screen get null.
        event.target = nullptr;
        if (!handled) askLatestFirst(screenTouches_, event);
    }
    if (event.over()) fingers_.erase(event.finger);
}

// Things come and go, and on TV boxes nobody ever touches them.
void InputHub::forgetGone() {
    if (nodeTouches_.size() < sweepAt_) return;
    std::vector<Listeners<TouchHandler>> ended;  // destroyed once the map is whole again
    std::erase_if(nodeTouches_, [&](auto& entry) {
        if (std::ranges::any_of(entry.second,
                                [](const auto& l) { return l->alive && !l->node.expired(); }))
            return false;
        ended.push_back(std::move(entry.second));
        return true;
    });
    // The limit grows with what is left, so sweeps stay rare: with 10 nodes left, the next one
    // comes at 84.
    sweepAt_ = 64 + 2 * nodeTouches_.size();
}

void InputHub::deliver(const KeyEvent& event) { askLatestFirst(keys_, event); }

void InputHub::deliver(const AxisEvent& event) { tellAll(axes_, event); }

void InputHub::deliver(const SystemEvent& event) { tellAll(systems_, event); }

void InputHub::remoteKey(const KeyEvent& event) { tellAll(remoteKeys_, event); }

void InputHub::resized() { tellAll(resizes_); }

void InputHub::capture(int finger, const NodeRef& node) {
    const auto it = fingers_.find(finger);
    // Only a finger that is down can be captured. A null node lets it go again, and its next event
    // is looked up by position.
    if (it == fingers_.end()) return;
    it->second.captor = node;
    it->second.captured = node != nullptr;
}

void InputHub::count(Census& census) const {
    const auto add = [&census](const auto& listeners) {
        for (const auto& listening : listeners) census.listeners += listening->alive;
    };
    // Listeners whose node has gone may still be in the map until a sweep, so they are left out
    // here.
    for (const auto& [node, listeners] : nodeTouches_)
        for (const auto& listening : listeners)
            census.listeners += listening->alive && !listening->node.expired();
    add(screenTouches_);
    add(keys_);
    add(axes_);
    add(systems_);
    add(remoteKeys_);
    add(resizes_);
}

std::shared_ptr<Task> InputHub::onTouch(const NodeRef& node, TouchHandler handler) {
    // Without a node there is nothing to listen to, but the caller still gets a task it can end.
    if (!node) return std::make_shared<Task>();
    // Must come before the lookup, as the sweep could erase the very list that `listeners` refers
    // to.
    forgetGone();
    auto& listeners = nodeTouches_[node.get()];
    // An earlier node may have lived at the same address.
    std::erase_if(listeners, [](const auto& l) { return !l->alive || l->node.expired(); });
    const auto listening = listen(listeners, std::move(handler));
    // The map's key is a bare address; this weak pointer is what tells this node from a later one
    // at the same place.
    listening->node = node;
    return listening;
}

std::shared_ptr<Task> InputHub::onTouch(TouchHandler handler) {
    return listen(screenTouches_, std::move(handler));
}

std::shared_ptr<Task> InputHub::onKey(KeyHandler handler) {
    return listen(keys_, std::move(handler));
}

std::shared_ptr<Task> InputHub::onAxis(AxisHandler handler) {
    return listen(axes_, std::move(handler));
}

std::shared_ptr<Task> InputHub::onSystem(std::function<void(const SystemEvent&)> handler) {
    return listen(systems_, std::move(handler));
}

std::shared_ptr<Task> InputHub::onRemoteKey(std::function<void(const KeyEvent&)> handler) {
    return listen(remoteKeys_, std::move(handler));
}

std::shared_ptr<Task> InputHub::onResize(Action handler) {
    return listen(resizes_, std::move(handler));
}

}  // namespace ravoz

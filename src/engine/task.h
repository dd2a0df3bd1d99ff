#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace ravoz {

// Something that has been started and may still act: a timer, a motion, a handler. Whoever runs it
// holds a reference while it acts, so it can be ended, by itself too, at any moment.
struct Task {
    virtual ~Task() = default;
    bool alive = true;
    bool paused = false;
    void end() { alive = false; }
};

// Runs `act` on every living task that was in the list when the call began, then forgets the ended
// ones. Tasks may be added and ended meanwhile.
template <class T, class Act>
void runTasks(std::vector<std::shared_ptr<T>>& tasks, Act act) {
    const std::size_t count = tasks.size();
    for (std::size_t i = 0; i < count; ++i) {
        // NOLINTNEXTLINE(performance-unnecessary-copy-initialization): the list may move meanwhile
        const std::shared_ptr<T> task = tasks[i];
        if (task->alive) act(*task);
    }
    // What an ended task holds may do anything when it is destroyed, so the list is whole by then.
    std::vector<std::shared_ptr<T>> ended;
    std::size_t kept = 0;
    for (std::size_t i = 0; i < tasks.size(); ++i) {
        if (!tasks[i]->alive)
            ended.push_back(std::move(tasks[i]));
        else if (kept++ != i)
            tasks[kept - 1] = std::move(tasks[i]);
    }
    tasks.resize(kept);
}

}  // namespace ravoz

#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace ravoz {

// A few threads beside the game's own, for work that only turns files into memory. What has not
// begun when they end is dropped.
class Workers {
public:
    explicit Workers(unsigned count) {
        for (unsigned i = 0; i < count; ++i)
            threads_.emplace_back([this](const std::stop_token& stop) { work(stop); });
    }

    // What is urgent comes before all that waits.
    template <class Result>
    std::future<Result> run(std::function<Result()> job, bool urgent = false) {
        auto task = std::make_shared<std::packaged_task<Result()>>(std::move(job));
        {
            const std::lock_guard lock(mutex_);
            jobs_.insert(urgent ? jobs_.begin() : jobs_.end(), [task] { (*task)(); });
        }
        awake_.notify_one();
        return task->get_future();
    }

private:
    void work(const std::stop_token& stop) {
        for (;;) {
            std::unique_lock lock(mutex_);
            if (!awake_.wait(lock, stop, [&] { return !jobs_.empty(); }) || stop.stop_requested())
                return;
            const auto job = std::move(jobs_.front());
            jobs_.pop_front();
            lock.unlock();
            job();
        }
    }

    std::mutex mutex_;
    std::condition_variable_any awake_;
    std::deque<std::function<void()>> jobs_;
    std::vector<std::jthread> threads_;
};

}  // namespace ravoz

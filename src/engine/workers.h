#pragma once

#ifdef __linux__
#include <sched.h>
#include <sys/resource.h>
#endif

#include <atomic>
#include <chrono>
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

// Work that has been handed to the workers. Whoever cannot wait until one of them is free does it
// itself.
template <class Result>
class Job {
public:
    Job() = default;
    explicit Job(std::function<Result()> work)
        : task_(std::make_shared<Task>(std::packaged_task<Result()>(std::move(work)))),
          result_(task_->work.get_future()) {}

    bool pending() const { return result_.valid(); }  // its result has not been taken
    bool ready() const {
        return pending() && result_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }
    void finish() const {
        task_->run();
        result_.wait();
    }
    Result take() {
        finish();
        return result_.get();
    }

private:
    friend class Workers;
    struct Task {
        std::packaged_task<Result()> work;
        std::atomic_flag begun{};

        void run() {
            if (!begun.test_and_set()) work();
        }
    };
    std::shared_ptr<Task> task_;
    std::future<Result> result_;
};

// A thread pool: a few threads beside the game's own, for work that touches nothing of the game.
// What has not begun when they end is dropped.
class Workers {
public:
    // Who works `ahead` gives way to the game's thread; who works `along` is part of a frame.
    enum class Pace { ahead, along };

    explicit Workers(unsigned count, Pace pace = Pace::ahead) {
        for (unsigned i = 0; i < count; ++i)
            threads_.emplace_back([this, pace](const std::stop_token& stop) {
                if (pace == Pace::ahead) giveWay();
                work(stop);
            });
    }

    // What is urgent comes before all that waits.
    template <class Result>
    Job<Result> run(std::function<Result()> work, bool urgent = false) {
        Job<Result> job(std::move(work));
        {
            const std::lock_guard lock(mutex_);
            jobs_.insert(urgent ? jobs_.begin() : jobs_.end(), [task = job.task_] { task->run(); });
        }
        awake_.notify_one();
        return job;
    }

private:
    // Linux likes to wake a thread on the core of the one that called it, and to let it run first.
    static void giveWay() {
#ifdef __linux__
        const sched_param none{};
        sched_setscheduler(0, SCHED_BATCH, &none);
        setpriority(PRIO_PROCESS, 0, 15);  // of this thread only
#endif
    }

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

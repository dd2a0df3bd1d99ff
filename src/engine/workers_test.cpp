/*
 * Checks that taking a job's result runs it on the calling thread while the only worker is held
 * up, and that the worker then skips it.
 */
#include "engine/workers.h"

#include <doctest/doctest.h>

#include <atomic>
#include <latch>

using namespace ravoz;

TEST_CASE("Work that is needed now does not wait for a busy worker, and is done once") {
    std::latch begun(1), released(1);
    std::atomic<int> times = 0;
    Workers workers(1);
    auto slow = workers.run<void>([&] {
        begun.count_down();
        released.wait();
    });
    begun.wait();
    auto needed = workers.run<int>([&] { return ++times; });
    CHECK_FALSE(needed.ready());
    CHECK(needed.take() == 1);

    released.count_down();
    // It queues behind the needed job, so when it is ready the worker has passed that one too.
    const auto last = workers.run<void>([] {});
    while (!last.ready()) std::this_thread::yield();
    CHECK(times == 1);
}

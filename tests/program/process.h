#pragma once

#include <sys/types.h>

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace ravoz::test {

// Another program, which sees no environment but what it is given. It ends with this object, and
// with the test's own process.
class Process {
public:
    struct Options {
        std::vector<std::string> environment;  // "NAME=value"
        std::filesystem::path output = "/dev/null", errors = "/dev/null";
    };
    Process(std::vector<std::string> command, Options options);
    ~Process();
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;

    // Its exit status, as a shell tells it; none while it runs.
    std::optional<int> status() { return reap(false); }
    int wait() { return *reap(true); }

private:
    std::optional<int> reap(bool waits);

    pid_t id_ = 0;
    std::optional<int> status_;
};

}  // namespace ravoz::test

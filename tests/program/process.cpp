/*
 * Starts a command with its output in files, and keeps its exit status once it is known. The
 * destructor ends it if it still runs.
 */
#include "program/process.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <stdexcept>

namespace ravoz::test {

namespace {

std::vector<char*> pointers(std::vector<std::string>& texts) {
    std::vector<char*> all;
    for (std::string& text : texts) all.push_back(text.data());
    all.push_back(nullptr);
    return all;
}

}  // namespace

Process::Process(std::vector<std::string> command, Options options) {
    if (const char* path = std::getenv("PATH"))
        options.environment.push_back(std::string("PATH=") + path);
    // Made before the fork, so that the child allocates nothing. The pointers lead into both
    // vectors, which must not change any more.
    const auto words = pointers(command), environment = pointers(options.environment);
    id_ = fork();
    if (id_ < 0) throw std::runtime_error("cannot start " + command.front());
    if (id_ > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    dup2(creat(options.output.c_str(), 0600), STDOUT_FILENO);
    dup2(creat(options.errors.c_str(), 0600), STDERR_FILENO);
    execvpe(words.front(), words.data(), environment.data());
    // Reached only if the command could not be run.
    _exit(127);
}

Process::~Process() {
    if (status()) return;
    kill(id_, SIGTERM);
    // Gives it five seconds to end by itself before SIGKILL.
    for (int tenths = 0; tenths < 50 && !status(); ++tenths) usleep(100'000);
    if (!status()) kill(id_, SIGKILL);
    wait();
}

std::optional<int> Process::reap(bool waits) {
    int how = 0;
    // A child can be waited for only once, so the result is kept. Death by signal 15 becomes 143.
    if (!status_ && waitpid(id_, &how, waits ? 0 : WNOHANG) != 0)
        status_ = WIFEXITED(how) ? WEXITSTATUS(how) : 128 + WTERMSIG(how);
    return status_;
}

}  // namespace ravoz::test

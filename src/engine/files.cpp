#include "engine/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <fstream>
#include <future>
#include <iostream>
#include <iterator>
#include <map>
#include <system_error>
#include <utility>

namespace ravoz {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kBackup = ".last", kNew = ".new", kUnreadable = ".unreadable";

bool staysInside(std::string_view name) {
    const fs::path path(name);
    if (name.empty() || path.is_absolute()) return false;
    for (const fs::path& part : path)
        if (part == "..") return false;
    return true;
}

std::optional<std::string> readWhole(const fs::path& path) {
    std::error_code error;
    if (path.empty() || !fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (file.bad()) return std::nullopt;
    return text;
}

// On the disk, not only in the system's memory, when it answers true.
bool writeWhole(const fs::path& path, std::string_view text) {
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool good = true;
    while (good && !text.empty()) {
        const ssize_t written = ::write(file, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        good = written > 0;
        if (good) text.remove_prefix(static_cast<std::size_t>(written));
    }
    good = good && ::fsync(file) == 0;
    return (::close(file) == 0) && good;
}

// A file's new name outlives a power cut only when the folder, too, is on the disk. Where a folder
// cannot be told so, the system does it in its own time.
bool keepNames(const fs::path& folder) {
    const int names = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (names < 0) return true;
    const bool good = ::fsync(names) == 0 || errno == EINVAL;
    ::close(names);
    return good;
}

fs::path withSuffix(fs::path path, std::string_view suffix) {
    return path.empty() ? path : path += suffix;
}

bool replace(const fs::path& path, std::string_view text) {
    if (path.empty()) return false;
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    const fs::path fresh = withSuffix(path, kNew);
    if (!writeWhole(fresh, text)) {
        fs::remove(fresh, error);
        return false;
    }
    // The old file gets a second name before the new one takes its place, so that at every moment a
    // whole file stands under the right name.
    const fs::path backup = withSuffix(path, kBackup);
    if (fs::exists(path, error)) {
        const fs::path next = withSuffix(backup, kNew);
        fs::remove(next, error);
        fs::create_hard_link(path, next, error);
        if (error) fs::copy_file(path, next, fs::copy_options::overwrite_existing, error);
        if (!error) fs::rename(next, backup, error);
    }
    fs::rename(fresh, path, error);
    return !error && keepNames(path.parent_path());
}

}  // namespace

// Writes one document after the other beside the game.
struct Files::Writer {
    ~Writer() {
        wait();
        retry();
    }

    void write(fs::path path, std::string text) {
        auto task = [this, before = last, path = std::move(path),
                     text = std::move(text)]() mutable {
            if (before.valid()) std::exchange(before, {}).wait();
            const bool done = store(path, text);
            if (done) retry();
            failing = !unwritten.empty();
            return done;
        };
        last = std::async(std::launch::async, std::move(task));
    }
    bool wait() const { return !last.valid() || last.get(); }

    bool store(const fs::path& path, const std::string& text) {
        if (replace(path, text)) {
            unwritten.erase(path);
            return true;
        }
        if (!path.empty() && unwritten.insert_or_assign(path, text).second)
            std::cerr << "Could not save " + path.string() + '\n';
        return false;
    }
    void retry() {
        for (const auto& [path, text] : std::map(unwritten)) store(path, text);
    }

    std::map<fs::path, std::string> unwritten;  // the thread's while one is at work
    std::atomic<bool> failing = false;
    std::shared_future<bool> last;  // it waits for those before
};

Files::Files(fs::path resources, fs::path documents)
    : resources_(std::move(resources)),
      documents_(std::move(documents)),
      writer_(std::make_shared<Writer>()) {}

fs::path Files::resource(std::string_view name) const {
    return staysInside(name) ? resources_ / name : fs::path();
}

// Without a folder of their own there are none: they must not land wherever the game was started.
fs::path Files::document(std::string_view name) const {
    return staysInside(name) && !documents_.empty() ? documents_ / name : fs::path();
}

std::optional<std::string> Files::readResource(std::string_view name) const {
    return readWhole(resource(name));
}

std::optional<std::string> Files::readDocument(std::string_view name) const {
    const fs::path path = writtenDocument(name);
    const auto newer = writer_->unwritten.find(path);
    return newer != writer_->unwritten.end() ? newer->second : readWhole(path);
}

std::optional<std::string> Files::readBackup(std::string_view name) const {
    return readWhole(withSuffix(writtenDocument(name), kBackup));
}

bool Files::hasDocument(std::string_view name) const {
    std::error_code error;
    const fs::path path = writtenDocument(name);
    return writer_->unwritten.contains(path) || (!path.empty() && fs::exists(path, error));
}

void Files::writeDocument(std::string_view name, std::string text) const {
    writer_->write(document(name), std::move(text));
}

bool Files::written() const { return writer_->wait(); }
bool Files::keepsUnwritten() const { return writer_->failing; }

fs::path Files::writtenDocument(std::string_view name) const {
    written();
    return document(name);
}

void Files::setAside(std::string_view name) const {
    const fs::path path = writtenDocument(name);
    if (path.empty()) return;
    writer_->unwritten.erase(path);
    std::error_code error;
    // An earlier one is worth no less than this one.
    fs::path aside = withSuffix(path, kUnreadable);
    for (int n = 2; fs::exists(aside, error) && n < 100; ++n)
        aside = withSuffix(path, std::string(kUnreadable) + std::to_string(n));
    fs::rename(path, aside, error);
}

}  // namespace ravoz

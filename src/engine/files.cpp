#include "engine/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <chrono>
#include <fstream>
#include <future>
#include <iostream>
#include <map>
#include <system_error>
#include <utility>

namespace ravoz {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kBackup = ".last", kNew = ".new", kUnreadable = ".unreadable";
constexpr int kMostAside = 100;

bool staysInside(std::string_view name) {
    const fs::path path(name);
    if (name.empty() || path.is_absolute()) return false;
    for (const fs::path& part : path)
        if (part == "..") return false;
    return true;
}

// Nothing, too, when the disk gives an error half-way.
std::optional<std::string> readWhole(const fs::path& path) {
    std::error_code error;
    if (path.empty() || !fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    std::string text;
    char part[4096];
    while (file.read(part, sizeof part) || file.gcount() > 0)
        text.append(part, static_cast<std::size_t>(file.gcount()));
    if (!file.eof() || file.bad()) return std::nullopt;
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

// Where the n-th file that could not be used stands.
fs::path asidePath(const fs::path& path, int n) {
    return withSuffix(path, std::string(kUnreadable) + (n > 1 ? std::to_string(n) : ""));
}

void moveAside(const fs::path& path) {
    std::error_code error;
    // An earlier one is worth no less than this one.
    int n = 1;
    while (n < kMostAside && fs::exists(asidePath(path, n), error)) ++n;
    fs::rename(path, asidePath(path, n), error);
}

// A text on its way to the disk.
struct Fresh {
    std::string text;
    Files::Join join;

    std::string over(const std::optional<std::string>& stored) const {
        return stored && join ? join(*stored, text) : text;
    }
};

bool replace(const fs::path& path, const Fresh& text) {
    if (path.empty()) return false;
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    const fs::path fresh = withSuffix(path, kNew);
    const std::optional<std::string> stored = readWhole(path);
    if (!writeWhole(fresh, text.over(stored))) {
        fs::remove(fresh, error);
        return false;
    }
    // The old file gets a second name before the new one takes its place, so that at every moment a
    // whole file stands under the right name.
    if (stored) {
        const fs::path backup = withSuffix(path, kBackup), next = withSuffix(backup, kNew);
        fs::remove(next, error);
        fs::create_hard_link(path, next, error);
        if (error) fs::copy_file(path, next, fs::copy_options::overwrite_existing, error);
        if (!error) fs::rename(next, backup, error);
    } else {
        moveAside(path);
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

    void write(fs::path path, Fresh text) {
        start([this, path = std::move(path), text = std::move(text)] {
            const bool done = store(path, text);
            if (done) retry();
            return done;
        });
    }
    void writeAgain() {
        if (last.valid() && last.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            start([this] { return retry(); });
    }
    bool wait() const { return !last.valid() || last.get(); }

    // After what has been started before.
    void start(std::function<bool()> work) {
        last =
            std::async(std::launch::async, [this, before = last, work = std::move(work)]() mutable {
                if (before.valid()) std::exchange(before, {}).wait();
                const bool done = work();
                failing = !unwritten.empty();
                return done;
            });
    }
    bool store(const fs::path& path, const Fresh& text) {
        if (replace(path, text)) {
            unwritten.erase(path);
            return true;
        }
        if (unwritten.insert_or_assign(path, text).second && !path.empty())
            std::cerr << "Could not save " + path.string() + '\n';
        return false;
    }
    bool retry() {
        for (const auto& [path, text] : std::map(unwritten)) store(path, text);
        return unwritten.empty();
    }

    // By their files; a player without a folder has one nameless text here.
    std::map<fs::path, Fresh> unwritten;  // the thread's while one is at work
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

bool Files::hasResource(std::string_view name) const {
    std::error_code error;
    return fs::exists(resource(name), error);
}

std::optional<std::string> Files::readDocument(std::string_view name) const {
    const fs::path path = writtenDocument(name);
    const std::optional<std::string> stored = readWhole(path);
    const auto newer = writer_->unwritten.find(path);
    if (path.empty() || newer == writer_->unwritten.end()) return stored;
    return newer->second.over(stored);
}

std::optional<std::string> Files::readBackup(std::string_view name) const {
    return readWhole(withSuffix(writtenDocument(name), kBackup));
}

bool Files::hasDocument(std::string_view name) const {
    std::error_code error;
    const fs::path path = writtenDocument(name);
    return !path.empty() && (writer_->unwritten.contains(path) || fs::exists(path, error));
}

bool Files::isNew(std::string_view name) const {
    std::error_code error;
    const fs::path path = writtenDocument(name);
    const auto missing = [&error](const fs::path& file) {
        return fs::status(file, error).type() == fs::file_type::not_found;
    };
    return fs::is_directory(documents_, error) && missing(path) &&
           missing(withSuffix(path, kBackup));
}

void Files::writeDocument(std::string_view name, std::string text, Join join) const {
    writer_->write(document(name), {std::move(text), std::move(join)});
}

void Files::writeAgain() const { writer_->writeAgain(); }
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
    moveAside(path);
}

std::vector<std::string> Files::readAside(std::string_view name) const {
    std::vector<std::string> texts;
    const fs::path path = writtenDocument(name);
    std::error_code error;
    for (int n = 1; n <= kMostAside && fs::exists(asidePath(path, n), error); ++n)
        if (auto text = readWhole(asidePath(path, n))) texts.push_back(std::move(*text));
    return texts;
}

}  // namespace ravoz

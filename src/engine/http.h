#pragma once

#include "engine/time.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace ravoz {

class Scope;
class Handle;

struct HttpAnswer {
    bool failed = false;  // no complete answer came
    int status = 0;       // 200 and so on
    std::string body;     // empty for downloads
};

// Requests that never hold up a frame. The answer comes at a frame's start, and not at all once
// the scope has ended.
class Http {
public:
    virtual ~Http() = default;
    virtual Handle get(Scope& scope, std::string url, std::function<void(const HttpAnswer&)> done,
                       Millis timeout = 10s) = 0;
    // Writes to a temporary name beside `target` and renames it when a whole answer of status 200
    // has come; nothing is left behind otherwise.
    virtual Handle download(Scope& scope, std::string url, std::filesystem::path target,
                            std::function<void(const HttpAnswer&)> done, Millis timeout = 60s) = 0;
    virtual void step() = 0;
};

}  // namespace ravoz

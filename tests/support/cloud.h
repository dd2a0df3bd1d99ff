#pragma once

#include "engine/device.h"

#include <map>
#include <optional>
#include <string>

namespace ravoz::test {

// A cloud store that keeps its texts as long as the test.
struct Cloud : CloudStore {
    std::map<std::string, std::string> texts;
    std::optional<std::string> read(const std::string& key) override {
        const auto text = texts.find(key);
        return text == texts.end() ? std::nullopt : std::optional(text->second);
    }
    void write(const std::string& key, const std::string& text) override { texts[key] = text; }
};

}  // namespace ravoz::test

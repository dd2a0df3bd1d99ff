/*
 * Parses JSON without exceptions, after a scan that turns away text nested more than 32 deep.
 */
#include "progress/stored_json.h"

#include <nlohmann/json.hpp>

namespace ravoz {

namespace {

constexpr int kDeepest = 32;

bool tooDeep(std::string_view text) {
    int depth = 0;
    bool quoted = false;
    for (std::size_t i = 0; i < text.size() && depth <= kDeepest; ++i) {
        const char c = text[i];
        // Skips the escaped character, so that a quote inside a string doesn't seem to end it.
        if (c == '\\') ++i;
        if (c == '"') quoted = !quoted;
        if (!quoted) depth += (c == '[' || c == '{') - (c == ']' || c == '}');
    }
    return depth > kDeepest;
}

}  // namespace

nlohmann::json readJson(std::string_view text) {
    return nlohmann::json::parse(tooDeep(text) ? "" : text, nullptr, false);
}

}  // namespace ravoz

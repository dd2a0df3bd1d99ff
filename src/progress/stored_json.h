#pragma once

#include <string_view>

#include <nlohmann/json_fwd.hpp>

namespace ravoz {

// Reads JSON that comes from a disk or a server. What is malformed gives a discarded value, and so
// does what is nested deeper than anything of ours: copying or writing it would overflow the stack.
nlohmann::json readJson(std::string_view text);

}  // namespace ravoz

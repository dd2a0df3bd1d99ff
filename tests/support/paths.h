#pragma once

#include <filesystem>

namespace ravoz::test {

std::filesystem::path assets();  // the built pictures, sounds and fonts
std::filesystem::path source();  // the checkout

}  // namespace ravoz::test

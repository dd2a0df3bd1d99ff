/*
 * Turns two macros set by the build into paths.
 */
#include "support/paths.h"

namespace ravoz::test {

std::filesystem::path assets() { return RAVOZ_ASSETS; }
std::filesystem::path source() { return RAVOZ_SOURCE; }

}  // namespace ravoz::test

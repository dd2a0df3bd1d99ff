#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#include "support/paths.h"

#ifdef __SANITIZE_ADDRESS__
// SDL keeps some settings, and the speech recogniser its grammars, to the end of the program.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libSDL2\nleak:libsphinxbase\nleak:libpocketsphinx";
}
#endif

namespace ravoz::test {

std::filesystem::path assets() { return RAVOZ_ASSETS; }
std::filesystem::path source() { return RAVOZ_SOURCE; }

}  // namespace ravoz::test

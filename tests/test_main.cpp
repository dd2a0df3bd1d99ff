#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

#ifdef __SANITIZE_ADDRESS__
// SDL keeps some settings, and the speech recogniser its grammars, to the end of the program.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libSDL2\nleak:libsphinxbase\nleak:libpocketsphinx";
}
#endif

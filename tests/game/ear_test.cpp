/*
 * A patient child plays each pack through, once by touch and once by remote, and each fault it
 * meets fails the test.
 */
#include "game/child.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::Played;

namespace {

void listen(PackId pack, Played how) {
    const std::string way = test::nameOf(how);
    CAPTURE(way);
    // A new folder for each run, so no progress is carried over.
    const test::TemporaryFolder documents;
    test::Child child(pack, how, documents.path(), 5);
    child.patient = true;
    child.playAll(12);
    // FAIL_CHECK goes on, so one run lists all faults.
    for (const std::string& fault : child.faults()) FAIL_CHECK(fault);
}

}  // namespace

TEST_CASE("a child who waits until everything is said hears all of it, one voice after the other" *
          doctest::test_suite("packs")) {
    for (const PackId pack : kAllPacks) {
        SUBCASE(packFolder(pack).data()) {
            for (const Played how : {Played::byTouch, Played::byRemote}) listen(pack, how);
        }
    }
}

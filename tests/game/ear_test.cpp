#include "game/child.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::Played;

TEST_CASE("a child who waits until everything is said hears all of it, one voice after the other") {
    for (const Played how : {Played::byTouch, Played::byRemote}) {
        const std::string way = test::nameOf(how);
        CAPTURE(way);
        const test::TemporaryFolder documents;
        test::Child child(how, documents.path(), 5);
        child.patient = true;
        for (int day = 0; day < 4; ++day) child.play(12);
        CHECK(child.won().size() == 48);
        for (const std::string& fault : child.faults()) FAIL_CHECK(fault);
    }
}

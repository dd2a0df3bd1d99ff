#include "game/child.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::Played;

TEST_CASE("a child plays the first levels") {
    for (const Played how : {Played::byTouch, Played::byRemote, Played::byController, Played::byKeyboard}) {
        const std::string way = test::nameOf(how);
        CAPTURE(way);
        const test::TemporaryFolder documents;
        test::Child child(how, documents.path());
        for (int i=0;i<12;++i) child.play(4);
        CHECK(child.won().size() == 48);
        for (const auto& fault : child.faults()) FAIL_CHECK(fault);
        std::string s;
        for (const auto& [rest, time] : child.longest()) s+= " "+std::to_string(int(rest)) + ":" + std::to_string(time.count());
        for (const auto& m : child.met()) s+= "\n "+m;
        MESSAGE(s);
        MESSAGE((child.played().count() / 60000));
    }
}

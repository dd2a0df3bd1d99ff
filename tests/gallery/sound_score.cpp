// Writes down what is heard when, from the title on through so many levels: sound-score [LEVELS]
#include "game/child.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <cstdlib>
#include <iostream>

std::filesystem::path ravoz::test::assets() { return RAVOZ_ASSETS; }
std::filesystem::path ravoz::test::source() { return RAVOZ_SOURCE; }

using namespace ravoz::test;

int main(int count, char** arguments) {
    const TemporaryFolder documents;
    Child child(Played::byTouch, documents.path(), 5);
    child.patient = true;
    child.play(count > 1 ? std::atoi(arguments[1]) : 1);
    std::cout << child.score();
    for (const std::string& fault : child.faults()) std::cerr << fault << "\n";
}

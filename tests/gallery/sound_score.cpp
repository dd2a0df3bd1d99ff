#include "game/hearing.h"
#include "support/paths.h"

#include <cstdlib>
#include <iostream>

namespace ravoz::test {

std::filesystem::path assets() { return RAVOZ_ASSETS; }
std::filesystem::path source() { return RAVOZ_SOURCE; }

}  // namespace ravoz::test

using namespace ravoz;

// Writes down what is heard when: sound-score [FIRST LEVEL] [LEVELS] [hasty]
int main(int count, char** arguments) {
    const int first = count > 1 ? std::atoi(arguments[1]) : 1;
    const int levels = count > 2 ? std::atoi(arguments[2]) : 1;
    using Manner = test::Hearing::Manner;
    test::Hearing hearing(count > 3 ? Manner::hasty : Manner::patient, 5);
    try {
        hearing.open(first - 1);
        for (int level = 0; level < levels; ++level) {
            hearing.playLevel();
            hearing.comeBack();
        }
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
    }
    std::cout << hearing.score();
    for (const std::string& fault : hearing.faults()) std::cerr << fault << "\n";
    for (const std::string& problem : hearing.world->problems()) std::cerr << problem << "\n";
}

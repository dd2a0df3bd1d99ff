// Writes down what is heard when, from the title on through so many levels of a pack:
// sound-score PACK [LEVELS [remote]]
#include "game/child.h"
#include "support/temporary_folder.h"

#include <cstdlib>
#include <iostream>

using namespace ravoz::test;

int main(int count, char** arguments) {
    const auto pack = ravoz::packOfFolder(count > 1 ? arguments[1] : "");
    if (!pack)
        return std::cerr << "score prek|kindergarten|grade1|grade2|starter [LEVELS [remote]]\n", 2;
    const TemporaryFolder documents;
    Child child(*pack, count > 3 ? Played::byRemote : Played::byTouch, documents.path(), 5);
    child.patient = true;
    child.play(count > 2 ? std::atoi(arguments[2]) : 1);
    std::cout << child.score();
    for (const std::string& fault : child.faults()) std::cerr << fault << "\n";
}

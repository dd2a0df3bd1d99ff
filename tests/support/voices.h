/*
 * Collects the first column of the voice table, up to the tab, passing over empty lines and those
 * that start with '#'. The table is read once, at the first call.
 */
#pragma once

#include <fstream>
#include <set>
#include <string>

#include "support/paths.h"

namespace ravoz::test {

// The files of everything that the voice says.
inline const std::set<std::string>& voices() {
    static const std::set<std::string> all = [] {
        std::set<std::string> files;
        std::ifstream list(source() / "art/sounds/voices.tsv");
        for (std::string line; std::getline(list, line);)
            if (!line.empty() && line.front() != '#') files.insert(line.substr(0, line.find('\t')));
        return files;
    }();
    return all;
}

}  // namespace ravoz::test

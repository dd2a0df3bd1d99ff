#pragma once

#include "content/tables/number_words.h"
#include "support/paths.h"

#include <cctype>
#include <fstream>
#include <map>
#include <sstream>
#include <string>

namespace ravoz::test {

// What each voice says, by its file: "Audio/howMany.mp3" says "How many …".
inline const std::map<std::string, std::string>& spokenWords() {
    static const std::map<std::string, std::string> all = [] {
        std::map<std::string, std::string> words;
        std::ifstream table(source() / "art/sounds/voices.tsv");
        for (std::string line; std::getline(table, line);) {
            std::istringstream fields(line);
            std::string file, said;
            if (line.starts_with('#') || !std::getline(fields, file, '\t')) continue;
            std::getline(fields, said, '\t');
            for (const char* reading : {"", "-on"})
                words["Audio/" + file + reading + ".mp3"] = said;
        }
        return words;
    }();
    return all;
}

inline bool hasVoice(const std::string& word) {
    return spokenWords().contains("Audio/" + word + ".mp3");
}

// "twenty one", "one hundred", "two hundred five"
inline std::string inWords(int number) {
    if (number > 100)
        return inWords(number / 100) + " hundred" +
               (number % 100 ? " " + inWords(number % 100) : "");
    std::string words;
    for (const char c : numberWord(number)) {
        if (std::isupper(static_cast<unsigned char>(c))) words += ' ';
        words += char(std::tolower(static_cast<unsigned char>(c)));
    }
    return words;
}

// Only the words, whatever is written between them: "Which 2 numbers add up to 21?" is "which two
// numbers add up to twenty one".
inline std::string bareWords(const std::string& text) {
    std::string bare, word;
    const auto end = [&] {
        if (word.empty()) return;
        const bool number = std::isdigit(static_cast<unsigned char>(word.front()));
        bare += (bare.empty() ? "" : " ") + (number ? inWords(std::stoi(word)) : word);
        word.clear();
    };
    for (const char c : text)
        if (std::isalnum(static_cast<unsigned char>(c)))
            word += char(std::tolower(static_cast<unsigned char>(c)));
        else if (c != '\'')
            end();
    end();
    return bare;
}

}  // namespace ravoz::test

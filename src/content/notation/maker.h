#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "content/notation/game_codes.h"

namespace ravoz {

// What a code makes its record from, and where it tells what is wrong with the line.
struct Maker {
    const GameParts& parts;
    GameEntry& game;
    Reasons& reasons;
    PackId pack;

    void wrong(std::string reason) const { reasons.push_back(std::move(reason)); }
    int count() const { return parts.count.value_or(0); }

    QuestionsOptions& question(QuestionKind kind) const {
        game.gameType = GameType::question;
        QuestionsOptions& questions = game.questions.emplace();
        questions.kind = kind;
        if (parts.count) questions.numChoices = *parts.count;
        return questions;
    }

    void sumOrDifference(QuestionKind kind) const {
        std::optional<Sign>& sign = question(kind).sign;
        if (!readPlusMinus(parts.suffix, sign))
            wrong("write + or - or ± behind \"" + parts.code + "\"");
    }

    // The cards of a grid: in one row up to five, else in two.
    void grid() const {
        CountingOptions& counting = game.counting.emplace();
        const int rows = count() > 5 ? 2 : 1;
        if (count() % rows != 0) wrong("a grid of two rows needs an even number of cards");
        counting.rowNum = count() / rows;
        counting.columnNum = rows;
    }
};

// A code, what makes its games, and the parts that it takes: r range, n cards ("/4"), + extra
// pieces, b "by5", d "down", g "grow", m "regroup" or "plain", w "dotnum" or "rnd", i "in 1-20", k
// a kind, s "10&100", x more letters in the code's own word ("count5"). A capital letter: it needs
// them.
struct Code {
    std::string_view name;
    void (*make)(const Maker&);
    std::string_view takes;
};

std::span<const Code> miniGameCodes();

void equation(const Maker& make, const EquationForm& form);

}  // namespace ravoz

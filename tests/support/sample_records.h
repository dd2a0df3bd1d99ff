/*
 * Builds content records in memory, one game type each, without reading the content files. The
 * builders start from a record with defaults, set the card range and then the options that the
 * type is played by. The counted and grid builders go through question first and then change or
 * add a part of what it returns.
 */
#pragma once

#include <string>
#include <utility>

#include "rules/draw.h"
#include "rules/game_entry.h"

namespace ravoz::test {

// Records as content has them, for the games in which questions are answered.

inline GameEntry question(QuestionKind kind, QuestionsOptions asked, CardKind category, Range range,
                          int cards = 4) {
    GameEntry record{.gameType = GameType::question};
    record.cards.category = category;
    record.cards.startRange = range.low;
    record.cards.endRange = range.high;
    record.cards.answerRange = 4;
    // The kind and the number of cards given as arguments win over whatever the caller's options
    // already hold.
    asked.kind = kind;
    asked.numChoices = cards;
    record.questions = std::move(asked);
    return record;
}

// Takes the record by value, so the caller's own one stays as it was.
inline GameEntry with(GameEntry record, auto change) {
    change(record);
    return record;
}

inline GameEntry counted(Range range, int groups) {
    return with(question(QuestionKind::HowMany, {}, CardKind::Numbers, range),
                [&](GameEntry& r) { r.questions->skip = groups; });
}

inline GameEntry grid(QuestionKind kind, Range range, int across, int down,
                      CardKind category = {}) {
    GameEntry record = question(kind, {}, category, range);
    record.counting = CountingOptions{.rowNum = across, .columnNum = down};
    return record;
}

inline GameEntry counting(Range range, int cards, int skip) {
    GameEntry record{.gameType = GameType::counting};
    record.cards.startRange = range.low;
    record.cards.endRange = range.high;
    // Halved as whole numbers: 8 cards give 4 by 2, but 7 give 3 by 2, which is one card fewer.
    record.counting = CountingOptions{.rowNum = cards / 2, .columnNum = 2, .skip = skip};
    return record;
}

inline GameEntry row(CardKind category, Range range, SequenceOptions options) {
    GameEntry record{.gameType = GameType::sequence};
    record.cards.category = category;
    record.cards.startRange = range.low;
    record.cards.endRange = range.high;
    record.cards.answerRange = 5;
    record.sequence = std::move(options);
    return record;
}

}  // namespace ravoz::test

/*
 * Turns the short notation of a game into its record. The constructor loads the table of looks
 * once; read() then takes a line apart, builds the bare record, lays the fitting looks over it in
 * table order and sets the line's own fields last. Later settings overwrite earlier ones, so the
 * order of the table's lines matters. Slips in the table go to the constructor's `mistakes`, those
 * of a game line to the `reasons` of read().
 */
#include "content/notation/game_notation.h"

#include <algorithm>
#include <set>

#include "content/notation/game_codes.h"
#include "content/notation/game_fields.h"
#include "content/pack_content.h"
#include "rules/matching/match_layout.h"
#include "rules/traits.h"

namespace ravoz {

namespace {

// The words by which the table of looks can mean a game.
std::set<std::string, std::less<>> wordsFor(const GameEntry& game, const GameParts& parts,
                                            PackId pack) {
    // "step+10" puts in both "step" and "step+10", so a look can mean all games of a code or just
    // one form of it.
    std::set<std::string, std::less<>> words{"any",      std::string(wordOf(game.gameType)),
                                             parts.code, parts.code + parts.suffix,
                                             parts.kind, std::string(packFolder(pack))};
    if (game.gameType == GameType::complexEquation) words.insert("sum-of-three");
    if (parts.count) words.insert("/" + std::to_string(*parts.count));
    if (parts.dotnum) words.insert("dotnum");
    if (game.sequence)
        if (const auto places = game.sequence->numItems.maybe())
            words.insert(std::to_string(*places) + "-places");
    // The inner to_string writes the highest number and the outer one its length: 20 gives
    // "2-digits", 100 gives "3-digits".
    words.insert(std::to_string(std::to_string(game.cards.endRange).size()) + "-digits");
    return words;
}

// Whether there are games that have this word.
bool isGameWord(std::string_view word) {
    const auto counts = [word](std::string_view unit) {  // "5-places"
        return word.ends_with(unit) && smallNumber(word.substr(0, word.size() - unit.size()));
    };
    // A sort of word that wordsFor can put in has to be known here too, or a look that uses it is
    // reported as a mistake.
    return word == "any" || word == "sum-of-three" || word == "dotnum" || counts("-places") ||
           counts("-digits") || (word.starts_with('/') && smallNumber(word.substr(1))) ||
           fromWord<GameType>(word) || packOfFolder(word) || isCode(word) || isKind(word);
}

// The words of "name|odd".
std::vector<std::string> eitherOf(const std::string& words) {
    std::vector<std::string> all;
    // The bound is <=, so a text that ends in "|" still yields its last, empty word. "name|odd" is
    // cut at 4 and at 8; then `from` is 9 and the loop ends.
    for (std::size_t from = 0; from <= words.size();) {
        const std::size_t end = std::min(words.find('|', from), words.size());
        all.push_back(words.substr(from, end - from));
        from = end + 1;
    }
    return all;
}

}  // namespace

GameNotation::GameNotation(const std::filesystem::path& contentFolder, PackId pack,
                           Mistakes& mistakes)
    : pack_(pack) {
    const ContentFile file(contentFolder, "shared/games.txt", mistakes, 0);
    if (file.lines().empty()) mistakes.add("shared/games.txt", "has no looks");
    std::set<std::string, std::less<>> known;
    for (const Line& line : file.lines()) {
        Look look;
        if (const std::string fault = faultOfQuotes(line.text); !fault.empty())
            mistakes.add(file.place(line), fault);
        for (const std::string& text : quotedWords(line.text)) {
            if (const auto field = assignment(text)) {
                look.fields.push_back(*field);
                const std::string fault = faultOfField(field->first, field->second);
                if (!fault.empty()) mistakes.add(file.place(line), fault);
                continue;
            }
            look.fits.push_back(eitherOf(text));
            for (const std::string& word : look.fits.back()) {
                if (!known.contains(word) && !isGameWord(word))
                    mistakes.add(file.place(line), "no game has the word \"" + word + "\"");
                // Good or bad, a word is remembered, so an unknown one is reported only where it
                // first stands.
                known.insert(word);
            }
        }
        if (look.fields.empty()) mistakes.add(file.place(line), "sets nothing");
        looks_.push_back(std::move(look));
    }
}

std::vector<GameEntry> GameNotation::read(std::string_view text,
                                          std::vector<std::string>& reasons) const {
    Reasons found;
    GameParts parts = takeApart(text, found);
    GameEntry game;
    makeGame(parts, pack_, game, found);
    if (found.empty()) {
        // A refused field doesn't stop the others, so the reasons of one pass come together.
        const auto set = [&](const auto& fields) {
            for (const auto& [field, value] : fields)
                if (std::string reason = setGameField(game, field, value); !reason.empty())
                    found.push_back(std::move(reason));
        };
        const auto words = wordsFor(game, parts, pack_);
        const auto fits = [&](const std::vector<std::string>& either) {
            return std::ranges::any_of(
                either, [&](const std::string& word) { return words.contains(word); });
        };
        // A look without words fits every game, because all_of holds for an empty list.
        for (const Look& look : looks_)
            if (std::ranges::all_of(look.fits, fits)) set(look.fields);
        set(parts.fields);
        // The line's fields are set twice: first so that its "matching.layout" is known when the
        // cards are laid, then again because laying them may replace what the line said.
        if (game.matching && found.empty()) {
            layMatchCards(game, game.matching->layout, packTraits(pack_).cards);
            set(parts.fields);  // a size or a place of the line's own
        }
    }
    if (!found.empty()) {
        reasons.insert(reasons.end(), found.begin(), found.end());
        return {};
    }
    // With "twice" both records are equal copies.
    return std::vector<GameEntry>(parts.twice ? 2 : 1, game);
}

}  // namespace ravoz

/*
 * Takes a game line apart into typed parts without knowing whether such a game exists. quotedWords
 * splits the line, and takeApart tries each word after the first against one form after another,
 * where the first that fits wins. The small readers return an empty optional for a word that isn't
 * theirs; only takeApart turns what is left over into reasons. EquationForm::from reads equations
 * separately, since takeApart keeps them as plain words.
 */
#include "content/notation/game_parts.h"

#include <algorithm>
#include <cctype>

#include "content/content_file.h"
#include "rules/words.h"

namespace ravoz {

namespace {

std::optional<Range> twoNumbers(std::string_view text, char between) {
    const auto at = text.find(between);
    if (at == std::string_view::npos) return {};
    // Cuts at the first separator only, so "1-2-3" fails on its second half, "2-3". Whether low is
    // above high is left to takeApart.
    const auto low = smallNumber(text.substr(0, at)), high = smallNumber(text.substr(at + 1));
    if (!low || !high) return {};
    return Range{*low, *high};
}

// A lone number is a range too: "3" gives 3 to 3.
std::optional<Range> rangeFrom(std::string_view text) {
    if (const auto one = smallNumber(text)) return Range{*one, *one};
    return twoNumbers(text, '-');
}

std::optional<EquationForm> finished(EquationForm form, char result) {
    form.blanks.push_back(result == '?');
    // Two or three terms and the result make 3 or 4 entries, so "a=b" with its 2 is refused.
    if (form.blanks.size() < 3 || form.blanks.size() > 4) return {};
    return form;
}

}  // namespace

std::optional<int> smallNumber(std::string_view text) {
    const auto number = wholeNumber(text);
    // An empty optional compares as less than any number, so it passes the test and is returned
    // empty as it is.
    return number <= kLargestWritten ? number : std::nullopt;
}

std::vector<std::string> quotedWords(std::string_view text) {
    std::vector<std::string> words;
    bool open = false, quoted = false;
    for (const char c : text) {
        if (c == '"') {
            quoted = !quoted;
        } else if (!quoted && (c == ' ' || c == '\t')) {
            open = false;
        } else {
            // A word begins only with a character of its own, so none is ever empty and a bare
            // pair of quotes yields nothing.
            if (!open) words.emplace_back();
            open = true;
            words.back() += c;
        }
    }
    return words;
}

std::string faultOfQuotes(std::string_view text) {
    // Other quotes don't hold words together, so the text would fall apart at its blanks; this is
    // told before the stray words are.
    if (text.contains("='") || text.contains("=“"))
        return "write texts in straight double quotes, such as \"Find the twins!\"";
    return std::ranges::count(text, '"') % 2 == 0 ? "" : "a text has no second quote";
}

std::optional<std::pair<std::string, std::string>> assignment(const std::string& word) {
    const auto equals = word.find('=');
    if (equals == std::string::npos) return {};
    const std::string name = word.substr(0, equals);
    // Only the name before the first "=" is looked at: a dot in the value alone makes no field.
    if (name != "grayBGY" && name.find('.') == std::string::npos) return {};
    return std::pair{name, word.substr(equals + 1)};
}

bool readSign(std::string_view text, std::optional<Sign>& sign) {
    // `sign` is overwritten even when the answer is false, and it is empty both for "±" and for a
    // word that is no sign. Only the returned value tells them apart.
    sign = text == "×" ? Sign::Times : text == "÷" ? Sign::Divide : fromWord<Sign>(text);
    return sign || text == "±" || text == "+-";
}

bool readPlusMinus(std::string_view text, std::optional<Sign>& sign) {
    return readSign(text, sign) && (!sign || addsOrTakesAway(*sign));
}

// Goes term by term, each followed by what stands before the next. "a+?=c" gives the blanks false,
// true; then "=" leaves "c" as the result, which adds another false.
std::optional<EquationForm> EquationForm::from(std::string_view text) {
    EquationForm form;
    std::string_view rest = text;
    while (!rest.empty()) {
        const char term = rest.front();
        if (term != '?' && (term < 'a' || term > 'c')) return {};
        form.blanks.push_back(term == '?');
        rest.remove_prefix(1);
        const auto next = std::min(rest.find_first_of("?abc"), rest.size());
        const std::string_view between = rest.substr(0, next);
        rest.remove_prefix(next);
        if (between == "=") return rest.size() == 1 ? finished(form, rest.front()) : std::nullopt;
        std::optional<Sign> sign;
        if (!readPlusMinus(between, sign)) return {};
        // All signs must agree: "a-b-c=?" passes, "a+b-c=?" doesn't. After the first term there is
        // no earlier sign to compare with.
        if (form.blanks.size() > 1 && form.sign != sign) return {};
        form.sign = sign;
    }
    // Comes here for an empty text or one that ends in a sign, such as "a+".
    return {};
}

int EquationForm::numBlanks() const { return static_cast<int>(std::ranges::count(blanks, true)); }

GameParts takeApart(std::string_view text, Reasons& reasons) {
    GameParts parts;
    if (std::string fault = faultOfQuotes(text); !fault.empty())
        reasons.push_back(std::move(fault));
    const std::vector<std::string> words = quotedWords(text);
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        // substr(1) throws on an empty word, so this relies on quotedWords returning none.
        const std::string_view tail = std::string_view(word).substr(1);
        if (i == 0) {
            parts.code = word;
        } else if (const auto field = assignment(word)) {
            // Tested before the other forms, as "cards.scale=0.9" starts with a letter and would
            // otherwise pass for a kind.
            parts.fields.push_back(*field);
        } else if (word == "in" && i + 1 < words.size() && rangeFrom(words[i + 1])) {
            // Takes the next word along with it. Without a range behind it, "in" goes on through
            // the tests and can end as the kind.
            parts.in = rangeFrom(words[++i]);
        } else if (const auto range = rangeFrom(word)) {
            if (parts.range)
                reasons.push_back("\"" + word + "\" is a second range. Write cards like this: /4");
            parts.range = range;
        } else if (word[0] == '/' && smallNumber(tail)) {
            parts.count = smallNumber(tail);
        } else if (word[0] == '+' && smallNumber(tail)) {
            parts.extra = smallNumber(tail);
        } else if (word.starts_with("by") && smallNumber(word.substr(2))) {
            parts.by = smallNumber(word.substr(2));
        } else if (const auto steps = twoNumbers(word, '&')) {
            parts.steps = steps;
        } else if (word == "down") {
            parts.down = true;
        } else if (word == "grow") {
            parts.grow = true;
        } else if (word == "regroup") {
            parts.regroup = Regroup::Always;
        } else if (word == "plain") {
            parts.regroup = Regroup::Never;
        } else if (word == "dotnum") {
            parts.dotnum = true;
        } else if (word == "rnd") {
            parts.rnd = true;
        } else if (word == "stays") {
            parts.stays = true;
        } else if (word == "twice") {
            // "?" may begin a kind, as in "slots ?+?=?". isalpha needs the cast because bytes of
            // signs such as "×" can be negative as char.
            parts.twice = true;
        } else if (word[0] != '?' && !std::isalpha(static_cast<unsigned char>(word[0]))) {
            reasons.push_back("what does \"" + word + "\" mean? Write numbers like this: 5-12 /4");
        } else if (parts.kind.empty()) {
            parts.kind = word;
        } else {
            reasons.push_back("what does \"" + word + "\" mean?");
        }
    }
    for (const auto& range : {parts.range, parts.in})
        if (range && range->empty()) reasons.push_back("the range ends before it starts");
    return parts;
}

}  // namespace ravoz

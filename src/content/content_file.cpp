/*
 * Reads one content file into a tree of lines and turns words of it into numbers and points. The
 * constructor of ContentFile takes the whole text at once, cuts it line by line, drops comments
 * and blanks, and hangs each line below the one it belongs to by comparing indentation. Faults go
 * into the caller's Mistakes and do not stop the reading; throwIfAny() turns them into one
 * ContentError. The number helpers return nothing for a bad text, so their callers have to word
 * the reason.
 */
#include "content/content_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <expected>
#include <fstream>
#include <utility>

namespace ravoz {

namespace {

constexpr double kLargestReal = 100000;  // far more than any size, place or time
constexpr std::string_view kBlanks = " \t", kByteOrderMark = "\xEF\xBB\xBF";

std::string joined(const std::vector<std::string>& mistakes) {
    std::string text;
    for (const std::string& mistake : mistakes) text += (text.empty() ? "" : "\n") + mistake;
    return text;
}

std::string_view trimmed(std::string_view text) {
    const auto from = text.find_first_not_of(kBlanks);
    if (from == std::string_view::npos) return {};
    return text.substr(from, text.find_last_not_of(kBlanks) - from + 1);
}

std::string_view withoutComment(std::string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] == '#' && (i == 0 || kBlanks.contains(text[i - 1]))) return text.substr(0, i);
    return text;
}

// Editors that save in another way leave bytes that cannot follow each other here.
bool isUtf8(std::string_view text) {
    int more = 0;  // bytes of the letter that has begun
    for (const unsigned char c : text) {
        const bool goesOn = (c & 0xC0) == 0x80;
        if (goesOn != (more > 0)) return false;
        // The first byte tells how many must follow: 0xC3 begins a letter of two bytes and sets
        // more to 1. The test above refuses a following byte where none is due, and a new letter
        // before the last one is complete.
        more = goesOn ? more - 1 : c < 0x80 ? 0 : c < 0xE0 ? 1 : c < 0xF0 ? 2 : 3;
    }
    return more == 0;
}

// What an editor has saved, or why it is no text.
std::expected<std::string, std::string> textOf(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::string text;
    std::getline(in, text, '\0');  // which no text has, so it goes on to the end
    if (!in.is_open() || in.bad()) return std::unexpected("cannot be read");
    // A zero byte ends getline() before the end of the file, so eof() stays unset; that catches
    // most text saved as UTF-16. An empty file does reach the end and passes as empty text.
    if (!in.eof() || !isUtf8(text)) return std::unexpected("is no plain text: save it as UTF-8");
    if (text.starts_with(kByteOrderMark)) text.erase(0, kByteOrderMark.size());
    return text;
}

// Lines end as on any system: with LF, CR LF or CR.
std::string_view takeLine(std::string_view& text) {
    const std::string_view line = text.substr(0, std::ranges::find_if(text, [](char c) {
                                                     return c == '\n' || c == '\r';
                                                 }) - text.begin());
    text.remove_prefix(line.size());
    // CR LF has to be tried first, or its LF would count as an empty line and shift all later line
    // numbers. A last line without an ending leaves nothing to remove.
    text.remove_prefix(text.starts_with("\r\n") ? 2 : text.empty() ? 0 : 1);
    return line;
}

template <class Number>
std::optional<Number> numberFrom(std::string_view text) {
    Number value{};
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars() stops at the first character that it can't use, so the whole text must be
    // consumed: "5x" is no number, nor is "+5" or " 5". A value too large for the type sets error.
    if (error != std::errc{} || stop != text.data() + text.size()) return {};
    return value;
}

}  // namespace

ContentError::ContentError(std::vector<std::string> mistakes)
    : std::runtime_error(joined(mistakes)), mistakes_(std::move(mistakes)) {}

bool hasContentFile(const std::filesystem::path& file) {
    std::error_code error;
    // exists() reports a missing file as false without an error; an error means something else,
    // such as a folder that may not be searched.
    return std::filesystem::exists(file, error) || error;
}

std::vector<std::string> splitWords(std::string_view text) {
    std::vector<std::string> words;
    for (std::size_t at = 0;
         (at = text.find_first_not_of(kBlanks, at)) != std::string_view::npos;) {
        const std::size_t end = std::min(text.find_first_of(kBlanks, at), text.size());
        words.emplace_back(text.substr(at, end - at));
        at = end;
    }
    return words;
}

std::optional<int> wholeNumber(std::string_view text) {
    const auto number = numberFrom<int>(text);
    return number && *number >= 0 ? number : std::nullopt;
}

std::optional<double> realNumber(std::string_view text) {
    const auto number = numberFrom<double>(text);
    // from_chars() also accepts "inf" and "nan"; both fail this comparison.
    return number && std::abs(*number) <= kLargestReal ? number : std::nullopt;
}

std::optional<Vec2> pointFrom(std::string_view text, char between) {
    const auto at = text.find(between);
    if (at == std::string_view::npos) return {};
    const auto x = realNumber(text.substr(0, at)), y = realNumber(text.substr(at + 1));
    if (!x || !y || (between == 'x' && std::min(*x, *y) <= 0)) return {};
    return Vec2{*x, *y};
}

std::vector<std::string> Line::words() const { return splitWords(text); }

std::string Line::first() const { return text.substr(0, text.find_first_of(kBlanks)); }

std::string Line::rest() const {
    const auto end = text.find_first_of(kBlanks);
    return end == std::string::npos ? "" : std::string(trimmed(text.substr(end)));
}

void Mistakes::add(std::string_view place, std::string_view reason) {
    std::string mistake = std::string(place) + ": " + std::string(reason);
    if (std::ranges::find(found_, mistake) == found_.end()) found_.push_back(std::move(mistake));
}

void Mistakes::throwIfAny() const {
    if (any()) throw ContentError(found_);
}

ContentFile::ContentFile(const std::filesystem::path& contentFolder, std::string name,
                         Mistakes& mistakes, std::size_t deepest)
    : name_(std::move(name)) {
    const auto all = textOf(contentFolder / name_);
    if (!all) {
        mistakes.add(name_, all.error());
        return;
    }
    // The lines to which the next one may belong, and the blanks before them.
    struct Depth {
        std::string_view indent;
        std::vector<Line>* lines;
    };
    // A stack from the outermost list to the deepest one still open. A line is added to the last
    // list only, so when a list grows and its lines move in memory, the pointers into those lines
    // have already been erased.
    std::vector<Depth> open{{"", &lines_}};
    std::string_view rest = *all;
    for (int number = 1; !rest.empty(); ++number) {
        const std::string_view text = takeLine(rest);
        Line line{std::string(trimmed(withoutComment(text))), number, {}};
        if (line.text.empty()) continue;
        const std::string_view indent = text.substr(0, text.find_first_not_of(kBlanks));
        const auto known = std::ranges::find(open, indent, &Depth::indent);
        // After indents of 0, 2 and 4 blanks, a line with 2 closes the third list and joins the
        // second. One with 3 matches none of them and is misplaced.
        if (known != open.end()) {
            open.erase(known + 1, open.end());
        } else if (open.back().lines->empty()) {
            mistakes.add(place(line), "indented below nothing");
            continue;
        } else if (indent.starts_with(open.back().indent) && open.size() <= deepest) {
            open.push_back({indent, &open.back().lines->back().inside});
        } else {
            misplaced(line, open.back().lines->back(), mistakes);
        }
        open.back().lines->push_back(std::move(line));
    }
}

std::string ContentFile::place(const Line& line, std::string_view about) const {
    std::string place = name_ + ":" + std::to_string(line.number);
    if (!about.empty()) place.append(" ").append(about);
    return place;
}

void ContentFile::misplaced(const Line& line, const Line& above, Mistakes& mistakes) const {
    mistakes.add(place(line), '"' + line.first() + "\" is not indented like line " +
                                  std::to_string(above.number));
}

void ContentFile::endsHere(const Line& line, Mistakes& mistakes) const {
    if (!line.inside.empty()) misplaced(line.inside.front(), line, mistakes);
}

std::vector<std::string> ContentFile::entries(const Line& line, Mistakes& mistakes) const {
    std::vector<std::string> entries = splitWords(line.rest());
    // Entries stand either behind the first word or below it. With both, the first line below is
    // reported, but the loop still takes its words.
    if (!entries.empty()) endsHere(line, mistakes);
    for (const Line& more : line.inside) {
        endsHere(more, mistakes);
        for (std::string& word : more.words()) entries.push_back(std::move(word));
    }
    return entries;
}

}  // namespace ravoz

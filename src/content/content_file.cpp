#include "content/content_file.h"

#include <charconv>
#include <fstream>
#include <iterator>
#include <utility>

namespace ravoz {

namespace {

constexpr std::string_view kBlanks = " \t\r";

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

}  // namespace

ContentError::ContentError(std::vector<std::string> mistakes)
    : std::runtime_error(joined(mistakes)), mistakes_(std::move(mistakes)) {}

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
    int value = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || stop != text.data() + text.size() || value < 0) return {};
    return value;
}

std::vector<std::string> Line::words() const { return splitWords(text); }

std::string Line::first() const { return text.substr(0, text.find_first_of(kBlanks)); }

std::string Line::rest() const {
    const auto end = text.find_first_of(kBlanks);
    return end == std::string::npos ? "" : std::string(trimmed(text.substr(end)));
}

std::vector<std::string> Line::entries() const {
    std::vector<std::string> entries = splitWords(rest());
    for (const Line& more : inside)
        for (std::string& word : more.words()) entries.push_back(std::move(word));
    return entries;
}

void Mistakes::add(std::string_view place, std::string_view reason) {
    found_.push_back(std::string(place) + ": " + std::string(reason));
}

void Mistakes::throwIfAny() const {
    if (any()) throw ContentError(found_);
}

ContentFile::ContentFile(const std::filesystem::path& contentFolder, std::string name,
                         Mistakes& mistakes)
    : name_(std::move(name)) {
    std::ifstream in(contentFolder / name_, std::ios::binary);
    if (!in) {
        mistakes.add(name_, "cannot be read");
        return;
    }
    // The lines to which the next one may belong, and how deep they stand.
    std::vector<std::pair<std::size_t, std::vector<Line>*>> open{{0, &lines_}};
    std::string text;
    for (int number = 1; std::getline(in, text); ++number) {
        const std::string_view content = trimmed(withoutComment(text));
        if (content.empty()) continue;
        const std::size_t depth = text.find_first_not_of(kBlanks);
        while (open.size() > 1 && depth < open.back().first) open.pop_back();
        if (depth > open.back().first) {
            if (open.back().second->empty()) {
                mistakes.add(name_ + ":" + std::to_string(number), "indented below nothing");
                continue;
            }
            open.emplace_back(depth, &open.back().second->back().inside);
        }
        open.back().second->push_back({std::string(content), number, {}});
    }
}

std::string ContentFile::place(const Line& line, std::string_view about) const {
    std::string place = name_ + ":" + std::to_string(line.number);
    if (!about.empty()) place.append(" ").append(about);
    return place;
}

}  // namespace ravoz

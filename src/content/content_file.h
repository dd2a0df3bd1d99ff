#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/content_error.h"
#include "geometry/geometry.h"

namespace ravoz {

// A line of a content file with the lines that stand indented below it.
struct Line {
    std::string text;  // without its indentation and comment
    int number = 0;
    std::vector<Line> inside;

    std::vector<std::string> words() const;
    std::string first() const;  // the first word
    std::string rest() const;   // what follows it
};

// What is wrong with the content, collected so that an author sees all of it at once.
class Mistakes {
public:
    void add(std::string_view place, std::string_view reason);
    bool any() const { return !found_.empty(); }
    const std::vector<std::string>& found() const { return found_; }
    void throwIfAny() const;

private:
    std::vector<std::string> found_;
};

// A content file: plain lines, indented below the line that they belong to. "#" starts a comment
// at a line's start or after a space.
class ContentFile {
public:
    // A file that cannot be read is a mistake and has no lines. So is a line that is indented more
    // than `deepest` times, or between two depths: nobody would read it where it belongs.
    ContentFile(const std::filesystem::path& contentFolder, std::string name, Mistakes& mistakes,
                std::size_t deepest = 2);

    const std::vector<Line>& lines() const { return lines_; }
    // "grade2/levels.txt:57", and what the line is about: "grade2/levels.txt:57 level12/game3".
    std::string place(const Line& line, std::string_view about = "") const;

    // Tells that a line should stand beside `above`, not below it.
    void misplaced(const Line& line, const Line& above, Mistakes& mistakes) const;
    // Most lines have none below them. Where one has, a blank too many stands there, and nobody
    // would read it.
    void endsHere(const Line& line, Mistakes& mistakes) const;
    // The words behind the line's first one, or those of the lines below it.
    std::vector<std::string> entries(const Line& line, Mistakes& mistakes) const;

private:
    std::string name_;
    std::vector<Line> lines_;
};

// Also a file of which nobody can tell: reading it says why.
bool hasContentFile(const std::filesystem::path& file);

std::vector<std::string> splitWords(std::string_view text);

// A whole number from 0 on, and nothing else.
std::optional<int> wholeNumber(std::string_view text);
std::optional<double> realNumber(std::string_view text);
// "-58,4", or "840x240", where both are larger than 0.
std::optional<Vec2> pointFrom(std::string_view text, char between);

}  // namespace ravoz

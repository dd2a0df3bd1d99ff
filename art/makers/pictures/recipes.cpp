/*
 * Turns a folder of text files into one list of pictures, each a tree of layers. The lines are
 * read and cleared of blanks first, then the rules of all files are taken out, and what is left is
 * read as colours, rule calls and pictures. A call fills its words into a copy of the rule's lines
 * and sends them through the same reading, so a rule can make colours and pictures and call other
 * rules. Indent alone decides what belongs to what. Mistakes found on the way are thrown as
 * RecipeError and end the reading.
 */
#include "recipes.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <regex>

#include "content/tables/number_words.h"

namespace fs = std::filesystem;

namespace {

// The indent counts leading spaces, and text begins after them. The place stays with a line when a
// rule is copied, so messages and rule lookups inside a rule go by the file that holds it, not by
// the caller's.
struct Line {
    int indent = 0;
    std::string text;
    Place place;
};

// A line to copy with other words in it: "rule digit N" and what is indented below.
struct Rule {
    // One name for each word that a call must give, in the same order.
    std::vector<std::string> names;
    std::vector<Line> body;
};

// The whole text must be the number: "12px", " 12" and an empty text give nothing.
std::optional<double> toNumber(const std::string& text) {
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

// Splits at blanks; quotes keep blanks together; " # " starts a comment.
std::vector<std::string> split(const Line& line) {
    std::vector<std::string> words;
    std::string word;
    // any says that a word has begun, so a pair of quotes with nothing inside gives an empty word,
    // while several blanks in a row give none.
    bool quoted = false, any = false;
    auto end = [&] {
        if (any) words.push_back(word);
        word.clear();
        any = false;
    };
    for (std::size_t i = 0; i < line.text.size(); ++i) {
        char c = line.text[i];
        // Quotes are dropped but do not end a word: a"b c"d is the one word ab cd.
        if (c == '"') {
            quoted = !quoted;
            any = true;
        } else if (!quoted && (c == ' ' || c == '\t')) {
            end();
        } else if (!quoted && !any && c == '#' &&
                   (i + 1 == line.text.size() || line.text[i + 1] == ' ')) {
            // Only a # that begins a word and has a blank or the line's end after it gets here, so
            // #223 stays a word.
            break;
        } else {
            word += c;
            any = true;
        }
    }
    if (quoted) throw RecipeError(line.place, "a quotation mark is not closed");
    end();
    return words;
}

// Empty lines and lines with only a comment are left out, so they never end a rule or a group of
// layers. They are still counted, which keeps the line numbers in messages right.
std::vector<Line> readLines(const fs::path& file, const std::string& shownAs) {
    std::ifstream in(file);
    std::vector<Line> lines;
    std::string text;
    for (int number = 1; std::getline(in, text); ++number) {
        auto first = text.find_first_not_of(' ');
        if (first == std::string::npos || text[first] == '\r') continue;
        if (text[first] == '#' && (first + 1 == text.size() || text[first + 1] == ' ')) continue;
        lines.push_back({int(first), text.substr(first), {shownAs, number}});
    }
    return lines;
}

// Cuts at the first x: "240x180" gives 240 by 180. Both sides must be numbers above zero, and
// findRule and takePicture use this to tell a size from another word.
std::optional<Size> toSize(const std::string& text) {
    auto x = text.find('x');
    if (x == std::string::npos) return std::nullopt;
    auto w = toNumber(text.substr(0, x)), h = toNumber(text.substr(x + 1));
    if (!w || !h || *w <= 0 || *h <= 0) return std::nullopt;
    return Size{*w, *h};
}

// words[from] must exist. Only the first = of a later word counts, so a=b=c sets a to b=c, and an
// option given twice keeps its last value.
Layer toLayer(const std::vector<std::string>& words, std::size_t from, const Place& place) {
    Layer layer;
    layer.place = place;
    layer.kind = words[from];
    static const std::regex option("([A-Za-z][A-Za-z0-9-]*)=([^]*)");
    std::smatch match;
    for (std::size_t i = from + 1; i < words.size(); ++i) {
        if (std::regex_match(words[i], match, option))
            layer.options[match[1]] = match[2];
        else
            layer.words.push_back(words[i]);
    }
    return layer;
}

// Reads the recipe lines of all files into one Recipes.
class Reader {
public:
    Recipes out;

    // Must run over all files before takePictures runs on any, since a file may call a rule from
    // one that is sorted after it.
    void takeRules(std::vector<Line>& lines) {
        std::vector<Line> rest;
        for (std::size_t i = 0; i < lines.size();) {
            auto words = split(lines[i]);
            if (lines[i].indent != 0 || words[0] != "rule") {
                rest.push_back(lines[i++]);
                continue;
            }
            if (words.size() < 2) throw RecipeError(lines[i].place, "a rule needs a name");
            Rule rule;
            rule.names.assign(words.begin() + 2, words.end());
            auto start = lines[i].place;
            std::size_t next = i + 1;
            while (next < lines.size() && lines[next].indent > 0)
                rule.body.push_back(lines[next++]);
            if (rule.body.empty())
                throw RecipeError(start, "rule " + words[1] + " has nothing below it");
            // Moves the body left so that takePictures finds its outer lines at indent 0: indents
            // 4, 6, 4 become 0, 2, 0.
            int least = rule.body.front().indent;
            for (auto& line : rule.body) line.indent = std::max(0, line.indent - least);
            // Two files may each have a rule of this name; only a second one in the same file
            // fails here.
            if (!rules_[words[1]].emplace(start.file, std::move(rule)).second)
                throw RecipeError(start, "there are two rules called " + words[1]);
            i = next;
        }
        lines = std::move(rest);
    }

    void takePictures(const std::vector<Line>& lines, int depth = 0) {
        for (std::size_t i = 0; i < lines.size();) {
            const Line& line = lines[i];
            auto words = split(line);
            // takePicture uses up the indented lines below its picture, so one that turns up here
            // belongs to nothing.
            if (line.indent != 0)
                throw RecipeError(line.place,
                                  "this line is indented, but nothing above it takes layers");
            if (words[0] == "colour") {
                if (words.size() != 3) throw RecipeError(line.place, "write: colour NAME #rrggbb");
                // A colour named again replaces the earlier one, so the order of the files
                // matters.
                out.colours[words[1]] = words[2];
                ++i;
            } else if (auto* rule = findRule(words, line.place)) {
                // This ends rules that call themselves, directly or through others. Lines at depth
                // 8 may still call a rule; the lines this brings in, at depth 9, may not.
                if (depth > 8) throw RecipeError(line.place, "rules call each other without end");
                call(*rule, words, line.place, depth);
                ++i;
            } else {
                i = takePicture(lines, i, words);
            }
        }
    }

private:
    std::map<std::string, std::map<std::string, Rule>> rules_;  // by name, then by file

    // A file's own rule goes before one that another file shares with everybody.
    const Rule* findRule(const std::vector<std::string>& words, const Place& place) const {
        const auto& name = words[0];
        auto named = rules_.find(name);
        if (named == rules_.end()) return nullptr;
        if (auto own = named->second.find(place.file); own != named->second.end())
            return &own->second;
        // This is asked only about rules of other files. The file's own rule has been returned
        // above, even if its first word looks like a size.
        if (words.size() > 1 && toSize(words[1])) return nullptr;  // it is a picture's name here
        if (named->second.size() > 1)
            throw RecipeError(place, "several other files have a rule called " + name);
        return &named->second.begin()->second;
    }

    void call(const Rule& rule, const std::vector<std::string>& words, const Place& place,
              int depth) {
        if (words.size() - 1 != rule.names.size())
            throw RecipeError(place, words[0] + " takes " + std::to_string(rule.names.size()) +
                                         " words, not " + std::to_string(words.size() - 1));
        // "1..100" stands for every number from 1 to 100.
        static const std::regex range("([0-9]+)\\.\\.([0-9]+)");
        std::smatch match;
        // Each call made for a range looks for the next range itself: "1..2 1..3" makes six calls,
        // the last word changing fastest. A range that runs down, such as 5..3, makes none.
        for (std::size_t k = 1; k < words.size(); ++k) {
            if (!std::regex_match(words[k], match, range)) continue;
            for (int n = std::stoi(match[1]), last = std::stoi(match[2]); n <= last; ++n) {
                auto one = words;
                one[k] = std::to_string(n);
                call(rule, one, place, depth);
            }
            return;
        }
        std::map<std::string, std::string> values;
        for (std::size_t k = 0; k < rule.names.size(); ++k) values[rule.names[k]] = words[k + 1];
        // The copy keeps the braces in the rule for its next call. Filling comes before splitting,
        // so a value with blanks falls into several words unless the rule has quotes around the
        // braces.
        auto body = rule.body;
        for (auto& line : body) line.text = fill(line.text, values, line.place);
        takePictures(body, depth + 1);
    }

    // Puts the rule's words into "{name}"; "{n:word}" spells a number.
    static std::string fill(const std::string& text,
                            const std::map<std::string, std::string>& values, const Place& place) {
        // Only the rule's own text is searched, not what was put in, so braces inside a value stay
        // as they are. A { with no } after it is copied like a letter.
        std::string result;
        for (std::size_t i = 0; i < text.size(); ++i) {
            auto end = text[i] == '{' ? text.find('}', i) : std::string::npos;
            if (end == std::string::npos) {
                result += text[i];
                continue;
            }
            auto name = text.substr(i + 1, end - i - 1);
            std::string how;
            if (auto colon = name.find(':'); colon != std::string::npos) {
                how = name.substr(colon + 1);
                name.resize(colon);
            }
            auto value = values.find(name);
            if (value == values.end())
                throw RecipeError(place, "the rule has no word called " + name);
            auto word = value->second;
            if (how == "word") {
                auto n = toNumber(word);
                if (!n || *n < 0 || *n > 100)
                    throw RecipeError(place, "there is no word for the number " + word);
                word = ravoz::numberWord(int(*n));
            } else if (!how.empty()) {
                throw RecipeError(place, "write {" + name + "} or {" + name + ":word}");
            }
            result += word;
            i = end;
        }
        return result;
    }

    // Returns the index of the first line after the picture, where takePictures goes on. The words
    // are a copy because a leading "thing" is taken off.
    std::size_t takePicture(const std::vector<Line>& lines, std::size_t i,
                            std::vector<std::string> words) {
        Picture picture;
        picture.place = lines[i].place;
        if (words[0] == "thing") {
            picture.file = false;
            words.erase(words.begin());
        }
        auto size = words.size() > 1 ? toSize(words[1]) : std::nullopt;
        if (!size)
            throw RecipeError(picture.place,
                              "write: NAME WIDTHxHEIGHT and what it shows (or is the rule " +
                                  words[0] + " missing?)");
        picture.name = words[0];
        picture.size = *size;
        std::size_t next = 2;
        if (next < words.size() && words[next] == "white") {
            picture.white = true;
            ++next;
        }
        if (next < words.size()) picture.layers.push_back(toLayer(words, next, picture.place));
        // What is indented below a card or a group lies on it.
        bool holds = !picture.layers.empty() &&
                     (picture.layers[0].kind == "card" || picture.layers[0].kind == "group");
        // Without a card or group, the indented lines become further layers beside the one from
        // the heading.
        takeLayers(lines, ++i, 0, holds ? picture.layers[0].inside : picture.layers);
        if (picture.layers.empty())
            throw RecipeError(picture.place, picture.name + " has no layers");
        // The index is the slot that push_back is about to fill, so no picture may be added in
        // between. Things and picture files share one set of names.
        if (!out.byName.emplace(picture.name, out.pictures.size()).second)
            throw RecipeError(picture.place, "there are two pictures called " + picture.name);
        out.pictures.push_back(std::move(picture));
        return i;
    }

    // Reads siblings, and calls itself for what lies deeper than each. The first line sets the
    // siblings' indent: after indents 2 and 4, a line at 3 is deeper than 2 but unlike 4, and is
    // refused. All levels move the same i, so no line is read twice.
    void takeLayers(const std::vector<Line>& lines, std::size_t& i, int above,
                    std::vector<Layer>& into) {
        if (i >= lines.size() || lines[i].indent <= above) return;
        int indent = lines[i].indent;
        while (i < lines.size() && lines[i].indent > above) {
            if (lines[i].indent != indent)
                throw RecipeError(lines[i].place, "this line's indent fits no line above it");
            into.push_back(toLayer(split(lines[i]), 0, lines[i].place));
            ++i;
            takeLayers(lines, i, indent, into.back().inside);
        }
    }
};

}  // namespace

std::string Layer::get(const std::string& name, const std::string& otherwise) const {
    auto found = options.find(name);
    return found == options.end() ? otherwise : found->second;
}

// An option that is there but is no number is an error; otherwise stands in only for a missing
// one.
double Layer::number(const std::string& name, double otherwise) const {
    auto found = options.find(name);
    if (found == options.end()) return otherwise;
    auto value = toNumber(found->second);
    if (!value) throw RecipeError(place, name + "= wants a number, not " + found->second);
    return *value;
}

std::vector<double> Layer::numbers(const std::string& name) const {
    std::vector<double> result;
    auto text = get(name);
    // A missing option gives an empty list. A comma at the very end is accepted, but nothing
    // between two commas is refused.
    for (std::size_t from = 0; from < text.size();) {
        auto comma = std::min(text.find(',', from), text.size());
        auto value = toNumber(text.substr(from, comma - from));
        if (!value) throw RecipeError(place, name + "= wants numbers with commas, not " + text);
        result.push_back(*value);
        from = comma + 1;
    }
    return result;
}

// The result points into pictures and holds only until that vector changes.
const Picture* Recipes::find(const std::string& name) const {
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : &pictures[found->second];
}

const fs::path* Recipes::drawing(const std::string& name, const Place& from) const {
    // The first match wins, so a drawing beside the recipe hides one of the same name in things.
    // The empty path lets a name bring its own folder.
    for (auto& folder : {fs::path(from.file).parent_path(), fs::path("things"), fs::path()})
        if (auto found = drawings.find((folder / name).string()); found != drawings.end())
            return &found->second;
    return nullptr;
}

Recipes readRecipes(const fs::path& folder) {
    if (!fs::is_directory(folder))
        throw std::runtime_error("there is no folder " + folder.string());
    std::vector<fs::path> files;
    Reader reader;
    for (auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".recipe") files.push_back(entry.path());
        if (entry.path().extension() != ".svg") continue;
        // The key is relative to the folder, like the file in each Place; drawing() relies on both
        // being written alike.
        auto name = fs::relative(entry.path(), folder);
        reader.out.drawings[name.replace_extension().string()] = entry.path();
    }
    // The directory iterator promises no order. Sorting fixes the order of the pictures and which
    // of two equal colour names wins.
    std::sort(files.begin(), files.end());
    std::vector<std::vector<Line>> texts;
    for (auto& file : files) texts.push_back(readLines(file, fs::relative(file, folder).string()));
    for (auto& lines : texts) reader.takeRules(lines);
    for (auto& lines : texts) reader.takePictures(lines);
    return std::move(reader.out);
}

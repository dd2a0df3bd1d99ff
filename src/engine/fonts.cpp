/*
 * Finds and opens font files, and breaks text into lines. `open` sets the folder; `face` then
 * loads a font at a pixel size on first request and keeps it in the one shared `Library`. `layout`
 * measures with the face at `measuringSize`, scales to the wanted size and hands each paragraph to
 * a `Wrapper`, which appends its lines to the result. A font that can't be loaded is noted in
 * `problems`, and text is laid out with estimated widths instead.
 */
#include "engine/fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <utility>

namespace ravoz::fonts {
namespace {

// Widths are taken at one large size, so that lines break alike on every screen.
constexpr int measuringSize = 256;

struct CloseFont {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};

// A face that failed to load stays in `faces` as null, so the disk is not asked for it again until
// the folder changes.
struct Library {
    std::filesystem::path folder;
    std::map<std::pair<std::string, int>, std::unique_ptr<TTF_Font, CloseFont>> faces;
    std::vector<std::string> problems;
};

Library& library() {
    static Library theOne;
    return theOne;
}

// The first ending that exists wins, so a .ttf hides an .otf of the same name.
std::filesystem::path fileOf(const std::string& name) {
    for (const char* ending : {".ttf", ".otf", ".woff", ".woff2"})
        if (const auto file = library().folder / (name + ending); std::filesystem::exists(file))
            return file;
    return {};
}

double widthOf(TTF_Font* font, const std::string& text, double size) {
    if (!font) {
        // Bytes of the form 10xxxxxx continue a UTF-8 letter and are not counted: "é" is two bytes
        // but one letter. Three letters at size 20 make 3 * 20 * 0.55 = 33.
        const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; });
        return static_cast<double>(letters) * size * 0.55;
    }
    int width = 0;
    TTF_SizeUTF8(font, text.c_str(), &width, nullptr);
    // 512 pixels at the measuring size become 48 units at size 24.
    return width * size / measuringSize;
}

// Where the letter at `from` ends; a letter may take several bytes.
std::size_t afterLetter(const std::string& text, std::size_t from) {
    do ++from;
    while (from < text.size() && (text[from] & 0xC0) == 0x80);
    return from;
}

class Wrapper {
public:
    Wrapper(TTF_Font* font, const Text::Style& style, std::vector<Line>& lines)
        : font_(font), style_(style), lines_(lines) {}

    void paragraph(const std::string& text) {
        if (style_.wrapWidth <= 0) return put(text);
        std::string line;
        for (std::size_t at = 0; at < text.size();) {
            // Each piece is a word with the spaces before it, so inner spacing survives. Spaces at
            // the end of a wrapped paragraph are dropped.
            const std::size_t word = std::min(text.find_first_not_of(' ', at), text.size());
            if (word == text.size()) break;
            const std::size_t end = std::min(text.find(' ', word), text.size());
            if (!line.empty() && !fits(line + text.substr(at, end - at))) {
                put(std::exchange(line, {}));
                // Skips the spaces at the break, so that the new line starts with the word.
                at = word;
            }
            line += text.substr(at, end - at);
            at = end;
            while (!fits(line)) line = cut(std::move(line));
        }
        put(line);
    }

private:
    bool fits(const std::string& text) const {
        return widthOf(font_, text, style_.size) <= style_.wrapWidth;
    }
    void put(const std::string& text) {
        lines_.push_back({text, widthOf(font_, text, style_.size)});
    }

    // Puts down what fits of a word that is wider than a line, at least one letter; answers the
    // rest.
    std::string cut(std::string word) {
        // Starting with one whole letter, even if it is too wide, makes the rest shorter each
        // time; the loop in `paragraph` relies on that to end.
        std::size_t end = afterLetter(word, 0);
        for (std::size_t next = end; next < word.size() && fits(word.substr(0, next));)
            end = std::exchange(next, afterLetter(word, next));
        put(word.substr(0, end));
        return word.substr(end);
    }

    TTF_Font* font_;
    const Text::Style& style_;
    std::vector<Line>& lines_;
};

}  // namespace

void open(const std::filesystem::path& folder) {
    Library& lib = library();
    // Opening the same folder again keeps the faces. Another folder closes them all, and pointers
    // that `face` gave out before must not be used any more.
    if (lib.folder == folder) return;
    lib.faces.clear();
    lib.problems.clear();
    lib.folder = folder;
}

TTF_Font* face(const std::string& name, int pixels) {
    Library& lib = library();
    const auto [entry, isNew] = lib.faces.try_emplace({name, pixels});
    if (!isNew) return entry->second.get();
    if (!TTF_WasInit()) TTF_Init();
    const auto file = fileOf(name);
    if (!file.empty()) entry->second.reset(TTF_OpenFont(file.c_str(), pixels));
    if (TTF_Font* font = entry->second.get()) {
        // Hinting would bend letters to the pixel grid differently at each size, and widths taken
        // at the large size would no longer scale.
        TTF_SetFontHinting(font, TTF_HINTING_NONE);
    } else {
        // Each size fails separately, but the name is reported once.
        const auto problem = "Font missing or broken: " + (lib.folder / name).string();
        if (std::ranges::find(lib.problems, problem) == lib.problems.end())
            lib.problems.push_back(problem);
    }
    return entry->second.get();
}

const std::vector<std::string>& problems() { return library().problems; }

Layout layout(const std::string& text, const Text::Style& style) {
    TTF_Font* font = face(style.font, measuringSize);
    Layout result;
    result.lineHeight =
        font ? TTF_FontLineSkip(font) * style.size / measuringSize : style.size * 1.2;

    Wrapper wrapper(font, style, result.lines);
    // The `<=` lets an empty text, or one that ends with a line break, give a last empty line:
    // "a\n" makes two lines.
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t end = std::min(text.find('\n', from), text.size());
        wrapper.paragraph(text.substr(from, end - from));
        from = end + 1;
    }
    for (const Line& line : result.lines) result.size.w = std::max(result.size.w, line.width);
    result.size.h = result.lineHeight * static_cast<double>(result.lines.size());
    return result;
}

}  // namespace ravoz::fonts

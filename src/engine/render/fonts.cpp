/*
 * Breaks text into lines, measures them and draws them as white letters on a clear picture, using
 * SDL_ttf. One Library per process holds the opened fonts in two maps: the measuring ones stay at
 * a fixed size, the drawing ones are resized for each picture. layout() hands each paragraph to
 * Wrapper; draw() calls layout() first and places the rendered lines by its widths. Opening
 * another folder closes the fonts, so a TTF_Font pointer must not be kept across open().
 */
#include "engine/render/fonts.h"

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

using Face = std::unique_ptr<TTF_Font, CloseFont>;

struct Library {
    std::filesystem::path folder;
    // Kept apart because draw() changes the size and outline of its font, and widths taken from
    // that one would no longer be those at measuringSize.
    std::map<std::string, Face> measuring, drawing;
    std::vector<std::string> problems;
};

Library& library() {
    static Library theOne;
    return theOne;
}

// Tries the endings in this order, so a .ttf wins over a .woff2 of the same name; the path is
// empty when none exists.
std::filesystem::path fileOf(const std::string& name) {
    std::error_code error;
    for (const char* ending : {".ttf", ".otf", ".woff", ".woff2"})
        if (const auto file = library().folder / (name + ending);
            std::filesystem::exists(file, error))
            return file;
    return {};
}

// Null when the font is missing or broken.
TTF_Font* face(std::map<std::string, Face>& faces, const std::string& name, int hinting) {
    // A font that failed keeps its null entry, so the disk is not searched again for every text.
    // The hinting counts only when the font is first opened.
    const auto [entry, isNew] = faces.try_emplace(name);
    if (!isNew) return entry->second.get();
    if (!TTF_WasInit()) TTF_Init();
    if (const auto file = fileOf(name); !file.empty())
        entry->second.reset(TTF_OpenFont(file.c_str(), measuringSize));
    // Only the measuring map reports a problem: draw() asks for the same font through layout()
    // first and would name it twice.
    if (entry->second)
        TTF_SetFontHinting(entry->second.get(), hinting);
    else if (&faces == &library().measuring)
        library().problems.push_back("Font missing or broken: " +
                                     (library().folder / name).string());
    return entry->second.get();
}

// Scales down from measuringSize: 512 pixels there are 40 units at size 20. Without a font each
// letter counts as 0.55 of the size, so three letters at size 20 are 33 wide.
double widthOf(TTF_Font* font, const std::string& text, double size) {
    if (!font) {
        const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; });
        return static_cast<double>(letters) * size * 0.55;
    }
    int width = 0;
    TTF_SizeUTF8(font, text.c_str(), &width, nullptr);
    return width * size / measuringSize;
}

// Where the letter at `from` ends; a letter may take several bytes.
std::size_t afterLetter(const std::string& text, std::size_t from) {
    // Moves on by at least one byte, so loops that call this come to an end.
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
        const std::size_t before = lines_.size();
        std::string line;
        for (std::size_t at = 0; at < text.size();) {
            const std::size_t word = text.find_first_not_of(' ', at);
            if (word == std::string::npos) break;
            const std::size_t end = std::min(text.find(' ', word), text.size());
            if (!line.empty() && !fits(line + text.substr(at, end - at)))
                put(std::exchange(line, {}));
            // Spaces at a line break are dropped, while those that open the paragraph stay, since
            // `at` is 0 there.
            const std::size_t from = line.empty() && at > 0 ? word : at;
            line += text.substr(from, end - from);
            at = end;
            while (!fits(line)) line = cut(std::move(line));
        }
        // An empty paragraph, or one of spaces alone, still puts down one empty line and so takes
        // up height.
        if (!line.empty() || lines_.size() == before) put(line);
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
        std::size_t end = afterLetter(word, 0);
        // `end` trails `next` by one letter and stops at the last length that fits, or at the
        // first letter. The whole word is not tried, as paragraph() has already found it too wide.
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
    if (lib.folder == folder) return;
    lib = {.folder = folder};
}

const std::vector<std::string>& problems() { return library().problems; }

Layout layout(const std::string& text, const Text::Style& style) {
    TTF_Font* font = face(library().measuring, style.font, TTF_HINTING_NONE);
    Layout result;
    result.lineHeight =
        font ? TTF_FontLineSkip(font) * style.size / measuringSize : style.size * 1.2;

    Wrapper wrapper(font, style, result.lines);
    // With <=, a text that is empty or ends in a newline gets its last, empty line: "one\n" has 4
    // bytes, and from = 4 still makes a paragraph.
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t end = std::min(text.find('\n', from), text.size());
        wrapper.paragraph(text.substr(from, end - from));
        from = end + 1;
    }
    for (const Line& line : result.lines) result.size.w = std::max(result.size.w, line.width);
    result.size.h = result.lineHeight * static_cast<double>(result.lines.size());
    return result;
}

Pixels draw(const std::string& text, const Text::Style& style, PixelSize size, int margin) {
    Pixels picture(size.w + 2 * margin, size.h + 2 * margin);
    std::ranges::fill(picture.data, 0x00FFFFFF);
    const Layout lines = layout(text, style);
    TTF_Font* font = face(library().drawing, style.font, TTF_HINTING_LIGHT_SUBPIXEL);
    if (!font || lines.size.w <= 0) return picture;

    // `size` spans the layout and the stroke on both sides: 200 pixels for a width of 96 and a
    // stroke of 2 make a zoom of 2.
    const double zoom = size.w / (lines.size.w + 2 * style.stroke);
    // One point at this resolution is as many pixels as are wanted, in steps of a seventieth.
    const auto resolution =
        static_cast<unsigned>(std::lround(std::max(style.size * zoom, 1.0) * 72));
    // One point at N dots per inch is N/72 pixels: size 20 at zoom 2 asks for 2880 and gets 40
    // pixels.
    TTF_SetFontSizeDPI(font, 1, resolution, resolution);
    const int outline = static_cast<int>(std::lround(style.stroke * zoom));
    TTF_SetFontOutline(font, outline);

    // An outline is whole pixels wide; its letters stay where they would be without it.
    const double edge = margin + style.stroke * zoom - outline;
    double top = edge;
    for (const Line& line : lines.lines) {
        const double room = (lines.size.w - line.width) * zoom;
        const double left = edge + (style.align == Align::left    ? 0
                                    : style.align == Align::right ? room
                                                                  : room / 2);
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
            TTF_RenderUTF8_Blended(font, line.text.c_str(), {255, 255, 255, 255}), SDL_FreeSurface);
        if (surface) {
            const Pixels letters = fromSurface(*surface);
            const int x0 = static_cast<int>(std::lround(left)),
                      y0 = static_cast<int>(std::lround(top));
            // Clips to the picture: with y0 at -3, copying starts at row 3 of the letters. Of two
            // white pixels the larger value has the higher alpha, so lines that overlap do not
            // erase each other.
            for (int y = std::max(0, -y0); y < letters.h && y0 + y < picture.h; ++y)
                for (int x = std::max(0, -x0); x < letters.w && x0 + x < picture.w; ++x)
                    picture.at(x0 + x, y0 + y) =
                        std::max(picture.at(x0 + x, y0 + y), letters.at(x, y));
        }
        // Added up unrounded, so that rounding errors do not grow from line to line.
        top += lines.lineHeight * zoom;
    }
    return picture;
}

}  // namespace ravoz::fonts

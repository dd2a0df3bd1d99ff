/*
 * Reads SVG drawings from an icon set and from files and cuts them into parts that can be shown or
 * left out one by one. The text is searched directly for tags: definitions and wrapping groups go
 * before and after the parts, so that any choice of parts is still complete SVG. Finished drawings
 * are kept, and callers get pointers or references to the kept ones. The finer split is stored
 * under the address of the drawing it came from, so kept drawings must not move while this object
 * lives.
 */
#include "drawings.h"

#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "outlines.h"
#include "text.h"

namespace fs = std::filesystem;
using nlohmann::json;

// Defined only here, which keeps the JSON type within this file.
struct Drawings::Icons {
    json all;
};

namespace {

// Where the element that starts at `from` ends (behind its closing tag).
std::size_t elementEnd(const std::string& text, std::size_t from) {
    // Counts open elements: an opening tag adds one, a closing tag takes one away, and "/>"
    // changes nothing. In "<g><path/></g>" the depth goes 1, 1, 0 and the end is found.
    int depth = 0;
    for (std::size_t i = from; i < text.size();) {
        auto open = text.find('<', i);
        if (open == std::string::npos) break;
        auto close = text.find('>', open);
        if (close == std::string::npos) break;
        bool comment = text.compare(open, 4, "<!--") == 0;
        // A comment may hold ">" itself, so its end is searched for anew; the 2 leads to the last
        // character of "-->".
        if (comment) close = text.find("-->", open) + 2;
        bool ends = text[open + 1] == '/', empty = text[close - 1] == '/';
        if (ends)
            --depth;
        else if (!empty && !comment)
            ++depth;
        i = close + 1;
        if (depth == 0) return i;
    }
    throw std::runtime_error("a drawing has an element that does not end: " +
                             text.substr(from, 60));
}

std::vector<std::string> elements(const std::string& text) {
    std::vector<std::string> result;
    // Jumps from the end of one element to the next, so only the outermost are listed. Comments
    // and text between elements are dropped.
    for (std::size_t i = text.find('<'); i != std::string::npos; i = text.find('<', i)) {
        auto end = elementEnd(text, i);
        if (text.compare(i, 4, "<!--") != 0) result.push_back(text.substr(i, end - i));
        i = end;
    }
    return result;
}

// The element must start with "<"; "<g fill=..." and "<g>" both give "g".
std::string tagOf(const std::string& element) {
    return element.substr(1, element.find_first_of(" >/", 1) - 1);
}

Drawing split(const std::string& body, const Box& canvas) {
    Drawing drawing;
    drawing.canvas = canvas;
    auto parts = elements(body);
    std::vector<std::string> painted;
    for (auto& part : parts) {
        // Definitions and styles are always kept, as any of the parts may refer to them.
        if (tagOf(part) == "defs" || tagOf(part) == "style")
            drawing.before += part;
        else
            painted.push_back(part);
    }
    // Step into groups that only wrap everything.
    while (painted.size() == 1 && tagOf(painted[0]) == "g") {
        std::string group = painted[0];
        // The opening tag goes to the front and its end to the back, so the parts keep the group's
        // transform and colours. The loop goes on while there is just one group inside.
        auto start = group.find('>') + 1, end = group.rfind("</g");
        drawing.before += group.substr(0, start);
        drawing.after = "</g>" + drawing.after;
        painted = elements(group.substr(start, end - start));
    }
    // Looks only into the part's first tag, so an id deeper inside is not taken for the part's
    // own. A part without one gets an empty text, which keeps the three lists equally long.
    static const std::regex id("^<[^>]*\\bid=\"([^\"]*)\"");
    for (auto& part : painted) {
        std::smatch match;
        drawing.names.push_back(std::to_string(drawing.names.size() + 1));
        drawing.ids.push_back(std::regex_search(part, match, id) ? match[1].str() : "");
    }
    drawing.parts = std::move(painted);
    // Measured last, because `whole` needs the parts and their wrapping in place.
    drawing.ink = inkOf(drawing.whole(), canvas);
    return drawing;
}

// What stands between an SVG file's first and last tag, and the first tag.
std::pair<std::string, std::string> svgBody(const fs::path& path) {
    auto text = readFile(path);
    auto start = text.find("<svg");
    auto open = text.find('>', start), end = text.rfind("</svg");
    // A failed search for "<svg" makes the next one fail too, so one check after all three is
    // enough.
    if (start == std::string::npos || open == std::string::npos || end == std::string::npos)
        throw std::runtime_error(path.filename().string() + " is no SVG drawing");
    return {text.substr(open + 1, end - open - 1), text.substr(start, open - start)};
}

// A drawing may use parts of another one in its folder: <use href="parts.svg#tree"/>.
std::string withUsedParts(std::string body, const fs::path& folder) {
    static const std::regex reference("([-A-Za-z0-9_]+\\.svg)#");
    std::set<std::string> files;
    // The set holds each file once, however often it is used.
    for (std::sregex_iterator match(body.begin(), body.end(), reference), end; match != end;
         ++match)
        files.insert((*match)[1]);
    // Inside defs the other file is not painted but can be found by id. Then its name is cut off,
    // so that "parts.svg#tree" becomes "#tree" and points into this text.
    for (auto& file : files) body = "<defs>" + svgBody(folder / file).first + "</defs>" + body;
    return std::regex_replace(body, reference, "#");
}

}  // namespace

std::string Drawing::whole() const {
    std::string all = before;
    for (auto& part : parts) all += part;
    return all + after;
}

Drawings::Drawings(const fs::path& packages) : icons_(std::make_unique<Icons>()) {
    auto file = packages / "@iconify-json/fluent-emoji-flat/icons.json";
    if (!fs::exists(file))
        throw std::runtime_error(
            "the npm package @iconify-json/fluent-emoji-flat is missing; ./run and ./test install "
            "it.");
    icons_->all = json::parse(readFile(file));
}

// Stands here because `Icons` must be complete where it is destroyed.
Drawings::~Drawings() = default;

const Drawing* Drawings::icon(const std::string& name) {
    if (auto found = known_.find(name); found != known_.end()) return &found->second;
    auto& icons = icons_->all["icons"];
    auto& aliases = icons_->all["aliases"];
    // An alias is followed one step to its parent, yet the result is kept under the name that was
    // asked for. An unknown name gives a null pointer.
    auto real = aliases.contains(name) ? aliases[name].value("parent", name) : name;
    if (!icons.contains(real)) return nullptr;
    return &known_.emplace(name, split(icons[real]["body"].get<std::string>(), {0, 0, 32, 32}))
                .first->second;
}

std::vector<std::string> Drawings::iconNames() const {
    std::vector<std::string> names;
    // Aliases are not listed, though `icon` accepts them.
    for (auto& [name, icon] : icons_->all["icons"].items()) names.push_back(name);
    return names;
}

const Drawing& Drawings::file(const fs::path& path) {
    auto key = path.string();
    if (auto found = known_.find(key); found != known_.end()) return found->second;
    auto [body, head] = svgBody(path);
    // The origin may be negative, the size not; spaces or commas may separate the numbers.
    static const std::regex viewBox(
        "viewBox=\"([-0-9.]+)[ ,]+([-0-9.]+)[ ,]+([0-9.]+)[ ,]+([0-9.]+)\"");
    std::smatch match;
    if (!std::regex_search(head, match, viewBox))
        throw std::runtime_error(path.filename().string() + " has no viewBox");
    Box canvas{std::stod(match[1]), std::stod(match[2]), std::stod(match[3]), std::stod(match[4])};
    return known_.emplace(key, split(withUsedParts(body, path.parent_path()), canvas))
        .first->second;
}

const Drawing& Drawings::apart(const Drawing& drawing) {
    // The address is the key, so the argument must be a drawing kept by this object; a temporary
    // one could share its address with a later one.
    if (auto found = apart_.find(&drawing); found != apart_.end()) return found->second;
    // Copied for its wrapping, canvas and box, which stay those of the whole drawing.
    Drawing fine = drawing;
    fine.parts.clear();
    fine.names.clear();
    fine.ids.clear();
    for (std::size_t i = 0; i < drawing.parts.size(); ++i) {
        auto shapes = separateShapes(drawing.parts[i], drawing.canvas);
        for (std::size_t k = 0; k < shapes.size(); ++k) {
            fine.parts.push_back(shapes[k]);
            // Part 6 with three shapes becomes 6.1, 6.2 and 6.3; a part with one shape stays "6".
            // The id is repeated, so it still chooses all of them.
            fine.names.push_back(drawing.names[i] +
                                 (shapes.size() > 1 ? "." + std::to_string(k + 1) : ""));
            fine.ids.push_back(drawing.ids[i]);
        }
    }
    return apart_.emplace(&drawing, std::move(fine)).first->second;
}

#include "drawings.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <sstream>

#include "numbers.h"
#include "outlines.h"

namespace fs = std::filesystem;
using nlohmann::json;

struct Drawings::Icons {
    json all;
};

namespace {

std::string readFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    std::ostringstream text;
    text << in.rdbuf();
    return text.str();
}

// Where the element that starts at `from` ends (behind its closing tag).
std::size_t elementEnd(const std::string& text, std::size_t from) {
    int depth = 0;
    for (std::size_t i = from; i < text.size();) {
        auto open = text.find('<', i);
        if (open == std::string::npos) break;
        auto close = text.find('>', open);
        if (close == std::string::npos) break;
        bool comment = text.compare(open, 4, "<!--") == 0;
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
    for (std::size_t i = text.find('<'); i != std::string::npos; i = text.find('<', i)) {
        auto end = elementEnd(text, i);
        if (text.compare(i, 4, "<!--") != 0) result.push_back(text.substr(i, end - i));
        i = end;
    }
    return result;
}

std::string tagOf(const std::string& element) {
    return element.substr(1, element.find_first_of(" >/", 1) - 1);
}

Drawing split(const std::string& body, const Box& canvas) {
    Drawing drawing;
    drawing.canvas = canvas;
    auto parts = elements(body);
    std::vector<std::string> painted;
    for (auto& part : parts) {
        if (tagOf(part) == "defs" || tagOf(part) == "style")
            drawing.before += part;
        else
            painted.push_back(part);
    }
    // Step into groups that only wrap everything.
    while (painted.size() == 1 && tagOf(painted[0]) == "g") {
        std::string group = painted[0];
        auto start = group.find('>') + 1, end = group.rfind("</g");
        drawing.before += group.substr(0, start);
        drawing.after = "</g>" + drawing.after;
        painted = elements(group.substr(start, end - start));
    }
    static const std::regex id("^<[^>]*\\bid=\"([^\"]*)\"");
    for (auto& part : painted) {
        std::smatch match;
        drawing.names.push_back(std::to_string(drawing.names.size() + 1));
        drawing.ids.push_back(std::regex_search(part, match, id) ? match[1].str() : "");
    }
    drawing.parts = std::move(painted);
    drawing.ink = inkOf(drawing.whole(), canvas);
    return drawing;
}

// What stands between an SVG file's first and last tag, and the first tag.
std::pair<std::string, std::string> svgBody(const fs::path& path) {
    auto text = readFile(path);
    auto start = text.find("<svg");
    auto open = text.find('>', start), end = text.rfind("</svg");
    if (start == std::string::npos || open == std::string::npos || end == std::string::npos)
        throw std::runtime_error(path.filename().string() + " is no SVG drawing");
    return {text.substr(open + 1, end - open - 1), text.substr(start, open - start)};
}

// A drawing may use parts of another one in its folder: <use href="parts.svg#tree"/>.
std::string withUsedParts(std::string body, const fs::path& folder) {
    static const std::regex reference("([-A-Za-z0-9_]+\\.svg)#");
    std::set<std::string> files;
    for (std::sregex_iterator match(body.begin(), body.end(), reference), end; match != end;
         ++match)
        files.insert((*match)[1]);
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

Drawings::~Drawings() = default;

const Drawing* Drawings::icon(const std::string& name) {
    if (auto found = known_.find(name); found != known_.end()) return &found->second;
    auto& icons = icons_->all["icons"];
    auto& aliases = icons_->all["aliases"];
    auto real = aliases.contains(name) ? aliases[name].value("parent", name) : name;
    if (!icons.contains(real)) return nullptr;
    return &known_.emplace(name, split(icons[real]["body"].get<std::string>(), {0, 0, 32, 32}))
                .first->second;
}

std::vector<std::string> Drawings::iconNames() const {
    std::vector<std::string> names;
    for (auto& [name, icon] : icons_->all["icons"].items()) names.push_back(name);
    return names;
}

const Drawing& Drawings::file(const fs::path& path) {
    auto key = path.string();
    if (auto found = known_.find(key); found != known_.end()) return found->second;
    auto [body, head] = svgBody(path);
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
    if (auto found = apart_.find(&drawing); found != apart_.end()) return found->second;
    Drawing fine = drawing;
    fine.parts.clear();
    fine.names.clear();
    fine.ids.clear();
    for (std::size_t i = 0; i < drawing.parts.size(); ++i) {
        auto shapes = separateShapes(drawing.parts[i], drawing.canvas);
        for (std::size_t k = 0; k < shapes.size(); ++k) {
            fine.parts.push_back(shapes[k]);
            fine.names.push_back(drawing.names[i] +
                                 (shapes.size() > 1 ? "." + std::to_string(k + 1) : ""));
            fine.ids.push_back(drawing.ids[i]);
        }
    }
    return apart_.emplace(&drawing, std::move(fine)).first->second;
}

std::string svgDocument(const std::string& body, const Box& canvas, double w, double h) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
           "width=\"" +
           num(w) + "\" height=\"" + num(h) + "\" preserveAspectRatio=\"none\" viewBox=\"" +
           num(canvas.x) + " " + num(canvas.y) + " " + num(canvas.w) + " " + num(canvas.h) + "\">" +
           body + "</svg>";
}

Box inkOf(const std::string& body, const Box& canvas) {
    auto text = svgDocument(body, canvas, canvas.w, canvas.h);
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()),
                                                   text.size(), &error);
    if (!handle) {
        std::string why = error->message;
        g_error_free(error);
        throw std::runtime_error("a drawing cannot be read: " + why);
    }
    // Outlines tell too much: control points and turned corners lie outside of what is seen.
    // So the drawing is painted, and its painted pixels are measured.
    constexpr int side = 320;
    double scale = side / std::max(canvas.w, canvas.h);
    int w = int(std::ceil(canvas.w * scale)), h = int(std::ceil(canvas.h * scale));
    auto* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, w, h);
    auto* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, canvas.w * scale, canvas.h * scale};
    rsvg_handle_render_document(handle, cairo, &all, nullptr);
    cairo_surface_flush(surface);
    auto* pixels = cairo_image_surface_get_data(surface);
    int stride = cairo_image_surface_get_stride(surface), left = w, right = -1, top = h,
        bottom = -1;
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x)
            if (pixels[y * stride + x * 4 + 3] > 40) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = y;
            }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    if (right < left) return canvas;
    return {canvas.x + left / scale, canvas.y + top / scale, (right - left + 1) / scale,
            (bottom - top + 1) / scale};
}

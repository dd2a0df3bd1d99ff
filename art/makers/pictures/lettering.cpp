/*
 * Turns a line of text into SVG path data: HarfBuzz picks and places the glyphs, FreeType gives
 * their outlines, and small callbacks write these down through a Pen. Typeface::set does the work
 * and keeps each result, so a text is shaped once per weight. A font is opened when its weight is
 * first asked for and stays open as long as the Typeface lives.
 */
#include "lettering.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-ft.h>

#include <algorithm>
#include <stdexcept>

#include "text.h"

namespace fs = std::filesystem;

struct Typeface::Faces {
    struct Face {
        FT_Face face = nullptr;
        hb_font_t* shaper = nullptr;
    };
    FT_Library library = nullptr;
    fs::path folder;
    std::map<int, Face> open;

    // The map entry is made before its file is opened, so a weight that failed may stay behind
    // without a shaper; the destructor therefore checks for null.
    Face& weight(int weight) {
        auto& face = open[weight];
        if (face.face) return face;
        auto file = folder / ("fredoka-latin-" + std::to_string(weight) + "-normal.woff");
        if (FT_New_Face(library, file.c_str(), 0, &face.face))
            throw std::runtime_error("the typeface has no weight " + std::to_string(weight) +
                                     " (300, 400, 500, 600, 700)");
        // At 72 dpi this makes one font unit one pixel, which is 64 of FreeType's units. The
        // shaper takes its scale from the face when it is created, so the size must be set first.
        FT_Set_Char_Size(face.face, 0, face.face->units_per_EM * 64, 72, 72);
        face.shaper = hb_ft_font_create_referenced(face.face);
        hb_ft_font_set_load_flags(face.shaper, FT_LOAD_NO_HINTING);
        return face;
    }
};

namespace {

// Collects one glyph's outline as SVG path data.
struct Pen {
    std::string path;
    double scale, x, y;

    // Fonts count y upwards and SVG downwards, hence the minus.
    std::string at(const FT_Vector* p) const {
        return num(x + double(p->x) * scale) + " " + num(y - double(p->y) * scale);
    }
};

// FreeType stops at any result but 0. Each new contour closes the one before it; set adds the Z of
// the last.
int moveTo(const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.path += (p.path.empty() ? "M" : "ZM") + p.at(to);
    return 0;
}
int lineTo(const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.path += "L" + p.at(to);
    return 0;
}
int conicTo(const FT_Vector* c, const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.path += "Q" + p.at(c) + " " + p.at(to);
    return 0;
}
int cubicTo(const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.path += "C" + p.at(a) + " " + p.at(b) + " " + p.at(to);
    return 0;
}

}  // namespace

Typeface::Typeface(const fs::path& packages) : faces_(std::make_unique<Faces>()) {
    faces_->folder = packages / "@fontsource/fredoka/files";
    if (!fs::exists(faces_->folder))
        throw std::runtime_error(
            "the npm package @fontsource/fredoka is missing; ./run and ./test install it.");
    if (FT_Init_FreeType(&faces_->library)) throw std::runtime_error("FreeType does not start");
}

Typeface::~Typeface() {
    for (auto& [weight, face] : faces_->open) {
        // The shaper holds its own reference to the face, so both must be released, and before the
        // library that owns the faces.
        if (face.shaper) hb_font_destroy(face.shaper);
        if (face.face) FT_Done_Face(face.face);
    }
    FT_Done_FreeType(faces_->library);
}

const Lettering& Typeface::set(const std::string& text, int weight) {
    auto key = std::to_string(weight) + " " + text;
    if (auto found = known_.find(key); found != known_.end()) return found->second;

    auto& face = faces_->weight(weight);
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.c_str(), -1, 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);
    unsigned count = 0;
    auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);

    Lettering result;
    // With 1000 units to the em, an advance of 500 units arrives as 32000 and becomes 32000 * 100
    // / 64000 = 50.
    double scale = 100.0 / (face.face->units_per_EM * 64.0), x = 0;
    double left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
    FT_Outline_Funcs pens{moveTo, lineTo, conicTo, cubicTo, 0, 0};
    for (unsigned i = 0; i < count; ++i) {
        // Glyph 0 is what a font gives for a character it does not have.
        if (glyphs[i].codepoint == 0)
            throw std::runtime_error("the typeface lacks a letter of \"" + text + "\"");
        FT_Load_Glyph(face.face, glyphs[i].codepoint, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
        auto& outline = face.face->glyph->outline;
        Pen pen{"", scale, x + places[i].x_offset * scale, -places[i].y_offset * scale};
        FT_Outline_Decompose(&outline, &pens, &pen);
        // A blank has no outline: it moves x on but must not touch the ink.
        if (!pen.path.empty()) {
            result.path += pen.path + "Z";
            FT_BBox box;
            FT_Outline_Get_CBox(&outline, &box);
            left = std::min(left, pen.x + double(box.xMin) * scale);
            right = std::max(right, pen.x + double(box.xMax) * scale);
            top = std::min(top, pen.y - double(box.yMax) * scale);
            bottom = std::max(bottom, pen.y - double(box.yMin) * scale);
        }
        x += places[i].x_advance * scale;
    }
    hb_buffer_destroy(buffer);
    if (result.path.empty()) throw std::runtime_error("a text is empty");
    // This replaces the glyph loaded in the face, so it has to wait until the loop is done with
    // the outlines.
    FT_Load_Char(face.face, 'H', FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
    double capital = double(face.face->glyph->metrics.horiBearingY) * scale;
    result.ink = {left, top, right - left, bottom - top};
    result.box = {left, -capital, right - left, capital};
    // References into a std::map outlast later insertions, so callers may keep the result.
    return known_.emplace(key, std::move(result)).first->second;
}

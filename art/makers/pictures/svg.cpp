/*
 * Wraps SVG bodies into documents, paints them with librsvg, and answers questions about where
 * they paint. Both questions are answered by painting the body onto a small clear surface and
 * reading its alpha, so each call costs a full rendering and is only as fine as that surface's
 * pixels.
 */
#include "svg.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

#include "text.h"

namespace {

// How opaque a body is, pixel by pixel.
struct Ink {
    int w = 0, h = 0;
    std::vector<unsigned char> alpha;

    int at(int x, int y) const { return alpha[std::size_t(y * w + x)]; }
};

Ink paint(const std::string& body, const Box& canvas, double width, double height) {
    Ink ink{int(std::ceil(width)), int(std::ceil(height)), {}};
    auto* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, ink.w, ink.h);
    auto* cairo = cairo_create(surface);
    paintSvg(svgDocument(body, canvas, width, height), cairo, width, height);
    cairo_surface_flush(surface);
    auto* pixels = cairo_image_surface_get_data(surface);
    int stride = cairo_image_surface_get_stride(surface);
    // Rows are a stride apart, which may be more than four bytes for each pixel. The fourth byte
    // is the alpha where the low byte comes first.
    for (int y = 0; y < ink.h; ++y)
        for (int x = 0; x < ink.w; ++x) ink.alpha.push_back(pixels[y * stride + x * 4 + 3]);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    return ink;
}

}  // namespace

// The canvas is stretched over w by h, each direction on its own, so the caller must keep the
// proportions if they matter.
std::string svgDocument(const std::string& body, const Box& canvas, double w, double h) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
           "width=\"" +
           num(w) + "\" height=\"" + num(h) + "\" preserveAspectRatio=\"none\" viewBox=\"" +
           num(canvas.x) + " " + num(canvas.y) + " " + num(canvas.w) + " " + num(canvas.h) + "\">" +
           body + "</svg>";
}

void paintSvg(const std::string& document, cairo_t* cairo, double w, double h) {
    GError* error = nullptr;
    RsvgHandle* drawing = rsvg_handle_new_from_data(
        reinterpret_cast<const guint8*>(document.data()), document.size(), &error);
    const RsvgRectangle all{0, 0, w, h};
    const bool painted = drawing && rsvg_handle_render_document(drawing, cairo, &all, &error);
    if (drawing) g_object_unref(drawing);
    if (painted) return;
    // Copied out because g_error_free also frees the message.
    const std::string why = error->message;
    g_error_free(error);
    throw std::runtime_error("a drawing cannot be painted: " + why);
}

// Outlines tell too much: control points and turned corners lie outside of what is seen.
// So the drawing is painted, and its painted pixels are measured.
Box inkOf(const std::string& body, const Box& canvas) {
    constexpr int side = 320;
    // The longer side becomes 320 pixels: a canvas of 640 by 320 is painted at 0.5, and a pixel
    // then stands for 2 units.
    double scale = side / std::max(canvas.w, canvas.h);
    auto ink = paint(body, canvas, canvas.w * scale, canvas.h * scale);
    int left = ink.w, right = -1, top = ink.h, bottom = -1;
    for (int y = 0; y < ink.h; ++y)
        for (int x = 0; x < ink.w; ++x)
            if (ink.at(x, y) > 40) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = y;
            }
    // Nothing above the threshold leaves right at -1, and the whole canvas is the answer.
    if (right < left) return canvas;
    // Both edge pixels belong to the ink, hence the 1: at scale 0.5, columns 10 to 19 give x 20
    // and width 20.
    return {canvas.x + left / scale, canvas.y + top / scale, (right - left + 1) / scale,
            (bottom - top + 1) / scale};
}

bool covers(const std::string& body, const Box& canvas, double x, double y) {
    constexpr int side = 160;
    // On a canvas from 0 to 200, x = 50 falls in column 40. Points outside are moved to the
    // nearest edge pixel.
    int column = std::clamp(int((x - canvas.x) / canvas.w * side), 0, side - 1);
    int row = std::clamp(int((y - canvas.y) / canvas.h * side), 0, side - 1);
    return paint(body, canvas, side, side).at(column, row) > 127;
}

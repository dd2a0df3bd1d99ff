/*
 * Splits a path element into one element for each separate shape, keeping holes with what
 * surrounds them. The path data is first cut into closed or open shapes that each start with an
 * absolute M, so that they can stand alone. Then each shape's first point is tested against the
 * other shapes, and those that lie inside one another are joined again.
 */
#include "outlines.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "text.h"

namespace {

struct Shape {
    std::string path;     // starts with an absolute M
    double x = 0, y = 0;  // its first point
};

// Reads the numbers of a path, also those written without blanks: "1-2.5.5".
class Numbers {
public:
    explicit Numbers(const std::string& text) : text_(text) {}

    bool more() {
        while (at_ < text_.size() &&
               (std::isspace(static_cast<unsigned char>(text_[at_])) || text_[at_] == ','))
            ++at_;
        return at_ < text_.size();
    }
    // Reads "1-2.5.5" as 1, -2.5 and .5, since strtod stops where a number can go no further. Text
    // that is no number gives 0 and is passed one character at a time, so loops over more() come
    // to an end.
    double next() {
        more();
        const char* start = text_.c_str() + at_;
        char* end = nullptr;
        double value = std::strtod(start, &end);
        at_ += std::max<std::size_t>(1, std::size_t(end - start));
        return value;
    }
    // The two flags of an arc may stick to what follows them.
    double flag() {
        // Takes exactly one character: in "0110 5" the flags are 0 and 1, and the end point is 10
        // 5.
        more();
        return text_[at_++] == '1' ? 1 : 0;
    }

private:
    std::string text_;
    std::size_t at_ = 0;
};

std::vector<Shape> shapes(const std::string& path) {
    std::vector<Shape> result;
    double x = 0, y = 0, startX = 0, startY = 0;
    bool fresh = true;  // behind a Z, a new shape may start without an M
    for (std::size_t i = 0; i < path.size();) {
        if (!std::isalpha(static_cast<unsigned char>(path[i]))) {
            ++i;
            continue;
        }
        char command = path[i];
        auto end = i + 1;
        // An "e" belongs to a number such as 1e-3; no path command has that letter.
        while (end < path.size() &&
               (!std::isalpha(static_cast<unsigned char>(path[end])) || path[end] == 'e'))
            ++end;
        auto text = path.substr(i + 1, end - i - 1);
        i = end;
        bool relative = std::islower(static_cast<unsigned char>(command));
        char kind = char(std::toupper(static_cast<unsigned char>(command)));
        Numbers numbers(text);
        if (kind == 'Z') {
            if (!result.empty()) result.back().path += "Z";
            // Closing returns to the start of the shape, and a relative command behind the Z
            // counts from there.
            x = startX;
            y = startY;
            fresh = true;
            continue;
        }
        std::string rest;
        if (kind == 'M') {
            double toX = numbers.next(), toY = numbers.next();
            x = relative ? x + toX : toX;
            y = relative ? y + toY : toY;
            startX = x;
            startY = y;
            result.push_back({"M" + num(x) + " " + num(y), x, y});
            fresh = false;
            // Further pairs behind an M are lines: "M1 2 3 4" becomes "M1 2" and "L3 4".
            kind = 'L';
            command = relative ? 'l' : 'L';
            while (numbers.more()) rest += num(numbers.next()) + " ";
            if (rest.empty()) continue;
            numbers = Numbers(rest);
        } else {
            rest = text;
            if (fresh) result.push_back({"M" + num(x) + " " + num(y), x, y});
            fresh = false;
        }
        // The command keeps its own text, relative or not; the loop below only follows the current
        // point, which the next shape may need for its start.
        result.back().path += command + rest;
        // Factor for the old point in both directions: 1 adds to it, 0 drops it. From x = 2, "h5"
        // leads to 7 and "H5" to 5.
        double baseX = relative ? 1 : 0;
        while (numbers.more()) {
            double oldX = x * baseX, oldY = y * baseX;
            if (kind == 'H') {
                x = oldX + numbers.next();
                continue;
            }
            if (kind == 'V') {
                y = oldY + numbers.next();
                continue;
            }
            if (kind == 'A') {
                for (int k = 0; k < 3; ++k) numbers.next();
                numbers.flag();
                numbers.flag();
            }
            // Control points come before the end point, and only the latter moves the current
            // point.
            int before = kind == 'C' ? 4 : kind == 'S' || kind == 'Q' ? 2 : 0;
            for (int k = 0; k < before; ++k) numbers.next();
            x = oldX + numbers.next();
            y = oldY + numbers.next();
        }
    }
    return result;
}

}  // namespace

std::vector<std::string> separateShapes(const std::string& element, const Box& canvas) {
    // The blank in front keeps this from matching the end of id=".
    auto start = element.find(" d=\"");
    if (element.compare(0, 5, "<path") != 0 || start == std::string::npos) return {element};
    start += 4;
    auto end = element.find('"', start);
    auto all = shapes(element.substr(start, end - start));
    std::vector<std::string> paths;
    // The shape that each one lies in, or -1. Following the owners upwards ends at the outermost
    // shape.
    std::vector<int> owner(all.size(), -1);
    auto outermost = [&](std::size_t i) {
        while (owner[i] >= 0) i = std::size_t(owner[i]);
        return i;
    };
    for (std::size_t i = 0; i < all.size(); ++i) {
        for (std::size_t k = 0; k < all.size() && owner[i] < 0; ++k)
            if (k != i && outermost(k) != i &&
                covers("<path d=\"" + all[k].path + "\"/>", canvas, all[i].x, all[i].y))
                owner[i] = int(k);
    }
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (owner[i] >= 0) continue;
        // Whatever lies inside, at any depth, goes back into one path with its outermost shape, so
        // a ring keeps its hole.
        auto path = all[i].path;
        for (std::size_t k = 0; k < all.size(); ++k)
            if (k != i && outermost(k) == i) path += all[k].path;
        paths.push_back(element.substr(0, start) + path + element.substr(end));
    }
    // With fewer than two shapes the element comes back with its text untouched.
    if (paths.size() < 2) return {element};
    return paths;
}

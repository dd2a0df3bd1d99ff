// Words as outlines of the game's typeface, so that no picture depends on a machine's fonts.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "svg.h"

// A line of text, 100 units to the em, its base line at y = 0.
struct Lettering {
    std::string path;  // SVG path data
    Box box;           // as wide as its ink, as high as capitals and digits are
    Box ink;
};

class Typeface {
public:
    explicit Typeface(const std::filesystem::path& packages);
    ~Typeface();

    // Weight is 300, 400, 500, 600 or 700.
    const Lettering& set(const std::string& text, int weight);

private:
    struct Faces;
    std::unique_ptr<Faces> faces_;
    std::map<std::string, Lettering> known_;
};

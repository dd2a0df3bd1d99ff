// Drawings to use in pictures: those of the installed icon set and our own SVG files.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "svg.h"

// One drawing, split into the parts that a recipe can leave out or recolour.
struct Drawing {
    std::vector<std::string> parts;  // SVG elements, back to front
    std::vector<std::string> names;  // "3", or "3.2" for the second shape of part 3
    std::vector<std::string> ids;    // what our own files call them, mostly empty
    std::string before, after;       // what wraps the parts: definitions and an outer group
    Box canvas;                      // the whole drawing board
    Box ink;                         // what is really painted on it

    std::string whole() const;
};

class Drawings {
public:
    // Throws std::runtime_error with one clear sentence if the package is missing.
    explicit Drawings(const std::filesystem::path& packages);
    ~Drawings();

    const Drawing* icon(const std::string& name);
    std::vector<std::string> iconNames() const;
    const Drawing& file(const std::filesystem::path& path);

    // The same drawing with each part that paints several shapes taken apart.
    const Drawing& apart(const Drawing& drawing);

private:
    struct Icons;
    std::unique_ptr<Icons> icons_;
    std::map<std::string, Drawing> known_;
    std::map<const Drawing*, Drawing> apart_;
};

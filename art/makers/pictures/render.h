// Paints SVG bodies to PNG files, on all cores, and only those that changed.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "recipes.h"

struct Job {
    std::string name;  // the picture's name without ".png"
    Size size;         // in content units
    bool white = false;
    std::string svg;
    int twin = 2;  // pixels to a unit in NAME@2x.png
};

struct RenderCount {
    int made = 0, kept = 0, removed = 0;
};

RenderCount render(const std::vector<Job>& jobs, const std::filesystem::path& folder);

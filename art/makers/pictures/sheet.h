// Contact sheets: the finished pictures side by side with their names, to look at.
#pragma once

#include <filesystem>
#include <vector>

#include "lettering.h"
#include "render.h"

// Writes FILE.png, or FILE-1.png, FILE-2.png ... if there are many pictures.
void writeSheets(const std::vector<Job>& jobs, const std::filesystem::path& images,
                 const std::filesystem::path& file, Typeface& typeface, double scale);

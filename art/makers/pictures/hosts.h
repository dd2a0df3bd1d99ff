// The pictures of the hosts and of the presenter, made from art/pictures/hosts/.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "render.h"

std::vector<Job> hostPictures(const std::filesystem::path& folder);

// The head of one host or all of it, drawn around 0,0, for other pictures. Several may stand in one
// picture.
std::string hostFigure(const std::filesystem::path& drawing, bool whole, bool asleep);

// The pictures of the hosts and of the presenter, made from art/pictures/hosts/.
#pragma once

#include <filesystem>
#include <vector>

#include "render.h"

std::vector<Job> hostPictures(const std::filesystem::path& folder);

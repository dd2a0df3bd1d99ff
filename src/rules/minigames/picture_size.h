#pragma once

namespace ravoz {

// In content units.
struct PictureSize {
    double w = 0, h = 0;
    bool operator==(const PictureSize&) const = default;
};

}  // namespace ravoz

#pragma once

namespace ravoz {

// Where something stands, in content units from the middle of what it belongs to; y grows
// downwards.
struct Place {
    double x = 0, y = 0;
    bool operator==(const Place&) const = default;
};

}  // namespace ravoz

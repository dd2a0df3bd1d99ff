#pragma once

#include "engine/scope.h"
#include "geometry/geometry.h"

#include <memory>
#include <string>

// What the things of all mini-games are built from.
namespace ravoz {

// White letters with a dark rim, to be read on any fruit and on the basket.
NodeRef addLabel(Group& group, const std::string& text, double size);

// A picture in black, not yet seen. A loose piece lies on its own.
std::shared_ptr<Picture> addShadow(Group& group, const std::string& file, Size size, Vec2 at = {});
inline constexpr Vec2 kShadowOffset{1.5, 5};
inline constexpr double kShadowAlpha = 0.2;

// A rectangle that is never seen: a grip or a zone where no picture has the right size.
NodeRef addUnseenBox(Group& group, Size size, Vec2 centre = {});

}  // namespace ravoz

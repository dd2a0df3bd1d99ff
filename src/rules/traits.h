#pragma once

#include <string>

#include "rules/card_traits.h"
#include "rules/pack_id.h"
#include "rules/question_traits.h"

namespace ravoz {

// All that the built-in games of one pack do differently. No rule asks which pack is played; it
// is lent this record, or one of its halves, and reads the field that it needs.
struct PackTraits {
    PackId pack;
    const CardTraits& cards;
    const QuestionTraits& questions;
    int largestNumber;  // that its pictures, voices and lessons know

    // What the pack calls the shape, or the shapes, of a picture: a "diamond" is a rhombus to all
    // but the youngest.
    std::string shapeName(const std::string& picture) const;
};

const PackTraits& packTraits(PackId pack);

}  // namespace ravoz

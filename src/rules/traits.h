#pragma once

#include "rules/card_traits.h"
#include "rules/pack_id.h"

namespace ravoz {

struct QuestionTraits;  // rules/question_traits.h

// All that the built-in games of one pack do differently. No rule asks which pack is played; it
// is lent this record, or one of its halves, and reads the field that it needs.
struct PackTraits {
    PackId pack;
    const CardTraits& cards;
    const QuestionTraits& questions;
};

const PackTraits& packTraits(PackId pack);
const QuestionTraits& questionTraits(PackId pack);

}  // namespace ravoz

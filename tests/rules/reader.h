#pragma once

#include "rules/image_sets.h"
#include "rules/questions/question_round.h"

namespace ravoz::test {

// Whether a card answers the question, judged like a child who can read: only by the question's
// lines, the board and the faces of the cards, never by what the round knows about its answer.
bool answers(const QuestionRound& round, const Choice& card, const ImageSets& sets);

}  // namespace ravoz::test

/*
 * Lays the cards out as a centred grid and lets round_ judge each pick. A right card is read out
 * and then floats, the winning one leads to the finale, and a wrong one gets a buzz and changes
 * nothing else here.
 */
#include "play/games/grid_game.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kFloat{200}, kFinale{200};
constexpr Millis kLongNumber{700};  // more for the second half of a number above 100

}  // namespace

GridGame::GridGame(LevelStage& stage, QuestionRound round)
    : CardGame(stage, Touches::OneByOne), round_(std::move(round)) {
    const Size size = kCard * stage.record.cards.scale;
    const double gap = stage.record.counting->spacing;
    const double across = double(round_.across);
    const double down = std::ceil(double(round_.choices.size()) / across);
    for (std::size_t i = 0; i < round_.choices.size(); ++i) {
        const double column = double(i % round_.across), line = double(i / round_.across);
        lay(size, {(column - (across - 1) / 2) * (size.w + gap),
                   (line - (down - 1) / 2) * (size.h + gap)})
            .drawFace(round_.choices[i].face);
    }
    enter();
    stage.writeQuestion(round_.lines);
    stage.instruct(round_.instruction);
}

CursorField GridGame::cursorField() {
    CursorField field = CardGame::cursorField();
    if (!round_.inOrder) return field;
    // The hand shows where to start, until the child has found it.
    const auto least = std::ranges::min_element(round_.choices, {}, &Choice::value);
    // This stays the card of least value even after it has been picked; the hand then looks for
    // another that is available.
    field.first = std::size_t(least - round_.choices.begin());
    field.hint = round_.left() == round_.choices.size();
    return field;
}

void GridGame::pick(std::size_t index) {
    const Pick pick = round_.pick(index);
    if (pick == Pick::Ignored) return;
    if (pick == Pick::Wrong) return stage_.buzz();
    beginPick();
    readOut(index, round_);
    if (pick == Pick::Won) {
        stage_.answered();
        const bool isLong = round_.choices[index].value >= stage_.traits.questions.longNumberFrom;
        // No goOn here, since the finale ends in win. It starts after 200 ms, or 900 ms for a long
        // number, to leave time for the reading.
        scope_.after(kFinale + (isLong ? kLongNumber : 0ms), [this] { finale(); });
        return;
    }
    scope_.after(kFloat, [this, index] { motion_.startFloat(card(index)); });
    goOn(kSpeak + 150ms);
}

void GridGame::finale() {
    CardMotion::Cards all;
    for (std::size_t i = 0; i < cardCount(); ++i) all.push_back(&card(i));
    motion_.hop(all);
    // The list is copied into the callback, as the local one is gone by the time it runs.
    scope_.after(CardMotion::kHop, [this, all] {
        int stars = Effects::kStars;
        // The stars are per card, so the number falls as cards are added: five cards get 6 each,
        // nine or more get 2.
        if (stage_.traits.questions.fewerStarsWithMoreCards)
            stars = all.size() <= 2   ? 10
                    : all.size() <= 4 ? 8
                    : all.size() <= 6 ? 6
                    : all.size() <= 8 ? 4
                                      : 2;
        motion_.burst(all, stars);
        win(true);
    });
}

}  // namespace ravoz

/*
 * Lays cards on one table group, slides that table in from the side and turns touches on a card
 * into the game's own `pick`. Cards are known by their index in the order of laying, for touches
 * as well as for the hand. A pick starts with `beginPick`, which clears what the last one left
 * waiting, and leads through `goOn` to open input again, or through `win` to the end.
 */
#include "play/games/card_game.h"

#include "rules/answer_row.h"

namespace ravoz {

namespace {

constexpr Millis kSlide{700}, kReady{550}, kHandReady{1250}, kFade{700};
constexpr double kOffScreen = 900;
constexpr double kBetweenCards = 0.17;  // of a card's width

}  // namespace

CardGame::CardGame(LevelStage& stage, Touches touches)
    : stage_(stage),
      scope_(stage.game.engine),
      motion_(stage.game, scope_, stage.effects),
      touches_(touches),
      table_(stage.layer()->add<Group>()) {
    const ScreenLayout screen = stage.game.screen();
    place_ = {screen.halfW + stage.record.cards.offsetX, screen.halfH + stage.record.cards.offsetY};
}

CardView& CardGame::lay(Size size, Vec2 at) {
    // The touch handler keeps this index, so cards may not be removed or reordered later.
    const std::size_t index = cards_.size();
    CardView& card = *cards_.emplace_back(std::make_unique<CardView>(*table_, size, at));
    scope_.onTouch(card.ref(), [this, index](const TouchEvent& touch) {
        return touch.began() && touched(index);
    });
    return card;
}

void CardGame::enter() {
    table_->place({kOffScreen, place_.y});
    slideIn_ = scope_.move(table_, {.x = place_.x, .time = kSlide, .ease = Ease::outExpo});
    scope_.after(kReady, [this] { ready_ = true; });
    scope_.after(stage_.remote() ? kHandReady : kReady, [this] { stage_.openInput(); });
}

bool CardGame::touched(std::size_t card) {
    if (!pickable(card)) return false;
    // A pickable card answers true even when the touch comes too early or too late to count.
    const bool playing =
        ready_ && !stage_.over() && stage_.game.menu.currentState() == ScreenState::game;
    if (playing && (touches_ == Touches::AtAnyTime || stage_.inputOpen())) pick(card);
    return true;
}

CursorField CardGame::cursorField() {
    CursorField field;
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        const CardView& card = *cards_[i];
        field.items.push_back({.node = card.ref(),
                               .point = {0.37 * card.size().w, 0.5 * card.size().h},
                               .place = card.rest,
                               .available = pickable(i)});
    }
    return field;
}

void CardGame::beginPick() {
    goingOn_.cancel();
    stage_.hideHand();
    // Where touches count at any time, nothing needs to wait for them.
    if (stage_.remote() || touches_ == Touches::OneByOne) stage_.closeInput();
    // Picks count from 550 ms, but the slide lasts 700: an early pick puts the table in its place
    // at once.
    slideIn_.cancel();
    table_->x = place_.x;
}

void CardGame::goOn(Millis delay) {
    // After quick picks only the last delay counts, so input doesn't open in the middle of a later
    // pick.
    goingOn_.cancel();
    goingOn_ = scope_.after(delay, [this] {
        if (stage_.over()) return;
        stage_.openInput();
        stage_.showHand();
    });
}

void CardGame::readOut(std::size_t index, const QuestionRound& round) {
    CardView& picked = card(index);
    stage_.game.sounds.play("flipSound", channel::kFlip);
    stage_.stopSaying();
    picked.node().toFront();
    if (round.shadow) picked.castShadow();
    motion_.grow(picked, round.pop.grow, Ease::inExpo);
    // The round is held by reference and must outlive this delay.
    scope_.after(kSpeak, [this, index, &round] {
        stage_.say(round.choices[index].speech);
        motion_.grow(card(index), round.pop.settle, Ease::outExpo);
    });
}

double CardGame::pitch(Size size) const {
    // The record gives half the distance: 90 puts cards 180 apart. Without it, a card 79 wide
    // stands 79 * 1.17 = 92.43 from the next.
    const auto& spacing = stage_.record.cards.spacing;
    return spacing ? 2 * *spacing : size.w * (1 + kBetweenCards);
}

double CardGame::rowPitch() const {
    const CardOptions& cards = stage_.record.cards;
    return cards.vSpacing.value_or(kAnswerRowPitch * cards.scale);
}

void CardGame::closeUp(const std::vector<std::optional<Vec2>>& places) {
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        // No place means that the card has left its row.
        if (!places[i]) continue;
        // The resting place changes at once, the node within 100 ms.
        cards_[i]->rest.x = places[i]->x;
        scope_.move(cards_[i]->ref(), {.x = places[i]->x, .time = 100ms, .ease = Ease::outExpo});
    }
}

void CardGame::fadeOthers(Millis time) {
    // A card at another height than its resting one has left its row and keeps its alpha.
    for (const auto& card : cards_)
        if (card->node().y == card->rest.y) scope_.move(card->ref(), {.alpha = 0, .time = time});
}

void CardGame::win(bool clap) {
    stage_.hideHand();
    if (clap) stage_.game.sounds.play("shortClapSound", channel::kClap);
    stage_.fadeQuestion(kFade);
    scope_.move(table_, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    if (board_) board_->fade(kFade);
    stage_.finished(GameResult::Won);
}

}  // namespace ravoz

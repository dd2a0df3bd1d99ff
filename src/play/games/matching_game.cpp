/*
 * Plays a game of pairs. pick starts either turnUp or lift, depending on how the cards lie, and
 * both end in settled, which asks round_ for verdicts and passes each pair to found or notFound.
 * round_ decides what belongs together; this code shows it and reports back through pairGone and
 * turnedDown. waiting_ is the first card of a pair, shown_ the one turned up as a hint, and timers
 * look at waiting_ again when they fire, since a later pick may have changed it.
 */
#include "play/games/matching_game.h"

#include "app/tunables.h"
#include "rules/matching/match_layout.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr double kLifted = 1.15, kPopped = 1.5;
constexpr Millis kJudged{300};  // after a card has been touched
constexpr Millis kLook{1000};   // at a card that turns back

}  // namespace

Dealt<std::unique_ptr<LevelGame>> MatchingGame::make(LevelStage& stage) {
    Game& game = stage.game;
    auto deal = dealMatching(stage.record, stage.traits, game.details.imageSets,
                             stage.runMemory.matching, game.rng, stage.remote());
    if (!deal) return std::unexpected(deal.error());
    return std::make_unique<MatchingGame>(stage, std::move(*deal));
}

MatchingGame::MatchingGame(LevelStage& stage, MatchDeal deal)
    : CardGame(stage, Touches::AtAnyTime),
      round_(std::move(deal), stage.runMemory.matching),
      idle_(stage.runMemory.matching) {
    const double scale = stage.record.cards.scale;
    for (const MatchCard& one : round_.deal().cards) {
        // The places are scaled along with the size, so the gaps keep their proportion to the
        // cards.
        CardView& card = lay(kMatchCard * scale, {one.place.x * scale, one.place.y * scale});
        card.drawFace(one.face);
        if (!faceUp()) card.drawBack(round_.deal().back);
    }
    enter();
    stage_.writeQuestion(round_.deal().lines);
    ask(round_.deal().asked.empty() ? nullptr : &round_.deal().asked.front());
    scope_.eachFrame([this] { countTime(); });
}

void MatchingGame::ask(const MatchPrompt* prompt) {
    stage_.instruct(matchingInstruction(stage_.record, stage_.traits, prompt, stage_.remote()));
}

CursorField MatchingGame::cursorField() {
    CursorField field = CardGame::cursorField();
    field.passes = Passes::rowByRow();
    return field;
}

void MatchingGame::pick(std::size_t index) {
    const auto pick = round_.pick(int(index));
    if (pick == MatchRound::Pick::Ignored) return;
    if (pick == MatchRound::Pick::Refused) return refuse(index);
    beginPick();
    stage_.stopSaying();
    motion_.stopWiggle();
    // Ends the hint's timer, which would otherwise turn the picked card face down again.
    if (shown_ == index) endHint();
    card(index).node().toFront();
    card(index).castShadow();
    stage_.game.sounds.play("flipSound", channel::kFlip);
    // A second pick takes the first card out of its floating. waiting_ is emptied before it is set
    // below, so the card picked now isn't the one that settles.
    if (const auto first = std::exchange(waiting_, std::nullopt)) motion_.settle(card(*first));
    const bool first = pick == MatchRound::Pick::First;
    if (first) waiting_ = index;
    faceUp() ? lift(index, first) : turnUp(index, first);
}

// Whoever has seen it finds it when it is asked for.
void MatchingGame::refuse(std::size_t index) {
    stage_.buzz();
    if (faceUp()) return;
    motion_.turn(card(index), true);
    turnDown(index, kLook);
}

// Timed from the touch: the turn at 0, speech and a jump to 1.5 at 100 ms, down to 1.15 from 200
// ms, the verdict at 300 ms. Only a first card calls goOn here; after a second, found or notFound
// does it.
void MatchingGame::turnUp(std::size_t index, bool first) {
    motion_.turn(card(index), true);
    scope_.after(100ms, [this, index] {
        stage_.say(round_.card(int(index)).speech);
        motion_.pop(card(index));
    });
    scope_.after(200ms, [this, index] { motion_.grow(card(index), kLifted, Ease::outExpo); });
    scope_.after(kJudged, [this, index] {
        wait(index);
        settled(index);
    });
    if (first) goOn(450ms);
}

void MatchingGame::lift(std::size_t index, bool first) {
    stage_.say(round_.card(int(index)).speech);
    motion_.grow(card(index), kPopped, Ease::inExpo);
    scope_.after(100ms, [this, index] {
        motion_.grow(card(index), kLifted, Ease::outExpo);
        wait(index);
    });
    // The verdict comes later than the end of the growing by the delay that the round asks for,
    // unlike the fixed kJudged of a card that was face down.
    scope_.after(100ms + Millis(round_.settleDelay()), [this, index] { settled(index); });
    if (first) goOn(150ms);
}

void MatchingGame::wait(std::size_t index) {
    // By now a second pick may have taken waiting_, and then this card must not begin to float.
    if (waiting_ == index) motion_.startFloat(card(index));
}

void MatchingGame::settled(std::size_t index) {
    for (const MatchRound::Verdict& pair : round_.settled(int(index)))
        pair.found ? found(pair) : notFound(pair);
}

void MatchingGame::found(const MatchRound::Verdict& pair) {
    const CardMotion::Cards both{&card(std::size_t(pair.first)), &card(std::size_t(pair.second))};
    // Reported before the hop, so that the answer counts from the moment the last pair is judged.
    if (round_.allFound()) stage_.answered();
    motion_.hop(both);
    scope_.after(CardMotion::kHop, [this, both] {
        motion_.burst(both);
        // Asked after the burst: the round then says whether the game is won or what to look for
        // next. A win returns before goOn.
        const MatchRound::AfterPair after = round_.pairGone();
        if (after.won) return win(true);
        if (after.prompt) {
            stage_.writeQuestion({after.prompt->line, ""});
            ask(&*after.prompt);
        }
        goOn(100ms);
    });
}

void MatchingGame::notFound(const MatchRound::Verdict& pair) {
    // What is read aloud can be seen as long, and long enough to find it again.
    const Millis look = faceUp() ? 0ms : kLook - kJudged;
    // The longest of the three decides. Face down, look is 1000 - 300 = 700 ms, as the verdict
    // itself comes 300 ms after the touch; with a flipBackDelay of 500 and 900 still to say, the
    // cards stay open for 900 and the game goes on at 1000.
    const Millis open = std::max({Millis(pair.flipBackDelay), stage_.toSay(), look});
    for (const int one : {pair.first, pair.second}) {
        const std::size_t index = std::size_t(one);
        if (faceUp()) {
            motion_.settle(card(index));
            motion_.grow(card(index), 1, Ease::outExpo);
            card(index).dropShadow();
            // Face-up cards have nothing to turn back, so they are put right at once and
            // turnedDown isn't called for them.
            continue;
        }
        turnDown(index, open);
    }
    goOn(open + CardMotion::kTurn);
}

void MatchingGame::turnDown(std::size_t index, Millis delay) {
    scope_.after(delay, [this, index] {
        motion_.settle(card(index));
        motion_.turn(card(index), false);
        card(index).dropShadow();
    });
    // The round hears of it kTurn after the turn begins, the same moment that notFound gives to
    // goOn.
    scope_.after(delay + CardMotion::kTurn, [this, index] { round_.turnedDown(int(index)); });
}

void MatchingGame::countTime() {
    if (const auto card = idle_.frame(round_, stage_.game.rng)) hint(std::size_t(*card));
}

void MatchingGame::hint(std::size_t index) {
    auto& sounds = stage_.game.sounds;
    // With a card already picked, or with the cards face up, the hinted card wiggles where it
    // lies. Otherwise it is turned up for timeToShowAll. The sound of a wiggle depends on the
    // traits only when no card is picked.
    const bool partner = round_.anyPicked();
    if (faceUp() || partner) {
        if (partner || stage_.traits.cards.wiggleSound) sounds.play("wiggleSound", channel::kHint);
        return motion_.startWiggle(card(index));
    }
    sounds.play("attentionSound", channel::kHint);
    motion_.turn(card(index), true);
    shown_ = index;
    hintOver_ = scope_.after(tunables::timeToShowAll, [this, index] {
        endHint();
        motion_.turn(card(index), false);
    });
}

// Called both when the time is up and when the card is picked early, so it clears the timer and
// shown_ together.
void MatchingGame::endHint() {
    hintOver_.cancel();
    shown_.reset();
}

}  // namespace ravoz

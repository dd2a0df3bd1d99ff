#include "fx/celebration.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kFade{700};
constexpr Millis kReset{700}, kNextGame{900};  // after the close
constexpr Colour kReached = Colour::bytes(254, 237, 44);

}  // namespace

Celebration::Celebration(Effects& effects, LevelPath path, LevelSteps steps)
    : effects_(effects),
      game_(effects.game),
      path_(std::move(path)),
      steps_(std::move(steps)),
      scope_(game_.engine),
      numGamesLeft_(path_.numGames) {}

Celebration::~Celebration() = default;

void Celebration::goodJobSequence(Ended ended) {
    if (ended.nextWaypoint) --numGamesLeft_;
    const bool won = numGamesLeft_ <= 0 || (ended.lastGame && !ended.again);
    game_.menu.buttonsActive = false;
    for (const auto& control : {game_.layers.backButton, game_.layers.instructionsReplayButton})
        scope_.move(control, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    if (won) {
        levelEnd();
        return;
    }
    if (ended.nextWaypoint) walk();
    const int voice = game_.rng.between(1, std::max(1, game_.sounds.count("goodJobSounds")));
    if (ended.praise)
        game_.sounds.playReservedChannel(game_.sounds.get("goodJobSounds", voice), 22);
    scope_.after(50ms, [this, again = ended.again] { goodJobSequenceClose(again); });
}

void Celebration::walk() {
    const auto& walks = game_.details.waypoints.find(path_.level.levelMoveStyle)->second;
    const auto w = static_cast<std::size_t>(currentWaypoint_ - 1);
    effects_.pathPlayer.animateCharacter(path_.gameIcon, walks.at(w));
    path_.gamePathText.at(w)->tint = kReached;
    ++currentWaypoint_;
}

void Celebration::levelEnd() {
    scope_.after(5s, [this] { steps_.closeGameScreen(); });
}

void Celebration::goodJobSequenceClose(bool again) {
    if (!again) ++curGame_;
    scope_.after(kReset, steps_.callResetGameItems);
    scope_.after(kNextGame, steps_.nextGame);
}

}  // namespace ravoz

/*
 * Runs what follows a won level as a chain of timers: starStep, stepOn, then finish, with wakeNext
 * between them if the host has to wake. Each step sets the timer of the next, all on scope_, so
 * the chain can end at any point. With a star the row moves on 1600 + 1500 = 3100 ms after
 * construction, or later if a voice is still speaking.
 */
#include "map/map_return.h"

#include "app/music.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kStar{1600}, kMusic{2800};  // after the level has begun to close
constexpr Millis kAfterStar{1500}, kBeforeWake{500};
constexpr Millis kStartAwake{850}, kStartWoken{1000}, kReviewRests{850};

}  // namespace

// Members are set in the order of their declaration: next_ before the flags that read it, and
// stops_ before isNextLevelLocked_, which must not ask for the host of a card that has none.
MapReturn::MapReturn(Game& game, PackMap& map, const LevelStart& won,
                     std::function<void()> startNextLevel)
    : game_(game),
      map_(map),
      scope_(game.engine),
      startNextLevel_(std::move(startNextLevel)),
      next_(map.row.indexOf(won.place) + 1),
      starPops_((won.place.kind == MapPlace::Kind::ringSlot ? map.traits.ringStarOnReplay
                                                            : map.traits.starOnReplay) ||
                !game.packs.levels.completed(won.place)),
      stops_(!map.row.contains(next_) || !map.row.at(next_).host()),
      isNextLevelLocked_(!stops_ && !map.awake(next_)) {
    map_.holdStar(starPops_);
    scope_.after(kStar, [this] { starStep(); });
    if (stops_ || map_.traits.musicOnEveryReturn)
        music_ = scope_.after(kMusic, [this] { playMenuMusic(game_); });
}

MapReturn::~MapReturn() {
    map_.holdStar(false);
    map_.openAwakeEyes();
}

void MapReturn::starStep() {
    if (starPops_) map_.popStar();
    // replayStepsOn counts from the start of the sequence, and kStar of it has passed already: of
    // 2200 ms, 600 would be left.
    scope_.after(starPops_ ? kAfterStar : map_.traits.replayStepsOn - kStar, [this] { stepOn(); });
}

void MapReturn::stepOn() {
    if (!map_.row.contains(next_)) return;
    if (!allSaid()) {
        scope_.after(kFrame, [this] { stepOn(); });
        return;
    }
    map_.nextItem();
    // A card for parents still comes into the middle, but no level is started from it.
    if (stops_) return;
    const bool wakes = isNextLevelLocked_ || (starPops_ && map_.traits.wakesTheAwake);
    if (!wakes) return finish(kStartAwake);
    if (const auto host = map_.item(next_)) host->fallSilent();  // so that its name is heard
    scope_.after(kBeforeWake, [this] { wakeNext(); });
}

void MapReturn::wakeNext() {
    map_.quieten(next_);
    scope_.after(PackMap::kLettersGo, [this] {
        map_.jumpUp(next_);
        scope_.after(PackMap::kJump, [this] { finish(kStartWoken); });
    });
}

// The store's review prompt waits for a touch; otherwise the next level starts by itself.
void MapReturn::finish(Millis pause) {
    if (!reviewDue()) {
        scope_.after(pause, [this] { startWhenNamed(); });
        return;
    }
    game_.screens->openRatePopup();
    scope_.after(kReviewRests, [this] {
        scope_.onTouch([this](const TouchEvent& touch) {
            // Starting a level ends this object and with it the handler that is running, so the
            // start waits until the handler has returned.
            if (touch.began()) scope_.after(0ms, startNextLevel_);
            return true;
        });
    });
}

void MapReturn::startWhenNamed() {
    if (!allSaid())
        scope_.after(kFrame, [this] { startWhenNamed(); });
    else
        scope_.after(0ms, startNextLevel_);  // which ends this
}

// A long name is heard to its end, and the last balloons are counted: between two numbers it is
// silent for a moment.
bool MapReturn::allSaid() const {
    return !game_.sounds.speaking() && !game_.screens->countsBalloons();
}

bool MapReturn::reviewDue() const {
    const int opening = game_.savedData().appOpenNum;
    return game_.flags.hasReviewPrompt && game_.engine.services().reviewPrompt &&
           game_.currentLevelPlayedNum == BuildFlags::showReviewFrequency &&
           (opening == BuildFlags::showOnPlayFirst || opening == BuildFlags::showOnPlaySecond);
}

}  // namespace ravoz

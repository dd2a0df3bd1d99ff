/*
 * Settles at construction where a level's games come from: a day's challenge, a random level, or
 * the fixed list of the pack. Afterwards `random_` alone tells the cases apart, and it is null for
 * a fixed level. The introduction is copied and merged once, but the records, pools and levels are
 * referred to where they stand, so the content and the calendar must outlive the plan.
 */
#include "play/level_plan.h"

#include "play/scene_traits.h"

#include <algorithm>

namespace ravoz {

namespace {

LevelPlan::Intro introOf(const LevelEntry& level, const RandomLevelEntry* random,
                         const SceneTraits& traits) {
    LevelPlan::Intro intro{.voice = level.levelIntroVO,
                           .line1 = level.levelIntroTextLine1,
                           .line2 = level.levelIntroTextLine2,
                           .size = level.levelIntroTextSize,
                           .spacing = level.levelIntroTextSpacing,
                           .xOffset = level.levelIntroTextXOffset,
                           .yOffset = level.levelIntroTextYOffset,
                           .showTime = level.levelIntroShowTime};
    if (!random) return intro;
    // The changed voice also clears `ownVoice`, by which sayIntro picks the channel.
    if (!random->voID.empty()) intro.voice = random->voID, intro.ownVoice = false;
    if (random->showTime) intro.showTime = *random->showTime;
    // Before the ground only the voice and the time are taken over; the words, their size and
    // their place stay the host's.
    if (traits.introOnGround) return intro;
    // A sentence is replaced whole: a new first line never stands over the host's second one.
    if (!random->line1.empty()) intro.line1 = random->line1, intro.line2 = "";
    // This comes after the first line has emptied the second, so a random level can set both
    // lines, or the second alone.
    if (!random->line3.empty()) intro.line2 = random->line3;
    if (random->scale) intro.size = *random->scale;
    if (random->spacing) intro.spacing = 2 * *random->spacing;
    if (random->offsetX) intro.xOffset = *random->offsetX;
    return intro;
}

}  // namespace

LevelPlan::LevelPlan(const PackContent& content, const LevelStart& start,
                     const CalendarContent* calendar)
    : pools_(start.day ? calendar->calendarGameDetails : content.randomGameDetails),
      surprises_(start.day ? calendar->calendarLevelDetails.randomLevelOptions
                           : content.randomLevelOptions),
      level_(content.level(start.playingRandomGame() ? start.charLevel : start.level)) {
    // A day goes before a random level if the start names both.
    if (start.day) {
        random_ = &calendar->challenge(start.day->dayNum, start.day->randomChallenge);
    } else if (start.playingRandomGame()) {
        random_ = &content.randomLevel(*start.randomLevel);
    } else {
        games_ = content.gamesOf(start.level);
    }
    intro_ = introOf(level_, random_, sceneTraits(content.id));
}

int LevelPlan::numGames() const {
    return random_ ? random_->numGames() : static_cast<int>(games_.size());
}

int LevelPlan::numWaypoints() const {
    return random_ ? random_->numWaypoints()
                   : static_cast<int>(std::ranges::count(games_, true, &GameEntry::nextWaypoint));
}

bool LevelPlan::movesHost(int game) const {
    return random_ ? random_->movesHost(game) : games_[std::size_t(game - 1)].nextWaypoint;
}

// The map slot is null until a game is first asked for, and only then is `rng` used. A fixed level
// neither draws nor fills the map. `game` must lie between 1 and numGames().
const GameEntry& LevelPlan::record(int game, Rng& rng) {
    if (!random_) return games_[std::size_t(game - 1)];
    const GameEntry*& drawn = drawn_[game];
    if (!drawn) drawn = &drawGame(*random_, game, pools_, surprises_, rng);
    return *drawn;
}

}  // namespace ravoz

#include "fx/celebration.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Colour kReached = Colour::bytes(254, 237, 44);
constexpr Millis kJoy{1094};  // a living host is glad before it walks on
constexpr Millis kBarComes{1000}, kBarSlides{700}, kBarStays{3000};
constexpr double kBarBelowMiddle = 100;

// On the spot: up and down about six times in a second.
PathAnimation characterHopAnim(Vec2 where) {
    PathAnimation hop;
    hop.origpath.assign(64, {where.x, where.y});
    hop.time = 1;
    hop.smoothing = 3;
    hop.charAnim = {.animType = "hop", .height = 4, .frequency = 40};
    return hop;
}

}  // namespace

Celebration::Celebration(Game& game, Scope& level, LevelPath path)
    : game_(game),
      level_(level),
      path_(std::move(path)),
      effects_(game, level),
      victoryStar_(effects_) {
    keepReady();
    level_.every(1000ms, [this] { keepReady(); });
    if (!path_.livingIcon || !path_.items) return;
    GameIcon& host = *path_.livingIcon;
    host.onLanded = [&host, items = path_.items] { items->collectAgain(host.waypoint() - 1); };
    if (host.sortsItems())
        level_.eachFrame([&host, items = path_.items] { items->sortAround(host.node()); });
}

void Celebration::keepReady() {
    for (const char* picture : {"UI/victoryStar", "UI/messageBG", "UI/goodJob", "balloon",
                                "reflection", "confettiParticle", "starParticle"})
        game_.engine.stage().preload(std::string("Images/") + picture + ".png");
}

void Celebration::gameWon(Won won) {
    SoundBank& sounds = game_.sounds;
    const int voice = game_.rng.between(1, std::max(1, sounds.count("goodJobSounds")));
    if (won.praise)
        level_.after(won.praiseAfter, [&sounds, voice] {
            sounds.playReservedChannel(sounds.get("goodJobSounds", voice), channel::kPraise);
        });
    if (path_.livingIcon && !won.taught) path_.livingIcon->gameIconStartJump(false);
    if (!won.nextWaypoint) return;
    if (path_.livingIcon)
        level_.after(kJoy, [this, w = currentWaypoint_] { livingWalk(w); });
    else
        walk();
    ++currentWaypoint_;
}

const PathAnimation& Celebration::stretch(int w) const {
    return game_.details.waypoints.find(path_.level.levelMoveStyle)->second.at(std::size_t(w - 1));
}

void Celebration::walk() {
    walk_ = effects_.pathPlayer.animateCharacter(path_.gameIcon, stretch(currentWaypoint_));
    path_.gamePathText.at(std::size_t(currentWaypoint_ - 1))->tint = kReached;
}

void Celebration::livingWalk(int w) {
    GameIcon& host = *path_.livingIcon;
    const PathAnimation& next = stretch(w + 1);
    const Point finish = next.start.value_or(next.origpath.front());
    host.walk(stretch(w), {finish.x, finish.y});
    host.standAt(w + 1);
    if (!path_.items) return;
    path_.items->passBy(w, host.node(), host.shadow());
    level_.after(path_.items->collectDelay(w), [this, w] { path_.items->collectItemAnim(w); });
}

void Celebration::levelWon(Action done, Millis toSay) {
    SoundBank& sounds = game_.sounds;
    sounds.play("magicSound", channel::kMagic);
    sounds.play("victoryMusicSound", channel::kVictoryMusic);
    const auto& layer = game_.layers.balloonGroup;
    balloons_.emplace(effects_, layer);
    hushBalloons(toSay);
    victoryStar_.startVictoryStar(path_.worldStar, layer, [this, done = std::move(done)] {
        balloons_->balloonStart();
        level_.after(kBarComes, [this, done] { goodJobAnimation1(done); });
    });
    if (path_.livingIcon)
        path_.livingIcon->gameIconStartJump(true);
    else
        gameIconGoalHop();
}

void Celebration::gameIconGoalHop() {
    walk_.cancel();
    const auto& group = game_.layers.characterHopGroup;
    const Vec2 place = group->fromStage(path_.gameIcon->toStage());
    group->insert(path_.gameIcon);
    effects_.pathPlayer.animateCharacter(path_.gameIcon, characterHopAnim(place));
}

void Celebration::goodJobAnimation1(Action done) {
    const ScreenLayout screen = game_.screen();
    const double y = screen.halfH + kBarBelowMiddle;
    const auto& layer = game_.layers.balloonGroup;
    // The bar comes behind the star, its words in front.
    const auto bar =
        level_.own(layer->add<Picture>("Images/UI/messageBG.png", Size{840, 72}, Vec2{-900, y}));
    victoryStar_.star()->toFront();
    const auto words =
        level_.own(layer->add<Picture>("Images/UI/goodJob.png", Size{354, 95}, Vec2{900, y}));
    game_.sounds.play("applauseSound", channel::kApplause);
    level_.move(bar, {.x = screen.halfW, .time = kBarSlides, .ease = Ease::outExpo});
    level_.move(words, {.x = screen.halfW,
                        .time = kBarSlides,
                        .ease = Ease::outExpo,
                        .done = [this, done = std::move(done)] {
                            praise();
                            level_.after(kBarStays, [this, done] {
                                balloons_->unbindKeys();
                                done();
                            });
                        }});
}

// Comes after the number that is being said, and before the next one.
void Celebration::praise() {
    if (game_.sounds.speaking()) {
        balloons_->countsAloud = false;
        level_.after(kFrame, [this] { praise(); });
        return;
    }
    const SoundRef voice = game_.sounds.get("youreDoingGreatSound");
    game_.sounds.playReservedChannel(voice, channel::kLevelPraise);
    hushBalloons(voice ? voice->length : 0ms);
}

void Celebration::hushBalloons(Millis time) {
    balloons_->countsAloud = false;
    level_.after(time, [this] { balloons_->countsAloud = true; });
}

}  // namespace ravoz

/*
 * Leads through what follows a won card or level. gameWon schedules the praise and sends the host
 * to its next waypoint. levelWon starts a chain in which each step calls the next: music and star,
 * rising balloons, the bar with its words, spoken praise and at last the caller's done. The waits
 * between them belong to the level's scope.
 */
#include "fx/celebration.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

constexpr Colour kReached = Colour::bytes(254, 237, 44);
constexpr Millis kJoy{1094};  // a living host is glad before it walks on
constexpr Millis kBreath{100};
constexpr Millis kBarComes{1000}, kBarSlides{700}, kBarStays{3000};
constexpr double kBarBelowMiddle = 100;

// On the spot: up and down about six times in a second.
PathAnimation characterHopAnim(Vec2 where) {
    PathAnimation hop;
    // The path has the same point 64 times, so it leads nowhere and only the hop shows.
    hop.origpath.assign(64, where);
    hop.time = 1;
    hop.smoothing = 3;
    hop.charAnim = {.animType = "hop", .height = 4, .frequency = 40};
    return hop;
}

}  // namespace

Celebration::Celebration(Effects& effects, LevelPath path)
    : game_(effects.game),
      level_(effects.scope),
      path_(std::move(path)),
      effects_(effects),
      victoryStar_(effects_) {
    keepReady();
    level_.every(1000ms, [this] { keepReady(); });
}

void Celebration::keepReady() {
    for (const char* picture : {"UI/victoryStar", "UI/messageBG", "UI/goodJob", "balloon",
                                "reflection", "confettiParticle", "starParticle"})
        game_.engine.stage().preload(std::string("Images/") + picture + ".png");
}

// Cards and puzzles praise, too. What was heard lately rests.
void Celebration::sayGoodJob() {
    SoundBank& sounds = game_.sounds;
    std::vector<SoundRef> voices;
    for (int number = 1; number <= sounds.count("goodJobSounds"); ++number)
        voices.push_back(sounds.get("goodJobSounds", number));
    game_.rng.shuffle(voices);
    // Puts those heard longest ago first. The sort is stable, so voices with equal times keep the
    // shuffled order.
    std::ranges::stable_sort(voices, {}, [&](const auto& one) { return sounds.lastHeard(one); });
    // Keeps the half that has rested longest, rounded up: 3 of 5, and the only one if there is
    // just one.
    voices.resize((voices.size() + 1) / 2);
    if (!voices.empty()) sounds.playReservedChannel(game_.rng.pick(voices), channel::kPraise);
}

Millis Celebration::untilFound() const {
    // Counts from the moment the host is glad, so the praiseAfter of gameWon comes on top. Without
    // a living host there is nothing to wait for.
    return path_.living ? kJoy + path_.living->untilFound() + kBreath : 0ms;
}

void Celebration::gameWon(Won won) {
    if (won.praise) level_.after(won.praiseAfter, [this] { sayGoodJob(); });
    // A living host has a voice too: it lets the last card be read.
    if (path_.living && !won.taught)
        level_.after(won.praiseAfter, [this] { path_.living->host().gameIconStartJump(); });
    if (!won.nextWaypoint) return;
    // A living host jumps for kJoy before it goes; the other kind sets off at once, without
    // waiting for praiseAfter.
    if (path_.living)
        level_.after(won.praiseAfter + kJoy, [this] { path_.living->walkOn(); });
    else
        walk();
    // Must follow walk(), which reads the waypoint that is being left. It counts for a living host
    // as well.
    ++currentWaypoint_;
}

void Celebration::walk() {
    // Waypoints count from 1 and the stretches from 0: leaving waypoint 1 takes stretch 0. At 0
    // the cast would wrap round to a huge index.
    const auto from = std::size_t(currentWaypoint_ - 1);
    walk_ = effects_.pathPlayer.animateCharacter(path_.gameIcon,
                                                 game_.details.walkOf(path_.level)->at(from));
    path_.gamePathText.at(from)->tint = kReached;
}

void Celebration::levelWon(Action done) {
    SoundBank& sounds = game_.sounds;
    sounds.play("magicSound", channel::kMagic);
    sounds.play("victoryMusicSound", channel::kVictoryMusic);
    const auto& layer = game_.layers.balloonGroup;
    // Made before the star starts, because its callback uses them; until then they wait without
    // rising.
    balloons_ = std::make_unique<Balloons>(game_, layer);
    victoryStar_.startVictoryStar(path_.worldStar, layer, [this, done = std::move(done)] {
        balloons_->balloonStart();
        level_.after(kBarComes, [this, done] { showGoodJob(done); });
    });
    if (path_.living)
        path_.living->host().gameIconStartJump();
    else
        gameIconGoalHop();
}

void Celebration::gameIconGoalHop() {
    // A walk still under way would go on placing the icon against the hop.
    walk_.cancel();
    const auto& group = game_.layers.characterHopGroup;
    // Worked out before the icon changes its group, since its place on the stage depends on its
    // parent. In the new group's coordinates it stays where it was seen.
    const Vec2 place = group->fromStage(path_.gameIcon->toStage());
    group->insert(path_.gameIcon);
    effects_.pathPlayer.animateCharacter(path_.gameIcon, characterHopAnim(place));
}

void Celebration::showGoodJob(Action done) {
    const ScreenLayout screen = game_.screen();
    const double y = screen.halfH + kBarBelowMiddle;
    const auto& layer = game_.layers.balloonGroup;
    // The bar comes behind the star, its words in front.
    const auto bar =
        level_.own(layer->add<Picture>("Images/UI/messageBG.png", Size{840, 72}, Vec2{-900, y}));
    // What is added later lies in front, so this has to stand between the bar and the words.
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
                            // The time runs from the arrival of the words, not from the praise,
                            // which may still be waiting when done is called.
                            level_.after(kBarStays, [this, done] {
                                // Only the keys are given up; the balloons stay, can still be
                                // touched and go on rising.
                                balloons_->unbindKeys();
                                done();
                            });
                        }});
}

// Not into the child's counting: it comes when that rests, or not at all.
void Celebration::praise() {
    // Asks again in each frame until the child's counting and any other voice have ended; the end
    // of the level's scope ends the asking too.
    if (balloons_->counting() || game_.sounds.speaking())
        level_.after(kFrame, [this] { praise(); });
    else
        game_.sounds.play("youreDoingGreatSound", channel::kLevelPraise);
}

}  // namespace ravoz

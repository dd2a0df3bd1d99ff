/*
 * Makes a crowd of balloons, lets them rise faster and faster once balloonStart is called, and
 * counts the popped ones aloud. A touch and a key both end in pop, which raises popped_; count
 * follows with counted_, one number at a time, whenever no voice is speaking. The rising stops and
 * the balloons are cleared when none is left to pop or all have passed the top, while the counting
 * goes on with a timer of its own.
 */
#include "fx/balloons.h"

#include "app/remote_keys.h"
#include "app/tunables.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace ravoz {

namespace {

constexpr Size kBalloon{121, 172}, kShine{62, 204};
constexpr Vec2 kShineOffset{21, 27};

struct Kind {
    double d, floatSpeedY, floatSpeedX;
};
// All three numbers are divisors, so the smallest balloons are also the slowest: with d 2 the
// width of 121 becomes 60.5, and a common speed of 1.8 moves them up by 1.
constexpr std::array<Kind, 3> kKinds{{{2, 1.8, 1.6}, {1.8, 1.5, 1.3}, {1.7, 1.3, 1.1}}};

constexpr int kFirstRow = 430, kRowStep = 100, kInRow = 3;
constexpr int kSideMargin = 100;     // from the edge of the screen when they are made
constexpr double kTurnMargin = 140;  // and when they begin to rise

constexpr std::array<std::string_view, 8> kOtherKeys{"back", "left",    "right",          "up",
                                                     "down", "buttonY", "mediaPlayPause", "menu"};

constexpr Millis kStillCounting{1000};  // after a pop

}  // namespace

Balloons::Balloons(Game& game, const std::shared_ptr<Group>& layer)
    : game_(game),
      scope_(game.engine),
      particles_(game, scope_),
      balloonGroup_(scope_.own(layer->add<Group>())),
      stars_(game.layers.explosions) {
    createBalloons(*balloonGroup_);
    keys_ = onGameKey(scope_, game_.flags.isFireTV, game_.flags.isController,
                      [this](const KeyEvent& event) { return key(event); });
}

void Balloons::createBalloons(Group& group) {
    Rng& rng = game_.rng;
    const ScreenLayout screen = game_.screen();
    // Shuffled once and dealt in turn, so a colour comes back only after the others have been
    // used.
    auto colours = tunables::colorsTable;
    rng.shuffle(colours);

    totalBalloons_ = rng.between(10, 20);
    balloons_.reserve(std::size_t(totalBalloons_));
    // The sides alternate, so the two halves differ by one balloon at most.
    bool right = rng.coin();
    for (int i = 0; i < totalBalloons_; ++i, right = !right) {
        const Kind& kind = rng.pick(kKinds);
        Balloon& balloon = balloons_.emplace_back();
        balloon.d = kind.d;
        balloon.floatSpeedX = kind.floatSpeedX;
        balloon.floatSpeedY = kind.floatSpeedY;
        balloon.toTheRight = rng.coin();
        balloon.picture = group.add<Picture>("Images/balloon.png", kBalloon * (1 / kind.d));
        balloon.picture->tint = colours[std::size_t(i) % colours.size()];
        balloon.shine = group.add<Picture>("Images/reflection.png", kShine * (1 / kind.d));

        // Balloons 0 and 1 start from 430, 2 to 4 from 530, and so on; the last of 20 starts from
        // 1030.
        const int row = kFirstRow + (i + 1) / kInRow * kRowStep, middle = int(screen.halfW);
        const int left = int(screen.screenOriginX) + kSideMargin;
        place(balloon, {double(right ? rng.between(middle, int(screen.screenEdgeX) - kSideMargin)
                                     : rng.between(left, middle)),
                        double(rng.between(row, row + kRowStep))});
        // Holds the index because a reference would dangle if the vector moved its balloons.
        scope_.onTouch(balloon.picture, [this, index = std::size_t(i)](const TouchEvent& touch) {
            if (touch.began()) pop(balloons_[index]);
            return true;
        });
    }
}

void Balloons::place(const Balloon& balloon, Vec2 at) {
    balloon.picture->place(at);
    // The offset shrinks with the balloon, so that the shine stays on the same spot of it.
    balloon.shine->place(at + kShineOffset * (1 / balloon.d));
}

void Balloons::moveTo(const std::shared_ptr<Group>& layer) {
    // Once the balloons are cleared their group has been removed, and there is nothing to carry
    // over.
    if (balloons_.empty()) return;
    layer->insert(balloonGroup_);
    // Later pops throw their stars into the same layer as the balloons.
    stars_ = layer;
}

void Balloons::balloonStart() {
    // One of the nearest comes at once.
    const Balloon& first = balloons_[std::size_t(game_.rng.between(0, 8))];
    place(first, {first.picture->x, 410});
    floating_ = scope_.eachFrame([this] { floatBalloons(); });
}

void Balloons::floatBalloons() {
    const ScreenLayout screen = game_.screen();
    // Grows from 0.3 with each frame: after 100 frames it is 3.3, which lifts a balloon with
    // floatSpeedY 1.5 by 2.2 units.
    balloonSpeedY_ += 0.03;
    balloonSpeedX_ += 0.0005;
    for (Balloon& balloon : balloons_) {
        Vec2 at = balloon.picture->position();
        // Balloons that start at 650 or higher up never pass this band and keep the direction
        // drawn for them.
        if (at.y > 650 && at.y < 700) {  // back towards the screen before it is seen
            if (at.x < screen.screenOriginX + kTurnMargin)
                balloon.toTheRight = true;
            else if (at.x > screen.screenEdgeX - kTurnMargin)
                balloon.toTheRight = false;
        }
        const double drift = balloonSpeedX_ / balloon.floatSpeedX;
        at.x += balloon.toTheRight ? drift : -drift;
        at.y -= balloonSpeedY_ / balloon.floatSpeedY;
        place(balloon, at);
    }
    // Popped balloons stay in the list and go on rising, so they count here too.
    const bool gone =
        std::ranges::all_of(balloons_, [](const Balloon& b) { return b.picture->y < -50; });
    if (!gone && totalBalloons_ > 0) return;
    floating_.cancel();
    balloonGroup_->remove();
    balloons_.clear();
}

bool Balloons::key(const KeyEvent& event) {
    // Releases and repeats are left out, so a key that is held down pops only one balloon.
    if (!event.down() || event.isRepeat ||
        std::ranges::find(kOtherKeys, event.keyName) != kOtherKeys.end())
        return true;
    const Rect screen = game_.engine.stage().metrics().screen;
    std::vector<Balloon*> inSight;
    // The pointers hold because pop() never adds or removes a balloon.
    for (Balloon& balloon : balloons_)
        if (!balloon.popped && screen.contains(balloon.picture->toStage()))
            inSight.push_back(&balloon);
    if (!inSight.empty()) pop(*game_.rng.pick(inSight));
    return true;
}

void Balloons::pop(Balloon& balloon) {
    // A balloon still fading can be touched again; it must not be counted twice.
    if (std::exchange(balloon.popped, true)) return;
    --totalBalloons_;
    for (const auto& part : {balloon.picture, balloon.shine})
        scope_.move(part,
                    {.alpha = 0, .width = 140, .height = 140, .time = 100ms, .ease = Ease::inExpo});
    ++popped_;
    lastPop_ = game_.engine.now();
    // The timer runs only while numbers are waiting. The direct call after it lets the first one
    // sound without waiting for a frame.
    if (!counter_.active()) counter_ = scope_.every(kFrame, [this] { count(); });
    count();
    SoundBank& sounds = game_.sounds;
    sounds.playReservedChannel(sounds.get("popSounds", game_.rng.between(1, 3)),
                               sounds.currentPopChannel.take());
    particles_.newEmitter(stars_, fireworks("Images/starParticle.png", 32, 10,
                                            balloon.picture->toStage(), balloon.picture->tint));
}

// A quick hand is ahead of the voice, but no number is left out or cut off.
void Balloons::count() {
    SoundBank& sounds = game_.sounds;
    if (!toCount()) return counter_.cancel();
    if (sounds.speaking()) return;
    // counted_ rises only when its number is played: after three quick pops it may stand at 1, and
    // two and three follow as the voice falls silent.
    sounds.playReservedChannel(sounds.gameNumSounds(++counted_), sounds.currentCountChannel.take());
}

bool Balloons::counting() const {
    // lastPop_ starts at zero, so without the check of popped_ the first second of the engine's
    // clock would look like a pop.
    return toCount() || (popped_ > 0 && game_.engine.now() - lastPop_ < kStillCounting);
}

}  // namespace ravoz

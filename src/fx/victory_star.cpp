#include "fx/victory_star.h"

#include "app/tunables.h"

#include <array>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

constexpr Size kSmall{15, 14}, kLarge{336, 321};
constexpr Vec2 kStart{365, 240}, kRest{-8, -32};  // the rest from the middle of the screen

// The star's way, as points that it passes after so many steps: it gathers itself, climbs and
// bends over to the middle.
struct Passed {
    double step;
    Vec2 at;
};
constexpr std::array kFlight{
    Passed{1, kStart},       Passed{13, kStart},      Passed{18, {371, 232}},
    Passed{24, {377, 222}},  Passed{31, {384, 209}},  Passed{38, {391, 193}},
    Passed{44, {398, 171}},  Passed{48, {401, 160}},  Passed{63, {401, 118}},
    Passed{67, {398, 110}},  Passed{73, {392, 97}},   Passed{79, {374, 80}},
    Passed{86, {346, 72}},   Passed{93, {314, 80}},   Passed{100, {284, 102}},
    Passed{107, {262, 130}}, Passed{113, {248, 160}}, Passed{121, {248, 160}}};

PathAnimation flight(Vec2 from, Vec2 to) {
    PathAnimation path;
    path.charAnim = {.animType = "follow", .smoothing = 43};
    path.time = 0.5;
    path.smoothing = 3;
    // The drawn way, moved over to where this star starts and little by little to where it ends.
    const double steps = kFlight.back().step;
    const Vec2 startShift = from - kStart, endShift = to - kFlight.back().at;
    for (std::size_t leg = 1; leg < kFlight.size(); ++leg) {
        const Passed &a = kFlight[leg - 1], &b = kFlight[leg];
        for (double step = a.step; step < b.step; ++step) {
            const double done = step / steps;
            const Vec2 at = a.at + (b.at - a.at) * ((step - a.step) / (b.step - a.step)) +
                            startShift * (1 - done) + endShift * done;
            path.origpath.push_back(at);
        }
    }
    path.origpath.push_back(to);
    return path;
}

}  // namespace

void VictoryStar::startVictoryStar(const std::shared_ptr<Picture>& worldStar,
                                   const std::shared_ptr<Group>& layer, Action arrived) {
    Game& game = effects_.game;
    Scope& scope = effects_.scope;
    const Vec2 start = worldStar->toStage();
    worldStar->remove();
    victoryStar_ = scope.own(
        layer->add<Picture>("Images/UI/victoryStar.png", kSmall, layer->fromStage(start)));
    victoryStar_->name = "victoryStar";

    const ScreenLayout screen = game.screen();
    const Vec2 rest{screen.halfW + kRest.x, screen.halfH + kRest.y};
    effects_.pathPlayer.animateCharacter(victoryStar_, flight(start, rest),
                                         [this, rest, arrived = std::move(arrived)] {
                                             victoryStar_->place(rest);
                                             land();
                                             arrived();
                                         });
    scope.move(victoryStar_,
               {.width = kLarge.w, .height = kLarge.h, .time = 650ms, .ease = Ease::inQuad});
}

void VictoryStar::land() {
    Game& game = effects_.game;
    Scope& scope = effects_.scope;
    // Not on a channel on which the last card may still be read out.
    game.sounds.play("popSounds", game.sounds.currentPopChannel.take());
    scope.move(
        victoryStar_,
        {.xScale = 1.35, .yScale = 1.35, .time = 100ms, .ease = Ease::inExpo, .done = [this] {
             effects_.scope.move(victoryStar_,
                                 {.xScale = 1, .yScale = 1, .time = 100ms, .ease = Ease::outExpo});
         }});
    // It has leant into its flight and has a face to show: it rolls on until it stands upright.
    const double turns = victoryStar_->rotation / 360;
    const double upright = 360 * (turns < -0.25 ? std::floor(turns) : std::round(turns));
    scope.move(victoryStar_, {.rotation = upright, .time = 500ms, .ease = Ease::outBack});
    effects_.particles.newEmitter(fireworks("Images/confettiParticle.png", 21, 80,
                                            victoryStar_->position(),
                                            Colour::bytes(255, 255, 200)));
    initY_ = victoryStar_->y;
    scope.eachFrame([this] { victoryStarFloat(); });
}

void VictoryStar::victoryStarFloat() {
    victoryStar_->y = initY_ + tunables::floatRangeVictoryStar * std::sin(++frame_ / 30.0);
}

}  // namespace ravoz

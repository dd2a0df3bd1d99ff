#include "gallery/chapters.h"

#include "fx/effects.h"
#include "fx/presenter.h"
#include "fx/trails.h"
#include "support/test_game.h"
#include "support/walked_path.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ravoz::gallery {

namespace {

constexpr PixelSize kCell{320, 240};
constexpr int kColumns = 6, kRows = 7;

struct Stand {
    test::TestGame& test;
    Game& game;
    Effects& fx;
    std::shared_ptr<Group> layer;  // in front of the ground
};

struct Exhibit {
    std::string name;
    Millis step;  // between two pictures
    std::function<void(Stand&)> start;
    Rect look{0, 0, 512, 384};  // the part of the stage that is shown
};

void play(const Exhibit& exhibit, ContactSheet& sheet) {
    HeadlessOptions options;
    const double zoom = 512 / exhibit.look.w;
    options.screen = {int(kCell.w * 2 * zoom), int(kCell.h * 2 * zoom)};
    options.drawing = true;
    test::TestGame test(std::move(options));
    Scope scope(test.game.engine);
    Effects fx(test.game, scope);
    const auto& ground = test.game.details.backgroundOptions.at("playMeadow");
    const auto meadow = scope.own(test.game.layers.gameGround->add<Picture>(
        "Images/UI/playMeadow.png", Size{ground.width, ground.height}));
    meadow->anchor(0.5, 1);
    meadow->place({256, 270 + ground.height / 2});
    test.game.layers.bgTitle->alpha = 0;
    Stand stand{test, test.game, fx, scope.own(test.game.layers.cardGroup->add<Group>())};
    exhibit.start(stand);
    for (int column = 0; column < kColumns; ++column) {
        test.world.pass(exhibit.step);
        sheet.add(test.world, exhibit.look);
    }
    for (const std::string& problem : test.game.engine.problems())
        std::printf("%s: %s\n", exhibit.name.c_str(), problem.c_str());
}

ActorRef thing(Stand& stand, const char* file, Size size, Vec2 at, AnimationInfo info) {
    return std::make_shared<AnimatedActor>(stand.layer->add<Picture>(file, size, at),
                                           std::move(info));
}

// Keeps what is shown until the exhibit ends.
template <class T>
void keep(Stand& stand, std::shared_ptr<T> shown) {
    stand.fx.scope.after(10min, [shown = std::move(shown)] {});
}

void winLevel(Stand& stand) {
    const auto path = std::make_shared<test::NumberPath>(stand.game, stand.fx.scope);
    for (int i = 1; i < 6; ++i) {
        path->celebration->gameWon({});
        stand.test.world.pass(1200ms);
    }
    path->celebration->levelWon([] {});
    keep(stand, path);
}

bool acrossTheScreen(std::string_view trail) {
    for (const char* name : {"kiteClouds", "snow", "birds", "monkeys", "fireSmoke", "largeGiftDust",
                             "mud", "eggShell"})
        if (trail == name) return true;
    return false;
}

std::vector<Exhibit> exhibits() {
    std::vector<Exhibit> all;
    for (const char* kind : {"hop",          "float",      "shake",
                             "basketShake",  "rustle",     "smallrustle",
                             "balloon",      "springy",    "toybox",
                             "spin",         "disappear",  "disappearloop",
                             "popOutGrowIn", "jumptopos",  "floattopos",
                             "giftBounce",   "walkright",  "walkleftloop",
                             "waddleright",  "waddleleft", "waddlerightchar",
                             "dartright",    "flyright",   "flyleftup",
                             "flyright2",    "flyup"})
        all.push_back({std::string("kind-") + kind, 50ms, [kind](Stand& stand) {
                           const std::string id = kind;
                           const bool right = id.find("right") != id.npos || id.ends_with("topos"),
                                      left = id.find("left") != id.npos;
                           const auto actor =
                               thing(stand, "Images/UI/selection2.png", {124, 102},
                                     {right  ? 80.0
                                      : left ? 430.0
                                             : 256.0,
                                      200},
                                     {.id = id,
                                      .particles = right || left ? "dust" : "none",
                                      .duration = id.ends_with("topos") ? 300ms : 900ms,
                                      .particleOffset = {0, 45}});
                           if (id.ends_with("topos")) actor->initX = 400;
                           stand.fx.actors.animateStart(actor);
                       }});
    for (const Trail& trail : allTrails())
        all.push_back(
            {"trail-" + std::string(trail.name), 200ms,
             [name = std::string(trail.name)](Stand& stand) {
                 const auto actor = thing(stand, "Images/UI/selection2.png", {92, 76}, {256, 190},
                                          {.id = "none", .particles = name, .duration = 900ms});
                 actor->giftBounce = true;
                 stand.fx.actors.animateStart(actor);
             },
             acrossTheScreen(trail.name) ? Rect{0, 0, 512, 384} : Rect{116, 90, 280, 210}});
    for (const auto& [name, image, size, count, tint] :
         {std::tuple{"stars", "star", 32.0, 10, Colour::bytes(252, 234, 27)},
          std::tuple{"confetti", "confetti", 12.0, 40, Colour::bytes(255, 255, 200)}})
        all.push_back({std::string("burst-") + name,
                       100ms,
                       [image, size, count, tint](Stand& stand) {
                           stand.fx.particles.newEmitter(
                               {.type = "fireworks",
                                .image = std::string("Images/") + image + "Particle.png",
                                .size = {size, size},
                                .count = count,
                                .at = {256, 192},
                                .xSpeed = {-4, 4},
                                .ySpeed = {-16, 6},
                                .tint = tint});
                       },
                       {116, 90, 280, 210}});
    for (const auto& [name, at] :
         {std::pair{"title", Presenter::Mode::title}, std::pair{"intro", Presenter::Mode::intro}})
        all.push_back({std::string("presenter-") + name, 420ms, [at](Stand& stand) {
                           const auto figure =
                               std::make_shared<Presenter>(stand.game, stand.fx.scope);
                           figure->startCharAnim(at);
                           keep(stand, figure);
                       }});
    all.push_back({"level-won-flight", 100ms, winLevel});
    all.push_back({"level-won", 900ms, winLevel});
    return all;
}

}  // namespace

void motions(const std::filesystem::path& folder, const std::string& only) {
    std::vector<Exhibit> shown = exhibits();
    std::erase_if(shown, [&](const Exhibit& exhibit) { return !exhibit.name.contains(only); });
    for (std::size_t first = 0; first < shown.size(); first += kRows) {
        ContactSheet sheet(kCell, kColumns);
        std::string names;
        for (std::size_t i = first; i < std::min(first + kRows, shown.size()); ++i) {
            play(shown[i], sheet);
            names += " " + shown[i].name;
        }
        const std::string file = "motions-" + std::to_string(first / kRows + 1) + ".png";
        sheet.save(folder / file);
        std::printf("%s:%s\n", file.c_str(), names.c_str());
    }
}

}  // namespace ravoz::gallery

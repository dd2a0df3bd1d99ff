/*
 * Moves the scenery behind the menus, frame by frame. `TitleDots` shifts its whole grid up and to
 * the left and puts a row that has gone too high under the lowest one, so that a fixed number of
 * dots makes an endless field. `Sky` sets up its own callbacks in its constructor: one for the
 * sun, timers for clouds and flights, one for a change of size. The sun is placed anew from its
 * home each time it bobs, and the bird from `birdHeight_`, which the end of one flight chooses for
 * the next.
 */
#include "app/title_background.h"

#include "app/game.h"
#include "app/tunables.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr double kColumnStep = 38, kRowStep = 28, kDot = 14;
// The drift runs along the slant of the grid: in the 292 frames or so that it takes to climb one
// row of 28, the dots go 38 to the left, which is one whole column.
constexpr double kDriftX = -0.13, kDriftY = kDriftX * kRowStep / kColumnStep;

}  // namespace

TitleDots::TitleDots(Game& game) : game_(game) {
    swarm_ = game.layers.titleDotsGroup->add<Swarm>("Images/Particles/dot2.png");
    const ScreenLayout screen = game.screen();
    for (int row = 0; row < kRows; ++row)
        for (int column = 0; column < kColumns; ++column)
            swarm_->items.push_back(
                {homeX(row, column), screen.halfH - 192 + row * kRowStep, kDot, kDot});
}

double TitleDots::homeX(int row, int column) const {
    // Odd rows stand 19 further right. `kRows` has to stay even, so that row 0 still differs from
    // row 15 when it comes back beneath it.
    return game_.screen().halfW - 450 + column * kColumnStep + (row % 2 == 1 ? kColumnStep / 2 : 0);
}

void TitleDots::start() {
    // Ends an earlier drift first, so that starting twice doesn't move the dots twice a frame.
    drift_.cancel();
    drift_ = game_.run.eachFrame([this] { moveTitleDots(); });
}

void TitleDots::stop() { drift_.cancel(); }

void TitleDots::moveTitleDots() {
    for (Swarm::Item& dot : swarm_->items) {
        dot.x += kDriftX;
        dot.y += kDriftY;
    }
    // A row that has left at the top comes back below the lowest one, in its first columns: the
    // field has moved one column for every row.
    const int top = (currentLowestDots_ + 1) % kRows;
    // The dots are stored row by row, so a row is 40 neighbours, and its first dot tells the
    // height of them all.
    auto* const row = &swarm_->items[static_cast<std::size_t>(top) * kColumns];
    if (row->y >= game_.screen().halfH - 192 - kRowStep) return;
    // Measured from the lowest row as it now stands, not from a fixed height, so that the gap
    // stays 28 however far the top row has passed its limit.
    const double below =
        swarm_->items[static_cast<std::size_t>(currentLowestDots_) * kColumns].y + kRowStep;
    for (int column = 0; column < kColumns; ++column) {
        row[column].x = homeX(top, column);
        row[column].y = below;
    }
    currentLowestDots_ = top;
}

Sky::Sky(Game& game) : game_(game) {
    const ScreenLayout screen = game.screen();
    DisplayLayers& layers = game.layers;
    for (const auto& group : {layers.bgSunGroup, layers.bgBirdGroup, layers.bgCloudsOneGroup})
        group->alpha = 0;

    sun = layers.bgSunGroup->add<Picture>("Images/UI/bgSun.png", Size{115, 115});
    sunTwo = layers.bgSunGroup->add<Picture>("Images/UI/bgSun.png", Size{116, 116});
    sunTwo->alpha = 0;
    layers.bgSunGroup->place(sunHome());
    game.run.eachFrame([this] { sunFloat(); });

    addCloud();
    addCloud();
    game.run.every(
        Millis(game.rng.between(60000, 80000)), [this] { addCloud(); }, 3);

    bird = layers.bgBirdGroup->add<Picture>("Images/UI/bgBird.png", Size{41, 25});
    ufo = layers.bgBirdGroup->add<Picture>("Images/UI/bgUfo.png", Size{61, 48});
    ufo->alpha = 0;
    birdHeight_ = game.rng.between(static_cast<int>(screen.screenOriginY) + 70,
                                   static_cast<int>(screen.screenEdgeY) - 100);
    hideBird();
    // A waiting bird goes along with the new edge. One in flight is left alone, as its flight ends
    // with `hideBird` anyway.
    game.run.onResize([this] {
        if (!birdFloat_.active()) hideBird();
    });
    // The interval is drawn once and then kept. At 15 seconds or more it outlasts a flight, which
    // takes about 3 at most.
    game.run.every(Millis(game.rng.between(15000, 20000)), [this] { fly(); });
}

void Sky::addCloud() {
    const ScreenLayout screen = game_.screen();
    Rng& rng = game_.rng;
    const auto between = [&](double low, double high) {
        // On a low screen the upper bound can fall below the lower one: edges at 0 and 280 give 50
        // and 40 for the height, and the cloud is then put at 50.
        return rng.between(static_cast<int>(low), static_cast<int>(std::max(low, high)));
    };
    const auto cloud =
        game_.layers.bgCloudsOneGroup->add<Picture>("Images/UI/bgCloud.png", Size{108, 56});
    cloud->scale(rng.between(7, 10) / 10.0);
    ++clouds_;
    // The first two clouds start in view, one in each half, so that the sky isn't empty at first.
    // Later ones come in from beyond the right edge.
    cloud->x = clouds_ == 1   ? between(screen.screenOriginX + 70, screen.halfW)
               : clouds_ == 2 ? between(screen.halfW + 40, screen.screenEdgeX - 60)
                              : screen.screenEdgeX + 80;
    cloud->y = between(screen.screenOriginY + 50, screen.screenEdgeY - 240);
    game_.run.move(cloud, {.x = screen.screenOriginX - 500,
                           .y = cloud->y + rng.between(-20, 20),
                           .time = Millis(rng.between(200000, 300000))});
}

// Beside the screen, where its next flight begins.
void Sky::hideBird() {
    game_.layers.bgBirdGroup->place({game_.screen().screenEdgeX + 30, birdHeight_});
}

void Sky::fly() {
    const auto& group = game_.layers.bgBirdGroup;
    birdFloat_.cancel();
    // Sets only the height, as the move below has the other direction to itself. The count starts
    // at 0 with each flight, so the bob begins at `birdHeight_`.
    birdFloat_ = game_.run.eachFrame([this, group, frame = 0]() mutable {
        group->y = birdHeight_ + tunables::floatRangeBird * std::sin(++frame / 30.0);
    });
    game_.run.move(group, {.x = game_.screen().screenOriginX - 30,
                           .time = Millis(game_.rng.between(2500, 3000)),
                           .done = [this] {
                               const ScreenLayout screen = game_.screen();
                               // The bobbing ends first, since it would set the height again, and
                               // the new height must be chosen before `hideBird` uses it.
                               birdFloat_.cancel();
                               birdHeight_ =
                                   game_.rng.between(static_cast<int>(screen.screenOriginY) + 70,
                                                     static_cast<int>(screen.screenEdgeY) - 150);
                               hideBird();
                           }});
}

Vec2 Sky::sunHome() const { return {135 + game_.screen().screenOriginX / 2, 100}; }

void Sky::sunFloat() {
    const MenuState& menu = game_.menu;
    const bool still = menu.currentState() == ScreenState::game ||
                       menu.currentState() == ScreenState::title ||
                       (menu.currentState() == ScreenState::select && !menu.onMap());
    // `sunFrame_` stands still as well, so the bob later goes on from the point where it stopped.
    if (still) return;
    const double bob = tunables::floatRangeSun * std::sin(++sunFrame_ / 30.0);
    game_.layers.bgSunGroup->place(sunHome() + Vec2{0, bob});
}

}  // namespace ravoz

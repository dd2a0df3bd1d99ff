#include "play/road.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace ravoz {

namespace {

// Heights count from the roofs of the far lane, which stay clear of the path on every screen.
constexpr double kRoofs = 137;  // below the middle of the screen
constexpr double kFarLane = 40, kNearLane = 60;
constexpr double kUnseen = 55;  // beside the screen: more than half a bus
constexpr double kQueue = 45;
constexpr Millis kFirstCar{340};
constexpr int kAddCarMin = 700, kAddCarMax = 1400, kCarSpeedMin = 3500, kCarSpeedMax = 4000;  // ms

}  // namespace

Road::Road(Game& game, Scope& level, Particles& particles)
    : game_(game),
      level_(level),
      particles_(particles),
      traffic_(level.own(game.layers.roadGroup->add<Group>())),
      lanes_{Lane{.heading = -1, .y = kFarLane, .scale = 0.8, .dustScale = 1 / 1.5},
             Lane{.heading = 1, .y = kNearLane, .scale = 1, .dustScale = 1 / 1.25}},
      vehicles_{{"bus", {99, 58}, 0},    {"car1", {-78, 50}, -1}, {"car2", {-78, 50}, -1},
                {"car3", {-78, 50}, -1}, {"jeep", {-83, 51}, -1}, {"scooter", {-40, 48}, -1}} {
    for (Lane& lane : lanes_) {
        lane.dustGroup = traffic_->add<Group>();
        lane.carGroup = traffic_->add<Group>();
    }
    game.rng.shuffle(vehicles_);
    fit();
    level.onResize([this] { fit(); });
    level.after(kFirstCar, [this] { addCars(); });
    level.every(Millis(game.rng.between(kAddCarMin, kAddCarMax)), [this] { addCars(); });
    level.eachFrame([this] { moveCars(); });
}

// Screens cut off more or less of the road. The traffic is as large as lets all wheels be seen.
void Road::fit() {
    const ScreenLayout screen = game_.screen();
    traffic_->place({screen.halfW, screen.halfH + kRoofs});
    traffic_->scale(std::min(1.0, (screen.screenEdgeY - traffic_->y) / kNearLane));
}

void Road::addCars() {
    Rng& rng = game_.rng;
    Lane& lane = rng.pick(lanes_);
    const Vehicle& vehicle = vehicles_[currentVehicle_++ % vehicles_.size()];
    const double edge = traffic_->fromStage({game_.screen().screenEdgeX, 0}).x;

    // How far it has come on its way; 0 is the middle of the screen.
    double start = -edge - kUnseen;
    if (!lane.cars.empty())
        if (const double ahead = lane.cars.back().picture->x * lane.heading; ahead < -edge)
            start = std::min(start, ahead - kQueue);
    const Vec2 place{start * lane.heading, lane.y + vehicle.offsetY};
    const auto car =
        lane.carGroup->add<Picture>("Images/UI/" + std::string(vehicle.name) + ".png",
                                    Size{std::abs(vehicle.size.w), vehicle.size.h}, place);
    car->name = "car";
    car->anchor(0.5, 1);
    car->scale(lane.scale);
    if (vehicle.size.w * lane.heading > 0) car->xScale = -car->xScale;
    if (lane.heading > 0) car->toBack();
    lane.cars.push_back({car, place.y, rng.oneIn(3)});

    const auto removeCar = [&lane, gone = car.get()] {
        gone->remove();
        std::erase_if(lane.cars, [&](const Car& one) { return one.picture.get() == gone; });
    };
    level_.move(car, {.x = (edge + kUnseen) * lane.heading,
                      .time = Millis(rng.between(kCarSpeedMin, kCarSpeedMax)),
                      .done = removeCar});
}

void Road::moveCars() {
    const double shiver = 0.4 * std::sin(++carFrame_ / 0.023);
    for (const Lane& lane : lanes_)
        for (const Car& car : lane.cars) car.picture->y = car.initY + shiver;
    if (dusty_) raiseDust(lanes_[lanes_.front().cars.empty() ? 1 : 0]);
}

// One puff at most, behind one of the three oldest cars.
void Road::raiseDust(const Lane& lane) {
    Rng& rng = game_.rng;
    const auto which = std::size_t(rng.between(0, 2));
    if (which >= lane.cars.size() || !lane.cars[which].isSmokeParticles) return;
    const Vec2 behind{-20 * lane.heading + rng.between(-12, 12), -30.0 + rng.between(12, 24)};
    const Size size{double(rng.between(18, 28)), double(rng.between(18, 28))};
    particles_.newEmitter(lane.dustGroup, {.type = "dust",
                                           .image = "Images/UI/dust.png",
                                           .size = size * lane.dustScale,
                                           .at = lane.cars[which].picture->position() + behind,
                                           .xSpeed = {-4, -6.2},
                                           .ySpeed = {1.15, 1.4}});
}

}  // namespace ravoz

#pragma once

#include "app/game.h"
#include "engine/scope.h"
#include "fx/particles.h"

#include <array>
#include <memory>
#include <vector>

namespace ravoz {

// The traffic along the lower edge of Kindergarten's levels: two lanes of cars that shiver and
// raise dust. Owned by the level, and driving from its introduction until its scope ends.
class Road {
public:
    Road(Game& game, Scope& level, Particles& particles);
    Road(const Road&) = delete;
    Road& operator=(const Road&) = delete;

    void showDust() { dusty_ = true; }  // when the games begin

private:
    struct Vehicle {
        const char* name;
        Size size;  // a negative width: the picture faces right
        double offsetY;
    };
    struct Car {
        std::shared_ptr<Picture> picture;
        double initY;
        bool isSmokeParticles;
    };
    struct Lane {
        double heading;  // -1: to the left
        double y, scale, dustScale;
        std::shared_ptr<Group> dustGroup, carGroup;
        std::vector<Car> cars;  // the oldest first
    };

    void fit();
    void addCars();
    void moveCars();
    void raiseDust(const Lane& lane);

    Game& game_;
    Scope& level_;
    Particles& particles_;
    std::shared_ptr<Group> traffic_;
    std::array<Lane, 2> lanes_;  // the far one, the near one
    std::vector<Vehicle> vehicles_;
    std::size_t currentVehicle_ = 0;
    int carFrame_ = 0;
    bool dusty_ = false;
};

}  // namespace ravoz

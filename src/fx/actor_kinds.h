#pragma once

#include "fx/actors.h"

#include <span>
#include <string_view>

namespace ravoz {

// One way to move. A start step sets the speeds with which the engine moves the actor in every
// frame; the frame step then bends them.
struct ActorKind {
    std::string_view id;
    void (*start)(Actors&, const ActorRef&, Millis duration);
    void (*frame)(Actors&, const ActorRef&) = nullptr;

    // Kinds that cross the screen: the way they go, and whether they come in again behind.
    Vec2 direction{};
    bool loops = false;

    bool xHeld = false, yHeld = false;  // the engine's speeds don't move it this way
    bool turnsBack = false;             // its speed of rotation counts the other way
    bool stays = false;                 // ends where it is, not at its rest
    bool keepsAnchor = false;
    bool nothing = false;  // no motion, only a trail
};

std::span<const ActorKind> allActorKinds();
// The kind of that name; null when there is none.
const ActorKind* actorKind(std::string_view id);

}  // namespace ravoz

#pragma once

#include "engine/input.h"
#include "engine/scope.h"

#include <string>
#include <string_view>

namespace ravoz {

// The name that a remote's key has in the game; "" for keys that are left to the system.
std::string_view remoteKeyName(std::string_view platform, int nativeKeyCode);

// Turns the keys of a TV box's remote into those that Scope::onRemoteKey hears, by the game's
// names.
void mapRemoteKeys(Scope& run);

// Every press and release that screens listen to: the remote's on TV boxes, plain keys on
// controller devices, none on touch screens.
Handle onGameKey(Scope& scope, bool isFireTV, bool isController, KeyHandler handler);

// True for the keys that go back on every screen.
bool isBackKey(const KeyEvent& key, bool isAppleTV);

}  // namespace ravoz

#pragma once

#include "engine/time.h"

#include <string_view>

namespace ravoz {

class Game;

// The one piece of music that plays. Each of these ends what played before. With music switched off
// it runs silently, so that switching it on again is heard at once.
void playMenuMusic(Game& game);
void playLevelMusic(Game& game, std::string_view key);
// It runs on in silence until the next piece begins.
void fadeMusicOut(Game& game, Millis time);
void stopMusic(Game& game);

}  // namespace ravoz

/*
 * Starts, fades and stops the background music, keeping to one piece at a time because both ways
 * to begin one stop the music channels first.
 */
#include "app/music.h"

#include "app/game.h"

#include <string>

namespace ravoz {

namespace {

void play(Game& game, const SoundRef& music, int channel) {
    stopMusic(game);
    Audio& audio = game.engine.audio();
    // Set anew for each piece, since fadeMusicOut takes a channel's volume down to 0.
    audio.setVolume(channel, game.musicOn() ? 1 : 0);
    audio.play(channel, music, -1);
}

}  // namespace

void playMenuMusic(Game& game) {
    play(game, game.sounds.get("introMenuSound"), channel::kMenuMusic);
}

void playLevelMusic(Game& game, std::string_view key) {
    play(game, game.sounds.get("musicOptions." + std::string(key)), channel::kLevelMusic);
}

void fadeMusicOut(Game& game, Millis time) {
    for (const int channel : {channel::kMenuMusic, channel::kLevelMusic})
        game.engine.audio().fade(channel, 0, time);
}

// Ends the victory music too, which fadeMusicOut leaves alone.
void stopMusic(Game& game) {
    for (const int channel : {channel::kMenuMusic, channel::kLevelMusic, channel::kVictoryMusic})
        game.engine.audio().stop(channel);
}

}  // namespace ravoz

/*
 * Sends an effect and an absent sound to a channel where a voice speaks, and checks that the voice
 * is not cut and the channel is free for effects afterwards.
 */
#include "app/sound_bank.h"

#include "engine/silent_audio.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("an effect never ends a voice, and both are heard whole") {
    test::TestGame t;
    auto& audio = dynamic_cast<SilentAudio&>(t.world->audio());
    audio.keepHeard = true;
    SoundBank& sounds = t.game.sounds;
    sounds.playReservedChannel(sounds.gameNumSounds(77), channel::kPraise);
    t.world.pass(100ms);
    sounds.play("wrongSound", channel::kPraise);
    sounds.playReservedChannel(nullptr, channel::kPraise);
    CHECK(sounds.speaking());
    t.world.pass(3s);
    // Two clips, not three: the null sound leaves no entry.
    REQUIRE(audio.heard().size() == 2);
    for (const SilentAudio::Heard& clip : audio.heard()) CHECK_FALSE(clip.cut);

    // The channel is the effects' again.
    sounds.play("wrongSound", channel::kPraise);
    CHECK(audio.busy(channel::kPraise));
    CHECK_FALSE(sounds.speaking());
}

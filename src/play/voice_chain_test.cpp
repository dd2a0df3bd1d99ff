/*
 * Plays a word and a phrase as one speech and checks which recording of the word was heard,
 * depending on how soon the phrase follows.
 */
#include "play/voice_chain.h"

#include "engine/silent_audio.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("a word is cut short only when the sentence goes on at once") {
    test::TestGame t;
    auto& audio = dynamic_cast<SilentAudio&>(t.world->audio());
    audio.keepHeard = true;
    VoiceChain chain(t.game);
    const auto first = [&](const Speech& speech) {
        // The record grows from speech to speech, so the word of this one stands at the old size
        // and the phrase behind it.
        const std::size_t before = audio.heard().size();
        chain.play(speech);
        t.world.pass(3s);
        REQUIRE(audio.heard().size() == before + 2);
        return audio.heard()[before].file;
    };
    const Speech circle = speakWord("circle"), next = speakPhrase("uhOh");
    CHECK(first(circle + next) == "Audio/circle-on.mp3");
    CHECK(first(circle + startingAt(100ms, next)) == "Audio/circle-on.mp3");
    CHECK(first(circle + startingAt(1400ms, next)) == "Audio/circle.mp3");
    CHECK(first(circle + afterPause(500ms, next)) == "Audio/circle.mp3");
}

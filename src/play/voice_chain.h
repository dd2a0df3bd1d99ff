#pragma once

#include "app/game.h"
#include "engine/scope.h"
#include "rules/speech.h"

namespace ravoz {

// Reads one speech at a time aloud, clip after clip; none begins before the last one is over. It
// belongs to a game, and what it had still to say ends with it.
class VoiceChain {
public:
    explicit VoiceChain(Game& game) : game_(game), scope_(game.engine) {}
    ~VoiceChain() { stop(); }

    void play(const Speech& speech);
    void append(const Speech& speech);  // behind what is still to be said
    void stop();
    Millis left() const;  // until the speech is over

private:
    void play(const SoundRef& sound, SpeechStep::Speaker speaker);

    Game& game_;
    Scope scope_;  // the clips still to come
    Millis over_{0};
};

}  // namespace ravoz

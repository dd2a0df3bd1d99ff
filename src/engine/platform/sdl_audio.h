#pragma once

#include "engine/silent_audio.h"
#include "engine/workers.h"

#include <memory>
#include <optional>
#include <vector>

typedef struct _Mix_Music Mix_Music;

namespace ravoz {

// Sound through SDL_mixer. When a file is loaded, the system reads it ahead. It is decoded when it
// is heard: short clips at once, longer ones by a worker, music bit by bit while it plays. What was
// not heard for long is given back, so that the whole catalogue stays small.
//
// Only one piece of music is heard at a time, the last that was begun.
class SdlAudio : public SilentAudio {
public:
    // None when the machine has no sound device; the game then goes on in silence.
    static std::unique_ptr<SdlAudio> open(std::filesystem::path resources);
    ~SdlAudio() override;

    void reserveChannels(int count) override;
    void suspend(bool silent) override;
    void step(Millis now) override;
    std::size_t bytesInMemory() const;

protected:
    SoundRef open(const std::string& file, const Entry& entry) override;
    void emit(int channel, const SoundRef& sound, int loops) override;
    void silence(int channel) override;
    void level(int channel, double volume) override;

private:
    struct Clip;
    struct Music;
    struct Waiting {
        std::shared_ptr<const Clip> clip;
        int loops = 0;
    };

    explicit SdlAudio(std::filesystem::path resources);
    void start(const Clip& clip, int channel, int loops);
    void start(const Music& music, int channel, int loops);
    void endMusic();
    void keepToBudget();

    std::vector<std::shared_ptr<const Clip>> clips_;
    std::map<int, Waiting> waiting_;  // by channel: they are still being decoded
    Mix_Music* music_ = nullptr;
    std::optional<int> musicChannel_;
    Millis now_{0};
    std::optional<Workers> worker_{std::in_place, 1};
};

}  // namespace ravoz

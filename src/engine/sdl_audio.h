#pragma once

#include "engine/silent_audio.h"

#include <memory>

namespace ravoz {

// Sound through SDL_mixer. Files are read when they are loaded; what lasts is decoded by a worker
// before it is needed, short clips when they are first heard, and what was not heard for long is
// given back, so that the whole catalogue stays small.
class SdlAudio : public SilentAudio {
public:
    // None when the machine has no sound device; the game then goes on in silence.
    static std::unique_ptr<SdlAudio> open(std::filesystem::path resources,
                                          std::function<void(const std::string&)> report);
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
    struct Worker;
    SdlAudio(std::filesystem::path resources, std::function<void(const std::string&)> report);

    struct Start {
        SoundRef sound;
        int loops = 0;
    };
    std::unique_ptr<Worker> worker_;
    std::map<int, Start> waiting_;  // long sounds that are still being decoded
};

}  // namespace ravoz

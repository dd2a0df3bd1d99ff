/*
 * Plays a piece of music in an endless loop into a file instead of a loudspeaker and compares the
 * start of the first round with the start of the second. If the loop had a gap or lost frames, the
 * two would be shifted against each other and their samples would differ widely. It also checks
 * that streamed music adds nothing to the decoded bytes.
 */
#include "engine/platform/sdl_audio.h"
#include "support/paths.h"
#include "support/temporary_folder.h"
#include "support/text_of.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <thread>

using namespace ravoz;

namespace {

// A sound device that writes what is heard into a file, as fast as it can.
class Recorder {
public:
    // SDL reads these when the audio opens, so the Recorder has to be made before it.
    Recorder() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIODELAY", "0", 1);
        setenv("SDL_DISKAUDIOFILE", file_.c_str(), 1);
    }
    ~Recorder() {
        for (const char* name : {"SDL_AUDIODRIVER", "SDL_DISKAUDIODELAY", "SDL_DISKAUDIOFILE"})
            unsetenv(name);
    }

    // Until so much more has been played than until now; the device never waits for us.
    void waitFor(std::size_t frames) const {
        const std::size_t end = std::filesystem::file_size(file_) + frames * 4;
        for (int i = 0; i < 3000 && std::filesystem::file_size(file_) < end; ++i)
            std::this_thread::sleep_for(10ms);
    }
    // Left and right in turn, from the first that is not silent.
    std::vector<std::int16_t> heard() const {
        const std::string bytes = test::textOf(file_);
        std::vector<std::int16_t> samples(bytes.size() / 2);
        std::copy_n(bytes.data(), samples.size() * 2, reinterpret_cast<char*>(samples.data()));
        const auto begin = std::ranges::find_if(samples, [](int s) { return s != 0; });
        // Cuts off an even number of samples, so that left stays first: if the first sound is at
        // index 7, only 6 go.
        samples.erase(samples.begin(), begin - (begin - samples.begin()) % 2);
        return samples;
    }

private:
    test::TemporaryFolder folder_;
    std::filesystem::path file_ = folder_.path() / "heard.raw";
};

}  // namespace

TEST_CASE("music comes round again without a gap, and is never in memory as a whole") {
    const Recorder recorder;
    std::vector<std::string> problems;
    auto audio = SdlAudio::open(test::assets());
    REQUIRE(audio);
    audio->report = [&](const auto& p) { problems.push_back(p); };
    const SoundRef music = audio->load("Audio/farm.mp3");
    REQUIRE(music);
    // At 44.1 frames to the millisecond, 60000 ms make 2646000 frames; the 0.5 rounds to the
    // nearest.
    const auto round = static_cast<std::size_t>(music->length.count() * 44.1 + 0.5);
    audio->play(1, music, -1);
    recorder.waitFor(round + 3 * 44100);
    CHECK(audio->bytesInMemory() == 0);
    // Closes the device before the recording is read.
    audio.reset();
    CHECK(problems.empty());

    const auto heard = recorder.heard();
    REQUIRE(heard.size() > 2 * (round + 44100));
    int loudest = 0, apart = 0;
    for (std::size_t i = 0; i < 44100; ++i) {
        loudest = std::max(loudest, std::abs(int{heard[i]}));
        // A frame is two samples, hence twice the round. The 44100 samples compared are half a
        // second of stereo.
        apart = std::max(apart, std::abs(heard[i] - heard[i + 2 * round]));
    }
    CHECK(loudest > 1000);
    // For a peak of 10000 no sample may be 500 or more apart.
    CHECK(apart < loudest / 20);
}

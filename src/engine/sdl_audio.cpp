/*
 * Puts the channels of SilentAudio on SDL_mixer, while the base keeps the account of what plays.
 * Loading reads the encoded file into a Clip; one longer than 2.5 s is queued for the Worker's
 * thread, a shorter one is decoded in emit when it is played. A long clip that is played before it
 * is ready goes into waiting_, which step looks through. The two threads share the queue, under
 * the Worker's mutex, and the clips' decoded state.
 */
#include "engine/sdl_audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>
#include <vector>

namespace ravoz {

namespace {

constexpr int kRate = 44100, kFrameBytes = 4;  // 16 bits, two sides
constexpr Millis kDecodeAhead = 2500ms;        // longer sounds would hold up a frame
// 40 MiB, at 44100 * 4 = 176,400 bytes a second nearly four minutes of sound.
constexpr std::size_t kBudget = 40 << 20;      // decoded sounds that are kept

}  // namespace

struct SdlAudio::Clip : Sound {
    std::string bytes;
    Entry entry;
    mutable std::mutex mutex;
    mutable std::atomic<std::size_t> size = 0;  // of the decoded sound; 0 until it is ready
    mutable Mix_Chunk* whole = nullptr;  // as decoded
    mutable Mix_Chunk* heard = nullptr;  // the same without the silence that the encoder added
    mutable Millis lastHeard{0};

    ~Clip() override { forget(); }

    void forget() const {
        // heard points into the samples of whole and owns none, so it goes first.
        if (heard) Mix_FreeChunk(heard);
        if (whole) Mix_FreeChunk(whole);
        heard = whole = nullptr;
        size = 0;
    }

    Mix_Chunk* decoded() const {
        const std::scoped_lock lock(mutex);
        if (heard || bytes.empty()) return heard;
        whole = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
        if (!whole) return nullptr;
        // Some decoders leave the encoder's silence out by themselves.
        const auto frames = static_cast<long>(whole->alen / kFrameBytes);
        const long wanted = entry.samples > 0 ? std::min(entry.samples, frames) : frames;
        // With 44100 samples, a delay of 1000 and 45300 decoded frames, 1200 are to spare; that is
        // over 500, so heard begins at frame 1000. With 44100 decoded frames nothing is to spare
        // and it begins at 0.
        const long offset = std::min(frames - wanted, frames - wanted > entry.delay / 2 ? entry.delay : 0);
        heard = Mix_QuickLoad_RAW(whole->abuf + offset * kFrameBytes,
                                  static_cast<Uint32>(wanted * kFrameBytes));
        // Set after heard, because a size above 0 tells the other thread that the clip is ready.
        size = whole->alen;
        return heard;
    }
};

struct SdlAudio::Worker {
    std::mutex mutex;
    std::condition_variable_any wake;
    std::deque<std::weak_ptr<const Clip>> queue;
    std::vector<std::weak_ptr<const Clip>> clips;
    Millis now{0};
    // Declared last, so that the thread starts when the members it uses exist and is joined before
    // they are destroyed.
    std::jthread thread{[this](std::stop_token stop) {
        while (true) {
            std::shared_ptr<const Clip> clip;
            {
                std::unique_lock lock(mutex);
                // After a stop request this tells whether the queue still has entries, so the
                // thread returns once it is empty.
                if (!wake.wait(lock, stop, [this] { return !queue.empty(); })) return;
                clip = queue.front().lock();
                queue.pop_front();
            }
            // Runs without the Worker's mutex, so ahead need not wait for a decoding. A clip that
            // nobody holds any more is passed over.
            if (clip) clip->decoded();
        }
    }};

    void ahead(std::shared_ptr<const Clip> clip) {
        {
            const std::scoped_lock lock(mutex);
            queue.push_back(clip);
        }
        wake.notify_one();
    }

    std::size_t decodedBytes() const {
        std::size_t sum = 0;
        for (const auto& weak : clips)
            if (const auto clip = weak.lock()) sum += clip->size;
        return sum;
    }

    // Gives back what was heard longest ago and is silent now.
    void keepToBudget() {
        std::size_t sum = decodedBytes();
        if (sum <= kBudget) return;
        std::vector<std::shared_ptr<const Clip>> old;
        // Long clips are left out: open queues them just once, so nothing would decode them again.
        for (const auto& weak : clips)
            if (auto clip = weak.lock(); clip && clip->length <= kDecodeAhead) old.push_back(clip);
        std::ranges::sort(old, {}, [](const auto& clip) { return clip->lastHeard; });
        for (const auto& clip : old) {
            if (sum <= kBudget) return;
            // Spares what was started in the last 5 s, among it the clip that emit has just marked
            // with the present time.
            if (clip->size == 0 || now - clip->lastHeard < 2 * kDecodeAhead) continue;
            sum -= clip->size;
            clip->forget();
        }
    }
};

std::unique_ptr<SdlAudio> SdlAudio::open(std::filesystem::path resources,
                                         std::function<void(const std::string&)> report) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
    // Allowing no change of format has SDL convert for the device, so decoded frames have the 4
    // bytes that Clip reckons with.
    if (Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return nullptr;
    }
    return std::unique_ptr<SdlAudio>(new SdlAudio(std::move(resources), std::move(report)));
}

SdlAudio::SdlAudio(std::filesystem::path resources, std::function<void(const std::string&)> report)
    : SilentAudio(std::move(resources), std::move(report)), worker_(std::make_unique<Worker>()) {
    Mix_AllocateChannels(1);
}

SdlAudio::~SdlAudio() {
    // The order counts: the worker is joined so that it holds no clip, and the references are
    // dropped here because the base would release them only after the mixer is closed.
    Mix_HaltChannel(-1);
    worker_.reset();
    waiting_.clear();
    forgetLoaded();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SdlAudio::reserveChannels(int count) {
    SilentAudio::reserveChannels(count);
    // Channel 0 is the short-sound player, hence one more than count. -1 only asks for the present
    // number, and the maximum keeps the mixer from shrinking, which would stop channels.
    Mix_AllocateChannels(std::max(count + 1, Mix_AllocateChannels(-1)));
}

SoundRef SdlAudio::open(const std::string& file, const Entry& entry) {
    std::ifstream in(resources() / file, std::ios::binary);
    auto clip = std::make_shared<Clip>();
    clip->bytes.assign(std::istreambuf_iterator<char>(in), {});
    // A file that cannot be read ends up empty too; null has load report it.
    if (clip->bytes.empty()) return nullptr;
    clip->file = file;
    clip->length = entry.length;
    clip->entry = entry;
    worker_->clips.push_back(clip);
    if (entry.length > kDecodeAhead) worker_->ahead(clip);
    return clip;
}

void SdlAudio::emit(int channel, const SoundRef& sound, int loops) {
    const auto* clip = dynamic_cast<const Clip*>(sound.get());
    if (!clip) return;
    if (channel >= Mix_AllocateChannels(-1)) Mix_AllocateChannels(channel + 1);
    clip->lastHeard = worker_->now;
    if (clip->size == 0 && clip->length > kDecodeAhead) {
        waiting_[channel] = {sound, loops};
        return;
    }
    if (Mix_Chunk* chunk = clip->decoded())
        Mix_PlayChannel(channel, chunk, loops);
    else
        tell("broken sound: " + clip->file);
    worker_->keepToBudget();
}

void SdlAudio::silence(int channel) {
    // Otherwise a long sound stopped before it was decoded could still start later.
    waiting_.erase(channel);
    Mix_HaltChannel(channel);
}

void SdlAudio::level(int channel, double volume) {
    // MIX_MAX_VOLUME is 128, so 0.5 becomes 64.
    if (channel < Mix_AllocateChannels(-1))
        Mix_Volume(channel, static_cast<int>(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME));
}

void SdlAudio::suspend(bool silent) {
    if (silent)
        Mix_Pause(-1);
    else
        Mix_Resume(-1);
}

void SdlAudio::step(Millis now) {
    // Set before the base's step, whose finished short sound may start another; emit takes
    // lastHeard from here.
    worker_->now = now;
    std::erase_if(waiting_, [this](const auto& entry) {
        const auto& [channel, start] = entry;
        const auto* clip = dynamic_cast<const Clip*>(start.sound.get());
        if (clip->size > 0) Mix_PlayChannel(channel, clip->decoded(), start.loops);
        return clip->size > 0;
    });
    SilentAudio::step(now);
}

std::size_t SdlAudio::bytesInMemory() const {
    std::size_t sum = worker_->decodedBytes();
    for (const auto& weak : worker_->clips)
        if (const auto clip = weak.lock()) sum += clip->bytes.size();
    return sum;
}

}  // namespace ravoz

/*
 * Plays sounds through SDL_mixer and chooses by length how each is decoded. Opening a sound makes
 * it Music or a Clip; emitting it starts music as a stream, plays a short or already decoded clip
 * at once, or puts a longer one on the waiting list while a worker decodes it. Each step starts
 * the waiting clips that have become ready. Starting a clip also marks when it was heard and then
 * trims the decoded clips to the budget, so a clip may be decoded many times in its life.
 */
#include "engine/platform/sdl_audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <dlfcn.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

constexpr int kRate = 44100, kFrameBytes = 4;  // 16 bits, two sides
constexpr Millis kAtOnce = 1000ms;             // decoding longer clips would hold up a frame
constexpr Millis kMusic = 20s;                 // what lasts so long is never decoded whole
constexpr std::size_t kBudget = 4 << 20;       // decoded clips that are kept

// Answers whether there is such a file.
bool readAhead(const std::filesystem::path& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    posix_fadvise(file, 0, 0, POSIX_FADV_WILLNEED);
    close(file);
    return true;
}

// Where there is no sound device, ALSA would say so in ten lines of its own.
void ignore(const char*, int, const char*, int, const char*, ...) {}
// The function is looked up by name at run time, so the program needs no link to ALSA and nothing
// happens where it is not loaded.
void hushAlsa() {
    if (void* listen = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))
        reinterpret_cast<int (*)(decltype(&ignore))>(listen)(ignore);
}

}  // namespace

struct SdlAudio::Music : Sound {
    std::filesystem::path path;
};

// Shared between the game's thread and the worker. The mutex guards decoding and forgetting, while
// `ready` is set last, so whoever sees it true also sees the finished chunks.
struct SdlAudio::Clip : Sound {
    std::filesystem::path path;
    Entry entry;
    mutable std::mutex mutex;
    mutable std::atomic<bool> ready = false;  // decoded, or found to be broken
    mutable Mix_Chunk* whole = nullptr;       // as decoded
    mutable Mix_Chunk* heard = nullptr;       // the same without the silence that the encoder added
    mutable Millis lastHeard{0};

    ~Clip() override { forget(); }

    // `heard` only points into the samples of `whole`, so it goes first. The path stays, and the
    // next decoded() reads the file again.
    void forget() const {
        const std::scoped_lock lock(mutex);
        if (heard) Mix_FreeChunk(heard);
        if (whole) Mix_FreeChunk(whole);
        heard = whole = nullptr;
        ready = false;
    }

    // Null when the file is broken.
    Mix_Chunk* decoded() const {
        const std::scoped_lock lock(mutex);
        // Whoever comes while another thread decodes waits at the lock and finds the work done
        // here. A broken file is ready with a null chunk and is not tried again.
        if (ready) return heard;
        whole = Mix_LoadWAV(path.c_str());
        if (whole) {
            // Some decoders leave the encoder's silence out by themselves.
            const auto frames = static_cast<long>(whole->alen / kFrameBytes);
            // With 46000 frames decoded, 44100 wanted and a delay of 1200, 1900 are spare; that is
            // more than 600, so 1200 are skipped. Had the decoder given 44100, nothing would be
            // spare and the offset would be 0. Without a known sample count all frames are kept.
            const long wanted = entry.samples > 0 ? std::min(entry.samples, frames) : frames;
            const long offset =
                std::min(frames - wanted, frames - wanted > entry.delay / 2 ? entry.delay : 0);
            heard = Mix_QuickLoad_RAW(whole->abuf + offset * kFrameBytes,
                                      static_cast<Uint32>(wanted * kFrameBytes));
        }
        ready = true;
        return heard;
    }

    std::size_t bytes() const { return ready && whole ? whole->alen : 0; }
    bool playing() const {
        // A channel may still name its last chunk after it has ended, so it is also asked whether
        // it plays.
        for (int channel = Mix_AllocateChannels(-1) - 1; channel >= 0; --channel)
            if (Mix_Playing(channel) && Mix_GetChunk(channel) == heard) return true;
        return false;
    }
};

std::unique_ptr<SdlAudio> SdlAudio::open(std::filesystem::path resources) {
    hushAlsa();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
    // The last 0 allows no change of format: SDL converts for the device, and decoded frames keep
    // the four bytes that the trimming counts on.
    if (Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return nullptr;
    }
    return std::unique_ptr<SdlAudio>(new SdlAudio(std::move(resources)));
}

SdlAudio::SdlAudio(std::filesystem::path resources) : SilentAudio(std::move(resources)) {
    Mix_AllocateChannels(1);
}

// Playback stops first and the device closes last. The worker, the waiting list and the clips go
// in between, so that chunks are freed while the mixer is still open.
SdlAudio::~SdlAudio() {
    Mix_HaltChannel(-1);
    endMusic();
    worker_.reset();
    waiting_.clear();
    clips_.clear();
    forgetLoaded();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SdlAudio::reserveChannels(int count) {
    SilentAudio::reserveChannels(count);
    // Asking with -1 only tells the present number. The count never shrinks here, since SDL_mixer
    // would stop the channels cut off.
    Mix_AllocateChannels(std::max(count + 1, Mix_AllocateChannels(-1)));
}

SoundRef SdlAudio::open(const std::string& file, const Entry& entry) {
    const std::filesystem::path path = resources() / file;
    if (!readAhead(path)) return nullptr;
    const auto made = [&](auto sound) {
        describe(*sound, file, entry);
        sound->path = path;
        return sound;
    };
    if (entry.length >= kMusic) return made(std::make_shared<Music>());
    const auto clip = made(std::make_shared<Clip>());
    clip->entry = entry;
    // This list keeps each clip until the audio ends, even when nobody else holds it; only its
    // samples come and go.
    return clips_.emplace_back(clip);
}

void SdlAudio::emit(int channel, const SoundRef& sound, int loops) {
    if (const auto* music = dynamic_cast<const Music*>(sound.get()))
        return start(*music, channel, loops);
    const auto clip = std::dynamic_pointer_cast<const Clip>(sound);
    if (!clip) return;
    if (clip->ready || clip->length <= kAtOnce) return start(*clip, channel, loops);
    // A newer sound on the same channel takes the place of the one waiting, and silence() removes
    // it; the worker still finishes decoding, but nothing is played.
    waiting_[channel] = {clip, loops};
    worker_->run<void>([clip] { clip->decoded(); });
}

void SdlAudio::start(const Clip& clip, int channel, int loops) {
    if (channel >= Mix_AllocateChannels(-1)) Mix_AllocateChannels(channel + 1);
    if (Mix_Chunk* chunk = clip.decoded())
        Mix_PlayChannel(channel, chunk, loops);
    else
        tell("broken sound: " + clip.file);
    clip.lastHeard = now_;
    keepToBudget();
}

void SdlAudio::start(const Music& music, int channel, int loops) {
    endMusic();
    music_ = Mix_LoadMUS(music.path.c_str());
    if (!music_) return tell("broken sound: " + music.file);
    musicChannel_ = channel;
    // Comes after musicChannel_ is set, because level() compares with it to find out that the
    // music's volume is meant.
    level(channel, volume(channel));
    // Channels count repeats but music counts plays: 0 loops become 1 play, 2 become 3, and
    // anything negative goes on for ever.
    Mix_PlayMusic(music_, loops < 0 ? -1 : loops + 1);
}

void SdlAudio::endMusic() {
    musicChannel_.reset();
    if (Mix_Music* ended = std::exchange(music_, nullptr)) Mix_FreeMusic(ended);
}

void SdlAudio::silence(int channel) {
    waiting_.erase(channel);
    Mix_HaltChannel(channel);
    if (channel == musicChannel_) endMusic();
}

void SdlAudio::level(int channel, double volume) {
    const int steps = static_cast<int>(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME);
    if (channel < Mix_AllocateChannels(-1)) Mix_Volume(channel, steps);
    if (channel == musicChannel_) Mix_VolumeMusic(steps);
}

void SdlAudio::suspend(bool silent) {
    if (silent) {
        Mix_Pause(-1);
        Mix_PauseMusic();
    } else {
        Mix_Resume(-1);
        Mix_ResumeMusic();
    }
}

void SdlAudio::step(Millis now) {
    // Set before the waiting clips start, as start() stamps them with it.
    now_ = now;
    std::erase_if(waiting_, [this](const auto& entry) {
        const auto& [channel, next] = entry;
        // Broken clips become ready too, so they leave the list and are reported by start().
        if (!next.clip->ready) return false;
        start(*next.clip, channel, next.loops);
        return true;
    });
    SilentAudio::step(now);
}

std::size_t SdlAudio::bytesInMemory() const {
    std::size_t sum = 0;
    for (const auto& clip : clips_) sum += clip->bytes();
    return sum;
}

// Gives back what was heard longest ago and is silent now.
void SdlAudio::keepToBudget() {
    std::size_t sum = bytesInMemory();
    if (sum <= kBudget) return;
    // The longest unheard come first. The order of clips_ means nothing elsewhere, so it may be
    // changed here.
    std::ranges::sort(clips_, {}, [](const auto& clip) { return clip->lastHeard; });
    for (const auto& clip : clips_) {
        const std::size_t bytes = clip->bytes();
        if (bytes == 0 || clip->playing()) continue;
        clip->forget();
        sum -= bytes;
        if (sum <= kBudget) return;
    }
}

}  // namespace ravoz

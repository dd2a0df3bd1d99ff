/*
 * Plays tunes with fluidsynth and turns them into clips. musicOrders lists the scores, and an
 * order's make reads its score and hands it to finish. There each part gets a synthesizer of its
 * own: its notes become events sorted by sample, and the stretches between the events are rendered
 * one after the other. The parts are then brought to their volumes, added up, filtered and set to
 * the final loudness. A tune that loops comes out exactly as long as its bars, so that its end
 * runs into its start.
 */
#include "../order.h"
#include "tune.h"

#include <fluidsynth.h>
#include <algorithm>
#include <cmath>
#include <fstream>
#include <memory>
#include <mutex>
#include <random>
#include <stdexcept>

namespace sounds {

namespace {

constexpr auto instruments = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

// A musician: fluidsynth with one instrument.
class Player {
public:
    // Drums go to channel 9, which is MIDI's percussion channel when counted from 0; other
    // instruments use channel 0.
    explicit Player(const Part& part)
        : settings_(new_fluid_settings(), delete_fluid_settings),
          channel_(part.instrument == 128 ? 9 : 0) {
        fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
        fluid_set_log_function(FLUID_INFO, nullptr, nullptr);
        fluid_settings_setnum(settings_.get(), "synth.sample-rate", rate);
        fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
        // Only the samples of the preset selected below are loaded, not the whole sound font.
        fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1);
        {
            // The first one prepares tables for them all, which no other may read half-done.
            static std::mutex preparing;
            const std::scoped_lock lock(preparing);
            synth_.reset(new_fluid_synth(settings_.get()));
        }
        fluid_synth_set_reverb_group_roomsize(synth_.get(), -1, 0.45);
        fluid_synth_set_reverb_group_damp(synth_.get(), -1, 0.4);
        fluid_synth_set_reverb_group_level(synth_.get(), -1, 0.5);
        const int font = fluid_synth_sfload(synth_.get(), instruments, 1);
        if (font < 0)
            throw std::runtime_error(
                "the instruments are missing: install musescore-general-soundfont-small");
        const bool drums = part.instrument == 128;
        // Percussion kits lie in bank 128 of a sound font, so 128 is a bank here and the program
        // is 0.
        fluid_synth_program_select(synth_.get(), channel_, font, drums ? 128 : 0,
                                   drums ? 0 : part.instrument);
        // Controller 10 is the place between left and right, 91 the share of reverb. Both go from
        // 0 to 127, so a side of 50 becomes 63.
        fluid_synth_cc(synth_.get(), channel_, 10, static_cast<int>(part.side * 1.27));
        fluid_synth_cc(synth_.get(), channel_, 91, static_cast<int>(part.room * 1.27));
    }

    void start(const Note& n) { fluid_synth_noteon(synth_.get(), channel_, n.key, n.strength); }
    void end(const Note& n) { fluid_synth_noteoff(synth_.get(), channel_, n.key); }
    // Rendering also moves the synth's time on, so the clip's length tells perform how far the
    // synth has come.
    void play(std::size_t samples, Clip& to) {
        Samples left(samples), right(samples);
        fluid_synth_write_float(synth_.get(), static_cast<int>(samples), left.data(), 0, 1,
                                right.data(), 0, 1);
        to.channels[0].insert(to.channels[0].end(), left.begin(), left.end());
        to.channels[1].insert(to.channels[1].end(), right.begin(), right.end());
    }

private:
    // Declared before the synth and so destroyed after it, as the synth needs its settings until
    // it is gone.
    std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings_;
    std::unique_ptr<fluid_synth_t, void (*)(fluid_synth_t*)> synth_{nullptr, delete_fluid_synth};
    int channel_;
};

Clip perform(const Tune& tune, const Part& part, unsigned seed) {
    struct Event {
        std::size_t sample;
        bool on;
        Note note;
    };
    const double beat = 60 / tune.tempo * rate;
    const auto length = static_cast<std::size_t>(std::lround(beat * 4 * tune.bars));
    // A tune that loops is played twice, and a little more: the second time the ends of the first
    // are still ringing, as they will in the loop.
    const std::size_t rounds = tune.loops ? 3 : 1;
    // Moves the middle of each beat to `swing` and stretches both halves evenly. With 0.6, beat
    // 2.5 becomes 2.6 and 2.25 becomes 2.3; with 0.5 nothing moves.
    const auto swung = [&](double at) {
        const double whole = std::floor(at), rest = at - whole;
        return whole + (rest < 0.5 ? rest * 2 * tune.swing
                                   : tune.swing + (rest - 0.5) * 2 * (1 - tune.swing));
    };
    std::vector<Event> events;
    // The seed is the part's number: parts do not waver together, and the same score is played the
    // same way again.
    std::mt19937 random(seed);
    std::normal_distribution<double> loose;
    for (const Note& n : part.notes) {
        // Nobody plays like a clock.
        const double late = std::max(0.0, n.late + 4 + 3 * loose(random)) * rate / 1000;
        Note played = n;
        // Strength must not fall to 0, because MIDI takes a note-on of strength 0 for the note's
        // end.
        played.strength = std::clamp(n.strength + static_cast<int>(4 * loose(random)), 1, 127);
        const auto on = static_cast<std::size_t>(swung(n.start) * beat + late);
        const auto off = static_cast<std::size_t>(swung(n.start + n.length) * beat + late);
        for (std::size_t round = 0; round < rounds; ++round) {
            events.push_back({on + round * length, true, played});
            // A note lasts at least 1000 samples, so its end never comes before its start.
            events.push_back({std::max(off, on + 1000) + round * length, false, played});
        }
    }
    // At the same sample, ends come before starts. Otherwise a key that is struck again at once
    // would be silenced by the end of its earlier note.
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) {
        return a.sample != b.sample ? a.sample < b.sample : a.on < b.on;
    });

    Player player(part);
    const std::size_t blend = samplesIn(40);
    // A loop needs two full rounds and the 40 ms that are blended; other tunes get 2.5 seconds to
    // ring out.
    const std::size_t end = tune.loops ? 2 * length + blend : length + samplesIn(2500);
    Clip clip{{{}, {}}};
    for (const Event& e : events) {
        if (e.sample >= end) break;
        if (e.sample > clip.length()) player.play(e.sample - clip.length(), clip);
        if (e.on)
            player.start(e.note);
        else
            player.end(e.note);
    }
    player.play(end - clip.length(), clip);

    if (tune.loops)
        for (Samples& c : clip.channels) {
            // The start sounds as it does after the end.
            for (std::size_t i = 0; i < blend; ++i) {
                const double w = static_cast<double>(i) / static_cast<double>(blend);
                // At i = 0 this is only the third round's start, which follows straight on the
                // second round's end. Over the blend it turns into the second round, which is what
                // is kept.
                c[length + i] = static_cast<float>(w * c[length + i] + (1 - w) * c[2 * length + i]);
            }
            c.assign(c.begin() + static_cast<std::ptrdiff_t>(length),
                     c.begin() + static_cast<std::ptrdiff_t>(2 * length));
        }
    return clip;
}

// All parts together, each as loud as the score says, whatever its instrument is by nature.
Clip perform(const Tune& tune) {
    Clip all;
    for (std::size_t p = 0; p < tune.parts.size(); ++p) {
        Clip one = perform(tune, tune.parts[p], static_cast<unsigned>(p));
        // A part measured at -40 with volume 0 is raised by 10 decibels. The -30 is just a common
        // level for adding up, since finish sets the loudness of the whole.
        scale(one, fromDecibels(-30 + tune.parts[p].volume - loudness(one)));
        if (all.channels.empty()) {
            all = std::move(one);
            continue;
        }
        // The length depends on the tune alone and not on the part, so all clips have the same
        // number of samples.
        for (std::size_t c = 0; c < 2; ++c)
            for (std::size_t i = 0; i < all.length(); ++i) all.channels[c][i] += one.channels[c][i];
    }
    return all;
}

// A filter must ring on over the seam as well: it hears the loop's end before its start.
void applyRound(Filter filter, Samples& samples, bool loops) {
    // What this first pass returns is dropped; it only brings the filter into the state it has at
    // the loop's end. The samples must last at least 200 ms.
    if (loops)
        for (std::size_t i = samples.size() - samplesIn(200); i < samples.size(); ++i)
            filter(samples[i]);
    for (float& s : samples) s = static_cast<float>(filter(s));
}

Clip finish(const Tune& tune, double most) {
    Clip clip = perform(tune);
    for (Samples& c : clip.channels) {
        applyRound(Filter::highPass(45), c, tune.loops);
        if (tune.thin > 0) applyRound(Filter::bell(1400, 0.5, -tune.thin), c, tune.loops);
        if (!tune.loops) {
            c.resize(std::min(c.size(), samplesIn(most)));
            fadeOut(c, 700);
        }
    }
    // Comes last, so that no filter, cut or fade changes the loudness after it is set.
    setLoudness(clip, voiceLoudness + tune.level);
    return clip;
}

}  // namespace

std::vector<Order> musicOrders(const std::filesystem::path& recipes) {
    std::vector<Order> orders;
    for (const auto& entry : std::filesystem::directory_iterator(recipes / "music")) {
        const auto file = entry.path();
        if (file.extension() != ".tune") continue;
        std::ifstream in(file);
        Order order{file.stem(), {std::istreambuf_iterator<char>(in), {}}};
        order.make = [file] {
            const Tune tune = readTune(file);
            // A bar of four beats lasts 240000 / tempo ms: 8 bars at tempo 100 are 19200 ms, and
            // 500 more let the last notes ring.
            return finish(tune, 1000 * 240.0 * tune.bars / tune.tempo + 500);
        };
        orders.push_back(std::move(order));
    }
    return orders;
}

}  // namespace sounds

/*
 * Turns a line of phones into sound in three stages. speak lets the HTS engine work out durations,
 * tone colour and melody, gathers them into one SpeechFrame for each engine frame, has intone
 * rewrite the pitches, and hands the whole line to vocode. Only then are the kept words cut out,
 * so that they still carry the influence of their neighbours. The engine keeps its state between
 * calls, so speak first clears what the previous line left there.
 */
#include "voice.h"

#include "vocoder.h"

#include <HTS_engine.h>
#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>
#include <stdexcept>

namespace sounds {

struct Voice::Model {
    HTS_Engine engine;
};

Voice::Voice() : model_(std::make_unique<Model>()) {
    HTS_Engine_initialize(&model_->engine);
    std::string file =
        "/usr/share/festival/voices/us/cmu_us_slt_arctic_hts/hts/cmu_us_slt_arctic_hts.htsvoice";
    char* files[] = {file.data()};
    if (!HTS_Engine_load(&model_->engine, files, 1))
        throw std::runtime_error("the voice is missing: install festvox-us-slt-hts");
}

Voice::~Voice() {
    HTS_Engine_refresh(&model_->engine);  // frees the last line; clear alone does not
    HTS_Engine_clear(&model_->engine);
}

namespace {

constexpr double usualPitch = 178;  // of the model, in Hz

// Measured from 1 Hz: doubling the pitch adds 12, and exp2(x / 12) leads back to hertz.
double halfTones(double hertz) { return 12 * std::log2(hertz); }

// Bends the melody as the manner asks. `lastStress` is the frame where the ending may begin.
void intone(std::vector<SpeechFrame>& frames, std::size_t begin, std::size_t end,
            std::size_t lastStress, const Manner& manner) {
    double sum = 0;
    int voiced = 0;
    for (std::size_t i = begin; i < end; ++i)
        if (frames[i].pitch > 0) sum += halfTones(frames[i].pitch), ++voiced;
    // From here on at least one frame of the range is voiced, so neither sum / voiced nor last /
    // count divides by zero.
    if (!voiced) return;
    // An average of half tones, not of hertz. A quarter of its distance from the usual pitch
    // survives below: 2 above becomes 0.5 above, before manner.pitch is added.
    const double middle = sum / voiced;

    // Clips are joined in any order: all are said around nearly the same pitch.
    const double centre =
        halfTones(usualPitch) + 0.25 * (middle - halfTones(usualPitch)) + manner.pitch;

    double bend = 0;
    // A question rises from its last stressed syllable on; a level word is straightened as a whole.
    const bool question = manner.ending.value_or(0) > 2;
    if (manner.ending) {
        double last = 0;
        int count = 0;
        for (std::size_t i = end; i-- > begin && count < 10;)
            if (frames[i].pitch > 0) last += halfTones(frames[i].pitch), ++count;
        // What the last voiced frames still lack: with an ending of 4, a last stretch 3 below the
        // middle and a liveliness of 1, the bend is 7.
        bend = *manner.ending - (last / count - middle) * manner.liveliness;
    }
    const auto bendFrom = static_cast<double>(question ? lastStress : begin);
    // The full bend is reached six frames before the end; the floor of 1 keeps a very short
    // stretch from dividing by zero or less.
    const double bendOver = std::max(1.0, static_cast<double>(end) - 6 - bendFrom);
    for (std::size_t i = 0; i < frames.size(); ++i) {
        if (frames[i].pitch <= 0) continue;
        const double part = std::clamp((static_cast<double>(i) - bendFrom) / bendOver, 0.0, 1.0);
        // A question adds nothing before the stress, then swells to the whole bend. Otherwise the
        // line tilts from -bend to +bend, with nothing added halfway.
        const double tone = (halfTones(frames[i].pitch) - middle) * manner.liveliness +
                            bend * (question ? 0.5 - 0.5 * std::cos(pi * part) : 2 * part - 1);
        frames[i].pitch = std::exp2((centre + tone) / 12);
    }
}

}  // namespace

Samples Voice::speak(const Line& line, const Manner& manner) {
    HTS_Engine& engine = model_->engine;
    std::vector<std::string> contexts;
    for (const Phone& p : line.phones) contexts.push_back(p.context);
    // Filled only when contexts has stopped growing: a growing vector moves its strings and would
    // leave these pointers dangling.
    std::vector<char*> lines;
    for (std::string& c : contexts) lines.push_back(c.data());

    HTS_Engine_refresh(&engine);
    HTS_Engine_set_speed(&engine, manner.speed);
    if (!HTS_Engine_generate_state_sequence_from_strings(&engine, lines.data(), lines.size()) ||
        !HTS_Engine_generate_parameter_sequence(&engine))
        throw std::runtime_error("the voice cannot say this");

    // Where each phone begins, in frames.
    std::vector<std::size_t> starts{0};
    const std::size_t states = HTS_Engine_get_nstate(&engine);
    for (std::size_t p = 0; p < lines.size(); ++p) {
        std::size_t frames = 0;
        for (std::size_t s = 0; s < states; ++s)
            frames += HTS_Engine_get_state_duration(&engine, p * states + s);
        starts.push_back(starts.back() + frames);
    }

    static const std::set<std::string> hissing{"z", "zh", "v", "dh", "jh"};
    std::vector<SpeechFrame> frames(starts.back());
    const HTS_PStream& colour = engine.pss.pstream[0];
    const HTS_PStream& melody = engine.pss.pstream[1];
    std::size_t begin = frames.size(), end = 0, lastStress = 0;
    // The melody has rows for voiced frames only, so `voiced` counts on through all phones, kept
    // or not.
    for (std::size_t p = 0, voiced = 0; p < lines.size(); ++p) {
        const Phone& phone = line.phones[p];
        if (phone.word >= line.first && phone.word <= line.last && phone.word > 0) {
            begin = std::min(begin, starts[p]);
            end = starts[p + 1];
            // Only the first phone of a stressed run counts, so that a rise starts with the
            // syllable and not at its last sound.
            if (phone.stressed && (p == 0 || !line.phones[p - 1].stressed)) lastStress = starts[p];
        }
        for (std::size_t i = starts[p]; i < starts[p + 1]; ++i) {
            std::copy_n(colour.par[i], frames[i].colour.size(), frames[i].colour.begin());
            if (melody.msd_flag[i]) frames[i].pitch = std::exp(melody.par[voiced++][0]);
            frames[i].breath = hissing.contains(phone.name) ? 1 : 0;
        }
    }
    intone(frames, begin, end, std::clamp(lastStress, begin, end), manner);

    Samples all = vocode(frames, manner.size, manner.growl);
    const double perFrame = SpeechFrame::seconds * rate;
    const auto from = static_cast<std::ptrdiff_t>(static_cast<double>(begin) * perFrame);
    // A last sound may ring on, unless another word of the sentence follows.
    const bool followed = line.last < line.phones[line.phones.size() - 2].word;
    const auto to = static_cast<std::ptrdiff_t>(
        std::min(static_cast<double>(end + (followed ? 0 : 10)) * perFrame,
                 static_cast<double>(all.size())));
    return Samples(all.begin() + from, all.begin() + to);
}

}  // namespace sounds

/*
 * Makes the samples of one layer from its settings. play picks a maker by the layer's kind, and
 * each maker returns raw sound whose level does not matter yet. play then sends it through the
 * optional filters, evens out its peak, lays volume, decay and tremble over it and fades the ends.
 * Settings stay text until a maker asks for them through number, curve or notes, so a bad value
 * shows up when the sound is made, not when the recipe is read.
 */
#include "layer.h"

#include "../hiss.h"
#include "../notes.h"
#include "../recording.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace sounds {

// Straight lines between the points. For 400>900>600 at 0.75 the place is 1.5, so the value lies
// halfway from 900 to 600: 750.
double Curve::at(double part) const {
    const double place = std::clamp(part, 0.0, 1.0) * static_cast<double>(points_.size() - 1);
    const auto i = static_cast<std::size_t>(place);
    // At part 1 the place is the last point itself; the min keeps the index inside the list.
    const double next = points_[std::min(i + 1, points_.size() - 1)];
    return points_[i] + (place - static_cast<double>(i)) * (next - points_[i]);
}

// Equal steps in time multiply by equal ratios: 400>900 is at 400 * 2.25^0.5 = 600 halfway, where
// at gives 650. The points must be above zero, as they are divided by each other.
double Curve::glide(double part) const {
    const double place = std::clamp(part, 0.0, 1.0) * static_cast<double>(points_.size() - 1);
    const auto i = static_cast<std::size_t>(place);
    const double next = points_[std::min(i + 1, points_.size() - 1)];
    return points_[i] * std::pow(next / points_[i], place - static_cast<double>(i));
}

std::string Layer::text(const std::string& key) const {
    const auto found = settings.find(key);
    return found == settings.end() ? "" : found->second;
}

// The default stands in only for a missing key. A value that does not begin with a number makes
// std::stod throw, while letters after the number are ignored: "80ms" reads as 80.
double Layer::number(const std::string& key, double otherwise) const {
    return has(key) ? std::stod(text(key)) : otherwise;
}

Curve Layer::curve(const std::string& key, double otherwise) const {
    if (!has(key)) return Curve({otherwise});
    std::vector<double> points;
    std::istringstream in(text(key));
    for (std::string point; std::getline(in, point, '>');) points.push_back(std::stod(point));
    return Curve(points);
}

// Reads notes parted by commas, each a letter, perhaps a sign, and one digit for the octave. The
// formula sets A4 at 440 Hz: nine half tones above C in octave 4 make the exponent zero. C5 has
// the exponent -9/12 + 1, which gives 523.3 Hz.
std::vector<double> Layer::notes(const std::string& key) const {
    std::vector<double> hertz;
    std::istringstream in(text(key));
    for (std::string note; std::getline(in, note, ',');) {
        const auto step = note.size() < 2 ? std::nullopt : aboveC(note.front());
        if (!step) throw std::runtime_error("\"" + note + "\" is not a note");
        const double sharp = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
        const int octave = note.back() - '0';
        hertz.push_back(440 * std::exp2((*step + sharp - 9) / 12 + octave - 4));
    }
    return hertz;
}

// A "say" names its line without the ending, while "of" must carry the whole file name.
std::filesystem::path Layer::recording() const {
    return kind == "say" ? recipes / "voices" / (text("line") + ".mp3")
                         : recipes / "recordings" / text("of");
}

namespace {

double seconds(std::size_t sample) { return static_cast<double>(sample) / rate; }

// A voice, a spring, a whistle: a tone with as many overtones as "bright" says.
Samples tone(const Layer& layer, double ratio) {
    Samples out(samplesIn(layer.number("for", 200)));
    const Curve hertz = layer.curve("hz", 440), bright = layer.curve("bright", 0);
    const Curve wobble = layer.curve("wobble", 0);      // half tones up and down
    const double wobbles = layer.number("wobbles", 6);  // a second
    const bool hollow = layer.has("hollow");  // every other overtone, as in a whistle or reed
    // The phase is summed sample by sample, so a gliding or wobbling pitch bends without jumps in
    // the wave.
    double phase = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double part = static_cast<double>(i) / static_cast<double>(out.size());
        const double f = hertz.glide(part) * ratio *
                         std::exp2(wobble.at(part) / 12 * std::sin(2 * pi * wobbles * seconds(i)));
        phase += 2 * pi * f / rate;
        const double b = bright.at(part);
        double sum = 0, level = 1;
        // Stops below half the sample rate, above which overtones would fold back as false tones,
        // or once they are too soft to matter. With "bright" 0.5 the ninth has level 0.0039 and
        // the tenth 0.00195, so nine remain if the pitch leaves room. A "hollow" tone skips the
        // even ones, but the level still falls past them.
        for (int n = 1; n * f < 15000 && level > 0.002; ++n, level *= b)
            if (n % 2 || !hollow) sum += level * std::sin(n * phase);
        out[i] = static_cast<float>(sum);
    }
    return out;
}

// Air, water, leaves: noise around a pitch. With "grains" it falls into that many ticks a second.
Samples noise(const Layer& layer, double ratio, Random& random) {
    Samples out(samplesIn(layer.number("for", 200)));
    const Curve hertz = layer.curve("hz", 2000), grains = layer.curve("grains", 0);
    const double sharp = layer.number("sharp", 0.7);
    std::normal_distribution<double> white;
    std::uniform_real_distribution<double> chance;
    // Two equal filters in a row narrow the band. The ratio is absent here, but the retune at
    // sample 0 brings it in before anything sounds.
    Filter first = Filter::bandPass(hertz.glide(0), sharp), second = first;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double part = static_cast<double>(i) / static_cast<double>(out.size());
        // The curve is followed every 32 samples, about 0.7 ms, which spares working out a filter
        // for each sample.
        if (i % 32 == 0) {
            const Filter now = Filter::bandPass(hertz.glide(part) * ratio, sharp);
            first.retune(now);
            second.retune(now);
        }
        double in = white(random);
        // The chance is per sample: 441 grains a second give 441 / 44100 = 0.01. The ticks are 12
        // times as strong because most of the noise between them is gone.
        if (layer.has("grains")) in = chance(random) < grains.at(part) / rate ? 12 * in : 0;
        out[i] = static_cast<float>(second(first(in)));
    }
    return out;
}

// Bars, bells and blocks: each rings in a few tones of its own, the high ones shorter.
struct Overtone {
    double ratio, level, ring;  // seconds until it is gone, at middle C
};
const std::map<std::string, std::vector<Overtone>> materials{
    {"marimba", {{1, 1, 0.9}, {3.95, 0.22, 0.22}, {9.6, 0.06, 0.07}}},
    {"xylophone", {{1, 1, 0.6}, {3, 0.45, 0.3}, {6.1, 0.2, 0.14}, {10.2, 0.07, 0.07}}},
    {"bells", {{1, 1, 4}, {2.76, 0.35, 1.8}, {5.4, 0.18, 0.9}, {8.93, 0.06, 0.4}}},
    {"jingle",
     {{1, 0.7, 1.2}, {1.42, 0.6, 1}, {2.11, 0.8, 0.8}, {2.93, 0.5, 0.6}, {3.8, 0.3, 0.4}}},
    {"wood", {{1, 1, 0.12}, {2.62, 0.4, 0.06}, {4.3, 0.2, 0.04}}},
};

// Adds up the notes, each begun "apart" ms after the last, so earlier ones ring on under later
// ones; a note that would begin after "for" is not heard. A marimba's lowest tone lasts 0.9 s at
// 262 Hz and 0.9 * sqrt(262 / 524) = 0.64 s an octave higher.
Samples struck(const Layer& layer, double ratio) {
    const auto material = materials.find(layer.text("of"));
    if (material == materials.end())
        throw std::runtime_error("nothing is made of \"" + layer.text("of") + "\"");
    const std::vector<double> notes = layer.notes("notes");
    const double apart = layer.number("apart", 80), ring = layer.number("ring", 1);
    Samples out(samplesIn(layer.number("for", 600)));
    for (std::size_t n = 0; n < notes.size(); ++n) {
        const std::size_t begin = samplesIn(apart * static_cast<double>(n));
        for (const Overtone& o : material->second) {
            const double f = notes[n] * ratio * o.ratio;
            if (f > 16000) continue;
            // High bars ring shorter; 6.9 is the way down to a thousandth.
            const double fall = 6.9 / (o.ring * ring * std::sqrt(262 / (notes[n] * ratio)));
            for (std::size_t i = begin; i < out.size(); ++i) {
                const double t = seconds(i - begin);
                // Swells over the first 1.5 ms, so that a stroke does not start with a click.
                const double touch = std::min(1.0, t / 0.0015);
                out[i] += static_cast<float>(o.level * touch * std::exp(-fall * t) *
                                             std::sin(2 * pi * f * t));
            }
        }
    }
    return out;
}

// A recording, or a piece of it.
Samples recording(const Layer& layer, double ratio) {
    // "pitch" is in half tones on top of the caller's ratio. softenHiss must get this same
    // product, since its limits move with the pitch of the recording.
    ratio *= std::exp2(layer.number("pitch", 0) / 12);
    Samples out =
        readRecording(layer.recording(), ratio, layer.number("from", 0), layer.number("for", 1e6));
    apply(Filter::highPass(90), out);
    if (layer.kind == "say") softenHiss(out, ratio);
    return out;
}

}  // namespace

Samples play(const Layer& layer, double ratio, Random& random) {
    Samples out;
    if (layer.kind == "tone")
        out = tone(layer, ratio);
    else if (layer.kind == "noise")
        out = noise(layer, ratio, random);
    else if (layer.kind == "struck")
        out = struck(layer, ratio);
    else if (layer.kind == "say" || layer.kind == "recording")
        out = recording(layer, ratio);
    else
        throw std::runtime_error("there is no layer \"" + layer.kind + "\"");

    if (layer.has("through")) {
        // A resonance that moves: the mouth of a spring, the body of a drum.
        const Curve place = layer.curve("through", 1000);
        const double sharp = layer.number("resonance", 3);
        Filter filter = Filter::bandPass(place.glide(0), sharp);
        for (std::size_t i = 0; i < out.size(); ++i) {
            if (i % 32 == 0)
                filter.retune(Filter::bandPass(
                    place.glide(static_cast<double>(i) / static_cast<double>(out.size())), sharp));
            // A little of the unfiltered sound stays, so that what lies outside the band does not
            // vanish.
            out[i] = static_cast<float>(0.15 * out[i] + filter(out[i]));
        }
    }
    if (layer.has("below")) {
        // The same low pass twice makes the slope twice as steep.
        apply(Filter::lowPass(layer.number("below", 0)), out);
        apply(Filter::lowPass(layer.number("below", 0)), out);
    }
    // The course of its loudness, over what the layer is by nature.
    const Curve volume = layer.curve("volume", 0);
    // "decay" is the time in ms down to a thousandth: 90 gives 6900 / 90 = 76.7 a second, and
    // exp(-76.7 * 0.09) is about 0.001.
    const double fall = layer.has("decay") ? 6900 / layer.number("decay", 0) : 0;
    const double tremble = layer.number("tremble", 0), trembles = layer.number("trembles", 20);
    // Layers of one kind are equally loud before their "volume", whatever their filters took away.
    double sum = 0;
    for (const float s : out) sum = std::max(sum, static_cast<double>(std::abs(s)));
    // Brings the highest peak to 0.5, so a peak of 0.2 is raised 2.5 times. A silent layer gets 0
    // in place of a division by zero.
    const double even = sum > 0 ? 0.5 / sum : 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double part = static_cast<double>(i) / static_cast<double>(out.size());
        // Swings between 1 - tremble and 1, starting at the low end: "tremble" 0.4 moves from 0.6
        // to 1 and back.
        const double shake = 1 - tremble * (0.5 + 0.5 * std::cos(2 * pi * trembles * seconds(i)));
        out[i] *= static_cast<float>(even * fromDecibels(volume.at(part)) * shake *
                                     std::exp(-fall * seconds(i)));
    }
    // The fades come last, so the ends reach silence whatever the volume curve says there.
    fadeIn(out, layer.number("attack", 1));
    fadeOut(out, layer.number("release", 8));
    return out;
}

}  // namespace sounds

/*
 * Turns speech frames into sound, pulse by pulse. For each pulse, vocode takes pitch and colour
 * from between two frames, mixes a click with noise, shapes the mix in the spectrum and adds the
 * result to the output at the pulse's moment. Sounds overlap there when the next pulse begins
 * before 2048 samples have passed. Table keeps the cosines and sines for one head size, and each
 * thread makes them anew only when the size changes.
 */
#include "vocoder.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace sounds {

namespace {

constexpr double warp = 0.45;        // of the model
constexpr double modelRate = 32000;  // the model knows nothing above half of it
constexpr std::size_t span = 2048;   // of one pulse's sound
constexpr std::size_t ahead = 128;   // a filtered pulse begins to sound before its own moment
constexpr std::size_t order = std::tuple_size_v<decltype(SpeechFrame::colour)>;

// Cosines and sines of the warped frequencies, for each bin that the model knows.
struct Table {
    double size;
    // Declared before the vectors, since it gives them their length.
    std::size_t bins;
    std::vector<std::array<float, order>> cosine, sine;
    std::vector<double> hertz, fade;

    // A bin reads the model at its own frequency times `head`: with 2, the bin at 1000 Hz takes
    // what the model has at 2000, so all resonances move down. The bins end where the model does,
    // at 16000 / head, or at 20000 Hz.
    explicit Table(double head)
        : size(head),
          bins(static_cast<std::size_t>(std::min(modelRate / 2 / head, 20000.0) / rate * span)),
          cosine(bins),
          sine(bins),
          hertz(bins),
          fade(bins) {
        for (std::size_t k = 0; k < bins; ++k) {
            hertz[k] = static_cast<double>(k) * rate / span;
            const double w = 2 * pi * hertz[k] * head / modelRate;
            // The warped scale leaves 0 and pi in place and spreads the low frequencies, near 0 by
            // about 2.6 times, so the coefficients describe those more finely.
            const double warped = w + 2 * std::atan(warp * std::sin(w) / (1 - warp * std::cos(w)));
            for (std::size_t m = 0; m < order; ++m) {
                cosine[k][m] = static_cast<float>(std::cos(static_cast<double>(m) * warped));
                sine[k][m] = static_cast<float>(std::sin(static_cast<double>(m) * warped));
            }
            // Fades over the model's last 1000 Hz instead of breaking off: at 15500 Hz of the
            // model it is 0.5.
            fade[k] = std::clamp((modelRate / 2 - hertz[k] * head) / 1000, 0.0, 1.0);
        }
    }
};

// The part of the energy at this frequency that is breath, in a voiced sound. Real voices are
// clear at the bottom and mostly breath above 6 kHz.
double breathAt(double hertz, double breath) {
    const double clear = 0.005 + 0.75 / (1 + std::exp(-(hertz - 5200) / 900));
    const double hissing = 0.02 + 0.93 / (1 + std::exp(-(hertz - 2200) / 500));
    // 0 gives the clear curve, 1 the hissing one. Both stay between 0 and 1, so the square roots
    // of the share and of its rest exist in vocode.
    return clear + (hissing - clear) * breath;
}

}  // namespace

Samples vocode(const std::vector<SpeechFrame>& frames, double size, double growl) {
    static thread_local Table table(1);
    if (table.size != size) table = Table(size);
    // The same frames get the same noise each time.
    std::mt19937 random(static_cast<unsigned>(frames.size()));
    std::normal_distribution<double> noise;

    const double length = static_cast<double>(frames.size()) * SpeechFrame::seconds;
    Samples out(static_cast<std::size_t>(length * rate) + span + ahead);
    std::vector<std::complex<double>> spectrum(span), breath(span);

    bool second = false;
    for (double time = 0; time < length; second = !second) {
        const double at = time / SpeechFrame::seconds;
        const auto i = std::min(static_cast<std::size_t>(at), frames.size() - 1);
        const SpeechFrame& now = frames[i];
        const SpeechFrame& next = frames[std::min(i + 1, frames.size() - 1)];
        const double part = at - static_cast<double>(i);
        const bool voiced = now.pitch > 0;
        double pitch = now.pitch;
        // Glides only between two voiced frames; towards an unvoiced one, whose pitch is not above
        // 0, it would sink.
        if (voiced && next.pitch > 0) pitch += part * (next.pitch - pitch);
        double period = voiced ? 1 / pitch : SpeechFrame::seconds;
        // Growl makes periods short and long in turn: at 1, a period of 10 ms becomes 8.8 and then
        // 11.2, with a little chance on top.
        if (voiced) period *= 1 + growl * (second ? 0.12 : -0.12) + growl * 0.05 * noise(random);

        std::array<float, order> colour;
        for (std::size_t m = 0; m < order; ++m)
            colour[m] = static_cast<float>(now.colour[m] + part * (next.colour[m] - now.colour[m]));

        const double start = time * rate;
        const auto first = static_cast<std::size_t>(start);
        // Counted between whole samples, so the noise of one pulse ends just where the next
        // begins.
        const auto count = static_cast<std::size_t>((time + period) * rate) - first;
        // Breath is strongest just after the vocal folds close, so that it belongs to the voice.
        std::fill(breath.begin(), breath.end(), 0.0);
        for (std::size_t n = 0; n < std::min(count, span); ++n) {
            const double shape = voiced ? 1 + 0.6 * std::cos(2 * pi * static_cast<double>(n) /
                                                             static_cast<double>(count))
                                        : 1;
            // The noise starts `ahead` samples in, where the click lies too; what passes the end
            // wraps round.
            breath[(n + ahead) % span] = noise(random) * shape;
        }
        fourier(breath);

        // A click of height 10 has the energy of 100 samples of noise. Growing with the root of
        // the period, it keeps the loudness even when the pitch changes.
        const double pulse = std::sqrt(period * rate) * (second ? 1 - 0.6 * growl : 1);
        // Keeps the fraction of a sample that `first` drops. The click is delayed by it through
        // its phase, so the pitch does not snap to whole samples.
        const double late = static_cast<double>(ahead) + start - static_cast<double>(first);
        std::fill(spectrum.begin(), spectrum.end(), 0.0);
        // Bin 0 stays empty, so no pulse adds a constant offset.
        for (std::size_t k = 1; k < table.bins; ++k) {
            // The same coefficients give the logarithm of the amplitude by their cosines and the
            // phase by their sines.
            float level = 0, turn = 0;
            for (std::size_t m = 0; m < order; ++m) {
                level += colour[m] * table.cosine[k][m];
                turn -= colour[m] * table.sine[k][m];
            }
            const auto mouth = std::polar(std::exp(static_cast<double>(level)) * table.fade[k],
                                          static_cast<double>(turn));
            std::complex<double> source = breath[k];
            if (voiced) {
                const double b = breathAt(table.hertz[k], now.breath);
                // Energies add up, not amplitudes: the roots of b and 1 - b keep the sum the same
                // for any share of breath.
                source = source * std::sqrt(b) +
                         std::polar(pulse * std::sqrt(1 - b),
                                    -2 * pi * static_cast<double>(k) * late / span);
            }
            spectrum[k] = mouth * source;
            // The mirrored half makes the result of the inverse transform real.
            spectrum[span - k] = std::conj(spectrum[k]);
        }
        fourier(spectrum, true);
        for (std::size_t n = 0; n < span && first + n < out.size(); ++n)
            out[first + n] += static_cast<float>(spectrum[n].real());
        time += period;
    }
    // Every pulse was put in `ahead` samples late to leave room for its beginning; cutting them
    // here sets the time right again.
    out.erase(out.begin(), out.begin() + ahead);
    return out;
}

}  // namespace sounds

/*
 * Tools for working on sampled sound: a Fourier transform, filters with two poles and two zeros,
 * loudness, and the trimming and fading of clips. Each filter maker turns a frequency into
 * coefficients through Angle and make, and apply then runs it over the samples in place.
 * setLoudness builds on the others, repeating measure, scale and round until the level fits.
 */
#include "audio.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace sounds {

// Works in place, and the length must be a power of two. The inverse divides by n, so forward and
// then inverse gives back the values.
void fourier(std::span<std::complex<double>> v, bool inverse) {
    const std::size_t n = v.size();
    for (std::size_t i = 1, j = 0; i < n; ++i) {
        // j counts along with i but with its bits reversed: for n = 8, i = 1, 2, 3 give j = 4, 2,
        // 6. Swapping only when i < j keeps a pair from being swapped back.
        std::size_t bit = n >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(v[i], v[j]);
    }
    // The roots of unity of the largest size serve all smaller ones.
    static thread_local std::vector<std::complex<double>> roots;
    // Kept for each thread between calls and worked out again only when the length changes.
    if (roots.size() != n / 2) {
        roots.resize(n / 2);
        for (std::size_t i = 0; i < n / 2; ++i)
            roots[i] = std::polar(1.0, -2 * pi * static_cast<double>(i) / static_cast<double>(n));
    }
    for (std::size_t half = 1; half < n; half *= 2) {
        // Picks this stage's roots from the full table: for n = 8 and half = 2 the step is 2,
        // which takes roots 0 and 2.
        const std::size_t step = n / (2 * half);
        for (std::size_t start = 0; start < n; start += 2 * half)
            for (std::size_t i = 0; i < half; ++i) {
                const auto w = inverse ? std::conj(roots[i * step]) : roots[i * step];
                const auto a = v[start + i];
                const auto& o = v[start + i + half];
                // Written out: the library's product checks for infinities each time.
                const std::complex<double> b(o.real() * w.real() - o.imag() * w.imag(),
                                             o.real() * w.imag() + o.imag() * w.real());
                v[start + i] = a + b;
                v[start + i + half] = a - b;
            }
    }
    if (inverse)
        for (auto& x : v) x /= static_cast<double>(n);
}

Filter Filter::make(std::array<double, 3> b, std::array<double, 3> a) {
    Filter f;
    // Dividing by a[0] makes the first feedback factor 1.
    for (int i = 0; i < 3; ++i) f.b_[i] = b[i] / a[0], f.a_[i] = a[i] / a[0];
    return f;
}

namespace {
struct Angle {
    double c, alpha;
    Angle(double hz, double q) {
        // Kept between 1 Hz and just under half the sample rate, where the sine stays above zero.
        // q is a divisor and must not be 0.
        const double w = 2 * pi * std::clamp(hz, 1.0, rate * 0.49) / rate;
        c = std::cos(w);
        alpha = std::sin(w) / (2 * q);
    }
};
}  // namespace

Filter Filter::lowPass(double hz, double q) {
    const Angle w(hz, q);
    return make({(1 - w.c) / 2, 1 - w.c, (1 - w.c) / 2}, {1 + w.alpha, -2 * w.c, 1 - w.alpha});
}
Filter Filter::highPass(double hz, double q) {
    const Angle w(hz, q);
    return make({(1 + w.c) / 2, -1 - w.c, (1 + w.c) / 2}, {1 + w.alpha, -2 * w.c, 1 - w.alpha});
}
Filter Filter::bandPass(double hz, double q) {
    const Angle w(hz, q);
    return make({w.alpha, 0, -w.alpha}, {1 + w.alpha, -2 * w.c, 1 - w.alpha});
}
Filter Filter::bell(double hz, double q, double db) {
    const Angle w(hz, q);
    // Divided by 40, not 20, because the gain at the middle is a times a: 6 dB gives a of about
    // 1.41 and a gain of about 2. With 0 dB both rows are equal and the sound is unchanged.
    const double a = std::pow(10, db / 40);
    return make({1 + w.alpha * a, -2 * w.c, 1 - w.alpha * a},
                {1 + w.alpha / a, -2 * w.c, 1 - w.alpha / a});
}
Filter Filter::lowShelf(double hz, double db) {
    const Angle w(hz, 0.707);
    // As in bell, the full lift is a squared. It is reached far below hz, and far above it the
    // gain is 1; highShelf is the mirror image.
    const double a = std::pow(10, db / 40), s = 2 * std::sqrt(a) * w.alpha;
    return make(
        {a * ((a + 1) - (a - 1) * w.c + s), 2 * a * ((a - 1) - (a + 1) * w.c),
         a * ((a + 1) - (a - 1) * w.c - s)},
        {(a + 1) + (a - 1) * w.c + s, -2 * ((a - 1) + (a + 1) * w.c), (a + 1) + (a - 1) * w.c - s});
}
Filter Filter::highShelf(double hz, double db) {
    const Angle w(hz, 0.707);
    const double a = std::pow(10, db / 40), s = 2 * std::sqrt(a) * w.alpha;
    return make(
        {a * ((a + 1) + (a - 1) * w.c + s), -2 * a * ((a - 1) + (a + 1) * w.c),
         a * ((a + 1) + (a - 1) * w.c - s)},
        {(a + 1) - (a - 1) * w.c + s, 2 * ((a - 1) - (a + 1) * w.c), (a + 1) - (a - 1) * w.c - s});
}

// The filter is a copy, so running it leaves the caller's own as it was.
void apply(Filter filter, Samples& samples) {
    for (float& s : samples) s = static_cast<float>(filter(s));
}

double loudness(const Clip& clip) {
    // The ear's weighting of ITU-R BS.1770: a lift above 1.5 kHz, nothing below 60 Hz.
    constexpr double window = 0.05, hop = 0.0125;
    const auto size = static_cast<std::size_t>(window * rate);
    const auto step = static_cast<std::size_t>(hop * rate);
    std::vector<double> energy;
    for (const Samples& channel : clip.channels) {
        Samples heard = channel;
        // A clip shorter than one window is filled up with silence, so there is at least one
        // window to measure.
        heard.resize(std::max(heard.size(), size));
        apply(Filter::highShelf(1500, 4), heard);
        apply(Filter::highPass(60, 0.5), heard);
        const std::size_t windows = 1 + (heard.size() - size) / step;
        energy.resize(windows);
        // Energies of the channels add up, so the same sound on two channels measures about 3 dB
        // louder than on one.
        for (std::size_t i = 0; i < windows; ++i)
            for (std::size_t j = 0; j < size; ++j)
                energy[i] += static_cast<double>(heard[i * step + j]) * heard[i * step + j];
    }
    const double loudest = *std::max_element(energy.begin(), energy.end());
    double sum = 0;
    int count = 0;
    // Windows more than 20 dB below the loudest do not count, so pauses and long tails do not pull
    // the average down.
    for (const double e : energy)
        if (e > loudest / 100) sum += e, ++count;
    return 10 * std::log10(std::max(sum / count / static_cast<double>(size), 1e-12));
}

double peak(const Clip& clip) {
    float highest = 0;
    for (const Samples& c : clip.channels)
        for (const float s : c) highest = std::max(highest, std::abs(s));
    return highest;
}

void scale(Clip& clip, double gain) {
    for (Samples& c : clip.channels)
        for (float& s : c) s = static_cast<float>(s * gain);
}

void roundPeaks(Clip& clip) {
    constexpr double knee = 0.7, ceiling = 0.95;
    for (Samples& c : clip.channels)
        for (float& s : c) {
            const double a = std::abs(s);
            if (a > knee)
                s = static_cast<float>(std::copysign(
                    knee + (ceiling - knee) * std::tanh((a - knee) / (ceiling - knee)), s));
        }
}

void setLoudness(Clip& clip, double db) {
    // Rounding the peaks takes away some of the loudness just set, so it is measured and scaled
    // again. After four passes the result stands, even if it is still off by more than 0.05 dB.
    for (int pass = 0; pass < 4; ++pass) {
        scale(clip, fromDecibels(db - loudness(clip)));
        roundPeaks(clip);
        if (std::abs(loudness(clip) - db) < 0.05) break;
    }
}

// Cuts off the start and end that lie more than before and after decibels under the loudest block
// of 2 ms.
void trim(Samples& samples, double before, double after) {
    const std::size_t block = samplesIn(2);
    std::vector<double> level;
    for (std::size_t i = 0; i < samples.size(); i += block) {
        double sum = 0;
        const std::size_t end = std::min(i + block, samples.size());
        for (std::size_t j = i; j < end; ++j) sum += static_cast<double>(samples[j]) * samples[j];
        // A mean, not a sum, so that a shorter last block compares fairly.
        level.push_back(sum / static_cast<double>(end - i));
    }
    if (level.empty()) return;
    const double loudest = *std::max_element(level.begin(), level.end());
    const auto above = [&](double db) {
        return [floor = loudest * std::pow(10, -db / 10)](double l) { return l > floor; };
    };
    const auto first = std::find_if(level.begin(), level.end(), above(before)) - level.begin();
    const auto last =
        std::find_if(level.rbegin(), level.rend(), above(after)).base() - level.begin();
    // One quiet block is kept at each side. With blocks 3 to 6 loud out of ten, first is 3 and
    // last is 7, so blocks 2 to 7 stay. The end goes first, because erasing the front would shift
    // the positions.
    samples.resize(std::min(samples.size(), block * static_cast<std::size_t>(last + 1)));
    samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(block) *
                                                         std::max<std::ptrdiff_t>(first - 1, 0));
}

// Half a cosine wave from 0 up to almost 1, with no corner at either end. A clip shorter than ms
// fades over its whole length.
void fadeIn(Samples& samples, double ms) {
    const std::size_t n = std::min(samplesIn(ms), samples.size());
    for (std::size_t i = 0; i < n; ++i)
        samples[i] *= static_cast<float>(
            0.5 - 0.5 * std::cos(pi * static_cast<double>(i) / static_cast<double>(n)));
}

void fadeOut(Samples& samples, double ms) {
    // Turned round, the end is a beginning, so the last sample becomes exactly 0.
    std::reverse(samples.begin(), samples.end());
    fadeIn(samples, ms);
    std::reverse(samples.begin(), samples.end());
}

}  // namespace sounds

#include "hiss.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

namespace sounds {

namespace {

// The part above a pitch, with a steep edge. It keeps its place in time, so that it can be taken
// out of the whole.
Samples above(double hz, const Samples& samples) {
    constexpr int reach = 40;  // samples to each side; more make the edge steeper
    // A low pass: sin(x) / x under a hill of a cosine.
    std::array<float, 2 * reach + 1> weights;
    int i = -reach;
    for (float& weight : weights) {
        const double x = 2 * pi * std::min(hz / rate, 0.5) * i;
        weight =
            static_cast<float>((i ? std::sin(x) / x : 1) * (1 + std::cos(pi * i / (reach + 1))));
        ++i;
    }
    const float sum = std::accumulate(weights.begin(), weights.end(), 0.0F);
    for (float& weight : weights) weight /= sum;

    Samples padded(samples.size() + 2 * reach);
    std::ranges::copy(samples, padded.begin() + reach);
    Samples out = samples;
    for (std::size_t at = 0; at < out.size(); ++at)
        out[at] -= std::inner_product(weights.begin(), weights.end(), padded.data() + at, 0.0F);
    return out;
}

// How much is heard around each moment, in 20 ms.
std::vector<double> energy(const Samples& samples) {
    const std::size_t count = samples.size(), half = samplesIn(10);
    std::vector<double> until(count + 1), out(count);
    for (std::size_t i = 0; i < count; ++i)
        until[i + 1] = until[i] + static_cast<double>(samples[i]) * samples[i];
    for (std::size_t i = 0; i < count; ++i)
        out[i] = until[std::min(i + half, count)] - until[i - std::min(i, half)];
    return out;
}

}  // namespace

void softenHiss(Samples& voice, double ratio) {
    constexpr double buzzFrom = 8200, sharpFrom = 4800;  // Hz
    constexpr double buzzLevel = -14;                    // decibels, against what it was
    constexpr double sharpest = -10;                     // decibels, against the loud vowels
    if (voice.empty()) return;

    const Samples buzz = above(buzzFrom * ratio, voice);
    for (std::size_t i = 0; i < voice.size(); ++i)
        voice[i] -= static_cast<float>(1 - fromDecibels(buzzLevel)) * buzz[i];

    // The loud vowels: a tenth of the voice is louder.
    std::vector<double> moments = energy(voice);
    const auto tenth = moments.begin() + static_cast<std::ptrdiff_t>(moments.size() / 10);
    std::ranges::nth_element(moments, tenth, std::greater());
    const double most = *tenth * std::pow(10, sharpest / 10);

    const Samples sharp = above(sharpFrom * ratio, voice);
    const std::vector<double> sharpness = energy(sharp);
    for (std::size_t i = 0; i < voice.size(); ++i)
        if (sharpness[i] > most)
            voice[i] -= static_cast<float>(1 - std::sqrt(most / sharpness[i])) * sharp[i];
}

}  // namespace sounds

#include "recording.h"

#include <sndfile.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <stdexcept>

namespace sounds {

namespace {

// What the samples around a moment weigh in it: a windowed sinc, sin(pi x) / (pi x) under a hill
// of a cosine. Of sample k, x is `at` - k, and both waves follow from those of `at` alone.
class Between {
public:
    static constexpr int before = 11, after = 12;

    explicit Between(double at)
        : at_(std::max(at, 1e-9)),  // at 0 itself, the sinc's 1 is 0 / 0
          wave_(std::sin(pi * at_)),
          hill_(std::polar(0.5, pi * at_ / width)) {}

    double weight(int k) const {
        const double sinc = (k % 2 ? -wave_ : wave_) / (pi * (at_ - k));
        const auto& turn = turns.begin()[before + k];
        return sinc * (0.5 + hill_.real() * turn.real() + hill_.imag() * turn.imag());
    }

private:
    static constexpr int width = 13;
    static inline const auto turns = [] {
        std::array<std::complex<double>, before + after + 1> all;
        int k = -before;
        for (auto& turn : all) turn = std::polar(1.0, pi * k++ / width);
        return all;
    }();
    double at_, wave_;
    std::complex<double> hill_;
};

}  // namespace

Samples readRecording(const std::filesystem::path& file, double ratio, double from, double most) {
    SF_INFO info{};
    SNDFILE* in = sf_open(file.c_str(), SFM_READ, &info);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::vector<float> frames(static_cast<std::size_t>(info.frames * info.channels));
    sf_readf_float(in, frames.data(), info.frames);
    sf_close(in);
    const auto sample = [&](std::ptrdiff_t i) {
        return i < 0 || i >= info.frames
                   ? 0.0
                   : static_cast<double>(frames[static_cast<std::size_t>(i * info.channels)]);
    };
    const double step = info.samplerate / rate * ratio;
    double at = from / 1000 * info.samplerate;
    const double rest = (static_cast<double>(info.frames) - at) / step * 1000 / rate;
    Samples out(samplesIn(std::min(rest, most)));
    for (float& s : out) {
        const auto middle = static_cast<std::ptrdiff_t>(std::floor(at));
        const Between between(at - static_cast<double>(middle));
        double sum = 0;
        for (int k = -Between::before; k <= Between::after; ++k)
            sum += sample(middle + k) * between.weight(k);
        s = static_cast<float>(sum);
        at += step;
    }
    return out;
}

}  // namespace sounds

#include "recording.h"

#include <sndfile.h>
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace sounds {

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
        // Between its samples: a windowed sinc.
        const auto middle = static_cast<std::ptrdiff_t>(std::floor(at));
        const double between = at - static_cast<double>(middle);
        double sum = 0;
        for (std::ptrdiff_t k = -11; k <= 12; ++k) {
            const double x = between - static_cast<double>(k);
            const double sinc = std::abs(x) < 1e-9 ? 1 : std::sin(pi * x) / (pi * x);
            sum += sample(middle + k) * sinc * (0.5 + 0.5 * std::cos(pi * x / 13));
        }
        s = static_cast<float>(sum);
        at += step;
    }
    return out;
}

}  // namespace sounds

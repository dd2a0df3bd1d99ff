#pragma once

#include <array>
#include <complex>
#include <span>
#include <vector>

namespace sounds {

constexpr double rate = 44100;
constexpr double pi = 3.14159265358979323846;

using Samples = std::vector<float>;

// A finished sound: one channel, or two for music.
struct Clip {
    std::vector<Samples> channels;
    std::size_t length() const { return channels.empty() ? 0 : channels.front().size(); }
    double milliseconds() const { return 1000.0 * static_cast<double>(length()) / rate; }
};

inline double fromDecibels(double db) { return std::pow(10.0, db / 20); }
inline std::size_t samplesIn(double ms) { return static_cast<std::size_t>(ms * rate / 1000 + 0.5); }

// In place; the size is a power of two.
void fourier(std::span<std::complex<double>> values, bool inverse = false);

// A second-order filter: the usual bells, shelves and passes.
class Filter {
public:
    static Filter lowPass(double hz, double q = 0.707);
    static Filter highPass(double hz, double q = 0.707);
    static Filter bandPass(double hz, double q);
    static Filter bell(double hz, double q, double db);
    static Filter lowShelf(double hz, double db);
    static Filter highShelf(double hz, double db);

    double operator()(double in) {
        const double out = b_[0] * in + z1_;
        z1_ = b_[1] * in - a_[1] * out + z2_;
        z2_ = b_[2] * in - a_[2] * out;
        return out;
    }
    // Changes the curve and keeps what is ringing.
    void retune(const Filter& to) { b_ = to.b_, a_ = to.a_; }

private:
    static Filter make(std::array<double, 3> b, std::array<double, 3> a);
    std::array<double, 3> b_{}, a_{};
    double z1_ = 0, z2_ = 0;
};

void apply(Filter filter, Samples& samples);

// How loud a listener finds the clip, in decibels below full scale: the ear's weighting over the
// parts that are heard, pauses and tails left out. The same measure for a word, a song and a pop.
double loudness(const Clip& clip);
double peak(const Clip& clip);
void scale(Clip& clip, double gain);
// Rounds peaks that do not fit, in place of cutting them off.
void roundPeaks(Clip& clip);

// Brings the clip to the loudness, with its peaks rounded.
void setLoudness(Clip& clip, double db);

// Takes away what lies before and after the sound: what is so much softer than its loudest moment.
void trim(Samples& samples, double before = 55, double after = 45);
void fadeIn(Samples& samples, double ms);
void fadeOut(Samples& samples, double ms);

}  // namespace sounds

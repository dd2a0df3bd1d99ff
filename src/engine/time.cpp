#include "engine/time.h"

#include <cmath>
#include <numbers>

namespace ravoz {

namespace {

constexpr double kBack = 1.70158;  // how far the back curves swing beyond

double bounce(double t) {
    constexpr double n = 7.5625, d = 2.75;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5 / d, n * t * t + 0.75;
    if (t < 2.5 / d) return t -= 2.25 / d, n * t * t + 0.9375;
    return t -= 2.625 / d, n * t * t + 0.984375;
}

double elastic(double t) {
    constexpr double period = 0.3;
    if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
    return std::pow(2, -10 * t) * std::sin((t - period / 4) * 2 * std::numbers::pi / period) + 1;
}

enum class Curve { quad, cubic, quart, sine, expo, back };

double in(Curve curve, double t) {
    switch (curve) {
        case Curve::quad: return t * t;
        case Curve::cubic: return t * t * t;
        case Curve::quart: return t * t * t * t;
        case Curve::sine: return 1 - std::cos(t * std::numbers::pi / 2);
        // The curve of 2^(10t - 10) shifted so that it starts at 0 and ends at 1.
        case Curve::expo: return (std::pow(2, 10 * t) - 1) / 1023;
        case Curve::back: return t * t * ((kBack + 1) * t - kBack);
    }
    return t;
}

double out(Curve curve, double t) { return 1 - in(curve, 1 - t); }

double inOut(Curve curve, double t) {
    return t < 0.5 ? in(curve, 2 * t) / 2 : 0.5 + out(curve, 2 * t - 1) / 2;
}

}  // namespace

double eased(Ease ease, double t) {
    switch (ease) {
        case Ease::linear: return t;
        case Ease::inQuad: return in(Curve::quad, t);
        case Ease::outQuad: return out(Curve::quad, t);
        case Ease::inOutQuad: return inOut(Curve::quad, t);
        case Ease::inCubic: return in(Curve::cubic, t);
        case Ease::outCubic: return out(Curve::cubic, t);
        case Ease::inOutCubic: return inOut(Curve::cubic, t);
        case Ease::inQuart: return in(Curve::quart, t);
        case Ease::outQuart: return out(Curve::quart, t);
        case Ease::inOutQuart: return inOut(Curve::quart, t);
        case Ease::inSine: return in(Curve::sine, t);
        case Ease::outSine: return out(Curve::sine, t);
        case Ease::inOutSine: return inOut(Curve::sine, t);
        case Ease::inExpo: return in(Curve::expo, t);
        case Ease::outExpo: return out(Curve::expo, t);
        case Ease::inOutExpo: return inOut(Curve::expo, t);
        case Ease::inBack: return in(Curve::back, t);
        case Ease::outBack: return out(Curve::back, t);
        case Ease::inOutBack: return inOut(Curve::back, t);
        case Ease::inBounce: return 1 - bounce(1 - t);
        case Ease::outBounce: return bounce(t);
        case Ease::inElastic: return 1 - elastic(1 - t);
        case Ease::outElastic: return elastic(t);
    }
    return t;
}

}  // namespace ravoz

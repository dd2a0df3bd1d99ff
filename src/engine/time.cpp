#include "engine/time.h"

#include <cmath>

namespace ravoz {

namespace {

double inExpo(double t) { return (std::pow(2, 10 * t) - 1) / 1023; }
double inBack(double t) { return t * t * (2.70158 * t - 1.70158); }  // goes a tenth too far

// A curve that first goes `in`, then the same way out.
double inOut(double (*in)(double), double t) {
    return t < 0.5 ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

double eased(Ease ease, double t) {
    switch (ease) {
        case Ease::linear: return t;
        case Ease::inQuad: return t * t;
        case Ease::inOutQuad: return inOut([](double x) { return x * x; }, t);
        case Ease::outQuart: return 1 - std::pow(1 - t, 4);
        case Ease::inExpo: return inExpo(t);
        case Ease::outExpo: return 1 - inExpo(1 - t);
        case Ease::inOutExpo: return inOut(inExpo, t);
        case Ease::outBack: return 1 - inBack(1 - t);
    }
    return t;
}

}  // namespace ravoz

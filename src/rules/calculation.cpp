/*
 * Works out calculations, writes them as text and tests whether they cross a ten as wanted.
 */
#include "rules/calculation.h"

namespace ravoz {

Sign drawSign(std::optional<Sign> wanted, Rng& rng) {
    if (wanted) return *wanted;
    return rng.coin() ? Sign::Plus : Sign::Minus;
}

int Calculation::result() const {
    switch (sign) {
        case Sign::Plus: return first + second;
        case Sign::Minus: return first - second;
        case Sign::Times: return first * second;
        // Whole-number division; a divisor of 0 gives 0.
        case Sign::Divide: return second == 0 ? 0 : first / second;
    }
    return 0;
}

std::string Calculation::text() const {
    return std::to_string(first) + std::string(wordOf(sign)) + std::to_string(second);
}

bool suits(Regroup wanted, const Calculation& calculation) {
    // False for Times and Divide: Always then suits none of them, Never all.
    const auto crosses = [sign = calculation.sign](int a, int b) {
        return sign == Sign::Plus ? a % 10 + b % 10 >= 10 : sign == Sign::Minus && b % 10 > a % 10;
    };
    int a = calculation.first, b = calculation.second;
    if (wanted == Regroup::Always) return crosses(a, b);
    // Needs no carry, as it stops at the first crossing: 152 + 63 passes the ones and fails at 5 +
    // 6.
    if (wanted == Regroup::Never)
        for (; a > 0 || b > 0; a /= 10, b /= 10)
            if (crosses(a, b)) return false;
    return true;
}

}  // namespace ravoz

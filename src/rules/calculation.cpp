#include "rules/calculation.h"

namespace ravoz {

namespace {

int ones(int n) { return n % 10; }
int lastTwo(int n) { return n % 100; }

bool withoutCarry(int a, int b) {
    return ones(a) + ones(b) <= 10 && (a + b <= 100 || lastTwo(a) + lastTwo(b) <= 100);
}

bool withoutBorrow(int a, int b) {
    return ones(a) == 0 || (ones(a) > ones(b) && (a <= 100 || lastTwo(a) > lastTwo(b)));
}

}  // namespace

char signCharacter(Sign sign) {
    switch (sign) {
        case Sign::Plus: return '+';
        case Sign::Minus: return '-';
        case Sign::Times: return 'x';
        case Sign::Divide: return '/';
    }
    return '?';
}

std::optional<Sign> signFrom(std::string_view text) {
    for (Sign sign : {Sign::Plus, Sign::Minus, Sign::Times, Sign::Divide})
        if (text == std::string_view(std::string(1, signCharacter(sign)))) return sign;
    return std::nullopt;
}

std::optional<Sign> drawSign(std::string_view setting, Rng& rng) {
    if (setting == "random") return rng.coin() ? Sign::Plus : Sign::Minus;
    return signFrom(setting);
}

int Calculation::result() const {
    switch (sign) {
        case Sign::Plus: return first + second;
        case Sign::Minus: return first - second;
        case Sign::Times: return first * second;
        case Sign::Divide: return second == 0 ? 0 : first / second;
    }
    return 0;
}

std::string Calculation::text() const {
    return std::to_string(first) + signCharacter(sign) + std::to_string(second);
}

bool staysInPlaceValue(const Calculation& calculation) {
    const auto& [a, sign, b] = calculation;
    if (sign == Sign::Plus) return withoutCarry(a, b);
    if (sign == Sign::Minus) return withoutBorrow(a, b);
    return true;
}

}  // namespace ravoz

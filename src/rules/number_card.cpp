#include "rules/number_card.h"

#include <algorithm>
#include <string>

namespace ravoz {

namespace {

// What is seen of a symbol of 50 by 50: half its width. A 1 is slimmer.
constexpr double kDigit = 15.5, kSign = 14.5, kSlimOne = 3;
constexpr double kWidest = 51;  // of a written calculation, on a card 69 wide

std::vector<int> digitsOf(int value) {
    std::vector<int> digits;
    for (char c : std::to_string(value)) digits.push_back(c - '0');
    return digits;
}

struct Lettering {
    double digitScale, step;
};

Lettering letteringFor(int value) {
    if (value < 10) return {0.8, 0};
    if (value < 100) return {0.73, 27};
    if (value < 1000) return {0.5, 20};
    return {0.35, 15};
}

}  // namespace

NumberCardGeometry numberCardGeometry(int value) {
    const Lettering lettering = letteringFor(value);
    const std::vector<int> digits = digitsOf(value);
    NumberCardGeometry card{lettering.digitScale, {}};
    double x = 0;
    for (std::size_t i = 0; i < digits.size(); ++i) {
        // A 1 is slim: its neighbours move closer.
        if (i > 0) x += lettering.step - 3 * ((digits[i] == 1) + (digits[i - 1] == 1));
        card.digits.push_back({digits[i], {x, 0}});
    }
    // With a 1 at one end only, the middle of what is seen lies nearer to the other end.
    const double slim =
        kSlimOne * lettering.digitScale * ((digits.front() == 1) - (digits.back() == 1));
    const double left = x / 2 + slim;
    for (DigitPlace& digit : card.digits) digit.at.x -= left;
    return card;
}

StackedCalculation stackedCalculation(const Calculation& calculation) {
    constexpr double columns[] = {0, 20, 42}, lineHeight = 33;
    const std::vector<int> top = digitsOf(calculation.first), bottom = digitsOf(calculation.second);

    StackedCalculation stack;
    const std::size_t shift = top.size() - std::min(top.size(), bottom.size());
    for (std::size_t i = 0; i < top.size(); ++i)
        stack.digits.push_back({top[i], {columns[std::min<std::size_t>(i, 2)], 0}});
    for (std::size_t i = 0; i < bottom.size(); ++i)
        stack.digits.push_back(
            {bottom[i], {columns[std::min<std::size_t>(i + shift, 2)], lineHeight}});
    const double gap = bottom.size() == 1 ? 30 : top.size() == 3 ? 18 : 20;
    stack.sign = {columns[std::min<std::size_t>(shift, 2)] - gap, lineHeight};

    // Centre what is seen of it.
    const double half = kDigit * StackedCalculation::kDigitScale;
    const double left = std::min(-half, stack.sign.x - kSign * StackedCalculation::kSignScale);
    const double right = stack.digits[top.size() - 1].at.x + half;
    const Vec2 middle{(left + right) / 2, lineHeight / 2};
    for (DigitPlace& digit : stack.digits)
        digit.at = {digit.at.x - middle.x, digit.at.y - middle.y};
    stack.sign = {stack.sign.x - middle.x, stack.sign.y - middle.y};
    stack.zoom = std::min(1.0, kWidest / (right - left));
    return stack;
}

}  // namespace ravoz

/*
 * Reads an equation by place: the terms from the left, then the result. Finding blanks, trying
 * values in them and writing or speaking the equation all keep this order.
 */
#include "rules/equations/equation.h"

namespace ravoz {

// Any place past the terms means the result: with two terms, place 2.
std::optional<int>& Equation::at(int place) {
    return place < std::ssize(terms) ? terms[std::size_t(place)] : result;
}

const std::optional<int>& Equation::at(int place) const {
    return place < std::ssize(terms) ? terms[std::size_t(place)] : result;
}

std::vector<int> Equation::blanks() const {
    std::vector<int> open;
    for (int place = 0; place < places(); ++place)
        if (!at(place)) open.push_back(place);
    return open;
}

bool Equation::holdsWith(const std::vector<int>& values) const {
    auto next = values.begin();
    // Takes the next value for each blank, so `values` must hold at least as many as there are
    // blanks.
    auto value = [&](const std::optional<int>& term) { return term ? *term : *next++; };
    int outcome = 0;
    for (std::size_t i = 0; i < terms.size(); ++i) {
        const int term = value(terms[i]);
        outcome += i > 0 && sign == Sign::Minus ? -term : term;
    }
    // Read last, since a blank result takes the last value: 12 - _ - 5 = _ holds with 4 and 3.
    return outcome == value(result);
}

std::string Equation::text() const {
    auto written = [](const std::optional<int>& term) {
        return term ? std::to_string(*term) : "_";
    };
    std::string text;
    for (const auto& term : terms) {
        if (!text.empty()) text += wordOf(sign);
        text += written(term);
    }
    return text + "=" + written(result);
}

Speech speakEquation(const Equation& equation) {
    const auto spoken = [](const std::optional<int>& number) {
        return number ? speakNumber(*number) : speakPhrase("what");
    };
    // There must be at least one term.
    Speech speech = spoken(equation.terms.front());
    for (std::size_t i = 1; i < equation.terms.size(); ++i)
        speech = speech + speakSign(equation.sign) + spoken(equation.terms[i]);
    return speech + (equation.result ? speakPhrase("is") + speakNumber(*equation.result)
                                     : speakPhrase("is2"));
}

}  // namespace ravoz

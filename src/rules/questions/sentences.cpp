#include <algorithm>

#include "rules/questions/dealing.h"

// "Which addition sentence does this picture show?"
namespace ravoz {

namespace {

SentenceFace written(const Calculation& calculation) { return {calculation, calculation.result()}; }

// The sentence with its first and last number exchanged, which makes it wrong.
SentenceFace turnedRound(const Calculation& c) { return {{c.result(), c.sign, c.second}, c.first}; }

Choice sentenceCardOf(const SentenceFace& face, bool right) { return {right, right, face, {}}; }

// a things and b others, or a things of which b are crossed out.
Things picture(QuestionDraw& d, const Calculation& shown) {
    const auto& pair = d.rng.pick(d.sets.sentenceImages);
    std::vector<std::string> images(std::size_t(shown.first), pair.first);
    if (shown.sign == Sign::Plus)
        images.insert(images.end(), std::size_t(shown.second), pair.second);

    Things things{58, {}};
    if (images.size() > 6) {
        things.things = inRows(images, d.sets);
    } else {
        for (const std::string& image : images)
            things.things.push_back({image, {70.0 * double(things.things.size()), 0}});
        centre(things.things);
    }
    if (shown.sign == Sign::Minus)
        for (int i = 0; i < shown.second; ++i)
            things.things[std::size_t(shown.first - 1 - i)].crossedOut = true;
    return things;
}

}  // namespace

Dealt<QuestionRound> sentence(QuestionDraw& d) {
    const Sign sign = drawSign(d.record.questions->sign, d.rng);
    const bool adds = sign == Sign::Plus;
    const int most = std::max(6, int(d.sets.sentencePositions.size()));
    const Range totals = overlap({std::max(3, recordRange(d).low), recordRange(d).high}, {3, most});
    if (totals.empty() || d.sets.sentenceImages.empty())
        return unplayable("no picture of a sentence in " + rangeText(recordRange(d)));

    auto calculation = [&](int total, int part) {
        return adds ? Calculation{part, sign, total - part} : Calculation{total, sign, part};
    };
    const int total = d.rng.between(totals.low, totals.high);
    const Calculation right = calculation(total, d.rng.between(1, total - 1));

    // 4 + 3 = 7 is as true of three and four things as 3 + 4 = 7: it is never a wrong card.
    auto alsoTrue = [&](const Calculation& one) {
        return one == right || (adds && one.first == right.second && one.second == right.first);
    };
    std::vector<SentenceFace> others, wrong;
    for (int sum : numbersIn(totals))
        for (int part = 1; part < sum; ++part) {
            const Calculation one = calculation(sum, part);
            if (!alsoTrue(one)) others.push_back(written(one));
            wrong.push_back(turnedRound(one));
        }
    d.rng.shuffle(others);
    d.rng.shuffle(wrong);
    // One of them has as many things in all: to count these alone is not enough.
    const auto alike = std::ranges::find_if(others, [&](const SentenceFace& one) {
        return (adds ? one.result : one.calculation.first) == total;
    });
    if (alike != others.end()) std::swap(*alike, others.back());

    QuestionRound round;
    round.choices.push_back(sentenceCardOf(written(right), true));
    for (int i = 1; i < d.record.questions->numChoices; ++i) {
        std::vector<SentenceFace>& from = others.empty() || d.rng.oneIn(4) ? wrong : others;
        if (from.empty()) break;
        round.choices.push_back(sentenceCardOf(from.back(), false));
        from.pop_back();
    }
    round.board = picture(d, right);
    round.lines = linesOf(d, {adds ? "Which addition sentence" : "Which subtraction sentence",
                              "does this picture show?"});
    round.instruction = speakPhrase(adds ? "whichAdditionSentence" : "whichSubtractionSentence");
    return round;
}

// The picture and its sentence are on the card; the first card of a set is the right one.
Dealt<QuestionRound> sentenceCard(QuestionDraw& d) {
    const auto& sets = d.sets.additionSentences;
    std::vector<int> open;
    for (int i = 0; i < std::ssize(sets); ++i)
        if (std::ssize(sets[std::size_t(i)]) >= d.record.questions->numChoices) open.push_back(i);
    if (open.empty()) return unplayable("no addition sentences with so many cards");
    const auto& set = sets[std::size_t(d.memory[QuestionKind::SentenceCard].draw(open, d.rng))];

    QuestionRound round;
    std::vector<std::string> wrong(set.begin() + 1, set.end());
    wrong = drawSome(std::move(wrong), std::size_t(d.record.questions->numChoices - 1), d.rng);
    round.choices.push_back({1, true, PictureFace{set.front()}, speakWord(set.front())});
    for (const std::string& key : wrong)
        round.choices.push_back({0, false, PictureFace{key}, speakWord(key)});
    round.lines = linesOf(d, {"Which addition sentence", "does this picture show?"});
    round.instruction = speakPhrase("whichAdditionSentence");
    return round;
}

}  // namespace ravoz

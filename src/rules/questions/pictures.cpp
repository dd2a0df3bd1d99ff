/*
 * Builds rounds in which pictures are compared: finding the twin of a sample, the one that looks
 * different, or the one of another kind. The first two work on pairs of variants numbered 1 and 2,
 * where 3 - n is the other one. The third draws an odd picture from one set and its company from
 * another set of the same category. In all three the right card is put first in `choices`, and the
 * memory in the QuestionDraw keeps pictures from coming back too soon.
 */
#include "rules/questions/dealing.h"

// "Which one is the same?" and "Which one is different?"
namespace ravoz {

namespace {

// A key "-" stands for the first variant turned round.
PictureFace variant(const ImageSets::VariantPair& pair, int which) {
    if (which == 1) return {pair.first};
    return pair.second == "-" ? PictureFace{pair.first, true} : PictureFace{pair.second};
}

// The speech is made first, because `face` is moved from in the return and its image can't be
// relied on afterwards.
Choice pictureCard(int value, bool right, PictureFace face) {
    Speech speech = speakWord(face.image);
    return {value, right, std::move(face), std::move(speech)};
}

// So many pictures of `kind`, each with a colour of its own that `odd` doesn't have either, as far
// as there are such: a card that stands out by its colour would be a right answer, too.
std::vector<std::string> drawCompany(const QuestionDraw& d, std::vector<std::string> kind,
                                     const std::string& odd, std::size_t count) {
    d.rng.shuffle(kind);
    std::vector<std::string> colors, company, others;
    // A picture without a listed colour counts as a colour of its own, so it clashes only with
    // itself.
    auto colorOf = [&](const std::string& picture) {
        const auto color = d.sets.pictureColors.find(picture);
        return color == d.sets.pictureColors.end() ? picture : color->second;
    };
    colors.push_back(colorOf(odd));
    for (const std::string& picture : kind) {
        const bool fresh = !contains(colors, colorOf(picture));
        if (fresh) colors.push_back(colorOf(picture));
        (fresh ? company : others).push_back(picture);
    }
    // Pictures whose colour is already there only fill up the end. If the odd one is red and the
    // shuffled kind is red, blue, blue, green, three cards become blue, green, red. `kind` must
    // hold at least `count` pictures, or resize would add empty names.
    company.insert(company.end(), others.begin(), others.end());
    company.resize(count);
    return company;
}

int drawHiddenSet(QuestionDraw& d, Range open) {
    std::optional<int>& last = d.memory.hiddenSet;
    if (d.pack.questions.hiddenSetsInTurn && last) {
        // With sets 3 to 5 open the turn goes 3, 4, 5 and back to 3. The first of a level has no
        // predecessor and is drawn below; a last set that is no longer followed by an open one
        // also leads back to the lowest.
        last = open.has(*last + 1) ? *last + 1 : open.low;
    } else {
        // A picture is drawn again when the child has seen most of the others since.
        last = d.memory.hiddenSets.draw(numbersIn(open), d.rng, std::size_t(open.size()) * 2 / 3);
    }
    return *last;
}

}  // namespace

Dealt<QuestionRound> same(QuestionDraw& d) {
    const auto& sets = d.sets.whichSameSets;
    if (sets.image.empty()) return unplayable("there are no pictures to find again");
    // These numbers count from 0 and serve as the index directly, unlike the hidden sets, which
    // count from 1.
    const auto set =
        std::size_t(d.memory.samples.drawInTurn(numbersIn({0, int(sets.image.size()) - 1}), d.rng));
    const int right = d.memory[QuestionKind::Same].draw({1, 2}, d.rng);

    QuestionRound round;
    round.board = Sample{variant(sets.image[set], right)};
    for (int i = 0; i < d.record.questions->numChoices; ++i) {
        const int which = i == 0 ? right : 3 - right;
        // The board shows the `image` pair and the cards the `card` pair of the same set. All
        // wrong cards show the one other variant.
        round.choices.push_back(pictureCard(which, i == 0, variant(sets.card.at(set), which)));
    }
    round.lines = linesOf(d, {"Which one is the same?", ""});
    round.instruction = speakPhrase("whichOneIsTheSame");
    return round;
}

Dealt<QuestionRound> differentHidden(QuestionDraw& d) {
    const auto& sets = d.sets.whichDifferentHSets;
    const Range all{1, int(sets.size())};
    const Range open = overlap(d.pack.questions.hiddenSets.value_or(all), all);
    if (open.empty()) return unplayable("there are no pictures with a hidden difference");
    const auto& pair = sets[std::size_t(drawHiddenSet(d, open)) - 1];
    // Unless the pack lets the variants take turns, the second is the odd one and the first fills
    // the other cards.
    const int odd = d.pack.questions.oddVariantInTurn
                        ? d.memory[QuestionKind::DifferentHidden].draw({1, 2}, d.rng)
                        : 2;

    QuestionRound round;
    for (int i = 0; i < d.record.questions->numChoices; ++i) {
        const int which = i == 0 ? odd : 3 - odd;
        round.choices.push_back(pictureCard(which, i == 0, variant(pair, which)));
    }
    round.lines = linesOf(d, {"Which one is different?", ""});
    round.instruction = {{speakPhrase("whichOneIsDifferent"), speakPhrase("whichOneIsDifferent2")},
                         Instruction::Turns::Odd};
    return round;
}

Dealt<QuestionRound> differentCategory(QuestionDraw& d) {
    const auto others = std::size_t(d.record.questions->numChoices - 1);
    // The odd picture and where it comes from: a set that meets another one with enough pictures.
    struct Odd {
        const std::vector<std::vector<std::string>>* category;
        std::size_t set;
    };
    // Parallel lists: from[i] tells where keys[i] was found. A picture that belongs to several
    // sets appears once for each.
    std::vector<Odd> from;
    std::vector<std::string> keys;
    for (const auto& category : d.sets.whichDifferentCSets)
        for (std::size_t set = 0; set < category.size(); ++set)
            for (std::size_t other = 0; other < category.size(); ++other)
                if (other != set && category[other].size() >= others) {
                    for (const std::string& key : category[set]) {
                        from.push_back({&category, set});
                        keys.push_back(key);
                    }
                    // One partner is enough to let the set in; going on would add its pictures
                    // again for each further partner.
                    break;
                }
    if (keys.empty()) return unplayable("no kinds of pictures have enough cards");
    const std::string odd = d.memory.odd.draw(keys, d.rng, 8);

    // The draw gives only the name, so its homes are looked up again, and one is picked if there
    // are several.
    std::vector<Odd> homes;
    for (std::size_t i = 0; i < keys.size(); ++i)
        if (keys[i] == odd) homes.push_back(from[i]);
    const Odd& home = d.rng.pick(homes);
    std::vector<const std::vector<std::string>*> company;
    // The same test as above, so at least one set is found, and each has enough pictures for
    // drawCompany.
    for (std::size_t other = 0; other < home.category->size(); ++other)
        if (other != home.set && (*home.category)[other].size() >= others)
            company.push_back(&(*home.category)[other]);

    QuestionRound round;
    round.choices.push_back(pictureCard(1, true, {odd}));
    for (const std::string& key : drawCompany(d, *d.rng.pick(company), odd, others))
        round.choices.push_back(pictureCard(0, false, {key}));
    round.lines = linesOf(d, {"Which one doesn't belong?", ""});
    round.instruction = speakPhrase("whichOneDoesntBelong");
    return round;
}

}  // namespace ravoz

/*
 * Finds out whether a card answers a question by reading the round as a child would: its text, its
 * spoken words, its board and the cards beside it. answers() takes numbers and pictures from the
 * round and chooses by the kind of question; the helpers above it work out equations, rows,
 * categories and stories. The image sets serve as the dictionary that turns names and pictures
 * into places and values. Nothing is kept between calls, and a round that cannot be read throws
 * instead of counting as a wrong answer.
 */
#include "reader.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <stdexcept>

#include "rules/draw.h"

namespace ravoz::test {

namespace {

bool says(const std::string& text, std::string_view word) {
    return text.find(word) != std::string::npos;
}

// Gives the numbers in the order they are written: "3 and 14" gives {3, 14}. A minus sign is not
// read.
std::vector<int> numbersIn(const std::string& text) {
    std::vector<int> numbers;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (!std::isdigit(static_cast<unsigned char>(text[i]))) continue;
        std::size_t length = 0;
        numbers.push_back(std::stoi(text.substr(i), &length));
        // Together with the loop's own step this skips one character behind the number. That one
        // cannot be a digit, since stoi has taken them all.
        i += length;
    }
    return numbers;
}

// The index of the first match, or the size of the set when the word is not in it. Callers compare
// with the size to notice that.
std::size_t placeIn(const std::vector<std::string>& set, const std::string& word) {
    return std::size_t(std::ranges::find(set, word) - set.begin());
}

const PictureFace& picture(const Choice& card) { return std::get<PictureFace>(card.face); }

// "more" and "last" ask for the largest value, "fewer" and "first" for the smallest.
bool isExtreme(const QuestionRound& round, const Choice& card) {
    const std::string& line = round.lines.first;
    // Parts of words serve for several forms: "great" finds greater and greatest, "bigg" finds
    // bigger and biggest. A line with none of them asks for the smallest.
    const auto words = {"last", "most", "more", "great", "bigg"};
    const bool largest =
        std::ranges::any_of(words, [&](std::string_view word) { return says(line, word); });
    // Cards that show a thing are compared by its drawn size, others by their value.
    auto size = [](const Choice& one) {
        const auto* thing = std::get_if<ThingFace>(&one.face);
        return thing ? thing->size : one.value;
    };
    // Only a strictly better card rules this one out, so cards that tie for the extreme are all
    // accepted.
    return std::ranges::none_of(round.choices, [&](const Choice& other) {
        return largest ? size(other) > size(card) : size(other) < size(card);
    });
}

// The value of "3 + 4", or nothing when a division leaves a rest.
double valueOf(const std::vector<SignRow::Piece>& side, Sign missing) {
    // Counted in doubles, so that 7 / 2 is 3.5 and does not pass for 3.
    const double first = std::get<int>(side.at(0));
    if (side.size() == 1) return first;
    const double second = std::get<int>(side.at(2));
    // Where the sign is hidden, the middle piece is no Sign, and the one passed as missing takes
    // its place.
    const Sign* sign = std::get_if<Sign>(&side[1]);
    switch (sign ? *sign : missing) {
        case Sign::Plus: return first + second;
        case Sign::Minus: return first - second;
        case Sign::Times: return first * second;
        case Sign::Divide: return first / second;
    }
    return 0;
}

// Cuts the row at the equals mark and compares both sides. With 3 and 4 left of it, a hidden sign
// between them and 7 on the right, Plus holds and Minus does not. The default matters only when a
// sign is hidden.
bool holds(const SignRow& board, Sign missing = Sign::Plus) {
    const auto equals = std::ranges::find(board.row, SignRow::Piece(SignRow::Mark::Equals));
    if (equals == board.row.end()) throw std::runtime_error("no equation");
    return valueOf({board.row.begin(), equals}, missing) ==
           valueOf({equals + 1, board.row.end()}, missing);
}

bool isCategory(const std::string& image, const std::string& word, const ImageSets& sets) {
    const auto three = placeIn(sets.howManyAreList, image);
    const auto at =
        three < sets.howManyAreList.size() ? three : placeIn(sets.howManyAreListAlt, image);
    const auto colours = sets.howManyAreCategoriesAlt.size() - 3;
    const auto category = placeIn(sets.howManyAreCategoriesAlt, word);
    // The list runs by color in threes, with the three kinds in the same order inside each, and
    // the category words are the colors followed by those three kinds. Place 7 is thus the third
    // color (7 / 3 = 2) and the second kind (7 % 3 = 1). A word that is not in the list matches
    // neither.
    return category < colours ? at / 3 == category : at % 3 == category - colours;
}

bool fitsPicture(const Things& things, const SentenceFace& card) {
    const auto& all = things.things;
    const auto crossed =
        std::ranges::count_if(all, [](const Things::Thing& one) { return one.crossedOut; });
    // Counts the things that look like the first one; the rest are taken as the second kind. The
    // board must not be empty.
    const auto first = std::ranges::count(all, all.front().image, &Things::Thing::image);
    const auto& c = card.calculation;
    // Five things with two crossed out need 5 - 2 = 3: the first number is all of them, crossed
    // out or not.
    if (c.sign == Sign::Minus)
        return c.first == std::ssize(all) && c.second == crossed && card.result == c.result();
    // The children may count either kind first.
    const auto second = std::ssize(all) - first;
    return ((c.first == first && c.second == second) || (c.first == second && c.second == first)) &&
           card.result == c.result();
}

// Whether the row keeps to one rule with the card on its blank.
bool isOrdered(const std::vector<int>& row) {
    // less_equal and greater_equal make the order strict, so two equal neighbours break it: {2, 4,
    // 4} is not ordered.
    return std::ranges::is_sorted(row, std::less_equal{}) ||
           std::ranges::is_sorted(row, std::greater_equal{});
}

std::vector<int> with(std::vector<int> row, std::size_t place, int number) {
    row[place] = number;
    return row;
}

// Compares each step with the one before. Growth 0 takes {2, 4, 6}, growth 1 takes {1, 2, 4, 7}
// with its steps 1, 2, 3. The steps are taken without their sign so that falling rows pass too,
// and isOrdered() then refuses a zigzag such as {3, 5, 3}.
bool keepsRule(const std::vector<int>& row, int growth) {
    for (std::size_t i = 2; i < row.size(); ++i)
        if (std::abs(row[i] - row[i - 1]) != std::abs(row[i - 1] - row[i - 2]) + growth)
            return false;
    return isOrdered(row);
}

bool continuesRow(const ItemRow& board, const Choice& card, const std::vector<Choice>& cards,
                  const ImageSets& sets) {
    if (std::holds_alternative<int>(board.items.front().shown)) {
        std::vector<int> row;
        for (const auto& item : board.items) row.push_back(std::get<int>(item.shown));
        // Both kinds of card become a number: the one it shows, or its picture's place in
        // firstImageSet counted from 1.
        row[board.blank] = std::get_if<NumberFace>(&card.face)
                               ? std::get<NumberFace>(card.face).number
                               : int(placeIn(sets.firstImageSet, picture(card).image)) + 1;
        const int offered = row[board.blank];
        // Equal steps, or steps that grow by one. Where no card keeps such a rule, the right order.
        for (int growth : {0, 1})
            for (const Choice& one : cards) {
                row[board.blank] = one.value;
                // The first rule that some card can keep is the row's rule, and the offered card
                // is held to that one. After 2, 4 with the cards 6 and 7, 6 gives equal steps, so
                // 7 is wrong although its steps 2, 3 grow by one.
                if (keepsRule(row, growth))
                    return keepsRule(with(row, board.blank, offered), growth);
            }
        return isOrdered(with(row, board.blank, offered));
    }
    std::vector<std::string> row;
    for (const auto& item : board.items)
        row.push_back(std::get<ItemRow::Picture>(item.shown).image);
    // A card's picture differs from the one that stands in the row, so it is translated first. The
    // list must have an entry for it, as the result is used unchecked.
    const auto item = std::ranges::find(sets.sequenceImageList, picture(card).image,
                                        &ImageSets::SequenceItem::card);
    row[board.blank] = item->image;
    // The pattern that the other pictures show comes again with this one.
    for (std::size_t unit = 1; unit < row.size(); ++unit) {
        // others compares the pairs that leave out the blank, and so tells whether the pattern
        // repeats after unit places; all includes the pairs with the card. In A B A _ a unit of 1
        // fails at once, and a unit of 2 fits and asks for B.
        bool others = true, all = true;
        for (std::size_t i = unit; i < row.size(); ++i) {
            const bool equal = row[i] == row[i - unit];
            all = all && equal;
            if (i != board.blank && i - unit != board.blank) others = others && equal;
        }
        // The blank needs a partner one unit before or behind it. Without one, the repetition
        // would accept any card, so a longer or no pattern is tried instead.
        const bool tells = board.blank >= unit || board.blank + unit < row.size();
        if (others && tells) return all;
    }
    return false;
}

// Brings a story and its template to the same text: the template loses the names of its two
// numbers, the story its digits.
std::string withoutNumbers(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    for (std::string_view token : {"firstNum", "secondNum"})
        if (const auto at = text.find(token); at != std::string::npos) text.erase(at, token.size());
    std::erase_if(text, [](unsigned char c) { return std::isdigit(c) != 0; });
    return text;
}

// Whether the card solves the story, which is found again by its words.
bool solves(const Story& story, const Choice& card, const ImageSets& sets) {
    std::string told;
    for (const std::string& line : story.lines) told += line + "\n";
    const std::vector<int> numbers = numbersIn(told);
    // The list in which the template is found tells whether the story adds or subtracts.
    for (const bool adds : {true, false})
        for (const auto& one : adds ? sets.wordProblems.addition : sets.wordProblems.subtraction) {
            if (withoutNumbers(one) != withoutNumbers(story.lines)) continue;
            // A card with one of the two sign pictures is judged by the operation alone, others by
            // the result further down.
            if (const auto* face = std::get_if<PictureFace>(&card.face))
                if (face->image == "addCard" || face->image == "subtractCard")
                    return (face->image == "addCard") == adds;
            std::string text;
            for (const std::string& line : one) text += line + "\n";
            // A template may name its second number first. Then a story that tells 2 before 5
            // means first = 5 and second = 2, and a subtraction gives 3, not -3.
            const bool turned = text.find("secondNum") < text.find("firstNum");
            const int first = numbers.at(turned ? 1 : 0), second = numbers.at(turned ? 0 : 1);
            return card.value == (adds ? first + second : first - second);
        }
    throw std::runtime_error("an unknown story");
}

}  // namespace

bool answers(const QuestionRound& round, const Choice& card, const ImageSets& sets) {
    const std::string text = round.lines.first + " " + round.lines.second;
    // Taken from both lines, so told[0] is the first number of the first line that has one.
    const std::vector<int> told = numbersIn(text);
    const auto* things = std::get_if<Things>(&round.board);
    const int shown = things ? int(things->things.size()) : 0;
    auto spoken = [&] { return round.instruction.ways.at(0).back().word; };

    switch (round.kind) {
        case QuestionKind::HowMany: {
            int each = 1;
            const auto& groups = sets.howManyGroupList;
            const auto group = placeIn(groups, things->things.front().image);
            // The place in the list tells how many one picture stands for: the first two entries
            // 2, the next two 5, the later ones 10, and a picture outside the list 1. Three
            // pictures of the third entry make 3 * 5 = 15.
            if (group < groups.size()) each = group < 2 ? 2 : group < 4 ? 5 : 10;
            return card.value == shown * each;
        }
        case QuestionKind::HowManyAre: {
            // Cuts 13 characters before the asked word and one behind it, so a line of 20 leaves
            // 6. Another wording of the question needs other numbers here.
            const std::string word = round.lines.first.substr(13, round.lines.first.size() - 14);
            return card.value == std::ranges::count_if(things->things, [&](const auto& thing) {
                       return isCategory(thing.image, word, sets);
                   });
        }
        case QuestionKind::Apples:
            // The told number is the goal: with 3 shown and 5 told, "more" wants the card 2;
            // without "more", 5 shown and 3 told want 2 as well.
            return (says(text, "more") ? shown + card.value : shown - card.value) == told.at(0);
        case QuestionKind::NumberIs:
        case QuestionKind::OneHas:
        case QuestionKind::ItemIs: return isExtreme(round, card);
        case QuestionKind::Parity: return (card.value % 2 == 0) == says(text, "even");
        case QuestionKind::Named: {
            // The name may be the picture's own, or that of another picture of the same value.
            std::string name = round.instruction.ways.at(0).size() > 1
                                   ? round.instruction.ways[0][1].word
                                   : spoken();
            if (name == "rhombus") name = "diamond";  // as its picture is called
            // The first list that has the name decides, and the value is the place in it counted
            // from 1.
            for (const auto* names : {&sets.firstShapeSet, &sets.firstColorSet,
                                      &sets.singularNumbersSet, &sets.pluralNumbersSet})
                if (contains(*names, name)) return card.value == int(placeIn(*names, name)) + 1;
            return false;
        }
        case QuestionKind::Same: {
            const PictureFace& sample = std::get<Sample>(round.board).picture;
            const auto& image = sets.whichSameSets.image;
            for (std::size_t i = 0; i < image.size(); ++i) {
                const auto& cards = sets.whichSameSets.card[i];
                // The two pictures of a pair may share one image and differ only by mirroring, so
                // either sign marks the second. The card must then be the second of its own pair,
                // and otherwise the first, unmirrored.
                const bool second = sample.mirrored || sample.image == image[i].second;
                if (sample.image == image[i].first || sample.image == image[i].second)
                    return second ? picture(card).mirrored || picture(card).image == cards.second
                                  : !picture(card).mirrored && picture(card).image == cards.first;
            }
            return false;
        }
        case QuestionKind::DifferentHidden:
            // The count includes the card itself, so 1 means that no other card has its face.
            return std::ranges::count(round.choices, card.face, &Choice::face) == 1;
        case QuestionKind::DifferentCategory: {
            // It stands in no set with any of the others.
            for (const auto& category : sets.whichDifferentCSets)
                for (const auto& set : category)
                    if (contains(set, picture(card).image) &&
                        std::ranges::count_if(round.choices, [&](const Choice& one) {
                            return contains(set, picture(one).image);
                        }) == std::ssize(round.choices) - 1)
                        return false;
            return true;
        }
        case QuestionKind::Animal: return picture(card).image == spoken();
        case QuestionKind::WhichIs:
            // The first number is the difference and the second the start: 2 and 5 give 7 with
            // "more", and 3 without it.
            return card.value == (says(text, "more") ? told.at(1) + told[0] : told.at(1) - told[0]);
        case QuestionKind::Relation: {
            const auto& row = std::get<SignRow>(round.board).row;
            const int a = std::get<int>(row.at(0)), b = std::get<int>(row.at(2));
            return picture(card).image == (a > b ? "greater" : a < b ? "less" : "equal");
        }
        case QuestionKind::SignMissing:
            return holds(std::get<SignRow>(round.board),
                         picture(card).image == "plusCard" ? Sign::Plus : Sign::Minus);
        case QuestionKind::TrueFalse:
            // The card "true" is right when the equation holds, and the other card when it does
            // not.
            return holds(std::get<SignRow>(round.board)) == (picture(card).image == "true");
        case QuestionKind::Sentence: return fitsPicture(*things, std::get<SentenceFace>(card.face));
        case QuestionKind::SentenceCard:
            // The first picture of each set is its right sentence, so a card that leads some set
            // is accepted.
            return std::ranges::any_of(sets.additionSentences, [&](const auto& set) {
                return set.front() == picture(card).image;
            });
        case QuestionKind::GridNumber: {
            const auto& chart = std::get<NumberChart>(round.board);
            return card.value == chart.numbers.at(chart.hidden);
        }
        case QuestionKind::PickParity: return (card.value % 2 == 0) == says(text, "even");
        case QuestionKind::PickSide:
            // A card equal to the told number lies on neither side and is wrong both ways.
            return says(text, "greater") ? card.value > told.at(0) : card.value < told.at(0);
        // No single card is wrong by itself here; the order of touches is not judged by this
        // function.
        case QuestionKind::CountInOrder: return true;
        case QuestionKind::Sequence:
            return continuesRow(std::get<ItemRow>(round.board), card, round.choices, sets);
        case QuestionKind::Story: return solves(std::get<Story>(round.board), card, sets);
        // Has no card to judge, so it falls out of the switch to the throw below.
        case QuestionKind::Sum: break;
    }
    throw std::runtime_error("no such question");
}

}  // namespace ravoz::test

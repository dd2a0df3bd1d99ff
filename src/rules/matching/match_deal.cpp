/*
 * Deals a matching game: pairs of values are drawn, each gets two faces, and the cards are
 * shuffled onto the places of the layout. dealMatching builds a Dealer, whose deal calls draw;
 * that goes either to drawEquations or, by way of the category table, to drawPictures and prompts.
 * A game that cannot be filled comes back as an unplayable reason, which is handed up unchanged.
 * The Dealer draws its chances from one Rng, so the order of the draws is part of the result.
 * MatchMemory is touched last, once the cards are complete.
 */
#include "rules/matching/match_deal.h"

#include <algorithm>
#include <array>
#include <set>
#include <string_view>
#include <utility>

#include "rules/draw.h"
#include "rules/matching/match_layout.h"

namespace ravoz {

namespace {

using enum PairKind;

using Names = std::vector<std::string> ImageSets::*;

// What the two cards of a pair show, and how the game names the pair. Empty sides: numbers. A
// side with several sets takes one of them for each card, never the one that the first card took.
struct Category {
    PairKind kind;
    // Pointers to members, so one table serves whatever ImageSets the Dealer was given.
    std::vector<Names> first, second;
    // Null means that the game cannot name its pairs; names checks this before prompts follows the
    // pointer.
    Names prompt = nullptr;  // of games that ask for one pair after the other
    std::string_view ending = ".";
    // The 7 of ShapeToShapeItem takes its second card from thirdShapeSet, the last in the list.
    int lastSetOnly = 0;  // the value whose second card never comes from the other sets
};

// Looked up by kind in draw, where a kind without a row makes the game unplayable.
// NumbersToEquations needs no row, as draw handles it earlier.
const std::vector<Category>& categories() {
    using S = ImageSets;
    static const std::vector<Category> all{
        {NumbersToNumbers, {}, {}, &S::pluralNumbersSet},
        {NumbersToGroups, {}, {&S::secondImageSet, &S::thirdImageSet, &S::fourthImageSet}},
        {GroupsToGroups,
         {&S::secondImageSet, &S::thirdImageSet, &S::fourthImageSet},
         {&S::secondImageSet, &S::thirdImageSet, &S::fourthImageSet}},
        {DotsToDots, {&S::fifthImageSet}, {&S::fifthImageSet}},
        {NumbersToDots, {}, {&S::fifthImageSet}},
        {ShapeToShape, {&S::firstShapeSet}, {&S::firstShapeSet}, &S::firstShapeSetPlural},
        {ShapeToShapeItem,
         {&S::firstShapeSet},
         {&S::secondShapeSet, &S::thirdShapeSet},
         &S::firstShapeSetPlural,
         ".",
         7},
        {ShapeItemToShapeItem, {&S::secondShapeSet}, {&S::thirdShapeSet}, &S::firstShapeSetPlural},
        {ColorToColor, {&S::firstColorSet}, {&S::firstColorSet}, &S::firstColorSet, " cards."},
        {ColorToColorItem,
         {&S::firstColorSet},
         {&S::secondColorSet, &S::thirdColorSet},
         &S::firstColorSet,
         " items."},
        {ColorItemToColorItem,
         {&S::secondColorSet},
         {&S::thirdColorSet},
         &S::firstColorSet,
         " items."},
        {ColorToWord, {&S::firstColorSet}, {&S::fourthColorSet}},
        {ColorItemToWord, {&S::fourthColorSet}, {&S::secondColorSet, &S::thirdColorSet}},
        {Pictures, {&S::pictureSet}, {&S::pictureSet}},
    };
    return all;
}

// Both cards of a pair, before they are dealt.
struct Pair {
    // What makes two cards match. For an equation it is the result, so 6 - 2 is kept under 4.
    int value;
    Face first, second;
};

// Deals one game. It lives only while `dealMatching` runs.
class Dealer {
public:
    // The record must have its matching options, as they are dereferenced here. pairs_ is worked
    // out from options_, so options_ has to stay declared before it.
    Dealer(const GameEntry& record, const PackTraits& traits, const ImageSets& sets, Rng& rng)
        : record_(record),
          options_(*record.matching),
          traits_(traits),
          sets_(sets),
          rng_(rng),
          pairs_(matchCardCount(options_.layout) / 2),
          range_(upwards(record.cards.range())) {}

    Dealt<MatchDeal> deal(MatchMemory& memory);

private:
    using Pairs = Dealt<std::vector<Pair>>;

    Pairs draw(MatchDeal& deal);
    Pairs drawPictures(const Category& category, bool named);
    Pairs drawEquations(Sign sign);
    bool names(const Category& category) const;
    std::vector<MatchPrompt> prompts(const Category& category, std::vector<Pair>& pairs) const;
    std::vector<Calculation> calculations(Sign sign, int value) const;

    // Tells whether number can make a face for the value. With picture numbers the pack must have
    // an image for it; otherwise 1 to 999 will do.
    bool hasNumber(int value) const {
        if (traits_.cards.matchingNumbers == CardTraits::Numbers::Pictures)
            return entry(sets_.firstImageSet, value);
        return value >= 1 && value <= 999;
    }
    // Ask hasNumber first: the picture entry is dereferenced without another check.
    Face number(int value, bool onSand = false) const {
        if (traits_.cards.matchingNumbers == CardTraits::Numbers::Pictures)
            return PictureFace{*entry(sets_.firstImageSet, value)};
        return NumberFace{value, onSand};
    }
    // Pictures are read by the name that the pack gives their image, other faces by their own
    // content.
    Speech spoken(const Face& face) const {
        const auto* picture = std::get_if<PictureFace>(&face);
        return picture ? speakWord(traits_.shapeName(picture->image)) : speakFace(face);
    }
    // Builds the reason for a refusal, such as "5 pairs, but only 3 values in ...".
    std::string wantedBut(std::size_t found, std::string_view what) const {
        return std::to_string(pairs_) + " pairs, but only " + std::to_string(found) + " " +
               std::string(what) + " in " + rangeText(range_);
    }

    const GameEntry& record_;
    const MatchingOptions& options_;
    const PackTraits& traits_;
    const ImageSets& sets_;
    Rng& rng_;
    // Half the cards of the layout; 0 when there is no such layout, which deal turns down before
    // drawing.
    int pairs_;
    Range range_;
};

Dealer::Pairs Dealer::drawPictures(const Category& category, bool named) {
    // Only GroupsToGroups has three sets on its first side, so only there are both sides cut. With
    // groupSets at 2 the fourthImageSet goes. A number above 3 would add null set pointers.
    auto groups = [&](std::vector<Names> side) {
        // Some packs leave out the last set of groups when both cards show groups.
        if (category.first.size() == 3) side.resize(std::size_t(traits_.cards.groupSets));
        return side;
    };
    const std::vector<Names> first = groups(category.first), second = groups(category.second);

    // Every set of a side must have the value, not just one, because the set is picked later and
    // its entry is then dereferenced unchecked.
    auto shows = [&](const std::vector<Names>& side, int value) {
        if (side.empty()) return hasNumber(value);
        return std::ranges::all_of(side, [&](Names set) { return entry(sets_.*set, value); });
    };
    std::vector<int> values;
    for (int value : numbersIn(range_))
        if (shows(first, value) && shows(second, value) &&
            (!named || entry(sets_.*category.prompt, value)))
            values.push_back(value);
    if (std::ssize(values) < pairs_) return unplayable(wantedBut(values.size(), "values"));
    // Without the shuffle the first values of the range are kept in order: three pairs from 1 to
    // 10 show 1, 2 and 3.
    if (options_.numRandom) rng_.shuffle(values);
    values.resize(std::size_t(pairs_));

    const bool onSand = traits_.cards.sandNumbers && category.kind == NumbersToGroups;
    std::vector<Pair> pairs;
    for (int value : values) {
        // Shared by both calls of face for one value, and reset for the next value.
        Names taken = nullptr;
        auto face = [&](const std::vector<Names>& side) -> Face {
            if (side.empty()) return number(value, onSand);
            std::vector<Names> open = side;
            // In GroupsToGroups, a first card from secondImageSet leaves the third and fourth for
            // its partner. A side with a single set keeps it, so both cards of DotsToDots come
            // from fifthImageSet.
            if (side.size() > 1) std::erase(open, taken);
            if (value == category.lastSetOnly) open = {side.back()};
            taken = rng_.pick(open);
            return PictureFace{*entry(sets_.*taken, value)};
        };
        // The first face has to be made before the second, which must know the set taken here.
        Face one = face(first);
        pairs.push_back({value, std::move(one), face(second)});
    }
    return pairs;
}

// The equations whose answer (of "-": the number taken from; of "x" and "/": the larger number of
// all) is `value`.
std::vector<Calculation> Dealer::calculations(Sign sign, int value) const {
    std::vector<Calculation> found;
    // Drops equations whose second number has three digits, and those whose answer no card could
    // show.
    auto offer = [&](Calculation calculation) {
        if (calculation.second < 100 && hasNumber(calculation.result()))
            found.push_back(calculation);
    };
    // For 6 this offers 5+1, 4+2 and 3+3; 6-1 to 6-5; 6x1 and 3x2; 6/1, 6/2 and 6/3. The tests on
    // n keep the larger number in front, so no sum or product comes twice with its sides swapped.
    // As n stays below the value, 1 has no equations and 6/6 is not offered.
    for (int n = 1; n < value; ++n) {
        if (sign == Sign::Plus && n <= value - n) offer({value - n, sign, n});
        if (sign == Sign::Minus) offer({value, sign, n});
        if (sign == Sign::Times && value % n == 0 && n <= value / n) offer({value / n, sign, n});
        if (sign == Sign::Divide && value % n == 0) offer({value, sign, n});
    }
    return found;
}

Dealer::Pairs Dealer::drawEquations(Sign sign) {
    const bool product = sign == Sign::Times || sign == Sign::Divide;
    std::vector<Calculation> drawn;
    // The larger count of the two rounds, for the message when neither has enough.
    std::size_t most = 0;

    // When too few equations are left, the endings are let in.
    for (const bool skip : {traits_.cards.skipsSmallEndings && options_.numRandom, false}) {
        std::vector<Calculation> offered;
        for (int value : numbersIn(range_)) {
            const int ending = value % 10;
            // Leaves out 11, 12, 13, 21 and so on, while 1, 2 and 3 themselves stay. Products and
            // quotients ignore the rule.
            if (!product && skip && value > 3 && ending >= 1 && ending <= 3) continue;
            // One answer may come twice, with two equations, unless the answers come in order.
            const std::size_t times = product ? 99 : value <= 3 || !options_.numRandom ? 1 : 2;
            for (Calculation& one : drawSome(calculations(sign, value), times, rng_))
                offered.push_back(one);
        }
        most = std::max(most, offered.size());
        // Too few in the first round leads to the second, which starts again with an empty list.
        if (std::ssize(offered) < pairs_) continue;
        // Products are mixed even when numRandom is off. The list runs by value, so cutting it
        // unmixed would leave just the equations of the smallest values.
        if (options_.numRandom || product) rng_.shuffle(offered);
        // Two cards with one answer would both fit the same partner.
        if (sign == Sign::Minus && options_.numRandom) {
            // Equations with a new answer move to the front and repeats go behind them, to be cut
            // off first. From 5-2, 7-4 and 6-1 comes 5-2, 6-1, 7-4, so two pairs get the answers 3
            // and 5. Repeats remain when there are too few different answers.
            std::set<int> answers;
            std::ranges::stable_partition(offered, [&](const Calculation& one) {
                return answers.insert(one.result()).second;
            });
        }
        if (product) {
            // Times 1 only repeats its answer. One such card is enough, while there are others.
            const auto firstOne = std::ranges::find(offered, 1, &Calculation::second);
            // The first such equation keeps its place and later ones go to the end: 4x1, 3x2, 5x1,
            // 2x2 becomes 4x1, 3x2, 2x2, 5x1. Without any there is nothing behind it to sort, and
            // stepping past the end would be invalid.
            if (firstOne != offered.end())
                std::stable_partition(firstOne + 1, offered.end(),
                                      [](const Calculation& one) { return one.second != 1; });
        }
        offered.resize(std::size_t(pairs_));
        drawn = std::move(offered);
        break;
    }
    // At least one pair is wanted here, so an empty list can only mean that both rounds fell
    // short.
    if (drawn.empty()) return unplayable(wantedBut(most, "equations"));

    std::vector<Pair> pairs;
    // The value is taken from the result, not from the number the equation was drawn for; with
    // minus and divide these differ.
    for (const Calculation& one : drawn)
        pairs.push_back({one.result(), number(one.result()), CalculationFace{one}});
    return pairs;
}

// Whether the game says which pair is to be found.
bool Dealer::names(const Category& category) const {
    using Asked = CardTraits::AskedValue;
    const Asked asked = traits_.cards.askedValue;
    // Packs with UnlessClassic name the pair just in games that are not classic.
    return category.prompt &&
           (asked == Asked::Always || (asked == Asked::UnlessClassic && !options_.classic));
}

// Asks for the pairs in the order in which they were drawn.
std::vector<MatchPrompt> Dealer::prompts(const Category& category, std::vector<Pair>& pairs) const {
    // Needs a word for every pair. drawPictures has seen to that, since draw passes it the same
    // answer of names.
    const auto wordFor = [&](const Pair& pair) {
        return traits_.shapeName(*entry(sets_.*category.prompt, pair.value));
    };
    // A square is a rectangle and a rhombus too, so the squares are gone when those are asked for.
    const auto squares = std::ranges::find(pairs, "squares", wordFor);
    // The first of the wider shapes, so one swap is enough: rhombuses, rectangles, squares becomes
    // squares, rectangles, rhombuses. Without squares, or with squares already in front, nothing
    // moves.
    const auto wider = std::ranges::find_if(pairs, [&](const Pair& pair) {
        return contains(std::array{"rectangles", "rhombuses"}, wordFor(pair));
    });
    // Swapped in the pairs themselves, so that a prompt and the pair number which deal gives to
    // the cards still belong together.
    if (squares != pairs.end() && wider < squares) std::iter_swap(squares, wider);

    // Face-down cards are to be found, whatever the pack says about touching.
    const std::string verb = !options_.faceUp              ? "find"
                             : traits_.questions.saysTouch ? "touch"
                                                           : "pick";
    std::vector<MatchPrompt> asked;
    for (const Pair& pair : pairs) {
        const std::string word = wordFor(pair);
        const bool first = asked.empty();
        std::string line =
            (first ? verb : "now " + verb) + " the " + word + std::string(category.ending);
        // Plain letter arithmetic, which works because the line begins with one of the lower-case
        // verbs or with "now".
        line[0] = static_cast<char>(line[0] - 'a' + 'A');
        asked.push_back({std::move(line), word, first});
    }
    return asked;
}

Dealer::Pairs Dealer::draw(MatchDeal& deal) {
    if (options_.pairs == NumbersToEquations) {
        // Reads deal.faceUp, so deal must set it before it calls draw. Face-down equations keep
        // their hints.
        deal.hints = !deal.faceUp || traits_.cards.hintsAtOpenEquations;
        // The sign is settled once, so all equations of a game share it.
        return drawEquations(drawSign(options_.symbol, rng_));
    }
    const auto& all = categories();
    const auto category = std::ranges::find(all, options_.pairs, &Category::kind);
    if (category == all.end())
        return unplayable("no pairs \"" + std::string(wordOf(options_.pairs)) + "\"");
    // Decided before drawing, because a named game may only use values that have a word in the
    // prompt set.
    const bool named = names(*category);
    Pairs pairs = drawPictures(*category, named);
    if (pairs && named) deal.asked = prompts(*category, *pairs);
    return pairs;
}

Dealt<MatchDeal> Dealer::deal(MatchMemory& memory) {
    if (pairs_ == 0) return unplayable("no layout " + std::to_string(options_.layout));
    MatchDeal deal;
    deal.faceUp = options_.faceUp;
    Pairs drawn = draw(deal);
    if (!drawn) return std::unexpected(drawn.error());
    // Comes after draw, which may have switched the hints on.
    if (pairs_ == 1) deal.hints = false;
    // The first prompt takes the place of the record's question, and the second line is then
    // empty.
    deal.lines = deal.asked.empty() ? record_.question.lines() : Lines{deal.asked.front().line, ""};

    using Side = MatchCard::Side;
    for (int i = 0; i < pairs_; ++i) {
        Pair& pair = (*drawn)[std::size_t(i)];
        // The speech is made from the faces before they are moved into the cards below.
        Speech one = spoken(pair.first), other = spoken(pair.second);
        deal.cards.push_back(
            {std::move(pair.first), std::move(one), pair.value, Side::First, i, {}});
        deal.cards.push_back(
            {std::move(pair.second), std::move(other), pair.value, Side::Second, i, {}});
    }
    // The cards are mixed and then take the places in order, so chance decides which card lies
    // where. Each card carries its pair number along.
    rng_.shuffle(deal.cards);
    const std::vector<Vec2> places = matchLayout(options_.layout, record_.cards, traits_.cards);
    for (std::size_t i = 0; i < places.size(); ++i) deal.cards[i].place = places[i];

    // The backs last over several games and are filled again when used up. A game that could not
    // be dealt has returned by now and uses none.
    if (memory.backs.empty()) memory.startLevel(traits_.cards);
    deal.back = memory.backs.next(rng_);
    return deal;
}

}  // namespace

Dealt<MatchDeal> dealMatching(const GameEntry& record, const PackTraits& traits,
                              const ImageSets& sets, MatchMemory& memory, Rng& rng, bool remote) {
    // Must come before the Dealer, whose constructor dereferences the matching options.
    if (!record.matching) return unplayable("a matching game without \"matching\"");
    auto deal = Dealer(record, traits, sets, rng).deal(memory);
    // The opening line may be a copy of the first prompt, so both are rewritten and stay alike.
    // The second line is left as it is.
    if (deal && remote) {
        deal->lines.first = forRemote(deal->lines.first);
        for (MatchPrompt& prompt : deal->asked) prompt.line = forRemote(prompt.line);
    }
    return deal;
}

}  // namespace ravoz

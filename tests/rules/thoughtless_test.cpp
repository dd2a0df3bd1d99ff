// Children who don't think: one always takes the smallest card, one the first, one the odd picture.
// None of them may win more often than chance gives them.
#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "content/calendar_content.h"
#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "rules/equations/choice_round.h"
#include "rules/minigames/basket.h"
#include "rules/minigames/puzzle_slots.h"
#include "rules/questions/questions.h"
#include "support/paths.h"

namespace ravoz {

namespace {

constexpr int kDeals = 300;

struct Seen {
    struct Card {
        bool right = false;
        std::optional<double> size;  // the number on it, how much it shows, or which word it is
        std::string_view color{};
        std::string picture{};  // none where the odd one is asked for
    };
    std::string_view kind;
    std::vector<Card> cards;      // from left to right
    std::vector<int> shown;       // the numbers above the cards
    bool calculated = false;      // the right number has to be worked out
    std::optional<bool> largest;  // of "True or false?": the largest number stands where it should
};

using Card = Seen::Card;

// ---- The children

// How likely a child is right who takes any of the cards that are `wanted`; nothing where there are
// none, or where a habit says nothing: then the child takes any card.
using Won = std::optional<double>;

template <class Wanted>
Won among(const Seen& seen, Wanted wanted) {
    int taken = 0, right = 0;
    for (const Card& card : seen.cards)
        if (wanted(card)) {
            ++taken;
            right += card.right;
        }
    return taken == 0 ? Won{} : double(right) / taken;
}

enum class Size { Smallest, Between, Largest };

Won ofSize(const Seen& seen, Size wanted) {
    double least = 1000, most = 0;
    for (const Card& card : seen.cards) {
        if (!card.size) return {};
        least = std::min(least, *card.size);
        most = std::max(most, *card.size);
    }
    return among(seen, [&](const Card& card) {
        return wanted == (*card.size == least  ? Size::Smallest
                          : *card.size == most ? Size::Largest
                                               : Size::Between);
    });
}

// Where several cards are right, they are neighbours.
Won between(const Seen& seen) {
    const bool one = std::ranges::count(seen.cards, true, &Card::right) == 1;
    return one ? ofSize(seen, Size::Between) : Won{};
}

// Works out the ones, and takes the card that alone ends in them.
Won endsRight(const Seen& seen) {
    if (!seen.calculated) return {};
    const double right = *std::ranges::find(seen.cards, true, &Card::right)->size;
    const bool alone = std::ranges::count_if(seen.cards, [&](const Card& card) {
                           return int(*card.size) % 10 == int(right) % 10;
                       }) == 1;
    return right > 10 && alone ? Won(1) : Won{};
}

// The card that stands out among cards that are otherwise all alike.
template <class Look>
Won odd(const Seen& seen, Look look) {
    if (seen.cards.size() < 3 || (seen.cards[0].*look).empty()) return {};
    std::map<std::string_view, int> looks;
    for (const Card& card : seen.cards) ++looks[card.*look];
    if (looks.size() != 2) return {};
    return among(seen, [&](const Card& card) { return looks[card.*look] == 1; });
}

Won newcomer(const Seen& seen) {
    if (seen.shown.empty()) return {};
    return among(seen, [&](const Card& card) { return !contains(seen.shown, int(*card.size)); });
}

Won largestInPlace(const Seen& seen) {
    if (!seen.largest) return {};
    return among(seen, [&](const Card& card) { return *card.size == *seen.largest; });
}

struct Child {
    std::string_view habit;
    Won (*plays)(const Seen&);
};
constexpr std::array kChildren{
    Child{"the first", [](const Seen& seen) { return Won(seen.cards.front().right); }},
    Child{"the last", [](const Seen& seen) { return Won(seen.cards.back().right); }},
    Child{"the smallest", [](const Seen& seen) { return ofSize(seen, Size::Smallest); }},
    Child{"one between", between},
    Child{"the largest", [](const Seen& seen) { return ofSize(seen, Size::Largest); }},
    Child{"the odd color", [](const Seen& seen) { return odd(seen, &Card::color); }},
    Child{"the odd picture", [](const Seen& seen) { return odd(seen, &Card::picture); }},
    Child{"what isn't shown yet", newcomer},
    Child{"the right ending", endsRight},
    Child{"true if the largest is in place", largestInPlace},
};

// ---- What is dealt

// Deals one line of a pack again and again.
class Table {
public:
    Table(const LevelDetails& details, const PackContent& pack)
        : sets_(details.imageSets),
          pack_(packTraits(pack.id)),
          numShapes_(int(pack.miniGames.shapeSets.size())) {}

    std::optional<Seen> deal(const GameEntry& game) {
        switch (game.gameType) {
            case GameType::equation:
            case GameType::complexEquation:
                return equation(*dealEquation(game, pack_, sets_, equations_, rng_), game);
            case GameType::sequence: return question(game);
            case GameType::question: return asksForSum(game) ? sum(game) : question(game);
            case GameType::puzzleSlots: return slots(game);
            case GameType::basketEvenOdd:
            case GameType::basketGreaterLessThan: return basket(game);
            default: return std::nullopt;
        }
    }

private:
    Seen equation(const EquationDeal& deal, const GameEntry& game) const {
        const ChoiceRound round(deal, pack_.cards);
        const bool oneBlank = deal.equation.blanks().size() == 1;
        Seen seen{.kind = oneBlank ? wordOf(game.gameType) : wordOf(QuestionKind::Sum)};
        seen.calculated = oneBlank;
        for (int i = 0; i < std::ssize(deal.cards); ++i)
            seen.cards.push_back({round.isRight(i), deal.cards[std::size_t(i)].value});
        return seen;
    }

    Seen sum(const GameEntry& game) {
        const auto asked = makeSumQuestion({game, pack_, sets_, questions_, rng_});
        return equation(
            *dealSum(asked->total, asked->numbers, game, pack_, sets_, equations_, rng_), game);
    }

    std::optional<Seen> question(const GameEntry& game) {
        const QuestionRound round = *makeRound({game, pack_, sets_, questions_, rng_});
        Seen seen{.kind = wordOf(round.kind)};
        seen.calculated = round.kind == QuestionKind::WhichIs || round.kind == QuestionKind::Story;
        for (const Choice& choice : round.choices)
            seen.cards.push_back({choice.right, sizeOf(choice, round.kind), colorOf(choice),
                                  pictureOf(choice, round.kind)});
        if (const auto* row = std::get_if<ItemRow>(&round.board)) {
            for (std::size_t i = 0; i < row->items.size(); ++i)
                if (const int* number = std::get_if<int>(&row->items[i].shown))
                    if (i != row->blank) seen.shown.push_back(*number);
            if (!seen.shown.empty()) seen.kind = "row of numbers";
        } else if (const auto* chart = std::get_if<NumberChart>(&round.board)) {
            seen.shown = chart->numbers;
            std::erase(seen.shown, chart->numbers[chart->hidden]);
        }
        if (round.kind == QuestionKind::TrueFalse)
            seen.largest = hasLargestInPlace(std::get<SignRow>(round.board).row);
        return seen;
    }

    // What a child sees of a card without a thought. Most pictures say nothing.
    static std::optional<double> sizeOf(const Choice& card, QuestionKind kind) {
        static const QuestionKinds pictures{
            QuestionKind::Named,           QuestionKind::Same,
            QuestionKind::DifferentHidden, QuestionKind::DifferentCategory,
            QuestionKind::Animal,          QuestionKind::SentenceCard};
        if (const auto* thing = std::get_if<ThingFace>(&card.face)) return thing->size;
        if (const auto* sentence = std::get_if<SentenceFace>(&card.face)) return sentence->result;
        if (pictures.has(kind)) return std::nullopt;
        return card.value;
    }

    std::string_view colorOf(const Choice& card) const {
        const auto* picture = std::get_if<PictureFace>(&card.face);
        const auto color =
            picture ? sets_.pictureColors.find(picture->image) : sets_.pictureColors.end();
        return color == sets_.pictureColors.end() ? std::string_view() : color->second;
    }

    static std::string pictureOf(const Choice& card, QuestionKind kind) {
        const auto* picture = std::get_if<PictureFace>(&card.face);
        if (!picture || kind == QuestionKind::DifferentHidden) return "";
        return picture->image + (picture->mirrored ? " turned round" : "");
    }

    // Of one calculation and its result: what a sum comes to, and what is taken from, are largest.
    static std::optional<bool> hasLargestInPlace(const std::vector<SignRow::Piece>& row) {
        std::vector<int> numbers;
        for (const SignRow::Piece& piece : row)
            if (const int* number = std::get_if<int>(&piece)) numbers.push_back(*number);
        if (numbers.size() != 3) return std::nullopt;
        const bool resultFirst = std::holds_alternative<SignRow::Mark>(row[1]);
        const Sign sign = std::get<Sign>(row[resultFirst ? 3 : 1]);
        if (resultFirst) std::ranges::rotate(numbers, numbers.begin() + 1);
        const bool grows = sign == Sign::Plus || sign == Sign::Times;
        return numbers[grows ? 2 : 0] == std::ranges::max(numbers);
    }

    std::optional<Seen> slots(const GameEntry& game) {
        const PuzzleSlotsDeal deal = *dealPuzzleSlots(
            {game, slotTraits(pack_.pack), numShapes_, slotRun_, slotLevel_, rng_});
        const SlotRound round(deal.board);
        const auto open = std::ranges::find(deal.board.slots, true, &SlotDeal::Slot::open);
        if (std::ranges::count(deal.board.slots, true, &SlotDeal::Slot::open) != 1)
            return std::nullopt;
        Seen seen{.kind = deal.set.task == SlotSet::Task::Equation ? "slots of an equation"
                                                                   : "slots of a row"};
        for (const SlotDeal::Slot& slot : deal.board.slots)
            if (const int* number = std::get_if<int>(&slot.value); number && !slot.open)
                seen.shown.push_back(*number);
        if (deal.set.task == SlotSet::Task::Equation) seen.shown.clear();
        seen.calculated =
            deal.set.task == SlotSet::Task::Equation && std::holds_alternative<int>(open->value);
        for (std::size_t piece = 0; piece < deal.board.pieces.size(); ++piece) {
            const int* number = std::get_if<int>(&deal.board.pieces[piece]);
            seen.cards.push_back({round.fits(piece, std::size_t(open - deal.board.slots.begin())),
                                  number ? std::optional<double>(*number) : std::nullopt});
        }
        return seen;
    }

    Seen basket(const GameEntry& game) {
        const BasketDeal deal = *dealBasket(game, baskets_, questions_.thresholds, rng_);
        Seen seen{.kind = wordOf(game.gameType)};
        for (const int number : deal.numbers)
            seen.cards.push_back({deal.rule.fits(number), number});
        return seen;
    }

    const ImageSets& sets_;
    const PackTraits& pack_;
    const int numShapes_;
    EquationMemory equations_;
    QuestionMemory questions_;
    BasketMemory baskets_;
    SlotRunMemory slotRun_;
    SlotLevelMemory slotLevel_;
    Rng rng_{11};
};

struct Tally {
    int deals = 0;
    double chance = 0;
    std::array<double, kChildren.size()> won{};

    double luck(std::size_t child) const { return (won[child] - chance) / deals; }
    void add(const Tally& more) {
        deals += more.deals;
        chance += more.chance;
        for (std::size_t i = 0; i < won.size(); ++i) won[i] += more.won[i];
    }
};
using Tallies = std::map<std::string_view, Tally>;  // by kind

void play(const Seen& seen, Tallies& tallies) {
    Tally& tally = tallies[seen.kind];
    const double chance = *among(seen, [](const Card&) { return true; });
    ++tally.deals;
    tally.chance += chance;
    for (std::size_t i = 0; i < kChildren.size(); ++i)
        tally.won[i] += kChildren[i].plays(seen).value_or(chance);
}

// What a habit may win above chance, in all games of a kind together and in each alone.
struct Luck {
    double ofAll = 0.12, ofEach = 0.2;
};
struct Exception {
    std::string_view kind, habit;
    Luck luck;
};
constexpr std::array kExceptions{
    // Half of these questions ask for the smallest card, and half for the largest.
    Exception{"which number", "the smallest", {0.2, 0.27}},
    Exception{"which number", "the largest", {0.2, 0.27}},
    Exception{"more or fewer", "the smallest", {0.2, 0.2}},
    Exception{"more or fewer", "the largest", {0.2, 0.2}},
    Exception{"bigger or smaller", "the smallest", {0.2, 0.2}},
    Exception{"bigger or smaller", "the largest", {0.2, 0.2}},
    // One part of a sum is always small. It is half of the answer.
    Exception{"sum", "the smallest", {0.35, 0.44}},
    // Where the numbers are never equal, the third sign only completes the row.
    Exception{"greater, less or equal", "the smallest", {0.2, 0.2}},
    Exception{"greater, less or equal", "one between", {0.2, 0.2}},
    // 7 + 4 = 3 is to be told from 7 - 4 = 3.
    Exception{"true or false", "true if the largest is in place", {0.27, 0.29}},
    // A row of four that ends at 5 leaves out a single number.
    Exception{"row of numbers", "what isn't shown yet", {0.12, 0.28}},
    // 10 more than 3 ends like 3, which is no answer.
    Exception{"step", "the right ending", {0.12, 0.25}},
};

Luck allowedLuck(std::string_view kind, std::string_view habit) {
    const auto known = std::ranges::find_if(
        kExceptions, [&](const Exception& one) { return one.kind == kind && one.habit == habit; });
    return known == kExceptions.end() ? Luck{} : known->luck;
}

// Who wins too often, and how often; nothing where nobody does.
std::string luckyOnes(const Tallies& tallies, double Luck::*allowed) {
    std::string text;
    for (const auto& [kind, tally] : tallies)
        for (std::size_t i = 0; i < kChildren.size(); ++i) {
            const std::string habit(kChildren[i].habit);
            if (tally.luck(i) <= allowedLuck(kind, habit).*allowed) continue;
            text += std::string(kind) + ": who takes " + habit + " wins " +
                    std::to_string(tally.won[i] / tally.deals) + " of the games, by chance " +
                    std::to_string(tally.chance / tally.deals) + "\n";
        }
    return text;
}

void playAll(const std::vector<GameEntry>& games, const LevelDetails& details,
             const PackContent& pack, Tallies& tallies) {
    for (std::size_t i = 0; i < games.size(); ++i) {
        Table table(details, pack);
        Tallies own;
        const auto playOn = [&](int deals) {
            while (deals-- > 0)
                if (const std::optional<Seen> seen = table.deal(games[i])) play(*seen, own);
        };
        playOn(kDeals);
        for (const auto& [kind, tally] : own) tallies[kind].add(tally);
        // Who seems lucky plays on: it may be by chance.
        if (!luckyOnes(own, &Luck::ofEach).empty()) playOn(10 * kDeals);
        INFO("game ", i + 1);
        CHECK(luckyOnes(own, &Luck::ofEach) == "");
    }
}

}  // namespace

TEST_CASE("children who don't think win no question more often than by chance") {
    const auto content = test::source() / "content";
    const LevelDetails details = loadLevelDetails(content);
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(content, id);
        Tallies tallies;
        INFO(packFolder(id));
        for (std::size_t i = 0; i < pack.gameDetails.size(); ++i) {
            INFO("level ", i + 1);
            playAll(pack.gameDetails[i], details, pack, tallies);
        }
        for (const auto& [name, pool] : pack.randomGameDetails) {
            INFO(name);
            playAll(pool, details, pack, tallies);
        }
        CHECK(tallies.size() > 10);
        CHECK(luckyOnes(tallies, &Luck::ofAll) == "");
    }
    const PackContent pack = loadPack(content, CalendarContent::kPack);
    Tallies tallies;
    INFO("calendar");
    for (const auto& [name, pool] : loadCalendar(content).calendarGameDetails) {
        INFO(name);
        playAll(pool, details, pack, tallies);
    }
    CHECK(luckyOnes(tallies, &Luck::ofAll) == "");
}

}  // namespace ravoz

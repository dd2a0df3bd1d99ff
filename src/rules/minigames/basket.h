#pragma once

#include <chrono>
#include <cstddef>
#include <string>
#include <vector>

#include "rules/dealt.h"
#include "rules/draw.h"
#include "rules/game_entry.h"
#include "rules/lines.h"
#include "rules/minigames/noun.h"
#include "rules/pack_id.h"
#include "rules/speech.h"

namespace ravoz {

// What the packs' baskets do differently. The values written here are those of most.
struct BasketTraits {
    std::chrono::milliseconds afterRuleClap{0};  // until the level hears of the win
    double scaleOfThree = 0.57;
    double digitSize = 90, numberSize = 90;  // on the things
    std::vector<std::string> handNearer{};   // things to whose middle the hand points nearer

    // How arrow keys lead over things that are counted, and over those with numbers.
    enum class Walk { oneRow, twoRows, chains };
    Walk counted = Walk::oneRow, numbered = Walk::oneRow;
};

const BasketTraits& basketTraits(PackId pack);

// Which things belong into the basket.
struct BasketRule {
    enum class Kind { all, even, odd, greater, less };
    Kind kind = Kind::all;
    int threshold = 0;

    bool counts() const { return kind == Kind::all; }
    bool compares() const { return kind == Kind::greater || kind == Kind::less; }
    bool fits(int number) const;
    std::string caption() const;  // on the basket: "even", ">12"
};

struct BasketDeal {
    static constexpr int kMostThings = 10;

    BasketRule rule;
    std::vector<int> numbers;   // one for each thing; not shown where things are counted
    bool asksPolitely = false;  // "Can you drag", not "Drag"

    int count() const { return int(numbers.size()); }
};

// How many things the baskets of one level had.
struct BasketMemory {
    std::vector<int> prevBasketItems;
};

// `thresholds` are those of the whole run, which the questions about greater and less share. A
// record is refused when any of its draws could fail.
Dealt<BasketDeal> dealBasket(const GameEntry& record, BasketMemory& memory,
                             Resting<int>& thresholds, Rng& rng);

Lines basketLines(const BasketDeal& deal, const Noun& things, bool remote);

// Its last word is "basket".
Speech basketInstruction(const BasketDeal& deal, const Noun& things, bool remote);

// One basket while it is filled.
class BasketRound {
public:
    explicit BasketRound(BasketDeal deal);
    const BasketDeal& deal() const { return deal_; }

    bool fits(std::size_t thing) const;
    enum class Put { wrong, taken, won };
    Put put(std::size_t thing);
    int taken() const;

private:
    BasketDeal deal_;
    std::vector<bool> inBasket_;
};

}  // namespace ravoz

#pragma once

#include "play/level_game.h"
#include "support/test_game.h"

#include <functional>
#include <optional>
#include <vector>

namespace ravoz::test {

// Plays a game of cards like a child who cannot read: tries one card after the other until it is
// won.
class CardPlayer {
public:
    CardPlayer(TestGame& t, std::function<LevelGame*()> game) : t_(t), game_(std::move(game)) {}

    // False when it takes too long.
    bool playUntil(const std::function<bool()>& over, int picks = 400) {
        while (!over() && picks-- > 0) {
            // The next card in turn that can be picked: a second one of a pair comes after each
            // first.
            const auto card = next();
            if (card) t_.world.touch(*card);
            t_.world.pass(card ? 750ms : 100ms);
        }
        return over();
    }

    // Where the cards lie that can be picked.
    std::vector<Vec2> open() const {
        std::vector<Vec2> places;
        if (LevelGame* game = game_())
            for (const CursorItem& item : game->cursorField().items)
                if (item.available) places.push_back(item.node->toStage());
        return places;
    }

private:
    std::optional<Vec2> next() {
        const auto cards = open();
        if (cards.empty()) return std::nullopt;
        return cards[t_.game.rng.between(0, int(cards.size()) - 1)];
    }

    TestGame& t_;
    std::function<LevelGame*()> game_;
};

}  // namespace ravoz::test

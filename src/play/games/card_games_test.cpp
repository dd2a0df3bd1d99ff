/*
 * Plays card games in a simulated world, where time passes when a case asks for it, and looks at
 * the results through display nodes, sounds and the game's result. The helpers gather records,
 * from the packs or from notation, and read numbers and open faces back off the cards. Some cases
 * play many records to their end with a simulated child, random taps or keys; others time single
 * touches against the moments at which cards turn, fall, speak or win. Waits are therefore tied to
 * the durations in the games: changing one of those can move a check to the wrong side of an
 * event.
 */
#include "play/games/built_in_games.h"

#include "content/trial.h"
#include "engine/silent_audio.h"
#include "play/scene_traits.h"
#include "rules/matching/match_layout.h"
#include "support/buttons.h"
#include "support/card_player.h"
#include "support/played_game.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <set>
#include <string>

using namespace ravoz;

namespace {

// The types registered here also decide which records `shippedGames` keeps.
GameFactories cardGames() {
    GameFactories factories;
    addBuiltInGames(factories);
    return factories;
}

// Names a record in failure messages. Layout and kind of question are added only where the record
// has them, as either may be absent.
std::string nameOf(const GameEntry& game) {
    std::string name =
        std::string(wordOf(game.gameType)) + ", " + std::string(wordOf(game.cards.category)) + " " +
        std::to_string(game.cards.startRange) + "-" + std::to_string(game.cards.endRange);
    if (game.matching) name += " in layout " + std::to_string(game.matching->layout);
    if (game.questions) name += ": " + std::string(wordOf(game.questions->kind));
    return name;
}

// Every game of cards that a pack ships, in its levels and in the pools of random levels.
std::vector<GameEntry> shippedGames(Game& game, PackId pack = PackId::Second) {
    // The choice stays in the game after the return, so `content` is that of this pack and later
    // readers of `game.packs` find it, too.
    game.packs.choose(pack);
    const PackContent& content = game.packs.content();
    const GameFactories factories = cardGames();
    std::vector<GameEntry> all;
    // Records of a type without a factory are left out, since the packs also list games that
    // `cardGames` cannot make.
    const auto take = [&](const std::vector<GameEntry>& games) {
        for (const GameEntry& one : games)
            if (factories.contains(one.gameType)) all.push_back(one);
    };
    for (const auto& level : content.gameDetails) take(level);
    for (const auto& [name, pool] : content.randomGameDetails) take(pool);
    return all;
}

// Memory games in every arrangement of their cards, below questions of one line and of two.
std::vector<GameEntry> everyArrangement(PackId pack) {
    Mistakes mistakes;
    const GameNotation notation(test::source() / "content", pack, mistakes);
    std::vector<GameEntry> all;
    for (const char* kind : {"num=group 1-10", "pic=pic 1-10"})
        for (int layout = 1; layout <= 17; ++layout) {
            // Reasons are collected because `read` wants somewhere to put them; a refused line
            // shows up in the count at the end.
            std::vector<std::string> reasons;
            // The line has to ask for just as many cards as the layout holds, so the number comes
            // from the layout.
            const int cards = matchCardCount(layout);
            for (GameEntry& game :
                 notation.read("memory " + std::string(kind) + " /" + std::to_string(cards) +
                                   " matching.layout=" + std::to_string(layout),
                               reasons))
                all.push_back(std::move(game));
        }
    // Two questions in 17 layouts each, one record per line: 2 * 17 = 34. A line that gives
    // nothing makes the sum fall short.
    REQUIRE(all.size() == 34);
    return all;
}

// One of each kind, for what doesn't hang on numbers.
std::vector<GameEntry> oneOfEachKind(Game& game) {
    std::vector<GameEntry> kinds;
    std::set<std::string> seen;
    for (GameEntry& one : shippedGames(game)) {
        // The key holds what changes the way of playing. Ranges and numbers of cards are left out,
        // so "1-10" and "1-20" of one kind count as the same.
        std::string kind = std::string(wordOf(one.gameType));
        if (one.matching) kind += one.matching->faceUp ? "face up" : "memory";
        if (one.sequence) kind += wordOf(one.cards.category);
        if (one.questions) kind += std::string(wordOf(one.questions->kind));
        // `insert` tells whether the key is new; the first record of each kind stays and later
        // ones are dropped.
        if (seen.insert(kind).second) kinds.push_back(std::move(one));
    }
    return kinds;
}

// What a child reads on a card or on the band: digits, from left to right.
int numberOn(const Node& node) {
    // Each digit is kept with its x, because the order of the children need not be the order in
    // which they are read. A "2" at 6 and a "1" at -6 sort to "12".
    std::vector<std::pair<double, std::string>> digits;
    // A lambda cannot name itself, so it is handed to itself as `self` to go down through nested
    // groups.
    const auto look = [&](auto& self, const Node& one) -> void {
        if (const auto* group = dynamic_cast<const Group*>(&one))
            for (const NodeRef& child : group->children()) self(self, *child);
        if (const auto* text = dynamic_cast<const Text*>(&one))
            digits.emplace_back(one.x, text->text());
        // The digit is the character just before "Digit" in the file name: "7Digit" gives "7".
        if (const auto* picture = dynamic_cast<const Picture*>(&one))
            if (const auto at = picture->file().find("Digit"); at != std::string::npos)
                digits.emplace_back(one.x, picture->file().substr(at - 1, 1));
    };
    look(look, node);
    std::ranges::sort(digits);
    std::string number;
    for (const auto& [x, digit] : digits) number += digit;
    // Without any digits the string is empty and `std::stoi` throws, which fails the case that
    // asked.
    return std::stoi(number);
}

// Whether a card with two sides shows its face.
bool faceUp(const CursorItem& card) {
    // The first child of such a card holds its sides, the last of them being the back: the face
    // shows while the back is hidden. A card built otherwise makes a cast to `Group&` throw.
    const auto& sides = dynamic_cast<Group&>(*card.node).children().front();
    return !dynamic_cast<Group&>(*sides).children().back()->visible;
}

}  // namespace

TEST_CASE(
    "every card game of the second grade is won by a child who tries one card after another") {
    test::TestGame t;
    const auto games = shippedGames(t.game);
    // Without this an empty or much shortened list would pass the loop below with little or
    // nothing played.
    REQUIRE(games.size() > 150);
    for (const GameEntry& game : games) {
        CAPTURE(nameOf(game));
        {
            // The inner block destroys the stage and the player before the layers are looked at,
            // so the checks after it see what a finished game leaves behind.
            test::PlayedGame played(t, cardGames(), game);
            test::CardPlayer player(t, [&] { return &played.stage.play(); });
            // A win comes in two steps: `answered` holds the time of the last right answer, and
            // `result` follows more than 300 ms later. The buttons are checked between the two.
            REQUIRE(player.playUntil([&] { return played.answered.has_value(); }));
            CHECK_FALSE(t.game.menu.buttonsActive());  // Back would throw the win away
            REQUIRE(player.playUntil([&] { return played.result.has_value(); }));
            CHECK(played.result == GameResult::Won);
            // Whoever closes the game while the last card still flies has won all the same.
            CHECK(*played.answered + 300ms < t.world->now());
            t.world.pass(300ms);
        }
        CHECK(t.game.layers.cardGroup->empty());
        CHECK(t.game.layers.equationGroup->empty());
    }
    CHECK(t.world->problems().empty());
    // The check above only tells that there are problems; this prints each of them.
    for (const std::string& problem : t.world->problems()) MESSAGE(problem);
}

TEST_CASE("games that only the other packs play are won, too") {
    // Inside this case the name hides `ravoz::Game`, so `Game{...}` below is a row of the table.
    struct Game {
        PackId pack;
        const char* notation;
    };
    using enum PackId;
    test::TestGame t;
    for (const auto& [pack, notation] : {Game{Second, "?+?=c 5-15 /5"},
                                         {First, "?+?=? 5-10 /5"},
                                         {Kindergarten, "?-?=c 2-10 /5"},
                                         {PreK, "a+?=c 3-5 /3 dotnum"},
                                         {PreK, "show num=num 1-5 /6"},
                                         {Kindergarten, "memory num=group 1-10 /8"},
                                         {PreK, "name2 sitem 1-6 /5"},
                                         {PreK, "gap ABC7 /3"},
                                         {Kindergarten, "size /3"},
                                         {First, "same /3"},
                                         {Starter, "most 1-10 /3"},
                                         {First, "pickeven 1-20 /8"}}) {
        // Captures the line itself, as the record made from it isn't at hand here.
        CAPTURE(notation);
        test::PlayedGame played(t, cardGames(), notation, pack);
        test::CardPlayer player(t, [&] { return &played.stage.play(); });
        CHECK(player.playUntil([&] { return played.result.has_value(); }));
        t.world.pass(1s);
    }
    CHECK(t.world->problems().empty());
}

TEST_CASE("a child who taps wildly, with two fingers and at any moment, breaks no game") {
    test::TestGame t;
    Rng& rng = t.game.rng;
    for (const GameEntry& game : oneOfEachKind(t.game))
        for (int round = 0; round < 6; ++round) {
            CAPTURE(nameOf(game));
            CAPTURE(round);
            test::PlayedGame played(t, cardGames(), game);
            test::CardPlayer player(t, [&] { return &played.stage.play(); });
            for (int tap = 0; tap < 60; ++tap) {
                // Asked anew before each tap, since the taps before it change which cards are
                // open.
                const auto cards = player.open();
                const Vec2 anywhere{rng.real(0, 512), rng.real(0, 384)};
                const int finger = rng.between(0, 1);
                // Mostly an open card is hit. The rest, and every tap while no card is open, land
                // at random within 512 by 384, be it on a button, the band or nothing.
                t.world.press(cards.empty() || rng.oneIn(5) ? anywhere : rng.pick(cards), finger);
                // Presses of 0 to 120 ms follow each other without a pause, so many picks come
                // before the last one has been shown to its end.
                t.world.pass(Millis(rng.between(0, 120)));
                t.world.release(finger);
            }
            // Rounds 0 to 4 must still be winnable after their 60 taps. The last is destroyed
            // right after them, with whatever moves and timers are pending.
            if (round == 5) break;  // left in the middle of everything
            CHECK(player.playUntil([&] { return played.result.has_value(); }));
            t.world.pass(1s);
        }
    CHECK(t.world->problems().empty());
}

TEST_CASE("remotes and controllers play every kind of game to its end") {
    struct Played {
        const char *model, *store;
    };
    // One device is played by remote and one by controller; `press` asks the flags which of the
    // two it is.
    for (const Played& on : {Played{"AFTT", "Amazon"}, Played{"Chromebook", "Chrome"}}) {
        CAPTURE(on.store);
        test::TestGame t({.device = {.model = on.model}}, {.appStore = on.store});
        // Without a cursor the arrows would have nothing to move, and each game below would run
        // through all its presses in vain.
        REQUIRE(t.game.flags.hasCursor());
        // Controllers send their keys through the world's helper, remotes as a bare key event with
        // nothing but a name.
        const auto press = [&](const char* key) {
            if (t.game.flags.isController) return t.world.key(key);
            t.world->remoteKey(KeyEvent{.keyName = key});
        };
        // Only who uses all four arrows comes from the end of one row into another.
        const std::array arrows{"left", "right", "up", "down"};
        for (const GameEntry& game : oneOfEachKind(t.game)) {
            CAPTURE(nameOf(game));
            test::PlayedGame played(t, cardGames(), game);
            // At 120 ms a press, 3000 presses are six minutes of game time, which leaves a random
            // walk room to find the right cards.
            for (int i = 0; i < 3000 && !played.result; ++i) {
                press(t.game.rng.oneIn(3) ? "select" : t.game.rng.pick(arrows));
                t.world.pass(120ms);
            }
            // An empty result is unequal to `Won`, so running out of presses fails here as well.
            CHECK(played.result == GameResult::Won);
            t.world.pass(1s);
        }
    }
}

TEST_CASE("cards lie apart, and off the question, the path and the buttons") {
    struct Device {
        PixelSize screen;
        const char *model, *store;  // those of TV boxes have wide buttons
    };
    for (const Device& device :
         {Device{{1024, 768}, "", ""}, Device{{1152, 768}, "", ""}, Device{{1920, 1080}, "", ""},
          Device{{1920, 1080}, "AFTT", "Amazon"}}) {
        CAPTURE(device.screen.w);
        CAPTURE(std::string(device.store));
        test::TestGame t({.device = {.model = device.model}, .screen = device.screen},
                         {.appStore = device.store});
        const auto& layers = t.game.layers;
        for (const PackId pack : kAllPacks) {
            std::vector<GameEntry> games = shippedGames(t.game, pack);
            // The packs need not ship every layout, so all 17 are added for each pack.
            std::ranges::move(everyArrangement(pack), std::back_inserter(games));
            for (const GameEntry& game : games) {
                CAPTURE(packFolder(pack));
                CAPTURE(nameOf(game));
                test::PlayedGame played(t, cardGames(), game, pack);
                // The table slides in for 700 ms; before that the cards are measured on their way.
                t.world.pass(800ms);
                std::vector<Rect> taken;
                for (const auto& line : {layers.questionText, layers.questionTextTwo}) {
                    if (line->text().empty()) continue;
                    const Rect box = line->stageBounds();
                    // The box of a line is higher than its letters. Taking 6 off the top and the
                    // bottom turns a box 30 high into one of 18.
                    const Rect letters{box.x, box.y + 6, box.w, box.h - 12};
                    CHECK_FALSE(test::onButton(layers, letters));
                    taken.push_back(letters);
                }
                for (const CursorItem& item : played.stage.play().cursorField().items) {
                    const Rect card = item.node->stageBounds();
                    // One point less on each side, so that neighbours whose edges meet or are
                    // rounded into each other don't count as overlapping.
                    const Rect inner{card.x + 1, card.y + 1, card.w - 2, card.h - 2};
                    CHECK(card.x > 8);
                    CHECK(card.right() < 504);
                    // Where the hosts' ears begin; above a road they walk higher.
                    CHECK(card.bottom() < (sceneTraits(pack).road ? 265 : 286));
                    CHECK_FALSE(test::onButton(layers, card));
                    // Each card is held against the question and the cards before it, and joins
                    // them afterwards. That compares each pair once and no card with itself.
                    for (const Rect& other : taken) CHECK_FALSE(inner.overlaps(other));
                    taken.push_back(card);
                }
            }
        }
    }
}

TEST_CASE("whatever number of cards a line asks for, they fit on the screen and off the band") {
    test::TestGame t;
    const auto content = test::source() / "content";
    for (const PackId pack : kAllPacks) {
        Mistakes mistakes;
        const GameNotation notation(content, pack, mistakes);
        // The 24 codes with 2 to 20 cards make 24 * 19 = 456 lines for each pack.
        for (const std::string code :
             {"a+b=? 4-10",       "a+b+c=? 4-10", "next5 1-10", "gap AB6",      "grid 1-10",
              "grid 1-40",        "count 1-10",   "sort 5-9",   "apples+ 1-10", "fruit 1-10",
              "name2 shape 1-10", "animal",       "same",       "odd look",     "odd kind",
              "great 1-10",       "size",         "step+1 1-9", "chart6 1-40",  "sentence+ 1-10",
              "sumcard",          "story+ 1-5",   "pair 8-10",  "even 1-40"})
            for (int cards = 2; cards <= 20; ++cards) {
                const std::string line = code + " /" + std::to_string(cards);
                std::vector<std::string> reasons;
                const auto games = notation.read(line, reasons);
                // Not every code works with every number of cards or in every pack. What the
                // notation refuses or the trial cannot deal is passed over, as only games that can
                // be played have to fit.
                if (games.empty() || !tryOut(games[0], pack, t.game.details.imageSets, {}))
                    continue;
                test::PlayedGame played(t, cardGames(), games[0], pack);
                t.world.pass(800ms);
                // The band is the first child of its group. Games without an equation may have
                // none, or a hidden one; then the cards only have to stay below 50.
                const NodeRef band = t.game.layers.equationGroup->empty()
                                         ? nullptr
                                         : t.game.layers.equationGroup->children().front();
                const double top = band && band->visible ? band->stageBounds().bottom() : 50;
                const auto items = played.stage.play().cursorField().items;
                const bool fit = std::ranges::all_of(items, [&](const CursorItem& item) {
                    const Rect card = item.node->stageBounds();
                    return card.x > 8 && card.right() < 504 && card.y > top && card.bottom() < 286;
                });
                // One check for all cards of a line, so a failure names the pack and the line once
                // instead of once for each card.
                CHECK_MESSAGE(fit, packFolder(pack), ": ", line);
            }
    }
}

TEST_CASE("answer cards are as large and as far apart as their pack and their record want") {
    struct Row {
        PackId pack;
        const char* notation;
        // `width` is that of a card on the stage, `across` the distance between the first two and
        // `down` that between the first and the last row. Where `down` is left out, its 0 demands
        // a single row.
        double width, across, down = 0;
    };
    using enum PackId;
    test::TestGame t;
    for (const Row& row :
         {Row{Second, "great 1-20 /3", 98.75, 115.5},
          {First, "great 1-20 /3", 142.2, 154},
          {First, "great 1-20 /4", 102.7, 114},
          {First, "great 1-20 /5", 86.9, 94},
          {First, "odd kind /3", 155, 154},
          {First, "odd look /4", 98.75, 115.5},
          {Starter, "most 1-9 /2", 146.15, 154},
          {Starter, "first 1-9 /4", 98.75, 114},
          {Starter, "odd look /3", 98.75, 154},
          {Kindergarten, "size /3", 155, 154},
          {Kindergarten, "odd kind /3", 98.75, 115.5},
          {PreK, "odd look /3", 155, 154},
          {PreK, "size /2 cards.spacing=90", 155, 180},
          {PreK, "name color 1-8 /6 cards.scale=1 cards.vSpacing=120", 79, 92.4, 120}}) {
        CAPTURE(std::string(row.notation));
        test::PlayedGame played(t, cardGames(), row.notation, row.pack);
        const auto cards = played.stage.play().cursorField().items;
        // The width doesn't change while the table slides in, so nothing has to wait. An example:
        // kCard is 79 wide, and at a scale of 1.25 that makes 98.75.
        CHECK(cards[0].node->stageBounds().w == doctest::Approx(row.width).epsilon(0.001));
        // `place` is where a card rests on the table, whatever the slide is doing. Without a
        // spacing in the record the distance is 1.17 widths: 98.75 * 1.17 = 115.54, which the
        // tolerance takes for 115.5.
        CHECK(cards[1].place.x - cards[0].place.x == doctest::Approx(row.across).epsilon(0.001));
        CHECK(cards.back().place.y - cards[0].place.y == row.down);
    }
}

TEST_CASE(
    "open cards of equations wiggle for an idle child in the first grade, not in the second") {
    for (const PackId pack : {PackId::First, PackId::Second}) {
        test::TestGame t;
        test::PlayedGame played(t, cardGames(), "show sum=num 3-10 /6", pack);
        const auto cards = played.stage.play().cursorField().items;
        // The nodes are shared with the game, so the list taken once shows their rotation as it
        // changes.
        const auto wiggles = [&] {
            return std::ranges::any_of(cards, [](auto& card) { return card.node->rotation != 0; });
        };
        // `passUntil` tells whether a card turned within 12 s. The first grade must give true, and
        // the second must let the whole time go by without a wiggle.
        CHECK(t.world.passUntil(wiggles, 12s) == (pack == PackId::First));
    }
}

TEST_CASE("a wrong card falls, the others close up, and the right one lands on the blank") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "a+b=? 5-12 /4");
    t.world.pass(1s);
    const auto cards = played.stage.play().cursorField().items;
    REQUIRE(cards.size() == 4);
    int sum = 0;
    // The right answer is read off the band: its text pieces are added up, and pieces of other
    // types, which hold no number to add, are skipped.
    for (const NodeRef& piece :
         dynamic_cast<Group&>(*t.game.layers.equationGroup->children().back()).children())
        if (dynamic_cast<const Text*>(piece.get())) sum += numberOn(*piece);
    const auto right =
        std::ranges::find(cards, sum, [](const CursorItem& card) { return numberOn(*card.node); });
    REQUIRE(right != cards.end());
    // Any card but the right one will do, and the first two cannot both be right.
    const auto& wrong = right == cards.begin() ? cards[1] : cards[0];

    t.world.touch(wrong.node->toStage());
    // Long enough for the fall to end and for the other three to have closed up.
    t.world.pass(650ms);
    CHECK(wrong.node->alpha == 0);
    // The mean x of the three that are left. When an outer card of four goes, the others lie half
    // a pitch off the middle of the row; only once they have closed up is their mean 256 again.
    double middle = 0;
    for (const CursorItem& card : cards)
        if (card.node != wrong.node) middle += card.node->toStage().x / 3;
    CHECK(middle == doctest::Approx(256));

    const NodeRef blank = t.world.find("Images/UI/blankCard.png");
    REQUIRE(blank);
    t.world.touch(right->node->toStage());
    // The end falls between 500 and 1050 ms after the touch. The card must already lie on the
    // blank at the first of these moments, while the game isn't won yet.
    t.world.pass(500ms);
    CHECK(right->node->toStage().x == doctest::Approx(blank->toStage().x));
    CHECK(right->node->toStage().y == doctest::Approx(blank->toStage().y));
    CHECK_FALSE(played.result);
    t.world.pass(550ms);
    CHECK(played.result == GameResult::Won);
}

TEST_CASE("a child who stops playing is shown a card, and may keep it") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "memory sum=num 4-15 /6");
    const auto cards = played.stage.play().cursorField().items;
    // Counts on the same nodes each time; they turn in place, so the list needn't be fetched
    // again.
    const auto shown = [&] { return std::ranges::count_if(cards, faceUp); };
    // The first hint comes between 8 and 8.6 s after the start, and 2 s after it was seen the card
    // must lie face down again.
    t.world.pass(8s);
    CHECK(shown() == 0);
    t.world.pass(600ms);
    REQUIRE(shown() == 1);
    t.world.pass(2s);
    CHECK(shown() == 0);

    REQUIRE(t.world.passUntil([&] { return shown() == 1; }, 9s));
    // Touching the hint makes it the child's own pick. Left alone it would have turned back within
    // 2 s, so being open after 3 shows that it was kept.
    t.world.touch(std::ranges::find_if(cards, faceUp)->node->toStage());
    t.world.pass(3s);
    CHECK(shown() == 1);
}

TEST_CASE("a card can be touched anywhere, also while it turns") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "memory sum=num 4-15 /6");
    const auto cards = played.stage.play().cursorField().items;
    REQUIRE(t.world.passUntil([&] { return std::ranges::any_of(cards, faceUp); }, 9s));
    const auto shown = std::ranges::find_if(cards, faceUp);
    // Waits for the frame in which the back comes into sight again, which is halfway through the
    // turn.
    REQUIRE(t.world.passUntil([&] { return !faceUp(*shown); }, 3s));  // just edge on
    const Rect card = shown->node->stageBounds();
    // Around the middle a card on edge is but a sliver, so the touch goes near the corner, where
    // only the card's full area can catch it.
    t.world.touch({card.right() - 5, card.bottom() - 5});
    t.world.pass(2s);
    CHECK(faceUp(*shown));
}

TEST_CASE("a card that isn't asked for shows its face for a moment, so that it can be remembered") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "memory shape=shape 1-4 /6", PackId::PreK);
    t.world.pass(1s);
    LevelGame& game = played.stage.play();
    std::size_t wrong = 0;
    while (game.isRight(wrong)) ++wrong;
    // Fetched anew on each call, because `available` is worked out when the field is made and an
    // old copy would not change.
    const auto card = [&] { return game.cursorField().items[wrong]; };
    t.world.touch(card().node->toStage());
    // Looks at 200, 800 and 1300 ms after the touch: open, still open, closed. While open the card
    // cannot be picked again; once closed it can.
    t.world.pass(200ms);
    CHECK(faceUp(card()));
    CHECK_FALSE(card().available);
    t.world.pass(600ms);
    CHECK(faceUp(card()));
    t.world.pass(500ms);
    CHECK_FALSE(faceUp(card()));
    CHECK(card().available);
}

TEST_CASE("cards that don't match lie open for a moment, and until the last one has been read") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "memory sum=num 4-15 /6");
    LevelGame& game = played.stage.play();
    const auto open = [&](std::size_t card) { return faceUp(game.cursorField().items[card]); };
    // Which cards bear sums is up to the deal, so each card is tried as the first of a pair until
    // the second turns out to be a sum.
    for (std::size_t card = 0; card < 6; ++card) {
        // Gives the pair of the last round time to be read and to close before the next is opened.
        t.world.pass(4s);
        // Picks directly, without a touch, so the checks in `CardGame::touched` don't apply.
        game.pick(card);
        t.world.pass(1s);
        // With one card open, `isRight` tells which card matches it. Starting from the next card
        // and wrapping from 5 to 0, this looks for one that neither matches nor is the open card
        // itself.
        std::size_t other = (card + 1) % 6;
        while (game.isRight(other) || other == card) other = (other + 1) % 6;
        game.pick(other);
        t.world.pass(150ms);
        const bool sum = played.stage.toSay() > 700ms;  // a number is soon said
        // Makes 800 ms since the second pick. Up to then both cards stay open, whether a sum or a
        // number is read.
        t.world.pass(650ms);
        REQUIRE(open(card));
        REQUIRE(open(other));
        if (!sum) continue;
        // Goes on frame by frame, so that a card closing even briefly before the end of the speech
        // is noticed.
        while (played.stage.toSay() > 0ms) {
            REQUIRE(open(card));
            REQUIRE(open(other));
            t.world.pass(kFrame);
        }
        t.world.pass(1s);
        CHECK_FALSE(open(card));
        CHECK_FALSE(open(other));
        // One sum is enough; the line after the loop is reached only if none of the six rounds had
        // one.
        return;
    }
    FAIL("no sum was turned up");
}

TEST_CASE("the next pair is written at once, and asked for when the last card has said its name") {
    test::TestGame t;
    // The cast to a reference throws if the world plays through other audio.
    auto& audio = dynamic_cast<SilentAudio&>(t.world->audio());
    test::PlayedGame played(t, cardGames(), "show num=num 16-19 /6", PackId::Kindergarten);
    LevelGame& game = played.stage.play();
    const auto pickRight = [&] {
        std::size_t card = 0;
        while (!game.isRight(card)) ++card;
        t.world.touch(game.cursorField().items[card].node->toStage());
    };
    t.world.pass(3s);
    pickRight();
    t.world.pass(2s);
    // Kept only from here on, so the first name found below is that of the second card and not of
    // the first.
    audio.keepHeard = true;
    pickRight();
    t.world.pass(500ms);
    // The new question stands there after 500 ms, while the name is still being said, as its
    // length is checked further down.
    CHECK(t.game.layers.questionText->text().starts_with("Now pick the "));
    t.world.pass(3s);

    const auto& heard = audio.heard();
    const auto name = std::ranges::find(heard, channel::kNumber, &SilentAudio::Heard::channel);
    const auto next = std::ranges::find(heard, "Audio/nowPickThe.mp3", &SilentAudio::Heard::file);
    // The inner parentheses are needed, since doctest cannot take apart an expression with `&&`.
    REQUIRE((name != heard.end() && next != heard.end()));
    const Millis length = t.game.sounds.file(name->file)->length;
    REQUIRE(length > 500ms);
    // The question may start at most two frames before the name ends. A name that starts at 100 ms
    // and lasts 800 allows it from just after 900 ms less two frames.
    CHECK(next->start > name->start + length - 2 * kFrame);
}

TEST_CASE("a question that has been answered is not read on") {
    test::TestGame t;
    test::PlayedGame played(t, cardGames(), "show color=color 1-2 /4", PackId::PreK);
    LevelGame& game = played.stage.play();
    for (int pick = 0; pick < 4; ++pick) {
        // Picks 0 and 2 come after 4 s of quiet, picks 1 and 3 just 50 ms after them, which makes
        // two quick pairs.
        t.world.pass(pick % 2 == 0 ? 4000ms : 50ms);  // two fingers, nearly at once
        std::size_t card = 0;
        while (!game.isRight(card)) ++card;
        game.pick(card);
    }
    // Input opens once more before the win is reported, and in that gap the question can be asked
    // for again.
    REQUIRE(t.world.passUntil([&] { return played.stage.inputOpen(); }, 1s));
    t.world.touch(t.game.layers.instructionsReplayButton->toStage());
    REQUIRE(played.stage.toSay() > 1s);
    REQUIRE(t.world.passUntil([&] { return played.result.has_value(); }, 1s));
    // More than a second was left to say and the win came within one, so silence here means that
    // the speech was cut off and didn't simply end.
    CHECK(played.stage.toSay() == 0ms);
}

TEST_CASE("what is won cannot be left while the last pairs still hop") {
    test::TestGame t;
    for (const char* notation : {"show num=num 1-5 /4", "memory num=num 1-5 /4"}) {
        CAPTURE(notation);
        test::PlayedGame played(t, cardGames(), notation);
        LevelGame& game = played.stage.play();
        t.world.pass(3s);
        // Four right cards 80 ms apart: the last is touched 240 ms after the first.
        for (int pick = 0; pick < 4; ++pick) {
            std::size_t card = 0;
            while (!game.isRight(card)) ++card;
            t.world.touch(game.cursorField().items[card].node->toStage());
            t.world.pass(80ms);
        }
        REQUIRE(t.world.passUntil([&] { return played.answered.has_value(); }, 2s));
        // Stops at whichever comes first. If the buttons came back before the win, the result
        // would still be empty and the check below would fail.
        const auto wonOrLeft = [&] { return played.result || t.game.menu.buttonsActive(); };
        REQUIRE(t.world.passUntil(wonOrLeft, 2s));
        CHECK(played.result == GameResult::Won);
    }
}

TEST_CASE("a hand shows where to count from, until the child knows") {
    test::TestGame t;
    // One pick comes before the hand would appear and one after it, with 700 ms as the dividing
    // line.
    for (const Millis firstPick : {600ms, 2000ms}) {
        CAPTURE(firstPick.count());
        test::PlayedGame played(t, cardGames(), "grid 30-60 /10");
        LevelGame& game = played.stage.play();
        t.world.pass(firstPick);
        CHECK((t.world.find("cursor") != nullptr) == (firstPick > 700ms));
        const auto cards = game.cursorField().items;
        for (std::size_t i = 0; i < cards.size(); ++i)
            if (game.isRight(i)) {
                t.world.touch(cards[i].node->toStage());
                break;
            }
        // In the first run this is past the time at which the hand would have come, so an early
        // pick must keep it away; in the second it must have gone.
        t.world.pass(1s);
        CHECK_FALSE(t.world.find("cursor"));
    }
}

TEST_CASE("two questions in a row are about the same things, which stay on the screen") {
    test::TestGame t;
    const auto games = shippedGames(t.game);
    // Looks for a shipped record whose question kind is `HowManyAre`, as its things can serve two
    // questions.
    const auto sort = std::ranges::find_if(games, [](const GameEntry& game) {
        return game.questions && game.questions->kind == QuestionKind::HowManyAre;
    });
    REQUIRE(sort != games.end());
    // These three live outside the loop, so the second stage finds what the first has left in
    // them.
    RunMemory run;
    LevelMemory level({}, t.game.rng);
    Effects effects(t.game, t.game.run);
    // A reference to the live list of children, while `shown` below keeps a copy from the first
    // stage.
    const auto& board = t.game.layers.equationGroup->children();
    std::vector<NodeRef> shown;
    // `CardGame::touched` lets picks count only in this state.
    t.game.menu.enter(ScreenState::game);

    // The first stage is told that the same record comes next, the second that nothing does. Each
    // stage is destroyed at the end of its pass.
    for (const bool first : {true, false}) {
        CAPTURE(first);
        std::optional<GameResult> result;
        LevelStage stage(t.game,
                         {.record = *sort,
                          .traits = packTraits(PackId::Second),
                          .run = run,
                          .level = level,
                          .effects = effects,
                          .next = first ? &*sort : nullptr},
                         [&](GameResult how) { result = how; });
        REQUIRE(stage.start(cardGames()));
        t.world.pass(1s);
        if (first) shown = board;
        // In the second pass this compares the nodes themselves, so things drawn anew would fail
        // even if they looked alike.
        CHECK(board == shown);
        test::CardPlayer player(t, [&] { return &stage.play(); });
        REQUIRE(player.playUntil([&] { return result.has_value(); }));
        t.world.pass(1s);
        // With a next question on the same things they stay fully visible after the win; after the
        // last one they have faded out.
        CHECK(shown.back()->alpha == (first ? 1 : 0));
    }
    // Both stages are gone by now, and the things must have gone with the last of them.
    CHECK(board.empty());
}

/*
 * Deals each kind of game in each pack and compares the question on the screen with the words of
 * the sound files played meanwhile. SilentAudio keeps a list of what was played, spokenWords turns
 * files into words, and bareWords brings both sides into one form before fits compares them.
 */
#include "engine/silent_audio.h"
#include "play/games/built_in_games.h"
#include "support/played_game.h"
#include "support/spoken.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <sstream>
#include <string>
#include <string_view>

using namespace ravoz;

namespace {

// Every game that asks something, with some numbers.
const std::string kGames = R"(
show num=num 1-5 /6, memory num=num 1-5 /6, show num=group 1-5 /6, memory num=group 1-5 /6,
show group=group 1-5 /6, memory group=group 1-5 /6, show num=dots 1-5 /6, show dots=dots 1-5 /6,
show shape=shape 1-6 /6, memory shape=shape 1-6 /6, show shape=item 1-6 /6,
memory shape=item 1-6 /6, show sitem=sitem 1-6 /6, memory sitem=sitem 1-6 /6,
show color=color 1-6 /6, memory color=color 1-6 /6, show color=item 1-6 /6,
memory color=item 1-6 /6, show citem=citem 1-6 /6, memory citem=citem 1-6 /6,
show color=word 1-6 /6, show citem=word 1-6 /6, memory pic=pic 1-6 /6, show sum=num 4-15 /6,
memory sum=num 4-15 /6, show diff=num 4-15 /6, memory diff=num 4-15 /6, memory sums=num 6-15 /6,
memory x=num 4-15 /6, a+b=? 5-12 /4, a+?=c 5-12 /4, a+b+c=? 6-12 /4, grid 1-20 /10, next5 1-20 /4,
gap5 1-20 /4, next AB6 /3, count 1-9 /3, count2 4-20 /3, count5 5-50 /3, count10 10-100 /3,
sort 2-6 /3, apples+ 2-9 /3, apples- 2-9 /3, fruit 1-9 /2, fruit 1-9 /3, most 1-9 /3,
first 1-9 /3, great 1-9 /2, great 1-9 /3, big 1-9 /2, big 1-9 /3, size /2, size /3,
name shape 1-10 /5, name sitem 1-6 /5, name color 1-8 /5, name citem 1-8 /5, name number 1-9 /5,
name2 shape 1-6 /5, name2 sitem 1-6 /5, name2 color 1-6 /5, name2 citem 1-6 /5, same /3,
odd look /3, odd kind /3, step+1 1-20 /3, step-10 20-300 /3, compare 1-20, compare2 1-20,
sign 5-20, chart8 1-50 /3, true+ 2-9, balance± 2-9, sentence+ 6-10 /3, sentence- 6-10 /3,
sumcard /3, story+ 4-20 /3, storysign 4-20, pair 3-12 /4, trio 4-15 /5, even 1-20 /3,
pickeven 1-20 /8, pickside 1-100 /12)";

// What may be said where something else is written. A number may follow both.
struct Otherwise {
    const char *written, *said;
};
// The said form replaces only the beginning, and the rest must follow unchanged: "pick the numbers
// less than 7" is matched by "pick the numbers that are less than 7".
constexpr std::array kOtherwise{
    Otherwise{"which number is even", "which one is even"},
    Otherwise{"which number is odd", "which one is odd"},
    Otherwise{"pick the numbers greater than", "pick the numbers that are greater than"},
    Otherwise{"pick the numbers less than", "pick the numbers that are less than"},
};

// "One plus two is?"
bool isEquation(const std::string& said) {
    return (said.contains(" plus ") || said.contains(" minus ")) && said.contains(" is");
}

// Silence never fits. An empty written text is contained in any other, so a game that writes
// nothing passes as soon as something is said.
bool fits(const std::string& written, const std::string& said) {
    // These two texts do not tell the task itself, so hearing the equation is enough in their
    // place.
    if (written == "solve the equation" || written == "whats missing")
        if (isEquation(said)) return true;
    return (!said.empty() && said.contains(written)) ||
           std::ranges::any_of(kOtherwise, [&](const Otherwise& one) {
               return written.starts_with(one.written) &&
                      said == one.said + written.substr(std::string_view(one.written).size());
           });
}

}  // namespace

TEST_CASE("a child who cannot read hears what every game asks") {
    GameFactories factories;
    addBuiltInGames(factories);
    for (const char* store : {"Google Play", "Amazon FTV"})
        for (const PackId pack : kAllPacks) {
            const std::string where = std::string(store) + ", " + std::string(wordOf(pack));
            CAPTURE(where);
            test::TestGame t({}, {.appStore = store});
            // A cast to a reference throws if the world has another kind of audio, so the test
            // cannot go on without its list.
            auto& audio = dynamic_cast<SilentAudio&>(t.world->audio());
            audio.keepHeard = true;
            std::istringstream games(kGames);
            // The list is split at commas, and std::ws drops the spaces and line breaks before
            // each game.
            for (std::string game; std::getline(games >> std::ws, game, ',');)
                for (int deal = 0; deal < 6; ++deal) {
                    CAPTURE(game);
                    // Must come before the game is dealt, or words of the deal before could answer
                    // for this one.
                    audio.forgetHeard();
                    const test::PlayedGame played(t, factories, game, pack);
                    const auto& layers = t.game.layers;
                    // Read before time passes, so that it is the question as dealt. The two parts
                    // of the question are joined as one sentence.
                    const std::string written = test::bareWords(layers.questionText->text() + " " +
                                                                layers.questionTextTwo->text());
                    // Time for the whole question to be spoken.
                    t.world.pass(6s);
                    std::string said;
                    for (const SilentAudio::Heard& one : audio.heard())
                        if (const auto words = test::spokenWords().find(one.file);
                            words != test::spokenWords().end() && !one.cut)
                            said += words->second + " ";
                    said = test::bareWords(said);
                    CAPTURE(written);
                    CHECK_MESSAGE(fits(written, said), "it says \"" << said << "\"");
                }
        }
}

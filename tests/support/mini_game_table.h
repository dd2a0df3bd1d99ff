/*
 * Sets up one mini-game from a line of text and lets a test play it, follow what is said and
 * measure how long it takes. The members build on each other in the order of their declaration:
 * the game's world, its audio, the played game, then the way of playing.
 */
#pragma once

#include "engine/silent_audio.h"
#include "minigames/mini_games.h"
#include "support/played_game.h"
#include "support/spoken.h"
#include "support/way.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace ravoz::test {

using Words = std::vector<std::string>;

inline GameFactories miniGames() {
    GameFactories factories;
    addMiniGames(factories);
    return factories;
}

// One mini-game alone on the screen, with a child who looks and listens.
struct MiniGameTable {
    MiniGameTable(std::string_view line, PackId pack, Played how = Played::byTouch,
                  std::uint64_t seed = 7, HeadlessOptions machine = {})
        : t(std::move(machine), editionOf(how), seed),
          played(t, miniGames(), line, pack),
          way(wayOf(how, world, rng)) {}

    // What has been said since the last call; "|" marks what was cut short.
    Words said() {
        Words words;
        // The member heard moves on with the loop, so the next call begins where this one stopped.
        for (; heard < audio.heard().size(); ++heard) {
            const SilentAudio::Heard& clip = audio.heard()[heard];
            const auto spoken = spokenWords().find(clip.file);
            // Sounds without words, such as effects, are left out.
            if (spoken == spokenWords().end()) continue;
            // Up to 60 ms may be missing: a clip of 900 ms stopped after 850 counts as whole, one
            // stopped after 500 gets the "|".
            const bool cut =
                clip.cut && audio.load(clip.file)->length - (*clip.end - clip.start) > 60ms;
            words.push_back(bareWords(spoken->second) + (cut ? "|" : ""));
        }
        return words;
    }
    // Counts from the beginning of the game, whatever said() has already returned.
    long times(const std::string& sound) const {
        return std::ranges::count(audio.heard(), "Audio/" + sound + ".mp3",
                                  &SilentAudio::Heard::file);
    }
    const std::string& question() const { return t.game.layers.questionText->text(); }
    std::size_t hand() const { return played.stage.hand().item; }
    bool inFinale() const { return played.stage.show() == LevelStage::Show::finale; }

    Millis untilOver() {
        const Millis begun = world->now();
        REQUIRE(world.passUntil([this] { return played.result.has_value(); }, 20s));
        return world->now() - begun;
    }

    TestGame t;
    Headless& world = t.world;
    SilentAudio& audio = listening(t);
    PlayedGame played;
    LevelGame& game = played.stage.play();
    Rng rng{5};
    std::unique_ptr<Way> way;
    std::size_t heard = 0;

private:
    // Runs before played is made, so sounds from the very start of the game are kept too.
    static SilentAudio& listening(TestGame& t) {
        auto& audio = dynamic_cast<SilentAudio&>(t.world->audio());
        audio.keepHeard = true;
        return audio;
    }
};

}  // namespace ravoz::test

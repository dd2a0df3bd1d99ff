/*
 * Leads from a map into a level: it plays the sounds, fades out the music and covers the screen
 * with white before the level is entered.
 */
#include "map/hand_over.h"

#include "app/music.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kMusicFade{1000};

}  // namespace

void ringForLevel(Game& game, bool touched) {
    if (touched) game.sounds.click(game.flags.clicksApart);
    game.sounds.play("harpTransitionSound", channel::kLevelStarts);
}

void handOver(Game& game, Scope& visit, const LevelStart& start, Action covered) {
    fadeMusicOut(game, kMusicFade);
    for (const auto& [node, alpha] :
         {std::pair<NodeRef, double>{game.layers.backButton, 0}, {game.layers.bgWhite, 1}})
        visit.move(node, {.alpha = alpha, .time = kWhiteComes, .ease = Ease::outExpo});
    // `start` is copied because the caller's may be gone by then; game and visit must outlive the
    // wait.
    visit.after(kWhiteComes, [&game, &visit, start, covered = std::move(covered)] {
        game.layers.bgWhite->alpha = 1;
        game.layers.backButton->alpha = 0;
        // Runs under full white, so its changes are not seen.
        covered();
        visit.end();
        game.screens->enterLevel(start);
    });
}

Emitter confettiAt(Vec2 place) {
    return fireworks("Images/confettiParticle.png", 12, 40, place, Colour::bytes(255, 255, 200));
}

}  // namespace ravoz

/*
 * Runs a cycle in which one animal at a time walks into a lower corner, stays and walks out. The
 * timers in cycle_ drive it: start() books the first arrival, and each arrival books its own
 * leaving and the next arrival. A Figure holds the pictures and movements of one visit, and
 * figure_ keeps it until the walk out is over. After stop() nobody new comes, but an animal that
 * is there still walks out.
 */
#include "menus/roaming_figures.h"

#include "fx/game_icon.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <utility>

namespace ravoz {

namespace {

struct MenuCharacter {
    const char* character;
    double inset;  // how far it comes in
};
constexpr std::array kMenuCharacters{MenuCharacter{"RalphieV2", 45}, MenuCharacter{"PinkieV2", 45},
                                     MenuCharacter{"PeteV2", 55}};

// Counted from an arrival, the animal turns at 5700 ms, is dropped at 6700 and the next comes at
// 8200. kNext must stay above kStays + kWalksOut, because the timer that drops a figure would
// otherwise drop the new one. kWalksOut must not be shorter than kWalk, or the animal vanishes on
// its way.
constexpr Millis kFirst{2000}, kStays{5700}, kNext{8200}, kWalksOut{1000};
constexpr Millis kWalk{kFrame * 50};
constexpr double kBeyondEdge = 200, kFeetBelow = 10;

const CharacterEntry& hostNamed(const char* name, const Game& game) {
    const auto found = game.characterDetails.find(name);
    assert(found != game.characterDetails.end() &&
           "hosts.tsv has no such host with a face that moves");
    return found->second;
}

}  // namespace

// The order of the members matters: effects and body are made with scope, and icon with effects,
// host and body.
struct RoamingFigures::Figure {
    // It stands in a corner of its own, in which x leads into the screen.
    Figure(Game& game, const MenuCharacter& who, Side side, const std::vector<MoveOption>* moves)
        : scope(game.engine),
          effects(game, scope),
          host(hostNamed(who.character, game)),
          body(scope.own(game.layers.titleGroup->add<Group>())->add<Group>()),
          icon(effects, host, body, {0, -host.icon.height}, {.large = true, .moves = moves}) {
        // The corner is mirrored on the right, so an inset of 45 means 45 inwards from either
        // edge. A resize moves only the corner; the body's own place in it, and a walk under way,
        // stay as they are.
        const auto stand = [this, side] {
            const ScreenMetrics& now = effects.game.engine.stage().metrics();
            Group& corner = *body->parent();
            corner.place(
                {side == Side::left ? now.screen.x : now.screen.right(), now.screen.bottom()});
            corner.xScale = side == Side::left ? 1 : -1;
        };
        stand();
        scope.onResize(stand);
        body->place({-kBeyondEdge, kFeetBelow});
        icon.shadow()->remove();  // below the screen
        walkTo(who.inset);
    }

    // The base view lasts as long as the walk, and the face turns to the front on arrival. This
    // serves both ways, in and out.
    void walkTo(double x) {
        scope.move(body, {.x = x, .time = kWalk});
        icon.gameIconStartJump();
        icon.face().gameIconShowBaseView();
        scope.after(kWalk, [this] { icon.face().gameIconShowFrontView(); });
    }

    void leave() {
        leaving = true;
        body->xScale = -1;
        walkTo(-kBeyondEdge);
    }

    Scope scope;
    Effects effects;
    const CharacterEntry& host;
    std::shared_ptr<Group> body;  // its feet
    GameIcon icon;
    bool leaving = false;
};

// The number of characters is an index that none of them has, so the first choice is among all.
RoamingFigures::RoamingFigures(Game& game)
    : game_(game), cycle_(game.engine), prevSelectedCharAnim_(kMenuCharacters.size()) {}
RoamingFigures::~RoamingFigures() = default;

void RoamingFigures::start() {
    cycle_.after(kFirst, [this] { showNext(); });
}

void RoamingFigures::stop() {
    const bool leaving = figure_ && figure_->leaving;
    // The timer that drops the leaving figure is in cycle_, so the cycle must not be ended here;
    // only the next arrival is called off.
    if (leaving) return next_.cancel();
    // This has to come before sendAway(), which books the dropping of the figure in the same
    // scope.
    cycle_.end();
    sendAway();
}

void RoamingFigures::showNext() {
    addAnimalCharacterAnim(game_.rng.coin() ? Side::left : Side::right);
}

void RoamingFigures::addAnimalCharacterAnim(Side side) {
    std::vector<std::size_t> others;
    // Leaving out the last one keeps the same animal from coming twice in a row.
    for (std::size_t i = 0; i < kMenuCharacters.size(); ++i)
        if (i != prevSelectedCharAnim_) others.push_back(i);
    prevSelectedCharAnim_ = game_.rng.pick(others);
    const MenuCharacter& who = kMenuCharacters[prevSelectedCharAnim_];
    // The levels of the youngest say how each of their hosts shows its joy.
    const auto& levels = game_.packs.preKLevels();
    const auto level = std::ranges::find(levels, who.character, &LevelEntry::character);
    const auto& moves = game_.details.moveOptions;
    // An animal without a level, or whose level names an unknown style, gets a null list of moves.
    const auto own = level == levels.end() ? moves.end() : moves.find(level->levelMoveStyle);
    figure_ =
        std::make_unique<Figure>(game_, who, side, own == moves.end() ? nullptr : &own->second);
    cycle_.after(kStays, [this] { sendAway(); });
    next_ = cycle_.after(kNext, [this] { showNext(); });
}

void RoamingFigures::sendAway() {
    // Does nothing when nobody is there or the animal is already on its way out, so it is not
    // dropped twice.
    if (!figure_ || figure_->leaving) return;
    figure_->leave();
    cycle_.after(kWalksOut, [this] { figure_.reset(); });
}

}  // namespace ravoz

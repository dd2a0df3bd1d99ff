#include "menus/roaming_figures.h"

#include "fx/char_icon.h"

#include <algorithm>
#include <array>
#include <utility>

namespace ravoz {

namespace {

struct MenuCharacter {
    const char* character;
    double inset;  // how far it comes in
};
constexpr std::array kMenuCharacters{MenuCharacter{"RalphieV2", 45}, MenuCharacter{"PinkieV2", 45},
                                     MenuCharacter{"PeteV2", 55}};

constexpr Millis kFirst{2000}, kStays{5700}, kNext{8200}, kFirstBlink{2000}, kWalksOut{1000};
constexpr int kMoveSpeed = 50;  // frames of a walk
constexpr double kBeyondEdge = 200, kFeetBelow = 10;

}  // namespace

struct RoamingFigures::Figure {
    Figure(Game& game, const std::shared_ptr<Group>& layer, const MenuCharacter& who, Side from)
        : scope(game.engine),
          icon(game, layer, game.characterDetails.find(who.character)->second.icon, "Title", 2),
          side(from) {
        const ScreenLayout screen = game.screen();
        const auto& body = icon.gameIcon();
        body->anchor(0.5, 1);
        body->y = icon.initY = screen.screenEdgeY + kFeetBelow;
        if (side == Side::right) body->xScale = -1;
        outside = side == Side::left ? screen.screenOriginX - kBeyondEdge
                                     : screen.screenEdgeX + kBeyondEdge;
        body->x = outside;
        walkTo(side == Side::left ? screen.screenOriginX + who.inset
                                  : screen.screenEdgeX - who.inset);

        // The hosts of the youngest say how each is happy, and how long its walk takes.
        const auto& levels = game.packs.preKLevels();
        const auto level = std::ranges::find(levels, who.character, &LevelEntry::character);
        if (level != levels.end()) {
            const auto& moves = game.details.moveOptions;
            const auto style = moves.find(level->levelMoveStyle);
            if (style != moves.end() && !style->second.empty()) move = style->second.front();
        }
        icon.gameIconStartJump(move.inPlaceAnim.id);
        icon.gameIconShowBaseView();
        scope.after(move.animation.duration, [this] { icon.gameIconShowFrontView(); });
        scope.after(kFirstBlink, [this] { icon.gameIconBlinkEyes(); });
    }

    void walkTo(double targetX) {
        walk.cancel();
        walk =
            scope.eachFrame([this, origX = icon.gameIcon()->x, targetX, moveFrame = 0]() mutable {
                icon.gameIcon()->x = origX + (targetX - origX) * moveFrame / kMoveSpeed;
                moveFrame = std::min(moveFrame + 1, kMoveSpeed);
            });
    }

    void leave() {
        leaving = true;
        icon.gameIcon()->xScale *= -1;
        walkTo(outside);
        icon.gameIconStartJump(move.inPlaceAnim.id);
    }

    Scope scope;
    CharIcon icon;
    Side side;
    double outside = 0;
    MoveOption move;
    Handle walk;
    bool leaving = false;
};

RoamingFigures::RoamingFigures(Game& game)
    : game_(game), cycle_(game.engine), prevSelectedCharAnim_(kMenuCharacters.size()) {}
RoamingFigures::~RoamingFigures() = default;

void RoamingFigures::startShowCharactersOnMenu() {
    cycle_.after(kFirst, [this] { showCharacterOnMenuSlot2(); });
}

void RoamingFigures::stopCharactersOnMenu() {
    const bool leaving = figure_ && figure_->leaving;
    if (leaving) return next_.cancel();
    cycle_.end();
    endCharacterAnimOnMenu();
}

void RoamingFigures::showCharacterOnMenuSlot2() {
    addAnimalCharacterAnim(game_.rng.coin() ? Side::left : Side::right);
}

void RoamingFigures::addAnimalCharacterAnim(Side side) {
    std::vector<std::size_t> others;
    for (std::size_t i = 0; i < kMenuCharacters.size(); ++i)
        if (i != prevSelectedCharAnim_) others.push_back(i);
    prevSelectedCharAnim_ = game_.rng.pick(others);
    figure_ = std::make_unique<Figure>(game_, game_.layers.titleGroup,
                                       kMenuCharacters[prevSelectedCharAnim_], side);
    cycle_.after(kStays, [this] { endCharacterAnimOnMenu(); });
    next_ = cycle_.after(kNext, [this] { showCharacterOnMenuSlot2(); });
}

void RoamingFigures::endCharacterAnimOnMenu() {
    if (!figure_ || figure_->leaving) return;
    figure_->leave();
    cycle_.after(kWalksOut, [this] { figure_.reset(); });
}

}  // namespace ravoz

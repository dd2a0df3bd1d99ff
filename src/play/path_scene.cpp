#include "play/path_scene.h"

#include "app/tunables.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr Size kShadow{44, 9};
constexpr double kShadowGone = 60;  // when the host is so high above the ground

std::string interfacePicture(const std::string& name) { return "Images/UI/" + name + ".png"; }

Vec2 startOf(const PathAnimation& walk) {
    const Point p = walk.start.value_or(walk.origpath.front());
    return {p.x, p.y};
}
Vec2 finishOf(const PathAnimation& walk) {
    const Point p = walk.finish.value_or(walk.origpath.back());
    return {p.x, p.y};
}

}  // namespace

PathScene::PathScene(Game& game, Scope& level, const LevelPlan& plan, const SceneTraits& traits)
    : game_(game), level_(level), path_{.level = plan.level()} {
    const ScreenLayout screen = game.screen();
    const LevelDetails& details = game.details;
    const auto& walks = details.waypoints.at(plan.level().levelMoveStyle);

    const BackgroundOption& ground = details.backgroundOptions.at(plan.level().levelSetting);
    const auto gameBackground = level.own(game.layers.gameGround->add<Picture>(
        interfacePicture(ground.image), Size{ground.width, ground.height}));
    gameBackground->anchor(0.5, 1);
    gameBackground->place(
        {screen.halfW + ground.xOffset, 270 + ground.height / 2 + ground.yOffset});

    const auto& path = game.layers.gamePathGroup;
    const CharacterEntry& host = game.characterDetails.at(plan.level().character);
    path->place({host.pathOffset.x, host.pathOffset.y});
    path->alpha = 0;
    addMarkers(walks, plan.numWaypoints(), traits.markerTint);

    const Vec2 end = finishOf(walks.back());
    starY_ = end.y - traits.starHeight;
    starGlow_ = level.own(game.layers.gameGround->add<Picture>(interfacePicture("starGlow"),
                                                               Size{48, 48}, Vec2{end.x, starY_}));
    path_.worldStar = level.own(game.layers.gameGround->add<Picture>(
        interfacePicture("worldStar"), Size{15, 14}, Vec2{end.x, starY_}));
    path_.worldStar->alpha = starGlow_->alpha = 0;
    level.eachFrame([this] {
        worldStarFloat();
        castShadow();
    });

    for (const PathAnimation& walk : walks) stops_.push_back(startOf(walk));
    shadow_ = level.own(path->add<Picture>(interfacePicture("worldShadow"), kShadow));
    const auto icon = level.own(path->add<Picture>(interfacePicture(host.icon.image),
                                                   Size{host.icon.width, host.icon.height},
                                                   startOf(walks.front())));
    icon->anchor(host.icon.anchor.x, host.icon.anchor.y);
    icon->name = "gameIcon";
    path_.gameIcon = icon;
}

void PathScene::addMarkers(const std::vector<PathAnimation>& walks, int waypoints, Colour tint) {
    for (int i = 1; i <= waypoints; ++i) {
        const auto& walk = walks.at(std::size_t(i - 1));
        // The last stop is where the last walk ends.
        const Vec2 stop =
            i < waypoints || i == 1 ? startOf(walk) : finishOf(walks[std::size_t(i - 2)]);
        const auto marker = level_.own(game_.layers.gamePathGroup->add<Picture>(
            interfacePicture(std::to_string(i)), Size{20, 15},
            stop + Vec2{walk.textOffset.x, walk.textOffset.y}));
        marker->tint = tint;
        path_.gamePathText.push_back(marker);
    }
}

void PathScene::show() {
    for (const NodeRef& node :
         {NodeRef(game_.layers.gamePathGroup), NodeRef(path_.worldStar), NodeRef(starGlow_)})
        level_.move(node, {.alpha = 1, .time = 700ms, .ease = Ease::outExpo});
}

// On the ground below the host, however high it hops.
void PathScene::castShadow() {
    const Node& host = *path_.gameIcon;
    const Vec2 at = shadow_->parent()->fromStage(host.toStage());
    const auto next = std::ranges::find_if(stops_, [&](Vec2 stop) { return stop.x > at.x; });
    double ground = next == stops_.end() ? stops_.back().y : next->y;
    if (next != stops_.begin() && next != stops_.end())
        ground += (next[-1].y - next->y) * (next->x - at.x) / (next->x - next[-1].x);
    shadow_->place({at.x, ground + host.height / 2 - 1});
    shadow_->scale(std::clamp(1 - (ground - at.y) / kShadowGone, 0.0, 1.0));
}

void PathScene::worldStarFloat() {
    path_.worldStar->y = starY_ + tunables::floatRangeStar * std::sin(++frame_ / 30.0);
    starGlow_->scale(1 + 0.12 * std::sin(frame_ / 20.0));
    if (!path_.worldStar->isOnStage()) starGlow_->visible = false;  // it has flown away
}

}  // namespace ravoz

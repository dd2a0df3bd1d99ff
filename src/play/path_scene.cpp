/*
 * Builds the ground, path and goal star of one level and keeps them moving. The constructor puts
 * everything in place but leaves the path and the star transparent, until show fades them in.
 * After that two functions run each frame: one floats the star, the other keeps the shadow on the
 * ground under the host. Nodes, moves and frame functions all belong to the level's scope, which
 * has to outlive this object's use of them.
 */
#include "play/path_scene.h"

#include "app/tunables.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr Size kShadow{44, 9};
constexpr double kShadowGone = 60;  // when the host is so high above the ground

std::string interfacePicture(const std::string& name) { return "Images/UI/" + name + ".png"; }

// The argument of value_or is evaluated even when the walk names its own start or finish, so
// origpath must hold at least one point in either case.
Vec2 startOf(const PathAnimation& walk) { return walk.start.value_or(walk.origpath.front()); }
Vec2 finishOf(const PathAnimation& walk) { return walk.finish.value_or(walk.origpath.back()); }

}  // namespace

PathScene::PathScene(Effects& effects, const LevelPlan& plan, const SceneTraits& traits)
    : game_(effects.game),
      level_(effects.scope),
      path_{.level = plan.level()},
      showsGoal_(traits.showsGoal) {
    const ScreenLayout screen = game_.screen();
    const LevelDetails& details = game_.details;
    const auto& walks = *details.walkOf(plan.level());

    const BackgroundOption& ground = details.backgroundOptions.at(plan.level().levelSetting);
    const auto gameBackground = level_.own(game_.layers.gameGround->add<Picture>(
        interfacePicture(ground.image), Size{ground.width, ground.height}));
    gameBackground->anchor(0.5, 1);
    gameBackground->place(
        {screen.halfW + ground.xOffset, 270 + ground.height / 2 + ground.yOffset});

    const auto& path = game_.layers.gamePathGroup;
    const CharacterEntry& host = game_.characterDetails.at(plan.level().character);
    path->place(host.pathOffset);
    path->alpha = 0;
    if (plan.level().collectItems.empty()) {
        addMarkers(walks, plan.numWaypoints(), traits.markerTint);
        addHost(host, walks);
    } else {
        // A living path brings its own host. stops_ and shadow_ stay empty here, which is why
        // castShadow is registered in addHost and not for all levels.
        path_.living = std::make_shared<LivingPath>(effects, plan.level(), plan.numWaypoints());
        path_.gameIcon = path_.living->host().node();
    }

    const Vec2 end = finishOf(walks.back());
    // y grows downwards, so the height is subtracted: an end at y 200 with a height of 10 puts the
    // star at 190.
    starY_ = end.y - traits.starHeight;
    starGlow_ = level_.own(game_.layers.gameGround->add<Picture>(
        interfacePicture("starGlow"), Size{48, 48}, Vec2{end.x, starY_}));
    path_.worldStar = level_.own(game_.layers.gameGround->add<Picture>(
        interfacePicture("worldStar"), Size{15, 14}, Vec2{end.x, starY_}));
    path_.worldStar->alpha = starGlow_->alpha = 0;
    level_.eachFrame([this] { worldStarFloat(); });
}

void PathScene::addHost(const CharacterEntry& host, const std::vector<PathAnimation>& walks) {
    const auto& path = game_.layers.gamePathGroup;
    for (const PathAnimation& walk : walks) stops_.push_back(startOf(walk));
    shadow_ = level_.own(path->add<Picture>(interfacePicture("worldShadow"), kShadow));
    const auto icon = level_.own(path->add<Picture>(interfacePicture(host.icon.image),
                                                    Size{host.icon.width, host.icon.height},
                                                    startOf(walks.front())));
    icon->anchor(host.icon.anchor.x, host.icon.anchor.y);
    icon->name = "gameIcon";
    path_.gameIcon = icon;
    level_.eachFrame([this] { castShadow(); });
}

void PathScene::addMarkers(const std::vector<PathAnimation>& walks, int waypoints, Colour tint) {
    for (int i = 1; i <= waypoints; ++i) {
        // There is one walk fewer to use than there are stops. With four waypoints, markers 1 to 3
        // stand at the starts of the first three walks and marker 4 at the finish of the third. A
        // single waypoint has no walk before it and takes the start of its own. The text offset
        // comes from walk i - 1 in each case, so there must be as many walks as waypoints.
        const auto& walk = walks.at(std::size_t(i - 1));
        // The last stop is where the last walk ends.
        const Vec2 stop =
            i < waypoints || i == 1 ? startOf(walk) : finishOf(walks[std::size_t(i - 2)]);
        const auto marker = level_.own(game_.layers.gamePathGroup->add<Picture>(
            interfacePicture(std::to_string(i)), Size{20, 15}, stop + walk.textOffset));
        marker->tint = tint;
        path_.gamePathText.push_back(marker);
    }
}

void PathScene::show() {
    const auto fadeIn = [this](const NodeRef& node) {
        level_.move(node, {.alpha = 1, .time = 700ms, .ease = Ease::outExpo});
    };
    fadeIn(game_.layers.gamePathGroup);
    // Without a goal the star and its glow keep the alpha of 0 from the constructor, though they
    // go on floating.
    if (!showsGoal_) return;
    fadeIn(path_.worldStar);
    fadeIn(starGlow_);
}

// On the ground below the host, however high it hops.
void PathScene::castShadow() {
    const Node& host = *path_.gameIcon;
    // Brought into the coordinates of the shadow's parent, in which the stops are given as well.
    const Vec2 at = shadow_->parent()->fromStage(host.toStage());
    const auto next = std::ranges::find_if(stops_, [&](Vec2 stop) { return stop.x > at.x; });
    // Before the first stop and behind the last the ground is taken as level with the nearest one.
    double ground = next == stops_.end() ? stops_.back().y : next->y;
    // Between two stops the ground is a straight line. With stops at (100, 200) and (200, 220) and
    // the host at x 150, it is 220 + (200 - 220) * 50 / 100 = 210.
    if (next != stops_.begin() && next != stops_.end())
        ground += (next[-1].y - next->y) * (next->x - at.x) / (next->x - next[-1].x);
    shadow_->place({at.x, ground + host.height / 2 - 1});
    // With the ground at 210 and the host at y 180 the shadow has half its size; from 60 above the
    // ground it is gone. The clamp keeps it from growing when the host is below the line.
    shadow_->scale(std::clamp(1 - (ground - at.y) / kShadowGone, 0.0, 1.0));
}

void PathScene::worldStarFloat() {
    // The frame is counted here once and used again for the glow. The star takes about 188 frames
    // for one swing and the glow about 126, so the two drift apart.
    path_.worldStar->y = starY_ + tunables::floatRangeStar * std::sin(++frame_ / 30.0);
    starGlow_->scale(1 + 0.12 * std::sin(frame_ / 20.0));
    if (!path_.worldStar->isOnStage()) starGlow_->visible = false;  // it has flown away
}

}  // namespace ravoz

/*
 * Sets up two kinds of level path for a Celebration to play on. NumberPath places its own pictures
 * along a level's walk and hands them over, while LivingWalk has a LivingPath built and shares it
 * with the celebration. Both keep the effects, the level and handles to the nodes, so a test can
 * look at them afterwards.
 */
#pragma once

#include "fx/celebration.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace ravoz::test {

// The point must be there: an empty optional is not checked for.
inline Vec2 onPath(const std::optional<Vec2>& p, Vec2 offset = {}) { return *p + offset; }

// Six stepping stones on the meadow with a host on the first and the star behind the last.
struct NumberPath {
    NumberPath(Game& game, Scope& scope) : effects(game, scope) {
        // Setting and style have to be set before the walk is looked up by this level, and the
        // walk needs at least six steps, as the loop below doesn't check.
        level.levelSetting = "playMeadow";
        level.levelMoveStyle = "meadowHop";
        const auto& walks = *game.details.walkOf(level);
        const auto& group = game.layers.gamePathGroup;
        group->place({1, 19});
        LevelPath path{level};
        for (std::size_t i = 0; i < 6; ++i)
            path.gamePathText.push_back(scope.own(
                group->add<Picture>("Images/UI/" + std::to_string(i + 1) + ".png", Size{20, 15},
                                    onPath(walks[i].start, walks[i].textOffset))));
        // Above the end of the walk's last step, as y grows downwards.
        path.worldStar = scope.own(game.layers.gameGround->add<Picture>(
            "Images/UI/worldStar.png", Size{15, 14}, onPath(walks.back().finish, {0, -30})));
        path.gameIcon = scope.own(group->add<Picture>("Images/UI/worldIcon2.png", Size{50, 50},
                                                      onPath(walks.front().start)));
        // Taken before the path is moved away below.
        icon = path.gameIcon;
        stones = path.gamePathText;
        celebration.emplace(effects, std::move(path));
    }

    Effects effects;
    LevelEntry level;
    NodeRef icon;
    std::vector<std::shared_ptr<Picture>> stones;
    // Optional because it can only be made once the path is complete, at the end of the
    // constructor.
    std::optional<Celebration> celebration;
};

// One of the youngest hosts on the five stops of a level's row.
struct LivingWalk {
    // The members are built in the order of their declaration, and each needs those before it: the
    // path takes effects and level, the host comes from the path, the celebration takes them all.
    LivingWalk(Game& game, Scope& scope, LevelEntry row)
        : effects(game, scope),
          level(std::move(row)),
          path(std::make_shared<LivingPath>(effects, level, 5)),
          host(path->host()),
          celebration(effects, {.level = level, .gameIcon = host.node(), .living = path}) {
        game.layers.gamePathGroup->place({1, 19});
    }

    Effects effects;
    LevelEntry level;
    std::shared_ptr<LivingPath> path;
    GameIcon& host;
    Celebration celebration;
};

}  // namespace ravoz::test

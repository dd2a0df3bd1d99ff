#pragma once

#include "fx/celebration.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace ravoz::test {

inline Vec2 onPath(const std::optional<Point>& p, Point offset = {}) {
    return {p->x + offset.x, p->y + offset.y};
}

// Six stepping stones on the meadow with a host on the first and the star behind the last.
struct NumberPath {
    NumberPath(Game& game, Scope& scope) {
        level.levelMoveStyle = "meadowHop";
        const auto& walks = game.details.waypoints.at(level.levelMoveStyle);
        const auto& group = game.layers.gamePathGroup;
        group->place({1, 19});
        LevelPath path{level};
        for (std::size_t i = 0; i < 6; ++i)
            path.gamePathText.push_back(scope.own(
                group->add<Picture>("Images/UI/" + std::to_string(i + 1) + ".png", Size{20, 15},
                                    onPath(walks[i].start, walks[i].textOffset))));
        path.worldStar = scope.own(game.layers.gameGround->add<Picture>(
            "Images/UI/worldStar.png", Size{15, 14}, onPath(walks.back().finish, {0, -30})));
        path.gameIcon = scope.own(group->add<Picture>("Images/UI/worldIcon2.png", Size{50, 50},
                                                      onPath(walks.front().start)));
        icon = path.gameIcon;
        stones = path.gamePathText;
        celebration.emplace(game, scope, std::move(path));
    }

    LevelEntry level;
    NodeRef icon;
    std::vector<std::shared_ptr<Picture>> stones;
    std::optional<Celebration> celebration;
};

// One of the youngest hosts on the meadow, with something to find at each stop.
struct LivingPath {
    LivingPath(Game& game, Scope& scope, const std::string& host, const std::string& joy,
               const std::string& finds = "meadow", const std::string& nest = "")
        : effects(game, scope),
          moves(game.details.moveOptions.at("ralphie")),
          options(game.details.collectItemOptions.at(finds)) {
        level.levelMoveStyle = "ralphie";
        const auto& walks = game.details.waypoints.at(level.levelMoveStyle);
        for (MoveOption& move : moves) move.inPlaceAnim.id = joy;
        const auto& group = game.layers.gamePathGroup;
        group->place({1, 19});
        if (!nest.empty()) {
            options.back() = {.image = nest + "6", .width = 70, .height = 56};
            options.back().animation = {.id = "springy", .duration = 160ms};
        }
        std::vector<Vec2> places;
        for (std::size_t i = 1; i <= options.size(); ++i)
            places.push_back(onPath(walks[i].start, walks[i].textOffset));
        items = std::make_shared<CollectItems>(effects, group, options, places, nest);
        icon = std::make_shared<GameIcon>(effects, game.characterDetails.at(host + "V2"), group,
                                          onPath(walks.front().start),
                                          GameIcon::Options{.moves = &moves});
        celebration.emplace(game, scope, LevelPath{level, icon->node(), {}, nullptr, icon, items});
    }

    Effects effects;
    LevelEntry level;
    std::vector<MoveOption> moves;
    std::vector<CollectItemOption> options;
    std::shared_ptr<CollectItems> items;
    std::shared_ptr<GameIcon> icon;
    std::optional<Celebration> celebration;
};

}  // namespace ravoz::test

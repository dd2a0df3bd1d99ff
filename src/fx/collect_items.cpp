/*
 * Lays things along a path, each with a shadow and perhaps a figure that it turns into, and plays
 * what happens when the host collects one. Walks are numbered from 1, and a number outside the
 * path does nothing or gives 0 ms. If the last thing is a nest, each collecting first moves it on
 * by one stage, so the actor of that last item changes over time. Drawing order is kept by calls
 * to toFront() and toBack(), where the latest call wins. The items point into the caller's
 * options, which must therefore outlive this object.
 */
#include "fx/collect_items.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

constexpr Size kShadow{60, 12};

// The closed eyes of a chick, seen from its middle.
struct Eyelid {
    double radius;
    Vec2 at;
};
constexpr std::array kEyelids{Eyelid{3.6, {16.9, 1.5}}, Eyelid{4.6, {9.7, 4.6}}};
constexpr Colour kEyelidColour = Colour::bytes(255, 228, 0);

// A nest starts as a heap of twigs that grows; then it has eggs, then children.
struct Growth {
    char picture;
    double size;
};
// The last entry is also the picture that add() gives a nest at first, and its size of 1 is the
// measure for the earlier stages.
constexpr std::array kGrowth{Growth{'5', 0.7}, Growth{'5', 0.8}, Growth{'5', 0.9}, Growth{'6', 1},
                             Growth{'7', 1}};
constexpr Millis kOldStageFades{800}, kNewStageComes{1200};

std::string picture(const std::string& name) { return "Images/UI/" + name + ".png"; }

}  // namespace

CollectItems::CollectItems(Effects& effects, const std::shared_ptr<Group>& layer,
                           const std::vector<CollectItemOption>& options,
                           const std::vector<Vec2>& places)
    : effects_(effects) {
    // The shorter list decides: with 6 options and 5 places the sixth option is not used.
    for (std::size_t i = 0; i < std::min(places.size(), options.size()); ++i)
        add(layer, options[i], places[i]);
    if (!items_.empty() && items_.back().option->nest) layNest(layer);
    // The first thing lies in front.
    for (auto item = items_.rbegin(); item != items_.rend(); ++item) item->actor->node->toFront();
}

void CollectItems::add(const std::shared_ptr<Group>& layer, const CollectItemOption& option,
                       Vec2 place) {
    Scope& scope = effects_.scope;
    // The random choice is made in whole hundredths: limits of 0.9 and 1.1 become 90 and 110, and
    // a draw of 97 gives 0.97. Rounding matters, as 0.29 * 100 falls just below 29 and a plain
    // cast would make it 28.
    const double scale = effects_.game.rng.between(int(std::lround(option.randSMin * 100)),
                                                   int(std::lround(option.randSMax * 100))) /
                         100.0;
    const Size size = Size{option.width, option.height} * scale;
    // `place` is the ground under the thing, so its middle lies half its height above.
    const Vec2 middle = place - Vec2{0, size.h / 2};
    const Vec2 shadowOffset{option.shadowOffsetX, option.shadowOffsetY};
    const auto shadow = scope.own(layer->add<Picture>(
        picture("worldShadow"),
        Size{kShadow.w * option.shadowScaleX, kShadow.h * option.shadowScaleY} * scale,
        place + shadowOffset));
    // A shadow that is switched off is only made transparent, so that the code that sorts and
    // hides shadows needs no test for null.
    shadow->alpha = option.shadowOn ? 1 : 0;
    const std::string image = option.nest ? option.image + kGrowth.back().picture : option.image;
    const auto thing = scope.own(layer->add<Picture>(picture(image), size, middle));
    Item& item =
        items_.emplace_back(&option, std::make_shared<AnimatedActor>(thing), shadow, nullptr);

    // From here on switchTo stays null for a plain thing; collectItemAnim() tells the two kinds
    // apart by that.
    if (option.switchTo.empty()) return;
    const auto figure = scope.own(
        layer->add<Picture>(picture(option.switchTo), Size{option.switchW, option.switchH} * scale,
                            middle + Vec2{option.switchOffX, option.switchOffY} * scale));
    std::shared_ptr<Group> eyelids;
    if (option.switchEyelids) {
        eyelids = scope.own(layer->add<Group>());
        for (const Eyelid& lid : kEyelids)
            eyelids->add<Circle>(lid.radius * scale, kEyelidColour)->place(lid.at * scale);
    }
    item.switchTo = std::make_unique<LittleFigure>(effects_, figure, eyelids, shadow, shadowOffset);
}

void CollectItems::layNest(const std::shared_ptr<Group>& layer) {
    const std::string& goal = items_.back().option->image;
    const NodeRef last = items_.back().actor->node;
    // Each stage stands on the same ground as the full nest: at a height of 50, the stage of 0.7
    // is 35 high and its middle is set 7.5 lower, so the lower edges meet.
    for (const Growth& stage : kGrowth) {
        const Size size = Size{last->width, last->height} * stage.size;
        const auto nest = effects_.scope.own(
            layer->add<Picture>(picture(goal + stage.picture), size,
                                last->position() + Vec2{0, (last->height - size.h) / 2}));
        nest->alpha = stages_.empty() ? 1 : 0;
        stages_.push_back(std::make_shared<AnimatedActor>(nest));
    }
    // The full picture has only served as the measure; the item now goes on with the first stage.
    last->remove();
    items_.back().actor = stages_.front();
}

void CollectItems::growNest() {
    // Without a nest stages_ is empty and 0 + 1 >= 0 returns here, so every collecting may call
    // this. With five stages the fourth call hatches the nest and later ones change nothing.
    if (stage_ + 1 >= stages_.size()) return;
    effects_.scope.move(stages_[stage_]->node,
                        {.alpha = 0, .time = kOldStageFades, .ease = Ease::outExpo});
    const ActorRef& next = stages_[++stage_];
    effects_.scope.move(next->node, {.alpha = 1, .time = kNewStageComes, .ease = Ease::outExpo});
    const bool hatches = stage_ + 1 == stages_.size();
    next->animationInfo = {.id = "springy",
                           .particles = hatches ? "eggShellNest" : "buildANest",
                           .duration = hatches ? 110ms : 160ms};
    effects_.actors.animateStart(next);
    items_.back().actor = next;
    items_.back().shadow->toBack();
}

Millis CollectItems::collectDelay(int w) const {
    return w >= 1 && w <= count() ? items_[std::size_t(w - 1)].option->collectDelay : 0ms;
}

// The two sounds start together, so only the longer one counts: a delay of 400 ms with sounds of
// 900 and 1500 ms gives 1900 ms.
Millis CollectItems::untilHeard(int w) const {
    if (w < 1 || w > count()) return 0ms;
    const CollectItemOption& option = *items_[std::size_t(w - 1)].option;
    SoundBank& sounds = effects_.game.sounds;
    Millis longest{0};
    for (const std::string& name : {option.sound, option.soundTwo})
        longest = std::max(longest, sounds.heardFor(sounds.gameSounds(name)));
    return option.collectDelay + longest;
}

void CollectItems::collectItemAnim(int w) {
    if (w < 1 || w > count()) return;
    // Comes before the item is used: if the nest itself is collected, its new stage has to be the
    // one that moves.
    growNest();
    Item& item = items_[std::size_t(w - 1)];
    const CollectItemOption& option = *item.option;
    Game& game = effects_.game;
    for (const std::string& sound : {option.sound, option.soundTwo})
        if (!sound.empty())
            game.sounds.playReservedChannel(game.sounds.gameSounds(sound),
                                            game.sounds.currCharSoundChannel.take());

    // A thing without a motion of its own vanishes at once in favour of its figure; otherwise it
    // plays its motion, even when a figure follows.
    if (option.animation.id.empty() && item.switchTo)
        item.actor->node->alpha = 0;
    else
        collectAgain(w);
    if (item.switchTo) {
        item.switchTo->appear(option.switchAppearAnim, option.switchAnim);
        return;
    }
    // Only a thing that has faded by the end of its motion loses its shadow. The node and the
    // shadow are held by value, since the item's actor may be replaced in the meantime.
    effects_.scope.after(option.animation.duration,
                         [thing = item.actor->node, shadow = item.shadow] {
                             if (thing->alpha < 1) shadow->alpha = 0;
                         });
}

void CollectItems::collectAgain(int w) {
    if (w < 1 || w > count()) return;
    const Item& item = items_[std::size_t(w - 1)];
    // In the middle of a motion the thing may be away from its place, which must not become its
    // place of rest.
    if (!item.actor->animating()) item.actor->restHere();
    item.actor->animationInfo = item.option->animation;
    effects_.actors.animateStart(item.actor);
}

void CollectItems::passBy(int w, const NodeRef& host, const NodeRef& hostShadow) {
    if (w < 1 || w > count()) return;
    const Item& item = items_[std::size_t(w - 1)];
    if (item.option->behindChar) {
        // The order within each pair matters: the shadow goes to the front before its owner, but
        // to the back after it, so it ends up underneath both times.
        hostShadow->toFront();
        host->toFront();
        item.actor->node->toBack();
        item.shadow->toBack();
    } else {
        host->toBack();
        hostShadow->toBack();
        item.shadow->toFront();
        item.actor->node->toFront();
    }
}

void CollectItems::sortAround(const NodeRef& host) {
    // A smaller x on the stage counts as passed. Going from last to first leaves the nearest thing
    // ahead in front of those farther on.
    for (auto item = items_.rbegin(); item != items_.rend(); ++item) {
        const NodeRef& thing = item->actor->node;
        if (thing->toStage().x < host->toStage().x) {
            thing->toBack();
            item->shadow->toBack();
        } else {
            item->shadow->toFront();
            thing->toFront();
        }
    }
}

}  // namespace ravoz

/*
 * Lets the sleeping hosts among three cards breathe in and out by turns; the one in the middle
 * also snores.
 */
#include "map/sleepers.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kBreath{1500};
constexpr double kBreathedOut = 0.95;
constexpr int kOutChannel = 11, kInChannel = 12;

}  // namespace

void Sleepers::watch(Three items) {
    // Ends the breaths and the frame handler of the former three, which would otherwise run twice.
    scope_.end();
    // items_ already holds the new three here: a card that left gets its full size back, one that
    // stays breathes on from its present size.
    for (const auto& item : std::exchange(items_, std::move(items)))
        if (item && std::ranges::find(items_, item) == items_.end()) item->scale(1);
    sleepingCharAnim();
    scope_.eachFrame([this] {
        for (const auto& item : items_)
            if (item && item->asleep()) item->zAnim();
    });
}

void Sleepers::sleepingCharAnim() {
    for (const auto& item : items_)
        if (item && item->asleep()) breathe(item, true, item == items_[1]);
}

void Sleepers::breathe(const std::shared_ptr<MapItem>& item, bool out, bool snores) {
    if (snores) snore(out);
    const double size = out ? kBreathedOut : 1;
    scope_.move(item, {.xScale = size,
                       .yScale = size,
                       .time = kBreath,
                       .ease = Ease::outExpo,
                       .done = [this, item = std::weak_ptr(item), out, snores] {
                           // Does not ask whether the host still sleeps, so watch() must be called
                           // again when one wakes.
                           if (const auto sleeper = item.lock()) breathe(sleeper, !out, snores);
                       }});
}

void Sleepers::snore(bool out) {
    game_.sounds.play(out ? "characterSounds.twoSnoreOneSound" : "characterSounds.twoSnoreTwoSound",
                      out ? kOutChannel : kInChannel);
}

}  // namespace ravoz

/*
 * Runs the idle life of three map cards through one scope. Each watch ends that scope, resets the
 * cards that drop out and starts breathing, rising letters and blinking anew, so nothing goes on
 * twice. Breathing then feeds itself: the end of one move starts the opposite one.
 */
#include "map/host_life.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kBreath{1500};
constexpr double kBreathedOut = 0.95;
constexpr Millis kBlinkEvery{3200}, kBlink{130};

}  // namespace

void HostLife::watch(Three items) {
    scope_.end();
    // A blink cut short by the end of the scope would leave the lids drawn, since its timer no
    // longer comes.
    if (const auto lids = std::exchange(blinking_, nullptr)) lids->alpha = 0;
    for (const auto& item : std::exchange(items_, std::move(items)))
        if (item && std::ranges::find(items_, item) == items_.end()) item->scale(1);
    sleepingCharAnim();
    scope_.eachFrame([this] {
        for (const auto& item : items_)
            if (item && item->asleep()) item->floatLetters();
    });
    if (const auto& host = items_[1]; host && !host->asleep() && host->eyelids)
        scope_.every(kBlinkEvery, [this, lids = host->eyelids] { blink(lids); });
}

void HostLife::sleepingCharAnim() {
    for (const auto& item : items_)
        if (item && item->asleep()) breathe(item, true, item == items_[1]);
}

void HostLife::breathe(const std::shared_ptr<MapItem>& item, bool out, bool snores) {
    if (snores) snore(out);
    const double size = out ? kBreathedOut : 1;
    // Sizes alternate between 0.95 and 1, 1.5 seconds each way. The callback holds the card
    // weakly, so breathing stops by itself once the card is gone.
    scope_.move(item, {.xScale = size,
                       .yScale = size,
                       .time = kBreath,
                       .ease = Ease::outExpo,
                       .done = [this, item = std::weak_ptr(item), out, snores] {
                           if (const auto sleeper = item.lock()) breathe(sleeper, !out, snores);
                       }});
}

void HostLife::snore(bool out) {
    game_.sounds.play(out ? "characterSounds.twoSnoreOneSound" : "characterSounds.twoSnoreTwoSound",
                      out ? channel::kInstruction : channel::kHost);
}

void HostLife::blink(const std::shared_ptr<Picture>& eyelids) {
    eyelids->alpha = 1;
    blinking_ = eyelids;
    scope_.after(kBlink, [this] { std::exchange(blinking_, nullptr)->alpha = 0; });
}

}  // namespace ravoz

/*
 * Moves a hand over the items of a game for keys and sticks, and picks the one it points at. Arrow
 * keys and stick events meet in steer, which moves the selection through pointAt, while follow
 * sets the picture on the target in each frame. The list of items is fetched afresh through
 * asks_.field for each step, because what is available changes as the game goes on, so selected_
 * has to be checked against it before use.
 */
#include "play/hand_cursor.h"

#include "app/remote_keys.h"
#include "app/tunables.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>
#include <utility>

namespace ravoz {

namespace {

// The keys that pick what is under the hand: all that have no other meaning.
bool picks(const KeyEvent& event, bool isAppleTV) {
    constexpr std::array<std::string_view, 5> others{"buttonX", "buttonY", "buttonZ",
                                                     "mediaPlayPause", "menu"};
    return std::ranges::find(others, event.keyName) == others.end() && !isBackKey(event, isAppleTV);
}

}  // namespace

HandCursor::HandCursor(Game& game, Scope& scope, double scale, Asks asks)
    : game_(game), scope_(scope), asks_(std::move(asks)) {
    cursor_ =
        scope.own(game.layers.cardGroup->add<Picture>("Images/UI/cursorHand.png", Size{59, 59}));
    cursor_->name = "cursor";
    cursor_->scale(scale);
    cursor_->alpha = 0;
    scope.eachFrame([this] { follow(); });
}

void HandCursor::show(Millis fade) {
    const CursorField field = asks_.field();
    const auto free = [&](std::size_t i) {
        return i < field.items.size() && field.items[i].available;
    };
    std::size_t item = field.first;
    // field.first is only a wish. If it is out of range or taken, the first available item is
    // used, and with none the hand is left as it was.
    if (!free(item)) {
        const auto first = std::ranges::find_if(field.items, &CursorItem::available);
        if (first == field.items.end()) return;
        item = std::size_t(first - field.items.begin());
    }
    pointAt(field, item);
    shown_ = true;
    // Without a hand the picture stays unseen, but shown_ is set all the same, so that keys can
    // still pick.
    if (!field.handless) scope_.move(cursor_, {.alpha = 1, .time = fade, .ease = Ease::outExpo});
}

void HandCursor::hide() {
    if (!std::exchange(shown_, false)) return;
    scope_.move(cursor_, {.alpha = 0, .time = 100ms});
}

HandSpot HandCursor::spot() const { return {selected_, cursor_->toStage(), cursor_->alpha}; }

void HandCursor::pointAt(const CursorField& field, std::size_t item) {
    selected_ = item;
    target_ = field.items[item].node;
    point_ = field.items[item].point;
    cursor_->toFront();
    follow();
}

void HandCursor::follow() {
    // The target is held weakly. Once it is gone or off the stage, the hand stays at its last
    // spot.
    if (const NodeRef target = target_.lock(); target && target->isOnStage())
        cursor_->place(cursor_->parent()->fromStage(target->toStage(point_)));
}

bool HandCursor::key(const KeyEvent& event) {
    if (!event.down() || !asks_.inputOpen()) return false;
    using namespace std::string_view_literals;
    constexpr std::array arrows{
        std::pair{"left"sv, Direction::left}, std::pair{"right"sv, Direction::right},
        std::pair{"up"sv, Direction::up}, std::pair{"down"sv, Direction::down}};
    for (const auto& [name, direction] : arrows)
        if (event.keyName == name) {
            steer(direction);
            return true;
        }
    // The arrows above work even while the hand is hidden; picking needs it shown.
    if (!shown_ || !picks(event, game_.flags.isAppleTV)) return false;
    const CursorField field = asks_.field();
    // With no hand to steer by, a key picks the field's first item, whatever was selected before.
    if (field.handless) selected_ = field.first;
    if (selected_ < field.items.size() && field.items[selected_].available) asks_.pick(selected_);
    // The key counts as used even if the item could not be picked.
    return true;
}

void HandCursor::axis(const AxisEvent& event) {
    if (!asks_.inputOpen() || game_.version.appStore == "Chrome" || event.axis > 2 ||
        std::abs(event.value) < tunables::controllerSensitivity)
        return;
    const Millis now = game_.engine.now();
    // Stick events that come too soon after the last accepted one are dropped, so a held stick
    // moves in steps and not on every event.
    if (now - lastStickMove_ < tunables::controllerAxisDelay) return;
    lastStickMove_ = now;
    if (event.axis == 1)
        steer(event.value < 0 ? Direction::left : Direction::right);
    else
        steer(event.value < 0 ? Direction::up : Direction::down);
}

void HandCursor::steer(Direction direction) {
    // takes may be empty, hence the first test. If the game uses the direction itself, the hand
    // neither moves nor sounds.
    if (asks_.takes && asks_.takes(direction)) return;
    // Played before the next item is looked for, so it is heard at the edge too, where the hand
    // stays put.
    game_.sounds.play("shakeSound", game_.sounds.currentCursorChannel.take());
    const CursorField field = asks_.field();
    if (const auto next = nextItem(field, selected_, direction)) pointAt(field, *next);
}

}  // namespace ravoz

#include "map/map_input.h"

#include "app/remote_keys.h"
#include "app/tunables.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr double kTap = 10;    // a finger that moves less has tapped
constexpr double kSwipe = 70;  // and one that moves more draws the next card in
constexpr double kEdge = 90;   // from the left or right edge
constexpr int kStickAcross = 1;

}  // namespace

MapInput::MapInput(Game& game, MapMoves& moves) : game_(game), moves_(moves), scope_(game.engine) {
    scope_.onTouch(game.layers.bg, [this](const TouchEvent& event) { return touchedMenu(event); });
    onGameKey(scope_, game.flags.isFireTV, game.flags.isController, [this](const KeyEvent& key) {
        keyMenu(key);
        return false;
    });
    if (game.flags.isController && game.version.appStore != "Chrome")
        scope_.onAxis([this](const AxisEvent& event) { touchedMenuAxis(event); });
}

bool MapInput::touchedMenu(const TouchEvent& event) {
    if (event.began()) {
        if (!moves_.takesInput()) return false;
        game_.engine.capture(event.finger, event.target);  // wherever it will be lifted
        fingers_[event.finger] = event.position;
        if (drawing_ < 0) drawing_ = event.finger;
        return true;
    }
    const auto finger = fingers_.find(event.finger);
    if (finger == fingers_.end()) return false;
    const double moved = event.position.x - finger->second.x;
    // The finger that has moved furthest draws the map: the first one down may be a wrist.
    if (!event.over() && std::abs(moved) > std::abs(dragOffsetX_)) drawing_ = event.finger;
    const bool draws = event.finger == drawing_;
    if (!event.over()) {
        if (draws && moves_.takesInput()) moves_.drag(dragOffsetX_ = moved);
        return true;
    }
    fingers_.erase(finger);
    const double drawn = dragOffsetX_;
    if (draws) {
        drawing_ = -1;
        dragOffsetX_ = 0;
        moves_.letGo();
    }
    if (event.phase == TouchEvent::Phase::cancelled || !moves_.takesInput()) return true;
    if (draws && std::abs(drawn) >= kTap) {
        if (std::abs(drawn) > kSwipe) moves_.step(drawn < 0 ? 1 : -1);
    } else if (std::abs(moved) < kTap && std::abs(drawn) <= kSwipe) {
        tap(event.position);
    }
    return true;
}

void MapInput::tap(Vec2 place) {
    // On a wide screen the neighbours are seen whole, and all of them brings them in.
    const ScreenLayout screen = game_.screen();
    const double right = std::min(screen.screenEdgeX, screen.contentWidth) - kEdge;
    const double left = std::max(screen.screenOriginX, 0.0) + kEdge;
    const bool inBand = std::abs(place.y - screen.halfH) < kBand;
    if (inBand && place.x > right)
        moves_.step(1);
    else if (inBand && place.x < left)
        moves_.step(-1);
    else
        moves_.pick(place - Vec2{screen.halfW, screen.halfH});
}

void MapInput::keyMenu(const KeyEvent& key) {
    // A controller's main button acts at once and again when it comes up, so that one press wakes a
    // host and starts its level. On the Apple TV that takes two.
    const bool main = game_.flags.isController && key.keyName == "buttonA";
    if (key.down()) {
        if (!moves_.takesInput() || key.isRepeat) return;
        keys_.insert(key.keyName);
        if (main) wakePressActive_ = moves_.pick({}) && game_.flags.isAppleTV;
        return;
    }
    if (!keys_.erase(key.keyName) || !moves_.takesInput()) return;
    if (!main || !wakePressActive_) press(key.keyName);
}

void MapInput::press(const std::string& key) {
    if (key == "right") return moves_.step(1);
    if (key == "left") return moves_.step(-1);
    const bool menu = game_.flags.isController && key == "menu";
    if (key == "up" || key == "down" || menu || isBackKey({.keyName = key}, game_.flags.isAppleTV))
        return;
    moves_.pick({});
}

void MapInput::touchedMenuAxis(const AxisEvent& event) {
    const Millis now = game_.engine.now();
    if (!moves_.takesInput() || event.axis != kStickAcross || now < axisRests_ ||
        std::abs(event.value) < tunables::controllerSensitivity)
        return;
    axisRests_ = now + tunables::controllerAxisDelay;
    moves_.step(event.value > 0 ? 1 : -1);
}

}  // namespace ravoz

/*
 * Asks for three digits written as words before it lets anyone through. `openParentalGate` draws
 * new digits, remembers the state it came from and listens until the gate closes. `typed` fills
 * the boxes and judges them after the third: right digits close the gate and call `goToScene_`,
 * wrong ones shake the board and empty it. A touch outside leads back to the remembered state.
 * Listeners and shakes hang on `open_` and end with the opening; fades and waits after it hang on
 * `scope_`.
 */
#include "menus/parental_gate.h"

#include "app/tunables.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace ravoz {

namespace {

// The place in the array is the digit, so the order must stay.
constexpr std::array<const char*, 10> kGateStrings{"ZERO", "ONE", "TWO",   "THREE", "FOUR",
                                                   "FIVE", "SIX", "SEVEN", "EIGHT", "NINE"};

// All places are measured from the middle of the board.
constexpr Size kBoard{344, 312}, kKey{52, 52};
constexpr double kKeyStep = 54, kDigitStep = 52;
constexpr double kTitleY = -116, kSubtitleY = -92, kWordsY = -59, kBoxY = -15, kUnderlinesY = 2,
                 kDigitsY = -17, kKeysY = 46;
constexpr Vec2 kClose{160, -144};

// A touch beyond these lines, from the middle of the screen, leaves the gate.
bool outside(Vec2 fromMiddle) {
    // These lines lie inside the board, which reaches 172 to the sides and 156 up and down. The
    // cross at (160, -144) is beyond two of them and so needs no handler of its own. The keys
    // reach 134 to the side and 126 down, just within.
    return fromMiddle.x > 140 || fromMiddle.x < -150 || fromMiddle.y < -130 || fromMiddle.y > 140;
}

// Touches count again before a fade is over: 700 ms into the opening and 400 ms after leaving,
// while the fade takes 1100.
constexpr Millis kFade{1100}, kOpens{700}, kAfterLeaving{400}, kSceneComes{500};
constexpr Millis kShakeEnds{40}, kShake{66};  // three and four frames
constexpr int kShakes = 5;

std::string ui(const char* name) { return std::string("Images/UI/") + name + ".png"; }

}  // namespace

ParentalGate::ParentalGate(Game& game, std::function<void(const std::string&)> goToScene)
    : game_(game), goToScene_(std::move(goToScene)), scope_(game.engine), open_(game.engine) {
    initParentalGate();
    scope_.onResize([this] { coverScreen(); });
}

void ParentalGate::initParentalGate() {
    const ScreenLayout screen = game_.screen();
    gate_ = scope_.own(game_.layers.parentalGateGroup->add<Group>());
    gate_->alpha = 0;
    gateBG_ = gate_->add<Picture>(ui("parentalGateShade"), Size{900, 384});
    gateBG_->name = "gateExit";
    coverScreen();

    // With the board built around its own middle, a shake has to move nothing but its x.
    board_ = gate_->add<Group>();  // around its own middle
    board_->place({screen.halfW, screen.halfH});
    board_->add<Picture>(ui("parentalGateFrame"), kBoard);
    board_->add<Picture>(ui("parentalGateBackground"), kBoard);
    board_->add<Picture>(ui("parentalGateButton"), kKey, kClose)->scale(0.75);
    board_->add<Picture>(ui("parentalGateCross"), Size{20, 20}, kClose);

    const auto write = [&](const char* text, double size, Vec2 place) {
        return board_->add<Text>(text, Text::Style{.font = screen.dynamicFont, .size = size}, place,
                                 tunables::kDarkText);
    };
    write("PARENTS ONLY", 25, {0, kTitleY});
    write("ENTER THE NUMBERS BELOW", 17, {0, kSubtitleY});
    gateNumberWords_ = write("", 24, {0, kWordsY});
    gateNumberWords_->name = "gateNumberWords";
    board_->add<Picture>(ui("parentalGateTextbox"), Size{224, 52}, Vec2{0, kBoxY});
    board_->add<Picture>(ui("parentalGateTextboxUnderlines"), Size{144, 8}, Vec2{0, kUnderlinesY});
    // The three boxes stand at -52, 0 and 52.
    for (std::size_t i = 0; i < gateNumbers_.size(); ++i)
        gateNumbers_[i] = write("", 30, {(static_cast<double>(i) - 1) * kDigitStep, kDigitsY});

    // Two rows of five, from 1 to 9 and then 0. Key 0 is "1" at (-108, 46); key 9 is "0" at (108,
    // 100), since (9 + 1) % 10 is 0.
    for (int key = 0; key < 10; ++key) {
        const Vec2 place{(key % 5 - 2) * kKeyStep, kKeysY + key / 5 * kKeyStep};
        const auto button = board_->add<Picture>(ui("parentalGateButton"), kKey, place);
        button->name = std::to_string((key + 1) % 10);
        gateNumberButtons_.push_back(button);
        write(button->name.c_str(), 32, place - Vec2{0, 1});
    }
}

void ParentalGate::coverScreen() {
    const Rect screen = game_.engine.stage().metrics().screen;
    gateBG_->place(screen.centre());
    // One unit more on each side than the screen has.
    gateBG_->width = screen.w + 2;
    gateBG_->height = screen.h + 2;
}

void ParentalGate::openParentalGate(const std::string& nextScene) {
    // Drops the listeners of an earlier opening, or one touch would be handled twice.
    open_.end();
    nextScene_ = nextScene;
    // Must be read before the gate enters its own state, or `leave` would lead back to the gate.
    prevState_ = game_.menu.currentState();
    game_.menu.enter(ScreenState::parentalGate);

    std::string words;
    // 4, 0 and 7 are written as "FOUR ZERO SEVEN". The same digit may come more than once.
    for (int& digit : gateRandomNumbers_) {
        digit = game_.rng.between(0, 9);
        words += (words.empty() ? "" : " ") + std::string(kGateStrings[std::size_t(digit)]);
    }
    gateNumberWords_->write(words);
    clear();

    const auto touched = [this](const TouchEvent& touch) { return parentalGateTouched(touch); };
    open_.onTouch(gateBG_, touched);
    for (const NodeRef& key : gateNumberButtons_) open_.onTouch(key, touched);
    // Digits are answered with true even when released or when buttons are closed; any other key
    // gets false and is left to other listeners.
    open_.onKey([this](const KeyEvent& key) {
        const bool digit = key.keyName.size() == 1 && std::isdigit(key.keyName.front());
        if (digit && key.down() && !key.isRepeat && game_.menu.buttonsActive()) typed(key.keyName);
        return digit;
    });
    scope_.move(gate_, {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    open_.after(kOpens, [this] { game_.menu.makeButtonsActive(); });
}

// Also puts the board back in the middle, where a shake that was cut short would have left it
// aside.
void ParentalGate::clear() {
    board_->x = game_.screen().halfW;
    for (const auto& number : gateNumbers_) number->write("");
}

bool ParentalGate::parentalGateTouched(const TouchEvent& touch) {
    if (!touch.began() || !game_.menu.buttonsActive()) return true;
    const ScreenLayout screen = game_.screen();
    // Just the shade and the number keys have this handler, so any other target is a key, and its
    // name is its digit.
    if (touch.target != gateBG_)
        typed(touch.target->name);
    else if (outside(touch.position - Vec2{screen.halfW, screen.halfH}))
        leave();
    return true;
}

void ParentalGate::typed(const std::string& digit) {
    const auto empty = std::ranges::find(gateNumbers_, "", [](const auto& n) { return n->text(); });
    // After a wrong answer the boxes stay full until the shake ends, so digits typed meanwhile are
    // dropped.
    if (empty == gateNumbers_.end()) return;
    game_.sounds.click(false);
    (*empty)->write(digit);
    if (*empty != gateNumbers_.back()) return;
    // Compared as text and in order: 4, 0, 7 does not accept 0, 4, 7.
    const bool right = std::ranges::equal(
        gateNumbers_, gateRandomNumbers_, {}, [](const auto& n) { return n->text(); },
        [](int n) { return std::to_string(n); });
    game_.sounds.play(right ? "correctGateSound" : "wrongGateSound", channel::kGate);
    if (!right) {
        gateShakeNum_ = 0;
        return gateShakeLeft();
    }
    closeParentalGate();
    // Closing has ended `open_`, so the wait is on `scope_`. The state is still the gate's and the
    // buttons are closed; `goToScene_` has to change both.
    scope_.after(kSceneComes, [this] { goToScene_(std::exchange(nextScene_, "")); });
}

// The state goes back at once, the buttons follow 400 ms later. `goToScene_` is not called, and
// the scene that was asked for is forgotten.
void ParentalGate::leave() {
    game_.sounds.click(false);
    closeParentalGate();
    scope_.after(kAfterLeaving, [this] { game_.menu.makeButtonsActive(); });
    nextScene_.clear();
    game_.menu.enter(std::exchange(prevState_, ScreenState::parentalGate));
}

void ParentalGate::closeParentalGate() {
    open_.end();
    game_.menu.closeButtons();
    scope_.move(gate_, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
}

// Left and right call each other until five moves to the right are counted; then one more to the
// left, and back to the middle. That makes 40 ms, ten moves of 66 and 40 again, 740 ms in all,
// before `clear` empties the boxes.
void ParentalGate::gateShakeLeft() {
    const double middle = game_.screen().halfW;
    const auto next = [this, middle] {
        if (gateShakeNum_ < kShakes) return gateShakeRight();
        open_.move(board_, {.x = middle, .time = kShakeEnds, .done = [this] { clear(); }});
    };
    open_.move(board_, {.x = middle - 5,
                        .time = gateShakeNum_ == 0 ? kShakeEnds : kShake,
                        .ease = Ease::outExpo,
                        .done = next});
}

void ParentalGate::gateShakeRight() {
    // Counted here alone, so one count stands for a move to each side.
    ++gateShakeNum_;
    open_.move(board_, {.x = game_.screen().halfW + 5,
                        .time = kShake,
                        .ease = Ease::outExpo,
                        .done = [this] { gateShakeLeft(); }});
}

}  // namespace ravoz

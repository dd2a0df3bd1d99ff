/*
 * Lets the child pick a grade, loads its pack and hands over to the map. The pictures are built
 * once and parked off the stage; `showChooser` sets the state, waits for the old screen to go and
 * then lets `enter` slide them in, after which buttons work. `choose` and `leave` both end in
 * `slideAway`, to opposite sides. What belongs to one stay hangs on `visit_` and stops with it;
 * what must outlast the stay hangs on `scope_`.
 */
#include "menus/grade_chooser.h"

#include "app/remote_keys.h"
#include "map/slide_in.h"

#include <algorithm>

namespace ravoz {

namespace {

// The container waits at 2000 and returns there on the way to the title; on the way to the map it
// goes to -2000.
constexpr double kOffScreen = 2000;
constexpr Size kHill{840, 100};
constexpr Millis kFigures{600};

struct Place {
    PackId pack;
    const char *picture, *voice;
    Vec2 fromMiddle;
};
// This order is also that of `buttons_` and of the hand's field. Columns are 238 apart and rows
// 116, so pictures of 223.04 by 91.84 keep gaps of about 15 and 24.
constexpr std::array kPlaces{
    Place{PackId::PreK, "preKButton", "preKVO", {-119, -59}},
    Place{PackId::Kindergarten, "kindergartenButton", "kindergartenVO", {119, -59}},
    Place{PackId::First, "grade1Button", "firstGradeVO", {-119, 57}},
    Place{PackId::Second, "grade2Button", "secondGradeVO", {119, 57}}};

// The pack must be in `kPlaces`, as the result of the search is used unchecked. Second, not awake,
// gives "Images/UI/grade2ButtonAsleep.png".
std::string pictureOf(PackId pack, bool awake) {
    return std::string("Images/UI/") + std::ranges::find(kPlaces, pack, &Place::pack)->picture +
           (awake ? "" : "Asleep") + ".png";
}

}  // namespace

GradeChooser::GradeChooser(Game& game, TitleGround& ground)
    : game_(game), ground_(ground), figures_(game), scope_(game.engine), visit_(game.engine) {
    build();
}

void GradeChooser::build() {
    const ScreenLayout screen = game_.screen();
    const Vec2 middle{screen.halfW, screen.halfH};
    const auto& container = game_.layers.mainContainer2;
    const auto heading =
        scope_.own(container->add<Picture>("Images/UI/chooseAMathLevelText.png", Size{264, 32}));
    // Some screens cut off the top of the stage.
    const auto placeHeading = [this, heading, middle] {
        // With a half height of 160 the first value is -5, so the second wins. A heading 32 high,
        // centred 26 below the safe top, keeps 10 free above it.
        heading->place({middle.x, std::max(middle.y - 165, game_.screen().safeScreenOriginY + 26)});
    };
    placeHeading();
    scope_.onResize(placeHeading);
    for (const Place& place : kPlaces) {
        const auto picture = scope_.own(container->add<Picture>(
            pictureOf(place.pack, true), Size{223.04, 91.84}, middle + place.fromMiddle));
        picture->name = wordOf(place.pack);
        buttons_.push_back({place.pack, place.voice, picture});
    }
    container->place({kOffScreen, 0});
    container->alpha = 0;

    hill_ = scope_.own(game_.layers.titleGroup->add<Picture>(
        "Images/UI/chooserHill.png", kHill, Vec2{middle.x, screen.contentHeight - kHill.h / 2}));
    hill_->alpha = 0;
    hill_->toBack();
}

// The wait is on `visit_`, so leaving early also calls off `enter`.
void GradeChooser::showChooser() {
    goToMainGameMenu();
    ground_.show();
    scope_.move(hill_, {.alpha = 1, .time = kScreenSlides});
    visit_.after(kScreenSlides, [this] { enter(); });
}

void GradeChooser::goToMainGameMenu() {
    game_.menu.enter(ScreenState::select);
    game_.menu.enter(SelectState::grades);
    game_.menu.closeButtons();
    const auto& container = game_.layers.mainContainer2;
    // The last slide away may still be running and would pull the container off again after it is
    // placed.
    scope_.still(container);
    container->place({kOffScreen, 0});
    container->alpha = 0;
}

// The figures start by a timer of the visit but run on their own afterwards, which is why
// `slideAway` stops them separately. The hand comes last, when the pictures stand where it is to
// point.
void GradeChooser::enter() {
    game_.sounds.play("chooseAGameSound", channel::kInstruction);
    visit_.after(kFigures, [this] { figures_.start(); });
    showBackButton(game_, visit_);
    slideIn(visit_, game_.layers.mainContainer2, [this] {
        letChoose(game_);
        if (game_.flags.hasCursor()) showHand();
    });
}

void GradeChooser::showHand() {
    hand_.emplace(game_, visit_, 1,
                  HandCursor::Asks{.field = [this] { return cursorField(); },
                                   .pick =
                                       [this](std::size_t i) {
                                           // The hand's pick does not pass through the button
                                           // dispatcher, so the click is made here.
                                           game_.sounds.click(false);
                                           choose(buttons_[i]);
                                       },
                                   .inputOpen = [this] { return game_.menu.buttonsActive(); }});
    hand_->show(300ms);
    onGameKey(visit_, game_.flags.isFireTV, game_.flags.isController,
              [this](const KeyEvent& key) { return !key.isRepeat && hand_->key(key); });
    if (game_.flags.isController)
        visit_.onAxis([this](const AxisEvent& event) { hand_->axis(event); });
}

// `first` is the number of items before the matching one: with Second active, three are already in
// the list and it becomes 3. Without a match it keeps its default.
CursorField GradeChooser::cursorField() const {
    CursorField field;
    for (const GradeButton& button : buttons_) {
        // The hand comes back to the grade that was played last.
        if (button.pack == game_.packs.active()) field.first = field.items.size();
        field.items.push_back(
            {.node = button.picture, .point = {84, 38}, .place = button.picture->position()});
    }
    return field;
}

// The picture is set after both outcomes, so a grade that sleeps wakes as soon as it loads. On
// failure the buttons stay active and the chooser stays. On success they close before anything
// moves, so a second touch cannot ask for another map.
void GradeChooser::choose(const GradeButton& button) {
    const bool loaded = game_.packs.choose(button.pack);
    button.picture->show(pictureOf(button.pack, loaded));
    for (const std::string& mistake : game_.packs.contentMistakes()) game_.engine.report(mistake);
    if (!loaded) return tellFirstMistake();
    game_.menu.closeButtons();
    game_.sounds.play(button.voice, channel::kGreeting);
    slideAway(-kOffScreen);
    goToMap();
}

// For whoever has changed the levels. The terminal has them all.
void GradeChooser::tellFirstMistake() {
    // Needs at least one mistake in the list, so it is called just after a failed load.
    game_.engine.alert(
        {"This grade cannot be played", game_.packs.contentMistakes().front(), {"OK"}});
}

void GradeChooser::goToMap() {
    ground_.hide();
    // `visit_` has already ended by now, so the wait belongs to `scope_`.
    scope_.after(kScreenSlides, [this] { game_.screens->buildMap(); });
}

void GradeChooser::leave() {
    game_.menu.closeButtons();
    slideAway(kOffScreen);
}

void GradeChooser::slideAway(double x) {
    // This comes first, so that a pending `enter` or slide in does not work against the moves
    // below, which hang on `scope_` to outlive the visit.
    visit_.end();
    figures_.stop();
    scope_.move(hill_, {.alpha = 0, .time = kScreenSlides});
    scope_.move(game_.layers.mainContainer2,
                {.x = x, .alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
    scope_.move(game_.layers.backButton,
                {.alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
}

}  // namespace ravoz

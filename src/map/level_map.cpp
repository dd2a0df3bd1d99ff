/*
 * Carries the map from building and slide-in through the choice to the hand-over to a level, and
 * back again when that level closes. Timers and moves of one stay hang on visit_, which open,
 * leave, levelClosed and startLevel end before they begin something new. map_ outlives the level
 * played from it, so that levelClosed can centre it on the same place. return_ is made only after
 * a win and leads on to the next level, unless the child steps in first.
 */
#include "map/level_map.h"

#include "app/music.h"
#include "map/hand_over.h"
#include "map/slide_in.h"

#include <cmath>

namespace ravoz {

namespace {

constexpr Millis kBuilt{10}, kSkyComes{200}, kRateCardRests{1000};
constexpr double kOffScreen = 2000;

}  // namespace

LevelMap::LevelMap(Game& game, Sky& sky)
    : game_(game), scenery_(game, sky), visit_(game.engine), input_(game, *this) {}

void LevelMap::open() {
    visit_.end();
    return_.reset();
    map_.reset();
    game_.menu.closeButtons();
    build();
    visit_.after(kSkyComes, [this] { scenery_.showSky(true); });
    visit_.after(kBuilt, [this] {
        const int skip = game_.version.selectSkip;
        map_->slideTo(skip != 0 ? map_->row.nearest(skip) : map_->startIndex(), kScreenSlides);
        enter();
    });
}

void LevelMap::skipToLevel(int level) {
    build();
    game_.menu.enter(ScreenState::game);
    const int index =
        level == 0 ? map_->startIndex() : map_->row.indexOf({MapPlace::Kind::level, level});
    game_.packs.levels.wake(map_->row.at(index).place);
    map_->jumpTo(index);
    // The level is played in the world and under the sky that the map shows there.
    map_->arriveSilently();
    map_->run();
    scenery_.showSky(true);
    visit_.after(kSkyComes, [this] {
        LevelStart start = map_->levelAt(map_->itemIndex());
        start.skipsIntro = true;
        handOver(game_, visit_, start, [this] { map_->vanish(); });
    });
}

void LevelMap::build() {
    game_.menu.enter(SelectState::select);
    if (!game_.savedData().rateInlineTouched) {
        game_.savedData().rateInlineTouched = false;
        game_.save();
    }
    map_ = std::make_unique<PackMap>(game_, scenery_);
    const auto& container = game_.layers.mainContainer;
    container->place({kOffScreen, 0});
    container->alpha = 0;
}

void LevelMap::enter() {
    map_->run();
    // After a won level the next one usually starts by itself.
    const bool stays = !return_ || return_->stops();
    // Without a return, as on a first opening or after a level that was not won, the map stays.
    // letChoose waits for the end of the slide.
    if (stays) showBackButton(game_, visit_);
    slideIn(visit_, game_.layers.mainContainer, [this, stays] {
        if (stays) letChoose(game_);
    });
}

void LevelMap::leave() {
    if (!takesInput()) return;
    game_.menu.closeButtons();
    visit_.end();
    endReturn();
    map_->halt();
    scenery_.changeBackground(1);
    scenery_.showSky(false);
    visit_.move(game_.layers.backButton,
                {.alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
    // The map is destroyed only when the slide is over, as its cards are still seen on the way
    // out. Until then the closed buttons keep takesInput false.
    visit_.move(
        game_.layers.mainContainer,
        {.x = kOffScreen, .alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo, .done = [this] {
             map_.reset();
         }});
    game_.screens->showChooser();
}

void LevelMap::levelClosed(const LevelStart& start, Outcome outcome) {
    if (!map_) return;
    visit_.end();
    return_.reset();
    map_->jumpTo(map_->row.indexOf(start.place));
    map_->arriveSilently();
    if (outcome == Outcome::Won) {
        ++game_.currentLevelPlayedNum;
        // The return is made before saveWin, so its constructor still meets the progress without
        // this win.
        return_ = std::make_unique<MapReturn>(game_, *map_, start, [this] { startNextLevel(); });
        game_.packs.saveWin(start.place);
    }
    // skipToLevel builds the map at x = 2000 and starts the level without sliding it in, so the
    // container is put back here.
    game_.layers.mainContainer->place({0, 0});
    visit_.after(kLevelGone, [this] { enter(); });
}

bool LevelMap::takesInput() const {
    return map_ && game_.menu.onMap() && game_.menu.buttonsActive();
}

// Only the sign of cards counts: 2 calls nextItem once, just as 1 does.
void LevelMap::step(int cards) {
    endReturn();
    cards > 0 ? map_->nextItem() : map_->previousItem();
}

void LevelMap::drag(double offset) {
    endReturn();
    map_->drag(offset);
}

void LevelMap::letGo() {
    if (map_) map_->letGo();
}

// True only when the touch has just woken a host; a started level, a card for parents and a miss
// all give false. startLevel is tried first and refuses a sleeper, which then goes to wake. For a
// host only the height is tested, while a card for parents must be hit within its own board.
bool LevelMap::pick(Vec2 fromMiddle) {
    const int index = map_->shownItemIndex();
    const MapCard card = map_->row.at(index);
    if (card.host())
        return std::abs(fromMiddle.y) < MapInput::kBand && !startLevel(index, true) && wake(index);
    const auto item = map_->item(index);
    const Vec2 onCard = fromMiddle - item->offset;
    if (std::abs(onCard.x) > item->board.w / 2 || std::abs(onCard.y) > item->board.h / 2)
        return false;
    game_.sounds.click(game_.flags.clicksApart);
    endReturn();
    if (card.kind == MapCard::Kind::promotion)
        game_.screens->openParentalGate("selectableChar");
    else
        openRateCard();
    return false;
}

void LevelMap::openRateCard() {
    game_.menu.closeButtons();
    game_.savedData().rateInlineTouched = true;
    game_.save();
    game_.engine.services().reviewPrompt->open();
    visit_.after(kRateCardRests, [this] { game_.menu.makeButtonsActive(); });
}

bool LevelMap::wake(int index) {
    endReturn();
    map_->goTo(index);
    game_.packs.saveWake(map_->row.at(index).place);
    map_->quieten(index);
    map_->jumpUp(index);
    return true;
}

// A sleeping host is refused before anything changes, so pick can go on to wake it and
// startNextLevel can fall back to free choice. return_ is dropped directly, since endReturn might
// start the menu music just as the level takes over.
bool LevelMap::startLevel(int index, bool touched) {
    if (!map_->awake(index)) return false;
    return_.reset();
    visit_.end();
    game_.menu.enter(ScreenState::game);
    game_.menu.closeButtons();

    const LevelStart start = map_->levelAt(index);
    ringForLevel(game_, touched);
    map_->goTo(index);
    map_->growAway(index, kWhiteComes);
    handOver(game_, visit_, start, [this] { map_->vanish(); });
    return true;
}

void LevelMap::startNextLevel() {
    if (startLevel(map_->itemIndex(), false)) return;
    return_.reset();
    showBackButton(game_, visit_);
    letChoose(game_);
}

// The child goes its own way before the return is over.
void LevelMap::endReturn() {
    // A return broken off before its music came has to start the menu music here.
    if (!return_) return;
    if (return_->musicToCome()) playMenuMusic(game_);
    return_.reset();
}

}  // namespace ravoz

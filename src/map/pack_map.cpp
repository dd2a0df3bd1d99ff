/*
 * Runs the map of one pack. In each frame positionCards() takes the row's place from the slide or
 * from the spring and finds the card nearest to the middle. When that card changes, and in the
 * first frame after run(), refresh() makes and drops cards, writes the caption and marks the name
 * to be spoken. Waking, growing and vanishing work on the cards in items_, which holds just those
 * near the middle, so a call for a card further away leaves the row as it is.
 */
#include "map/pack_map.h"

#include "app/tunables.h"
#include "map/hand_over.h"

#include <algorithm>

namespace ravoz {

namespace {

// Cards on either side of the middle: two may come into sight, the third has its pictures ready.
constexpr int kAround = 3;
constexpr int kSlideOver = 3;      // cards that pass while the map opens
constexpr int kRateCardEvery = 5;  // openings of the game

constexpr Millis kStarPop{500}, kStarRest{100};

// The last levels of a pack that has no random levels would have nothing to play.
MapRow::Plan plan(Game& game) {
    const PackContent& content = game.packs.content();
    const SavedData& saved = game.savedData();
    const bool forParents = !game.flags.hasCursor() && game.flags.promoEnabled && saved.enablePromo;
    // At opening 10 the card may come, at 11 not. It also needs everything that forParents asks
    // for.
    const bool mayRate = game.flags.hasReviewPrompt && game.engine.services().reviewPrompt &&
                         game.menu.showRateInline && !saved.rateInlineTouched.value_or(false) &&
                         saved.appOpenNum % kRateCardEvery == 0;
    return {.levels = content.numFixedLevels(),
            .ringHosts = content.randomLevelDetails.empty() ? 0 : content.numRingHosts(),
            .rateCard = forParents && mayRate,
            .promotionCard = forParents};
}

// The first unfinished level is awake, and whoever follows a finished one.
void wakeHosts(GradePacks& packs) {
    const int levels = packs.content().numFixedLevels();
    // When all levels are won, the first unfinished number lies beyond the last level, and there
    // is no such host to wake here.
    if (const int next = packs.levels.firstUnfinished(); next <= levels)
        packs.levels.wake({MapPlace::Kind::level, next});
    // With levels 1 and 3 won, host 2 is woken above as the first unfinished, and the places after
    // 1 and after 3 here.
    for (int level = 1; level <= levels; ++level)
        if (const MapPlace place{MapPlace::Kind::level, level}; packs.levels.completed(place))
            packs.levels.wake(packs.after(place));
}

}  // namespace

// The row is planned once and is const, so changed flags or saved settings show only in the next
// PackMap.
PackMap::PackMap(Game& game, MapScenery& scenery)
    : row(plan(game)),
      traits(mapTraits(game.packs.active())),
      game_(game),
      scenery_(scenery),
      scope_(game.engine),
      particles_(game, scope_),
      menuGroup_(scope_.own(game.layers.mainContainer->add<Group>())),
      caption_(game, scope_, game.layers.mainContainer),
      hostLife_(game),
      ringLevels_(game) {
    menuGroup_->name = "menuGroup";
    wakeHosts(game.packs);
}

void PackMap::run() {
    // Makes the next frame refresh even if the same card is in the middle, so that its name is
    // said again after a level.
    fresh_ = true;
    frames_.cancel();
    frames_ = scope_.eachFrame([this] { positionCards(); });
}

void PackMap::halt() {
    frames_.cancel();
    hostLife_.leave();
    ringLevels_.save();
    toSpeak_ = false;
}

// When all fixed levels are won, this is the first slot of the ring that is not; a map without a
// ring starts over at card 0.
int PackMap::startIndex() const {
    const LevelProgress& progress = game_.packs.levels;
    MapPlace place{MapPlace::Kind::level, progress.firstUnfinished()};
    if (place.number > row.levels()) {
        if (!row.endless()) return 0;
        place = {MapPlace::Kind::ringSlot, row.levels() + 1};
        while (progress.completed(place)) ++place.number;
    }
    return row.indexOf(place);
}

void PackMap::slideTo(int index, Millis time) {
    // To open at 5, the row is put at card 2 (x = -612) and slides to -1530. jumpTo() also sets
    // itemIndex and cancels an older slide, so it has to come first. The index is not fitted to
    // the row here, so it must be a card's.
    jumpTo(std::max(0, index - kSlideOver));
    scroll_.itemIndex = index;
    slide_ = scope_.move(
        menuGroup_, {.x = -index * MapScroll::itemSpacing, .time = time, .ease = Ease::outExpo});
}

void PackMap::jumpTo(int index) {
    // An active slide would overrule the spring in the next frame.
    slide_.cancel();
    scroll_.jumpTo(row.nearest(index));
    menuGroup_->x = scroll_.x();
}

void PackMap::nextItem() {
    goTo(itemIndex() + 1);
    if (!row.endless()) return;
    // Draws for the card behind the new one, so that its random level is settled before it reaches
    // the middle.
    if (const MapCard next = row.at(itemIndex() + 1); next.onRing())
        ringLevels_.of(next.place.number);
}

void PackMap::previousItem() { goTo(itemIndex() - 1); }

std::shared_ptr<MapItem> PackMap::item(int index) const {
    const auto found = items_.find(index);
    return found == items_.end() ? nullptr : found->second;
}

bool PackMap::awake(int index) const {
    const MapCard card = row.at(index);
    return card.host() && game_.packs.levels.awake(card.place);
}

bool PackMap::completed(int index) const {
    const MapCard card = row.at(index);
    return card.host() && game_.packs.levels.completed(card.place);
}

// On the ring, charLevel keeps the card's own host, while level becomes the character of the
// random level. Asking may draw that level, so this is not const.
LevelStart PackMap::levelAt(int index) {
    const MapCard card = row.at(index);
    LevelStart start{.place = card.place, .level = card.levelID, .charLevel = card.levelID};
    if (card.onRing()) {
        start.randomLevel = ringLevels_.of(card.place.number);
        start.level = game_.packs.content().randomLevel(*start.randomLevel).character;
    }
    return start;
}

void PackMap::positionCards() {
    if (slide_.active()) {
        // Keeps the spring at the slide's place with no speed, so that it takes over without a
        // jerk when the slide ends.
        scroll_.standAt(menuGroup_->x);
    } else {
        scroll_.positionCards();
        menuGroup_->x = scroll_.x();
    }
    // A row drawn beyond its first card gives an index below 0, which is fitted to the row.
    const int shown = row.nearest(scroll_.shownItemIndex());
    // Comes before refresh(), which colours new cards by the world that is current.
    changeWorld();
    if (fresh_ || shown != shownItemIndex_) {
        shownItemIndex_ = shown;
        refresh();
    }
    caption_.showStar(completed(shown) && !starHeld_);
    caption_.group->visible = game_.menu.currentState() != ScreenState::parentalGate;
    // Cards that pass during a slide replace one another in the middle unspoken; the name is said
    // when the slide has ended.
    if (toSpeak_ && !slide_.active()) speakCentredName();
    if (resting()) ringLevels_.save();
    scenery_.keepReady();
}

void PackMap::refresh() {
    fresh_ = false;
    // With card 5 in the middle, 2 to 8 stay. Cards still in range are kept, not made again, so
    // their animations run on.
    std::erase_if(items_, [this](const auto& entry) {
        const bool far = std::abs(entry.first - shownItemIndex_) > kAround;
        if (far) entry.second->remove();
        return far;
    });
    for (int index = shownItemIndex_ - kAround; index <= shownItemIndex_ + kAround; ++index)
        if (row.contains(index) && !items_.contains(index)) {
            items_[index] = make(index);
            menuGroup_->insert(items_[index]);
        }
    colour();
    writeCaption();
    watchHosts();
    // arriveSilently() holds for one refresh only.
    toSpeak_ = !std::exchange(silent_, false);
}

std::shared_ptr<MapItem> PackMap::make(int index) const {
    const MapCard card = row.at(index);
    const ScreenLayout screen = game_.screen();
    std::shared_ptr<MapItem> made;
    if (card.kind == MapCard::Kind::rate) {
        made = MapItem::rate(screen);
    } else if (card.kind == MapCard::Kind::promotion) {
        made = MapItem::promotion(traits.offersPuzzles);
    } else {
        const LevelEntry& level = game_.packs.content().level(card.levelID);
        made = MapItem::host(game_.characterDetails.at(level.character),
                             traits.mirrorsHosts && level.flipChar);
        if (awake(index)) made->openEyes();
        game_.sounds.characterSounds(level.selectScreenNameVO);  // is read ahead
    }
    made->name = "card " + std::to_string(index);
    // The place within the group is fixed and the group moves. With halfW 256, card 2 stands at
    // 868, and the group at -612 brings it to 256.
    made->place(Vec2{screen.halfW + MapScroll::itemSpacing * index, screen.halfH} + made->offset);
    return made;
}

void PackMap::writeCaption() {
    const MapCard card = row.at(shownItemIndex_);
    const PackContent& content = game_.packs.content();
    if (!card.host()) return caption_.show("", "", nullptr);  // it says itself what it is
    const LevelEntry& level = content.level(card.levelID);
    caption_.show(level.selectScreenNameText,
                  card.onRing() ? content.randomLevel(ringLevels_.of(card.place.number)).text
                                : level.selectScreenSubtitleText,
                  &level);
}

void PackMap::watchHosts() {
    hostLife_.watch({item(shownItemIndex_ - 1), item(shownItemIndex_), item(shownItemIndex_ + 1)});
}

// The mark is cleared first, so that a name is said once per arrival.
void PackMap::speakCentredName() {
    toSpeak_ = false;
    const MapCard card = row.at(shownItemIndex_);
    if (!card.host()) return;  // nothing calls a child to it
    game_.engine.audio().stop(channel::kGreeting);
    SoundBank& sounds = game_.sounds;
    sounds.playReservedChannel(
        sounds.characterSounds(game_.packs.content().level(card.levelID).selectScreenNameVO),
        sounds.currentCharNameChannel.take());
}

int PackMap::worldOf(const MapCard& card) const {
    return card.host() ? game_.packs.content().level(card.levelID).world : 1;
}

void PackMap::changeWorld() {
    // Asks for the card the row is heading to, so the ground changes at the start of a swing and
    // not half way. A card without a host counts as world 1.
    const int world = worldOf(row.at(itemIndex()));
    if (world == scenery_.currentWorld()) return;
    scenery_.changeBackground(world);
    colour();
}

void PackMap::colour() {
    caption_.colour(scenery_.night());
    for (const auto& [index, item] : items_)
        item->tintLetters(scenery_.night() ? tunables::kLightText : tunables::kDarkGrey);
}

void PackMap::quieten(int index) {
    const auto host = item(index);
    if (!host) return;
    host->fallSilent();
    // Must follow fallSilent(), so that the watching starts again with the host's new state.
    watchHosts();
    for (const MapItem::Letter& letter : host->letters)
        scope_.move(letter.picture, {.alpha = 0, .time = kLettersGo, .ease = Ease::outExpo});
    scope_.move(host, {.xScale = 1, .yScale = 1, .time = kLettersGo, .ease = Ease::outExpo});
}

void PackMap::jumpUp(int index) {
    const auto host = item(index);
    if (!host) return;
    game_.sounds.play("completedSound", traits.alarmChannel);
    // Runs when the host has reached 1.3 after 100 ms: the eyelids fade and it shrinks back.
    // Holding `host` keeps the card alive even if refresh() drops it meanwhile.
    const auto open = [this, host] {
        scope_.move(host->eyelids, {.alpha = 0, .time = kLettersGo, .ease = Ease::outExpo});
        scope_.move(host, {.xScale = 1, .yScale = 1, .time = kJump, .ease = Ease::inExpo});
    };
    scope_.move(host,
                {.xScale = 1.3, .yScale = 1.3, .time = kJump, .ease = Ease::outExpo, .done = open});
}

void PackMap::openAwakeEyes() {
    for (const auto& [index, item] : items_)
        if (awake(index)) item->openEyes();
}

void PackMap::growAway(int index, Millis time) {
    hostLife_.leave();
    if (const auto host = item(index)) {
        scope_.still(host);  // it may have woken a moment ago
        host->openEyes();
        scope_.move(host, {.xScale = 1.5, .yScale = 1.5, .time = time, .ease = Ease::outExpo});
    }
    scope_.move(caption_.group, {.alpha = 0, .time = time, .ease = Ease::outExpo});
}

// Undoes growAway() out of sight, so that the map can be shown again after the level. Each move is
// stopped before its value is set, or it would go on changing it.
void PackMap::vanish() {
    halt();
    game_.layers.mainContainer->alpha = 0;
    scope_.still(caption_.group);
    caption_.group->alpha = 1;
    for (const auto& [index, item] : items_) {
        scope_.still(item);
        item->scale(1);
    }
}

void PackMap::popStar() {
    // While this is set, positionCards() would hide the star again in the next frame.
    starHeld_ = false;
    caption_.showStar(true);
    const auto& star = caption_.star;
    star->scale(traits.starPopsFrom);
    // By default the star shrinks from 1.5 to 1 and then swells to 1.15; in Kindergarten it goes
    // from 1.15 to 1 and stays there.
    const auto rest = [this, star] {
        const double size = traits.starRestsAt;
        scope_.move(star,
                    {.xScale = size, .yScale = size, .time = kStarRest, .ease = Ease::outExpo});
    };
    scope_.move(star,
                {.xScale = 1, .yScale = 1, .time = kStarPop, .ease = Ease::inExpo, .done = rest});
    game_.sounds.play("popSounds", traits.starChannel);
    particles_.newEmitter(confettiAt(star->toStage()));
}

}  // namespace ravoz

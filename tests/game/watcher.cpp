#include "game/watcher.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ravoz::test {

namespace {

constexpr int kReadEvery = 20;  // frames
constexpr double kShown = 0.5;  // of full opacity
// Of a line's height; letters are lower than their line.
constexpr double kAboveLetters = 0.22, kBelowLetters = 0.2;

bool contains(const Rect& outer, const Rect& inner) {
    constexpr double close = 0.5;
    return inner.x > outer.x - close && inner.right() < outer.right() + close &&
           inner.y > outer.y - close && inner.bottom() < outer.bottom() + close;
}

Rect lettersOf(const Text& text) {
    const Rect line = text.stageBounds();
    const double height = text.style().size * std::abs(text.onStage().d);
    const double above = kAboveLetters * height, below = kBelowLetters * height;
    return {line.x, line.y + above, line.w, line.h - above - below};
}

// What a child looks on at.
Millis longest(Watcher::Rest rest) {
    using enum Watcher::Rest;
    switch (rest) {
        case logo: return 4s;          // and the title's entrance
        case introduction: return 5s;  // a voice reads two lines
        case walk: return 5s;          // the last card is read out, and the host goes on
        case victory: return 6s;       // the star, and balloons to pop
        case next: return 6s;          // the map's star, and the next host wakes
        case interlude: return 5s;     // a piece flies in; a number is cheered before the next
        case finale: return 12s;       // what has been built is read out, or counted aloud
        case none:
        case other: break;
    }
    return 3s;
}

const char* nameOf(Watcher::Rest rest) {
    static constexpr std::array names{"",
                                      "at the start",
                                      "in an introduction",
                                      "while the host walks",
                                      "after a won level",
                                      "before the next level",
                                      "between two moves",
                                      "in a finale",
                                      "in play"};
    return names[std::size_t(rest)];
}

}  // namespace

Watcher::Watcher(RavozMath& math) : math_(math), scope_(math.game.engine) {
    scope_.eachFrame([this] { look(); });
}

void Watcher::fault(const std::string& what) {
    if (known_.insert(what).second) faults_.push_back(where() + ": " + what);
}

std::string Watcher::place() const {
    const MenuState& menu = math_.game.menu;
    if (math_.play().playing()) return "level";
    return menu.onMap()                                 ? "map"
           : menu.currentState() == ScreenState::select ? "chooser"
                                                        : std::string(wordOf(menu.currentState()));
}

std::string Watcher::where() const {
    if (!math_.play().playing()) return place();
    const MapPlace place = math_.play().currentLevel()->place;
    std::string text = (place.kind == MapPlace::Kind::level ? "level " : "slot ") +
                       std::to_string(place.number) + ", game " +
                       std::to_string(math_.play().curGame());
    if (const GameEntry* record = math_.play().currentRecord())
        text += " (" + std::string(wordOf(record->gameType)) + " " +
                std::string(wordOf(record->cards.category)) +
                (record->questions ? " " + std::string(wordOf(record->questions->kind)) : "") + ")";
    return text;
}

Watcher::Rest Watcher::rest() const {
    const MenuState& menu = math_.game.menu;
    if (menu.buttonsActive() || math_.game.engine.alertShown()) return Rest::none;
    if (menu.appStart) return Rest::logo;
    if (menu.currentState() != ScreenState::game) return Rest::other;
    if (!math_.play().playing()) return Rest::next;
    LevelGame* const game = math_.play().currentGame();
    if (!game) return math_.play().curGame() == 1 ? Rest::introduction : Rest::walk;
    if (!math_.play().currentGameOver()) {
        using Show = LevelStage::Show;
        const Show show = math_.play().currentStage()->show();
        return show == Show::finale      ? Rest::finale
               : show == Show::interlude ? Rest::interlude
                                         : Rest::other;
    }
    return math_.game.layers.balloonGroup->empty() ? Rest::walk : Rest::victory;
}

void Watcher::look() {
    const Millis now = math_.game.engine.now();
    const Rest rest = this->rest();
    if (rest != resting_) {
        resting_ = rest;
        since_ = now;
    }
    if (rest != Rest::none && now - since_ > longest(rest))
        fault(std::string("input rests too long ") + nameOf(rest));
    if (++frame_ % kReadEvery != 0) return;
    readTexts();
    readQuestion();
    lookForRemains();
}

// When a screen has rested for a while, nothing is left of a level that was played before. (The
// chooser's visitors leave trails.)
void Watcher::lookForRemains() {
    const Millis now = math_.game.engine.now();
    if (math_.play().playing() || !math_.game.menu.buttonsActive()) levelGone_ = now;
    if (now - levelGone_ < 3s) return;
    const DisplayLayers& layers = math_.game.layers;
    const bool trails = place() == "chooser";
    for (const auto& layer : {layers.gameGround, layers.gamePathGroup, layers.roadGroup,
                              layers.equationGroup, layers.characterHopGroup, layers.balloonGroup,
                              layers.explosions, layers.instructions, layers.aboveWhite})
        if (!layer->empty() && !(trails && layer == layers.explosions))
            fault(std::to_string(layer->children().size()) + " things are left in " + layer->name);
}

void Watcher::collect(const Group& group, Sight& sight) const {
    const Rect screen = math_.game.engine.stage().metrics().screen;
    for (const NodeRef& child : group.children()) {
        const Node& node = *child;
        if (!node.visible || node.alpha < kShown) continue;
        // What a child holds, or has heaped up in a basket, may lie over anything.
        if (&node == held_ || node.name == "heap") continue;
        // The calendar's pages beside the middle look in over the edge of the screen.
        if (node.name == "calendarPage" && node.xScale < 1) continue;
        if (const auto* inner = dynamic_cast<const Group*>(&node)) {
            collect(*inner, sight);
            continue;
        }
        if (node.stageAlpha() < kShown) continue;
        if (const auto* text = dynamic_cast<const Text*>(&node)) {
            if (text->text().empty()) continue;
            SeenText& seen = sight.texts[text];
            seen = {text->text(), lettersOf(*text), {}};
            for (const Rect& surface : sight.surfaces)
                if (surface.contains(seen.letters.centre())) seen.surface = surface;
        } else if (const Rect box = node.stageBounds(); contains(box, screen)) {
            sight = {};  // a ground or a white sheet covers all that lies behind it
        } else {
            sight.surfaces.push_back(box);
        }
    }
}

// The question is as dark as the band below it.
void Watcher::readQuestion() {
    const DisplayLayers& layers = math_.game.layers;
    for (const NodeRef& node : layers.equationGroup->children()) {
        const auto* band = dynamic_cast<const Picture*>(node.get());
        if (!band || !band->file().ends_with("messageBG.png") || band->stageAlpha() < kShown)
            continue;
        for (const auto& line : {layers.questionText, layers.questionTextTwo})
            if (!line->text().empty() && lettersOf(*line).overlaps(band->stageBounds()))
                fault("\"" + line->text() + "\" sinks into the band");
    }
}

// Only what stands still is judged: many things cross the screen.
void Watcher::readTexts() {
    held_ = nullptr;
    if (const LevelGame* game = math_.play().currentGame())
        for (const Move& move : game->moves())
            if (move.held) held_ = move.thing.get();
    Sight now;
    collect(math_.game.engine.stage().root(), now);
    const auto rest = [](const Rect& a, const Rect& b) { return contains(a, b) && contains(b, a); };
    std::vector<SeenText> still;
    for (const auto& [node, text] : now.texts) {
        const auto seen = before_.texts.find(node);
        if (seen == before_.texts.end()) continue;
        const auto& [words, letters, surface] = seen->second;
        if (words != text.words || !rest(letters, text.letters)) continue;
        still.push_back(text);
        // A card that flies home behind the question is nothing to write on.
        if (!surface || !text.surface || !rest(*surface, *text.surface))
            still.back().surface.reset();
    }
    before_ = now;
    const Rect screen = math_.game.engine.stage().metrics().safe;
    for (std::size_t i = 0; i < still.size(); ++i) {
        const auto& [words, letters, surface] = still[i];
        if (letters.overlaps(screen) && !contains(screen, letters))
            fault("\"" + words + "\" goes over the edge of the screen");
        if (surface && !contains(*surface, letters))
            fault("\"" + words + "\" goes over the edge of what it is written on");
        for (std::size_t j = 0; j < i; ++j)
            if (letters.overlaps(still[j].letters))
                fault("\"" + words + "\" lies over \"" + still[j].words + "\"");
    }
}

}  // namespace ravoz::test

#include "game/child.h"

#include "engine/headless.h"
#include "support/paths.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

namespace ravoz::test {

namespace {

constexpr Millis kGivesUp{150s};  // on a single game

// The number of a level, or of a slot of the ring, on the map.
int numberOf(MapPlace place) { return place.number; }

}  // namespace

std::string kindOf(const GameEntry& record) {
    std::string kind = record.gameType;
    if (record.matching) kind += " " + record.matching->mode;
    if (record.questions) kind += " " + record.questions->questionType1;
    return kind;
}

struct Child::Day {
    explicit Day(Child& owner)
        : child(owner),
          rng(owner.rng_),
          world(options(owner)),
          math(world.engine(), {.content = source() / "content",
                                .version = editionOf(owner.how_),
                                .seed = std::uint64_t(owner.rng_.between(1, 1 << 30))}),
          watcher(math),
          way(wayOf(owner.how_, world, rng)) {}

    static HeadlessOptions options(const Child& child) {
        HeadlessOptions options = screenOf(child.how_);
        options.resources = assets();
        options.documents = child.documents_;
        options.startTime += std::chrono::hours(24 * child.days_);
        return options;
    }

    void wait(Millis least, Millis most) {
        world.pass(Millis(rng.real(least.count(), most.count())));
    }
    bool ready() const { return math.game.menu.buttonsActive; }
    void waitFor(const char* what, const std::function<bool()>& condition, Millis atMost) {
        if (!world.passUntil(condition, atMost))
            throw std::runtime_error(std::string("it never comes to ") + what);
    }
    void comeTo(const std::string& state) {
        waitFor(
            state.c_str(), [&] { return math.game.menu.currentState == state && ready(); }, 15s);
    }

    void open() {
        comeTo("title");
        wait(300ms, 1500ms);
        begin();
        if (child.days_ % 2 == 1) {  // once back to the title, to wave to the host
            way->back();
            comeTo("title");
            begin();
        }
        const NodeRef grade = world.find("Second");
        if (!grade) throw std::runtime_error("there is no second grade");
        way->choose(grade);
        waitFor(
            "the map", [this] { return math.map() && math.game.menu.onMap() && ready(); }, 8s);
        for (const int number : child.won_)
            if (!completed(number))
                watcher.fault("level " + std::to_string(number) + " was not saved");
    }
    void begin() {
        way->begin();
        comeTo("select");
        wait(500ms, 2s);
    }

    bool completed(int number) const {
        const int levels = math.game.packs.content().numFixedLevels();
        using enum MapPlace::Kind;
        return math.game.packs.levels.completed({number > levels ? ringSlot : level, number});
    }

    // On the map: to the next host that has not been visited, and in.
    void visitHost() {
        const PackMap& map = *math.map()->shown();
        const int next = child.won_.empty() ? 1 : *child.won_.rbegin() + 1;
        const int levels = map.row.levels();
        const int wanted = map.row.indexOf(
            {next > levels ? MapPlace::Kind::ringSlot : MapPlace::Kind::level, next});
        for (int steps = 0; !math.play().playing() && math.game.menu.currentState == "select";
             ++steps) {
            if (steps > 60)
                throw std::runtime_error("the host of level " + std::to_string(next) +
                                         " does not let anybody in");
            world.passUntil([&] { return map.resting(); }, 3s);
            const int away = wanted - map.shownItemIndex();
            away == 0 ? way->takeHost() : way->stepOnMap(away > 0 ? 1 : -1);
            wait(250ms, 900ms);
        }
        waitFor(
            "the first game", [this] { return math.play().currentGame() && ready(); }, 12s);
    }

    // True when the game has been won.
    void playGame() {
        const int number = math.play().curGame();
        child.met_.insert(kindOf(*math.play().currentRecord()));
        const Millis begun = world->now();
        while (math.play().playing() && math.play().curGame() == number &&
               !math.play().currentGameOver()) {
            if (world->now() - begun > kGivesUp)
                throw std::runtime_error("this game cannot be won");
            if (!ready()) {
                world.pass(kFrame);
                continue;
            }
            if (const auto item = decide())
                way->choose(math.play().currentGame()->cursorField().items[*item].node);
            wait(100ms, 700ms);
        }
    }
    // Mostly a right card.
    std::optional<std::size_t> decide() {
        LevelGame& game = *math.play().currentGame();
        const auto items = game.cursorField().items;
        std::vector<std::size_t> right, wrong;
        for (std::size_t i = 0; i < items.size(); ++i)
            if (items[i].available) (game.isRight(i) ? right : wrong).push_back(i);
        if (!wrong.empty() && !right.empty() && rng.oneIn(6)) return rng.pick(wrong);
        if (right.empty()) return std::nullopt;
        return rng.pick(right);
    }

    // From the first game of a level on. True when the level has been won.
    bool playLevel(bool leaves) {
        const int games = rng.between(1, 3);  // until it leaves
        for (int game = 1;; ++game) {
            if (leaves && game > games) {
                way->back();
                waitFor(
                    "the map", [this] { return math.game.menu.onMap() && ready(); }, 6s);
                return false;
            }
            playGame();
            waitFor(
                "the next game",
                [&] {
                    return !math.play().playing() || (!math.play().currentGameOver() && ready());
                },
                20s);
            if (!math.play().playing()) return true;
        }
    }

    Child& child;
    Rng& rng;
    Headless world;
    RavozMath math;
    Watcher watcher;
    std::unique_ptr<Way> way;
};

Child::Child(Played how, std::filesystem::path documents, std::uint64_t seed)
    : how_(how), documents_(std::move(documents)), rng_(seed) {}

void Child::play(int levels) {
    Day day(*this);
    try {
        day.open();
        for (int todo = levels; todo > 0;) {
            if (!day.math.play().playing()) day.visitHost();
            const int number = numberOf(day.math.game.packs.played);
            if (day.playLevel(rng_.oneIn(6))) {
                won_.insert(number);
                --todo;
                if (!day.completed(number))
                    day.watcher.fault("level " + std::to_string(number) +
                                      " was won, but is not finished");
                // The next host usually calls by itself.
                if (todo > 0)
                    day.waitFor(
                        "the next level or the map",
                        [&] {
                            return day.ready() &&
                                   (day.math.play().currentGame() || day.math.game.menu.onMap());
                        },
                        25s);
            }
        }
    } catch (const std::exception& stuck) {
        day.watcher.fault(stuck.what());
    }
    for (const auto& [rest, time] : day.watcher.longest())
        longest_[rest] = std::max(longest_[rest], time);
    for (const std::string& problem : day.world->problems()) day.watcher.fault(problem);
    faults_.insert(faults_.end(), day.watcher.faults().begin(), day.watcher.faults().end());
    played_ += day.world->now();
    ++days_;
}

}  // namespace ravoz::test

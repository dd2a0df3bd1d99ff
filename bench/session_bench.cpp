// session-bench [rounds] [width height]: a child's visit in a real window and with sound, at the
// pace at which it is played: the title, the grade chooser, a map from end to end, and in every
// round a level of each grade, with all mini-games among them. Tells of each part how long its
// frames took, how much of one core it kept busy, and how much memory the program had. Fails when a
// goal is missed.
#include "engine/platform/curl_http.h"
#include "engine/platform/sdl_audio.h"
#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"
#include "engine/testing/headless.h"
#include "game/ravoz_math.h"
#include "support/way.h"

#include <SDL.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <iterator>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

using namespace ravoz;

namespace {

using Clock = std::chrono::steady_clock;

// One reader for wall, processor and boot clocks, so that their differences all come in
// milliseconds.
Millis read(clockid_t clock) {
    timespec t{};
    clock_gettime(clock, &t);
    return std::chrono::seconds(t.tv_sec) + std::chrono::nanoseconds(t.tv_nsec);
}

// Field 22 of this file is the start of the process in clock ticks since boot, so it is compared
// with CLOCK_BOOTTIME. At 100 ticks a second, 12,345 ticks are 123,450 ms.
Millis sinceProcessBegan() {
    std::ifstream file("/proc/self/stat");
    const std::string text((std::istreambuf_iterator<char>(file)), {});
    // The program's name stands in brackets and may hold spaces, so counting begins behind the
    // last bracket, at field 3. The loop below then drops fields 3 to 21.
    std::istringstream fields(text.substr(text.rfind(')') + 2));
    double ticks = 0;
    std::string field;
    for (int number = 3; number < 22; ++number) fields >> field;
    fields >> ticks;
    return read(CLOCK_BOOTTIME) - Millis(1000 * ticks / double(sysconf(_SC_CLK_TCK)));
}

// The most memory since the last call, in megabytes.
double mostMemory() {
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "VmHWM:") status >> kilobytes;
    // Writing 5 sets the kernel's high-water mark back to the present use; without it each part
    // would report the peak of the whole run so far.
    std::ofstream("/proc/self/clear_refs") << 5;
    return kilobytes / 1024;
}

constexpr Millis kFirstPicture{250}, kLongestFrame{16};
constexpr PixelSize kUsual{1024, 768};

// A larger window is held only to its frames.
struct Goals {
    double inTime;                             // share of all frames
    // An empty goal is still measured and printed, but cannot fail.
    std::optional<double> memory, coreAtRest;  // MB, %
};
constexpr Goals kUsualGoals{0.999, 100, 5}, kLargeGoals{0.99, {}, {}};

struct Played {
    PackId pack;
    int level;
};
constexpr std::array kLevels{Played{PackId::Second, 4}, Played{PackId::PreK, 1},
                             Played{PackId::Kindergarten, 2}, Played{PackId::First, 1}};
constexpr std::array kMiniGames{GameType::puzzle,        GameType::basket,
                                GameType::cardSlots,     GameType::puzzleSlots,
                                GameType::touchCounting, GameType::bubbleCounting,
                                GameType::touchTheNumber};

// What one part of the visit took.
struct Part {
    std::string name;
    bool atRest = false;
    std::vector<double> frames{};  // ms
    double core = 0, memory = 0;
};

// Answers whether the goals are held.
bool show(const std::vector<Part>& parts, const Goals& goals) {
    std::cout << std::fixed << std::setprecision(1)
              << "                         frames   median   99 of 100   longest   late   "
                 "of a core   memory\n";
    double memory = 0, atRest = 0, frames = 0, allLate = 0;
    // Each part is copied, as sorting its frames would change the caller's.
    for (Part part : parts) {
        std::ranges::sort(part.frames);
        const auto share = [&](double s) {
            // The last index times the share: of 601 frames, 0.99 gives index 594 and 1 the
            // longest.
            return part.frames[std::size_t(s * double(part.frames.size() - 1))];
        };
        const auto late =
            std::ranges::count_if(part.frames, [](double t) { return t >= kLongestFrame.count(); });
        std::cout << std::left << std::setw(24) << part.name << std::right << std::setw(7)
                  << part.frames.size() << std::setw(6) << share(0.5) << " ms" << std::setw(9)
                  << share(0.99) << " ms" << std::setw(7) << share(1) << " ms" << std::setw(7)
                  << late << std::setw(10) << part.core << " %" << std::setw(6) << part.memory
                  << " MB\n";
        memory = std::max(memory, part.memory);
        // Only resting parts are held to the goal for a core; busy ones are just printed.
        if (part.atRest) atRest = std::max(atRest, part.core);
        frames += double(part.frames.size());
        allLate += double(late);
    }
    bool held = true;
    const auto judge = [&](const char* what, double measured, std::optional<double> most) {
        std::cout << what << ": " << measured;
        if (most) std::cout << " (goal: " << *most << " at most)";
        std::cout << "\n";
        // Adds to the verdict instead of returning early, so that all three lines are printed
        // whatever fails.
        held &= !most || measured <= *most;
    };
    // A share of 0.999 in time allows 1 late frame of 1,000, one of 0.99 allows 10.
    judge("late frames of 1,000", 1000 * allLate / frames, 1000 * (1 - goals.inTime));
    judge("most memory in MB", memory, goals.memory);
    judge("% of a core at rest", atRest, goals.coreAtRest);
    return held;
}

// Plays the game as a child would and measures it on the way. Whenever world_ lets time pass, it
// calls frame, which keeps real time and adds to the newest part. So a part must be open before
// time passes, and a pass of 3 s takes about 3 real seconds.
class Visit {
public:
    explicit Visit(PixelSize screen)
        : window_("session-bench", screen),
          world_(options()),
          math_(world_.engine(), {.content = RAVOZ_CONTENT, .seed = 5}),
          finger_(test::wayOf(test::Played::byTouch, world_, rng_)) {}

    void showFirstPicture() {
        begin("the title comes");
        world_.pass(kFrame);
    }
    // Can be called once, after showFirstPicture: it hands over parts_ at the end. Waits placed
    // before the next begin still count towards the part that came before.
    std::vector<Part> play(int rounds) {
        until("the title", [&] { return at(ScreenState::title); });
        world_.pass(3s);
        rest("the title at rest");
        begin("the grade chooser");
        touch("play");
        until("the chooser", [&] { return at(ScreenState::select); });
        world_.pass(3s);
        begin("the map comes");
        touch("Second");
        until("the map", [&] { return math_.map() && onMap(); });
        world_.pass(3s);
        rest("the map at rest");
        begin("50 cards, one by one");
        walk(50, 700ms);
        begin("back, as fast as can be");
        // Ten taps more than the way out, so that the walk also meets the beginning of the map.
        walk(-60, 200ms);
        world_.pass(2s);
        for (int round = 0; round < rounds; ++round)
            for (const Played& level : kLevels) playLevel(level);
        // Without rounds no level is played, so nothing can be asked of them. Otherwise a
        // mini-game that never came up is an error, since the figures would not cover it.
        for (const GameType type : kMiniGames)
            if (rounds > 0 && !met_.contains(type))
                throw std::runtime_error("the visit has not played " + std::string(wordOf(type)));
        // Closes the last part before the census is taken and printed, so that this work is not
        // charged to it.
        end();
        const Census census = world_->census();
        std::cout << "left at the end: " << census.nodes << " nodes, "
                  << census.timers + census.motions + census.frameHandlers << " tasks, "
                  << census.listeners << " listeners; " << audio_->bytesInMemory() / 1e6
                  << " MB of sounds\n";
        for (const std::string& problem : world_->problems()) std::cout << problem << "\n";
        return std::move(parts_);
    }

private:
    // Runs while world_ is being built, so it may touch only members declared above world_.
    HeadlessOptions options() {
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        auto canvas = window_.canvas();
        auto audio = SdlAudio::open(RAVOZ_ASSETS);
        if (!canvas || !audio) throw std::runtime_error("there is no display or no sound");
        // world_ becomes the owner; the bare pointer is kept for asking about the sounds in memory
        // at the end.
        audio_ = audio.get();
        SDL_ShowWindow(window_.handle());
        PixelSize screen;
        // The window may not get the size that was asked for, so the game is told the real one in
        // pixels.
        SDL_GetWindowSizeInPixels(window_.handle(), &screen.w, &screen.h);
        return {.screen = screen,
                .resources = RAVOZ_ASSETS,
                .http = std::make_unique<CurlHttp>(),
                .painter = paintWindow(std::move(canvas), Files(RAVOZ_ASSETS, {})),
                .audio = std::move(audio),
                .frame = [this](Engine& engine) { frame(engine); }};
    }

    void frame(Engine& engine) {
        std::this_thread::sleep_until(due_);
        const auto begun = Clock::now();
        // The next frame is due one kFrame after the last due time, not after the last start, so
        // small delays in waking do not add up. If this frame began later than that, the next is
        // due at once, but lost frames are not made up in a burst.
        due_ = std::max(due_ + std::chrono::duration_cast<Clock::duration>(kFrame), begun);
        // Empties the window's queue without passing anything on: the touches of the visit come
        // through world_.
        for (SDL_Event event; SDL_PollEvent(&event);) continue;
        engine.step();
        engine.draw();
        parts_.back().frames.push_back(Millis(Clock::now() - begun).count());
    }

    // Closes the part before, if there is one, and reads the clocks last, so that this bookkeeping
    // falls outside the new part.
    void begin(const std::string& name) {
        end();
        parts_.push_back({name});
        begun_ = read(CLOCK_MONOTONIC);
        busy_ = read(CLOCK_PROCESS_CPUTIME_ID);
    }
    void rest(const std::string& name) {
        begin(name);
        parts_.back().atRest = true;
        world_.pass(10s);
    }
    void end() {
        // Read even when no part is open, because the call also resets the mark: a peak during
        // start-up is not charged to the first part.
        const double memory = mostMemory();
        if (parts_.empty()) return;
        // Processor time of all threams together against real time: 2 s of work in 10 s are 20 %,
        // and several busy threads can pass 100 %.
        parts_.back().core =
            100 * (read(CLOCK_PROCESS_CPUTIME_ID) - busy_) / (read(CLOCK_MONOTONIC) - begun_);
        parts_.back().memory = memory;
    }

    bool ready() { return math_.game.menu.buttonsActive(); }
    bool at(ScreenState state) { return math_.game.menu.currentState() == state && ready(); }
    bool onMap() { return math_.game.menu.onMap() && ready(); }
    // Gives up after 30 s, so a visit that is stuck ends with a message and not in an endless
    // wait.
    void until(const char* what, const std::function<bool()>& condition) {
        if (!world_.passUntil(condition, 30s))
            throw std::runtime_error(std::string("it never comes to ") + what);
    }
    void touch(const std::string& name) { world_.touch(world_.placeOf(name)); }
    // The sign gives the direction: a positive count taps near the right edge, a negative one near
    // the left. `time` is the pause after each tap.
    void walk(int cards, Millis time) {
        const ScreenLayout screen = math_.game.screen();
        for (int card = 0; card < std::abs(cards); ++card) {
            world_.touch({cards > 0 ? screen.screenEdgeX - 10 : screen.screenOriginX + 10, 192});
            world_.pass(time);
        }
    }

    // Goes back one step at a time from wherever the visit is. Buttons must be active before each
    // step, and the pause lets the state change before it is asked again.
    void toChooser() {
        while (math_.game.menu.currentSelectState() != SelectState::grades) {
            until("a way back", [&] { return ready(); });
            finger_->back();
            world_.pass(700ms);
        }
        until("the chooser", [&] { return at(ScreenState::select); });
    }
    // From the chooser into the level, and returns only when it is being played.
    void toLevel(const Played& played) {
        touch(std::string(wordOf(played.pack)));
        // Marks the levels before the wanted one as done: for level 4 these are 1, 2 and 3, for
        // level 1 none.
        for (int level = 1; level < played.level; ++level)
            math_.game.packs.levels.complete({MapPlace::Kind::level, level});
        until("the map", [&] { return onMap(); });
        const PackMap& map = *math_.map()->shown();
        const int wanted = map.row.indexOf({MapPlace::Kind::level, played.level});
        // The difference is negative when the map stands beyond the wanted place, and walk then
        // goes back.
        walk(wanted - map.itemIndex(), 700ms);
        // Tried again every half second, as one touch may come while the map cannot take it yet.
        while (onMap()) {
            finger_->takeHost();
            world_.pass(500ms);
        }
        until("the level", [&] { return math_.play().playing(); });
    }
    void playLevel(const Played& played) {
        const std::string name =
            std::string(packFolder(played.pack)) + " " + std::to_string(played.level);
        begin("on to " + name);
        toChooser();
        toLevel(played);
        // A part of its own, so that the way here does not blur the figures of the level.
        begin(name);
        while (math_.play().playing()) {
            // Between two games there may be none, or the buttons may be off; then only time
            // passes.
            if (LevelGame* game = math_.play().currentGame(); game && ready()) {
                // Noted at every try, which a set takes without harm, and checked at the end of
                // play.
                met_.insert(math_.play().currentRecord()->gameType);
                test::tryOne(*finger_, *game, true);
            }
            world_.pass(500ms);
        }
    }

    // The order matters, as members are built from top to bottom. options writes audio_ and uses
    // window_, so both stand above world_; were audio_ below, its nullptr would overwrite the
    // pointer. math_ needs world_, and finger_ needs world_ and rng_.
    std::vector<Part> parts_;
    Clock::time_point due_ = Clock::now();
    Millis begun_{0}, busy_{0};
    SdlAudio* audio_ = nullptr;
    Window window_;
    Headless world_;
    RavozMath math_;
    Rng rng_{5};
    std::unique_ptr<test::Way> finger_;
    std::set<GameType> met_;
};

}  // namespace

int main(int count, char** arguments) try {
    const int rounds = count > 1 ? std::atoi(arguments[1]) : 1;
    // A width without a height is ignored and the usual size is used.
    const PixelSize screen =
        count > 3 ? PixelSize{std::atoi(arguments[2]), std::atoi(arguments[3])} : kUsual;
    // Compared by area: 1280 by 800 has more pixels than 1024 by 768 and gets the goals for large
    // windows.
    const Goals& goals = screen.w * screen.h > kUsual.w * kUsual.h ? kLargeGoals : kUsualGoals;
    Visit child(screen);
    child.showFirstPicture();
    // Read right after the first frame, before anything else can add to it.
    const Millis first = sinceProcessBegan();
    std::cout << "first picture after " << first.count() << " ms (goal: under "
              << kFirstPicture.count() << ")\n";
    // show stands first, so the table is printed even when the first picture came too late.
    return show(child.play(rounds), goals) && first < kFirstPicture ? 0 : 1;
} catch (const std::exception& problem) {
    std::cerr << problem.what() << "\n";
    return 1;
}

// session-bench [levels]: a child's whole visit in a real window, with sound: the title, the grade
// chooser, the map from end to end, and some levels. Tells of each part how long its frames took,
// how much of one core it kept busy, and how much memory the program had by then.
#include "engine/headless.h"
#include "engine/painter_sdl.h"
#include "engine/sdl_audio.h"
#include "engine/window_host.h"
#include "game/ravoz_math.h"

#include <SDL.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <random>
#include <stdexcept>
#include <thread>

using namespace ravoz;

namespace {

using Clock = std::chrono::steady_clock;

Millis busyTime() {  // of all threads
    timespec t{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &t);
    return Millis(double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6);
}

// "VmHWM": the most so far, "VmRSS": now; in megabytes.
double memory(const std::string& what) {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;)
        if (double kilobytes = 0; word == what + ":" && status >> kilobytes)
            return kilobytes / 1024;
    return 0;
}

Millis sinceProcessBegan() {
    std::ifstream stat("/proc/self/stat");
    std::string text((std::istreambuf_iterator<char>(stat)), {});
    std::istringstream fields(text.substr(text.rfind(')') + 2));
    std::string field;
    for (int i = 3; i <= 22; ++i) fields >> field;
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return Millis(double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6 -
                  std::stod(field) * 1e3 / double(sysconf(_SC_CLK_TCK)));
}

// What the frames of one part of the visit took.
class Part {
public:
    explicit Part(std::string name) : name_(std::move(name)) {
        std::ofstream("/proc/self/clear_refs") << 5;  // the most memory is taken anew from here on
    }
    ~Part() {
        std::ranges::sort(times_);
        const auto share = [&](double part) {
            return times_[std::size_t(part * double(times_.size() - 1))];
        };
        const Millis passed = Clock::now() - begun_;
        std::cout << std::left << std::setw(26) << name_ << std::right << std::setw(7)
                  << times_.size() << std::setw(8) << share(0.5) << std::setw(8) << share(0.99)
                  << std::setw(8) << times_.back() << std::setw(6)
                  << std::ranges::count_if(times_, [](double t) { return t > kFrame.count(); })
                  << std::setw(8) << 100 * (busyTime() - busy_) / passed << std::setw(8)
                  << memory("VmRSS") << std::setw(8) << memory("VmHWM") << std::endl;
    }
    static void heads() {
        std::cout << std::fixed << std::setprecision(1)
                  << "                           frames  median     99%  worst  late  core %  MB "
                     "now MB peak\n";
    }
    void frame(Millis time) { times_.push_back(time.count()); }

private:
    std::string name_;
    std::vector<double> times_;
    Clock::time_point begun_ = Clock::now();
    Millis busy_ = busyTime();
};

class Visit {
public:
    Visit() : world_(options()), math_(world_.engine(), {.content = RAVOZ_CONTENT, .seed = 5}) {}

    void play(int levels) {
        Part::heads();
        part("the title comes");
        until("the title", [&] { return at("title"); });
        world_.pass(3s);
        part("the title at rest");
        world_.pass(10s);
        part("the grade chooser");
        touch("play");
        until("the chooser", [&] { return at("select"); });
        world_.pass(3s);
        part("the map comes");
        touch("Second");
        until("the map", [&] { return math_.map() && onMap(); });
        world_.pass(3s);
        part("the map at rest");
        world_.pass(10s);
        const PackMap& map = *math_.map()->shown();
        part("the map, card by card");
        for (int i = 0; i < 50; ++i) world_.key("right"), world_.pass(250ms);
        part("the map, flung back");
        for (int i = 0; i < 40 && map.shownItemIndex() != map.startIndex(); ++i) {
            world_.press({100, 200});
            world_.drag({420, 210}, 150ms);
            world_.release();
            world_.pass(400ms);
        }
        world_.pass(2s);
        for (int level = 1; level <= levels; ++level) playLevel(level);
        part("the map again");
        world_.pass(5s);
        part_.reset();
    }

private:
    HeadlessOptions options() {
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        prepareToPaint();
        SDL_Init(SDL_INIT_VIDEO);
        SDL_Window* window = SDL_CreateWindow("session-bench", 0, 0, 1024, 768, SDL_WINDOW_OPENGL);
        HeadlessOptions options{.resources = RAVOZ_ASSETS,
                                .painter = paintWindow(window, Files(RAVOZ_ASSETS, {}))};
        auto audio = SdlAudio::open(RAVOZ_ASSETS);
        audio_ = audio.get();
        options.audio = std::move(audio);
        options.frame = [this](Engine& engine) { frame(engine); };
        return options;
    }

    void frame(Engine& engine) {
        std::this_thread::sleep_until(due_);
        const auto begun = Clock::now();
        due_ = std::max(due_ + std::chrono::duration_cast<Clock::duration>(kFrame), begun);
        for (SDL_Event event; SDL_PollEvent(&event);) {
        }
        engine.step();
        engine.draw();
        if (part_) part_->frame(Clock::now() - begun);
    }

    void part(const std::string& name) {
        part_.reset();
        part_.emplace(name);
    }
    void until(const char* what, const std::function<bool()>& condition, Millis atMost = 20s) {
        if (!world_.passUntil(condition, atMost))
            throw std::runtime_error(std::string("it never comes to ") + what);
    }
    bool ready() { return math_.game.menu.buttonsActive; }
    bool at(const char* state) { return math_.game.menu.currentState == state && ready(); }
    bool onMap() { return math_.game.menu.onMap() && ready(); }
    void touch(const std::string& name) {
        const NodeRef node = world_.find(name);
        if (!node) throw std::runtime_error("not on the screen: " + name);
        world_.touch(node->stageBounds().centre());
    }

    // Touches one card after the other until the level is over.
    void playLevel(int level) {
        part("level " + std::to_string(level) + " begins");
        if (!math_.play().playing()) {
            world_.touch({256, 192});
            until("the level", [&] { return math_.play().playing(); });
        }
        until("the first game", [&] { return math_.play().currentGame() != nullptr; });
        world_.pass(1s);
        part("level " + std::to_string(level));
        for (int picks = 0; math_.play().playing() && picks < 1000; ++picks) {
            std::vector<Vec2> open;
            if (LevelGame* game = math_.play().currentGame(); game && ready())
                for (const CursorItem& item : game->cursorField().items)
                    if (item.available) open.push_back(item.node->toStage());
            if (!open.empty()) world_.touch(open[chance_() % open.size()]);
            world_.pass(open.empty() ? 100ms : 500ms);
        }
        part("after level " + std::to_string(level));
        until(
            "the map", [&] { return math_.play().playing() || onMap(); }, 30s);
    }

    Clock::time_point due_ = Clock::now();
    std::optional<Part> part_;
    std::minstd_rand chance_;
    SdlAudio* audio_ = nullptr;
    Headless world_;
    RavozMath math_;
};

}  // namespace

int main(int count, char** arguments) try {
    Visit visit;
    std::cout << "ready after " << sinceProcessBegan().count() << " ms\n";
    visit.play(count > 1 ? std::atoi(arguments[1]) : 2);
} catch (const std::exception& problem) {
    std::cerr << problem.what() << "\n";
    return 1;
}

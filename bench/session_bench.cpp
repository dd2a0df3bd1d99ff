// session-bench [levels] [width height]: a child's visit in a real window and with sound, at the
// pace at which it is played: the title, the grade chooser, the map from end to end, and some
// levels. Tells of each part how long its frames took, how much of one core it kept busy, and how
// much memory the program had. Fails when a goal is missed.
#include "engine/platform/curl_http.h"
#include "engine/platform/sdl_audio.h"
#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"
#include "engine/testing/headless.h"
#include "game/ravoz_math.h"

#include <SDL.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <thread>

using namespace ravoz;

namespace {

using Clock = std::chrono::steady_clock;

Millis read(clockid_t clock) {
    timespec t{};
    clock_gettime(clock, &t);
    return std::chrono::seconds(t.tv_sec) + std::chrono::nanoseconds(t.tv_nsec);
}

Millis sinceProcessBegan() {
    std::ifstream file("/proc/self/stat");
    const std::string text((std::istreambuf_iterator<char>(file)), {});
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
    std::ofstream("/proc/self/clear_refs") << 5;
    return kilobytes / 1024;
}

constexpr Millis kFirstPicture{1000}, kLongestFrame{16};
constexpr double kMostMemory = 150;  // MB

// What one part of the visit took.
struct Part {
    std::string name;
    bool smooth = false;           // no frame of it may be late
    std::vector<double> frames{};  // ms
    double core = 0, memory = 0;
};

// Answers whether the goals are held.
bool show(const std::vector<Part>& parts) {
    std::cout << std::fixed << std::setprecision(1)
              << "                         frames   median   99 of 100   longest   late   "
                 "of a core   memory\n";
    double memory = 0, longest = 0;
    for (Part part : parts) {
        std::ranges::sort(part.frames);
        const auto share = [&](double s) {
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
        if (part.smooth) longest = std::max(longest, share(1));
    }
    std::cout << "most memory: " << memory << " MB (goal: under " << kMostMemory << ")\n"
              << "longest frame of the scrolling map or of a level after its first second: "
              << longest << " ms (goal: under " << kLongestFrame.count() << ")\n";
    return memory < kMostMemory && longest < kLongestFrame.count();
}

class Visit {
public:
    explicit Visit(PixelSize screen)
        : window_("session-bench", screen),
          world_(options()),
          math_(world_.engine(), {.content = RAVOZ_CONTENT, .seed = 5}) {}

    void showFirstPicture() {
        begin("the title comes");
        world_.pass(kFrame);
    }
    std::vector<Part> play(int levels) {
        until("the title", [&] { return at(ScreenState::title); });
        world_.pass(3s);
        begin("the title at rest");
        world_.pass(10s);
        begin("the grade chooser");
        touch("play");
        until("the chooser", [&] { return at(ScreenState::select); });
        world_.pass(3s);
        begin("the map comes");
        touch("Second");
        until("the map", [&] { return math_.map() && onMap(); });
        world_.pass(3s);
        begin("the map at rest");
        world_.pass(10s);
        beginSmooth("50 cards, one by one");
        walk(50, 700ms);
        beginSmooth("back, as fast as can be");
        walk(-60, 200ms);
        world_.pass(2s);
        for (int level = 1; level <= levels; ++level) playLevel("level " + std::to_string(level));
        end();
        const Census census = world_->census();
        std::cout << "left on the map: " << census.nodes << " nodes, "
                  << census.timers + census.motions + census.frameHandlers << " tasks, "
                  << census.listeners << " listeners; " << audio_->bytesInMemory() / 1e6
                  << " MB of sounds\n";
        for (const std::string& problem : world_->problems()) std::cout << problem << "\n";
        return std::move(parts_);
    }

private:
    HeadlessOptions options() {
        SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
        auto canvas = window_.canvas();
        auto audio = SdlAudio::open(RAVOZ_ASSETS);
        if (!canvas || !audio) throw std::runtime_error("there is no display or no sound");
        audio_ = audio.get();
        SDL_ShowWindow(window_.handle());
        PixelSize screen;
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
        due_ = std::max(due_ + std::chrono::duration_cast<Clock::duration>(kFrame), begun);
        for (SDL_Event event; SDL_PollEvent(&event);) continue;
        engine.step();
        engine.draw();
        parts_.back().frames.push_back(Millis(Clock::now() - begun).count());
    }

    void begin(const std::string& name) {
        end();
        parts_.push_back({name});
        begun_ = read(CLOCK_MONOTONIC);
        busy_ = read(CLOCK_PROCESS_CPUTIME_ID);
    }
    void beginSmooth(const std::string& name) {
        begin(name);
        parts_.back().smooth = true;
    }
    void end() {
        const double memory = mostMemory();
        if (parts_.empty()) return;
        parts_.back().core =
            100 * (read(CLOCK_PROCESS_CPUTIME_ID) - busy_) / (read(CLOCK_MONOTONIC) - begun_);
        parts_.back().memory = memory;
    }

    bool ready() { return math_.game.menu.buttonsActive(); }
    bool at(ScreenState state) { return math_.game.menu.currentState() == state && ready(); }
    bool onMap() { return math_.game.menu.onMap() && ready(); }
    void until(const char* what, const std::function<bool()>& condition) {
        if (!world_.passUntil(condition, 30s))
            throw std::runtime_error(std::string("it never comes to ") + what);
    }
    void touch(const std::string& name) {
        const NodeRef node = world_.find(name);
        if (!node) throw std::runtime_error("not on the screen: " + name);
        world_.touch(node->stageBounds().centre());
    }
    void walk(int cards, Millis time) {
        const ScreenLayout screen = math_.game.screen();
        for (int card = 0; card < std::abs(cards); ++card) {
            world_.touch({cards > 0 ? screen.screenEdgeX - 10 : screen.screenOriginX + 10, 192});
            world_.pass(time);
        }
    }
    bool atHost() {
        const PackMap& map = *math_.map()->shown();
        return map.row.at(map.itemIndex()).host();
    }

    void playLevel(const std::string& name) {
        begin("the way to " + name);
        while (onMap()) {
            if (!atHost()) walk(1, 1s);
            world_.touch({256, 192});
            world_.pass(500ms);
        }
        until("the level", [&] { return math_.play().playing(); });
        world_.pass(1s);
        beginSmooth(name);
        while (math_.play().playing()) {
            LevelGame* game = math_.play().currentGame();
            const auto items =
                game && ready() ? game->cursorField().items : std::vector<CursorItem>();
            for (std::size_t i = 0; i < items.size(); ++i)
                if (items[i].available && game->isRight(i)) {
                    world_.touch(items[i].node->toStage());
                    break;
                }
            world_.pass(500ms);
        }
        begin("the way from " + name);
        until("the map", [&] { return math_.play().playing() || onMap(); });
    }

    std::vector<Part> parts_;
    Clock::time_point due_ = Clock::now();
    Millis begun_{0}, busy_{0};
    SdlAudio* audio_ = nullptr;
    Window window_;
    Headless world_;
    RavozMath math_;
};

}  // namespace

int main(int count, char** arguments) try {
    const int levels = count > 1 ? std::atoi(arguments[1]) : 2;
    Visit child(count > 3 ? PixelSize{std::atoi(arguments[2]), std::atoi(arguments[3])}
                          : PixelSize{1024, 768});
    child.showFirstPicture();
    const Millis first = sinceProcessBegan();
    std::cout << "first picture after " << first.count() << " ms (goal: under "
              << kFirstPicture.count() << ")\n";
    return show(child.play(levels)) && first < kFirstPicture ? 0 : 1;
} catch (const std::exception& problem) {
    std::cerr << problem.what() << "\n";
    return 1;
}

/*
 * Runs the X server Xvfb and lets a test look at its screen and use its pointer and keys. Looking
 * goes through an Xlib connection: sees compares the screen with sample points that learn takes
 * from a picture file. Clicks and keys go through xdotool. The server must have told its number
 * before the connection can be opened.
 */
#include "program/desk.h"

#include "support/paths.h"
#include "support/text_of.h"

#include <SDL_image.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <random>
#include <stdexcept>
#include <thread>

namespace ravoz::test {

namespace {

using namespace std::chrono_literals;

constexpr int kWidth = 512, kHeight = 384;
constexpr std::size_t kSamples = 200, kMayDiffer = 4;
constexpr int kShades = 24;  // of 255, by which a colour may be off

// Compares blue, green and red one by one and leaves alpha out. 0x102030 and 0x102048 differ by 24
// in blue, so they are alike with 24 shades but not with 23.
bool alike(unsigned long a, unsigned long b, int shades) {
    return std::ranges::all_of(std::initializer_list<int>{0, 8, 16}, [&](int shift) {
        return std::abs(int(a >> shift & 255) - int(b >> shift & 255)) <= shades;
    });
}

}  // namespace

void waitFor(const std::string& what, const std::function<bool()>& done) {
    // A steady clock, so that setting the time of day does not matter. What done throws ends the
    // wait at once, as the constructor of Desk uses it.
    const auto givesUp = std::chrono::steady_clock::now() + 3min;
    while (!done()) {
        if (std::chrono::steady_clock::now() > givesUp)
            throw std::runtime_error("waited in vain for " + what);
        std::this_thread::sleep_for(150ms);
    }
}

struct Desk::Connection {
    std::unique_ptr<Display, decltype(&XCloseDisplay)> display;
};

// The server chooses a free number for its display, and tells it when it is ready.
Desk::Desk()
    : server_({"Xvfb", "-displayfd", "1", "-nolisten", "tcp", "-screen", "0",
               std::to_string(kWidth) + "x" + std::to_string(kHeight) + "x24"},
              {.output = folder_.path() / "number", .errors = folder_.path() / "errors"}) {
    waitFor("a virtual display", [this] {
        if (server_.status())
            throw std::runtime_error("Xvfb does not run: " + textOf(folder_.path() / "errors"));
        display_ = ":" + textOf(folder_.path() / "number");
        // The file may be read before it is written to the end; only the line break shows that the
        // number is complete.
        return display_.ends_with('\n');
    });
    display_.pop_back();
    x_.reset(new Connection{{XOpenDisplay(display_.c_str()), XCloseDisplay}});
    if (!x_->display) throw std::runtime_error("cannot open the display " + display_);
}

// Stands here because deleting x_ needs the whole Connection. As x_ is declared after server_, the
// connection closes before the server is stopped.
Desk::~Desk() = default;

// Points inside its opaque areas of one colour: they look the same wherever between two pixels the
// picture stands. A label has too few of them, but stands on whole pixels.
Desk::Sight Desk::learn(const std::string& name) {
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface file(IMG_Load((assets() / "Images/UI" / (name + ".png")).c_str()),
                       SDL_FreeSurface);
    if (!file) throw std::runtime_error("there is no picture " + name);
    const Surface picture(SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_ARGB8888, 0),
                          SDL_FreeSurface);
    const auto at = [&](int x, int y) {
        // The pitch is in bytes and may be more than the width needs, so it is divided by the 4
        // bytes of a pixel.
        return static_cast<const std::uint32_t*>(picture->pixels)[y * picture->pitch / 4 + x];
    };
    Sight sight{picture->w, picture->h};
    std::vector<Sample> nearlyOpaque;
    // The outermost pixels are left out, as each point is compared with its eight neighbours.
    for (int y = 1; y + 1 < sight.h; ++y)
        for (int x = 1; x + 1 < sight.w; ++x) {
            bool plain = true;
            for (int i = 0; i < 9; ++i) {
                // i counts through the square of nine: 5 gives column 2 and row 1, the pixel to
                // the right.
                const std::uint32_t beside = at(x - 1 + i % 3, y - 1 + i / 3);
                plain &= beside >> 24 == 255 && alike(beside, at(x, y), kShades / 2);
            }
            if (plain) sight.samples.push_back({x, y, at(x, y)});
            if (at(x, y) >> 24 >= 200) nearlyOpaque.push_back({x, y, at(x, y)});
        }
    if (sight.samples.size() < kSamples) sight.samples = nearlyOpaque;
    if (sight.samples.size() < kSamples) throw std::runtime_error(name + " is hard to tell");
    // Shuffled so that the 200 that stay are spread over the picture and not all from its top
    // rows. The generator starts alike each time, so the same points are chosen.
    std::ranges::shuffle(sight.samples, std::minstd_rand{});
    sight.samples.resize(kSamples);
    return sight;
}

std::optional<Vec2> Desk::sees(const std::string& name) {
    if (!known_.contains(name)) known_[name] = learn(name);
    const Sight& sight = known_[name];
    Display* const display = x_->display.get();
    // One copy of the screen serves the whole search, so nothing moves meanwhile. XDestroyImage is
    // a macro and needs the lambda around it.
    const std::unique_ptr<XImage, void (*)(XImage*)> screen(
        XGetImage(display, DefaultRootWindow(display), 0, 0, kWidth, kHeight, AllPlanes, ZPixmap),
        [](XImage* image) { XDestroyImage(image); });
    const auto standsAt = [&](int left, int top) {
        std::size_t differ = 0;
        for (const Sample& sample : sight.samples) {
            const int x = left + sample.x, y = top + sample.y;
            // What lies behind may change the colour by as much as the sample lacks in alpha: with
            // alpha 200, 55 more shades are allowed, 79 in all.
            const int showsThrough = 255 - int(sample.colour >> 24);
            const bool same =
                x >= 0 && x < kWidth && y >= 0 && y < kHeight &&
                alike(XGetPixel(screen.get(), x, y), sample.colour, kShades + showsThrough);
            // The fifth sample that differs rules the place out, and points beyond the screen
            // count as different.
            if (!same && ++differ > kMayDiffer) return false;
        }
        return true;
    };
    for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x)
            if (standsAt(x - sight.w / 2, y - sight.h / 2)) return Vec2{double(x), double(y)};
    return {};
}

void Desk::click(Vec2 place) {
    xdotool(
        {"mousemove", std::to_string(int(place.x)), std::to_string(int(place.y)), "click", "1"});
}

// Without a window manager, keys go to the window under the pointer.
void Desk::press(const std::string& key) { xdotool({"key", key}); }

void Desk::xdotool(std::vector<std::string> words) {
    words.insert(words.begin(), "xdotool");
    // Waits for xdotool to end, so that the input was sent before the test goes on.
    if (Process(words, {.environment = {"DISPLAY=" + display_}}).wait() != 0)
        throw std::runtime_error("xdotool " + words[1] + " has failed");
}

void Desk::closeWindow() {
    Display* const display = x_->display.get();
    Window root = 0, window = 0;
    int place = 0;
    unsigned buttons = 0;
    // Gives the child of the root window under the pointer, or none, so the pointer has to be over
    // the program.
    XQueryPointer(display, DefaultRootWindow(display), &root, &window, &place, &place, &place,
                  &place, &buttons);
    if (!window) throw std::runtime_error("there is no window under the pointer");
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = long(XInternAtom(display, "WM_DELETE_WINDOW", False));
    // Only asks the program to close, which it may do in its own way; XSync then waits until the
    // server has handled the request.
    XSendEvent(display, window, False, NoEventMask, &event);
    XSync(display, False);
}

}  // namespace ravoz::test

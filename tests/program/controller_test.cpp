/*
 * Runs the program in its window loop and plays it with a virtual SDL controller. Player works
 * through a queue of steps, each a button and the effect it should have, and quits the engine
 * after the last one. The name of the step it is at goes to a string of the test, which tells
 * where it got stuck.
 */
#include "engine/platform/window_loop.h"
#include "game/ravoz_math.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include <cstdlib>
#include <deque>

using namespace ravoz;

namespace {

// A game controller that is plugged in while the game runs, in the hands of someone who presses one
// button after the other until it has had its effect.
class Player {
public:
    struct Step {
        std::string aim;
        SDL_GameControllerButton button;
        std::function<bool()> reached;
    };

    Player(Engine& engine, std::string& unreached)
        : math_(engine, {.content = test::source() / "content",
                         .version = readVersion(test::source() / "editions/controller.txt")}),
          pad_(SDL_JoystickOpen(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                                                          SDL_CONTROLLER_AXIS_MAX,
                                                          SDL_CONTROLLER_BUTTON_MAX, 0)),
               SDL_JoystickClose),
          unreached_(unreached),
          scope_(engine) {
        const MenuState& menu = math_.game.menu;
        // The order is a path through the program: each step starts from where the one before has
        // led. A cursor beyond 350 counts as being on the right grades.
        steps_ = {
            {"the chooser", SDL_CONTROLLER_BUTTON_X, [this] { return handX() > 0; }},
            {"the right grades", SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
             [this] { return handX() > 350; }},
            {"the left grades", SDL_CONTROLLER_BUTTON_DPAD_LEFT, [this] { return handX() < 350; }},
            {"the map", SDL_CONTROLLER_BUTTON_A, [this] { return math_.map() != nullptr; }},
            {"the second host", SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
             [this] { return math_.map()->shown()->itemIndex() > 0; }},
            {"a game", SDL_CONTROLLER_BUTTON_A,
             [this] { return math_.play().currentGame() != nullptr; }},
            {"the map again", SDL_CONTROLLER_BUTTON_B, [&menu] { return menu.onMap(); }}};
        scope_.every(100ms, [this] { act(); });
        // If a button never has its effect, this ends the run with that step still named in
        // unreached_.
        scope_.after(60s, [&engine] { engine.quit(); });  // of the game's own time
    }

private:
    // Gives 0 while no cursor is fully visible, which is why the first step waits for more than 0.
    double handX() const {
        for (const NodeRef& node : math_.game.layers.cardGroup->children())
            if (node->name == "cursor" && node->alpha == 1) return node->x;
        return 0;
    }
    void act() {
        // Effects are looked at only while the button is up, so that the same button is pressed
        // and released. It goes down at one tick, up at the next, and at the third the step is
        // done or the button goes down again.
        if (!held_ && !steps_.empty() && steps_.front().reached()) steps_.pop_front();
        unreached_ = steps_.empty() ? "" : steps_.front().aim;
        if (steps_.empty()) return scope_.engine().quit();
        held_ = !held_;
        SDL_JoystickSetVirtualButton(pad_.get(), steps_.front().button, held_);
    }

    RavozMath math_;
    std::unique_ptr<SDL_Joystick, decltype(&SDL_JoystickClose)> pad_;
    std::string& unreached_;
    std::deque<Step> steps_;
    bool held_ = false;
    // Declared last and so destroyed first, before the members that its callbacks use.
    Scope scope_;
};

}  // namespace

TEST_CASE("the program is played with a game controller" * doctest::skip()) {
    // SDL's dummy driver needs no screen.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // no window has the focus here
    const test::TemporaryFolder documents;
    // Stays so if Player never comes to act, which tells that case from a step that failed.
    std::string unreached = "the start";
    const int status =
        playInWindow({.title = "Test", .size = {512, 384}},
                     {.resources = test::assets(), .documents = documents.path()},
                     [&](Engine& engine) { return std::make_shared<Player>(engine, unreached); });
    CHECK(status == 0);
    CHECK(unreached == "");
}

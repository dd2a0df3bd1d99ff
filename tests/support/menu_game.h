/*
 * Runs the start of the game and its real menus without a screen, while visits to the map are only
 * logged. The game calls back through its screens pointer: buildMenus makes the menus, and the
 * other overrides pass their calls on to them. Tests call start, then touch things by name and
 * wait for states.
 */
#pragma once

#include "app/start_up.h"
#include "engine/silent_audio.h"
#include "menus/menus.h"
#include "support/gate_words.h"
#include "support/test_game.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace ravoz::test {

// The game from its start to the doors of the map, which is only written down.
struct MenuGame : ScreenLog {
    explicit MenuGame(HeadlessOptions options = {}, Version version = {}, std::uint64_t seed = 7,
                      std::filesystem::path content = source() / "content")
        : t(std::move(options), std::move(version), seed, std::move(content)),
          kit(t.game),
          startUp(t.game, [this](Action done, Millis atLeast) {
              kit.init(t.game.version.promoKitID, std::move(done), atLeast);
          }) {
        // The game and the functions given to it keep the address of this object, so it must stay
        // where it is.
        t.game.screens = this;
        audio().keepHeard = true;
        t.world->urlOpener = [this](const std::string& url) { opened.push_back(url); };
    }

    // From the logo until the title takes input.
    void start() {
        startUp.init();
        wait(ScreenState::title);
    }
    bool at(ScreenState state) {
        // The state alone is not enough: while the buttons are inactive, a touch would come too
        // early.
        return t.game.menu.currentState() == state && t.game.menu.buttonsActive();
    }
    void wait(ScreenState state) {
        // Gives up after 15 seconds of the world's time and names the state, instead of waiting
        // for ever.
        if (!t.world.passUntil([&] { return at(state); }, 15s))
            throw std::runtime_error("it never comes to " + std::string(wordOf(state)));
    }
    void touch(const std::string& name) { t.world.touch(t.world.placeOf(name)); }
    SilentAudio& audio() { return dynamic_cast<SilentAudio&>(t.world->audio()); }
    // What was heard last on a channel.
    std::string heard(int channel) {
        const auto& all = audio().heard();
        // Searches from the newest sound backwards. Nothing heard on the channel gives "".
        const auto last =
            std::ranges::find(all.rbegin(), all.rend(), channel, &SilentAudio::Heard::channel);
        return last == all.rend() ? "" : last->file;
    }
    // Types what the gate asks for, or something else.
    void typeAtGate(bool right) {
        // A wrong entry has as many digits as the right one, each one higher: 3 becomes 4, and 9
        // becomes 0.
        for (const int digit : askedAtGate(t.world))
            touch(std::to_string(right ? digit : (digit + 1) % 10));
    }

    // Must come before the overrides below that use menus, which is empty until then.
    void buildMenus() override { menus.emplace(t.game, startUp.dots, kit); }
    void title() override { menus->titleScreen.title(); }
    void countOpening() override { menus->rating.countOpening(); }
    void showChooser() override { menus->chooser.showChooser(); }
    void openParentalGate(const std::string& next) override { menus->gate.openParentalGate(next); }
    void openRatePopup() override { menus->rating.openRatePopup(); }
    void buildMap() override {
        ScreenLog::buildMap();
        // No real map is there to do this, so the menu is brought to the state that wait() can
        // look for.
        t.game.menu.enter(SelectState::select);
        t.game.menu.makeButtonsActive();
    }

    TestGame t;
    PromoKit kit;
    StartUp startUp;
    std::optional<Menus> menus;
    std::vector<std::string> opened;  // links
};

}  // namespace ravoz::test

/*
 * Runs a whole game on a headless machine, so that a test can wait for a screen, touch things by
 * name and read texts.
 */
#pragma once

#include "engine/testing/headless.h"
#include "game/ravoz_math.h"
#include "support/paths.h"

#include <filesystem>
#include <string>
#include <utility>

namespace ravoz::test {

// The whole game in one edition, for a test that says every touch itself.
struct Opened {
    explicit Opened(Version version, HeadlessOptions machine = {},
                    std::filesystem::path content = source() / "content")
        : world(std::move(machine)),
          math(world.engine(), {.content = std::move(content), .version = std::move(version)}) {}

    // Waits for active buttons as well as the state, so that a touch sent next meets input that is
    // open.
    bool comesTo(ScreenState state) {
        const MenuState& menu = math.game.menu;
        return world.passUntil([&] { return menu.buttonsActive() && menu.currentState() == state; },
                               15s);
    }
    void touch(const std::string& name) { world.touch(world.placeOf(name)); }
    std::string written(const std::string& name) {
        // The cast gives null for a missing node and for one that is no Text, so both read as "".
        const auto text = std::dynamic_pointer_cast<Text>(world.find(name));
        return text ? text->text() : "";
    }

    // Has to stand above math, which is built on its engine and must be gone before it.
    Headless world;
    RavozMath math;
};

}  // namespace ravoz::test

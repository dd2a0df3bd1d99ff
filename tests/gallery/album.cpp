/*
 * Plays the game on a headless machine and saves numbered pictures of it. Waiting goes through
 * passUntil, which also collects film frames, so time passed on the world directly would be absent
 * from a sheet. The navigation methods build on each other, from the title to the chooser to the
 * map, and throw when a screen or game does not come in time. Once a level runs, toNextGame and
 * winGame alternate until the victory star appears.
 */
#include "gallery/album.h"

#include "support/paths.h"

#include <cctype>
#include <cstdio>
#include <stdexcept>

namespace ravoz::gallery {

namespace {

// The last three are limits in the world's own time, after which waiting or playing is given up.
constexpr Millis kFilmStep{100}, kScreenComes{15s}, kGameComes{40s}, kGivesUp{2min};
constexpr int kFilmColumns = 8;

HeadlessOptions machine(const Album::Options& options) {
    HeadlessOptions machine{
        .screen = options.film ? options.screen->filmSize : options.screen->size, .drawing = true};
    machine.resources = test::assets();
    return machine;
}

}  // namespace

std::string fileWord(std::string text) {
    // Works byte by byte, so "Level 3!" becomes "Level-3-". The cast is needed because isalnum is
    // undefined for negative chars.
    for (char& letter : text)
        if (!std::isalnum(static_cast<unsigned char>(letter))) letter = '-';
    return text;
}

// `number` is kept by reference, so albums given the same counter number their pictures in one
// row. `way` uses world and rng and must stay declared after both.
Album::Album(const Options& options, int& number)
    : world(machine(options)),
      math(world.engine(), {.content = options.content, .version = options.version, .seed = 7}),
      way(test::wayOf(options.played, world, rng)),
      options_(options),
      number_(number),
      film_({options.screen->filmSize.w / 2, options.screen->filmSize.h / 2}, kFilmColumns) {}

Album::~Album() {
    for (const std::string& problem : world->problems()) std::puts(problem.c_str());
}

void Album::shoot(const std::string& name) {
    char number[16];
    // Counts up first: from 0, chapter "a" and name "map" give "a-01-map-4x3.png".
    std::snprintf(number, sizeof number, "-%02d-", ++number_);
    const std::string file =
        options_.folder / (options_.chapter + number + name + "-" + options_.screen->name + ".png");
    if (!options_.film) {
        world.screenshot(file);
        return;
    }
    // Adds the present moment as the last cell, then empties the sheet so that the next one starts
    // here.
    film_.add(world);
    film_.save(file);
    film_.clear();
}

void Album::after(Millis time, const std::string& name) {
    pass(time);
    shoot(name);
}

void Album::pass(Millis time) {
    // Half a frame of slack lets the wait end on the nearest frame instead of one too late. The
    // extra second below keeps the limit from ending it first.
    const Millis end = world->now() + time - kFrame / 2;
    passUntil([&] { return world->now() >= end; }, time + 1s);
}

bool Album::passUntil(const std::function<bool()>& condition, Millis atMost) {
    return world.passUntil(
        [&] {
            // At most one cell per film step, however often the condition is asked. lastFrame_
            // starts at -1000, so the first call already takes one.
            if (options_.film && world->now() - lastFrame_ >= kFilmStep - kFrame / 2) {
                lastFrame_ = world->now();
                film_.add(world);
            }
            return condition();
        },
        atMost);
}

void Album::comeTo(ScreenState state) {
    const MenuState& menu = math.game.menu;
    if (!passUntil([&] { return menu.currentState() == state && menu.buttonsActive(); },
                   kScreenComes))
        throw std::runtime_error("it never comes to " + std::string(wordOf(state)));
}

void Album::touch(const std::string& name) { world.touch(world.placeOf(name)); }

void Album::toChooser() {
    comeTo(ScreenState::title);
    touch("play");
    comeTo(ScreenState::select);
}

void Album::toMap(int finished) {
    toChooser();
    touch(std::string(wordOf(options_.pack)));
    // The levels are marked as finished without being played; 0 marks none. Chooser and map are
    // both ScreenState::select.
    for (int level = 1; level <= finished; ++level)
        math.game.packs.levels.complete({MapPlace::Kind::level, level});
    comeTo(ScreenState::select);
}

bool Album::playing() {
    return math.play().playing() && !math.play().currentGameOver() &&
           math.game.menu.buttonsActive();
}

bool Album::toNextGame() {
    const auto won = [this] { return world.find("victoryStar") != nullptr; };
    if (!passUntil([&] { return playing() || won(); }, kGameComes))
        throw std::runtime_error("no game comes");
    return !won();
}

bool Album::pick(bool right) { return test::tryOne(*way, *math.play().currentGame(), right); }

void Album::winGame() {
    const Millis begun = world->now();
    // A slow move can outlast the game that it wins.
    const int game = math.play().curGame();
    // The game is over when the number changes or the last one ends. A frame passes only when no
    // pick could be made, so that the world moves on until one can.
    while (math.play().curGame() == game && !math.play().currentGameOver()) {
        if (world->now() - begun > kGivesUp) throw std::runtime_error("this game cannot be won");
        if (!math.game.menu.buttonsActive() || !pick(true)) pass(kFrame);
    }
}

}  // namespace ravoz::gallery

#include "gallery/chapters.h"

#include "content/pack_loading.h"
#include "gallery/written_game.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <cstdio>
#include <exception>
#include <string>

namespace ravoz::gallery {

namespace {

struct Sample {
    PackId pack;
    const char* line;
};
constexpr Sample kSamples[]{
    {PackId::PreK, "puzzle object"},
    {PackId::PreK, "basket 3-3"},
    {PackId::PreK, "bubbles 2-5 /4"},
    {PackId::PreK, "slots shapes 1-7 /3"},
    {PackId::Kindergarten, "puzzle 1-10"},
    {PackId::Kindergarten, "find#23"},
    {PackId::Kindergarten, "slots gap 5-18 /4 +2"},
    {PackId::Kindergarten, "basketEven 5-5 in 1-10"},
    {PackId::First, "basket 10-10"},
    {PackId::Kindergarten, "slots order 5-20 /4"},
    {PackId::First, "slots a+?=c 10-20 +2"},
    {PackId::First, "cards a+b=c 8-18 +1"},
    {PackId::Second, "touch 8-10"},
    {PackId::Second, "find#21"},
    {PackId::Second, "slots digits 100-499 +3"},
    {PackId::Second, "cards order 100-999 /5"},
    {PackId::Second, "basketMore 6-6 in 100-999"},
};

void play(Album& album, const std::string& name) {
    PlayScene& scene = album.math.play();
    album.toNextGame();
    LevelGame& game = *scene.currentGame();
    album.passUntil([&] { return !test::tries(game, true).empty(); }, 15s);
    album.after(1500ms, name + "-start");

    const auto playing = [&] {
        return !scene.currentGameOver() && scene.currentStage()->show() != LevelStage::Show::finale;
    };
    const std::size_t half = (test::tries(game, true).size() + 1) / 2;
    for (std::size_t done = 0; done < half && playing(); ++done) {
        album.passUntil([&] { return album.playing() && album.pick(true); }, 10s);
        album.pass(400ms);
    }
    if (const auto moves = game.moves(); !moves.empty() && !scene.currentStage()->remote()) {
        const Vec2 from = moves.back().grip->toStage();
        album.world.press(from);
        album.world.drag(from + (moves.back().zone->toStage() - from) * 0.4);
        album.after(300ms, name + "-play");
        album.world.release();
    } else if (playing()) {
        album.after(300ms, name + "-play");
    }

    album.passUntil([&] { return !playing() || (album.playing() && album.pick(true), false); },
                    1min);
    for (const Millis wait : {800ms, 1700ms, 1500ms})
        if (!album.passUntil([&] { return scene.currentGameOver(); }, wait))
            album.shoot(name + "-finale");
}

}  // namespace

void miniGame(Album::Options options, const std::string& line) {
    const test::TemporaryFolder content;
    writeContent(content.path(), options.pack, line);
    options.content = content.path();
    options.chapter = "mini-" + std::string(packFolder(options.pack)) + "-" + fileWord(line) +
                      (options.played == test::Played::byTouch ? "" : "-remote");
    const PackContent pack = loadPack(options.content, options.pack);
    int night = 1, number = 0;
    while (night < pack.numFixedLevels() && pack.level(night).world != 3) ++night;
    for (const int level : {1, night}) {
        options.version.ravozMathSkip = options.pack;
        options.version.sceneSkip = level;
        Album album(options, number);
        play(album, level == 1 ? "day" : "night");
    }
}

void miniGames(Album::Options options) {
    for (const Sample& sample : kSamples) {
        options.pack = sample.pack;
        try {
            miniGame(options, sample.line);
        } catch (const std::exception& stuck) {
            std::printf("%s: %s\n", sample.line, stuck.what());
        }
    }
}

}  // namespace ravoz::gallery

/*
 * Takes a level from its introduction through its games to its end. startLevel builds a Level,
 * which owns everything that belongs to it, and the steps then call one another through timers on
 * that level's scope: startGame, showPath, firstGame, nextGame. When a stage reports its result,
 * gameEnded either goes on to the next game or celebrates, and both celebrate and giveUp end in
 * closeGameScreen. What has to outlast the level, such as the menu music or its own removal, runs
 * on the scene's scope_ instead. level_ is null while no level is played.
 */
#include "play/play_scene.h"

#include "app/calendar_days.h"
#include "app/music.h"
#include "app/tunables.h"
#include "play/road.h"

#include <algorithm>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

constexpr Millis kMusicFade{1000}, kFade{700};
constexpr Millis kFirstGame{500};              // after the introduction
constexpr Millis kReset{700}, kNextGame{900};  // after a game has been closed
constexpr double kSunScale = 0.9;

// While a level is played, the sun stands small in the corner, and nothing moves in the sky. The
// map finds it again as it has left it.
class PlaySky {
public:
    PlaySky(Game& game, const SceneTraits& traits, bool lighter, bool night)
        : game_(game),
          sunInset_(traits.sunBelowNotch && game.flags.oniPhoneX ? Vec2{24, 29} : Vec2{15, 8}) {
        const DisplayLayers& layers = game.layers;
        // Noted before anything below changes them, since the destructor writes these values back.
        for (const NodeRef& node : std::initializer_list<NodeRef>{
                 layers.bgSunGroup, layers.bgCloudsOneGroup, layers.bgBirdGroup, layers.bg,
                 layers.bgLighter, layers.gameCornerCloud1})
            before_.push_back({node, node->alpha});
        sunPlace_ = layers.bgSunGroup->position();
        sunScale_ = layers.bgSunGroup->xScale;
        if (game.flags.hasCursor() || night) layers.bgSunGroup->alpha = 0;
        layers.bgCloudsOneGroup->alpha = layers.bgBirdGroup->alpha = 0;
        layers.gameCornerCloud1->alpha = night ? 0 : 1;
        // The swap is made only where the plain ground is showing; under another world's ground
        // both stay as they are.
        if (lighter && layers.bg->alpha > 0) {  // the first world's ground
            layers.bg->alpha = 0;
            layers.bgLighter->alpha = 1;
        }
        place();
    }
    ~PlaySky() {
        for (const Before& was : before_) was.node->alpha = was.alpha;
        game_.layers.bgSunGroup->place(sunPlace_);
        game_.layers.bgSunGroup->scale(sunScale_);
    }
    // A copy would put the sky back a second time when it is destroyed.
    PlaySky(const PlaySky&) = delete;
    PlaySky& operator=(const PlaySky&) = delete;

    // Apart from the constructor, a resize calls this too. It leaves the alpha alone, so a hidden
    // sun stays hidden.
    void place() {
        const ScreenLayout screen = game_.screen();
        const auto& sun = game_.layers.bgSunGroup;
        sun->scale(kSunScale);
        sun->place({screen.safeScreenEdgeX - sunInset_.x, screen.safeScreenOriginY + sunInset_.y});
    }

private:
    struct Before {
        NodeRef node;
        double alpha;
    };
    Game& game_;
    const Vec2 sunInset_;
    std::vector<Before> before_;
    Vec2 sunPlace_;
    double sunScale_ = 1;
};

// A random game does not count as lighter, even when its level number is in the list.
bool lighter(const SceneTraits& traits, const LevelStart& start) {
    return !start.playingRandomGame() &&
           std::ranges::find(traits.lighterLevels, start.level) != traits.lighterLevels.end();
}

}  // namespace

// A level that is being played. What it has started ends with it.
struct PlayScene::Level {
    // The members are initialised in the order of their declaration below, and later ones use
    // earlier ones: night() reads plan, and sky, effects, path and celebration need scene or
    // scope. They are destroyed in reverse, so the stage goes before the effects and the scope it
    // works with.
    Level(Game& game, const LevelStart& s)
        : start(s),
          traits(packTraits(game.packs.active())),
          scene(sceneTraits(traits.pack)),
          plan(game.packs.content(), s, &game.calendar),
          memory(game.packs.content().miniGames, game.rng),
          scope(game.engine),
          sky(std::in_place, game, scene, lighter(scene, s), night()),
          effects(game, scope),
          path(effects, plan, scene),
          celebration(effects, path.path()) {
        if (scene.road) road.emplace(game, scope, effects.particles);
    }

    // World 3 lies under the stars.
    bool night() const { return plan.level().world == 3; }

    // Games behind the last one that moves the host are never played.
    bool anyLeft(int from) const {
        // With five games of which the first four move the host, anyLeft(5) is false and the level
        // ends after game 4. A game that does not move the host is still played if a later one
        // does.
        for (int game = from; game <= plan.numGames(); ++game)
            if (plan.movesHost(game)) return true;
        return false;
    }

    const LevelStart start;
    const PackTraits& traits;
    const SceneTraits& scene;
    LevelPlan plan;
    LevelMemory memory;
    Scope scope;
    std::optional<PlaySky> sky;
    Effects effects;
    PathScene path;
    Celebration celebration;
    std::optional<Road> road;
    std::unique_ptr<LevelIntro> intro;
    std::unique_ptr<LevelStage> stage;
    int curGame = 1;
    bool kept = false;  // it has been saved as won
};

PlayScene::PlayScene(Game& game, GameFactories factories)
    : game_(game),
      factories_(std::move(factories)),
      exit_(game),
      testLabel_(game),
      scope_(game.engine) {
    scope_.onResize([this] {
        if (level_) level_->sky->place();
    });
}

// Defined here because the unique_ptr members need the complete Level to delete it.
PlayScene::~PlayScene() = default;

const LevelStart* PlayScene::currentLevel() const { return level_ ? &level_->start : nullptr; }

int PlayScene::curGame() const { return level_ ? level_->curGame : 0; }

LevelGame* PlayScene::currentGame() {
    // Null during the introduction and in the short gap between two games, when there is no stage.
    return level_ && level_->stage ? &level_->stage->play() : nullptr;
}

const LevelStage* PlayScene::currentStage() const { return level_ ? level_->stage.get() : nullptr; }

const GameEntry* PlayScene::currentRecord() const {
    return level_ && level_->stage ? &level_->stage->record : nullptr;
}

bool PlayScene::currentGameOver() const { return level_ && level_->stage && level_->stage->over(); }

void PlayScene::startLevel(const LevelStart& start) {
    // The remains of the last level and its balloons go before the new level is built.
    closed_.reset();
    balloons_.reset();
    level_ = std::make_unique<Level>(game_, start);
    game_.menu.enter(ScreenState::game);
    game_.menu.closeButtons();
    game_.sounds.loadGameSounds(game_.run);
    fadeMusicOut(game_, kMusicFade);
    // Otherwise startGame is called by the introduction itself.
    if (start.skipsIntro) return skipIntro();
    level_->intro = std::make_unique<LevelIntro>(game_, level_->plan.intro(), level_->scene,
                                                 [this] { startGame(); });
}

void PlayScene::skipIntro() {
    sayIntro(game_, level_->scope, level_->plan.intro(), level_->scene);
    game_.layers.backButton->alpha = game_.layers.instructionsReplayButton->alpha = 1;
    startGame();
}

void PlayScene::startGame() {
    Scope& scope = level_->scope;
    for (const NodeRef& node : {NodeRef(game_.layers.bgWhite), NodeRef(game_.layers.instructions)})
        scope.move(node, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    playLevelMusic(game_, level_->plan.level().music);
    scope.after(kFirstGame, [this] { showPath(); });
}

void PlayScene::showPath() {
    // The scene's memory lasts from level to level, but it has to be told the traits of the pack
    // that is now played.
    memory_.startLevel(level_->traits);
    level_->path.show();
    if (level_->road) level_->road->showDust();
    firstGame();
}

// Where the introduction was skipped, its voice is still heard to the end.
void PlayScene::firstGame() {
    // Looks again each frame until the voice is silent.
    if (level_->start.skipsIntro && game_.sounds.speaking())
        level_->scope.after(kFrame, [this] { firstGame(); });
    else
        nextGame();
}

void PlayScene::nextGame() {
    // A game that cannot be dealt is passed over: if game 2 fails to start, game 3 is tried at
    // once. The loop ends without a game when no later one moves the host.
    for (; level_->anyLeft(level_->curGame); ++level_->curGame)
        if (start(level_->curGame)) return;
    // Nothing of what was left can be played.
    hideControls();
    level_->memory.gamesWon > 0 ? celebrate() : giveUp();
}

void PlayScene::keepLevel() {
    // The level may be kept from the last answer, from gameEnded and from celebrate. exchange
    // returns the old value, so the first call saves and the others do nothing.
    if (std::exchange(level_->kept, true)) return;
    const LevelStart& start = level_->start;
    // A level played for a calendar day stamps that day; any other is saved under its place.
    start.day ? stampDay(game_, *start.day) : game_.packs.saveAhead(start.place);
}

void PlayScene::celebrate() {
    // Needed for the way through nextGame, where the remaining games could not be started and
    // nothing has saved the level yet.
    keepLevel();
    memory_.instructions.levelWon();
    stopMusic(game_);
    level_->celebration.levelWon([this] { closeGameScreen(Outcome::Won); });
}

bool PlayScene::start(int game) {
    Level& level = *level_;
    testLabel_.showGame(level.start.level, game);
    // The stage borrows the records, memories and effects of the level, so it must be gone before
    // they are. next is null for the last game that will be played. The answered callback keeps
    // the level as soon as that last game is answered, without waiting for gameEnded.
    level.stage = std::make_unique<LevelStage>(
        game_,
        LevelStage::Lends{
            .record = level.plan.record(game, game_.rng),
            .traits = level.traits,
            .run = memory_,
            .level = level.memory,
            .effects = level.effects,
            .next = level.anyLeft(game + 1) ? &level.plan.record(game + 1, game_.rng) : nullptr,
            .number = game,
            .answered =
                [this, game] {
                    if (!level_->anyLeft(game + 1)) keepLevel();
                },
            .questionColour = level.night() ? tunables::kLightText : level.scene.questionColour,
            .whiteChart = level.night() && level.scene.whiteChartByNight,
            .host = level.path.path().living ? &level.path.path().living->host() : nullptr,
            .questionRim = level.night() ? 0 : level.scene.questionRim},
        [this](GameResult result) { gameEnded(result); });
    const Dealt<void> started = level.stage->start(factories_);
    if (started) return true;
    // The failed stage is removed first, so that currentGame and leave do not take it for a
    // running game. The false sends nextGame on to the following number.
    level.stage.reset();
    game_.engine.report("level " + std::to_string(level.start.level) + ", game " +
                        std::to_string(game) + ": " + started.error().why);
    return false;
}

void PlayScene::gameEnded(GameResult result) {
    Level& level = *level_;
    hideControls();
    // PlayAgain repeats the same number; any other result moves on, whether the game was won or
    // not.
    const int next = result == GameResult::PlayAgain ? level.curGame : level.curGame + 1;
    if (result == GameResult::Won) ++level.memory.gamesWon;
    if (!level.anyLeft(next)) {
        // The stage itself stays until the level closes, and closeGameScreen still uses it to stop
        // the voice.
        level.stage->fadeQuestion(kFade);
        keepLevel();
        // The last card is heard out.
        level.scope.after(level.stage->toSay(), [this] { celebrate(); });
        return;
    }
    const bool walks = result == GameResult::Won && level.plan.movesHost(level.curGame);
    const Cheer cheer = level.stage->cheer();
    // The host walks while the last card is still being read.
    const Millis toSay = level.stage->toSay();
    // The next question waits for the sound of what the host finds.
    const Millis close =
        walks ? std::max(level.scene.closeAfterWalk, level.celebration.untilFound() - kNextGame)
              : level.scene.closeAfter;
    level.celebration.gameWon({.nextWaypoint = walks,
                               .praise = cheer == Cheer::aloud,
                               .praiseAfter = toSay,
                               .taught = cheer == Cheer::none});
    // goOn adds kNextGame before the next question, which is why it was subtracted from untilFound
    // above. If the card needs 400 ms, the find 2500 ms and closeAfterWalk is 1000 ms, close is
    // 1600 ms. The stage is then left after 2000 ms, and the next game starts at 2900 ms, just
    // when the find has sounded.
    level.scope.after(toSay + close, [this, next] { goOn(next); });
}

void PlayScene::goOn(int next) {
    Scope& scope = level_->scope;
    level_->curGame = next;
    // The old stage goes at 700 ms and the new one comes at 900 ms. kReset must stay the shorter,
    // or this timer would remove the game that has just begun.
    scope.after(kReset, [this] { level_->stage.reset(); });
    scope.after(kNextGame, [this] { nextGame(); });
}

void PlayScene::leave() {
    // Once a game is over, a timer for the next game or the celebration is already set, and the
    // level goes its own way.
    if (!level_ || !level_->stage || level_->stage->over()) return;
    giveUp();
}

void PlayScene::giveUp() {
    game_.menu.enter(ScreenState::select);
    fadeMusicOut(game_, kMusicFade);
    // Set on scope_, since the level's own scope ends a moment later in closeGameScreen. By the
    // time it runs a new level may have begun, and the menu music must not play over that.
    scope_.after(kMusicFade, [this] {
        if (!level_) playMenuMusic(game_);
    });
    closeGameScreen(Outcome::Left);
}

void PlayScene::closeGameScreen(Outcome outcome) {
    game_.menu.closeButtons();
    if (level_->stage) level_->stage->stopSaying();
    // Taken out of the level before it ends, because they go on flying over the map, above the
    // white layer.
    balloons_ = level_->celebration.releaseBalloons();
    if (balloons_) balloons_->moveTo(game_.layers.aboveWhite);
    exit_.run();
    testLabel_.showNotice();
    // The level ends unseen behind the white layer, but whoever called this may still be at work in
    // it: it is taken apart in the next frame.
    closed_ = std::move(level_);
    // Stops the timers and moves that are still pending, so that none of them reaches for level_,
    // which is now null.
    closed_->scope.end();
    // The sky is put back now and not with the rest in the next frame, as the map is called for
    // below.
    closed_->sky.reset();
    game_.layers.backButton->tint = closed_->scene.backTint;
    for (const auto& control : {game_.layers.backButton, game_.layers.instructionsReplayButton})
        control->alpha = 0;
    // A copy, because closed_ may be emptied before levelClosed is done with it, for example by a
    // new startLevel.
    const LevelStart start = closed_->start;
    // The level's scope has already ended, so the clean-up is left to the scene's.
    scope_.after(0ms, [this] { closed_.reset(); });
    game_.screens->levelClosed(start, outcome);
}

void PlayScene::hideControls() {
    // The buttons stop working at once, while their pictures take 700 ms to fade.
    game_.menu.closeButtons();
    for (const auto& control : {game_.layers.backButton, game_.layers.instructionsReplayButton})
        level_->scope.move(control, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
}

}  // namespace ravoz

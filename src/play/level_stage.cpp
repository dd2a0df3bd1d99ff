/*
 * Runs one game of a level between its factory and the level that waits for its result. start()
 * makes the game and, after a pause, listen() binds touches and keys; keys go to the hand first
 * and then to the replay of the instruction. Input is gated by the menu's buttons together with
 * `won_` and `over_`, which are never taken back. The question is written into text nodes that
 * belong to the game's layers, so the stage has to clear them itself when it ends.
 */
#include "play/level_stage.h"

#include "app/remote_keys.h"
#include "app/tunables.h"
#include "fx/game_icon.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kSlide{700};  // questions, cards and controls come and go
constexpr Millis kReady{700};  // from the start until the hand and the replay are there
constexpr double kOffScreen = 900;
constexpr double kQuestionRise = 100;                   // from the middle of the screen
constexpr double kLineStep = 22;                        // of a question in two lines
constexpr double kClosestLines = 20, kTwoLines = 0.88;  // which are written smaller
// From the top of the screen to the middle of a line that stands alone, or of the first of two.
constexpr double kAloneBelowEdge = 17.5, kBelowEdge = 13;
constexpr double kBesideLetters = 8;                    // a touch there still means them
constexpr double kLabelMargin = 4, kButtonMargin = -6;  // round buttons are clear at their edge

// Breaks a line where its parts are most alike.
Lines inTwo(const std::string& line) {
    // The full length stands for no break. "How many are there" has 18 letters and spaces at 3, 8
    // and 12; the longer parts would be 15, 10 and 12, so it breaks at 8 into "How many" and "are
    // there". On a tie the earlier space wins, and a line without spaces stays whole.
    std::size_t best = line.size();
    const auto longer = [&](std::size_t at) { return std::max(at, line.size() - at); };
    for (std::size_t at = line.find(' '); at != std::string::npos; at = line.find(' ', at + 1))
        if (longer(at) < longer(best)) best = at;
    return {line.substr(0, best), best < line.size() ? line.substr(best + 1) : ""};
}

}  // namespace

// The hand reaches the game through callbacks because `play_` is filled only in start(); until
// then its cursor field is empty.
LevelStage::LevelStage(Game& g, Lends lends, std::function<void(GameResult)> ended)
    : game(g),
      record(lends.record),
      next(lends.next),
      number(lends.number),
      traits(lends.traits),
      runMemory(lends.run),
      levelMemory(lends.level),
      effects(lends.effects),
      questionColour_(lends.questionColour),
      questionRim_(lends.questionRim),
      whiteChart_(lends.whiteChart),
      answered_(std::move(lends.answered)),
      host_(lends.host),
      ended_(std::move(ended)),
      scope_(g.engine),
      layer_(scope_.own(g.layers.cardGroup->add<Group>())),
      voice_(g),
      hand_(g, scope_, lends.record.cards.scale,
            {.field = [this] { return play_ ? play_->cursorField() : CursorField{}; },
             .pick = [this](std::size_t item) { play_->pick(item); },
             .takes = [this](Direction direction) { return play_->takes(direction); },
             .inputOpen = [this] { return inputOpen() && !over(); }}) {
    // Room and edges change with the screen, so the question is fitted again from the unbroken
    // lines kept in `question_`.
    scope_.onResize([this] {
        if (questionShown_) writeQuestion(question_);
    });
}

// The game goes first, while the scope, the voice and the hand that it may use still exist. The
// texts and the hit box are shared with the next game and would otherwise keep the old question.
LevelStage::~LevelStage() {
    play_.reset();
    for (const auto& line : {game.layers.questionText, game.layers.questionTextTwo}) {
        line->write("");
        line->alpha = 0;
    }
    game.layers.questionHitBox->touchableWhenInvisible = false;
}

// `factories` must hold the record's game type, as `at` throws otherwise. The factory gets this
// stage while `play_` is still null. On an error the stage stays without a game, and no controls
// or listeners are set up.
Dealt<void> LevelStage::start(const GameFactories& factories) {
    closeInput();
    auto made = factories.at(record.gameType)(*this);
    if (!made) return std::unexpected(made.error());
    play_ = std::move(*made);

    for (const auto& control : {game.layers.backButton, game.layers.instructionsReplayButton})
        scope_.move(control, {.alpha = 1, .time = kSlide, .ease = Ease::outExpo});
    scope_.after(kReady, [this] { listen(); });
    return {};
}

// A game can be over before the 700 ms have passed; then nothing is bound and the hand stays away.
void LevelStage::listen() {
    if (over()) return;
    const auto again = [this](const TouchEvent& touch) {
        return touch.began() && repeatQuestion();
    };
    scope_.onTouch(game.layers.questionHitBox, again);
    scope_.onTouch(game.layers.instructionsReplayButton, again);
    onGameKey(scope_, game.flags.isFireTV, game.flags.isController,
              [this](const KeyEvent& event) { return !event.isRepeat && key(event); });
    if (game.flags.isController)
        scope_.onAxis([this](const AxisEvent& event) { hand_.axis(event); });
    // On a touch screen the hand comes only as a hint, if the cursor field asks for one.
    if (remote() || play_->cursorField().hint) hand_.show(kSlide);
}

// The hand has the first claim on a key. Only what it leaves can ask for the instruction again,
// and "buttonX" does so on Apple TV alone.
bool LevelStage::key(const KeyEvent& event) {
    if (hand_.key(event)) return true;
    const bool again = event.keyName == "buttonY" || event.keyName == "mediaPlayPause" ||
                       (game.flags.isAppleTV && event.keyName == "buttonX");
    return again && event.down() && repeatQuestion();
}

// False while input is closed or the game is over, so the touch or key counts as not handled.
bool LevelStage::repeatQuestion() {
    if (!inputOpen() || over()) return false;
    readInstruction(true);
    return true;
}

void LevelStage::instruct(Instruction instruction) {
    instruction_ = std::move(instruction);
    readInstruction(false);
}

// Without a stored instruction the game speaks for itself. Otherwise a replay cuts off the current
// speech, while a first reading queues behind it.
void LevelStage::readInstruction(bool replay) {
    if (!instruction_) {
        play_->repeatInstruction();
        return;
    }
    const Speech speech =
        composeInstruction(*instruction_, replay, runMemory.instructions, game.rng);
    // What is asked next waits for the name of the card that was just found.
    replay ? voice_.play(speech) : voice_.append(speech);
    // finished() looks at this to tell a replayed question from other speech.
    repeating_ = replay;
}

void LevelStage::say(const Speech& speech) {
    voice_.play(speech);
    repeating_ = false;
}

// Fitting comes before the touch area, which is measured from the fitted texts. Only the first
// question slides in; later ones change the words where they stand.
void LevelStage::writeQuestion(const Lines& lines) {
    question_ = lines;
    fitQuestion();
    layTouchArea();
    if (std::exchange(questionShown_, true)) return;

    game.layers.questionHitBox->touchableWhenInvisible = true;
    for (const auto& line : {game.layers.questionText, game.layers.questionTextTwo}) {
        line->x = kOffScreen;
        line->alpha = 1;
        line->tint = questionColour_;
        line->rim = {questionRim_, tunables::kDarkText};
        scope_.move(line, {.x = game.screen().halfW, .time = kSlide, .ease = Ease::outExpo});
    }
}

// Between the buttons, in one line or in two.
void LevelStage::fitQuestion() {
    const ScreenLayout screen = game.screen();
    const double left =
        game.layers.backButton->stageBounds().right() + (remote() ? kLabelMargin : kButtonMargin);
    // The text is centred, so the room is twice the way from the back button's edge to the middle:
    // with the middle at 240 and the edge at 60 it is 360.
    const double room = 2 * (screen.halfW - left);
    const double y = screen.halfH - kQuestionRise + record.question.offsetY;
    Text &first = *game.layers.questionText, &second = *game.layers.questionTextTwo;
    const auto write = [&](const Lines& lines) {
        first.write(lines.first);
        second.write(lines.second);
    };

    // Written whole first, because the width decides whether it must be broken. A question that
    // already has a second line is never broken anew.
    write(question_);
    if (question_.second.empty() && first.width * record.question.scale > room)
        write(inTwo(question_.first));
    // Two lines stand around the place of one; on the lowest screens they move down and together.
    const double up = second.text().empty() ? 0 : kLineStep / 2;
    first.y = std::max(y - up, screen.safeScreenOriginY + (up > 0 ? kBelowEdge : kAloneBelowEdge));
    second.y = std::max(y + up, first.y + kClosestLines);
    // Two lines normally stand 22 apart and get 0.88 of the size. Where the top edge pushes the
    // first one down, the gap may shrink to 20, and the size to 0.88 * 20 / 22 = 0.8.
    const double squeezed = up > 0 ? kTwoLines * (second.y - first.y) / kLineStep : 1;
    // Each line is also capped by its own width. The least width of 1 keeps an empty line from
    // dividing by zero.
    for (Text* line : {&first, &second})
        line->scale(std::min(record.question.scale * squeezed, room / std::max(line->width, 1.0)));
}

// A touch on the question says it again.
void LevelStage::layTouchArea() {
    // Uses the scales that fitQuestion() has set, so it must run after it. With an empty second
    // line the area ends below the first.
    const Text &first = *game.layers.questionText, &second = *game.layers.questionTextTwo;
    const Text& last = second.text().empty() ? first : second;
    const double top = first.y - first.height * first.yScale / 2 - kBesideLetters;
    const double bottom = last.y + last.height * last.yScale / 2 + kBesideLetters;
    Box& area = *game.layers.questionHitBox;
    area.place({game.screen().halfW, (top + bottom) / 2});
    area.height = bottom - top;
    area.width =
        std::max(first.width * first.xScale, second.width * second.xScale) + 2 * kBesideLetters;
}

void LevelStage::fadeQuestion(Millis time) {
    for (const auto& line : {game.layers.questionText, game.layers.questionTextTwo})
        scope_.move(line, {.alpha = 0, .time = time, .ease = Ease::outExpo});
}

void LevelStage::gameIconChangeFace() {
    using Look = IconFace::Look;
    if (host_) host_->face().gameIconChangeFace(game.rng.coin() ? Look::happy : Look::surprised);
}

void LevelStage::showHand(Millis fade) {
    if (remote()) hand_.show(fade);
}

// Both must hold: active buttons don't count in another state of the menu.
bool LevelStage::inputOpen() const {
    return game.menu.buttonsActive() && game.menu.currentState() == ScreenState::game;
}

// Does nothing once the game is won or over, so a late call from a running motion can't let picks
// in again. Opening also ends an interlude.
void LevelStage::openInput() {
    if (won_ || over_) return;
    show_ = Show::none;
    game.menu.makeButtonsActive();
}

// A finale is final: an interlude begun during it closes input and hides the hand, but show() goes
// on telling of the finale.
void LevelStage::begin(Show show) {
    if (show_ != Show::finale) show_ = show;
    closeInput();
    hideHand();
}

void LevelStage::beginFinale() {
    begin(Show::finale);
    answered();
}

// Shuts input for good through `won_`, but doesn't end the game: finished() must still follow.
void LevelStage::answered() {
    won_ = true;
    closeInput();
    if (answered_) answered_();
}

void LevelStage::finished(GameResult result) {
    finished(result, result == GameResult::Won ? Cheer::aloud : Cheer::none);
}

// The first result counts, and later calls are ignored.
void LevelStage::finished(GameResult result, Cheer cheer) {
    if (over_) return;
    over_ = true;
    cheer_ = cheer;
    closeInput();
    hideHand();
    // The button may have been touched while the winning cards were still on their way.
    if (repeating_ && toSay() > 0ms) voice_.stop();
    // Comes last, so that the level finds over() and cheer() already set when it is told.
    ended_(result);
}

}  // namespace ravoz

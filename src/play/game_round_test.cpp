#include "support/played_game.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// Three boxes in a row; the middle one is right.
class ThreeBoxes : public LevelGame {
public:
    explicit ThreeBoxes(LevelStage& stage) : stage_(stage), scope_(stage.game.engine) {
        // The middles land at x 156, 256 and 356, the numbers that both tests touch and compare
        // with.
        for (int i = 0; i < 3; ++i) {
            boxes_.push_back(scope_.own(stage.layer()->add<Box>(Size{60, 60}, Colour{})));
            boxes_.back()->place({156.0 + 100 * i, 230});
            boxes_.back()->name = "box" + std::to_string(i + 1);
            scope_.onTouch(boxes_.back(), [this, i](const TouchEvent& touch) {
                if (touch.began()) pick(std::size_t(i));
                return true;
            });
        }
        stage.writeQuestion({"Which one is in the middle?", ""});
        stage.instruct(speakPhrase("howMany"));
        // The wait is longer with a remote, so the second test passes two seconds where one is
        // enough for touch.
        scope_.after(stage.remote() ? 1250ms : 550ms, [this] { stage_.openInput(); });
    }
    CursorField cursorField() override {
        CursorField field;
        // A box that was picked wrongly stays in the list but is marked as not to be chosen, so
        // indexes still match boxes_.
        for (const auto& box : boxes_) field.items.push_back({box, {}, box->position(), box->alpha > 0});
        return field;
    }
    void pick(std::size_t box) override {
        // Alpha 0 doubles as the mark of a box already used up.
        if (!stage_.inputOpen() || boxes_[box]->alpha == 0) return;
        // Input closes before anything else, so a second touch can't pick while this one is being
        // settled.
        stage_.closeInput();
        stage_.stopSaying();
        stage_.hideHand();
        if (box == 1) return stage_.finished(GameResult::Won);
        boxes_[box]->alpha = 0;
        scope_.after(150ms, [this] {
            stage_.openInput();
            stage_.showHand();
        });
    }

private:
    LevelStage& stage_;
    Scope scope_;
    std::vector<std::shared_ptr<Box>> boxes_;
};

const GameFactories kBoxes{
    {"question", [](LevelStage& stage) { return std::make_unique<ThreeBoxes>(stage); }}};

GameEntry question() {
    GameEntry entry;
    entry.gameType = "question";
    return entry;
}

}  // namespace

TEST_CASE("a game is played by touch, speaks again when asked, and leaves nothing behind") {
    test::TestGame t;
    {
        test::PlayedGame played(t, kBoxes, question());
        Audio& audio = t.world->audio();
        CHECK(audio.busy(11));
        t.world.touch({256, 230});
        CHECK_FALSE(played.result);  // too early
        t.world.pass(1s);
        CHECK(t.game.layers.questionText->x == doctest::Approx(256).epsilon(0.01));
        // The voice is silenced by hand, so that a busy channel afterwards can only come from the
        // touch on the question.
        audio.stop(11);
        t.world.touch(t.game.layers.questionText->position());
        CHECK(audio.busy(11));
        t.world.touch({156, 230});
        CHECK_FALSE(audio.busy(11));
        t.world.pass(1s);
        t.world.touch({256, 230});
        CHECK(played.result == GameResult::Won);
        CHECK_FALSE(t.game.menu.buttonsActive);
        t.world.pass(1s);
        CHECK_FALSE(t.world.find("cursor"));  // only with a remote
    }
    // The round was destroyed at the brace above while the game lives on, so these checks see what
    // its reset left.
    CHECK(t.game.layers.cardGroup->empty());
    CHECK(t.game.layers.questionText->text().empty());
    CHECK(t.world->problems().empty());
}

TEST_CASE("a remote plays it with the hand, over what is left") {
    test::TestGame t({.device = {.model = "AFTT"}}, {.appStore = "Amazon"});
    REQUIRE(t.game.flags.isFireTV);
    test::PlayedGame played(t, kBoxes, question());
    const auto key = [&](const char* name) {
        t.world->post("onFTVKey", KeyEvent{.keyName = name});
        t.world.pass(50ms);
    };
    const auto handX = [&] { return t.world.find("cursor")->x; };
    t.world.pass(2s);
    CHECK(handX() == 156);
    key("left");
    // Left from the first box wraps round to the last.
    CHECK(handX() == 356);
    key("buttonY");  // only repeats the instruction
    CHECK(t.game.menu.buttonsActive);
    key("select");
    t.world.pass(500ms);
    // The third box is gone, so the hand is back on the first, and left now wraps to 256.
    CHECK(handX() == 156);
    key("left");
    CHECK(handX() == 256);
    key("mediaRewind");
    CHECK(played.result == GameResult::Won);
}

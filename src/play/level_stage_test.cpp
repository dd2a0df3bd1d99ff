/*
 * Plays question games from start to finish in a simulated world and checks what a child would see
 * and hear. Each case builds a TestGame, starts a PlayedGame on the same three boxes, then sends
 * touches, keys or stick values and lets time pass before it looks at the result, the hand or the
 * audio channels. The boxes stand at x 156, 256 and 356, and the middle one is the right answer.
 * Time moves on through pass, so the waits between steps are part of what is tested.
 */
#include "support/played_game.h"
#include "support/three_boxes.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// A record with nothing but its type set; the boxes come from threeBoxes instead.
GameEntry question() {
    GameEntry entry;
    entry.gameType = GameType::question;
    return entry;
}

}  // namespace

TEST_CASE("a game is played by touch, speaks again when asked, and leaves nothing behind") {
    test::TestGame t;
    {
        // The inner block ends the game before the last three checks, which look at what its
        // destruction has left in the layers.
        test::PlayedGame played(t, test::threeBoxes(), question());
        Audio& audio = t.world->audio();
        CHECK(audio.busy(11));
        t.world.touch({256, 230});
        CHECK_FALSE(played.result);  // too early
        t.world.pass(1s);
        CHECK(t.game.layers.questionText->x == doctest::Approx(256).epsilon(0.01));
        // Silenced first, so that a busy channel after the next touch can come from that touch
        // alone.
        audio.stop(11);
        t.world.touch(t.game.layers.questionText->position());
        CHECK(audio.busy(11));
        // A wrong box: it cuts the instruction short and leaves the game open for the right one a
        // second later.
        t.world.touch({156, 230});
        CHECK_FALSE(audio.busy(11));
        t.world.pass(1s);
        t.world.touch({256, 230});
        CHECK(played.result == GameResult::Won);
        CHECK_FALSE(t.game.menu.buttonsActive());
        t.world.pass(1s);
        CHECK_FALSE(t.world.find("cursor"));  // only with a remote
    }
    CHECK(t.game.layers.cardGroup->empty());
    CHECK(t.game.layers.questionText->text().empty());
    CHECK(t.world->problems().empty());
}

TEST_CASE("a touch on any letter of the question says it again") {
    // One screen is 4:3 and the other 3:2, so the text bounds are tried with two different shapes
    // of stage.
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1152, 768}}) {
        test::TestGame t({.screen = screen});
        test::PlayedGame played(t, test::threeBoxes(), question());
        t.world.pass(2s);
        for (const Lines& lines :
             {Lines{"Which is the largest of all?", ""}, Lines{"Which of them", "is larger?"}}) {
            played.stage.writeQuestion(lines);
            for (const auto& line : {t.game.layers.questionText, t.game.layers.questionTextTwo}) {
                const Rect box = line->stageBounds();
                // Two units inside the left and right ends, where the first and last letters
                // stand.
                for (const double x : {box.x + 2, box.right() - 2}) {
                    // The one-line question leaves its second text empty, and there is nothing to
                    // touch.
                    if (line->text().empty()) continue;
                    t.world->audio().stop(11);
                    t.world.touch({x, box.centre().y});
                    CHECK(t.world->audio().busy(11));
                }
            }
        }
    }
}

TEST_CASE("a remote plays it with the hand, over what is left") {
    test::TestGame t({.device = {.model = "AFTT"}}, {.appStore = "Amazon"});
    REQUIRE(t.game.flags.isFireTV);
    test::PlayedGame played(t, test::threeBoxes(), question());
    const auto key = [&](const char* name) {
        t.world->remoteKey(KeyEvent{.keyName = name});
        t.world.pass(50ms);
    };
    const auto handX = [&] { return t.world.find("cursor")->x; };
    t.world.pass(2s);
    CHECK(handX() == 156);
    key("left");
    // Left of the first box the hand wraps round to the last, from 156 to 356.
    CHECK(handX() == 356);
    key("buttonY");  // only repeats the instruction
    CHECK(t.game.menu.buttonsActive());
    key("select");
    t.world.pass(500ms);
    // The wrong box at 356 is gone after the choice and the hand is back at 156. The next step
    // left therefore wraps to 256, the last box that remains.
    CHECK(handX() == 156);
    key("left");
    CHECK(handX() == 256);
    // This key chooses the box under the hand, as select does.
    key("mediaRewind");
    CHECK(played.result == GameResult::Won);
}

TEST_CASE("a stick moves the hand one step at a time, however long it is held") {
    test::TestGame t({}, {.appStore = "Ouya"});
    REQUIRE(t.game.flags.isController);
    test::PlayedGame played(t, test::threeBoxes(), question());
    t.world.pass(2s);
    const auto handX = [&] { return t.world.find("cursor")->x; };
    // A push of 0.69 is too weak to move the hand, while 0.9 below is enough.
    t.world.axis(1, 0.69);
    t.world.pass(50ms);
    CHECK(handX() == 156);
    // Five reports within 100 ms count as one push: the hand goes from 156 to 256 and no further.
    for (int i = 0; i < 5; ++i) {
        t.world.axis(1, 0.9);
        t.world.pass(20ms);
    }
    CHECK(handX() == 256);
    // After this pause a push counts again, though the stick was never reported back at rest.
    t.world.pass(300ms);
    t.world.axis(1, 1);
    t.world.pass(20ms);
    CHECK(handX() == 356);
}

TEST_CASE("one speaks at a time, and nobody longer than the game") {
    test::TestGame t;
    // Held in an optional so that the game can be ended in the middle of the test.
    std::optional<test::PlayedGame> played(std::in_place, t, test::threeBoxes(), question());
    Audio& audio = t.world->audio();
    const auto heard = [&](Millis time) {
        std::vector<int> channels;
        t.world.pass(time);
        for (const int channel : {11, 28, 29})
            if (audio.busy(channel)) channels.push_back(channel);
        return channels;
    };
    played->stage.say(speakNumber(245));
    // The number is spoken in two parts on two channels: the first is heard after 100 ms, the
    // second after 1100 ms in all.
    CHECK(heard(100ms) == std::vector{29});
    CHECK(heard(1000ms) == std::vector{28});
    played->stage.say(speakNumber(245));
    // The new number replaces the old one together with its second part, which would otherwise
    // still sound at the end of the 1200 ms.
    played->stage.say(speakNumber(7));
    CHECK(heard(1200ms).empty());
    played->stage.say(speakNumber(245));
    played.reset();
    CHECK(heard(1200ms).empty());
}

/*
 * Runs an engine step by step and checks what a scope does with timers, motions, touches and keys,
 * and how an alert takes input. A case builds its own World, starts things through a Scope or the
 * engine, moves time on with pass or a single step, and compares what the handlers have counted or
 * written down. Input is given to the engine first and followed by a step before results are read.
 */
#include "engine/engine.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// The members' order matters: engine is built from folder's path, and root refers into engine's
// stage. Destruction runs backwards, so the engine is gone before the folder.
struct World {
    test::TemporaryFolder folder;
    Engine engine{{.resources = folder.path(), .documents = folder.path()}};
    Group& root = engine.stage().root();

    // Steps until the clock is within half a frame of the wanted moment. A plain comparison with
    // end could take one step too many when the sum of frames falls a hair short.
    void pass(Millis time) {
        for (const Millis end = engine.now() + time; engine.now() + kFrame / 2 < end;)
            engine.step();
    }
};

}  // namespace

TEST_CASE("timers act in the order of their moments, whenever they were started") {
    World world;
    Scope scope(world.engine);
    std::string order;
    // Started first but due last, so going by the order of starting would not give abc.
    scope.after(200ms, [&] { order += 'c'; });
    scope.after(100ms, [&] { order += 'a'; });
    scope.after(105ms, [&] { order += 'b'; });
    world.pass(50ms);
    CHECK(order.empty());
    world.pass(200ms);
    CHECK(order == "abc");
}

TEST_CASE("a repeating timer keeps its pace, can be held, and ends") {
    World world;
    Scope scope(world.engine);
    int ticks = 0;
    // The last argument limits the ticks to five. 320 ms hold those at 100, 200 and 300 ms; the
    // last second has room for ten but brings only the two that are left.
    Handle timer = scope.every(
        100ms, [&] { ++ticks; }, 5);
    world.pass(320ms);
    CHECK(ticks == 3);
    timer.pause();
    world.pass(1s);
    CHECK(ticks == 3);
    timer.resume();
    world.pass(1s);
    CHECK(ticks == 5);
    CHECK_FALSE(timer.active());
}

TEST_CASE("nothing of an ended scope happens any more, even when it ends inside its own step") {
    World world;
    // Held by pointer, so that a callback can destroy the scope while the engine is still running
    // that callback.
    auto scope = std::make_unique<Scope>(world.engine);
    int later = 0;
    const auto card = scope->own(world.root.add<Box>(Size{10, 10}, Colour{}));
    scope->after(10ms, [&] { scope.reset(); });
    // Due at the same moment as the timer that ends the scope, and still it must not act.
    scope->after(10ms, [&] { ++later; });
    // Frames up to 20 ms add 0, because the scope rightly lives until about 10 ms; any later call
    // would count.
    scope->eachFrame([&] { later += world.engine.now() > 20ms; });
    scope->move(card, {.x = 100, .time = 500ms, .done = [&] { ++later; }});
    scope->onKey([&](const KeyEvent&) { return ++later > 0; });
    world.pass(100ms);
    world.engine.key({.keyName = "a"});
    world.pass(1s);
    CHECK(later == 0);
    CHECK_FALSE(card->isOnStage());
}

TEST_CASE("motions") {
    World world;
    Scope scope(world.engine);
    const auto card = world.root.add<Box>(Size{10, 10}, Colour{});

    SUBCASE("start after their delay from where the node then is, and end exactly") {
        int done = 0;
        scope.move(card,
                   {.x = 100, .time = 100ms, .ease = Ease::outExpo, .delay = 100ms, .done = [&] {
                        ++done;
                    }});
        // Set within the delay, so the motion has to begin at 50 and not at the value x had when
        // move was called. It runs from 100 to 200 ms: at 150 ms x is on its way, at 250 ms
        // exactly 100.
        card->x = 50;
        world.pass(90ms);
        CHECK(card->x == 50);
        world.pass(60ms);
        CHECK(card->x > 50);
        world.pass(100ms);
        CHECK(card->x == 100);
        CHECK(done == 1);
    }
    SUBCASE("from given values to the present ones") {
        card->alpha = 0.8;
        // With from set, 0 is the beginning and the present 0.8 the target. The beginning applies
        // at once, before any step.
        scope.move(card, {.alpha = 0, .time = 100ms, .from = true});
        CHECK(card->alpha == 0);
        world.pass(200ms);
        CHECK(card->alpha == 0.8);
    }
    SUBCASE("the later one takes a property over; the earlier keeps its others and its end") {
        bool earlierDone = false;
        scope.move(card, {.x = 100, .y = 100, .time = 200ms, .done = [&] { earlierDone = true; }});
        world.pass(50ms);
        // Takes only x from the earlier motion, 50 ms into it; y still reaches 100 at 200 ms, when
        // the earlier done is called.
        scope.move(card, {.x = -100, .time = 100ms});
        world.pass(300ms);
        CHECK(card->x == -100);
        CHECK(card->y == 100);
        CHECK(earlierDone);
    }
    SUBCASE("end with the node") {
        bool done = false;
        scope.move(card, {.x = 100, .time = 100ms, .done = [&] { done = true; }});
        world.pass(50ms);
        card->remove();
        world.pass(200ms);
        CHECK(card->x < 100);
        CHECK_FALSE(done);
    }
}

TEST_CASE("a touch goes to the topmost visible thing, then to those behind it") {
    World world;
    Scope scope(world.engine);
    std::string asked;
    const auto listen = [&](const NodeRef& node, char mark, bool handles) {
        // mark and handles are copied because they end with the call of listen, while the handler
        // runs later.
        scope.onTouch(node, [&asked, mark, handles](const TouchEvent& touch) {
            if (touch.began()) asked += mark;
            return handles;
        });
    };
    const auto layer = world.root.add<Group>();
    const auto back = layer->add<Box>(Size{100, 100}, Colour{});
    const auto front = layer->add<Box>(Size{50, 50}, Colour{});
    // Lies over everything and handles what it gets, so it would keep the touch from all others if
    // its alpha of 0 did not leave it out.
    const auto veil = world.root.add<Box>(Size{500, 500}, Colour{});
    veil->alpha = 0;
    listen(back, 'b', false);
    listen(front, 'f', false);
    listen(layer, 'l', false);
    listen(veil, 'v', true);
    // The comma operator appends first and then returns true. A handler without a node is asked
    // after the nodes' handlers.
    scope.onTouch([&](const TouchEvent& touch) { return asked += touch.began() ? "s" : "", true; });

    const auto tap = [&](Vec2 place) {
        asked.clear();
        world.engine.touch(TouchEvent::Phase::began, 0, place);
        world.engine.touch(TouchEvent::Phase::ended, 0, place);
        world.engine.step();
        return asked;
    };
    // Boxes lie around their position, so front reaches 25 units from the middle and back 50. At 0
    // both are hit, at 40 only back, and at 90 neither, so their layer is not asked either.
    CHECK(tap({0, 0}) == "fbls");
    CHECK(tap({40, 40}) == "bls");
    CHECK(tap({90, 90}) == "s");
    veil->touchableWhenInvisible = true;
    CHECK(tap({0, 0}) == "v");
    veil->remove();
    layer->visible = false;
    CHECK(tap({0, 0}) == "s");
}

TEST_CASE("a captured finger stays with its node; other fingers go their own ways") {
    World world;
    Scope scope(world.engine);
    const auto card = world.root.add<Box>(Size{20, 20}, Colour{});
    int moves = 0, elsewhere = 0;
    scope.onTouch(card, [&](const TouchEvent& touch) {
        // The card reaches only 10 units from the middle, so without the capture the move to 200
        // would miss it.
        if (touch.began()) world.engine.capture(touch.finger, card);
        moves += touch.phase == TouchEvent::Phase::moved;
        return true;
    });
    scope.onTouch([&](const TouchEvent&) { return ++elsewhere > 0; });
    world.engine.touch(TouchEvent::Phase::began, 3, {0, 0});
    world.engine.touch(TouchEvent::Phase::moved, 3, {200, 0});
    world.engine.touch(TouchEvent::Phase::began, 4, {200, 0});
    world.engine.step();
    CHECK(moves == 1);
    CHECK(elsewhere == 1);
    card->remove();  // the finger is still down
    world.engine.touch(TouchEvent::Phase::moved, 3, {210, 0});
    world.engine.step();
    CHECK(moves == 1);
}

TEST_CASE("a remote's keys reach those who listen for them, and no other key does") {
    World world;
    Scope scope(world.engine);
    std::string heard;
    scope.onRemoteKey([&](const KeyEvent& key) { heard += key.keyName; });
    world.engine.remoteKey({.keyName = "up"});
    world.engine.key({.keyName = "down"});
    world.engine.step();
    CHECK(heard == "up");
}

TEST_CASE("handlers that have ended are forgotten though no event comes") {
    World world;
    const auto held = std::make_shared<int>();
    Scope scope(world.engine);
    for (int i = 0; i < 1000; ++i) {
        // Each stored handler holds a copy of held, so use_count tells how many of the 2000
        // remain. The limit of 100 allows some ended ones to linger.
        scope.onKey([held](const KeyEvent&) { return false; }).cancel();
        scope.onRemoteKey([held](const KeyEvent&) {}).cancel();
    }
    CHECK(held.use_count() < 100);
}

TEST_CASE("a message is answered by touch or by key, once, and hides what is behind it") {
    World world;
    Scope scope(world.engine);
    int behind = 0;
    // Reaches from -164 to 676, which is the whole width of the screen after the resize below.
    const auto button = world.root.add<Box>(Size{840, 384}, Colour{});
    button->place({256, 192});
    scope.onTouch(button, [&](const TouchEvent&) { return ++behind > 0; });
    std::vector<int> answers;
    const auto ask = [&] {
        world.engine.alert({"Rate", "Do you like it?", {"No", "Yes"}},
                           [&](int index) { answers.push_back(index); });
    };
    ask();
    CHECK(world.engine.alertShown());
    // left chooses No, so enter answers 0; the second enter must not answer again.
    world.engine.key({.keyName = "left"});
    world.engine.key({.keyName = "enter"});
    world.engine.key({.keyName = "enter"});
    world.engine.step();
    CHECK(answers == std::vector{0});
    CHECK_FALSE(world.engine.alertShown());

    ask();
    // The scale becomes 768 / 384 = 2, so the screen is 840 units wide and begins at -164. The
    // touch at -150 is on the screen, outside the content area and over button, yet behind must
    // stay 0.
    world.engine.resize({1680, 768});
    world.engine.touch(TouchEvent::Phase::began, 1, {-150, 192});  // where nothing was before
    NodeRef yes;
    for (const NodeRef& layer : world.root.children())
        if (const auto* group = dynamic_cast<const Group*>(layer.get()))
            for (const NodeRef& node : group->children())
                if (node->name == "alert button Yes") yes = node;
    REQUIRE(yes);
    for (const auto phase : {TouchEvent::Phase::began, TouchEvent::Phase::ended})
        world.engine.touch(phase, 0, yes->position());
    world.engine.step();
    CHECK(answers == std::vector{0, 1});
    CHECK(behind == 0);
}

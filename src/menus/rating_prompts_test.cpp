/*
 * Drives the rating prompts in a headless world and checks what reaches the player. Openings are
 * counted one by one, alert buttons are found by their label and touched, and links are caught in
 * a string. The saved count, the calls to rebuild the map and the store prompt are checked as
 * well.
 */
#include "menus/rating_prompts.h"

#include "support/test_game.h"

#include <doctest/doctest.h>

#include <optional>

using namespace ravoz;

namespace {

// The members are built in the order of their declaration, and the later ones need the earlier:
// game takes its engine from world, kit takes game, and rating takes both. The handlers are set in
// the constructor's body, when `opened` exists too.
struct Rated {
    explicit Rated(StoreSettings::RatingAlert plan, Version version = {})
        : game(world.engine(), {.content = test::source() / "content",
                                .version = std::move(version),
                                .settings = {.ratingAlert = std::move(plan)}}),
          kit(game),
          rating(game, kit) {
        game.screens = &screens;
        world->urlOpener = [this](const std::string& url) { opened = url; };
    }
    void choose(const std::string& button) {
        world.touch(world.find("alert button " + button)->position());
        // Longer than the 100 ms after which the map is rebuilt, so that has happened when this
        // returns.
        world.pass(200ms);
    }

    Headless world{{.resources = test::assets()}};
    test::ScreenLog screens;
    Game game;
    PromoKit kit;
    RatingPrompts rating;
    std::string opened;
};

}  // namespace

TEST_CASE("the rating alert shows on the planned openings only") {
    struct Case {
        int frequency, iterations;
        std::vector<int> shown;
    };
    // Twenty openings go well past the last alert of each plan, so one that came too late would be
    // noticed.
    for (const Case& c : {Case{0, 3, {}}, Case{1, 3, {1, 2, 3}}, Case{5, 2, {5, 10}}}) {
        CAPTURE(c.frequency);
        Rated r({.frequency = c.frequency, .iterations = c.iterations});
        std::vector<int> shown;
        for (int opening = 1; opening <= 20; ++opening) {
            r.rating.countOpening();
            CHECK(r.game.savedData().appOpenNum == opening);
            if (!r.world->alertShown()) continue;
            shown.push_back(opening);
            // A refusal does not end the plan; the later alerts must still come.
            r.choose("No, thanks");
        }
        CHECK(shown == c.shown);
        CHECK(r.opened.empty());
    }
    Rated never({.frequency = 0});
    // The count rises to 0 and so equals the target, which is 0 as well, and 0 is within the limit
    // of 0 times the iterations. Only the check for a frequency above 0 holds the alert back.
    never.game.savedData().appOpenNum = -1;  // whatever the file says
    never.rating.countOpening();
    CHECK_FALSE(never.world->alertShown());
}

TEST_CASE("who agrees to rate comes to the store, and loses the card on the map that is shown") {
    for (const bool map : {false, true}) {
        CAPTURE(map);
        Rated r({.frequency = 1}, {.rateURL = "https://store.example/us"});
        r.game.menu.enter(ScreenState::select);
        r.game.menu.enter(map ? SelectState::select : SelectState::grades);
        r.rating.countOpening();
        r.choose("Sure, I'll rate");
        CHECK(r.opened == "https://store.example/us");  // this build has no promotion settings
        CHECK(r.game.savedData().rateInlineTouched == true);
        // On the grade chooser no map is shown, so none may be rebuilt.
        CHECK(r.screens.calls ==
              (map ? std::vector<std::string>{"buildMap"} : std::vector<std::string>{}));
    }
}

TEST_CASE("the store's own prompt comes with a chime, over the music of the map") {
    struct Prompt : ReviewPrompt {
        int opened = 0;
        void open() override { ++opened; }
    } prompt;
    test::TestGame t({.services = {.reviewPrompt = &prompt}});
    PromoKit kit(t.game);
    RatingPrompts rating(t.game, kit);
    rating.openRatePopup();
    CHECK(prompt.opened == 1);
    CHECK(t.world->audio().busy(14));
}

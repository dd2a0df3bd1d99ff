/*
 * Checks the reading of the mini-game lists, with the real content and with broken files. The
 * first two cases load packs from the project's content folder and look at chosen entries, so they
 * change with that content. The other two work on a copy in a temporary folder: one writes a
 * pack's own file again and again and compares the first mistake, the other takes a list out of
 * the shared file. The reader collects mistakes and does not throw them, so each reading there
 * gets a collector of its own.
 */
#include "content/tables/mini_game_tables.h"

#include <doctest/doctest.h>

#include <fstream>

#include "support/paths.h"
#include "support/temporary_folder.h"
#include "support/text_of.h"

using namespace ravoz;
namespace fs = std::filesystem;

namespace {

const fs::path kContent = test::source() / "content";

}  // namespace

TEST_CASE("the mini-games find their pictures, things and plan") {
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(kContent, "grade2", mistakes);
    // Comparing with an empty list, and not just asking any(), shows the mistakes themselves when
    // this fails.
    CHECK(mistakes.found() == std::vector<std::string>{});
    CHECK(tables.objectSets.size() == 14);
    CHECK(tables.colorSets.at(0).voices == std::vector<std::string>{"orange", "ballVO"});
    CHECK(tables.shapeSets.size() == 10);
    CHECK(tables.colorfulNumbers.size() == 10);
    CHECK(tables.randomRewardSounds.size() == 4);

    const CountingItem& melon = tables.basketItemOptions.at(1);
    // The written plural has a space, while its voice is a name of its own.
    CHECK(melon.plural == "watermelon slices");
    CHECK(melon.pluralVO == "watermelonSlices");
    CHECK(melon.size == Size{156, 143});
    CHECK(tables.countingImageOptions.at(3).numColors == 2);

    const auto& plan = tables.touchTheNumberOptions;
    // REQUIRE ends the case here if the plan has another length, before plan[20] is reached.
    REQUIRE(plan.size() == 21);
    using enum TouchNumberStep::Mode;
    CHECK(plan[0].mode == TeachChoose);
    CHECK(plan[1].mode == Teach);
    // The numbers keep the order of their row and are not sorted.
    CHECK(plan[8].numbers == std::vector<std::optional<int>>{5, 3});
    CHECK(plan[8].choicesRange == Range{1, 5});
    CHECK(plan[8].randomOrder);
    CHECK(plan[20].numChoices == Range{3, 4});
    // A step that names no range of choices has none, and not one from 0 to 0.
    CHECK_FALSE(plan[20].choicesRange);
}

TEST_CASE("a pack's own lists take the place of the shared ones") {
    Mistakes mistakes;
    // "none" stands for a pack without a list file, so it gets the shared lists as they are.
    // "starter" brings a basket of its own with one thing, and keeps the ten shapes.
    const MiniGameTables shared = readMiniGameTables(kContent, "none", mistakes),
                         own = readMiniGameTables(kContent, "starter", mistakes);
    CHECK(shared.basketItemOptions.size() == 6);
    CHECK(own.basketItemOptions.size() == 1);
    CHECK(own.shapeSets.size() == 10);
}

TEST_CASE("a mistake in a list of a mini-game is told with its file, line, row and word") {
    const test::TemporaryFolder folder;
    fs::copy(kContent / "shared", folder.path() / "shared");
    // The stream below creates files but no folders. One folder is enough for all the cases, since
    // each of them writes the same file anew.
    fs::create_directory(folder.path() / "own");
    const std::string hen = "objects\n  Hen 160x212 slot 168x216 cuts 11 hand 1 says egg\n  ";
    // Ends without a line break, so a case can add words to the same row: " jucie" becomes the
    // third word of "ends", the trail.
    const std::string apple = "basket\n  apple 144x148 one apple many apples ends spin 800";
    // Each pair is the text of the file and the start of the list's first mistake after
    // "own/minigames.txt:", or "" where there must be none.
    const std::vector<std::pair<std::string, std::string>> cases{
        {hen + "Egg says egg\n", ""},
        {"find\n  teach 3\n    teach 4\n", "3: \"teach\" is not indented like line 2"},
        {"find\n   teach 3\n  teach 4\n", "3: \"teach\" is not indented like line 2"},
        {"find\n  touch 6 of 3 in 6-7\n", "2 find/row1: 3 pictures, but only 2 numbers in 6..7"},
        {"find\n  meet 1\n  touch 9 of 2 in 6-7\n", "3 find/row2: 9 is not in 6..7"},
        {"find\n  touch 6 7 of 1 in 6-7\n",
         "2 find/row1: show the asked numbers, and at most four"},
        {"find\n  touch of 2\n", "2 find/row1: ask for one number or two"},
        {"find\n  teach 11\n", "2 find/row1: 11 is not in 1..10"},
        {"find\n  teech 3\n", "2 find/row1: what does \"teech\" mean?"},
        {"find\n  teach 3 mixed\n", "2 find/row1: what does \"mixed\" mean?"},
        {"find\n  touch 3 of few\n", "2 find/row1: of takes numbers such as 3 or 3-5, not \"few\""},
        {"find\n  teach 1e30\n", "2 find/row1: teach is 0 to 100, not \"1e30\""},
        {hen + "Eg says egg\n",
         "3 objects/row2: \"Eg\" is new here, so it needs a size, such as 160x212"},
        {hen + "Egg 160 says egg\n", "3 objects/row2: \"160\" is no size from 10x10 to 600x600"},
        {hen + "Egg slto 168x216\n", "3 objects/row2: what does \"168x216\" mean?"},
        {hen + "Egg cuts 99\n", "3 objects/row2: it cannot be cut like \"99\" with \"hand 1\""},
        {hen + "Duck 160x212 slot 168x216 cuts 11 hand 1\n",
         "3 objects/row2: it needs \"says egg\""},
        {"objects in order\n  Egg\n", "1 objects: what does \"in order\" mean?"},
        {"objects\n  Egg\nobjects\n  Owl\n", "3: \"objects\" stands here twice"},
        {"figures\n  0 168x180 slot 172x184\n  2\n",
         "3 figures/row2: expected the figure 1, not \"2\""},
        {"figures\n  0 168x180 slot 172x184\n", "1 figures: the figures are 0 to 20"},
        {"numbers\n  88x180 0 0\n", "2 numbers/row1: a scale is 0.2 to 3, not \"0\""},
        {"numbers\n  88x1800 1 1\n",
         "2 numbers/row1: \"88x1800\" is no size from 10x10 to 600x600"},
        {apple + "\n", ""},
        {"basket\n  apple 144x148 one apple many apples ends spinn 800\n",
         "2 basket/row1: there is no motion \"spinn\""},
        {apple + " jucie\n", "2 basket/row1: there is no trail \"jucie\""},
        {apple + " kinds 0\n", "2 basket/row1: kinds is 1 to 9, not \"0\""},
        {apple + " kinds 2.5\n", "2 basket/row1: \"2.5\" is no whole number"},
        {apple + " kinds 2 square\n", "2 basket/row1: what does \"square\" mean?"},
        {"basket\n  apple 144x148 one apple ends spin 800\n",
         "2 basket/row1: it needs \"many apples\""},
        {"containers\n  Box 200x200\n",
         "2 containers/row1: things float in a Bubble, Balloon or Cloud, not in \"Box\""},
        {"bubbles\n", "1 bubbles: is empty"},
        {"rewards\n", "1 rewards: is empty"},
        {"toys\n", "1: there is no list \"toys\""},
    };
    for (const auto& [text, mistake] : cases) {
        std::ofstream(folder.path() / "own/minigames.txt") << text;
        // A collector shared by the cases would keep the first case's mistake at its front.
        Mistakes mistakes;
        readMiniGameTables(folder.path(), "own", mistakes);
        INFO(text);
        // Just the first mistake counts, as others may follow: "toys" is an unknown list, and the
        // file is then also told to have no lists.
        CHECK((mistakes.any() ? mistakes.found().front() : "") ==
              (mistake.empty() ? "" : "own/minigames.txt:" + mistake));
    }
}

TEST_CASE("the shared lists are all there") {
    // Each of these can go without making a mistake in another list, so a single message is
    // expected.
    for (const std::string list : {"counting", "containers", "bubbles", "rewards"}) {
        const test::TemporaryFolder folder;
        fs::copy(kContent / "shared", folder.path() / "shared");
        std::string all = test::textOf(kContent / "shared/minigames.txt");
        // The line break before the name makes sure that it is found at the start of a line, and
        // the 1 steps over that break.
        const auto at = all.find("\n" + list) + 1;
        // The list with its rows.
        std::size_t end = all.find('\n', at) + 1;
        while (all[end] == ' ') end = all.find('\n', end) + 1;
        // Rows are indented, so the loop above ends at the next line without a leading space, or
        // at the null behind the text. What is written here is the file without the list's heading
        // and rows.
        std::ofstream(folder.path() / "shared/minigames.txt") << all.erase(at, end - at);
        Mistakes mistakes;
        readMiniGameTables(folder.path(), "none", mistakes);
        // The whole list of mistakes is compared, so a second message would fail this too.
        CHECK(mistakes.found() == std::vector{"shared/minigames.txt: \"" + list + "\" is missing"});
    }
}

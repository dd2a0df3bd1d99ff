/*
 * Checks the level tables as loaded from the project's own content folder, and the messages told
 * when a table is broken. The first three cases load the real files and look at the walks, the
 * stories and the voices. The last case copies the shared tables to a temporary folder, writes one
 * file anew and expects the loader to throw a ContentError. The counts and sentences expected here
 * are those of the real content, so a change to those files may need a change here too.
 */
#include "content/tables/level_details.h"

#include <doctest/doctest.h>

#include <cmath>
#include <fstream>

#include "content/content_error.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;

namespace {

const auto kContent = test::source() / "content";

double distance(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

TEST_CASE("a host walks from stop to stop without a jump") {
    const LevelDetails details = loadLevelDetails(kContent);
    // The outer map is counted first, since the loops below check nothing when it is empty.
    CHECK(details.waypoints.size() >= 2 * 3);
    for (const auto& [ground, walks] : details.waypoints)
        for (const auto& [name, stretches] : walks) {
            INFO(ground, " ", name);
            // `w + 1 < size()` rather than `w < size() - 1`, which would wrap round to a huge
            // number for a walk without stretches. The last stretch has no next one to meet.
            for (std::size_t w = 0; w + 1 < stretches.size(); ++w) {
                const PathAnimation& stretch = stretches[w];
                // The drawn path must end at the finish of its stretch, and the next stretch must
                // start there, so two gaps of at most a hundredth are let through.
                CHECK(distance(stretch.origpath.back(), *stretch.finish) < 0.01);
                CHECK(distance(*stretch.finish, *stretches[w + 1].start) < 0.01);
                // Begins at the start of the stretch and not at the first point, so a gap before
                // the first point is found too.
                Vec2 last = *stretch.start;
                for (const Vec2 point : stretch.origpath) {
                    CHECK(distance(last, point) < 7);
                    last = point;
                }
            }
        }
}

TEST_CASE("there are stories for numbers of every size") {
    const ImageSets sets = loadLevelDetails(kContent).imageSets;
    CHECK(sets.wordProblems.addition.size() == 9);
    CHECK(sets.wordProblems.subtraction.size() == 14);
    // The loaded story still has the word firstNum in it, and no number in its place.
    CHECK(sets.wordProblems.addition[0][0] == "Frances the frog ate firstNum flies for lunch");
    CHECK(sets.wordProblemsAddition.num1000 == std::vector{7, 8, 9});
}

TEST_CASE("pictures are named by the voice of their thing") {
    const LevelDetails details = loadLevelDetails(kContent);
    CHECK(details.voiceOf("sixCookies") == "cookies");
    CHECK(details.voiceOf("sameFishCard") == "fish");
    CHECK(details.voiceOf("oneDuckCard") == "duck");
    // Here the voice has the same name as the picture.
    CHECK(details.voiceOf("twentyOne") == "twentyOne");
}

TEST_CASE("a mistake in the shared tables is told with its file, line and reason") {
    // `text` becomes the whole of `file`, and `mistake` is the full message, with its place, that
    // must come first.
    struct Case {
        std::string file, text, mistake;
    };
    for (const Case& one : {
             Case{"stories.txt", "add 10\n  firstNum and firstNum.\n  a\n  b\n",
                  "shared/stories.txt:1: must tell firstNum and secondNum once each"},
             Case{"grounds.txt",
                  "ground hill 840x240\n  path\n    0,300 100,300\n  walk\n    stops 9 5\n",
                  "shared/grounds.txt:4: needs its stops from left to right and the star "
                  "behind them"},
             Case{"grounds.txt", "walk Bella\n  stops 5 9\n  star 12\n  moves hopp\n",
                  "shared/grounds.txt:1: there is no motion \"hopp\""},
             Case{"grounds.txt", "walk Bella\n  stops 5 9\n  star 12\n  time 100000\n",
                  "shared/grounds.txt:1: takes 0.1 to 10 seconds from stop to stop"},
             Case{"grounds.txt", "ground hill 840x0\n",
                  "shared/grounds.txt:1: expected \"ground NAME 840x240\" or a walk"},
             Case{"finds.txt", "finds wood\n  egg 30x36\n    trail leafs\n",
                  "shared/finds.txt:3: there is no trail \"leafs\""},
             Case{"finds.txt", "finds wood\n  egg 30x36\n    moves hop 5\n",
                  "shared/finds.txt:3: there is no move \"hop\""},
             Case{"finds.txt", "finds wood\n  egg 30x36\n    becomes chick 56\n",
                  "shared/finds.txt:3: say the picture's size, such as 30x36"},
             Case{"voices.txt", "duck twoDucks\ngoose twoDucks\n",
                  "shared/voices.txt:2: \"twoDucks\" has two voices"},
             Case{"voices.txt", "# duck\n", "shared/voices.txt: names no pictures"},
             Case{"voices.txt", "duck\n",
                  "shared/voices.txt:1: which pictures does \"duck\" name?"},
             Case{"voices.txt", "duck\n  twoDucks\n   oneDuck\n",
                  "shared/voices.txt:3: \"oneDuck\" is not indented like line 2"},
             Case{"voices.txt", "duck twoDucks\n goose twoGeese\n",
                  "shared/voices.txt:2: \"goose\" is not indented like line 1"},
             Case{"grounds.txt", "walk Bella\n  stops 5 9\n   star 12\n",
                  "shared/grounds.txt:3: \"star\" is not indented like line 2"},
             Case{"layouts.txt", "1 step 60 size 0.82\n 2 step 60 size 0.82\n",
                  "shared/layouts.txt:2: \"2\" is not indented like line 1"},
             Case{"pictures.txt", "pictureSet fish\n firstColorSet red\n",
                  "shared/pictures.txt:2: \"firstColorSet\" is not indented like line 1"},
             Case{"pictures.txt", "pictureColors\n  red cat\n\t  blue fish\n",
                  "shared/pictures.txt:3: \"blue\" is not indented like line 2"},
             Case{"pictures.txt", "pictureColors\n  red cat\n   blue fish\n",
                  "shared/pictures.txt:3: \"blue\" is not indented like line 2"},
             Case{"pictures.txt", "whichSameSets\n  sameFish -\n   sameSnail -\n",
                  "shared/pictures.txt:3: \"sameSnail\" is not indented like line 2"},
             Case{"pictures.txt", "sequenceImageList\n  corn 9x9\n   leaf 9x9\n",
                  "shared/pictures.txt:3: \"leaf\" is not indented like line 2"},
             Case{"pictures.txt", "additionSentences\n  one two\n   three four\n",
                  "shared/pictures.txt:3: \"three\" is not indented like line 2"},
             Case{"layouts.txt", "1 step 60 size 0.82\n",
                  "shared/layouts.txt: needs the layouts of 1 to 20 pictures"},
             Case{"pictures.txt", "howManyFishList fish\n",
                  "shared/pictures.txt:1: there is no set \"howManyFishList\""},
         }) {
        // A new folder for each case keeps one broken file from spoiling the next case. All the
        // shared files are copied, so that the one written below is what differs from the real
        // content.
        const test::TemporaryFolder folder;
        std::filesystem::copy(kContent / "shared", folder.path() / "shared");
        // The unnamed stream empties the copied file, writes the text and closes it at the end of
        // this statement, so the loader finds it complete.
        std::ofstream(folder.path() / "shared" / one.file) << one.text;
        try {
            loadLevelDetails(folder.path());
            // FAIL_CHECK notes the failure without leaving the test, so the cases after it still
            // run.
            FAIL_CHECK("no mistake found: " << one.mistake);
        } catch (const ContentError& error) {
            // One wrong line can lead to further mistakes, so the first alone is compared.
            CHECK(error.mistakes().front() == one.mistake);
        }
    }
}

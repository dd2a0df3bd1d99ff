/*
 * Tests the game notation in two ways. The first three cases read lines with the looks of the real
 * content folder, so a change to shared/games.txt can break them as well as a change to the code.
 * The last case writes small tables of its own into a temporary folder and compares the first
 * mistake that loading them reports.
 */
#include "content/notation/game_notation.h"

#include <doctest/doctest.h>

#include <fstream>

#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;

namespace {

// Builds a new notation for each call and demands one game without reasons, so a line with "twice"
// cannot be read through it. INFO names the line when a demand fails.
GameEntry read(std::string_view text, PackId pack = PackId::Second) {
    Mistakes mistakes;
    const GameNotation notation(test::source() / "content", pack, mistakes);
    std::vector<std::string> reasons;
    const auto games = notation.read(text, reasons);
    INFO(text);
    REQUIRE(reasons == std::vector<std::string>{});
    REQUIRE(games.size() == 1);
    return games.front();
}

}  // namespace

TEST_CASE("a game's line becomes the record that its game reads") {
    SUBCASE("an equation with one blank") {
        // The blank is the second term, so only choiceTwoBlank is set, and "/5" becomes the number
        // of choices.
        const GameEntry game = read("a-?=c 10-20 /5");
        CHECK(game.gameType == GameType::equation);
        CHECK(game.cards.startRange == 10);
        CHECK(game.cards.endRange == 20);
        CHECK(game.equations->sign == Sign::Minus);
        CHECK(game.equations->choiceTwoBlank);
        CHECK(!game.equations->choiceOneBlank);
        CHECK(!game.equations->answerBlank);
        CHECK(game.equations->numChoices == 5);
    }
    SUBCASE("three terms: this pack's sums begin at twice the record's lower bound") {
        // In this pack the lower bound is halved, 6 to 3, while the kindergarten pack keeps its 6.
        const GameEntry game = read("a+b+c=? 6-14 /4");
        CHECK(game.gameType == GameType::complexEquation);
        CHECK(game.cards.startRange == 3);
        CHECK(game.equations->answerBlank);
        CHECK(read("a+b+c=? 6-10 /4", PackId::Kindergarten).cards.startRange == 6);
    }
    SUBCASE("cards face down, equations and their answers") {
        // A layout's number is not its number of cards: the ten cards of "/10" lie in layout 14.
        const GameEntry game = read("memory sums=num 8-20 /10");
        CHECK(!game.matching->faceUp);
        CHECK(game.matching->layout == 14);
        CHECK(game.matching->symbol == std::nullopt);
        CHECK(game.matching->pairs == PairKind::NumbersToEquations);
    }
    SUBCASE("a row that counts down by twos") {
        // "gap6" gives the six places but not which is blank, so that is left to be drawn. "by2"
        // sets both the step and placeMatch.
        const GameEntry game = read("gap6 by2 down 40-100 /4");
        CHECK(game.sequence->numItems == NumberOrWord(6));
        CHECK(game.sequence->blankLocation.is(Drawn::Random));
        CHECK(game.sequence->falling);
        CHECK(game.sequence->skip == NumberOrWord(2));
        CHECK(game.sequence->placeMatch == NumberOrWord(2));
    }
    SUBCASE("a pattern with one picture doubled") {
        // The three letters of "AAB7" give the pattern's length, the repeated A makes it doubled,
        // and 7 is the place of the blank.
        const GameEntry game = read("next AAB7 /3");
        CHECK(game.cards.category == CardKind::Pictures);
        CHECK(game.sequence->patternLength == 3);
        CHECK(game.sequence->doubled);
        CHECK(game.sequence->blankLocation == NumberOrWord(7));
    }
    SUBCASE("10 more or less, beside other whole tens away") {
        // "±" leaves the sign absent, since either may be drawn, and its 10 becomes placeMatch.
        // Steps of ten within 1-9 in the kindergarten pack have a placeMatch of 0 instead.
        const GameEntry game = read("step±10 30-90 /4");
        CHECK(game.questions->kind == QuestionKind::WhichIs);
        CHECK(game.questions->sign == std::nullopt);
        CHECK(game.questions->placeMatch == 10);
        CHECK(read("step+10 1-9 /4", PackId::Kindergarten).questions->placeMatch == 0);
    }
    SUBCASE("a chart of tens and hundreds") {
        // The number before "&" is the step across and the one after it the step down.
        const GameEntry game = read("chart8 10&100 200-700 /4");
        CHECK(game.questions->rowSkip == 10);
        CHECK(game.questions->columnSkip == 100);
        CHECK(game.questions->imageCount == NumberOrWord(8));
    }
    SUBCASE("things of which some belong into the basket") {
        // The range after "in" bounds the numbers, here up to 99. At most 4 are right, which is
        // fewer than the 5 of "5-6".
        const GameEntry game = read("basketMore 5-6 in 10-99");
        CHECK(game.gameType == GameType::basketGreaterLessThan);
        CHECK(game.cards.numEndRange == 99);
        CHECK(game.cards.numCorrectMin == 2);
        CHECK(game.cards.numCorrectMax == 4);
    }
    SUBCASE("one open slot of an equation, and an equation built whole") {
        // Both this line and the next say "+2", yet the least number of slots depends on where the
        // blank stands: 3 for "a-?=c" and 5 for "a+b=?".
        CHECK(read("slots a-?=c 10-20 +2").puzzle->minSlotNum == 3);
        CHECK(read("slots a+b=? 10-20 +2").puzzle->minSlotNum == 5);
        CHECK(read("slots ?+?=? 5-8").puzzle->maxSlotNum == 0);
    }
    SUBCASE("several right cards") {
        CHECK(read("name3 shape 1-6 /6").questions->numAnswers == NumberOrWord(3));
    }
    SUBCASE("a list of shapes") {
        // The list has commas but no blanks, so it needs no quotes to stay one word.
        CHECK(read("slots shapes 1-4 /3 puzzle.number=1,3,4").puzzle->numbers ==
              std::vector{1, 3, 4});
    }
    SUBCASE("a taught number doesn't move the host") { CHECK(!read("find#2 stays").nextWaypoint); }
    // Looks are laid first and the line's fields after them, so 0.5 stands whatever scale the
    // table gives. The quotes keep the blanks inside the question from ending the word.
    SUBCASE("a setting of the line wins over the table of looks") {
        CHECK(read("count 1-5 /3 cards.scale=0.5 question.line1=\"How many ducks?\"").cards.scale ==
              0.5);
    }
    // Setting only the first line has to clear the second, or half of the usual question would
    // stay under the new one.
    SUBCASE("a question of its own has no line of the usual one") {
        const GameEntry game = read("memory sum=num 4-15 /8 question.line1=\"Find the twins!\"");
        CHECK(game.question.line1 == "Find the twins!");
        CHECK(game.question.line2 == "");
    }
}

TEST_CASE("what a line cannot mean is refused") {
    Mistakes mistakes;
    const GameNotation notation(test::source() / "content", PackId::Second, mistakes);
    // Each line has a slip of its own kind. In the second, "two" is taken as the kind, so "words"
    // has no meaning left; in the last, an equation is given a field of matching games.
    for (const char* line :
         {"a+b=c 1-5 /3", "a+b=? 1-5 two words /3", "a*b=? 1-5 /3", "grid 1-10 /7",
          "memory cat=dog 1-4 /4", "next 1-5 /3", "next ACB6 /3", "step 1-5 /3", "count3 1-9 /3",
          "name dog 1-4 /3", "touch", "odd one /3", "show num=num 1-5 /5", "pair /4", "find 3",
          "slots house 1-5 /3", "cards run 1-9", "a+b=? 1-5 /3 matching.layout=4"}) {
        // New for each line, so that a reason from an earlier one cannot satisfy the check.
        std::vector<std::string> reasons;
        CHECK_MESSAGE(notation.read(line, reasons).empty(), line);
        CHECK_MESSAGE(!reasons.empty(), line);
    }
}

TEST_CASE("of a slip, the first thing told is where it lies") {
    Mistakes mistakes;
    const GameNotation notation(test::source() / "content", PackId::Second, mistakes);
    // takeApart already stumbles over "dear" in the first line, yet the unknown game has to be
    // told before that. In the second, a lone "3" reads as the range 3 to 3 and so collides with
    // 1-5.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"say Hello, dear children!", "there is no game \"say\""},
        {"count 1-5 3", "\"3\" is a second range. Write cards like this: /4"},
        {"count 1-5 /3 question.line1=“How many ducks?”",
         "write texts in straight double quotes, such as \"Find the twins!\""},
        {"count 1-5 /3 question.line1=\"How many? cards.scale=0.5", "a text has no second quote"},
    };
    for (const auto& [line, slip] : cases) {
        std::vector<std::string> reasons;
        notation.read(line, reasons);
        // front() of an empty vector is undefined, so this has to stop the test first.
        REQUIRE(!reasons.empty());
        CHECK(reasons.front() == slip);
    }
}

TEST_CASE("a mistake in the table of looks is told with its line and word") {
    const test::TemporaryFolder folder;
    // An ofstream creates a file but not its folder.
    std::filesystem::create_directory(folder.path() / "shared");
    // Pairs a table with the mistake expected after the file's name; "" means that it loads
    // without one.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"any grayBGY=112\nkindergarten odd look|kind /3 cards.scale=0.9\n", ""},
        {"gap AB6|AAB7 5-places 3-digits sequence.itemsScale=1\n", ""},
        {"# any grayBGY=112\n", ": has no looks"},
        {"any\n", ":1: sets nothing"},
        {"matching nmu=num cards.scale=1\n", ":1: no game has the word \"nmu=num\""},
        {"name|ood cards.scale=1\n", ":1: no game has the word \"ood\""},
        {"steps cards.scale=1\n", ":1: no game has the word \"steps\""},
        {"step+10|count5 cards.scale=1\n", ""},
        {"kindergarden cards.scale=1\n", ":1: no game has the word \"kindergarden\""},
        {"odd stays cards.scale=1\n", ":1: no game has the word \"stays\""},
        {"any cards.scal=1\n", ":1: no game has a field \"cards.scal\""},
        {"any cards.scale=0\n", ":1: cards.scale is at least 0.2, not \"0\""},
        {"any grayBGY=112\n  any cards.scale=1\n", ":2: \"any\" is not indented like line 1"},
    };
    for (const auto& [text, mistake] : cases) {
        // The stream is a temporary that closes at the end of this statement, so the whole table
        // is on disk before the notation reads it. Opening it again drops the table of the case
        // before.
        std::ofstream(folder.path() / "shared/games.txt") << text;
        Mistakes mistakes;
        const GameNotation notation(folder.path(), PackId::Second, mistakes);
        INFO(text);
        CHECK((mistakes.any() ? mistakes.found().front() : "") ==
              (mistake.empty() ? "" : "shared/games.txt" + mistake));
    }
}

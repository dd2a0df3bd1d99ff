/*
 * Turns the parts of one written game, such as "count 1-5 /3", into the options of a GameEntry.
 * makeGame() sets what does not depend on the code, takes the code either as an equation or as the
 * longest matching name in the codes table, checks which parts it needs and takes, and calls its
 * function. These functions share a Maker, whose references lead to the parts, the game and the
 * list of reasons. They run only if that list is empty, so a part that the table demands is there
 * when they read it. Reasons they add themselves may leave the game partly filled.
 */
#include "content/game_codes.h"

#include <algorithm>
#include <array>

#include "content/content_file.h"
#include "rules/traits.h"

namespace ravoz {

namespace {

// Wrong answers lie near the right one, a little further off among large numbers.
int answerRange(const GameParts& parts) {
    // The bounds belong to the lower step: up to 100 gives 5, 101 gives 10. Up to 10 the number of
    // cards decides, so /4 gives 4, no count gives 3, and /1 still gives 2.
    if (parts.high() > 100) return 10;
    if (parts.high() > 10) return 5;
    return std::max(parts.count.value_or(3), 2);
}

// ---- What each code makes of its parts

struct Maker {
    // References, so a Maker may not outlive the makeGame() call. makeGame() builds it before it
    // splits the code, and the functions still see the short code and the suffix.
    const GameParts& parts;
    GameEntry& game;
    Reasons& reasons;
    PackId pack;

    // Only notes the reason. It returns nothing, so that "return make.wrong(...)" can leave a
    // function in one statement; a call without return goes on and may find more.
    void wrong(std::string reason) const { reasons.push_back(std::move(reason)); }
    // 0 stands for a missing count. Where the table says N, checkParts() has already refused that.
    int count() const { return parts.count.value_or(0); }

    QuestionsOptions& question(std::string type1, std::string type2 = "random") const {
        game.gameType = "question";
        // emplace() throws away earlier question options, so a game's own settings have to come
        // after this call, through the reference that it returns.
        QuestionsOptions& questions = game.questions.emplace();
        questions.questionType1 = std::move(type1);
        questions.questionType2 = std::move(type2);
        if (parts.count) questions.numChoices = *parts.count;
        return questions;
    }

    std::string sumOrDifference(std::string add, std::string subtract) const {
        const std::string sign = signWord(parts.suffix);
        if (sign == "+") return add;
        if (sign == "-") return subtract;
        if (sign != "random") wrong("write + or - or ± behind \"" + parts.code + "\"");
        return "random";
    }

    // The cards of a grid: in one row up to five, else in two.
    void grid() const {
        CountingOptions& counting = game.counting.emplace();
        const int rows = count() > 5 ? 2 : 1;
        if (count() % rows != 0) wrong("a grid of two rows needs an even number of cards");
        // rowNum takes the cards in one row and columnNum the number of rows: /5 gives 5 and 1, /8
        // gives 4 and 2, and /7 is refused because it cannot fill two equal rows.
        counting.rowNum = count() / rows;
        counting.columnNum = rows;
    }

    void slotRun(const std::string& order) const {
        QuestionsOptions& run = *game.questions;
        run.numAnswers = count();
        run.skip = parts.by.value_or(1);
        run.order = order;
    }
};

void matching(const Maker& make) {
    struct Pair {
        std::string_view name, category, symbol;
    };
    // Sums, differences and products share one category and are told apart by the symbol alone.
    // The rows of other categories all carry "+".
    static constexpr std::array pairs{Pair{"num=num", "numbersToNumbers", "+"},
                                      Pair{"num=group", "numbersToGroups", "+"},
                                      Pair{"group=group", "groupsToGroups", "+"},
                                      Pair{"num=dots", "numbersToDots", "+"},
                                      Pair{"dots=dots", "dotsToDots", "+"},
                                      Pair{"shape=shape", "shapeToShape", "+"},
                                      Pair{"shape=item", "shapeToShapeItem", "+"},
                                      Pair{"sitem=sitem", "shapeItemToShapeItem", "+"},
                                      Pair{"color=color", "colorToColor", "+"},
                                      Pair{"color=item", "colorToColorItem", "+"},
                                      Pair{"citem=citem", "colorItemToColorItem", "+"},
                                      Pair{"color=word", "colorToWord", "+"},
                                      Pair{"citem=word", "colorItemToWord", "+"},
                                      Pair{"pic=pic", "item", "+"},
                                      Pair{"sum=num", "numbersToEquations", "+"},
                                      Pair{"diff=num", "numbersToEquations", "-"},
                                      Pair{"sums=num", "numbersToEquations", "random"},
                                      Pair{"x=num", "numbersToEquations", "x"}};

    make.game.gameType = "matching";
    MatchingOptions& matching = make.game.matching.emplace();
    matching.mode = make.parts.code == "show" ? "showme" : "memory";
    const auto pair = std::ranges::find(pairs, make.parts.kind, &Pair::name);
    if (pair == pairs.end()) return make.wrong("there are no pairs \"" + make.parts.kind + "\"");
    make.game.cards.category = pair->category;
    matching.symbol = pair->symbol;
    switch (make.count()) {
        case 2: matching.layout = 0; break;
        case 4: matching.layout = 3; break;
        case 6: matching.layout = 5; break;
        case 8: matching.layout = 9; break;
        case 10: matching.layout = 14; break;
        default: make.wrong("pairs come on 4, 6, 8 or 10 cards");
    }
}

void equation(const Maker& make, const EquationForm& form) {
    GameEntry& game = make.game;
    EquationsOptions& equations = game.equations.emplace();
    // Blanks stand in the order of the terms, with the result last: a+b=? has three entries, and
    // only the last is set. slots() comes here too, where the count may be missing and numChoices
    // then becomes 0.
    equations.sign = form.sign;
    equations.numBlanks = form.numBlanks();
    equations.numChoices = make.count();
    equations.placeMatch = 0;
    equations.choiceOneBlank = form.blanks[0];
    equations.choiceTwoBlank = form.blanks[1];
    equations.answerBlank = form.blanks.back();
    if (make.parts.dotnum) game.cards.category = "numbersDots";
    if (form.blanks.size() == 3) {
        game.gameType = "equation";
    } else {
        // A fourth entry means a third term. Where the trait holds, the lower bound is halved and
        // rounded down, but not below 1: 11 becomes 5, and 1 stays 1.
        game.gameType = "complex equation";
        equations.choiceThreeBlank = form.blanks[2];
        // Some packs draw the sums from twice the lower bound on.
        if (cardTraits(make.pack).threeTermsFromTwiceStart)
            game.cards.startRange = std::max(1, game.cards.startRange / 2);
    }
}

void grid(const Maker& make) {
    make.game.gameType = "counting";
    make.grid();
    // Without a step it counts by 1 and placeMatch is 0; by5 sets both to 5.
    make.game.counting->skip = make.parts.by.value_or(1);
    make.game.counting->placeMatch = make.parts.by.value_or(0);
}

// "next5", "gap AB6": the last or any place of a row is blank.
void row(const Maker& make) {
    GameEntry& game = make.game;
    game.gameType = "sequence";
    SequenceOptions& sequence = game.sequence.emplace();
    // For numbers the length stands behind the code, as in next5. A pattern has it behind its
    // letters: AB6 gives the unit AB and the length 6, which replaces whatever stood behind the
    // code.
    std::string places = make.parts.suffix;
    if (!make.parts.kind.empty()) {
        const std::string& kind = make.parts.kind;
        const std::string unit =
            kind.substr(0, std::min(kind.find_first_of("0123456789"), kind.size()));
        places = kind.substr(unit.size());
        if (unit != "AB" && unit != "ABC" && unit != "AAB" && unit != "ABCD")
            make.wrong("there is no pattern \"" + unit + "\"");
        game.cards.category = "items";
        // Pictures have no numbers, so the range is cleared, and a written one is a mistake below.
        game.cards.startRange = game.cards.endRange = 0;
        sequence.patternLength = static_cast<int>(unit.size());
        if (unit == "AAB") sequence.skipPattern = "repeat";
        if (make.parts.range) make.wrong("a pattern of pictures takes no range");
    } else if (!make.parts.range) {
        make.wrong("a row of numbers needs a range, such as 1-10");
    }
    // An empty text is no whole number either, so a plain "next" ends here. Above, mistakes are
    // only collected, so an unknown pattern and a missing length can be told together.
    const auto numItems = wholeNumber(places);
    if (!numItems || *numItems < 3)
        return make.wrong("say how many places the row has: next5, gap AB6");
    sequence.numItems = *numItems;
    // Places count from 1, so the last one is numItems. For "gap" blankLocation keeps its default.
    if (make.parts.code == "next") sequence.blankLocation = *numItems;
    sequence.numChoices = make.count();
    sequence.skip = make.parts.by.value_or(1);
    sequence.placeMatch = make.parts.by.value_or(0);
    if (make.parts.grow) sequence.skipPattern = "+";
    if (make.parts.down) sequence.order = "descending";
}

void count(const Maker& make) {
    QuestionsOptions& questions = make.question("How many");
    if (make.parts.suffix.empty()) return;
    // count5 shows groups of 5 and sets skip to 5; a plain "count" has left already and keeps the
    // default.
    const auto group = wholeNumber(make.parts.suffix);
    if (!group || (*group != 2 && *group != 5 && *group != 10))
        return make.wrong("things come singly or in groups of 2, 5 or 10");
    questions.skip = *group;
}

void sort(const Maker& make) {
    QuestionsOptions& questions = make.question("How many are");
    questions.showYellow = false;
    questions.showGreen = true;
}

void apples(const Maker& make) {
    make.question("How many apples", make.sumOrDifference("add", "subtract"));
}

void fruit(const Maker& make) { make.question("Which one has"); }

// "name shape", "name2 sitem".
void name(const Maker& make) {
    QuestionsOptions& questions = make.question("Which one is a");
    if (make.parts.suffix == "2") questions.numAnswers = 2;
    const std::string& kind = make.parts.kind;
    if (kind == "shape" || kind == "color")
        make.game.cards.category = kind;
    else if (kind == "sitem")
        make.game.cards.category = "shapeItem";
    else if (kind == "citem")
        make.game.cards.category = "colorItem";
    else if (kind != "number")
        make.wrong("name what? shape, sitem, color, citem or number");
}

void same(const Maker& make) { make.question("Which one is the same"); }

void odd(const Maker& make) {
    if (make.parts.kind != "look" && make.parts.kind != "kind")
        make.wrong("say \"odd look\" or \"odd kind\"");
    make.question("Which one is different",
                  make.parts.kind == "look" ? "hidden object" : "category");
}

void first(const Maker& make) { make.question("Which number is", "FirstLast"); }
void most(const Maker& make) {
    make.question("Which number is", "MostLeast");
    make.game.cards.category = "groups";
}
void great(const Maker& make) { make.question("Which number is", "GreaterLess"); }
void big(const Maker& make) { make.question("Which number is", "BiggerSmaller"); }
void size(const Maker& make) { make.question("Which item is", "BiggerSmaller"); }

// "step+1", "step±10".
void step(const Maker& make) {
    const std::string& suffix = make.parts.suffix;
    // Cut at the first digit and not behind the first character, as ± takes two bytes in UTF-8:
    // step±10 gives "±" and "10".
    const auto digits = std::min(suffix.find_first_of("0123456789"), suffix.size());
    const std::string sign = signWord(suffix.substr(0, digits));
    const auto skip = wholeNumber(suffix.substr(digits));
    if (!skip || *skip < 1 || (sign != "+" && sign != "-" && sign != "random"))
        return make.wrong("say how many more or less: step+1, step-10 or step±10");
    QuestionsOptions& questions = make.question("Which is", sign == "+"   ? "more than"
                                                            : sign == "-" ? "less than"
                                                                          : "random");
    // For placeMatch, 100 has to be tested before 10, since whole hundreds are whole tens as well:
    // a skip of 200 gives 100, 30 gives 10, and 5 gives 0.
    questions.skip = *skip;
    // Beside 10 more stand other whole tens away.
    questions.placeMatch = *skip % 100 == 0 ? 100 : *skip % 10 == 0 ? 10 : 0;
}

void compare(const Maker& make) {
    // No count can be written for this code, as the table gives it R alone, so the fixed 3
    // overrides nothing. compare2 asks for "no equal".
    make.question("Greater Less Equal", make.parts.suffix == "2" ? "no equal" : "random")
        .numChoices = 3;
}

void sign(const Maker& make) { make.question("Which sign is missing").numChoices = 2; }

// "chart8 11-90", "chart8 10&100 200-700".
void chart(const Maker& make) {
    QuestionsOptions& questions = make.question("Which number is missing");
    const auto cells = wholeNumber(make.parts.suffix);
    if (!cells || *cells < 4 || *cells % 2)
        return make.wrong("a chart has two rows: chart6, chart8, chart10");
    questions.imageCount = *cells;
    if (make.parts.steps) {
        questions.rowSkip = make.parts.steps->low;
        questions.columnSkip = make.parts.steps->high;
    }
}

void judge(const Maker& make) {
    QuestionsOptions& questions =
        make.question("TrueOrFalse", make.parts.code == "true" ? "oneEquation" : "twoEquations");
    questions.symbol = signWord(make.parts.suffix);
    questions.numChoices = 2;
    // The size is tested too because contains() looks for a run of characters: an empty text or
    // "+-" would also be found in "+-x".
    if (questions.symbol != "random" &&
        (questions.symbol.size() != 1 || !std::string("+-x").contains(questions.symbol)))
        make.wrong("write + or - or ± or × behind \"" + make.parts.code + "\"");
}

void sentence(const Maker& make) {
    make.question("Which sentence", make.sumOrDifference("addition", "subtraction"));
}

void sumcard(const Maker& make) { make.question("Which addition sentence"); }

void story(const Maker& make) {
    make.question("Word problem", make.sumOrDifference("addition", "subtraction"));
}

void storysign(const Maker& make) {
    make.question("Word problem").numChoices = 2;
    make.game.cards.category = "operations";
}

// "pair 6-10", "pair=10", "trio 7-9".
void parts(const Maker& make) {
    QuestionsOptions& questions = make.question("Which 2 numbers add up to");
    questions.numAnswers = make.parts.code == "trio" ? 3 : 2;
    // Two ways to write it. "pair 6-10" has no suffix and leaves the sum open within the range,
    // with "random" as the second question text. "pair=10" has the suffix "=10", which puts the
    // sum into that text and sets the range to 1 to 10. A range beside a fixed sum is refused.
    if (make.parts.suffix.empty()) {
        if (!make.parts.range) make.wrong("say which sums may be asked, such as 6-10");
        return;
    }
    const auto target = wholeNumber(std::string_view(make.parts.suffix).substr(1));
    if (make.parts.suffix[0] != '=' || !target || make.parts.range)
        return make.wrong("write \"pair=10\" or \"pair 6-10\"");
    questions.questionType2 = std::to_string(*target);
    make.game.cards.startRange = 1;
    make.game.cards.endRange = *target;
}

void even(const Maker& make) {
    make.question("Which one is");
    if (make.parts.rnd) make.game.cards.category = "random";
}

void pick(const Maker& make) {
    make.question(make.parts.code == "pickeven" ? "PickEvenOdd" : "AllGreaterLessThan");
    // This lays out the cards only; the game type stays "question", unlike in the function grid().
    make.grid();
}

void touch(const Maker& make) { make.game.gameType = "touchCounting"; }
void basket(const Maker& make) { make.game.gameType = "basket"; }

void bubbles(const Maker& make) {
    make.game.gameType = "bubbleCounting";
    // Both ends get the count, so /5 makes the group range 5 to 5.
    make.game.cards.groupStartRange = make.game.cards.groupEndRange = make.count();
}

// "basketEven 4-5 in 1-20": 4 or 5 things with numbers from 1 to 20.
void ruleBasket(const Maker& make) {
    make.game.questions.emplace();  // may fix the rule: even or odd, greater or less
    make.game.gameType =
        make.parts.code == "basketEven" ? "basketEvenOdd" : "basketGreaterLessThan";
    if (!make.parts.in) return make.wrong("say the numbers on the things: \"in 1-20\"");
    CardOptions& cards = make.game.cards;
    cards.numStartRange = make.parts.in->low;
    cards.numEndRange = make.parts.in->high;
    // With "basketMore 4-5 in 1-20" numCorrectMax becomes 3, one below the smaller count. A range
    // from 1 would give 0 and is lifted to 1, so that it does not fall below numCorrectMin.
    if (make.parts.code == "basketMore") {  // some things stay outside
        cards.numCorrectMin = 1;
        cards.numCorrectMax = std::max(1, cards.startRange - 1);
    }
}

void find(const Maker& make) {
    make.game.gameType = "touchTheNumber";
    // find#5 leaves the suffix "#5", of which "5" is the row. It goes into both ends of the range,
    // which an author can't write for this code: its entry in the table is empty.
    const auto row = make.parts.suffix.starts_with('#') ? wholeNumber(make.parts.suffix.substr(1))
                                                        : std::nullopt;
    if (!row) return make.wrong("say which row of the plan to play: find#5");
    make.game.cards.startRange = make.game.cards.endRange = *row;
}

// "puzzle 1-5", "puzzle shape".
void puzzle(const Maker& make) {
    make.game.gameType = "puzzle";
    PuzzleOptions& puzzle = make.game.puzzle.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    const std::string& kind = make.parts.kind;
    // A range alone means a number puzzle and keeps the default imageSet. With neither range nor
    // kind, the empty kind falls through to the mistake at the end.
    if (kind.empty() && make.parts.range) return;
    puzzle.imageSet = "Objects";
    if (kind == "shape")
        puzzle.typeSet = "Shapes";
    else if (kind == "color")
        puzzle.typeSet = "Color";
    else if (kind != "object")
        make.wrong("a puzzle shows a number (puzzle 1-5), an object, a color or a shape");
}

// Pieces for slots: "slots digits 20-60 +2", "slots order 1-10 /4", "slots a+?=c 5-10 +2".
void slots(const Maker& make) {
    GameEntry& game = make.game;
    const std::string& kind = make.parts.kind;
    game.gameType = "puzzleSlots";
    PuzzleOptions& puzzle = game.puzzle.emplace();
    QuestionsOptions& questions = game.questions.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    puzzle.incorrectChoices = make.parts.extra.value_or(0);
    if (const auto form = EquationForm::from(kind)) {
        if (form->blanks.size() != 3) return make.wrong("an equation in slots has two terms");
        puzzle.imageSet = "CardsEquation";
        // equation() writes a game type of its own, so the one for slots has to be set again
        // afterwards. One blank fixes the slot: a+?=c has it at i = 1, thus slot 3, and a blank
        // result gives slot 5.
        equation(make, *form);
        game.gameType = "puzzleSlots";
        // The slots are a, sign, b, =, c; with no number shown every one of them is filled.
        if (form->numBlanks() == 1)
            for (int i = 0; i < 3; ++i)
                if (form->blanks[i]) puzzle.minSlotNum = puzzle.maxSlotNum = 2 * i + 1;
        if (form->numBlanks() == 2) make.wrong("one blank or all of them");
        return;
    }
    if (kind == "digits") {
        puzzle.imageSet = "Num";
        return;
    }
    // The table only allows a count here, as equations and digits do without one. The kinds below
    // can't, so it is asked for now, before slotRun() would read it as 0.
    if (!make.parts.count) return make.wrong("say how many slots there are, such as /4");
    // Sets skip and order for all kinds below; "order" then overwrites them, so this call has to
    // stay before the branches.
    make.slotRun("ascending");
    if (kind == "shapes") {
        puzzle.imageSet = "Shapes";
    } else if (kind == "order") {
        puzzle.imageSet = "CardsPutInOrder";
        questions.skip = NumberOrWord("none");  // another step for every number
        if (make.parts.down) questions.order = "descending";
    } else if (kind == "next" || kind == "gap") {
        puzzle.imageSet = "Cards";
        // With /4, "next" gives the slots 4 to 4 and "gap" gives 1 to 4.
        puzzle.minSlotNum = kind == "next" ? make.count() : 1;
        puzzle.maxSlotNum = make.count();
        questions.questionType1 = kind == "next" ? "What comes next?" : "What's missing?";
    } else if (kind != "run") {
        make.wrong("there are no slots for \"" + kind + "\"");
    }
}

// Number cards for slots: "cards run by10 10-100 /6", "cards order 1-20 /5", "cards a+b=c 8-18 +1".
void cardSlots(const Maker& make) {
    GameEntry& game = make.game;
    game.gameType = "cardSlots";
    QuestionsOptions& questions = game.questions.emplace();
    questions.numExtraChoices = make.parts.extra.value_or(0);
    if (const auto form = EquationForm::from(make.parts.kind)) {
        // Three entries are two terms and a result. None may be blank, as the whole equation is
        // laid from cards.
        if (form->blanks.size() != 3 || form->numBlanks() != 0)
            make.wrong("cards build a whole equation: cards a+b=c");
        questions.isEquation = true;
        questions.sign = form->sign;
        return;
    }
    if (!make.parts.count) return make.wrong("say how many slots there are, such as /4");
    // One number for both ends: /6 means exactly six slots.
    questions.minSlotsNum = questions.maxSlotsNum = make.count();
    questions.skip = make.parts.by.value_or(1);
    questions.ascending = !make.parts.down;
    questions.randomOrder = make.parts.kind == "order";
    // Without a step placeMatch keeps its default, while skip above falls back to 1.
    if (make.parts.by) questions.placeMatch = *make.parts.by;
    if (make.parts.kind != "order" && make.parts.kind != "run")
        make.wrong("cards for what? run, order or an equation");
}

// A code, what makes its games, and the parts that it takes: r range, n cards ("/4"), + extra
// pieces, b "by5", d "down", g "grow", w "dotnum" or "rnd", i "in 1-20", k a kind, s "10&100".
// A capital letter: it needs them.
struct Code {
    std::string_view name;
    void (*make)(const Maker&);
    std::string_view takes;
};

// The order of the rows has no effect, as makeGame() takes the longest name that fits. Where codes
// share a function, such as pair and trio, it tells them apart by parts.code.
constexpr std::array codes{
    Code{"show", matching, "RNK"},
    Code{"memory", matching, "RNK"},
    Code{"grid", grid, "RNb"},
    Code{"next", row, "rNbdgk"},
    Code{"gap", row, "rNbdgk"},
    Code{"count", count, "RN"},
    Code{"sort", sort, "RN"},
    Code{"apples", apples, "RN"},
    Code{"fruit", fruit, "RN"},
    Code{"name", name, "RNK"},
    Code{"same", same, "N"},
    Code{"odd", odd, "NK"},
    Code{"first", first, "RN"},
    Code{"most", most, "RN"},
    Code{"great", great, "RN"},
    Code{"big", big, "RN"},
    Code{"size", size, "N"},
    Code{"step", step, "RN"},
    Code{"compare", compare, "R"},
    Code{"sign", sign, "R"},
    Code{"chart", chart, "RNs"},
    Code{"true", judge, "R"},
    Code{"balance", judge, "R"},
    Code{"sentence", sentence, "RN"},
    Code{"sumcard", sumcard, "N"},
    Code{"story", story, "RN"},
    Code{"storysign", storysign, "R"},
    Code{"pair", parts, "rN"},
    Code{"trio", parts, "rN"},
    Code{"even", even, "RNw"},
    Code{"pickeven", pick, "RN"},
    Code{"pickside", pick, "RN"},
    Code{"touch", touch, "R"},
    Code{"basket", basket, "R"},
    Code{"basketEven", ruleBasket, "RI"},
    Code{"basketMore", ruleBasket, "RI"},
    Code{"bubbles", bubbles, "RN"},
    Code{"find", find, ""},
    Code{"puzzle", puzzle, "rk"},
    Code{"slots", slots, "Rn+dK"},
    Code{"cards", cardSlots, "Rn+bdK"},
};
// Equations have no row in the table, as their code is the formula itself. They need a range and a
// count and may take dotnum or rnd.
constexpr std::string_view kEquationTakes = "RNw";

struct PartName {
    char letter;
    std::string_view name;
    bool (*given)(const GameParts&);
};
constexpr std::array partNames{
    PartName{'r', "a range, such as 1-10", [](const GameParts& p) { return p.range.has_value(); }},
    PartName{'n', "a number of cards, such as /4",
             [](const GameParts& p) { return p.count.has_value(); }},
    PartName{'+', "extra pieces, such as +2",
             [](const GameParts& p) { return p.extra.has_value(); }},
    PartName{'b', "a step, such as by5", [](const GameParts& p) { return p.by.has_value(); }},
    PartName{'d', "\"down\"", [](const GameParts& p) { return p.down; }},
    PartName{'g', "\"grow\"", [](const GameParts& p) { return p.grow; }},
    PartName{'w', "\"dotnum\" or \"rnd\"", [](const GameParts& p) { return p.dotnum || p.rnd; }},
    PartName{'i', "the numbers on its things, such as in 1-20",
             [](const GameParts& p) { return p.in.has_value(); }},
    PartName{'k', "a kind", [](const GameParts& p) { return !p.kind.empty(); }},
    PartName{'s', "steps across and down, such as 10&100",
             [](const GameParts& p) { return p.steps.has_value(); }},
};

void checkParts(const GameParts& parts, std::string_view takes, Reasons& reasons) {
    for (const PartName& part : partNames) {
        const char capital = part.letter == '+' ? '+' : static_cast<char>(part.letter - 'a' + 'A');
        // "+" has no capital letter, so extra pieces can be allowed but not demanded.
        const bool needed = part.letter != '+' && takes.contains(capital);
        const bool given = part.given(parts);
        if (needed && !given) reasons.push_back("it needs " + std::string(part.name));
        // The article is cut for this sentence: "a range, such as 1-10" becomes "it takes no
        // range, such as 1-10".
        if (given && !needed && !takes.contains(part.letter))
            reasons.push_back("it takes no " +
                              std::string(part.name).substr(part.name.starts_with("a ") ? 2 : 0));
    }
}

}  // namespace

void makeGame(GameParts& parts, PackId pack, GameEntry& game, Reasons& reasons) {
    game.nextWaypoint = !parts.stays;
    if (parts.range) {
        game.cards.startRange = parts.range->low;
        game.cards.endRange = parts.range->high;
    }
    game.cards.answerRange = answerRange(parts);

    const Maker make{parts, game, reasons, pack};
    if (const auto form = EquationForm::from(parts.code)) {
        checkParts(parts, kEquationTakes, reasons);
        if (form->numBlanks() == 0)
            reasons.push_back("leave a term or the result blank, such as a+b=?");
        // Reasons from the caller also count: with one already in the list, nothing is made.
        if (reasons.empty()) equation(make, *form);
        return;
    }
    // The longest code with which the word begins: "storysign" is not a "story".
    const Code* code = nullptr;
    for (const Code& one : codes)
        if (parts.code.starts_with(one.name) && (!code || one.name.size() > code->name.size()))
            code = &one;
    if (!code) {
        // Replaces the reasons collected so far, so this is the only one told.
        reasons = {"there is no game \"" + parts.code + "\""};
        return;
    }
    // The suffix has to be cut while the code is still whole: next5 becomes "next" and "5". Both
    // changes stay in the caller's parts.
    parts.suffix = parts.code.substr(code->name.size());
    parts.code = code->name;
    checkParts(parts, code->takes, reasons);
    if (reasons.empty()) code->make(make);
}

}  // namespace ravoz

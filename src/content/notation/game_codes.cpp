/*
 * Turns the code of a game line, such as "next5", "pair=10" or an equation, into the options of a
 * GameEntry. makeGame first fills what the games share, then asks EquationForm about the code, and
 * only after that looks it up in a table of codes. A table row names the function that fills the
 * options and the parts its line may carry; checkParts holds the line against these, and the
 * function runs only while there are no reasons against it. isCode asks the same lookup about a
 * single word, and isKind tries a word by making whole games with it.
 */
#include "content/notation/game_codes.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "content/notation/maker.h"
#include "rules/calculation.h"
#include "rules/traits.h"

namespace ravoz {

namespace {

// Wrong answers lie near the right one, a little further off among large numbers.
int answerRange(const GameParts& parts) {
    // The largest number decides first, so the count of cards matters only up to 10: there /4
    // gives 4, no count gives 3, and /1 is raised to 2.
    if (parts.high() > 100) return 10;
    if (parts.high() > 10) return 5;
    return std::max(parts.count.value_or(3), 2);
}

// ---- What each code makes of its parts

void matching(const Maker& make) {
    make.game.gameType = GameType::matching;
    MatchingOptions& matching = make.game.matching.emplace();
    matching.faceUp = make.parts.code == "show";
    using Calculations = std::pair<std::string_view, Sign>;
    // These kinds are not words of PairKind. Each stands for pairs of numbers and equations with
    // one fixed sign, so "x=num" becomes NumbersToEquations with Times.
    static constexpr std::array calculations{
        Calculations{"sum=num", Sign::Plus}, Calculations{"diff=num", Sign::Minus},
        Calculations{"x=num", Sign::Times}, Calculations{"div=num", Sign::Divide}};
    const std::string& kind = make.parts.kind;
    if (const auto pairs = fromWord<PairKind>(kind)) {
        matching.pairs = *pairs;
    } else {
        const auto one = std::ranges::find(calculations, kind, &Calculations::first);
        if (one == calculations.end()) return make.wrong("there are no pairs \"" + kind + "\"");
        matching.pairs = PairKind::NumbersToEquations;
        matching.symbol = one->second;
    }
    // Each number of cards has its own layout, so "/6" gives layout 5. Any other number is
    // refused, as no layout here would fit it.
    switch (make.count()) {
        case 2: matching.layout = 0; break;
        case 4: matching.layout = 3; break;
        case 6: matching.layout = 5; break;
        case 8: matching.layout = 9; break;
        case 10: matching.layout = 14; break;
        default: make.wrong("pairs come on 4, 6, 8 or 10 cards");
    }
}

void grid(const Maker& make) {
    make.game.gameType = GameType::counting;
    // This has to come before the lines below, which write through `counting` and need it to be
    // there.
    make.grid();
    // Without a step the grid counts by 1 and placeMatch stays 0; "by5" sets both to 5.
    make.game.counting->skip = make.parts.by.value_or(1);
    make.game.counting->placeMatch = make.parts.by.value_or(0);
}

// "next5", "gap AB6": the last or any place of a row is blank.
void row(const Maker& make) {
    // The number of places comes from the suffix for a row of numbers and from the kind for a row
    // of pictures: "next5" has 5, while "gap AB6" splits into the unit "AB" and 6 places. A
    // complaint that does not return lets the checks after it add theirs, so one line can be told
    // several things at once.
    GameEntry& game = make.game;
    game.gameType = GameType::sequence;
    SequenceOptions& sequence = game.sequence.emplace();
    std::string places = make.parts.suffix;
    if (!make.parts.kind.empty()) {
        const std::string& kind = make.parts.kind;
        // The unit is all that stands before the first digit, or the whole kind if it has none;
        // then no text is left for the number of places.
        const std::string unit =
            kind.substr(0, std::min(kind.find_first_of("0123456789"), kind.size()));
        places = kind.substr(unit.size());
        if (unit != "AB" && unit != "ABC" && unit != "AAB" && unit != "ABCD")
            make.wrong("there is no pattern \"" + unit + "\"");
        game.cards.category = CardKind::Pictures;
        // Pictures are not drawn from a range of numbers, so both ends are set to 0, and a range
        // on the same line is refused below.
        game.cards.startRange = game.cards.endRange = 0;
        // The length counts letters and not different pictures: "AAB" has length 3, and `doubled`
        // tells it from "ABC", which has length 3 too.
        sequence.patternLength = static_cast<int>(unit.size());
        if (unit == "AAB") sequence.doubled = true;
        if (make.parts.range) make.wrong("a pattern of pictures takes no range");
    } else if (!make.parts.range) {
        make.wrong("a row of numbers needs a range, such as 1-10");
    }
    const auto numItems = smallNumber(places);
    if (!numItems || *numItems < 3)
        return make.wrong("say how many places the row has: next5, gap AB6");
    sequence.numItems = *numItems;
    // Places count from one here, so "next5" leaves place 5, the last, blank. For "gap" the field
    // keeps what the entry came with.
    if (make.parts.code == "next") sequence.blankLocation = *numItems;
    sequence.numChoices = make.count();
    sequence.skip = make.parts.by.value_or(1);
    sequence.placeMatch = make.parts.by.value_or(0);
    sequence.growing = make.parts.grow;
    sequence.falling = make.parts.down;
}

void count(const Maker& make) {
    QuestionsOptions& questions = make.question(QuestionKind::HowMany);
    // Without a suffix the things come singly and `skip` is left alone; "count5" sets it to 5. A
    // written 1 is refused, as single things are asked for by the bare code.
    if (make.parts.suffix.empty()) return;
    const auto group = smallNumber(make.parts.suffix);
    if (!group || (*group != 2 && *group != 5 && *group != 10))
        return make.wrong("things come singly or in groups of 2, 5 or 10");
    questions.skip = *group;
}

void sort(const Maker& make) {
    QuestionsOptions& questions = make.question(QuestionKind::HowManyAre);
    questions.showYellow = false;
    questions.showGreen = true;
}

void apples(const Maker& make) { make.sumOrDifference(QuestionKind::Apples); }

void fruit(const Maker& make) { make.question(QuestionKind::OneHas); }

// "name shape", "name2 sitem".
void name(const Maker& make) {
    QuestionsOptions& questions = make.question(QuestionKind::Named);
    // No suffix means one right card. A suffix that is no number becomes 0, so the test below
    // refuses it together with a written 0.
    const int right = make.parts.suffix.empty() ? 1 : smallNumber(make.parts.suffix).value_or(0);
    if (right < 1) make.wrong("say how many cards are right: name, name2, name3");
    // At least one card has to be wrong: "name3" can stand with /4 but not with /3.
    if (right >= make.count()) make.wrong("no card would be wrong");
    questions.numAnswers = right;
    const std::string& kind = make.parts.kind;
    // The kind picks the category of the cards; "number" is the one kind that leaves the category
    // as it was.
    if (kind == "shape")
        make.game.cards.category = CardKind::Shapes;
    else if (kind == "color")
        make.game.cards.category = CardKind::Colors;
    else if (kind == "sitem")
        make.game.cards.category = CardKind::ShapeItems;
    else if (kind == "citem")
        make.game.cards.category = CardKind::ColorItems;
    else if (kind != "number")
        make.wrong("name what? shape, sitem, color, citem or number");
}

void animal(const Maker& make) { make.question(QuestionKind::Animal); }

void same(const Maker& make) { make.question(QuestionKind::Same); }

void odd(const Maker& make) {
    if (make.parts.kind != "look" && make.parts.kind != "kind")
        make.wrong("say \"odd look\" or \"odd kind\"");
    make.question(make.parts.kind == "look" ? QuestionKind::DifferentHidden
                                            : QuestionKind::DifferentCategory);
}

using Pair = QuestionsOptions::Pair;
void first(const Maker& make) { make.question(QuestionKind::NumberIs).pair = Pair::FirstLast; }
void most(const Maker& make) {
    // Unlike its neighbours this code also changes the cards, to groups.
    make.question(QuestionKind::NumberIs).pair = Pair::MostLeast;
    make.game.cards.category = CardKind::Groups;
}
void great(const Maker& make) { make.question(QuestionKind::NumberIs).pair = Pair::GreaterLess; }
void big(const Maker& make) { make.question(QuestionKind::NumberIs).pair = Pair::BiggerSmaller; }
void size(const Maker& make) { make.question(QuestionKind::ItemIs); }

// "step+1", "step±10".
void step(const Maker& make) {
    const std::string& suffix = make.parts.suffix;
    // Everything before the first digit is the sign. It is cut there and not after one character
    // because "±" takes more than one byte in UTF-8. The cap at the size matters when there is no
    // digit: substr from npos would throw, while from the size it gives an empty text.
    const auto digits = std::min(suffix.find_first_of("0123456789"), suffix.size());
    QuestionsOptions& questions = make.question(QuestionKind::WhichIs);
    const bool signs = readPlusMinus(suffix.substr(0, digits), questions.sign);
    const auto skip = smallNumber(suffix.substr(digits));
    if (!skip || *skip < 1 || !signs)
        return make.wrong("say how many more or less: step+1, step-10 or step±10");
    questions.skip = *skip;
    // Beside 10 more stand other whole tens away.
    questions.placeMatch = *skip % 100 == 0 ? 100 : *skip % 10 == 0 ? 10 : 0;
}

void compare(const Maker& make) {
    if (!make.parts.suffix.empty() && make.parts.suffix != "2")
        make.wrong("write \"compare\" or \"compare2\"");
    // The table gives this code no number of cards, so the number of choices is fixed at 3 here.
    // "compare2" only turns `neverEqual` on.
    QuestionsOptions& questions = make.question(QuestionKind::Relation);
    questions.neverEqual = make.parts.suffix == "2";
    questions.numChoices = 3;
}

void sign(const Maker& make) { make.question(QuestionKind::SignMissing).numChoices = 2; }

// "chart8 11-90", "chart8 10&100 200-700".
void chart(const Maker& make) {
    QuestionsOptions& questions = make.question(QuestionKind::GridNumber);
    const auto cells = smallNumber(make.parts.suffix);
    // With two rows an odd number of cells cannot be shared out evenly, and below 4 a row would
    // have fewer than two: "chart8" makes two rows of four.
    if (!cells || *cells < 4 || *cells % 2)
        return make.wrong("a chart has two rows: chart6, chart8, chart10");
    questions.imageCount = *cells;
    if (make.parts.steps) {
        // Of "10&100" the first number becomes the step along a row's cells, `rowSkip`, and the
        // second `columnSkip`. Without such steps both keep their defaults.
        questions.rowSkip = make.parts.steps->low;
        questions.columnSkip = make.parts.steps->high;
    }
}

void judge(const Maker& make) {
    QuestionsOptions& questions = make.question(QuestionKind::TrueFalse);
    // "true" and "balance" share this function, and the bare code left by makeGame tells them
    // apart. The sign itself is the suffix, as in "true+".
    questions.twoSided = make.parts.code == "balance";
    questions.numChoices = 2;
    if (!readSign(make.parts.suffix, questions.sign))
        make.wrong("write + or - or ± or × or ÷ behind \"" + make.parts.code + "\"");
}

void sentence(const Maker& make) { make.sumOrDifference(QuestionKind::Sentence); }

void sumcard(const Maker& make) { make.question(QuestionKind::SentenceCard); }

void story(const Maker& make) { make.sumOrDifference(QuestionKind::Story); }

void storysign(const Maker& make) {
    make.question(QuestionKind::Story).numChoices = 2;
    make.game.cards.category = CardKind::Operations;
}

// "pair 6-10", "pair=10", "trio 7-9".
void parts(const Maker& make) {
    // The sums are written in one of two ways: a range, as in "pair 6-10", or a single sum, as in
    // "pair=10". This is why the table only allows a range and does not demand it; the check that
    // exactly one of them is there is made here.
    QuestionsOptions& questions = make.question(QuestionKind::Sum);
    questions.numAnswers = make.parts.code == "trio" ? 3 : 2;
    if (make.parts.suffix.empty()) {
        if (!make.parts.range) make.wrong("say which sums may be asked, such as 6-10");
        // Some packs ask for sums above twice the lower bound.
        if (questionTraits(make.pack).sumTarget == QuestionTraits::SumTarget::TwiceStart)
            make.game.cards.startRange = std::max(1, make.parts.low() / 2);
        return;
    }
    // The suffix is not empty here, so its first character can be cut off and looked at. "=10"
    // gives the total 10 and cards from 1 to 10.
    const auto target = smallNumber(std::string_view(make.parts.suffix).substr(1));
    if (make.parts.suffix[0] != '=' || !target || make.parts.range)
        return make.wrong("write \"pair=10\" or \"pair 6-10\"");
    questions.total = *target;
    make.game.cards.startRange = 1;
    make.game.cards.endRange = *target;
}

void even(const Maker& make) {
    make.question(QuestionKind::Parity);
    // A line with both words ends with dots, because the later line wins.
    if (make.parts.rnd) make.game.cards.category = CardKind::NumbersOrFruit;
    if (make.parts.dotnum) make.game.cards.category = CardKind::NumbersDots;
}

void pick(const Maker& make) {
    make.question(make.parts.code == "pickeven" ? QuestionKind::PickParity
                                                : QuestionKind::PickSide);
    make.grid();
}

// The letters behind a function tell which parts a line may have, by the letters of `partNames`: a
// capital means the part is needed, a small letter that it may be there, and no letter that it is
// refused. The x lets a suffix stand behind the code. For example, "RNb" demands a range and a
// number of cards and allows a step. A function may count on its capitals, as checkParts has run
// before it.
constexpr std::array codes{
    Code{"show", matching, "RNK"},     Code{"memory", matching, "RNK"},
    Code{"grid", grid, "RNb"},         Code{"next", row, "rNbdgkx"},
    Code{"gap", row, "rNbdgkx"},       Code{"count", count, "RNx"},
    Code{"sort", sort, "RN"},          Code{"apples", apples, "RNx"},
    Code{"fruit", fruit, "RN"},        Code{"name", name, "RNKx"},
    Code{"same", same, "N"},           Code{"odd", odd, "NK"},
    Code{"first", first, "RN"},        Code{"most", most, "RN"},
    Code{"great", great, "RN"},        Code{"big", big, "RN"},
    Code{"size", size, "N"},           Code{"step", step, "RNx"},
    Code{"compare", compare, "Rx"},    Code{"sign", sign, "R"},
    Code{"chart", chart, "RNsx"},      Code{"true", judge, "Rmx"},
    Code{"balance", judge, "Rx"},      Code{"sentence", sentence, "RNx"},
    Code{"sumcard", sumcard, "N"},     Code{"story", story, "RNx"},
    Code{"storysign", storysign, "R"}, Code{"pair", parts, "rNx"},
    Code{"trio", parts, "rNx"},        Code{"even", even, "RNw"},
    Code{"pickeven", pick, "RN"},      Code{"pickside", pick, "RN"},
    Code{"animal", animal, "rN"},
};
// Equations have no row in the table, so their letters stand here. The w lets through both
// "dotnum" and "rnd", and equation() then refuses "rnd" by itself.
constexpr std::string_view kEquationTakes = "RNmw";

// One part of a line: its small letter in the table, its name for messages and the test whether
// the line has it. The tests capture nothing, so they fit a plain function pointer and the list
// can be constexpr.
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
    PartName{'m', "\"regroup\" or \"plain\"",
             [](const GameParts& p) { return p.regroup != Regroup::Either; }},
    PartName{'w', "\"dotnum\" or \"rnd\"", [](const GameParts& p) { return p.dotnum || p.rnd; }},
    PartName{'i', "the numbers on its things, such as in 1-20",
             [](const GameParts& p) { return p.in.has_value(); }},
    PartName{'k', "a kind", [](const GameParts& p) { return !p.kind.empty(); }},
    PartName{'s', "steps across and down, such as 10&100",
             [](const GameParts& p) { return p.steps.has_value(); }},
};

void checkParts(const GameParts& parts, std::string_view takes, Reasons& reasons) {
    for (const PartName& part : partNames) {
        // The extra pieces have no capital, so they can be allowed but never demanded.
        const char capital = part.letter == '+' ? '+' : static_cast<char>(part.letter - 'a' + 'A');
        const bool needed = part.letter != '+' && takes.contains(capital);
        const bool given = part.given(parts);
        if (needed && !given) reasons.push_back("it needs " + std::string(part.name));
        if (!given || needed || takes.contains(part.letter)) continue;
        // The article is dropped to fit the sentence: "a step, such as by5" becomes "it takes no
        // step, such as by5".
        const std::string name(part.name.substr(part.name.starts_with("a ") ? 2 : 0));
        reasons.push_back(part.letter == 'k' ? "what does \"" + parts.kind + "\" mean?"
                                             : "it takes no " + name);
    }
}

// The longest code with which the word begins: "storysign" is not a "story".
const Code* codeOf(std::string_view word) {
    const Code* code = nullptr;
    for (const std::span<const Code> table : {std::span<const Code>(codes), miniGameCodes()})
        for (const Code& one : table)
            if (word.starts_with(one.name) && (!code || one.name.size() > code->name.size()))
                code = &one;
    // Only the longest match is judged, with no way back to a shorter one: "storysign2" is
    // refused, as "storysign" takes no suffix, and is not read as "story" with "sign2" behind it.
    return code && (word == code->name || code->takes.contains('x')) ? code : nullptr;
}

}  // namespace

bool isCode(std::string_view word) {
    if (EquationForm::from(word)) return true;
    const Code* code = codeOf(word);
    if (!code) return false;
    // Numbers and signs may stand behind a code, but no letters.
    const std::string_view suffix = word.substr(code->name.size());
    // Lookup alone would let "pairs" pass as "pair" with the suffix "s". The cast is needed
    // because "±" begins with a byte that may be negative as a char, which isalpha does not take.
    return suffix.empty() || !std::isalpha(static_cast<unsigned char>(suffix.front()));
}

bool isKind(std::string_view word) {
    // The word counts as a kind only if the whole line makes a game without complaint and the word
    // was really read as its kind, not as some other part. The game is thrown away.
    const auto takesIt = [word](const std::string& line) {
        Reasons reasons;
        GameParts parts = takeApart(line, reasons);
        GameEntry game;
        if (reasons.empty()) makeGame(parts, PackId::Second, game, reasons);
        return reasons.empty() && parts.kind == word;
    };
    // Codes differ in which numbers they need or refuse, so each is tried with four sets. "odd"
    // goes with " /4" alone, "name" needs " 1-10 /4", and a row of pictures refuses any range. One
    // code that accepts the word is enough.
    for (const std::span<const Code> table : {std::span<const Code>(codes), miniGameCodes()})
        for (const Code& code : table)
            for (const char* numbers : {"", " /4", " 1-10", " 1-10 /4"})
                if ((code.takes.contains('K') || code.takes.contains('k')) &&
                    takesIt(std::string(code.name) + numbers + " " + std::string(word)))
                    return true;
    return false;
}

void equation(const Maker& make, const EquationForm& form) {
    GameEntry& game = make.game;
    EquationsOptions& equations = game.equations.emplace();
    equations.sign = form.sign;
    equations.numChoices = make.count();
    equations.placeMatch = 0;
    // The blanks stand in the order of the terms, with the result last. Three of them mean two
    // terms and a result, so "a+b=?" blanks only the last; a longer form becomes a
    // complexEquation.
    equations.choiceOneBlank = form.blanks[0];
    equations.choiceTwoBlank = form.blanks[1];
    equations.answerBlank = form.blanks.back();
    if (make.parts.dotnum) game.cards.category = CardKind::NumbersDots;
    if (make.parts.rnd) make.wrong("it takes no \"rnd\"");
    if (form.blanks.size() == 3) {
        game.gameType = GameType::equation;
    } else {
        game.gameType = GameType::complexEquation;
        if (make.parts.regroup != Regroup::Either)
            make.wrong("with three terms it takes no \"regroup\" or \"plain\"");
        if (form.numBlanks() != 1 || !equations.answerBlank)
            make.wrong("with three terms only the result can be blank");
        // Some packs draw the sums from twice the lower bound on.
        if (cardTraits(make.pack).threeTermsFromTwiceStart)
            game.cards.startRange = std::max(1, game.cards.startRange / 2);
    }
}

void makeGame(GameParts& parts, PackId pack, GameEntry& game, Reasons& reasons) {
    // What the games share is filled before the code's own function runs, because some functions
    // change it again: a row of pictures clears the range and some sums halve its start. The
    // answer range is still taken from the line as written.
    game.nextWaypoint = !parts.stays;
    if (parts.range) {
        game.cards.startRange = parts.range->low;
        game.cards.endRange = parts.range->high;
    }
    game.cards.answerRange = answerRange(parts);
    game.cards.regroup = parts.regroup;

    const Maker make{parts, game, reasons, pack};
    if (const auto form = EquationForm::from(parts.code)) {
        checkParts(parts, kEquationTakes, reasons);
        if (form->numBlanks() == 0)
            reasons.push_back("leave a term or the result blank, such as a+b=?");
        if (reasons.empty()) equation(make, *form);
        return;
    }
    const Code* code = codeOf(parts.code);
    if (!code) {
        // The reasons are replaced and not added to: without a known code, nothing else said about
        // the line would help.
        reasons = {"there is no game \"" + parts.code + "\""};
        return;
    }
    // The suffix has to be cut before the code is shortened, or it would be lost: "step+10"
    // becomes "+10" and "step". Functions that serve two codes compare the bare name, and the
    // messages quote it.
    parts.suffix = parts.code.substr(code->name.size());
    parts.code = code->name;
    checkParts(parts, code->takes, reasons);
    if (reasons.empty()) code->make(make);
}

}  // namespace ravoz

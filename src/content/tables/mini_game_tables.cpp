/*
 * Reads the lists that the mini-games are played with from text files, first the shared file and
 * then a pack's own, whose lists replace the shared ones whole. Each list name leads to a function
 * that turns the indented rows into entries. For most lists, Settings sorts a row's words by the
 * names among them and keeps the first fault, which is then added to the mistakes with the row's
 * place, and reading goes on. The plan of numbers is checked after both files, because it depends
 * on two lists that may come from different ones.
 */
#include "content/tables/mini_game_tables.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <sstream>
#include <utility>

#include "content/tables/effect_names.h"
#include "content/tables/shared_tables.h"
#include "rules/minigames/puzzle_cuts.h"

namespace ravoz {

namespace {

// Still a limit: the hundredth word after such a name is told as a mistake.
constexpr std::size_t kAnyNumber = 99;
constexpr std::size_t kFigures = 21;   // slot games show 0 to 20
constexpr std::size_t kOutlined = 11;  // and have outlines of 0 to 10

// Both ends belong to the range.
struct Bounds {
    double low = 0, high = 0;
};
// kShare counts from the middle of a thing, so -0.5 and 0.5 are its edges.
constexpr Bounds kSide{10, 600}, kScale{0.2, 3}, kShift{-200, 200}, kShare{-0.5, 0.5};

// A stream writes 3 as "3" and 0.2 as "0.2", where std::to_string would put "3.000000" into the
// messages.
std::string text(double number) {
    std::ostringstream out;
    out << number;
    return out.str();
}

std::string inQuotes(std::string_view word) { return '"' + std::string(word) + '"'; }

// What may be said in a row, and how many words say it. "" has those before the first name.
struct SettingName {
    std::string_view name;
    // With 0 the name is a mere switch, asked for with has(), and a word after it is a mistake. A
    // 0 for "" means that the row must begin with a name.
    std::size_t most = 1;
};

// The words of a row, put in order by the names that stand among them: "160x212 slot 168x216 cuts
// 11 19" has "" = 160x212, "slot" = 168x216 and "cuts" = 11 19. Tells the first thing that is wrong
// with the row.
class Settings {
public:
    using Words = std::vector<std::string>;

    // The first of `names` must be "", since words go there until a name is met. `fault` belongs
    // to the caller and must outlive this object, while `names` is needed just during this
    // constructor.
    Settings(const Words& words, std::span<const SettingName> names, std::string& fault)
        : fault_(fault) {
        const SettingName* setting = names.data();
        for (const std::string& word : words) {
            const auto named = std::ranges::find(names, word, &SettingName::name);
            // The entry is made even for a name with no words after it, which is how has("mixed")
            // becomes true. A misspelt name counts as a plain word: in "Egg slto 168x216" the
            // first two words fill the two places of "", and so "168x216" is the one that is told.
            Words& given = given_[std::string((named == names.end() ? *setting : *named).name)];
            if (named != names.end())
                setting = &*named;
            else if (given.size() < setting->most)
                given.push_back(word);
            else
                wrong("what does " + inQuotes(word) + " mean?");
        }
    }

    // "" is no reason.
    void wrong(const std::string& reason) {
        // The first reason stays, as later ones are often caused by it. Callers can pass on the
        // answer of a check without looking at it, because an empty one changes nothing.
        if (fault_.empty()) fault_ = reason;
    }

    bool has(const std::string& name) const { return given_.contains(name); }
    // Unlike the map's own operator, this adds nothing for a name that is not there, which would
    // make has() true. The empty list is static so that the reference stays good.
    const Words& operator[](const std::string& name) const {
        static const Words none;
        const auto it = given_.find(name);
        return it == given_.end() ? none : it->second;
    }
    // Gives "" both where the name is missing and where it has too few words.
    std::string word(const std::string& name, std::size_t index = 0) const {
        const Words& words = (*this)[name];
        return index < words.size() ? words[index] : "";
    }
    // A word that the row must have.
    std::string needed(const std::string& name, std::string_view example) {
        // The row is read on with "" after this, and the caller learns of the mistake from the
        // fault alone.
        if (word(name).empty()) wrong("it needs " + inQuotes(example));
        return word(name);
    }
    // `otherwise` where nothing is said.
    double number(const std::string& name, double otherwise, Bounds bounds, std::size_t index = 0) {
        // Text that is no number and a number out of range get the same message: "teach 1e30"
        // gives "teach is 0 to 100, not "1e30"". The nameless numbers are the scales of the
        // "numbers" list, hence "a scale".
        const std::string given = word(name, index);
        if (given.empty()) return otherwise;
        const auto value = realNumber(given);
        if (value && *value >= bounds.low && *value <= bounds.high) return *value;
        wrong((name.empty() ? "a scale" : name) + " is " + text(bounds.low) + " to " +
              text(bounds.high) + ", not " + inQuotes(given));
        return otherwise;
    }
    int whole(const std::string& name, int otherwise, Bounds bounds, std::size_t index = 0) {
        // The bounds are checked before the cast below, so a number too big for an int never
        // reaches it. For 2.5 the fault is noted and 2 is returned.
        const double value = number(name, otherwise, bounds, index);
        if (value != int(value)) wrong(inQuotes(word(name, index)) + " is no whole number");
        return int(value);
    }
    // Both sides must be from 10 to 600. After a fault the size is an empty one.
    Size size(const std::string& name, std::size_t index = 0) {
        const std::string given = word(name, index);
        const auto size = pointFrom(given, 'x');
        const auto fits = [](double side) { return side >= kSide.low && side <= kSide.high; };
        if (size && fits(size->x) && fits(size->y)) return {size->x, size->y};
        wrong(given.empty() ? "it needs a size, such as 160x212"
                            : inQuotes(given) + " is no size from 10x10 to 600x600");
        return {};
    }
    // "3" or "3-5".
    Range range(const std::string& name) {
        const std::string given = word(name);
        // Without a dash, substr takes the whole word and the high end is the low one, so "3"
        // gives 3 to 3. "3-5" is split into 3 and 5, and "5-3" is refused because it runs
        // backwards.
        const auto dash = given.find('-');
        const auto low = wholeNumber(std::string_view(given).substr(0, dash));
        const auto high =
            dash == given.npos ? low : wholeNumber(std::string_view(given).substr(dash + 1));
        if (low && high && *low <= *high) return {*low, *high};
        wrong(name + " takes numbers such as 3 or 3-5, not " + inQuotes(given));
        return {};
    }

private:
    std::map<std::string, Words> given_;
    std::string& fault_;
};

// Rows are split into words at spaces, so a name of two words is written with an underscore:
// "watermelon_slices" becomes "watermelon slices".
std::string spaced(std::string text) {
    std::ranges::replace(text, '_', ' ');
    return text;
}

// What the row does not say stays as it is in `known`, which has every picture's first row.
PuzzleSet readPuzzle(const Settings::Words& words, bool isNumber,
                     std::map<std::string, PuzzleSet>& known, std::string& fault) {
    // The two words before the first name are the picture and its size.
    constexpr SettingName names[]{
        {"", 2},  {"slot"}, {"down"}, {"cuts", kAnyNumber}, {"hand"}, {"says", kAnyNumber},
        {"small"}};
    Settings given(words, names, fault);
    const std::string image = given.word("");
    const auto before = known.find(image);
    // Starts from a copy of the picture's first row, so "Egg says egg" takes its size, slot and
    // cuts from there and changes the voices alone.
    PuzzleSet set = before == known.end() ? PuzzleSet{.image = image} : before->second;
    if (before == known.end() && given[""].size() < 2)
        given.wrong(inQuotes(image) + " is new here, so it needs a size, such as 160x212");
    if (given[""].size() > 1) set.size = given.size("", 1);
    if (given.has("slot")) set.slot = given.size("slot");
    if (given.has("says")) set.voices = given["says"];
    // A row that names cuts replaces the known ones. Without this, they would be added to those
    // copied from the first row.
    if (given.has("cuts")) set.maskSet.clear();
    for (std::size_t i = 0; i < given["cuts"].size(); ++i)
        set.maskSet.push_back(given.whole("cuts", 0, {0, 99}, i));
    set.id = given.whole("hand", set.id, {0, 99});
    set.puzzleOffsetY = given.number("down", set.puzzleOffsetY, kShift);
    set.puzzleSlotsScale = given.number("small", set.puzzleSlotsScale, kScale);

    // Figures may do without cuts and voices, other pictures may not.
    if (!isNumber && set.maskSet.empty()) given.wrong("it needs \"cuts 19\"");
    if (!isNumber && set.voices.empty()) given.wrong("it needs \"says egg\"");
    if (!set.maskSet.empty() && set.slot.w <= 0) given.wrong("it needs \"slot 168x216\"");
    // Each cut is tried once now, so that one that does not fit the picture is told here with its
    // row and not met in play. The pieces are thrown away, so a fixed seed will do.
    Rng rng(0);
    for (std::size_t choice = 0; choice < set.maskSet.size(); ++choice)
        if (!cutPuzzle(set, isNumber, choice, rng))
            given.wrong("it cannot be cut like \"" + std::to_string(set.maskSet[choice]) +
                        "\" with \"hand " + std::to_string(set.id) + "\"");
    // try_emplace leaves an earlier row in place: a third row for a picture starts from the first
    // one, not from the second.
    known.try_emplace(image, set);
    return set;
}

// The order matters: "digit" and "square" must stay last, because kOfCounted takes the first
// eight. A new name for both kinds of list goes before them and raises that 8.
constexpr SettingName kOfThings[]{{"", 2},       {"one"},   {"many"}, {"number", 2}, {"ends", 3},
                                  {"sounds", 2}, {"kinds"}, {"says"}, {"digit"},     {"square", 0}};
constexpr std::span kOfCounted(kOfThings, 8);  // without those of the bubbles

// Works with either list of names above, as it asks for the first eight alone. The values in the
// braces are read from top to bottom, so with several faults in a row the upper one is told.
CountingItem counted(Settings& given) {
    CountingItem item{
        .id = given.word(""),
        .numColors = given.whole("kinds", 1, {1, 9}),
        .name = spaced(given.needed("one", "one apple")),
        .plural = spaced(given.needed("many", "many apples")),
        .size = given.size("", 1),
        .number = {given.number("number", 0, kShare), given.number("number", 0, kShare, 1)}};
    // Without "says", the voice has the same name as the written plural, with its spaces.
    item.pluralVO = given.has("says") ? given.needed("says", "says apples") : item.plural;
    // "ends balloon 400" is a motion and its milliseconds, from 0 to 10000, and a third word names
    // the trail.
    item.animation.id = given.needed("ends", "ends balloon 400");
    item.animation.duration = std::chrono::milliseconds(given.whole("ends", 0, {0, 10000}, 1));
    item.animation.particles = given.word("ends", 2);
    // These two run for every row, since wrong() drops the empty answer that means no fault.
    given.wrong(kMotions.faultOf(item.animation.id));
    given.wrong(kTrails.faultOf(item.animation.particles));
    item.animation.sound = given.word("sounds");
    item.animation.soundTwo = given.word("sounds", 1);
    return item;
}

CountingItem readCounting(const Settings::Words& words, std::string& fault) {
    Settings given(words, kOfCounted, fault);
    return counted(given);
}

// The braces are worked through from left to right, so faults of the thing itself come before
// those of its digits.
BubbleImageOption readBubbleThing(const Settings::Words& words, std::string& fault) {
    Settings given(words, kOfThings, fault);
    return {counted(given), given.number("digit", 50, {10, 200}), given.has("square")};
}

BubbleOption readContainer(const Settings::Words& words, std::string& fault) {
    constexpr SettingName names[]{{"", 2}, {"kinds"}, {"offset", 2}, {"lower"}};
    // The place of a word in this list is cast to Container below, so "Balloon" gives 1.
    // Reordering the words would change what the rows mean.
    constexpr std::string_view kinds[]{"Bubble", "Balloon", "Cloud"};
    Settings given(words, names, fault);
    const auto kind = std::ranges::find(kinds, given.word(""));
    if (kind == std::end(kinds))
        given.wrong("things float in a Bubble, Balloon or Cloud, not in " +
                    inQuotes(given.word("")));
    return {.kind = Container(kind - kinds),
            .id = "pop" + given.word(""),
            .numColors = given.whole("kinds", 1, {1, 9}),
            .size = given.size("", 1),
            .offset = {given.number("offset", 0, kShift), given.number("offset", 0, kShift, 1)},
            .thingsLower = given.number("lower", 0, kShift)};
}

// The first word picks the names that the row may use, so "mixed" is known after "touch" but is a
// mistake after "teach 3". Another first word, such as "teech", is read with the teaching names,
// finds no place under "" and is told as a mistake.
TouchNumberStep readStep(const Settings::Words& words, std::string& fault) {
    constexpr SettingName teaching[]{{"", 0}, {"teach"}, {"meet"}};
    constexpr SettingName choosing[]{{"", 0}, {"touch", kAnyNumber}, {"of"},
                                     {"in"},  {"mixed", 0},          {"single", 0}};
    const std::string& how = words.front();
    const bool chooses = how == "touch";
    Settings given(words, chooses ? std::span<const SettingName>(choosing) : teaching, fault);
    TouchNumberStep step;
    using enum TouchNumberStep::Mode;
    step.mode = chooses ? Choose : how == "meet" ? TeachChoose : Teach;
    // "?" leaves the number open as nullopt, so "touch ? 5" gives an open number and then 5. The
    // order of the row is kept.
    for (std::size_t i = 0; i < given[how].size(); ++i)
        step.numbers.push_back(given.word(how, i) == "?"
                                   ? std::nullopt
                                   : std::optional(given.whole(how, 0, {0, 100}, i)));
    if (!chooses) return step;
    step.numChoices = given.range("of");
    // Without "in", choicesRange stays empty, which is not the same as a range.
    if (given.has("in")) step.choicesRange = given.range("in");
    step.randomOrder = given.has("mixed");
    step.single = given.has("single");
    return step;
}

// "88x180 1 1" is a size and two scales, each of which is 1 where it is not given.
ColorfulNumber readNumber(const Settings::Words& words, std::string& fault) {
    constexpr SettingName names[]{{"", 3}};
    Settings given(words, names, fault);
    return {given.size(""), given.number("", 1, kScale, 1), given.number("", 1, kScale, 2)};
}

// The pictures that an entry shows.
std::vector<std::string> filesOf(const PuzzleSet& set) {
    // A width of 0 means that there is no slot, so no slot picture is asked for.
    if (set.slot.w <= 0) return {set.file()};
    return {set.file(), set.slotFile()};
}
template <class Thing>
std::vector<std::string> inAllColours(const Thing& thing) {
    // Turns from 0 up to the number of colours give each picture once: for "pepper" with two
    // colours, Images/pepper1.png and Images/pepper2.png.
    std::vector<std::string> files;
    for (int turn = 0; turn < thing.numColors; ++turn) files.push_back(thing.picture(turn));
    return files;
}
std::vector<std::string> filesOf(const CountingItem& thing) { return inAllColours(thing); }
std::vector<std::string> filesOf(const BubbleOption& container) { return inAllColours(container); }
std::vector<std::string> filesOf(const BubbleImageOption& thing) { return filesOf(thing.item); }
std::vector<std::string> filesOf(const ColorfulNumber&) { return {}; }  // those of the figures
std::vector<std::string> filesOf(const TouchNumberStep&) { return {}; }

// The sounds that are heard with it.
std::vector<std::string> soundsOf(const PuzzleSet& set) { return set.voices; }
std::vector<std::string> soundsOf(const CountingItem& thing) {
    std::vector<std::string> sounds{thing.name, thing.pluralVO};
    // An effect that is not given is left out, or "" would be listed as a sound to be found.
    for (const std::string& effect : {thing.animation.sound, thing.animation.soundTwo})
        if (!effect.empty()) sounds.push_back(effect);
    return sounds;
}
std::vector<std::string> soundsOf(const BubbleImageOption& thing) { return soundsOf(thing.item); }
// Catches the entries without sounds, as the overloads above are preferred where they match. A new
// kind of entry lands here unnoticed, while without a filesOf of its own it would not compile.
std::vector<std::string> soundsOf(const auto&) { return {}; }

// Reads the shared file, and then a pack's own.
class TableReader {
public:
    // The three arguments are kept as references and must outlive the reader.
    TableReader(const std::filesystem::path& folder, MiniGameTables& tables, Mistakes& mistakes)
        : folder_(folder), tables_(tables), mistakes_(mistakes) {}

    // Call it for the shared file first: each later file replaces the lists it names and leaves
    // the others. With `needsAll`, each list that the file lacks is a mistake.
    void read(const std::string& name, bool needsAll) {
        const ContentFile file(folder_, name, mistakes_, 1);
        std::set<std::string, std::less<>> seen;
        for (const Line& line : file.lines()) {
            const std::string list = line.first();
            const auto reader = lists_.find(list);
            // An unknown list is not noted in `seen`. A second list of the same name is told but
            // not read, so the first one stands.
            if (reader == lists_.end())
                mistakes_.add(file.place(line), "there is no list " + inQuotes(list));
            else if (!seen.insert(list).second)
                mistakes_.add(file.place(line), inQuotes(list) + " stands here twice");
            else
                reader->second(file, line);
        }
        // Returns at once, so a file without lists is told of once and not for each list that is
        // missing.
        if (seen.empty()) return mistakes_.add(name, "has no lists");
        if (!needsAll) return;
        for (const auto& [list, reader] : lists_)
            if (!seen.contains(list)) mistakes_.add(name, inQuotes(list) + " is missing");
    }

    // What one list needs of another, which may stand in another file.
    void checkTogether() {
        // Call this after the last read(). The highest number is the count of `colorfulNumbers`,
        // so with ten of them "teach 11" is a mistake, and a pack may have replaced either list
        // alone.
        const NumberPlan plan = tables_.numberPlan();
        for (const auto& [row, place] : planPlaces_)
            if (const auto fault = faultOf(plan.rows[row], plan.highest))
                mistakes_.add(place, fault->why);
    }

private:
    using ReadList = std::function<void(const ContentFile&, const Line&)>;

    // `readRow` makes an entry of a row's words, and says what is wrong with them.
    template <class Entry, class ReadRow>
    ReadList rows(std::vector<Entry>& entries, ReadRow readRow) {
        // Nothing is read yet: this makes the function that lists_ keeps, which fills `entries`
        // when the list is met in a file.
        return [this, &entries, readRow](const ContentFile& file, const Line& line) {
            const std::string list = line.first(), more = line.rest();
            const bool inOrder = list == "shapes" && more == "in order";
            if (!more.empty() && !inOrder)
                mistakes_.add(file.place(line, list), "what does " + inQuotes(more) + " mean?");
            if (line.inside.empty()) mistakes_.add(file.place(line, list), "is empty");
            // Set anew each time the list is read, so a pack's plain "shapes" also undoes an "in
            // order" of the shared file.
            if (list == "shapes") tables_.shapesInOrder = inOrder;
            // The places belong to the rows about to be dropped, and would otherwise be told for
            // rows of the new list.
            if (list == "find") planPlaces_.clear();
            // This is what makes a pack's list replace the shared one and not add to it.
            entries.clear();
            for (const Line& row : line.inside) {
                const std::size_t index = entries.size();
                const std::string place =
                    file.place(row, list + "/row" + std::to_string(index + 1));
                std::string fault;
                // The entry is added even with a fault. That keeps the row numbers right, and the
                // count by which readFigure knows the next figure.
                entries.push_back(readRow(row.words(), fault));
                if (!fault.empty()) {
                    mistakes_.add(place, fault);
                    continue;
                }
                if (list == "find") planPlaces_[index] = place;
                // The first row to name a picture stays as its place when others name it again.
                for (std::string& picture : filesOf(entries.back()))
                    tables_.named.pictures.try_emplace(std::move(picture), place);
                for (std::string& sound : soundsOf(entries.back()))
                    tables_.named.sounds.try_emplace(std::move(sound), place);
            }
        };
    }

    PuzzleSet readFigure(const Settings::Words& words, std::string& fault) {
        // The rows so far tell which figure is due: after 0 comes 1. If "2" stands there, that
        // message replaces whatever readPuzzle found, since a missing size would be beside the
        // point.
        const std::size_t number = tables_.puzzleNumberPictures.size();
        PuzzleSet figure = readPuzzle(words, true, puzzles_, fault);
        if (figure.image != std::to_string(number))
            fault =
                "expected the figure " + std::to_string(number) + ", not " + inQuotes(figure.image);
        else if (fault.empty() && number < kOutlined && figure.slot.w <= 0)
            fault = "it needs \"slot 168x216\"";
        return figure;
    }

    const std::filesystem::path& folder_;
    MiniGameTables& tables_;
    Mistakes& mistakes_;
    // Shared by the four lists of puzzles and kept between files, so a pack can name a picture of
    // the shared file without its size.
    std::map<std::string, PuzzleSet> puzzles_;
    std::map<std::size_t, std::string> planPlaces_;  // of the rows without a mistake

    // Stays below the other members, because they are set up in this order and the initializer
    // uses tables_. The functions hold `this`, so a copy of the reader would still fill the tables
    // through the old one.
    const std::map<std::string, ReadList, std::less<>> lists_ = [this] {
        const auto picture = [this](const Settings::Words& words, std::string& fault) {
            return readPuzzle(words, false, puzzles_, fault);
        };
        const auto figure = [this](const Settings::Words& words, std::string& fault) {
            return readFigure(words, fault);
        };
        // Wrapped below to check the count as well, once all the rows are in.
        const ReadList figures = rows(tables_.puzzleNumberPictures, figure);
        return std::map<std::string, ReadList, std::less<>>{
            {"objects", rows(tables_.objectSets, picture)},
            {"colors", rows(tables_.colorSets, picture)},
            {"shapes", rows(tables_.shapeSets, picture)},
            {"figures",
             [this, figures](const ContentFile& file, const Line& line) {
                 figures(file, line);
                 if (tables_.puzzleNumberPictures.size() < kFigures)
                     mistakes_.add(file.place(line, "figures"), "the figures are 0 to 20");
             }},
            {"counting", rows(tables_.countingImageOptions, readCounting)},
            {"basket", rows(tables_.basketItemOptions, readCounting)},
            {"find", rows(tables_.touchTheNumberOptions, readStep)},
            {"numbers", rows(tables_.colorfulNumbers, readNumber)},
            {"containers", rows(tables_.game3BubbleOptions, readContainer)},
            {"bubbles", rows(tables_.game3ImageOptions, readBubbleThing)},
            {"rewards",
             [this](const ContentFile& file, const Line& line) {
                 // Its entries are sounds and not rows with settings, so it does without rows().
                 // The assignment replaces the list, as there.
                 const std::string place = file.place(line, "rewards");
                 tables_.randomRewardSounds = file.entries(line, mistakes_);
                 if (tables_.randomRewardSounds.empty()) mistakes_.add(place, "is empty");
                 for (const std::string& sound : tables_.randomRewardSounds)
                     tables_.named.sounds.try_emplace(sound, place);
             }},
        };
    }();
};

// With two colours, turns 0, 1 and 2 of "pepper" give pepper1, pepper2 and pepper1 again. `turn`
// must not be negative, or the remainder could be too. With one colour no digit is added.
std::string pictureInTurn(const std::string& id, int colours, int turn) {
    return "Images/" + id + (colours > 1 ? std::to_string(1 + turn % colours) : "") + ".png";
}

}  // namespace

std::string CountingItem::picture(int turn) const { return pictureInTurn(id, numColors, turn); }
std::string BubbleOption::picture(int turn) const { return pictureInTurn(id, numColors, turn); }

MiniGameTables readMiniGameTables(const std::filesystem::path& contentFolder,
                                  std::string_view packFolder, Mistakes& mistakes) {
    MiniGameTables tables;
    TableReader reader(contentFolder, tables, mistakes);
    // The shared file comes first and must have every list, so a pack can leave out what it does
    // not change. The caller has to look at `mistakes`, since tables are returned even when there
    // are some.
    reader.read("shared/minigames.txt", true);
    const std::string own = std::string(packFolder) + "/minigames.txt";
    if (hasContentFile(contentFolder / own)) reader.read(own, false);
    reader.checkTogether();
    return tables;
}

}  // namespace ravoz

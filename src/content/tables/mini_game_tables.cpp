#include "content/tables/mini_game_tables.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <span>
#include <utility>

#include "rules/minigames/puzzle_cuts.h"

namespace ravoz {

namespace {

std::optional<double> number(std::string_view text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) return {};
    return value;
}

std::optional<Size> pictureSize(std::string_view text) {
    const auto x = text.find('x');
    if (x == std::string_view::npos) return {};
    const auto w = number(text.substr(0, x)), h = number(text.substr(x + 1));
    if (!w || !h || *w <= 0 || *h <= 0) return {};
    return Size{*w, *h};
}

// "3" or "3-5".
std::optional<Range> range(std::string_view text) {
    const auto dash = text.find('-');
    const auto low = number(text.substr(0, dash));
    const auto high = dash == std::string_view::npos ? low : number(text.substr(dash + 1));
    if (!low || !high || *low > *high) return {};
    return Range{int(*low), int(*high)};
}

// The words of a line, put in order by the names that stand among them: "160x212 slot 168x216 cuts
// 11 19" has "" = 160x212, "slot" = 168x216 and "cuts" = 11 19.
class Settings {
public:
    using Words = std::vector<std::string>;

    Settings(const Words& words, std::span<const std::string_view> names) {
        std::string name;
        given_[name];
        for (const std::string& word : words) {
            if (std::ranges::find(names, word) != names.end())
                given_[name = word];
            else
                given_[name].push_back(word);
        }
    }

    bool has(const std::string& name) const { return given_.contains(name); }
    const Words& operator[](const std::string& name) const {
        static const Words none;
        const auto it = given_.find(name);
        return it == given_.end() ? none : it->second;
    }
    std::string word(const std::string& name, std::size_t index = 0) const {
        const Words& words = (*this)[name];
        return index < words.size() ? words[index] : "";
    }
    // `otherwise` where nothing is said; a word that is no number spoils the line.
    double number(const std::string& name, double otherwise, std::size_t index = 0) {
        const std::string text = word(name, index);
        if (text.empty()) return otherwise;
        return checked(ravoz::number(text), otherwise);
    }
    Size size(const std::string& name, std::size_t index = 0) {
        return checked(pictureSize(word(name, index)), {});
    }
    Range range(const std::string& name) { return checked(ravoz::range(word(name)), {}); }

    void demand(bool condition) { good_ = good_ && condition; }
    bool good() const { return good_; }

private:
    template <class T>
    T checked(std::optional<T> value, T otherwise) {
        demand(value.has_value());
        return value.value_or(otherwise);
    }

    std::map<std::string, Words> given_;
    bool good_ = true;
};

std::string spaced(std::string text) {
    std::ranges::replace(text, '_', ' ');
    return text;
}

// What the row does not say stays as it is in `known`, which has every picture's first row.
PuzzleSet readPuzzle(const Settings::Words& words, bool isNumber,
                     std::map<std::string, PuzzleSet>& known, bool& good) {
    constexpr std::string_view names[]{"slot", "down", "cuts", "hand", "says", "small"};
    Settings given(words, names);
    const std::string image = given.word("");
    PuzzleSet set = known.contains(image) ? known[image] : PuzzleSet{.image = image};
    if (given[""].size() > 1) set.size = given.size("", 1);
    if (given.has("slot")) set.slot = given.size("slot");
    if (given.has("says")) set.voices = given["says"];
    if (given.has("cuts")) set.maskSet.clear();
    for (std::size_t i = 0; i < given["cuts"].size(); ++i)
        set.maskSet.push_back(int(given.number("cuts", 0, i)));
    set.id = int(given.number("hand", set.id));
    set.puzzleOffsetY = given.number("down", set.puzzleOffsetY);
    set.puzzleSlotsScale = given.number("small", set.puzzleSlotsScale);

    given.demand(set.size.w > 0 && (set.maskSet.empty() || set.slot.w > 0));
    given.demand(isNumber || (!set.maskSet.empty() && !set.voices.empty()));
    Rng rng(0);
    for (std::size_t choice = 0; choice < set.maskSet.size(); ++choice)
        given.demand(cutPuzzle(set, isNumber, choice, rng).has_value());
    good = given.good();
    known.try_emplace(image, set);
    return set;
}

constexpr std::string_view kOfThings[]{"one",   "many", "number", "ends",  "sounds",
                                       "kinds", "says", "digit",  "square"};

CountingItem readCounting(const Settings::Words& words, bool& good) {
    Settings given(words, kOfThings);
    CountingItem item{.id = given.word(""),
                      .numColors = int(given.number("kinds", 1)),
                      .name = spaced(given.word("one")),
                      .plural = spaced(given.word("many")),
                      .size = given.size("", 1),
                      .number = {given.number("number", 0), given.number("number", 0, 1)}};
    item.pluralVO = given.has("says") ? given.word("says") : item.plural;
    item.animation.id = given.word("ends");
    item.animation.duration = std::chrono::milliseconds(int(given.number("ends", 0, 1)));
    if (const std::string trail = given.word("ends", 2); !trail.empty())
        item.animation.particles = trail;
    item.animation.sound = given.word("sounds");
    item.animation.soundTwo = given.word("sounds", 1);
    given.demand(!item.name.empty() && !item.plural.empty() && !item.animation.id.empty() &&
                 item.numColors >= 1);
    good = given.good();
    return item;
}

BubbleImageOption readBubbleThing(const Settings::Words& words, bool& good) {
    Settings given(words, kOfThings);
    const BubbleImageOption thing{readCounting(words, good), given.number("digit", 50),
                                  given.has("square")};
    good = good && given.good();
    return thing;
}

BubbleOption readContainer(const Settings::Words& words, bool& good) {
    constexpr std::string_view names[]{"kinds", "offset", "lower"};
    constexpr std::string_view kinds[]{"Bubble", "Balloon", "Cloud"};
    Settings given(words, names);
    const auto kind = std::ranges::find(kinds, given.word(""));
    const BubbleOption container{
        .kind = Container(kind - kinds),
        .id = "pop" + given.word(""),
        .numColors = int(given.number("kinds", 1)),
        .size = given.size("", 1),
        .offset = {given.number("offset", 0), given.number("offset", 0, 1)},
        .thingsLower = given.number("lower", 0)};
    good = given.good() && kind != std::end(kinds) && container.numColors >= 1;
    return container;
}

TouchNumberStep readStep(const Settings::Words& words, bool& good) {
    constexpr std::string_view names[]{"teach", "meet", "touch", "of", "in", "mixed", "single"};
    Settings given(words, names);
    TouchNumberStep step;
    using enum TouchNumberStep::Mode;
    const std::string how = given.has("teach") ? "teach" : given.has("meet") ? "meet" : "touch";
    step.mode = how == "teach" ? Teach : how == "meet" ? TeachChoose : Choose;
    for (std::size_t i = 0; i < given[how].size(); ++i)
        step.numbers.push_back(
            given.word(how, i) == "?" ? std::nullopt : std::optional(int(given.number(how, 0, i))));
    if (step.mode == Choose) {
        step.numChoices = given.range("of");
        if (given.has("in")) step.choicesRange = given.range("in");
        step.randomOrder = given.has("mixed");
        step.single = given.has("single");
    }
    good = given.good();
    return step;
}

ColorfulNumber readNumber(const Settings::Words& words, bool& good) {
    Settings given(words, {});
    const ColorfulNumber number{given.size(""), given.number("", 1, 1), given.number("", 1, 2)};
    good = given.good();
    return number;
}

void read(const ContentFile& file, MiniGameTables& tables,
          std::map<std::string, PuzzleSet>& pictures, std::vector<std::string>& planPlaces,
          Mistakes& mistakes) {
    const auto readPicture = [&](const Settings::Words& words, bool& good) {
        return readPuzzle(words, false, pictures, good);
    };
    const auto readFigure = [&](const Settings::Words& words, bool& good) {
        PuzzleSet figure = readPuzzle(words, true, pictures, good);
        good = good && figure.image == std::to_string(tables.puzzleNumberPictures.size());
        return figure;
    };
    for (const Line& line : file.lines()) {
        const std::string list = line.first();
        const auto rows = [&](auto& into, auto readRow) {
            into.clear();
            if (line.inside.empty()) mistakes.add(file.place(line, list), "is empty");
            for (const Line& row : line.inside) {
                bool good = true;
                into.push_back(readRow(row.words(), good));
                if (!good) mistakes.add(file.place(row, list), "cannot be played like this");
            }
        };
        if (list == "shapes") tables.shapesInOrder = line.rest() == "in order";
        if (list == "find") {
            planPlaces.clear();
            for (const Line& row : line.inside) planPlaces.push_back(file.place(row, list));
        }
        if (list == "objects")
            rows(tables.objectSets, readPicture);
        else if (list == "colors")
            rows(tables.colorSets, readPicture);
        else if (list == "shapes")
            rows(tables.shapeSets, readPicture);
        else if (list == "figures")
            rows(tables.puzzleNumberPictures, readFigure);
        else if (list == "counting")
            rows(tables.countingImageOptions, readCounting);
        else if (list == "basket")
            rows(tables.basketItemOptions, readCounting);
        else if (list == "find")
            rows(tables.touchTheNumberOptions, readStep);
        else if (list == "numbers")
            rows(tables.colorfulNumbers, readNumber);
        else if (list == "containers")
            rows(tables.game3BubbleOptions, readContainer);
        else if (list == "bubbles")
            rows(tables.game3ImageOptions, readBubbleThing);
        else if (list == "rewards")
            tables.randomRewardSounds = splitWords(line.rest());
        else
            mistakes.add(file.place(line), "there is no list \"" + list + "\"");
    }
}

std::string pictureInTurn(const std::string& id, int colours, int turn) {
    return "Images/" + id + (colours > 1 ? std::to_string(1 + turn % colours) : "") + ".png";
}

}  // namespace

std::string CountingItem::picture(int turn) const { return pictureInTurn(id, numColors, turn); }
std::string BubbleOption::picture(int turn) const { return pictureInTurn(id, numColors, turn); }

MiniGameTables readMiniGameTables(const std::filesystem::path& contentFolder,
                                  std::string_view packFolder, Mistakes& mistakes) {
    MiniGameTables tables;
    std::map<std::string, PuzzleSet> pictures;
    std::vector<std::string> planPlaces;
    read(ContentFile(contentFolder, "shared/minigames.txt", mistakes), tables, pictures, planPlaces,
         mistakes);
    const std::string own = std::string(packFolder) + "/minigames.txt";
    if (std::filesystem::exists(contentFolder / own))
        read(ContentFile(contentFolder, own, mistakes), tables, pictures, planPlaces, mistakes);
    // The plan and the pictures of its numbers may stand in different files.
    const NumberPlan plan = tables.numberPlan();
    for (std::size_t row = 0; row < plan.rows.size(); ++row)
        if (const auto fault = faultOf(plan.rows[row], plan.highest))
            mistakes.add(planPlaces[row], fault->why);
    return tables;
}

}  // namespace ravoz

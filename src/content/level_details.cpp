/*
 * Builds a LevelDetails from the text files under a content folder, adding number words and small
 * sums that are made in code. loadLevelDetails runs one reader after another on the same
 * LevelDetails and the same Mistakes. A reader that meets a wrong line notes it with its place and
 * reads on, so one load can gather mistakes from several files. Only after the last reader does
 * throwIfAny look at them, before the details are returned. The most arithmetic lies in the
 * grounds, where a few stops along a path become the points of a walk, frame by frame.
 */
#include "content/level_details.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <set>

#include "content/content_file.h"
#include "content/number_words.h"

namespace ravoz {

namespace {

using Keys = std::vector<std::string>;

// The whole text has to be one number: "60" gives 60, while "60px" stops early and an empty text
// fails, so both give nothing. from_chars ignores the locale and takes neither a leading blank nor
// a plus sign.
std::optional<double> number(std::string_view text) {
    double value = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || stop != text.data() + text.size()) return {};
    return value;
}

// "-58,4" or "840x240"
std::optional<Point> pair(std::string_view text, char between) {
    // The first separator splits the text, so "840x240" gives x 840 and y 240. A second separator
    // would stay in the right half, where number refuses it.
    const auto at = text.find(between);
    if (at == std::string_view::npos) return {};
    const auto x = number(text.substr(0, at)), y = number(text.substr(at + 1));
    if (!x || !y) return {};
    return Point{*x, *y};
}

// ---- Pictures

Keys keysOf(const Line& line) {
    // A list may begin behind its name and go on in the lines below. The words of the name's own
    // line come first, and lines nested deeper than one level are not visited.
    Keys keys = splitWords(line.rest());
    for (const Line& more : line.inside)
        for (std::string& key : more.words()) keys.push_back(std::move(key));
    return keys;
}

// A variant "-" is the first one turned round, on the answer card too.
std::string cardOf(const std::string& picture) {
    return picture == "-" ? picture : picture + "Card";
}

// Fills the picture part of the ImageSets. Flat lists of words go through a table of names, sets
// with rows of their own through readRows, and the sizes are compared at the end. It keeps
// references to the sets and the mistakes, so both must outlive it.
class PictureReader {
public:
    PictureReader(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes)
        : file_(folder, "shared/pictures.txt", mistakes), sets_(sets), mistakes_(mistakes) {}

    void read() {
        // Each name leads to the member it fills, and the same table says which names the file
        // must contain. A new flat list therefore needs one row here to be read, and is then
        // required too.
        const std::map<std::string_view, Keys*> lists{
            {"secondImageSet", &sets_.secondImageSet},
            {"thirdImageSet", &sets_.thirdImageSet},
            {"fourthImageSet", &sets_.fourthImageSet},
            {"fifthImageSet", &sets_.fifthImageSet},
            {"sixthImageSet", &sets_.sixthImageSet},
            {"dotImages", &sets_.dotImages},
            {"pictureSet", &sets_.pictureSet},
            {"firstShapeSet", &sets_.firstShapeSet},
            {"firstShapeSetPlural", &sets_.firstShapeSetPlural},
            {"secondShapeSet", &sets_.secondShapeSet},
            {"thirdShapeSet", &sets_.thirdShapeSet},
            {"firstColorSet", &sets_.firstColorSet},
            {"secondColorSet", &sets_.secondColorSet},
            {"thirdColorSet", &sets_.thirdColorSet},
            {"fourthColorSet", &sets_.fourthColorSet},
            {"howManyImageList", &sets_.howManyImageList},
            {"howManyGroupList", &sets_.howManyGroupList},
            {"howManyApplesList", &sets_.howManyApplesList},
            {"howManyAreList", &sets_.howManyAreList},
            {"howManyAreListAlt", &sets_.howManyAreListAlt},
            {"howManyAreCategories", &sets_.howManyAreCategories},
            {"howManyAreCategoriesAlt", &sets_.howManyAreCategoriesAlt},
            {"howManyAreCategoriesAlt2", &sets_.howManyAreCategoriesAlt2},
            {"biggerSmaller", &sets_.biggerSmaller},
            {"whatAnimalSoundList", &sets_.whatAnimalSoundList},
        };
        // std::less<> lets contains look up the string_view names of the table without building a
        // string for each.
        std::set<std::string, std::less<>> seen;
        for (const Line& line : file_.lines()) {
            const std::string name = line.first();
            seen.insert(name);
            // The table is asked first and readRows only for names it lacks; when both decline,
            // the name is unknown. A flat list is assigned and not appended, so a name that comes
            // twice keeps its later words.
            if (const auto list = lists.find(name); list != lists.end())
                *list->second = keysOf(line);
            else if (!readRows(name, line))
                mistakes_.add(file_.place(line), "there is no set \"" + name + "\"");
        }
        for (const auto& [name, list] : lists)
            if (!seen.contains(name))
                mistakes_.add("shared/pictures.txt", std::string(name) + " is missing");
        // Sizes wait until every line is read, because some sets are measured against others and
        // the file may give them in any order.
        checkSizes();
    }

private:
    // Returns false only for a name it doesn't know. A known name with faulty rows still returns
    // true, as those rows have been noted here or in variants.
    bool readRows(const std::string& name, const Line& line) {
        if (name == "whichSameSets") {
            for (const auto& [first, second] : variants(line)) {
                sets_.whichSameSets.image.push_back({first, second});
                sets_.whichSameSets.card.push_back({cardOf(first), cardOf(second)});
            }
        } else if (name == "whichDifferentHSets") {
            sets_.whichDifferentHSets = variants(line);
        } else if (name == "whichDifferentCSets") {
            // Two levels deep: a line inside the set is a category, and each line inside that is
            // one kind, whose words are its pictures.
            for (const Line& category : line.inside) {
                auto& kinds = sets_.whichDifferentCSets.emplace_back();
                for (const Line& kind : category.inside) kinds.push_back(kind.words());
            }
        } else if (name == "sentenceImages") {
            sets_.sentenceImages = variants(line);
        } else if (name == "additionSentences") {
            for (const Line& cards : line.inside) sets_.additionSentences.push_back(cards.words());
        } else if (name == "sequenceImageList") {
            for (const Line& item : line.inside) {
                const auto size = pair(item.rest(), 'x');
                if (!size)
                    mistakes_.add(file_.place(item), "say the picture's size, such as 100x100");
                const std::string picture = item.first();
                // Without a readable size the entry is still added, as 0 by 0, so that reading
                // goes on. The mistake is already noted by then.
                const Point drawn = size.value_or(Point{});
                sets_.sequenceImageList.push_back(
                    {picture, drawn.x, drawn.y, picture, cardOf(picture)});
            }
        } else {
            return false;
        }
        return true;
    }

    // Reads rows of exactly two words, such as a picture and its variant. A row of another length
    // is noted and left out, so the result can be shorter than the number of rows.
    std::vector<ImageSets::VariantPair> variants(const Line& line) {
        std::vector<ImageSets::VariantPair> pairs;
        for (const Line& row : line.inside) {
            const Keys keys = row.words();
            if (keys.size() == 2)
                pairs.push_back({keys[0], keys[1]});
            else
                mistakes_.add(file_.place(row), "expected two pictures");
        }
        return pairs;
    }

    // Notes a set that is too short; a longer one passes. The mistake names the file alone, since
    // a size belongs to no single line.
    void atLeast(std::size_t least, std::size_t there, std::string_view name) {
        if (there < least)
            mistakes_.add("shared/pictures.txt",
                          std::string(name) + " needs " + std::to_string(least) + " entries");
    }

    void checkSizes() {
        for (const auto* set : {&sets_.secondImageSet, &sets_.thirdImageSet, &sets_.fourthImageSet,
                                &sets_.fifthImageSet, &sets_.sixthImageSet, &sets_.dotImages})
            atLeast(10, set->size(), "each set of numbers");
        // The shape sets, and the color sets after them, have no fixed minimum but must reach the
        // length of their first set. With 8 first shapes, an index from 0 to 7 is then valid in
        // the other three as well.
        for (const auto* set :
             {&sets_.secondShapeSet, &sets_.thirdShapeSet, &sets_.firstShapeSetPlural})
            atLeast(sets_.firstShapeSet.size(), set->size(), "each set of shapes");
        for (const auto* set : {&sets_.secondColorSet, &sets_.thirdColorSet, &sets_.fourthColorSet})
            atLeast(sets_.firstColorSet.size(), set->size(), "each set of colors");
        atLeast(6, sets_.howManyGroupList.size(), "howManyGroupList");
        atLeast(9, sets_.howManyAreList.size(), "howManyAreList");
        atLeast(12, sets_.howManyAreListAlt.size(), "howManyAreListAlt");
        atLeast(26, sets_.whichDifferentHSets.size(), "whichDifferentHSets");
        // The minimum holds at both levels: a category needs two kinds and each kind four
        // pictures. A category with one kind of three pictures is noted twice.
        for (const auto& category : sets_.whichDifferentCSets) {
            atLeast(2, category.size(), "each category of whichDifferentCSets");
            for (const auto& kind : category)
                atLeast(4, kind.size(), "each kind of whichDifferentCSets");
        }
    }

    const ContentFile file_;
    ImageSets& sets_;
    Mistakes& mistakes_;
};

// In the sets that start at one, the word for n stands at index n - 1, so "firstImageSet" holds
// 100 at index 99. altFirstImageSet starts at zero, so there a digit is its own index.
void readNumberSets(ImageSets& sets) {
    for (int n = 1; n <= 100; ++n) sets.firstImageSet.push_back(numberWord(n));
    for (int n = 1; n <= 20; ++n) {
        sets.singularNumbersSet.push_back(numberWord(n));
        sets.pluralNumbersSet.push_back(pluralNumberWord(n));
    }
    for (int digit = 0; digit <= 9; ++digit)
        sets.altFirstImageSet.push_back(numberWord(digit) + "Flat");
}

// ---- Layouts: "5 step 60 size 0.82 scattered at size 1.0 -144,10 -72,-17 ..."

void readLayouts(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/layouts.txt", mistakes);
    for (const Line& line : file.lines()) {
        const std::vector<std::string> words = line.words();
        const auto count = number(words[0]);
        ImageSets::PictureLayout rows;
        std::optional<double> scattered;
        for (std::size_t i = 1; i < words.size(); ++i) {
            // A keyword at the very end has no value behind it and gets itself as next. That is no
            // number, so a trailing "step" becomes 0 and the line is refused below.
            const std::string& next = i + 1 < words.size() ? words[i + 1] : words[i];
            // "at size" has to be tested before the plain "size", or the scattered size would
            // overwrite the size for rows. Starting at 1 makes words[i - 1] valid. Words that fit
            // no case, such as "scattered" or the number behind a keyword, are passed over.
            if (words[i] == "step")
                rows.step = number(next).value_or(0);
            else if (words[i] == "size" && words[i - 1] == "at")
                scattered = number(next);
            else if (words[i] == "size")
                rows.scale = number(next).value_or(0);
            else if (const auto place = pair(words[i], ','))
                rows.places.push_back({place->x, place->y});
        }
        // Layouts must come in the order 1, 2, 3 without gaps, because their place in the vector
        // stands for the count: with two kept, the next line has to begin with 3. A missing count
        // compares as unequal and ends the test, so *count is read only when it holds a number. A
        // scattered layout also needs exactly one place for each picture.
        if (count != static_cast<double>(sets.sentencePositions.size() + 1) || rows.step <= 0 ||
            rows.scale <= 0 ||
            (scattered && rows.places.size() != static_cast<std::size_t>(*count))) {
            mistakes.add(file.place(line), "expected the layout of " +
                                               std::to_string(sets.sentencePositions.size() + 1) +
                                               " pictures");
            // A refused line is not kept, so the line after it is measured against the same count
            // and is noted as well.
            continue;
        }
        // Sentences get only the step and the size for rows, never the scattered places.
        sets.sentencePositions.push_back({rows.step, rows.scale, {}});
        // Up to ten pictures have a size of their own when they are scattered, more stand in rows.
        ImageSets::PictureLayout layout = rows;
        if (scattered) layout.scale = *scattered;
        sets.howManyPositions.push_back(layout);
        if (scattered) sets.howManyGroupPositions.push_back(layout);
    }
}

// ---- Facts: the sums and differences to 3 and to 5

void readFacts(ImageSets& sets) {
    using Facts = std::vector<ImageSets::Pair>;
    // A pair is the two numbers of a sum, or the number to take from and the number taken: {3, 2}
    // is 3 - 2. "larger" holds the sums that make 4 or 5, which gives ten sums to 5 when joined to
    // the three up to 3.
    const Facts sums3{{1, 1}, {1, 2}, {2, 1}}, differences3{{2, 1}, {3, 1}, {3, 2}};
    const Facts larger{{1, 3}, {2, 2}, {3, 1}, {1, 4}, {2, 3}, {3, 2}, {4, 1}};
    const Facts largerDifferences{{4, 1}, {4, 2}, {4, 3}, {5, 1}, {5, 2}, {5, 3}, {5, 4}};
    // The first list is taken by value, so the constant lists stay as they are and can be joined
    // again.
    const auto joined = [](Facts first, const Facts& second) {
        first.insert(first.end(), second.begin(), second.end());
        return first;
    };
    sets.additionEquations3 = sets.additionEquations3Apples = sets.oneToThreeEquations = sums3;
    sets.additionEquations5 = sets.additionEquations5Apples = sets.oneToFiveEquations =
        joined(sums3, larger);
    sets.threeToFiveEquations = joined({{1, 2}, {2, 1}}, larger);
    sets.subtractionEquations3 = sets.subtractionEquations3Apples = differences3;
    sets.subtractionEquations5Apples = joined(differences3, largerDifferences);
    // Adds 5 - 5, the only difference here that leaves nothing. It builds on the Apples list,
    // which must be filled first.
    sets.subtractionEquations5 = joined(sets.subtractionEquations5Apples, {{5, 5}});
}

// ---- Stories: "add 10 25" and "take away 10 25", their lines below

void checkStory(const ContentFile& file, const Line& story, Mistakes& mistakes) {
    // Both numbers are counted over the whole story and not line by line, so they may stand in the
    // same line or in different ones.
    int first = 0, second = 0;
    const auto count = [](const std::string& text, std::string_view token) {
        int found = 0;
        for (std::size_t at = 0; (at = text.find(token, at)) != std::string::npos;
             at += token.size())
            ++found;
        return found;
    };
    for (const Line& line : story.inside) {
        first += count(line.text, "firstNum");
        second += count(line.text, "secondNum");
        if (line.text.size() > 57) mistakes.add(file.place(line), "is longer than 57 letters");
    }
    if (first != 1 || second != 1)
        mistakes.add(file.place(story), "must tell firstNum and secondNum once each");
    if (story.inside.size() < 3 || story.inside.size() > 4)
        mistakes.add(file.place(story), "needs three or four lines");
}

void readStories(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/stories.txt", mistakes);
    for (const Line& story : file.lines()) {
        const std::vector<std::string> words = story.words();
        const bool add = words[0] == "add";
        if (!add && !story.text.starts_with("take away ")) {
            mistakes.add(file.place(story), "a story begins with \"add\" or \"take away\"");
            continue;
        }
        checkStory(file, story, mistakes);
        auto& stories = add ? sets.wordProblems.addition : sets.wordProblems.subtraction;
        auto& buckets = add ? sets.wordProblemsAddition : sets.wordProblemsSubtraction;
        // The sizes begin after "add" or after the two words "take away". For "take away 10 25"
        // the loop starts at index 2 and puts the story into num10 and num25.
        for (std::size_t i = add ? 1 : 2; i < words.size(); ++i) {
            const std::map<std::string_view, std::vector<int>*> sizes{{"10", &buckets.num10},
                                                                      {"25", &buckets.num25},
                                                                      {"50", &buckets.num50},
                                                                      {"100", &buckets.num100},
                                                                      {"1000", &buckets.num1000}};
            // Stories are numbered from 1, separately for adding and taking away. The number is
            // the size before the story is appended plus one, so this loop must run before
            // emplace_back: the first story gets 0 + 1.
            if (const auto size = sizes.find(words[i]); size != sizes.end())
                size->second->push_back(static_cast<int>(stories.size()) + 1);
            else
                mistakes.add(file.place(story), "the sizes are 10, 25, 50, 100 and 1000");
        }
        ImageSets::WordProblem& lines = stories.emplace_back();
        for (const Line& line : story.inside) lines.push_back(line.text);
    }
    for (const auto* buckets : {&sets.wordProblemsAddition, &sets.wordProblemsSubtraction})
        for (const auto* size : {&buckets->num10, &buckets->num25, &buckets->num50,
                                 &buckets->num100, &buckets->num1000})
            if (size->size() < 2)
                mistakes.add("shared/stories.txt", "every size needs two stories of each kind");
}

// ---- Grounds and walks

constexpr double kFramesASecond = 60;

// The path group of a level is moved by this for every host, and a host's figure is about 50 high:
// its feet come to stand 5 units below the middle of the path.
constexpr Point kPathOffset{1, 19};
// 19 for the shift of the group, 25 for half the figure and 5 less for the feet make 39. At a path
// height of 100 the figure's middle is 61 in the group and 80 once moved, so its feet reach 105.
constexpr double kFigureAbovePath = kPathOffset.y + 25 - 5;
constexpr double kStarAbovePath = 28, kStarAboveFinish = 30;

// Reads each ground with its size, its path and the walks along it. The path is kept in path_
// while the walks of the same ground are read, so a path has to stand above its walks.
class GroundReader {
public:
    GroundReader(const std::filesystem::path& folder, LevelDetails& details, Mistakes& mistakes)
        : file_(folder, "shared/grounds.txt", mistakes), details_(details), mistakes_(mistakes) {}

    void read() {
        for (const Line& line : file_.lines()) {
            const std::vector<std::string> words = line.words();
            const auto size = words.size() == 3 ? pair(words[2], 'x') : std::nullopt;
            if (words[0] != "ground" || !size) {
                mistakes_.add(file_.place(line), "expected \"ground NAME 840x240\"");
                continue;
            }
            details_.backgroundOptions[words[1]] = {words[1], size->x, size->y, 0, 0};
            // Without this, a walk could run along the path of the ground before, and a new path
            // would have to begin to the right of the old one.
            path_.clear();
            for (const Line& part : line.inside) {
                if (part.first() == "path")
                    readPath(part);
                else if (part.first() == "walk")
                    readWalk(part);
                else
                    mistakes_.add(file_.place(part), "a ground has a path and walks");
            }
        }
    }

private:
    // Stops and star are x positions along the path, and seconds is the time for one stretch, not
    // for the whole walk. Hops, sways and joy are optional: zeros and an empty text mean a plain
    // walk.
    struct Walk {
        std::vector<double> stops;
        double star = 0, seconds = 1;
        double hops = 0, height = 0, sways = 0, degrees = 0;
        std::string joy;
    };

    void readPath(const Line& line) {
        for (const std::string& word : keysOf(line)) {
            const auto point = pair(word, ',');
            // x must grow strictly, also across several path lines of one ground. heightAt relies
            // on it, as two points with the same x would make it divide by zero.
            if (!point || (!path_.empty() && point->x <= path_.back().x))
                return mistakes_.add(file_.place(line),
                                     "a path runs from left to right, x,y by x,y");
            path_.push_back(*point);
        }
    }

    // Height of the path at x, on the straight line between its neighbours: for 0,100 and 10,120
    // an x of 5 gives 110. Left of the first point and right of the last, the height of that end
    // is used. The path must not be empty, which readWalk ensures.
    double heightAt(double x) const {
        const auto next = std::ranges::find_if(path_, [x](Point p) { return p.x >= x; });
        if (next == path_.begin()) return path_.front().y;
        if (next == path_.end()) return path_.back().y;
        const Point from = next[-1];
        return from.y + (next->y - from.y) * (x - from.x) / (next->x - from.x);
    }

    // Where the middle of a host's figure stands, in the path group.
    Point hostAt(double x) const { return {x - kPathOffset.x, heightAt(x) - kFigureAbovePath}; }

    void readWalk(const Line& line) {
        Walk walk;
        for (const Line& part : line.inside) {
            const std::string word = part.first();
            // Words that are no numbers are dropped, so "3 by 15" leaves 3 and 15 and the "by" is
            // there only for the reader.
            std::vector<double> numbers;
            for (const std::string& value : splitWords(part.rest()))
                if (const auto one = number(value)) numbers.push_back(*one);
            const bool two = numbers.size() == 2;
            if (word == "stops")
                walk.stops = numbers;
            else if (word == "joy")
                walk.joy = part.rest();
            else if (word == "star" && numbers.size() == 1)
                walk.star = numbers[0];
            else if (word == "time" && numbers.size() == 1)
                walk.seconds = numbers[0];
            else if (word == "hops" && two)
                walk.hops = numbers[0], walk.height = numbers[1];
            else if (word == "sways" && two)
                walk.sways = numbers[0], walk.degrees = numbers[1];
            else
                mistakes_.add(
                    file_.place(part),
                    "a walk has stops, star, time, \"hops 3 by 15\" or \"sways 4 by 5\", joy");
        }
        // The star must lie beyond the last stop, since the final stretch leads to it. An empty
        // path is refused before heightAt could be asked for a height.
        if (path_.empty() || walk.stops.size() < 2 || !std::ranges::is_sorted(walk.stops) ||
            walk.star <= walk.stops.back() || walk.seconds <= 0)
            return mistakes_.add(
                file_.place(line),
                "needs a path, its stops from left to right and the star behind them");
        addWalk(line.rest(), walk);
    }

    // Makes one stretch for each stop: from it to the next, and from the last one to the star.
    // Moves lie only between stops, so three stops give three stretches but two moves, and a walk
    // without joy gets no entry in moveOptions.
    void addWalk(const std::string& name, const Walk& walk) {
        std::vector<PathAnimation>& stretches = details_.waypoints[name];
        for (std::size_t stop = 0; stop < walk.stops.size(); ++stop) {
            const bool last = stop + 1 == walk.stops.size();
            const double from = walk.stops[stop], to = last ? walk.star : walk.stops[stop + 1];
            PathAnimation& stretch = stretches.emplace_back();
            stretch.start = hostAt(from);
            // The finish of the last stretch is set by the star and not by the host: the star is
            // 28 above the path and the finish 30 below the star, so it comes to 2 below the path.
            stretch.finish =
                last ? Point{to, heightAt(to) - kStarAbovePath + kStarAboveFinish} : hostAt(to);
            // The stepping stone lies in the middle of the path, below the host's feet.
            stretch.textOffset = {0, heightAt(from) - kPathOffset.y - stretch.start->y};
            record(stretch, walk, from, to);
        }
        if (walk.joy.empty()) return;
        std::vector<MoveOption>& moves = details_.moveOptions[name];
        for (std::size_t stop = 0; stop + 1 < walk.stops.size(); ++stop) {
            MoveOption& move = moves.emplace_back();
            move.inPlaceAnim.id = walk.joy;
            move.animation.id = "jumptopos";
            move.animation.duration =
                std::chrono::milliseconds(static_cast<int>(walk.seconds * 1000));
        }
    }

    // One point for every frame, starting and stopping softly.
    void record(PathAnimation& stretch, const Walk& walk, double from, double to) {
        // A stretch of 1.5 seconds gets 90 points. Counting from 1 leaves out the starting point,
        // which stretch.start already holds, and lets the last frame reach t = 1 exactly.
        const int frames = static_cast<int>(std::lround(walk.seconds * kFramesASecond));
        for (int frame = 1; frame <= frames; ++frame) {
            const double t = static_cast<double>(frame) / frames;
            // t * t * (3 - 2 * t) runs from 0 to 1 and is flat at both ends. After a quarter of
            // the time it is about 0.16, so the host has gone only 16 of 100 units; at half time
            // it has gone 50.
            Point point = hostAt(from + (to - from) * t * t * (3 - 2 * t));
            // Height grows downwards, so a hop is subtracted. The absolute sine makes one arch for
            // each hop: "hops 3 by 15" rises 15 units three times and lands at t = 1/3, 2/3 and 1.
            // A whole number of hops therefore ends on the path.
            point.y -= walk.height * std::abs(std::sin(std::numbers::pi * walk.hops * t));
            stretch.origpath.push_back(point);
        }
        if (walk.sways == 0) return;
        stretch.charAnim.animType = "wobble";
        stretch.charAnim.degrees = walk.degrees;
        // The frequency is an angle in radians for each second: 4 sways in 2 seconds give about
        // 12.57, two full turns a second.
        stretch.charAnim.frequency = 2 * std::numbers::pi * walk.sways / walk.seconds;
    }

    const ContentFile file_;
    LevelDetails& details_;
    Mistakes& mistakes_;
    std::vector<Point> path_;  // the middle of the ground's path
};

void readVoices(const std::filesystem::path& folder, LevelDetails& details, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/voices.txt", mistakes);
    // The first word of a line is the voice, and the pictures that share it follow behind or
    // below. emplace keeps an entry that is already there, so a picture listed twice stays with
    // its first voice and is noted.
    for (const Line& line : file.lines())
        for (const std::string& picture : keysOf(line))
            if (!details.voices.emplace(picture, line.first()).second)
                mistakes.add(file.place(line), "\"" + picture + "\" has two voices");
}

}  // namespace

// The exact name goes first, so a card can have a voice of its own. Otherwise "appleCard" takes
// the voice of "apple", and if neither is listed, the name comes back unchanged, with its "Card".
std::string LevelDetails::voiceOf(std::string_view picture) const {
    if (const auto voice = voices.find(picture); voice != voices.end()) return voice->second;
    // The card of a picture is named like the picture.
    if (picture.ends_with("Card")) {
        const std::string_view shown = picture.substr(0, picture.size() - 4);
        if (const auto voice = voices.find(shown); voice != voices.end()) return voice->second;
    }
    return std::string(picture);
}

LevelDetails loadLevelDetails(const std::filesystem::path& contentFolder) {
    LevelDetails details;
    Mistakes mistakes;
    details.imageSets.equationEasyMode = false;  // the games' ranges say how hard a sum is
    readNumberSets(details.imageSets);
    PictureReader(contentFolder, details.imageSets, mistakes).read();
    readLayouts(contentFolder, details.imageSets, mistakes);
    readFacts(details.imageSets);
    readStories(contentFolder, details.imageSets, mistakes);
    GroundReader(contentFolder, details, mistakes).read();
    readVoices(contentFolder, details, mistakes);
    // Has to stay behind the last reader, since mistakes added later would go unnoticed. The
    // readers fill separate parts of the details, so none of them needs another's result.
    mistakes.throwIfAny();
    return details;
}

}  // namespace ravoz

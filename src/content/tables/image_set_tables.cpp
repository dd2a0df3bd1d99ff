/*
 * Fills an ImageSets, partly with lists built in code and partly from pictures.txt, layouts.txt
 * and stories.txt in the shared folder. PictureReader sorts each line by its name into a plain
 * list or a table of rows, and checks the sizes when all lines are in. The readers of layouts and
 * stories append and count what is already there, so the order of their lines matters and the sets
 * must start out empty. Mistakes are noted and reading goes on, to be dealt with by the caller.
 */
#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "content/tables/number_words.h"
#include "content/tables/shared_tables.h"

namespace ravoz {

namespace {

using Keys = std::vector<std::string>;

// A variant "-" is the first one turned round, on the answer card too.
std::string cardOf(const std::string& picture) {
    // "cat" becomes "catCard", while "-" must stay as it is to keep its meaning.
    return picture == "-" ? picture : picture + "Card";
}

// The sets, the mistakes and the places belong to the caller and must outlive the reader.
// `pictures` may be null, and then no picture files are noted.
class PictureReader {
public:
    PictureReader(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes,
                  NamedMedia::Places* pictures)
        : file_(folder, "shared/pictures.txt", mistakes),
          sets_(sets),
          mistakes_(mistakes),
          pictures_(pictures) {}

    void read() {
        // Ties a name in the file to the list that it fills. A second line of the same name
        // replaces the entries of the first, and a name that isn't here goes on to readRows.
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
            {"whatAnimalSoundWords", &sets_.whatAnimalSoundWords},
        };
        // With less<> the check for missing names can look up a string_view without building a
        // string.
        std::set<std::string, std::less<>> seen;
        for (const Line& line : file_.lines()) {
            const std::string name = line.first();
            seen.insert(name);
            if (const auto list = lists.find(name); list != lists.end()) {
                *list->second = file_.entries(line, mistakes_);
                // The other lists have words.
                if (!name.contains("Plural") && !name.contains("Categories") &&
                    !name.contains("Words"))
                    note(line, *list->second);
            } else if (!readRows(name, line)) {
                mistakes_.add(file_.place(line), "there is no set \"" + name + "\"");
            }
        }
        // Only the plain lists are reported as missing here. A table of rows without a line stays
        // empty, which checkSizes notices for whichDifferentHSets.
        for (const auto& [name, list] : lists)
            if (!seen.contains(name))
                mistakes_.add("shared/pictures.txt", std::string(name) + " is missing");
        // Has to wait for the whole file: lists are measured against one another, and the colors
        // may stand below the pictures that need them.
        checkSizes();
    }

private:
    // Returns false for a name that is none of these tables, and read() then reports the line.
    bool readRows(const std::string& name, const Line& line) {
        if (name == "whichSameSets") {
            // The pictures and their cards are added together, so both lists match index by index.
            // A row "cat -" gives the cards "catCard" and "-".
            for (const auto& [first, second] : variants(line)) {
                sets_.whichSameSets.image.push_back({first, second});
                sets_.whichSameSets.card.push_back({cardOf(first), cardOf(second)});
            }
        } else if (name == "whichDifferentHSets") {
            sets_.whichDifferentHSets = variants(line);
        } else if (name == "whichDifferentCSets") {
            for (const Line& category : line.inside) {
                // A category holds kinds, and a kind holds its pictures. The reference is good
                // only until the next category is added, as emplace_back may move the entries.
                auto& kinds = sets_.whichDifferentCSets.emplace_back();
                for (const Line& kind : category.inside) {
                    kinds.push_back(kind.words());
                    note(kind, kinds.back());
                }
            }
        } else if (name == "pictureColors") {
            // The file lists pictures under a color, and the map goes the other way: "red apple
            // cherry" makes both apple and cherry red. A picture under two colors keeps the later
            // one.
            for (const Line& color : line.inside)
                for (const std::string& picture : file_.entries(color, mistakes_))
                    sets_.pictureColors[picture] = color.first();
        } else if (name == "sentenceImages") {
            sets_.sentenceImages = variants(line);
        } else if (name == "additionSentences") {
            for (const Line& cards : line.inside) {
                file_.endsHere(cards, mistakes_);
                sets_.additionSentences.push_back(cards.words());
                note(cards, sets_.additionSentences.back());
            }
        } else if (name == "sequenceImageList") {
            for (const Line& item : line.inside) {
                file_.endsHere(item, mistakes_);
                const auto size = pointFrom(item.rest(), 'x');
                // An entry without a size is reported but still added, with a default Vec2, so
                // that reading can go on.
                if (!size)
                    mistakes_.add(file_.place(item), "say the picture's size, such as 100x100");
                const std::string picture = item.first();
                note(item, {picture, cardOf(picture)});
                const Vec2 drawn = size.value_or(Vec2{});
                sets_.sequenceImageList.push_back(
                    {picture, drawn.x, drawn.y, picture, cardOf(picture)});
            }
        } else {
            return false;
        }
        return true;
    }

    // A row that hasn't exactly two words is reported and left out, so there can be fewer pairs
    // than rows.
    std::vector<ImageSets::VariantPair> variants(const Line& line) {
        std::vector<ImageSets::VariantPair> pairs;
        for (const Line& row : line.inside) {
            file_.endsHere(row, mistakes_);
            const Keys keys = row.words();
            note(row, keys);
            if (keys.size() == 2)
                pairs.push_back({keys[0], keys[1]});
            else
                mistakes_.add(file_.place(row), "expected two pictures");
        }
        return pairs;
    }

    // A "-" names no file and is passed over. try_emplace keeps the place that named a picture
    // first, whatever later lines say.
    void note(const Line& line, const Keys& pictures) {
        for (const std::string& picture : pictures)
            if (pictures_ && picture != "-")
                pictures_->try_emplace("Images/" + picture + ".png", file_.place(line));
    }

    // Only a shortfall is a mistake; more entries than needed are accepted.
    void atLeast(std::size_t least, std::size_t there, std::string_view name) {
        if (there < least)
            mistakes_.add("shared/pictures.txt",
                          std::string(name) + " needs " + std::to_string(least) + " entries");
    }

    // A list that goes with another may be longer but not shorter. With 8 entries in firstShapeSet
    // the other shape sets need 8 too, so an index that fits the first one fits them all.
    void checkSizes() {
        for (const auto* set : {&sets_.secondImageSet, &sets_.thirdImageSet, &sets_.fourthImageSet,
                                &sets_.fifthImageSet, &sets_.sixthImageSet, &sets_.dotImages})
            atLeast(10, set->size(), "each set of numbers");
        for (const auto* set :
             {&sets_.secondShapeSet, &sets_.thirdShapeSet, &sets_.firstShapeSetPlural})
            atLeast(sets_.firstShapeSet.size(), set->size(), "each set of shapes");
        for (const auto* set : {&sets_.secondColorSet, &sets_.thirdColorSet, &sets_.fourthColorSet})
            atLeast(sets_.firstColorSet.size(), set->size(), "each set of colors");
        atLeast(sets_.whatAnimalSoundList.size(), sets_.whatAnimalSoundWords.size(),
                "whatAnimalSoundWords");
        atLeast(6, sets_.howManyGroupList.size(), "howManyGroupList");
        atLeast(9, sets_.howManyAreList.size(), "howManyAreList");
        atLeast(12, sets_.howManyAreListAlt.size(), "howManyAreListAlt");
        atLeast(26, sets_.whichDifferentHSets.size(), "whichDifferentHSets");
        // A category needs two kinds of four pictures each, and every picture in them needs an
        // entry in pictureColors.
        for (const auto& category : sets_.whichDifferentCSets) {
            atLeast(2, category.size(), "each category of whichDifferentCSets");
            for (const auto& kind : category) {
                atLeast(4, kind.size(), "each kind of whichDifferentCSets");
                for (const std::string& picture : kind)
                    if (!sets_.pictureColors.contains(picture))
                        mistakes_.add("shared/pictures.txt", picture + " needs a color");
            }
        }
    }

    const ContentFile file_;
    ImageSets& sets_;
    Mistakes& mistakes_;
    NamedMedia::Places* pictures_;
};

void readNumberSets(ImageSets& sets) {
    // The word for n lies at index n - 1 here, whereas altFirstImageSet below starts with 0 and
    // has each digit at its own index.
    for (int n = 1; n <= 100; ++n) sets.firstImageSet.push_back(numberWord(n));
    for (int n = 1; n <= 20; ++n) {
        sets.singularNumbersSet.push_back(numberWord(n));
        sets.pluralNumbersSet.push_back(pluralNumberWord(n));
    }
    for (int digit = 0; digit <= 9; ++digit)
        sets.altFirstImageSet.push_back(numberWord(digit) + "Flat");
}

constexpr std::size_t kMostPictures = 20;

// ---- Layouts: "5 step 60 size 0.82 scattered at size 1.0 -144,10 -72,-17 ..."

void readLayouts(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/layouts.txt", mistakes, 0);
    for (const Line& line : file.lines()) {
        const std::vector<std::string> words = line.words();
        const auto count = realNumber(words[0]);
        ImageSets::PictureLayout rows;
        std::optional<double> scattered;
        // Words that match no branch, such as "scattered" or the number after "step", are passed
        // over. The example above gives step 60, scale 0.82 and a scattered size of 1.0, with the
        // points as places.
        for (std::size_t i = 1; i < words.size(); ++i) {
            // The last word has none after it and stands in for its own follower, which keeps the
            // index in range.
            const std::string& next = i + 1 < words.size() ? words[i + 1] : words[i];
            if (words[i] == "step")
                rows.step = realNumber(next).value_or(0);
            else if (words[i] == "size" && words[i - 1] == "at")
                scattered = realNumber(next);
            else if (words[i] == "size")
                rows.scale = realNumber(next).value_or(0);
            else if (const auto place = pointFrom(words[i], ','))
                rows.places.push_back(*place);
        }
        // The count must be one more than the layouts kept so far. If the third line is refused,
        // the fourth is reported as well, since 3 is still expected. An empty count equals no
        // number, so `*count` is read only when there is one. Scattered pictures need one point
        // each.
        if (count != static_cast<double>(sets.sentencePositions.size() + 1) || rows.step <= 0 ||
            rows.scale <= 0 ||
            (scattered && rows.places.size() != static_cast<std::size_t>(*count))) {
            mistakes.add(file.place(line), "expected the layout of " +
                                               std::to_string(sets.sentencePositions.size() + 1) +
                                               " pictures");
            continue;
        }
        // The layout for n pictures lies at index n - 1. Sentences take only the step and the
        // scale of the rows and leave the places empty.
        sets.sentencePositions.push_back({rows.step, rows.scale, {}});
        // Up to ten pictures have a size of their own when they are scattered, more stand in rows.
        ImageSets::PictureLayout layout = rows;
        // In the example above the sentences keep 0.82 and this copy takes 1.0.
        if (scattered) layout.scale = *scattered;
        sets.howManyPositions.push_back(layout);
        if (scattered) sets.howManyGroupPositions.push_back(layout);
    }
    // Each kept line adds one entry and the counts run without gaps, so 20 entries mean that 1 to
    // 20 are all there.
    if (sets.howManyPositions.size() < kMostPictures)
        mistakes.add("shared/layouts.txt", "needs the layouts of 1 to 20 pictures");
}

// ---- Facts: the sums and differences to 3 and to 5

void readFacts(ImageSets& sets) {
    using Facts = std::vector<ImageSets::Pair>;
    // In a difference the second number is taken from the first: {3, 1} is 3 - 1.
    const Facts sums3{{1, 1}, {1, 2}, {2, 1}}, differences3{{2, 1}, {3, 1}, {3, 2}};
    const Facts larger{{1, 3}, {2, 2}, {3, 1}, {1, 4}, {2, 3}, {3, 2}, {4, 1}};
    const Facts largerDifferences{{4, 1}, {4, 2}, {4, 3}, {5, 1}, {5, 2}, {5, 3}, {5, 4}};
    // Takes the first list by value, so sums3 and differences3 stay unchanged and can be used
    // again.
    const auto joined = [](Facts first, const Facts& second) {
        first.insert(first.end(), second.begin(), second.end());
        return first;
    };
    sets.additionEquations3 = sets.oneToThreeEquations = sums3;
    sets.additionEquations5 = sets.oneToFiveEquations = joined(sums3, larger);
    // Leaves out 1 + 1, whose sum is below three, and so has 9 pairs against the 10 of the sums to
    // five.
    sets.threeToFiveEquations = joined({{1, 2}, {2, 1}}, larger);
    sets.subtractionEquations3 = differences3;
    // 5 - 5 is the only pair here that leaves 0. With it there are 3 + 7 + 1 = 11 pairs.
    sets.subtractionEquations5 = joined(joined(differences3, largerDifferences), {{5, 5}});
}

// ---- Stories: "add 10 25" and "take away 10 25", their lines below

void checkStory(const ContentFile& file, const Line& story, Mistakes& mistakes) {
    int first = 0, second = 0;
    // Stepping on by the token's length keeps the search from finding the same place again.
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
    // The counts run over the whole story, so the two numbers may stand in one line or in
    // different ones.
    if (first != 1 || second != 1)
        mistakes.add(file.place(story), "must tell firstNum and secondNum once each");
    if (story.inside.size() < 3 || story.inside.size() > 4)
        mistakes.add(file.place(story), "needs three or four lines");
}

void readStories(const std::filesystem::path& folder, ImageSets& sets, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/stories.txt", mistakes, 1);
    for (const Line& story : file.lines()) {
        const std::vector<std::string> words = story.words();
        const bool add = words[0] == "add";
        if (!add && !story.text.starts_with("take away ")) {
            mistakes.add(file.place(story), "a story begins with \"add\" or \"take away\"");
            continue;
        }
        // A story with mistakes in its lines is still added, so the numbers of those after it
        // don't shift.
        checkStory(file, story, mistakes);
        auto& stories = add ? sets.wordProblems.addition : sets.wordProblems.subtraction;
        auto& buckets = add ? sets.wordProblemsAddition : sets.wordProblemsSubtraction;
        // The sizes begin at word 1 after "add" and at word 2 after "take away".
        for (std::size_t i = add ? 1 : 2; i < words.size(); ++i) {
            const std::map<std::string_view, std::vector<int>*> sizes{{"10", &buckets.num10},
                                                                      {"25", &buckets.num25},
                                                                      {"50", &buckets.num50},
                                                                      {"100", &buckets.num100},
                                                                      {"1000", &buckets.num1000}};
            // Stories are numbered from 1, separately for each kind. This one isn't in the list
            // yet, hence the + 1: after two of its kind it gets number 3. Adding it before this
            // loop would make that 4.
            if (const auto size = sizes.find(words[i]); size != sizes.end())
                size->second->push_back(static_cast<int>(stories.size()) + 1);
            else
                mistakes.add(file.place(story), "the sizes are 10, 25, 50, 100 and 1000");
        }
        ImageSets::WordProblem& lines = stories.emplace_back();
        for (const Line& line : story.inside) lines.push_back(line.text);
    }
    // A story may serve several sizes, so two stories that name all five are enough for their
    // kind.
    for (const auto* buckets : {&sets.wordProblemsAddition, &sets.wordProblemsSubtraction})
        for (const auto* size : {&buckets->num10, &buckets->num25, &buckets->num50,
                                 &buckets->num100, &buckets->num1000})
            if (size->size() < 2)
                mistakes.add("shared/stories.txt", "every size needs two stories of each kind");
}

}  // namespace

void readImageSets(const std::filesystem::path& contentFolder, ImageSets& sets, Mistakes& mistakes,
                   NamedMedia::Places* pictures) {
    // These steps fill different members and don't use one another's results, so their order is
    // free.
    readNumberSets(sets);
    PictureReader(contentFolder, sets, mistakes, pictures).read();
    readLayouts(contentFolder, sets, mistakes);
    readFacts(sets);
    readStories(contentFolder, sets, mistakes);
}

}  // namespace ravoz

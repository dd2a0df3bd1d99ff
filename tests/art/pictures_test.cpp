// The pictures that code and content name exist at the size that the game expects, and those that
// must match each other do.
#include <SDL_image.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <memory>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "content/tables/level_details.h"
#include "support/paths.h"
#include "support/text_of.h"

using namespace ravoz;
using namespace ravoz::test;

namespace {

// Sizes are in single resolution and may have fractions, such as 75.6.
struct Entry {
    double w = 0, h = 0;
    bool white = false;
};

// What the picture maker says it made.
const std::map<std::string, Entry>& index() {
    // Read at the first call and kept, since many checks ask for it.
    static const auto entries = [] {
        std::map<std::string, Entry> result;
        std::ifstream file(assets() / "Images/index.tsv");
        std::string line;
        // The first line holds the headings.
        std::getline(file, line);
        while (std::getline(file, line)) {
            std::istringstream in(line);
            std::string name, notes;
            Entry entry;
            std::getline(in, name, '\t');
            in >> entry.w >> entry.h >> notes;
            // A row without notes leaves the text empty, and so counts as not white.
            entry.white = notes == "white";
            result[name] = entry;
        }
        return result;
    }();
    return entries;
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// The name includes its folder below "Images", and "@2x" where the finer picture is wanted.
Surface load(const std::string& name) {
    Surface read(IMG_Load((assets() / "Images" / (name + ".png")).c_str()), SDL_FreeSurface);
    REQUIRE_MESSAGE(read, name << ": " << IMG_GetError());
    return {SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

// Gives the four bytes red, green, blue and alpha. Nothing is checked here, so x and y must lie
// inside the picture.
const Uint8* pixel(const SDL_Surface& surface, int x, int y) {
    return static_cast<const Uint8*>(surface.pixels) + y * surface.pitch + x * 4;
}

// Part of the pixels that differ visibly between two pictures of one size.
double difference(const SDL_Surface& a, const SDL_Surface& b, bool outlineOnly) {
    // Both pictures are read at the same places, so a smaller second one would be read past its
    // end.
    REQUIRE(a.w == b.w);
    REQUIRE(a.h == b.h);
    int other = 0;
    for (int y = 0; y < a.h; ++y)
        for (int x = 0; x < a.w; ++x)
            for (int c = outlineOnly ? 3 : 0; c < 4; ++c)
                if (std::abs(pixel(a, x, y)[c] - pixel(b, x, y)[c]) > 24) {
                    // A pixel counts once, however many of its channels differ.
                    ++other;
                    break;
                }
    // The share of all pixels: 50 different ones in a picture of 100 by 100 give 0.005.
    return double(other) / (a.w * a.h);
}

void checkNamed(const std::string& what, const std::string& name, double w, double h) {
    auto found = index().find(name);
    CHECK_MESSAGE(found != index().end(), what << " names " << name << ", which no recipe makes");
    // A failed CHECK does not end the function, and there is no entry to read below.
    if (found == index().end()) return;
    // Larger ones are drawn smaller; their shape must be that of the place they fill.
    CHECK_MESSAGE(found->second.w >= w, name);
    // A place of 79 by 99 has the ratio 0.80. A picture of 158 by 198 fits it, while one of 100 by
    // 100 is off by 0.2 and fails.
    CHECK_MESSAGE(std::abs(found->second.w / found->second.h - w / h) < 0.03, name);
}

}  // namespace

TEST_CASE("every picture is there in both resolutions, at the size in the index") {
    // An index that could not be read would leave the loop with nothing to check, and the test
    // would pass.
    REQUIRE(index().size() > 500);
    for (auto& [name, entry] : index()) {
        auto one = load(name), two = load(name + "@2x");
        // Fractions are rounded up to whole pixels: 75.6 by 92.4 becomes 76 by 93.
        int w = int(std::ceil(entry.w)), h = int(std::ceil(entry.h));
        CHECK_MESSAGE((one->w == w && one->h == h), name);
        // The finer picture may be any whole multiple from 2 on. The division drops a remainder,
        // so the product is compared too: 200 against 79 gives 2, but 2 * 79 is 158, and the check
        // fails.
        const int finer = two->w / w;
        CHECK_MESSAGE((finer >= 2 && two->w == finer * w && two->h == finer * h), name);
    }
    CHECK(load("circle@2x")->w == 3 * 79);  // the youngest see it that large
}

TEST_CASE("every picture that the games deal exists") {
    const auto sets = loadLevelDetails(source() / "content").imageSets;
    // An empty list is an error in itself, as the loop over it would find nothing wrong.
    auto all = [](const char* what, const std::vector<std::string>& names, double w, double h) {
        CHECK_MESSAGE(!names.empty(), what);
        for (auto& name : names) checkNamed(what, name, w, h);
    };
    all("firstImageSet", sets.firstImageSet, 79, 99);
    all("secondImageSet", sets.secondImageSet, 79, 99);
    all("thirdImageSet", sets.thirdImageSet, 79, 99);
    all("fourthImageSet", sets.fourthImageSet, 79, 99);
    all("fifthImageSet", sets.fifthImageSet, 79, 99);
    all("sixthImageSet", sets.sixthImageSet, 79, 99);
    all("altFirstImageSet", sets.altFirstImageSet, 75.6, 92.4);
    all("dotImages", sets.dotImages, 82, 29);
    all("pictureSet", sets.pictureSet, 69, 86);
    for (auto* shapes : {&sets.firstShapeSet, &sets.secondShapeSet, &sets.thirdShapeSet})
        all("the shapes", *shapes, 79, 99);
    for (auto* colours :
         {&sets.firstColorSet, &sets.secondColorSet, &sets.thirdColorSet, &sets.fourthColorSet})
        all("the colours", *colours, 79, 99);
    all("howManyImageList", sets.howManyImageList, 58, 58);
    // The order of this list matters: its first two entries are square pictures, and all after
    // them are wide frames.
    const auto& groups = sets.howManyGroupList;
    all("the pairs", {groups.begin(), groups.begin() + 2}, 58, 58);
    all("the frames of five and ten", {groups.begin() + 2, groups.end()}, 108, 48);
    all("howManyApplesList", sets.howManyApplesList, 58, 58);
    // Each fruit also needs ten cards, named by the fruit and the number from 1 to 10 behind it.
    for (auto& fruit : sets.howManyApplesList)
        for (int n = 1; n <= 10; ++n) checkNamed("a fruit card", fruit + std::to_string(n), 79, 99);
    all("howManyAreList", sets.howManyAreList, 68, 68);
    all("howManyAreListAlt", sets.howManyAreListAlt, 68, 68);
    all("biggerSmaller", sets.biggerSmaller, 120, 136);
    all("whatAnimalSoundList", sets.whatAnimalSoundList, 79, 99);
    for (auto& category : sets.whichDifferentCSets)
        for (auto& kind : category) all("whichDifferentCSets", kind, 79, 99);
    for (auto& sums : sets.additionSentences) all("additionSentences", sums, 79, 99);
    // Either half of a pair may be a dash, which stands for no picture and is passed over.
    auto pairs = [](const char* what, const std::vector<ImageSets::VariantPair>& list, double w,
                    double h) {
        CHECK_MESSAGE(!list.empty(), what);
        for (auto& pair : list)
            for (auto* name : {&pair.first, &pair.second})
                if (*name != "-") checkNamed(what, *name, w, h);
    };
    pairs("whichSameSets", sets.whichSameSets.image, 58, 58);
    pairs("whichSameSets", sets.whichSameSets.card, 79, 99);
    pairs("whichDifferentHSets", sets.whichDifferentHSets, 155, 194);
    pairs("sentenceImages", sets.sentenceImages, 58, 58);
    // These pictures bring their own size along in the content, while their cards are as large as
    // all others.
    for (auto& item : sets.sequenceImageList) {
        checkNamed("a pattern", item.image, item.w, item.h);
        checkNamed("a pattern", item.card, 79, 99);
    }
}

TEST_CASE("every picture that the code names in full exists") {
    // Only a name written out in one piece is found; one that is put together from parts does not
    // match. The group in brackets leaves out "Images/" and ".png" and so gives the key of the
    // index.
    const std::regex quoted("\"Images/([A-Za-z0-9/]+)\\.png\"");
    int found = 0;
    for (auto& file : std::filesystem::recursive_directory_iterator(source() / "src")) {
        auto path = file.path().string();
        if (!path.ends_with(".cpp") && !path.ends_with(".h")) continue;
        // Tests may name pictures that do not exist.
        if (path.ends_with("_test.cpp")) continue;
        // Remarks are cut out first, so that a file named only in them is not asked for.
        const auto code = std::regex_replace(textOf(path), std::regex("//[^\n]*"), "");
        // The iterator refers to the text and the expression without copying them, so both have to
        // be variables that outlive the loop.
        for (std::sregex_iterator it(code.begin(), code.end(), quoted), end; it != end; ++it) {
            ++found;
            CHECK_MESSAGE(index().contains((*it)[1].str()), path << " names " << (*it)[0].str());
        }
    }
    // Guards against an expression or a folder that no longer matches anything.
    CHECK(found > 5);
}

TEST_CASE("what the game tints is nothing but white") {
    // These must be marked white in the index. The mark is only a claim, so the second loop looks
    // at the pixels of every picture that carries it.
    for (auto* name :
         {"0Digit", "1Digit", "2Digit", "3Digit", "4Digit", "5Digit", "6Digit", "7Digit", "8Digit",
          "9Digit", "plus", "minus", "multiply", "divide", "equals", "gridSquare", "starParticle"})
        CHECK_MESSAGE((index().contains(name) && index().at(name).white), name);
    for (auto& [name, entry] : index()) {
        if (!entry.white) continue;
        auto picture = load(name + "@2x");
        int painted = 0, coloured = 0;
        for (int y = 0; y < picture->h; ++y)
            for (int x = 0; x < picture->w; ++x) {
                auto* p = pixel(*picture, x, y);
                // The colour of nearly transparent pixels can hardly be seen, so it is not judged.
                if (p[3] < 32) continue;
                ++painted;
                // The darkest channel decides: 255, 255, 240 is a yellowish white and counts as
                // coloured.
                if (std::min({p[0], p[1], p[2]}) < 245) ++coloured;
            }
        // An entirely transparent picture has no coloured pixel either, so it is ruled out here.
        CHECK_MESSAGE(painted > 0, name);
        CHECK_MESSAGE(coloured == 0, name);
    }
}

TEST_CASE("a card keeps its outline when it is turned over") {
    auto face = load("blankFlashcard@2x");
    // Only alpha is compared, since the backs have colours of their own. A back of another size
    // stops the test in `difference`.
    for (auto* back : {"cardBG11", "cardBG12", "cardBG16", "cardBG17", "cardBG18", "cardBG19",
                       "blankWideCardSand"})
        CHECK_MESSAGE(difference(*face, *load(std::string(back) + "@2x"), true) == 0, back);
}

TEST_CASE("variants of one drawing lie exactly on each other") {
    // The first block is the measure for the others: their outlines must match to the pixel, while
    // their colours may differ.
    for (int n = 2; n <= 5; ++n)
        CHECK(difference(*load("block1@2x"), *load("block" + std::to_string(n) + "@2x"), true) ==
              0);
    for (int n = 2; n <= 3; ++n)
        CHECK(difference(*load("pepper1@2x"), *load("pepper" + std::to_string(n) + "@2x"), true) ==
              0);
    // The odd card is alike but for one thing: a child can see it, and all else stays in place.
    const auto sets = loadLevelDetails(source() / "content").imageSets;
    for (auto& [one, other] : sets.whichDifferentHSets) {
        // A dash means that there is no second picture to compare.
        if (other == "-") continue;
        // All four channels count here. In a picture of 310 by 388 pixels, more than 360 must
        // differ to pass the lower limit, and about a third of the picture may.
        double part = difference(*load(one + "@2x"), *load(other + "@2x"), false);
        CHECK_MESSAGE(part > 0.003, one << " and " << other << " look alike");
        CHECK_MESSAGE(part < 0.35, one << " and " << other << " differ in " << part);
    }
}

TEST_CASE("dot cards show as many dots as they say") {
    for (int n = 1; n <= 10; ++n) {
        auto card = load("dots" + std::to_string(n) + "@2x");
        // Dots are the only dark areas: count them by filling each one found.
        std::vector<bool> seen(std::size_t(card->w * card->h));
        // The limits are tested before the pixel is read, so the fill may ask about places outside
        // the card. A pixel that was already filled is no longer dark, which keeps a dot from
        // being counted twice.
        auto dark = [&](int x, int y) {
            return x >= 0 && y >= 0 && x < card->w && y < card->h &&
                   !seen[std::size_t(y * card->w + x)] && pixel(*card, x, y)[3] > 200 &&
                   pixel(*card, x, y)[0] < 110;
        };
        int dots = 0;
        for (int y = 0; y < card->h; ++y)
            for (int x = 0; x < card->w; ++x) {
                if (!dark(x, y)) continue;
                // The scan has met the first pixel of a new dot; the fill below marks the rest of
                // it before the scan goes on.
                ++dots;
                // The pixels still to visit are kept in a list, as a function calling itself for
                // each one could go too deep on a large dot.
                std::vector<std::pair<int, int>> todo{{x, y}};
                while (!todo.empty()) {
                    // The pair is copied before `pop_back` destroys it.
                    auto [px, py] = todo.back();
                    todo.pop_back();
                    // A pixel can be listed by several neighbours, so it is tested again when its
                    // turn comes.
                    if (!dark(px, py)) continue;
                    seen[std::size_t(py * card->w + px)] = true;
                    // Only the four direct neighbours are followed, so areas that touch at a
                    // corner stay separate.
                    for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                        todo.push_back({px + dx, py + dy});
                }
            }
        // Two dots that run into each other would count as one and fail here.
        CHECK_MESSAGE(dots == n, "dots" << n);
    }
}

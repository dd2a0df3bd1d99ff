/*
 * Gathers the names of the pictures and voices that content refers to, without folder root or
 * extension. One entry point walks the image sets of a level's details through a Collector, which
 * decides whether a name stands for a picture, a voice or both. The other walks a pack's mini
 * games, levels and random levels and fills the same kind of result directly. Both collect into
 * sets, so repeated names collapse and the order of the steps does not matter. Many names are put
 * together from parts here, so these rules must stay in step with the code that loads the files.
 */
#include "art/used_files.h"

#include "rules/minigames/puzzle_cuts.h"

namespace ravoz {

namespace {

// Pictures whose name is spoken, or that only show themselves.
class Collector {
public:
    explicit Collector(const LevelDetails& details) : details_(details) {}

    void named(const std::string& picture) {
        if (picture == "-") return;  // the variant before it, turned round
        files.pictures.insert(picture);
        spoken(picture);
    }
    void shown(const std::string& picture) {
        if (picture != "-") files.pictures.insert(picture);
    }
    // The word itself is not the file's name: the level details translate it into the voice that
    // says it.
    void spoken(const std::string& word) { files.voices.insert(details_.voiceOf(word)); }

    void allNamed(const std::vector<std::string>& pictures) {
        for (const std::string& picture : pictures) named(picture);
    }
    void allShown(const std::vector<std::string>& pictures) {
        for (const std::string& picture : pictures) shown(picture);
    }
    void allSpoken(const std::vector<std::string>& words) {
        for (const std::string& word : words) spoken(word);
    }

    // The result, filled by the methods above and copied out at the end of usedFiles.
    UsedFiles files;

private:
    // Only a reference, so the details must outlive the collector.
    const LevelDetails& details_;
};

// Of counting by touch, the bubbles and touch the number.
void addCounted(const MiniGameTables& tables, UsedFiles& files) {
    // Works for anything with numColors and picture(). The stem drops folder and extension, so
    // "Images/apple-red.png" is entered as "apple-red", the form that UsedFiles holds.
    const auto inAllColours = [&](const auto& thing) {
        for (int turn = 0; turn < thing.numColors; ++turn)
            files.pictures.insert(std::filesystem::path(thing.picture(turn)).stem());
    };
    // A copy, since the things inside the bubbles are appended and the tables are const.
    std::vector<CountingItem> things = tables.countingImageOptions;
    for (const BubbleImageOption& thing : tables.game3ImageOptions) things.push_back(thing.item);
    for (const CountingItem& thing : things) {
        inAllColours(thing);
        files.voices.insert(thing.name);
    }
    // The containers add pictures only; no voice is entered for them.
    for (const BubbleOption& container : tables.game3BubbleOptions) inAllColours(container);
    for (int number = 1; number <= tables.numberPlan().highest; ++number)
        files.pictures.insert("puzzle" + std::to_string(number));
}

// Cuts every set in every way it offers, because the images of the masks are known only from the
// finished pieces.
void addJigsaws(const PuzzleSets& sets, UsedFiles& files) {
    Rng rng(1);
    for (const auto* list :
         {&sets.objectSets, &sets.colorSets, &sets.shapeSets, &sets.puzzleNumberPictures})
        for (const PuzzleSet& set : *list)
            for (std::size_t way = 0; way < set.maskSet.size(); ++way) {
                // Inside the loop over the ways, so a set without masks adds neither its picture
                // nor its slot.
                files.pictures.insert({"puzzle" + set.image, "slot" + set.image});
                const auto pieces = cutPuzzle(set, list == &sets.puzzleNumberPictures, way, rng);
                for (const PuzzlePiece& piece : pieces.value())
                    files.pictures.insert(piece.mask.image);
            }
}

void addSlots(const MiniGameTables& tables, UsedFiles& files) {
    files.pictures.insert({"blankCard", "bigBlankCard", "plusCard", "minusCard", "equal"});
    // Number pictures run from 0 to 20, but slots for them only from 0 to 10.
    for (int number = 0; number <= 20; ++number) {
        files.pictures.insert("puzzle" + std::to_string(number));
        if (number <= 10) files.pictures.insert("slot" + std::to_string(number));
    }
    // Entered whether or not the shape has masks, unlike in addJigsaws.
    for (const PuzzleSet& shape : tables.shapeSets)
        files.pictures.insert({"puzzle" + shape.image, "slot" + shape.image});
    // Each place has a singular and a plural voice: "ten" gives "tenPlace" and "tensPlace".
    for (const std::string place : {"one", "ten", "hundred"})
        files.voices.insert({place + "Place", place + "sPlace"});
}

}  // namespace

UsedFiles usedFiles(const LevelDetails& details) {
    const ImageSets& sets = details.imageSets;
    Collector all(details);
    for (const auto* named :
         {&sets.firstImageSet, &sets.secondImageSet, &sets.thirdImageSet, &sets.fourthImageSet,
          &sets.fifthImageSet, &sets.sixthImageSet, &sets.pictureSet, &sets.firstShapeSet,
          &sets.secondShapeSet, &sets.thirdShapeSet, &sets.firstColorSet, &sets.secondColorSet,
          &sets.thirdColorSet, &sets.fourthColorSet, &sets.howManyImageList, &sets.howManyGroupList,
          &sets.howManyApplesList, &sets.whatAnimalSoundList, &sets.biggerSmaller})
        all.allNamed(*named);
    // These sets add pictures but no voices, so a picture without a spoken name belongs here and
    // not in the list above.
    for (const auto* shown :
         {&sets.dotImages, &sets.altFirstImageSet, &sets.howManyAreList, &sets.howManyAreListAlt})
        all.allShown(*shown);
    for (const auto* spoken :
         {&sets.singularNumbersSet, &sets.pluralNumbersSet, &sets.firstShapeSetPlural,
          &sets.howManyAreCategories, &sets.howManyAreCategoriesAlt})
        all.allSpoken(*spoken);
    // Each fruit also has a picture for every count from 1 to 10: "apple" gives "apple1" to
    // "apple10". The bare name was entered with its voice above.
    for (const std::string& fruit : sets.howManyApplesList)
        for (int count = 1; count <= 10; ++count) all.shown(fruit + std::to_string(count));
    for (const auto& pair : sets.whichSameSets.image) all.allShown({pair.first, pair.second});
    for (const auto& pair : sets.whichSameSets.card) all.allNamed({pair.first, pair.second});
    for (const auto& pair : sets.whichDifferentHSets) all.allNamed({pair.first, pair.second});
    for (const auto& pair : sets.sentenceImages) all.allShown({pair.first, pair.second});
    for (const auto& kinds : sets.whichDifferentCSets)
        for (const auto& kind : kinds) all.allNamed(kind);
    // Every card is shown but only the first is spoken, so no list of cards may be empty.
    for (const auto& cards : sets.additionSentences) {
        all.allShown(cards);
        all.spoken(cards.front());  // the right one
    }
    for (const auto& item : sets.sequenceImageList) {
        all.shown(item.image);
        all.named(item.card);
    }
    // "UI/" becomes part of the picture's name, which then leads to "Images/UI/". The map's own
    // keys are not file names and are left out.
    for (const auto& [name, ground] : details.backgroundOptions) all.shown("UI/" + ground.image);
    for (const auto& [name, scenery] : details.walkScenery) all.shown("UI/" + scenery.image);
    for (const auto& [name, finds] : details.collectItemOptions)
        for (const CollectItemOption& find : finds) {
            // A nest stands for three numbered pictures: "nest" would give "UI/nest5", "UI/nest6"
            // and "UI/nest7", and the name without a number is not entered.
            if (find.nest)
                all.allShown(
                    {"UI/" + find.image + "5", "UI/" + find.image + "6", "UI/" + find.image + "7"});
            else
                all.shown("UI/" + find.image);
            // Without this test, a find that never switches would enter the bare folder "UI/" as a
            // picture.
            if (!find.switchTo.empty()) all.shown("UI/" + find.switchTo);
        }
    return all.files;
}

UsedFiles usedFiles(const PackContent& pack) {
    UsedFiles files;
    addCounted(pack.miniGames, files);
    addJigsaws(pack.miniGames, files);
    addSlots(pack.miniGames, files);
    for (const LevelEntry& row : pack.levels) {
        files.voices.insert(row.selectScreenNameVO);
        files.voices.insert(row.levelIntroVO);
    }
    // A random level may have no voice; an empty name would otherwise ask for "Audio/.mp3".
    for (const RandomLevelEntry& level : pack.randomLevelDetails)
        if (!level.voID.empty()) files.voices.insert(level.voID);
    files.pictures.insert({"basket3", "basket3BG"});
    // Like the things in addCounted, each basket item adds its spoken name and one picture per
    // colour.
    for (const CountingItem& thing : pack.miniGames.basketItemOptions) {
        files.voices.insert(thing.name);
        for (int colour = 0; colour < thing.numColors; ++colour)
            files.pictures.insert(std::filesystem::path(thing.picture(colour)).stem());
    }
    return files;
}

}  // namespace ravoz

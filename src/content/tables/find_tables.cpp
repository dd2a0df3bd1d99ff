/*
 * Reads "shared/finds.txt" into the collect options of each named set of finds. `readFinds` walks
 * the sets and hands each find to `FindReader`, which starts from defaults, applies the set's
 * common lines, then the find's own, and last derives what depends on the result. Mistakes are
 * noted with their place and reading goes on. The pictures and sounds that finds use are entered
 * in `details.named` with the place that names them.
 */
#include "content/tables/effect_names.h"
#include "content/tables/shared_tables.h"

namespace ravoz {

namespace {

// Small things differ a little in size, so that no path looks like the other.
constexpr double kSmallest = 0.92, kLargest = 1.08;
constexpr double kShadowWidth = 60;                   // of the shadow's picture at scale 1
constexpr std::chrono::milliseconds kCollected{600};  // the host is nearly there
constexpr std::chrono::milliseconds kAppears{700}, kVanishes{500}, kStirs{400}, kTrail{80};
constexpr double kOnTop = 5;  // of a find that stays

// "findEgg 30x36", and below it what comes out of it.
class FindReader {
public:
    // Keeps references only, so the file and the mistakes must outlive the reader.
    FindReader(const ContentFile& file, Mistakes& mistakes) : file_(file), mistakes_(mistakes) {}

    // `common`: the lines that all finds of the set have.
    CollectItemOption read(const Line& line, const std::vector<Line>& common) {
        CollectItemOption find;
        find.image = line.first();
        const Vec2 size = sizeOf(line, line.rest());
        find.width = size.x;
        find.height = size.y;
        find.randSMin = kSmallest;
        find.randSMax = kLargest;
        // A find 30 wide gets a shadow at scale 0.5.
        find.shadowScaleX = find.shadowScaleY = size.x / kShadowWidth;
        find.collectDelay = kCollected;
        find.behindChar = true;
        find.animation = {.duration = kStirs, .particleDuration = kTrail};
        find.switchAppearAnim = {.id = "hop", .duration = kAppears, .particleDuration = kTrail};
        // Both loops write the same fields, so this order lets a find's own word replace the
        // common one.
        for (const Line& part : common) readPart(part, find);
        for (const Line& part : line.inside) readPart(part, find);

        // Both stand on the ground, or the one in the other.
        const bool stays = !find.animation.id.empty();
        // Needs the parts read first, as they set the heights and the motion. A find 36 high that
        // becomes one 30 high gets 3, or -2 if it stays. Any named motion makes it stay, even
        // "none".
        find.switchOffY = (find.height - find.switchH) / 2 - (stays ? kOnTop : 0);
        if (stays) return find;
        if (find.switchTo.empty()) {
            find.animation.id = "disappear";
            find.animation.duration = kVanishes;
        } else {  // it makes room at once
            // "trail" wrote its particles to the find's own motion, which has no name here, so
            // what comes out carries them instead.
            find.switchAppearAnim.particles = find.animation.particles;
        }
        return find;
    }

private:
    // After noting a mistake it gives a zero size, so that the rest of the find is still read.
    Vec2 sizeOf(const Line& line, std::string_view written) {
        const auto size = pointFrom(written, 'x');
        if (!size) mistakes_.add(file_.place(line), "say the picture's size, such as 30x36");
        return size.value_or(Vec2{});
    }

    // Returns the name even when it is unknown. The result refers to the argument, so it must be
    // copied while that lives.
    const std::string& known(const EffectNames& effects, const std::string& name,
                             const Line& part) {
        if (const std::string fault = effects.faultOf(name); !fault.empty())
            mistakes_.add(file_.place(part), fault);
        return name;
    }

    // A word with the wrong number of values matches no branch and ends in the list of words at
    // the bottom. Words that take no value ignore what follows them.
    void readPart(const Line& part, CollectItemOption& find) {
        const std::string word = part.first();
        const std::vector<std::string> values = splitWords(part.rest());
        if (word == "becomes" && values.size() == 2) {
            find.switchTo = values[0];
            const Vec2 size = sizeOf(part, values[1]);
            find.switchW = size.x;
            find.switchH = size.y;
        } else if (word == "grows") {
            find.switchAppearAnim.id = "toybox";
        } else if (word == "does" && values.size() == 1) {
            find.animation.id = known(kMotions, values[0], part);
        } else if (word == "before") {
            find.behindChar = false;
        } else if (word == "flat") {
            find.shadowOn = false;
        } else if (word == "nest") {
            find.nest = true;
            find.shadowOn = false;       // it lies on a branch
            // Not empty, so `read` counts a nest among the finds that stay.
            find.animation.id = "none";  // its last stage moves by itself
        } else if (word == "moves" && values.size() == 2) {
            find.switchAnim.id = known(kIdles, values[0], part);
            // Equal ends leave no range to vary in; a value that is no number counts as 0.
            find.switchAnim.minX = find.switchAnim.maxX = realNumber(values[1]).value_or(0);
        } else if (word == "sound" && !values.empty()) {
            find.sound = values[0];
            if (values.size() > 1) find.soundTwo = values[1];
        } else if (word == "trail" && values.size() == 1) {
            find.animation.particles = known(kTrails, values[0], part);
        } else if (word == "blinks") {
            find.switchEyelids = true;
        } else {
            mistakes_.add(file_.place(part),
                          "a find has \"becomes PICTURE 30x30\", grows, moves, blinks, does, "
                          "before, flat, nest, sound and trail");
        }
    }

    const ContentFile& file_;
    Mistakes& mistakes_;
};

}  // namespace

void readFinds(const std::filesystem::path& contentFolder, LevelDetails& details,
               Mistakes& mistakes) {
    const ContentFile file(contentFolder, "shared/finds.txt", mistakes);
    FindReader reader(file, mistakes);
    // Skips the empty name of a find that becomes nothing. `try_emplace` keeps the first place
    // when several finds share a picture.
    const auto name = [&](const std::string& picture, const Line& line) {
        if (!picture.empty())
            details.named.pictures.try_emplace("Images/UI/" + picture + ".png", file.place(line));
    };
    for (const Line& line : file.lines()) {
        if (line.first() != "finds") mistakes.add(file.place(line), "expected \"finds NAME\"");
        std::vector<Line> common;
        for (const Line& find : line.inside) {
            if (find.text == "each") {
                // Holds for the finds below it in the same set, until another "each" replaces it.
                common = find.inside;
                continue;
            }
            // Refers into the set's list, which does not grow again before the next find is read.
            const CollectItemOption& read =
                details.collectItemOptions[line.rest()].emplace_back(reader.read(find, common));
            name(read.switchTo, find);
            for (const std::string& sound : {read.sound, read.soundTwo})
                if (!sound.empty()) details.named.sounds.try_emplace(sound, file.place(find));
            // A nest is shown by stage: its image name is entered with 5, 6 and 7 added, not by
            // itself.
            if (!read.nest) name(read.image, find);
            for (const char* stage : {"5", "6", "7"})
                if (read.nest) name(read.image + stage, find);
        }
    }
}

}  // namespace ravoz

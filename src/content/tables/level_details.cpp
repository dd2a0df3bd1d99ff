/*
 * Loads the tables that all packs share and answers two lookups in them. loadLevelDetails lets
 * each reader fill its part of one LevelDetails and note its mistakes, and throws only after the
 * last reader, so that one run reports the mistakes of them all. walkOf and voiceOf change
 * nothing.
 */
#include "content/tables/level_details.h"

#include "content/tables/shared_tables.h"

namespace ravoz {

namespace {

void readVoices(const std::filesystem::path& folder, LevelDetails& details, Mistakes& mistakes) {
    const ContentFile file(folder, "shared/voices.txt", mistakes, 1);
    if (file.lines().empty()) mistakes.add("shared/voices.txt", "names no pictures");
    for (const Line& line : file.lines()) {
        details.named.sounds.try_emplace(line.first(), file.place(line));
        const std::vector<std::string> pictures = file.entries(line, mistakes);
        if (pictures.empty())
            mistakes.add(file.place(line), "which pictures does \"" + line.first() + "\" name?");
        for (const std::string& picture : pictures) {
            // emplace leaves an existing entry alone, so the first voice stays and the second is
            // reported.
            if (!details.voices.emplace(picture, line.first()).second)
                mistakes.add(file.place(line), "\"" + picture + "\" has two voices");
            details.named.pictures.try_emplace("Images/" + picture + ".png", file.place(line));
        }
    }
}

}  // namespace

// The result points into `waypoints` and is good only while that entry stays there.
const std::vector<PathAnimation>* LevelDetails::walkOf(const LevelEntry& level) const {
    const auto ground = waypoints.find(level.levelSetting);
    if (ground == waypoints.end()) return nullptr;
    const auto walk = ground->second.find(level.levelMoveStyle);
    return walk == ground->second.end() ? nullptr : &walk->second;
}

std::string LevelDetails::voiceOf(std::string_view picture) const {
    // A card with a voice of its own keeps it. Otherwise "catCard" takes the voice of "cat", and
    // without an entry for either the name itself is returned.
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
    readImageSets(contentFolder, details.imageSets, mistakes, &details.named.pictures);
    readGrounds(contentFolder, details, mistakes);
    readFinds(contentFolder, details, mistakes);
    readVoices(contentFolder, details, mistakes);
    mistakes.throwIfAny();
    return details;
}

}  // namespace ravoz

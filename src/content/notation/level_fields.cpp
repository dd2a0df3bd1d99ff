/*
 * Stores the numbers of a "set" line in a level's fields. Each setFields hands a table from names
 * to member pointers to the one template, which reads, checks and writes every entry.
 */
#include "content/notation/level_fields.h"

#include <cmath>
#include <map>
#include <string>
#include <string_view>

#include "content/content_file.h"

namespace ravoz {

namespace {

constexpr double kFurthest = 200;  // keeps a text on the screen and its letters in memory

// Number is double for a level and an optional for a random level, where a field that isn't named
// keeps what it had. A faulty entry is reported and skipped; the others are still set.
template <class Level, class Number>
void set(Level& level, const std::map<std::string_view, Number Level::*>& fields,
         const ContentFile& file, const Line& line, Mistakes& mistakes) {
    for (const std::string& word : file.entries(line, mistakes)) {
        const std::string name = word.substr(0, word.find('='));
        const auto field = fields.find(name);
        // Without "=" the name is the whole word, and substr past its end would throw.
        const auto value = name == word ? std::nullopt : realNumber(word.substr(name.size() + 1));
        // The limit is tested as "not at most", so that a NaN, which fails every comparison, is
        // refused too.
        if (field == fields.end())
            mistakes.add(file.place(line), "such a level has no field \"" + name + "\"");
        else if (!value || !(std::abs(*value) <= kFurthest))
            mistakes.add(file.place(line), "give " + name + " a small number: " + name + "=12");
        else
            level.*field->second = *value;
    }
}

}  // namespace

// The member's name is also the word in the content files, so renaming a member renames its field
// there.
#define FIELD(Level, name) \
    { #name, &Level::name }

void setFields(LevelEntry& level, const ContentFile& file, const Line& line, Mistakes& mistakes) {
    static const std::map<std::string_view, double LevelEntry::*> fields{
        FIELD(LevelEntry, selectScreenNameTextXOffset),
        FIELD(LevelEntry, selectScreenNameTextYOffset),
        FIELD(LevelEntry, selectScreenNameTextSizeOffset),
        FIELD(LevelEntry, selectScreenSubtitleTextXOffset),
        FIELD(LevelEntry, selectScreenSubtitleTextYOffset),
        FIELD(LevelEntry, selectScreenSubtitleTextSizeOffset),
        FIELD(LevelEntry, levelIntroTextSpacing),
        FIELD(LevelEntry, levelIntroTextXOffset),
        FIELD(LevelEntry, levelIntroTextYOffset),
        FIELD(LevelEntry, levelIntroTextSize),
    };
    set(level, fields, file, line, mistakes);
}

void setFields(RandomLevelEntry& level, const ContentFile& file, const Line& line,
               Mistakes& mistakes) {
    static const std::map<std::string_view, std::optional<double> RandomLevelEntry::*> fields{
        FIELD(RandomLevelEntry, scale),
        FIELD(RandomLevelEntry, spacing),
        FIELD(RandomLevelEntry, offsetX),
    };
    set(level, fields, file, line, mistakes);
}

#undef FIELD

}  // namespace ravoz

#include "progress/grade_packs.h"

#include <utility>

#include "content/check.h"
#include "content/content_error.h"
#include "content/pack_loading.h"

namespace ravoz {

namespace {

std::string_view progressFile(PackId pack) {
    switch (pack) {
        case PackId::Starter: return "levelDataV2.txt";
        case PackId::PreK: return "levelDataRavozPreKMath.txt";
        case PackId::Kindergarten: return "levelDataRavozKindergartenMath.txt";
        case PackId::First: return "levelDataRavozFirstGradeMath.txt";
        case PackId::Second: return "levelDataRavozSecondGradeMath.txt";
    }
    return "";
}

}  // namespace

GradePacks::GradePacks(const PlayerStore& store, std::filesystem::path contentFolder,
                       const LevelDetails& details, const Characters& hosts, MediaFinder media)
    : store_(store),
      contentFolder_(std::move(contentFolder)),
      details_(details),
      hosts_(hosts),
      media_(std::move(media)) {}

std::optional<PackContent> GradePacks::load(PackId pack) {
    contentMistakes_.clear();
    try {
        PackContent content = loadPack(contentFolder_, pack);
        Mistakes mistakes;
        checkPack(content, details_, hosts_, mistakes);
        mistakes.throwIfAny();
        contentMistakes_ = media_.missing(content.miniGames.named);
        return content;
    } catch (const ContentError& error) {
        contentMistakes_ = error.mistakes();
        return {};
    }
}

bool GradePacks::choose(PackId pack) {
    auto content = load(pack);
    if (!content) return false;
    content_ = std::move(*content);
    current_ = pack;
    loadProgress();
    return true;
}

void GradePacks::loadProgress() {
    const std::string_view file = progressFile(current_);
    const bool stored = store_.read(file, [this](const std::string& text) {
        const auto read = LevelProgress::fromJson(text);
        if (read) levels = *read;
        return read.has_value();
    });
    if (stored) return;
    levels = {};
    store_.write(file, levels.toJson(false));
}

void GradePacks::finish(LevelProgress& progress, MapPlace place) const {
    progress.complete(place);
    progress.wake(after(place));
}

void GradePacks::saveAhead(MapPlace won) const {
    LevelProgress ahead = levels;
    finish(ahead, won);
    save(ahead);
}

void GradePacks::saveWin(MapPlace place) {
    finish(levels, place);
    save(levels);
}

void GradePacks::saveWake(MapPlace place) {
    levels.wake(place);
    save(levels);
}

void GradePacks::save(const LevelProgress& progress) const {
    store_.write(progressFile(current_), progress.toJson());
}

MapPlace GradePacks::after(MapPlace place) const {
    const bool ringFollows =
        place.number >= content_.numFixedLevels() && content_.numRingHosts() > 0;
    return {ringFollows ? MapPlace::Kind::ringSlot : place.kind, place.number + 1};
}

const std::vector<LevelEntry>& GradePacks::preKLevels() {
    try {
        if (preKLevels_.empty()) preKLevels_ = loadHosts(contentFolder_, PackId::PreK);
    } catch (const ContentError& error) {
        contentMistakes_ = error.mistakes();
    }
    return preKLevels_;
}

}  // namespace ravoz

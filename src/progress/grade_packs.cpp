/*
 * Switches between packs and carries the child's wins from one choice to the next. A choice loads
 * and checks the content first, and only then replaces content, active pack and `levels` together.
 * Progress passes through `kept_`, one table per pack that lasts as long as the object: loading
 * unites it with what the store offers, and saving adds the new state to it and writes the union.
 * So a win stays known even when the store cannot give it back.
 */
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

// What was won while the stored progress was away, and that progress.
std::string united(const std::string& stored, const std::string& fresh) {
    auto progress = LevelProgress::fromJson(fresh);
    const auto old = LevelProgress::fromJson(stored);
    // Without two readable tables there is nothing to unite, and the fresh one is stored alone.
    if (!progress || !old) return fresh;
    progress->unite(*old);
    return progress->toJson();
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
    // Begins with what this session knows, so its wins stay even if no text is accepted. The
    // reader may run several times, for set aside texts and the stored one; uniting makes their
    // order irrelevant.
    levels = kept_[current_];
    const bool stored = store_.read(file, [this](const std::string& text) {
        const auto read = LevelProgress::fromJson(text);
        if (read) levels.unite(*read);
        return read.has_value();
    });
    kept_[current_] = levels;
    if (!stored) store_.write(file, levels.toJson(levels != LevelProgress{}), united);
}

void GradePacks::finish(LevelProgress& progress, MapPlace place) const {
    progress.complete(place);
    progress.wake(after(place));
}

void GradePacks::saveAhead(MapPlace won) {
    // A copy takes the win, so `levels` stays unchanged while `kept_` and the store already have
    // it.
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

void GradePacks::save(const LevelProgress& progress) {
    LevelProgress& kept = kept_[current_];
    // Writes the union, not `progress` alone: after saveAhead `levels` still lacks the win, and a
    // saveWake would then store a table without it.
    kept.unite(progress);
    store_.write(progressFile(current_), kept.toJson(), united);
}

MapPlace GradePacks::after(MapPlace place) const {
    // With 36 fixed levels and ring hosts, level 35 leads to level 36, level 36 to slot 37 and
    // slot 52 to slot 53.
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

#pragma once

#include "app/game.h"
#include "engine/workers.h"
#include "menus/promo_settings.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace ravoz {

// Keeps the promotion settings in step with the promotion server: the links for parents and the
// promotions of the title. It works once, while the game starts, and ends in every case: with the
// server's document when that and all its files are there, else with the last good one, else with
// the one that ships with the game. What a server sends is not trusted: its files are small, few
// and unpacked beside the game before they are shown, and those that nobody names are deleted.
class PromoKit {
public:
    explicit PromoKit(Game& game);
    ~PromoKit();

    // Calls back once, no sooner than `minTime` from now. Later calls do nothing.
    void init(const std::string& key, Action callback, Millis minTime = Millis{0});

    // Of this build's store; empty until the callback, and in builds without promotions.
    StorePromoSettings settings;

    // The picture of a promotion; null when there is none that can be shown.
    std::shared_ptr<Picture> getImage(const std::string& fileName, const std::string& path,
                                      Size size) const;
    // One of them by chance, by its weighting. There must be one.
    const MainMenuPromo& selectWeightedOption(const std::vector<MainMenuPromo>& options);

private:
    struct Document;  // the settings of all stores

    using Paths = std::set<std::filesystem::path>;

    void received(const HttpAnswer& answer);
    void synchFiles();
    void arrived(const std::filesystem::path& file, bool image);
    void completeFileSynch(bool succeeded);
    // Unpacks them on a thread of their own. `done` gets those that can be shown.
    void tryOut(Paths pictures, std::function<void(const Paths&)> done);
    // Deletes the downloads that the settings don't name, nor `coming`, which may be whole the next
    // time.
    void removeDownloads(const StorePromoSettings& coming) const;
    Paths downloads() const;
    void loadStored();
    std::optional<Document> read(const std::string& text) const;
    Document shipped() const;

    Game& game_;
    Scope scope_;
    bool started_ = false;
    std::unique_ptr<Document> fresh_;  // the server's, while its files arrive
    std::vector<PromoFile> missing_;   // still to be looked for
    std::uintmax_t size_ = 0;          // of its files so far
    Paths shown_;                      // the downloaded pictures that can be
    Handle trying_;
    Job<Paths> trial_;
    std::optional<Workers> worker_;  // while there is something to try
    Action initializeCallback_;
    Millis startTime_{0}, minTime_{0};
};

}  // namespace ravoz

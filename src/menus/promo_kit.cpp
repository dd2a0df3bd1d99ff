/*
 * Brings the promotion settings up to date in a chain of callbacks: the document is fetched, its
 * files follow one after another, and downloaded pictures are unpacked on a worker thread before
 * they count. Each step either leads to the next or gives up, and both ways end in
 * completeFileSynch, which takes the new document or falls back on a stored one. Requests, timers
 * and polling hang on `scope_`, so ending it there stops whatever is still under way. The pictures
 * on disk are then tried out, getImage shows no others from there, and the caller is called back.
 */
#include "menus/promo_kit.h"

#include "engine/render/picture_header.h"
#include "engine/render/pixels.h"
#include "progress/stored_json.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <utility>

namespace ravoz {

using nlohmann::json;

namespace {

// Serves twice: as the limit for a single request and, through the timer in init, for the whole
// exchange with the server.
constexpr Millis kPatience{10000};
constexpr std::size_t kLongestDocument = 256 << 10, kMostFiles = 50;
constexpr std::uintmax_t kMostBytes = 4 << 20;  // of all files of a document
constexpr const char* kCache = "promokitSettings.txt";
constexpr const char* kShipped = "promokitDefaults.txt";
constexpr const char* kDownloaded = "<promokit>";

// A file of which nobody can tell the size is too large.
std::uintmax_t sizeOf(const std::filesystem::path& file) {
    std::error_code error;  // with it the largest number comes
    // One byte above the limit is still too much, but adding it to `size_` can't wrap round to a
    // small number as the largest one would.
    return std::min(std::filesystem::file_size(file, error), kMostBytes + 1);
}

// Apart from the game's own files.
std::string downloaded(const std::string& fileName) { return "promokit/" + fileName; }

}  // namespace

struct PromoKit::Document {
    json stores;
    std::string store;  // this build's

    // For a store that isn't there this adds a null entry. `stores` must be an object or null,
    // since nlohmann's json throws here for other kinds.
    json& entry() { return stores[store]; }
    StorePromoSettings settings() { return StorePromoSettings::fromJson(entry()); }
};

PromoKit::PromoKit(Game& game) : game_(game), scope_(game.engine) {}
// Stands here because the unique_ptr needs the whole Document to delete it, and the header only
// declares that type.
PromoKit::~PromoKit() = default;

void PromoKit::init(const std::string& key, Action callback, Millis minTime) {
    // Sets the mark and asks for its old value in one step. The callback of a second call is
    // dropped.
    if (std::exchange(started_, true)) return;
    if (!game_.flags.useSaveFiles) {  // no network and no cache
        Document document = shipped();
        settings = document.settings();
        return callback();
    }
    initializeCallback_ = std::move(callback);
    minTime_ = minTime;
    startTime_ = game_.engine.now();
    // An empty key is reported to whoever starts the game, while "none" goes without the server
    // quietly. Both end with the stored settings.
    if (key.empty()) game_.engine.alert({"WARNING", "No Key Set for PromoKit!", {"OK"}});
    if (key.empty() || key == "none" || game_.version.promoServer.empty())
        return completeFileSynch(false);

    // Limits all requests together. Each has its own limit, but with up to 50 files one after
    // another these could add up to minutes.
    scope_.after(kPatience, [this] { completeFileSynch(false); });
    game_.engine.http().get(
        scope_, game_.version.promoServer + "/pk/settings/" + key + ".js",
        [this](const HttpAnswer& answer) { received(answer); }, kPatience);
}

void PromoKit::received(const HttpAnswer& answer) {
    auto document = answer.failed || answer.status != 200 ? std::nullopt : read(answer.body);
    // `fresh_` is still null here, and from that completeFileSynch knows that it must not delete
    // downloads.
    if (!document) return completeFileSynch(false);
    fresh_ = std::make_unique<Document>(std::move(*document));
    missing_ = fresh_->settings().files;
    synchFiles();
}

// Fetches the next file that is not there yet.
void PromoKit::synchFiles() {
    const Files& files = game_.engine.files();
    const std::string suffix = game_.engine.stage().metrics().doubled ? "@2x" : "";
    // Passes over files that need no download and stops at the first that does. When this has
    // arrived and is found good, the function is called again and goes on with the rest, so one
    // download runs at a time. An empty list means that everything is there.
    while (!missing_.empty()) {
        // A copy, because erasing the first element would leave a reference to it invalid.
        const PromoFile file = missing_.front();
        missing_.erase(missing_.begin());
        // Checked before the name becomes part of a path or an address. One bad name refuses the
        // whole document.
        if (!isPlainFileName(file.fileName)) return completeFileSynch(false);
        const bool image = file.type == "image";
        // Pictures for the other kind of display are neither fetched nor missed: with plain pixels
        // an entry marked "@2x" is skipped.
        if (image && file.suffix != suffix) continue;
        const auto target = files.document(downloaded(file.fileName));
        if (files.hasDocument(downloaded(file.fileName))) {
            // Files from an earlier start count too, since the limit is for the document and not
            // for what is fetched today.
            size_ += sizeOf(target);
            continue;
        }
        game_.engine.http().download(
            scope_, game_.version.promoServer + "/pk/files/" + file.fileName, target,
            [this, target, image](const HttpAnswer& answer) {
                if (answer.failed || answer.status != 200) return completeFileSynch(false);
                arrived(target, image);
            },
            kPatience);
        return;
    }
    completeFileSynch(true);
}

// Decides on one download: other files by the sum of sizes alone, pictures also by unpacking them,
// which ends in a later frame. `judge` is therefore copied into the callback.
void PromoKit::arrived(const std::filesystem::path& file, bool image) {
    const auto judge = [this, file](bool good) {
        if (good) return synchFiles();
        game_.engine.report("promotion refused: " + file.filename().string());
        std::error_code error;
        // A refused file has to go, or synchFiles would find it at the next start and take it for
        // one that has arrived.
        std::filesystem::remove(file, error);
        completeFileSynch(false);
    };
    size_ += sizeOf(file);
    if (size_ > kMostBytes || !image) return judge(size_ <= kMostBytes);
    tryOut({file}, [judge](const Paths& good) { judge(!good.empty()); });
}

// The worker does the unpacking, and the result is asked for once a frame, so `done` runs on the
// game's thread and may change members.
void PromoKit::tryOut(Paths pictures, std::function<void(const Paths&)> done) {
    if (!worker_) worker_.emplace(1);
    trial_ = worker_->run<Paths>([pictures = std::move(pictures)] {
        Paths good = pictures;
        // The order counts: a file that isHarmless refuses doesn't get as far as readPixels.
        std::erase_if(good,
                      [](const auto& file) { return !isHarmless(file) || !readPixels(file); });
        return good;
    });
    trying_ = scope_.eachFrame([this, done = std::move(done)] {
        if (!trial_.ready()) return;
        const auto tell = done;  // which ends with this
        const Paths good = trial_.take();
        // Must come before `tell`, which may start the next trial and put a new handle into
        // `trying_`. Cancelling afterwards would stop that one.
        trying_.cancel();
        tell(good);
    });
}

PromoKit::Paths PromoKit::downloads() const {
    Paths files;
    std::error_code error;
    // Only the folder of this path is used. If it doesn't exist yet, the iterator takes the error
    // and the result is empty.
    const auto folder = game_.engine.files().document(downloaded("any")).parent_path();
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        if (entry.is_regular_file(error)) files.insert(entry.path());
    return files;
}

void PromoKit::removeDownloads(const StorePromoSettings& coming) const {
    std::set<std::string> named;
    for (const StorePromoSettings* all : {&settings, &coming})
        for (const PromoFile& file : all->files) named.insert(file.fileName);
    std::error_code error;
    for (const std::filesystem::path& file : downloads())
        if (!named.contains(file.filename().string())) std::filesystem::remove(file, error);
}

void PromoKit::completeFileSynch(bool succeeded) {
    // First of all, so that neither the timer nor a late answer can end the exchange a second
    // time.
    scope_.end();
    const std::unique_ptr<Document> fresh = std::exchange(fresh_, nullptr);
    if (succeeded) {
        // Test groups are drawn before the document is written. The cache so holds the outcome,
        // and later starts without a server stay in the same group.
        resolveTestGroups(fresh->entry(), game_.rng);
        game_.store.write(kCache, fresh->stores.dump());
        settings = fresh->settings();
    } else {
        loadStored();
    }
    // Without an answer nobody knows what the files are for that have arrived before.
    if (fresh) removeDownloads(fresh->settings());
    // Fills in single links that the chosen settings leave empty. A server that names just a
    // privacy policy keeps it and gets the shipped address for ratings.
    const StorePromoSettings::Links links = shipped().settings().links;
    if (settings.links.rateThisAppURL.empty()) settings.links.rateThisAppURL = links.rateThisAppURL;
    if (settings.links.privacyPolicy.empty()) settings.links.privacyPolicy = links.privacyPolicy;

    const auto finish = [this](const Paths& pictures) {
        shown_ = pictures;
        worker_.reset();
        // Holds the callback back for what is left of the least time: after 700 of 1100 ms it
        // waits 400 more. After a long exchange the difference is below zero and nothing is left
        // to wait for.
        const Millis passed = game_.engine.now() - startTime_;
        scope_.after(minTime_ - passed, initializeCallback_);
    };
    // `shown_` isn't stored, so pictures from earlier starts are tried out again at each start.
    const Paths stored = downloads();
    if (stored.empty()) return finish({});
    tryOut(stored, finish);
}

void PromoKit::loadStored() {
    // The reader's answer tells the store whether the text was of use. A text that read() refuses
    // leaves `settings` as they were.
    const bool cached = game_.store.read(kCache, [this](const std::string& text) {
        std::optional<Document> document = read(text);
        if (document) settings = document->settings();
        return document.has_value();
    });
    if (cached) return;
    Document document = shipped();
    settings = document.settings();
    // What a server once said stays, should it come back with the player's folder.
    game_.store.write(kCache, document.stores.dump(),
                      [](const std::string& stored, const std::string&) { return stored; });
}

// Nothing unless it holds the settings of this store, and no more than promotions need.
std::optional<PromoKit::Document> PromoKit::read(const std::string& text) const {
    // Before parsing, so an overlong text costs no work.
    if (text.size() > kLongestDocument) return std::nullopt;
    Document document{readJson(text), game_.version.appStore};
    const json& stores = document.stores;
    // The order matters: `contains` has to be true before a const json is asked for the key. In
    // the same way `!whole` below keeps settings() from an entry that isn't there.
    const bool whole =
        stores.is_object() && stores.contains(document.store) && stores[document.store].is_object();
    if (!whole || document.settings().files.size() > kMostFiles) return std::nullopt;
    return document;
}

PromoKit::Document PromoKit::shipped() const {
    // A missing resource becomes an empty text, which read() refuses, so both faults end in the
    // same report and in empty settings.
    auto document = read(game_.engine.files().readResource(kShipped).value_or(""));
    if (!document) {
        game_.engine.report(kShipped + std::string(" has no settings for ") +
                            game_.version.appStore);
        return {json::object(), game_.version.appStore};
    }
    resolveTestGroups(document->entry(), game_.rng);
    return std::move(*document);
}

std::shared_ptr<Picture> PromoKit::getImage(const std::string& fileName, const std::string& path,
                                            Size size) const {
    const ScreenLayout screen = game_.screen();
    if (size.w <= 0 || size.h <= 0 || size.w > screen.contentWidth || size.h > screen.contentHeight)
        return nullptr;
    const bool own = path == kDownloaded;
    if (own && !isPlainFileName(fileName)) return nullptr;
    const std::string name = own ? downloaded(fileName) : path + fileName;
    const Folder folder = own ? Folder::Documents : Folder::Resources;
    // The plain and the doubled file must both be found, and a downloaded one must also have
    // passed its trial, so it doesn't matter which of the two the display asks for.
    for (const bool doubled : {false, true}) {
        const PictureFile file = pictureFile(game_.engine.files(), name, folder, doubled);
        if (!file.found || (own && !shown_.contains(file.path))) return nullptr;
    }
    return std::make_shared<Picture>(name, size, folder);
}

// Takes the shares off a random number until it falls below zero. With shares of 0.75, 0.125 and
// 0.125 a draw of 0.8 leaves 0.05, then -0.075, and the second is chosen. The result refers into
// `options`, which has to outlive it.
const MainMenuPromo& PromoKit::selectWeightedOption(const std::vector<MainMenuPromo>& options) {
    const std::vector<double> all = shares(options);
    double left = game_.rng.real();
    for (std::size_t i = 0; i < all.size(); ++i)
        if ((left -= all[i]) < 0) return options[i];
    // Rounding can make the shares add up to slightly less than 1, and then a draw close to 1 gets
    // past them all.
    return options.back();
}

}  // namespace ravoz

// Makes the game's sounds from the recipes: make-sounds --recipes art/sounds --out Audio
#include "mp3.h"
#include "order.h"
#include "table.h"

#include <algorithm>
#include <chrono>
#include <exception>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;
using namespace sounds;

namespace {

// What is known of a finished sound. The engine reads the first five columns of index.tsv.
struct Made {
    // Kept as text, so that the row of an unchanged sound goes back into the index just as it was
    // read.
    std::string milliseconds, samples, lead, kind, channels, hash;
};

constexpr auto indexHead =
    "# file\tmilliseconds\tsamples\tsamples before the first\tkind\tchannels\tmade from\n";

// Without an index the map is empty, and every sound counts as new. The key is the bare name:
// "Audio/pop.mp3" is found under "pop".
std::map<std::string, Made> readIndex(const fs::path& file) {
    std::map<std::string, Made> index;
    if (fs::exists(file))
        for (const Row& r : readTable(file))
            index[fs::path(r.at(0)).stem()] = {r.at(1), r.at(2), r.at(3),
                                               r.at(4), r.at(5), r.at(6)};
    return index;
}

// Writes beside the old index and renames at the end, so a run that breaks off leaves no
// half-written index in its place.
void writeIndex(const fs::path& file, const std::map<std::string, Made>& index) {
    const auto unfinished = fs::path(file).concat(".new");
    std::ofstream out(unfinished);
    out << indexHead;
    for (const auto& [name, m] : index)
        out << "Audio/" << name << ".mp3\t" << m.milliseconds << '\t' << m.samples << '\t' << m.lead
            << '\t' << m.kind << '\t' << m.channels << '\t' << m.hash << '\n';
    // Closing first writes out what is still buffered, so the check below sees a full disk, too.
    out.close();
    if (!out) throw std::runtime_error("cannot write " + file.string());
    fs::rename(unfinished, file);
}

// Makes the orders on all cores, and shows now and then how far it is.
void makeAll(const std::vector<Order*>& orders, const fs::path& folder,
             std::map<std::string, Made>& index) {
    // Guards the counters, the error, the index and the progress line, which the workers share.
    std::mutex mutex;
    std::size_t next = 0, done = 0;
    std::exception_ptr error;
    auto shown = std::chrono::steady_clock::now();

    const auto work = [&] {
        // The lock is held whenever this condition is tested and while an order is picked, and let
        // go while the sound is made. After an error no worker picks another order, but those at
        // work finish theirs.
        for (std::unique_lock lock(mutex); next < orders.size() && !error;) {
            const Order& order = *orders[next++];
            lock.unlock();
            try {
                const Clip clip = order.make();
                writeMp3(clip, folder / (order.name + ".mp3"));
                lock.lock();
                Made& made = index[order.name];
                made.milliseconds = std::to_string(std::lround(clip.milliseconds()));
                made.samples = std::to_string(clip.length());
                made.lead = std::to_string(mp3Lead);
                made.kind = order.kind;
                made.channels = std::to_string(clip.channels.size());
                made.hash = order.recipe;
                ++done;
                if (const auto now = std::chrono::steady_clock::now();
                    now - shown > std::chrono::seconds(3)) {
                    std::cout << "sounds: " << done << " of " << orders.size() << std::endl;
                    shown = now;
                }
            } catch (const std::exception& e) {
                // The failure may come before or after the lock was taken again; locking twice
                // would throw in its turn.
                if (!lock.owns_lock()) lock.lock();
                error = std::make_exception_ptr(std::runtime_error(order.name + ": " + e.what()));
            }
        }
    };
    {
        // Leaving this block joins the threads, so the error is read when nobody can write it any
        // more.
        std::vector<std::jthread> workers;
        // hardware_concurrency may return 0 when the number is not known.
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back(work);
    }
    if (error) std::rethrow_exception(error);
}

// Compares the orders with the index of the last run, makes what changed and removes what no
// recipe names now. If an order fails, makeAll throws and the old index stays.
int run(const fs::path& recipes, const fs::path& folder) {
    std::vector<Order> orders;
    for (auto* of : {musicOrders, effectOrders, voiceOrders})
        for (Order& o : of(recipes)) orders.push_back(std::move(o));

    // A new maker makes everything anew: its own bytes are part of every recipe.
    const std::uint64_t maker = hash(contents("/proc/self/exe"));
    fs::create_directories(folder);
    const auto old = readIndex(folder / "index.tsv");
    std::map<std::string, Made> index;
    // These point into orders, which must not grow or move from here on.
    std::vector<Order*> wanted;
    for (Order& o : orders) {
        if (index.contains(o.name)) throw std::runtime_error("there are two recipes for " + o.name);
        // From here on recipe holds a hash, not the text; makeAll writes it into the index, where
        // the next run compares it.
        o.recipe = std::to_string(hash(o.recipe, maker));
        const auto known = old.find(o.name);
        // The file must be there as well, so deleting one mp3 is enough to have it made again.
        if (known != old.end() && known->second.hash == o.recipe &&
            fs::exists(folder / (o.name + ".mp3"))) {
            index[o.name] = known->second;
        } else {
            // The empty entry lets a second recipe of this name be noticed and keeps the old file
            // from being removed below.
            index[o.name] = {};
            wanted.push_back(&o);
        }
    }
    bool stale = false;
    // The removal stands before the "or": the other way round, the first removed file would keep
    // the rest from being removed.
    for (const auto& [name, made] : old)
        if (!index.contains(name)) stale = fs::remove(folder / (name + ".mp3")) || stale;
    if (wanted.empty() && !stale) return 0;

    if (!wanted.empty()) std::cout << "sounds: making " << wanted.size() << std::endl;
    // With nothing wanted but files removed, the workers end at once and the index is still
    // written without the old rows.
    makeAll(wanted, folder, index);
    writeIndex(folder / "index.tsv", index);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    fs::path recipes, folder;
    // Options come in pairs; a last one without a value is passed over, and the check below then
    // misses its folder.
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string_view option = arguments[i];
        if (option == "--recipes") recipes = arguments[i + 1];
        if (option == "--out") folder = arguments[i + 1];
    }
    if (recipes.empty() || folder.empty()) {
        std::cerr << "usage: make-sounds --recipes FOLDER --out FOLDER\n";
        return 2;
    }
    try {
        return run(recipes, folder);
    } catch (const std::exception& e) {
        std::cerr << "sounds: " << e.what() << std::endl;
        return 1;
    }
}

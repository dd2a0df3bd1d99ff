/*
 * Brings a folder of PNG files into line with a list of jobs, painting as little as it can. Each
 * job's content is hashed and compared with the list left by the last run; jobs that match and
 * still have both files are kept, files of names that are gone are removed, and the rest are
 * shared out among threads. The list is written twice, before painting with the kept pictures only
 * and afterwards with all, so a run that fails leaves no print for a picture it may have half
 * replaced.
 */
#include "render.h"

#include <cairo.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>

#include "svg.h"
#include "text.h"

namespace fs = std::filesystem;

namespace {

// Raise this when the same recipe is to come out differently.
constexpr int makerVersion = 1;

// A 64-bit FNV-1a hash over all that changes the pixels. The white mark is left out, since it only
// goes into the index, which is written anew each run.
std::string fingerprint(const Job& job) {
    std::uint64_t hash = 14695981039346656037ull;
    auto text = std::to_string(makerVersion) + " " + num(job.size.w) + " " + num(job.size.h) + " " +
                job.svg + (job.twin == 2 ? "" : std::to_string(job.twin));
    for (unsigned char c : text) hash = (hash ^ c) * 1099511628211ull;
    std::ostringstream out;
    out << std::hex << hash;
    return out.str();
}

void paint(const Job& job, int times, const fs::path& file) {
    // Rounds up before multiplying, so the twin is exactly so many times the plain size: 10.2
    // units give 11 and 22 pixels, not 11 and 21.
    int w = int(std::ceil(job.size.w)) * times, h = int(std::ceil(job.size.h)) * times;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, w, h);
    cairo_t* cairo = cairo_create(surface);
    paintSvg(svgDocument(job.svg, {0, 0, job.size.w, job.size.h}, job.size.w, job.size.h), cairo, w,
             h);
    cairo_destroy(cairo);
    auto part = file;
    // The name changes only once the PNG is complete, so a failed write leaves the old picture in
    // place.
    part += ".part";
    bool written = cairo_surface_write_to_png(surface, part.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    if (!written) throw std::runtime_error("cannot write " + file.string());
    fs::rename(part, file);
}

// On all cores; shows now and then how far it is.
void paintAll(const std::vector<const Job*>& jobs, const fs::path& folder) {
    std::atomic<std::size_t> next{0}, done{0};
    std::mutex talk;
    std::string trouble;
    auto shown = std::chrono::steady_clock::now();
    auto work = [&] {
        // Each thread draws the next free index from the shared counter, so no job is painted
        // twice.
        for (std::size_t i; (i = next++) < jobs.size();) {
            const Job& job = *jobs[i];
            try {
                paint(job, 1, folder / (job.name + ".png"));
                paint(job, job.twin, folder / (job.name + "@2x.png"));
            } catch (const std::exception& error) {
                // An exception that left a thread would end the program, so it is kept as text and
                // thrown again after the join.
                std::lock_guard lock(talk);
                trouble = job.name + ": " + error.what();
                // Lets the other threads finish the job they are on and then find none left.
                next = jobs.size();
                return;
            }
            std::lock_guard lock(talk);
            ++done;
            auto time = std::chrono::steady_clock::now();
            if (time - shown > std::chrono::seconds(2)) {
                shown = time;
                std::cout << "pictures: " << done << " of " << jobs.size() << std::endl;
            }
        }
    };
    std::vector<std::thread> workers;
    // hardware_concurrency may return 0 when it does not know.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back(work);
    for (auto& worker : workers) worker.join();
    if (!trouble.empty()) throw std::runtime_error(trouble);
}

// What the pictures of a folder were made from, by their names.
using Prints = std::map<std::string, std::string>;

// A list that does not exist reads as empty, so everything is painted.
Prints readPrints(const fs::path& list) {
    Prints prints;
    std::string name, print;
    for (std::ifstream in(list); in >> name >> print;) prints[name] = print;
    return prints;
}

void writePrints(const fs::path& list, const Prints& prints) {
    std::ofstream out(list);
    for (auto& [name, print] : prints) out << name << '\t' << print << '\n';
}

void writeIndex(const fs::path& file, const std::vector<Job>& jobs) {
    std::ofstream index(file);
    index << "name\twidth\theight\tnotes\n";
    for (auto& job : jobs)
        index << job.name << '\t' << num(job.size.w) << '\t' << num(job.size.h) << '\t'
              << (job.white ? "white" : "") << '\n';
}

}  // namespace

RenderCount render(const std::vector<Job>& jobs, const fs::path& folder) {
    RenderCount count;
    fs::create_directories(folder);
    auto list = folder / "made.tsv";
    auto before = readPrints(list);
    Prints now, kept;
    std::vector<const Job*> todo;
    for (auto& job : jobs) {
        auto& print = now[job.name] = fingerprint(job);
        auto file = folder / job.name;
        if (before.count(job.name) && before[job.name] == print &&
            fs::exists(file.string() + ".png") && fs::exists(file.string() + "@2x.png")) {
            kept[job.name] = print;
            continue;
        }
        fs::create_directories(file.parent_path());
        // Points into the caller's jobs, which stay put until paintAll has joined its threads.
        todo.push_back(&job);
    }
    for (auto& [old, unused] : before) {
        if (now.count(old)) continue;
        fs::remove(folder / (old + ".png"));
        fs::remove(folder / (old + "@2x.png"));
        ++count.removed;
    }
    // What is about to be painted counts as unmade, should this run end early.
    writePrints(list, kept);
    paintAll(todo, folder);
    writePrints(list, now);
    writeIndex(folder / "index.tsv", jobs);
    count.made = int(todo.size());
    count.kept = int(kept.size());
    return count;
}

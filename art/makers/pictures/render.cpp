#include "render.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>

#include "numbers.h"
#include "svg.h"

namespace fs = std::filesystem;

namespace {

// Raise this when the same recipe is to come out differently.
constexpr int makerVersion = 1;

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
    int w = int(std::ceil(job.size.w)) * times, h = int(std::ceil(job.size.h)) * times;
    auto text = svgDocument(job.svg, {0, 0, job.size.w, job.size.h}, job.size.w, job.size.h);
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()),
                                                   text.size(), &error);
    if (!handle) throw std::runtime_error(job.name + " cannot be read: " + error->message);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, w, h);
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, double(w), double(h)};
    bool fine = rsvg_handle_render_document(handle, cairo, &all, &error);
    cairo_destroy(cairo);
    g_object_unref(handle);
    auto part = file;
    part += ".part";
    if (fine) fine = cairo_surface_write_to_png(surface, part.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    if (!fine)
        throw std::runtime_error(job.name + " cannot be painted" +
                                 (error ? std::string(": ") + error->message : ""));
    fs::rename(part, file);
}

}  // namespace

RenderCount render(const std::vector<Job>& jobs, const fs::path& folder) {
    RenderCount count;
    fs::create_directories(folder);
    auto listFile = folder / "made.tsv";
    std::map<std::string, std::string> before, now;
    std::string name, hash;
    for (std::ifstream in(listFile); in >> name >> hash;) before[name] = hash;

    std::vector<const Job*> todo;
    for (auto& job : jobs) {
        now[job.name] = fingerprint(job);
        auto file = folder / job.name;
        if (before.count(job.name) && before[job.name] == now[job.name] &&
            fs::exists(file.string() + ".png") && fs::exists(file.string() + "@2x.png")) {
            ++count.kept;
            continue;
        }
        fs::create_directories(file.parent_path());
        todo.push_back(&job);
    }
    for (auto& [old, unused] : before) {
        if (now.count(old)) continue;
        fs::remove(folder / (old + ".png"));
        fs::remove(folder / (old + "@2x.png"));
        ++count.removed;
    }

    // What is about to be painted counts as unmade, should this run end early.
    auto writeList = [&](const std::map<std::string, std::string>& made) {
        std::ofstream list(listFile);
        for (auto& [picture, print] : made) list << picture << '\t' << print << '\n';
    };
    auto kept = now;
    for (auto* job : todo) kept.erase(job->name);
    writeList(kept);

    std::atomic<std::size_t> next{0}, done{0};
    std::mutex talk;
    std::string trouble;
    auto shown = std::chrono::steady_clock::now();
    auto work = [&] {
        for (std::size_t i; (i = next++) < todo.size();) {
            try {
                paint(*todo[i], 1, folder / (todo[i]->name + ".png"));
                paint(*todo[i], todo[i]->twin, folder / (todo[i]->name + "@2x.png"));
            } catch (const std::exception& error) {
                std::lock_guard lock(talk);
                trouble = error.what();
                next = todo.size();
                return;
            }
            std::lock_guard lock(talk);
            ++done;
            auto time = std::chrono::steady_clock::now();
            if (time - shown > std::chrono::seconds(2)) {
                shown = time;
                std::cout << "pictures: " << done << " of " << todo.size() << std::endl;
            }
        }
    };
    std::vector<std::thread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back(work);
    for (auto& worker : workers) worker.join();
    if (!trouble.empty()) throw std::runtime_error(trouble);
    count.made = int(todo.size());

    writeList(now);
    std::ofstream index(folder / "index.tsv");
    index << "name\twidth\theight\tnotes\n";
    for (auto& job : jobs)
        index << job.name << '\t' << num(job.size.w) << '\t' << num(job.size.h) << '\t'
              << (job.white ? "white" : "") << '\n';
    return count;
}

/*
 * Turns the recipes in effects.txt into orders, each of which can make one sound later.
 * effectOrders reads line by line: a line at the margin opens an effect, and the lines below it
 * that start with a space add layers. Nothing sounds while reading; an order's make runs mix,
 * which plays each layer as often as its settings say and adds the results into one channel. Room,
 * filters, trimming, volume, fades and loudness follow in that order, since each works on what the
 * step before left.
 */
#include "../order.h"
#include "../table.h"
#include "layer.h"

#include <algorithm>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace sounds {

namespace {

// One effect: its layers sound together. Its own settings: level, room, volume, length, end.
struct Effect {
    Layer whole;
    std::vector<Layer> layers;
};

// A small room: what is heard comes back a few times from its walls, ever duller.
void addRoom(Samples& samples, double amount) {
    // Every wall hears this copy, so one wall's echo does not feed the next.
    const Samples dry = samples;
    for (const double wall : {23.1, 29.7, 35.3, 41.9}) {
        const std::size_t delay = samplesIn(wall);
        Samples echo(dry.size());
        Filter dull = Filter::lowPass(4500, 0.5);
        // Each pass takes 0.72 of the echo one delay earlier through the low pass again, which is
        // why later returns are softer and duller.
        for (std::size_t i = delay; i < echo.size(); ++i)
            echo[i] = static_cast<float>(dull(static_cast<double>(dry[i - delay]) +
                                              0.72 * static_cast<double>(echo[i - delay])));
        for (std::size_t i = 0; i < echo.size(); ++i)
            samples[i] += static_cast<float>(amount * 0.5 * echo[i]);
    }
}

Clip mix(const Effect& effect) {
    // The fixed seed gives a recipe the same chance values on each run.
    Random random(7);
    std::uniform_real_distribution<double> around(-1, 1);
    Samples out;
    for (const Layer& layer : effect.layers) {
        const double times = layer.number("times", 1), every = layer.number("every", 100);
        for (int i = 0; i < static_cast<int>(times); ++i) {
            // In half tones: with "step" 2 and no "vary", the third time (i = 2) is 4 up, a ratio
            // of 2^(4/12) = 1.26.
            const double tones =
                layer.number("step", 0) * i + layer.number("vary", 0) * around(random);
            const Samples once = play(layer, std::exp2(tones / 12), random);
            const double at = layer.number("at", 0) + every * i +
                              (i ? layer.number("loose", 0) * around(random) : 0);
            // "loose" can push a start below zero, which samplesIn cannot turn into an unsigned
            // count.
            const std::size_t begin = samplesIn(std::max(0.0, at));
            const double gain = fromDecibels(layer.number("swell", 0) * i +
                                             layer.number("uneven", 0) * around(random));
            out.resize(std::max(out.size(), begin + once.size()));
            for (std::size_t s = 0; s < once.size(); ++s)
                out[begin + s] += static_cast<float>(gain * once[s]);
        }
    }
    if (const double room = effect.whole.number("room", 0); room > 0) {
        out.resize(out.size() + samplesIn(250));
        addRoom(out, room);
    }
    apply(Filter::highPass(60), out);
    apply(Filter::lowPass(14000), out);  // nothing hisses
    trim(out);
    if (const std::size_t most = samplesIn(effect.whole.number("length", 10000)); out.size() > most)
        out.resize(most);
    const Curve volume = effect.whole.curve("volume", 0);
    for (std::size_t i = 0; i < out.size(); ++i)
        out[i] *= static_cast<float>(
            fromDecibels(volume.at(static_cast<double>(i) / static_cast<double>(out.size()))));
    fadeIn(out, 0.5);
    // The fade takes at most a third of the sound: one of 30 ms gets 10 ms, not 15.
    fadeOut(out, std::min(effect.whole.number("end", 15),
                          1000.0 * static_cast<double>(out.size()) / rate / 3));
    Clip clip{{std::move(out)}};
    setLoudness(clip, voiceLoudness + effect.whole.number("level", 0));
    return clip;
}

}  // namespace

std::vector<Order> effectOrders(const std::filesystem::path& recipes) {
    const auto file = recipes / "effects.txt";
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::vector<Order> orders;
    std::shared_ptr<Effect> effect;
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        const bool inside = line.starts_with(' ');
        std::istringstream words(line.substr(0, line.find('#')));
        std::string name;
        if (!(words >> name)) continue;
        std::map<std::string, std::string> settings;
        for (std::string key, value; words >> key;) {
            if (!(words >> std::ws)) complain(file, number, "\"" + key + "\" has no value");
            if (words.peek() == '"') {
                words.get();
                std::getline(words, value, '"');
            } else {
                words >> value;
            }
            settings[key] = value;
        }
        if (!inside) {
            effect = std::make_shared<Effect>();
            effect->whole.settings = settings;
            orders.push_back({name, {}});
            // The order shares the effect, so it keeps it alive and also sees the layers that
            // later lines add.
            orders.back().make = [effect] { return mix(*effect); };
        } else if (effect) {
            effect->layers.push_back({name, settings, recipes});
            // The recording's bytes join the recipe, so a changed file under the same name counts
            // as a changed recipe.
            if (name == "say" || name == "recording")
                orders.back().recipe += contents(effect->layers.back().recording());
        } else {
            complain(file, number, "this layer belongs to no effect");
        }
        orders.back().recipe += line + "\n";
    }
    return orders;
}

}  // namespace sounds

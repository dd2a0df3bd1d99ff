#pragma once

#include "../audio.h"

#include <filesystem>
#include <map>
#include <random>
#include <string>

namespace sounds {

// A value that moves while the sound lasts: "400>900>600", evenly spaced from start to end.
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<double> points) : points_(std::move(points)) {}
    // `part` goes from 0 to 1.
    double at(double part) const;
    // The same along a scale of ratios, as the ear hears pitches.
    double glide(double part) const;

private:
    std::vector<double> points_{0};
};

// One layer of an effect as it stands in the recipe: "tone hz 400>900 for 80 decay 90".
struct Layer {
    std::string kind;
    std::map<std::string, std::string> settings;
    std::filesystem::path recipes;

    bool has(const std::string& key) const { return settings.contains(key); }
    std::string text(const std::string& key) const;
    double number(const std::string& key, double otherwise) const;
    Curve curve(const std::string& key, double otherwise) const;
    // "C5,E5": in Hz.
    std::vector<double> notes(const std::string& key) const;
    // The file of a "recording", or of a "say": a creature that speaks with our voice.
    std::filesystem::path recording() const;
};

using Random = std::mt19937;

// The layer once, `ratio` times as high as it is written.
Samples play(const Layer& layer, double ratio, Random& random);

}  // namespace sounds

// The recipe text, read into pictures made of layers. art/README.md explains the format.
#pragma once

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

// Where something was written, for messages: "hosts/bears.recipe:12".
struct Place {
    std::string file;
    int line = 0;
};

// A mistake in a recipe, told with its place.
class RecipeError : public std::runtime_error {
public:
    RecipeError(const Place& place, const std::string& what)
        : std::runtime_error(place.file + ":" + std::to_string(place.line) + ": " + what) {}
};

struct Size {
    double w = 0, h = 0;
};

// One thing laid on a picture: a kind ("text", "card", "eggplant"), plain words and options.
struct Layer {
    std::string kind;
    std::vector<std::string> words;
    std::map<std::string, std::string> options;
    std::vector<Layer> inside;
    Place place;

    bool has(const std::string& name) const { return options.count(name) > 0; }
    bool says(const std::string& word) const {
        return std::find(words.begin(), words.end(), word) != words.end();
    }
    std::string get(const std::string& name, const std::string& otherwise = "") const;
    double number(const std::string& name, double otherwise) const;
    std::vector<double> numbers(const std::string& name) const;
};

// A picture file to make, or a thing that only other pictures use.
struct Picture {
    std::string name;
    Size size;
    std::vector<Layer> layers;
    bool white = false;  // the game tints it, so it is made of nothing but white
    bool file = true;    // false for a thing
    Place place;
};

struct Recipes {
    std::vector<Picture> pictures;
    std::map<std::string, std::string> colours;
    std::map<std::string, std::filesystem::path> drawings;  // our own: "things/acorn" and its file

    // A drawing of the recipe's own folder, of things/, or of the folder in its name.
    const std::filesystem::path* drawing(const std::string& name, const Place& from) const;

    const Picture* find(const std::string& name) const;
    std::map<std::string, std::size_t> byName;
};

// Reads every .recipe file under the folder. Throws RecipeError.
Recipes readRecipes(const std::filesystem::path& folder);

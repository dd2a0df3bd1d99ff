// make-pictures: turns the recipes in art/pictures into the game's "Images" folder.
//
//   make-pictures --recipes art/pictures --out build/assets/Images [--packages
//   build/npm/node_modules] make-pictures ... --sheet /tmp/cards.png [FILTER]   also writes contact
//   sheets of pictures whose name holds FILTER
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <regex>
#include <string>

#include "compose.h"
#include "hosts.h"
#include "numbers.h"
#include "render.h"
#include "sheet.h"

namespace fs = std::filesystem;

namespace {

// The game's typeface goes along, in the weights it uses.
void copyFonts(const fs::path& packages, const fs::path& fonts) {
    fs::create_directories(fonts);
    for (auto [weight, name] : {std::pair{"500", "Medium"}, {"600", "SemiBold"}, {"700", "Bold"}})
        fs::copy_file(packages / "@fontsource/fredoka/files" /
                          (std::string("fredoka-latin-") + weight + "-normal.woff"),
                      fonts / (std::string("Fredoka-") + name + ".woff"),
                      fs::copy_options::update_existing);
    fs::copy_file(packages / "@fontsource/fredoka/LICENSE", fonts / "Fredoka-LICENCE.txt",
                  fs::copy_options::update_existing);
}

// "3  #f8312f  x 2.1 to 9.8, y 4 to 7.5  eye": what a recipe needs to pick parts.
void listParts(const Drawing& drawing) {
    static const std::regex fill("fill=\"(#[0-9a-fA-F]+)\"");
    for (std::size_t i = 0; i < drawing.parts.size(); ++i) {
        auto& part = drawing.parts[i];
        std::string colours;
        for (std::sregex_iterator match(part.begin(), part.end(), fill), end; match != end; ++match)
            colours += (*match)[1].str() + " ";
        auto ink = inkOf(drawing.before + part + drawing.after, drawing.canvas);
        std::cout << drawing.names[i] << "\t" << colours << "\tx " << num(ink.x) << " to "
                  << num(ink.x + ink.w) << ", y " << num(ink.y) << " to " << num(ink.y + ink.h)
                  << "\t" << drawing.ids[i] << "\n";
    }
}

// Contact sheets of the icon set, to choose from.
void showIcons(Drawings& drawings, Typeface& typeface, const fs::path& sheet,
               const std::string& filter) {
    std::vector<Job> jobs;
    for (auto& name : drawings.iconNames())
        if (name.find(filter) != std::string::npos)
            jobs.push_back({name, {32, 32}, false, drawings.icon(name)->whole()});
    auto folder = fs::temp_directory_path() / ("ravoz-icons-" + std::to_string(getpid()));
    render(jobs, folder);
    writeSheets(jobs, folder, sheet, typeface, 1);
    fs::remove_all(folder);
}

// The games show these up to 1.6 times as large as they are.
bool isSmallCard(const Picture& picture) {
    return picture.layers.front().kind == "card" && picture.size.w < 100;
}

int run(int count, char** words) {
    fs::path recipeFolder = "art/pictures", out = "build/assets/Images",
             packages = "build/npm/node_modules", sheet, icons;
    std::string parts;
    double scale = 1;
    std::string filter;
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        auto value = [&] {
            if (++i >= count) throw std::runtime_error(word + " wants a value");
            return std::string(words[i]);
        };
        if (word == "--recipes")
            recipeFolder = value();
        else if (word == "--out")
            out = value();
        else if (word == "--packages")
            packages = value();
        else if (word == "--sheet")
            sheet = value();
        else if (word == "--scale")
            scale = std::stod(value());
        else if (word == "--parts")
            parts = value();
        else if (word == "--icons")
            icons = value();
        else if (!(sheet.empty() && icons.empty()) && filter.empty() && word[0] != '-')
            filter = word;
        else
            throw std::runtime_error("I do not know " + word);
    }

    auto recipes = readRecipes(recipeFolder);
    Drawings drawings(packages);
    if (!parts.empty()) {
        auto* own = recipes.drawing(parts, {});
        auto* drawing = own ? &drawings.file(*own) : drawings.icon(parts);
        if (!drawing) throw std::runtime_error("there is no drawing called " + parts);
        listParts(drawings.apart(*drawing));
        return 0;
    }
    Typeface typeface(packages);
    if (!icons.empty()) {
        showIcons(drawings, typeface, icons, filter);
        return 0;
    }
    Composer composer(recipes, drawings, typeface);
    std::vector<Job> jobs;
    for (auto& picture : recipes.pictures) {
        if (!picture.file) continue;
        try {
            jobs.push_back({picture.name, picture.size, picture.white, composer.compose(picture),
                            isSmallCard(picture) ? 3 : 2});
        } catch (const RecipeError&) {
            throw;
        } catch (const std::exception& error) {
            throw RecipeError(picture.place, error.what());
        }
    }
    for (auto& job : hostPictures(recipeFolder / "hosts")) jobs.push_back(std::move(job));
    auto made = render(jobs, out);
    copyFonts(packages, out.parent_path() / "Fonts");
    std::cout << "pictures: " << made.made << " made, " << made.kept << " kept, " << made.removed
              << " removed" << std::endl;

    if (!sheet.empty()) {
        std::vector<Job> shown;
        for (auto& job : jobs)
            if (std::regex_search(job.name, std::regex(filter))) shown.push_back(job);
        if (shown.empty()) throw std::runtime_error("no picture is called " + filter);
        writeSheets(shown, out, sheet, typeface, scale);
    }
    return 0;
}

}  // namespace

int main(int count, char** words) {
    try {
        return run(count, words);
    } catch (const std::exception& error) {
        std::cerr << "make-pictures: " << error.what() << std::endl;
        return 1;
    }
}

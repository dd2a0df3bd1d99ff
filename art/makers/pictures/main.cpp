// make-pictures: turns the recipes in art/pictures into the game's "Images" folder.
//
//   make-pictures --recipes art/pictures --out build/assets/Images
//
// "--sheet FILE.png [FILTER]" also writes contact sheets of the pictures whose names hold FILTER;
// "--icons FILE.png [FILTER]" shows drawings to choose from, and "--parts NAME" takes one apart.
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <map>
#include <regex>
#include <string>

#include "compose.h"
#include "hosts.h"
#include "render.h"
#include "sheet.h"
#include "text.h"

namespace fs = std::filesystem;

namespace {

// The game's typeface goes along, in the weights it uses.
void copyFonts(const fs::path& packages, const fs::path& fonts) {
    // The folder must exist before copy_file. A font is copied again only if the package's file is
    // newer than the copy; "fredoka-latin-500-normal.woff" becomes "Fredoka-Medium.woff".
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
    // Finds hexadecimal fills only; a part painted with a named colour or a gradient is listed
    // without a colour.
    static const std::regex fill("fill=\"(#[0-9a-fA-F]+)\"");
    for (std::size_t i = 0; i < drawing.parts.size(); ++i) {
        auto& part = drawing.parts[i];
        std::string colours;
        for (std::sregex_iterator match(part.begin(), part.end(), fill), end; match != end; ++match)
            colours += (*match)[1].str() + " ";
        // Each part is measured inside the drawing's own wrapping, because definitions and the
        // outer group can change where and how it is painted.
        auto ink = inkOf(drawing.before + part + drawing.after, drawing.canvas);
        std::cout << drawing.names[i] << "\t" << colours << "\tx " << num(ink.x) << " to "
                  << num(ink.x + ink.w) << ", y " << num(ink.y) << " to " << num(ink.y + ink.h)
                  << "\t" << drawing.ids[i] << "\n";
    }
}

// Contact sheets of the icon set, to choose from.
void showIcons(Drawings& drawings, Typeface& typeface, const fs::path& sheet,
               const std::string& filter) {
    // The filter is plain text here, found anywhere in the name, unlike the regular expression
    // that run uses for the recipes' pictures.
    std::vector<Job> jobs;
    for (auto& name : drawings.iconNames())
        if (name.find(filter) != std::string::npos)
            jobs.push_back({name, {32, 32}, false, drawings.icon(name)->whole()});
    // The process number keeps two runs at the same time out of each other's folder.
    auto folder = fs::temp_directory_path() / ("ravoz-icons-" + std::to_string(getpid()));
    render(jobs, folder);
    writeSheets(jobs, folder, sheet, typeface, 1);
    fs::remove_all(folder);
}

// The games show these up to 1.6 times as large as they are.
bool isSmallCard(const Picture& picture) {
    // Needs a picture with at least one layer, as front() of an empty list is undefined. The limit
    // is strict: a card 99 wide is small, one 100 wide is not.
    return picture.layers.front().kind == "card" && picture.size.w < 100;
}

// What the command line asks for. An empty sheet, icons or parts means that it was not asked for;
// the default folders are relative to the working directory.
struct Wishes {
    fs::path recipes = "art/pictures", out = "build/assets/Images",
             packages = "build/npm/node_modules", sheet, icons;
    std::string parts, filter;
    double scale = 1;
};

Wishes read(int count, char** words) {
    Wishes wishes;
    // Points into wishes, so that one lookup serves all options that take a path.
    const std::map<std::string, fs::path*> folders{{"--recipes", &wishes.recipes},
                                                   {"--out", &wishes.out},
                                                   {"--packages", &wishes.packages},
                                                   {"--sheet", &wishes.sheet},
                                                   {"--icons", &wishes.icons}};
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        // Moves i on to the value, so the loop does not meet it again as an option.
        auto value = [&] {
            if (++i >= count) throw std::runtime_error(word + " wants a value");
            return std::string(words[i]);
        };
        if (auto folder = folders.find(word); folder != folders.end())
            *folder->second = value();
        else if (word == "--scale")
            wishes.scale = std::stod(value());
        else if (word == "--parts")
            wishes.parts = value();
        else if (!(wishes.sheet.empty() && wishes.icons.empty()) && wishes.filter.empty() &&
                 word[0] != '-')
            wishes.filter = word;
        else
            throw std::runtime_error("I do not know " + word);
    }
    return wishes;
}

std::vector<Job> picturesOf(const Recipes& recipes, Composer& composer) {
    std::vector<Job> jobs;
    for (auto& picture : recipes.pictures) {
        if (!picture.file) continue;
        try {
            // The last value is 3 for small cards, which the games enlarge, and 2 for the others.
            jobs.push_back({picture.name, picture.size, picture.white, composer.compose(picture),
                            isSmallCard(picture) ? 3 : 2});
        } catch (const RecipeError&) {
            // Passes through unchanged; the handler below gives other errors the place of the
            // picture in the recipes.
            throw;
        } catch (const std::exception& error) {
            throw RecipeError(picture.place, error.what());
        }
    }
    return jobs;
}

// Does one of three things: lists the parts of a drawing, shows icons, or makes all pictures. The
// first two return before anything is written to the output folder.
void run(const Wishes& wishes) {
    auto recipes = readRecipes(wishes.recipes);
    Drawings drawings(wishes.packages);
    if (!wishes.parts.empty()) {
        // A drawing of our own wins over an icon of the same name.
        auto* own = recipes.drawing(wishes.parts, {});
        auto* drawing = own ? &drawings.file(*own) : drawings.icon(wishes.parts);
        if (!drawing) throw std::runtime_error("there is no drawing called " + wishes.parts);
        return listParts(drawings.apart(*drawing));
    }
    Typeface typeface(wishes.packages);
    if (!wishes.icons.empty()) return showIcons(drawings, typeface, wishes.icons, wishes.filter);

    Composer composer(recipes, drawings, typeface);
    auto jobs = picturesOf(recipes, composer);
    // Recipes and hosts share one list, so a single render call covers both and its counts are
    // those of the whole run.
    for (auto& job : hostPictures(wishes.recipes / "hosts")) jobs.push_back(std::move(job));
    auto made = render(jobs, wishes.out);
    // The fonts land beside the pictures: build/assets/Images gives build/assets/Fonts.
    copyFonts(wishes.packages, wishes.out.parent_path() / "Fonts");
    std::cout << "pictures: " << made.made << " made, " << made.kept << " kept, " << made.removed
              << " removed" << std::endl;

    if (wishes.sheet.empty()) return;
    std::vector<Job> shown;
    // Searches anywhere in the name, so "^UI/" shows just the names that begin that way. If
    // nothing matches, the run fails, though the pictures are already made.
    for (auto& job : jobs)
        if (std::regex_search(job.name, std::regex(wishes.filter))) shown.push_back(job);
    if (shown.empty()) throw std::runtime_error("no picture is called " + wishes.filter);
    writeSheets(shown, wishes.out, wishes.sheet, typeface, wishes.scale);
}

}  // namespace

int main(int count, char** words) {
    try {
        // Reading the words inside the try lets a wrong option end like any other error: one line
        // on stderr and exit code 1.
        run(read(count, words));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "make-pictures: " << error.what() << std::endl;
        return 1;
    }
}

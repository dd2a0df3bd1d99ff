#include "hosts.h"

#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <stdexcept>

#include "text.h"

namespace fs = std::filesystem;

namespace {

using Names = std::vector<std::string>;

std::string readDrawing(const fs::path& file) {
    static const std::regex comment("<!--[^]*?-->");
    return std::regex_replace(readFile(file), comment, "");
}

// How a figure looks: the kit has an eye and a mouth of each of these names.
struct Look {
    std::string eye = "open";
    std::string mouth = "smile";
    Names without = {};  // classes left out
    Names only = {};     // if any: nothing but these classes is drawn
};

// One animal. Its drawing places "#eye", "#mouth" and "#beak" of the kit; every look is the same
// drawing with other eyes and mouths, so all layers of a figure lie exactly on each other.
class Figure {
public:
    Figure(const std::string& kit, const fs::path& file) : text_(kit + readDrawing(file)) {}

    bool has(const std::string& mark) const { return text_.find(mark) != std::string::npos; }

    std::string draw(const std::string& pose, const Look& look) {
        auto text = text_ + "<g id=\"eye\"><use href=\"#eye-" + look.eye + "\"/></g>" +
                    "<g id=\"mouth\"><use href=\"#mouth-" + look.mouth + "\"/></g>" +
                    "<g id=\"beak\"><use href=\"#beak-" + look.mouth + "\"/></g>";
        // Walking figures turn their faces to where they go.
        if (pose == "path" || pose == "pair")
            replaceAll(text, "class=\"turn\"", "transform=\"translate(7 0)\"");
        for (auto& name : look.without)
            replaceAll(text, "class=\"" + name + "\"", "visibility=\"hidden\"");
        for (auto& name : look.only)
            replaceAll(text, "class=\"" + name + "\"", "visibility=\"visible\"");
        // Several looks may lie in one picture, so each copy has names of its own.
        auto copy = "c" + std::to_string(++copies_) + "-";
        for (auto* before : {"id=\"", "href=\"#", "url(#"}) replaceAll(text, before, before + copy);
        auto svg = "<use href=\"#" + copy + pose + "\"/>";
        if (!look.only.empty()) svg = "<g visibility=\"hidden\">" + svg + "</g>";
        return "<defs>" + text + "</defs>" + svg;
    }

    // Skin over the eyes: the figure without its eyes, seen through holes of this shape.
    std::string skin(const std::string& pose, const std::string& hole, const Names& without) {
        auto id = "m" + std::to_string(++copies_);
        return "<mask id=\"" + id +
               "\" maskUnits=\"userSpaceOnUse\" x=\"-400\" y=\"-400\" width=\"800\" "
               "height=\"800\"><g stroke=\"#fff\" stroke-width=\"2.5\">" +
               draw(pose, {.eye = hole, .only = {"eyes", "whites"}}) +
               "</g></mask><g mask=\"url(#" + id + ")\">" + draw(pose, {.without = without}) +
               "</g>";
    }

    std::string closedEyes(const std::string& pose) {
        return skin(pose, "hole", {"eyes", "whites"}) +
               draw(pose, {.eye = "asleep", .only = {"eyes"}});
    }

private:
    std::string text_;
    int copies_ = 0;
};

std::string moved(double x, double y, double scale, const std::string& svg) {
    return "<g transform=\"translate(" + num(x) + " " + num(y) + ") scale(" + num(scale) + ")\">" +
           svg + "</g>";
}

std::vector<double> numbers(const std::string& text) {
    std::istringstream in(text);
    std::vector<double> result;
    for (double value; in >> value;) result.push_back(value);
    return result;
}

using Row = std::map<std::string, std::string>;

std::vector<Row> readTable(const fs::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("there is no table " + file.string());
    std::vector<Row> rows;
    Names columns;
    for (std::string line; std::getline(in, line);) {
        if (line.empty() || line[0] == '#') continue;
        Names cells;
        std::istringstream parts(line);
        for (std::string cell; std::getline(parts, cell, '\t');) cells.push_back(cell);
        if (columns.empty()) {
            columns = cells;
            continue;
        }
        if (cells.size() != columns.size())
            throw std::runtime_error(file.string() + ": this row has " +
                                     std::to_string(cells.size()) + " columns, not " +
                                     std::to_string(columns.size()) + ": " + line);
        Row row;
        for (std::size_t i = 0; i < cells.size(); ++i) row[columns[i]] = cells[i];
        rows.push_back(row);
    }
    return rows;
}

constexpr Size mapSize{308, 254};

// Walking figures are drawn on a board four times as large as the picture; a narrow rim stays free.
std::string onPath(Size size, double times, const std::string& svg) {
    return moved(0.025 * size.w * times, 0.045 * size.h * times, 0.95 * times / 4, svg);
}

// A blank figure and one picture for each thing its face can do. `ending` is "Title" for the large
// ones of the grade chooser, "Front" for those of a pair that turns to the child when it stands.
void addFaces(std::vector<Job>& jobs, Figure& figure, const std::string& pose,
              const std::string& stem, const std::string& ending, Size size, double times) {
    auto add = [&](const std::string& part, const std::string& svg) {
        jobs.push_back({"UI/" + stem + part + ending,
                        {size.w * times, size.h * times},
                        false,
                        onPath(size, times, svg)});
    };
    const Names face{"eyes", "whites", "mouth", "hair"};
    add("", figure.draw(pose, {.without = face}));
    for (auto [part, mouth] : std::map<std::string, std::string>{
             {"Smile", "smile"}, {"BigSmile", "laugh"}, {"OpenMouth", "round"}})
        add(part, figure.draw(pose, {.mouth = mouth, .only = {"mouth"}}));
    for (auto [part, eye] : std::map<std::string, std::string>{
             {"LookLeft", "left"}, {"LookOut", "out"}, {"LookRight", "right"}})
        add(part, figure.draw(pose, {.eye = eye, .only = {"eyes", "whites"}}));
    for (auto [part, eye] : std::map<std::string, std::string>{
             {"Blink", "laughing"}, {"Eyebrows", "brow"}, {"EyebrowsUp", "raised-brow"}})
        add(part, figure.draw(pose, {.eye = eye, .only = {"eyes"}}));
    add("Lids",
        figure.skin(pose, "lid", face) + figure.draw(pose, {.eye = "lid-edge", .only = {"eyes"}}));
    if (figure.has("class=\"hair\"")) add("Hair", figure.draw(pose, {.only = {"hair"}}));
}

void addHost(std::vector<Job>& jobs, Figure figure, const Row& row) {
    double middleX = mapSize.w / 2, middleY = mapSize.h / 2;
    jobs.push_back({"UI/selection" + row.at("map"), mapSize, false,
                    moved(middleX, middleY, 1, figure.draw("map", {}))});
    auto lids = numbers(row.at("lids")), size = numbers(row.at("size"));
    if (lids.size() != 4 || size.size() != 2)
        throw std::runtime_error("hosts.tsv: " + row.at("key") +
                                 " wants 4 numbers for its lids and 2 for its size");
    jobs.push_back(
        {"UI/eyelids" + row.at("map"),
         {lids[0], lids[1]},
         false,
         moved(lids[0] / 2 - lids[2], lids[1] / 2 - lids[3], 1, figure.closedEyes("map"))});
    Size small{size[0], size[1]};
    jobs.push_back(
        {"UI/worldIcon" + row.at("path"), small, false, onPath(small, 1, figure.draw("path", {}))});
    if (row.at("faces") == "-") return;
    auto stem = "worldIcon" + row.at("faces");
    bool pair = figure.has("id=\"pair\"");
    addFaces(jobs, figure, pair ? "pair" : "path", stem, "", small, 1);
    if (pair) addFaces(jobs, figure, "pair-front", stem, "Front", small, 1);
    if (row.at("chooser") == "yes") addFaces(jobs, figure, "path", stem, "Title", small, 2);
}

// The pieces of the presenter; each is drawn around the middle of its picture.
void addPresenter(std::vector<Job>& jobs, Figure figure) {
    auto add = [&](const std::string& name, Size size, const std::string& svg) {
        jobs.push_back({"UI/" + name, size, false, moved(size.w / 2, size.h / 2, 1, svg)});
    };
    for (auto [piece, size] : std::map<std::string, Size>{{"legs", {193, 309}},
                                                          {"leftArm", {62, 176}},
                                                          {"rightArm", {237, 303}},
                                                          {"torso", {116, 137}},
                                                          {"head", {256, 268}}})
        add(piece, size, figure.draw(piece, {}));
    add("headSpeaks", {256, 268}, figure.draw("head", {.mouth = "laugh"}));
    add("eyelids", {157, 49}, moved(-12, 0, 1, figure.closedEyes("head")));
}

}  // namespace

std::vector<Job> hostPictures(const fs::path& folder) {
    std::vector<Job> jobs;
    auto kit = readDrawing(folder / "kit.svg");
    for (auto& row : readTable(folder / "hosts.tsv"))
        addHost(jobs, Figure(kit, folder / (row.at("key") + ".svg")), row);
    addPresenter(jobs, Figure(kit, folder / "presenter.svg"));
    return jobs;
}

std::string hostFigure(const fs::path& drawing, bool whole, bool asleep) {
    auto kit = readDrawing(drawing.parent_path() / "kit.svg");
    auto look = asleep ? Look{.eye = "asleep", .without = {"whites"}} : Look{};
    auto svg = Figure(kit, drawing).draw(whole ? "map" : "head", look);
    // Names and styles hold for a whole picture, and every host has fur of its own.
    auto own = drawing.stem().string() + "-";
    for (auto* before : {"id=\"", "href=\"#", "url(#", "class=\""})
        replaceAll(svg, before, before + own);
    static const std::regex style("\\.([a-z][-a-z0-9]*)(?=\\s*[,{])");
    return std::regex_replace(svg, style, "." + own + "$1");
}

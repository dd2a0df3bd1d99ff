#include <algorithm>
#include <cmath>
#include <numbers>

#include "content/tables/characters.h"
#include "content/tables/shared_tables.h"

namespace ravoz {

namespace {

constexpr double kFramesASecond = 60;

constexpr Point kPathOffset = CharacterEntry::kPathOffset;
// A host's figure is about 50 high: its feet come to stand 5 units below the middle of the path.
constexpr double kFigureAbovePath = kPathOffset.y + 25 - 5;
constexpr double kFindBesideHost = 36;
constexpr double kStoneBelowPath = 10;
constexpr double kStarAbovePath = 28, kStarAboveFinish = 30;

class GroundReader {
public:
    GroundReader(const std::filesystem::path& folder, LevelDetails& details, Mistakes& mistakes)
        : file_(folder, "shared/grounds.txt", mistakes), details_(details), mistakes_(mistakes) {}

    void read() {
        for (const Line& line : file_.lines()) {
            const std::vector<std::string> words = line.words();
            const auto size = words.size() == 3 ? pointFrom(words[2], 'x') : std::nullopt;
            if (words[0] != "ground" || !size) {
                mistakes_.add(file_.place(line), "expected \"ground NAME 840x240\"");
                continue;
            }
            details_.backgroundOptions[words[1]] = {words[1], size->x, size->y, 0, 0};
            path_.clear();
            for (const Line& part : line.inside) {
                if (part.first() == "path")
                    readPath(part);
                else if (part.first() == "walk")
                    readWalk(part);
                else
                    mistakes_.add(file_.place(part), "a ground has a path and walks");
            }
        }
    }

private:
    struct Walk {
        std::vector<double> stops;
        double star = 0, seconds = 1;
        double hops = 0, height = 0, sways = 0, degrees = 0;
        std::string joy;
    };

    void readPath(const Line& line) {
        for (const std::string& word : line.entries()) {
            const auto point = pointFrom(word, ',');
            if (!point || (!path_.empty() && point->x <= path_.back().x))
                return mistakes_.add(file_.place(line),
                                     "a path runs from left to right, x,y by x,y");
            path_.push_back(*point);
        }
    }

    double heightAt(double x) const {
        const auto next = std::ranges::find_if(path_, [x](Point p) { return p.x >= x; });
        if (next == path_.begin()) return path_.front().y;
        if (next == path_.end()) return path_.back().y;
        const Point from = next[-1];
        return from.y + (next->y - from.y) * (x - from.x) / (next->x - from.x);
    }

    // Where the middle of a host's figure stands, in the path group.
    Point hostAt(double x) const { return {x - kPathOffset.x, heightAt(x) - kFigureAbovePath}; }

    void readWalk(const Line& line) {
        Walk walk;
        for (const Line& part : line.inside) {
            const std::string word = part.first();
            std::vector<double> numbers;
            for (const std::string& value : splitWords(part.rest()))
                if (const auto one = realNumber(value)) numbers.push_back(*one);
            const bool two = numbers.size() == 2;
            if (word == "stops")
                walk.stops = numbers;
            else if (word == "joy")
                walk.joy = part.rest();
            else if (word == "star" && numbers.size() == 1)
                walk.star = numbers[0];
            else if (word == "time" && numbers.size() == 1)
                walk.seconds = numbers[0];
            else if (word == "hops" && two)
                walk.hops = numbers[0], walk.height = numbers[1];
            else if (word == "sways" && two)
                walk.sways = numbers[0], walk.degrees = numbers[1];
            else
                mistakes_.add(
                    file_.place(part),
                    "a walk has stops, star, time, \"hops 3 by 15\" or \"sways 4 by 5\", joy");
        }
        if (path_.empty() || walk.stops.size() < 2 || !std::ranges::is_sorted(walk.stops) ||
            walk.star <= walk.stops.back() || walk.seconds <= 0)
            return mistakes_.add(
                file_.place(line),
                "needs a path, its stops from left to right and the star behind them");
        addWalk(line.rest(), walk);
    }

    void addWalk(const std::string& name, const Walk& walk) {
        std::vector<PathAnimation>& stretches = details_.waypoints[name];
        for (std::size_t stop = 0; stop < walk.stops.size(); ++stop) {
            const bool last = stop + 1 == walk.stops.size();
            const double from = walk.stops[stop], to = last ? walk.star : walk.stops[stop + 1];
            PathAnimation& stretch = stretches.emplace_back();
            stretch.start = hostAt(from);
            stretch.finish =
                last ? Point{to, heightAt(to) - kStarAbovePath + kStarAboveFinish} : hostAt(to);
            // The number lies before the host's feet, so that it can be read; what the youngest
            // find lies beside them.
            const bool finds = !walk.joy.empty();
            const double beside = finds ? kFindBesideHost : 0, below = finds ? 0 : kStoneBelowPath;
            stretch.textOffset = {
                beside, heightAt(from + beside) + below - kPathOffset.y - stretch.start->y};
            record(stretch, walk, from, to);
        }
        if (walk.joy.empty()) return;
        std::vector<MoveOption>& moves = details_.moveOptions[name];
        for (std::size_t stop = 0; stop + 1 < walk.stops.size(); ++stop) {
            MoveOption& move = moves.emplace_back();
            move.inPlaceAnim.id = walk.joy;
            move.animation.id = "jumptopos";
            move.animation.duration =
                std::chrono::milliseconds(static_cast<int>(walk.seconds * 1000));
        }
    }

    // One point for every frame, starting and stopping softly.
    void record(PathAnimation& stretch, const Walk& walk, double from, double to) {
        const int frames = static_cast<int>(std::lround(walk.seconds * kFramesASecond));
        for (int frame = 1; frame <= frames; ++frame) {
            const double t = static_cast<double>(frame) / frames;
            Point point = hostAt(from + (to - from) * t * t * (3 - 2 * t));
            point.y -= walk.height * std::abs(std::sin(std::numbers::pi * walk.hops * t));
            stretch.origpath.push_back(point);
        }
        if (walk.sways == 0) return;
        stretch.charAnim.animType = "wobble";
        stretch.charAnim.degrees = walk.degrees;
        stretch.charAnim.frequency = 2 * std::numbers::pi * walk.sways / walk.seconds;
    }

    const ContentFile file_;
    LevelDetails& details_;
    Mistakes& mistakes_;
    std::vector<Point> path_;  // the middle of the ground's path
};

}  // namespace

void readGrounds(const std::filesystem::path& contentFolder, LevelDetails& details,
                 Mistakes& mistakes) {
    GroundReader(contentFolder, details, mistakes).read();
}

}  // namespace ravoz

/*
 * Turns shared/grounds.txt into the walks, moves, scenery and grounds of a LevelDetails.
 * GroundReader first gathers the walks written outside a ground, then gives each ground a copy of
 * them plus its own, and WalkLayer lays these over the ground's path, one stretch for each stop.
 * WalkLayer relies on the checks made before: at least two stops in order, and a path that has
 * points and runs from left to right. Bad lines are noted in the shared Mistakes and reading goes
 * on. Y grows downwards.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "content/tables/characters.h"
#include "content/tables/effect_names.h"
#include "content/tables/shared_tables.h"

namespace ravoz {

namespace {

constexpr double kFramesASecond = 60;
constexpr double kQuickest = 0.1, kSlowest = 10;  // seconds

constexpr Vec2 kPathOffset = CharacterEntry::kPathOffset;
// A host's figure is about 50 high: its feet come to stand 5 units below the middle of the path.
constexpr double kFeetBelowPath = 5, kFigureAbovePath = kPathOffset.y + 25 - kFeetBelowPath;
// The 5 units up cancel kFeetBelowPath, so for a host on the path a find lies on its middle, 42 to
// the right.
constexpr Vec2 kFindFromFeet{42, -kFeetBelowPath};
constexpr Vec2 kTrailFromMiddle{-8, 20};
constexpr std::chrono::milliseconds kTrail{80};  // where it sets off: more would hide the host
constexpr double kStoneBelowPath = 15;
constexpr double kStarAbovePath = 28, kStarAboveFinish = 30;

// A walk as it is written, whatever ground it leads over.
struct Walk {
    std::string name;
    // Lifts start with one 0 because atStop needs a last entry to fall back on; readPart never
    // puts an empty list in its place.
    std::vector<double> stops, lifts{0};
    bool flat = false;
    double star = 0, seconds = 1;
    double hops = 0, height = 0, sways = 0, degrees = 0;
    // Of a living host.
    std::vector<std::string> joy;
    // A "moves" line replaces only the motion and the trail's name. The trail's time and offset
    // stay as set here, and addMoves fills in the duration.
    AnimationInfo moves{
        .id = "none", .particleDuration = kTrail, .particleOffset = kTrailFromMiddle};
    std::vector<Vec2> finds{kFindFromFeet};
    std::optional<WalkScenery> passes;
};

// Of a list with an entry for each stop, the last one holds for all further stops.
template <class T>
const T& atStop(const std::vector<T>& list, std::size_t stop) {
    // The list must not be empty, or size() - 1 wraps round and the index is out of range. With
    // lifts 0 and 12, stop 0 gets 0 and stops 1, 2 and 3 get 12.
    return list[std::min(stop, list.size() - 1)];
}

// "pond 290x48 1 152,-12", and degrees where it is turned.
std::optional<WalkScenery> sceneryFrom(const std::vector<std::string>& words) {
    // The example has four words and so a rotation of 0. A fifth word that is no number rejects
    // the whole line.
    if (words.size() != 4 && words.size() != 5) return {};
    const auto size = pointFrom(words[1], 'x'), offset = pointFrom(words[3], ',');
    const auto stop = wholeNumber(words[2]);
    const auto rotation = words.size() == 5 ? realNumber(words[4]) : 0;
    if (!size || !offset || !stop || !rotation) return {};
    return WalkScenery{words[0], size->x, size->y, *stop, *offset, *rotation};
}

// False when a walk has no such line.
bool readPart(const Line& part, Walk& walk) {
    const std::string word = part.first();
    const std::vector<std::string> values = splitWords(part.rest());
    std::vector<double> numbers;
    std::vector<Vec2> points;
    // Words that are neither numbers nor points drop out here, which lets "hops 3 by 15" give the
    // two numbers 3 and 15.
    for (const std::string& value : values) {
        if (const auto one = realNumber(value)) numbers.push_back(*one);
        if (const auto one = pointFrom(value, ',')) points.push_back(*one);
    }
    const auto isJoy = [](const std::string& joy) {
        return joy == "hop" || joy == "spin" || joy == "wiggle";
    };
    if (word == "stops") {
        walk.stops = numbers;
    } else if (word == "lifts" && !numbers.empty()) {
        walk.lifts = numbers;
    } else if (word == "flat") {
        walk.flat = true;
    } else if (word == "star" && numbers.size() == 1) {
        walk.star = numbers[0];
    } else if (word == "time" && numbers.size() == 1) {
        walk.seconds = numbers[0];
    } else if (word == "hops" && numbers.size() == 2) {
        walk.hops = numbers[0], walk.height = numbers[1];
    } else if (word == "sways" && numbers.size() == 2) {
        walk.sways = numbers[0], walk.degrees = numbers[1];
    } else if (word == "joy" && std::ranges::all_of(values, isJoy)) {
        walk.joy = values;
    } else if (word == "moves" && !values.empty()) {
        walk.moves.id = values[0];
        if (values.size() > 1) walk.moves.particles = values[1];
    } else if (word == "finds" && !points.empty()) {
        walk.finds = points;
    } else if (word == "passes") {
        walk.passes = sceneryFrom(values);
        return walk.passes.has_value();
    } else {
        return false;
    }
    return true;
}

// Lays a walk over the path of one ground.
class WalkLayer {
public:
    WalkLayer(const Walk& walk, const std::vector<Vec2>& path) : walk_(walk), path_(path) {}

    // Stops 100 and 300 with the star at 500 give two stretches, 100 to 300 and 300 to 500.
    std::vector<PathAnimation> stretches() const {
        std::vector<PathAnimation> all;
        for (std::size_t stop = 0; stop < walk_.stops.size(); ++stop) {
            const bool last = stop + 1 == walk_.stops.size();
            const double from = walk_.stops[stop], to = last ? walk_.star : walk_.stops[stop + 1];
            const double lift = atStop(walk_.lifts, stop), nextLift = atStop(walk_.lifts, stop + 1);
            PathAnimation& stretch = all.emplace_back();
            stretch.start = hostAt(from, lift);
            // The star's place is given without kPathOffset and comes out 2 below the path: 28 up,
            // 30 down. Any other finish equals the start of the next stretch.
            stretch.finish = last ? Vec2{to, heightAt(to) - kStarAbovePath + kStarAboveFinish}
                                  : hostAt(to, nextLift);
            stretch.textOffset = textOffset(stop);
            record(stretch, from, to, lift, nextLift);
        }
        return all;
    }

private:
    // Interpolates between the path points around x and holds the end heights beyond them: on the
    // path 0,100 100,140, x 25 gives 110 and x 150 gives 140. The divisor is above 0, since the
    // point before `next` lies left of x.
    double heightAt(double x) const {
        if (walk_.flat) x = walk_.stops.front();
        const auto next = std::ranges::find_if(path_, [x](Vec2 p) { return p.x >= x; });
        if (next == path_.begin()) return path_.front().y;
        if (next == path_.end()) return path_.back().y;
        const Vec2 from = next[-1];
        return from.y + (next->y - from.y) * (x - from.x) / (next->x - from.x);
    }

    // Where the middle of a host's figure stands, in the path group.
    Vec2 hostAt(double x, double lift) const {
        return {x - kPathOffset.x, heightAt(x) - lift - kFigureAbovePath};
    }

    // The number lies before the host's feet, so that it can be read; what the youngest find lies
    // beside them, on the path unless the host has left it.
    Vec2 textOffset(std::size_t stop) const {
        // kPathOffset.y cancels out, leaving 20 from the host's middle down to the path. Without a
        // lift, the number thus lies 35 below that middle.
        constexpr double kToPath = kFigureAbovePath - kPathOffset.y;
        if (walk_.joy.empty()) return {0, kToPath + kStoneBelowPath};
        // Stops 0 and 1 both take the first find, and stop 2 takes the second.
        const Vec2 find = atStop(walk_.finds, std::max<std::size_t>(stop, 1) - 1);
        const double x = walk_.stops[stop];
        // On a slope the path has another height beside the host than under it, and the difference
        // is added. A lifted host isn't on the path and gets none.
        const double slope =
            atStop(walk_.lifts, stop) == 0 ? heightAt(x + find.x) - heightAt(x) : 0;
        return {find.x, kToPath + kFeetBelowPath + find.y + slope};
    }

    // One point for every frame, starting and stopping softly.
    void record(PathAnimation& stretch, double from, double to, double lift,
                double nextLift) const {
        const int frames = static_cast<int>(std::lround(walk_.seconds * kFramesASecond));
        // Frame 0 is left out, as `start` holds that point, and the last frame has t = 1, so the
        // recording ends exactly at the goal. The easing turns t 0.25 into 0.15625 and leaves 0.5
        // as it is.
        for (int frame = 1; frame <= frames; ++frame) {
            const double t = static_cast<double>(frame) / frames, gone = t * t * (3 - 2 * t);
            Vec2 point = hostAt(std::lerp(from, to, gone), std::lerp(lift, nextLift, gone));
            // The absolute sine makes one arc for each hop: 3 hops touch down at t 1/3, 2/3 and 1.
            // It runs on t and not on the eased value, so each hop takes the same time.
            point.y -= walk_.height * std::abs(std::sin(std::numbers::pi * walk_.hops * t));
            stretch.origpath.push_back(point);
        }
        if (walk_.sways == 0) return;
        stretch.charAnim.animType = "wobble";
        stretch.charAnim.degrees = walk_.degrees;
        // 4 sways in 2 seconds come to 4 pi, about 12.57 radians a second. readWalk has made sure
        // that the seconds aren't 0.
        stretch.charAnim.frequency = 2 * std::numbers::pi * walk_.sways / walk_.seconds;
    }

    const Walk& walk_;
    const std::vector<Vec2>& path_;  // its middle
};

class GroundReader {
public:
    GroundReader(const std::filesystem::path& folder, LevelDetails& details, Mistakes& mistakes)
        : file_(folder, "shared/grounds.txt", mistakes), details_(details), mistakes_(mistakes) {}

    void read() {
        std::vector<Walk> everywhere;
        // Walks get a pass of their own, so that one written below a ground still holds for it.
        for (const Line& line : file_.lines())
            if (line.first() == "walk") readWalk(line, everywhere);
        for (const Line& line : file_.lines())
            if (line.first() != "walk") readGround(line, everywhere);
    }

private:
    // The walks are a copy, so what this ground adds stays with it. Its own walks come last, and
    // one with the name of a shared walk overwrites those stretches for this ground.
    void readGround(const Line& line, std::vector<Walk> walks) {
        const std::vector<std::string> words = line.words();
        const auto size = words.size() == 3 ? pointFrom(words[2], 'x') : std::nullopt;
        if (words[0] != "ground" || !size)
            return mistakes_.add(file_.place(line), "expected \"ground NAME 840x240\" or a walk");
        details_.backgroundOptions[words[1]] = {words[1], size->x, size->y, 0, 0};
        details_.named.pictures.try_emplace("Images/UI/" + words[1] + ".png", file_.place(line));
        std::vector<Vec2> path;
        for (const Line& part : line.inside) {
            if (part.first() == "path")
                readPath(part, path);
            else if (part.first() == "walk")
                readWalk(part, walks);
            else
                mistakes_.add(file_.place(part), "a ground has a path and walks");
        }
        if (path.empty()) return mistakes_.add(file_.place(line), "has no path");
        for (const Walk& walk : walks)
            details_.waypoints[words[1]][walk.name] = WalkLayer(walk, path).stretches();
    }

    void readPath(const Line& line, std::vector<Vec2>& path) {
        for (const std::string& word : file_.entries(line, mistakes_)) {
            // An x equal to the one before is refused too. The first bad point ends the reading,
            // with the points before it kept.
            const auto point = pointFrom(word, ',');
            if (!point || (!path.empty() && point->x <= path.back().x))
                return mistakes_.add(file_.place(line),
                                     "a path runs from left to right, x,y by x,y");
            path.push_back(*point);
        }
    }

    void readWalk(const Line& line, std::vector<Walk>& walks) {
        Walk walk{.name = line.rest()};
        for (const Line& part : line.inside) {
            file_.endsHere(part, mistakes_);
            if (!readPart(part, walk))
                mistakes_.add(file_.place(part),
                              "a walk has stops, star, time, \"hops 3 by 15\", \"sways 4 by 5\", "
                              "and what the top of this file says of living hosts");
        }
        for (const std::string& fault :
             {kMotions.faultOf(walk.moves.id), kTrails.faultOf(walk.moves.particles)})
            if (!fault.empty()) mistakes_.add(file_.place(line), fault);
        // Two stops may share an x, but the star must lie beyond the last one. A refused walk
        // isn't kept, so WalkLayer can call front() on the stops unchecked.
        if (walk.stops.size() < 2 || !std::ranges::is_sorted(walk.stops) ||
            walk.star <= walk.stops.back())
            return mistakes_.add(file_.place(line),
                                 "needs its stops from left to right and the star behind them");
        if (walk.seconds < kQuickest || walk.seconds > kSlowest)
            return mistakes_.add(file_.place(line), "takes 0.1 to 10 seconds from stop to stop");
        // Stops count from 1 here: a walk with three stops allows 1 to 3.
        if (walk.passes && (walk.passes->stop < 1 || walk.passes->stop > std::ssize(walk.stops)))
            return mistakes_.add(file_.place(line), "passes something at a stop that it hasn't");
        if (!walk.joy.empty()) addMoves(walk);
        if (walk.passes)
            details_.named.pictures.try_emplace("Images/UI/" + walk.passes->image + ".png",
                                                file_.place(line));
        walks.push_back(std::move(walk));
    }

    // Gives one move for each stop, as long as a stretch: 1.5 seconds become 1500 milliseconds.
    // The tables go by the walk's name alone, so a later living walk of that name replaces these
    // moves, whichever ground it belongs to.
    void addMoves(const Walk& walk) {
        std::vector<MoveOption> moves;
        for (std::size_t stop = 0; stop < walk.stops.size(); ++stop) {
            moves.push_back({{atStop(walk.joy, stop)}, walk.moves});
            moves.back().animation.duration =
                std::chrono::milliseconds(std::lround(walk.seconds * 1000));
        }
        details_.moveOptions[walk.name] = std::move(moves);
        if (walk.passes) details_.walkScenery[walk.name] = *walk.passes;
    }

    const ContentFile file_;
    LevelDetails& details_;
    Mistakes& mistakes_;
};

}  // namespace

void readGrounds(const std::filesystem::path& contentFolder, LevelDetails& details,
                 Mistakes& mistakes) {
    GroundReader(contentFolder, details, mistakes).read();
}

}  // namespace ravoz

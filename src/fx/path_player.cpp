/*
 * Plays a recorded path by showing one prepared point a frame. preparePath smooths the points and
 * fits their number to the wanted time, so that the frame callback only has to walk along a list.
 * Each walk has its own Playback, kept alive by its callback, which adds the wobble, hop or
 * turning and at last cancels itself and calls back.
 */
#include "fx/path_player.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace ravoz {

namespace {

constexpr double kFramesASecond = 60;

double toDegrees(double radians) { return radians * 180 / std::numbers::pi; }

Vec2 between(Vec2 a, Vec2 b, double share) {
    return {a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share};
}

// Every point lags behind the recorded one; the larger the span, the more.
std::vector<Vec2> smooth(std::vector<Vec2> path, double span) {
    // Each point builds on the one already smoothed before it. With a span of 3 the share is a
    // half: 0, 10, 10 becomes 0, 5, 7.5. Spans start at 1, which changes nothing.
    for (std::size_t i = 1; i < path.size(); ++i)
        path[i] = between(path[i - 1], path[i], 2 / (span + 1));
    return path;
}

// So many points that the walk takes `frames` frames.
std::vector<Vec2> settime(const std::vector<Vec2>& path, double frames) {
    const double count = static_cast<double>(path.size()), step = count / frames;
    std::vector<Vec2> timed{path.front()};
    if (count < frames) {
        const double follow = 2 / (std::ceil(3 / step) + 1);
        for (double i = 1; i < frames; ++i) {
            const double place = i * step, low = std::floor(place), high = std::ceil(place);
            // Keeps both indices inside the path and ends a little early: 10 points over 60 frames
            // give 49, not 60.
            if (high >= count - 1) break;
            const Vec2 there =
                between(path[std::size_t(low)], path[std::size_t(high)], place - low);
            timed.push_back(between(
                timed.back(), {std::floor(there.x + 0.5), std::floor(there.y + 0.5)}, follow));
        }
    } else {
        for (double i = 1; i < count; ++i) {
            // The step is at least 1 here, so the index below never goes under zero. With 64
            // points over 60 frames, place reaches 64 at i = 60, which makes 61 points with the
            // first.
            const double place = std::floor(i * step);  // counted from 1
            if (place > count) break;
            timed.push_back(between(timed.back(), path[std::size_t(place) - 1], 0.5));
        }
    }
    return timed;
}

}  // namespace

std::vector<Vec2> preparePath(const PathAnimation& animation) {
    std::vector<Vec2> path = animation.origpath;
    // settime reads the first point, so an empty path must not get there.
    if (path.empty()) return path;
    if (animation.smoothing > 0) path = smooth(std::move(path), animation.smoothing);
    if (animation.time > 0) path = settime(path, animation.time * kFramesASecond);
    return path;
}

struct PathPlayer::Playback {
    NodeRef who;
    std::vector<Vec2> path;
    PathAnimation::CharAnim motion;
    Action done;
    std::size_t frame = 1;  // the point to show, from 1
    Handle handle;

    void step() {
        if (frame > path.size()) {
            handle.cancel();
            // Emptied before it is called, so that it can run only once.
            if (done) std::exchange(done, nullptr)();
            return;
        }
        show(path[frame - 1]);
        ++frame;
    }

    void show(Vec2 p) {
        // The frequency is in radians a second: about 6.28 makes one full swing a second.
        const double swing = std::sin(double(frame) * motion.frequency / kFramesASecond);
        if (motion.animType == "wobble") who->rotation = motion.degrees * swing;
        if (motion.animType == "hop") p.y += motion.height * swing;
        if (motion.animType == "follow" && path.size() > 1) turn();
        who->place(p);
    }

    // Towards the way it goes, by the shorter side.
    void turn() {
        // The heading leads into the point now shown. The first point has none before it and
        // borrows the heading of the second.
        const std::size_t to = std::max<std::size_t>(frame, 2) - 1;
        const Vec2 a = path[to - 1], b = path[to];
        const double heading = toDegrees(std::atan2(b.y - a.y, b.x - a.x));
        // Between -180 and 180: from 170 to a heading of -170 it is 20, not -340.
        const double off = std::remainder(heading - who->rotation, 360);
        who->rotation += off * 2 / (1 + motion.smoothing);
    }
};

Handle PathPlayer::animateCharacter(const NodeRef& who, const PathAnimation& animation,
                                    Action done) {
    auto playback = std::make_shared<Playback>(
        Playback{who, preparePath(animation), animation.charAnim, std::move(done)});
    // Nothing is played for an empty path, and done is not called.
    if (playback->path.empty()) return {};
    playback->handle = scope_.eachFrame([playback] { playback->step(); });
    return playback->handle;
}

}  // namespace ravoz

/*
 * Defines the motions that an actor can be given by name, as rows of a constant table. A row pairs
 * a `start` function, which sets the actor up, with an optional `frame` function for its further
 * course, and adds flags. The two talk through fields of the actor: what `start` leaves in yv, ty,
 * tr or `frame`, the other reads, so a row must join functions that fit. Some starts hand the
 * course to the scope as transitions instead. Code finds a row through actorKind.
 */
#include "fx/actor_kinds.h"

#include "app/tablet.h"
#include "content/tables/effect_names.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr double kEdge = 700;      // where travellers leave the screen, from its left or top
// Twice kEdge, the way from one edge to the other, so a looping traveller needs its full time for
// one crossing.
constexpr double kJourney = 1400;  // what they cover in their time
constexpr double kGone = 0.01;     // the scale of what has left

// To show the node again, both its alpha and its scale must be given back, as startDisappearLoop
// does.
void hide(Node& node) {
    node.alpha = 0;
    node.scale(kGone);
}

// The clock of the engine runs for it from now on.
void begin(Actors& actors, const ActorRef& actor, Millis duration) {
    actor->startTime = actors.game().engine.now();
    actor->animTime = duration;
}

// ---- in place ----

void startNone(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
}

void startHop(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    actor->yv = -0.3;
}

// Past ty the node is mirrored back above it, and yv turns round with seven tenths of its size:
// with ty at 100, a y of 104 becomes 96, and a yv of 0.2 becomes -0.14. Bounces therefore get
// lower.
void hop(Actors&, const ActorRef& actor) {
    actor->yv += 0.02;
    if (actor->node->y <= actor->ty) return;
    actor->node->y = 2 * actor->ty - actor->node->y;
    actor->yv *= -0.7;
}

void floating(Actors&, const ActorRef& actor) {
    ++actor->frame;
    // The height is worked out from ty afresh, so the swing of 4 to either side cannot drift. The
    // rotation below is added up instead, and swings because the sine changes its sign.
    actor->node->y = actor->ty + 4 * std::sin(actor->frame / 2.0);
    actor->node->rotation -= 2 * std::sin(actor->frame / 2.0);
}

void startShake(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    // The rotation at the start is kept as the rest that shake() measures from.
    actor->tr = actor->node->rotation;
    actor->rv = -0.4;
}

void startBasketShake(Actors& actors, const ActorRef& actor, Millis duration) {
    // Must come first, since it sets an rv that the next line replaces by a gentler one.
    startShake(actors, actor, duration);
    actor->rv = -0.2;
    // From here on the actor is of the kind "shake", so whoever asks for its kind no longer finds
    // "basketShake".
    actor->animation = actorKind("shake");
}

void shake(Actors&, const ActorRef& actor) {
    actor->rv = actor->spring(actor->rv, 0.5, 0.005, actor->node->rotation - actor->tr);
}

void startRustle(Actors& actors, const ActorRef& actor, Millis duration) {
    // At least a millisecond, so animTime is not zero.
    begin(actors, actor, std::max(duration, Millis{1}));
    Rng& rng = actors.game().rng;
    actor->tr = actor->node->rotation;
    actor->xv = rng.real() / 2;
    actor->yv = rng.real() / 2;
    actor->rv = 0.4 * (rng.real() / 2 - 0.5);
}

void rustle(Actors&, const ActorRef& actor) {
    const Node& node = *actor->node;
    actor->xv = actor->spring(actor->xv, 0.4, 0.004, node.x - actor->tx);
    actor->yv = actor->spring(actor->yv, 0.4, 0.004, node.y - actor->ty);
    actor->rv = actor->spring(actor->rv, 0.4, 0.004, node.rotation - actor->tr);
}

// Its row has no frame function, so unlike startRustle it need not note the rotation to come back
// to.
void startSmallRustle(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, std::max(duration, Millis{1}));
    Rng& rng = actors.game().rng;
    actor->xv = rng.real();
    actor->yv = rng.real();
    actor->rv = 0.4 * (rng.real() - 0.5);
}

// ---- growing and shrinking ----

void startBalloon(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    actor->sv = 0.01;
}

// Whole numbers as template parameters make each pair a plain function that the table can point
// to: <4, 5> stands for 0.4 and 0.005. The spring is measured from a trackScale of 1.
template <int Damping, int Stiffness>  // tenths and thousandths
void springyScale(Actors&, const ActorRef& actor) {
    actor->sv = actor->spring(actor->sv, Damping / 10.0, Stiffness / 1000.0, actor->trackScale - 1);
}

void startToyBox(Actors& actors, const ActorRef& actor, Millis duration) {
    // Tablets of an even shape show less beside the toys.
    actor->initScale = isTablet(actors.game().engine) ? 0.95 : 1;
    begin(actors, actor, duration);
    actor->sv = -0.01;
    // Half size is 0.5 short of the 1 that springyScale measures from, so the box has a way to
    // grow.
    actor->trackScale = 0.5;
}

// ---- transitions ----

void startSpin(Actors& actors, const ActorRef& actor, Millis duration) {
    // From 0 to initR - 720 are two whole turns more than the angle needs: an initR of 30 ends at
    // -690, which looks the same as 30. begin() is not called here; the end comes from `done`,
    // which resets the actor.
    actor->node->rotation = 0;
    actor->stickerAnim = actors.scope().move(
        actor->node, {.rotation = actor->initR - 720,
                      .time = duration,
                      .ease = Ease::inOutQuad,
                      .done = [&actors, actor] { actors.resetItemAnim(actor); }});
}

void startDisappear(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    actor->node->rotation = actor->initR;
    actor->stickerAnim = actors.scope().move(
        actor->node, {.xScale = 1.4,
                      .yScale = 1.4,
                      .alpha = 0,
                      .time = duration,
                      .ease = Ease::inQuad,
                      .done = [&actors, actor] { actors.resetItemAnim(actor); }});
}

void startDisappearLoop(Actors& actors, const ActorRef& actor, Millis duration) {
    // A timer or transition left from an earlier start would otherwise cut into this one.
    actor->stickerTimer.cancel();
    actor->stickerAnim.cancel();
    startDisappear(actors, actor, duration);
    // With a duration of 2000 ms the fade ends at 2000, where its `done` resets the actor; this
    // timer acts at 2500, and the actor is back in full at 3000.
    actor->stickerTimer = actors.scope().after(duration + 500ms, [&actors, actor] {
        // A transition starts from the values it finds, so hiding the node first makes it grow
        // from almost nothing.
        hide(*actor->node);
        const double scale = actor->initScale;
        actor->stickerAnim = actors.scope().move(
            actor->node,
            {.xScale = scale, .yScale = scale, .alpha = 1, .time = 500ms, .ease = Ease::inQuad});
    });
}

void startPopOutGrowIn(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    const Node& node = *actor->node;
    // Takes 300 ms whatever the duration, and doubles the present scale rather than initScale. The
    // handle is not kept in stickerAnim, so cancelling that does not stop it.
    actors.scope().move(actor->node, {.xScale = 2 * node.xScale,
                                      .yScale = 2 * node.yScale,
                                      .alpha = 0,
                                      .time = 300ms,
                                      .ease = Ease::outQuart});
}

// ---- to the rest position ----

void startJumpToPos(Actors& actors, const ActorRef& actor, Millis duration) {
    begin(actors, actor, duration);
    // At least a millisecond, as it divides below.
    const double time = std::max(duration, Millis{1}).count();
    actor->xv = (actor->initX - actor->startX) / time;
    // Over the whole time this would climb 70, but arc() turns it round past the middle, so the
    // top lies about 35 above the line.
    actor->yv = -70 / time;
    actor->ty = actor->node->y;
    actor->animY = 0;
}

// Above the straight line from where it started to its rest, which may lie higher or lower.
void arc(const ActorRef& actor) {
    Node& node = *actor->node;
    // The height above the line is summed up apart from node.y, which is set afresh below. Kinds
    // that use arc() are therefore marked yHeld.
    actor->animY += actor->yv * actor->tDelta.count();
    const double way = actor->initX - actor->startX;
    // A quarter of the way from a ty of 400 to an initY of 200, the line is at 350. Without any
    // way to go sideways the share is 1, which gives the rest height and avoids dividing by zero.
    const double line =
        std::lerp(actor->ty, actor->initY, way == 0 ? 1 : (node.x - actor->startX) / way);
    // The sway of 4 would dip below the line near both ends; the minimum with 0 prevents it.
    node.y = line + std::min(actor->animY + 4 * std::sin(actor->frame / 2.0), 0.0);
    actor->shadowFollows();
    // Absolute values make the test hold for jumps to the left and to the right.
    const bool pastTheMiddle = 2 * std::abs(node.x - actor->startX) > std::abs(way);
    // Only a negative yv is turned, so this happens once in a jump.
    if (actor->yv < 0 && pastTheMiddle) actor->yv = -actor->yv;
    ++actor->frame;
}

void floatToPos(Actors&, const ActorRef& actor) {
    arc(actor);
    actor->node->rotation -= 2 * std::sin(actor->frame / 2.0);
}

void jumpToPos(Actors& actors, const ActorRef& actor) {
    if (!actor->slow) return floatToPos(actors, actor);
    arc(actor);
    // A slow actor turns by at most 1 a call instead of 2, and takes three times as many calls for
    // one swing.
    actor->node->rotation -= std::sin(actor->frame / 6.0);
}

// Squashed flat in a moment and round again in the next; then `done`.
void squash(Actors& actors, const ActorRef& actor, double much, Millis time, Action done) {
    // With `much` at 0.075 and an initScale of 1, the node goes to 1.075 by 0.925 and back. Each
    // half takes `time`, so `done` comes after twice that.
    Scope& scope = actors.scope();
    actor->stickerAnim = scope.move(
        actor->node, {.xScale = (1 + much) * actor->initScale,
                      .yScale = (1 - much) * actor->initScale,
                      .time = time,
                      .done = [&scope, actor, time, done = std::move(done)] {
                          actor->stickerAnim = scope.move(actor->node, {.xScale = actor->initScale,
                                                                        .yScale = actor->initScale,
                                                                        .time = time,
                                                                        .done = done});
                      }});
}

void startGiftBounce(Actors& actors, const ActorRef& actor, Millis duration) {
    actor->giftBounce = true;
    actor->giftBouncePause = false;
    // The duration counts from the take-off, as begin() waits until the squash is over.
    squash(actors, actor, 0.075, 25ms, [&actors, actor, duration] {
        begin(actors, actor, duration);
        actor->yv = -0.45;
    });
}

void giftBounce(Actors& actors, const ActorRef& actor) {
    // This goes on during the pause too, which is why the end of the squash sets yv anew.
    actor->yv += 0.04;
    if (actor->node->y < actor->ty || actor->giftBouncePause) return;
    // Set before the squash begins, so that further calls on the ground do not start another one.
    actor->giftBouncePause = true;
    squash(actors, actor, 0.025, 20ms, [actor] {
        actor->yv = -0.25;
        // The actor may have sunk past ty while it was squashed.
        actor->node->y = actor->ty;
        actor->giftBounce = true;
        actor->giftBouncePause = false;
    });
}

// ---- across the screen ----

void startDart(Actors& actors, const ActorRef& actor, Millis duration) {
    const Millis time = std::max(duration, Millis{1});
    begin(actors, actor, time);
    // The actor's kind must be set before this runs, since its direction is read here. In 7000 ms
    // the speed is 0.2 for each millisecond; kLeft makes it -0.2 along x.
    const Vec2 speed = actor->animation->direction * (kJourney / time.count());
    actor->xv = speed.x;
    actor->yv = speed.y;
}

// Past the edge that it travels to, it has left or comes in again on the other side.
void edge(const ActorRef& actor) {
    const ActorKind& kind = *actor->animation;
    const auto across = [&](double& place, double way) {
        // Multiplying by the direction lets one comparison serve both sides: going left, an x of
        // -710 gives 710 and is past the edge, and a looping actor is put at 700, on the right. A
        // direction of 0 leaves that axis alone.
        if (way == 0 || place * way <= kEdge) return;
        if (kind.loops)
            place = -way * kEdge;
        else
            hide(*actor->node);
    };
    across(actor->node->x, kind.direction.x);
    across(actor->node->y, kind.direction.y);
}

void dart(Actors&, const ActorRef& actor) { edge(actor); }

void startWalk(Actors& actors, const ActorRef& actor, Millis duration) {
    startDart(actors, actor, duration);
    // For a sideways direction startDart leaves yv at 0, so the push for the first hop has to
    // follow it.
    actor->yv = -0.3;
}

void walk(Actors& actors, const ActorRef& actor) {
    edge(actor);
    hop(actors, actor);
}

void startWaddle(Actors& actors, const ActorRef& actor, Millis duration) {
    startDart(actors, actor, duration);
    actor->rv = -0.4;
}

template <int Degrees>  // hundredths, to the side it starts with
void waddle(Actors&, const ActorRef& actor) {
    // An actor with xHeld is not measured against the edges, so it is neither hidden nor brought
    // round here.
    if (!actor->animation->xHeld) edge(actor);
    actor->rv = 0;
    // <500> turns by up to 5 a call and <-175> by up to 1.75 the other way. One full swing takes
    // about 22 calls.
    actor->node->rotation += Degrees / 100.0 * std::sin(++actor->frame / 3.5);
}

void startFlying(Actors& actors, const ActorRef& actor, Millis duration) {
    startDart(actors, actor, duration);
    // The wave begins at a set point: the first call of fly() gives 30 * sin(50.05), about -6, so
    // with ty 12 above initY the flight starts some 18 above it.
    actor->frame = 1000;
    actor->ty = actor->initY - 12;
}

void fly(Actors&, const ActorRef& actor) {
    if (!actor->animation->xHeld) edge(actor);
    // Set from ty afresh, so the wave does not drift; one lasts about 126 calls.
    actor->node->y = actor->ty + 30 * std::sin(++actor->frame / 20.0);
}

void flyAndClimb(Actors&, const ActorRef& actor) {
    edge(actor);
    // Here y is changed bit by bit and ty is not used: 60 calls climb 30.
    actor->node->y -= 0.5;
}

// y grows downwards, so up is negative.
constexpr Vec2 kLeft{-1, 0}, kRight{1, 0}, kUp{0, -1}, kDown{0, 1};
constexpr bool kLoops = true;

// Rocks where it stands: something else moves it.
constexpr ActorKind rocking(std::string_view id, decltype(ActorKind::frame) frame) {
    // The direction is still needed, as startWaddle reads it by way of startDart, while xHeld
    // makes waddle() leave out the edges.
    return {.id = id,
            .start = startWaddle,
            .frame = frame,
            .direction = kRight,
            .xHeld = true,
            .yHeld = true,
            .turnsBack = true,
            .stays = true};
}

// Short rows fill id, start, frame, direction and loops by position, so these must stay the first
// members of ActorKind in this order. Rows without a frame function hold null there.
constexpr ActorKind kKinds[] = {
    {.id = "none", .start = startNone, .stays = true, .nothing = true},
    {.id = "hop", .start = startHop, .frame = hop},
    {.id = "float", .start = startNone, .frame = floating},
    {.id = "floatchar", .start = startNone, .frame = floating, .stays = true},
    {.id = "shake", .start = startShake, .frame = shake},
    {.id = "basketShake", .start = startBasketShake, .frame = shake},
    {.id = "rustle", .start = startRustle, .frame = rustle},
    {.id = "smallrustle", .start = startSmallRustle},

    {.id = "balloon", .start = startBalloon, .frame = springyScale<4, 5>},
    {.id = "springy", .start = startBalloon, .frame = springyScale<4, 10>},
    {.id = "toybox", .start = startToyBox, .frame = springyScale<3, 10>},

    {.id = "spin", .start = startSpin},
    {.id = "spinback", .start = startSpin},
    {.id = "disappear", .start = startDisappear},
    {.id = "disappearloop", .start = startDisappearLoop},
    {.id = "popOutGrowIn", .start = startPopOutGrowIn},

    {.id = "jumptopos",
     .start = startJumpToPos,
     .frame = jumpToPos,
     .yHeld = true,
     .keepsAnchor = true},
    {.id = "floattopos",
     .start = startJumpToPos,
     .frame = floatToPos,
     .yHeld = true,
     .keepsAnchor = true},
    {.id = "giftBounce", .start = startGiftBounce, .frame = giftBounce},

    {"walkleft", startWalk, walk, kLeft},
    {"walkright", startWalk, walk, kRight},
    {"walkleftloop", startWalk, walk, kLeft, kLoops},
    {"walkrightloop", startWalk, walk, kRight, kLoops},

    {"waddleleft", startWaddle, waddle<500>, kLeft},
    {.id = "waddleright",
     .start = startWaddle,
     .frame = waddle<-175>,
     .direction = kRight,
     .turnsBack = true},
    {"waddleleftloop", startWaddle, waddle<500>, kLeft, kLoops},
    {"waddlerightloop", startWaddle, waddle<-175>, kRight, kLoops},
    rocking("waddlerightchar", waddle<-175>),
    rocking("waddlerightchar2", waddle<-400>),

    {"dartleft", startDart, dart, kLeft},
    {"dartright", startDart, dart, kRight},
    {"dartleftloop", startDart, dart, kLeft, kLoops},
    {"dartrightloop", startDart, dart, kRight, kLoops},

    {"flyleft", startFlying, fly, kLeft},
    {"flyright", startFlying, fly, kRight},
    {.id = "flyrightchar",
     .start = startFlying,
     .frame = fly,
     .direction = kRight,
     .xHeld = true,
     .stays = true},
    {"flyleftloop", startFlying, fly, kLeft, kLoops},
    {"flyrightloop", startFlying, fly, kRight, kLoops},
    {"flyleftup", startFlying, flyAndClimb, kLeft},
    {"flyrightup", startFlying, fly, kRight},
    {"flyleft2", startDart, nullptr, kLeft},
    {"flyright2", startDart, nullptr, kRight},
    {"flyrightchar2", startDart, nullptr, kRight},
    {"flyleftloop2", startDart, nullptr, kLeft},
    {"flyrightloop2", startDart, nullptr, kRight},
    {"flyup", startDart, dart, kUp},
    {"flydown", startDart, dart, kDown},
    {"flyuploop", startDart, dart, kUp, kLoops},
    {"flydownloop", startDart, dart, kDown, kLoops},
};

// Compares the names one by one in order, so a new motion has to go to the same place in both
// lists, or the build stops here.
static_assert(std::ranges::equal(kMotions.all, kKinds, {}, {}, &ActorKind::id),
              "content can name each motion");

}  // namespace

std::span<const ActorKind> allActorKinds() { return kKinds; }

const ActorKind* actorKind(std::string_view id) {
    // The result points into the constant table, so it stays valid while the program runs and is
    // not to be freed. An unknown name gives null, which callers must check before using it.
    const auto* found = std::ranges::find(kKinds, id, &ActorKind::id);
    return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace ravoz

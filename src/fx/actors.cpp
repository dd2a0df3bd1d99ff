/*
 * Runs the motions of the actors on one screen. animateStart turns an actor's record into a kind
 * and a trail, puts the actor on the active list and calls the kind's start step; from then on one
 * shared frame handler moves the listed actors by their speeds, lets the kind bend these and
 * leaves the trail. An actor is skipped until something gives it an animTime above zero. When its
 * time is up it goes through endMotion and leave, which take it off the list, and the handler
 * stops once the list is empty.
 */
#include "fx/actors.h"

#include "fx/actor_kinds.h"
#include "fx/trails.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

// Stands in for kFrame in an actor's first frame. At a speed of 0.1 units a millisecond that frame
// moves it by 1 unit.
constexpr Millis kFirstFrame{10};
// A shrinking thing stops at a tenth of its rest scale, so its scale can't pass through zero and
// turn it over.
constexpr double kLeastScale = 0.1;

// A mirrored thing stays mirrored.
void rescale(Node& node, double scale) {
    // Only xScale carries the mirroring: a node with xScale -1 that gets scale 0.5 ends with -0.5
    // and 0.5.
    node.xScale = std::copysign(scale, node.xScale);
    node.yScale = scale;
}

double drawn(Rng& rng, Range draw) { return rng.between(draw.low, draw.high); }

// `factor` is that of the burst before, and then of this one.
Size sizeOf(const TrailBurst::Sized& sized, double& factor, double scale, Rng& rng) {
    const auto drawFactor = [&] { return sized.unit * drawn(rng, sized.draw) + sized.plus; };
    // With sameFactor a burst matches the size drawn for the one before it; the first burst of a
    // set would get the 1 that emit starts with.
    if (!sized.sameFactor) factor = drawFactor();
    // A second draw for the height lets the proportions vary; otherwise width and height share one
    // factor.
    const double other = sized.how == sized.timesEach ? drawFactor() : factor;
    Size size{sized.size.w * factor, sized.size.h * other};
    // Replaces the product above: a factor of 2 makes 50 by 25 out of 100 by 50.
    if (sized.how == sized.dividedBy) size = sized.size * (1 / factor);
    // Added after the factor, so the factor doesn't enlarge it, though the actor's scale below
    // still may.
    size.h += sized.taller + drawn(rng, sized.drawnTaller);
    if (sized.grows != sized.neither) size.w *= scale;
    if (sized.grows == sized.both) size.h *= scale;
    return size;
}

Spread speedOf(const TrailBurst::Speed& speed, double travels, Rng& rng) {
    if (speed.how == speed.plain) return speed.spread;
    // Particles fall behind a traveller.
    const Spread behind = travels > 0 ? Spread{-6, -3} : travels < 0 ? Spread{3, 6} : Spread{-1, 1};
    // Shifts the burst's own spread: for an actor going right, 1 to 2 becomes -5 to -1.
    if (speed.how == speed.behind)
        return {behind.first + speed.spread.first, behind.last + speed.spread.last};
    // Pushes the toss one further from zero, so that it is never slower than 1: a draw of 0.65
    // gives 0.3 and then 1.3, a draw of 0.35 gives -1.3.
    const double toss = 2 * rng.real() - 1;
    return {behind.first, toss + std::copysign(1, toss)};
}

}  // namespace

void AnimatedActor::restHere() {
    initX = node->x;
    initY = node->y;
    initR = node->rotation;
    // Taken from yScale because xScale is negative on a mirrored thing.
    initScale = node->yScale;
}

void AnimatedActor::shadowFollows() {
    if (!shadow) return;
    shadow->x = node->x + shadowOffsetX;
    // y grows downwards, so the height is rest minus present: 30 units up gives a shadow of half
    // size.
    fitShadow(*shadow, initY - node->y);
}

Actors::Actors(Game& game, Scope& scope, Particles& particles)
    : game_(game), scope_(scope), particles_(particles) {}
// The frame handler holds a pointer to this object and must not outlive it, even if the scope
// does.
Actors::~Actors() { frames_.cancel(); }

void Actors::animateStart(const ActorRef& actor) {
    if (!actor) return;
    const AnimationInfo& info = actor->animationInfo;
    const ScreenLayout screen = game_.screen();
    // All actors share this one point. It goes back to its start with each call, and leaveTrail
    // moves it on from there.
    lickPoint_ = {screen.halfW + (info.particles == "lickgame" ? 75 : 0), screen.halfH - 20};
    // Comes before the check for a running motion, so that a repeated touch is still heard. Each
    // sound takes a channel of its own.
    for (const std::string& sound : {info.sound, info.soundTwo})
        if (!sound.empty())
            game_.sounds.playReservedChannel(game_.sounds.gameSounds(sound),
                                             game_.sounds.currentGameChannel.take());
    if (info.id.empty() || actor->animating()) return;
    const ActorKind* kind = actorKind(info.id);
    if (!kind) return game_.engine.report("nothing moves like \"" + info.id + "\"");

    Node& node = *actor->node;
    actor->animation = kind;
    actor->particles = findTrail(info.particles);
    actor->particleDuration = info.particleDuration;
    actor->tx = actor->initX;
    actor->ty = actor->initY;
    actor->tr = actor->initR;
    actor->xv = actor->yv = actor->rv = actor->sv = 0;
    actor->trackScale = 1;
    actor->animTime = actor->tDelta = Millis{0};
    actor->frame = 0;
    // Read before the anchor shifts the node, so it is where the thing stood when it was started.
    actor->startX = node.x;
    if (!actor->path) {
        // It takes the anchor that it turns around, and still stands where it stood.
        const Vec2 off{info.anchor.x - 0.5, info.anchor.y - 0.5};
        // Counts from the rest, not from the present place, so repeated starts don't add up. With
        // width 100 and anchor 0 a rest at 200 becomes 150, or 250 when xScale is -1.
        if (off.x != 0) node.x = actor->initX + off.x * node.width * node.xScale;
        if (off.y != 0) node.y = actor->initY + off.y * node.height * std::abs(node.yScale);
        node.anchor(info.anchor.x, info.anchor.y);
    }
    activeActors_.push_back(actor);
    // One handler serves the whole list. It has to be made again after the list ran empty and
    // cancelled it.
    if (!frames_.active()) frames_ = scope_.eachFrame([this] { animateActorsItemAnimations(); });
    kind->start(*this, actor, info.duration);
}

void Actors::animateActorsItemAnimations() {
    // A motion that ends erases its actor from activeActors_ during the loop; the copy keeps the
    // loop valid and the actors alive.
    const auto actors = activeActors_;
    for (const ActorRef& actor : actors) animate(actor);
    if (activeActors_.empty()) frames_.cancel();
}

void Actors::animate(const ActorRef& actor) {
    // animateStart sets tDelta to zero, which marks the first frame here.
    const bool first = actor->tDelta == Millis{0};
    actor->tDelta = first ? kFirstFrame : kFrame;
    // An actor in the copied list may have been stopped earlier in the same pass and then has no
    // kind any more.
    if (!actor->animation || actor->animTime <= Millis{0} || !actor->node->parent()) return;

    const ActorKind& kind = *actor->animation;
    Node& node = *actor->node;
    const double time = actor->tDelta.count();
    if (!kind.yHeld && !actor->giftBouncePause) node.y += actor->yv * time;
    if (!kind.xHeld) node.x += actor->xv * time;
    node.rotation += (kind.turnsBack ? -actor->rv : actor->rv) * time;
    if (actor->sv != 0) {
        // trackScale is a share of the rest scale: at 1.5 a thing that rests at 0.8 is drawn at
        // 1.2.
        actor->trackScale = std::max(kLeastScale, actor->trackScale + actor->sv * time);
        rescale(node, actor->trackScale * actor->initScale);
    }
    // The last frame still moves the actor, but neither bends its speeds nor leaves a trail.
    if (game_.engine.now() - actor->startTime > actor->animTime) return endMotion(actor);

    const AnimationInfo& info = actor->animationInfo;
    // The offset turns over with a mirrored thing and shrinks with it: 10 to the right becomes 5
    // to the left at xScale -0.5 and yScale 0.5.
    const double side = node.xScale > 0 ? 1 : -1;
    const Vec2 origin =
        node.toStage() + Vec2{side * info.particleOffset.x, info.particleOffset.y} * node.yScale;
    if (kind.frame) kind.frame(*this, actor);
    // Read after the frame step, because a step that stops the actor clears its trail.
    if (actor->particles) leaveTrail(*actor, origin);
}

void Actors::leave(const ActorRef& actor) {
    std::erase(activeActors_, actor);
    // Without a kind animating() is false, which lets the next animateStart through.
    actor->animation = nullptr;
    actor->particles = nullptr;
    actor->animTime = Millis{0};
    actor->frame = 0;
}

void Actors::rest(AnimatedActor& actor) {
    Node& node = *actor.node;
    node.place({actor.initX, actor.initY});
    node.rotation = actor.initR;
    rescale(node, actor.initScale);
}

// Its time is up. What it has faded stays faded.
void Actors::endMotion(const ActorRef& actor) {
    const ActorKind& kind = *actor->animation;
    if (!kind.stays) {
        // The rest is a place for the centred anchor, so both go back together.
        if (!kind.keepsAnchor) actor->node->anchor(0.5, 0.5);
        rest(*actor);
    }
    // rest() has done this for the others; a kind that stays keeps its place but gets its old
    // rotation back.
    if (!kind.nothing) actor->node->rotation = actor->initR;
    actor->shadowFollows();
    leave(actor);
}

void Actors::resetItemAnim(const ActorRef& actor) {
    if (!actor) return;
    // Read before stop(), which clears the kind. An actor without a motion counts as moved and is
    // put to its rest too.
    const bool moved = !actor->animation || !actor->animation->nothing;
    stop(actor);
    if (!moved) return;
    actor->node->anchor(0.5, 0.5);
    rest(*actor);
}

void Actors::stop(const ActorRef& actor) {
    if (!actor) return;
    actor->stickerAnim.cancel();
    leave(actor);
}

void Actors::leaveTrail(AnimatedActor& actor, Vec2 origin) {
    Rng& rng = game_.rng;
    const Trail& trail = *actor.particles;
    // No value means a trail as long as the motion; zero means that the trail is over.
    if (actor.particleDuration && *actor.particleDuration <= Millis{0}) return;
    if (!trail.onlyOnFloor || actor.giftBounce) {
        if (trail.name.starts_with("lick")) lickPoint_ = lickPoint_ + Vec2{1.25, -3};
        // The first draw that fails ends the loop: with three times and a chance of 0.5, all three
        // come in one frame out of eight.
        for (int i = 0; i < trail.times && rng.real() < trail.chance; ++i)
            emit(actor, rng.pick(trail.sets), origin);
        if (rng.real() < trail.mudSound)
            game_.sounds.playReservedChannel(game_.sounds.get("mudSounds", rng.between(1, 3)),
                                             game_.sounds.currentGameChannel.take());
    }
    if (!actor.particleDuration) return;
    if (trail.onlyOnFloor && actor.giftBounce)
        scope_.after(*actor.particleDuration, [actor = actor.weak_from_this()] {
            // The timer holds the actor weakly, so it neither keeps it alive nor touches one that
            // is gone.
            if (const auto landed = actor.lock()) landed->giftBounce = false;
        });
    if (game_.engine.now() - actor.startTime > *actor.particleDuration)
        actor.particleDuration = Millis{0};
}

Vec2 Actors::startOf(const TrailBurst& burst, Vec2 origin) const {
    const ScreenLayout screen = game_.screen();
    switch (burst.from) {
        case TrailBurst::origin: return origin;
        case TrailBurst::screen: return {};
        case TrailBurst::top: return {screen.halfW, 0};
        case TrailBurst::floor: return {origin.x, screen.halfH + 120};
        case TrailBurst::lickPoint: return lickPoint_;
    }
    return origin;
}

void Actors::emit(const AnimatedActor& actor, const std::vector<TrailBurst>& bursts, Vec2 origin) {
    Rng& rng = game_.rng;
    const double scale = actor.node->yScale;
    // Lives through the whole set, so one burst can take over the factor of the burst before.
    double factor = 1;
    for (const TrailBurst& burst : bursts) {
        const Size size = sizeOf(burst.sized, factor, scale, rng);
        const Vec2 at =
            startOf(burst, origin) +
            Vec2{drawn(rng, burst.right), drawn(rng, burst.down)} * (burst.spreads ? scale : 1);
        const Spread xSpeed = speedOf(burst.xSpeed, actor.xv, rng);
        // One draw for all three channels keeps the colour a neutral grey; a tint of the burst's
        // own takes its place.
        const int grey = rng.between(burst.grey.low, burst.grey.high);
        particles_.newEmitter(
            {.type = std::string(burst.type),
             .image = burst.image.starts_with("Images/")
                          ? std::string(burst.image)
                          : "Images/Particles/" + std::string(burst.image) + ".png",
             .size = size,
             .count = burst.count,
             .at = at,
             .xSpeed = xSpeed,
             .ySpeed = burst.ySpeed,
             .tint = burst.tint.value_or(Colour::bytes(grey, grey, grey)),
             .groundDistance = burst.ownGround
                                   ? actor.particleDistToGround
                                   : drawn(rng, burst.ground) * (burst.groundGrows ? scale : 1)});
    }
}

}  // namespace ravoz

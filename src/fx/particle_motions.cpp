/*
 * Moves the particles of a burst, one particle and one frame at a time, and tells when one has
 * come to its end. particleMotion finds a function by its name in a fixed table, where several
 * names share one template with different numbers. The functions keep nothing between calls: what
 * they need lies in the Particle, and chance comes from the Rng handed in. The y axis points down,
 * so a positive pull makes things fall and a negative one lets them rise. A motion reads only the
 * fields it needs, so a start speed or a ground distance may have no effect on it.
 */
#include "fx/particle_motions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

void move(Particle& p) {
    p.x += p.particleXSpeed;
    p.y += p.particleYSpeed;
}

void fall(Particle& p, double pull) {
    p.particleYSpeed += pull;
    move(p);
}

void lie(Particle& p) {
    p.y = p.ground();
    p.particleXSpeed = p.particleYSpeed = 0;
}

// Stays for a while, then fades: after 90 frames when every frame takes 1 of its life.
bool age(Particle& p, double years) {
    // From the default life of 30 and with 1 a frame, fading starts in frame 91 and the end comes
    // in frame 121. With 5 a frame it is frame 19 and frame 25, so such a particle is still well
    // visible when it goes.
    p.life -= years;
    if (p.life < -60) p.alpha -= 0.03;
    return p.life < -90;
}

bool fadeAtRandom(Particle& p, Rng& rng, double slowness) {
    const double loss = rng.between(10, 30) / slowness;
    if (p.alpha - loss < 0) return true;
    p.alpha -= loss;
    return false;
}

// Width and height are drawn separately, so a particle slowly loses its proportions.
void grow(Particle& p, Rng& rng, int least, int most) {
    p.xScale += rng.between(least, most) / 100.0;
    p.yScale += rng.between(least, most) / 100.0;
}

// Sails down like a leaf and fades where it lands.
template <int Fade>  // hundredths a frame
bool settle(Particle& p, Rng&) {
    if (p.y >= p.ground()) {
        // A little below the ground, so that the next frame finds it landed again and goes on
        // fading.
        p.y = p.ground() + 0.1;
        p.alpha -= Fade / 100.0;
    } else {
        p.rotation += 2;
        fall(p, 0.25);
        // The cap comes after the step, so at full speed a leaf sinks 2.75 a frame: 2.5 plus the
        // pull of 0.25.
        if (p.particleYSpeed >= 2.5) {
            p.particleYSpeed = 2.5;
            if (p.particleXSpeed != 3) p.particleXSpeed += p.particleXSpeed > 3 ? 0.06 : -0.06;
        }
    }
    return p.alpha <= 0;
}

// Always moves on sideways, and always springs up again from the floor.
void bounce(Particle& p, Rng& rng, double leastSpeed, double floor) {
    // Without a least speed a particle could bounce on one spot and never leave at the sides. A
    // speed of exactly 0 goes to the right.
    if (std::abs(p.particleXSpeed) < leastSpeed)
        p.particleXSpeed = p.particleXSpeed < 0 ? -leastSpeed : leastSpeed;
    fall(p, 0.5);
    p.rotation += 3;
    // Only a falling particle is turned round. One that is still below the floor on its way up
    // would otherwise be sent down again.
    if (p.y > floor && p.particleYSpeed > 0) {
        p.particleYSpeed *= -0.8;
        // A weak bounce gets a new push: landing at 5 gives -4, which becomes something from -4 to
        // -10. Landing at 10 gives -8, which stays.
        if (p.particleYSpeed > -6) p.particleYSpeed = -4 - 6 * rng.real();
    }
}

bool outAtTheSides(const Particle& p) { return p.x < -1000 || p.x > 1600; }
bool farAway(const Particle& p) { return outAtTheSides(p) || p.y < -500 || p.y > 1000; }

// Thrown up, falling, turning by `Spin` a frame, gone below `Depth`. `Pull` is in hundredths.
template <int Pull, int Spin, int Depth>
bool thrown(Particle& p, Rng&) {
    fall(p, Pull / 100.0);
    p.rotation += Spin;
    return p.y > Depth;
}

// Falls to the ground, stays there and fades. `Reach`: lands only so near to where it came from.
template <int Spin, int Years, int Reach = 0>
bool landing(Particle& p, Rng&) {
    // Particles start at initY, so with a ground distance of 0 they lie from the first frame. One
    // that comes down outside the reach falls on past the ground until its age ends it.
    if (p.y >= p.ground() && (Reach == 0 || std::abs(p.x - p.initX) < Reach)) {
        lie(p);
    } else {
        p.rotation += Spin;
        fall(p, 0.25);
    }
    return age(p, Years);
}

bool puddleSplash(Particle& p, Rng&) {
    if (p.y >= p.ground()) {  // flows apart
        lie(p);
        p.rotation = 90;
        // Stops at zero, because the scales are factors of the picture's size and must not turn
        // negative.
        p.xScale = std::max(0.0, p.xScale - 0.01);
        p.yScale = std::max(0.0, p.yScale - 0.007);
    } else {
        p.rotation += 50;
        fall(p, 0.25);
    }
    return age(p, 1);
}

// Does not look at the ground: the drops fall through it and end by age, in frame 121 for a life
// of 30.
bool lilypadSplash(Particle& p, Rng&) {
    p.rotation += 50;
    fall(p, 0.25);
    return age(p, 1);
}

// A puff that grows, turns and thins out while it drifts by `Rise` hundredths a frame.
template <int Rise>
bool puff(Particle& p, Rng& rng) {
    p.y += p.particleYSpeed + Rise / 100.0;
    grow(p, rng, 2, 7);
    p.rotation += rng.between(1, 3);
    return fadeAtRandom(p, rng, 1000);
}

bool nestDust(Particle& p, Rng& rng) {
    p.x -= p.particleYSpeed;
    return puff<-75>(p, rng);
}

template <int Rise, bool Sideways>
bool blown(Particle& p, Rng& rng) {
    // Without Sideways the start speed in x has no effect; the puff only moves up or down.
    if (Sideways) p.x += p.particleXSpeed;
    p.y += p.particleYSpeed + Rise / 100.0;
    grow(p, rng, 1, 10);
    p.rotation += rng.between(-8, 8);
    return fadeAtRandom(p, rng, 1000);
}

bool giftDust(Particle& p, Rng& rng) {
    p.xScale += 0.1;
    p.yScale += 0.1;
    p.y += p.particleYSpeed - 1;
    p.rotation += rng.between(1, 6);
    if (p.alpha - 0.05 < 0) return true;
    p.alpha -= 0.05;
    return false;
}

bool pepperSmoke(Particle& p, Rng&) {
    p.particleXSpeed *= 0.96;
    p.particleYSpeed *= 0.96;
    p.rotation += p.particleYSpeed;
    p.x += p.particleXSpeed;
    p.y += p.particleYSpeed - 1.25;
    p.alpha *= 0.965;
    return p.alpha < 0.001;
}

// Lasts 30 frames with the default life. Alpha is then still about 0.55, so the picture vanishes
// rather than fading out fully.
bool fade(Particle& p, Rng&) {
    move(p);
    p.alpha *= 0.98;
    return --p.life < 1;
}

bool bounceAway(Particle& p, Rng& rng) {
    bounce(p, rng, 0.4, 320);
    return outAtTheSides(p);
}

bool objectBounce(Particle& p, Rng& rng) {
    bounce(p, rng, 0.2, p.ground());
    --p.life;
    // Life falls by 1 a frame, so with the default of 30 this begins in frame 21, and the last ten
    // frames are the fading ones.
    if (p.life < 10 && p.alpha - 0.1 >= 0) p.alpha -= 0.1;
    return outAtTheSides(p) || p.life < 1;
}

bool bubbles(Particle& p, Rng&) {
    fall(p, -0.3);
    return p.y < -1000;
}

bool snow(Particle& p, Rng&) {
    fall(p, 0.15);
    return p.y > 1000;
}

bool teethBrush(Particle& p, Rng& rng) {
    fall(p, -0.005);
    return fadeAtRandom(p, rng, 2000) || p.y < -1000;
}

bool windClouds(Particle& p, Rng&) {
    p.particleXSpeed += 0.15;
    fall(p, 0.015);
    // Replaces the random rotation that each particle is given at its start, so clouds stay
    // upright.
    p.rotation = 0;
    return p.x > 1000;
}

bool windLeaves(Particle& p, Rng&) {
    p.particleXSpeed += 0.15;
    fall(p, 0.015);
    // The lower it flies, the faster it turns: 2 degrees a frame at y 40, 10 at y 200.
    p.rotation += p.y / 20;
    return p.x > 1000;
}

bool windLines(Particle& p, Rng&) {
    p.particleXSpeed += 0.15;
    move(p);
    p.alpha = 0.75;
    p.rotation = 0;
    return p.x > 1000;
}

bool spray(Particle& p, Rng&) {
    move(p);
    return farAway(p);
}

bool flutter(Particle& p, Rng&) {
    p.particleXSpeed -= 0.05;
    fall(p, 0.1);
    p.rotation += 3;
    return farAway(p);
}

// Music: rises upright, sways and fades.
bool notes(Particle& p, Rng&) {
    // Counts frames from 1 and relies on the default life of 30. Fading starts after frame 40 and
    // takes about 50 frames more.
    const double frame = 30 - --p.life;
    p.particleXSpeed *= 0.95;
    p.particleYSpeed *= 0.95;
    p.x += p.particleXSpeed + 0.7 * std::sin(frame / 9);
    p.y += p.particleYSpeed - 1;
    p.rotation = 14 * std::sin(frame / 9);
    if (frame > 40) p.alpha -= 0.02;
    return p.alpha <= 0;
}

// The number must grow with the list: more entries than it says do not compile, and fewer leave
// entries with an empty name and a null motion.
constexpr std::array<std::pair<std::string_view, ParticleMotion>, 35> kMotions{{
    {"fireworks", thrown<50, 3, 5000>},
    {"fireworksOffscreen", thrown<50, 3, 2000>},
    {"giftBits", thrown<50, -8, 2000>},
    {"splash", thrown<50, 50, 1000>},
    {"lick", thrown<50, 50, 1000>},
    {"sloMoExplode", thrown<25, 3, 1000>},
    {"puddleSplash", puddleSplash},
    {"eggExplode", landing<17, 1>},
    {"eggExplodeNest", landing<2, 1, 15>},
    {"sloMoExplode3", landing<0, 1>},
    {"sloMoExplode4", landing<0, 5>},
    {"lilypadSplash", lilypadSplash},
    {"sloMoExplode2", settle<1>},
    {"flutter2", settle<1>},
    {"flutterHop", settle<2>},
    {"bubbles", bubbles},
    {"snow", snow},
    {"teethBrush", teethBrush},
    {"windClouds", windClouds},
    {"windLeaves", windLeaves},
    {"windLines", windLines},
    {"dust", puff<-75>},
    {"nestDust", nestDust},
    {"trainSmoke", puff<-400>},
    {"starMagic", puff<100>},
    {"helicopterdust", blown<-75, true>},
    {"rocketSmoke", blown<75, false>},
    {"giftDust", giftDust},
    {"pepperSmoke", pepperSmoke},
    {"fade", fade},
    {"bounce", bounceAway},
    {"objectBounce", objectBounce},
    {"spray", spray},
    {"flutter", flutter},
    {"notes", notes},
}};

}  // namespace

ParticleMotion particleMotion(std::string_view type) {
    const auto* found =
        std::ranges::find(kMotions, type, &std::pair<std::string_view, ParticleMotion>::first);
    return found == kMotions.end() ? nullptr : found->second;
}

}  // namespace ravoz

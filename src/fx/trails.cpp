/*
 * Holds the table of named trails and finds a trail in it. A trail is a name with one or more sets
 * of bursts, and a burst tells which motion, picture, size, speeds and starting area its particles
 * get. Small functions build the common kinds of bursts and sizes; others take one by value,
 * change a few fields and return it, so that calls can be nested inside the table. The type of
 * each burst must be a name that particleMotion knows, or nothing is thrown.
 */
#include "fx/trails.h"

#include <algorithm>

namespace ravoz {

namespace {

using Sized = TrailBurst::Sized;
using Speed = TrailBurst::Speed;

// Types and pictures are handed on as string_view. Here they come from literals, which live as
// long as the program; a view of a temporary string would not last as long as the table.
constexpr std::string_view kDust = "whiteTransparentParticle";
// Ranges for the grey of a burst, given to over(), whose own default is a plain 255. kShaded
// reaches further into the dark than kLight.
constexpr Range kLight{240, 255}, kShaded{200, 255};

// Only the base size is set; draw and growth stay at their defaults, unlike in fixed(), which
// turns growth off.
Sized square(double side) { return {.size = {side, side}}; }
// The base is 1 by 1, so the size comes from the draw alone.
Sized dot(int low, int high) { return {.size = {1, 1}, .draw = {low, high}}; }
Sized drop(int low, int high, double taller) {
    return {.size = {1, 1}, .draw = {low, high}, .taller = taller};
}
// Draws the extra height from a range as well, where drop() has one factor for all of its
// particles.
Sized blob(int low, int high, Range taller) {
    return {.size = {1, 1}, .draw = {low, high}, .drawnTaller = taller, .grows = Sized::neither};
}
Sized uneven(int low, int high) {
    return {.size = {1, 1}, .draw = {low, high}, .how = Sized::timesEach};
}
// Draws are whole numbers, and the unit turns them into tenths: shell(11, 15) means 1.1 to 1.5.
Sized shell(int low, int high) {
    return {.size = {16, 16}, .draw = {low, high}, .unit = 0.1, .grows = Sized::neither};
}
// A leaf or twig, down to half its size.
constexpr Sized kLeaf{.size = {25, 13},
                      .draw = {10, 20},
                      .unit = 0.1,
                      .how = Sized::dividedBy,
                      .grows = Sized::neither};
Sized fixed(double w, double h) { return {.size = {w, h}, .grows = Sized::neither}; }
// Works on a copy, so a shared size such as kLeaf can be passed to it or to same() and stays as it
// is for the other trails.
Sized notGrown(Sized sized) {
    sized.grows = Sized::neither;
    return sized;
}
Sized same(Sized sized) {
    sized.sameFactor = true;
    return sized;
}

Speed plain(double first, double last) { return {{first, last}, Speed::plain}; }
// The spread is the same to both sides: behind(5) draws from -5 to 5. How it is applied is told by
// the kind, not by the numbers.
Speed behind(double wider) { return {{-wider, wider}, Speed::behind}; }

// A picture left where the actor has been.
TrailBurst fading(std::string_view image, double side) {
    // The motion lasts 30 frames and does not look at the ground. Speeds are left at their
    // defaults.
    return {.type = "fade", .image = image, .sized = square(side)};
}
// The spread goes to both sides of the origin: 55 means -55 to 55, and 0 puts every puff on one
// spot. The dust motion reads no speed in x, so none is set here.
TrailBurst dust(Sized sized, int spread) {
    return {.type = "dust",
            .image = kDust,
            .sized = sized,
            .right = {-spread, spread},
            .spreads = true};
}
// Thrown from somewhere near the origin.
TrailBurst thrown(std::string_view type, std::string_view image, Sized sized, int spread,
                  Spread xSpeed, Spread ySpeed) {
    // Speeds in y are mostly given from a strong to a weak upward push, such as -10 to -1, because
    // y grows downwards. A spread of 0 lets every particle start at the same x. Height of the
    // start, count and ground keep their defaults, and over() and with() change the last two.
    return {.type = type,
            .image = image,
            .sized = sized,
            .xSpeed = {xSpeed, Speed::plain},
            .ySpeed = ySpeed,
            .right = {-spread, spread}};
}
// The ground matters for motions that land, such as puddleSplash, eggExplode, flutter2 and
// sloMoExplode2: without a distance they would lie from their first frame. Others, such as notes
// or splash, do not read it. The grey comes after it, so a caller who wants a grey has to give a
// ground too, as the notes do with 0.
TrailBurst over(TrailBurst burst, Range ground, Range grey = {255, 255}) {
    burst.ground = ground;
    burst.grey = grey;
    return burst;
}
// Sets the count outright and does not multiply: with(2, ...) around a burst of 2 would still be
// 2.
TrailBurst with(int count, TrailBurst burst) {
    burst.count = count;
    return burst;
}
// A thing that falls out of the actor and bounces on the ground.
TrailBurst object(std::string_view image, Size size, int ground, Range right = {0, 0},
                  Range down = {0, 0}) {
    // Ground is a range with equal ends, so every object of a trail bounces at one distance before
    // it grows with the actor. The motion takes that ground as its floor, keeps the object up for
    // 30 frames and fades it in the last ten.
    return {.type = "objectBounce",
            .image = image,
            .sized = {.size = size},
            .xSpeed = {{}, Speed::tossed},
            .right = right,
            .down = down,
            .ground = {ground, ground},
            .groundGrows = true};
}
// Replaces the tossed speed of object() with a slow one to either side. The motion keeps at least
// 0.2, so a drawn 0.1 still rolls on at 0.2.
TrailBurst rolling(TrailBurst burst) {
    burst.xSpeed = plain(-2, 2);
    return burst;
}
// Shared by the trails of bouncing objects, from apples to basketRandom, so a change here changes
// them all together.
constexpr double kSometimes = 0.09;

// Five sets with one burst each, not one set with five bursts. The callers differ only in how far
// down the ground lies: 134, 40 or 100.
std::vector<std::vector<TrailBurst>> oneOfFive(int ground) {
    return {{object("Images/traySticker23.png", {25, 27.5}, ground)},
            {object("Images/traySticker73.png", {26.62, 24.2}, ground)},
            {object("Images/traySticker22.png", {16, 22}, ground)},
            {object("Images/sticker68.png", {31.02, 48.84}, ground)},
            {object("acorn", {13.5, 15}, ground)}};
}

// What the wind carries past, from left of the screen.
TrailBurst wind(std::string_view type, std::string_view image, Sized sized, double fastest,
                Spread ySpeed = {-0.25, 0.25}) {
    // The speed is always to the right, and the wind motions add 0.15 to it each frame until x
    // passes 1000. A particle that starts at x -200 with speed 1 gets there in frame 120; a faster
    // one takes less. The size is not grown, whatever the caller passes.
    return {.type = type,
            .image = image,
            .sized = notGrown(sized),
            .xSpeed = plain(1, fastest),
            .ySpeed = ySpeed,
            .right = {-200, -90},
            .down = {40, 200},
            .from = TrailBurst::screen};
}
// A larger part makes a smaller picture: 6 gives 30 by 18, and 2.5 gives 72 by 43.2, before the
// draw.
Sized windSize(double part) { return {.size = {180 / part, 108 / part}, .draw = {1, 2}}; }

// Used by two trails, lick and lickgame, which so stay alike. The motion adds 0.5 to the y speed
// each frame, so the strongest throw of -11 rises about 115 units before it falls.
TrailBurst lick() {
    return {.type = "lick",
            .image = "whiteParticle",
            .sized = drop(4, 12, 4),
            .xSpeed = plain(-5, 5),
            .ySpeed = {-11, -1},
            .right = {-10, 10},
            .from = TrailBurst::lickPoint,
            .tint = Colour::bytes(255, 224, 225)};
}

// Puffs to both sides when a gift lands, the faster the smaller.
TrailBurst landingDust(double side, double wider, double rise) {
    // The motion takes 0.05 of alpha a frame, so a puff is gone after about twenty frames. It also
    // lifts the puff by 1 a frame on top of the drawn speed: with a rise of 4, that is up to 5 a
    // frame and about 100 units in all.
    return {.type = "giftDust",
            .image = kDust,
            .sized = fixed(side, side),
            .xSpeed = behind(wider),
            .ySpeed = {-rise, 0.25},
            .right = {-100, 100},
            .spreads = true,
            .from = TrailBurst::floor,
            .ground = {1, 1}};
}

}  // namespace

// The table is built on the first call, once even when threads race for it, and is const from then
// on. References and pointers into it therefore stay valid until the program ends. The names and
// their order must match the content's own list of trails, which a test compares entry by entry,
// so a new trail has to go into both at the same place.
const std::vector<Trail>& allTrails() {
    // An entry is a name, then a list of sets, each a list of bursts. Thus smoke has one set with
    // one burst, eggShell one set with two, and kiteClouds two sets with three each. Entries that
    // skip a field, such as mud, name all of their fields, because C++ does not allow named and
    // unnamed ones to be mixed, and the names must keep the order of the declaration.
    static const std::vector<Trail> kTrails{
        {"smoke", {{fading("puff", 50)}}},
        {"stars", {{fading("star", 33)}}},
        {"bananaTrail", {{fading("banana", 20)}}},
        {"hearts", {{fading("heart", 25)}}},

        {"dust", {{dust(uneven(18, 28), 0)}}},
        {"gallopDust", {{dust(uneven(18, 28), 55)}}},
        {"narrowDust", {{dust(uneven(18, 28), 35)}}},
        {"veryNarrowDust", {{dust(uneven(18, 28), 22)}}},
        {"owlDust", {{dust(uneven(15, 22), 15)}}},
        {"smallGiftDust", {{dust(uneven(8, 10), 20)}}},
        {"horseDust",
         {{{.type = "dust",
            .image = kDust,
            .sized = notGrown(dot(10, 35)),
            .count = 3,
            .right = {-60, 60},
            .down = {-4, 4}}}}},
        {"nestDust",
         {{{.type = "nestDust",
            .image = kDust,
            .sized = uneven(18, 28),
            .xSpeed = plain(-5, -5),
            .ySpeed = {0, 0}}}}},

        {"starMagic",
         {{{.type = "starMagic",
            .image = "star",
            .sized = uneven(18, 28),
            .right = {-55, 55},
            .down = {-55, 55}}}}},
        {"dropDust",
         {{{.type = "starMagic",
            .image = kDust,
            .sized =
                {.size = {1, 1}, .draw = {18, 28}, .how = Sized::timesEach, .grows = Sized::width},
            .right = {-55, 55},
            .down = {-55, 55}}}}},
        {"fireSmoke",
         {{{.type = "trainSmoke",
            .image = kDust,
            .sized = uneven(20, 40),
            .count = 6,
            .right = {-20, 20},
            .down = {-20, 0},
            .grey = {233, 233}}}}},
        {"helicopterdust",
         {{{.type = "helicopterdust",
            .image = kDust,
            .sized = uneven(18, 32),
            .count = 2,
            .xSpeed = behind(5),
            .right = {-70, 70}}}}},
        {"rocketSmoke",
         {{{.type = "rocketSmoke", .image = "puff", .sized = square(50), .count = 2},
           {.type = "fireworks", .image = "star", .sized = square(16), .xSpeed = behind(0.59)}}}},
        {"pepperSmoke", {{thrown("pepperSmoke", "puff", square(80), 0, {-3, 3}, {-3, 3})}}},

        {"bubbles", {{{.type = "bubbles", .image = "popBubble", .sized = square(50)}}}},
        {"bubbler",
         {{{.type = "bubbles", .image = "bubble", .sized = dot(15, 40), .ySpeed = {-3, 3}}}}},
        {"splash", {{thrown("splash", "bubble", {.size = {9, 16}}, 30, {-7, 7}, {-10, -1})}}},
        {"rightsplash", {{thrown("splash", "bubble", {.size = {9, 16}}, 30, {2, 7}, {-10, -1})}}},
        {"bigSplash",
         {{{.type = "splash",
            .image = "bubble",
            .sized = {.size = {18, 32}},
            .xSpeed = plain(-10, 10),
            .ySpeed = {-16, -1},
            .right = {-65, 60},
            .down = {-50, 50}}}}},
        {"juice",
         {{{.type = "splash",
            .image = "bubble",
            .sized = drop(6, 20, 4),
            .count = 2,
            .xSpeed = plain(-9, 9),
            .ySpeed = {-15, -1},
            .right = {-80, 80},
            .down = {-40, 40}}}}},
        {"juiceSmall",
         {{with(2,
                over(thrown("splash", "bubble", drop(3, 7, 2), 4, {-4, 4}, {-6, -1}), {5, 12}))}}},
        {"foodSplash",
         {{thrown("splash", "foodMorsel",
                  {.size = {9, 16},
                   .draw = {1, 2},
                   .plus = 0.4,
                   .how = Sized::dividedBy,
                   .grows = Sized::neither},
                  30, {-4, 4}, {-6, -1})}}},
        {"puddleSplash",
         {{with(2, over(thrown("puddleSplash", "water2", drop(4, 9, 4), 7, {-3, 3}, {-5, -1}),
                        {5, 16}, kLight))}}},
        {"puddleHop",
         {{with(2, over(thrown("puddleSplash", "water2", drop(4, 9, 4), 7, {-2, 3}, {-7, -3}),
                        {5, 16}, kLight))}}},
        {"lilypadSplash",
         {{with(2, over(thrown("lilypadSplash", "water3", drop(4, 9, 4), 7, {-3, 3}, {-5, -1}),
                        {5, 16}, kShaded))}}},
        {"teethBrush",
         {{thrown("splash", "bubble", {.size = {9, 16}}, 30, {-7, 7}, {-10, -1}),
           {.type = "teethBrush",
            .image = "bubble",
            .sized = dot(15, 40),
            .xSpeed = plain(-0.5, 0.5),
            .ySpeed = {-0.5, 0.5},
            .right = {-20, 20},
            .down = {-10, 10}}}}},

        {"eggShell",
         {{over(thrown("eggExplode", "eggShell", shell(11, 15), 7, {-3.25, 3}, {-7, -1}), {15, 16},
                kShaded),
           over(thrown("eggExplode", "eggShell", shell(5, 11), 7, {-3.75, 3.5}, {-7, -1}), {15, 16},
                kLight)}}},
        {"eggShellNest",
         {{over(thrown("eggExplodeNest", "eggShell", shell(7, 13), 7, {-2.2, 2.2}, {-5.75, -1}),
                {5, 11}, kShaded)}}},
        {.name = "mud",
         .sets = {{thrown("sloMoExplode", "mud2", notGrown(uneven(20, 30)), 30, {-4, 4},
                          {-6, -1})}},
         .times = 10},
        {.name = "mudSplash",
         .sets = {{over(thrown("sloMoExplode4", "mud3", blob(4, 12, {1, 3}), 7, {-1, 1}, {-3, -1}),
                        {5, 12}, kShaded)}},
         .mudSound = 0.4},
        {.name = "mudSplashLess",
         .sets = {{over(thrown("sloMoExplode3", "mud3", blob(4, 12, {1, 3}), 7, {-3, 3}, {-5, -1}),
                        {1, 10}, kShaded)}},
         .times = 5,
         .mudSound = 0.04},
        {"sandSplash",
         {{with(2, thrown("splash", "confettiParticle", dot(4, 22), 30, {-7, 7}, {-10, -1})),
           thrown("splash", "sandMorsel", same(drop(4, 22, 3)), 30, {-7, 7}, {-10, -1})}}},
        {"flowerPop",
         {{thrown("splash", "confettiParticle", notGrown(dot(4, 22)), 0, {-3, 3}, {-6, -1})}}},
        {"balloonPop",
         {{{.type = "fireworks",
            .image = "confettiParticle",
            .sized = dot(10, 50),
            .count = 2,
            .xSpeed = plain(-9, 9),
            .ySpeed = {-15, -1},
            .right = {-30, 30},
            .down = {-10, -10}},
           {.type = "giftBits",
            .image = "balloonPart",
            .sized = same({.size = {1.25, 1.16}}),
            .xSpeed = plain(-9, 9),
            .ySpeed = {-15, -1},
            .right = {-30, 30},
            .down = {-10, -10}}}}},

        {"heartsFloat",
         {{{.type = "flutter",
            .image = "heart",
            .sized = dot(5, 35),
            .xSpeed = plain(-2, 4),
            .ySpeed = {-6, 0},
            .right = {4, 4},
            .down = {-30, -30}}}}},
        {"moreLeaves", {{thrown("flutter", "leaf", fixed(25, 13), 0, {-4, 4}, {-2, 4})}}},
        {"fluffBurst",
         {{over(thrown("sloMoExplode2", "bgCloud", notGrown(dot(10, 25)), 30, {-3, 3}, {-6, -1}),
                {6, 14})}}},
        {"leafBurstTree",
         {{{.type = "sloMoExplode2",
            .image = "leaf",
            .sized = fixed(25, 13),
            .xSpeed = plain(-3, 3),
            .ySpeed = {-6, -1},
            .right = {-30, 30},
            .ownGround = true}}}},
        {"leafBurstBush",
         {{over(thrown("sloMoExplode2", "leaf", fixed(25, 13), 30, {-3, 3}, {-6, -1}), {5, 5})}}},

        {"birds",
         {{thrown("spray", "Images/UI/bgBird.png", {.size = {101, 62}}, 0, {-16, 16}, {-4, 4})}},
         0.1},
        {"leaves",
         {{over(thrown("flutter", "leaf", {.size = {25, 13}}, 0, {-3, 3}, {-6, -1}), {2, 2})}},
         0.1},
        {"leaves2",
         {{over(thrown("flutter2", "leaf", kLeaf, 0, {-2.5, 2.5}, {-6, -1}), {4, 18}),
           over(thrown("flutter2", "leaf", kLeaf, 0, {-3, 3}, {-6, -1}), {6, 14})}},
         0.8},
        {"buildANest",
         {{{.type = "nestDust",
            .image = kDust,
            .sized = uneven(18, 28),
            .xSpeed = plain(-5, -5),
            .ySpeed = {0, 0},
            .right = {-10, 10},
            .down = {-10, 10}},
           over(thrown("flutter2", "leaf", kLeaf, 0, {-3, 3}, {-6, -1}), {100, 100}),
           over(thrown("sloMoExplode2", "Images/UI/branch1.png", same(kLeaf), 0, {-3, 3}, {-4, -1}),
                {100, 100})}},
         0.8},
        {"leavesHop",
         {{with(2, over(thrown("flutterHop", "leaf", kLeaf, 0, {-1, 1.5}, {-7, -3}), {0, 6}))}},
         0.8},
        {"monkeys",
         {{thrown("bounce", "elephantMonkeyMid", {.size = {89, 71}}, 0, {-8, 8}, {-2, 6})}},
         0.05},
        {"notes",
         {{over(thrown("notes", "note", square(35), 0, {-3, 3}, {-3, 3}), {0, 0}, {30, 30})}},
         0.1},

        {"apples",
         {{rolling(object("Images/sticker73.png", {31, 31}, 180, {-65, 65}, {-65, 45}))}},
         kSometimes},
        {"eggs", {{object("egg", {22, 30}, 10)}}, kSometimes},
        {"acorns", {{object("acorn", {27, 30}, 25)}}, kSometimes},
        {"pinecones",
         {{object("Images/traySticker32.png", {18, 22}, 130, {-55, 55}, {-65, 45})}},
         kSometimes},
        {"carrots", {{rolling(object("Images/sticker68.png", {47, 74}, 3))}}, kSometimes},
        {"basketballs", {{object("Images/traySticker77.png", {38, 38}, 39)}}, kSometimes},
        {"cupcakes", {{object("Images/traySticker26.png", {21.3, 26.6}, 23)}}, kSometimes},
        {"coins", {{object("Images/traySticker31.png", {34, 34}, 15)}}, kSometimes},
        {"strawberries", {{object("Images/traySticker22.png", {16, 22}, 127)}}, kSometimes},
        {"appleDrop", {{object("Images/traySticker73.png", {22, 20}, 138)}}, kSometimes},
        {"barrelRandom", oneOfFive(134), kSometimes},
        {"tentRandom", oneOfFive(40), kSometimes},
        {"basketRandom", oneOfFive(100), kSometimes},

        {"kiteClouds",
         {{wind("windLeaves", "leaf", windSize(6), 10), wind("windLeaves", "leaf", windSize(6), 10),
           wind("windLeaves", "pineCone", windSize(5), 10)},
          {wind("windClouds", "windCloud", windSize(2.5), 18),
           wind("windClouds", "windCloud", windSize(2.5), 18),
           wind("windLines", "windLine", {.size = {1, 0}, .draw = {50, 300}, .taller = 1}, 18,
                {0, 0})}},
         0.14},
        {"snow",
         {{{.type = "snow",
            .image = "snowParticle",
            .sized = dot(4, 17),
            .xSpeed = plain(-2, 0),
            .ySpeed = {1, 6},
            .right = {-384, 384},
            .down = {-20, -4},
            .from = TrailBurst::top}}}},
        {"lick", {{lick()}}},
        {"lickgame", {{lick()}}},
        {.name = "largeGiftDust",
         .sets = {{landingDust(50, 6, 1), landingDust(45, 8, 2), landingDust(40, 12, 3),
                   landingDust(35, 14, 4)}},
         .onlyOnFloor = true},
    };
    return kTrails;
}

// Compares whole names, one after the other, so leaves does not find leaves2. An unknown or empty
// name gives null, which callers have to check. The trail belongs to the table and must not be
// deleted.
const Trail* findTrail(std::string_view name) {
    const auto found = std::ranges::find(allTrails(), name, &Trail::name);
    // Turns the iterator into a plain pointer, which is only allowed when it is not the end.
    return found == allTrails().end() ? nullptr : &*found;
}

}  // namespace ravoz

/*
 * Builds a figure from separate pictures, lets it rise, and keeps it alive with small changes
 * every frame. A Figure has a scope of its own for its movements and timers, so destroying it
 * stops them all. Speaking starts at once, while breathing, blinking and tilting wait until the
 * rise is done. To leave, the group is taken out of the figure and moved away by the screen's
 * scope.
 */
#include "fx/presenter.h"

#include "fx/blinking.h"

#include <array>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

constexpr double kBelowScreen = 725;

struct Piece {
    const char* file;
    Size size;
    Vec2 fromLegs;
};
// Positions are offsets from the legs. Both heads share size and place, so that swapping them
// changes only the mouth, and the resting arm is the left arm's picture, mirrored later.
constexpr Piece kLegs{"legs", {193, 309}, {0, 0}}, kLeftArm{"leftArm", {62, 176}, {-62, -160.5}},
    kWavingArm{"rightArm", {237, 303}, {38, -230}}, kRestingArm{"leftArm", {62, 176}, {58, -165.5}},
    kTorso{"torso", {116, 137}, {-2, -183}}, kHead{"head", {256, 268}, {-19, -317}},
    kSpeakingHead{"headSpeaks", {256, 268}, {-19, -317}},
    kEyelids{"eyelids", {157, 49}, {-7, -317}};

}  // namespace

// The joined figure, until it leaves.
struct Presenter::Figure {
    Figure(Game& game, std::shared_ptr<Group> whole, Mode mode)
        : rng(game.rng), sounds(game.sounds), scope(game.engine), group(std::move(whole)) {
        const ScreenLayout screen = game.screen();
        group->name = "presenter";
        legs = {0, 1.37 * screen.contentHeight};
        put(kLegs);
        leftArm = put(kLeftArm);
        arm = wavingArm = put(kWavingArm);
        restingArm = put(kRestingArm);
        restingArm->xScale = -1;
        restingArm->alpha = 0;
        torso = put(kTorso);
        head = put(kHead);
        speakingHead = put(kSpeakingHead);
        eyelids = put(kEyelids);
        eyelids->alpha = 0;
        for (const auto& part : headParts()) part->rotation = 4;
        openMouth(false);
        scope.eachFrame([this] { speak(); });

        const double middle = screen.contentHeight / 2;
        if (mode == Mode::title) {
            group->place({screen.halfW - 130, kBelowScreen});
            group->scale(0.97);
            restingHeight = middle - 183;
        } else {
            group->place({game.engine.stage().metrics().visible.w / 3.1, kBelowScreen});
            restingHeight = middle - 235;
        }
        scope.move(group,
                   {.y = restingHeight, .time = 400ms, .ease = Ease::outExpo, .done = [this] {
                        // Not earlier, because stepFigure sets the group's height every frame and
                        // would fight the rise.
                        begin();
                    }});
    }

    ~Figure() {
        // The group is null when removeCharAnim has taken it over.
        if (group) group->remove();
    }

    std::shared_ptr<Picture> put(const Piece& piece) {
        return group->add<Picture>(std::string("Images/UI/") + piece.file + ".png", piece.size,
                                   legs + piece.fromLegs);
    }

    void begin() {
        scope.eachFrame([this] { stepFigure(); });
        scope.after(2000ms, [this] { blink(); });
        tilt(2);
    }

    std::array<std::shared_ptr<Picture>, 3> headParts() const {
        return {head, speakingHead, eyelids};
    }

    void openMouth(bool open) {
        head->alpha = open ? 0 : 1;
        speakingHead->alpha = open ? 1 : 0;
    }

    // The mouth opens and closes as long as a voice is heard, in no plain beat.
    void speak() {
        if (!sounds.speaking()) {
            spoken = 0;
            return openMouth(false);
        }
        ++spoken;
        // Two waves of about 21 and 37 frames overlap, so the openings vary in length. Counting
        // restarts after a silence, and the first frame of speech opens the mouth.
        openMouth(std::sin(spoken / 3.4) + 0.6 * std::sin(spoken / 5.9) > -0.3);
    }

    void stepFigure() {
        ++frame;
        const double breath = std::sin(frame / 45.0);
        if (frame == 77) {
            scope.move(arm, {.rotation = 89, .time = 800ms, .ease = Ease::inExpo});
            // From here the movement alone turns the arm; the waving would add to it.
            waving = false;
        }
        // The arm needs 800 ms, about 48 frames from frame 77, and is down by 125. Then the
        // resting arm takes its place, and the breathing goes on with that one.
        if (frame == 127) {
            restingArm->place(legs + Vec2{60, -165.5});
            restingArm->alpha = 1;
            wavingArm->alpha = 0;
            arm = restingArm;
        }
        group->y = restingHeight + 0.05 * std::sin(frame / 30.0);
        group->rotation += 0.005 * std::sin(frame / 30.0);
        // Small steps that add up and cancel out over a breath of about 283 frames: the torso
        // grows by up to 0.027 and shrinks back.
        torso->xScale += 0.0003 * breath;
        torso->yScale += 0.0003 * breath;
        for (const auto& part : headParts()) part->scale(part->xScale - 0.0001 * breath);
        leftArm->y -= 0.035 * breath;
        arm->y += 0.02 * breath;
        // Adds up to a swing of about 10 degrees every 31 frames, so there are between two and
        // three waves before frame 77.
        if (waving) arm->rotation += std::sin(frame / 5.0);
    }

    void blink() {
        eyelids->alpha = 1;
        scope.after(blinkTime(rng), [this] {
            eyelids->alpha = 0;
            scope.after(untilBlink(rng), [this] { blink(); });
        });
    }

    // Switches between 2 and 7 degrees. The wait of at least 5 seconds is longer than the movement
    // of 3, so two tilts never overlap.
    void tilt(double degrees) {
        for (const auto& part : headParts())
            scope.move(part, {.rotation = degrees, .time = 3000ms, .ease = Ease::inOutExpo});
        scope.after(Millis(rng.between(5000, 12000)),
                    [this, degrees] { tilt(degrees == 2 ? 7 : 2); });
    }

    Rng& rng;
    const SoundBank& sounds;
    Scope scope;
    std::shared_ptr<Group> group;
    Vec2 legs;
    // arm is whichever of the two right arms is in use, first the waving one.
    std::shared_ptr<Picture> leftArm, wavingArm, restingArm, arm, torso, head, speakingHead,
        eyelids;
    double restingHeight = 0;
    int frame = 0, spoken = 0;  // frames
    bool waving = true;
};

Presenter::Presenter(Game& game, Scope& scope) : game_(game), scope_(scope) {}
Presenter::~Presenter() = default;

void Presenter::startCharAnim(Mode mode, const std::shared_ptr<Group>& layer) {
    // A figure that is still shown is destroyed here and vanishes without leaving.
    figure_ = std::make_unique<Figure>(game_, scope_.own(layer->add<Group>()), mode);
}

void Presenter::removeCharAnim(Exit how) {
    if (!figure_) return;
    // Nothing moves the mouth once the figure is gone, so it would leave with it open.
    figure_->openMouth(false);
    // The group leaves by itself: another figure may rise meanwhile.
    const std::shared_ptr<Group> group = std::exchange(figure_->group, nullptr);
    // Stops the figure's own movements before the group gets a new one.
    figure_.reset();
    const Action gone = [group] { group->remove(); };
    if (how == Exit::down)
        scope_.move(group, {.y = kBelowScreen, .time = 500ms, .ease = Ease::inExpo, .done = gone});
    else
        scope_.move(group, {.alpha = 0, .time = 500ms, .ease = Ease::outExpo, .done = gone});
}

}  // namespace ravoz

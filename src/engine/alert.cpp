/*
 * Shows a message over the game and tells the caller which button was chosen, by touch or by key.
 * The Panel lays out the shade, the paper, the texts and the buttons; `Engine::alert` then adds
 * the handlers. Both ways of choosing meet in `choose`, which ends the panel before it calls back
 * with the button's index, counted from 0. The handlers hold the panel and its buttons weakly, so
 * they do not keep alive what they belong to.
 */
#include "engine/engine.h"
#include "engine/task.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Colour kInk = Colour::bytes(5, 78, 124), kPaper = Colour::bytes(255, 253, 246),
                 kButton = Colour::bytes(255, 159, 46), kChosen = Colour::bytes(73, 192, 95);
constexpr Size kAnyScreen{1200, 800};  // more than a window shows, whatever its size becomes
constexpr double kWidth = 300, kMargin = 18, kButtonHeight = 36, kGap = 10;

// One message on the screen, kept by the engine until one of its buttons is chosen.
struct Panel : Task {
    Panel(Engine& engine, const AlertOptions& options);

    // The layer and the handlers hang on this, so ending it clears the message away.
    Scope scope;
    std::shared_ptr<Box> shade;  // over the whole game
    std::vector<std::shared_ptr<Box>> buttons;
    std::size_t marked = 0;

    // Colours all buttons anew, so that exactly one looks chosen. `index` must be below the number
    // of buttons.
    void mark(std::size_t index) {
        marked = index;
        for (std::size_t i = 0; i < buttons.size(); ++i)
            buttons[i]->tint = i == marked ? kChosen : kButton;
    }
    // The next one to the left or the right, if there is one.
    void step(const std::string& key) {
        // `marked` is unsigned, so it is compared with 0 before anything is taken away. At either
        // end the mark stays where it is.
        if (key == "left" && marked > 0) mark(marked - 1);
        if (key == "right" && marked + 1 < buttons.size()) mark(marked + 1);
    }

private:
    void addButtons(Group& layer, const std::vector<std::string>& words, Vec2 middle);
};

Panel::Panel(Engine& engine, const AlertOptions& options) : scope(engine) {
    Stage& stage = engine.stage();
    const Vec2 centre = stage.metrics().screen.centre();
    const auto layer = scope.own(stage.root().add<Group>());
    layer->name = "alert";
    // What is added first is drawn first, so the shade has to come before the paper, and the paper
    // before the words and buttons.
    shade = layer->add<Box>(kAnyScreen, Colour{0, 0, 0, 0.45});
    shade->place(centre);

    // Makes a text without adding it to the layer: its height is needed for the paper, which must
    // lie beneath it.
    const auto written = [](const std::string& text, const char* font, double size) {
        const auto made = std::make_shared<Text>(
            text, Text::Style{.font = font, .size = size, .wrapWidth = kWidth - 2 * kMargin});
        made->tint = kInk;
        return made;
    };
    const auto title = written(options.title, "Fredoka-Bold", 21);
    const auto text = written(options.text, "Fredoka-Medium", 15);
    const double titleHeight = options.title.empty() ? 0 : title->height + kGap;
    // A text 40 high without a title gives 36 + 0 + 40 + 18 + 36 = 130. The text then ends 7 above
    // the centre and the buttons begin 11 below it, which leaves one margin between them.
    const double height = 2 * kMargin + titleHeight + text->height + kMargin + kButtonHeight;

    layer->add<Box>(Size{kWidth, height}, kPaper, 18)->place(centre);
    const double top = centre.y - height / 2 + kMargin;
    title->place({centre.x, top + title->height / 2});
    text->place({centre.x, top + titleHeight + text->height / 2});
    if (!options.title.empty()) layer->insert(title);
    layer->insert(text);
    addButtons(*layer, options.buttons,
               {centre.x, centre.y + height / 2 - kMargin - kButtonHeight / 2});
}

// Shares the width between the margins equally. Two buttons get (300 - 36 - 10) / 2 = 127 each,
// with their middles 68.5 to the left and right of `middle`. There must be at least one word,
// which `Engine::alert` sees to by adding "OK".
void Panel::addButtons(Group& layer, const std::vector<std::string>& words, Vec2 middle) {
    const auto count = static_cast<double>(words.size());
    const double width = (kWidth - 2 * kMargin - (count - 1) * kGap) / count;
    Vec2 place = middle - Vec2{(count - 1) * (width + kGap) / 2, 0};
    for (const std::string& word : words) {
        const auto button = layer.add<Box>(Size{width, kButtonHeight}, kButton, kButtonHeight / 2);
        button->place(place);
        button->name = "alert button " + word;
        layer.add<Text>(word, Text::Style{.font = "Fredoka-SemiBold", .size = 15}, place);
        buttons.push_back(button);
        place.x += width + kGap;
    }
    // The last button is marked at first, so a key that chooses takes it unless the player moves
    // the mark.
    mark(buttons.size() - 1);
}

bool choosesMarked(const std::string& key) {
    return key == "select" || key == "enter" || key == "center" || key == "space" ||
           key == "buttonA";
}

}  // namespace

void Engine::alert(AlertOptions options, std::function<void(int)> chosen) {
    if (options.buttons.empty()) options.buttons = {"OK"};
    const auto panel = std::make_shared<Panel>(*this, options);
    own_->keep(panel);
    ++alerts_;
    const auto choose = [this, held = std::weak_ptr(panel),
                         chosen = std::move(chosen)](std::size_t index) {
        const auto shown = held.lock();
        // A choice that comes after the panel has ended must neither lower the count nor answer
        // again.
        if (!shown || !shown->alive) return;
        shown->end();
        --alerts_;
        const auto answer = chosen;  // ending the scope destroys the handler that runs now
        shown->scope.end();
        // Comes last, when the message is gone and no longer counted, so the answer may itself
        // bring up another alert.
        if (answer) answer(static_cast<int>(index));
    };
    // Nothing behind the message is touched.
    panel->scope.onTouch(panel->shade, [](const TouchEvent&) { return true; });
    for (std::size_t i = 0; i < panel->buttons.size(); ++i) {
        const NodeRef button = panel->buttons[i];
        // The touch that brought the message up must not choose for the player.
        panel->scope.onTouch(button, [this, choose, i, pressed = -1, held = std::weak_ptr(button)](
                                         const TouchEvent& touch) mutable {
            const NodeRef node = held.lock();
            if (touch.began() && node) {
                pressed = touch.finger;
                capture(touch.finger, node);
            } else if (touch.over() && touch.finger == std::exchange(pressed, -1)) {
                // The finger was captured when it came down, so its end is told here even if it
                // has slid away. Lifting it outside the button chooses nothing.
                if (node && node->stageBounds().contains(touch.position)) choose(i);
            }
            return true;
        });
    }
    panel->scope.onKey([held = std::weak_ptr(panel), choose](const KeyEvent& key) {
        const auto shown = held.lock();
        // Repeats are passed over, so a key still held from before the message does not choose by
        // itself. The handler answers true even for keys it has no use for.
        if (!shown || !key.down() || key.isRepeat) return true;
        shown->step(key.keyName);
        if (choosesMarked(key.keyName)) choose(shown->marked);
        return true;
    });
}

}  // namespace ravoz

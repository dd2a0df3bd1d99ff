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
    explicit Panel(Engine& engine) : scope(engine) {}
    Scope scope;
    std::vector<std::shared_ptr<Box>> buttons;
    std::size_t marked = 0;

    void mark(std::size_t index) {
        marked = index;
        for (std::size_t i = 0; i < buttons.size(); ++i)
            buttons[i]->tint = i == marked ? kChosen : kButton;
    }
};

bool choosesMarked(const std::string& key) {
    return key == "select" || key == "enter" || key == "center" || key == "space" ||
           key == "buttonA";
}

}  // namespace

void Engine::alert(AlertOptions options, std::function<void(int)> chosen) {
    if (options.buttons.empty()) options.buttons = {"OK"};
    const auto panel = std::make_shared<Panel>(*this);
    own_->keep(panel);
    const Vec2 centre = stage_->metrics().screen.centre();

    const auto layer = panel->scope.own(stage_->root().add<Group>());
    layer->name = "alert";
    const auto shade = layer->add<Box>(kAnyScreen, Colour{0, 0, 0, 0.45});
    shade->place(centre);

    const auto title = std::make_shared<Text>(
        options.title,
        Text::Style{.font = "Fredoka-Bold", .size = 21, .wrapWidth = kWidth - 2 * kMargin});
    const auto text = std::make_shared<Text>(
        options.text,
        Text::Style{.font = "Fredoka-Medium", .size = 15, .wrapWidth = kWidth - 2 * kMargin});
    title->tint = text->tint = kInk;
    const double titleHeight = options.title.empty() ? 0 : title->height + kGap;
    const double height = 2 * kMargin + titleHeight + text->height + kMargin + kButtonHeight;

    layer->add<Box>(Size{kWidth, height}, kPaper, 18)->place(centre);
    const double top = centre.y - height / 2 + kMargin;
    title->place({centre.x, top + title->height / 2});
    text->place({centre.x, top + titleHeight + text->height / 2});
    if (!options.title.empty()) layer->insert(title);
    layer->insert(text);

    const auto count = static_cast<double>(options.buttons.size());
    const double width = (kWidth - 2 * kMargin - (count - 1) * kGap) / count;
    for (std::size_t i = 0; i < options.buttons.size(); ++i) {
        const Vec2 place{
            centre.x - kWidth / 2 + kMargin + width / 2 + static_cast<double>(i) * (width + kGap),
            centre.y + height / 2 - kMargin - kButtonHeight / 2};
        const auto button = layer->add<Box>(Size{width, kButtonHeight}, kButton, kButtonHeight / 2);
        button->place(place);
        button->name = "alert button " + options.buttons[i];
        layer->add<Text>(options.buttons[i], Text::Style{.font = "Fredoka-SemiBold", .size = 15},
                         place);
        panel->buttons.push_back(button);
    }
    panel->mark(options.buttons.size() - 1);

    ++alerts_;
    const auto choose = [this, held = std::weak_ptr(panel),
                         chosen = std::move(chosen)](std::size_t index) {
        const auto shown = held.lock();
        if (!shown || !shown->alive) return;
        shown->end();
        --alerts_;
        const auto answer = chosen;  // ending the scope destroys the handler that runs now
        shown->scope.end();
        if (answer) answer(static_cast<int>(index));
    };
    // Nothing behind the message is touched.
    panel->scope.onTouch(shade, [](const TouchEvent&) { return true; });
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
                if (node && node->stageBounds().contains(touch.position)) choose(i);
            }
            return true;
        });
    }
    panel->scope.onKey([held = std::weak_ptr(panel), choose](const KeyEvent& key) {
        const auto shown = held.lock();
        if (!shown || !key.down() || key.isRepeat) return true;
        if (key.keyName == "left" && shown->marked > 0) shown->mark(shown->marked - 1);
        if (key.keyName == "right" && shown->marked + 1 < shown->buttons.size())
            shown->mark(shown->marked + 1);
        if (choosesMarked(key.keyName)) choose(shown->marked);
        return true;
    });
}

}  // namespace ravoz

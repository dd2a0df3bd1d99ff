/*
 * Shows one small label at a time: both public methods go through write(), which does nothing
 * unless the test flag is set.
 */
#include "play/test_label.h"

namespace ravoz {

void TestLabel::showGame(int level, int game) {
    write("Grade: " + std::string(wordOf(game_.packs.active())) +
          "\nLevel: " + std::to_string(level) + "\nGame: " + std::to_string(game));
}

void TestLabel::showNotice() { write("Test text is enabled\nSearch for inTestMode in main"); }

void TestLabel::write(const std::string& text) {
    if (!game_.flags.inTestMode) return;
    // Takes away the former label, whose group the scope owns; otherwise they would pile up.
    scope_.end();
    const ScreenLayout screen = game_.screen();
    const auto corner = scope_.own(game_.layers.aboveWhite->add<Group>());
    const auto label = corner->add<Text>(
        text, Text::Style{.font = screen.newFont1, .size = 10, .align = Align::left});
    label->name = "inTestModeText";
    const Size size{label->width + 8, label->height + 4};
    corner->add<Box>(size, Colour{0, 0, 0, 0.5})->toBack();  // any ground may lie behind
    // A box of 100 by 40 gets its middle 50 in from the safe left edge and 20 above the lower one.
    corner->place({screen.safeScreenOriginX + size.w / 2, screen.screenEdgeY - size.h / 2});
}

}  // namespace ravoz

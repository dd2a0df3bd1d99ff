/*
 * Builds the parents' options once, invisible, and then slides them in and out in turn with the
 * title. The constructor makes the nodes that this edition has, and `scope_` keeps them and their
 * touch handlers. Opening and leaving both begin by closing the buttons and ending `visit_`, which
 * holds the moves and timers of one visit, so that the two can't work against each other. A
 * touched switch goes straight into the saved data and is saved at once.
 */
#include "menus/parents_panel.h"

#include "app/tunables.h"

namespace ravoz {

namespace {

// The slide begins at 400 ms and ends at 1100, so buttons work from 1050 on, when the panel has
// all but arrived. The back button fades until 400 + 1100 = 1500 ms.
constexpr Millis kTitleGoes{400}, kSlides{700}, kSettles{1050}, kBackFades{1100};

// From the middle of the band, downwards.
constexpr double kParentsSpacing = 32, kBandAboveMiddle = 25, kThanks = -92, kRate = 107,
                 kPrivacy = 173, kUnsaved = 66;

std::string ui(const char* name) { return std::string("Images/UI/") + name + ".png"; }

}  // namespace

void ParentsPanel::Switch::show(bool isOn) const {
    on->alpha = isOn ? 1 : 0;
    off->alpha = isOn ? 0 : 1;
}

ParentsPanel::ParentsPanel(Game& game, TitleGround& ground)
    : game_(game), ground_(ground), scope_(game.engine), visit_(game.engine) {
    const bool promotions = !game.flags.promoFreeEdition;
    const auto& layer = game.layers.parentsMenuGroup;
    stripes_ = scope_.own(promotions ? layer->add<Picture>(ui("stripesWide"), Size{900, 108})
                                     : layer->add<Picture>(ui("stripesPlain"), Size{900, 90}));
    stripes_->alpha = 0;
    panel_ = scope_.own(layer->add<Group>());
    panel_->alpha = 0;
    const auto add = [&](const char* file, Size size, const std::string& name = "") {
        const auto picture = panel_->add<Picture>(ui(file), size);
        picture->name = name;
        return picture;
    };
    thankYouImage_ = add("thankYou", {400, 32});
    optionsLabels_ = add(promotions ? "optionsLabels" : "optionsLabelsPlain", {199, 119});

    struct Row {
        const char* name;
        bool SavedData::*enabled;
    };
    // The promotions row has to stay last: the `break` below ends the list there. The order is
    // also that on the screen, from the top.
    for (const Row& row :
         {Row{"music", &SavedData::enableMusic}, Row{"sound", &SavedData::enableSounds},
          Row{"promo", &SavedData::enablePromo}}) {
        if (row.enabled == &SavedData::enablePromo && !promotions) break;
        const std::string name = row.name;
        const Switch toggle{add("onButton", {77, 27}, name + "On"),
                            add("offButton", {77, 27}, name + "Off"), row.enabled};
        toggle.show(game.savedData().*row.enabled);
        // Both pictures get the same handler, so it doesn't matter which of them is showing. The
        // handler holds its own copy of the switch, since a reference into `switches_` would break
        // when the vector grows.
        for (const NodeRef& picture : {NodeRef(toggle.on), NodeRef(toggle.off)})
            scope_.onTouch(picture, [this, toggle](const TouchEvent& touch) {
                return switchTouched(toggle, touch);
            });
        switches_.push_back(toggle);
    }
    // Without promotions both buttons stay null, and for Samsung the rating one does. Whoever uses
    // them has to test for that, as updateParentsMenu does.
    if (game.flags.promoEnabled) {
        if (game.version.appStore != "Samsung")
            rateAppButton = add("rateButton", {105, 60}, "rateApp");
        privacyPolicyButton = add("privacyPolicy", {153, 43}, "privacyPolicy");
    }
    unsaved_ = panel_->add<Text>("Nothing new can be saved. Is the disk full?",
                                 Text::Style{.size = 17}, Vec2{}, tunables::kDarkText);
    unsaved_->name = "unsaved";
    updateParentsMenu();
}

// Places everything from the middle of the band, which lies 25 above that of the screen: with
// `halfH` at 192 it is at 167, and the thanks stand at 167 - 92 = 75.
void ParentsPanel::updateParentsMenu() {
    const ScreenLayout screen = game_.screen();
    const Vec2 band{screen.halfW, screen.halfH - kBandAboveMiddle};
    const bool two = switches_.size() == 2;
    stripes_->place(band);
    thankYouImage_->place(band + Vec2{0, kThanks});
    // Keeps the rows about the middle of the band: three stand at -32, 0 and 32, two at -15 and
    // 17. The labels are one picture, so they move along with the first row.
    const double first = two ? -15 : -kParentsSpacing;
    optionsLabels_->place(band + Vec2{-65, first + 50});
    for (std::size_t row = 0; row < switches_.size(); ++row)
        for (const auto& picture : {switches_[row].on, switches_[row].off})
            picture->place(band + Vec2{130, first + static_cast<double>(row) * kParentsSpacing});
    unsaved_->place(band + Vec2{0, kUnsaved});
    if (rateAppButton) rateAppButton->place(band + Vec2{0, kRate});
    if (privacyPolicyButton) privacyPolicyButton->place(band + Vec2{0, kPrivacy});
}

bool ParentsPanel::switchTouched(const Switch& toggle, const TouchEvent& touch) {
    // Moving and lifting the finger change nothing, so one touch turns the switch once.
    if (!touch.began()) return true;
    game_.sounds.click(false);  // before the switch turns: sounds go off with a click
    bool& enabled = game_.savedData().*toggle.enabled;
    enabled = !enabled;
    toggle.show(enabled);
    // Music may be playing already, so its channel is turned down or up here and doesn't wait for
    // the next piece.
    if (toggle.enabled == &SavedData::enableMusic)
        game_.engine.audio().setVolume(channel::kMenuMusic, enabled ? 1 : 0);
    game_.save();
    return true;
}

void ParentsPanel::open() {
    game_.menu.enter(ScreenState::parentsMenu);
    game_.menu.closeButtons();
    // Drops what is left of an earlier leave(), whose moves would pull the panel out again.
    visit_.end();
    // Asked in each frame because saving can begin to fail, or work again, while the panel is
    // open, for one after a switch has been turned.
    visit_.eachFrame([this] { unsaved_->visible = game_.engine.files().keepsUnwritten(); });
    // Set before the move begins, so the panel comes in from two screen widths to the right.
    panel_->x = 2 * game_.screen().contentWidth;
    visit_.move(stripes_,
                {.alpha = 1, .time = kSlides, .ease = Ease::outExpo, .delay = kTitleGoes});
    visit_.move(panel_,
                {.x = 0, .alpha = 1, .time = kSlides, .ease = Ease::outExpo, .delay = kTitleGoes});
    ground_.hide();
    visit_.move(game_.layers.backButton,
                {.alpha = 1, .time = kBackFades, .ease = Ease::outExpo, .delay = kTitleGoes});
    visit_.after(kSettles, [this] { game_.menu.makeButtonsActive(); });
}

void ParentsPanel::leave() {
    game_.menu.closeButtons();
    // Ends the timer of open() as well. If parents leave before it is due, it would otherwise make
    // the buttons active in the middle of the way out.
    visit_.end();
    for (const NodeRef& node : {NodeRef(stripes_), NodeRef(game_.layers.backButton)})
        visit_.move(node, {.alpha = 0, .time = kSlides, .ease = Ease::outExpo});
    visit_.move(
        panel_,
        {.x = 2 * game_.screen().contentWidth, .alpha = 0, .time = kSlides, .ease = Ease::outExpo});
    ground_.show();
}

}  // namespace ravoz

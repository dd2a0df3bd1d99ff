/*
 * Counts the openings in the saved data and shows the rating alert when the count meets a saved
 * target. The yes button leads to agreed(), which saves the answer before it opens the link. The
 * store's own prompt is a separate path that leaves the count alone.
 */
#include "menus/rating_prompts.h"

#include "app/music.h"

namespace ravoz {

namespace {

constexpr Millis kMapFollows{100};

}  // namespace

RatingPrompts::RatingPrompts(Game& game, const PromoKit& promoKit)
    : game_(game), promoKit_(promoKit), scope_(game.engine) {}

void RatingPrompts::countOpening() {
    const StoreSettings::RatingAlert& plan = game_.storeSettings.ratingAlert;
    SavedData& data = game_.savedData();
    // Zero means that no target is set yet.
    if (data.showPopupAt == 0) data.showPopupAt = plan.frequency;
    ++data.appOpenNum;
    // With frequency 5 and iterations 2 the alert shows at openings 5 and 10. The target then
    // stands at 15, beyond the limit of 10, so no further one comes.
    if (plan.frequency > 0 && data.appOpenNum == data.showPopupAt &&
        data.appOpenNum <= plan.frequency * plan.iterations) {
        data.showPopupAt += plan.frequency;
        game_.engine.alert({plan.title, plan.description, {plan.noButton, plan.yesButton}},
                           [this](int button) {
                               if (button == 1) agreed();
                           });
    }
    game_.save();
}

void RatingPrompts::agreed() {
    game_.savedData().rateInlineTouched = true;
    game_.save();
    // The map that is shown loses its rate card; any other is built without one.
    scope_.after(kMapFollows, [this] {
        if (game_.menu.onMap()) game_.screens->buildMap();
    });
    openRateLink();
}

void RatingPrompts::openRateLink() {
    const std::string& link = promoKit_.settings.links.rateThisAppURL;
    game_.engine.openUrl(link.empty() ? game_.version.rateURL : link);
}

void RatingPrompts::openRatePopup() {
    playMenuMusic(game_);
    game_.sounds.play("unlockSound", channel::kReviewChime);
    // Without such a service the music and the chime still play.
    if (ReviewPrompt* const prompt = game_.engine.services().reviewPrompt) prompt->open();
}

}  // namespace ravoz

/*
 * Opens a product link with a suffix chosen by the build's store and the device's country.
 */
#include "menus/store_links.h"

#include "app/game.h"

namespace ravoz {

void openAppStoreURL(Game& game, const std::string& url) {
    const std::string& store = game.version.appStore;
    // Stays empty for a store not named below; Chrome and Amazon share the list of Google Play.
    Variants suffixes;
    if (store == "iTunes")
        suffixes = game.storeSettings.iTunes;
    else if (store == "Google Play" || store == "Chrome" || store == "Amazon")
        suffixes = game.storeSettings.googlePlay;
    game.engine.openUrl(url + variant(suffixes, game.engine.device().country));
}

}  // namespace ravoz

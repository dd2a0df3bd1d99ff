#include "menus/store_links.h"

#include "app/game.h"

namespace ravoz {

void openAppStoreURL(Game& game, const std::string& url) {
    const std::string& store = game.version.appStore;
    Variants suffixes;
    if (store == "iTunes")
        suffixes = game.settingsLua.iTunes;
    else if (store == "Google Play" || store == "Chrome" || store == "Amazon")
        suffixes = game.settingsLua.googlePlay;
    game.engine.openUrl(url + variant(suffixes, game.engine.device().country));
}

}  // namespace ravoz

#include "menus/store_links.h"

#include "app/game.h"

namespace ravoz {

void openAppStoreURL(Game& game, const std::string& url) {
    const std::string& store = game.version.appStore;
    SettingsLua::Affiliates suffixes;
    if (store == "iTunes")
        suffixes = game.settingsLua.iTunes;
    else if (store == "Google Play" || store == "Chrome" || store == "Amazon")
        suffixes = game.settingsLua.googlePlay;
    auto suffix = suffixes.find(game.engine.device().country);
    if (suffix == suffixes.end()) suffix = suffixes.find("default");
    game.engine.openUrl(suffix == suffixes.end() ? url : url + suffix->second);
}

}  // namespace ravoz

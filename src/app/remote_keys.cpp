/*
 * Gives the native key codes of a remote the game's own names and brings key events to the
 * screens. The handler of mapRemoteKeys looks a plain key up with remoteKeyName and passes a
 * renamed copy to the engine as a remote key. With isFireTV set, onGameKey listens to those remote
 * keys instead of the plain ones.
 */
#include "app/remote_keys.h"

#include "engine/engine.h"

#include <array>

namespace ravoz {

namespace {

struct RemoteKey {
    std::string_view name;
    int windows, mac, tvBox;  // 0: the platform has no such key
};

// The second "back" row lets a TV box send either 97 or 4.
constexpr std::array kKeys{
    RemoteKey{"up", 38, 126, 19},
    RemoteKey{"down", 40, 125, 20},
    RemoteKey{"left", 37, 123, 21},
    RemoteKey{"right", 39, 124, 22},
    RemoteKey{"select", 83, 1, 23},
    RemoteKey{"back", 66, 11, 97},
    RemoteKey{"back", 0, 0, 4},
    RemoteKey{"menu", 77, 46, 82},
    RemoteKey{"mediaRewind", 82, 15, 89},
    RemoteKey{"mediaFastForward", 70, 3, 90},
    RemoteKey{"mediaPlayPause", 80, 35, 85},
    RemoteKey{"buttonA", 0, 0, 96},
    RemoteKey{"buttonX", 0, 0, 99},
    RemoteKey{"buttonY", 0, 0, 100},
};

}  // namespace

std::string_view remoteKeyName(std::string_view platform, int nativeKeyCode) {
    // Without this, code 0 on Win would match the second "back" row, where 0 means no key.
    if (nativeKeyCode == 0) return "";
    // Any other platform name reads the tvBox column: 82 is "mediaRewind" on Win but "menu" on
    // Android.
    const auto code = platform == "Win"        ? &RemoteKey::windows
                      : platform == "Mac OS X" ? &RemoteKey::mac
                                               : &RemoteKey::tvBox;
    for (const RemoteKey& key : kKeys)
        if (key.*code == nativeKeyCode) return key.name;
    return "";
}

void mapRemoteKeys(Scope& run) {
    Engine& engine = run.engine();
    run.onKey([&engine](const KeyEvent& key) {
        const std::string_view name = remoteKeyName(engine.device().platform, key.nativeKeyCode);
        if (name.empty()) return false;
        KeyEvent mapped = key;
        mapped.keyName = name;
        engine.remoteKey(mapped);
        return true;
    });
}

Handle onGameKey(Scope& scope, bool isFireTV, bool isController, KeyHandler handler) {
    // The remote's listener returns nothing, so the handler's answer is dropped here.
    if (isFireTV)
        return scope.onRemoteKey(
            [handler = std::move(handler)](const KeyEvent& key) { handler(key); });
    if (isController) return scope.onKey(std::move(handler));
    return {};
}

bool isBackKey(const KeyEvent& key, bool isAppleTV) {
    return key.keyName == "back" || key.keyName == "buttonB" || key.keyName == "b" ||
           key.keyName == "deleteBack" || (isAppleTV && key.keyName == "menu");
}

}  // namespace ravoz

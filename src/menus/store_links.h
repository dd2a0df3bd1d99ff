#pragma once

#include <string>

namespace ravoz {

class Game;

// Opens the page of a product, with what its store wants to know behind the link.
void openAppStoreURL(Game& game, const std::string& url);

}  // namespace ravoz

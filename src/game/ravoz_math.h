#pragma once

#include "app/game.h"
#include "app/screens.h"
#include "app/start_up.h"
#include "map/calendar/calendar.h"
#include "map/level_map.h"
#include "menus/menus.h"
#include "menus/promo_kit.h"
#include "play/play_scene.h"

#include <optional>

namespace ravoz {

// What plays each type of game.
GameFactories allGames();

// The whole game: it makes the screens, each when it is first needed, and leads from one to the
// next. A window or a test makes one and lets the engine step.
class RavozMath : private Screens {
public:
    RavozMath(Engine& engine, GameOptions options);

    Game game;

    const LevelMap* map() const { return map_ ? &*map_ : nullptr; }
    const CalendarStrip* calendar() const { return calendar_ ? calendar_->shown() : nullptr; }
    PlayScene& play() { return play_; }
    Menus* menus() { return menus_ ? &*menus_ : nullptr; }

private:
    void buildMenus() override;
    void title() override;
    void countOpening() override;
    void showChooser() override;
    void leaveMap() override;
    void buildMap() override;
    void openParentalGate(const std::string& nextScene) override;
    void openRatePopup() override;
    bool openCalendar() override;
    void leaveCalendar() override;
    void enterLevel(const LevelStart& start) override;
    void leaveLevel() override;
    void levelClosed(const LevelStart& start, Outcome outcome) override;
    bool countsBalloons() const override { return play_.countsBalloons(); }

    bool skipToLevel(int level);  // 0: the child's next one; false: there is no such level
    LevelMap& levelMap();

    PromoKit promoKit_;
    StartUp startUp_;
    PlayScene play_;
    std::optional<Menus> menus_;
    std::optional<LevelMap> map_;
    std::optional<Calendar> calendar_;
};

}  // namespace ravoz

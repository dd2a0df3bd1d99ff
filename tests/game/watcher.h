#pragma once

#include "engine/scope.h"
#include "game/ravoz_math.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace ravoz::test {

// Looks at the screen in every frame while somebody plays, and writes down what is wrong with it:
// texts that lie over each other or off the screen, and input that stays dead.
class Watcher {
public:
    explicit Watcher(RavozMath& math);

    // Each fault once, with the place where it was first seen.
    const std::vector<std::string>& faults() const { return faults_; }
    void fault(const std::string& what);
    std::string where() const;  // "level 3, game 2 (question numbers Which is)"
    std::string place() const;  // "title", "chooser", "map", "level", ...

    // Why input rests. Shows are the moments that belong to the game's hosts: a child looks on.
    // Everything else has to go on after three seconds.
    enum class Rest { none, logo, introduction, walk, victory, next, interlude, finale, other };

private:
    struct SeenText {
        std::string words;
        Rect letters;
        std::optional<Rect> surface;  // the card, the band or the panel on which it is written
    };
    // What is to be seen at one moment.
    struct Sight {
        std::map<const Node*, SeenText> texts;
        std::vector<Rect> surfaces;  // from the back to the front
    };

    void look();
    Rest rest() const;
    void readTexts();
    void readQuestion();
    void lookForRemains();
    void collect(const Group& group, Sight& sight) const;

    RavozMath& math_;
    Scope scope_;
    std::vector<std::string> faults_;
    std::set<std::string> known_;
    Rest resting_ = Rest::none;
    Millis since_{0}, levelGone_{0};
    int frame_ = 0;
    Sight before_;
    const Node* held_ = nullptr;
};

}  // namespace ravoz::test

#pragma once

#include "geometry/geometry.h"
#include "play/games/board_view.h"
#include "play/games/card_motion.h"
#include "play/games/card_view.h"
#include "play/level_stage.h"
#include "rules/questions/question_round.h"

#include <memory>
#include <optional>
#include <vector>

namespace ravoz {

// What all games of cards share: their table, how it comes in, when a pick counts, how the cards of
// an answer fall and close up, and the end.
class CardGame : public LevelGame {
public:
    CursorField cursorField() override;

protected:
    static constexpr Millis kSpeak{100};  // from a pick until it is read out
    static constexpr Size kCard{79, 99};  // of all but the pairs, before it is scaled

    // Whether a touch counts while the last pick is still being shown.
    enum class Touches { OneByOne, AtAnyTime };
    CardGame(LevelStage& stage, Touches touches);

    // Lays a card; places count from the middle of the table.
    CardView& lay(Size size, Vec2 at);
    CardView& card(std::size_t index) { return *cards_[index]; }
    std::size_t cardCount() const { return cards_.size(); }

    // Slides everything in. From soon on picks count.
    void enter();

    // Whether the card can be picked; the hand rests only on such cards.
    virtual bool pickable(std::size_t card) const = 0;

    // A pick is taken: the hand goes, and keys wait until the game goes on. Unless it has ended the
    // game, every pick leads to `goOn`.
    void beginPick();
    void goOn(Millis delay);
    // A right card comes forward, grows, is read out and settles.
    void readOut(std::size_t card, const QuestionRound& round);

    // The cards of an answer row stand so far apart, middle to middle.
    double pitch(Size size) const;
    double rowPitch() const;
    // When a card has left its row, the others close up to the places that they have now.
    void closeUp(const std::vector<std::optional<Vec2>>& places);

    void fadeOthers(Millis time);  // all that lie where they were dealt
    void win(bool clap);

    LevelStage& stage_;
    Scope scope_;
    CardMotion motion_;
    std::shared_ptr<BoardView> board_;  // games without one have none

private:
    bool touched(std::size_t card);

    const Touches touches_;
    std::shared_ptr<Group> table_;
    std::vector<std::unique_ptr<CardView>> cards_;
    Vec2 place_;  // of the table
    Handle slideIn_, goingOn_;
    bool ready_ = false;
};

}  // namespace ravoz

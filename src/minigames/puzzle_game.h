#pragma once

#include "minigames/mover.h"
#include "rules/minigames/puzzle.h"

#include <memory>
#include <vector>

namespace ravoz {

// The jigsaw: a picture is shown and named, a gust breaks it, and the child puts the pieces back on
// its outline. With a remote they fly in one at a time, and the hand picks where each belongs.
class PuzzleGame : public MovingGame {
public:
    static Dealt<std::unique_ptr<LevelGame>> make(LevelStage& stage);
    PuzzleGame(LevelStage& stage, PuzzleDeal deal);

    void repeatInstruction() override { readPuzzleVO(); }

private:
    // Piece, thing and place have the same number.
    struct Piece {
        std::shared_ptr<Group> node;  // its origin is the middle of its window
        NodeRef shadow;
        NodeRef slotBGPiece;  // darkens its slot under the hand
        Pose home;            // its break spot
    };

    std::shared_ptr<Picture> addPicture(Group& group, const PuzzlePiece& cut, Vec2 at) const;
    void addOutline();
    double clearance(bool left) const;
    void addPiece(const PuzzlePiece& cut);

    void breakApart();
    Millis fly(std::size_t piece, Pose to, Millis delay, Millis time);
    void landed();
    void readPuzzleVO();
    void checkPuzzle(std::size_t piece, bool byKey);
    void settle(std::size_t piece, bool last);
    void bringNext();
    void finale(Speech praise);

    std::vector<std::size_t> loose() const;

    const PuzzleDeal deal_;
    const std::shared_ptr<Group> piecesGroup_;
    std::shared_ptr<Group> outline_;
    NodeRef whole_;
    std::vector<Piece> pieces_;
    std::size_t incomingPiece_ = 0;  // with a remote
};

}  // namespace ravoz

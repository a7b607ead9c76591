// Where the computer opponent's placements come from: prescribed by a guided battle, or searched for.
#pragma once

#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/battle/board/place_command.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

enum class GameMode;

// A move of a book opening.
struct ScenarioLocationInfo {
  Location PutPieceLocation;
  std::string CardId;
};

// What guided battles prescribe for the opponent.
class IGuidedMoves {
 public:
  virtual ~IGuidedMoves() = default;
  // Of the first battle and of the lesson on how to battle. Throws for a turn that the script does not know.
  virtual PlaceCommand GetScenario(const GameMaster& gameMaster) = 0;
  // Of an opening lesson; nothing while none is played.
  virtual std::optional<ScenarioLocationInfo> GetBookMove(int turnCount) = 0;
};

class GameAI {
 public:
  // `guide` may be null.
  GameAI(GameMode mode, bool hasCustomOrder, IGuidedMoves* guide)
      : mode_(mode), hasCustomOrder_(hasCustomOrder), guide_(guide) {}

  // The placement for the side whose turn it is. A search runs beside the main thread and costs no frame; when it
  // fails, the task fails.
  Task<PlaceCommand> PutPiece(const GameMaster& gameMaster) const;

 private:
  bool IsScripted(int turnCount) const;
  Task<PlaceCommand> PutPieceByAI(const GameMaster& gameMaster) const;

  GameMode mode_;
  bool hasCustomOrder_;
  IGuidedMoves* guide_;
};

// Tells the battle what a piece id says about its card: the half of a twin, souls, redraws, element and horoscope. Call
// it right before GameMaster::PutPiece. Returns the hand card; throws InvalidPlaceException when it may not be placed.
BattleCardPtr RegisterChoices(GameMaster& gameMaster, Region region, std::string_view pieceId);

}  // namespace game

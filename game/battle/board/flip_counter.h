// How many pieces each past placement flipped, and where it was. Lives as long as the battle; copies have their own.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

struct FlipCountVO {
  int TurnCount = 0;
  int FlipCount = 0;
  std::optional<Location> PlacedLocation;  // none for a pass
  game::PlayerType PlayerType = game::PlayerType::UNKNOWN;

  void Describe(Members& m);
};

class FlipCounter {
 public:
  std::vector<FlipCountVO> FlipCount;  // oldest first

  void AddFlipCount(const ModelVisitor& mVisitor);

  // What the other side's last turn flipped.
  int ExFlipCount(bool isPlayerTurn) const;

  std::optional<Location> LastPlacedLocation(PlayerType targetType) const;
  // Two pieces have swapped their places.
  void OverwriteLastPlacedLocation(PlayerType targetType, Location before, Location after);

  void Describe(Members& m) { m("FlipCount", FlipCount); }
};

}  // namespace game

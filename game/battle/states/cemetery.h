// The cards that each side has lost from the board.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/ordered_map.h"

namespace game {

class MetamorphosisRegistry;
class SummonsRegistory;

class Cemetery {
 public:
  // A card always lies on the side on which it, or the card that brought it into play, was first lost.
  void Add(const BattleCardPtr& card, Region side, const SummonsRegistory& summons,
           const MetamorphosisRegistry& metamorphoses);
  void Remove(const BattleCard& card, const SummonsRegistory& summons, const MetamorphosisRegistry& metamorphoses);

  const BattleCardList& GetCemetery(Region side) const;  // none for what is no side
  BattleCardList GetAllCemetery() const;                 // BLACK's first
  Region GetOriginalRegion(std::string_view key, Region fallback) const;

  // Puts the card back onto a cell, with new skills, and notes it in the action's RevivalInfos.
  void Revival(GameBoardCellModel& cell, const BattleCardPtr& card, ModelVisitor& mVisitor, TurnStateMachine& machine);

  void Describe(Members& m);

 private:
  OrderedMap<std::string, Region> originalRegion_;  // by the uqid of the first card
  BySide<CopyOnWrite<BattleCardList>> cards_;
};

}  // namespace game

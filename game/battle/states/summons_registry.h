// Which card each summoning card summons.
//
// Filled when the battle starts and lives as long as it; copies and snapshots keep all of it.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game {

struct SummonCache {
  BattleCardPtr Summoner;
  BattleCardPtr Summoned;  // every summon places a copy of it

  void Describe(Members& m);
};

class SummonsRegistory {
 public:
  void BuildSummonCache(const BattleDeck& player, const BattleDeck& enemy);

  // A summoned card that summons copies of itself becomes a summoner under its own name.
  void AddCacheIfSummonedIsSummoner(const BattleCardPtr& summoned);

  // Makes the card for a cell, and its skills unless there is no machine. Whoever calls puts the card onto the cell.
  // Raises an error for a card that summons nothing.
  GenerativeInfo Summon(std::string_view summonerUqId, GameBoardCellModel& cell, const SkillPtr& skill,
                        ModelVisitor& mVisitor, TurnStateMachine* machine);

  // Null when there is none.
  BattleCardPtr GetSummonedBySummonerUqId(std::string_view uqId) const;
  BattleCardPtr GetSummonerBySummonedUqId(std::string_view uqId) const;

  bool IsSummonedId(std::string_view cardId) const;  // by the card's id in the master
  const std::vector<SummonCache>& GetSummonCache() const { return *summonsCache_; }
  void Destroy() { summonsCache_.Clear(); }

  void Describe(Members& m);

 private:
  const SummonCache* Find(std::string_view summonerUqId) const;

  CopyOnWrite<std::vector<SummonCache>> summonsCache_;
};

}  // namespace game

// What each card turns into when its time is over.
//
// Filled when the battle starts and lives as long as it; copies and snapshots keep all of it.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game {

struct MetamorphosisCache {
  BattleCardPtr Original;
  BattleCardPtr Generative;  // null when its name is that of no card

  void Describe(Members& m);
};

class MetamorphosisRegistry {
 public:
  void BuildMetamorphosisCache(const BattleDeck& player, const BattleDeck& enemy);
  const std::vector<MetamorphosisCache>& GetMetamorphosisCache() const { return *metamorphosisCache_; }

  // Null when there is none.
  BattleCardPtr GetOriginalByGeneratedUqId(std::string_view uqId) const;   // the first card of the chain
  BattleCardPtr GetGenerativeByOriginalUqId(std::string_view uqId) const;  // the next one

  // Puts the new card onto the cell with its skills (none without a machine), and notes it in the action's
  // MetamorphosisInfos. Nothing for a skill whose card turns into none.
  std::optional<GenerativeInfo> Metamorphosis(const SkillPtr& originalSkill, GameBoardCellModel& cell,
                                              ModelVisitor& mVisitor, TurnStateMachine* machine);

  void Describe(Members& m);

 private:
  const MetamorphosisCache* Find(std::string_view originalUqId) const;

  CopyOnWrite<std::vector<MetamorphosisCache>> metamorphosisCache_;
};

// The card with this id among those that the skill of `root` can turn it into, itself included; or null.
BattleCardPtr FindTargetGenerative(const BattleCardPtr& root, std::string_view id);

}  // namespace game

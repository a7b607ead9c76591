// Burst barriers: points that a side raises and that damage uses up first. What is left at its next turn bursts as
// clock bombs. Lives for the battle; a copy of the battle gets a copy. Simulated actions change nothing.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

// Of several kinds, the highest one bursts last.
NAMED_ENUM(BurstType, UNKNOWN = 0, SKILL_DMG = 1, THUNDERBOLT = 2, POISON = 3, FIRE_WALL = 4);

class BarrierService {
 public:
  // The acting side raises its barrier by `absl`, up to its total HP; `per` of what is left will burst.
  void AddBarrier(const ModelVisitor& mVisitor, const SkillPtr& skill, BurstType type, const Decimal& per,
                  const Decimal& absl);

  // The side's barrier takes what it can of the damage of this key.
  void Consume(const ModelVisitor& mVisitor, Region region, DamageElement key);

  // --- at the owner's next turn
  // The clock bombs in which the acting side's barrier bursts; none without a barrier.
  SkillList GenerateClockBombSkillByRestBarrier(const ModelVisitor& mVisitor);
  int GetBurstDamage(const Skill& clockBombSkill) const;
  void ClearTotalBarrierIfFinalBurst(const ModelVisitor& mVisitor, BurstType type);
  void ClearBarrierInfo(const ModelVisitor& mVisitor, Region region);

  // --- questions. UNKNOWN stands for any type.
  int GetTotalBarrier(Region region) const;
  bool IsFinalBurstType(Region region, BurstType type) const { return Of(region).FinalBurstType == type; }
  SkillList GetBarrierSkillIfExist(Region region, BurstType type) const;
  bool IsExistBarrierSkill(Region region, BurstType type) const {
    return !GetBarrierSkillIfExist(region, type).empty();
  }
  SkillPtr GetBarrierSkillIfExist(const SkillPtr& clockBombSkill) const;  // that became this bomb, or the bomb itself

  void Describe(Members& m);

 private:
  struct BurstInfo {
    SkillPtr Skill;
    std::optional<game::Location> Location;  // of the skill when it fired
    BurstType Type = BurstType::UNKNOWN;
    Decimal Coefficient;

    void Describe(Members& m);
  };
  struct BarrierInfo {
    std::vector<BurstInfo> BurstInfos;
    Decimal TotalBarrier;
    BurstType FinalBurstType = BurstType::UNKNOWN;

    void Describe(Members& m);
  };

  BarrierInfo& Of(Region region) { return barriers_[region == Region::WHITE]; }
  const BarrierInfo& Of(Region region) const { return barriers_[region == Region::WHITE]; }
  const BurstInfo* FindBurst(const Skill& clockBombSkill) const;
  SkillPtr CreateClockBombSkill(const ModelVisitor& mVisitor, const BurstInfo& burst) const;

  std::array<BarrierInfo, 2> barriers_;
};

}  // namespace game

// By how much other skills strengthen or weaken a skill in this action.
//
// Belongs to one action: copies and snapshots never see it.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"

namespace game {

class EnhancedSkillRegistry {
 public:
  // `key`: the kind of amount; mostly the skill's own type, for a conversion what it converts to.
  void Register(SkillType key, const ISkillDef& skill, const Decimal& value);
  void RegisterFireWallCellEnhance(Region side, const Decimal& value);  // for all burning cells of a side

  // Products of the factors for the skill, 1 when there are none.
  Decimal GetEnhanceTotal(SkillType key, const ISkillDef& skill) const;
  Decimal GetFireWallEnhance(Region side) const;  // by one skill alone, the first; 1 in the place of 0

  struct Parts {
    Decimal Increase = 1;
    Decimal Decrease = 1;
  };
  Parts Calc(SkillType key, const ISkillDef& skill) const;

  // What has fired in the draw or in a clock-bomb walk, and so does not fire again in this action.
  SkillList InvokedEnhanceInDrawTraverse;
  SkillList InvokedEnhanceInClockBombTraverse;

 private:
  struct EnhanceValue {
    SkillType Key;
    std::string UqId;
    Decimal Value;
    bool IsPrimarySkill;
    game::Region Region;
    std::string Id;

    bool IsFor(SkillType key, const ISkillDef& skill) const;
  };

  std::vector<EnhanceValue> values_;
};

}  // namespace game

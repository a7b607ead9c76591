// Charge skills grow while their card waits in the hand.
//
// An entry lives until its card has been used or goes back into the deck; copies and snapshots keep all of them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"

namespace game {

// The value of one skill: Gain_base in the first turn, Gain_delta more in each later one of its own side.
struct ChargeDO {
  Decimal Gain_base = 1;
  Decimal Gain_delta = 1;
  Decimal Gain_max = 1;
  int StartTurn = 0;
  std::optional<Decimal> FixedValue;  // it no longer grows

  Decimal GetChargedValue(int currentTurnCount) const;

  void Describe(Members& m);
};

// Skills that a composite skill has generated share its entry.
class ChargedValueRegistry {
 public:
  void AddChargeSkill(const ISkillDef& skill, int startTurnCount);  // nothing for other skills and for known ones
  bool RemoveChargeSkill(std::string_view skillUqId);
  bool HasChargedValue(std::string_view skillUqId) const { return charged_.Has(skillUqId); }  // an entry of its own

  Decimal GetChargedValue(std::string_view skillUqId, int currentTurnCount) const;  // 1 without an entry
  bool IsMax(std::string_view skillUqId, const Decimal& value) const;
  void SetFixedValue(std::string_view skillUqId, const Decimal& chargeValue);

  void Describe(Members& m);

 private:
  OrderedMap<std::string, ChargeDO> charged_;
};

}  // namespace game

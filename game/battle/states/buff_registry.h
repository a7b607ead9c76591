// What skills add to and take from the attack of cards: factors, and the amounts of coercions.
//
// Lasts from the draw of a turn to the next draw. A copy for trial placements starts without it; a full copy and
// snapshots keep all of it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"

namespace game {

enum class TraverseContext : int;

class BuffRegistry {
 public:
  using SkillToBuff = OrderedMap<SkillPtr, Decimal>;  // factors: above 1 a buff, below 1 a debuff
  using SkillToCoercion = OrderedMap<SkillPtr, int>;

  // What a coercion registers is an amount, what any other skill registers is a factor. The first value counts.
  void Register(std::string_view buffTargetUqId, const SkillPtr& skill, const Decimal& value, TraverseContext context);
  void UnRegister(const Skill& skill);  // its factors

  // --- products of the factors on a card, 1 when there are none
  Decimal GetDrawingBuff(std::string_view cardUqId) const;  // by skills that fired in a draw
  Decimal GetDrawingDebuff(std::string_view cardUqId) const;
  Decimal GetPuttingBuff(std::string_view cardUqId) const;  // all factors by skills that fired in a placement
  Decimal GetBuffTotal(std::string_view cardUqId) const;
  Decimal GetBuff(std::string_view cardUqId, bool includeClockBombBuff) const;
  Decimal GetDebuff(std::string_view cardUqId) const;
  Decimal GetDebuffTotal(std::string_view cardUqId) const { return GetDebuff(cardUqId); }
  Decimal GetBuffAt(std::string_view cardUqId, const Skill& skill) const;

  int GetCoercion(std::string_view cardUqId) const;  // the sum
  bool ContainsPuttiningBuff(const Skill& skill) const;

  // By card, and by skill within it.
  const OrderedMap<std::string, SkillToBuff>& GetBuffDic() const { return buffs_; }
  const OrderedMap<std::string, SkillToCoercion>& GetCoercionDics() const { return coercions_; }
  const SkillToBuff* GetBuffDic(std::string_view cardUqId) const { return buffs_.Find(cardUqId); }
  const SkillToCoercion* GetCoercionDic(std::string_view cardUqId) const { return coercions_.Find(cardUqId); }

  std::string DumpBuff(std::string_view cardUqId) const;  // "1.2 x 0.5 = 0.60"
  std::string DumpAllBuff() const;

  void Describe(Members& m);

 private:
  Decimal Product(std::string_view cardUqId, auto test) const;

  OrderedMap<std::string, SkillToBuff> buffs_;
  OrderedMap<std::string, SkillToCoercion> coercions_;
  CopyOnWrite<SkillList> drawing_;  // who registered a factor in a draw
  CopyOnWrite<SkillList> putting_;  // and in a placement
};

}  // namespace game

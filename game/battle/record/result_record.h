// The totals of a turn's placement or pass, and of the clock bombs that went off as it began.
#pragma once

#include <string_view>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"

namespace game {

struct BattleTurnRecord;

// What the draw has left for the totals of its turn.
struct DrawAmounts {
  DrawAmounts() = default;
  explicit DrawAmounts(const DamageRegistry& draw);

  int Curse = 0;
  int HealToPoison = 0;
  int HealToSkillDamage = 0;

  void Describe(Members& m);
};

// "E" and "Enemy" are the side that is not on turn.
struct BattleResultRecord {
  BattleResultRecord() = default;
  static BattleResultRecord OfAction(const ModelVisitor& mVisitor, const BattleTurnRecord& turn);
  static BattleResultRecord OfClockBombs(const ModelVisitor& mVisitor, const BattleTurnRecord& turn);

  int Damage = 0;  // by the attack; below 0: it was converted or has vanished
  int SkillDamage = 0;
  int SkillDrain = 0;
  int PoisonDamage = 0;
  int Heal = 0;
  int TrapDamage = 0;
  int CounterDamage = 0;
  int PoisonDamageToHeal = 0;
  int HealToPoisonDamage = 0;
  int HealToSkillDamage = 0;
  int EnemyHeal = 0;
  int EnemyHealToPoisonDamage = 0;
  int EnemyHealToSkillDamage = 0;
  int CompensationDamage = 0;
  int DragonBloodCount = 0;
  int DragonBloodDamage = 0;
  int CurseDamage = 0;
  int FireDamageHost = 0;  // that the host took
  int FireDamageGuest = 0;
  int ThunderDamage = 0;
  int BoxDamage = 0;
  int BoxHealToPoison = 0;
  int BoxHealToSkillDamage = 0;
  int ECounterDamage = 0;
  int ETrapDamage = 0;
  int ESkillDamage = 0;
  int WaveDamage = 0;
  int TotalBarrierHost = 0;
  int TotalBarrierGuest = 0;
  int CurrentSoul = 0;

  // The total of this name; raises an error for an unknown one.
  int GetHpModifierValue(std::string_view hpModifierType) const;

  void Describe(Members& m);
};

}  // namespace game

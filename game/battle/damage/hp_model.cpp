/*
 * Measures and changes the HP of one side, keeping the current value, the total and the original
 * total in step.
 */
#include "game/battle/damage/hp_model.h"

#include "game/base/numbers/rounding.h"

namespace game {

float HPModel::Per() const {
  return KWMath::Clamp01(HPPercent());
}

void HPModel::ResetExpandedHP() {
  TotalHP = OriginalTotalHP;
  // HP above the original total is lost here.
  CurrentHP = std::min(CurrentHP, TotalHP);
}

void HPModel::Append(int hp) {
  CurrentHP += hp;
  TotalHP += hp;
  OriginalTotalHP += hp;
}

int HPModel::RecoverHP() {
  const int before = CurrentHP;
  // Rounds up: 5 missing gives 3. With nothing missing, HP stays.
  const int gain = KWMath::CeilToInt(static_cast<float>(TotalHP - CurrentHP) * 0.5f);
  if (gain > 0) CurrentHP = KWMath::Clamp(CurrentHP + gain, 0, TotalHP);
  return CurrentHP - before;
}

void HPModel::Describe(Members& m) {
  m("CurrentHP", CurrentHP)("TotalHP", TotalHP)("OriginalTotalHP", OriginalTotalHP);
}

}  // namespace game

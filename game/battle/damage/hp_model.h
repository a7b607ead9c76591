// The HP of one side. Lives with its deck and is copied with it.
#pragma once

#include "engine/base/describe.h"
#include "game/base/names.h"

namespace game {

struct HPModel {
  HPModel() = default;
  explicit HPModel(int initialHp) : CurrentHP(initialHp), TotalHP(initialHp), OriginalTotalHP(initialHp) {}

  int CurrentHP = 0;
  int TotalHP = 0;          // skills may raise it
  int OriginalTotalHP = 0;  // as it was before

  float HPPercent() const { return static_cast<float>(CurrentHP) / TotalHP; }
  float Per() const;  // the same, from 0 to 1

  void ExpandTotalHP(int affectedHp) { TotalHP = affectedHp; }  // the new total, not the difference
  void ResetExpandedHP();
  void SetOriginalTotalHP(int hp) { TotalHP = OriginalTotalHP = hp; }
  void Append(int hp);  // to all three

  int RecoverHP();  // half of what is missing; returns the gain

  void Describe(Members& m);
};

}  // namespace game

// The hit points of one side.
#pragma once

#include <string>
#include <string_view>

#include "game/battle/fwd.h"

namespace game {

struct HPModel {
  int CurrentHP = 0;
  int TotalHP = 0;          // the upper bound, which skills may raise
  int OriginalTotalHP = 0;  // before any raise

  HPModel() = default;
  explicit HPModel(int initialHp) : CurrentHP(initialHp), TotalHP(initialHp), OriginalTotalHP(initialHp) {}

  float HPPercent() const { return static_cast<float>(CurrentHP) / static_cast<float>(TotalHP); }  // 1 when full
  float Per() const;                                                                               // at most 1

  void ExpandTotalHP(int affectedHp) { TotalHP = affectedHp; }  // to, not by
  void ResetExpandedHP();
  int RecoverHP();  // half of what is missing; returns the HP gained
  void SetOriginalTotalHP(int hp) { TotalHP = OriginalTotalHP = hp; }
  void Append(int append);

  void Describe(Members& m);
};

// HP above the total, which damage takes first. The side that moves second has it as the other one's handicap.
class ExtraHP {
 public:
  ExtraHP() = default;                                 // for snapshots
  ExtraHP(int total, std::string_view blackHandicap);  // "3000" HP or "10%" of the total; anything else: none

  int Current = 0;
  int Reset() { return Current = initialValue_; }
  void Update(int newValue) { Current = newValue; }

  static std::string TrimPercentSymbol(std::string_view extraHP);
  // Gives the side that moves second its extra HP.
  static void ApplyToDeck(GameMaster& gameMaster, std::string_view blackHandicap);
  void InjectRegisterParamaters(JsonNode& json) const;  // into the request that reports the battle's result

  void Describe(Members& m);

 private:
  int initialValue_ = 0;
  float blackHandicap_ = 0;  // HP when above 1, else a share of the total
};

}  // namespace game

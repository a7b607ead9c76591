// The curses that have struck in this action.
//
// Belongs to one action: copies and snapshots never see it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"

namespace game {

struct CurseInfo {
  std::string CardUqId;
  std::string SkillUqId;  // of a moved curse that of the skill that moved it, with "_sft" behind it
  int Damage = 0;
};

class CurseRegistry {
 public:
  // `protection`: the share of curse damage that the protections of the acting side leave.
  explicit CurseRegistry(const Decimal& protection) : protection_(protection) {}
  void SetTotalCurseProtectionValue(const Decimal& protection) { protection_ = protection; }

  void Register(std::string_view skillUqId, std::string_view cardUqId, int damage);  // as often as it strikes
  void UnRegister(std::string_view skillUqId);

  bool HasCursed() const { return !infos_.empty(); }
  bool HasCursed(std::string_view cardUqId) const { return GetCurseAmount(cardUqId) > 0; }
  int GetCurseAmount(std::string_view cardUqId) const;  // how often the card was struck
  std::vector<std::string> GetCurseOwnerUqIds(std::string_view cardUqId) const;

  int GetTotalCurseDmg() const;
  Decimal GetTotalCurseDmg_WithDragonScale() const { return GetTotalCurseDmg() * protection_; }
  Decimal GetCurseDmg_WithProtection(std::string_view cardUqId) const;

 private:
  std::vector<CurseInfo> infos_;
  Decimal protection_;
};

}  // namespace game

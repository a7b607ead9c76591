/*
 * Keeps one entry for each strike and works out counts and sums by scanning them, so no total has
 * to be kept in step. Protection is applied only on reading, so a changed share also affects
 * strikes that are already registered.
 */
#include "game/battle/states/curse_registry.h"

#include <algorithm>

#include "engine/base/text.h"

namespace game {

void CurseRegistry::Register(std::string_view skillUqId, std::string_view cardUqId, int damage) {
  if (!skillUqId.empty() && !cardUqId.empty())
    infos_.push_back({std::string(cardUqId), std::string(skillUqId), damage});
}

void CurseRegistry::UnRegister(std::string_view skillUqId) {
  // Needs the exact uqid: entries with "_sft" behind it stay.
  std::erase_if(infos_, [&](const CurseInfo& info) { return info.SkillUqId == skillUqId; });
}

int CurseRegistry::GetCurseAmount(std::string_view cardUqId) const {
  return static_cast<int>(std::ranges::count(infos_, cardUqId, &CurseInfo::CardUqId));
}

std::vector<std::string> CurseRegistry::GetCurseOwnerUqIds(std::string_view cardUqId) const {
  std::vector<std::string> owners;
  for (const CurseInfo& info : infos_) {
    // A skill that struck the card twice is listed twice.
    if (info.CardUqId == cardUqId) owners.push_back(Replace(info.SkillUqId, "_sft", ""));
  }
  return owners;
}

int CurseRegistry::GetTotalCurseDmg() const {
  int sum = 0;
  for (const CurseInfo& info : infos_) sum += info.Damage;
  return sum;
}

Decimal CurseRegistry::GetCurseDmg_WithProtection(std::string_view cardUqId) const {
  int sum = 0;
  for (const CurseInfo& info : infos_) {
    if (info.CardUqId == cardUqId) sum += info.Damage;
  }
  // Strikes of 100 and 50 with a share of 0.8 give 120.
  return sum * protection_;
}

}  // namespace game

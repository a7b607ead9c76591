/*
 * Counts per uqid in a flat list that is searched from the front: the first append makes an entry
 * with 1, later ones raise it, and a reset removes the entry, so that a missing entry reads as 0.
 */
#include "game/battle/states/cumulative_damage_registry.h"

#include <algorithm>

namespace game {

void CumulativeDamageRegistory::AppendCumulativeDamage(std::string_view uqId) {
  const auto at = std::ranges::find(cumulativeDamage_, uqId, &Count::first);
  if (at == cumulativeDamage_.end())
    cumulativeDamage_.emplace_back(uqId, 1);
  else
    ++at->second;
}

int CumulativeDamageRegistory::GetCumulativeDamage(std::string_view uqId) const {
  const auto at = std::ranges::find(cumulativeDamage_, uqId, &Count::first);
  return at == cumulativeDamage_.end() ? 0 : at->second;
}

void CumulativeDamageRegistory::ResetCumulativeDamage(std::string_view uqId) {
  std::erase_if(cumulativeDamage_, [&](const Count& count) { return count.first == uqId; });
}

void CumulativeDamageRegistory::Describe(Members& m) {
  m("cumulativeDamage", cumulativeDamage_);
}

}  // namespace game

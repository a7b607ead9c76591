// Which hand cards a redraw card gives back to the deck, to draw as many new ones.
//
// An entry lives from the moment its card is chosen until it has drawn; copies and snapshots keep all of them.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"

namespace game {

using HandSlots = std::array<bool, 4>;  // whether a card lies there

// The choice of one card.
struct RedrawTargetInfo {
  int MaxCount = 0;
  std::vector<int> SelectedSlots;  // as they were chosen; ascending once it is final

  void AddTarget(int slot);  // raises an error for what is no slot
  void RemoveTarget(int slot);
  void UpdateTarget(const HandSlots& slots);    // drops what has left the hand
  void FinalizeTarget(const HandSlots& slots);  // completes the choice, from the last slot on
  void ClearTarget() { SelectedSlots.clear(); }

  void Describe(Members& m);
};

class RedrawTargetRegistry {
 public:
  using Selection = const std::vector<int>*;  // null for a skill without an entry

  void RegisterInvokableRedrawSkill(std::string_view uqId);
  bool IsInvokable(std::string_view uqId) const { return invokable_.Has(uqId); }

  void RegisterRedrawTarget(std::string_view uqId, int maxCount);  // a known one stays as it is
  bool IsRegistered(std::string_view uqId) const { return targets_.Has(uqId); }
  void Unregister(std::string_view uqId);

  // --- choosing; without an entry nothing happens
  void SetRedrawTarget(std::string_view uqId, int slot, bool isSelected);
  void SetRedrawTarget(std::string_view uqId, const std::vector<int>& slots);
  Selection UpdateRedrawTarget(std::string_view uqId, const HandSlots& slots);
  Selection FinalizeRedrawTarget(std::string_view uqId, const HandSlots& slots);
  void ClearRedrawTarget(std::string_view uqId);
  Selection GetRedrawTargetSlots(std::string_view uqId) const;

  // Enter and choose in one; null for a skill that redraws nothing.
  Selection AutoRegisterRedrawTarget(const ISkillDef& skill, const HandSlots& slots);
  Selection SetRedrawTargetAtRandom(const BattleCard& card, const HandSlots& slots, const RandomSeed& seed);

  void Describe(Members& m);

 private:
  OrderedMap<std::string, bool> invokable_;
  OrderedMap<std::string, RedrawTargetInfo> targets_;
};

int GetDrawOut(const ISkillDef& skill);  // how many cards it redraws

// The hand without one of its cards.
HandSlots GetCurrentSlotsExceptOne(const BackStage& hand, const BattleCard& card);

}  // namespace game

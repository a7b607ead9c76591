/*
 * Keeps one choice of hand slots per uqid, with a limit on its size, and a separate set of uqids
 * that may be invoked. A choice has to be registered before it can be changed; from then on it is
 * set slot by slot, as a list, at random or by default, and all of these end in AddTarget, which
 * holds the limit. The registry looks the entry up and leaves the work to it. Callers get a
 * pointer to the entry's own list, so later changes show through it.
 */
#include "game/battle/states/redraw_targets.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/describe.h"
#include "game/battle/setup/back_stage.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

// --- the choice of one card

void RedrawTargetInfo::AddTarget(int slot) {
  if (slot < 0 || slot >= BackStage::ENTRY_SIZE) throw std::out_of_range("invalid slot index");
  // With a limit of one a new slot replaces the old one. With a higher limit a full choice ignores
  // further slots: with MaxCount 2 and slots 3 and 1 chosen, adding 0 changes nothing.
  if (MaxCount == 1) SelectedSlots.clear();
  const bool isKnown = std::ranges::find(SelectedSlots, slot) != SelectedSlots.end();
  if (!isKnown && static_cast<int>(SelectedSlots.size()) < MaxCount) SelectedSlots.push_back(slot);
}

void RedrawTargetInfo::RemoveTarget(int slot) {
  std::erase(SelectedSlots, slot);
}

void RedrawTargetInfo::UpdateTarget(const HandSlots& slots) {
  // The index is not checked here; AddTarget has already refused numbers that are no slot.
  std::erase_if(SelectedSlots, [&](int slot) { return !slots[slot]; });
}

// Slots chosen before are kept and the gaps filled with occupied ones. With MaxCount 2, slot 0
// chosen and cards in 0, 1 and 3, slot 3 is added and the result is 0, 3.
void RedrawTargetInfo::FinalizeTarget(const HandSlots& slots) {
  for (int slot = BackStage::ENTRY_SIZE - 1; slot >= 0; --slot) {
    // The size is tested here as well because AddTarget would replace a finished choice when
    // MaxCount is 1.
    if (static_cast<int>(SelectedSlots.size()) < MaxCount && slots[slot]) AddTarget(slot);
  }
  std::ranges::sort(SelectedSlots);
}

// --- the registry

void RedrawTargetRegistry::RegisterInvokableRedrawSkill(std::string_view uqId) {
  invokable_[uqId] = true;
}

void RedrawTargetRegistry::RegisterRedrawTarget(std::string_view uqId, int maxCount) {
  if (maxCount == 0) throw std::invalid_argument("invalid value");
  // A second registration must not touch the limit or the slots chosen so far;
  // AutoRegisterRedrawTarget counts on this when it completes a choice.
  if (!targets_.Has(uqId)) targets_[uqId].MaxCount = maxCount;
}

void RedrawTargetRegistry::Unregister(std::string_view uqId) {
  invokable_.Remove(uqId);
  targets_.Remove(uqId);
}

void RedrawTargetRegistry::SetRedrawTarget(std::string_view uqId, int slot, bool isSelected) {
  RedrawTargetInfo* target = targets_.Change(uqId);
  if (!target) return;
  if (isSelected)
    target->AddTarget(slot);
  else
    target->RemoveTarget(slot);
}

void RedrawTargetRegistry::SetRedrawTarget(std::string_view uqId, const std::vector<int>& slots) {
  // The list replaces the former choice instead of adding to it. Slots beyond the limit are
  // dropped by AddTarget, except that with a limit of one the last slot wins.
  ClearRedrawTarget(uqId);
  for (int slot : slots) SetRedrawTarget(uqId, slot, true);
}

RedrawTargetRegistry::Selection RedrawTargetRegistry::UpdateRedrawTarget(std::string_view uqId,
                                                                         const HandSlots& slots) {
  if (RedrawTargetInfo* target = targets_.Change(uqId)) target->UpdateTarget(slots);
  return GetRedrawTargetSlots(uqId);
}

RedrawTargetRegistry::Selection RedrawTargetRegistry::FinalizeRedrawTarget(std::string_view uqId,
                                                                           const HandSlots& slots) {
  if (RedrawTargetInfo* target = targets_.Change(uqId)) target->FinalizeTarget(slots);
  return GetRedrawTargetSlots(uqId);
}

void RedrawTargetRegistry::ClearRedrawTarget(std::string_view uqId) {
  if (RedrawTargetInfo* target = targets_.Change(uqId)) target->SelectedSlots.clear();
}

RedrawTargetRegistry::Selection RedrawTargetRegistry::GetRedrawTargetSlots(std::string_view uqId) const {
  const RedrawTargetInfo* target = targets_.Find(uqId);
  // An empty list means an entry without a choice, null means no entry. The pointer must not be
  // used after Unregister has removed the entry.
  return target ? &target->SelectedSlots : nullptr;
}

RedrawTargetRegistry::Selection RedrawTargetRegistry::AutoRegisterRedrawTarget(const ISkillDef& skill,
                                                                               const HandSlots& slots) {
  const int count = GetDrawOut(skill);
  if (count < 1) return nullptr;
  RegisterRedrawTarget(skill.UqId, count);
  return FinalizeRedrawTarget(skill.UqId, slots);
}

RedrawTargetRegistry::Selection RedrawTargetRegistry::SetRedrawTargetAtRandom(const BattleCard& card,
                                                                              const HandSlots& slots,
                                                                              const RandomSeed& seed) {
  // Only the primary skill decides how many cards go back, and the entry is kept under the card's
  // uqid.
  const int count = card.Skill_Primary ? GetDrawOut(*card.Skill_Primary) : 0;
  if (count < 1) return nullptr;
  RegisterRedrawTarget(card.UqId, count);
  // Occupied slots are gathered in ascending order, so the same hand and seed hand the same input
  // to the seeded choice.
  std::vector<int> occupied;
  for (int slot = 0; slot < BackStage::ENTRY_SIZE; ++slot) {
    if (slots[slot]) occupied.push_back(slot);
  }
  SetRedrawTarget(card.UqId, ChooseSeeded(seed.Seed, occupied, count));
  return GetRedrawTargetSlots(card.UqId);
}

int GetDrawOut(const ISkillDef& skill) {
  // A redraw skill without the parameter falls back on one card; other skills give 0, which
  // callers take as nothing to register.
  return IsRedraw(skill.Type) ? SkillParamParser::Parse("draw_out", skill.Param, 1) : 0;
}

HandSlots GetCurrentSlotsExceptOne(const BackStage& hand, const BattleCard& card) {
  HandSlots slots = hand.Slots();
  const int slot = hand.GetSlotIndex(card);
  if (slot >= 0) slots[slot] = false;  // a stage gimmick never was in the hand
  return slots;
}

void RedrawTargetInfo::Describe(Members& m) {
  m("MaxCount", MaxCount)("SelectedSlots", SelectedSlots);
}

void RedrawTargetRegistry::Describe(Members& m) {
  m("InvokableRedrawSkill", invokable_)("RedrawTargets", targets_);
}

}  // namespace game

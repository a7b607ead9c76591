/*
 * Keeps a compact list of cards beside an array of taken slots: the nth card in the list sits in
 * the nth taken slot, so a change to one has to be matched in the other. The lookups by slot and
 * by card count their way between the two. Single cards enter through Add and leave through
 * RemoveForRedraw, which Remove, Submit and ForceSubmit end up in. A bounce either enters at once
 * or waits in a reserve that Submit empties once the placed card has left.
 */
#include "game/battle/setup/back_stage.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/describe.h"
#include "game/battle/setup/card_list.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

BattleCardPtr Copy(const BattleCardPtr& card) {
  return card ? card->Clone() : nullptr;
}

BattleCardList Copy(const BattleCardList& cards) {
  BattleCardList copies;
  copies.reserve(cards.size());
  for (const BattleCardPtr& card : cards) copies.push_back(card->Clone());
  return copies;
}

}  // namespace

BackStage BackStage::Clone() const {
  BackStage clone;
  clone.allEntries_ = Copy(allEntries_);
  clone.slots_ = slots_;
  clone.lastSubmitIndex_ = lastSubmitIndex_;
  clone.selectedIndex_ = selectedIndex_;
  clone.lastSubmit_ = Copy(lastSubmit_);
  // The clone must point at its own copy of the card, not at this hand's; if the card has left the
  // hand, the field stays null.
  if (lastAdded_) clone.lastAdded_ = Find(clone.allEntries_, lastAdded_->UqId);
  clone.newBounceCards_ = Copy(newBounceCards_);
  return clone;
}

bool BackStage::HasAura() const {
  return std::ranges::any_of(
      allEntries_, [](const BattleCardPtr& card) { return card->Skill_Primary && card->Skill_Primary->IsAura; });
}

BattleCardList BackStage::Entries(const SkillActivityRegistry& activity, Region region) const {
  const BattleCardList& locked = activity.GetLockCards(region);
  BattleCardList entries;
  for (const BattleCardPtr& card : allEntries_) {
    if (!Find(locked, card->UqId) && !Find(entries, card->UqId)) entries.push_back(card);
  }
  return entries;
}

bool BackStage::IsEntried(const SkillActivityRegistry& activity, Region region, std::string_view cardUqId) const {
  return Find(allEntries_, cardUqId) && !Find(activity.GetLockCards(region), cardUqId);
}

BattleCardPtr BackStage::GetCardByUqId(std::string_view pieceId) const {
  return Find(allEntries_, pieceId.substr(0, pieceId.find('@')));
}

BattleCardPtr BackStage::GetCardBySlotIndex(int slotIndex) const {
  if (slotIndex < 0 || slotIndex >= ENTRY_SIZE || !slots_[slotIndex]) return nullptr;
  // With slots taken, free, taken, taken, slot 2 has one taken slot before it, so its card is
  // entry 1.
  return allEntries_.at(std::count(slots_.begin(), slots_.begin() + slotIndex, true));
}

int BackStage::GetSlotIndex(const BattleCard& card) const {
  int before = IndexOf(allEntries_, card.UqId);
  if (before < 0) return -1;
  for (int slot = 0; slot < ENTRY_SIZE; ++slot) {
    // Counts down on taken slots alone, the inverse of GetCardBySlotIndex.
    if (slots_[slot] && before-- == 0) return slot;
  }
  return -1;
}

const BattleCardPtr& BackStage::Add(const BattleCardPtr& card) {
  const auto free = std::ranges::find(slots_, false);
  if (free == slots_.end()) throw std::logic_error("entry is full");
  allEntries_.insert(allEntries_.begin() + (free - slots_.begin()), card);  // all slots before it are taken
  *free = true;
  return lastAdded_ = card;
}

void BackStage::Remove(const BattleCard& card) {
  const int slot = GetSlotIndex(card);
  if (slot < 0) throw std::invalid_argument("failed RemoveEntryPiece: " + card.ToString("UIN"));
  lastSubmitIndex_ = slot;
  RemoveForRedraw(slot);
  ResetBounceCard();
}

void BackStage::Submit(BattleCardPtr card) {
  if (!card) throw std::invalid_argument("card's null.");
  // Has to come first: it frees the slot and empties newBounceCards_, which the loop below may
  // fill again. Once a reserved card enters, AddBounced also clears lastSubmit_.
  Remove(*card);
  lastSubmit_ = card;
  for (const BattleCardPtr& bounced : reservedBounceCards_) AddBounced(bounced);
  reservedBounceCards_.clear();
}

BattleCardPtr BackStage::ForceSubmit(int index) {
  // The index is a place in the list, not a slot. The pointer is held here because Remove drops
  // the list's own.
  const BattleCardPtr card = allEntries_.at(index);
  selectedIndex_ = index;
  Remove(*card);
  return lastSubmit_ = card;
}

BattleCardPtr BackStage::RemoveForRedraw(int slotIndex) {
  BattleCardPtr card = GetCardBySlotIndex(slotIndex);
  if (!card) return nullptr;
  allEntries_.erase(std::ranges::find(allEntries_, card));
  slots_[slotIndex] = false;
  return card;
}

void BackStage::RemoveAll() {
  allEntries_.clear();
  slots_ = {};
  lastSubmitIndex_ = -1;
  ResetBounceCard();
}

bool BackStage::CanBounce(bool isComboType) const {
  const int entries = static_cast<int>(allEntries_.size()), reserved = static_cast<int>(reservedBounceCards_.size());
  const bool fitsAfterSubmit = entries - 1 + reserved < ENTRY_SIZE;  // the placed card leaves, the reserved ones enter
  // A full hand can take one combo bounce, as 4 - 1 + 0 = 3, but not a second, as 4 - 1 + 1 = 4.
  // Outside a combo the card needs a free slot now and must still leave room for those waiting.
  return isComboType ? fitsAfterSubmit : entries < ENTRY_SIZE && (reserved == 0 || fitsAfterSubmit);
}

void BackStage::Bounce(const BattleCardPtr& card, bool isComboType) {
  if (!CanBounce(isComboType)) throw std::runtime_error("entry is full");
  if (isComboType)
    reservedBounceCards_.push_back(card);
  else
    AddBounced(card);
}

void BackStage::AddBounced(const BattleCardPtr& card) {
  Add(card);
  newBounceCards_.push_back(card);
  lastSubmit_ = nullptr;
  lastSubmitIndex_ = -1;
}

int BackStage::GetBounceCardSlotIndex(std::string_view uqid, const BattleCard& placedCard) const {
  if (const BattleCardPtr card = Find(newBounceCards_, uqid)) return GetSlotIndex(*card);
  // An uqid that is not reserved is treated like the first one in line.
  int before = std::max(0, IndexOf(reservedBounceCards_, uqid));
  const int placed = GetSlotIndex(placedCard);
  for (int slot = 0; slot < ENTRY_SIZE; ++slot) {
    // Counts slots in the order in which Add will fill them, the placed card's included: if slot 1
    // is free and the placed card is in slot 2, the second reserved card gets slot 2.
    if ((!slots_[slot] || slot == placed) && before-- == 0) return slot;
  }
  return ENTRY_SIZE;
}

void BackStage::Describe(Members& m) {
  m("AllEntries", allEntries_)("LastSubmitIndex", lastSubmitIndex_)("LastSubmit", lastSubmit_);
  m("LastAdded", lastAdded_)("SelectedIndex", selectedIndex_)("Slots", slots_)("NewBounceCards", newBounceCards_);
  m("ReservedBounceCards", reservedBounceCards_);
}

}  // namespace game

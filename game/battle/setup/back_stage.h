// The hand of one side: up to four cards, each in one of four slots that the battle screen shows as places.
#pragma once

#include <array>
#include <string_view>

#include "game/battle/fwd.h"

namespace game {

class BackStage {
 public:
  static constexpr int ENTRY_SIZE = 4;

  // A copy is the hand of another battle with the same cards; Clone gives it cards of its own.
  BackStage Clone() const;

  const BattleCardList& AllEntries() const { return allEntries_; }  // in the order of their slots
  const std::array<bool, ENTRY_SIZE>& Slots() const { return slots_; }
  bool HasEmptySlots() const { return allEntries_.size() < ENTRY_SIZE; }
  bool HasAura() const;

  // The cards that may be placed now: locked ones may not.
  BattleCardList Entries(const SkillActivityRegistry& activity, Region region) const;
  bool IsEntried(const SkillActivityRegistry& activity, Region region, std::string_view cardUqId) const;

  // Null when there is none. A piece id is a card's uqid, perhaps with choices behind an '@'.
  BattleCardPtr GetCardByUqId(std::string_view pieceId) const;
  BattleCardPtr GetCardBySlotIndex(int slotIndex) const;
  int GetSlotIndex(const BattleCard& card) const;  // -1: not in the hand

  // --- cards come and go
  const BattleCardPtr& Add(const BattleCardPtr& card);  // into the first free slot; throws when there is none
  void Remove(const BattleCard& card);                  // throws for a card that is not in the hand
  void Submit(BattleCardPtr card);                      // placed on the board; reserved bounces take its place
  BattleCardPtr ForceSubmit(int index);                 // a scripted lesson takes an entry
  BattleCardPtr RemoveForRedraw(int slotIndex);         // null for an empty slot
  void RemoveAll();

  // A skill sends a piece back from the board. In a combo the placed card still counts as a hand card: the piece waits
  // until that one is submitted. Throws when the hand is full.
  void Bounce(const BattleCardPtr& card, bool isComboType);
  bool CanBounce(bool isComboType) const;
  const BattleCardList& NewBounceCards() const { return newBounceCards_; }  // since the last reset
  void ResetBounceCard() { newBounceCards_.clear(); }

  // Where a bounced card is, or will be once the placed card has left; 4 when it finds no slot.
  int GetBounceCardSlotIndex(std::string_view uqid, const BattleCard& placedCard) const;

  int LastSubmitIndex() const { return lastSubmitIndex_; }  // the slot that a card has left free; -1: none
  const BattleCardPtr& LastSubmit() const { return lastSubmit_; }
  const BattleCardPtr& LastAdded() const { return lastAdded_; }

  void Describe(Members& m);

 private:
  void AddBounced(const BattleCardPtr& card);

  BattleCardList allEntries_;
  std::array<bool, ENTRY_SIZE> slots_{};
  int lastSubmitIndex_ = -1;
  int selectedIndex_ = 0;  // of the last forced submit
  BattleCardPtr lastSubmit_;
  BattleCardPtr lastAdded_;
  BattleCardList newBounceCards_;
  BattleCardList reservedBounceCards_;
};

}  // namespace game

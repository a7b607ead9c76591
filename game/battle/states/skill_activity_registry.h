// Whether each skill of a battle is ready, waiting, frozen, avoided or dead, and which hand cards may not be placed.
//
// Lives as long as the battle; copies and snapshots keep all of it. Activity belongs to the live skill, not to its
// uqid.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"

namespace game {

NAMED_ENUM_OF(SkillActivity, int,
              UNKNOWN = 0,  // has not entered the battle
              READY = 1,
              WAIT = 2,  // an aura that has come into the hand and waits
              FROZEN = 3, FROZEN_AVOIDED = 4,
              AVOIDED = 5,  // kept from firing
              DEAD = 6, DEAD_AVOIDED = 7);

class SkillActivityRegistry {
 public:
  void ForceResetActivity(const Skill& skill);  // ready, whatever it was

  // Each changes what the table in the source file says, and nothing else.
  void Kill(const Skill& skill);
  void Wait(const Skill& aura);
  void Avoid(const Skill& skill);
  void ScapeGoat(const Skill& skill);  // brings it back to life
  void Ice(const Skill& skill);
  void DeIce(const Skill& skill);
  void Repair(const Skill& skill);

  SkillActivity GetActivity(const Skill& skill) const;
  bool IsStarted(const Skill& skill) const;
  bool IsDead(const Skill& skill) const;
  bool IsPrevented(const Skill& skill) const;
  bool IsFrozen(const Skill& skill) const;
  bool IsActivateAura(const Skill& aura) const;
  bool IsWaitingAura(const Skill& aura) const;

  // Of the skills with this uqid the one that changed last.
  bool IsFrozen(std::string_view skillUqId) const;

  // --- hand cards that their side may not place
  // Locks all cards of the hand but this one; null unlocks them. Nothing for a card that is not in the hand.
  void LockBackStage(const BattleDeck& deck, const BattleCardPtr& card);
  void SetLockCards(Region side, BattleCardList locked) { locked_(side) = std::move(locked); }
  const BattleCardList& GetLockCards(Region side) const { return locked_(side); }
  bool IsLockedBackStage(Region side) const { return !locked_(side).empty(); }

  void Describe(Members& m);

 private:
  // A hash table by serial number, which counts up: neighbours stand side by side, and hardly two claim one slot.
  struct Slot {
    std::uint64_t serialNo = 0;
    std::uint64_t uqIdHash = 0;
    std::uint32_t changed = 0;                        // the order of the latest changes
    SkillActivity activity = SkillActivity::UNKNOWN;  // in an empty slot

    void Describe(Members& m);
  };

  void Apply(const Skill& skill, const SkillActivity (&change)[8]);
  std::size_t Find(std::uint64_t serialNo) const;  // its slot, or the empty one that it would get
  void Resize(std::size_t size);

  std::vector<Slot> slots_;
  std::uint32_t count_ = 0;
  std::uint32_t changes_ = 0;
  BySide<BattleCardList> locked_;
};

}  // namespace game

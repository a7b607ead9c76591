/*
 * Holds the activity of skills in a hash table with open addressing and changes it by transition
 * tables. Each changing method passes its table to Apply, which looks up the present state, takes
 * the next one from the table and stores it; the queries all go through GetActivity or the slots.
 * Every stored change gets a rising number, by which the latest of several skills with one uqid is
 * found. Locked hand cards are kept beside this and do not affect activity.
 */
#include "game/battle/states/skill_activity_registry.h"

#include "engine/base/describe.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/cards/card.h"

namespace game {

using enum SkillActivity;

// What becomes of each activity. Where it stays the same, nothing is written.
static constexpr SkillActivity SAME = UNKNOWN, F_AVOIDED = FROZEN_AVOIDED, D_AVOIDED = DEAD_AVOIDED;
using Change = SkillActivity[8];
// clang-format off
//                                       UNKNOWN  READY    WAIT    FROZEN     F_AVOIDED  AVOIDED    DEAD   D_AVOIDED
static constexpr Change DO_RESET      = {READY,   READY,   READY,  READY,     READY,     READY,     READY, READY};
// AVOIDED is remembered in death, so ScapeGoat brings such a skill back as AVOIDED. A frozen
// avoided one becomes plain DEAD and would come back READY.
static constexpr Change DO_KILL       = {DEAD,    DEAD,    DEAD,   DEAD,      DEAD,      D_AVOIDED, DEAD,  D_AVOIDED};
static constexpr Change DO_WAIT       = {WAIT,    SAME,    SAME,   SAME,      SAME,      SAME,      SAME,  SAME};
// A waiting aura cannot be avoided, nor can a skill that has no state yet.
static constexpr Change DO_AVOID      = {SAME,    AVOIDED, SAME,   F_AVOIDED, SAME,      SAME,      SAME,  SAME};
static constexpr Change DO_SCAPE_GOAT = {SAME,    SAME,    SAME,   READY,     AVOIDED,   SAME,      READY, AVOIDED};
// Freezing a frozen skill again is still a change and gets a new number. Dead skills do not
// freeze.
static constexpr Change DO_ICE        = {FROZEN,  FROZEN,  FROZEN, FROZEN,    F_AVOIDED, F_AVOIDED, SAME,  SAME};
// The ice does not remember WAIT: an aura frozen while it waited thaws to READY.
static constexpr Change DO_DE_ICE     = {SAME,    SAME,    SAME,   READY,     AVOIDED,   SAME,      SAME,  SAME};
// Takes away the avoidance but not the ice, so a frozen avoided skill stays FROZEN.
static constexpr Change DO_REPAIR     = {READY,   READY,   SAME,   FROZEN,    FROZEN,    READY,     READY, SAME};
// clang-format on

void SkillActivityRegistry::ForceResetActivity(const Skill& skill) {
  Apply(skill, DO_RESET);
}
void SkillActivityRegistry::Kill(const Skill& skill) {
  Apply(skill, DO_KILL);
}
void SkillActivityRegistry::Wait(const Skill& aura) {
  Apply(aura, DO_WAIT);
}
void SkillActivityRegistry::Avoid(const Skill& skill) {
  Apply(skill, DO_AVOID);
}
void SkillActivityRegistry::ScapeGoat(const Skill& skill) {
  Apply(skill, DO_SCAPE_GOAT);
}
void SkillActivityRegistry::Ice(const Skill& skill) {
  Apply(skill, DO_ICE);
}
void SkillActivityRegistry::DeIce(const Skill& skill) {
  Apply(skill, DO_DE_ICE);
}
void SkillActivityRegistry::Repair(const Skill& skill) {
  Apply(skill, DO_REPAIR);
}

SkillActivity SkillActivityRegistry::GetActivity(const Skill& skill) const {
  // Without slots Find would have nothing to probe. A skill that was never stored lands on an
  // empty slot, whose activity is UNKNOWN too.
  return slots_.empty() ? UNKNOWN : slots_[Find(skill.SerialNo())].activity;
}

bool SkillActivityRegistry::IsStarted(const Skill& skill) const {
  return GetActivity(skill) == READY;
}
bool SkillActivityRegistry::IsDead(const Skill& skill) const {
  // Relies on both dead states being the last in the enum.
  return GetActivity(skill) >= DEAD;
}
bool SkillActivityRegistry::IsPrevented(const Skill& skill) const {
  const SkillActivity activity = GetActivity(skill);
  return activity == FROZEN_AVOIDED || activity == AVOIDED;
}
static bool IsFrozenActivity(SkillActivity activity) {
  return activity == FROZEN || activity == FROZEN_AVOIDED;
}
bool SkillActivityRegistry::IsFrozen(const Skill& skill) const {
  return IsFrozenActivity(GetActivity(skill));
}
bool SkillActivityRegistry::IsActivateAura(const Skill& aura) const {
  // Relies on the enum order: UNKNOWN, READY and WAIT count as active, so an aura without a state
  // does too.
  return GetActivity(aura) <= WAIT;
}
bool SkillActivityRegistry::IsWaitingAura(const Skill& aura) const {
  return GetActivity(aura) == WAIT;
}

static std::uint64_t HashOf(std::string_view uqId) {
  std::uint64_t hash = 0xcbf29ce484222325;
  // The hash is written to snapshots, so it has to be the same in each run. The cast keeps
  // characters above 127 from being extended with their sign.
  for (const char c : uqId) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  return hash;
}

bool SkillActivityRegistry::IsFrozen(std::string_view skillUqId) const {
  const std::uint64_t hash = HashOf(skillUqId);
  const Slot* latest = nullptr;
  for (const Slot& slot : slots_) {
    if (slot.uqIdHash == hash && slot.activity != UNKNOWN && (!latest || latest->changed < slot.changed))
      latest = &slot;
  }
  return latest && IsFrozenActivity(latest->activity);
}

// --- the table. A slot whose activity is UNKNOWN is empty; a quarter of all always are.

std::size_t SkillActivityRegistry::Find(std::uint64_t serialNo) const {
  // Works as a remainder only because the size is a power of two: with 128 slots serial number 130
  // starts at 2. The search then steps on, around the end, until it meets the skill or an empty
  // slot.
  const std::size_t mask = slots_.size() - 1;
  std::size_t at = serialNo & mask;
  while (slots_[at].activity != UNKNOWN && slots_[at].serialNo != serialNo) at = (at + 1) & mask;
  return at;
}

void SkillActivityRegistry::Apply(const Skill& skill, const SkillActivity (&change)[8]) {
  const SkillActivity activity = change[static_cast<int>(GetActivity(skill))];
  // SAME has the value of UNKNOWN, so no table can empty a slot again. Find depends on this, as a
  // gap would cut off the entries behind it.
  if (activity == UNKNOWN) return;
  // Growing comes before Find because it moves the slots. A table of 128 doubles once 96 are in
  // use, and the first change creates it.
  if (count_ * 4 >= slots_.size() * 3) Resize(std::max<std::size_t>(128, slots_.size() * 2));
  Slot& slot = slots_[Find(skill.SerialNo())];
  if (slot.activity == UNKNOWN) {
    slot.serialNo = skill.SerialNo();
    slot.uqIdHash = HashOf(skill.UqId());
    ++count_;
  }
  slot.activity = activity;
  slot.changed = ++changes_;
}

void SkillActivityRegistry::Resize(std::size_t size) {
  std::vector<Slot> old(size);
  old.swap(slots_);
  for (const Slot& slot : old) {
    // Each entry has to be placed anew, since its slot depends on the size.
    if (slot.activity != UNKNOWN) slots_[Find(slot.serialNo)] = slot;
  }
}

// --- hand cards

void SkillActivityRegistry::LockBackStage(const BattleDeck& deck, const BattleCardPtr& card) {
  BattleCardList others;
  if (card) {
    others = deck.BackStage.AllEntries();
    // A card that is not in the hand leaves an earlier lock as it was. If it is the only one in
    // the hand, the list is empty and nothing is locked.
    if (std::erase_if(others, [&](const BattleCardPtr& other) { return *other == *card; }) == 0) return;
  }
  SetLockCards(deck.Region, std::move(others));
}

void SkillActivityRegistry::Slot::Describe(Members& m) {
  m("SerialNo", serialNo)("UqIdHash", uqIdHash)("Changed", changed)("Activity", activity);
}

void SkillActivityRegistry::Describe(Members& m) {
  std::vector<Slot> used;
  if (!m.IsReading())
    std::ranges::copy_if(slots_, std::back_inserter(used), [](auto& slot) { return slot.activity != UNKNOWN; });
  std::ranges::sort(used, {}, &Slot::changed);  // their places in the table follow the serial numbers, which vary
  m("Activity", used)("Changes", changes_)("BackstageLock", locked_);
  if (!m.IsReading()) return;
  slots_.clear();
  count_ = static_cast<std::uint32_t>(used.size());
  // Rounded up to a power of two for the mask in Find, and at most half full: 100 entries give 256
  // slots.
  Resize(std::bit_ceil(std::max<std::size_t>(128, used.size() * 2)));
  for (const Slot& slot : used) slots_[Find(slot.serialNo)] = slot;
}

}  // namespace game

/*
 * Sorts the damage held in a DamageRegistry into sums by turn and kind, and answers questions
 * about past damage from those sums. Two constant tables, TO_ENEMY and TO_SELF, say which element
 * keys belong to which HP_ModifierType. The place of a group in its table is also the index of its
 * sum in a Turn, so sums must be read with the table that filled them. Register fills them; both
 * getters read them through Collect.
 */
#include "game/battle/damage/revenge_registry.h"

#include <algorithm>
#include <span>

#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/anti_damage_interest.h"

namespace game {
namespace {

using enum DamageElement;

struct Group {
  // DAMAGE, POISON, FIRE_WALL and COUNTER occur in both tables, so a type names a sum only
  // together with its table.
  HP_ModifierType type;
  std::span<const DamageElement> damage;
};

// What is left, after protection, of a heal that was turned into damage.
constexpr DamageElement AsSkillDamage(DamageElement heal) {
  return WithProtection(ToSkillAntiHeal(heal));
}
// The same for a heal that became poison. Each turned heal below is listed twice, under DAMAGE
// through AsSkillDamage and under POISON through this, because its final key depends on the status
// it met.
constexpr DamageElement AsPoison(DamageElement heal) {
  return WithProtection(ToPoisonAntiHeal(heal));
}

constexpr DamageElement ATTACK[] = {ATK};
// Skill damage proper, from clock bombs and otherwise, along with turned heals that landed on the
// other side. A heal added here needs its partner in POISON_TO_ENEMY, or its poison form isn't
// counted.
constexpr DamageElement DAMAGE_TO_ENEMY[] = {CLOCKBOMB_SKILL_DMG_WITH_PROTECTION,
                                             AsSkillDamage(CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY),
                                             AsSkillDamage(CLOCKBOMB_SKILLDMG_CHAKRA),
                                             AsSkillDamage(PHYSICAL_HEAL_TRAP),
                                             AsSkillDamage(ATK_CHAKRA),
                                             SKILL_DMG_WITH_PROTECTION,
                                             AsSkillDamage(SKILL_HEAL_TRAP_ENEMY),
                                             AsSkillDamage(SKILLDMG_CHAKRA),
                                             AsSkillDamage(THUNDERBOLT_CHAKRA),
                                             ToClockBomb(AsSkillDamage(THUNDERBOLT_CHAKRA)),
                                             AsSkillDamage(FW_CHAKRA_ENEMY),
                                             ToClockBomb(AsSkillDamage(FW_CHAKRA_ENEMY))};
constexpr DamageElement WAVES[] = {WAVE_WITH_PROTECTION};
// The clock bomb form is a key of its own and has to be listed beside the plain one.
constexpr DamageElement THUNDERBOLTS[] = {THUNDERBOLT_WITH_PROTECTION, ToClockBomb(THUNDERBOLT_WITH_PROTECTION)};
constexpr DamageElement DRAINS[] = {DRAIN_WITH_DRAGONSCALE};
constexpr DamageElement POISON_TO_ENEMY[] = {CLOCKBOMB_POISON_WITH_DRAGONSCALE,
                                             AsPoison(CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY),
                                             AsPoison(CLOCKBOMB_SKILLDMG_CHAKRA),
                                             AsPoison(PHYSICAL_HEAL_TRAP),
                                             AsPoison(ATK_CHAKRA),
                                             AsPoison(SKILL_HEAL_TRAP_ENEMY),
                                             AsPoison(SKILLDMG_CHAKRA),
                                             AsPoison(THUNDERBOLT_CHAKRA),
                                             ToClockBomb(AsPoison(THUNDERBOLT_CHAKRA)),
                                             POISON_WITH_DRAGONSCALE,
                                             AsPoison(FW_CHAKRA_ENEMY),
                                             ToClockBomb(AsPoison(FW_CHAKRA_ENEMY))};
constexpr DamageElement FIRE_TO_ENEMY[] = {FIRE_WALL_TO_ENEMY_WITH_PROTECTION,
                                           ToClockBomb(FIRE_WALL_TO_ENEMY_WITH_PROTECTION)};
constexpr DamageElement COUNTERS_TO_ENEMY[] = {COUNTER_TOTAL_TO_ENEMY};

constexpr DamageElement CURSES[] = {CURSE_WITH_PROTECTION};
constexpr DamageElement DRAGON_BLOOD[] = {DRAGONBLOOD_DMG};
constexpr DamageElement CELLS[] = {CELL_DMG};
constexpr DamageElement SACRIFICES[] = {SACRIFICE};
// SKILL_DMG_BY_REVERSAL_WITH_PROTECTION is the one entry without a partner in POISON_TO_SELF: it
// is listed as damage, not as a turned heal.
constexpr DamageElement DAMAGE_TO_SELF[] = {AsSkillDamage(CLOCKBOMB_HEAL),
                                            AsSkillDamage(CURSE_CHAKRA),
                                            AsSkillDamage(CELL_HEAL),
                                            AsSkillDamage(HEAL_BY_PREDATOR),
                                            SKILL_DMG_BY_REVERSAL_WITH_PROTECTION,
                                            AsSkillDamage(SKILL_HEAL_TRAP_SELF),
                                            AsSkillDamage(SKILLDMG_CHAKRA_SELF),
                                            AsSkillDamage(DRAINS_HEAL),
                                            AsSkillDamage(HEAL),
                                            AsSkillDamage(FW_CHAKRA_SELF)};
constexpr DamageElement POISON_TO_SELF[] = {
    AsPoison(CLOCKBOMB_HEAL),       AsPoison(CURSE_CHAKRA),         AsPoison(CELL_HEAL),   AsPoison(HEAL_BY_PREDATOR),
    AsPoison(SKILL_HEAL_TRAP_SELF), AsPoison(SKILLDMG_CHAKRA_SELF), AsPoison(DRAINS_HEAL), AsPoison(HEAL),
    AsPoison(FW_CHAKRA_SELF)};
constexpr DamageElement FIRE_TO_SELF[] = {FIRE_WALL_TO_SELF_WITH_PROTECTION};
constexpr DamageElement COUNTERS_TO_SELF[] = {COUNTER_TOTAL};

// In the order of RevengeRegistry::Sums.
constexpr Group TO_ENEMY[] = {
    {HP_ModifierType::STANDARD_ATK, ATTACK},
    {HP_ModifierType::DAMAGE, DAMAGE_TO_ENEMY},
    {HP_ModifierType::WAVE, WAVES},
    {HP_ModifierType::THUNDERBOLT, THUNDERBOLTS},
    {HP_ModifierType::DRAIN, DRAINS},
    {HP_ModifierType::POISON, POISON_TO_ENEMY},
    {HP_ModifierType::FIRE_WALL, FIRE_TO_ENEMY},
    {HP_ModifierType::COUNTER, COUNTERS_TO_ENEMY},
};
constexpr Group TO_SELF[] = {
    {HP_ModifierType::CURSE, CURSES},           {HP_ModifierType::DRAGONBLOOD_DMG, DRAGON_BLOOD},
    {HP_ModifierType::SPECIAL_CELL_DMG, CELLS}, {HP_ModifierType::SACRIFICE, SACRIFICES},
    {HP_ModifierType::DAMAGE, DAMAGE_TO_SELF},  {HP_ModifierType::POISON, POISON_TO_SELF},
    {HP_ModifierType::FIRE_WALL, FIRE_TO_SELF}, {HP_ModifierType::COUNTER, COUNTERS_TO_SELF},
};

// Adds to what is there instead of replacing it. There must be at least as many sums as groups;
// both tables have eight groups, the size of Sums.
void AddTo(std::span<Decimal> sums, std::span<const Group> groups, const DamageRegistry& registry) {
  for (std::size_t i = 0; i < groups.size(); ++i) {
    for (DamageElement key : groups[i].damage) sums[i] += registry.Value(key);
  }
}

// ANY adds up the whole table. Another type matches one group at most, and a type that the table
// lacks, such as CURSE in TO_ENEMY, leaves the total as it was created.
Decimal Collect(std::span<const Decimal> sums, std::span<const Group> groups, HP_ModifierType type) {
  Decimal total;
  for (std::size_t i = 0; i < groups.size(); ++i) {
    if (type == HP_ModifierType::ANY || type == groups[i].type) total += sums[i];
  }
  return total;
}

}  // namespace

// Calls for the same turn accumulate, so each action's registry should come in once: an attack of
// 1200 registered twice would count as 2400.
void RevengeRegistry::Register(int turnCount, const DamageRegistry& dmgRegistry) {
  auto turn = std::ranges::find(turns_, turnCount, &Turn::Count);
  // Here the iterator is the end, so the new turn is appended. The iterator that insert returns
  // must be taken over, since a growing vector invalidates the old one.
  if (turn == turns_.end()) turn = turns_.insert(turn, Turn{turnCount, {}, {}});
  AddTo(turn->ToEnemy, TO_ENEMY, dmgRegistry);
  AddTo(turn->ToSelf, TO_SELF, dmgRegistry);
}

// Uses turnCount as given and subtracts nothing: the caller passes the number of the very turn it
// asks about. A turn with no registration gives a default Decimal.
Decimal RevengeRegistry::GetPreviousTurnAccumulatedDmg(int turnCount, HP_ModifierType collectType) const {
  const auto turn = std::ranges::find(turns_, turnCount, &Turn::Count);
  return turn == turns_.end() ? Decimal() : Collect(turn->ToEnemy, TO_ENEMY, collectType);
}

// If turn 1 has 100 in ToSelf and turn 2 has 500 in ToEnemy, BLACK has taken 600: the first from
// itself, the second from WHITE. Regions other than BLACK are treated as WHITE.
Decimal RevengeRegistry::GetWholeAccumulatedDmg(Region turnRegion, HP_ModifierType collectType) const {
  // BLACK acts in odd turns.
  const int othersTurns = turnRegion == Region::BLACK ? 0 : 1;
  Decimal total;
  for (const Turn& turn : turns_) {
    total += turn.Count % 2 == othersTurns ? Collect(turn.ToEnemy, TO_ENEMY, collectType)
                                           : Collect(turn.ToSelf, TO_SELF, collectType);
  }
  return total;
}

void RevengeRegistry::Turn::Describe(Members& m) {
  m("Count", Count)("ToEnemy", ToEnemy)("ToSelf", ToSelf);
}

void RevengeRegistry::Describe(Members& m) {
  m("turns", turns_);
}

}  // namespace game

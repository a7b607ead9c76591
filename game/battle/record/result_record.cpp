/*
 * Sums up the damage and healing of one turn as whole numbers for the record. DrawAmounts takes
 * what happened at the draw, OfAction adds that to the amounts of the turn's main part, and
 * OfClockBombs makes a separate result for clock bombs. Amounts come partly from the damage
 * registry, by type, and partly from the records of the turn. Describe then names the totals with
 * the short keys that the playback log translates, and GetHpModifierValue gives them out by kind
 * of HP change.
 */
#include "game/battle/record/result_record.h"

#include <stdexcept>
#include <string>

#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/record/skill_record.h"
#include "game/battle/record/turn_record.h"
#include "game/battle/setup/registry_facade.h"
#include "game/definitions/battles/sides.h"

namespace game {
namespace {

// Reads rounded amounts from a registry that it only refers to, so the registry must outlive it.
// Each type is rounded on its own before anything is added up, so a sum can differ from the
// rounded sum of the exact amounts.
class Amounts {
 public:
  explicit Amounts(const DamageRegistry& registry) : registry_(registry) {}

  int operator()(DmgType type) const {
    const Decimal amount = registry_.Value(type);
    return amount == 0 ? 0 : KWMath::RoundDecimalToInt(amount);  // most are 0, and rounding takes its time
  }

  // Heals that anti-heal has turned into damage.
  int Poison(DmgType heal) const { return (*this)(WithProtection(ToPoisonAntiHeal(heal))); }
  // Like Poison, this first turns the heal type into the type that anti-heal makes of it and then
  // into that type's variant with protection. The heal's own amount is not read, so a list of
  // heals can serve for both without counting anything twice.
  int Skill(DmgType heal) const { return (*this)(WithProtection(ToSkillAntiHeal(heal))); }

  int Sum(std::initializer_list<DmgType> types) const {
    int sum = 0;
    for (DmgType type : types) sum += (*this)(type);
    return sum;
  }
  int Poison(std::initializer_list<DmgType> heals) const {
    int sum = 0;
    for (DmgType heal : heals) sum += Poison(heal);
    return sum;
  }
  int Skill(std::initializer_list<DmgType> heals) const {
    int sum = 0;
    for (DmgType heal : heals) sum += Skill(heal);
    return sum;
  }

 private:
  const DamageRegistry& registry_;
};

}  // namespace

// Keeps plain numbers, so the draw's registry is no longer needed when OfAction adds them in.
DrawAmounts::DrawAmounts(const DamageRegistry& draw) {
  const Amounts amounts(draw);
  Curse = amounts(DmgType::CURSE_WITH_PROTECTION);
  HealToPoison = amounts.Poison(DmgType::CURSE_CHAKRA);
  HealToSkillDamage = amounts.Skill(DmgType::CURSE_CHAKRA);
}

void DrawAmounts::Describe(Members& m) {
  m("Curse", Curse)("HealToPoison", HealToPoison)("HealToSkillDamage", HealToSkillDamage);
}

BattleResultRecord BattleResultRecord::OfAction(const ModelVisitor& mVisitor, const BattleTurnRecord& turn) {
  using enum DamageElement;
  const DamageRegistry& registry = mVisitor.DmgRegistry;
  const Amounts amounts(registry);
  const bool isHostsTurn = turn.IsHostsTurn(mVisitor);
  const BattleSetRecord& set = turn.Set;
  BattleResultRecord result;

  result.Damage = amounts(ATK_WITHOUT_CNV_VNS);
  // The minus sign marks normal damage that was converted or made to vanish: 500 is stored as
  // -500. GetHpModifierValue turns it into 0, so that it changes no HP.
  if (registry.HasConvert() || registry.HasVanish(ToVanishType(ATK))) result.Damage = -result.Damage;
  result.SkillDamage = amounts(SKILL_DMG_WITH_PROTECTION);
  result.SkillDrain = amounts(DRAIN_WITH_DRAGONSCALE);
  // The plain fields take the sums for the opponent and those with a leading E the sums for the
  // turn's own side; mixing them up would book the damage to the wrong player.
  result.TrapDamage = turn.GetOpponentTrapDamageSum();
  result.CounterDamage = turn.GetOpponentCounterDamageSum();
  result.ECounterDamage = turn.GetSelfCounterDamageSum();
  result.ETrapDamage = turn.GetSelfTrapDamageSum();
  result.ESkillDamage = amounts(WithProtection(SKILL_DMG_BY_REVERSAL));

  result.Heal = set.GetHealSum();
  // The amounts of the box count only if a card was set. BoxHeal goes into the common Heal total,
  // while the damage and the converted heals of the box keep fields of their own.
  if (!set.Passed) {
    result.BoxDamage = set.BoxDamage;
    result.Heal += set.BoxHeal;
    result.BoxHealToPoison = set.BoxHealToPoison;
    result.BoxHealToSkillDamage = set.BoxHealToSkillDamage;
  }
  // Heal is gathered from several sources from here on, so these lines must add to it and not
  // assign. An aura without a heal counts as 0.
  for (const SkillRecordPtr& aura : turn.Aura) result.Heal += aura->SkillHeal.value_or(0);
  result.Heal += turn.GetContinuousHealSum(isHostsTurn);
  result.Heal += amounts.Sum({DRAINS_HEAL_WITH_DRAGONSCALE, SKILL_HEAL_TRAP_SELF, SKILLDMG_CHAKRA_SELF});

  result.PoisonDamageToHeal = amounts(HEAL_BY_UNDEAD_POISON);
  result.PoisonDamage = amounts(POISON_WITH_DRAGONSCALE);
  // These heals are looked up only in their converted forms below; what actually healed has been
  // added to Heal above.
  const auto ownHeals = {CELL_HEAL, HEAL_BY_PREDATOR, SKILL_HEAL_TRAP_SELF, SKILLDMG_CHAKRA_SELF, DRAINS_HEAL,
                         HEAL,      FW_CHAKRA_SELF};
  // Heals converted at the draw are in another registry and have to be added from DrawAmounts, or
  // they would be lost.
  result.HealToPoisonDamage = turn.DrawAmounts.HealToPoison + amounts.Poison(ownHeals);
  result.HealToSkillDamage = turn.DrawAmounts.HealToSkillDamage + amounts.Skill(ownHeals);
  result.CompensationDamage = amounts(SACRIFICE);
  // The count and the damage are those of the side whose turn it is.
  const DragonBloodRegistry& dragonBlood = mVisitor.Registries.DragonBloodRegistry(mVisitor.TurnRegion);
  result.DragonBloodCount = dragonBlood.Current();
  result.DragonBloodDamage = dragonBlood.Damage();
  result.CurseDamage = turn.DrawAmounts.Curse;

  const auto enemyHeals = {PHYSICAL_HEAL_TRAP, SKILL_HEAL_TRAP_ENEMY, THUNDERBOLT_CHAKRA, FW_CHAKRA_ENEMY,
                           ATK_CHAKRA,         SKILLDMG_CHAKRA};
  // Poison that heals its victim counts as healing of the enemy too, so PoisonDamageToHeal must be
  // set before this line. With 30 of it and 20 from the other heals, EnemyHeal is 50; adding both
  // fields later would count the 30 twice.
  result.EnemyHeal = result.PoisonDamageToHeal + amounts.Sum(enemyHeals);
  result.EnemyHealToPoisonDamage = amounts.Poison(enemyHeals);
  result.EnemyHealToSkillDamage = amounts.Skill(enemyHeals);
  result.ThunderDamage = amounts(THUNDERBOLT_WITH_PROTECTION);
  result.WaveDamage = amounts(WAVE_WITH_PROTECTION);

  // The registries know the turn's side and its enemy, but the record keeps host and guest. On the
  // host's turn, 40 fire damage to self and 70 to the enemy give 40 for the host and 70 for the
  // guest; on the guest's turn it is the other way round. The barriers are assigned by the same
  // rule.
  const BarrierService& barriers = mVisitor.Registries.BarrierService;
  (isHostsTurn ? result.FireDamageHost : result.FireDamageGuest) = amounts(FIRE_WALL_TO_SELF_WITH_PROTECTION);
  (isHostsTurn ? result.FireDamageGuest : result.FireDamageHost) = amounts(FIRE_WALL_TO_ENEMY_WITH_PROTECTION);
  (isHostsTurn ? result.TotalBarrierHost : result.TotalBarrierGuest) = barriers.GetTotalBarrier(mVisitor.TurnRegion);
  (isHostsTurn ? result.TotalBarrierGuest : result.TotalBarrierHost) =
      barriers.GetTotalBarrier(BattleUtils::Invert(mVisitor.TurnRegion));
  result.CurrentSoul = mVisitor.Registries.SoulRegistry.CurrentSoul(mVisitor.TurnRegion);
  return result;
}

// Uses the clock bomb variants of the damage types, so nothing here overlaps with OfAction. Fire
// damage is booked only to the side whose turn it is not, and fields that are not assigned keep
// their initial values.
BattleResultRecord BattleResultRecord::OfClockBombs(const ModelVisitor& mVisitor, const BattleTurnRecord& turn) {
  using enum DamageElement;
  const Amounts amounts(mVisitor.DmgRegistry);
  BattleResultRecord result;
  result.SkillDamage = amounts(CLOCKBOMB_SKILL_DMG_WITH_PROTECTION);
  // Several bombs can go off in one turn, so their shares are added up.
  for (const SkillRecordPtr& bomb : turn.ClockBomb) {
    result.TrapDamage += bomb->TrapDamage;
    result.CounterDamage += bomb->CounterDamage;
    result.ECounterDamage += bomb->ECounterDamage;
    result.Heal += bomb->SkillHeal.value_or(0);
    result.EnemyHeal += bomb->EnemyHeal;
  }
  result.PoisonDamageToHeal = amounts(HEAL_BY_UNDEAD_CLOCKBOMB_POISON);
  result.PoisonDamage = amounts(CLOCKBOMB_POISON_WITH_DRAGONSCALE);
  result.HealToPoisonDamage = amounts.Poison(CLOCKBOMB_HEAL);
  result.HealToSkillDamage = amounts.Skill(CLOCKBOMB_HEAL);
  // Added after the loop, on top of what the bombs themselves healed the enemy.
  result.EnemyHeal += result.PoisonDamageToHeal;
  const auto enemyHeals = {CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY, CLOCKBOMB_SKILLDMG_CHAKRA,
                           ToClockBomb(THUNDERBOLT_CHAKRA), ToClockBomb(FW_CHAKRA_ENEMY)};
  result.EnemyHealToPoisonDamage = amounts.Poison(enemyHeals);
  result.EnemyHealToSkillDamage = amounts.Skill(enemyHeals);
  result.ThunderDamage = amounts(ToClockBomb(THUNDERBOLT_WITH_PROTECTION));
  (turn.IsHostsTurn(mVisitor) ? result.FireDamageGuest : result.FireDamageHost) =
      amounts(ToClockBomb(FIRE_WALL_TO_ENEMY_WITH_PROTECTION));
  return result;
}

// Some kinds join two totals: "special" with 100 skill damage and 20 from converted enemy heals
// gives 120. The kinds "on_enemy_turn" cover converted heals and reversal damage that strike the
// turn's own side. Names must match letter for letter, "heal_on_enemmy_turn" included, and an
// unknown one raises an error.
int BattleResultRecord::GetHpModifierValue(std::string_view type) const {
  if (type == "regular") return std::max(Damage, 0);
  if (type == "special") return SkillDamage + EnemyHealToSkillDamage;
  if (type == "drain") return SkillDrain;
  if (type == "poison") return PoisonDamage + EnemyHealToPoisonDamage;
  if (type == "heal") return Heal;
  if (type == "trap") return CounterDamage + TrapDamage;
  if (type == "curse") return CurseDamage;
  if (type == "thunder") return ThunderDamage;
  if (type == "wave") return WaveDamage;
  if (type == "heat_host") return FireDamageHost;
  if (type == "heat_guest") return FireDamageGuest;
  if (type == "heal_on_enemmy_turn") return EnemyHeal;
  if (type == "poison_on_enemy_turn") return HealToPoisonDamage;
  if (type == "special_on_enemy_turn") return HealToSkillDamage + ESkillDamage;
  if (type == "counter_on_self_turn") return ECounterDamage + ETrapDamage;
  throw std::invalid_argument(std::string(type));
}

void BattleResultRecord::Describe(Members& m) {
  // Pairs each key with a pointer to its field, so a new total needs one line here and a label in
  // the playback log, without which logging it raises an error.
  static constexpr std::pair<std::string_view, int BattleResultRecord::*> Totals[] = {
      {"d", &BattleResultRecord::Damage},
      {"sd", &BattleResultRecord::SkillDamage},
      {"vdr", &BattleResultRecord::SkillDrain},
      {"pd", &BattleResultRecord::PoisonDamage},
      {"h", &BattleResultRecord::Heal},
      {"td", &BattleResultRecord::TrapDamage},
      {"cd", &BattleResultRecord::CounterDamage},
      {"pdth", &BattleResultRecord::PoisonDamageToHeal},
      {"htpd", &BattleResultRecord::HealToPoisonDamage},
      {"vhtsd", &BattleResultRecord::HealToSkillDamage},
      {"eh", &BattleResultRecord::EnemyHeal},
      {"ehtpd", &BattleResultRecord::EnemyHealToPoisonDamage},
      {"ehtsd", &BattleResultRecord::EnemyHealToSkillDamage},
      {"cod", &BattleResultRecord::CompensationDamage},
      {"dbn", &BattleResultRecord::DragonBloodCount},
      {"dbd", &BattleResultRecord::DragonBloodDamage},
      {"cud", &BattleResultRecord::CurseDamage},
      {"fdh", &BattleResultRecord::FireDamageHost},
      {"fdg", &BattleResultRecord::FireDamageGuest},
      {"th", &BattleResultRecord::ThunderDamage},
      {"bd", &BattleResultRecord::BoxDamage},
      {"bhtp", &BattleResultRecord::BoxHealToPoison},
      {"bhtsd", &BattleResultRecord::BoxHealToSkillDamage},
      {"ecd", &BattleResultRecord::ECounterDamage},
      {"etr", &BattleResultRecord::ETrapDamage},
      {"erevsd", &BattleResultRecord::ESkillDamage},
      {"wd", &BattleResultRecord::WaveDamage},
      {"hrb", &BattleResultRecord::TotalBarrierHost},
      {"grb", &BattleResultRecord::TotalBarrierGuest},
      {"sn", &BattleResultRecord::CurrentSoul},
  };
  // The last argument tells whether the total differs from 0; negative damage therefore counts as
  // present.
  for (const auto& [name, total] : Totals) m(name, this->*total, this->*total != 0);
}

}  // namespace game

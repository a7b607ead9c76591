/*
 * Keeps, for each side, the factors by which protections shrink the damage shown on the stage.
 * Initialize clears the shared stage state and fills it from the visitor's protections and damage
 * registry; SetProtectionValue can lower or replace single factors afterwards. The remaining
 * functions look up the factor for one damage and derive the shown value or the reduction from it,
 * so Initialize has to run before them.
 */
#include "game/stage/sequence/protection_values.h"

#include <map>

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/hand_effects.h"

namespace game::ProtectionPresentation {
namespace {

struct Coefficients {
  // A type missing from a map means a factor of 1, no protection, as SetProtectionValue stores
  // only values below 1.
  std::map<HP_ModifierType, Decimal> players, enemys;
  Decimal skillDamageByCellHeal = 1, poisonByCellHeal = 1;  // of the acting side
};

struct Guarded {
  HP_ModifierType type;
  AntiDamageInterest interest;
  bool hitsActingSide;  // too
};

constexpr Guarded GUARDED[] = {
    {HP_ModifierType::STANDARD_ATK, AntiDamageInterest::Atk, false},
    {HP_ModifierType::DAMAGE, AntiDamageInterest::Skill, true},
    {HP_ModifierType::THUNDERBOLT, AntiDamageInterest::Thunderbolt, false},
    {HP_ModifierType::CURSE, AntiDamageInterest::Curse, true},
    {HP_ModifierType::DRAIN, AntiDamageInterest::Drain, true},
    {HP_ModifierType::POISON, AntiDamageInterest::Poison, true},
    {HP_ModifierType::FIRE_WALL, AntiDamageInterest::Fire, true},
    {HP_ModifierType::WAVE, AntiDamageInterest::Wave, false},
};

// Two zeros mean that nothing is registered and give 1. Otherwise the factors multiply: a
// protection of 0.5 with a brake of 1.5 gives 0.75.
Decimal WithBrake(const DamageRegistry& registry, DmgType protection, DmgType brake) {
  const Decimal a = registry.Value(protection), b = registry.Value(brake);
  return a == 0 && b == 0 ? Decimal(1) : a * b;
}

}  // namespace

void Initialize(const ModelVisitor& mVisitor) {
  // The reset must come first: SetProtectionValue ignores values of 1 or more, so an old factor
  // would otherwise stay in force.
  Coefficients& state = StageState<Coefficients>() = {};
  const AntiDamageSkillService& guards = mVisitor.AntiDamageSkillService;
  const bool isPlayersTurn = mVisitor.IsPlayersTurn();
  for (const auto& [type, interest, hitsActingSide] : GUARDED) {
    // The side not acting gets a factor for every row, the acting side only where the row says so:
    // STANDARD_ATK sets one side, DAMAGE both.
    SetProtectionValue(!isPlayersTurn, type, guards.GetTotalProtectionValue(SkillTarget::ENEMY, interest));
    if (hitsActingSide)
      SetProtectionValue(isPlayersTurn, type, guards.GetTotalProtectionValue(SkillTarget::SELF, interest));
  }
  const DmgType antiHeal = ToCoefficient(WithSelfProtection(ToSkillAntiHeal(DmgType::CELL_HEAL)));
  state.skillDamageByCellHeal = WithBrake(mVisitor.DmgRegistry, antiHeal, antiHeal | DamageElement::Brake);
  state.poisonByCellHeal = WithBrake(mVisitor.DmgRegistry, DmgType::PROTECTION_POISON_BY_CELL_HEAL_SELF,
                                     DmgType::BRAKE_PROTECTION_POISON_BY_CELL_HEAL_SELF);
}

void SetProtectionValue(bool isPlayers, HP_ModifierType type, const Decimal& value) {
  Coefficients& state = StageState<Coefficients>();
  if (value < 1) (isPlayers ? state.players : state.enemys)[type] = value;
}

Decimal ProtectionCoefficient(const DamagePresentationVO& damage) {
  const Coefficients& state = StageState<Coefficients>();
  // Cell heal has its own factors and is settled before the brake check and the maps.
  if (damage.IsCellHeal && damage.Type == HP_ModifierType::POISON) return state.poisonByCellHeal;
  if (damage.IsCellHeal && damage.Type == HP_ModifierType::DAMAGE) return state.skillDamageByCellHeal;
  if (BrakePresentation::IsProtectionBraking(damage)) return 1;
  const auto& side = damage.IsConcernedWithPlayersProtection ? state.players : state.enemys;
  const auto found = side.find(damage.Type);
  return found == side.end() ? Decimal(1) : found->second;
}

bool HasProtection(const DamagePresentationVO& damage) {
  return ProtectionCoefficient(damage) < 1;
}

DValue ValueWithProtection(const DamagePresentationVO& damage, bool considerEnhance) {
  // With a base of 100, an enhancement of 1.5 and a factor of 0.5, the result is 75, or 50 without
  // the enhancement.
  const DValue value = considerEnhance ? damage.Value_base * damage.Enhance : damage.Value_base;
  return HasProtection(damage) ? value * ProtectionCoefficient(damage) : value;
}

int ValueReducedByProtection(const DamagePresentationVO& damage) {
  // Both values are converted for display before subtracting, so the reduction agrees with the
  // numbers shown: 100 at a factor of 0.7 gives 30. Enhancement is left out.
  return DisplayValue(damage.Value_base) - DisplayValue(ValueWithProtection(damage, false));
}

}  // namespace game::ProtectionPresentation

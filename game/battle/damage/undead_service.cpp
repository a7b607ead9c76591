/*
 * Changes the kind, and sometimes the amount, of heals and poison according to statuses laid on
 * the sides. Register stacks statuses for each side, GetUndeadInfo finds the one that a key meets,
 * and Process writes the amount into the visitor's DmgRegistry under the turned key.
 * GetHealValueWithUndead repeats the lookup to read it back, so the statuses must not change
 * between the two.
 */
#include "game/battle/damage/undead_service.h"

#include <algorithm>

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/damage_services.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/battles/sides.h"

namespace game {

static const UndeadInfo NO_STATUS;

bool TurnUndead(DamageElement& key, UndeadStatus status) {
  using enum DamageElement;
  const bool heals = HasAny(key, CellHeal | Heal | Predetors | DrainHeal | Chakra | HealTrap);
  const bool poisons = HasAny(key, Poison);
  if (HasAny(key, SkillAntiHeal | Undead | Protection | Counter | CounterExtra | Now)) return false;
  if (poisons ? HasAny(key, Vanish) : !heals) return false;

  // Where several flags meet on a heal, poison goes before skill damage: HealToPoisonByAntiHeal
  // with HealToSkillDamageByAntiHeal gives poison.
  if (status == UndeadStatus::Undead)
    key = poisons ? key | Undead : ToPoisonAntiHeal(key);
  else if (heals && IsPoison(status))
    key = ToPoisonAntiHeal(key);
  else if (heals && IsSkillDamage(status))
    key = ToSkillAntiHeal(key);
  else if (poisons && IsHeal(status))
    key = key | Undead;
  // True even when the status left the key as it was, as None does: it means that the kind can be
  // turned, not that it was.
  return true;
}

// Where a heal or poison lands, and what can turn it there.
static std::pair<Region, UndeadStatus> ToUndeadInfoArg(DamageElement key, Region turnRegion) {
  using enum DamageElement;
  const Region other = BattleUtils::Invert(turnRegion);
  // Thunder and fire share a case with their clock bomb form, so that flag is taken off. Other
  // kinds keep it, since their clock bomb forms have cases of their own.
  switch (HasAny(key, Thunder | Fire) ? key - ClockBomb : key) {
    case POISON:
    case CLOCKBOMB_POISON:
      return {other, UndeadStatus::PoisonToHealByUndead};
    case CELL_HEAL:
    case HEAL:
    case HEAL_BY_PREDATOR:
    case DRAINS_HEAL:
    case CURSE_CHAKRA:
    case CLOCKBOMB_HEAL:
    case SKILLDMG_CHAKRA_SELF:
    case FW_CHAKRA_SELF:
    case SKILL_HEAL_TRAP_SELF:
      return {turnRegion, UndeadStatus::HealToAny};
    case ATK_CHAKRA:
    case SKILLDMG_CHAKRA:
    case THUNDERBOLT_CHAKRA:
    case FW_CHAKRA_ENEMY:
    case PHYSICAL_HEAL_TRAP:
    case SKILL_HEAL_TRAP_ENEMY:
    case CLOCKBOMB_SKILLDMG_CHAKRA:
    case CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY:
      return {other, UndeadStatus::HealToAny};
    default:
      return {Region::UNKNOWN, UndeadStatus::None};
  }
}

const UndeadInfo& UndeadService::LastUndeadInfo(Region region, UndeadStatus status) const {
  const std::vector<UndeadInfo>& infos = region == Region::BLACK ? black_ : white_;
  const auto last =
      std::find_if(infos.rbegin(), infos.rend(), [&](const UndeadInfo& info) { return HasAny(info.Status, status); });
  return last == infos.rend() ? NO_STATUS : *last;
}

void UndeadService::Register(const SkillPtr& owner, SkillTarget target, UndeadStatus status,
                             const Decimal& coefficient) {
  const Region side = BattleUtils::GetUndeadRegion(owner->Region(), target);
  for (Region region : {Region::BLACK, Region::WHITE}) {
    if (side != region && side != Region::BOTH) continue;
    constexpr auto antiHeal = static_cast<UndeadStatus>(static_cast<int>(UndeadStatus::HealToPoisonByAntiHeal) |
                                                        static_cast<int>(UndeadStatus::HealToSkillDamageByAntiHeal));
    // The latest matching entry already holds the sum of those before it, so one look back is
    // enough: 0.5 registered after 1 is stored as 1.5. Other statuses keep their own coefficient.
    const Decimal before = HasAny(status, antiHeal) ? LastUndeadInfo(region, status).Coefficient : Decimal();
    StatusesOf(region).push_back({owner, status, coefficient + before});
  }
}

void UndeadService::ResetUndeadStatus() {
  black_.clear();
  white_.clear();
}

const UndeadInfo& UndeadService::GetUndeadInfo(DamageElement key) const {
  if (black_.empty() && white_.empty()) return NO_STATUS;
  const auto [region, status] = ToUndeadInfoArg(key, mVisitor_.TurnRegion);
  if (status == UndeadStatus::None) return NO_STATUS;
  const std::optional<StageOfSide> alive = ToDamageCalculationContextForUndead(key);
  // A side with less than 1 HP at that stage meets no status, so its heal or poison keeps its
  // kind.
  if (alive && mVisitor_.CalculateHP(alive->Side, alive->Stage) < 1) return NO_STATUS;
  return LastUndeadInfo(region, status);
}

Decimal UndeadService::GetHealValueWithUndead(DamageElement heal) const {
  const UndeadInfo& info = GetUndeadInfo(heal);
  // The amount was registered under the turned key, so the key is turned again before reading.
  TurnUndead(heal, info.Status);
  Decimal value = mVisitor_.DmgRegistry.Value(heal);
  // Takes back the scaling in Process: 300 at a coefficient of 1.5 was registered as 450 and comes
  // out as 300. A coefficient of 0 can't be divided by, so the registered value is then used as it
  // is.
  const bool isScaled = !HasAny(info.Status, UndeadStatus::HealToPoisonByUndead) && info.Coefficient != 0 &&
                        (IsPoison(info.Status) || IsSkillDamage(info.Status));
  if (isScaled) value /= info.Coefficient;
  return value.ToInt();
}

void UndeadService::Process(DamageElement key, const DamageDTO& dto) {
  // Must come before TurnUndead, which rewrites the key: the lookup needs the original kind, the
  // registration the turned one.
  const UndeadInfo& info = GetUndeadInfo(key);
  const bool isScaled = HasAny(info.Status, UndeadStatus::HealToPoisonByAntiHeal) || IsSkillDamage(info.Status);
  const bool isTurned = info.Status != UndeadStatus::None && TurnUndead(key, info.Status);
  mVisitor_.DmgRegistry.Register(key, isTurned && isScaled ? dto.Value * info.Coefficient : dto.Value);
}

}  // namespace game

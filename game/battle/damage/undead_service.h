// Undead and anti-heal, which skills lay on a side: poison heals it, heals poison or damage it. Lives for one action.
#pragma once

#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct DamageDTO;

// Flags.
NAMED_ENUM_OF(UndeadStatus, int, None = 0, PoisonToHealByUndead = 1, HealToPoisonByUndead = 2,
              HealToPoisonByAntiHeal = 4,  // times the coefficient
              HealToSkillDamageByAntiHeal = 8,

              PoisonToAny = PoisonToHealByUndead, Undead = PoisonToHealByUndead | HealToPoisonByUndead,
              HealToAny = HealToPoisonByUndead | HealToPoisonByAntiHeal | HealToSkillDamageByAntiHeal);

constexpr bool HasAny(UndeadStatus status, UndeadStatus flags) {
  return (static_cast<int>(status) & static_cast<int>(flags)) != 0;
}
constexpr bool IsPoison(UndeadStatus status) {  // it makes poison of heals
  return HasAny(status, UndeadStatus::HealToPoisonByUndead) || HasAny(status, UndeadStatus::HealToPoisonByAntiHeal);
}
constexpr bool IsSkillDamage(UndeadStatus status) {
  return HasAny(status, UndeadStatus::HealToSkillDamageByAntiHeal);
}
constexpr bool IsHeal(UndeadStatus status) {  // it makes heals of poison
  return HasAny(status, UndeadStatus::PoisonToHealByUndead);
}

struct UndeadInfo {
  SkillPtr Owner;
  UndeadStatus Status = UndeadStatus::None;
  Decimal Coefficient;
};

// The kind that the status makes of a heal or poison. False when nothing of the sort can become of the kind.
bool TurnUndead(DamageElement& key, UndeadStatus status);

class UndeadService {
 public:
  explicit UndeadService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}

  // `target` is seen from the owner; coefficients of anti-heal add up on each side.
  void Register(const SkillPtr& owner, SkillTarget target, UndeadStatus status, const Decimal& coefficient);
  void ResetUndeadStatus();

  // The status that this heal or poison would meet now: the latest one on the side where it lands. Valid until the next
  // registration.
  const UndeadInfo& GetUndeadInfo(DamageElement key) const;

  // The heal of this kind as it was before anti-heal changed its amount, without fraction.
  Decimal GetHealValueWithUndead(DamageElement heal) const;

  // Registers a heal or poison of this kind as what undead makes of it.
  void Process(DamageElement key, const DamageDTO& dto);

 private:
  std::vector<UndeadInfo>& StatusesOf(Region region) { return region == Region::BLACK ? black_ : white_; }
  const UndeadInfo& LastUndeadInfo(Region region, UndeadStatus status) const;

  ModelVisitor& mVisitor_;
  std::vector<UndeadInfo> black_;
  std::vector<UndeadInfo> white_;
};

}  // namespace game

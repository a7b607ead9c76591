// The way of heals, poison and skill damage into an action's damage registry: by the dealing skill each becomes a kind
// of damage, then undead and anti-heal may turn it into another one. Live for one action.
#pragma once

#include "engine/base/decimal.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct DamageDTO {
  Decimal Value;
  const Skill* Owner = nullptr;               // null for a heal cell
  SkillTarget Target = SkillTarget::UNKNOWN;  // where it lands, for skills that can hit both sides
};

class HealService {
 public:
  explicit HealService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}
  void Process(const DamageDTO& heal);

 private:
  DamageElement KindOf(const DamageDTO& heal) const;

  ModelVisitor& mVisitor_;
};

class PoisonService {
 public:
  explicit PoisonService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}
  void Process(const DamageDTO& poison);

 private:
  ModelVisitor& mVisitor_;
};

class SkillDamageService {
 public:
  explicit SkillDamageService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}
  void Process(const DamageDTO& damage);

 private:
  ModelVisitor& mVisitor_;
};

}  // namespace game

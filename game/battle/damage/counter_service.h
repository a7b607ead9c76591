// Runs the skills that answer a damage: counters, which return a part of it, and heal traps. A step calls it as soon as
// it has fixed the amount of one kind. Lives for one action.
#pragma once

#include <span>

#include "game/base/sides.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/states/protection_counter_helper.h"

namespace game {

class CounterService {
 public:
  explicit CounterService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}

  ProtectionCounterHelper Helper;  // which guards have fired in this action

  // The counters and heal traps against the damage of this kind, and the barrier against what they return.
  void Process(DamageElement key);

  // Whether counters of the side can answer the damage: the side must have survived it.
  bool CanInvoke(Region counterSkillRegion, DamageElement key) const;

 private:
  void SkillDmgProcess(DamageElement key);
  bool ThunderBoltProcess();
  void FireWallSelfProcess();
  void FireWallEnemyProcess();
  void CurseProcess();
  void WaveProcess();
  void PoisonProcess(DamageElement key);

  void ProcessCounter(Region counterSkillRegion, DamageElement key);
  void ProcessCounterHeal(Region counterSkillRegion, DamageElement key);
  void ConsumeBarrier(DamageElement key);

  // Fixes the counter against a kind with the shares that the side's counters have at this moment.
  void SnapshootSkillDMG(Region counterSkillRegion, DamageElement key);
  void SnapshootPoisonDMG(Region counterSkillRegion, DamageElement key);
  void SnapshootCounter(DamageElement key, DamageElement coefficient, DamageElement extra);

  void Invoke(const GuardFilter& filter);
  void Fire(const SkillList& skills, bool thenKill);
  void Thaw(std::span<const DamageElement> keys);

  ModelVisitor& mVisitor_;
};

}  // namespace game

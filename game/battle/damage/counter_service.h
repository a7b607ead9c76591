// Runs the skills that answer a damage: counters, which return a part of it, and heal traps. A step calls it as soon as
// it has fixed the amount of one kind. Lives for one action.
#pragma once

#include "game/battle/damage/dmg_type.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class DamageCalculationContext : int;
enum class Step : std::uint8_t;

class CounterService {
 public:
  explicit CounterService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}

  ProtectionCounterHelper Helper;  // which guards have fired in this action

  // The counters and heal traps against the damage of this kind, and the barrier against what they return. Only during
  // a walk.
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

  void ProcessCounter(Region region, DamageElement key);
  void ProcessCounterHeal(Region region, DamageElement key);
  void ConsumeBarrier(DamageElement key);

  // Fixes the counter against a kind with the shares that the side's counters have at this moment.
  void SnapshootSkillDMG(Region region, DamageElement key);
  void SnapshootPoisonDMG(Region region, DamageElement key);
  void SnapshootCounter(DamageElement key, DamageElement coefficient, DamageElement extra);

  Region Opponent() const;
  const SkillList& Waiting(Step step) const;
  bool IsAlive(SkillTarget side, DamageCalculationContext stage) const;
  DamageElement KeyInWalk(DamageElement key) const;  // clock bombs have keys of their own
  bool Register(const GuardFilter& filter, const SkillList& skills, AntiDamageInterest overrideInterest = {});
  void Invoke(const GuardFilter& filter);
  void FireTraps(const SkillList& traps);
  void Fire(const SkillList& skills);

  ModelVisitor& mVisitor_;
};

}  // namespace game

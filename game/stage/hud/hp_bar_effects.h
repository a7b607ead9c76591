// What guards a side, shown at its HP bar: a strip of protections, and the plate of its counters. Skills and temporary
// effects only change what is wanted; ShowFx shows it.
#pragma once

#include <vector>

#include "game/battle/fwd.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/stage/hud/hud_view.h"

namespace game {

// Skills that stay, each once.
class KeptGuards {
 public:
  bool Add(const SkillPtr& skill);  // both: whether anything changed
  bool Remove(const SkillPtr& skill);
  void RemoveDead(const SkillActivityRegistry& activity, bool onlyAura);
  SkillList Acting(const SkillActivityRegistry& activity) const;  // neither frozen nor prevented
  void Clear() { skills_.clear(); }

 private:
  SkillList skills_;
};

// Draws the strip: one segment for each kind of damage, and several as an endless carousel.
class ProtectionFxController : public HudView {
 public:
  using Kinds = std::vector<AntiDamageInterest>;
  static constexpr float WIDTH = 1100, SCROLL_SPEED = 45;

  void Initialize(bool isPlayerUI);
  void UpdateProtectionTypes(Kinds types);
  Routine2Ptr UpdateBrakeTypes(Kinds types);  // of those that are shown
  void Clear() { UpdateProtectionTypes({}); }
  const Kinds& Actives() const { return actives_; }  // from the left
  const Kinds& Brakes() const { return brakes_; }

 private:
  void OnUpdate() override;
  void RebuildProtectionBarUI();
  void PlaceSegments();
  void UpdateItemBrakes(bool withEffects);
  Routine2Ptr PlayBrakeFxIntro();
  Kinds Drawn() const;

  Kinds actives_, brakes_;
  float scrollPerc_ = 0;
  float introHeight_ = 0;
};

class HpBarProtectionFx {
 public:
  HpBarProtectionFx(SceneObject& strip, bool isPlayerUI);

  AntiDamageInterest temporaryInterest = AntiDamageInterest::None;
  KeptGuards keepSkills, brakeSkills;

  void UpdateKeepFx(const SkillActivityRegistry& activity);
  void UpdateBrake(const SkillActivityRegistry& activity);
  void UpdateDeadSkills(const SkillActivityRegistry& activity, bool onlyAura);
  Routine2Ptr ShowBrakes();
  void ShowKinds();
  void ClearFx();

 private:
  Handle<ProtectionFxController> controller_;
  AntiDamageInterest keepInterest_ = AntiDamageInterest::None, brake_ = AntiDamageInterest::None;
};

class HpBarCounterFx : public HudView {
 public:
  KeptGuards keepSkills;

  void Initialize(bool isPlayerUI);
  bool HasFx() const { return current_ != Guards{}; }
  void UpdateKeepFx(const SkillActivityRegistry& activity);
  void UpdateAllFx(const SkillActivityRegistry& activity);
  void AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  void RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  Routine2Ptr ShowFx();  // HasFx changes at once
  void ClearFx();

 private:
  struct Guards {
    int interest = 0, type = 0;
    bool operator==(const Guards&) const = default;
  };
  void Show();
  Guards current_, temporary_, keep_;
};

class HpBarViewFx : public HudView {
 public:
  void Initialize(SceneObject& protectionStrip, SceneObject& counterPlate, bool isPlayerUI);
  bool HasCounterFx() const { return counter_ && counter_->HasFx(); }

  void AddKeepSkill(const SkillPtr& skill, const SkillActivityRegistry& activity) {
    Keep(skill, activity, &KeptGuards::Add);
  }
  void RemoveKeepSkill(const SkillPtr& skill, const SkillActivityRegistry& activity) {
    Keep(skill, activity, &KeptGuards::Remove);
  }
  void AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  void RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  void UpdateDeadAuras(const SkillActivityRegistry& activity);
  void UpdateKeepFx(const SkillActivityRegistry& activity);
  void UpdateAllFx(const SkillActivityRegistry& activity);
  Routine2Ptr ShowFx();
  void ClearFx();

 private:
  void Keep(const SkillPtr& skill, const SkillActivityRegistry& activity, bool (KeptGuards::*change)(const SkillPtr&));

  std::unique_ptr<HpBarProtectionFx> protection_;
  Handle<HpBarCounterFx> counter_;
};

}  // namespace game

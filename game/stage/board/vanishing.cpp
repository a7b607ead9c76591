/*
 * Plays how skills nullify numbers: beams fly from each skill's board effect to the numbers, and
 * then the numbers vanish with a sound. The steps are lazy, so positions on the screen are read
 * when the beams start and not when the routine is built. Skills without a board effect add no
 * beams, but the numbers vanish all the same.
 */
#include "game/stage/board/vanishing.h"

#include <algorithm>

#include "engine/draw/renderers.h"
#include "game/base/view/camera_points.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/services/assets/sounds.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/conversions.h"

namespace game::DamageVanishingDisplay {
namespace {

constexpr Vector2 BEAM_TARGET_OFFSET{15, 40};
constexpr float DAMAGE_DISPLAY_HIDE_DELAY = 0.3f;

// Carries each particle of its object's burst from where the object stands to one of the targets.
class DamageVanishingBeamDisplay : public Component {
 public:
  void Initialize(std::vector<Vector3> targets) {
    targets_ = std::move(targets);
    system_ = Object().GetComponent<ParticleSystem>();
    if (!system_) return;
    // One particle for each target, since the update below pairs them by index. The system is
    // restarted after its values are set.
    system_->burst = static_cast<int>(targets_.size());
    system_->delay = BURST_TIME;
    system_->lifetime = START_LIFETIME;
    system_->Stop(false);
    system_->Play(false);
  }

 private:
  static constexpr float BURST_TIME = 0.25f, DURATION = 0.2f, START_LIFETIME = 0.3f;

  void OnLateUpdate() override {
    if (!system_) return;
    // At 0.25 seconds the share is 0, at 0.35 it is a half, and from 0.45 on it is 1. A particle
    // lives for 0.3 seconds, so it rests on its target for the last 0.1.
    const float share = std::clamp((system_->Time() - BURST_TIME) / DURATION, 0.0f, 1.0f);
    // The smaller count guards the time before the burst, when there may be fewer particles than
    // targets.
    for (std::size_t i = 0; i < std::min(targets_.size(), system_->particles.size()); ++i)
      system_->particles[i].position = GetTransform().ToLocal(targets_[i]) * share;
  }

  std::vector<Vector3> targets_;
  Handle<ParticleSystem> system_;
};

// The skill's effect on the board holds the beams, switched off; copies of them fly above the screen.
Routine2Ptr StartBeams(const Skill& skill, const Targets& numbers) {
  constexpr float BEAM_TIME = 1.3f;
  SceneObject* effect =
      BoardEffects::Instance().GetBoardParticle(SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId()));
  const Camera* overlay = OverlayParticlesCamera::OVLParticleCam();
  if (!effect || !overlay) return Routine2::Empty();
  // Targets go from the screen into the world of the overlay camera, because the copies are drawn
  // there and not on the board.
  std::vector<Vector3> targets;
  for (const auto& number : numbers)
    if (number->HasVanishingTarget())
      targets.push_back(
          EngineUtils::ScreenToWorld(number->GetVanishingTargetScreenPosition(BEAM_TARGET_OFFSET), overlay));
  const Vector2 start = EngineUtils::WorldToScreen(effect->transform.Position() + Vector3{1, 0, -1});
  bool hasBeams = false;
  // Inactive children must be included, as the beams are kept switched off.
  for (const ParticleSystem* system : effect->GetComponentsInChildren<ParticleSystem>(true)) {
    const std::string& name = system->Object().name;
    if (name != "BeamTrail" && name != "BeamShine" && name != "BeamCoreShine") continue;
    SceneObject& beam = OverlayParticlesCamera::AddSceneObject(system->Object().Clone(), start);
    beam.SetActive(true);
    beam.Destroy(BEAM_TIME);
    // The core shine stays at the start; only the other two travel.
    if (name != "BeamCoreShine") beam.AddComponent<DamageVanishingBeamDisplay>().Initialize(targets);
    hasBeams = true;
  }
  return hasBeams ? PlaySound(SE::VANISH_INVOKE) : Routine2::Empty();
}

}  // namespace

Routine2Ptr DamageVanishing(const SkillList& skills, Targets numbers) {
  // Null entries go first, because both steps below use each number without a test.
  std::erase(numbers, nullptr);
  const auto beams = [skills, numbers] {
    return ParallelOver(skills, [&](const SkillPtr& skill) { return StartBeams(*skill, numbers); });
  };
  const auto vanish = [numbers] {
    // The vanishing sound comes 0.2 seconds after the numbers begin to vanish.
    return Routine2::Parallel(ParallelOver(numbers, [](const auto& number) { return number->DamageVanishing(); }),
                              Routine2::Then(0.2f, PlaySound(SE::VANISH)));
  };
  return Routine2::Serial(Routine2::Lazy(beams), Routine2::Wait(DAMAGE_DISPLAY_HIDE_DELAY), Routine2::Lazy(vanish),
                          Routine2::Wait(1));
}

Routine2Ptr DamageVanishing(const SkillList& skills, const std::shared_ptr<ATKDisplay>& attack) {
  // Tested here because the call below would drop the null and still send out beams with nothing
  // to hit.
  if (!attack) return Routine2::Empty();
  return Routine2::Parallel(DamageVanishing(skills, Targets{attack}),
                            Routine2::Then(DAMAGE_DISPLAY_HIDE_DELAY, Routine2::Func(PenetrateEffect::Destroy)));
}

Routine2Ptr DamageVanishingExplodingEffect(const std::shared_ptr<DisplayObject>& target, VanishType type) {
  if (!target) return Routine2::Empty();
  // The enumerator's name is also the name of the effect to load, so renaming one changes what is
  // looked up. The target is held until the effect has been placed.
  return BattleParticleUtils::LoadOnce(std::string(EnumName(type)), 2,
                                       [target](SceneObject& explosion) { PutOnNumber(explosion, *target); });
}

}  // namespace game::DamageVanishingDisplay

/*
 * Runs the small timed effects of a battle: particles kept to a shared clock, objects that go away
 * after a while, things that turn, and things placed by the camera. The behaviours do not call
 * each other; what they share is the clock in GameTime and, from CameraWork, the camera and
 * whether it is high. Work that spans several frames is a routine started from OnEnable or
 * OnStart, and the rest sets its pose or material anew in the update hooks. A missing animator,
 * particle system or icon is passed over without an error.
 */
#include "game/stage/sequence/effect_components.h"

#include <cmath>

#include "engine/canvas/animator.h"
#include "engine/display/display_object.h"
#include "engine/draw/renderers.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/camera_work.h"

namespace game {
namespace {

// A cycle of zero or less gives 0, which keeps std::fmod from returning NaN.
float RealTimeWithin(float cycle) {
  return cycle > 0 ? static_cast<float>(std::fmod(GameTime().RealtimeSinceStartup(), cycle)) : 0;
}

void Trigger(const Component& component, std::string_view trigger) {
  if (Animator* animator = component.Object().GetComponent<Animator>()) animator->SetTrigger(trigger);
}

}  // namespace

// --- particles in step

void ParticleSynchronizer::CopyFrom(const ParticleSynchronizer& original, const Copies& copies) {
  Cycletime = original.Cycletime;
  UseGlobalTimeline = original.UseGlobalTimeline;
  TargetParticle = copies(original.TargetParticle);
}

void ParticleSynchronizer::OnEnable() {
  StartRoutine(ContinuesSyncPlayParticles());
}

std::vector<ParticleSystem*> ParticleSynchronizer::Systems() const {
  if (TargetParticle) return {TargetParticle.Get()};
  return Object().GetComponentsInChildren<ParticleSystem>();
}

Steps ParticleSynchronizer::ContinuesSyncPlayParticles() {
  co_yield END_OF_FRAME;
  const float offset = UseGlobalTimeline ? RealTimeWithin(static_cast<float>(Cycletime)) : 0;
  // Without a TargetParticle, Systems() already lists the systems of the children one by one, so
  // the children are included only for a single target.
  for (ParticleSystem* system : Systems()) PlayParticle(offset, bool(TargetParticle), *system);
  while (UseGlobalTimeline) {
    // The counter is lowered after the frame has passed, so 0 and 1 both mean a wait of one frame.
    // That is how Resync() cuts a long wait short: it sets 0, and the next decrement ends the
    // loop.
    do co_yield NEXT_FRAME;
    while (--waitFrames_ > 0);
    co_yield END_OF_FRAME;
    // Once in step, the next check is at least 241 frames away, and the random part spreads the
    // checks of several objects. Out of step, it checks again after one frame, because the
    // corrected speed must be taken back in time.
    waitFrames_ = Synchronize() ? 241 + MathUtils::RandomNumber(0, 14) : 1;
  }
}

bool ParticleSynchronizer::Synchronize() {
  constexpr float THRESHOLD = 0.004f, CATCHING_UP = 4;
  const float now = RealTimeWithin(static_cast<float>(Cycletime));
  bool areInStep = true;
  for (ParticleSystem* system : Systems()) {
    if (!system->Object().ActiveInHierarchy() || system->duration <= 0) continue;
    // std::remainder takes the shorter way round the loop, so the result lies between -0.5 and 0.5
    // of a loop. With a duration of 2, a system at 0.1 and a clock at 1.9 give -1.8, which becomes
    // 0.2, so it is 0.1 of a loop ahead.
    const float ahead = std::remainder(system->Time() - now, system->duration) / system->duration;
    const bool isInStep = std::abs(ahead) <= THRESHOLD;
    // A system 0.1 of a loop ahead runs at 0.6, one as far behind at 1.4. From a quarter of a loop
    // ahead it stands still, since the speed may not become negative.
    system->speed = isInStep ? 1 : std::max(0.0f, 1 - CATCHING_UP * ahead);
    areInStep = areInStep && isInStep;
  }
  return areInStep;
}

Routine2Ptr ParticleSynchronizer::WaitParticleCycle() {
  // The rest of the second is measured inside the lambda, not when the routine is built. At 12.3
  // seconds it waits 0.7; exactly on a second it waits a whole one.
  return Routine2::Lazy([] { return Routine2::Wait(1 - RealTimeWithin(1)); });
}

void ParticleSynchronizer::PlayParticle(float offset, bool withChildren, ParticleSystem& system) {
  system.Stop(withChildren);
  system.Clear(withChildren);
  system.Simulate(offset, withChildren, true);
  system.Play(withChildren);
}

void Move::CopyFrom(const Move& original, const Copies&) {
  begin = original.begin;
  end = original.end;
  Delay = original.Delay;
  Duration = original.Duration;
}

Steps Move::Run() {
  const Handle<ParticleSystem> particle = Object().GetComponent<ParticleSystem>();
  if (!particle) co_return;
  particle->SetEnabled(false);
  co_yield WaitForSeconds(Delay);
  // The particle system may have gone during the delay, so the handle is tested again before use.
  if (!particle) co_return;
  particle->SetEnabled(true);
  particle->Clear();
  particle->Emit(1);
  particle->Play();
  for (float time = 0; time < Duration;) {
    time += GameTime().DeltaTime();
    // Time is added before the position is set and capped at Duration, so a long last frame cannot
    // overshoot: with Duration 1 and frames of 0.4 the shares are 0.4, 0.8 and 1. A Duration of 0
    // skips the loop and leaves the object at `begin`.
    GetTransform().SetLocalPosition(Lerp(begin, end, EaseType::easeInOutExpo(0, 1, std::min(1.0f, time / Duration))));
    co_yield NEXT_FRAME;
  }
}

void BarrierAnim::OnLateUpdate() {
  if (ParticleSystem* system = Object().GetComponent<ParticleSystem>()) {
    // The offset passes 0 at 0.33 seconds and reaches 0.06 at 0.66.
    system->OwnMaterial().mainTextureOffset = {0, Lerp(-0.06f, 0.06f, system->Time() / 0.66f)};
  }
}

// --- lives and animators

void LifeTime::OnStart() {
  if (KillAfterStart > 0) SetTime(KillAfterStart);
}

void KillDeadlyPoison::OnStart() {
  const SceneObject* icon = Object().Find("Icon_PS_DEADLY");
  const ParticleSystem* clock = icon ? icon->GetComponent<ParticleSystem>() : nullptr;
  CallLater(clock ? std::fmod(clock->Time(), 2.0f) : 0,
            [key = UqId] { BoardEffects::Instance().RemoveBoardEffect(key); });
}

void AnimatorEventListener::OnAnimatorEvent(const std::string& message) {
  if (message == "OnMarker") OnMarker();
}

void AnimatorEventListener::OnMarker() {
  // Calls a copy, so that the callback may call Listen() or Reset() without destroying the
  // function that is still running.
  if (const std::function<void()> callback = callback_) callback();
}

void AnimatorBoolSwitch::SetFirewallEffectState(bool zoomIn) {
  if (Animator* animator = Object().GetComponentInChildren<Animator>(true)) animator->SetBool("isZoomIn", zoomIn);
}

void SMN_RotationController::OnStart() {
  if (CameraWork::IsHigh()) Trigger(*this, "fxOff");
}

void SMN_RotationController::OnUpdate() {
  if (!CameraWork::IsHigh()) return;
  Trigger(*this, "startRotate");
  // Switching itself off makes sure the trigger is sent once and not in each later frame.
  SetEnabled(false);
}

void CRS_2DUI_Idle::OnEnable() {
  const float speed = static_cast<float>(MathUtils::RandomNumber(20, 200)) / 100;
  if (Animator* animator = Object().GetComponent<Animator>()) animator->SetFloat("SpeedMultiply", speed);
}

void ColorSync::Sync(DisplayObject* target) const {
  const auto channel = [](const Guide& guide) { return guide ? guide->alpha : 1.0f; };
  if (target) target->colorTransform = {channel(r_), channel(g_), channel(b_), channel(a_)};
}

// --- turning

void Spin::CopyFrom(const Spin& original, const Copies&) {
  kind = original.kind;
  Val = original.Val;
  rotX = original.rotX;
  duration = original.duration;
  length = original.length;
}

void Spin::OnUpdate() {
  sumTime_ += GameTime().DeltaTime();
  // A triangle wave: with duration 1 and length 3 it is 1.5 degrees at 0.25 seconds, 3 at 0.5, 1.5
  // again at 0.75 and 0 at 1.
  const float sway = duration > 0 ? std::abs(std::remainder(2 * sumTime_ / duration, 2.0f)) * length : 0;
  GetTransform().SetLocalEuler(kind == Kind::RotZ ? Vector3{0, 0, angle_}
                                                  : Vector3{kind == Kind::RotY ? rotX : sway, angle_, 0});
  // The step depends on the target frame rate, not on the time that passed: at a target of 30 and
  // Val 1 it is 2 degrees a frame. The lower limit of 1 guards against a target of zero or less.
  angle_ += 60 / static_cast<float>(std::max(1, GameTime().TargetFrameRate())) * Val;
}

void OrbitalRotation::OnUpdate() {
  GetTransform().Rotate({0, angularVelocity * GameTime().DeltaTime(), 0});
}

// --- what goes by the camera

void BillboardOnlyY::OnUpdate() {
  if (!CameraWork::Camera()) return;
  const Vector3 eye = CameraWork::Camera()->GetTransform().Position();
  // Looking at a point at its own height leaves only the turn about the vertical axis.
  GetTransform().LookAt({eye.x, GetTransform().Position().y, eye.z});
}

void TemplateSwitcher::CopyFrom(const TemplateSwitcher& original, const Copies& copies) {
  m_CameraZoomON = copies(original.m_CameraZoomON);
  m_CameraZoomOFF = copies(original.m_CameraZoomOFF);
}

void TemplateSwitcher::OnEnable() {
  if (m_CameraZoomON) m_CameraZoomON->SetActive(!CameraWork::IsHigh());
  if (m_CameraZoomOFF) m_CameraZoomOFF->SetActive(CameraWork::IsHigh());
}

void TransformOffsetRay::Attach() {
  constexpr float SECONDS = 2;
  isAttached_ = true;
  // The parent must be read before the object moves to the camera, or there would be no way back
  // for DSCL.
  const ObjectRef home = Object().Parent();
  Object().SetParent(&CameraWork::Camera()->Object());
  if (kind != Kind::DSCL) return Object().Destroy(SECONDS);
  CallLater(SECONDS, [this, home] { Object().SetParent(home.Get()); });
}

void TransformOffsetRay::OnUpdate() {
  if (!CameraWork::Camera()) return;
  if (!isAttached_) Attach();
  // A DSCL object that has gone home is no longer the camera's child, so its pose is left alone.
  // isAttached_ stays true, which keeps it from attaching again until it is next enabled.
  if (Object().Parent() != &CameraWork::Camera()->Object()) return;
  const bool isHigh = CameraWork::IsHigh();
  const float distance = kind == Kind::Plain ? 10 : kind == Kind::CRS ? (isHigh ? 19 : 8) : (isHigh ? 18 : 9.86f);
  GetTransform().SetLocalRotation({});
  GetTransform().SetLocalPosition({0, 0, distance});
  GetTransform().SetLocalScale(Vector3::One());
}

}  // namespace game

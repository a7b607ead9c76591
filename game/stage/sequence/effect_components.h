// Small behaviours that the templates of battle effects carry.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/run/component.h"
#include "engine/run/curve.h"
#include "game/base/waiting/routine2.h"

namespace engine {
class DisplayObject;
class ParticleSystem;
}  // namespace engine

namespace game {

// Keeps the particles on and below its object in step with all others of the same cycle.
class ParticleSynchronizer : public Component {
 public:
  static constexpr int CURSE_PARTICLE_CYCLE_TIME = 10;
  int Cycletime = 2;  // seconds
  bool UseGlobalTimeline = true;
  Handle<ParticleSystem> TargetParticle;  // none: all

  void Resync() { waitFrames_ = 0; }
  Steps ContinuesSyncPlayParticles();
  static Routine2Ptr WaitParticleCycle();  // until the next whole second of real time
  static void PlayParticle(float offset, bool withChildren, ParticleSystem& system);
  void CopyFrom(const ParticleSynchronizer& original, const Copies& copies);

 private:
  void OnEnable() override;
  void OnDisable() override { StopAllRoutines(); }
  std::vector<ParticleSystem*> Systems() const;
  bool Synchronize();  // whether all are in step

  int waitFrames_ = 0;
};

// Destroys its object.
class LifeTime : public Component {
 public:
  float KillAfterStart = 0;  // seconds; 0: only when it is told
  void SetTime(float seconds) { Object().Destroy(seconds); }
  void CopyFrom(const LifeTime& original, const Copies&) { KillAfterStart = original.KillAfterStart; }

 private:
  void OnStart() override;
};

// Passes on the event "OnMarker" of its object's animator.
class AnimatorEventListener : public Component, public AnimatorReceiver {
 public:
  void Listen(std::function<void()> callback) { callback_ = std::move(callback); }
  void Reset() { callback_ = nullptr; }
  void OnMarker();

 private:
  void OnAnimatorEvent(const std::string& message) override;
  std::function<void()> callback_;
};

class AnimatorBoolSwitch : public Component {
 public:
  void SetFirewallEffectState(bool zoomIn);
};

// Takes the mark of a deadly poison off the board, in step with its icon.
class KillDeadlyPoison : public Component {
 public:
  std::string UqId;

 private:
  void OnStart() override;
};

// Carries one particle from a place to another.
class Move : public Component {
 public:
  Vector3 begin, end;
  float Delay = 0, Duration = 1;
  void CopyFrom(const Move& original, const Copies&);

 private:
  void OnCreate() override { GetTransform().SetLocalPosition(begin); }
  void OnStart() override { StartRoutine(Run()); }
  Steps Run();
};

// Scrolls the picture of its particles up at the beginning of each of their loops.
class BarrierAnim : public Component {
 private:
  void OnLateUpdate() override;
};

// Turns by `Val` times 60 degrees a second, frame by frame.
class Spin : public Component {
 public:
  enum class Kind { RotY, RotZ, CNFStarRotation };
  Kind kind = Kind::RotZ;
  float Val = 1;
  float rotX = 270;                // RotY lies at this angle
  float duration = 1, length = 3;  // CNFStarRotation sways by that many degrees in that many seconds
  void CopyFrom(const Spin& original, const Copies&);

 private:
  void OnUpdate() override;
  float angle_ = 0, sumTime_ = 0;
};

class OrbitalRotation : public Component {
 public:
  float angularVelocity = 45;  // degrees a second
  void CopyFrom(const OrbitalRotation& original, const Copies&) { angularVelocity = original.angularVelocity; }

 private:
  void OnUpdate() override;
};

// Faces the battle's camera, and stays upright.
class BillboardOnlyY : public Component {
 private:
  void OnCreate() override { OnUpdate(); }
  void OnUpdate() override;
};

// Shows one of two objects, by where the camera is when the effect appears.
class TemplateSwitcher : public Component {
 public:
  ObjectRef m_CameraZoomON, m_CameraZoomOFF;
  void CopyFrom(const TemplateSwitcher& original, const Copies& copies);

 private:
  void OnEnable() override;
};

// Stands right before the camera for two seconds. Then it is destroyed, or goes back to where it was.
class TransformOffsetRay : public Component {
 public:
  enum class Kind { Plain, CRS, DSCL };
  Kind kind = Kind::Plain;
  void CopyFrom(const TransformOffsetRay& original, const Copies&) { kind = original.kind; }

 private:
  void OnEnable() override { isAttached_ = false; }
  void OnUpdate() override;
  void Attach();
  bool isAttached_ = false;
};

// Starts a summoning circle's turning once the camera is high.
class SMN_RotationController : public Component {
 private:
  void OnStart() override;
  void OnUpdate() override;
};

// Gives each curse mark a pace of its own.
class CRS_2DUI_Idle : public Component {
 private:
  void OnEnable() override;
};

// A colour whose four channels are animated as the alphas of four clips.
class ColorSync {
 public:
  using Guide = std::shared_ptr<DisplayObject>;  // none: full
  ColorSync(Guide r, Guide g, Guide b, Guide a)
      : r_(std::move(r)), g_(std::move(g)), b_(std::move(b)), a_(std::move(a)) {}
  void Sync(DisplayObject* target) const;

 private:
  Guide r_, g_, b_, a_;
};

}  // namespace game

// The figure that stands up from a disc when its card acts: it fades in and out, shoots, and joins combos. Pooled.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/stage/sequence/camera_layout.h"

namespace game {

class FireBall;

enum class SubstanceMode : int { WITHOUT_CAMERAZOOM = 0, CAMERAZOOM = 1 };

class GameChara : public Component, public ILayoutElement {
 public:
  void Reset();
  void ReturnToPool();
  void StopAnim();
  void ResetShader();

  Routine2Ptr SetTex(std::string assetID);
  Routine2Ptr SetTex(std::shared_ptr<Material> material);
  void SetTransparent(float opacity);
  void ValidateRotation(SubstanceMode mode);  // it faces the camera: from now on, or as that stands now

  Routine2Ptr Show();
  Routine2Ptr Hide(bool disableAfterHidding);  // else it stays switched on while it has fireballs
  Routine2Ptr ShowParticles();                 // nothing after it waits for it

  void PrepareShoot(int shootAmount);
  void ShowFireBall(int index, bool withAnim);
  Routine2Ptr Shoot(int index, const Vector3& dest, bool withStar, bool isSecret);
  void ActiveOnlyFireBall();
  void Revert_ActiveOnlyFireBall();

  // The line of a combo; it goes by itself, or when the routine of Destroy_Lines runs.
  Routine2Ptr Line(SceneObject& dest, const Vector3& loc, const Quaternion& rot, float length, bool isPlayersTurn);
  static Routine2Ptr Destroy_Lines();  // of those made until now

  SceneObject& Plane() const { return *Object().Find("Plane"); }
  ParticleSystem& Particle() const;
  std::vector<Vertex> Vertices3DTo2D() const override;

 private:
  void OnCreate() override;
  void OnLateUpdate() override;
  Material& Picture() const;
  void SetPicture(std::shared_ptr<Texture> picture);
  void Fade(float progress, float opacity);
  FireBall* FireBallAt(int index) const;
  void ReturnFireBalls();

  Routine2Ptr anim_;
  std::vector<Handle<FireBall>> fireballs_;
  bool followsCamera_ = false;
  int resets_ = 0;  // tells a picture that was ordered for an earlier card
};

}  // namespace game

// Small things that stand on the board or fly over it: wedges, fireballs, and the marks of spiritual power.
#pragma once

#include "game/definitions/battles/sides.h"
#include "game/stage/hud/hud_view.h"

namespace game {

// Its template has the slots: the wedge, its light, its shadow.
class WedgeDisplay : public HudView {
 public:
  static void PlayGenerateSound();
  static void PlayConsumeSound();

  void Initialize(SceneObject& target);
  void Recovery(SceneObject& target, Region region);  // standing, at once
  void SwitchColor(Region region);
  Routine2Ptr Show(Region region);
  Routine2Ptr Hide();
  void Generate() { Play("Wedge_generate", 0); }
  void Consume() { Play("Wedge_consume", 0); }
  void OnCameraZoom() { Play("Wedge_idle_on", 1); }
  void OnCameraRevert() { Play("Wedge_idle_off", 1); }

  // Also true once its animation can no longer tell.
  bool IsShowFinished() const { return isShowFinished_ || HasGivenUp(); }
  bool IsConsumeFinished() const { return isConsumeFinished_ || HasGivenUp(); }

 private:
  void Play(std::string_view clip, int layer);
  bool HasGivenUp() const;

  bool isListening_ = false;
  bool isShowFinished_ = false, isConsumeFinished_ = false;
  std::optional<double> playingSince_;
};

// The light that lies on the board while any wedge stands. Lights only dim (camera.h), so it is a glow of the scene.
class WedgeLight : public Component {
 public:
  static WedgeLight* Instance();
  ObjectRef light;
  void LightOn() {
    if (light) light->SetActive(true);
  }
  void LightOff() {
    if (light) light->SetActive(false);
  }

 private:
  void OnCreate() override;
};

// On a pooled object with particles. It rests above a figure until it is shot, and then goes back to its pool.
class FireBall : public Component {
 public:
  static constexpr float MAX_SIZE = 15, MIN_SIZE = 3;

  void Show(bool withAnimation);
  Routine2Ptr Shoot(const Vector3& dest, bool withStar);

 private:
  void SetSize(float size);
  void Fly(float t, const Vector3& begin, const Vector3& end);
  void Land(const Vector3& dest, bool withStar, const ObjectRef& trail);
};

// Carries the power of a flipped piece to its side's soul counter, and goes back to its pool.
class SpiritualPowerBoardEffectView : public Component {
 public:
  void Show(Region turnRegion, bool isPlayersTurn, int flipPower);
};

// Lets a cell shimmer while it is enabled.
class TribeCellBlink : public Component {
 public:
  float speed = 0.05f;  // for each frame
  float minShiness = 0, maxShiness = 0.05f;
  void Reset();

 private:
  void OnCreate() override { Reset(); }
  void OnUpdate() override;
  void Shine(float shininess);
  float t_ = 0;
};

}  // namespace game

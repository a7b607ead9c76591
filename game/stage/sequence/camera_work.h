// The rig that carries the battle's camera: its resting pose, and the moves of a placement.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "engine/draw/camera.h"
#include "game/base/waiting/routine2.h"

namespace game {

struct ILayoutElement;

enum class CameraZoomType { UNKNOWN, ZOOM_IN, COMBO, ZOOM_OUT };
enum class TestPlanesResults { Inside, Intersect, Outside };

// Without a rig the moves are empty routines.
class CameraWork : public Component {
 public:
  static constexpr float INIT_FOV = 15.6f, ZOOM_FOV = 26.2f, ZOOM_IN_TIME = 0.7f, COMBO_TIME = 0.6f;
  static constexpr Vector3 INIT_CAMERA_LOC{-48.4f, 123.3f, 48.4f}, INIT_LOOKAT{-1.3f, 0, 1.3f};
  static constexpr Vector3 ZOOM_CAMERA_LOC{-50, 1, 50};

  static CameraWork& CreateRig(SceneObject* parent);  // with its camera "BattleMainCam", at rest
  static CameraWork* Instance();
  static engine::Camera* Camera();
  static const Vector3& CAMERA_INTER_LOCATION();  // where the camera rests in the rig
  static bool IsHigh();                           // at rest, or on the upper part of its way

  // The camera counts as zoomed from when the first of these is built until Revert is built.
  static Routine2Ptr ZoomToFigure(const Vector3& targetCellLoc);
  static Routine2Ptr Zoom_For_NoSkill();
  static Routine2Ptr Combo(const Vector3& primary, const Vector3& secondary);
  static Routine2Ptr Revert();
  static bool IsZoom();
  static void ExpectRevert();           // it counts as zoomed, for a combo that is built only when it is played
  static CameraZoomType CurrentMove();  // for those who are told of its steps; UNKNOWN between moves

  static void Reset();                           // the resting pose, at once
  static void AdjustFrame(const WorldBox& box);  // steps back until most of the box is seen
  static TestPlanesResults TestPlanesAABBInternalFast(std::span<const Plane> planes, const WorldBox& box);

  static void RegisterLayoutObj(ILayoutElement& element);
  static void UnRegisterLayoutObj(const ILayoutElement& element);
  [[nodiscard]] static Subscription OnMoveCamera(std::function<void()> callback);
  static void BroadcastOnMoveCameraEvent();

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
};

// On the camera's object: eases to a field of view, then creeps forward while the target keeps its size.
class DollyZoom : public Component {
 public:
  Vector3 Target;
  void Exec(float fov, float delay, float speed);

 private:
  void OnUpdate() override;

  enum class DollyStatus { READY, FOV_CHANGE, DOLLY_ZOOM } status_ = DollyStatus::READY;
  float fov_ = 0, speed_ = 0, initHeightAtDist_ = 0;
};

}  // namespace game

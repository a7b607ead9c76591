// Flat things that float, and that stay where a thing of the scene is seen.
#pragma once

#include <memory>
#include <optional>

#include "engine/draw/camera.h"
#include "game/ui/widgets/motion/repulsion_motion.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

// What rests somewhere and moves about that place.
struct IFloating2D {
  virtual ~IFloating2D() = default;
  virtual Vector2 Location() const = 0;
  virtual void SetLocation(Vector2 location) = 0;
};

// Bobs up and down, pushed back into its range where it would leave that.
class FloatingObject2D : public Display, public IFloating2D {
 public:
  explicit FloatingObject2D(std::optional<Rectangle> range = std::nullopt);  // of the stage
  ~FloatingObject2D() override;

  void SetRange(std::optional<Rectangle> range);  // and forgets how far it was pushed
  void StartFloating();
  void StopFloating();
  void SetWaveHeight(float height);  // 15 at first
  void SetSpeed(float radiansPerFrame);
  Vector2 Location() const override;
  void SetLocation(Vector2 location) override;
  void Destroy() override;

 private:
  class Floating2D;
  Handle<Floating2D> behaviour_;
};

// The camera above the vector stage, for particles; it draws layer 16.
class OverlayParticlesCamera : public Component {
 public:
  static constexpr int LAYER = 16;
  static Camera* OVLParticleCam();  // null while there is none

  static void SetGoLocation(SceneObject& object, Vector2 screenLoc);  // pixels, y down
  static SceneObject& AddSceneObject(SceneObject& object, Vector2 screenLoc);
  static SceneObject& AddSceneObject(SceneObject& object, DisplayObject& target);  // follows it
  static Steps Enabled(bool enabled);

 private:
  void OnCreate() override;
};

// Keeps a thing of the scene where a display object is seen.
class SyncLocation3D : public Component {
 public:
  Handle<DisplayObject> Target;
  Vector2 Offset;

 private:
  void OnEnable() override;
  void OnUpdate() override;
  std::optional<Vector2> shownAt_;
};

// Keeps a display object where this component's object is seen.
class SyncLocation2D : public Component {
 public:
  Handle<DisplayObject> Display;
  Vector2 Offset;
  std::unique_ptr<RepulsionMotion> Repulsion;  // gives the offset, where there is one
  Handle<Camera> Cam;                          // none: the main one

 private:
  void OnEnable() override { Sync(); }
  void OnUpdate() override;
  void Sync();
};

}  // namespace game

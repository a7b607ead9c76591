// What the animations of a power-up and of an evolution share. Times are seconds.
#pragma once

#include "engine/display/stage.h"
#include "engine/draw/camera.h"
#include "game/ui/thumbnails/character_display.h"

namespace game {

class MetaCardModel;

// From behind: a stage, particles, the stage of the view itself, and particles again.
struct GrowthLayers {
  Stage& back2D;
  const Camera& back3D;
  const Camera& front3D;

  int BackLayer() const { return back3D.Object().layer; }
  int FrontLayer() const { return front3D.Object().layer; }
};

// A row of scenes, each of which a tap ends. Whoever runs its steps stops them before he destroys it.
class GrowthShow : public AbstractCharacterDisplay {
 public:
  virtual Steps Play() = 0;

 protected:
  using Pose = std::function<void(float elapsed)>;

  explicit GrowthShow(const GrowthLayers& layers);

  void BeginScene() { isSkipped_ = false; }
  bool IsSkipped() const { return isSkipped_; }
  Steps Unskipped(float time, Pose pose = nullptr);  // ends early at a tap
  static float Share(float elapsed, float begin, float time) {
    return std::clamp((elapsed - begin) / time, 0.0f, 1.0f);
  }
  // In the middle, at a share of the stage's height.
  std::shared_ptr<MovieClip> AddCaption(std::shared_ptr<MovieClip> caption, float height);

  const GrowthLayers layers_;

 private:
  bool isSkipped_ = false;
};

// A thumbnail around its origin, with particles that follow it.
class FlyingThumbnail : public AppDisplayObjectContainer {
 public:
  FlyingThumbnail(std::shared_ptr<AppDisplayObjectContainer> thumbnail, float scale);
  static std::shared_ptr<AppDisplayObjectContainer> PieceOf(std::shared_ptr<MetaCardModel> card);

  void Orbit(Vector2 centre, float radius, float degrees, float scale);
  // The first call makes them.
  void DragParticles(const Camera& camera, const std::function<SceneObject*(const Vector3&)>& create);
  void Destroy() override;

 private:
  std::shared_ptr<AppDisplayObjectContainer> thumbnail_;
  ObjectRef particles_;
};

}  // namespace game

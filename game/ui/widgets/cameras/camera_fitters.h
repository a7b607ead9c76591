// Cameras that show the world in a part of a canvas, whatever the screen's shape.
#pragma once

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderers.h"
#include "game/base/names.h"

namespace game {

// On a camera in perspective: that much of the world fills the height of the area.
class CameraFieldOfViewFitter : public Component {
 public:
  Handle<Camera> canvasCamera;
  Handle<CanvasRect> canvasRect;
  float worldUnit = 0;
  void CopyFrom(const CameraFieldOfViewFitter& original, const Copies& copies);

 private:
  void OnStart() override;
  void Fit() const;
};

// Keeps what the camera sees from left to right on screens that are narrower than the one it was made for.
class CameraFieldOfViewFitterWithRatio : public Component {
 public:
  float referenceAspectRatio = 0;  // width by height
  void CopyFrom(const CameraFieldOfViewFitterWithRatio& original, const Copies& copies);

 private:
  void OnCreate() override;
  void OnStart() override;
  void Fit() const;
  float startFieldOfView_ = 60;
};

// On an orthographic camera: the first two corners of the mesh stand as far apart as the area is high.
class CameraOrthographicSizeFitter : public Component {
 public:
  Handle<CanvasRect> canvasRect;
  Handle<MeshRenderer> worldMesh;
  void CopyFrom(const CameraOrthographicSizeFitter& original, const Copies& copies);

 private:
  void OnStart() override;
};

}  // namespace game

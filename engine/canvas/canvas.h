// Canvases: trees of rectangles with pictures and texts, fitted to the screen. Later siblings lie above earlier ones.
//
//   Canvas& canvas = AddCanvas(14);  // with a camera of that depth
//   CanvasRect& panel = AddRect(canvas.Object(), "Panel", {600, 400});
//   panel.Object().AddComponent<CanvasImage>().color = Color::FromHex(0x3D2E27);
#pragma once

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/camera.h"

namespace engine {

class CanvasElement;

class Canvas : public Renderer {
 public:
  static constexpr float REFERENCE_WIDTH = 1024, REFERENCE_HEIGHT = 1536;

  // The canvas fits this camera's picture and is seen by it alone. A canvas inside another one has none of its own.
  Handle<Camera> camera;
  float match = 0;  // which side of the reference size is kept: 0 the width, 1 the height, or something between
  // Inside another canvas: sorted on its own instead of being drawn where it stands in the tree.
  bool overridesSorting = false;
  // Above 0, and inside no other: it stands in the world where its object is, always upright before the camera, and a
  // unit of it is that long. Only its object's own scale counts, and it takes no pointer.
  float billboardUnit = 0;

  // Fits the canvas to its camera, lays out its groups and puts everything into its place. Done before it is drawn.
  void UpdateNow();

  // The topmost element there that takes pointers; null without.
  CanvasElement* Hit(Vector2 screen);

  void Draw(const View& view) override;
  bool IsSeenBy(const Camera& seenBy) const override;
  float DistanceFrom(const Ray& sight) const override;
  void CopyFrom(const Canvas& original, const Copies& copies);

 private:
  Canvas* Outer() const;  // null: this is the outermost
  Camera* SeenBy() const;
  bool IsBillboard() const { return billboardUnit > 0 && !Outer(); }
  void FitToCamera();
};

// In the order in which the camera draws them, the lowest first.
std::vector<Canvas*> CanvasesSeenBy(const Camera& camera);

// A canvas with an orthographic camera of its own.
Canvas& AddCanvas(float cameraDepth, std::string name = "Canvas");

// Fades everything on and below its object.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  void CopyFrom(const CanvasGroup& original, const Copies&) { alpha = original.alpha; }
};

// Cuts off what lies below its object and outside its rectangle. It cuts along the screen's axes.
class CanvasClip : public Component {};

}  // namespace engine

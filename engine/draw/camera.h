// Cameras and what they see. Cameras draw by depth, the lowest first; each draws its renderers by sorting layer, then
// sorting order, then from far to near (draw_order.h has the orders).
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/material.h"
#include "engine/draw/painter.h"
#include "engine/run/component.h"
#include "engine/run/signal.h"

namespace engine {

struct Ray {
  Vector3 origin, direction;  // of length 1
};

// Points p with Dot(normal, p) + distance >= 0 lie inside.
struct Plane {
  Vector3 normal;
  float distance = 0;
};

// A box along the world's axes.
struct WorldBox {
  Vector3 low, high;

  Vector3 Center() const { return (low + high) / 2; }
  Vector3 Size() const { return high - low; }
  void Include(const Vector3& point);
};

class Camera : public Component {
 public:
  Camera();
  ~Camera() override;

  float depth = 0;
  uint32_t cullingMask = 0xFFFFFFFF;  // a bit for each layer it sees
  bool isOrthographic = false;
  float fieldOfView = 60;      // vertical, in degrees
  float orthographicSize = 5;  // half the height of what it sees
  float nearClip = 0.3f, farClip = 1000;
  Rectangle viewport{0, 0, 1, 1};  // shares of the picture, counted from its lower left corner
  bool clearsColor = false;
  Color backgroundColor{0, 0, 0, 0};
  std::shared_ptr<RenderTexture> targetTexture;  // none: the screen

  void CopyFrom(const Camera& original, const Copies& copies);

  // Draws at once into its target texture, enabled or not. Without one nothing happens until the screen is drawn.
  void Render();

  // Screen points are pixels from the lower left corner; z is the distance in front of the camera.
  Vector3 WorldToScreen(const Vector3& world) const;
  Vector3 ScreenToWorld(const Vector3& screen) const;
  Vector3 WorldToViewport(const Vector3& world) const;  // the same in shares of the viewport
  Vector3 ViewportToWorld(const Vector3& share) const;
  Ray ScreenRay(Vector2 screen) const;
  std::vector<Plane> FrustumPlanes() const;  // left, right, down, up, near, far
  int PixelWidth() const;
  int PixelHeight() const;

  // The first active one tagged "MainCamera"; null without.
  static Camera* Main();
  // All active ones, by depth.
  static std::vector<Camera*> All();

 private:
  friend class View;
  friend void DrawCameras(Painter& screen);
  // Where a point of the world comes to lie on a picture.
  struct Lens {
    Affine toCamera;
    float scale = 1;                 // pixels for one unit, at distance 1 unless orthographic
    float centerX = 0, centerY = 0;  // pixels from the upper left corner
    bool isOrthographic = false;
    float near = 0;
    Vector2 Project(const Vector3& seen) const;  // from the camera's space
  };
  Lens MakeLens(float width, float height) const;
  void DrawInto(Painter& painter);
};

// Draws every active camera: those with a target texture into it, the others onto the screen.
void DrawCameras(Painter& screen);

// What a renderer draws with: one camera's view of the world onto one picture.
class View {
 public:
  const Camera& camera;
  Painter& painter;
  const bool wantsMeshes;  // who reads the texts wants none

  // From the camera's view onto the picture's pixels, y down; false for a point behind the camera.
  bool ToPixel(const Vector3& world, Vector2& pixel) const;
  // How many pixels one unit takes at that place.
  float PixelsPerUnit(const Vector3& world) const;

  struct Corner {
    Vector3 position;
    Vector2 uv;  // shares of the texture from its lower left corner
    Color color;
  };
  // Cut off where it reaches behind the camera; pictures are foreshortened rightly. Triangles show the side from which
  // their corners run clockwise, and the other one only when asked to.
  void DrawTriangles(const Affine& localToWorld, std::span<const Corner> corners, std::span<const uint16_t> triangles,
                     const Texture* texture, const Color& tint, Blend blend, bool showsBothSides = true) const;
  // What a flat thing's own matrix becomes on the picture, where its plane is seen upright or turned but not in
  // perspective: for text and display lists in orthographic views.
  Matrix FlatMatrix(const Affine& localToWorld) const;

 private:
  friend class Camera;
  View(const Camera& seenBy, Painter& onto, const Camera::Lens& lens);
  const Camera::Lens lens_;
};

// Anything that cameras draw.
class Renderer : public Component {
 public:
  Renderer();
  ~Renderer() override;

  // "Default", then "Chara", "UI" and "UIFX"; unknown names count as the first.
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  bool facesCamera = false;  // of its turn only that about its own z axis is kept

  // Shared by all who were given it; changes show on each of them.
  const std::shared_ptr<Material>& SharedMaterial() const { return material_; }
  void SetSharedMaterial(std::shared_ptr<Material> material);
  // This renderer's own: a copy is made at the first call.
  Material& OwnMaterial();

  virtual void Draw(const View& view) = 0;
  virtual bool IsSeenBy(const Camera& camera) const;  // by its object's layer
  // What decides about the order among equals: usually how far along the camera's sight the object's origin lies.
  virtual float DistanceFrom(const Ray& sight) const;
  virtual WorldBox Bounds() const;  // of meshes and sprites; of all others, their object's origin

 protected:
  void CopyFrom(const Renderer& original);
  // The tints of its material and of the groups above it, darkened where the lights of its layer are dimmed.
  Color Tint() const;
  Affine PlaceIn(const View& view) const;  // from its own space to the world

 private:
  std::shared_ptr<Material> material_;
  bool ownsMaterial_ = false;
};

// The renderers on and below its object are drawn one after the other, where a single one of this layer and order would
// be. Of groups within groups the outermost counts.
class SortingGroup : public Component {
 public:
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  void CopyFrom(const SortingGroup& original, const Copies& copies);
};

// Tints and fades the renderers on and below its object.
class TintGroup : public Component {
 public:
  Color color;
  void CopyFrom(const TintGroup& original, const Copies&) { color = original.color; }
};

// In the order in which the camera draws them, the lowest first.
std::vector<Renderer*> RenderersSeenBy(const Camera& camera, bool (*isWanted)(Renderer&) = nullptr);

// Lights only dim: what lies on layers 0 to 6 is drawn as bright as the strongest light there is against its first
// intensity. Everything else stays bright.
class Light : public Component {
 public:
  enum class Kind : uint8_t { DIRECTIONAL, SPOT, POINT };

  Light();
  ~Light() override;
  Kind kind = Kind::DIRECTIONAL;
  Color color;
  float range = 10, spotAngle = 30;
  uint32_t cullingMask = 0xFFFFFFFF;
  float Intensity() const { return intensity_; }
  void SetIntensity(float intensity);
  void CopyFrom(const Light& original, const Copies& copies);

  static float BrightnessOf(int layer);

 private:
  float intensity_ = 1, brightest_ = 0;  // none was set yet
};

}  // namespace engine

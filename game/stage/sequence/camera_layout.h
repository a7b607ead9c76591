// Moves the battle's camera back while a figure reaches into the band at the top of the screen.
#pragma once

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/renderers.h"
#include "game/base/names.h"

namespace game {

// Ends its registration with itself.
struct ILayoutElement {
  virtual ~ILayoutElement();
  bool ReqLayout = false;  // it wants to be seen in full
  struct Vertex {
    Vector3 world;
    Vector2 screen;  // pixels, y down
  };
  virtual std::vector<Vertex> Vertices3DTo2D() const = 0;
};

// For any object with a mesh.
class LayoutElementWrapper : public ILayoutElement {
 public:
  explicit LayoutElementWrapper(SceneObject& sceneObject);
  std::vector<Vertex> Vertices3DTo2D() const override;

 private:
  ObjectRef sceneObject_;
  std::shared_ptr<const Mesh> mesh_;
};

class CameraLayout : public Component {
 public:
  void Register(ILayoutElement& element) { targets_.push_back(&element); }
  void UnRegister(const ILayoutElement& element) { std::erase(targets_, &element); }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  std::optional<ILayoutElement::Vertex> FindInBand() const;

  std::vector<ILayoutElement*> targets_;
  float bandEdge_ = 220;  // pixels from the top, on a screen of the design's width
  Vector3 velocity_;
  float change_ = 0;  // of a vertex's height on the screen for one unit of the camera's way
};

}  // namespace game

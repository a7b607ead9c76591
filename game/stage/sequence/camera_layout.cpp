/*
 * Keeps figures that ask for it out of the top band of the screen. Elements are registered through
 * CameraWork; each frame CameraLayout looks for one of their vertices in the band and pushes the
 * camera along its local z, or lets it drift back to rest once none asks any more.
 */
#include "game/stage/sequence/camera_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/window.h"
#include "engine/run/loop_state.h"
#include "game/base/view/camera_points.h"
#include "game/base/view/layout_utils.h"
#include "game/stage/sequence/camera_work.h"

namespace game {

ILayoutElement::~ILayoutElement() {
  // The registration lives in the loop's state, so without a loop there is nothing to leave.
  if (CurrentLoop()) CameraWork::UnRegisterLayoutObj(*this);
}

LayoutElementWrapper::LayoutElementWrapper(SceneObject& sceneObject) : sceneObject_(&sceneObject) {
  if (const auto* renderer = sceneObject.GetComponent<MeshRenderer>()) mesh_ = renderer->SharedMesh();
}

std::vector<ILayoutElement::Vertex> LayoutElementWrapper::Vertices3DTo2D() const {
  std::vector<Vertex> seen;
  // Without an object or a mesh there are no vertices, and such an element never moves the camera.
  if (!sceneObject_ || !mesh_) return seen;
  const Camera* camera = Camera::Main();
  for (const Vector3& vertex : mesh_->vertices) {
    const Vector3 world = sceneObject_->transform.ToWorld(vertex);
    seen.push_back({world, EngineUtils::WorldToScreen(world, camera)});
  }
  return seen;
}

void CameraLayout::OnCreate() {
  // On a screen twice as wide as the design the band is 440 pixels high.
  bandEdge_ *= static_cast<float>(GameScreen().Width()) / LayoutUtils::PSD_W;
}

std::optional<ILayoutElement::Vertex> CameraLayout::FindInBand() const {
  for (const ILayoutElement* target : targets_) {
    if (!target->ReqLayout) continue;
    for (const ILayoutElement::Vertex& vertex : target->Vertices3DTo2D()) {
      // The first vertex found is enough, even if another reaches higher.
      if (vertex.screen.y < bandEdge_) return vertex;
    }
  }
  return std::nullopt;
}

// A damped movement: each frame adds the way that is missing and keeps 70 % of the whole.
void CameraLayout::OnUpdate() {
  engine::Camera* camera = CameraWork::Camera();
  if (targets_.empty() || !camera || !camera->IsEnabled()) return;
  Transform& transform = camera->Object().transform;
  const Vector3 place = transform.LocalPosition();
  const Vector3& rest = CameraWork::CAMERA_INTER_LOCATION();
  if (const auto vertex = FindInBand()) {
    const Vector3 difference = velocity_ - rest;
    if (std::abs(difference.x) + std::abs(difference.y) + std::abs(difference.z) < 0.00001f) {
      // Tries one unit to see what it changes.
      transform.SetLocalPosition(place + Vector3{0, 0, 1});
      CameraWork::BroadcastOnMoveCameraEvent();
      change_ = EngineUtils::WorldToScreen(vertex->world, camera).y - vertex->screen.y;
    }
    if (change_ == 0) return;
    // Missing pixels divided by pixels per unit: an edge at 220, a vertex at 180 and a change of 8
    // give 5 units.
    const float way = (bandEdge_ - vertex->screen.y) / change_;
    if (std::isfinite(way)) velocity_.z += way;
  } else if (std::none_of(targets_.begin(), targets_.end(), [](const auto* target) { return target->ReqLayout; })) {
    // While an element still asks but none is in the band, this pull is left out, so the camera
    // does not swing back into the same conflict.
    velocity_ = velocity_ + (rest - place) * 0.1f;
  }
  velocity_ = velocity_ * 0.7f;
  transform.SetLocalPosition(place + velocity_);
  CameraWork::BroadcastOnMoveCameraEvent();
}

}  // namespace game

/*
 * Moves the battle's camera through a rig whose parent carries the pose and whose child, the eye,
 * carries the lens and a local offset. All calls share one Rig in the loop's state. A move is a
 * routine that animates the pose and raises `moved` every frame, and a newer move or a Reset stops
 * the one before it. AdjustFrame finds the resting offset of the eye, which Reset, Revert and the
 * dolly zoom then return to. Zooms and combos also put a DollyZoom on the eye, which Revert takes
 * off again.
 */
#include "game/stage/sequence/camera_work.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/log.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/numbers/motion.h"
#include "game/stage/sequence/camera_layout.h"

namespace game {
namespace {

constexpr float RADIANS = std::numbers::pi_v<float> / 180;

struct Rig {
  Handle<CameraWork> work;
  Handle<Camera> camera;
  Handle<CameraLayout> layout;
  Handle<DollyZoom> dolly;
  Vector3 lookAt = CameraWork::INIT_LOOKAT, interLocation;
  bool isZoom = false;
  int moves = 0;  // a later one takes the camera from an earlier one
  CameraZoomType move = CameraZoomType::UNKNOWN;
  Signal moved;
};

Rig& SharedRig() {
  return LoopState<Rig>();
}

bool HasRig() {
  return SharedRig().work && SharedRig().camera;
}

// Moves the parent, not the eye, whose local offset stays as it is. The point looked at is stored
// because the next move starts from it.
void Pose(const Vector3& position, const Vector3& lookAt) {
  Transform& transform = SharedRig().work->GetTransform();
  transform.SetPosition(position);
  transform.SetRotation(Quaternion::Look(lookAt - position));
  SharedRig().lookAt = lookAt;
}

// Without `from` the move starts where the rig stands. With `fov` it also brings the lens and the
// eye's offset back to rest; without it both are left to the dolly zoom.
struct CameraMove {
  CameraZoomType type;
  Vector3 to, lookAt;
  std::optional<Vector3> from;
  std::optional<float> fov;
};

Steps UpdateTo(CameraMove move) {
  if (!HasRig()) co_return;
  Rig& rig = SharedRig();
  // Each move remembers its number; a higher one in the rig means that another has taken over.
  const int number = ++rig.moves;
  rig.move = move.type;
  const Vector3 from = move.from.value_or(rig.work->GetTransform().Position()), lookedAt = rig.lookAt;
  const Vector3 offset = rig.camera->GetTransform().LocalPosition();
  const float fov = rig.camera->fieldOfView;
  const float duration = move.type == CameraZoomType::COMBO ? CameraWork::COMBO_TIME : CameraWork::ZOOM_IN_TIME;

  for (float time = 0; time <= duration; time += GameTime().DeltaTime()) {
    const float way = MathUtils::easeOutExpo(0, 1, time / duration);
    // Slerp swings the position around the origin instead of cutting straight across.
    Pose(Slerp(from, move.to, way), Lerp(lookedAt, move.lookAt, way));
    if (move.fov) {
      rig.camera->fieldOfView = Lerp(fov, *move.fov, way);
      rig.camera->GetTransform().SetLocalPosition(Lerp(offset, rig.interLocation, way));
    }
    rig.moved.Raise();
    co_yield NEXT_FRAME;
    // The rig may have gone during the frame. An outdated move leaves without touching `move`,
    // which now belongs to its successor.
    if (!HasRig() || rig.moves != number) co_return;
  }
  // The loop ends at the first frame past the duration, so the exact end is set here.
  Pose(move.to, move.lookAt);
  if (move.fov) {
    rig.camera->fieldOfView = *move.fov;
    rig.camera->GetTransform().SetLocalPosition(rig.interLocation);
  }
  rig.moved.Raise();
  rig.move = CameraZoomType::UNKNOWN;
}

void RemoveDollyZoom() {
  if (SharedRig().dolly) SharedRig().dolly->RemoveFromObjectNow();
}

Routine2Ptr AddDollyZoom(const Vector3& target, float fov, float speed) {
  return Routine2::Func([=] {
    // Two dolly zooms on one eye would both write its field of view.
    RemoveDollyZoom();
    if (!HasRig()) return;
    DollyZoom& dolly = SharedRig().camera->Object().AddComponent<DollyZoom>();
    dolly.Target = target;
    dolly.Exec(fov, 0, speed);
    SharedRig().dolly = &dolly;
  });
}

// Turns about the vertical axis and returns a length of 1, so callers multiply by the distance
// they want.
Vector3 Turned(const Vector3& direction, float degrees) {
  return Normalized(Quaternion::FromAxis(Vector3::Up(), degrees) * direction);
}

}  // namespace

// --- the rig

CameraWork& CameraWork::CreateRig(SceneObject* parent) {
  SceneObject& rig = SceneObject::Create("CameraWork", parent);
  SceneObject& eye = SceneObject::Create("BattleMainCam", &rig);
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>();
  // Comes after the eye, because OnCreate looks for the camera among the children.
  CameraWork& work = rig.AddComponent<CameraWork>();
  Reset();
  return work;
}

CameraWork* CameraWork::Instance() {
  return SharedRig().work.Get();
}
engine::Camera* CameraWork::Camera() {
  return SharedRig().camera.Get();
}
const Vector3& CameraWork::CAMERA_INTER_LOCATION() {
  return SharedRig().interLocation;
}
bool CameraWork::IsHigh() {
  // Without a rig the camera counts as high.
  return !HasRig() || Camera()->GetTransform().Position().y > 20;
}
bool CameraWork::IsZoom() {
  return SharedRig().isZoom;
}
// Makes the next Revert play even though no figure was zoomed to, for instance after a Combo,
// which does not set the flag itself.
void CameraWork::ExpectRevert() {
  SharedRig().isZoom = HasRig();
}
CameraZoomType CameraWork::CurrentMove() {
  return SharedRig().move;
}

void CameraWork::OnCreate() {
  Rig& rig = SharedRig();
  rig.work = this;
  rig.camera = Object().GetComponentInChildren<engine::Camera>(true);
  rig.lookAt = INIT_LOOKAT;
  rig.interLocation = {};
  rig.isZoom = false;
  rig.move = CameraZoomType::UNKNOWN;
}

void CameraWork::OnStart() {
  SharedRig().layout = &Object().AddComponent<CameraLayout>();
}

void CameraWork::OnDestroy() {
  // A newer rig may have taken over the shared state, and the old one must not clear its handles.
  if (Instance() != this) return;
  SharedRig().work = nullptr;
  SharedRig().camera = nullptr;
  SharedRig().layout = nullptr;
}

void CameraWork::Reset() {
  if (!HasRig()) return;
  RemoveDollyZoom();
  // Makes a running UpdateTo give up after its frame, or it would overwrite the pose set here.
  ++SharedRig().moves;
  SharedRig().isZoom = false;
  SharedRig().move = CameraZoomType::UNKNOWN;
  Camera()->fieldOfView = INIT_FOV;
  Camera()->GetTransform().SetLocalPosition(SharedRig().interLocation);
  Camera()->SetEnabled(true);
  Pose(INIT_CAMERA_LOC, INIT_LOOKAT);
}

// --- moves

Routine2Ptr CameraWork::Zoom_For_NoSkill() {
  return Routine2::WaitOneFrame();
}

Routine2Ptr CameraWork::ZoomToFigure(const Vector3& target) {
  if (!HasRig()) return Routine2::Empty();
  // Set when the routine is built, not when it is played, so a Revert built later already sees it.
  SharedRig().isZoom = true;
  // Turns the view by up to 40 degrees to either side, depending on where the target stands.
  const float yaw = std::clamp(MathUtils::AngleVec2(target, ZOOM_CAMERA_LOC), -1.0f, 1.0f) * 40;
  const Vector3 way = Turned(ZOOM_CAMERA_LOC - target, yaw) * 50;
  const CameraMove move{CameraZoomType::ZOOM_IN,
                        {target.x + way.x, 5.2f, target.z + way.z},
                        target + Vector3{0, 6.5f, 0},
                        ZOOM_CAMERA_LOC,
                        std::nullopt};
  return Routine2::Parallel({AddDollyZoom(target, ZOOM_FOV, 0.1f), UpdateTo(move)});
}

Routine2Ptr CameraWork::Combo(const Vector3& primary, const Vector3& secondary) {
  if (!HasRig()) return Routine2::Empty();
  const Vector3 place = Instance()->GetTransform().Position();
  const bool isPrimaryNearer = Distance(place, primary) < Distance(place, secondary);
  // Points from the farther figure to the nearer one, so the camera ends on the near side, 35 from
  // the middle when both stand equally high. The 30 degrees keep the two from standing in line.
  const Vector3 way = Turned(isPrimaryNearer ? primary - secondary : secondary - primary, 30) * 35;
  const Vector3 middle = Lerp(primary, secondary, 0.5f);
  const CameraMove move{CameraZoomType::COMBO,
                        {middle.x + way.x, 10, middle.z + way.z},
                        {middle.x, 7, middle.z},
                        std::nullopt,
                        std::nullopt};
  return Routine2::Serial({AddDollyZoom(secondary, 45, 0.05f), UpdateTo(move)});
}

Routine2Ptr CameraWork::Revert() {
  // Clears the flag as it reads it, so a second Revert built before another zoom is empty.
  if (!std::exchange(SharedRig().isZoom, false)) return Routine2::Empty();
  const CameraMove move{CameraZoomType::ZOOM_OUT, INIT_CAMERA_LOC, INIT_LOOKAT, std::nullopt, INIT_FOV};
  // The dolly zoom goes first, since it writes the same field of view and offset each frame as
  // this move.
  return Routine2::Serial({Routine2::Func(RemoveDollyZoom), UpdateTo(move)});
}

// --- framing

void CameraWork::AdjustFrame(const WorldBox& box) {
  if (!HasRig()) return;
  constexpr int MOST_STEPS = 102;
  Camera()->viewport = {0, 0, 1, 1};
  SharedRig().interLocation = {};
  Reset();
  // The middle 80 % of the box in each direction; its rim may leave the picture.
  const WorldBox core{box.Center() - box.Size() * 0.4f, box.Center() + box.Size() * 0.4f};
  for (int steps = 0; TestPlanesAABBInternalFast(Camera()->FrustumPlanes(), core) != TestPlanesResults::Inside;) {
    // Stops after 102 steps back, so that a box that never fits cannot hang the loop; the offset
    // reached by then stays.
    if (steps++ == MOST_STEPS) return LogError("loop");
    SharedRig().interLocation.z -= 1;
    // The frustum comes from the camera itself, so the new offset has to be applied before the
    // next test.
    Reset();
  }
}

TestPlanesResults CameraWork::TestPlanesAABBInternalFast(std::span<const Plane> planes, const WorldBox& box) {
  TestPlanesResults result = TestPlanesResults::Inside;
  for (const Plane& plane : planes) {
    const Vector3& n = plane.normal;
    // How far the box extends from its centre along the plane's normal. With a reach of 2, a
    // centre 3 in front of the plane is inside, one 1 in front intersects, and one 3 behind is
    // outside.
    const float reach = Dot({std::abs(n.x), std::abs(n.y), std::abs(n.z)}, box.Size() / 2);
    const float distance = Dot(n, box.Center()) + plane.distance;
    if (distance + reach < 0) return TestPlanesResults::Outside;
    if (distance - reach <= 0) result = TestPlanesResults::Intersect;
  }
  return result;
}

void CameraWork::RegisterLayoutObj(ILayoutElement& element) {
  if (auto& layout = SharedRig().layout) {
    // Removing it first keeps an element that registers again from being listed twice.
    layout->UnRegister(element);  // figures are used again
    layout->Register(element);
  }
}
void CameraWork::UnRegisterLayoutObj(const ILayoutElement& element) {
  if (auto& layout = SharedRig().layout) layout->UnRegister(element);
}
Subscription CameraWork::OnMoveCamera(std::function<void()> callback) {
  return SharedRig().moved.Subscribe(std::move(callback));
}
void CameraWork::BroadcastOnMoveCameraEvent() {
  SharedRig().moved.Raise();
}

// --- the dolly zoom

void DollyZoom::Exec(float fov, float delay, float speed) {
  fov_ = fov;
  speed_ = speed;
  CallLater(delay, [this] { status_ = DollyStatus::FOV_CHANGE; });
}

void DollyZoom::OnUpdate() {
  Camera* camera = Object().GetComponent<Camera>();
  if (!camera || status_ == DollyStatus::READY) return;
  Transform& transform = GetTransform();
  // The second phase: the eye advances by a fixed step each frame while the lens widens or narrows
  // to keep the height seen at the target constant. With 40 degrees at distance 50 that height is
  // about 36.4, so at distance 40 the angle becomes about 48.9.
  if (status_ == DollyStatus::DOLLY_ZOOM) {
    camera->fieldOfView = 2 * std::atan2(initHeightAtDist_ / 2, Distance(transform.Position(), Target)) / RADIANS;
    return transform.SetLocalPosition(transform.LocalPosition() + Vector3{0, 0, speed_});
  }
  const float seconds = GameTime().DeltaTime();
  // The first phase eases the lens towards the wanted angle and the eye towards its resting
  // offset, until the angle is within 0.1 degrees.
  camera->fieldOfView = Lerp(camera->fieldOfView, fov_, seconds * 10);
  transform.SetLocalPosition(Lerp(transform.LocalPosition(), CameraWork::CAMERA_INTER_LOCATION(), seconds * 6));
  if (std::abs(fov_ - camera->fieldOfView) > 0.1f) return;
  status_ = DollyStatus::DOLLY_ZOOM;
  // Measured at the moment of the switch, so the second phase continues from the current angle
  // without a jump.
  initHeightAtDist_ = 2 * Distance(transform.Position(), Target) * std::tan(camera->fieldOfView / 2 * RADIANS);
}

}  // namespace game

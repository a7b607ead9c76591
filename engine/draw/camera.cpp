/*
 * Draws the scene through its cameras and converts points between world, screen and viewport.
 * Cameras, renderers and lights enter themselves in lists when constructed and leave them when
 * destroyed. DrawCameras takes the active cameras by depth; each clips to its viewport, sorts the
 * renderers it sees and hands them a View, whose lens is a snapshot of the camera's place and
 * scale. Screen and viewport points count y upward from the bottom, painter pixels downward from
 * the top, so the conversions between them flip y.
 */
#include "engine/draw/camera.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <tuple>

#include "engine/base/crash_report.h"
#include "engine/draw/text_reader.h"
#include "engine/draw/window.h"
#include "engine/run/find_component.h"

namespace engine {

namespace {

// Never destroyed: objects that live as long as the program still sign off here.
template <class T>
std::vector<T*>& Registered() {
  // One list for each type, in order of construction. Camera::Main takes the first match in it,
  // and the stable sorts fall back on that order for equals.
  static auto& all = *new std::vector<T*>;
  return all;
}

int LayerRank(std::string_view sortingLayer) {
  // Higher ranks are drawn later and so lie on top. A name not listed here gets 0, behind the
  // three.
  return sortingLayer == "Chara" ? 1 : sortingLayer == "UI" ? 2 : sortingLayer == "UIFX" ? 3 : 0;
}

Vector2 ScreenSize() {
  // Lets cameras convert points before there is a game screen.
  if (!HasGameScreen()) return {1024, 1536};
  return {static_cast<float>(GameScreen().Width()), static_cast<float>(GameScreen().Height())};
}

Vector2 CameraPictureSize(const Camera& camera) {
  if (!camera.targetTexture) return ScreenSize();
  return {static_cast<float>(camera.targetTexture->Width()), static_cast<float>(camera.targetTexture->Height())};
}

float DepthOf(const Component& seen, const Ray& sight) {
  // Measured along the line of sight, not straight to the object: seen from the origin along z,
  // something at (3, 0, 4) has depth 4, not 5.
  return Dot(seen.GetTransform().Position() - sight.origin, sight.direction);
}

// The enabled components of that kind on the object and above it, the nearest first.
template <class Kind, class Action>
void ForEachAbove(const SceneObject& start, Action action) {
  for (const SceneObject* object = &start; object; object = object->Parent())
    for (Component* component : object->Components())
      if (const Kind* found = As<Kind>(*component); found && found->IsEnabled()) action(*found);
}

}  // namespace

void WorldBox::Include(const Vector3& point) {
  low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
  high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
}

// --- Camera

Camera::Camera() {
  Registered<Camera>().push_back(this);
}
Camera::~Camera() {
  std::erase(Registered<Camera>(), this);
}

void Camera::CopyFrom(const Camera& o, const Copies&) {
  depth = o.depth;
  cullingMask = o.cullingMask;
  isOrthographic = o.isOrthographic;
  fieldOfView = o.fieldOfView;
  orthographicSize = o.orthographicSize;
  nearClip = o.nearClip, farClip = o.farClip;
  viewport = o.viewport;
  clearsColor = o.clearsColor;
  backgroundColor = o.backgroundColor;
  targetTexture = o.targetTexture;
}

Vector2 Camera::Lens::Project(const Vector3& seen) const {
  // In perspective the scale shrinks with depth: a scale of 500 makes one unit 50 pixels wide at
  // depth 10. The depth must not be 0 there; View compares with the near limit before it projects.
  float k = isOrthographic ? scale : scale / seen.z;
  return {centerX + seen.x * k, centerY - seen.y * k};
}

Camera::Lens Camera::MakeLens(float width, float height) const {
  Lens lens;
  const Transform& place = GetTransform();
  Quaternion back = place.Rotation().Inverse();
  // The inverse of the camera's place without its scale, so scaling a camera's object does not
  // change the picture.
  lens.toCamera = Affine::From(back * -place.Position(), back, Vector3::One());
  lens.isOrthographic = isOrthographic;
  float half = viewport.height * height / 2;
  // Pixels per world unit, at depth 1 in perspective. The factor turns degrees into radians and
  // halves them: 60 degrees give a tangent of 0.577, so a viewport 1536 high has the scale 768 /
  // 0.577, about 1330. An orthographicSize of 5 is half the height in units and gives 153.6.
  lens.scale = half / (isOrthographic ? orthographicSize : std::tan(fieldOfView * 0.0087266463f));
  lens.centerX = (viewport.x + viewport.width / 2) * width;
  // With y 0 and height 0.5, the lower half of a picture 1000 high, the centre lies at pixel 750
  // from the top.
  lens.centerY = (1 - viewport.y - viewport.height / 2) * height;
  // An orthographic camera practically has no near limit and also shows what lies behind it. In
  // perspective the limit stays above 0, which keeps the division by depth finite.
  lens.near = isOrthographic ? -1e9f : std::max(nearClip, 0.01f);
  return lens;
}

void Camera::Render() {
  // Cameras without a texture are drawn by DrawCameras, which has the screen's painter.
  if (!targetTexture) return;
  auto painter = PaintInto(*targetTexture);
  DrawInto(*painter);
}

std::vector<Renderer*> RenderersSeenBy(const Camera& camera, bool (*isWanted)(Renderer&)) {
  using Rank = std::tuple<int, int, float>;  // sorting layer, order, nearness
  struct Seen {
    Renderer* renderer;
    Rank outer;  // of its group, or its own
    uint64_t group;
    Rank inner;
  };
  const Ray sight{camera.GetTransform().Position(), camera.GetTransform().Forward()};
  std::vector<Seen> seen;
  for (Renderer* renderer : Registered<Renderer>()) {
    if (!renderer->IsActiveAndEnabled() || (isWanted && !isWanted(*renderer)) || !renderer->IsSeenBy(camera)) continue;
    // The distance is negated so that what is farther sorts first and gets painted over by what is
    // nearer.
    const Rank own{LayerRank(renderer->sortingLayer), renderer->sortingOrder, -renderer->DistanceFrom(sight)};
    Seen& each = seen.emplace_back(Seen{renderer, own, 0, own});
    ForEachAbove<SortingGroup>(renderer->Object(), [&](const SortingGroup& group) {
      // The walk goes upward and overwrites, so the outermost enabled group decides. The
      // renderer's own rank stays in `inner` and counts only within the group.
      each.outer = {LayerRank(group.sortingLayer), group.sortingOrder, -DepthOf(group, sight)};
      each.group = group.Ticket();
    });
  }
  // Comparing the group before the inner rank keeps the members of a group together when another
  // group has the same outer rank. A renderer of order 100 in a group of order 5 is thus placed as
  // 5 among the others and as 100 among its fellows.
  std::stable_sort(seen.begin(), seen.end(), [](const Seen& a, const Seen& b) {
    return std::tie(a.outer, a.group, a.inner) < std::tie(b.outer, b.group, b.inner);
  });
  std::vector<Renderer*> renderers;
  for (const Seen& each : seen) renderers.push_back(each.renderer);
  return renderers;
}

void Camera::DrawInto(Painter& painter) {
  auto width = static_cast<float>(painter.Width()), height = static_cast<float>(painter.Height());
  // The viewport is measured from the lower left: y 0 with height 0.25 starts at 0.75 of the
  // picture's height from the top.
  ClipScope clip(painter, {viewport.x * width, (1 - viewport.y - viewport.height) * height, viewport.width * width,
                           viewport.height * height});
  if (clearsColor) painter.Clear(backgroundColor);
  View view(*this, painter, MakeLens(width, height));
  for (Renderer* renderer : RenderersSeenBy(*this)) {
    // One renderer that throws is reported and the rest of the picture is still drawn.
    try {
      renderer->Draw(view);
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
}

// The z given back is the depth in front of the camera, which ScreenToWorld takes back in. Callers
// have to look at it: a point behind the camera also gets an x and y, mirrored in perspective.
Vector3 Camera::WorldToScreen(const Vector3& world) const {
  Vector2 size = CameraPictureSize(*this);
  Lens lens = MakeLens(size.x, size.y);
  Vector3 seen = lens.toCamera.Point(world);
  Vector2 pixel = lens.Project(seen);
  return {pixel.x, size.y - pixel.y, seen.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& screen) const {
  Vector2 size = CameraPictureSize(*this);
  Lens lens = MakeLens(size.x, size.y);
  // Undoes Lens::Project. With a scale of 500, 50 pixels beside the centre are 1 unit at depth 10.
  // In perspective a depth of 0 puts each screen point at the camera itself.
  float k = isOrthographic ? 1 / lens.scale : screen.z / lens.scale;
  Vector3 seen{(screen.x - lens.centerX) * k, (lens.centerY - (size.y - screen.y)) * k, screen.z};
  return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Vector3 Camera::WorldToViewport(const Vector3& world) const {
  Vector3 screen = WorldToScreen(world);
  Vector2 size = CameraPictureSize(*this);
  // For a viewport with x 0.5 and width 0.5 on a picture 1000 wide, screen x 750 gives (0.75 -
  // 0.5) / 0.5, its middle.
  return {(screen.x / size.x - viewport.x) / viewport.width, (screen.y / size.y - viewport.y) / viewport.height,
          screen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& share) const {
  Vector2 size = CameraPictureSize(*this);
  return ScreenToWorld(
      {(viewport.x + share.x * viewport.width) * size.x, (viewport.y + share.y * viewport.height) * size.y, share.z});
}

Ray Camera::ScreenRay(Vector2 screen) const {
  // Two points on the same pixel, one unit of depth apart, give the direction for both kinds of
  // camera: parallel rays when orthographic, spreading ones in perspective. The ray starts at the
  // near plane, not at the camera.
  Vector3 near = ScreenToWorld({screen.x, screen.y, nearClip}), far = ScreenToWorld({screen.x, screen.y, nearClip + 1});
  return {near, Normalized(far - near)};
}

// In the order left, right, bottom, top, near, far. In perspective nearClip must be above 0, since
// at depth 0 the corners fall together and span no plane.
std::vector<Plane> Camera::FrustumPlanes() const {
  Vector3 position = GetTransform().Position();
  auto through = [&](const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& inside) {
    Vector3 normal = Normalized(Cross(b - a, c - a));
    // Turned toward a point known to be inside, so the order in which the corners are passed does
    // not matter. For each plane, the normal times a point plus the distance is positive inside: a
    // near plane at 0.3 along z gives 0.7 for a point at 1.
    if (Dot(normal, inside - a) < 0) normal = -normal;
    return Plane{normal, -Dot(normal, a)};
  };
  auto at = [&](float x, float y, float z) { return ViewportToWorld({x, y, z}); };
  float n = nearClip, f = farClip;
  Vector3 inside = at(0.5f, 0.5f, (n + f) / 2), forward = GetTransform().Forward();
  Vector3 near = position + forward * n, far = position + forward * f;
  return {through(at(0, 0, n), at(0, 1, n), at(0, 0, f), inside),
          through(at(1, 0, n), at(1, 1, n), at(1, 0, f), inside),
          through(at(0, 0, n), at(1, 0, n), at(0, 0, f), inside),
          through(at(0, 1, n), at(1, 1, n), at(0, 1, f), inside),
          Plane{forward, -Dot(forward, near)},
          Plane{-forward, Dot(forward, far)}};
}

int Camera::PixelWidth() const {
  // Rounded, not cut off, so that a share such as 0.3 does not lose a pixel to float error.
  return static_cast<int>(std::lround(CameraPictureSize(*this).x * viewport.width));
}
int Camera::PixelHeight() const {
  return static_cast<int>(std::lround(CameraPictureSize(*this).y * viewport.height));
}

Camera* Camera::Main() {
  // With several active cameras of that tag the one constructed first wins; with none the result
  // is null.
  for (Camera* camera : Registered<Camera>())
    if (camera->IsActiveAndEnabled() && camera->Object().tag == "MainCamera") return camera;
  return nullptr;
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> active;
  for (Camera* camera : Registered<Camera>())
    if (camera->IsActiveAndEnabled()) active.push_back(camera);
  // A greater depth is drawn later, over the others. Equal depths keep their order of
  // construction.
  std::stable_sort(active.begin(), active.end(), [](Camera* a, Camera* b) { return a->depth < b->depth; });
  return active;
}

void DrawCameras(Painter& screen) {
  for (Camera* camera : Camera::All()) {
    // Textures and screen take turns in one order, so a camera that fills a texture needs a lower
    // depth than the camera that shows it in the same frame.
    if (camera->targetTexture)
      camera->Render();
    else
      camera->DrawInto(screen);
  }
}

// --- View

View::View(const Camera& seenBy, Painter& onto, const Camera::Lens& lens)
    : camera(seenBy), painter(onto), wantsMeshes(!dynamic_cast<const TextReader*>(&onto)), lens_(lens) {}

bool View::ToPixel(const Vector3& world, Vector2& pixel) const {
  Vector3 seen = lens_.toCamera.Point(world);
  // On false the pixel is left as it was, so callers must test the result first.
  if (seen.z < lens_.near) return false;
  pixel = lens_.Project(seen);
  return true;
}

float View::PixelsPerUnit(const Vector3& world) const {
  if (lens_.isOrthographic) return lens_.scale;
  // Depths before the near limit, or behind the camera, count as the limit, which keeps the result
  // finite and positive.
  return lens_.scale / std::max(lens_.toCamera.Point(world).z, lens_.near);
}

// For flat things: the depth of the origin holds for the whole object, so a tilted one is
// foreshortened but gets no vanishing point.
Matrix View::FlatMatrix(const Affine& localToWorld) const {
  Affine seen = lens_.toCamera * localToWorld;
  // Such a matrix squeezes everything into one point, so nothing of the object shows.
  if (seen.origin.z < lens_.near) return {0, 0, 0, 0, 0, 0};
  Vector2 origin = lens_.Project(seen.origin);
  float k = lens_.isOrthographic ? lens_.scale : lens_.scale / seen.origin.z;
  return {seen.x.x * k, -seen.x.y * k, seen.y.x * k, -seen.y.y * k, origin.x, origin.y};
}

namespace {

struct SeenCorner {
  Vector3 position;  // in the camera's space
  Vector2 uv;
  Color color;
};

// Works in the camera's space, before projection. Positions and texture places can be mixed evenly
// there, which is not so for pixels in perspective.
SeenCorner CornerBetween(const SeenCorner& a, const SeenCorner& b, float t) {
  return {a.position + (b.position - a.position) * t, a.uv + (b.uv - a.uv) * t, Lerp(a.color, b.color, t)};
}

}  // namespace

// Triangles go one of two ways. Those wholly in front and not too deep refer to the shared corners
// by index; the others are cut at the near limit, split where needed and added with vertices of
// their own. Both ways append to the same index list, which keeps the order of the mesh.
void View::DrawTriangles(const Affine& localToWorld, std::span<const Corner> corners,
                         std::span<const uint16_t> triangles, const Texture* texture, const Color& tint, Blend blend,
                         bool showsBothSides) const {
  if (!wantsMeshes || tint.a <= 0) return;
  const Affine toCamera = lens_.toCamera * localToWorld;
  std::vector<SeenCorner> seen;
  std::vector<Vertex> vertices;
  std::vector<uint16_t> shown;
  seen.reserve(corners.size());
  vertices.reserve(corners.size());
  shown.reserve(triangles.size());
  Color lastColor;
  Pixel lastTint = engine::ToPixel(lastColor);  // neighbours mostly share theirs
  auto toVertex = [&](const SeenCorner& c) {
    // Converting is skipped while the bytes of the colour stay the same. Equal colours with
    // different bytes merely cost one more conversion.
    if (std::memcmp(&c.color, &lastColor, sizeof(Color)) != 0) lastTint = engine::ToPixel(lastColor = c.color);
    Vector2 pixel = lens_.Project(c.position);
    return Vertex{pixel.x, pixel.y, c.uv.x, 1 - c.uv.y, lastTint};
  };
  bool isAllInFront = true;
  for (const Corner& corner : corners) {
    seen.push_back({toCamera.Point(corner.position), corner.uv, corner.color * tint});
    // One corner at or behind the limit leaves `vertices` empty, as it cannot be projected. All
    // triangles of the mesh then go through the cutting below.
    isAllInFront = isAllInFront && seen.back().position.z > lens_.near;
  }
  if (isAllInFront)
    for (const SeenCorner& corner : seen) vertices.push_back(toVertex(corner));

  auto isTurnedAway = [&](const Vertex& a, const Vertex& b, const Vertex& c) {
    // With y pointing down, a positive area means clockwise on the screen: (0, 0), (10, 0), (0,
    // 10) gives 100 and is shown. Triangles without area are dropped as well, unless both sides
    // show.
    return !showsBothSides && (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y) <= 0;
  };
  auto flush = [&] {
    // Only the indices are cleared. The vertices must stay, since later triangles may still refer
    // to the shared corners among them.
    if (!shown.empty()) painter.Draw(texture, vertices, shown, blend);
    shown.clear();
  };

  // What reaches far beyond the picture would otherwise be split into thousands that nobody sees.
  const float lastX = static_cast<float>(painter.Width()) + 1, lastY = static_cast<float>(painter.Height()) + 1;
  auto isOutside = [&](const Vertex& a, const Vertex& b, const Vertex& c) {
    // All three corners have to lie beyond the same edge. A triangle that merely passes a corner
    // of the picture is kept.
    return std::max({a.x, b.x, c.x}) < -1 || std::min({a.x, b.x, c.x}) > lastX || std::max({a.y, b.y, c.y}) < -1 ||
           std::min({a.y, b.y, c.y}) > lastY;
  };
  // A painter stretches pictures evenly over a triangle. Where one runs into the distance that shows, so it is split.
  auto isTooDeep = [&](const SeenCorner& a, const SeenCorner& b, const SeenCorner& c, const Vertex& va,
                       const Vertex& vb, const Vertex& vc) {
    if (!texture || lens_.isOrthographic) return false;
    auto [near, far] = std::minmax({a.position.z, b.position.z, c.position.z});
    auto [left, right] = std::minmax({va.x, vb.x, vc.x});
    auto [top, bottom] = std::minmax({va.y, vb.y, vc.y});
    // How unevenly the depth runs, times the size in pixels. Depths 2 to 3 over 100 pixels give 50
    // and are split; 10 to 10.5 over 100 give 5 and are not. The nearest depth is above 0, since
    // only corners in front of the near limit or on it come here.
    return (far / near - 1) * std::max(right - left, bottom - top) > 8;
  };
  auto add = [&](auto& self, const SeenCorner& a, const SeenCorner& b, const SeenCorner& c, int depth) -> void {
    Vertex va = toVertex(a), vb = toVertex(b), vc = toVertex(c);
    if (isTurnedAway(va, vb, vc) || isOutside(va, vb, vc)) return;
    // The limit of 5 allows at most 1024 pieces for one triangle. The outside test above comes
    // first in each round, so pieces beyond the picture are not split further.
    if (depth < 5 && isTooDeep(a, b, c, va, vb, vc)) {
      // The midpoints make four triangles that all keep the turning direction of the whole;
      // otherwise isTurnedAway would drop some of them.
      SeenCorner ab = CornerBetween(a, b, 0.5f), bc = CornerBetween(b, c, 0.5f), ca = CornerBetween(c, a, 0.5f);
      self(self, a, ab, ca, depth + 1);
      self(self, ab, b, bc, depth + 1);
      self(self, ca, bc, c, depth + 1);
      self(self, ab, bc, ca, depth + 1);
      return;
    }
    // Indices have 16 bits, so a batch is sent before they run out. The shared corners at the
    // front are kept, because triangles still to come refer to them by their old indices.
    if (vertices.size() > 65000) {
      flush();
      vertices.resize(isAllInFront ? corners.size() : 0);
    }
    for (const Vertex& vertex : {va, vb, vc}) {
      shown.push_back(static_cast<uint16_t>(vertices.size()));
      vertices.push_back(vertex);
    }
  };

  // One or two indices left over at the end are ignored.
  for (size_t i = 0; i + 3 <= triangles.size(); i += 3) {
    const uint16_t ia = triangles[i], ib = triangles[i + 1], ic = triangles[i + 2];
    const SeenCorner &a = seen[ia], &b = seen[ib], &c = seen[ic];
    if (isAllInFront && !isTooDeep(a, b, c, vertices[ia], vertices[ib], vertices[ic])) {
      if (isTurnedAway(vertices[ia], vertices[ib], vertices[ic])) continue;
      shown.insert(shown.end(), {ia, ib, ic});
      continue;
    }
    // What remains in front of the camera: nothing, a triangle or a quadrangle.
    const SeenCorner* all[] = {&a, &b, &c};
    std::vector<SeenCorner> rest;
    for (int k = 0; k < 3; ++k) {
      const SeenCorner &from = *all[k], &to = *all[(k + 1) % 3];
      float before = from.position.z - lens_.near, after = to.position.z - lens_.near;
      if (before > 0) rest.push_back(from);
      // The edge crosses the limit, and this is where. With the limit at 1 and depths 3 and 0 the
      // share is 2 / (2 + 1), which lands at depth 1. The two signs differ here, so the divisor is
      // not 0.
      if ((before > 0) != (after > 0)) rest.push_back(CornerBetween(from, to, before / (before - after)));
    }
    // A fan around the first corner: four corners give 0 1 2 and 0 2 3, fewer than three give
    // nothing.
    for (size_t k = 2; k < rest.size(); ++k) add(add, rest[0], rest[k - 1], rest[k], 0);
  }
  flush();
}

// --- Renderer

Renderer::Renderer() {
  Registered<Renderer>().push_back(this);
}
Renderer::~Renderer() {
  std::erase(Registered<Renderer>(), this);
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
  material_ = std::move(material);
  ownsMaterial_ = false;
}

Material& Renderer::OwnMaterial() {
  // The first call copies a shared material, so that changes made through the result do not reach
  // other renderers. Later calls return the same copy until SetSharedMaterial is called.
  if (!ownsMaterial_) material_ = material_ ? material_->Clone() : std::make_shared<Material>();
  ownsMaterial_ = true;
  return *material_;
}

bool Renderer::IsSeenBy(const Camera& camera) const {
  // The lower five bits of the layer keep the shift within 32 bits; layer 33 would count as layer
  // 1.
  return camera.cullingMask >> (Object().layer & 31) & 1;
}

float Renderer::DistanceFrom(const Ray& sight) const {
  return DepthOf(*this, sight);
}

WorldBox Renderer::Bounds() const {
  return {GetTransform().Position(), GetTransform().Position()};
}

Affine Renderer::PlaceIn(const View& view) const {
  const Transform& place = GetTransform();
  if (!facesCamera) return place.LocalToWorld();
  // An object that faces the camera takes over the camera's rotation and keeps only its own turn
  // around z. Place and scale remain its own.
  const Quaternion roll = Quaternion::FromEuler({0, 0, place.LocalEuler().z});
  return Affine::From(place.Position(), view.camera.GetTransform().Rotation() * roll, place.Scale());
}

void SortingGroup::CopyFrom(const SortingGroup& original, const Copies&) {
  sortingLayer = original.sortingLayer;
  sortingOrder = original.sortingOrder;
}

void Renderer::CopyFrom(const Renderer& original) {
  sortingLayer = original.sortingLayer;
  sortingOrder = original.sortingOrder;
  facesCamera = original.facesCamera;
  // An own material is copied again so that the two renderers stay independent; a shared one stays
  // shared. Where ownsMaterial_ is set there is always a material, so the pointer needs no test
  // here.
  material_ = original.ownsMaterial_ ? original.material_->Clone() : original.material_;
  ownsMaterial_ = original.ownsMaterial_;
}

// Multiplies the material's tint with each enabled TintGroup on the object and above it: two
// groups of alpha 0.5 give 0.25. Light dims only the colours, so a dark object does not become
// transparent.
Color Renderer::Tint() const {
  Color tint = material_ ? material_->Tint() : Color{};
  ForEachAbove<TintGroup>(Object(), [&](const TintGroup& group) { tint = tint * group.color; });
  float brightness = Light::BrightnessOf(Object().layer);
  return {tint.r * brightness, tint.g * brightness, tint.b * brightness, tint.a};
}

// --- Light

Light::Light() {
  Registered<Light>().push_back(this);
}
Light::~Light() {
  std::erase(Registered<Light>(), this);
}

void Light::SetIntensity(float intensity) {
  intensity_ = intensity;
  // The highest intensity so far is what BrightnessOf measures against; it never goes down here.
  brightest_ = std::max(brightest_, intensity);
}

void Light::CopyFrom(const Light& o, const Copies&) {
  kind = o.kind;
  color = o.color;
  range = o.range, spotAngle = o.spotAngle;
  cullingMask = o.cullingMask;
  // The highest intensity goes along, so a copy of a dimmed light is just as dim.
  intensity_ = o.intensity_, brightest_ = o.brightest_;
}

float Light::BrightnessOf(int layer) {
  if (layer < 0 || layer > 6) return 1;
  // Below 0 means that no light was found for the layer, which then shows at full brightness.
  // Otherwise the strongest light counts, not the sum: one set to 2 earlier and to 0.5 now gives
  // 0.25. A light whose highest intensity is not above 0 counts as 1.
  float brightness = -1;
  for (const Light* light : Registered<Light>())
    if (light->IsActiveAndEnabled() && (light->cullingMask >> layer & 1))
      brightness = std::max(brightness, light->brightest_ > 0 ? light->intensity_ / light->brightest_ : 1);
  return brightness < 0 ? 1 : brightness;
}

}  // namespace engine

/*
 * Builds simple meshes and turns scene objects into triangles, pictures, lines, texts and
 * particles for a View. Each Draw works out corners or pixel positions, takes in the renderer's
 * tint and hands the result to the view or its painter. Meshes and sprites keep their own units,
 * while lines, texts and particles are projected to pixels here. The particle system also keeps a
 * clock: Play starts a round, OnUpdate passes time to Advance, and Advance moves the live
 * particles before Emit adds new ones.
 */
#include "engine/draw/renderers.h"

#include <algorithm>
#include <cmath>

#include "engine/run/time.h"

namespace engine {

// --- Meshes

std::shared_ptr<Mesh> Mesh::Quad(float width, float height) {
  auto mesh = std::make_shared<Mesh>();
  float x = width / 2, y = height / 2;
  // The corners go upper left, upper right, lower right, lower left, and the uvs keep that order,
  // so v is 1 at the top.
  mesh->vertices = {{-x, y, 0}, {x, y, 0}, {x, -y, 0}, {-x, -y, 0}};
  mesh->uvs = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
  mesh->triangles = {0, 1, 2, 0, 2, 3};
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Box(const Vector3& size) {
  auto mesh = std::make_shared<Mesh>();
  // Each entry is a turn of the quad and the light baked into its corners. Faces share no
  // vertices, so that each keeps its own grey: 24 vertices in all.
  const std::pair<Vector3, float> FACES[] = {{{90, 0, 0}, 1},      {{0, 0, 0}, 0.72f},   {{0, 90, 0}, 0.58f},
                                             {{0, 180, 0}, 0.72f}, {{0, 270, 0}, 0.58f}, {{270, 0, 0}, 0.4f}};
  const auto face = Quad();
  for (const auto& [angles, light] : FACES) {
    // Indices go in before the face's vertices, while the vertex count is still the right offset:
    // the third face starts at 8, so corners 0, 1, 2 become 8, 9, 10.
    for (uint16_t corner : face->triangles)
      mesh->triangles.push_back(static_cast<uint16_t>(mesh->vertices.size() + corner));
    for (const Vector3& corner : face->vertices) {
      // The quad is moved out by half a unit, turned to its side and only then stretched, so that
      // size counts along the box's axes and not the face's.
      mesh->vertices.push_back(Scale(Quaternion::FromEuler(angles) * (corner - Vector3{0, 0, 0.5f}), size));
      mesh->colors.push_back({light, light, light, 1});
    }
    mesh->uvs.insert(mesh->uvs.end(), face->uvs.begin(), face->uvs.end());
  }
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Tube(float lowerRadius, float upperRadius, float height, int corners) {
  auto mesh = std::make_shared<Mesh>();
  // There is one column more than corners: the last lies on the first but has u = 1, so the
  // texture does not run backwards across the seam.
  for (int i = 0; i <= corners; ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(corners);
    const Vector3 out{-std::sin(6.2831855f * share), 0, std::cos(6.2831855f * share)};
    // Column i owns vertices 2i (upper) and 2i + 1 (lower); the index pattern below depends on
    // this order.
    mesh->vertices.insert(mesh->vertices.end(), {out * upperRadius + Vector3{0, height, 0}, out * lowerRadius});
    mesh->uvs.insert(mesh->uvs.end(), {{share, 1}, {share, 0}});
    if (i == corners) break;
    for (int corner : {0, 2, 3, 0, 3, 1}) mesh->triangles.push_back(static_cast<uint16_t>(2 * i + corner));
  }
  return mesh;
}

WorldBox MeshRenderer::Bounds() const {
  if (!mesh_ || mesh_->vertices.empty()) return Renderer::Bounds();
  const Vector3 first = GetTransform().ToWorld(mesh_->vertices.front());
  // Starting at a real vertex keeps the world's origin out of the box.
  WorldBox box{first, first};
  for (const Vector3& vertex : mesh_->vertices) box.Include(GetTransform().ToWorld(vertex));
  return box;
}

void MeshRenderer::SetSharedMesh(std::shared_ptr<Mesh> mesh) {
  mesh_ = std::move(mesh);
  // The mesh may now have other holders, so the next OwnMesh must copy it again.
  ownsMesh_ = false;
}

Mesh& MeshRenderer::OwnMesh() {
  // Without a mesh an empty one is made, so ownsMesh_ is true only while mesh_ is set. CopyFrom
  // relies on that when it dereferences the original's mesh.
  if (!ownsMesh_) mesh_ = mesh_ ? std::make_shared<Mesh>(*mesh_) : std::make_shared<Mesh>();
  ownsMesh_ = true;
  return *mesh_;
}

void MeshRenderer::CopyFrom(const MeshRenderer& original, const Copies&) {
  Renderer::CopyFrom(original);
  // An own mesh is cloned, so that later changes to one renderer do not show in the other; a
  // shared one stays shared.
  mesh_ = original.ownsMesh_ ? std::make_shared<Mesh>(*original.mesh_) : original.mesh_;
  ownsMesh_ = original.ownsMesh_;
}

void MeshRenderer::Draw(const View& view) {
  const Material* material = SharedMaterial().get();
  // A destroyed material hides the mesh, whereas having no material still draws it, untextured and
  // with normal blending.
  if (material && material->IsDestroyed()) return;
  if (!mesh_ || !view.wantsMeshes) return;
  Vector2 offset = material ? material->mainTextureOffset : Vector2{};
  std::vector<View::Corner> corners(mesh_->vertices.size());
  for (size_t i = 0; i < corners.size(); ++i) {
    corners[i].position = mesh_->vertices[i];
    // The uvs and colors may be fewer than the vertices; corners beyond their end take a zero uv
    // and keep the default colour.
    Vector2 uv = i < mesh_->uvs.size() ? mesh_->uvs[i] : Vector2{};
    corners[i].uv = offset + uv;
    if (i < mesh_->colors.size()) corners[i].color = mesh_->colors[i];
  }
  bool showsBothSides = material && material->showsBothSides;
  const auto draw = [&](const Color& tint, Blend blend) {
    view.DrawTriangles(PlaceIn(view), corners, mesh_->triangles, material ? material->MainTexture().get() : nullptr,
                       tint, blend, showsBothSides);
  };
  const Color tint = Tint();
  draw(tint, material && material->isAdditive ? Blend::ADDITIVE : Blend::NORMAL);
  // This shader is imitated by a second, additive pass over the same triangles: with _Val at 1.4
  // it adds them at 0.4 of the tint's alpha.
  if (material && material->Shader() == "Custom/Ice")
    draw(tint.WithAlpha(tint.a * (material->GetFloat("_Val") - 1)), Blend::ADDITIVE);
}

// --- Sprites

void SpriteRenderer::CopyFrom(const SpriteRenderer& original, const Copies&) {
  Renderer::CopyFrom(original);
  sprite = original.sprite;
  color = original.color;
  size = original.size;
}

// Each axis falls back to the sprite's own size by itself: 50 pixels at 100 pixels per unit give
// 0.5. The sprite must be set, which both callers check first.
Vector2 SpriteRenderer::ShownSize() const {
  const float unit = 1 / sprite->pixelsPerUnit;
  return {size.x != 0 ? size.x : sprite->Width() * unit, size.y != 0 ? size.y : sprite->Height() * unit};
}

WorldBox SpriteRenderer::Bounds() const {
  WorldBox box = Renderer::Bounds();
  if (!sprite) return box;
  const Vector2 shown = ShownSize();
  // The corners are measured from the pivot: with a pivot of 0.5 and a width of 2, x runs from -1
  // to 1.
  for (float x : {0.0f, 1.0f})
    for (float y : {0.0f, 1.0f})
      box.Include(GetTransform().ToWorld({(x - sprite->pivot.x) * shown.x, (y - sprite->pivot.y) * shown.y, 0}));
  return box;
}

void SpriteRenderer::Draw(const View& view) {
  if (!sprite || !sprite->texture) return;
  float unit = 1 / sprite->pixelsPerUnit;
  const auto [width, height] = ShownSize();
  const Borders& b = sprite->borders;
  float left = -sprite->pivot.x * width, bottom = -sprite->pivot.y * height;
  // Gives the four places along one axis where the outer edges and the borders lie.
  auto stops = [&](float start, float length, float low, float high) {
    // Borders that do not fit shrink together: 80 and 80 pixels at 0.01 units need 1.6, so in a
    // length of 1 both are scaled by 0.625 and meet in the middle.
    float narrow = (low + high) * unit > length ? length / ((low + high) * unit) : 1;
    return std::array{start, start + low * unit * narrow, start + length - high * unit * narrow, start + length};
  };
  auto x = stops(left, width, b.left, b.right), y = stops(bottom, height, b.bottom, b.top);
  const Rectangle& uv = sprite->uv;
  auto textureWidth = static_cast<float>(sprite->texture->Width()),
       textureHeight = static_cast<float>(sprite->texture->Height());
  const float u[] = {uv.x, uv.x + b.left / textureWidth, uv.Right() - b.right / textureWidth, uv.Right()};
  // The sprite's rectangle counts from the top of the texture but v counts from the bottom, so it
  // is turned over here to match y, which rises.
  const float v[] = {1 - uv.Bottom(), 1 - uv.Bottom() + b.bottom / textureHeight, 1 - uv.y - b.top / textureHeight,
                     1 - uv.y};
  bool isWhole = b.left + b.right + b.top + b.bottom == 0;
  std::vector<View::Corner> corners;
  std::vector<uint16_t> triangles;
  // Without borders only the outer stops are used, which makes one quad of 4 corners instead of
  // nine of 16.
  const std::vector<int> marks = isWhole ? std::vector{0, 3} : std::vector{0, 1, 2, 3};
  int count = static_cast<int>(marks.size());
  for (int row = 0; row < count; ++row)
    for (int column = 0; column < count; ++column) {
      int cx = marks[static_cast<size_t>(column)], cy = marks[static_cast<size_t>(row)];
      corners.push_back({{x[static_cast<size_t>(cx)], y[static_cast<size_t>(cy)], 0}, {u[cx], v[cy]}, {}});
      // The last row and column only close the cells before them and start none of their own.
      if (row + 1 == count || column + 1 == count) continue;
      int corner = row * count + column;
      // Rows go upwards, so corner + count is the upper left one; the winding is the same as in
      // Mesh::Quad.
      for (int c : {corner + count, corner + count + 1, corner + 1, corner + count, corner + 1, corner})
        triangles.push_back(static_cast<uint16_t>(c));
    }
  const Material* material = SharedMaterial().get();
  view.DrawTriangles(PlaceIn(view), corners, triangles, sprite->texture.get(), color * Tint(),
                     material && material->isAdditive ? Blend::ADDITIVE : Blend::NORMAL);
}

// --- Lines and texts

void LineRenderer::CopyFrom(const LineRenderer& original, const Copies&) {
  Renderer::CopyFrom(original);
  positions = original.positions;
  width = original.width;
  color = original.color;
}

void LineRenderer::Draw(const View& view) {
  const Material* material = SharedMaterial().get();
  Blend blend = material && material->isAdditive ? Blend::ADDITIVE : Blend::NORMAL;
  const Texture* texture = material ? material->MainTexture().get() : nullptr;
  // Writing i + 1 < size() instead of i < size() - 1 matters for an empty list, where the unsigned
  // subtraction would wrap around.
  for (size_t i = 0; i + 1 < positions.size(); ++i) {
    Vector2 a, b;
    // A segment with an end that cannot be projected is left out alone; the others are still
    // drawn.
    if (!view.ToPixel(positions[i], a) || !view.ToPixel(positions[i + 1], b)) continue;
    // One thickness, measured at the segment's middle, serves for its whole length.
    float thickness = width * view.PixelsPerUnit((positions[i] + positions[i + 1]) / 2);
    if (!texture) {
      DrawLine(view.painter, {}, a, b, thickness, color * Tint(), blend);
      continue;
    }
    Vector2 along = b - a;
    float length = std::sqrt(Dot(along, along));
    if (!(length > 0)) continue;
    along = along / length;
    // The picture's x axis runs along the segment and its y axis across it, starting at a, so the
    // whole texture is stretched over each segment.
    Matrix place{along.x, along.y, -along.y, along.x, a.x, a.y};
    DrawPicture(view.painter, *texture, place, {0, -thickness / 2, length, thickness}, color * Tint(), {0, 0, 1, 1},
                blend);
  }
}

void TextRenderer::CopyFrom(const TextRenderer& original, const Copies&) {
  Renderer::CopyFrom(original);
  text = original.text;
  font = original.font;
  size = original.size;
  color = original.color;
  edge = original.edge;
}

void TextRenderer::Draw(const View& view) {
  Vector2 pixel;
  Vector3 place = GetTransform().Position();
  if (text.empty() || !view.ToPixel(place, pixel)) return;
  constexpr float UNITS = 100;  // texts are set at this size and then scaled
  Font* face = font.empty() ? nullptr : Font::Find(font);
  TextRun run{.text = text, .font = face, .size = UNITS};
  TextLayout layout = LayOutText({&run, 1}, {.align = TextAlign::CENTER});
  // Brings the layout's 100 units to the wanted height: at 50 pixels per unit, size 2 and an
  // object scale of 1 this is 1.
  float scale = view.PixelsPerUnit(place) * size * std::abs(GetTransform().Scale().y) / UNITS;
  const auto draw = [&](Vector2 shift, const Color& tint) {
    // Half the layout's height is taken off to centre it upright; shift is in layout units, so the
    // edge grows with the text.
    const Vector2 at = pixel + (shift - Vector2{0, layout.height / 2}) * scale;
    DrawText(view.painter, layout, Matrix{scale, 0, 0, scale, at.x, at.y}, tint);
  };
  const Color tint = Tint();
  // Eight directions about 7 layout units out, which is 7% of the text size.
  constexpr Vector2 AROUND[] = {{7, 0}, {5, 5}, {0, 7}, {-5, 5}, {-7, 0}, {-5, -5}, {0, -7}, {5, -5}};
  // The edge goes first so that the letters cover its inner part, and it takes the text's alpha
  // too, so that both fade together.
  if (edge.a > 0)
    for (Vector2 shift : AROUND) draw(shift, edge.WithAlpha(edge.a * color.a) * tint);
  draw({}, color * tint);
}

// --- Particles

template <class Action>
void ParticleSystem::ForChildren(bool withChildren, Action action) {
  // The callers handle this system themselves and pass false on, so each descendant is reached
  // once and not again through its parents.
  if (!withChildren) return;
  for (ParticleSystem* system : Object().GetComponentsInChildren<ParticleSystem>(true))
    if (system != this) action(*system);
}

// A paused system just goes on, a playing one is left alone, and only a stopped one begins a new
// round. Particles still alive from before are kept.
void ParticleSystem::Play(bool withChildren) {
  ForChildren(withChildren, [](ParticleSystem& s) { s.Play(false); });
  if (state_ == State::PLAYING) return;
  bool isNew = state_ == State::STOPPED;
  state_ = State::PLAYING;
  if (!isNew) return;
  time_ = toEmit_ = 0;
  // Without this, staysBehind would shift the particles by the whole way from an outdated place at
  // the next update.
  lastPlace_ = GetTransform().Position();
  // With no delay the burst comes now instead of at the first Advance. It counts as done even when
  // emission is switched off.
  hasBurst_ = delay <= 0;
  if (hasBurst_ && isEmissionEnabled) Emit(burst);
}

void ParticleSystem::Pause(bool withChildren) {
  ForChildren(withChildren, [](ParticleSystem& s) { s.Pause(false); });
  // A stopped system stays stopped, so that a later Play still begins a new round.
  if (state_ == State::PLAYING) state_ = State::PAUSED;
}

void ParticleSystem::Stop(bool withChildren) {
  ForChildren(withChildren, [](ParticleSystem& s) { s.Stop(false); });
  state_ = State::STOPPED;
}

void ParticleSystem::Clear(bool withChildren) {
  ForChildren(withChildren, [](ParticleSystem& s) { s.Clear(false); });
  particles.clear();
}

float ParticleSystem::NextRandom() {
  // A linear congruential generator that relies on unsigned wrap-around. Its low bits are the
  // weakest, so the result uses the upper 24, which a float holds exactly; it is always below 1.
  seed_ = seed_ * 1664525u + 1013904223u;
  return static_cast<float>(seed_ >> 8) / 16777216.0f;
}

void ParticleSystem::Emit(int count) {
  // Nothing is drawn from the generator for an empty call. With a count of 4, particle i starts i
  // quarters of a turn after this angle, plus up to an eighth at random.
  const float firstAngle = count > 0 ? NextRandom() : 0;
  for (int i = 0; i < count && std::ssize(particles) < maxParticles; ++i) {
    // Those that begin together are spread all around.
    const float angle =
        6.2831855f * (firstAngle + (static_cast<float>(i) + NextRandom() / 2) / static_cast<float>(count));
    const float rise = NextRandom();
    Vector3 out{std::cos(angle), 0, std::sin(angle)};
    if (shape == Shape::CIRCLE) std::swap(out.y, out.z);
    // The height 2 * rise - 1 is spread evenly and the root is the matching circle's radius, so
    // out has length 1: at rise 0.5 the height is 0 and the radius 1.
    if (shape == Shape::SPHERE) out = out * std::sqrt(4 * rise * (1 - rise)) + Vector3::Up() * (2 * rise - 1);
    Vector3 direction = out;
    // At rise 0 this points mostly outwards (1 out, 0.3 up), near rise 1 mostly upwards (0.5 out,
    // 1.3 up).
    if (shape == Shape::FOUNTAIN) direction = out * (1 - rise / 2) + Vector3::Up() * (0.3f + rise);
    if (shape == Shape::RISE) direction = Vector3::Up() * (0.6f + 0.4f * rise);
    const Vector3 share{NextRandom() - 0.5f, NextRandom() - 0.5f, NextRandom() - 0.5f};
    Particle& particle =
        particles.emplace_back(Particle{origin + out * radius + Scale(boxSize, share), direction * startSpeed,
                                        startColor, startSize * (1 - NextRandom() * sizeVariety), 0, lifetime});
    // The reference above holds only until the next emplace_back, so the spin is set within the
    // same round.
    if (spin == 0) continue;
    particle.angle = NextRandom() * 360;
    // A lone particle of a system without a rate turns at exactly spin; others get a random speed
    // between -spin and spin.
    particle.spin = count == 1 && rate == 0 ? spin : spin * (2 * NextRandom() - 1);
  }
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restarts) {
  ForChildren(withChildren, [&](ParticleSystem& s) { s.Simulate(seconds, false, restarts); });
  if (restarts) {
    particles.clear();
    // Play resets the clock and the burst only from STOPPED.
    state_ = State::STOPPED;
  }
  Play(false);
  // In steps, so that a long way gives the same picture as playing there.
  for (float left = seconds; left > 0; left -= 0.05f) Advance(std::min(left, 0.05f));
  // Advance may have stopped a finished round; it is paused all the same, so that OnUpdate leaves
  // the picture as it is.
  state_ = State::PAUSED;
}

void ParticleSystem::OnEnable() {
  if (playsAtOnce) Play(false);
}

void ParticleSystem::OnUpdate() {
  // This runs while paused too, so that lastPlace_ keeps up with the object. Stopped systems still
  // advance below, which lets their live particles end.
  if (staysBehind) LeaveParticlesBehind();
  if (state_ != State::PAUSED) Advance(GameTime().DeltaTime() * speed);
}

void ParticleSystem::LeaveParticlesBehind() {
  // The old place seen from the new one is the shift that cancels the move: from x = 2 to 5,
  // unturned and unscaled, it is -3.
  const Vector3 back = GetTransform().ToLocal(std::exchange(lastPlace_, GetTransform().Position()));
  for (Particle& particle : particles) particle.position += back;
}

void ParticleSystem::MoveParticles(float seconds) {
  if (particles.empty()) return;
  const Quaternion turn = Quaternion::FromAxis(Vector3::Up(), orbit * seconds);
  // Exponential decay makes the loss independent of how the time is cut into steps; a drag of 1
  // leaves about 37% after a second.
  const float kept = std::exp(-drag * seconds);
  for (Particle& particle : particles) {
    particle.age += seconds;
    particle.angle += particle.spin * seconds;
    particle.velocity = particle.velocity * kept - Vector3::Up() * (gravity * seconds);
    particle.position += particle.velocity * seconds;
    if (orbit != 0) particle.position = turn * particle.position, particle.velocity = turn * particle.velocity;
  }
  // Particles that remain are younger than their lifetime, which keeps the share lived below 1 for
  // ColorOf and Draw.
  std::erase_if(particles, [](const Particle& p) { return p.age >= p.lifetime; });
}

void ParticleSystem::Advance(float seconds) {
  // Moving comes before emitting, so new particles are first shown where they began.
  MoveParticles(seconds);
  if (state_ != State::PLAYING) return;
  time_ += seconds;
  if (loops && time_ >= duration) {
    // The surplus is carried into the next round: 2.1 with a duration of 2 gives 0.1. A duration
    // of zero would make fmod return NaN.
    time_ = duration > 0 ? std::fmod(time_, duration) : 0;
    hasBurst_ = false;
  }
  // This stands before the end check, so a round shorter than one step still gets its burst. The
  // exchange marks it as done even with emission off.
  if (time_ >= delay && !std::exchange(hasBurst_, true) && isEmissionEnabled) Emit(burst);
  if (!loops && time_ >= duration) {
    // The clock waits at the end, and the system counts as playing until its last particle is
    // gone.
    time_ = duration;
    if (particles.empty()) state_ = State::STOPPED;
    return;
  }
  if (time_ < delay) return;
  // Fractions are kept for later: a rate of 30 with steps of 0.05 gives 1.5, so one particle now
  // and two at the next step.
  toEmit_ += isEmissionEnabled ? rate * seconds : 0;
  Emit(static_cast<int>(toEmit_));
  toEmit_ -= std::floor(toEmit_);
}

// Only the settings are copied; live particles, clock and state stay the copy's own. A new setting
// must be added here by hand.
void ParticleSystem::CopyFrom(const ParticleSystem& o, const Copies&) {
  Renderer::CopyFrom(o);
  duration = o.duration;
  loops = o.loops, playsAtOnce = o.playsAtOnce;
  speed = o.speed, rate = o.rate, burst = o.burst;
  lifetime = o.lifetime, startSpeed = o.startSpeed, startSize = o.startSize;
  boxSize = o.boxSize;
  origin = o.origin, shape = o.shape, radius = o.radius, delay = o.delay, maxParticles = o.maxParticles;
  sizeVariety = o.sizeVariety, growth = o.growth, gravity = o.gravity, drag = o.drag, spin = o.spin, orbit = o.orbit;
  fadeInShare = o.fadeInShare, holdShare = o.holdShare;
  liesFlat = o.liesFlat, pointsAhead = o.pointsAhead, staysBehind = o.staysBehind;
  startColor = o.startColor, endColor = o.endColor;
  seed_ = static_cast<unsigned>(Ticket()) * 2654435761u;  // copies that play side by side differ
  sheetFrame = o.sheetFrame, sheetColumns = o.sheetColumns, sheetRows = o.sheetRows;
  isEmissionEnabled = o.isEmissionEnabled;
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
  // Fading out never starts before fading in has ended, whatever holdShare says.
  const float lived = particle.age / particle.lifetime, fadesFrom = std::max(fadeInShare, holdShare);
  Color color = endColor ? Lerp(particle.color, *endColor, lived) : particle.color;
  if (lived < fadeInShare) color.a *= lived / fadeInShare;
  // With fadesFrom at 0.5, a particle that has lived 0.75 of its time shows half its alpha. At 1
  // it does not fade out, and the division is not reached.
  if (lived > fadesFrom) color.a *= (1 - lived) / (1 - fadesFrom);
  return color;
}

void ParticleSystem::Draw(const View& view) {
  const Material* material = SharedMaterial().get();
  if (particles.empty() || (material && material->IsDestroyed())) return;
  const Blend blend = material && material->isAdditive ? Blend::ADDITIVE : Blend::NORMAL;
  const Texture* texture = material ? material->MainTexture().get() : nullptr;
  const int columns = std::max(sheetColumns, 1), rows = std::max(sheetRows, 1);
  const int frame = std::clamp(sheetFrame, 0, columns * rows - 1);
  const float width = 1 / static_cast<float>(columns), height = 1 / static_cast<float>(rows);
  // Frames are counted row by row: frame 5 of a sheet with 4 columns and 2 rows lies at 0.25, 0.5.
  const Rectangle uv{static_cast<float>(frame % columns) * width, static_cast<float>(frame / columns) * height, width,
                     height};
  const Affine& toWorld = GetTransform().LocalToWorld();
  const float scale = std::abs(GetTransform().Scale().x);
  const Color tint = Tint();
  for (const Particle& particle : particles) {
    const Vector3 place = toWorld.Point(particle.position);
    const Color color = ColorOf(particle) * tint;
    Vector2 pixel, right, down;
    if (color.a <= 0 || !view.ToPixel(place, pixel)) continue;
    const float lived = particle.age / particle.lifetime;
    // Growth is quick at first and then slows: halfway through life, 0.75 of it is reached, so a
    // growth of 3 gives 2.5 times the size.
    const float size = particle.size * Lerp(1, growth, lived * (2 - lived));
    float angle = particle.angle;
    // Projects a point a hundredth of a second ahead and takes the angle on the screen, 0 for
    // upwards and 90 for right; it replaces the particle's own angle.
    if (pointsAhead && view.ToPixel(toWorld.Point(particle.position + particle.velocity * 0.01f), down))
      angle = std::atan2(down.x - pixel.x, pixel.y - down.y) * 57.29578f;
    const float pixels = scale * view.PixelsPerUnit(place);
    Matrix matrix{pixels, 0, 0, pixels, pixel.x, pixel.y};
    // The axes become the projected x and -z axes of the object. If either cannot be projected,
    // the matrix that faces the camera stays.
    if (liesFlat && view.ToPixel(place + toWorld.x, right) && view.ToPixel(place - toWorld.z, down))
      matrix = {right.x - pixel.x, right.y - pixel.y, down.x - pixel.x, down.y - pixel.y, pixel.x, pixel.y};
    if (angle != 0) matrix = matrix * Matrix::From(0, 0, 1, 1, angle);
    const Rectangle area{-size / 2, -size / 2, size, size};
    if (texture)
      DrawPicture(view.painter, *texture, matrix, area, color, uv, blend);
    else
      DrawEllipse(view.painter, matrix, area, color, blend);
  }
}

}  // namespace engine

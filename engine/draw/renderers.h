// The things that stand in a scene: meshes, sprites, lines, texts and particles.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/shapes.h"
#include "engine/draw/text_layout.h"

namespace engine {

struct Mesh {
  std::vector<Vector3> vertices;
  std::vector<Vector2> uvs;   // shares of the texture from its lower left corner
  std::vector<Color> colors;  // white where there are none
  std::vector<uint16_t> triangles;

  static std::shared_ptr<Mesh> Quad(float width = 1, float height = 1);  // upright, facing backwards, centred
  static std::shared_ptr<Mesh> Box(const Vector3& size);                 // centred; its sides are shaded
  // Open at both ends, standing on the origin.
  static std::shared_ptr<Mesh> Tube(float lowerRadius, float upperRadius, float height, int corners = 24);
};

class MeshRenderer : public Renderer {
 public:
  const std::shared_ptr<Mesh>& SharedMesh() const { return mesh_; }
  void SetSharedMesh(std::shared_ptr<Mesh> mesh);
  Mesh& OwnMesh();  // a copy is made at the first call

  void Draw(const View& view) override;
  WorldBox Bounds() const override;
  void CopyFrom(const MeshRenderer& original, const Copies& copies);

 private:
  std::shared_ptr<Mesh> mesh_;
  bool ownsMesh_ = false;
};

// A picture or a part of one, with the borders that keep their size.
struct SpriteImage {
  std::string name;
  std::shared_ptr<Texture> texture;
  Rectangle uv{0, 0, 1, 1};  // shares from the upper left corner
  Borders borders;
  float pixelsPerUnit = 100;
  Vector2 pivot{0.5f, 0.5f};  // shares from the lower left corner

  float Width() const { return texture ? uv.width * static_cast<float>(texture->Width()) : 0; }
  float Height() const { return texture ? uv.height * static_cast<float>(texture->Height()) : 0; }
};

class SpriteRenderer : public Renderer {
 public:
  std::shared_ptr<const SpriteImage> sprite;
  Color color;
  Vector2 size{0, 0};  // in units; zero: the sprite's own. Borders keep their size.

  void Draw(const View& view) override;
  WorldBox Bounds() const override;
  void CopyFrom(const SpriteRenderer& original, const Copies& copies);

 private:
  Vector2 ShownSize() const;
};

class LineRenderer : public Renderer {
 public:
  std::vector<Vector3> positions;  // in the world
  float width = 0.5f;
  Color color;

  void Draw(const View& view) override;
  void CopyFrom(const LineRenderer& original, const Copies& copies);
};

// One text in the world, centred on its object; it always faces the camera's picture upright.
class TextRenderer : public Renderer {
 public:
  std::string text;
  std::string font;  // none: the default face
  float size = 1;    // in units
  Color color;
  Color edge{0, 0, 0, 0};  // around its letters

  void Draw(const View& view) override;
  void CopyFrom(const TextRenderer& original, const Copies& copies);
};

// A clock that lasts `duration`, and a few soft sparks that follow it. Code may place the live particles itself.
class ParticleSystem : public Renderer {
 public:
  struct Particle {
    Vector3 position, velocity;  // relative to the object
    Color color;
    float size = 0.2f;
    float age = 0, lifetime = 1;
    float angle = 0, spin = 0;  // degrees, and degrees a second
  };
  // Where particles go: up and outwards, everywhere, outwards along the ground, outwards in the x-y plane, straight up.
  enum class Shape : uint8_t { FOUNTAIN, SPHERE, RING, CIRCLE, RISE };

  float duration = 1;
  bool loops = false;
  bool playsAtOnce = true;  // when it is enabled
  float speed = 1;
  float rate = 0;  // particles for each second
  int burst = 8;   // particles at the beginning of each round
  float lifetime = 0.6f;
  float startSpeed = 1, startSize = 0.2f;
  Vector3 boxSize;  // within which particles begin
  Vector3 origin;
  Shape shape = Shape::FOUNTAIN;
  float radius = 0;  // they begin that far out
  float delay = 0;   // of the burst and the rate, within each round
  int maxParticles = 1000;
  float sizeVariety = 0.5f;  // the share by which a particle may be smaller
  float growth = 1;          // its last size against its first
  float gravity = 0, drag = 0;
  float spin = 0, orbit = 0;             // degrees a second: at most, about itself; about the upright axis
  float fadeInShare = 0, holdShare = 0;  // of its life: until it has appeared, and until it begins to fade
  bool liesFlat = false;                 // on the ground, instead of facing the camera
  bool pointsAhead = false;              // its picture's top leads the way
  bool staysBehind = false;              // when the object moves on
  Color startColor;
  std::optional<Color> endColor;
  int sheetFrame = 0, sheetColumns = 1, sheetRows = 1;  // which picture of its texture's sheet is shown
  bool isEmissionEnabled = true;
  std::vector<Particle> particles;

  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true);  // no new particles; the live ones end in their time
  void Clear(bool withChildren = true);
  void Emit(int count);
  // Goes that far on, from the start when asked to, and pauses there.
  void Simulate(float seconds, bool withChildren = true, bool restarts = true);

  float Time() const { return time_; }
  void SetTime(float seconds) { time_ = seconds; }
  bool IsPlaying() const { return state_ == State::PLAYING; }
  bool IsPaused() const { return state_ == State::PAUSED; }
  bool IsStopped() const { return state_ == State::STOPPED; }
  bool IsAlive() const { return !particles.empty() || (IsPlaying() && (loops || time_ < duration)); }

  void Draw(const View& view) override;
  void CopyFrom(const ParticleSystem& original, const Copies& copies);

 private:
  enum class State : uint8_t { STOPPED, PLAYING, PAUSED };
  void OnEnable() override;
  void OnUpdate() override;
  void Advance(float seconds);
  void MoveParticles(float seconds);
  void LeaveParticlesBehind();
  float NextRandom();  // 0 to 1
  Color ColorOf(const Particle& particle) const;
  template <class Action>
  void ForChildren(bool withChildren, Action action);

  State state_ = State::STOPPED;
  float time_ = 0, toEmit_ = 0;
  bool hasBurst_ = false;  // in this round
  Vector3 lastPlace_;
  unsigned seed_ = 1;
};

}  // namespace engine

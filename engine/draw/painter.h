// The one way onto a picture or the screen: textured, tinted triangles, later ones above earlier ones.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/draw/color.h"
#include "engine/draw/rectangle.h"
#include "engine/draw/texture.h"

namespace engine {

enum class Blend : uint8_t { NORMAL, ADDITIVE };

struct Vertex {
  float x = 0, y = 0;  // pixels from the upper left corner
  float u = 0, v = 0;  // shares of the texture's size from its upper left corner
  Pixel tint = 0xFFFFFFFF;
};

class Painter {
 public:
  virtual ~Painter() = default;

  virtual int Width() const = 0;
  virtual int Height() const = 0;

  // Three indices a triangle. Without a texture the tint alone is drawn.
  virtual void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
                    Blend blend = Blend::NORMAL) = 0;
  // Whether something there would be seen: asked before more than a few triangles are made.
  virtual bool Sees(const Rectangle& pixels) const { return !Intersection(pixels, clip_).IsEmpty(); }
  // Replaces what lies in the clip rectangle.
  virtual void Clear(const Color& color) = 0;

  // Nothing outside it is drawn. At first it is the whole picture.
  const Rectangle& Clip() const { return clip_; }
  void SetClip(const Rectangle& clip);

 protected:
  virtual void ClipChanged() {}
  Rectangle clip_;
};

// Narrows the clip rectangle as long as it lives.
class ClipScope {
 public:
  ClipScope(Painter& painter, const Rectangle& rectangle) : painter_(painter), before_(painter.Clip()) {
    painter.SetClip(Intersection(before_, rectangle));
  }
  ~ClipScope() { painter_.SetClip(before_); }
  ClipScope(const ClipScope&) = delete;
  ClipScope& operator=(const ClipScope&) = delete;

 private:
  Painter& painter_;
  Rectangle before_;
};

// Draws into a picture in memory, which must outlive the painter.
std::unique_ptr<Painter> PaintInto(Texture& target);

}  // namespace engine

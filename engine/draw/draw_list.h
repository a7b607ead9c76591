// What the cameras draw, noted down before any pixel is touched. So it shows where a picture differs from the last one,
// and only there it has to be drawn again.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/painter.h"

namespace engine {

// Whole pixels from the upper left corner; the last column and row lie before `right` and `bottom`.
struct PixelArea {
  int left = 0, top = 0, right = 0, bottom = 0;
  bool IsEmpty() const { return left >= right || top >= bottom; }
};
PixelArea Intersection(const PixelArea& a, const PixelArea& b);

// Leaves everything outside that area as it is. Inside it, each pixel becomes what it would be without.
std::unique_ptr<Painter> PaintInto(Texture& target, const PixelArea& within);

class DrawList final : private Painter {
 public:
  // Looks at all cameras anew, for a picture of that size. Returns where it differs from the last one: areas that do
  // not overlap, and the whole picture at first and when its size is another.
  const std::vector<PixelArea>& Renew(int width, int height);
  // Of the list everything that reaches into the area. Only before anything else has changed since Renew.
  void DrawInto(Painter& painter, const PixelArea& area) const;
  // The last picture is lost: the next one differs everywhere.
  void Forget() { last_.clear(); }

 private:
  struct Command {
    const Texture* texture = nullptr;
    size_t firstVertex = 0, vertices = 0, firstCorner = 0, corners = 0;  // none: the clip rectangle is cleared
    Blend blend = Blend::NORMAL;
    Color color;
    Rectangle clip;
    PixelArea area;  // that it may touch
  };

  int Width() const override { return width_; }
  int Height() const override { return height_; }
  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override;
  void Clear(const Color& color) override;
  void ClipChanged() override;
  void Mark(const PixelArea& area, uint64_t sum);
  void FindDifferences();

  int width_ = 0, height_ = 0, columns_ = 0;
  PixelArea clipArea_;
  std::vector<Command> commands_;
  std::vector<Vertex> vertices_;
  std::vector<uint16_t> triangles_;
  // A check sum for each tile of the picture, over all that touches it.
  std::vector<uint64_t> sums_, last_;
  std::vector<PixelArea> differences_;
};

// A picture in memory of what the cameras see.
class KeptPicture {
 public:
  // Brings it up to date, and returns where it has changed.
  const std::vector<PixelArea>& Renew(int width, int height);
  const Texture& Get() const { return *picture_; }

 private:
  DrawList list_;
  std::unique_ptr<Texture> picture_;
};

}  // namespace engine

/*
 * Records what the cameras draw and finds out which parts of the picture differ from the time
 * before, so that only those are painted again. During Renew the list is itself the painter handed
 * to DrawCameras: Clear and Draw store commands and mix a sum of what they draw into the tiles it
 * touches. FindDifferences compares these sums with the last ones and joins differing tiles into
 * areas. KeptPicture then has DrawInto replay the commands for those areas, while the rest of its
 * texture stays as it was.
 */
#include "engine/draw/draw_list.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/draw/camera.h"
#include "engine/draw/texture_trace.h"

namespace engine {

namespace {

constexpr int TILE = 32;

// The two numbers differ, so that swapped arguments give another result, and folding the upper
// half of the product into the lower lets high bits count too.
uint64_t Mix(uint64_t a, uint64_t b) {
  const auto product = static_cast<unsigned __int128>(a ^ 0x9E3779B97F4A7C15u) * (b ^ 0xD6E8FEB86659FD93u);
  return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

uint64_t Mix(uint64_t sum, const Rectangle& area) {
  // The bits of the floats are taken, not rounded values, so even a shift by a fraction of a pixel
  // changes the sum.
  return Mix(Mix(sum, std::bit_cast<uint64_t>(std::array{area.x, area.y})),
             std::bit_cast<uint64_t>(std::array{area.width, area.height}));
}

uint64_t Mix(uint64_t sum, const Vertex& vertex) {
  return Mix(sum + std::bit_cast<uint64_t>(std::array{vertex.x, vertex.y}),
             std::bit_cast<uint64_t>(std::array{vertex.u, vertex.v}) + vertex.tint * 0xA24BAED4963EE407u);
}

// Every pixel that these corners may touch, soft edges included.
PixelArea Around(std::span<const Vertex> vertices, std::span<const uint16_t> corners, const PixelArea& within) {
  const Vertex& first = vertices[corners[0]];
  float left = first.x, right = first.x, top = first.y, bottom = first.y;
  for (const uint16_t corner : corners.subspan(1)) {
    const Vertex& vertex = vertices[corner];
    left = std::min(left, vertex.x), right = std::max(right, vertex.x);
    top = std::min(top, vertex.y), bottom = std::max(bottom, vertex.y);
  }
  // An infinite corner leaves no box to work out, so everything within the clip counts as touched.
  if (!std::isfinite(left + right + top + bottom)) return within;
  // Clamped while still a float, because a place far outside might not fit into an int.
  const auto edge = [](float place, int low, int high) {
    return static_cast<int>(std::clamp(place, static_cast<float>(low), static_cast<float>(high)));
  };
  // Right and bottom are exclusive. From 3.7 to 10.4 gives 2 and 12, so pixels 2 to 11 are
  // covered, with a margin on both sides.
  return {edge(left - 1, within.left, within.right), edge(top - 1, within.top, within.bottom),
          edge(right + 2, within.left, within.right), edge(bottom + 2, within.top, within.bottom)};
}

PixelArea Union(const PixelArea& a, const PixelArea& b) {
  if (a.IsEmpty()) return b;
  return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

}  // namespace

PixelArea Intersection(const PixelArea& a, const PixelArea& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

const std::vector<PixelArea>& DrawList::Renew(int width, int height) {
  if (width != width_ || height != height_) Forget();
  width_ = width, height_ = height;
  // Rounded up, so a narrower last tile counts: a width of 100 makes 4 columns.
  columns_ = (width + TILE - 1) / TILE;
  commands_.clear();
  vertices_.clear();
  triangles_.clear();
  sums_.assign(static_cast<size_t>(columns_) * ((height + TILE - 1) / TILE), 0);
  SetClip({0, 0, static_cast<float>(width), static_cast<float>(height)});
  Clear({0, 0, 0, 1});
  DrawCameras(*this);
  FindDifferences();
  // The new sums become those to compare with next time, which must wait until the differences are
  // found.
  sums_.swap(last_);
  return differences_;
}

void DrawList::ClipChanged() {
  const auto edge = [](float place, int size) {
    return static_cast<int>(std::clamp(std::round(place), 0.0f, static_cast<float>(size)));
  };
  clipArea_ = {edge(clip_.x, width_), edge(clip_.y, height_), edge(clip_.Right(), width_),
               edge(clip_.Bottom(), height_)};
}

void DrawList::Clear(const Color& color) {
  if (clipArea_.IsEmpty()) return;
  // Stored without corners, by which DrawInto tells it from a drawing; Draw never stores fewer
  // than three.
  commands_.push_back({.color = color, .clip = clip_, .area = clipArea_});
  Mark(clipArea_, Mix(ToPixel(color), 1));
}

void DrawList::Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
                    Blend blend) {
  if (clipArea_.IsEmpty() || triangles.size() < 3) return;
  const bool isAlone = vertices.size() <= 4;  // then its edges are soft
  // What all shapes of this call have in common. The clip belongs to it, since a moved clip can
  // change the picture while the corners stay.
  const uint64_t look = Mix(Mix(texture ? TextureTrace::Of(*texture).look : 0,
                                static_cast<uint64_t>(blend) * 2 + static_cast<uint64_t>(isAlone)),
                            clip_);
  PixelArea all;
  for (size_t i = 0; i + 3 <= triangles.size();) {
    const uint16_t* t = &triangles[i];
    // Painters treat two triangles that make up a quadrangle as one shape.
    const bool isQuad = i + 6 <= triangles.size() && t[3] == t[0] && t[4] == t[2];
    // The corners 0 1 2 0 2 3 become 0 1 2 3. A single triangle repeats its last corner to fill
    // the four places, and isQuad goes into the sum to keep the two cases apart.
    const uint16_t corners[] = {t[0], t[1], t[2], isQuad ? t[5] : t[2]};
    i += isQuad ? 6 : 3;
    const PixelArea area = Around(vertices, corners, clipArea_);
    if (area.IsEmpty()) continue;
    uint64_t sum = look + static_cast<uint64_t>(isQuad);
    for (const uint16_t corner : corners) sum = Mix(sum, vertices[corner]);
    // Marked shape by shape rather than with the box around all, so that shapes far apart do not
    // touch the tiles between them.
    Mark(area, sum);
    all = Union(all, area);
  }
  if (all.IsEmpty()) return;
  // The sizes before appending are where this command's share begins. Its corners go on counting
  // from its own first vertex, as DrawInto hands over just that share.
  commands_.push_back(
      {texture, vertices_.size(), vertices.size(), triangles_.size(), triangles.size(), blend, {}, clip_, all});
  vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
  triangles_.insert(triangles_.end(), triangles.begin(), triangles.end());
}

// The order counts: what lies above something else looks different below it.
void DrawList::Mark(const PixelArea& area, uint64_t sum) {
  // The right and bottom edges are exclusive: an area from 0 to 32 ends in tile 0, and without the
  // -1 it would mark tile 1 too. Callers must not pass an empty area.
  const int right = (area.right - 1) / TILE, bottom = (area.bottom - 1) / TILE;
  for (int row = area.top / TILE; row <= bottom; ++row) {
    uint64_t* tiles = &sums_[static_cast<size_t>(row) * columns_];
    // Multiplying after each addition makes the order matter, as an earlier sum has been
    // multiplied more often than a later one.
    for (int column = area.left / TILE; column <= right; ++column)
      tiles[column] = (tiles[column] + sum) * 0xD1342543DE82EF95u;
  }
}

// Tiles side by side make up one area, and so do equal ones below each other.
void DrawList::FindDifferences() {
  differences_.clear();
  const PixelArea whole{0, 0, width_, height_};
  // There is nothing of the same size to compare with, so everything is drawn.
  if (last_.size() != sums_.size()) {
    differences_.push_back(whole);
    return;
  }
  for (int row = 0; row * TILE < height_; ++row) {
    const size_t start = static_cast<size_t>(row) * columns_;
    const auto differs = [&](int column) { return sums_[start + column] != last_[start + column]; };
    for (int column = 0; column < columns_; ++column) {
      if (!differs(column)) continue;
      const int first = column;
      while (column + 1 < columns_ && differs(column + 1)) ++column;
      // Cuts the last tiles to the picture: at a width of 100 the fourth one runs from 96 to 100.
      const PixelArea run = Intersection({first * TILE, row * TILE, (column + 1) * TILE, (row + 1) * TILE}, whole);
      // Rows come from top to bottom, so an area ending where this run starts was reached by the
      // row before. Columns 2 and 3 differing in rows 0 and 1 give one area from 64, 0 to 128, 64.
      const auto above = std::ranges::find_if(differences_, [&](const PixelArea& area) {
        return area.bottom == run.top && area.left == run.left && area.right == run.right;
      });
      if (above == differences_.end())
        differences_.push_back(run);
      else
        above->bottom = run.bottom;
    }
  }
}

void DrawList::DrawInto(Painter& painter, const PixelArea& area) const {
  for (const Command& command : commands_) {
    // The area only picks commands here; the clip set below is the command's own, so the painter
    // must itself keep to the area. The recorded order is kept, since later commands lie above
    // earlier ones.
    if (Intersection(command.area, area).IsEmpty()) continue;
    painter.SetClip(command.clip);
    if (command.corners == 0)
      painter.Clear(command.color);
    else
      painter.Draw(command.texture, {&vertices_[command.firstVertex], command.vertices},
                   {&triangles_[command.firstCorner], command.corners}, command.blend);
  }
}

const std::vector<PixelArea>& KeptPicture::Renew(int width, int height) {
  if (!picture_ || picture_->Width() != width || picture_->Height() != height) {
    picture_ = std::make_unique<Texture>(width, height, "Screen");
    // The new texture holds nothing of the last picture, so the old sums must not make any tile
    // count as unchanged.
    list_.Forget();
  }
  const std::vector<PixelArea>& changed = list_.Renew(width, height);
  for (const PixelArea& area : changed) list_.DrawInto(*PaintInto(*picture_, area), area);
  return changed;
}

}  // namespace engine

/*
 * Keeps an atlas of icons current by repainting just the cells whose content has changed. The
 * setters store the icon or its ice and raise the cell's bit in `dirty_`; Rendering goes through
 * the raised bits, draws the mark and then the character, freezes the pixels if needed, and clears
 * the bits.
 */
#include "game/stage/sequence/atlas_camera.h"

#include <algorithm>

#include "engine/draw/painter.h"

namespace game {
namespace {

constexpr int COLUMNS = 4;
// Where the tribe's mark shows through, in shares of a cell from its upper left corner.
constexpr Rectangle TRIBE_PLACE{122 / 256.0f, 122 / 256.0f, 80 / 256.0f, 80 / 256.0f};

void DrawPicture(Painter& painter, const Texture* picture, const Rectangle& place) {
  if (!picture) return;
  const float right = place.x + place.width, bottom = place.y + place.height;
  const Vertex corners[] = {
      {place.x, place.y, 0, 0}, {right, place.y, 1, 0}, {right, bottom, 1, 1}, {place.x, bottom, 0, 1}};
  // Both triangles share the diagonal from the upper left to the lower right corner.
  constexpr uint16_t Triangles[] = {0, 1, 2, 0, 2, 3};
  painter.Draw(picture, corners, Triangles);
}

// Grey, brighter, and tinted pale blue.
void PaintFrozen(Texture& texture, int left, int top, int size) {
  const Color ice{163 / 255.0f, 1, 251 / 255.0f, 1};
  for (int y = top; y < top + size; ++y) {
    // Pixel rows count from the bottom, cells from the top: in a texture 1024 high, y = 0 is row
    // 1023.
    const int row = texture.Height() - 1 - y;
    for (int x = left; x < left + size; ++x) {
      const Color color = texture.GetPixel(x, row);
      // The strongest channel gives the brightness: (0.4, 0.6, 0.2) becomes 0.81, and from about
      // 0.74 on it is capped at 1.
      const float value = std::min(1.0f, std::max({color.r, color.g, color.b}) * 1.35f);
      texture.SetPixel(x, row, {ice.r * value, ice.g * value, ice.b * value, color.a});
    }
  }
}

}  // namespace

void RenderTextureCamera::SetCharaIcon(int index, std::shared_ptr<Texture> texture, Tribe tribe) {
  CharaIcon& icon = icons_.at(index);
  // The ice flag stays, so a new picture in a frozen cell is painted frozen.
  icon.chara = std::move(texture);
  icon.tribe = tribe;
  dirty_ |= 1u << index;
}

void RenderTextureCamera::ChangeIce(int index, bool isIced) {
  // An index out of range or an empty cell is ignored here, whereas SetCharaIcon throws for a bad
  // index.
  if (index < 0 || index >= SLOTS || !icons_[index].chara) return;
  if (std::exchange(icons_[index].isIced, isIced) != isIced) dirty_ |= 1u << index;
}

void RenderTextureCamera::SetIce(int index) {
  ChangeIce(index, true);
}

void RenderTextureCamera::RemoveIce(int index) {
  ChangeIce(index, false);
}

void RenderTextureCamera::RemoveIceAll() {
  for (int index = 0; index < SLOTS; ++index) RemoveIce(index);
}

void RenderTextureCamera::Rendering() {
  // Without a target the bits stay raised, and the cells are drawn once there is one.
  if (!target || !IsDirty()) return;
  const int size = target->Width() / COLUMNS;
  const auto side = static_cast<float>(size);
  for (int index = 0; index < SLOTS; ++index) {
    if (!(dirty_ >> index & 1)) continue;
    const CharaIcon& icon = icons_[index];
    // With cells of 256 pixels, index 6 lies at left 512, top 256.
    const int left = index % COLUMNS * size, top = index / COLUMNS * size;
    const Rectangle cell{static_cast<float>(left), static_cast<float>(top), side, side};
    {
      // The block ends the painter's life before PaintFrozen reads the pixels back.
      const std::unique_ptr<Painter> painter = PaintInto(*target);
      painter->SetClip(cell);
      painter->Clear({0, 0, 0, 0});
      if (!icon.chara) continue;
      const auto tribe = static_cast<std::size_t>(icon.tribe);
      DrawPicture(*painter, tribe < tribeIcons.size() ? tribeIcons[tribe].get() : nullptr,
                  {cell.x + TRIBE_PLACE.x * side, cell.y + TRIBE_PLACE.y * side, TRIBE_PLACE.width * side,
                   TRIBE_PLACE.height * side});
      DrawPicture(*painter, icon.chara.get(), cell);
    }
    if (icon.isIced) PaintFrozen(*target, left, top, size);
  }
  target->Changed();
  dirty_ = 0;
}

}  // namespace game

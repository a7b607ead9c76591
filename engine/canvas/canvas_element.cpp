/*
 * Paints the contents of canvas rectangles: sprites, plain plates, raw textures and texts. Paint
 * gets a matrix that starts at the rectangle's upper left corner and a tint in which the element's
 * colour and the fading above it are already multiplied. Pictures are drawn directly from their
 * fields. Texts go through a cached layout that Renew replaces when an input to it changes; Fitted
 * shortens it if asked to, LaidOut positions it within the margins, and measuring keeps a second
 * cache so that it does not displace the painted one.
 */
#include "engine/canvas/canvas_element.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/text.h"

namespace engine {
namespace {

void PaintTiled(Painter& painter, const SpriteImage& sprite, const Matrix& matrix, Vector2 size, const Color& tint,
                Blend blend) {
  const float width = sprite.Width(), height = sprite.Height();
  // Steps of zero width or height would never end the loops below.
  if (width < 1 || height < 1) return;
  for (float y = 0; y < size.y; y += height) {
    for (float x = 0; x < size.x; x += width) {
      // The last column and row are cut, not squeezed: 250 across with tiles of 100 gives tiles at
      // 0, 100 and 200, the last with a share of 0.5, so 50 wide and showing half of the uv.
      const float shareX = std::min(1.0f, (size.x - x) / width), shareY = std::min(1.0f, (size.y - y) / height);
      DrawPicture(painter, *sprite.texture, matrix, {x, y, width * shareX, height * shareY}, tint,
                  {sprite.uv.x, sprite.uv.y, sprite.uv.width * shareX, sprite.uv.height * shareY}, blend);
    }
  }
}

void PaintOutline(Painter& painter, const TextLayout& layout, const Matrix& matrix, float width, const Color& color) {
  // Six directions, 60 degrees apart. The shift is applied before `matrix`, so the outline's width
  // scales with the text.
  constexpr Vector2 AROUND[] = {{1, 0}, {0.5f, 0.87f}, {-0.5f, 0.87f}, {-1, 0}, {-0.5f, -0.87f}, {0.5f, -0.87f}};
  for (const Vector2 way : AROUND)
    DrawText(painter, layout, matrix * Matrix::Moved(way.x * width, way.y * width), color);
}

}  // namespace

void CanvasElement::CopyFrom(const CanvasElement& original) {
  color = original.color;
  takesPointer = original.takesPointer;
  pointerPadding = original.pointerPadding;
}

// --- pictures

void CanvasImage::SetNativeSize() {
  if (Shown()) RectOf(Object()).SetSize({Shown()->Width(), Shown()->Height()});
}

Vector2 CanvasImage::PreferredSize(float) const {
  return Shown() ? Vector2{Shown()->Width(), Shown()->Height()} : Vector2{};
}

void CanvasImage::Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const {
  if (material && material->IsDestroyed()) return;
  const Color ink = material ? tint * material->Tint() : tint;
  const Blend blend = isAdditive || (material && material->isAdditive) ? Blend::ADDITIVE : Blend::NORMAL;
  // A fillAmount of 0.25 on a width of 200 leaves 50. The uv is cut by the same share further
  // down, so the picture is cropped instead of squeezed.
  const float share = kind == Kind::FILLED ? std::clamp(fillAmount, 0.0f, 1.0f) : 1;
  const Rectangle area{0, 0, size.x * share, size.y};
  if (area.IsEmpty()) return;
  const SpriteImage* shown = Shown();
  // Without a picture a plate is drawn, shaded from `top` to `bottom`, with the frame after it so
  // that it lies on top.
  if (!shown || !shown->texture) {
    DrawRectangle(painter, matrix, area, {ink * top, ink * bottom}, cornerRadius, blend);
    if (edgeWidth > 0) DrawFrame(painter, matrix, area, edgeWidth, ink * edge, cornerRadius, blend);
  } else if (kind == Kind::SLICED) {
    DrawNineSlice(painter, *shown->texture, shown->borders, matrix, area, ink, 1, blend);
  } else if (kind == Kind::TILED) {
    // `size` equals the area here, since only FILLED has a share below 1.
    PaintTiled(painter, *shown, matrix, size, ink, blend);
  } else {
    const Rectangle uv{shown->uv.x, shown->uv.y, shown->uv.width * share, shown->uv.height};
    DrawPicture(painter, *shown->texture, matrix, area, ink, uv, blend);
  }
}

void CanvasImage::CopyFrom(const CanvasImage& original, const Copies&) {
  CanvasElement::CopyFrom(original);
  // Sprites and the material are shared with the original, not duplicated, so a change to the
  // material's tint shows in both.
  sprite = original.sprite;
  overrideSprite = original.overrideSprite;
  material = original.material;
  kind = original.kind;
  isAdditive = original.isAdditive;
  fillAmount = original.fillAmount;
  cornerRadius = original.cornerRadius;
  edgeWidth = original.edgeWidth;
  top = original.top;
  bottom = original.bottom;
  edge = original.edge;
}

void CanvasRawImage::Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const {
  if (texture) DrawPicture(painter, *texture, matrix, {0, 0, size.x, size.y}, tint, uv);
}

void CanvasRawImage::CopyFrom(const CanvasRawImage& original, const Copies&) {
  CanvasElement::CopyFrom(original);
  texture = original.texture;
  uv = original.uv;
}

// --- texts

struct CanvasText::Set {
  // Everything that the layout depends on.
  using Key = std::tuple<std::string, std::string, float, TextAlign, bool, bool, bool, float, float, float, float>;
  // Must list the same fields in the same order as std::tie in Renew; two neighbours of one type
  // could be swapped without an error. Whatever newly affects the layout belongs in both.
  // Alignment in height and squeezing are missing because LaidOut applies them afterwards.
  Key key;
  Color color;
  TextLayout layout;
};

namespace {

// A colour of the markup replaces the text's own. So such a text is laid out in its colour; any other in white, and
// tinted when it is painted.
bool HasColorMarkup(const CanvasText& text) {
  return text.isRich && Contains(text.text, "<color=");
}

Color ColorOfLayout(const CanvasText& text) {
  // Alpha is left out, and without markup the colour as well, so fading or recolouring such a text
  // does not lay it out again.
  return HasColorMarkup(text) ? text.color.WithAlpha(1) : Color();
}

}  // namespace

void CanvasText::LayOut(Set& set, std::string_view shown, float width) const {
  const TextRun style{.text = shown,
                      .font = font.empty() ? nullptr : Font::Find(font),
                      .size = fontSize,
                      .color = ColorOfLayout(*this),
                      .letterSpacing = characterSpacing};
  // The runs point into `shown`, which must therefore live until LayOutText is done. The temporary
  // strings that Fitted passes last just long enough.
  const std::vector<TextRun> runs = isRich ? ParseRichText(shown, style) : std::vector{style};
  set.layout = LayOutText(runs, {.width = width, .wraps = wraps, .align = align, .lineFactor = lineFactor});
}

// False when the set is still right for this size.
bool CanvasText::Renew(std::shared_ptr<Set>& set, Vector2 size) const {
  // A tuple of references, so comparing copies no strings; the values are copied when it is stored
  // in the set.
  const auto key =
      std::tie(text, font, fontSize, align, wraps, isRich, shortens, characterSpacing, lineFactor, size.x, size.y);
  const Color laidOutIn = ColorOfLayout(*this);
  if (set && set->key == key && set->color == laidOutIn) return false;
  set = std::make_shared<Set>();
  set->key = key;
  set->color = laidOutIn;
  LayOut(*set, text, size.x);
  return true;
}

Vector2 CanvasText::PreferredSize(float mostWidth) const {
  const float sides = margins.left + margins.right;
  // The height is 0 because nothing is shortened here. With a mostWidth of 200 and margins of 10
  // on both sides the text is laid out in 180; a resulting width of 95.3 gives 116, rounded up so
  // that the text still fits in it.
  Renew(measured_, {std::max(0.0f, mostWidth - sides), 0});
  const TextLayout& layout = measured_->layout;
  return {std::ceil(layout.width + sides), std::ceil(layout.height + margins.top + margins.bottom)};
}

const TextLayout& CanvasText::Fitted(Vector2 size) const {
  const bool isNew = Renew(set_, size);
  if (isNew && text.empty()) LayOut(*set_, " ", size.x);
  const auto fits = [&] { return set_->layout.width <= size.x + 0.5f && set_->layout.height <= size.y + 0.5f; };
  // A set that was not renewed already holds its final form, shortened or not.
  if (!isNew || !shortens || fits()) return set_->layout;

  // The longest beginning that fits together with the dots.
  std::size_t most = 0, tooMany = Utf16Length(text);
  // `most` is taken to fit and `tooMany` is known not to. If 6 of 10 units fit, the middles 5, 7
  // and 6 lead to most = 6 and tooMany = 7, which ends the search. If nothing fits, the dots
  // remain alone.
  while (most + 1 < tooMany) {
    const std::size_t middle = (most + tooMany) / 2;
    LayOut(*set_, std::string(Utf16Cut(text, 0, middle)) + "…", size.x);
    (fits() ? most : tooMany) = middle;
  }
  // The last attempt may have been one that did not fit, so the result is laid out once more.
  LayOut(*set_, std::string(Utf16Cut(text, 0, most)) + "…", size.x);
  return set_->layout;
}

CanvasText::Lines CanvasText::LaidOut(Vector2 size) const {
  const Vector2 inner{std::max(0.0f, size.x - margins.left - margins.right),
                      std::max(0.0f, size.y - margins.top - margins.bottom)};
  const TextLayout& layout = Fitted(inner);
  // Negative when the text is too high: in the middle it then sticks out equally above and below,
  // at the bottom it sticks out above.
  const float free = inner.y - layout.height;
  const float down = verticalAlign == Vertical::TOP ? 0 : verticalAlign == Vertical::MIDDLE ? free / 2 : free;
  Matrix place = Matrix::Moved(margins.left, margins.top + down);
  if (squeezes && layout.width > inner.x) {
    const float factor = inner.x / layout.width;
    const float left = layout.glyphs.empty() ? 0 : layout.glyphs.front().x;
    // Applied from right to left: the first glyph is moved to 0, then the width is scaled, so the
    // line starts at the left margin. A line of 200 in a space of 150 gets the factor 0.75.
    place = place * Matrix::Scaled(factor, 1) * Matrix::Moved(-left, 0);
  }
  return {layout, place};
}

void CanvasText::Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const {
  if (text.empty()) return;
  const Lines lines = LaidOut(size);
  const TextLayout& layout = lines.layout;
  const Matrix place = matrix * lines.place;
  // Drawn first so that it lies beneath the text. The tint's alpha counts twice: at 0.5 the
  // outline keeps a quarter of its own.
  if (outlineWidth > 0)
    PaintOutline(painter, layout, place, outlineWidth, outlineColor.WithAlpha(outlineColor.a * tint.a * tint.a));
  // With markup the layout already carries its colours, and the full tint would multiply them in
  // again.
  const Color ink = HasColorMarkup(*this) ? Color().WithAlpha(tint.a) : tint;
  DrawText(painter, layout, place,
           hasGradient ? engine::Paint(ink * gradientTop, ink * gradientBottom) : engine::Paint(ink));
}

void CanvasText::CopyFrom(const CanvasText& original, const Copies&) {
  CanvasElement::CopyFrom(original);
  // The cached layouts are not copied; the copy makes its own when it is first measured or
  // painted.
  text = original.text;
  font = original.font;
  fontSize = original.fontSize;
  align = original.align;
  verticalAlign = original.verticalAlign;
  wraps = original.wraps;
  isRich = original.isRich;
  shortens = original.shortens;
  squeezes = original.squeezes;
  outlineWidth = original.outlineWidth;
  outlineColor = original.outlineColor;
  characterSpacing = original.characterSpacing;
  lineFactor = original.lineFactor;
  margins = original.margins;
  hasGradient = original.hasGradient;
  gradientTop = original.gradientTop;
  gradientBottom = original.gradientBottom;
}

}  // namespace engine

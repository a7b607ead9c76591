// What a canvas shows: pictures, plates and texts that fill their object's rectangle.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/renderers.h"

namespace engine {

class CanvasElement : public Component {
 public:
  Color color;
  bool takesPointer = true;  // even when it is transparent
  Borders pointerPadding;    // pointers hit it only that far inside; negative: also outside

  // The size that suits its content, at most that wide; zero: it has none.
  virtual Vector2 PreferredSize(float /*mostWidth*/) const { return {0, 0}; }
  // `matrix` leads from units right of and below its upper left corner to pixels.
  virtual void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const = 0;

 protected:
  void CopyFrom(const CanvasElement& original);
};

class CanvasImage : public CanvasElement {
 public:
  enum class Kind : uint8_t { SIMPLE, SLICED, TILED, FILLED };

  std::shared_ptr<const SpriteImage> sprite;  // none: a plate in its colour
  std::shared_ptr<const SpriteImage> overrideSprite;
  std::shared_ptr<Material> material;
  Kind kind = Kind::SIMPLE;
  bool isAdditive = false;
  float fillAmount = 1;  // FILLED: the share that is shown, from the left
  // Of a plate. The element's colour tints all of it.
  float cornerRadius = 0, edgeWidth = 0;
  Color top, bottom, edge;

  void SetNativeSize();

  Vector2 PreferredSize(float mostWidth) const override;
  void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const override;
  void CopyFrom(const CanvasImage& original, const Copies& copies);

 private:
  const SpriteImage* Shown() const { return overrideSprite ? overrideSprite.get() : sprite.get(); }
};

class CanvasRawImage : public CanvasElement {
 public:
  std::shared_ptr<Texture> texture;  // none: nothing is shown
  Rectangle uv{0, 0, 1, 1};          // shares from the upper left corner

  void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const override;
  void CopyFrom(const CanvasRawImage& original, const Copies& copies);
};

// Rich texts know <color=...>, <size=36> or <size=90%> and <cspace=0.1em>, with their closing tags, and show the name
// in <sprite name="...">; any other tag is shown as it stands.
class CanvasText : public CanvasElement {
 public:
  enum class Vertical : uint8_t { TOP, MIDDLE, BOTTOM };

  std::string text;
  std::string font;  // none: the default face
  float fontSize = 24;
  TextAlign align = TextAlign::LEFT;
  Vertical verticalAlign = Vertical::TOP;
  bool wraps = true;
  bool isRich = true;
  bool shortens = false;  // what does not fit ends in "…"
  bool squeezes = false;  // a line that is too wide is made narrower
  float characterSpacing = 0;
  float lineFactor = 1.2f;
  Borders margins;
  bool hasGradient = false;
  Color gradientTop, gradientBottom;  // multiply the colour
  float outlineWidth = 0;
  Color outlineColor;

  Vector2 PreferredSize(float mostWidth) const override;
  void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const override;
  void CopyFrom(const CanvasText& original, const Copies& copies);

  struct Lines {
    const TextLayout& layout;
    Matrix place;  // from it to units right of and below the element's upper left corner
  };
  Lines LaidOut(Vector2 size) const;  // as it is painted at that size; an empty text is laid out as a blank

 private:
  struct Set;  // a layout, and for what it was made
  void LayOut(Set& set, std::string_view shown, float width) const;
  bool Renew(std::shared_ptr<Set>& set, Vector2 size) const;
  const TextLayout& Fitted(Vector2 size) const;
  mutable std::shared_ptr<Set> set_, measured_;  // the last ones: to be painted, and without shortening
};

// Their texts point into that text.
std::vector<TextRun> ParseRichText(std::string_view text, const TextRun& style);

}  // namespace engine

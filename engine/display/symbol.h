// What a description in content/symbols says about one symbol. Only the display list's own files need this.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/text_field.h"
#include "engine/draw/shapes.h"
#include "engine/draw/text_layout.h"

namespace engine {

struct Symbol;

// The frames in which something is there; all of them at first.
struct FrameRange {
  int first = 1, last = 1 << 30;
  bool Holds(int frame) const { return frame >= first && frame <= last; }
};

// One drawn thing.
struct Art {
  enum class Kind : uint8_t { PLATE, OVAL, PICTURE, WORDS, GLYPH };
  Kind kind = Kind::PLATE;
  Rectangle area{};
  Color top{}, bottom{};
  float cornerRadius = 0;
  float edge = 0;
  Color edgeColor{};
  std::string text{};  // words; "{frame}" stands for the frame's label or number
  std::string font{};
  float size = 0;
  int align = 0;
  std::shared_ptr<Texture> picture{};
  enum class Layer : uint8_t { WHOLE, OUTLINE, OVERLAY, HIGHLIGHT } layer = Layer::WHOLE;  // of a glyph
  FrameRange frames{};
};

struct Part {
  std::string name;
  std::shared_ptr<const Symbol> clip;  // none: a text field
  std::shared_ptr<TextFormat> format;
  std::string text;
  float x = 0, y = 0, width = 0, height = 0;
  float scale = 1, rotation = 0, alpha = 1;
  bool isHidden = false;
  FrameRange frames;
};

struct Symbol {
  std::string name;
  int frames = 1;
  std::map<std::string, int, std::less<>> labels;
  mutable std::vector<Art> art;  // the plate of a made up symbol grows with its parts
  std::vector<Part> parts;       // the lowest first, all above the art
  size_t clips = 1;              // itself and all that it is made of
  Borders grid;                  // what keeps its size in a nine-slice clip

  // Shows nothing until code sends it to a frame.
  bool isBlankAtFirst = false;
  // Made up: any frame and any label is there.
  bool isStandIn = false;
  mutable std::map<std::string, int, std::less<>> madeUpLabels;
  // Where parts that the program asked for and nobody described were put: side by side from the left, in rows.
  mutable std::map<std::string, Part, std::less<>> madeUpParts;
  mutable float nextX = 12, nextY = 36, rowHeight = 0;
  std::string source;  // for the log

  std::optional<int> FrameOf(std::string_view label) const;
  std::string LabelOf(int frame) const;  // its number when it has none

  // The digit or sign of a frame, set once and kept: numbers are drawn in every frame.
  const TextLayout& GlyphAt(int frame, const Art& glyph) const;
  mutable std::map<int, TextLayout> glyphs;
};

void PaintArt(const Art& art, const Symbol& symbol, int frame, Painter& painter, const Matrix& matrix,
              const DisplayObject::Look& look);

// A plate with a name, of a size that suits the name.
std::shared_ptr<const Symbol> MakeStandIn(std::string_view source, std::string_view name);
// How large a part is made up to be.
Vector2 SizeByName(std::string_view name, bool isText);
void LogMissingArt(const std::string& line, bool isMistake = false);  // what described art lacks is a mistake

// The symbols that every source has: the white rectangle, the scroll bar, and the digits and signs of number displays.
std::shared_ptr<const Symbol> FindStandardSymbol(std::string_view name);
std::string GlyphText(std::string_view label);  // what a frame of the digits and signs shows
std::vector<std::shared_ptr<const Symbol>> ParseSymbols(
    std::string_view source, std::string_view description,
    const std::function<std::shared_ptr<Texture>(const std::string&)>& pictures);

// A text set once and kept: names on plates are drawn in every frame.
const TextLayout& CaptionLayout(const std::string& text, const std::string& font, float size, int align, float width);

}  // namespace engine

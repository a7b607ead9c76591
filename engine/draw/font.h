// Font faces by the names that texts use, and their glyphs as pictures.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/draw/rectangle.h"
#include "engine/draw/texture.h"

namespace engine {

// A font that is missing or damaged; the text says which file or package.
struct FontError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Glyph {
  const Texture* picture = nullptr;  // none for a blank
  Rectangle uv;                      // where in the picture
  Rectangle box;                     // from the pen, y down, at the size it was made for
};

// One face at any size. Glyph pictures are made once for each pixel size and shared by every text.
class Font {
 public:
  // A face by its name, such as "FOT-Rodin Pro"; null for a name nobody knows. The font files are found on the machine;
  // where none holds Japanese, a FontError says which package to install.
  static Font* Find(std::string_view name);
  static Font& Default();  // the gothic

  virtual ~Font() = default;

  // How far the pen moves, in the units of `size`; 0 for a character that the face lacks.
  virtual float GetAdvance(char32_t character, float size) = 0;
  virtual bool Has(char32_t character) = 0;
  // Valid until the next ForgetOldGlyphs.
  virtual Glyph GetGlyph(char32_t character, int pixelSize) = 0;

  // A line of text is as high as its size; the base line lies that share below its top.
  static constexpr float ASCENT = 0.88f;

  // Drops all glyph pictures once they take more than a fixed amount of memory; they are made again when needed. Called
  // after each drawn picture.
  static void ForgetOldGlyphs();
};

}  // namespace engine

// A painter that is also one of these is handed the texts instead of their glyphs: so a screen can be read.
#pragma once

#include <string>

#include "engine/draw/color.h"
#include "engine/draw/rectangle.h"

namespace engine {

class TextReader {
 public:
  virtual ~TextReader() = default;
  virtual void Read(std::string text, const Rectangle& pixels, const Color& color) = 0;
  // Then those of its words that have another colour than its first character.
  virtual void ReadColored(std::string /*words*/, const Rectangle& /*pixels*/, const Color& /*color*/) {}
};

}  // namespace engine

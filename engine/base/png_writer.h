// Makes PNG files.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

namespace engine {

// Whoever has a picture writes all its rows, and gets the file.
class PngWriter {
 public:
  PngWriter(int width, int height);

  std::uint8_t* Row(int y);                        // from the top; red, green, blue and alpha of each pixel
  std::string File(bool isHurried = false) const;  // in two thirds of the time, but a quarter larger

 private:
  int width_, height_;
  std::size_t rowSize_;
  std::unique_ptr<std::uint8_t[]> rows_;
};

}  // namespace engine

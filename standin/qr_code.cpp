#include "standin/qr_code.h"

#include <png.h>
#include <qrencode.h>

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace standin {

std::string QRCodePng(std::string_view text, int size) {
  constexpr int QUIET = 4;
  const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
      QRcode_encodeString8bit(std::string(text).c_str(), 0, QR_ECLEVEL_M), QRcode_free);
  if (!code) throw std::runtime_error("A text cannot become a QR code");
  const int modules = code->width + 2 * QUIET, scale = std::clamp(size / modules, 1, 40), width = modules * scale;
  std::vector<png_byte> pixels(static_cast<std::size_t>(width) * width, 255);
  for (int y = 0; y < code->width * scale; ++y) {
    for (int x = 0; x < code->width * scale; ++x) {
      const bool isDark = code->data[y / scale * code->width + x / scale] & 1;
      if (isDark) pixels[static_cast<std::size_t>(y + QUIET * scale) * width + x + QUIET * scale] = 0;
    }
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = image.height = static_cast<png_uint_32>(width);
  image.format = PNG_FORMAT_GRAY;
  png_alloc_size_t length = 0;
  if (!png_image_write_to_memory(&image, nullptr, &length, 0, pixels.data(), 0, nullptr))
    throw std::runtime_error("A QR code cannot become a picture");
  std::string file(length, '\0');
  png_image_write_to_memory(&image, file.data(), &length, 0, pixels.data(), 0, nullptr);
  return file;
}

}  // namespace standin

/*
 * Turns a text into a black and white PNG: libqrencode lays out the modules, and each is painted
 * as a square of whole pixels.
 */
#include "standin/qr_code.h"

#include <qrencode.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/base/png_writer.h"

namespace standin {

std::string QRCodePng(std::string_view text, int size) {
  constexpr int QUIET = 4;
  const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
      QRcode_encodeString8bit(std::string(text).c_str(), 0, QR_ECLEVEL_M), QRcode_free);
  if (!code) throw std::runtime_error("A text cannot become a QR code");
  // Whole pixels per module keep the edges sharp, so the size is rounded down: 300 for a code 25
  // wide gives 33 modules of 9 pixels, 297 in all.
  const int modules = code->width + 2 * QUIET, scale = std::clamp(size / modules, 1, 40), width = modules * scale;
  engine::PngWriter picture(width, width);
  for (int y = 0; y < width; ++y) {
    for (int x = 0; x < width; ++x) {
      const int column = x / scale - QUIET, row = y / scale - QUIET;
      const bool isInside = std::min(column, row) >= 0 && std::max(column, row) < code->width;
      // The lowest bit of a module's byte says dark.
      const bool isDark = isInside && code->data[row * code->width + column] & 1;
      const std::uint32_t pixel = isDark ? 0xFF000000 : 0xFFFFFFFF;
      std::memcpy(picture.Row(y) + 4 * x, &pixel, sizeof pixel);
    }
  }
  return picture.File();
}

}  // namespace standin

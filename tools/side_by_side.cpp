// Lays pictures beside each other, at half their size.
#include <jpeglib.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <exception>
#include <memory>
#include <vector>

#include "engine/draw/texture.h"

namespace {

using engine::Pixel;
using engine::Texture;

constexpr int GAP = 8, QUALITY = 88;

// Three bytes per pixel without padding, white at first, so gaps and the space below shorter
// pictures stay white. The initializer of `rgb` reads width and height, which therefore have to be
// declared before it.
struct Sheet {
  int width, height;
  std::vector<uint8_t> rgb = std::vector<uint8_t>(static_cast<std::size_t>(width) * height * 3, 255);
};

// Each of its pixels is the mean of four.
void Lay(const Texture& picture, int left, Sheet& sheet) {
  const auto* bytes = reinterpret_cast<const uint8_t*>(picture.Pixels());
  const std::size_t row = picture.Width() * sizeof(Pixel);
  for (int y = 0; y < picture.Height() / 2; ++y) {
    for (int x = 0; x < picture.Width() / 2; ++x) {
      const uint8_t* from = bytes + 2 * y * row + 2 * x * sizeof(Pixel);
      uint8_t* to = &sheet.rgb[(static_cast<std::size_t>(y) * sheet.width + left + x) * 3];
      // Takes the first three bytes of a pixel and leaves out the rest. The 2 rounds to the
      // nearest value: 10, 11, 11 and 11 give 45 / 4 = 11. An odd last row or column is dropped by
      // the halving above.
      for (int i = 0; i < 3; ++i)
        to[i] = static_cast<uint8_t>(
            (from[i] + from[i + sizeof(Pixel)] + from[i + row] + from[i + row + sizeof(Pixel)] + 2) / 4);
    }
  }
}

// Whatever fails in here ends the program with a word.
void Save(Sheet& sheet, std::FILE& file) {
  jpeg_compress_struct jpeg{};
  jpeg_error_mgr errors{};
  // Set before jpeg_create_compress, which may already report an error through it.
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  jpeg_stdio_dest(&jpeg, &file);
  jpeg.image_width = sheet.width;
  jpeg.image_height = sheet.height;
  jpeg.input_components = 3;
  jpeg.in_color_space = JCS_RGB;
  // Needs the colour space set above, and resets the quality, so jpeg_set_quality has to follow.
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, QUALITY, TRUE);
  jpeg_start_compress(&jpeg, TRUE);
  while (jpeg.next_scanline < jpeg.image_height) {
    JSAMPROW row = &sheet.rgb[static_cast<std::size_t>(jpeg.next_scanline) * sheet.width * 3];
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::puts("side_by_side TARGET.jpg PICTURE...\nLays the pictures beside each other, at half their size.");
    return count == 2 && arguments[1] == std::string("--help") ? 0 : 2;
  }
  try {
    std::vector<std::shared_ptr<Texture>> pictures;
    // Starts one gap short, so that gaps lie only between pictures: widths of 100 and 60 give -8 +
    // 58 + 38 = 88, with the second picture at 58.
    int width = -GAP, height = 0;
    for (int i = 2; i < count; ++i) {
      pictures.push_back(Texture::Load(arguments[i]));
      width += GAP + pictures.back()->Width() / 2;
      height = std::max(height, pictures.back()->Height() / 2);
    }
    Sheet sheet{width, height};
    for (int left = 0; const auto& picture : pictures) {
      Lay(*picture, left, sheet);
      left += picture->Width() / 2 + GAP;
    }
    // Opened only after all pictures are loaded and laid, so an exception up to here leaves an
    // existing target untouched.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(arguments[1], "wb"), std::fclose);
    if (!file) {
      std::perror(arguments[1]);
      return 1;
    }
    Save(sheet, *file);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

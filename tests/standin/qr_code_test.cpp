/*
 * Draws an id as a QR code at a small and a large size and reads it back with zbar, so the picture
 * is judged by an independent reader and not by its pixels.
 */
#include "standin/qr_code.h"

#include <gtest/gtest.h>
#include <zbar.h>

#include "engine/base/crypt.h"
#include "engine/draw/texture.h"
#include "standin/names.h"

namespace standin {
namespace {

// What a camera's program reads.
std::string Read(const std::string& png) {
  const std::shared_ptr<Texture> picture = Texture::Decode(BytesOf(png));
  std::vector<std::uint8_t> grey;
  // The rows are turned over so that zbar gets the top one first. Green alone serves as
  // brightness.
  for (int y = 0; y < picture->Height(); ++y)
    for (int x = 0; x < picture->Width(); ++x)
      grey.push_back(static_cast<std::uint8_t>(picture->GetPixel(x, picture->Height() - 1 - y).g * 255));
  zbar::Image image(picture->Width(), picture->Height(), "Y800", grey.data(), grey.size());
  zbar::ImageScanner scanner;
  scanner.set_config(zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 1);
  // Anything but exactly one symbol found gives an empty text, which fails the comparison.
  return scanner.scan(image) == 1 ? image.symbol_begin()->get_data() : "";
}

TEST(QRCodeTest, ACameraReadsTheIdAtAnySize) {
  for (const int size : {128, 600}) EXPECT_EQ(Read(QRCodePng("930000001001", size)), "930000001001") << size;
}

}  // namespace
}  // namespace standin

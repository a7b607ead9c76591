/*
 * Checks that pictures come through encoding and decoding intact, that bad files end in a
 * PictureError, and that bundles and materials pass on what they were given. The helpers make PNG
 * and JPEG files in memory. The tests then decode them whole, packed in different ways, cut short
 * or with bytes changed.
 */
#include "engine/draw/texture.h"

#include <gtest/gtest.h>
#include <png.h>
// libjpeg's header wants this one first.
#include <jpeglib.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/pack.h"
#include "engine/draw/material.h"
#include "engine/draw/picture_assets.h"
#include "engine/draw/renderers.h"
#include "tests/damage.h"

namespace engine {
namespace {

// Two opposite corners differ in colour and opacity, so a picture that is flipped or loses its
// alpha shows at once.
struct Sample : Texture {
  Sample() : Texture(5, 3, "Sample") {
    SetPixel(0, 0, {1, 0, 0, 1});
    SetPixel(4, 2, {0, 1, 0, 0.5f});
  }
};

std::vector<uint8_t> Png(const Texture& picture) {
  const std::string file = picture.EncodePng();
  return {file.begin(), file.end()};
}

// With a scan for each step of each colour it is as good as any other, and takes a hundred times as long.
std::vector<uint8_t> Jpeg(int size, bool hasManyScans = false) {
  // The picture is a square of one colour, with red at 200 and the rest at 0. libjpeg allocates
  // the buffer behind bytes itself, and bytes and count are final once jpeg_finish_compress has
  // run. That is why the copy is made after it and the buffer is freed here.
  jpeg_compress_struct jpeg{};
  jpeg_error_mgr errors{};
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  unsigned char* bytes = nullptr;
  unsigned long count = 0;
  jpeg_mem_dest(&jpeg, &bytes, &count);
  jpeg.image_width = jpeg.image_height = static_cast<JDIMENSION>(size);
  jpeg.input_components = 3;
  jpeg.in_color_space = JCS_RGB;
  jpeg_set_defaults(&jpeg);
  // The first scan holds the lowest step of all three colours together. The higher steps must come
  // one colour to a scan, so 3 * 63 = 189 follow, 190 in all.
  std::vector<jpeg_scan_info> scans{{3, {0, 1, 2}, 0, 0, 0, 0}};
  for (int colour = 0; colour < 3; ++colour)
    for (int step = 1; step < 64; ++step) scans.push_back({1, {colour}, step, step, 0, 0});
  // The script must be set before jpeg_start_compress, and libjpeg keeps a pointer to it, so scans
  // has to live until the end.
  if (hasManyScans) {
    jpeg.scan_info = scans.data();
    jpeg.num_scans = static_cast<int>(scans.size());
  }
  jpeg_start_compress(&jpeg, TRUE);
  std::vector<unsigned char> row(static_cast<size_t>(size) * 3);
  for (size_t i = 0; i < row.size(); i += 3) row[i] = 200;
  JSAMPROW rows[] = {row.data()};
  for (int y = 0; y < size; ++y) jpeg_write_scanlines(&jpeg, rows, 1);
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  std::vector<uint8_t> file(bytes, bytes + count);
  free(bytes);
  return file;
}

TEST(Texture, RowZeroIsTheLowestAndPngKeepsEveryPixel) {
  Sample before;
  // Row 0 is stored last, so pixel (0, 0) is at 2 * 5 + 0 = 10. Red is the lowest byte and alpha
  // the highest.
  EXPECT_EQ(before.Pixels()[10], 0xFF0000FFu);  // the first pixel of the last row in memory
  auto after = Texture::Decode(Png(before));
  ASSERT_EQ(after->Width(), 5);
  ASSERT_EQ(after->Height(), 3);
  for (int i = 0; i < 15; ++i) EXPECT_EQ(after->Pixels()[i], before.Pixels()[i]) << i;
  EXPECT_NEAR(after->GetPixel(4, 2).g, 1, 0.01f);
  EXPECT_NEAR(after->GetPixel(99, 99).a, 0.5f, 0.01f);  // the pixel at the edge
}

// With each row packed by that filter.
std::vector<uint8_t> Png(const Texture& picture, int filter, int interlacing) {
  std::vector<uint8_t> file;
  png_struct* png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_info* info = png_create_info_struct(png);
  // libpng hands the file over in pieces, so they are appended to the vector that png_set_write_fn
  // was given.
  const auto write = [](png_struct* to, png_byte* bytes, size_t count) {
    auto* written = static_cast<std::vector<uint8_t>*>(png_get_io_ptr(to));
    written->insert(written->end(), bytes, bytes + count);
  };
  png_set_write_fn(png, &file, write, nullptr);
  png_set_filter(png, PNG_FILTER_TYPE_BASE, filter);
  png_set_IHDR(png, info, picture.Width(), picture.Height(), 8, PNG_COLOR_TYPE_RGBA, interlacing,
               PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  std::vector<png_byte*> rows;
  // The rows point straight into the picture's memory, in the order it is stored. The cast is
  // there because libpng's row type is not const, though writing just reads them.
  for (int y = 0; y < picture.Height(); ++y)
    rows.push_back(reinterpret_cast<png_byte*>(const_cast<Pixel*>(picture.Pixels() + y * picture.Width())));
  png_set_rows(png, info, rows.data());
  png_write_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
  png_destroy_write_struct(&png, &info);
  return file;
}

TEST(Texture, PngsAreReadHoweverTheyArePacked) {
  Texture picture(37, 11);
  // The remainder stays below 0xFFFFFF, so the lower three bytes vary from pixel to pixel while
  // alpha stays full. Such uneven values give the filters real differences to store.
  for (Pixel i = 0; i < 37 * 11; ++i) picture.Pixels()[i] = 0xFF000000 | i * i * 2654435 % 0xFFFFFF;
  for (int filter : {PNG_FILTER_NONE, PNG_FILTER_SUB, PNG_FILTER_UP, PNG_FILTER_AVG, PNG_FILTER_PAETH, PNG_ALL_FILTERS})
    for (int interlacing : {PNG_INTERLACE_NONE, PNG_INTERLACE_ADAM7}) {
      const auto read = Texture::Decode(Png(picture, filter, interlacing));
      ASSERT_EQ(read->Width(), 37);
      EXPECT_TRUE(std::equal(picture.Pixels(), picture.Pixels() + 37 * 11, read->Pixels())) << filter << interlacing;
    }
}

TEST(Texture, JpegsAreRead) {
  auto picture = Texture::Decode(Jpeg(20));
  EXPECT_EQ(picture->Width(), 20);
  // JPEG is lossy, so the red of 200 / 255 = 0.784 is compared with some leeway.
  EXPECT_NEAR(picture->GetPixel(10, 10).r, 200 / 255.0f, 0.02f);
}

TEST(Texture, DamagedPicturesGiveAClearError) {
  auto png = Png(Sample()), jpeg = Jpeg(64);
  std::vector<std::vector<uint8_t>> damaged{{}, {1, 2, 3, 4}, png, png, png, jpeg, jpeg};
  damaged[2].resize(png.size() / 2);
  // The signature takes 8 bytes, the chunk's length and type 4 each and the width 4, so byte 20 is
  // the highest of the height: 3 becomes 0xFF000003.
  damaged[3][20] ^= 0xFF;                            // the height
  damaged[4][png.size() - 20] ^= 0xFF;               // pixel data
  damaged[5].resize(jpeg.size() - jpeg.size() / 4);  // cut off
  damaged[6].resize(30);
  for (size_t i = 0; i < damaged.size(); ++i) {
    try {
      Texture::Decode(damaged[i], "card.png");
      ADD_FAILURE() << "picture " << i << " was accepted";
    } catch (const PictureError& error) {
      // The message has to name the picture it was told to decode, or nobody could find the bad
      // file.
      EXPECT_NE(std::string(error.what()).find("card.png"), std::string::npos) << error.what();
    }
  }
  // This file is whole, yet its 190 scans are too many to be accepted.
  EXPECT_THROW(Texture::Decode(Jpeg(64, true)), PictureError);
  const uint8_t frame[] = {0xFF, 0xC0};  // behind it stand the sides, and nobody makes room for this many pixels
  // Behind the marker's 2 bytes come 2 of length and 1 of precision, so the height and width start
  // at 5. Four bytes of 0x3F make both 0x3F3F = 16191.
  std::fill_n(std::search(jpeg.begin(), jpeg.end(), std::begin(frame), std::end(frame)) + 5, 4, 0x3F);
  try {
    Texture::Decode(jpeg, "card.jpg");
    ADD_FAILURE() << "16191 x 16191 pixels were accepted";
  } catch (const PictureError& error) {
    EXPECT_NE(std::string(error.what()).find("16191 x 16191"), std::string::npos) << error.what();
  }
  EXPECT_THROW(Texture::Load("/nowhere/card.png"), PictureError);
  EXPECT_THROW(Sample().SavePng("/nowhere/card.png"), PictureError);
}

TEST(Texture, AnyDamageGivesAnErrorOrAPicture) {
  const auto png = Png(Sample()), jpeg = Jpeg(64);
  for (const auto& file : {png, jpeg}) {
    const auto read = [](const std::string& text) {
      const auto picture = Texture::Decode({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
      // The width is widened before the multiplication, so that the product cannot overflow an
      // int. The bound is 33554432 pixels.
      ASSERT_LE(static_cast<size_t>(picture->Width()) * picture->Height(), 1u << 25);
    };
    EXPECT_GT(Feed<PictureError>(std::string(file.begin(), file.end()), read), 100);
  }
}

TEST(Texture, BundlesLoadPicturesAndSprites) {
  RegisterPictureAssets();
  const std::string png = Sample().EncodePng();
  std::string path = std::filesystem::temp_directory_path() / "pictures_test.bundle";
  // The stream is a temporary, so the file is closed and complete before the bundle is opened in
  // the next statement.
  std::ofstream(path, std::ios::binary) << MakeBundle(
      JsonNode::Parse(R"({"assets":[{"name":"frame","file":"frame.png","borders":[1,2,1,0]},
                                    {"name":"broken","file":"broken.png"}]})"),
      {{"frame.png", png}, {"broken.png", "no picture"}});
  auto bundle = AssetBundle::LoadFromFile(path);
  auto sprite = bundle->LoadAsset<SpriteImage>("frame");
  ASSERT_NE(sprite, nullptr);
  EXPECT_EQ(sprite->borders.top, 2);
  // The sprite and the plain texture share one object, so the picture is held once.
  EXPECT_EQ(sprite->texture, bundle->LoadAsset<Texture>("frame"));
  // A bad picture does not keep the bundle from opening. It fails when it is asked for, and then
  // as a BundleError.
  EXPECT_THROW(bundle->LoadAsset<Texture>("broken"), BundleError);
  bundle->Unload(true);
  // The sprite and its texture object outlive the unloading because they are still held, but the
  // picture shrinks from 5 wide to 1.
  EXPECT_EQ(sprite->texture->Width(), 1);
  std::filesystem::remove(path);
}

TEST(Material, FiguresAreSeenOnceTheirOpacityIsSet) {
  Material figure("Custom/Chara"), plain;
  EXPECT_EQ(plain.Tint(), Color());
  // This shader starts out invisible, unlike the plain material, until _Transparent is set.
  EXPECT_EQ(figure.Tint().a, 0);
  figure.SetFloat("_Transparent", 0.25f);
  figure.SetColor("_Color", {1, 0.5f, 1, 1});
  // The opacity is the 0.25 of _Transparent, although _Color came later with an alpha of 1.
  EXPECT_EQ(figure.Tint(), (Color{1, 0.5f, 1, 0.25f}));
  auto own = figure.Clone();
  own->SetFloat("_Transparent", 1);
  EXPECT_EQ(figure.GetFloat("_Transparent"), 0.25f);
}

}  // namespace
}  // namespace engine

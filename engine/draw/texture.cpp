#include "engine/draw/texture.h"

#include <png.h>
// libjpeg's header wants this one first.
#include <jpeglib.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>

namespace engine {

namespace {

// Pixels along a side, and altogether. Anything above is damage or an attack.
constexpr int LARGEST = 16384, MOST_PIXELS = 1 << 25;

std::string Named(const std::string& name) {
  return name.empty() ? "The picture" : "The picture " + name;
}

Pixel Premultiplied(const uint8_t* rgba) {
  const uint32_t alpha = rgba[3];
  const auto part = [=](uint32_t value) { return (value * alpha + 127) / 255; };
  return part(rgba[0]) | part(rgba[1]) << 8 | part(rgba[2]) << 16 | alpha << 24;
}

// The same the other way round.
Pixel Straight(Pixel pixel) {
  const uint32_t alpha = pixel >> 24;
  if (alpha == 0) return 0;
  if (alpha == 255) return pixel;
  auto part = [&](int shift) { return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift; };
  return part(0) | part(8) | part(16) | alpha << 24;
}

bool IsBelievable(uint32_t width, uint32_t height) {
  return width > 0 && height > 0 && width <= LARGEST && height <= LARGEST && width * height <= MOST_PIXELS;
}

std::shared_ptr<Texture> MakeTexture(uint32_t width, uint32_t height, std::string name) {
  if (!IsBelievable(width, height))
    throw PictureError(Named(name) + " says it has " + std::to_string(width) + " x " + std::to_string(height) +
                       " pixels.");
  return std::make_shared<Texture>(static_cast<int>(width), static_cast<int>(height), std::move(name),
                                   Texture::Start::ANYTHING);
}

std::shared_ptr<Texture> DecodePng(std::span<const uint8_t> file, const std::string& name) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  struct Freed {
    png_image& image;
    ~Freed() { png_image_free(&image); }
  } freed{image};
  auto fail = [&] { throw PictureError(Named(name) + " is damaged: " + image.message + "."); };
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) fail();
  image.format = PNG_FORMAT_RGBA;
  auto texture = MakeTexture(image.width, image.height, name);
  auto* bytes = reinterpret_cast<uint8_t*>(texture->Pixels());
  if (!png_image_finish_read(&image, nullptr, bytes, 0, nullptr)) fail();
  size_t count = static_cast<size_t>(texture->Width()) * texture->Height();
  Pixel* const pixels = texture->Pixels();
  for (size_t i = 0; i < count; ++i) pixels[i] = Premultiplied(bytes + 4 * i);
  return texture;
}

struct JpegErrors {
  jpeg_error_mgr manager;
  std::jmp_buf back;
  char text[JMSG_LENGTH_MAX];
};

// Nothing with a destructor lives in here: libjpeg leaves it by a jump.
bool ReadJpeg(std::span<const uint8_t> file, JpegErrors& errors, bool (*start)(void*, uint32_t, uint32_t),
              void* context, Pixel*& pixels) {
  jpeg_decompress_struct jpeg{};
  jpeg.err = jpeg_std_error(&errors.manager);
  errors.manager.error_exit = [](j_common_ptr common) {
    auto* own = reinterpret_cast<JpegErrors*>(common->err);
    own->manager.format_message(common, own->text);
    std::longjmp(own->back, 1);
  };
  errors.manager.output_message = [](j_common_ptr) {};
  if (setjmp(errors.back)) {
    jpeg_destroy_decompress(&jpeg);
    return false;
  }
  jpeg_create_decompress(&jpeg);
  jpeg_mem_src(&jpeg, file.data(), file.size());
  jpeg_read_header(&jpeg, TRUE);
  jpeg.out_color_space = JCS_EXT_RGBA;
  jpeg_start_decompress(&jpeg);
  if (start(context, jpeg.output_width, jpeg.output_height)) {
    while (jpeg.output_scanline < jpeg.output_height) {
      auto* row = reinterpret_cast<JSAMPROW>(pixels + static_cast<size_t>(jpeg.output_scanline) * jpeg.output_width);
      jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
  }
  // libjpeg fills up what a cut-off file lacks and only warns.
  if (errors.manager.num_warnings > 0)
    errors.manager.format_message(reinterpret_cast<j_common_ptr>(&jpeg), errors.text);
  jpeg_destroy_decompress(&jpeg);
  return errors.manager.num_warnings == 0;
}

std::shared_ptr<Texture> DecodeJpeg(std::span<const uint8_t> file, const std::string& name) {
  struct Result {
    std::shared_ptr<Texture> texture;
    Pixel* pixels = nullptr;
    uint32_t width = 0, height = 0;
    const std::string& name;
  } result{nullptr, nullptr, 0, 0, name};
  auto start = [](void* context, uint32_t width, uint32_t height) {
    auto& r = *static_cast<Result*>(context);
    r.width = width, r.height = height;
    if (!IsBelievable(width, height)) return false;
    r.texture = MakeTexture(width, height, r.name);
    r.pixels = r.texture->Pixels();
    return true;
  };
  JpegErrors errors{};
  if (!ReadJpeg(file, errors, start, &result, result.pixels))
    throw PictureError(Named(name) + " is damaged: " + errors.text + ".");
  return result.texture ? result.texture : MakeTexture(result.width, result.height, name);
}

}  // namespace

Texture::Texture(int width, int height, std::string name, Start start)
    : width_(std::clamp(width, 1, LARGEST)), height_(std::clamp(height, 1, LARGEST)), name_(std::move(name)) {
  const size_t count = static_cast<size_t>(width_) * height_;
  pixels_ =
      start == Start::ANYTHING ? std::make_unique_for_overwrite<Pixel[]>(count) : std::make_unique<Pixel[]>(count);
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> file, std::string name) {
  if (file.size() > 8 && png_sig_cmp(file.data(), 0, 8) == 0) return DecodePng(file, name);
  if (file.size() > 3 && file[0] == 0xFF && file[1] == 0xD8) return DecodeJpeg(file, name);
  throw PictureError(Named(name) + " is neither PNG nor JPEG.");
}

std::shared_ptr<Texture> Texture::Load(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw PictureError("The picture " + path + " cannot be read: " + std::strerror(errno) + ".");
  std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
  return Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, path);
}

Color Texture::GetPixel(int x, int y) const {
  x = std::clamp(x, 0, width_ - 1);
  y = std::clamp(y, 0, height_ - 1);
  return ToColor(pixels_[static_cast<size_t>(height_ - 1 - y) * width_ + x]);
}

void Texture::SetPixel(int x, int y, const Color& color) {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
  pixels_[static_cast<size_t>(height_ - 1 - y) * width_ + x] = ToPixel(color);
  Changed();
}

void Texture::Fill(int x, int y, int width, int height, const Color& color) {
  int left = std::clamp(x, 0, width_), right = std::clamp(x + width, left, width_);
  for (int row = std::max(y, 0); row < std::min(y + height, height_); ++row) {
    Pixel* start = &pixels_[static_cast<size_t>(height_ - 1 - row) * width_];
    std::fill(start + left, start + right, ToPixel(color));
  }
  Changed();
}

std::shared_ptr<Texture> Texture::Copy(int x, int y, int width, int height) const {
  auto copy = std::make_shared<Texture>(width, height, name_);
  for (int row = 0; row < copy->height_; ++row) {
    int from = std::clamp(height_ - 1 - (y + copy->height_ - 1 - row), 0, height_ - 1);
    for (int column = 0; column < copy->width_; ++column)
      copy->pixels_[static_cast<size_t>(row) * copy->width_ + column] =
          pixels_[static_cast<size_t>(from) * width_ + std::clamp(x + column, 0, width_ - 1)];
  }
  return copy;
}

void Texture::Release() {
  width_ = height_ = 1;
  pixels_ = std::make_unique<Pixel[]>(1);
  deviceCopy.reset();
  reductions.reset();
  Changed();
}

std::vector<uint8_t> Texture::EncodePng(bool isHurried) const {
  // The pixels of a picture without translucent parts, such as the screen, are already as the file wants them.
  const Pixel* pixels = pixels_.get();
  std::unique_ptr<Pixel[]> straight;
  if (!std::ranges::all_of(All(), [](Pixel pixel) { return pixel >> 24 == 255; })) {
    straight = std::make_unique_for_overwrite<Pixel[]>(All().size());
    std::ranges::transform(All(), straight.get(), Straight);
    pixels = straight.get();
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width_);
  image.height = static_cast<png_uint_32>(height_);
  image.format = PNG_FORMAT_RGBA;
  image.flags = isHurried ? PNG_IMAGE_FLAG_FAST : 0;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  const auto file = std::make_unique_for_overwrite<uint8_t[]>(size);
  if (!png_image_write_to_memory(&image, file.get(), &size, 0, pixels, 0, nullptr))
    throw PictureError(Named(name_) + " cannot be written: " + image.message + ".");
  return {file.get(), file.get() + size};
}

void Texture::SavePng(const std::string& path) const {
  auto bytes = EncodePng(true);
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  file.close();
  if (!file) throw PictureError("The picture " + path + " cannot be written: " + std::strerror(errno) + ".");
}

}  // namespace engine

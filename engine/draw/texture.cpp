/*
 * Decode tells the format by the first bytes and hands the file to a PNG or a JPEG decoder, which
 * fills a new Texture. Pixels lie in memory with the top row first and their colours multiplied by
 * alpha, so the decoders multiply and EncodePng divides again. Methods that take coordinates count
 * rows from the bottom and turn them round. Those that alter pixels end with Changed, so that a
 * keeper of copies can compare versions. What cannot be read leaves as a PictureError.
 */
#include "engine/draw/texture.h"

#include <libdeflate.h>
#include <png.h>
// libjpeg's header wants this one first.
#include <jpeglib.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <string_view>

#include "engine/base/png_writer.h"
#include "engine/draw/picture_size.h"

namespace engine {

namespace {

// Of a JPEG, which usually has ten at most. Each can be a few bytes, and yet goes through all pixels.
constexpr int MOST_SCANS = 100;

std::string Named(const std::string& name) {
  return name.empty() ? "The picture" : "The picture " + name;
}

// Adding 127 before the division rounds to the nearest: 200 at alpha 128 is 25727 / 255, thus 100.
Pixel Premultiplied(const uint8_t* rgba) {
  const uint32_t alpha = rgba[3];
  if (alpha == 0) return 0;
  if (alpha == 255) return rgba[0] | rgba[1] << 8 | rgba[2] << 16 | alpha << 24;
  const auto part = [=](uint32_t value) { return (value * alpha + 127) / 255; };
  return part(rgba[0]) | part(rgba[1]) << 8 | part(rgba[2]) << 16 | alpha << 24;
}

// The same the other way round.
Pixel Straight(Pixel pixel) {
  const uint32_t alpha = pixel >> 24;
  if (alpha == 0) return 0;
  if (alpha == 255) return pixel;
  // Rounding loses a little on the way back: 100 at alpha 128 becomes 199, not the 200 it came
  // from. The limit keeps a colour larger than its alpha from spilling into the next byte.
  auto part = [&](int shift) { return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift; };
  return part(0) | part(8) | part(16) | alpha << 24;
}

// The size a file claims is checked here, before memory is taken for it. The pixels start as
// ANYTHING, so a decoder has to write each of them before it hands the texture out.
std::shared_ptr<Texture> MakeTexture(uint32_t width, uint32_t height, std::string name) {
  if (!IsBelievableSize(width, height))
    throw PictureError(Named(name) + " says it has " + std::to_string(width) + " x " + std::to_string(height) +
                       " pixels.");
  return std::make_shared<Texture>(static_cast<int>(width), static_cast<int>(height), std::move(name),
                                   Texture::Start::ANYTHING);
}

// Highest byte first, as PNG stores numbers: 0, 0, 1, 2 is 258. The caller makes sure that four
// bytes are there.
uint32_t NumberAt(std::span<const uint8_t> file, size_t place) {
  return file[place] << 24 | file[place + 1] << 16 | file[place + 2] << 8 | file[place + 3];
}

// PNG tells each byte of a row by its difference from what lies before it, above it, or both. `above` is the row above,
// null for the first. False for a filter that does not exist.
bool Restore(int filter, uint8_t* row, const uint8_t* above, size_t size) {
  constexpr size_t PIXEL = 4;
  const auto up = [=](size_t i) { return above ? above[i] : 0; };
  const auto add = [&](auto foretold) {
    // The first pixel has nothing to its left, so zeros stand in for the left and the corner byte.
    for (size_t i = 0; i < PIXEL; ++i) row[i] = static_cast<uint8_t>(row[i] + foretold(0, up(i), 0));
    for (size_t i = PIXEL; i < size; ++i)
      row[i] = static_cast<uint8_t>(row[i] + foretold(row[i - PIXEL], up(i), up(i - PIXEL)));
  };
  switch (filter) {
    case PNG_FILTER_VALUE_NONE:
      return true;
    case PNG_FILTER_VALUE_SUB:
      add([](int left, int, int) { return left; });
      return true;
    case PNG_FILTER_VALUE_UP:
      for (size_t i = 0; above && i < size; ++i) row[i] = static_cast<uint8_t>(row[i] + above[i]);
      return true;
    case PNG_FILTER_VALUE_AVG:
      // The sum is an int and does not wrap at 255: 200 and 101 give 150.
      add([](int left, int upper, int) { return (left + upper) / 2; });
      return true;
    case PNG_FILTER_VALUE_PAETH:
      add([](int left, int upper, int corner) {
        // Distances of left + upper - corner from each of the three. With left 10, upper 20 and
        // corner 12 they are 8, 2 and 6, so upper is taken. On a tie left goes before upper and
        // upper before corner; another order would restore other bytes.
        const int toLeft = std::abs(upper - corner), toUpper = std::abs(left - corner),
                  toCorner = std::abs(left + upper - 2 * corner);
        return toLeft <= toUpper && toLeft <= toCorner ? left : toUpper <= toCorner ? upper : corner;
      });
      return true;
    default:
      return false;
  }
}

// Nearly all pictures are plain: rows of red, green, blue and alpha, a byte each. They are read in half the time,
// within the texture's own memory. Null for all others, and for whatever is odd about a file: libpng then says what it
// is.
std::shared_ptr<Texture> DecodePlainPng(std::span<const uint8_t> file, const std::string& name) {
  constexpr size_t SIGNATURE = 8, FRAME = 12;  // of a chunk: its length, its kind and its checksum
  constexpr std::string_view PLAIN("\x08\x06\0\0\0", 5);
  uint32_t width = 0, height = 0;
  std::vector<uint8_t> packed;
  std::string_view kind;
  for (size_t place = SIGNATURE; kind != "IEND";) {
    // The first test keeps the subtraction in the second from going below zero. A chunk that
    // claims more bytes than the file has left ends the attempt.
    if (file.size() < place + FRAME || NumberAt(file, place) > file.size() - place - FRAME) return nullptr;
    const size_t length = NumberAt(file, place);
    const std::span<const uint8_t> content = file.subspan(place + 8, length);
    // The checksum covers the kind as well as the content, hence the four bytes more.
    if (libdeflate_crc32(0, &file[place + 4], length + 4) != NumberAt(file, place + 8 + length)) return nullptr;
    kind = {reinterpret_cast<const char*>(&file[place + 4]), 4};
    if (kind == "IHDR" && length == 13) {
      width = NumberAt(content, 0), height = NumberAt(content, 4);
      if (!std::ranges::equal(content.subspan(8), PLAIN) || !IsBelievableSize(width, height)) return nullptr;
    } else if (kind == "IDAT") {
      // One compressed stream may be spread over several IDAT chunks, so they are joined before
      // unpacking.
      packed.insert(packed.end(), content.begin(), content.end());
    } else if (kind != "sRGB" && kind != "IEND") {
      // Another kind of chunk may change how the pixels are to be understood, so libpng gets the
      // file.
      return nullptr;
    }
    place += length + FRAME;
  }
  // Still 0 when no IHDR came by.
  if (width == 0) return nullptr;

  struct Freed {
    void operator()(libdeflate_decompressor* unpacker) const { libdeflate_free_decompressor(unpacker); }
  };
  // Kept for each thread and used again, as one unpacker cannot serve two threads at once.
  thread_local const std::unique_ptr<libdeflate_decompressor, Freed> unpacker(libdeflate_alloc_decompressor());
  auto texture = MakeTexture(width, height, name);
  Pixel* pixel = texture->Pixels();
  auto* const bytes = reinterpret_cast<uint8_t*>(pixel);
  const size_t row = size_t{4} * width, size = height * (row + 1);
  // Without a place for the real size, libdeflate also fails when the data fill less than `size`.
  // So each row is known to be there.
  if (!unpacker || libdeflate_zlib_decompress(unpacker.get(), packed.data(), packed.size(), bytes, size, nullptr))
    return nullptr;
  // A row is made into pixels once the next one needs it no more. They lie before all that is still to be read.
  const auto finish = [&](const uint8_t* restored) {
    // Source and target overlap. In row y the source lies y + 1 bytes ahead of the target, and a
    // pixel's four bytes are read before it is written, so nothing unread is lost.
    for (size_t i = 0; i < width; ++i) *pixel++ = Premultiplied(restored + 4 * i);
  };
  uint8_t* above = nullptr;
  for (size_t y = 0; y < height; ++y) {
    // Each row is led by one byte that names its filter; restored[-1] is that byte.
    uint8_t* const restored = bytes + y * (row + 1) + 1;
    if (!Restore(restored[-1], restored, above, row)) return nullptr;
    if (above) finish(above);
    above = restored;
  }
  // The last row has no next one to wait for.
  finish(above);
  return texture;
}

std::shared_ptr<Texture> DecodePng(std::span<const uint8_t> file, const std::string& name) {
  if (auto plain = DecodePlainPng(file, name)) return plain;
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  // Frees what libpng holds on each way out, also when MakeTexture or `fail` throws.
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
  // Done in place: each pixel is made from the four bytes it then replaces.
  for (size_t i = 0; i < count; ++i) pixels[i] = Premultiplied(bytes + 4 * i);
  return texture;
}

// `manager` has to stay first: libjpeg hands back only a pointer to it, which is cast to the whole
// struct. `text` carries the message across the jump.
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
  // libjpeg must not be returned to after an error, so the message is saved and the jump leads
  // back to setjmp.
  errors.manager.error_exit = [](j_common_ptr common) {
    auto* own = reinterpret_cast<JpegErrors*>(common->err);
    own->manager.format_message(common, own->text);
    std::longjmp(own->back, 1);
  };
  // Warnings are not printed, but libjpeg still counts them, and the count decides at the end.
  errors.manager.output_message = [](j_common_ptr) {};
  if (setjmp(errors.back)) {
    jpeg_destroy_decompress(&jpeg);
    return false;
  }
  jpeg_create_decompress(&jpeg);
  jpeg_progress_mgr progress{};
  progress.progress_monitor = [](j_common_ptr common) {
    if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number <= MOST_SCANS) return;
    auto* own = reinterpret_cast<JpegErrors*>(common->err);
    std::strcpy(own->text, "It has too many scans");
    std::longjmp(own->back, 1);
  };
  // Set only now because jpeg_create_decompress clears the struct except for its error manager.
  jpeg.progress = &progress;
  jpeg_mem_src(&jpeg, file.data(), file.size());
  jpeg_read_header(&jpeg, TRUE);
  // libjpeg fills in full alpha here, so these pixels need no multiplying.
  jpeg.out_color_space = JCS_EXT_RGBA;
  // `start` makes the texture and sets `pixels`, which is a reference so that the new value is
  // seen below. If it refuses the size, nothing is decoded and that is not an error here.
  if (start(context, jpeg.image_width, jpeg.image_height)) {
    jpeg_start_decompress(&jpeg);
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
    // Refused without throwing, since an exception must not pass through ReadJpeg; MakeTexture
    // raises it at the end of DecodeJpeg.
    if (!IsBelievableSize(width, height)) return false;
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
    : width_(std::clamp(width, 1, LARGEST_SIDE)), height_(std::clamp(height, 1, LARGEST_SIDE)), name_(std::move(name)) {
  // With room for the byte by which PNG files tell how a row is packed.
  const size_t count = static_cast<size_t>(width_) * height_ + height_ / sizeof(Pixel) + 1;
  pixels_ =
      start == Start::ANYTHING ? std::make_unique_for_overwrite<Pixel[]>(count) : std::make_unique<Pixel[]>(count);
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> file, std::string name) {
  // DecodePlainPng skips the signature unread and relies on this test.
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
  // In a picture ten rows high, row 0 is memory row 9.
  return ToColor(pixels_[static_cast<size_t>(height_ - 1 - y) * width_ + x]);
}

void Texture::SetPixel(int x, int y, const Color& color) {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
  pixels_[static_cast<size_t>(height_ - 1 - y) * width_ + x] = ToPixel(color);
  Changed();
}

void Texture::Fill(int x, int y, int width, int height, const Color& color) {
  // The part outside is cut off: x -5 with width 8 fills columns 0 to 2. A negative width fills
  // nothing.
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
    // `row` counts from the top, y from the bottom. Three rows from y 2 of a picture ten high are
    // memory rows 5 to 7. Places outside repeat the edge.
    int from = std::clamp(height_ - 1 - (y + copy->height_ - 1 - row), 0, height_ - 1);
    for (int column = 0; column < copy->width_; ++column)
      copy->pixels_[static_cast<size_t>(row) * copy->width_ + column] =
          pixels_[static_cast<size_t>(from) * width_ + std::clamp(x + column, 0, width_ - 1)];
  }
  return copy;
}

// Pointers taken from Pixels before are dead after this. The version goes on counting instead of
// starting anew.
void Texture::Release() {
  width_ = height_ = 1;
  pixels_ = std::make_unique<Pixel[]>(1);
  deviceCopy.reset();
  reductions.reset();
  Changed();
}

std::string Texture::EncodePng(bool isHurried) const {
  PngWriter writer(width_, height_);
  const Pixel* pixel = pixels_.get();
  for (int y = 0; y < height_; ++y) {
    uint8_t* row = writer.Row(y);
    for (int x = 0; x < width_; ++x, row += 4) {
      const Pixel straight = Straight(*pixel++);
      std::memcpy(row, &straight, 4);
    }
  }
  return writer.File(isHurried);
}

void Texture::SavePng(const std::string& path) const {
  std::ofstream file(path, std::ios::binary);
  file << EncodePng(true);
  // Closed before the test, so that a failure in writing out the last bytes is noticed too.
  file.close();
  if (!file) throw PictureError("The picture " + path + " cannot be written: " + std::strerror(errno) + ".");
}

}  // namespace engine

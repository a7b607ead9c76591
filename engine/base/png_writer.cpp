#include "engine/base/png_writer.h"

#include <libdeflate.h>

#include <new>
#include <string_view>

namespace engine {
namespace {

std::string Bytes(std::size_t number) {
  return {static_cast<char>(number >> 24), static_cast<char>(number >> 16), static_cast<char>(number >> 8),
          static_cast<char>(number)};
}

std::string Chunk(std::string_view kind, std::string_view content) {
  const std::string text = std::string(kind).append(content);
  return Bytes(content.size()) + text + Bytes(libdeflate_crc32(0, text.data(), text.size()));
}

}  // namespace

// Each row follows a byte that says how it is packed: here as it is. Drawn pictures get smaller so than by the
// differences that the format offers, and are read sooner.
PngWriter::PngWriter(int width, int height)
    : width_(width),
      height_(height),
      rowSize_(1 + std::size_t{4} * width),
      rows_(std::make_unique_for_overwrite<std::uint8_t[]>(rowSize_ * height)) {
  for (int y = 0; y < height; ++y) Row(y)[-1] = 0;
}

std::uint8_t* PngWriter::Row(int y) {
  return &rows_[rowSize_ * y + 1];
}

std::string PngWriter::File(bool isHurried) const {
  constexpr std::string_view FORMAT("\x08\x06\0\0\0", 5);  // eight bits for each of red, green, blue and alpha
  struct Freed {
    void operator()(libdeflate_compressor* packer) const { libdeflate_free_compressor(packer); }
  };
  using Packer = std::unique_ptr<libdeflate_compressor, Freed>;
  thread_local const Packer thorough(libdeflate_alloc_compressor(6)), hurried(libdeflate_alloc_compressor(1));
  const Packer& packer = isHurried ? hurried : thorough;
  if (!packer) throw std::bad_alloc();
  const std::size_t size = rowSize_ * height_, room = libdeflate_zlib_compress_bound(packer.get(), size);
  const auto packed = std::make_unique_for_overwrite<char[]>(room);
  const std::size_t packedSize = libdeflate_zlib_compress(packer.get(), rows_.get(), size, packed.get(), room);
  return "\x89PNG\r\n\x1A\n" + Chunk("IHDR", Bytes(width_) + Bytes(height_) + std::string(FORMAT)) +
         Chunk("IDAT", {packed.get(), packedSize}) + Chunk("IEND", {});
}

}  // namespace engine

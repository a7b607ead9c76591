// Compressed data, in the zlib and the gzip form. Bytes are held in std::string.
#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

// By how much data may grow when they are unpacked, also by other means than these: beyond it they count as damaged.
inline constexpr std::size_t decompressLimit = 64u << 20;

std::string Compress(std::string_view data);  // at the highest level

// The empty text when the data are damaged, cut short or would grow beyond the limit.
std::string Decompress(std::string_view compressed, std::size_t limit = decompressLimit);

class GzipError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

std::string Gzip(std::string_view data);
std::string Gunzip(std::string_view compressed, std::size_t limit = decompressLimit);  // raises a GzipError

}  // namespace engine

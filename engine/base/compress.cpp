/*
 * Packs and unpacks strings with zlib, in its own form and in that of gzip. Both forms share
 * Deflate and Inflate, and only the window argument tells them apart. Inflate reports bad or
 * oversized data as nullopt, which Decompress turns into an empty text and Gunzip into a
 * GzipError.
 */
#include "engine/base/compress.h"

#include <zlib.h>

#include <algorithm>
#include <new>
#include <optional>

namespace engine {
namespace {

// How zlib names the two forms.
constexpr int ZLIB_FORM = 15, GZIP_FORM = 15 + 16;

// zlib's stream takes pointers without const even for input, which it only reads.
Bytef* BytesAt(const char* data) {
  return reinterpret_cast<Bytef*>(const_cast<char*>(data));
}

std::string Deflate(std::string_view data, int form) {
  // zlib counts the bytes of a call in a 32-bit uInt. Refusing 2 GiB and more keeps the casts
  // below from cutting sizes off.
  if (data.size() >> 31) throw std::length_error("Too much data to compress at once.");
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, form, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  std::string result(deflateBound(&stream, data.size()), '\0');
  stream.next_in = BytesAt(data.data());
  stream.avail_in = static_cast<uInt>(data.size());
  stream.next_out = BytesAt(result.data());
  stream.avail_out = static_cast<uInt>(result.size());
  deflate(&stream, Z_FINISH);  // cannot fail: the bound leaves room for everything
  result.resize(stream.total_out);
  deflateEnd(&stream);
  return result;
}

std::optional<std::string> Inflate(std::string_view data, int form, std::size_t limit) {
  if (data.size() >> 31) return std::nullopt;
  z_stream stream{};
  if (inflateInit2(&stream, form) != Z_OK) throw std::bad_alloc();
  stream.next_in = BytesAt(data.data());
  stream.avail_in = static_cast<uInt>(data.size());
  // One byte more than the limit is allowed, so that data which are too large can be told from
  // data that just fit. With 1,000 bytes of input the buffer starts at 5,024 and doubles to
  // 10,048.
  std::string result(std::min(limit + 1, 4 * data.size() + 1024), '\0');
  int outcome = Z_OK;
  while (outcome == Z_OK) {
    // Once the buffer has limit + 1 bytes, this no longer enlarges it. avail_out is then 0,
    // inflate returns an error and the loop ends.
    if (stream.total_out == result.size()) result.resize(std::min(limit + 1, 2 * result.size()));
    stream.next_out = BytesAt(result.data() + stream.total_out);
    stream.avail_out = static_cast<uInt>(std::min<std::size_t>(result.size() - stream.total_out, 1u << 30));
    outcome = inflate(&stream, Z_NO_FLUSH);  // ends with an error when no room or no data are left
  }
  result.resize(stream.total_out);
  inflateEnd(&stream);
  // Z_STREAM_END comes only after the whole stream and its checksum, so data cut short are refused
  // too.
  if (outcome != Z_STREAM_END || result.size() > limit) return std::nullopt;
  return result;
}

}  // namespace

std::string Compress(std::string_view data) {
  return Deflate(data, ZLIB_FORM);
}

std::string Decompress(std::string_view compressed, std::size_t limit) {
  return Inflate(compressed, ZLIB_FORM, limit).value_or("");
}

std::string Gzip(std::string_view data) {
  return Deflate(data, GZIP_FORM);
}

std::string Gunzip(std::string_view compressed, std::size_t limit) {
  std::optional<std::string> data = Inflate(compressed, GZIP_FORM, limit);
  if (!data) throw GzipError("These are no gzip data, or they are damaged or too large.");
  return *std::move(data);
}

}  // namespace engine

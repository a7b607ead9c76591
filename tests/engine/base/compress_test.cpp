/*
 * Packs and unpacks text in both formats and checks that it returns whole, that the limit on the
 * unpacked size holds, and that damage is noticed. Decompress reports trouble with an empty
 * string, Gunzip with a GzipError.
 */
#include "engine/base/compress.h"

#include <gtest/gtest.h>

#include <random>

namespace engine {
namespace {

std::string Sample(std::size_t length) {
  // The fixed seed gives the same text in every run.
  std::mt19937 random(7);
  std::string text;
  while (text.size() < length) text += std::to_string(random() % 1000) + ',';
  text.resize(length);
  return text;
}

TEST(Compress, GivesTheDataBack) {
  for (std::size_t length : {0, 1, 1000, 1'000'000}) {
    std::string data = Sample(length);
    EXPECT_EQ(Decompress(Compress(data)), data) << length;
    EXPECT_EQ(Gunzip(Gzip(data)), data) << length;
  }
  std::string zeros(10'000'000, '\0');
  EXPECT_LT(Compress(zeros).size(), 20'000u);
  EXPECT_EQ(Decompress(Compress(zeros)), zeros);
}

TEST(Compress, StopsAtTheLimit) {
  std::string data = Sample(5000);
  EXPECT_EQ(Decompress(Compress(data), 5000), data);
  // The limit itself is still allowed: 5000 bytes pass at 5000 and fail at 4999.
  EXPECT_EQ(Decompress(Compress(data), 4999), "");
  EXPECT_THROW(Gunzip(Gzip(data), 4999), GzipError);
}

TEST(Compress, DamagedDataGiveNothing) {
  std::mt19937 random(3);
  std::string data = Sample(2000), packed = Compress(data), zipped = Gzip(data);
  for (std::size_t length = 0; length < packed.size(); ++length)
    ASSERT_EQ(Decompress(std::string_view(packed).substr(0, length)), "") << length;
  int unnoticed = 0;  // the format's own checksum is weak
  for (int i = 0; i < 5000; ++i) {
    std::string damaged = packed;
    damaged[random() % damaged.size()] = static_cast<char>(random());
    std::string result = Decompress(damaged);
    // An empty result is a noticed error, and a byte may be replaced by itself; only wrong data
    // count.
    if (!result.empty() && result != data) ++unnoticed;
    std::string noise(random() % 100, '\0');
    for (char& c : noise) c = static_cast<char>(random());
    EXPECT_EQ(Decompress(noise), "");
  }
  EXPECT_LT(unnoticed, 10);
  // Data of the one format must not pass for the other.
  EXPECT_THROW(Gunzip(packed), GzipError);
  EXPECT_THROW(Gunzip(std::string_view(zipped).substr(0, zipped.size() - 1)), GzipError);
  EXPECT_THROW(Gunzip(""), GzipError);
}

}  // namespace
}  // namespace engine

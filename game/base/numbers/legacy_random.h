// The random numbers behind every choice that players' clients, replays and restored battles must make alike: the same
// seed gives the same sequence, bit for bit.
#pragma once

#include <cstdint>
#include <span>

namespace game {

class LegacyRandom {
 public:
  LegacyRandom();  // seeded by the clock: for choices that nobody repeats
  explicit LegacyRandom(std::int32_t seed);

  std::int32_t Next();                                              // 0 to 2147483646
  std::int32_t Next(std::int32_t maxValue);                         // 0 to maxValue - 1; 0 for 0
  std::int32_t Next(std::int32_t minValue, std::int32_t maxValue);  // minValue to maxValue - 1; minValue when equal
  double NextDouble();                                              // from 0 to below 1
  void NextBytes(std::span<std::uint8_t> buffer);

 private:
  double SampleForLargeRange();

  std::int32_t next_ = 0;
  std::int32_t nextSubtracted_ = 21;
  std::int32_t seeds_[56] = {};  // the first is not used
};

}  // namespace game

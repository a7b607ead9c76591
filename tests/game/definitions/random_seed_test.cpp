/*
 * Holds the seed calculation and the random generator to literal numbers, because clients that
 * compute either one differently would draw different outcomes for the same battle.
 */
#include "game/definitions/battles/random_seed.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>
#include <stdexcept>

#include "game/base/numbers/legacy_random.h"

namespace game {
namespace {

TEST(RandomSeed, IsTheSameForEveryClient) {
  EXPECT_EQ(RandomSeed("12345", "abc", true, 3, 1).Seed, 1768137797);
  EXPECT_EQ(RandomSeed("", "", false, 0, 0).Seed, -1976531415);
  // The battle's shared parts are given once, and Of adds the user and the flag.
  const RandomSeeds seeds("12345", 3, 1);
  EXPECT_EQ(seeds.Of("abc", true).Seed, 1768137797);
  EXPECT_NE(seeds.Of("abc", false).Seed, 1768137797);
}

TEST(LegacyRandom, RepeatsItsSequenceForASeed) {
  const auto sequence = [](std::int32_t seed) {
    LegacyRandom random(seed);
    // Elements in braces are evaluated from left to right, which fixes the order of the draws.
    return std::array{random.Next(), random.Next(), random.Next(100), random.Next(-5, 5), random.Next()};
  };
  EXPECT_EQ(sequence(1768137797), (std::array{1833198521, 1979548639, 38, 1, 1056196853}));
  EXPECT_EQ(sequence(5), (std::array{726643700, 610783965, 26, 1, 995276750}));
  EXPECT_EQ(sequence(-5), sequence(5));
  // The lowest value has no positive counterpart in 32 bits, so it shares the sequence of its
  // neighbour.
  constexpr std::int32_t lowest = std::numeric_limits<std::int32_t>::min();
  EXPECT_EQ(sequence(lowest), (std::array{1559595546, 1755192844, 76, 0, 442452829}));
  EXPECT_EQ(sequence(lowest), sequence(lowest + 1));

  LegacyRandom random(7);
  // The width of this range doesn't fit into 32 bits.
  EXPECT_EQ(random.Next(std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max()), 822959690);
  EXPECT_EQ(random.Next(0), 0);
  // This number also depends on how far the two calls before it moved the generator.
  EXPECT_EQ(random.Next(), 112231158);
  EXPECT_THROW(random.Next(-1), std::out_of_range);
  EXPECT_THROW(random.Next(2, 1), std::out_of_range);
}

}  // namespace
}  // namespace game

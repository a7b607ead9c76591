/*
 * A subtractive generator: a seed fills a table of 55 numbers, and each draw subtracts from one
 * entry the one 21 places further on and writes the result back. Doubles, bounded numbers and
 * bytes all come from Next(), so the number and order of calls decide what follows. A generator
 * made without a seed takes one from this thread's repeatable sequence once Repeat has set it, and
 * otherwise from MathUtils::RandomNumber.
 */
#include "game/base/numbers/legacy_random.h"

#include <limits>
#include <optional>
#include <stdexcept>

#include "game/base/numbers/chance.h"
#include "game/base/numbers/legacy_seeds.h"

namespace game {
namespace {

constexpr std::int32_t MODULUS = std::numeric_limits<std::int32_t>::max();
constexpr std::int32_t SEED_OFFSET = 161803398;
constexpr double TO_UNIT = 4.656612875245797e-10;  // multiplied, not divided: the last bit counts

// Subtracts unsigned because signed overflow is undefined, then lifts a negative result: 3 - 5
// gives -2 and so 2147483645.
std::int32_t Subtract(std::int32_t a, std::int32_t b) {
  std::int32_t result = static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
  if (result < 0) result += MODULUS;
  return result;
}

}  // namespace

static thread_local std::optional<LegacyRandom> repeatedSeeds;

void LegacySeeds::Repeat(unsigned seed) {
  repeatedSeeds.emplace(static_cast<int>(seed));
}

LegacyRandom::LegacyRandom()
    : LegacyRandom(repeatedSeeds ? repeatedSeeds->Next() : MathUtils::RandomNumber(0, MODULUS)) {}

LegacyRandom::LegacyRandom(std::int32_t seed) {
  // The lowest int has no positive counterpart, so it takes MODULUS. Seeds 5 and -5 give the same
  // sequence.
  const std::int32_t positive = seed == std::numeric_limits<std::int32_t>::min() ? MODULUS : seed < 0 ? -seed : seed;
  std::int32_t last = SEED_OFFSET - positive, current = 1;
  seeds_[55] = last;
  for (int i = 1, at = 0; i < 55; ++i) {
    // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each place from 1 to 54
    // once.
    at = (at + 21) % 55;
    seeds_[at] = current;
    current = Subtract(last, current);
    last = seeds_[at];
  }
  for (int pass = 0; pass < 4; ++pass) {
    for (int i = 1; i < 25; ++i) seeds_[i] = Subtract(seeds_[i], seeds_[i + 31]);
    // Must follow the loop above: entry 25 subtracts entry 1 as this pass has already renewed it.
    for (int i = 25; i < 56; ++i) seeds_[i] = Subtract(seeds_[i], seeds_[i - 24]);
  }
}

std::int32_t LegacyRandom::Next() {
  // Both positions go from 55 back to 1, as place 0 holds nothing.
  if (++next_ == 56) next_ = 1;
  if (++nextSubtracted_ == 56) nextSubtracted_ = 1;
  std::int32_t result = static_cast<std::int32_t>(static_cast<std::uint32_t>(seeds_[next_]) -
                                                  static_cast<std::uint32_t>(seeds_[nextSubtracted_]));
  if (result == MODULUS) --result;
  if (result < 0) result += MODULUS;
  return seeds_[next_] = result;
}

double LegacyRandom::NextDouble() {
  return Next() * TO_UNIT;
}

std::int32_t LegacyRandom::Next(std::int32_t maxValue) {
  if (maxValue < 0) throw std::out_of_range("A random number below a negative one was asked for");
  // The fraction is cut off: 0.73 of 10 gives 7. A bound of 0 still uses up a draw.
  return static_cast<std::int32_t>(NextDouble() * maxValue);
}

std::int32_t LegacyRandom::Next(std::int32_t minValue, std::int32_t maxValue) {
  if (minValue > maxValue) throw std::out_of_range("A random number was asked for between swapped bounds");
  // In 64 bits, since the distance between two ints can reach 4294967295.
  const std::int64_t range = std::int64_t{maxValue} - minValue;
  const double sample = range <= MODULUS ? NextDouble() : SampleForLargeRange();
  return static_cast<std::int32_t>(minValue + static_cast<std::int64_t>(sample * static_cast<double>(range)));
}

void LegacyRandom::NextBytes(std::span<std::uint8_t> buffer) {
  for (std::uint8_t& byte : buffer) byte = static_cast<std::uint8_t>(Next());
}

// Uses two draws, one for the size and one whose parity gives the sign. The shifted sum runs from
// 0 to 4294967292, so the quotient stays below 1.
double LegacyRandom::SampleForLargeRange() {
  double sample = Next();
  if (Next() % 2 == 0) sample = -sample;
  return (sample + (MODULUS - 1)) / 4294967293.0;
}

}  // namespace game

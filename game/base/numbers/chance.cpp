/*
 * Draws random numbers, shares, weighted indices and yes-or-no answers. Everything rests on
 * RandomNumber, whose generator belongs to the calling thread and seeds itself at first use.
 */
#include "game/base/numbers/chance.h"

#include <algorithm>
#include <cstdint>
#include <random>

namespace game::MathUtils {
namespace {

std::mt19937& Generator() {
  static thread_local std::mt19937 generator{std::random_device{}()};
  return generator;
}

}  // namespace

void SeedRandom(unsigned seed) {
  Generator().seed(seed);
}

// `least` must not exceed `most`; the standard distribution requires it.
int RandomNumber(int least, int most) {
  return std::uniform_int_distribution(least, most)(Generator());
}

float RandomShare() {
  constexpr int STEPS = 1 << 24;
  return static_cast<float>(RandomNumber(0, STEPS)) / STEPS;
}

int GetRandomIndex(std::span<const int> weights) {
  // 64 bits, because a few large int weights would overflow an int. Negative weights count as 0
  // here and in the loop below.
  std::int64_t sum = 0;
  for (int weight : weights) sum += std::max(weight, 0);
  if (sum == 0) return -1;
  std::int64_t drawn = RandomNumber(1, static_cast<int>(std::min<std::int64_t>(sum, INT32_MAX)));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    int weight = std::max(weights[i], 0);
    if (weight >= drawn) return static_cast<int>(i);
    drawn -= weight;
  }
  return -1;
}

bool GetBoolWithWeight(float probability) {
  if (probability >= 1) return true;
  if (probability < 0) return false;
  // 0.25 gives the weights 25 and 75. Fractions of a hundredth are cut off, so 0.005 gives 0 and
  // 99 and is never true.
  const int weights[] = {static_cast<int>(probability * 100), static_cast<int>((1 - probability) * 100)};
  return GetRandomIndex(weights) == 0;
}

}  // namespace game::MathUtils

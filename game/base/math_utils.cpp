/*
 * Offers angles, curves, plain and weighted random draws and a digit count. All draws go through
 * RandomNumber to a generator that each thread has for itself, so SeedRandom makes only the
 * calling thread's later draws repeatable.
 */
#include "game/base/math_utils.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <random>

namespace game::MathUtils {

// The height y is ignored. Perpendicular directions give 90 or -90 degrees, depending on the turn.
float AngleVec2(const Vector3& a, const Vector3& b) {
  auto flatDirection = [](const Vector3& v) {
    Vector2 flat{v.x, v.z};
    float length = Length(flat);
    // A vector that points almost straight up or down has no usable flat direction, and dividing
    // by its length would magnify noise.
    return length > 0.00001f ? flat / length : Vector2();
  };
  Vector2 from = flatDirection(a), to = flatDirection(b);
  double angle = std::atan2(static_cast<double>(CrossProduct(from, to)), static_cast<double>(Dot(from, to)));
  return static_cast<float>(angle) * 57.29578f;
}

// At t = 0.5 the three points weigh 1/4, 1/2 and 1/4. A t outside 0 to 1 is not clamped and leaves
// the stretch between the anchors.
Vector2 Bezier2(float t, Vector2 anchor1, Vector2 control, Vector2 anchor2) {
  float rest = 1 - t;
  return anchor1 * (rest * rest) + control * (2 * t * rest) + anchor2 * (t * t);
}

namespace {

std::mt19937& Generator() {
  static thread_local std::mt19937 generator{std::random_device{}()};
  return generator;
}

}  // namespace

void SeedRandom(unsigned seed) {
  Generator().seed(seed);
}

int RandomNumber(int least, int most) {
  return std::uniform_int_distribution(least, most)(Generator());
}

float RandomShare() {
  // A float holds every whole number up to 2^24 exactly, so no step is rounded before the
  // division.
  constexpr int STEPS = 1 << 24;
  return static_cast<float>(RandomNumber(0, STEPS)) / STEPS;
}

int GetRandomIndex(std::span<const int> weights) {
  std::int64_t sum = 0;
  for (int weight : weights) sum += std::max(weight, 0);
  if (sum == 0) return -1;
  // Weights 2, 0 and 3 draw from 1 to 5: 1 and 2 choose index 0, 3 to 5 choose index 2. Starting
  // at 1 keeps a weight of 0 from being chosen.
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
  const int weights[] = {static_cast<int>(probability * 100), static_cast<int>((1 - probability) * 100)};
  return GetRandomIndex(weights) == 0;
}

int GetDigit(int value) {
  if (value == 0) return 1;
  return static_cast<int>(static_cast<float>(std::log10(static_cast<double>(value)))) + 1;
}

}  // namespace game::MathUtils

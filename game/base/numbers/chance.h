// Chance outside the rules of a battle.
#pragma once

#include <iterator>
#include <span>

namespace game::MathUtils {

// A whole number from `least` to `most`, both included. Never for a choice that another player or a replay must repeat:
// those have a RandomSeed.
int RandomNumber(int least, int most);
void SeedRandom(unsigned seed);  // of this thread: for runs that repeat
float RandomShare();             // likewise, from 0 to 1

// An index drawn in proportion to its weight; -1 when no weight is above 0.
int GetRandomIndex(std::span<const int> weights);
// True with that probability, in steps of one hundredth.
bool GetBoolWithWeight(float probability);

}  // namespace game::MathUtils

namespace game::LinqUtils {

// Any element, each as likely; the type's default value when there is none.
template <class T>
typename T::value_type RandomAt(const T& values) {
  if (values.empty()) return {};
  return *std::next(values.begin(), MathUtils::RandomNumber(0, static_cast<int>(values.size()) - 1));
}

}  // namespace game::LinqUtils

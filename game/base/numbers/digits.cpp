/*
 * Splits numbers into groups of four decimal digits, lowest first, and clears or compares them by
 * the units 万, 億 and 兆. A unit's place in UnitIndex is also the index of its group from
 * ExtractDigits, and TruncateDigits relies on that.
 */
#include "game/base/numbers/digits.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace game {
namespace NumberUtils {
namespace {

int UnitIndex(std::string_view unit) {
  constexpr std::string_view units[] = {"", "万", "億", "兆"};
  auto found = std::ranges::find(units, unit);
  return found == std::end(units) ? -1 : static_cast<int>(found - units);
}

}  // namespace

// 123456789 gives 6789, 2345, 1, and -12345 gives 2345, -1. The loop tests at its end, so 0 still
// gives one group.
std::vector<int> ExtractDigits(long long value) {
  std::vector<int> groups;
  do {
    int group = static_cast<int>(value % 10000);
    value /= 10000;
    groups.push_back(value == 0 ? group : std::abs(group));  // the sign stands before the highest one
  } while (value != 0);
  return groups;
}

std::vector<int> TruncateDigits(std::vector<int> groups, std::string_view unit) {
  // 億 has index 2, so the two lowest groups are cleared. An unknown unit gives -1, which becomes 0
  // and clears nothing; the upper bound keeps the fill inside a short list.
  int below = std::clamp(UnitIndex(unit), 0, static_cast<int>(groups.size()));
  std::fill_n(groups.begin(), below, 0);
  return groups;
}

bool IsGreaterThanDigit(long long value, std::string_view unit) {
  switch (UnitIndex(unit)) {
    case 0:
      return value > 0;
    case 1:
      return value > 9999;
    case 2:
      return value > 99999999;
    default:
      return true;
  }
}

}  // namespace NumberUtils

int MathUtils::GetDigit(int value) {
  // Zero has no logarithm, so it is answered first.
  if (value == 0) return 1;
  return static_cast<int>(static_cast<float>(std::log10(static_cast<double>(value)))) + 1;
}

}  // namespace game

// Numbers by their digits.
#pragma once

#include <string_view>
#include <vector>

namespace game::NumberUtils {

// Large numbers are told in groups of four digits: 万, 億, 兆. The unit of the lowest group is the empty text.
std::vector<int> ExtractDigits(long long value);                                  // lowest group first
std::vector<int> TruncateDigits(std::vector<int> groups, std::string_view unit);  // those below the unit become 0
bool IsGreaterThanDigit(long long value, std::string_view unit);  // whether it reaches 万 or 億; 兆 always counts

}  // namespace game::NumberUtils

namespace game::MathUtils {

int GetDigit(int value);  // how many decimal digits it has

}  // namespace game::MathUtils

/*
 * Orders names by the value of the numbers in them, so that "card9" comes before "card10". Both
 * names are split into runs of text and digits, which are compared pair by pair until one differs;
 * otherwise leading zeros decide, then the whole length.
 */
#include "game/services/assets/natural_order.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace game::NaturalStringComparer {
namespace {

// In turns text and digits, beginning and ending with text. White space around digits does not count.
std::vector<std::string_view> Parts(std::string_view text) {
  static const Regex number(R"(\s*([0-9]+)\s*)");
  std::vector<std::string_view> parts;
  size_t begin = 0;
  for (const RegexMatch& match : number.Matches(text)) {
    parts.push_back(text.substr(begin, match.Position() - begin));
    parts.push_back(match[1]);
    begin = match.Position() + match.Text().size();
  }
  // Added even when empty, which keeps digits at the odd places: "7" gives three parts, the outer
  // two empty.
  parts.push_back(text.substr(begin));
  return parts;
}

// Works on the digits themselves, so a long number cannot overflow. "000" loses all its digits and
// equals "0".
int CompareNumbers(std::string_view x, std::string_view y) {
  x.remove_prefix(std::min(x.find_first_not_of('0'), x.size()));
  y.remove_prefix(std::min(y.find_first_not_of('0'), y.size()));
  return x.size() == y.size() ? x.compare(y) : x.size() < y.size() ? -1 : 1;
}

int Length(std::string_view text) {
  return static_cast<int>(Utf16Length(text));
}

}  // namespace

int Compare(std::optional<std::string_view> x, std::optional<std::string_view> y) {
  // An absent name comes first: 0 - 1 gives -1.
  if (!x || !y) return int{x.has_value()} - int{y.has_value()};
  const auto partsX = Parts(*x), partsY = Parts(*y);
  int leadingZeros = 0;  // decide between numbers of one value
  for (size_t i = 0; i < std::min(partsX.size(), partsY.size()); ++i) {
    const bool isNumber = i % 2 == 1;
    if (int order = isNumber ? CompareNumbers(partsX[i], partsY[i]) : CompareNames(partsX[i], partsY[i])) return order;
    if (isNumber && leadingZeros == 0) leadingZeros = Length(partsX[i]) - Length(partsY[i]);
  }
  // "a01" against "a1" gives 2 - 1, so "a1" comes first. "a 1" and "a1" have equal parts, and
  // there the lengths 3 and 2 decide.
  return leadingZeros ? leadingZeros : Length(*x) - Length(*y);
}

}  // namespace game::NaturalStringComparer

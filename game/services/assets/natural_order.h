// The order of names in which numbers count by their value: "se2" before "se10".
#pragma once

#include <optional>
#include <string_view>

namespace game::NaturalStringComparer {

// Negative, 0 or positive. A missing text comes before all others.
int Compare(std::optional<std::string_view> x, std::optional<std::string_view> y);

}  // namespace game::NaturalStringComparer

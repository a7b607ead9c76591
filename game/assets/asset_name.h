// What addresses one asset, and the names of those that several screens share.
#pragma once

#include <compare>
#include <string>
#include <string_view>

namespace game {

struct AssetName {
  std::string Bundle, Asset;
  std::string Material() const { return Bundle + "_" + Asset; }  // under which its material is kept
  auto operator<=>(const AssetName&) const = default;
};

}  // namespace game

// How servers name the ways to a tournament.
#pragma once

#include <iterator>
#include <string_view>

#include "game/definitions/battles/custom_battle_search.h"

namespace game::CustomBattleDefinition {

// Empty for a number without a way.
constexpr std::string_view ToRequest(CustomBattleSearchType type) {
  constexpr std::string_view WORDS[] = {"recommend", "searchid", "searchdetail", "friend", "reservation"};
  const auto index = static_cast<std::size_t>(type);
  return index < std::size(WORDS) ? WORDS[index] : "";
}

}  // namespace game::CustomBattleDefinition

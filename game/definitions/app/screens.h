// The name of a screen, for links, buttons and finished battles that lead to it: Content::SHOP_TOP.
//
// The names stand in screens/, a header for each theme: a new one compiles only those anew who read its theme.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game::Content {

enum class Name : int {};
inline constexpr Name UNKNOWN{0};

const EnumTable& EnumTableOf(Name);  // of all themes, for EnumName and EnumNamed

}  // namespace game::Content

// SCREENS(Shop, SHOP_TOP{125}, SHOP_EVENT_COIN{130});     screens.cpp only compiles if each has a number of its own
#define SCREENS(Theme, ...)                                      \
  namespace game::Content {                                      \
  inline constexpr Name __VA_ARGS__;                             \
  inline constexpr std::string_view Theme##Names = #__VA_ARGS__; \
  }                                                              \
  static_assert(true)

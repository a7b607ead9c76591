#pragma once

#include <string_view>

namespace game {

// What servers, records and mails call this program's version.
inline constexpr std::string_view ApplicationVersion = "15.2.0";

}  // namespace game

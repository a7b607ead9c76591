// What web pages and the program say to each other.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// "COMMAND" or "COMMAND?NAME=VALUE&NAME=VALUE"
struct PageMessage {
  std::string command;
  std::map<std::string, std::string, std::less<>> parameters{};

  static std::optional<PageMessage> Parse(std::string_view text);  // nothing for a part without "=" or a name twice
  const std::string* Find(std::string_view name) const;
};

std::string EscapeAddress(std::string_view url);  // what no address may hold becomes %xx

// Calls of a page's functions; empty without a name.
std::string ConvertJSFunc(std::string_view name, const std::vector<std::string>& values, char quote = '\'');
std::string ConvertJSFuncByJSON(std::string_view name, JsonNode& context);  // its "key" is told only once

}  // namespace game

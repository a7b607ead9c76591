// What servers tell screens to offer: buttons that lead somewhere, and contents to recommend.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/battles/match_results.h"

namespace game {

enum class IconType;

// A button of a message.
struct ButtonLinkInfo {
  std::string Name;
  IconType Icon{};
  std::string Link;
  double FromTime = 0;  // Unix milliseconds
  double ToTime = 0;    // 0 and below: for ever
  Content::Name ToContent{};

  explicit ButtonLinkInfo(const JsonNode& node);
  ButtonLinkInfo(std::string_view buttonText, std::string_view link);

  bool IsInSession(double now) const;
};

// Contents that a battle has shown to be worth a visit, by the names of their pictures.
std::vector<std::string> RecommendContents(const JsonNode& array);
std::vector<std::string> UnlockContents(const JsonNode& array);

namespace ContentDefinition {
std::string GetLink(Content::Name content);  // the word for a screen in links; empty for UNKNOWN
}  // namespace ContentDefinition

namespace ClassMatchBGM {
// The music of a class match in this class.
std::string_view Get(ClassMatchId classId, std::string_view defaultMusic);
}  // namespace ClassMatchBGM

}  // namespace game

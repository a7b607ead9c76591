// A board that is shown once to a player who has got one of its cards for the first time: it speaks of the card, and
// perhaps leads to where more is to be had. Times are the server's Unix milliseconds.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/app/content_links.h"

namespace game {

struct OfferWallModel {
  std::string OfferId;
  std::vector<std::string> CardIds;  // each of which brings it
  std::string CardId;                // in their place for a wall that comes with a reward
  std::string HintIcon, HintText, Text;
  double FromTime = 0, ToTime = 0;  // the end is outside; a negative one never comes
  std::optional<ButtonLinkInfo> Button;

  explicit OfferWallModel(const JsonNode& node);

  bool IsInSession(double now) const;
  std::string TextDescription(std::string_view cardName) const;
  std::string HintTextDescription(std::string_view cardName) const;
};

}  // namespace game

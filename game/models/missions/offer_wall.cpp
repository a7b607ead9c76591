/*
 * Reads one offer wall from the server's answer, tells whether it runs at a given time, and fills
 * the card's name into its texts when they are asked for.
 */
#include "game/models/missions/offer_wall.h"

#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

std::string WithCardName(const std::string& text, std::string_view cardName) {
  // Without a name a dash stands in, so the placeholder itself is not shown to the player.
  return Replace(text, "{card_name}", cardName.empty() ? " - " : cardName);
}

}  // namespace

OfferWallModel::OfferWallModel(const JsonNode& node) {
  const ReadFields read(node);
  read("offer_id", OfferId)("hint_icon", HintIcon)("hint_text", HintText)("text", Text);
  read("from_time", FromTime)("to_time", ToTime);
  const JsonNode& card = node["card_id"];
  // The same key holds either a list of cards or a single one; only the matching member is filled.
  if (card.Kind() == JsonKind::Array)
    for (const JsonNode& id : card.Items()) CardIds.emplace_back(id.Value());
  else
    CardId = card.Value();
  if (node["button"].Has("name")) Button.emplace(node["button"]);
}

bool OfferWallModel::IsInSession(double now) const {
  return DateTimeUtils::IsDuration(now, FromTime, ToTime);
}

std::string OfferWallModel::TextDescription(std::string_view cardName) const {
  return WithCardName(Text, cardName);
}

std::string OfferWallModel::HintTextDescription(std::string_view cardName) const {
  return WithCardName(HintText, cardName);
}

}  // namespace game

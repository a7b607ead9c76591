// Some cards bring an offer when the player gets them for the first time. This notes which of them he has got.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game::OfferManager {

void RegisterOfferWalls(const JsonNode& walls);  // "offer_card" of the static settings
const JsonNode& OfferWalls();

void AddFirstGetCardId(const std::string& cardId);  // nothing for a card that no wall has named
void RemoveIsFirstGetCardId(const std::string& cardId);

}  // namespace game::OfferManager

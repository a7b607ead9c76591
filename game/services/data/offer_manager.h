// Some cards bring an offer when the player gets them for the first time. This notes which of them he has got, and
// which offers he has seen.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/models/missions/offer_wall.h"

namespace game::OfferManager {

void RegisterOfferWalls(const JsonNode& walls);  // "offer_card" of the static settings, in place of the last ones

void AddFirstGetCardId(const std::string& cardId);  // nothing for a card that no wall has named
void RemoveIsFirstGetCardId(const std::string& cardId);

std::vector<OfferWallModel> GetOfferWalls(double now);  // those that are due
std::string GetCardId(const OfferWallModel& wall);      // the card of which it speaks; empty: none
// It is not due any more, and neither are others for the same cards.
void ReadOfferWall(const OfferWallModel& wall);

}  // namespace game::OfferManager

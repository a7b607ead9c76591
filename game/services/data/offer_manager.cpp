/*
 * Decides which offer walls are due by holding the registered walls against two notes in
 * OfferCache: cards got for the first time, and walls already read. Walls have to be registered
 * before a card is noted, since AddFirstGetCardId drops an id it does not know. Reading a wall
 * adds to one note and clears its cards from the other.
 */
#include "game/services/data/offer_manager.h"

#include <algorithm>
#include <unordered_set>

#include "engine/run/loop_state.h"
#include "game/models/shared/record_reading.h"
#include "game/services/data/read_caches.h"

namespace game::OfferManager {
namespace {

struct OffersState {
  std::vector<OfferWallModel> walls;
  std::unordered_set<std::string> cardIds;  // of all walls of this run
};

}  // namespace

void RegisterOfferWalls(const JsonNode& walls) {
  OffersState& state = LoopState<OffersState>();
  state.walls = ReadRecords<OfferWallModel>(walls);
  // Ids are only added: a card named by an earlier registration still counts after its wall is
  // replaced.
  for (const OfferWallModel& wall : state.walls) state.cardIds.insert(wall.CardIds.begin(), wall.CardIds.end());
}

void AddFirstGetCardId(const std::string& cardId) {
  if (LoopState<OffersState>().cardIds.contains(cardId)) OfferCache::SaveIsFirstGetCardId(cardId);
}

void RemoveIsFirstGetCardId(const std::string& cardId) {
  OfferCache::RemoveIsFirstGetCardId(cardId);
}

std::vector<OfferWallModel> GetOfferWalls(double now) {
  std::vector<OfferWallModel> due;
  std::ranges::copy_if(LoopState<OffersState>().walls, std::back_inserter(due), [now](const OfferWallModel& wall) {
    return wall.IsInSession(now) && !OfferCache::Exists(OfferCache::READ_OFFER_WALL_IDS, wall.OfferId) &&
           OfferCache::First(OfferCache::IS_FIRST_GET_CARD_IDS, wall.CardIds);
  });
  return due;
}

std::string GetCardId(const OfferWallModel& wall) {
  if (!wall.CardId.empty()) return wall.CardId;
  return OfferCache::First(OfferCache::IS_FIRST_GET_CARD_IDS, wall.CardIds).value_or("");
}

// GetCardId has to be asked before this, for a wall without a CardId of its own finds none
// afterwards.
void ReadOfferWall(const OfferWallModel& wall) {
  OfferCache::SaveReadOfferWallId(wall.OfferId);
  for (const std::string& cardId : wall.CardIds) OfferCache::RemoveIsFirstGetCardId(cardId);
}

}  // namespace game::OfferManager

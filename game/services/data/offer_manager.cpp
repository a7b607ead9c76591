#include "game/services/data/offer_manager.h"

#include <unordered_set>

#include "engine/run/loop_state.h"
#include "game/services/data/read_caches.h"

namespace game::OfferManager {
namespace {

struct OffersState {
  JsonNode walls;
  std::unordered_set<std::string> cardIds;  // of all walls of this run
};

}  // namespace

void RegisterOfferWalls(const JsonNode& walls) {
  OffersState& state = LoopState<OffersState>();
  state.walls = walls;
  for (const JsonNode& wall : walls.Items()) {
    for (const JsonNode& cardId : wall["card_id"].Items()) state.cardIds.emplace(cardId.Value());
  }
}

const JsonNode& OfferWalls() {
  return LoopState<OffersState>().walls;
}

void AddFirstGetCardId(const std::string& cardId) {
  if (LoopState<OffersState>().cardIds.contains(cardId)) OfferCache::SaveIsFirstGetCardId(cardId);
}

void RemoveIsFirstGetCardId(const std::string& cardId) {
  OfferCache::RemoveIsFirstGetCardId(cardId);
}

}  // namespace game::OfferManager

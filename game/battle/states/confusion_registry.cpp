/*
 * Keeps the uqids of confused cards as a list without duplicates, and draws a cell from nothing
 * but the seed and the list of cells.
 */
#include "game/battle/states/confusion_registry.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/base/numbers/legacy_random.h"
#include "game/definitions/battles/random_seed.h"

namespace game {

void ConfusionRegistry::Register(std::string_view cardUqId) {
  if (!IsConfusing(cardUqId)) confusionCards_.Write().emplace_back(cardUqId);
}

bool ConfusionRegistry::IsConfusing(std::string_view cardUqId) const {
  return std::ranges::find(*confusionCards_, cardUqId) != confusionCards_->end();
}

Location ConfusionRegistry::DecideLoction(const RandomSeed& seed, const std::vector<Location>& puttableCells) {
  // The draw is an index, so the order of the cells decides the result as much as the seed does.
  return puttableCells.at(LegacyRandom(seed.Seed).Next(0, static_cast<int>(puttableCells.size())));
}

void ConfusionRegistry::Describe(Members& m) {
  m("ConfusionCards", confusionCards_);
}

}  // namespace game

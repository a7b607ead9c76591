// Cards that may not stand in one deck together.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/definitions/cards/meta_card.h"

namespace game {

struct DeckLimitCardPairs {
  std::vector<std::array<DeckLimitCardId, 2>> CardIdPairs;

  DeckLimitCardPairs() = default;
  explicit DeckLimitCardPairs(const JsonNode& array);  // [["c01", "c02"], ...]; two different cards each

  std::vector<DeckLimitCardId> PairCardIds(const DeckLimitCardId& id) const;  // that exclude this one
};

// The pairs of one month. Times are the server's Unix milliseconds; the end is outside.
struct MonthlyDeckLimitCardPairs {
  double FromTime = 0;
  double ToTime = 0;
  DeckLimitCardPairs CardPairs;

  explicit MonthlyDeckLimitCardPairs(const JsonNode& node);

  bool IsActive(double now) const { return FromTime <= now && now < ToTime; }
};

}  // namespace game

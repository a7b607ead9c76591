// A battle area as the decks see it.
//
//   BattleRuleDeckFactory::Create(deck, DeckAreaOf(area.get()));
#pragma once

#include <optional>

#include "game/models/decks/deck_kind_info.h"

namespace game {

class AbstractBattleAreaModel;

// Stands where a pointer to a DeckBattleArea is wanted: null without an area. It lives no longer than the area.
class DeckAreaOf {
 public:
  explicit DeckAreaOf(const AbstractBattleAreaModel* area);
  operator const DeckBattleArea*() const { return area_ ? &*area_ : nullptr; }
  const DeckBattleArea& operator*() const { return area_.value(); }

 private:
  std::optional<DeckBattleArea> area_;
};

}  // namespace game

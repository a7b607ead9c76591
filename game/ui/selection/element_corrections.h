// What a day of the royal battle does to the three tribes: a table for each game of the day's mode. It needs
// LinkageSWF::ROYAL_BATTLE_DETAIL.
#pragma once

#include <vector>

#include "game/models/decks/deck_rule.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class RoyalBattleElementCorrectionView : public AppDisplayObjectContainer {
 public:
  explicit RoyalBattleElementCorrectionView(const std::vector<ElementCorrectionModel>& corrections);
};

}  // namespace game

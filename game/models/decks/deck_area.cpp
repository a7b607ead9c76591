/*
 * Reduces a battle area to the four facts that decks check, or to nothing when area or rule is
 * missing.
 */
#include "game/models/decks/deck_area.h"

#include "game/models/selection/battle_area.h"

namespace game {

DeckAreaOf::DeckAreaOf(const AbstractBattleAreaModel* area) {
  if (!area || !area->DeckRule) return;
  area_.emplace(DeckBattleArea{*area->DeckRule, area->TargetDeckKind, area->BattleType == BattleType::COLOSSEUM,
                               area->BattleType == BattleType::CUSTOM_BATTLE});
}

}  // namespace game

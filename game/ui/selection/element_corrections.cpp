/*
 * Lays tables of element corrections side by side on a base chosen by whether there is exactly
 * one.
 */
#include "game/ui/selection/element_corrections.h"

#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/card_widgets.h"

namespace game {

RoyalBattleElementCorrectionView::RoyalBattleElementCorrectionView(
    const std::vector<ElementCorrectionModel>& corrections)
    : AppDisplayObjectContainer(
          BattleClip(corrections.size() == 1 ? "ElementCorrectionBase_BO1" : "ElementCorrectionBase_BO3",
                     LinkageSWF::ROYAL_BATTLE_DETAIL)) {
  const bool isSingle = corrections.size() == 1;
  // Three tables start at 110, 430 and 750, a single one at 175. An empty list gets the BO3 base
  // without tables.
  for (float left = isSingle ? 175 : 110; const ElementCorrectionModel& correction : corrections) {
    const auto table = std::make_shared<ElementCorrectionTableView>(correction, isSingle ? 150 : 115, 47);
    ChromeParts::Place(*Asset(), AddDestroyableItem(table), left, isSingle ? 155 : 195);
    left += 320;
  }
}

}  // namespace game

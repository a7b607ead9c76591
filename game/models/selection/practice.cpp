/*
 * Reads which deck kinds the server lets the player choose and which are fit to fight, and builds
 * the practice menu from them. The two lists stay apart: BattleDeckKindMenus looks at
 * CanChooseDeckKinds, IsValidDeck at ValidDeckKinds. The ready-info constructors carry a choice
 * onwards, taken from a battle area or from a deck kind and a group.
 */
#include "game/models/selection/practice.h"

#include <algorithm>
#include <utility>

#include "game/models/shared/record_reading.h"

namespace game {

// Reads through the area at once, so it must not be null.
AbstractPvPReadyInfoModel::AbstractPvPReadyInfoModel(const BattleAreaPtr& area)
    : TargetDeckKind(area->TargetDeckKind), TargetBattleArea(area), BonusList(area->BonusList) {}

PracticeBattleReadyInfoModel::PracticeBattleReadyInfoModel(DeckKind deckKind, std::string pvpGroup) {
  TargetDeckKind = deckKind;
  PvPGroup = std::move(pvpGroup);
}

PracticeBattleInfoModel::PracticeBattleInfoModel(const JsonNode& node)
    : CanChooseDeckKinds(ReadEnums(node["can_choose_deck_kind"], DeckKind::UNKNOWN)),
      ValidDeckKinds(ReadEnums(node["valid_deck_kind"], DeckKind::UNKNOWN)),
      GloryModeStatus("glory_mode_status", "glory_mode_status_message", node) {}

bool PracticeBattleInfoModel::IsValidDeck(DeckKind kind) const {
  return std::ranges::count(ValidDeckKinds, kind) > 0;
}

std::string PracticeBattleInfoModel::UnavailableDeckKindMessage(DeckKind kind) const {
  if (kind == DeckKind::GLORY_MODE && GloryModeStatus.IsMaintenance) return GloryModeStatus.Message;
  if (kind == DeckKind::CUP) {
    return "カップ戦専用デッキでバトルは、カップ戦（前哨戦含む）、チャンピオンシップROUND2の期間のみ開催されます。";
  }
  // Reached by NORMAL and CLASS_MATCH, and by GLORY_MODE while its own status reports no
  // maintenance.
  return "ただいまメンテナンス中です。1日0:00再開予定になります。少々お待ちください。";
}

std::vector<BattleDeckKindMenu> PracticeBattleInfoModel::BattleDeckKindMenus() const {
  std::vector<BattleDeckKindMenu> menus;
  for (const DeckKind kind : ALL_DECK_KINDS) {
    // The message is filled in for choosable kinds too, so only the flag beside it tells whether
    // the kind is barred.
    menus.push_back({kind, std::ranges::count(CanChooseDeckKinds, kind) > 0, UnavailableDeckKindMessage(kind)});
  }
  return menus;
}

}  // namespace game

// What helps the player while he edits a deck: which cards may enter it, and which deserve a warning.
//
// `before` is the card that leaves the deck, or null; `after` is the card that enters it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/models/cards/card_box_state.h"
#include "game/models/decks/deck_list.h"

namespace game {

struct DeckAssistModel {
  int AssistCost = DeckRuleModel::INFINITE_COST;
  std::string Description{};
  DeckType AssistDecKType = DeckType::UNKNOWN;    // that it steers towards
  std::optional<DeckRuleModel> BattleDeckRule{};  // of the battle for which the deck is built
  CardDeckList CopiesCountedOver{};               // null: over the deck alone
  bool IsSpecial = false;                         // more than its kind's default: its button is highlighted

  bool HasBattleRule() const { return BattleDeckRule.has_value(); }
  bool Validate(const CardDeckModel& deck, bool isRegistableCheckRequired) const;

  // Only a recommendation refuses what breaks a rule. The editor lets it in, with a warning.
  CardDisableReason SelectableCard(const CardDeckModel& deck, const MetaCardModel* before, const MetaCardModel& after,
                                   bool isDeckRecommend) const;
  std::vector<CardWarningReason> GetCardWarningReasons(const CardDeckModel& deck, const MetaCardModel* before,
                                                       const MetaCardModel& after, bool isDeckRecommend) const;
  bool IsInvalidSameCardLimit(const CardDeckModel& deck, const MetaCardModel* before, const MetaCardModel& after) const;

  // For the alerts.
  int GetAuraLimitCount(const CardDeckModel& deck) const;
  std::string GetInvalidRarityRuleTitle(const CardDeckModel& deck, const MetaCardModel& card) const;
};

// Of a battle's rule, and of what the player has picked in the menu. `list` may be null.
DeckAssistModel SpecialDeckAssistModel(int assistCost, const DeckRuleModel* battleRule, const CardDeckList& list);
DeckAssistModel SpecialDeckAssistModel(int assistCost, DeckType type, const CardDeckList& list);
// The default of a kind that counts copies over its group.
DeckAssistModel TotalSameCardLimitAssistModel(int assistCost, std::string description, CardDeckList list);

// The sections of the editor's picker. Lent cards come first; `colosseum` may be null.
namespace DeckCardBoxTableSection {

using Colosseum = const DeckKindInfoColosseum*;

bool RentalCardSectionRequired(CardBoxStateType type, Colosseum colosseum);
int NumOfSections(CardBoxStateType type, Colosseum colosseum);
bool SortEnabled(CardBoxStateType type, int section, Colosseum colosseum);
inline bool FilterEnabled(CardBoxStateType type, int section, Colosseum colosseum) {
  return SortEnabled(type, section, colosseum);
}
std::vector<MetaCards> AllCards(CardBoxStateType type, Colosseum colosseum, const MetaCards& ownedCards);
int SectionTitleHeight(CardBoxStateType type, Colosseum colosseum);
std::string_view SectionTitleLinkageName(CardBoxStateType type, int section, Colosseum colosseum);  // empty: no title

}  // namespace DeckCardBoxTableSection
}  // namespace game

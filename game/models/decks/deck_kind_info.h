// What all decks of a kind share: its rule, and for a colosseum its rental cards and bonuses.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/models/cards/card_special_info.h"
#include "game/models/decks/deck_rule.h"

namespace game {

// What decks need to know of the battle for which they are chosen. It is handed over, never kept.
struct DeckBattleArea {
  const DeckRuleModel& DeckRule;
  DeckKind TargetDeckKind = DeckKind::UNKNOWN;
  bool IsColosseum = false;
  bool IsCustomBattle = false;
};

struct DeckKindInfoColosseum {
  std::string ColosseumId, ColosseumName;
  bool IsTagBattle = false;                                                      // played in pairs
  bool IsTavelab = false;                                                        // a lab, which lends cards to try
  game::DeckLimitCardType DeckLimitCardType = game::DeckLimitCardType::UNKNOWN;  // whose pairs are forbidden
  MetaCards RentalLendCards;
  std::vector<DeckCardBonusModel> CardBonus;

  explicit DeckKindInfoColosseum(const JsonNode& node);
  bool IsRental() const { return IsTagBattle || IsTavelab; }
};

struct DeckKindInfoModel {
  DeckRuleModel DeckRule;  // its cost is never 0
  std::optional<std::string> BoardId, Date;
  std::optional<DeckKindInfoColosseum> Colosseum;
  std::string UpdateLabel, Url;  // of the rule's last change, and of its page

  explicit DeckKindInfoModel(game::DeckKind kind, const JsonNode& node = {});

  game::DeckKind DeckKind() const { return DeckRule.DeckKind; }
  const MetaCards& RentalLendCards() const;  // none outside a colosseum
  CardSpecialInfo GetCardSpecialInfo(const MetaCardModel& card, const DeckBattleArea* area = nullptr) const;
  // For a round or a preview that brings corrections of its own.
  void Inject(std::optional<ElementCorrectionModel> correction, std::vector<ImmutableDeckCostCutModel> costCuts);
};

// Which pairs of cards each kind of deck forbids.
struct DeckLimitCardService {
  DeckLimitCardPairRule Skarvel, GloryMode, RoyalBattle;

  static DeckLimitCardService Default();                                   // those in force
  const DeckLimitCardPairRule* Rule(const DeckKindInfoModel& info) const;  // null: none
  DeckLimitCardPairs CardPairs(const DeckKindInfoModel& info) const;
};

}  // namespace game

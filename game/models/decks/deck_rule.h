// Which decks are allowed somewhere: in a kind of deck, a battle area, a stage, a round of a championship.
//
// Rules answer two questions: whether a whole deck breaks them, and whether it would with the card `after` in it, in
// the place of `before` unless that is null.
#pragma once

#include <array>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/deck_limit_pairs.h"

namespace game {

// Factors on the HP and the attack of each tribe.
struct ElementCorrectionModel {
  struct Coefficients {
    float HP = 1, Attack = 1;
  };

  std::string ElementCorrectionID;
  Coefficients God, Evil, Dragon;

  ElementCorrectionModel() = default;  // corrects nothing
  explicit ElementCorrectionModel(const JsonNode& node);

  Coefficients Of(Tribe tribe) const;
  int GetSpecialATK(const ICard& card) const;
  int GetSpecialHP(const ICard& card) const;
};

// Lowers the cost of one card, of a rarity and type, or of the cards of a rarity that were released within a period.
struct ImmutableDeckCostCutModel {
  static constexpr int ALL_TYPE = 0;

  int Type = ALL_TYPE;
  game::Rarity Rarity = game::Rarity::UNKNOWN;
  int CostCut = 0;  // negative: it raises the cost
  std::optional<std::string> CardId;
  MetaCard Card;  // to show; may be null
  double ReleaseFromTime = -1, ReleaseToTime = -1;

  explicit ImmutableDeckCostCutModel(const JsonNode& node);

  bool Validate(std::string_view cardId, int cardType, game::Rarity rarity, double releaseTime) const;
  bool IsSameTypeAndRarity(int cardType, game::Rarity rarity) const;
  bool IsSameCardId(std::string_view cardId) const { return CardId == cardId; }
  bool ValidateReleaseTime(double releaseTime, game::Rarity rarity) const;
};

// --- Lists of cards

struct GloryModeBanCardRule {
  std::vector<std::string> BanCardIds;
  std::optional<int> BanCardReferenceNoFrom;   // only shown
  std::optional<double> BanCardReleasedtFrom;  // cards released since then are banned too

  GloryModeBanCardRule() = default;
  GloryModeBanCardRule(const JsonNode& node, const std::string& keyPrefix);

  std::vector<std::string> AllBanCardIds(const std::vector<const CardDTO*>& releasedCards = {}) const;
};

class DeckBanCardRule {
 public:
  explicit DeckBanCardRule(const JsonNode& node = {});

  const std::vector<std::string>& BanCardIds() const { return all_; }
  const GloryModeBanCardRule& GloryModeRule() const { return gloryModeRule_; }
  bool HasRule() const { return !all_.empty(); }
  bool IsBanCardId(std::string_view cardId) const;
  bool IsSkarvelBanCard(std::string_view cardId) const;
  bool IsGloryModeBanCard(std::string_view cardId) const;
  DeckBanCardRule CloneWithReleasdCards(const std::vector<const CardDTO*>& releasedCards) const;

 private:
  void Ban(const std::vector<std::string>& cardIds);

  GloryModeBanCardRule gloryModeRule_;
  std::vector<std::string> skarvel_, gloryMode_, all_;
};

// Cards that may only lead.
struct DeckLeaderOnlyRule {
  std::vector<std::string> CardIds;

  bool HasRule() const { return !CardIds.empty(); }
  bool IsTarget(std::string_view cardId) const;
  bool IsViolate(const std::vector<std::string>& followerIds) const;
  JsonNode ToJSONArray() const;
};

// Cards of which a deck must hold one.
struct DeckRequiredCardRule {
  std::vector<std::string> RequiredCardIds;

  bool HasRule() const { return !RequiredCardIds.empty(); }
  bool IsRequiredCard(std::string_view cardId) const;
  bool CanJoin(const std::vector<std::string>& cardIds) const;
};

// --- Counts

struct DeckAuraLimitCountRule {
  int LimitCount = 0;

  bool HasRule() const { return LimitCount > 0; }
  bool IsViolate(const MetaCards& cards) const;
  bool IsViolate(const MetaCardModel* before, const MetaCardModel& after, const MetaCards& cards) const;
};

// At most so many cards of some rarities within a range of uncut costs.
class DeckRarityRule {
 public:
  explicit DeckRarityRule(const JsonNode& node);

  std::string Title() const;  // "S,S+は2枚"
  std::string Description() const { return Title() + "まで"; }
  bool IsTarget(const MetaCardModel& card) const;
  bool Usable(const MetaCardModel& newCard, const MetaCards& cards) const;
  MetaCards InvalidCards(const MetaCards& cards) const;
  JsonNode ToJSON() const;

 private:
  std::vector<Rarity> rarities_;
  int costMin_, costMax_, limit_;
};

struct DeckRarityRules {
  std::vector<DeckRarityRule> Rules;

  explicit DeckRarityRules(const JsonNode& array = {});

  bool HasRule() const { return !Rules.empty(); }
  std::vector<DeckRarityRule> GetViolateRules(const MetaCards& cards) const;
  std::vector<DeckRarityRule> GetViolateRules(const MetaCardModel* before, const MetaCardModel& after,
                                              const MetaCards& cards) const;
  JsonNode ToJSONArray() const;
};

// Under the special rule of the class match a deck holds exactly two cards of the highest grades.
namespace IkusaDeckRarityRule {
inline constexpr int REQUEST_S_CARD_COUNT = 2;
bool IsViolate(const MetaCards& cards);
}  // namespace IkusaDeckRarityRule

// A full deck of no type is refused.
struct DeckUnusableOtherTypeRule {
  bool HasRule = false;

  static DeckUnusableOtherTypeRule Read(const JsonNode& node, bool isAllowedByDefault);
  bool Violate(const MetaCards& deck) const;
};

struct DeckLimitCardPairRule {
  DeckLimitCardPairs CardPairs;

  bool HasRule() const { return !CardPairs.CardIdPairs.empty(); }
  bool IsPairs(const MetaCardModel& card1, const MetaCardModel& card2) const;
  bool IsInvalidSameCardPair(const MetaCards& deck) const;
  bool IsInvalidSameCardPair(const MetaCards& deck, const MetaCardModel* before, const MetaCardModel& after) const;
  bool IsSameCardPairAlready(const MetaCards& deck, const MetaCardModel& card) const;
};

// Limits of copies by grade, in the place of the cards' own.
class DeckLimitCountModel {
 public:
  explicit DeckLimitCountModel(const JsonNode& node = {});

  bool HasRule() const { return !limits_.empty(); }
  bool HasRuleAt(RarityType rarity) const;
  int GetDeckLimitCount(RarityType rarity, int defaultCount) const;

 private:
  std::map<RarityType, int> limits_;
};

// --- Whole rules

// What a season of the class match puts in the place of the usual rule.
struct ClassMatchIkusaDeckRule {
  std::string IkusaRuleId, DeckRegulation;
  int DeckCost = 0;
  DeckBanCardRule BanCardRule;
  DeckLeaderOnlyRule LeaderOnlyRule;
  DeckAuraLimitCountRule AuraLimitCount;
  DeckRarityRules RarityRules;
  DeckUnusableOtherTypeRule OtherTypeDeck;

  explicit ClassMatchIkusaDeckRule(const JsonNode& node);  // an incomplete one raises std::invalid_argument
};

// A copy shares nothing that can change.
struct DeckRuleModel {
  static constexpr int IKUSA_RULE_MAX_COST = 180;
  static constexpr int INFINITE_COST = std::numeric_limits<int>::max();  // add nothing to it

  game::DeckKind DeckKind = game::DeckKind::UNKNOWN;
  std::string DeckRegulation;       // for the player to read
  int DeckCost = 0;                 // 0: no rule
  bool IsDeckCostOverRank = false;  // it holds even above what the player's rank allows
  bool UsableTrialDeck = false;
  bool IsIkusaRule = false, IsSkarvelRule = false;
  bool ExistsCardDeckAdjust = false;
  std::vector<DeckType> TargetDeckTypes;  // none: any

  std::optional<ElementCorrectionModel> ElementCorrection;
  std::vector<ImmutableDeckCostCutModel> DeckCostCuts;
  DeckLimitCountModel DeckLimitCount;

  DeckBanCardRule BanCardRule;
  DeckLeaderOnlyRule LeaderOnlyRule;
  DeckRequiredCardRule RequiredCardRule;
  DeckAuraLimitCountRule AuraLimitCount;
  DeckRarityRules RarityRules;
  DeckUnusableOtherTypeRule OtherTypeDeck;
  DeckLimitCardPairRule LimitCardPairRule;

  DeckRuleModel() = default;
  explicit DeckRuleModel(const JsonNode& node,
                         game::DeckKind deckKind = game::DeckKind::UNKNOWN);  // UNKNOWN: as the node says

  bool HasRule() const;
  bool IsNormalRule() const;  // normal decks, and nothing that the player should be told of
  bool HasBanCard() const { return BanCardRule.HasRule(); }
  bool HasRequiredCard() const { return RequiredCardRule.HasRule(); }
  bool HasCardLimitation() const { return HasBanCard() || HasRequiredCard(); }
  const std::vector<std::string>& BanCardIds() const { return BanCardRule.BanCardIds(); }
  bool IsBanCardId(std::string_view cardId) const { return BanCardRule.IsBanCardId(cardId); }
  bool IsSkarvelBanCard(std::string_view cardId) const { return BanCardRule.IsSkarvelBanCard(cardId); }
  bool IsGloryModeBanCard(std::string_view cardId) const { return BanCardRule.IsGloryModeBanCard(cardId); }
  bool IsValidDeckType(DeckType type) const { return TargetDeckTypes.empty() || IsNeedDeckType(type); }
  bool IsNeedDeckType(DeckType type) const;
  bool IsNotExistsIkusaSeasonCard(const std::vector<std::string>& cardIds) const;
  bool IsIkusaRarityRule(const MetaCards& cards) const { return IsIkusaRule && IkusaDeckRarityRule::IsViolate(cards); }

  // What the rule makes of a card that has its plain values.
  int GetCostCut(const MetaCardModel& card) const;
  int GetSpecialCost(const MetaCardModel& card) const;
  int GetSpecialATK(const ICard& card) const;
  int GetSpecialHP(const ICard& card) const;

  void SetTargetDecKType(DeckType type);
  void SetInfinityDeckCost() { DeckCost = INFINITE_COST; }
  void UpdateGloryModeBanCards(const std::vector<const CardDTO*>& releasedCards);  // only in that mode
  void ReplaceIkusaDeckRule(const ClassMatchIkusaDeckRule& special);

  DeckRuleModel CloneWithDeckCost(int cost) const;
  DeckRuleModel CloneWithMastersRule(const DeckRuleModel& classMatchRule) const;  // its auras, leaders and rarities
  DeckRuleModel CloneWithLimitCardPairRule(DeckLimitCardPairRule pairs) const;
};

}  // namespace game

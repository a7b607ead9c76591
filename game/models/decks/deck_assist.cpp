/*
 * Decides whether one card may enter a deck and which warnings it earns, and builds the
 * DeckAssistModel that holds the limits for this. SelectableCard and GetCardWarningReasons both
 * put their questions to an Exchange, which joins the deck with the leaving and the entering card;
 * warnings are gathered only after SelectableCard has said OK. The factory functions fill in cost,
 * type, battle rule and the list over which copies are counted. The functions at the end lay out
 * the card picker, and their section numbers must agree with each other.
 */
#include "game/models/decks/deck_assist.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/text.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_types.h"
#include "game/models/decks/deck_validation.h"

namespace game {
namespace {

// A battle's rule wins over the deck's own, so the same deck can be judged differently for another
// battle. The result is a reference and must not outlive `assist` or `deck`.
const DeckRuleModel& RuleFor(const DeckAssistModel& assist, const CardDeckModel& deck) {
  return assist.BattleDeckRule ? *assist.BattleDeckRule : deck.PrimaryDeckRule();
}

// One card entering a deck, and what is wrong with that.
struct Exchange {
  const DeckAssistModel& assist;
  const CardDeckModel& deck;
  const MetaCardModel* before;
  const MetaCardModel& after;
  // Members are initialised in the order of their declaration, so `rule` and `cards` must stay
  // below `assist` and `deck`.
  const DeckRuleModel& rule = RuleFor(assist, deck);
  const MetaCards cards = deck.Cards();

  bool Costs(int maxCost) const { return DeckValidationService::ValidateMaxCost(deck, before, after, maxCost); }
  bool IsBanned() const { return DeckValidationService::IsBanCard(deck, after.Id) || rule.IsBanCardId(after.Id); }
  bool IsLeaderOnly() const { return rule.LeaderOnlyRule.IsTarget(after.Id); }
  // Swapping one leader-only card for another passes, and `before` may be null. The ids are those
  // of the deck before the exchange.
  bool IsSecondLeaderOnly() const {
    return IsLeaderOnly() && !(before && rule.LeaderOnlyRule.IsTarget(before->Id)) &&
           rule.LeaderOnlyRule.IsViolate(deck.DeckCardIds());
  }
  bool BreaksCopies() const { return assist.IsInvalidSameCardLimit(deck, before, after); }
  bool BreaksAuras() const { return rule.AuraLimitCount.IsViolate(before, after, cards); }
  bool BreaksRarities() const { return !rule.RarityRules.GetViolateRules(before, after, cards).empty(); }
  bool BreaksType() const { return !DeckTypeSpecification::ValidateTribe(assist.AssistDecKType, deck, before, after); }
  // The pairs come from the deck's own rule, even when a battle brings its rule.
  bool BreaksPairs() const {
    return deck.PrimaryDeckRule().LimitCardPairRule.IsInvalidSameCardPair(cards, before, after);
  }
};

}  // namespace

bool DeckAssistModel::Validate(const CardDeckModel& deck, bool isRegistableCheckRequired) const {
  if (isRegistableCheckRequired && !DeckRegistableSpecification::Registerable(deck)) return false;
  return deck.GetCostTotal() <= AssistCost &&
         (AssistDecKType == DeckType::UNKNOWN || AssistDecKType == DeckTypeSpecification::GetDeckType(deck));
}

CardDisableReason DeckAssistModel::SelectableCard(const CardDeckModel& deck, const MetaCardModel* before,
                                                  const MetaCardModel& after, bool isDeckRecommend) const {
  using enum CardDisableReason;
  // A `before` that isn't in the deck makes no exchange: the new card is then an addition and
  // needs a free place.
  const bool isExchange = before && deck.Contains(before->UqId);
  if (deck.Contains(after.UqId) && !(isExchange && before->UqId == after.UqId)) return BUSY;
  if (!isExchange && deck.IsFull()) return MAX_SELECTED;
  if (!isDeckRecommend) return OK;

  const Exchange exchange{*this, deck, before, after};
  // The first broken rule gives the reason, so the order decides what the caller gets: a banned
  // card that is also one copy too many gives SAME_CARD_LIMIT.
  if (exchange.BreaksCopies()) return SAME_CARD_LIMIT;
  if (exchange.IsBanned()) return BAN;
  if (exchange.IsSecondLeaderOnly()) return LEADER_ONLY;
  // The stricter limit counts: a deck limit of 100 and an AssistCost of 80 make 80 the limit.
  if (!exchange.Costs(std::min(deck.GetMaxCost(), AssistCost))) return MAX_COST;
  if (exchange.BreaksAuras()) return AURA_LIMIT;
  if (exchange.BreaksRarities()) return RARITY_RULE;
  if (exchange.BreaksType()) return DECK_TYPE;
  return exchange.BreaksPairs() ? SAME_CARD_PAIR : OK;
}

std::vector<CardWarningReason> DeckAssistModel::GetCardWarningReasons(const CardDeckModel& deck,
                                                                      const MetaCardModel* before,
                                                                      const MetaCardModel& after,
                                                                      bool isDeckRecommend) const {
  using enum CardWarningReason;
  std::vector<CardWarningReason> warnings;
  if (SelectableCard(deck, before, after, isDeckRecommend) != CardDisableReason::OK) return warnings;

  const Exchange exchange{*this, deck, before, after};
  if (!exchange.Costs(AssistCost)) warnings.push_back(MAX_COST);
  if (exchange.BreaksCopies()) warnings.push_back(SAME_CARD_LIMIT);
  if (exchange.IsBanned()) warnings.push_back(BAN);
  // Wider than IsSecondLeaderOnly: being leader-only is enough, whatever `before` and the rest of
  // the deck are, so even a recommended card can earn this.
  if (exchange.IsLeaderOnly()) warnings.push_back(LEADER_ONLY);
  if (exchange.BreaksAuras()) warnings.push_back(AURA_LIMIT);
  if (exchange.BreaksRarities()) warnings.push_back(RARITY_RULE);
  if (exchange.BreaksType()) warnings.push_back(DECK_TYPE);
  if (exchange.BreaksPairs()) warnings.push_back(SAME_CARD_PAIR);
  return warnings;
}

bool DeckAssistModel::IsInvalidSameCardLimit(const CardDeckModel& deck, const MetaCardModel* before,
                                             const MetaCardModel& after) const {
  if (CopiesCountedOver)
    return TotalSameCardLimitDeckValidator::IsSameCardLimit(CopiesCountedOver->AllDecks(), deck, before, after);
  return LegacyCardLimitCountRule::IsInvalidSameCardLimit(deck.Cards(), before, after);
}

int DeckAssistModel::GetAuraLimitCount(const CardDeckModel& deck) const {
  return RuleFor(*this, deck).AuraLimitCount.LimitCount;
}

std::string DeckAssistModel::GetInvalidRarityRuleTitle(const CardDeckModel& deck, const MetaCardModel& card) const {
  // The card stands as both `before` and `after`, which exchanges it for itself and so tests the
  // deck as it is.
  const std::vector<DeckRarityRule> broken =
      RuleFor(*this, deck).RarityRules.GetViolateRules(&card, card, deck.Cards());
  return broken.empty() ? "" : broken.front().Title();
}

DeckAssistModel SpecialDeckAssistModel(int assistCost, const DeckRuleModel* battleRule, const CardDeckList& list) {
  // Several target types, or none, leave the type open: only a list of exactly one can name the
  // type to steer towards.
  const bool namesOneType = battleRule && battleRule->TargetDeckTypes.size() == 1;
  DeckAssistModel assist =
      SpecialDeckAssistModel(assistCost, namesOneType ? battleRule->TargetDeckTypes.front() : DeckType::UNKNOWN, list);
  if (battleRule) assist.BattleDeckRule = *battleRule;
  return assist;
}

DeckAssistModel SpecialDeckAssistModel(int assistCost, DeckType type, const CardDeckList& list) {
  DeckAssistModel assist{.AssistCost = assistCost, .AssistDecKType = type, .IsSpecial = true};
  if (type != DeckType::UNKNOWN)
    assist.Description =
        Format("{0}最大コストは{1}です。", {DeckDefinition::Description(type), NumberText(assistCost)});
  // For other kinds the list is dropped and copies are counted in the edited deck alone. The
  // shared pointer keeps the list alive as long as the assist.
  if (list && DeckDefinition::IsTotalSameCardLimitDeck(list->Kind())) assist.CopiesCountedOver = list;
  return assist;
}

DeckAssistModel TotalSameCardLimitAssistModel(int assistCost, std::string description, CardDeckList list) {
  return {.AssistCost = assistCost, .Description = std::move(description), .CopiesCountedOver = std::move(list)};
}

namespace DeckCardBoxTableSection {

bool RentalCardSectionRequired(CardBoxStateType type, Colosseum colosseum) {
  return type != CardBoxStateType::REINFORCE && colosseum && colosseum->IsRental();
}

int NumOfSections(CardBoxStateType type, Colosseum colosseum) {
  if (!RentalCardSectionRequired(type, colosseum)) return 1;
  return colosseum->IsTagBattle ? 2 : 3;
}

bool SortEnabled(CardBoxStateType type, int section, Colosseum colosseum) {
  // In a tag battle section 0 holds the lent cards, which cannot be sorted, and section 1 the
  // owned ones.
  return !RentalCardSectionRequired(type, colosseum) || !colosseum->IsTagBattle || section == 1;
}

std::vector<MetaCards> AllCards(CardBoxStateType type, Colosseum colosseum, const MetaCards& ownedCards) {
  if (!RentalCardSectionRequired(type, colosseum)) return {ownedCards};
  if (colosseum->IsTagBattle) return {colosseum->RentalLendCards, ownedCards};
  const TavelabRentalCardsService lent(colosseum->RentalLendCards);
  return {lent.New, lent.Existing, ownedCards};
}

int SectionTitleHeight(CardBoxStateType type, Colosseum colosseum) {
  return RentalCardSectionRequired(type, colosseum) ? 160 : 0;
}

std::string_view SectionTitleLinkageName(CardBoxStateType type, int section, Colosseum colosseum) {
  if (!RentalCardSectionRequired(type, colosseum)) return "";
  // The owned cards come last: section 1 of 2 in a tag battle, section 2 of 3 otherwise. The range
  // is checked only when there are lent cards.
  const int last = NumOfSections(type, colosseum) - 1;
  if (section < 0 || section > last) {
    throw std::out_of_range(
        Format("Invalid {0} Section: {1}", {colosseum->IsTagBattle ? "TagBattle" : "Tavelab", NumberText(section)}));
  }
  if (section == last) return "SectionTitlePosessionCard";
  if (colosseum->IsTagBattle) return "SectionTitleRentalCard";
  return section == 0 ? "SectionTitleTavelabCard_New" : "SectionTitleTavelabCard_Existing";
}

}  // namespace DeckCardBoxTableSection
}  // namespace game

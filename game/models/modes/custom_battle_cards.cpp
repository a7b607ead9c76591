/*
 * Decides which cards an organiser may ban or require in a tournament. CustomBattleBanCard joins
 * his bans with the official ones of the deck kind and checks them against the required cards.
 * CustomBattleCardSelectService holds the selection up to a limit and gives the reason why a card
 * is refused; its two factories differ in the limit and in the two lists of refusals. Add looks at
 * neither list, so DisableReason has to be asked before it.
 */
#include "game/models/modes/custom_battle_cards.h"

#include "game/definitions/cards/master_registries.h"

namespace game {

std::vector<std::string> CustomBattleBanCard::KindCardIds(DeckKind kind) const {
  switch (kind) {
    case DeckKind::CUP:
      return CupCardIds;
    case DeckKind::CLASS_MATCH:
      return ClassMatchCardIds;
    case DeckKind::GLORY_MODE:
      return GloryModeCardIds;
    // The other kinds of decks have no official list here, so only the organiser's own bans apply.
    default:
      return {};
  }
}

// The organiser's cards come first, then the official ones. A card in both appears twice, which
// does no harm to a search. The pointers in banCards must not be null.
std::vector<std::string> CustomBattleBanCard::CurrentCardIds(DeckKind kind, const MetaCards& banCards) const {
  std::vector<std::string> ids;
  for (const MetaCard& card : banCards) ids.push_back(card->Id);
  const std::vector<std::string> official = KindCardIds(kind);
  ids.insert(ids.end(), official.begin(), official.end());
  return ids;
}

// One banned card among the required ones is enough. With no required cards the result is false.
bool CustomBattleBanCard::ContainsRequiredCards(DeckKind kind, const MetaCards& banCards,
                                                const MetaCards& requiredCards) const {
  const std::vector<std::string> banned = CurrentCardIds(kind, banCards);
  return std::ranges::any_of(requiredCards,
                             [&](const MetaCard& card) { return std::ranges::count(banned, card->Id) > 0; });
}

CustomBattleCardSelectService::CustomBattleCardSelectService(const CardMasterRegistry& master, MetaCards selected,
                                                             int maxCount, Refusal always, Refusal whileNotFull)
    : master_(master),
      selected_(std::move(selected)),
      maxCount_(maxCount),
      always_(std::move(always)),
      whileNotFull_(std::move(whileNotFull)) {}

CustomBattleCardSelectService CustomBattleCardSelectService::ForBanCards(const CardMasterRegistry& master,
                                                                         MetaCards banCards,
                                                                         const CardIds& requiredCardIds,
                                                                         const CardIds& ruleBanCardIds) {
  // A required card is refused as REQUIRED even when the selection is full, while a card banned by
  // the rule then shows MAX_SELECTED instead of BAN.
  return {master,
          std::move(banCards),
          MAX_BAN_COUNT,
          {CardDisableReason::REQUIRED, {requiredCardIds.begin(), requiredCardIds.end()}},
          {CardDisableReason::BAN, {ruleBanCardIds.begin(), ruleBanCardIds.end()}}};
}

CustomBattleCardSelectService CustomBattleCardSelectService::ForRequiredCards(const CardMasterRegistry& master,
                                                                              MetaCards requiredCards,
                                                                              const CardIds& banCardIds, DeckKind kind,
                                                                              const CardIds& cupBanCardIds) {
  // With holdsInGroup false, DisableReason gives this refusal for a single card but
  // DisableReasonInGroup passes over it.
  Refusal tooCostly{.reason = CardDisableReason::CUP_REQUIRED_BAN, .cardIds = {}, .holdsInGroup = false};
  // For other kinds of decks the set stays empty and refuses nothing.
  if (kind == DeckKind::CUP) tooCostly.cardIds.insert(cupBanCardIds.begin(), cupBanCardIds.end());
  return {master,
          std::move(requiredCards),
          MAX_REQUIRED_COUNT,
          {CardDisableReason::BAN, {banCardIds.begin(), banCardIds.end()}},
          std::move(tooCostly)};
}

bool CustomBattleCardSelectService::IsSelected(std::string_view cardId) const {
  return std::ranges::any_of(selected_, [cardId](const MetaCard& card) { return card->Id == cardId; });
}

CardDisableReason CustomBattleCardSelectService::DisableReason(std::string_view cardId) const {
  // The order sets which reason wins. With a full selection, a card in always_ gives its own
  // reason, and any other gives MAX_SELECTED, even one already selected.
  if (always_.cardIds.contains(cardId)) return always_.reason;
  if (IsMaxSelectCard()) return CardDisableReason::MAX_SELECTED;
  return whileNotFull_.cardIds.contains(cardId) ? whileNotFull_.reason : CardDisableReason::OK;
}

CardDisableReason CustomBattleCardSelectService::DisableReasonInGroup(std::string_view cardId) const {
  // The same order as in DisableReason, but without the test for a full selection. std::cref keeps
  // the list from copying both refusals with their sets.
  for (const Refusal& refusal : {std::cref(always_), std::cref(whileNotFull_)})
    if (refusal.holdsInGroup && refusal.cardIds.contains(cardId)) return refusal.reason;
  return CardDisableReason::OK;
}

// A variant can name an original that the master lacks.
std::vector<std::string> CustomBattleCardSelectService::AllOriginalCardIds(const MetaCardModel& card) const {
  const CardIds* group = master_.GetOriginalCardIdMap().Find(card.DeckLimitCardId().Value());
  // A card outside the map has no group, so the result is empty and doesn't hold even the card
  // itself.
  if (!group) return {};
  CardIds known = *group;
  std::erase_if(known, [this](const std::string& id) { return !master_.Contains(id); });
  return known;
}

bool CustomBattleCardSelectService::UnSelectedSameOriginalCardExists(const MetaCardModel& card) const {
  // An unselected card counts itself if it is in its group, hence more than one. With A, B and C
  // all unselected, asking for A counts 3 and gives true; with only A and B, and B selected, it
  // counts 1 and gives false.
  return std::ranges::count_if(AllOriginalCardIds(card), [this](const std::string& id) { return !IsSelected(id); }) > 1;
}

bool CustomBattleCardSelectService::TooManyOriginalCardIds(const MetaCardModel& card) const {
  // Reaching the limit exactly is allowed: 3 selected and a group of 2 fit a limit of 5, a group
  // of 3 does not.
  return SelectedCardCount() + std::ssize(AllOriginalCardIds(card)) > maxCount_;
}

MetaCards CustomBattleCardSelectService::FindOtherSameOriginalCards(const MetaCardModel& card) const {
  // Works on a copy, so the selection stays as it is and the result keeps its order.
  MetaCards others = selected_;
  std::erase_if(others, [&card](const MetaCard& other) {
    return other->Id == card.Id || other->DeckLimitCardId() != card.DeckLimitCardId();
  });
  return others;
}

void CustomBattleCardSelectService::Add(MetaCard card) {
  // A null card, a full selection and a duplicate are passed over silently. The null test must
  // come first, as IsSelected needs the card's id.
  if (card && !IsMaxSelectCard() && !IsSelected(card->Id)) selected_.push_back(std::move(card));
}

void CustomBattleCardSelectService::Remove(std::string_view cardId) {
  std::erase_if(selected_, [cardId](const MetaCard& card) { return card->Id == cardId; });
}

}  // namespace game

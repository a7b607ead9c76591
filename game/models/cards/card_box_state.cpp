/*
 * Decides which cards a card box shows and in what order. Belongs narrows the cards first; then
 * the filter list, if there is one, does both filtering and sorting, otherwise Sort orders them.
 * The functions at the end build states with a ready Belongs.
 */
#include "game/models/cards/card_box_state.h"

#include "game/definitions/cards/card_type_info.h"
#include "game/models/cards/card_filter.h"

namespace game {
namespace {

bool IsNormal(const MetaCardModel& card) {
  return CardTypeInfoList::Instance().IsNormalCardType(card.CardType);
}

}  // namespace

MetaCards CardBoxState::GetDisplayableCardList(const MetaCards& cards) const {
  return Belongs ? FilterHelper::Where(cards, Belongs) : cards;
}

MetaCards CardBoxState::Sort(CardSort key, const MetaCards& cards) const {
  if (CardSortInfo) {
    CardSortInfo->SetCardSort(key);
    // Read back after setting, so the key that CardSortInfo holds decides.
    key = CardSortInfo->GetCardSort();
  }
  return CardSorter::Sort(cards, key, FirstSort);
}

MetaCards CardBoxState::Filter(CardSort key, const ICardFilterList* filters, const MetaCards& allCards) const {
  const MetaCards cards = GetDisplayableCardList(allCards);
  return filters ? filters->Filter(cards, NameSearchText, key, FirstSort) : Sort(key, cards);
}

CardBoxState CardBoxNormalState() {
  CardBoxState state;
  state.Belongs = IsNormal;
  return state;
}

CardBoxState HelperEditCardBoxNormalState(Tribe tribe) {
  CardBoxState state;
  // Captures the tribe by value, since the state outlives this call.
  state.Belongs = [tribe](const MetaCardModel& card) { return card.Tribe == tribe && IsNormal(card); };
  return state;
}

}  // namespace game

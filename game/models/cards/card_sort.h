// The orders of lists of cards. Each is a fixed chain of keys; cards that are equal in all of them keep their order.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"

namespace game {

class AbstractShopItemModel;

NAMED_ENUM(CardSort, UNKNOWN, GETTIME, RARITY, ELEMENT, ATTACK, LEVEL, HP, SKILL1, SKILL2, COST, TYPE, REF_NO,
           SKILL_AND_COMBO, REVERSE_COIN, PURCHASE_FROM_TIME, PURCHASE_TO_TIME, COIN_PRICE, FAVORITE, ROOT_CARD_ID,
           PLUS, EVENT_NOTIFICATION, CARD_BANK_COUNT, TYPE_IN_CARD_BANK, REQUEST_CARD, LEND_CARD,
           DECK_DATABASE_RANKING);

// A screen's own first key under EVENT_NOTIFICATION: the smallest comes first.
using FirstSort = std::function<double(const MetaCardModel& card)>;

namespace CardSorter {

MetaCards Sort(const MetaCards& cards, CardSort key, const FirstSort& firstSort = nullptr);
MetaCards DeckSort(const MetaCards& cards, CardSort key, const FirstSort& firstSort = nullptr);  // of a deck's view
CardSort Rotate(CardSort key);  // the next one of that view's button

std::string_view GetSortLabel(CardSort key);  // on a button
std::string_view GetSortTitle(CardSort key);  // in the menu

// Goods that are a card. The result holds their places in `entries`.
struct ShopEntry {
  const AbstractShopItemModel* Item;
  const MetaCardModel* Card;
};
std::vector<std::size_t> SortShopItemCardList(const std::vector<ShopEntry>& entries, CardSort key);

// What two of the orders need of the floors above: the UserManager tells the favourites, the skills' assets the icons.
void SetFavoriteTest(std::function<bool(const MetaCardModel&)> isFavorite);
void SetSkillIconLookup(std::function<std::string(const ISkillDef&)> iconOf);

}  // namespace CardSorter
}  // namespace game

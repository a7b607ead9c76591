// A tab of a list of cards: which cards belong to it, and how the player has left it.
#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/models/cards/card_sort.h"

namespace game {

NAMED_ENUM(CardBoxStateType, UNKNOWN, NORMAL, REINFORCE, SAME_SKILL, EVOLUTION_NEED_ITEM);

// What a tab needs of its two menus.
class ICardSortInfo {
 public:
  virtual ~ICardSortInfo() = default;
  virtual const std::vector<CardSort>& List() const = 0;  // what the menu offers
  virtual void RestoreCardSort() = 0;                     // the key that the device remembers
  virtual CardSort GetCardSort() const = 0;
  virtual void SetCardSort(CardSort key) = 0;  // one that the menu does not offer becomes its default
};

class ICardFilterList {
 public:
  virtual ~ICardFilterList() = default;
  // Searches the names, applies what is checked, and sorts.
  virtual MetaCards Filter(const MetaCards& cards, std::string_view nameSearchText, CardSort key,
                           const FirstSort& firstSort) const = 0;
};

struct CardBoxState {
  static constexpr float TOP = std::numeric_limits<float>::max();

  std::function<bool(const MetaCardModel&)> Belongs;  // without it every card does
  game::FirstSort FirstSort;

  float ScrollY = TOP;
  std::shared_ptr<ICardSortInfo> CardSortInfo;
  std::vector<std::vector<int>> CheckedFilterIndexList;  // for each group of the menu
  std::string NameSearchText;

  void ResetScrollY() { ScrollY = TOP; }
  MetaCards GetDisplayableCardList(const MetaCards& cards) const;
  MetaCards Sort(CardSort key, const MetaCards& cards) const;
  MetaCards Filter(CardSort key, const ICardFilterList* filters, const MetaCards& allCards) const;
};

CardBoxState CardBoxNormalState();                       // all but the materials
CardBoxState HelperEditCardBoxNormalState(Tribe tribe);  // those of them that can be this tribe's helper

}  // namespace game

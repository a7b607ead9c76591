// The cards that the player has picked in a list, in that order, each once.
#pragma once

#include <string>
#include <unordered_set>

#include "game/definitions/cards/meta_card.h"

namespace game {

class CardBoxModel;

class CardPicks {
 public:
  const MetaCards& Cards() const { return cards_; }
  int Count() const { return static_cast<int>(cards_.size()); }
  bool Contains(const MetaCardModel& card) const { return uqIds_.contains(card.UqId); }

  void Add(const MetaCard& card);
  void Remove(const MetaCardModel& card);
  void Replace(const MetaCards& cards);
  // Those that have left the box are dropped, and the others become the box's own.
  void KeepTo(const CardBoxModel& box, bool dropsProtected);

 private:
  MetaCards cards_;
  std::unordered_set<std::string> uqIds_;
};

}  // namespace game

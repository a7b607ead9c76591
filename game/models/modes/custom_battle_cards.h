// Which cards a tournament bans, and of which it demands one in every deck.
#pragma once

#include <set>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/deck_reasons.h"

namespace game {

class CardMasterRegistry;

// The bans that come with a kind of deck, whatever the promoter chooses.
struct CustomBattleBanCard {
  std::vector<std::string> ClassMatchCardIds, CupCardIds, GloryModeCardIds;

  std::vector<std::string> KindCardIds(DeckKind kind) const;
  std::vector<std::string> CurrentCardIds(DeckKind kind, const MetaCards& banCards) const;  // with the chosen ones
  bool ContainsRequiredCards(DeckKind kind, const MetaCards& banCards, const MetaCards& requiredCards) const;
};

// One of the two lists while the promoter changes it. A card and its variants are a group, which he may choose at once.
class CustomBattleCardSelectService {
 public:
  static constexpr int MAX_BAN_COUNT = 100, MAX_REQUIRED_COUNT = 50;
  using CardIds = std::vector<std::string>;

  // The master must outlive it.
  static CustomBattleCardSelectService ForBanCards(const CardMasterRegistry& master, MetaCards banCards,
                                                   const CardIds& requiredCardIds, const CardIds& ruleBanCardIds);
  static CustomBattleCardSelectService ForRequiredCards(const CardMasterRegistry& master, MetaCards requiredCards,
                                                        const CardIds& banCardIds, DeckKind kind,
                                                        const CardIds& cupBanCardIds);

  int MaxCardCount() const { return maxCount_; }
  int SelectedCardCount() const { return static_cast<int>(selected_.size()); }
  bool IsMaxSelectCard() const { return SelectedCardCount() >= maxCount_; }
  const MetaCards& SelectedCards() const { return selected_; }
  bool IsSelected(std::string_view cardId) const;

  CardDisableReason DisableReason(std::string_view cardId) const;  // why it cannot be added; or OK
  CardDisableReason DisableReasonInGroup(
      std::string_view cardId) const;  // when it comes with another card of its group

  CardIds AllOriginalCardIds(const MetaCardModel& card) const;  // its group, itself among them; empty: it has none
  // Asked of a card that is not chosen: whether others of its group are not, either.
  bool UnSelectedSameOriginalCardExists(const MetaCardModel& card) const;
  bool TooManyOriginalCardIds(const MetaCardModel& card) const;  // the group counts whole, also what is chosen of it
  MetaCards FindOtherSameOriginalCards(const MetaCardModel& card) const;  // that are chosen

  void Add(MetaCard card);  // nothing for one that is there, for null, or when the list is full
  void Remove(std::string_view cardId);
  void Clear() { selected_.clear(); }

 private:
  struct Refusal {
    CardDisableReason reason;
    std::set<std::string, std::less<>> cardIds;
    bool holdsInGroup = true;
  };
  CustomBattleCardSelectService(const CardMasterRegistry& master, MetaCards selected, int maxCount, Refusal always,
                                Refusal whileNotFull);

  const CardMasterRegistry& master_;
  MetaCards selected_;
  int maxCount_;
  Refusal always_, whileNotFull_;  // a full list is a reason that comes between these two
};

}  // namespace game

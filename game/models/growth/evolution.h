// Evolving a card into another: what it can become, what that takes, and whether the player has it.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/models/cards/card_box_state.h"
#include "game/models/growth/growth_results.h"

namespace game {

class IDeckStore;
struct LoginUserModel;

namespace CardEvolutionDefinition {
std::string_view Name(EvolutionType type);  // empty for UNKNOWN and for several at once
int ToNum(EvolutionType type);              // as the card master counts
}  // namespace CardEvolutionDefinition

// One thing that an evolution takes: cards or items.
struct EvolutionNeedItemModel {
  int NeedCount, Count;  // Count: how many the player has
  MetaCard Card;
  std::shared_ptr<EvoItemModel> EvoItem;
  MetaCards SelectedCards;

  EvolutionNeedItemModel(const JsonNode& node, double now);

  bool IsShort() const { return Count < NeedCount; }
  bool IsReadyCompleted() const;  // there is enough, and exactly the cards are chosen
  bool Buyable(double now) const;
  void ChangeCount(int count);
  MetaCard GetDisplayCard() const;  // the least of those chosen, else the one that is asked for

  // The card that is asked for or, if that is a first form, one into which it evolves.
  bool ValidateMaterialCard(const MetaCardModel& material) const;
  void AddSelectedCard(const MetaCard& material);  // nothing for one that is not valid, or chosen already
  void RemoveSelectedCard(std::string_view uqId);
  void RemoveAllSelectedCards() { SelectedCards.clear(); }
};

// One card that another can become. A general evolution takes substitutes in place of the usual materials.
class EvolutionCardModel {
 public:
  using NeedItems = std::vector<std::shared_ptr<EvolutionNeedItemModel>>;

  EvolutionCardModel(const JsonNode& node, double now);

  MetaCard Card;
  EvolutionType EvoType;

  bool GeneralEvolutionEnabled() const { return !needGeneralItems_.empty(); }
  const NeedItems& GetNeedItems(bool isGeneralEvolution) const {
    return isGeneralEvolution ? needGeneralItems_ : needItems_;
  }
  EvolutionNeedItemModel& GetNeedItemAt(bool isGeneralEvolution, std::size_t index) const {
    return *GetNeedItems(isGeneralEvolution).at(index);
  }
  bool HasAllNeedItems(bool isGeneralEvolution) const;
  bool IsEvolutionReadyCompleted(bool isGeneralEvolution) const;
  std::string DowngradePlusText(const MetaCardModel& targetCard) const;  // for the end of the question; mostly empty

 private:
  NeedItems needItems_, needGeneralItems_;
};

// All that one card can become. It follows what the player buys and sells meanwhile.
struct EvolutionCheckModel {
  std::string BaseCardId;
  std::vector<EvolutionCardModel> EvolutionCards;

  EvolutionCheckModel(const JsonNode& node, double now);

  int EvolutionCardsCount() const { return static_cast<int>(EvolutionCards.size()); }
  const EvolutionCardModel& GetEvolutionCardAt(std::size_t index) const { return EvolutionCards.at(index); }
  EvolutionType GetAllEvolutionPossibilityCheck() const;  // the kinds for which he has everything, as flags

  void ChangeEvoItemCount(std::string_view evoItemId, int newCount);
  void UpdateNewCard(const MetaCardModel& newCard);
  void RemoveSaledCard(const MetaCardModel& card);
};

NAMED_ENUM(EvolutionStatusDirtyType, EVOLUTION_SUCCESS, OTHER);

// What the screens of an evolution share.
class EvolutionStatusModel {
 public:
  std::shared_ptr<EvolutionCheckModel> EvolutionCheck;

  bool IsDirty() const { return !changes_.empty(); }
  bool Contains(EvolutionStatusDirtyType type) const { return changes_.contains(type); }
  void Dirty(EvolutionStatusDirtyType type) { changes_.insert(type); }
  void Clear() { *this = {}; }

 private:
  std::set<EvolutionStatusDirtyType> changes_;
};

// MAX_LEVEL: the card has yet to reach it.
NAMED_ENUM(EvolveDisableReason, OK, MAX_LEVEL_AND_SHORT_NEED_ITEMS, MAX_LEVEL, SHORT_NEED_ITEMS, SELECT_NEED_ITEMS);

namespace EvolutionValidator {

inline bool ExistEvolutionCard(const MetaCardModel& card, double now) {
  return card.ExistEvolutionCard(now);
}
EvolveDisableReason GetEvolutionDisableReason(bool isGeneralEvolution, const MetaCardModel& baseCard,
                                              const EvolutionCardModel& target);
// Empty: the player need not be asked.
std::string GetCautionMessageWhenMaterialSelected(const MetaCardModel& card, const IDeckStore& deckStore,
                                                  const LoginUserModel& user);

}  // namespace EvolutionValidator

CardBoxState EvolutionNeedItemCardBoxState(MetaCard targetCard,
                                           std::shared_ptr<const EvolutionNeedItemModel> targetNeedItem);

}  // namespace game

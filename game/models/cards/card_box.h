// The player's card box: every card that he owns, each once.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/bonuses.h"

namespace game {

// A copy has a list of its own, of the same cards.
class CardBoxModel {
 public:
  CardBoxModel() = default;
  explicit CardBoxModel(const JsonNode& data);  // {"card_box":{"card":[...]}}
  explicit CardBoxModel(const MetaCards& cards);

  const MetaCards& Cards() const { return cards_; }
  int Count() const { return static_cast<int>(cards_.size()); }
  MetaCard Item(const std::string& uqId) const;    // null when it is not here
  int IndexByUqId(const std::string& uqId) const;  // -1 then
  bool CardExists(const std::string& uqId) const { return byUqId_.contains(uqId); }
  bool TribeExists(Tribe tribe) const;
  std::vector<std::string> UnposessionCardNames(const MetaCards& cards) const;  // of those that are not here
  bool AllCardsUnposession(const MetaCards& cards) const { return UnposessionCardNames(cards).size() == cards.size(); }

  void SortByCostOrder();                 // the cheapest first
  bool AddNewCard(const MetaCard& card);  // false for one without a unique id, or that is here already
  void ReplaceCard(const MetaCard& card);
  void RemoveCardsByUqId(const std::vector<std::string>& uqIds);

 private:
  MetaCards cards_;
  std::unordered_map<std::string, MetaCard> byUqId_;
};

std::vector<std::string> UqIdsOf(const MetaCards& cards);
std::vector<std::string> CardIdsOf(const MetaCards& cards);

// Whether the database of decks is open.
struct DeckDatabaseStatusModel {
  std::string Status, Message;
  double LatestUpdateTime = 0;

  explicit DeckDatabaseStatusModel(const JsonNode& node);
  bool IsMaintenance() const { return Status == "maintenance"; }
};

// What the hub of the card box shows.
struct CardBoxInfoModel {
  DeckDatabaseStatusModel DeckDatabaseStatus;
  ImmutableBonusListModel PowerUpBonusList;

  CardBoxInfoModel(double now, const JsonNode& data);
  CardBoxInfoModel Clone(double now) const;  // with the bonuses of that time
};

// The cards that a lab colosseum lends: new ones, and variants of cards that exist.
struct TavelabRentalCardsService {
  MetaCards New, Existing;

  explicit TavelabRentalCardsService(const MetaCards& cards);
  static bool IsNew(const MetaCardModel& card) { return card.OriginalId.empty(); }
};

}  // namespace game

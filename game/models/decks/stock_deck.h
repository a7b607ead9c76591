// The warehouse: spare decks, sets of decks and deck codes that the server keeps for the player.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_store.h"

namespace game {

namespace StockDeckDefinition {

std::string GetName(StockDeckSort sort);
std::string StockDeckName(StockType type, bool isDeckSet);  // the word for an entry
std::string SaveAlertTitle(StockType type, bool isDeckSet);
std::string IdKey(StockType type);

}  // namespace StockDeckDefinition

// One deck of an entry. The list tells a summary; its cards come with the entry's detail.
struct StockDeckDeckModel {
  int DeckNo;
  game::DeckType DeckType;
  MetaCard LeaderCard;  // null in an empty deck of a set
  std::optional<int> CostTotal, AttackTotal, HPTotal;
  game::CardDeck CardDeck;  // null until the detail has been read

  explicit StockDeckDeckModel(const JsonNode& node);
};

struct StockDeckModel {
  StockType Type;
  int Id;
  bool Favorite, IsDeckSet;
  double SaveTime;
  std::string Name, Comment;
  game::DeckKind DeckKind;  // that it was saved from
  std::optional<std::string> DeckRecipe;
  std::vector<StockDeckDeckModel> AllDecks;  // never empty

  StockDeckModel(StockType type, const JsonNode& node);

  const StockDeckDeckModel& Deck() const { return AllDecks.front(); }
  void ChangeName(const std::string& name);  // the decks of a set keep theirs

  bool CardDeckExists() const { return Deck().CardDeck != nullptr; }
  void ParseDetail(const JsonNode& node);  // afterwards every deck has its record, if only an empty one
  CardDecks CardDecksOfAll() const;        // these two: after that
  MetaCards AllCards() const;
};

using StockDeck = std::shared_ptr<StockDeckModel>;

struct StockDeckListModel {
  std::vector<StockDeck> Stocks;

  StockDeckListModel() = default;
  StockDeckListModel(StockType type, const JsonNode& array);

  void Remove(const StockDeckModel& entry);
  void Sort(StockDeckSort sort, const std::vector<DeckKind>& kindsOrder);  // equal ones keep their order
};

// The answer to loading a set into a group of decks.
struct StockDeckLoadGroupModel {
  CardDecks Decks;
  std::string GroupName;
  int GroupNo;

  StockDeckLoadGroupModel(const CardDeckModel::Info& info, const CardBoxModel& cardBox, int requestedGroupNo,
                          const JsonNode& node);
};

// What the player has chosen in the warehouse.
struct StockDeckLoadRequest {
  game::StockDeck StockDeck;
  std::optional<int> DeckSetDeckNo{};  // one deck of a set
};

NAMED_ENUM(StockDecKLoadStatus, OK, NEED_CONFIRM, ALL_CARD_NOT_POSESSIONS);

// What a load would overwrite: a deck, the store's target group, or nothing, so that nothing can be loaded.
class StockDeckLoadContext {
 public:
  static StockDeckLoadContext None() { return {}; }
  static StockDeckLoadContext Deck(std::shared_ptr<DeckStore> deckStore, CardDeck targetDeck);
  static StockDeckLoadContext DeckGroup(std::shared_ptr<DeckStore> deckStore);

  bool IsDeckGroup() const { return store_ && !targetDeck_; }
  bool LoadableContext(bool isDeckSet) const { return isDeckSet ? IsDeckGroup() : targetDeck_ != nullptr; }

  // Only where something is loadable. `cards` are those that would be loaded.
  std::pair<std::string, std::string> TargetNames() const;  // of its kind, and its own
  StockDecKLoadStatus CheckLoadStatus(const StockDeckModel& entry, const MetaCards& cards) const;

 private:
  std::shared_ptr<DeckStore> store_;
  CardDeck targetDeck_;
};

}  // namespace game

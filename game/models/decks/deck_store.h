// Every deck of the player at one moment, with the card box that they are made of.
//
// Its box and decks share their cards, which no other store has. These always have the cost, attack, HP and limit of
// copies that the target kind's rule gives them. So a screen calls ChangeContext whenever it appears.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/definitions/app/feature_status.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/decks/stock_kinds.h"
#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_list.h"

namespace game {

// How full the warehouse is.
struct StockDeckStatusModel {
  static constexpr int CAPACITY = 100;

  StockType Type;
  int Count = 0;
  // The entry that a save into a full warehouse replaces; a favourite never is.
  int OldestDeckId = 0;
  std::optional<std::string> OldestDeckName;

  StockDeckStatusModel(StockType type, const JsonNode& node);

  bool IsFullFavoriteStockDeck() const { return Count == CAPACITY && !OldestDeckName; }
  bool IsStockDeckEmpty() const { return Count == 0; }
};

// The sets of decks in the warehouse.
struct StockSetCount {
  int Count = 0;

  bool IsStockEmpty() const { return Count < 1; }
  void Increment() { ++Count; }
  void Decrement() { Count -= Count > 0; }
};

NAMED_ENUM(AIDeckStatus, OK, MAINTENANCE, PREPARE);

// Whether decks can be recommended.
struct AIDeckStatusModel : StatusModel {
  explicit AIDeckStatusModel(const JsonNode& node) : StatusModel("status", "message", node) {}

  AIDeckStatus GetAIDeckStatus(DeckKind kind) const;
  std::string GetAlertTitle(DeckKind kind) const;
  std::string GetAlertMessage(DeckKind kind) const;
};

// What a store is built for.
struct DeckStoreContext {
  DeckKind TargetDeckKind = DeckKind::NORMAL;
  game::PvPReadyType PvPReadyType = game::PvPReadyType::UNKNOWN;

  // Decks of the class match follow the season's special rule only where points are at stake.
  bool IgnoreClassMatchIkusaDeckRule() const;
};

struct DeckStoreRequestContext {
  DeckStoreContext StoreContext;
  bool WithTrialDeck;

  DeckStoreRequestContext(DeckKind kind, bool withTrialDeck, PvPReadyType readyType = PvPReadyType::UNKNOWN)
      : StoreContext{kind, readyType}, WithTrialDeck(withTrialDeck) {}
  static DeckStoreRequestContext CardBox() { return {DeckKind::NORMAL, false}; }
};

// What the screens of cards ask before they let a card go.
class IDeckStore {
 public:
  virtual ~IDeckStore() = default;

  virtual void RemoveCardByUqIds(const std::vector<std::string>& uqIds) = 0;
  virtual std::optional<std::string> FirstDeckNameContainingLeader(const MetaCardModel& card) const = 0;
  virtual std::optional<std::string> FirstDeckNameContainingCard(const MetaCardModel& card) const = 0;
  virtual bool ContainsCardInDeck(std::string_view uqId) const = 0;
  virtual bool ContainsCardInDeck(DeckKind kind, std::string_view uqId) const = 0;
  virtual bool IsCreatableNormalDeck(const MetaCards& excepted) const = 0;  // of what would be left
  virtual bool IsUsingLeaderCard(const MetaCardModel& card) const = 0;
};

// For a card that has just been drawn, which no deck can hold yet.
class GachaResultDeckStore final : public IDeckStore {
 public:
  void RemoveCardByUqIds(const std::vector<std::string>&) override {}
  std::optional<std::string> FirstDeckNameContainingLeader(const MetaCardModel&) const override { return {}; }
  std::optional<std::string> FirstDeckNameContainingCard(const MetaCardModel&) const override { return {}; }
  bool ContainsCardInDeck(std::string_view) const override { return false; }
  bool ContainsCardInDeck(DeckKind, std::string_view) const override { return false; }
  bool IsCreatableNormalDeck(const MetaCards&) const override { return true; }
  bool IsUsingLeaderCard(const MetaCardModel&) const override { return false; }
};

class DeckStore final : public IDeckStore {
 public:
  // The box's cards must have their plain values. Raises a MissingDeckCardError before it has changed any.
  DeckStore(const DeckStoreContext& context, int royalGroupNo, CardBoxModel cardBox, const JsonNode& data);

  AIDeckStatusModel AIDeckStatus;
  StockDeckStatusModel StockDeckStatus, StockDeckRecipeStatus;
  game::StockSetCount StockSetCount;
  CardDeckList TrialDeckList;  // null unless it was asked for

  // It no longer matches the server, or a newer store has taken its place: load one.
  bool IsDirty() const { return isDirty_; }
  void SetIsDirty() { isDirty_ = true; }

  // --- The target. A kind or a group that has no list does not become it

  void ChangeContext(DeckKind kind, bool forceUpdate = false);
  void ChangeRoyalDeckGroupContext(int groupNo, bool forceUpdate = false);
  DeckKind TargetDeckKind() const { return target_; }
  bool EditableTargetDeckKind() const { return DeckDefinition::EditableDeck(target_); }
  CardDeckList TargetDeckList() const { return GetDeckListModel(target_); }
  std::optional<int> TargetRoyalDeckGroupNo() const;
  void RestorePlainValues();  // until the next ChangeContext; for a store that hands its cards on

  // --- Lists and decks

  CardDeckList GetDeckListModel(DeckKind kind) const;  // null when there is none
  CardDeckModel::Info GetDeckKindInfo(DeckKind kind) const;
  bool DeckKindExists(DeckKind kind) const;
  std::vector<CardDeckList> AllDeckLists() const;  // all groups of the royal battle last; never the trial decks
  CardDecks AllDecks() const;
  MetaCards AllLeaderCards() const;
  const std::vector<CardDeckList>& RoyalBattleDeckGroups() const { return royalGroups_.AllGroups(); }
  CardDeckList CloneDeckList(DeckKind kind) const;  // with cards of its own, which have that kind's values
  bool UsableDeckExists(DeckKind kind) const;
  std::map<DeckKind, DeckLimitCardType> ColosseumDeckLimitCardTypeMap() const;

  void ChangeDeck(const CardDeck& newDeck);  // of the royal battle: in the group that is targeted
  void ChangeGroup(int groupNo, std::string_view groupName, const CardDecks& decks);
  void SetMonthlyDeckLimitCardPairRule(const DeckLimitCardService& service);
  void UpdateGloryModeBanCards(const std::vector<const CardDTO*>& releasedCards);

  // --- Cards

  const CardBoxModel& CardBox() const { return cardBox_; }  // the cheapest first
  const MetaCards& GetAllPosessionCards() const { return cardBox_.Cards(); }
  MetaCards GetAllCardsWithRentalLendCards() const;
  MetaCards UsableDeckRecommendAllCards() const;
  CardDeck FirstDeckContainingCard(std::string_view uqId) const;

  std::optional<std::string> FirstDeckNameContainingLeader(const MetaCardModel& card) const override;
  std::optional<std::string> FirstDeckNameContainingCard(const MetaCardModel& card) const override;
  bool ContainsCardInDeck(std::string_view uqId) const override { return FirstDeckContainingCard(uqId) != nullptr; }
  bool ContainsCardInDeck(DeckKind kind, std::string_view uqId) const override;
  bool IsCreatableNormalDeck(const MetaCards& excepted) const override;
  bool IsUsingLeaderCard(const MetaCardModel& card) const override;

  // After the server's success; the UserManager calls these. New cards have their plain values.
  void RemoveCardByUqIds(const std::vector<std::string>& uqIds) override;
  void ReplaceCard(const MetaCard& after);
  void AddNewCards(const MetaCards& cards);

  static void ApplyElementCorrection(MetaCardModel& card, const DeckKindInfoModel& info);

 private:
  struct BackUpCard {
    int Cost, ATK, HP, DeckLimitCount;
  };

  void Parse(const DeckStoreContext& context, int royalGroupNo, const JsonNode& data);
  void AddBackUp(const MetaCardModel& card);
  void Adopt(const MetaCard& card);
  template <class Test>
  CardDeck FirstDeck(Test test) const;  // of AllDecks
  void Restore(MetaCardModel& card) const;
  void Correct(const MetaCards& cards, const DeckKindInfoModel& info) const;

  CardBoxModel cardBox_;
  std::vector<CardDeckList> lists_;  // but for the royal battle's and the trial decks
  RoyalBattleDeckGroupListModel royalGroups_;
  CardDeckList royalGroup_;
  std::unordered_map<std::string, BackUpCard> backUps_;  // the plain values, by unique id
  DeckKind target_ = DeckKind::UNKNOWN;
  bool isCorrected_ = false;
  bool isDirty_ = false;
};

}  // namespace game

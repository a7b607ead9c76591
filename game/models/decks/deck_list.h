// The decks of one kind, or of one group of the royal battle. Their number never changes: a removed deck is an empty
// one.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/models/decks/deck.h"

namespace game {

class CardDeckListModel {
 public:
  CardDeckListModel(DeckKind kind, const JsonNode& node, const CardBoxModel* cardBox);
  static CardDeckListModel CreateRoyalDeck(int groupNo, std::string_view groupName, const JsonNode& kindNode,
                                           const JsonNode& decks, const CardBoxModel* cardBox);

  DeckKind Kind() const { return info_->DeckKind(); }
  const CardDeckModel::Info& Info() const { return info_; }
  const std::optional<int>& GroupNo() const { return groupNo_; }
  const std::string& GroupName() const { return groupName_; }

  const CardDecks& AllDecks() const { return decks_; }
  int DeckCount() const { return static_cast<int>(decks_.size()); }
  bool IsEmpty() const;  // every deck is
  MetaCards AllCards() const;
  bool ContainsCard(std::string_view uqId) const;
  CardDeck DeckAtIndex(int index) const;  // null when there is none
  CardDeck DeckByNo(int no) const { return DeckAtIndex(GetIndexByNo(no)); }
  int GetIndexByNo(int no) const;  // -1 when there is none
  bool IsEmptyDeckNo(int no) const;

  void ChangeCardDeck(const CardDeck& newDeck);  // in the place of the deck of its number
  CardDeck RemoveDeck(int no);                   // gives the empty one
  void ChangeDeckName(int no, std::string_view name);
  void ChangeGroupName(std::string_view name);  // empty: "デッキセット02"
  void RemoveDeckGroup();
  void RemoveCardByUqId(std::string_view uqId);
  void ReplaceCard(const MetaCard& after);

  CardDeckListModel Clone(bool deep) const;  // deep: with an info, decks and cards of its own

 private:
  CardDeckListModel(DeckKind kind, const JsonNode& kindNode, const JsonNode& decks, const CardBoxModel* cardBox);

  CardDeckModel::Info info_;
  CardDecks decks_;
  std::optional<int> groupNo_;
  std::string groupName_;
};

using CardDeckList = std::shared_ptr<CardDeckListModel>;

// Each group is a list with an info of its own.
class RoyalBattleDeckGroupListModel {
 public:
  RoyalBattleDeckGroupListModel() = default;
  RoyalBattleDeckGroupListModel(const JsonNode& node, const CardBoxModel* cardBox);

  const std::vector<CardDeckList>& AllGroups() const { return groups_; }
  int GroupCount() const { return static_cast<int>(groups_.size()); }
  CardDeckList GroupAt(int index) const;  // the group's number less one; null when there is none
  void ChangeGroup(int groupNo, std::string_view groupName, const CardDecks& decks);

 private:
  std::vector<CardDeckList> groups_;
};

}  // namespace game

/*
 * Keeps the decks of a kind as shared pointers around one shared info, and finds them by place or
 * by number. Edits go two ways: names and single cards change inside the deck object, which its
 * other holders see too, while replacing or removing puts another object in the old one's place.
 * RoyalBattleDeckGroupListModel builds one such list for each group and passes edits on to it.
 */
#include "game/models/decks/deck_list.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"

namespace game {

CardDeckListModel::CardDeckListModel(DeckKind kind, const JsonNode& node, const CardBoxModel* cardBox)
    : CardDeckListModel(kind, node, node["list"], cardBox) {}

CardDeckListModel::CardDeckListModel(DeckKind kind, const JsonNode& kindNode, const JsonNode& decks,
                                     const CardBoxModel* cardBox)
    : info_(std::make_shared<DeckKindInfoModel>(kind, kindNode)) {
  for (const JsonNode& deck : decks.Items()) decks_.push_back(std::make_shared<CardDeckModel>(info_, deck, cardBox));
}

CardDeckListModel CardDeckListModel::CreateRoyalDeck(int groupNo, std::string_view groupName, const JsonNode& kindNode,
                                                     const JsonNode& decks, const CardBoxModel* cardBox) {
  CardDeckListModel group(DeckKind::ROYAL_BATTLE, kindNode, decks, cardBox);
  // The number must be set before the name, since an empty name is made from it.
  group.groupNo_ = groupNo;
  group.ChangeGroupName(groupName);
  return group;
}

bool CardDeckListModel::IsEmpty() const {
  return std::ranges::all_of(decks_, &CardDeckModel::IsEmpty);
}

MetaCards CardDeckListModel::AllCards() const {
  MetaCards cards;
  for (const CardDeck& deck : decks_) std::ranges::move(deck->Cards(), std::back_inserter(cards));
  return cards;
}

bool CardDeckListModel::ContainsCard(std::string_view uqId) const {
  return !uqId.empty() && std::ranges::any_of(decks_, [uqId](const CardDeck& deck) { return deck->Contains(uqId); });
}

CardDeck CardDeckListModel::DeckAtIndex(int index) const {
  return index >= 0 && index < DeckCount() ? decks_[static_cast<std::size_t>(index)] : nullptr;
}

// DeckAtIndex turns the -1 into null, so DeckByNo needs no check of its own.
int CardDeckListModel::GetIndexByNo(int no) const {
  const auto found = std::ranges::find(decks_, no, &CardDeckModel::No);
  return found == decks_.end() ? -1 : static_cast<int>(found - decks_.begin());
}

bool CardDeckListModel::IsEmptyDeckNo(int no) const {
  const CardDeck deck = DeckByNo(no);
  return !deck || deck->IsEmpty();
}

void CardDeckListModel::ChangeCardDeck(const CardDeck& newDeck) {
  // An unknown number changes nothing, so no deck is ever added here. `newDeck` must not be null.
  const int index = GetIndexByNo(newDeck->No);
  if (index >= 0) decks_[static_cast<std::size_t>(index)] = newDeck;
}

// Gives null for an unknown number, as nothing was replaced.
CardDeck CardDeckListModel::RemoveDeck(int no) {
  ChangeCardDeck(std::make_shared<CardDeckModel>(no, info_));
  return DeckByNo(no);
}

void CardDeckListModel::ChangeDeckName(int no, std::string_view name) {
  if (const CardDeck deck = DeckByNo(no)) deck->SetDeckName(name);
}

void CardDeckListModel::ChangeGroupName(std::string_view name) {
  // Only a list with a group number gets the default name; without one an empty name stays empty.
  groupName_ = name.empty() && groupNo_ ? NumberedName("デッキセット", *groupNo_) : std::string(name);
}

void CardDeckListModel::RemoveDeckGroup() {
  ChangeGroupName("");
  for (CardDeck& deck : decks_) deck = std::make_shared<CardDeckModel>(deck->No, info_);
}

void CardDeckListModel::RemoveCardByUqId(std::string_view uqId) {
  for (const CardDeck& deck : decks_) deck->RemoveCardByUqId(uqId);
}

void CardDeckListModel::ReplaceCard(const MetaCard& after) {
  for (const CardDeck& deck : decks_) deck->ReplaceCard(after);
}

CardDeckListModel CardDeckListModel::Clone(bool deep) const {
  // The shallow copy shares info and decks: a card changed through it changes in both lists, but a
  // deck replaced in one stays in the other.
  CardDeckListModel copy = *this;
  if (!deep) return copy;
  copy.info_ = std::make_shared<DeckKindInfoModel>(*info_);
  for (CardDeck& deck : copy.decks_) {
    deck = std::make_shared<CardDeckModel>(deck->Clone(true));
    // Points the cloned deck at the copy's one new info, so that a later change to that info
    // reaches the copy's decks and not the original's.
    deck->SetInfo(copy.info_);
  }
  return copy;
}

RoyalBattleDeckGroupListModel::RoyalBattleDeckGroupListModel(const JsonNode& node, const CardBoxModel* cardBox) {
  for (const JsonNode& group : node["list"].Items()) {
    // A group without a number takes its place counted from 1: after two groups it becomes 3.
    const int groupNo = AppModel::ParseJSONValue(group, "group_no", GroupCount() + 1);
    const std::string name = TextIfSent(group["group_name"]).value_or("");
    groups_.push_back(std::make_shared<CardDeckListModel>(
        CardDeckListModel::CreateRoyalDeck(groupNo, name, node, group["deck"], cardBox)));
  }
}

CardDeckList RoyalBattleDeckGroupListModel::GroupAt(int index) const {
  return index >= 0 && index < GroupCount() ? groups_[static_cast<std::size_t>(index)] : nullptr;
}

void RoyalBattleDeckGroupListModel::ChangeGroup(int groupNo, std::string_view groupName, const CardDecks& decks) {
  // Goes by place, so the groups must stand in the order of their numbers from 1: group 3 is at
  // index 2.
  const CardDeckList group = GroupAt(groupNo - 1);
  if (!group) return;
  group->ChangeGroupName(groupName);
  for (const CardDeck& deck : decks) group->ChangeCardDeck(deck);
}

}  // namespace game

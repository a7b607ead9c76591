/*
 * Holds the player's cards twice: as a list, which gives the order, and as an index by unique id,
 * which answers lookups. Adding, replacing and removing change both together, while sorting
 * touches the list alone. Both must hold the same pointers, since positions and removals are found
 * by comparing pointers. The smaller models at the end read the state of the deck database and the
 * bonuses, and part rental cards into new and existing ones.
 */
#include "game/models/cards/card_box.h"

#include <algorithm>
#include <unordered_set>

#include "game/models/cards/card_sort.h"

namespace game {

CardBoxModel::CardBoxModel(const JsonNode& data)
    : CardBoxModel(MetaCardModel::ListFromMaster(data["card_box"]["card"])) {}

CardBoxModel::CardBoxModel(const MetaCards& cards) {
  byUqId_.reserve(cards.size());
  // Goes through AddNewCard, so cards without a unique id are left out and the first of two with
  // the same id stays.
  for (const MetaCard& card : cards) AddNewCard(card);
}

MetaCard CardBoxModel::Item(const std::string& uqId) const {
  const auto found = byUqId_.find(uqId);
  return found == byUqId_.end() ? nullptr : found->second;
}

int CardBoxModel::IndexByUqId(const std::string& uqId) const {
  const MetaCard card = Item(uqId);
  return card ? static_cast<int>(std::ranges::find(cards_, card) - cards_.begin()) : -1;
}

bool CardBoxModel::TribeExists(Tribe tribe) const {
  return std::ranges::any_of(cards_, [tribe](const MetaCard& card) { return card->Tribe == tribe; });
}

std::vector<std::string> CardBoxModel::UnposessionCardNames(const MetaCards& cards) const {
  std::vector<std::string> names;
  for (const MetaCard& card : cards) {
    if (!CardExists(card->UqId)) names.push_back(card->Name_JP);
  }
  return names;
}

void CardBoxModel::SortByCostOrder() {
  const MetaCards reversed(cards_.rbegin(), cards_.rend());
  // The sorter puts the dearest first, so a list in the right order, read backwards, comes out of
  // it unchanged: costs 1, 2, 3 become 3, 2, 1.
  if (CardSorter::Sort(reversed, CardSort::COST) == reversed) return;  // equal cards would change places each time
  cards_ = CardSorter::Sort(cards_, CardSort::COST);
  std::ranges::reverse(cards_);
}

bool CardBoxModel::AddNewCard(const MetaCard& card) {
  // try_emplace tests and inserts in one step, so a duplicate is refused before the list is
  // touched.
  if (!card || card->UqId.empty() || !byUqId_.try_emplace(card->UqId, card).second) return false;
  cards_.push_back(card);
  return true;
}

void CardBoxModel::ReplaceCard(const MetaCard& card) {
  const int index = IndexByUqId(card->UqId);
  // The index takes the new pointer first and the list copies it from there; the card keeps its
  // place. A card that is not in the box is ignored.
  if (index >= 0) cards_[static_cast<std::size_t>(index)] = byUqId_[card->UqId] = card;
}

void CardBoxModel::RemoveCardsByUqId(const std::vector<std::string>& uqIds) {
  std::unordered_set<MetaCard> gone;
  for (const std::string& uqId : uqIds) {
    // An unknown or repeated id yields an empty node and is passed over. Collecting the cards
    // first lets one pass over the list remove them all.
    if (auto entry = byUqId_.extract(uqId)) gone.insert(std::move(entry.mapped()));
  }
  std::erase_if(cards_, [&](const MetaCard& card) { return gone.contains(card); });
}

std::vector<std::string> UqIdsOf(const MetaCards& cards) {
  std::vector<std::string> uqIds;
  for (const MetaCard& card : cards) uqIds.push_back(card->UqId);
  return uqIds;
}

std::vector<std::string> CardIdsOf(const MetaCards& cards) {
  std::vector<std::string> ids;
  for (const MetaCard& card : cards) ids.push_back(card->Id);
  return ids;
}

DeckDatabaseStatusModel::DeckDatabaseStatusModel(const JsonNode& node)
    : Status(node["status"].Value()),
      Message(node["message"].Value()),
      LatestUpdateTime(AppModel::ParseJSONValue(node, "latest_update_time", 0.0)) {}

CardBoxInfoModel::CardBoxInfoModel(double now, const JsonNode& data)
    : DeckDatabaseStatus(data["deck_database"]), PowerUpBonusList(now, data["powerup_bonus"]) {}

CardBoxInfoModel CardBoxInfoModel::Clone(double now) const {
  CardBoxInfoModel copy = *this;
  // Only the bonuses depend on the time; the status of the database is copied as it was.
  copy.PowerUpBonusList = PowerUpBonusList.CreateNewList(now);
  return copy;
}

TavelabRentalCardsService::TavelabRentalCardsService(const MetaCards& cards) {
  for (const MetaCard& card : cards) (IsNew(*card) ? New : Existing).push_back(card);
}

}  // namespace game

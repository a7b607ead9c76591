/*
 * Turns the server's warehouse entries into records, sorts and prunes their list, and judges what
 * loading one would overwrite. An entry starts as a summary read by its constructor; ParseDetail
 * must then fill in the card decks before CardDecksOfAll and AllCards are of use. Cards gathered
 * that way can go to StockDeckLoadContext::CheckLoadStatus together with their entry. The list
 * holds shared pointers, so sorting moves the pointers and not the entries.
 */
#include "game/models/decks/stock_deck.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"

namespace game {
namespace {

// Empty means that no total was sent, while one that was sent but can't be read as an int counts
// as 0.
std::optional<int> TotalIfSent(const JsonNode& node) {
  if (!TextIfSent(node)) return std::nullopt;
  return TryReadNumber<int>(node.Value()).value_or(0);
}

// Entries without a save_time carry -1 and so end up behind the dated ones.
bool IsNewerStock(const StockDeck& a, const StockDeck& b) {
  return a->SaveTime > b->SaveTime;
}

// The lower rank first, then by name, then the newer.
template <class Rank>
void SortStocksByRank(std::vector<StockDeck>& stocks, Rank rankOf) {
  std::ranges::stable_sort(stocks, [&](const StockDeck& a, const StockDeck& b) {
    if (rankOf(*a) != rankOf(*b)) return rankOf(*a) < rankOf(*b);
    const int names = CompareNames(a->Name, b->Name);
    return names != 0 ? names < 0 : IsNewerStock(a, b);
  });
}

// Tuples compare from left to right and the smaller comes first. The leading bool puts decks
// without a leader last, and the minus signs turn the order round, so that level 5 (-5) precedes
// level 3 (-3). GetTime has no minus: of otherwise equal leaders the one with the earlier time
// leads.
auto StockLeaderRank(const StockDeck& entry) {
  const MetaCard& leader = entry->Deck().LeaderCard;
  if (!leader) return std::tuple(true, 0, 0, 0, 0.0);
  return std::tuple(false, -static_cast<int>(leader->Rarity), -leader->Level, -leader->ReferenceNo, leader->GetTime);
}

}  // namespace

namespace StockDeckDefinition {

// The enum value is the index, so NAMES must follow the order of StockDeckSort; a value beyond the
// list gives a question mark.
std::string GetName(StockDeckSort sort) {
  constexpr std::array NAMES{"保存日時順", "お気に入り順",           "デッキ属性順",
                             "リーダー順", "保存元デッキグループ順", "あいうえお順"};
  const auto index = static_cast<std::size_t>(sort);
  return index < NAMES.size() ? NAMES[index] : "?";
}

std::string StockDeckName(StockType type, bool isDeckSet) {
  return type == StockType::RECIPE ? "デッキID" : isDeckSet ? "デッキセット" : "デッキ";
}

std::string SaveAlertTitle(StockType type, bool isDeckSet) {
  return type == StockType::RECIPE ? "デッキ保存" : StockDeckName(type, isDeckSet) + "保存";
}

std::string IdKey(StockType type) {
  return type == StockType::RECIPE ? "deck_recipe_id" : "deck_id";
}

}  // namespace StockDeckDefinition

// --- Entries

StockDeckDeckModel::StockDeckDeckModel(const JsonNode& node)
    : DeckNo(AppModel::ParseJSONValue(node, "deck_no", 1)),
      DeckType(AppModel::ParseEnum(node, "deck_type", game::DeckType::UNKNOWN)),
      LeaderCard(node["leader_card"].Has("card_id") ? MetaCardModel::FromMaster(node["leader_card"]) : nullptr),
      CostTotal(TotalIfSent(node["deck_cost"])),
      AttackTotal(TotalIfSent(node["total_attack"])),
      HPTotal(TotalIfSent(node["total_hp"])) {}

// Name needs IsDeckSet to choose its key. That it is set by then rests on the order of the members
// in the struct, not on the order of this list.
StockDeckModel::StockDeckModel(StockType type, const JsonNode& node)
    : Type(type),
      Id(AppModel::ParseJSONValue(node, StockDeckDefinition::IdKey(type), 0)),
      Favorite(AppModel::ParseJSONValue(node, "favorite", false)),
      IsDeckSet(node["deck"].IsContainer()),
      SaveTime(AppModel::ParseJSONValue(node, "save_time", -1.0)),
      Name(TextIfSent(node[IsDeckSet ? "group_name" : "name"]).value_or("")),
      Comment(TextIfSent(node["comment"]).value_or("")),
      DeckKind(AppModel::ParseEnum(node, "deck_kind", game::DeckKind::NORMAL)),
      DeckRecipe(TextIfSent(node["deck_recipe"])) {
  for (const JsonNode& deck : node["deck"].Items()) AllDecks.emplace_back(deck);
  // An entry with no deck items is itself read as the one deck, which lets Deck() take the front
  // without a check.
  if (AllDecks.empty()) AllDecks.emplace_back(node);
}

void StockDeckModel::ChangeName(const std::string& name) {
  Name = name;
  // The loaded record of a single deck carries the name too; before ParseDetail there is none to
  // change.
  if (!IsDeckSet && CardDeckExists()) Deck().CardDeck->SetDeckName(name);
}

void StockDeckModel::ParseDetail(const JsonNode& node) {
  CardDecks read;  // all, or none
  for (const StockDeckDeckModel& deck : AllDecks) {
    // One record is added per round, so read.size() is the index of the deck at hand, 2 for the
    // third. Details are matched by position, not by deck_no.
    const JsonNode& detail = IsDeckSet ? node["deck"][read.size()] : node;
    read.push_back(std::make_shared<CardDeckModel>(std::make_shared<DeckKindInfoModel>(DeckKind), detail, nullptr));
    if (read.back()->No == 0) read.back()->No = deck.DeckNo;
    read.back()->SetDeckName(TextIfSent(detail["name"]).value_or(""));
  }
  // Assigned only once all are built, so an exception above leaves the entry as it was.
  for (std::size_t i = 0; i < read.size(); ++i) AllDecks[i].CardDeck = read[i];
}

CardDecks StockDeckModel::CardDecksOfAll() const {
  CardDecks decks;
  for (const StockDeckDeckModel& deck : AllDecks) decks.push_back(deck.CardDeck);
  return decks;
}

// Dereferences each CardDeck, which is null until ParseDetail has run.
MetaCards StockDeckModel::AllCards() const {
  MetaCards cards;
  for (const StockDeckDeckModel& deck : AllDecks) std::ranges::move(deck.CardDeck->Cards(), std::back_inserter(cards));
  return cards;
}

// --- The list

StockDeckListModel::StockDeckListModel(StockType type, const JsonNode& array) {
  for (const JsonNode& entry : array.Items()) Stocks.push_back(std::make_shared<StockDeckModel>(type, entry));
}

void StockDeckListModel::Remove(const StockDeckModel& entry) {
  // The id is copied first, since entry may itself be in the list and be destroyed by the erasing.
  std::erase_if(Stocks, [id = entry.Id](const StockDeck& stock) { return stock->Id == id; });
}

void StockDeckListModel::Sort(StockDeckSort sort, const std::vector<DeckKind>& kindsOrder) {
  static constexpr std::array STOCK_DECK_DECK_TYPE_ORDER{DeckType::DECK, DeckType::COMBINATION, DeckType::CONTROL,
                                                         DeckType::BEATDOWN, DeckType::UNKNOWN};
  switch (sort) {
    case StockDeckSort::SAVE_DATE:
      std::ranges::stable_sort(Stocks, IsNewerStock);
      return;
    case StockDeckSort::FAVORITE:
      // false sorts before true, so the negation brings the favourites to the front.
      return SortStocksByRank(Stocks, [](const StockDeckModel& entry) { return !entry.Favorite; });
    case StockDeckSort::TRIBE:
      return SortStocksByRank(Stocks, [](const StockDeckModel& entry) {
        // The rank is the position found; a type that isn't listed gets end() and ranks last.
        return std::ranges::find(STOCK_DECK_DECK_TYPE_ORDER, entry.Deck().DeckType);
      });
    case StockDeckSort::LEADER:
      std::ranges::stable_sort(Stocks, {}, StockLeaderRank);
      return;
    case StockDeckSort::SAVED_GROUP:
      return SortStocksByRank(Stocks, [&](const StockDeckModel& entry) {
        const auto place = std::ranges::find(kindsOrder, entry.DeckKind);
        // Kinds missing from kindsOrder share -1 and precede the listed ones, which start at 0.
        return place == kindsOrder.end() ? -1 : place - kindsOrder.begin();
      });
    case StockDeckSort::ALPHABET:
      return SortStocksByRank(Stocks, [](const StockDeckModel&) { return 0; });
  }
}

// --- Loading

StockDeckLoadGroupModel::StockDeckLoadGroupModel(const CardDeckModel::Info& info, const CardBoxModel& cardBox,
                                                 int requestedGroupNo, const JsonNode& node)
    : GroupName(TextIfSent(node["group_name"]).value_or("")),
      GroupNo(AppModel::ParseJSONValue(node, "group_no", requestedGroupNo)) {
  for (const JsonNode& deck : node["deck"].Items())
    Decks.push_back(std::make_shared<CardDeckModel>(info, deck, &cardBox));
}

StockDeckLoadContext StockDeckLoadContext::DeckGroup(std::shared_ptr<DeckStore> deckStore) {
  if (!deckStore) throw std::invalid_argument("deckStore must be not null");
  StockDeckLoadContext context;
  context.store_ = std::move(deckStore);
  return context;
}

StockDeckLoadContext StockDeckLoadContext::Deck(std::shared_ptr<DeckStore> deckStore, CardDeck targetDeck) {
  StockDeckLoadContext context = DeckGroup(std::move(deckStore));
  if (!targetDeck) throw std::invalid_argument("targetDeck must be not null");
  context.targetDeck_ = std::move(targetDeck);
  return context;
}

std::pair<std::string, std::string> StockDeckLoadContext::TargetNames() const {
  if (targetDeck_) return {std::string(DeckDefinition::Name(targetDeck_->Kind())), targetDeck_->DeckName()};
  return {std::string(DeckDefinition::Name(store_->TargetDeckKind())), store_->TargetDeckList()->GroupName()};
}

// Having none of the cards outweighs a needed confirmation, and is checked only for entries of
// type DECK. A set is measured against the store's target group, a single deck against
// targetDeck_. LoadableContext(entry.IsDeckSet) must therefore hold first: a group context has no
// targetDeck_ to ask.
StockDecKLoadStatus StockDeckLoadContext::CheckLoadStatus(const StockDeckModel& entry, const MetaCards& cards) const {
  if (entry.Type == StockType::DECK && store_->CardBox().AllCardsUnposession(cards))
    return StockDecKLoadStatus::ALL_CARD_NOT_POSESSIONS;
  const bool isTargetEmpty = entry.IsDeckSet ? store_->TargetDeckList()->IsEmpty() : targetDeck_->IsEmpty();
  return isTargetEmpty ? StockDecKLoadStatus::OK : StockDecKLoadStatus::NEED_CONFIRM;
}

}  // namespace game

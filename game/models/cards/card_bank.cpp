/*
 * Keeps the bank as counts by card id and turns them into what screens need: master rows, single
 * cards or the lines of a sale. A count below 1 means no entry, both when the bank is read and
 * when an answer is merged. The sale list shares each line between its ordered list and its index
 * by id, and keeps the picks apart, by card id with a running number. After a sale, SaleComplete
 * puts in the counts that are left and clears the picks.
 */
#include "game/models/cards/card_bank.h"

#include <algorithm>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_sort.h"

namespace game {
namespace {

// The bank may hold cards that this master does not know: they stay in it, but no list can show them.
template <class Visit>
void ForEachKnown(const std::vector<CardBankCardModel>& entries, Visit visit) {
  for (const CardBankCardModel& entry : entries) {
    // Caught for each entry, so that one unknown card does not end the loop. Visitors look the
    // card up before they add to their result, so a failed entry leaves nothing half added.
    try {
      visit(entry);
    } catch (const std::invalid_argument& error) {
      CrashReportHelper::LogException(error);
    }
  }
}

}  // namespace

CardBankModel::CardBankModel(const JsonNode& data) {
  for (const JsonNode& item : data["card_bank"].Items()) {
    const CardBankCardModel entry(item);
    if (entry.CardId.empty()) throw std::invalid_argument("An entry of the card bank names no card");
    // Comes before the check for duplicates: an entry with count 0 beside one with count 2 for the
    // same card is no error.
    if (entry.Count < 1) continue;
    if (!entries_.emplace(entry.CardId, entry).second)
      throw std::invalid_argument("The card bank lists a card twice: " + entry.CardId);
  }
}

JsonNode CardBankModel::ToJSON() const {
  JsonNode entries = JsonNode::Array();
  for (const auto& [cardId, entry] : entries_)
    entries.Add(JsonNode::Object({{"card_id", cardId}, {"count", entry.Count}}));
  return JsonNode::Object({{"card_bank", entries}});
}

std::vector<CardBankCardModel> CardBankModel::Cards() const {
  std::vector<CardBankCardModel> cards;
  for (const auto& [cardId, entry] : entries_) cards.push_back(entry);
  return cards;
}

int CardBankModel::CountAt(std::string_view cardId) const {
  const auto found = entries_.find(cardId);
  return found == entries_.end() ? 0 : found->second.Count;
}

// The counts are totals, not differences: with 5 copies in the bank, an entry with count 2 leaves
// 2. Cards that the entries do not name keep their counts.
void CardBankModel::Merge(const std::vector<CardBankCardModel>& entries) {
  for (const CardBankCardModel& entry : entries) {
    if (entry.Count < 1)
      entries_.erase(entry.CardId);
    else
      entries_.insert_or_assign(entry.CardId, entry);
  }
}

std::vector<const CardDTO*> CardBankModel::ToCardDTOs(const CardMasterRegistry& master) const {
  std::vector<const CardDTO*> rows;
  ForEachKnown(Cards(), [&](const CardBankCardModel& entry) { rows.push_back(&master.GetCardDTO(entry.CardId)); });
  return rows;
}

std::vector<const CardDTO*> CardBankModel::ToCardAllDTOs(const CardMasterRegistry& master) const {
  std::vector<const CardDTO*> rows;
  // A card with a count of 3 puts the same pointer in three times, one after the other.
  for (const CardDTO* row : ToCardDTOs(master))
    rows.insert(rows.end(), static_cast<std::size_t>(CountAt(row->Id)), row);
  return rows;
}

// The first request for a card id builds a reference card and keeps it in the pool; this and later
// requests hand out clones. The number is therefore set on the clone and does not reach the pooled
// card.
MetaCard CardBankCardConverter::ToMetaCard(int number, const std::string& cardId) {
  auto pooled = pool_.find(cardId);
  if (pooled == pool_.end()) {
    const bool isMaterial = CardTypeInfoList::Instance().IsReinforceCardType(master_.GetCardDTO(cardId).Type);
    pooled = pool_.emplace(cardId, generator_.CreateReferenceMetaCard(cardId, isMaterial)).first;
  }
  MetaCard card = pooled->second->Clone();
  card->SetCardBankUqId(number);
  return card;
}

MetaCards CardBankCardConverter::ToMetaCards(const CardBankCardModel& entry, const Test& test) {
  MetaCards cards;
  for (int number = 0; number < entry.Count; ++number) {
    cards.push_back(ToMetaCard(number, entry.CardId));
    // Copies of one card differ only in their number, so the test of the first decides for all,
    // and a refusal costs a single clone.
    if (number == 0 && test && !test(*cards.front())) return {};
  }
  return cards;
}

MetaCards CardBankCardConverter::ToMetaCards(const std::vector<CardBankCardModel>& entries, const Test& test) {
  MetaCards cards;
  ForEachKnown(entries, [&](const CardBankCardModel& entry) {
    std::ranges::move(ToMetaCards(entry, test), std::back_inserter(cards));
  });
  return cards;
}

int CardBankResultModel::CardBankCountAt(std::string_view cardId) const {
  const auto found = std::ranges::find(DistReward.CardBankCards, cardId, &CardBankCardModel::CardId);
  return found == DistReward.CardBankCards.end() ? 0 : found->Count;
}

CardBankSaleCardModel::CardBankSaleCardModel(MetaCard card, int cardCount)
    : Card(std::move(card)), CardCount(cardCount) {
  // Writes into the card that was passed in, which is why the factory below passes a clone and not
  // the catalogue's card.
  Card->CardCount = cardCount;
}

using Line = CardBankSaleCardListModel::Line;

CardBankSaleCardListModel::CardBankSaleCardListModel(std::vector<Line> lines) : lines_(std::move(lines)) {
  // List and index point to the same line objects, so a SaleCount set through one shows in the
  // other.
  for (const Line& line : lines_) byId_.emplace(line->CardId(), line);
}

Line CardBankSaleCardListModel::SaleCardAt(std::string_view cardId) const {
  const auto found = byId_.find(cardId);
  return found == byId_.end() ? nullptr : found->second;
}

bool CardBankSaleCardListModel::IsMultiSelectable(std::string_view cardId) const {
  const Line line = SaleCardAt(cardId);
  return line && line->CardCount > 1;
}

bool CardBankSaleCardListModel::IsSelected(std::string_view cardId) const {
  return selected_.contains(cardId);
}

std::vector<Line> CardBankSaleCardListModel::SelectedSaleCards() const {
  MetaCards cards;
  // Needs no check for null: an id gets into selected_ only if it has a line, and SaleComplete
  // clears the picks after it removes lines.
  for (const auto& [cardId, pick] : selected_) cards.push_back(SaleCardAt(cardId)->Card);
  // The map runs by card id; the numbers of the picks bring back the order of picking before the
  // cards go to the sorter.
  std::ranges::sort(cards, {}, [this](const MetaCard& card) { return selected_.at(card->Id); });
  std::vector<Line> lines;
  for (const MetaCard& card : CardSorter::Sort(cards, CardSort::CARD_BANK_COUNT)) lines.push_back(SaleCardAt(card->Id));
  return lines;
}

// A line with 3 copies to sell at a price of 50 adds 150 to Gold and 3 to Count.
CardBankSaleCardListModel::Stats CardBankSaleCardListModel::SaleStats() const {
  Stats stats;
  for (const auto& [cardId, pick] : selected_) {
    const Line line = SaleCardAt(cardId);
    stats.Gold += line->Card->SalePrice * line->SaleCount;
    stats.ReverseCoin += line->Card->SaleReverseCoin * line->SaleCount;
    stats.Count += line->SaleCount;
  }
  return stats;
}

void CardBankSaleCardListModel::Select(std::string_view cardId, int saleCount) {
  const Line line = SaleCardAt(cardId);
  if (!line) return;
  // Does nothing for a card that is picked already: a new count keeps the old place in the order.
  // The number used up leaves a gap, which does no harm, as only the order of the numbers matters.
  selected_.emplace(cardId, picks_++);
  line->SaleCount = saleCount;
}

void CardBankSaleCardListModel::SelectAllMax(std::string_view cardId) {
  const Line line = SaleCardAt(cardId);
  if (line && !IsSelected(cardId)) Select(cardId, line->CardCount);
}

void CardBankSaleCardListModel::Select(const std::vector<std::string>& cardIds) {
  // Must come first, or SelectAllMax would skip cards from the earlier selection and leave them
  // with their old counts.
  UnSelectAll();
  for (const std::string& cardId : cardIds) SelectAllMax(cardId);
}

void CardBankSaleCardListModel::Select(const std::vector<Line>& lines) {
  selected_.clear();
  for (const Line& line : lines) {
    if (byId_.contains(line->CardId())) selected_.emplace(line->CardId(), picks_++);
  }
  // Keeps the rule that a line that is not picked sells nothing.
  for (const Line& line : lines_) {
    if (!IsSelected(line->CardId())) line->SaleCount = 0;
  }
}

void CardBankSaleCardListModel::UnSelect(std::string_view cardId) {
  const Line line = SaleCardAt(cardId);
  if (!line) return;
  line->SaleCount = 0;
  selected_.erase(line->CardId());
}

void CardBankSaleCardListModel::UnSelectAll() {
  // The type is spelled out because empty braces would fit both overloads that take a vector.
  Select(std::vector<Line>());
}

void CardBankSaleCardListModel::SaleComplete(const std::vector<CardBankCardModel>& entries) {
  for (const CardBankCardModel& entry : entries) {
    // For a card without a line SaleCardAt gives null, which is not in the list, so the entry is
    // skipped.
    const auto line = std::ranges::find(lines_, SaleCardAt(entry.CardId));
    if (line == lines_.end()) continue;
    if (entry.Count < 1) {
      byId_.erase(entry.CardId);
      lines_.erase(line);
    } else {
      *line = byId_[entry.CardId] = std::make_shared<CardBankSaleCardModel>((*line)->Card, entry.Count);
    }
  }
  // Comes last, so that no pick is left for a card whose line has just been removed. The replaced
  // lines are new objects and start with a SaleCount of 0.
  UnSelectAll();
}

CardBankSaleCardListModel CardBankSaleFactory::SaleCards(const std::vector<CardBankCardModel>& entries,
                                                         CardReference& catalogue) {
  std::vector<Line> lines;
  ForEachKnown(entries, [&](const CardBankCardModel& entry) {
    // The sale writes its count into the clone, and the catalogue's card stays as it is.
    if (const MetaCard card = catalogue.GetCardAt(entry.CardId))
      lines.push_back(std::make_shared<CardBankSaleCardModel>(card->Clone(), entry.Count));
  });
  return CardBankSaleCardListModel(std::move(lines));
}

}  // namespace game

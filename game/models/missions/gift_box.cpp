/*
 * Keeps the gifts loaded so far in one list, and offers the cards among them for sale. Each page
 * of JSON is appended to the list, while the total comes from the server and may exceed what is
 * loaded. For the sale, ReadList gives every card an id made from its gift's, and the selection
 * holds nothing but such ids. Picks, counts and sums are worked out by looking those ids up in the
 * current cards.
 */
#include "game/models/missions/gift_box.h"

#include <algorithm>

namespace game {

void MutableGiftListModel::Add(const JsonNode& page, const RewardReader& reader) {
  // The total is replaced by each page, but the gifts are appended, so Clear has to come before
  // the first page is read again.
  TotalCount = AppModel::ParseJSONValue(page, "total_count", 0);
  for (const JsonNode& gift : page["gift_box"].Items()) gifts_.emplace_back(gift, reader);
}

void MutableGiftListModel::Clear() {
  gifts_.clear();
  TotalCount = 0;
}

bool MutableGiftListModel::Remove(int giftId) {
  const auto gift = std::ranges::find(gifts_, giftId, &ImmutableGiftModel::Id);
  if (gift == gifts_.end()) return false;
  gifts_.erase(gift);
  // Lowered by one, not set to the list's size, because later pages may not be loaded: 20 gifts of
  // 45 become 19 of 44.
  --TotalCount;
  return true;
}

const ImmutableGiftModel* MutableGiftListModel::Find(int giftId) const {
  const auto gift = std::ranges::find(gifts_, giftId, &ImmutableGiftModel::Id);
  // The pointer leads into the vector, so it must not be kept across Add, Remove or Clear.
  return gift == gifts_.end() ? nullptr : &*gift;
}

bool MutableGiftListModel::HasNew() const {
  return std::ranges::any_of(gifts_, &ImmutableGiftModel::IsNew);
}

bool MutableGiftListModel::HasUnopened() const {
  return !std::ranges::all_of(gifts_, &ImmutableGiftModel::IsOpen);
}

double MutableGiftListModel::GetClosestExpireTime() const {
  return gifts_.empty() ? -1 : std::ranges::min(gifts_, {}, &ImmutableGiftModel::ExpireTime).ExpireTime;
}

ReceiveGiftModel::ReceiveGiftModel(const JsonNode& node, const RewardReader& reader) : DistRewards(node, reader) {
  ReadFields{node}("title", Title)("message", Message)("error_message", ErrorMessage);
}

// --- The sale

std::vector<GiftBoxSaleCardModel> GiftBoxSaleCardModel::ReadList(const JsonNode& gifts, const RewardReader& reader) {
  std::vector<GiftBoxSaleCardModel> cards;
  for (const JsonNode& node : gifts.Items()) {
    const ImmutableGiftModel gift(node, reader);
    const auto* reward = gift.Reward.ToItem<CardReward>();
    if (!reward || !reward->Card) continue;
    const MetaCard card = reward->Card;
    // Without an id of its own per gift, picking one of two equal cards would pick both.
    card->SetTempCardUqId("GiftBox", gift.Id);
    cards.push_back({gift.Id, static_cast<int>(reward->Amount), card});
  }
  return cards;
}

MetaCards GiftBoxSaleCardListModel::AllCards() const {
  MetaCards cards;
  for (const GiftBoxSaleCardModel& sale : cards_) cards.push_back(sale.Card);
  return cards;
}

int GiftBoxSaleCardListModel::CountOf(const MetaCardModel& card) const {
  const auto sale = std::ranges::find(cards_, card.UqId, [](const auto& one) { return one.Card->UqId; });
  return sale == cards_.end() ? 0 : sale->CardCount;
}

void GiftBoxSaleCardListModel::Select(const MetaCards& cards) {
  selected_.clear();
  for (const MetaCard& card : cards) selected_.insert(card->UqId);
}

void GiftBoxSaleCardListModel::Toggle(const MetaCardModel& card) {
  if (selected_.erase(card.UqId) == 0) selected_.insert(card.UqId);
}

std::vector<GiftBoxSaleCardModel> GiftBoxSaleCardListModel::SelectedSaleCards() const {
  std::vector<GiftBoxSaleCardModel> picked;
  // Picked ids whose card has left the list since Replace match nothing here, and so drop out of
  // the sums and of SelectionEmpty.
  std::ranges::copy_if(cards_, std::back_inserter(picked), [&](const auto& sale) { return Selected(*sale.Card); });
  return picked;
}

MetaCards GiftBoxSaleCardListModel::SelectedCards() const {
  return GiftBoxSaleCardListModel(SelectedSaleCards()).AllCards();
}

GiftBoxSaleCardListModel::Stats GiftBoxSaleCardListModel::SaleStats() const {
  Stats stats;
  for (const GiftBoxSaleCardModel& sale : SelectedSaleCards()) {
    // Prices are per copy: a gift of 3 cards at 100 adds 300 gold.
    stats.Gold += sale.Card->SalePrice * sale.CardCount;
    stats.ReverseCoins += sale.Card->SaleReverseCoin * sale.CardCount;
    stats.Cards += sale.CardCount;
  }
  return stats;
}

void GiftBoxSaleCardListModel::SaleComplete(const std::vector<GiftBoxSaleCardModel>& sold) {
  std::erase_if(cards_, [&](const GiftBoxSaleCardModel& sale) {
    // Matched by gift, so a sold gift goes with all its copies.
    return std::ranges::count(sold, sale.GiftId, &GiftBoxSaleCardModel::GiftId) > 0;
  });
  selected_.clear();
}

}  // namespace game

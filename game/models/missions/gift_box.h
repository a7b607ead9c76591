// The gift box: what waits there, page by page, what came of receiving it, and the cards that are sold out of it.
#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "game/models/shared/gift.h"

namespace game {

// What can be done with many gifts at once, in the order of the alert that asks.
NAMED_ENUM(GiftBoxReceiveType, ALL, SEND_CARD_BANK, EXCLUDE_CARD, EXCLUDE_REINFORCE_CARD, ONLY_GACHA_TICKET,
           SALL_CARD_IN_GIFTBOX);

class MutableGiftListModel {
 public:
  int TotalCount = 0;  // on the server, of the list whose first pages these are
  const std::vector<ImmutableGiftModel>& List() const { return gifts_; }

  void Add(const JsonNode& page, const RewardReader& reader);
  void Clear();
  bool Remove(int giftId);
  const ImmutableGiftModel* Find(int giftId) const;  // null: there is none

  bool HasNew() const;
  bool HasUnopened() const;
  double GetClosestExpireTime() const;  // -1 when one of them never expires, and without any

 private:
  std::vector<ImmutableGiftModel> gifts_;
};

// The answer of one receipt, of many, and of a transfer to the card bank.
struct ReceiveGiftModel {
  ImmutableDistRewardsModel DistRewards;
  std::string Title, Message, ErrorMessage;

  ReceiveGiftModel(const JsonNode& node, const RewardReader& reader);
  bool HasArrived() const { return !DistRewards.IsEmpty() || DistRewards.MaxBoxSlot; }
};

// --- The sale

struct GiftBoxSaleCardModel {
  int GiftId = 0;
  int CardCount = 0;
  MetaCard Card;  // its unique id tells the gift: two gifts with the same card are two cards

  static std::vector<GiftBoxSaleCardModel> ReadList(const JsonNode& gifts, const RewardReader& reader);
};

// The cards for sale and those that the player has picked.
class GiftBoxSaleCardListModel {
 public:
  struct Stats {
    std::int64_t Gold = 0, ReverseCoins = 0;
    int Cards = 0;
  };

  explicit GiftBoxSaleCardListModel(std::vector<GiftBoxSaleCardModel> cards = {}) : cards_(std::move(cards)) {}

  const std::vector<GiftBoxSaleCardModel>& AllSaleCards() const { return cards_; }
  MetaCards AllCards() const;
  int CountOf(const MetaCardModel& card) const;  // copies in its gift

  void Select(const MetaCards& cards);  // these alone
  void Toggle(const MetaCardModel& card);
  bool Selected(const MetaCardModel& card) const { return selected_.contains(card.UqId); }
  bool SelectionEmpty() const { return SelectedSaleCards().empty(); }
  std::vector<GiftBoxSaleCardModel> SelectedSaleCards() const;  // in the list's order
  MetaCards SelectedCards() const;
  Stats SaleStats() const;

  // Newer ones: what is still there stays picked.
  void Replace(std::vector<GiftBoxSaleCardModel> cards) { cards_ = std::move(cards); }
  void SaleComplete(const std::vector<GiftBoxSaleCardModel>& sold);  // they are gone, and nothing is picked

 private:
  std::vector<GiftBoxSaleCardModel> cards_;
  std::unordered_set<std::string> selected_;  // by the cards' unique ids
};

}  // namespace game

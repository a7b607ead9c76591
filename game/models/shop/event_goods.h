// The coins of events, and the events that are sold. Times are the server's Unix milliseconds.
#pragma once

#include "game/base/time/session_period.h"
#include "game/definitions/app/common_definition.h"
#include "game/models/shop/shop_items.h"

namespace game {

struct EventCoinModel {
  std::vector<ShopItemGroupModel> Items;  // sold from the group's beginning, or the coin's, to the coin's end
  std::string EventCoinId, EventName, CoinName, DescURL;
  std::int64_t EventCoin;  // how many the player has
  double FromTime, ToTime, ItemLatestTime;

  EventCoinModel(const JsonNode& node, double now);

  bool IsInSession(double now) const { return game::IsInSession(FromTime, ToTime, now); }
  std::vector<ShopItemGroupModel> GetPurchasableItemList(double now) const;
};

class EventCoinListModel {
 public:
  using Coins = std::vector<std::shared_ptr<EventCoinModel>>;

  EventCoinListModel(const JsonNode& coins, double now);

  Coins GetCurrentEventCoins(double now) const;
  std::shared_ptr<EventCoinModel> GetCurrentEventCoin(std::string_view eventCoinId, double now) const;  // or null

 private:
  Coins coins_;
};

// Opens an event's battles for a while.
struct ShopItemEventModel : AbstractShopItemModel {
  std::string BattleId, BattleName;
  int Duration;  // minutes
  std::vector<TribeFilter> MainRewardTribes;
  std::vector<std::string> MainRewardCardName;
  double CloseTime;  // of the battles that he has opened
  bool IsCleared;

  ShopItemEventModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::EVENT; }
  bool IsMultipleBuyable() const override { return false; }

  std::string TitleForAlert() const { return BattleName + " 開催期間" + NumberText(Duration) + "分"; }
  void OpenAt(double now) { CloseTime = now + Duration * 60000.0; }  // when it has been bought
  bool IsPurchasedAndValid(double now) const { return CloseTime > now; }
  bool IsNotPurchasedAndOutOfSchedule(double now) const { return CloseTime < now && !Buyable(now, true); }
};

class ShopItemEventListModel {
 public:
  using Events = std::vector<std::shared_ptr<ShopItemEventModel>>;

  double LatestTime;

  ShopItemEventListModel(const JsonNode& node, double now);

  // Those that are still sold. The one just bought is counted, and goes at the next call when it was the last.
  const Events& UpdateBuyableList(double now, const ShopItemEventModel* purchased);

 private:
  Events events_;
};

// A card for event coins, as a notification announces it.
struct ShopItemEventCoinNotificationModel {
  std::shared_ptr<ShopItemCardModel> ShopItemCard;
  EventCoinModel EventCoin;
  bool IsSet;  // it comes only with other goods

  ShopItemEventCoinNotificationModel(const JsonNode& node, double now);
};

}  // namespace game

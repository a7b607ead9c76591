// The coins of events, and the events that are sold. Times are the server's Unix milliseconds.
#pragma once

#include "game/models/shop/shop_items.h"

namespace game {

struct EventCoinModel {
  std::vector<ShopItemGroupModel> Items;
  std::string EventCoinId, EventName, CoinName, DescURL;
  std::int64_t EventCoin;  // how many the player has
  double FromTime, ToTime, ItemLatestTime;

  EventCoinModel(const JsonNode& node, double now);
};

// Opens an event's battles for a while.
struct ShopItemEventModel : AbstractShopItemModel {
  std::string BattleId, BattleName;
  int Duration;  // minutes
  double CloseTime;
  bool IsCleared;

  ShopItemEventModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::EVENT; }
  bool IsMultipleBuyable() const override { return false; }
  void OpenAt(double now) { CloseTime = now + Duration * 60000.0; }  // when it has been bought
};

// A card for event coins, as a notification announces it.
struct ShopItemEventCoinNotificationModel {
  std::shared_ptr<ShopItemCardModel> ShopItemCard;
  EventCoinModel EventCoin;
  bool IsSet;  // it comes only with other goods

  ShopItemEventCoinNotificationModel(const JsonNode& node, double now);
};

}  // namespace game

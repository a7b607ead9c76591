// What the shop's top needs to know of all shops. Latest times tell when a shop had new goods.
#pragma once

#include <optional>

#include "game/definitions/app/feature_status.h"
#include "game/models/shop/card_trade.h"
#include "game/models/shop/event_goods.h"
#include "game/models/shop/paid_products.h"
#include "game/models/shop/royal_medal_status.h"
#include "game/models/shop/vc_items.h"

namespace game {

struct ReverseCoinShopStatusModel {
  double CardTermLatestTime, CardPermanentLatestTime, EventLatestTime;

  explicit ReverseCoinShopStatusModel(const JsonNode& node);
};

struct BattleCoinShopStatusModel {
  double CardLatestTime;

  explicit BattleCoinShopStatusModel(const JsonNode& node);
};

struct ShopStatusModel {
  ImmutablePurchaseSaleListModel PurchaseSaleList;
  StatusModel Status;
  ImmutableVCItemListModel VCItemList;
  EventCoinListModel EventCoins;
  CardTradeShopStatusModel CardTradeStatus;
  ReverseCoinShopStatusModel ReverseCoinStatus;
  BattleCoinShopStatusModel BattleCoinStatus;
  std::optional<RoyalMedalShopStatusModel> RoyalMedalStatus;

  ShopStatusModel(const JsonNode& node, double now);
};

}  // namespace game

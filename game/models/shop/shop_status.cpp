/*
 * Reads the state of all shops from one JSON node: the sales, the status and the items for star
 * pieces come from the node itself, the other shops from a part of their own.
 */
#include "game/models/shop/shop_status.h"

namespace game {

ReverseCoinShopStatusModel::ReverseCoinShopStatusModel(const JsonNode& node)
    : CardTermLatestTime(AppModel::ParseJSONValue(node, "card_term_latest_time", 0.0)),
      CardPermanentLatestTime(AppModel::ParseJSONValue(node, "card_permanent_latest_time", 0.0)),
      EventLatestTime(AppModel::ParseJSONValue(node, "event_latest_time", 0.0)) {}

BattleCoinShopStatusModel::BattleCoinShopStatusModel(const JsonNode& node)
    : CardLatestTime(AppModel::ParseJSONValue(node, "card_latest_time", 0.0)) {}

ShopStatusModel::ShopStatusModel(const JsonNode& node, double now)
    : PurchaseSaleList(node),
      Status("shop_status", "shop_status_message", node),
      VCItemList(node),
      EventCoins(node["event_coin"], now),
      CardTradeStatus(node["card_trade_shop"]),
      ReverseCoinStatus(node["reverse_coin_shop"]),
      BattleCoinStatus(node["battle_coin_shop"]) {
  // RoyalMedalStatus stays empty when the part is missing, so readers must test it first; the
  // other members are always constructed.
  if (node.Has("royal_medal_shop")) RoyalMedalStatus.emplace(node["royal_medal_shop"]);
}

}  // namespace game

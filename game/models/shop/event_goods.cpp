#include "game/models/shop/event_goods.h"

namespace game {

EventCoinModel::EventCoinModel(const JsonNode& node, double now)
    : EventCoinId(node["event_coin_id"].Value()),
      EventName(node["event_name"].Value()),
      CoinName(node["coin_name"].Value()),
      DescURL(node["desc_url"].Value()),
      EventCoin(AppModel::ParseJSONValue<std::int64_t>(node, "event_coin", 0)),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      ItemLatestTime(
          AppModel::ParseJSONValue(node, node.Has("item_latest_time") ? "item_latest_time" : "latest_time", 0.0)) {
  for (const JsonNode& group : node["goods"].Items()) Items.push_back(ShopItemGroupModel::ParseGroupItems(group, now));
}

ShopItemEventModel::ShopItemEventModel(const JsonNode& node, double now)
    : BattleId(node["world_id"].Value()),
      BattleName(node["world_name"].Value()),
      Duration(AppModel::ParseJSONValue(node, "duration", 0)),
      CloseTime(AppModel::ParseJSONValue(node, "close_time", -1.0)),
      IsCleared(node["flag"].Value() == "cleared") {
  ParseShopItem(node, now);
  Name = BattleName;
}

ShopItemEventCoinNotificationModel::ShopItemEventCoinNotificationModel(const JsonNode& node, double now)
    : ShopItemCard(std::make_shared<ShopItemCardModel>(node, now)),
      EventCoin(node, now),
      IsSet(AppModel::ParseJSONValue(node, "is_set", false)) {}

}  // namespace game

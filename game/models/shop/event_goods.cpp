/*
 * Reads event coins with the goods they buy, and the events sold in the shop, and narrows both to
 * what is open at the time the caller passes. The coin queries sift copies and keep the full
 * lists, so they can be asked again for another time. The event list instead drops for good what
 * can no longer be bought, and records a purchase on the event it keeps.
 */
#include "game/models/shop/event_goods.h"

#include "game/definitions/app/json_lists.h"

namespace game {

namespace {

void SetPeriod(JsonNode& node, double from, double to) {
  node.Set("from_time", from);
  node.Set("to_time", to);
}

}  // namespace

// The time of the newest goods falls back from "item_latest_time" to "latest_time", then to 0.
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
  for (const JsonNode& sent : node["goods"].Items()) {
    // The periods are written into a clone, since the answer itself must stay as it was sent. They
    // have to be set before ParseGroupItems reads the group. For a coin from 1000 to 5000, a group
    // sent as 2000 to 9000 becomes 2000 to 5000, and one without a beginning gets 1000 to 5000.
    JsonNode group = sent.Clone();
    const double from = AppModel::ParseJSONValue(group, "from_time", FromTime);
    SetPeriod(group, from, ToTime);
    for (JsonNode goods : group["goods"].Items()) SetPeriod(goods, from, ToTime);
    Items.push_back(ShopItemGroupModel::ParseGroupItems(group, now));
  }
}

std::vector<ShopItemGroupModel> EventCoinModel::GetPurchasableItemList(double now) const {
  std::vector<ShopItemGroupModel> purchasable = Items;
  std::erase_if(purchasable, [now](const ShopItemGroupModel& group) { return !group.Buyable(now); });
  // Sale info is refreshed only for the groups that remain, and only on the first item of each.
  for (const ShopItemGroupModel& group : purchasable) group.GetFirstItem().UpdateSaleInfo(now);
  return purchasable;
}

EventCoinListModel::EventCoinListModel(const JsonNode& coins, double now) {
  for (const JsonNode& coin : coins.Items()) coins_.push_back(std::make_shared<EventCoinModel>(coin, now));
}

EventCoinListModel::Coins EventCoinListModel::GetCurrentEventCoins(double now) const {
  Coins current = coins_;
  std::erase_if(current, [now](const auto& coin) { return !coin->IsInSession(now); });
  return current;
}

std::shared_ptr<EventCoinModel> EventCoinListModel::GetCurrentEventCoin(std::string_view eventCoinId,
                                                                        double now) const {
  for (const auto& coin : coins_) {
    // A coin with the right id but out of session is passed over, so a later entry with the same
    // id can still be found.
    if (coin->IsInSession(now) && coin->EventCoinId == eventCoinId) return coin;
  }
  return nullptr;
}

// CloseTime is -1 until the server tells one, so an event that was never opened does not pass for
// a running one.
ShopItemEventModel::ShopItemEventModel(const JsonNode& node, double now)
    : BattleId(node["world_id"].Value()),
      BattleName(node["world_name"].Value()),
      Duration(AppModel::ParseJSONValue(node, "duration", 0)),
      MainRewardCardName(TextsOfArray(node["main_reward_card_name"])),
      CloseTime(AppModel::ParseJSONValue(node, "close_time", -1.0)),
      IsCleared(node["flag"].Value() == "cleared") {
  ParseShopItem(node, now);
  Name = BattleName;
  for (const JsonNode& tribe : node["main_reward"].Items())
    MainRewardTribes.push_back(CommonDefinition::GetTribeFilter(tribe.Value()));
}

ShopItemEventListModel::ShopItemEventListModel(const JsonNode& node, double now)
    : LatestTime(AppModel::ParseJSONValue(node, "latest_time", 0.0)) {
  for (const JsonNode& event : node["event"].Items())
    events_.push_back(std::make_shared<ShopItemEventModel>(event, now));
}

const ShopItemEventListModel::Events& ShopItemEventListModel::UpdateBuyableList(double now,
                                                                                const ShopItemEventModel* purchased) {
  // Sweeping comes before the purchase is counted, so that an event sold out by this very purchase
  // is still there to be opened. As purchased is read after the sweep, it must not be owned by
  // this list alone.
  std::erase_if(events_, [now](const auto& event) { return !event->Buyable(now, true); });
  for (const auto& event : events_) {
    // The match is by goods id, so purchased may be another object than the one in the list. A
    // Duration of 30 bought at 1000000 gives a CloseTime of 2800000.
    if (purchased && event->GoodsId == purchased->GoodsId) {
      event->Bought(1);
      event->OpenAt(now);
    }
    event->UpdateSaleInfo(now);
  }
  return events_;
}

// The card and the coin are both read from the same node, their members lying side by side.
ShopItemEventCoinNotificationModel::ShopItemEventCoinNotificationModel(const JsonNode& node, double now)
    : ShopItemCard(std::make_shared<ShopItemCardModel>(node, now)),
      EventCoin(node, now),
      IsSet(AppModel::ParseJSONValue(node, "is_set", false)) {}

}  // namespace game

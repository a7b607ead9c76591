/*
 * Reads from JSON which cards a player wants to hear of, how many he may set, and the events that
 * offer a card. An event reads its type first and lets Shop choose the one kind of goods to build
 * from the same node. The list holds its cards in the order received, with an index from card id
 * to place. Entries are replaced but not removed, so a place stays right once given.
 */
#include "game/models/cards/card_notifications.h"

namespace game {

NotificationStatusModel::NotificationStatusModel(const JsonNode& node)
    : SetCount(AppModel::ParseJSONValue(node, "notification_set_count", 0)),
      LimitCount(AppModel::ParseJSONValue(node, "notification_limit_count", 0)) {}

NotificationCardModel::NotificationCardModel(const JsonNode& node)
    : Card(MetaCardModel::FromMaster(node)), SetNotificationTime(AppModel::ParseJSONValue(node, "set_time", 0.0)) {}

NotificationEventModel::NotificationEventModel(const JsonNode& node, double now)
    : NotificationEventType(AppModel::ParseEnum(node, "event_type", NotificationEventTypes::NONE)),
      Text(node["text"].Value()),
      Link(node["link"].Value()),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)) {
  // Shop works from NotificationEventType, which the initialisers above have already set. Battle
  // coins and the three royal medals share the last branch, and an event without a shop builds no
  // goods.
  if (Shop() == ShopType::REVERSE_COIN)
    ShopItemEvent = std::make_shared<ShopItemEventModel>(node, now);
  else if (Shop() == ShopType::EVENT_COIN)
    ShopItemEventCoin = std::make_shared<ShopItemEventCoinNotificationModel>(node, now);
  else if (Shop() == ShopType::CARD_TRADE)
    ShopItemCardTrade = std::make_shared<IShopItemCardTradeNotification>(node, now);
  else if (Shop() != ShopType::UNKNOWN)
    ShopItemCard = std::make_shared<ShopItemCardModel>(node, now);
}

ShopType NotificationEventModel::Shop() const {
  using enum NotificationEventTypes;
  // Types without a pair here, such as QUEST, fall through to UNKNOWN.
  for (const auto& [type, shop] :
       {std::pair(STORE, ShopType::REVERSE_COIN), std::pair(BATTLECOIN, ShopType::BATTLE_COIN),
        std::pair(EVENTCOIN, ShopType::EVENT_COIN), std::pair(TRADE, ShopType::CARD_TRADE),
        std::pair(ROYAL_MEDAL_1, ShopType::ROYAL_MEDAL_1), std::pair(ROYAL_MEDAL_2, ShopType::ROYAL_MEDAL_2),
        std::pair(ROYAL_MEDAL_3, ShopType::ROYAL_MEDAL_3)}) {
    if (type == NotificationEventType) return shop;
  }
  return ShopType::UNKNOWN;
}

NotificationDetailModel::NotificationDetailModel(const JsonNode& node, double now)
    : Status(node),
      NotificationCard(node),
      RequiredEvolutionCards(MetaCardModel::ListFromMaster(node["require_evolution_card"])) {
  for (const JsonNode& event : node["current_event"].Items()) Events.emplace_back(event, now);
}

NotificationListModel::NotificationListModel(const JsonNode& node) : Status(node) {
  for (const JsonNode& entry : node["notification_card"].Items()) {
    const NotificationCardModel card(entry);
    // The size before the push is the place that the new card will take. A repeated id keeps its
    // first place but takes the later data: for c01, c02, c01 the list has two entries, and the
    // first holds the third one's values.
    places_.emplace(card.Card->Id, cards_.size()).second ? cards_.push_back(card) : ReplaceNotificationCard(card);
  }
}

MetaCards NotificationListModel::GetNotificationCards() const {
  MetaCards cards;
  for (const NotificationCardModel& entry : cards_) cards.push_back(entry.Card);
  return cards;
}

// The pointer leads into the list's own storage, so it must not outlive the list, and a later
// replacement shows through it.
const NotificationCardModel* NotificationListModel::GetNotificationCardAt(const std::string& cardId) const {
  const auto place = places_.find(cardId);
  return place == places_.end() ? nullptr : &cards_[place->second];
}

void NotificationListModel::ReplaceNotificationCard(const NotificationCardModel& card) {
  // Status is left as it was; the counts do not follow from the entry.
  if (const auto place = places_.find(card.Card->Id); place != places_.end()) cards_[place->second] = card;
}

}  // namespace game

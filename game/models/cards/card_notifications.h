// The cards of which a player wants to hear when an event offers them, and the events that do so now.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/models/shop/card_trade.h"
#include "game/models/shop/event_goods.h"

namespace game {

struct NotificationStatusModel {
  int SetCount, LimitCount;

  explicit NotificationStatusModel(const JsonNode& node);
  int RestCount() const { return LimitCount - SetCount; }
  bool IsLimit() const { return RestCount() < 1; }
};

struct NotificationCardModel {
  MetaCard Card;
  double SetNotificationTime;  // 0: he has not asked for it

  explicit NotificationCardModel(const JsonNode& node);
  bool IsNotificationRegistered() const { return SetNotificationTime > 0; }
};

NAMED_ENUM(NotificationEventTypes, NONE, TERM, TIME, WEEK, STORE, QUEST, TOWER, COLOSSEUM, CLASS_MATCH, CUP_COLOSSEUM,
           CUP, BATTLECOIN = 12, MISSION, EVENTCOIN, TRADE, ROYAL_MEDAL_1, ROYAL_MEDAL_2, ROYAL_MEDAL_3);

// One way to get the card. Of the goods at most one is there, by its type.
struct NotificationEventModel {
  NotificationEventTypes NotificationEventType;
  std::string Text, Link;
  double ToTime;
  std::shared_ptr<ShopItemEventModel> ShopItemEvent;
  std::shared_ptr<ShopItemCardModel> ShopItemCard;
  std::shared_ptr<ShopItemEventCoinNotificationModel> ShopItemEventCoin;
  std::shared_ptr<const IShopItemCardTradeNotification> ShopItemCardTrade;

  NotificationEventModel(const JsonNode& node, double now);
  ShopType Shop() const;  // in which its goods are had; UNKNOWN without any
};

struct NotificationDetailModel {
  NotificationStatusModel Status;
  NotificationCardModel NotificationCard;
  MetaCards RequiredEvolutionCards;  // that take it as a material
  std::vector<NotificationEventModel> Events;

  NotificationDetailModel(const JsonNode& node, double now);
};

class NotificationListModel {
 public:
  explicit NotificationListModel(const JsonNode& node);

  NotificationStatusModel Status;

  MetaCards GetNotificationCards() const;
  const NotificationCardModel* GetNotificationCardAt(const std::string& cardId) const;  // null when it is not listed
  void ReplaceNotificationCard(const NotificationCardModel& card);                      // nothing then

 private:
  std::vector<NotificationCardModel> cards_;
  std::unordered_map<std::string, std::size_t> places_;
};

}  // namespace game

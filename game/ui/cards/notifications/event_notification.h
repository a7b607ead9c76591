// The screens on which a player asks to be told when an event offers a card, and goes to those that do so now. The list
// is in the table of screens under its Content, the page of one card as EventNotificationDetailScreen.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/definitions/rewards/shop_item.h"

namespace game {

class MainTabBarController;
struct EventCoinModel;
struct EvolutionCheckModel;
struct ShopBuyResultModel;

void RegisterEventNotificationScreens();

namespace EventNotificationModalNavigationController {

// The page of one card above a screen that lacks it for an evolution; what is bought there is counted into the check,
// if there is one. The callback tells whether a card was. It is not called when the player leaves by a shortcut.
void Create(MainTabBarController& tabBarController, const std::string& cardId,
            std::shared_ptr<EvolutionCheckModel> evolutionCheck,
            std::function<void(bool updateRequired)> dismissCallback);

}  // namespace EventNotificationModalNavigationController

// The shop's whole exchange of one piece of goods, with its questions and its failures.
struct ShopItemBuyFlow {
  ShopType shopType;
  std::shared_ptr<AbstractShopItemModel> item;
  std::shared_ptr<const EventCoinModel> eventCoin;                   // in that coin's shop
  std::function<void(int count, const ShopBuyResultModel&)> bought;  // only after a success
  int presetCount = 1;                                               // with which the question for the count begins
  bool asksCount = true;                                             // else it is about one card
  std::vector<DeckMasterType> deckMasters{};                         // the titles that he holds
  std::function<void()> saleStateChanged{};                          // prices are others by now: nothing was bought
};

}  // namespace game

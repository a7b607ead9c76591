// The gachas that the player can draw now, with the coins and sales that their screen shows.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/definitions/app/feature_status.h"
#include "game/models/gacha/gacha.h"
#include "game/models/gacha/gacha_setting.h"
#include "game/models/shop/event_goods.h"
#include "game/models/shop/paid_products.h"
#include "game/models/shop/vc_items.h"

namespace game {

using Gacha = std::shared_ptr<GachaModel>;
using EventCoin = std::shared_ptr<const EventCoinModel>;

struct GachaListModel {
  std::vector<Gacha> Gachas;  // in the server's order
  EventCoinListModel EventCoinList;
  ImmutablePurchaseSaleListModel PurchaseSaleList;
  ImmutableVCItemListModel VCItemList;
  StatusModel Status;
  double OpenedGachaTicketFirstGetLatestTime = 0, ClosedGachaTicketFirstGetLatestTime = 0;

  GachaListModel(const JsonNode& node, const GachaReader& reader);

  int Count() const { return static_cast<int>(Gachas.size()); }
  Gacha Find(std::string_view id) const;  // null when it is not offered
  Gacha StartGacha() const;
  bool MaintenanceDisplayRequired() const;  // a new player can draw the start gacha even then

  // The gachas with these ids become one, whose plate has a button for each.
  void SetMiracleGacha(const GachaSetting::IdsOfTribes& ids);

  EventCoin EventCoinOf(const GachaModel& gacha, double now) const;  // null: none, or it cannot be used now
  bool IsValidGacha(const GachaModel& gacha, double now) const {
    return gacha.EventCoinId.empty() || EventCoinOf(gacha, now);
  }
};

}  // namespace game

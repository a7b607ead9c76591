/*
 * Reads goods and their sales from the server's JSON and answers what may be bought at a given
 * time. Parsing ends with a first UpdateSaleInfo, and the sale picked there stays in force for the
 * Current getters until the next call. IsSaleNow checks the time it is given instead.
 */
#include "game/definitions/rewards/shop_item.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/app_model.h"

namespace game {

ShopSaleModel::ShopSaleModel(const JsonNode& node) : GoodsId(AppModel::ParseJSONValue(node, "goods_id", 0)) {
  if (GoodsId == 0) return;
  SalePrice = AppModel::ParseJSONValue(node, "sale_price", 0);
  FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0);
  ToTime = AppModel::ParseJSONValue(node, "to_time", -1.0);
}

bool ShopSaleModel::IsOpen(double now) const {
  return DateTimeUtils::IsDuration(now, FromTime, ToTime);
}

void AbstractShopItemModel::ParseShopItem(const JsonNode& node, double now) {
  GoodsId = AppModel::ParseJSONValue(node, "goods_id", 0);
  // Goods without an id keep the member defaults and get no sales.
  if (GoodsId == 0) return;
  FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0);
  ToTime = AppModel::ParseJSONValue(node, "to_time", -1.0);
  Price = AppModel::ParseJSONValue(node, "price", 0);
  RemainCount = AppModel::ParseJSONValue(node, "remain_count", -1);
  NotificationEnabled = AppModel::ParseJSONValue(node, "notification", false);
  IsDaily = AppModel::ParseJSONValue(node, "is_daily", false);
  for (const JsonNode& sale : node["sale"].Items()) sales_.emplace_back(sale);
  UpdateSaleInfo(now);
}

void AbstractShopItemModel::Bought(int count) {
  // -1 stands for no limit and must stay so; a real count goes down, from 5 to 3 when 2 are
  // bought.
  if (RemainCount != -1) RemainCount -= count;
}

void AbstractShopItemModel::UpdateSaleInfo(double now) {
  const auto open = std::ranges::find_if(sales_, [now](const ShopSaleModel& sale) { return sale.IsOpen(now); });
  // Stored as place plus one, so that 0 can mean no sale: an open third entry gives 2 + 1 = 3. If
  // periods overlap, the first in the server's list wins.
  runningSale_ = open == sales_.end() ? 0 : static_cast<std::size_t>(open - sales_.begin()) + 1;
}

bool AbstractShopItemModel::IsSaleNow(double now) const {
  return std::ranges::any_of(sales_, [now](const ShopSaleModel& sale) { return sale.IsOpen(now); });
}

bool AbstractShopItemModel::Buyable(double now, bool checkRemainCount) const {
  // Looks at the regular period, not that of a sale. A count of -1 passes too, as only 0 means
  // sold out.
  return GoodsId >= 1 && DateTimeUtils::IsDuration(now, FromTime, ToTime) && (!checkRemainCount || RemainCount != 0);
}

std::string AbstractShopItemModel::CreateName(std::string_view name, int amount) {
  return amount < 1 ? std::string(name) : std::string(name) + "×" + NumberText(amount);
}

}  // namespace game

/*
 * Reads the skin coin shop: when each category last had new goods, and the goods of one category,
 * split into those for a term and the permanent ones. GetBuyableList picks from one of the two at
 * a given time.
 */
#include "game/models/shop/skin_coin_shop.h"

#include "game/base/crash_report.h"
#include "game/definitions/app/app_model.h"

namespace game {

SkinCoinShopTop::SkinCoinShopTop(const JsonNode& node) {
  for (const JsonNode& category : node["skin_coin_shop_latest_time"].Items()) {
    const auto key = AppModel::ParseEnum(category, "category", ProfileCardItemCategory::UNKNOWN);
    // emplace does not overwrite: for a key already there it returns false, which is raised as an
    // error.
    if (!categories_.emplace(key, AppModel::ParseJSONValue(category, "latest_time", 0.0)).second)
      throw FormatError("The skin shop has a category twice: " + std::string(EnumName(key)));
  }
}

double SkinCoinShopTop::LatestTime(ProfileCardItemCategory category) const {
  const auto found = categories_.find(category);
  return found == categories_.end() ? 0 : found->second;
}

SkinCoinShopGoodsList::SkinCoinShopGoodsList(const JsonNode& node, ProfileCardItemCategory category,
                                             const IProfileCardModelGenerator& master, double now) {
  const auto read = [&](const JsonNode& part, SkinCoinShopGoods& goods) {
    goods.LatestTime = AppModel::ParseJSONValue(part, "latest_time", 0.0);
    for (const JsonNode& item : part["goods"].Items()) {
      // The try is inside the loop, so an item that raises std::invalid_argument is logged and
      // skipped while the rest are still read. Other exceptions end the whole construction.
      try {
        goods.Goods.push_back(ShopItemGroupModel::ParseSkinItems(item, category, master, now));
      } catch (const std::invalid_argument& error) {
        CrashReportHelper::LogException(error);
      }
    }
  };
  read(node["goods_term"], Term);
  read(node["goods_permanent"], Permanent);
}

std::vector<ShopItemGroupModel> SkinCoinShopGoodsList::GetBuyableList(double now, ShopSalePeriods period) const {
  std::vector<ShopItemGroupModel> goods;
  for (const ShopItemGroupModel& group : GetGoodsList(period).Goods) {
    AbstractShopItemModel& item = group.GetFirstItem();
    if (!item.Buyable(now, false)) continue;
    // The returned groups share their items with Term and Permanent, so this update shows there
    // too.
    item.UpdateSaleInfo(now);
    goods.push_back(group);
  }
  return goods;
}

}  // namespace game

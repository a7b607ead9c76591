// The exchange in which skin coins buy what profile cards are dressed with.
#pragma once

#include <map>
#include <vector>

#include "game/models/shop/shop_items.h"

namespace game {

struct SkinCoinShopTop {
  explicit SkinCoinShopTop(const JsonNode& node);  // a category that comes twice is a FormatError

  double LatestTime(ProfileCardItemCategory category) const;  // of its goods; 0 when none was told

 private:
  std::map<ProfileCardItemCategory, double> categories_;
};

struct SkinCoinShopGoods {
  double LatestTime = 0;
  std::vector<ShopItemGroupModel> Goods;  // each a group of one
};

// The goods of one category. What the master lacks is left out.
struct SkinCoinShopGoodsList {
  SkinCoinShopGoods Term, Permanent;

  SkinCoinShopGoodsList(const JsonNode& node, ProfileCardItemCategory category,
                        const IProfileCardModelGenerator& master, double now);

  const SkinCoinShopGoods& GetGoodsList(ShopSalePeriods period) const {
    return period == ShopSalePeriods::TERM ? Term : Permanent;
  }
  // Those on sale, whose prices are brought up to date; also what the player has no more use for.
  std::vector<ShopItemGroupModel> GetBuyableList(double now, ShopSalePeriods period) const;
};

}  // namespace game

// The words of the exchange shops. The colour of their prices is in game/ui/alerts/shop_alerts.h.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/definitions/rewards/shop_item.h"

namespace game {

NAMED_ENUM(SkinCoinShopCharaSort, REF_NO, RARITY, TRIBE);

namespace ShopDefinition {

inline constexpr std::array SKINSHOP{SkinCoinShopCharaSort::REF_NO, SkinCoinShopCharaSort::RARITY,
                                     SkinCoinShopCharaSort::TRIBE};
inline constexpr std::array AllRoyalMedalShopTypes{ShopType::ROYAL_MEDAL_1, ShopType::ROYAL_MEDAL_2,
                                                   ShopType::ROYAL_MEDAL_3};

std::string GetName(ShopItemType kind);
std::string GetName(SkinCoinShopCharaSort key);
std::string ShortCoinName(ShopItemType kind);  // "-" for what is no currency
std::string AlertTitle(ShopItemType kind);     // of the question before an exchange
bool IsRoyalMedalShop(ShopType shop);
std::string RoyalMedalName(ShopType shop);  // empty for other shops

}  // namespace ShopDefinition
}  // namespace game

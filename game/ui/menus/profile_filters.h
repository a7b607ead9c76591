// The filter menus of what dresses a profile card: the player's own parts, and the goods of the skin shop.
#pragma once

#include "game/models/profile/profile_card_lists.h"
#include "game/models/shop/shop_items.h"
#include "game/ui/menus/menu_entries.h"

namespace game {

struct ProfileCardExtraItemFilterInfoList final : FilterInfoList<ProfileCardExtraItemDTO> {
  ProfileCardExtraItemFilterInfoList();  // category, rarity
};

struct ProfileCardFilterSkinInfoList final : FilterInfoList<ProfileCardPossessionSkinDTO> {
  explicit ProfileCardFilterSkinInfoList(int maxGrade);  // grade, rarity
  using FilterInfoList::Filter;
  // With `isOnlyMaxGrade` each skin is listed once, at the highest grade that passes.
  ProfileCardSorter::Skins Filter(ProfileCardSorter::Skins skins, bool isOnlyMaxGrade, ProfileCardSkinSort sort) const;
};

struct ProfileCardFilterCharaInfoList final : FilterInfoList<ProfileCardPossessionCharaDTO> {
  ProfileCardFilterCharaInfoList();  // tribe, rarity
  using FilterInfoList::Filter;
  ProfileCardSorter::Charas Filter(ProfileCardSorter::Charas charas, std::string_view searchText,
                                   ProfileCardCharaSort sort) const;
};

// These two look at the first goods of each group, and give a group for each that passes.

struct ProfileCardShopFilterInfoList final : FilterInfoList<std::shared_ptr<ShopItemProfileCardItem>> {
  explicit ProfileCardShopFilterInfoList(const State& checkedList = {});  // rarity
  using FilterInfoList::Filter;
  std::vector<ShopItemGroupModel> Filter(const std::vector<ShopItemGroupModel>& groups) const;
};

struct ProfileCardShopCharaFilterInfoList final : FilterInfoList<std::shared_ptr<ShopItemProfileCardChara>> {
  explicit ProfileCardShopCharaFilterInfoList(const State& checkedList = {});  // rarity, tribe
  using FilterInfoList::Filter;
  std::vector<ShopItemGroupModel> Filter(const std::vector<ShopItemGroupModel>& groups, std::string_view searchText,
                                         SkinCoinShopCharaSort sort) const;
};

}  // namespace game

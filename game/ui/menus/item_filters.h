// The filter menus of goods, evolution items and stamps.
#pragma once

#include "game/definitions/rewards/evo_item.h"
#include "game/models/profile/stamps.h"
#include "game/models/shop/card_trade.h"
#include "game/ui/menus/card_filters.h"
#include "game/ui/menus/table_filter.h"

namespace game {

// By the kind of goods. It is a menu of its own, without icons.
class EventCoinFilterInfo final : public TableFilterInfo<ShopItem> {
 public:
  EventCoinFilterInfo();
  std::vector<ShopItemType> GetShopItemTypeList() const;  // of what is checked; of everything while nothing is
};

// By type and rarity. It has no groups until they are first built.
class EvoItemFilterInfoList final : public FilterInfoList<std::shared_ptr<EvoItemModel>> {
 public:
  explicit EvoItemFilterInfoList(std::shared_ptr<EvoItemListModel> items);
  // Before the menu opens: it offers the types that are in session, and those stay checked that were.
  void UpdateTypeFilterInfoInSession(double now);

 private:
  using Group = std::shared_ptr<AbstractFilterInfo<std::shared_ptr<EvoItemModel>>>;

  std::shared_ptr<EvoItemListModel> items_;
  std::vector<EvoItemTypeInfo> types_;  // of the entries of the first group
  Group typeGroup_, rarityGroup_;
};

namespace StampFilterFactory {
// By the page on which a stamp lies, and by how it is got.
std::shared_ptr<FilterInfoList<std::shared_ptr<StampModel>>> Create(const StampSetModel& stampSet,
                                                                    const IFilterInfoList::State& checkedList = {});
}  // namespace StampFilterFactory

// Keeps the cards that the player can afford, as their first offer has them.
CardFilterGroup CardFilterInfoBuyable(const ShopItemCardTradeListModel::Goods& offers, const CanTradeService& trade);

// Of goods that are cards: the groups of which one passes, each in the order of `key`, and in that of their firsts.
std::vector<ShopItemGroupModel> FilterShopCards(const CardFilterInfoList& filters,
                                                std::vector<ShopItemGroupModel> groups, std::string_view searchText,
                                                CardSort key);

}  // namespace game

/*
 * Shows the shop where one event's coin is exchanged for goods, and the list of what a set
 * contains. The shop loads its goods into a coin record shared with its maker, then offers the
 * groups that can be bought and pass the filter. A tap on a group pushes the same screen for that
 * group alone, and a tap on single goods starts the exchange flow. The flow's result comes back to
 * OnBought, which writes the new balance into the shared record before the bar and the list are
 * refreshed.
 */
#include "game/screens/shop/event_coin_shop.h"

#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/screens/shop/goods_cells.h"
#include "game/screens/shop/goods_screen.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// All that a set contains.
class SetContentsViewController : public RebuiltViewController {
 public:
  SetContentsViewController(DisplayObjectContainer& container, std::string eventCoinId, int goodsId)
      : RebuiltViewController(container, Content::SHOP_EVENT_COIN, "セット内容一覧"),
        eventCoinId_(std::move(eventCoinId)),
        goodsId_(goodsId) {}

 private:
  Task<> Enter() override {
    const JsonNode answer =
        co_await APIRequest("/eventcoinshop/contentslist", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
            .With("event_coin_id", eventCoinId_)
            .With("goods_id", goodsId_)
            .SendAsync();
    contents_ = ShopItemGroupModel::ParseGroupItems(answer, APIClock::Now()).ItemList;
    const auto create = [this] {
      // The cell reports its row, not its goods, so a cell that is reused opens what it shows at
      // the tap.
      return std::make_shared<ShopItemSetContentsCell>([this](int row) { ShowGoodsDetail(*this, At(row)); });
    };
    const auto update = [this](ShopItemSetContentsCell& cell) { cell.Update(At(cell.Index)); };
    list_ = View().AddChildAt(std::make_shared<ListView<ShopItemSetContentsCell>>(nullptr, create, update), 0);
    list_->SetMaskEnabled(true);
    list_->UpdateTableRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 0, 30, 30);
    list_->UpdateCellCount(static_cast<int>(contents_.size()));
  }

  // A row outside the contents throws here; a negative one turns into a huge index and throws as
  // well.
  const AbstractShopItemModel& At(int row) const { return *contents_.at(static_cast<std::size_t>(row)); }
  void RemoveViews() override { EndView(list_); }

  std::string eventCoinId_;
  int goodsId_;
  std::vector<ShopItem> contents_;
  std::shared_ptr<ListView<ShopItemSetContentsCell>> list_;
};

// Has two forms. Without a group it is the whole shop; with one it lists that group's goods singly
// and loads nothing. Both forms share the coin record, but each screen makes a filter of its own.
class ShopEventCoinViewController : public AbstractShopViewController {
 public:
  // The coin must not be null, as the title is read from it. Bases are initialised before members,
  // so the name is taken before the pointer is moved away.
  ShopEventCoinViewController(DisplayObjectContainer& container, std::shared_ptr<EventCoinModel> coin,
                              std::optional<ShopItemGroupModel> group = std::nullopt)
      : AbstractShopViewController(container, Content::SHOP_REVERSE_COIN_EVOITEM, coin->EventName + "交換所",
                                   std::move(group)),
        coin_(std::move(coin)) {}

 private:
  ShopType TargetShopType() const override { return ShopType::EVENT_COIN; }
  std::string EventCoinId() const override { return coin_->EventCoinId; }

  // Those of a group are still the shop's own.
  Task<> Retrieve() override {
    // Loading here would put new goods into the record while group_ kept the old ones.
    if (group_) co_return;
    Task<EventCoinModel> asking =
        Endpoints::EventCoinShopGoodsListAPI(coin_->EventCoinId).SendAsync([](const JsonNode& data) {
          return EventCoinModel(data, APIClock::Now());
        });
    *coin_ = co_await asking;
  }

  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override {
    const auto showPage = [this] { PresentModalWebViewController(*this, {.url = coin_->DescURL}); };
    balance_ = std::make_shared<NavigationBarRightItemEventCoin>(coin_->EventCoinId, coin_->EventCoin);
    return {std::make_shared<NavigationBarRightItemDetail>(showPage), balance_};
  }

  void AddButtons(BoxHeader& header) override {
    header.AddFilterButton([this] { OpenFilter(); });
    header.AddCardsPossession();
    header.UpdateFilterButton(filter_->IsExistCheckedFilter());
  }

  void OpenFilter() {
    const auto menu = std::make_shared<FilterViewController>(*CameraHelper::ModalLayer(), "絞り込み", filter_);
    // The callback is stored in the menu, so it holds the menu by a raw pointer; a shared one
    // would keep the menu alive through itself. The checked list is copied before the player can
    // change it, as the filter object is the menu's too.
    menu->CompleteCallback = [menu = menu.get(), before = filter_->GetCheckedIndexList(),
                              changed = WhileAlive([this] {
                                header_->UpdateFilterButton(filter_->IsExistCheckedFilter());
                                UpdateDisplay(true);
                              })] {
      const bool isChanged = menu->FilterInfo->GetCheckedIndexList() != before;
      menu->Destroy();
      if (isChanged) changed();
    };
    AppViewController::Present(menu);
  }

  Groups BuyableGroups() const {
    const double now = APIClock::Now();
    if (!group_) return coin_->GetPurchasableItemList(now);
    Groups groups;
    // Goods of a group are wrapped singly, as the list shows groups: of five items with two not
    // buyable, three groups of one remain.
    for (const ShopItem& item : group_->ItemList)
      if (item->Buyable(now, true)) groups.push_back({.ItemList = {item}});
    return groups;
  }

  Groups GetDisplayShopItemGroupList() override {
    const std::vector<ShopItemType> kinds = filter_->GetShopItemTypeList();
    Groups groups = BuyableGroups();
    // A group stays whole if one of its items is of a wanted kind, so kinds that were filtered out
    // can still show within it. With no kinds at all, no group is left.
    std::erase_if(groups, [&](const ShopItemGroupModel& group) {
      return std::ranges::none_of(
          group.ItemList, [&](const ShopItem& item) { return std::ranges::count(kinds, item->GetItemType()) > 0; });
    });
    return groups;
  }

  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    if (group.HasGroup()) {
      Push(std::make_shared<ShopEventCoinViewController>(Container(), coin_, group));
      return;
    }
    const ShopItem item = group.ItemList.front();
    const auto bought = [this, item](int count, const ShopBuyResultModel& result) { OnBought(*item, count, result); };
    // The flow waits for the player and the server, and the callback uses this screen, hence
    // WhileAlive.
    Flows::Start(ShopItemBuyFlow{
        .shopType = ShopType::EVENT_COIN, .item = item, .eventCoin = coin_, .bought = WhileAlive(bought)});
  }

  void OnBought(AbstractShopItemModel& item, int count, const ShopBuyResultModel& result) {
    if (!result.DistRewards.EventCoin.empty()) MarkBought(item, count);
    // After is the new balance, not a difference: 100 coins less a price of 30 arrive as 70 and
    // are stored so. Coins of other events in the result are passed over.
    for (const auto& [coinId, amount] : result.DistRewards.EventCoin)
      if (coinId == coin_->EventCoinId) coin_->EventCoin = amount.After;
    balance_->UpdateText(coin_->EventCoin);
    GetNavigationBar()->LayoutRightItems();
    UpdateDisplay(false);
  }

  void SelectContentDetail(const ShopItemGroupModel& group) override {
    if (const ShopItem& item = group.ItemList.front(); item->GetItemType() == ShopItemType::SET)
      Push(std::make_shared<SetContentsViewController>(Container(), coin_->EventCoinId, item->GoodsId));
  }

  bool IsItemNew(const AbstractShopItemModel& item) const override {
    return ShopStatusCache::IsNewEventCoinItem(coin_->EventCoinId, item.FromTime);
  }
  void SaveReadTime() override { ShopStatusCache::SaveEventCoinItem(coin_->EventCoinId, APIClock::Now()); }

  std::shared_ptr<EventCoinModel> coin_;
  std::shared_ptr<EventCoinFilterInfo> filter_ = std::make_shared<EventCoinFilterInfo>();
  std::shared_ptr<NavigationBarRightItemEventCoin> balance_;
};

}  // namespace

std::shared_ptr<AppViewController> MakeEventCoinShop(DisplayObjectContainer& container,
                                                     std::shared_ptr<EventCoinModel> coin) {
  return std::make_shared<ShopEventCoinViewController>(container, std::move(coin));
}

}  // namespace game

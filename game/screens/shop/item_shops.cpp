// Two more shops for reverse coins: evolution items, and the battles of events.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/cards/card_filter.h"
#include "game/screens/shop/goods_cells.h"
#include "game/screens/shop/goods_screen.h"
#include "game/screens/shop/shop.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/shop_alerts.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/item_sort_menu.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The other overrides work on the items, filters and sort order that Retrieve sets up. A new
// filter, a new order or a purchase only calls UpdateDisplay, which comes back to
// GetDisplayShopItemGroupList for the rows.
class ShopEvoItemViewController : public AbstractShopViewController {
 public:
  explicit ShopEvoItemViewController(DisplayObjectContainer& container)
      : AbstractShopViewController(container, Content::SHOP_REVERSE_COIN_EVOITEM, "進化アイテム交換") {}

 private:
  ShopType TargetShopType() const override { return ShopType::REVERSE_COIN; }
  // Nothing to save: IsItemNew is not overridden here, so no row is marked as new.
  void SaveReadTime() override {}

  Task<> Retrieve() override {
    const JsonNode answer = co_await Endpoints::ReverseCoinShopEvoItemListAPI().SendAsync();
    // Comes before the filters, which are built on this list.
    items_ = std::make_shared<EvoItemListModel>(answer, APIClock::Now());
    filters_ = std::make_shared<EvoItemFilterInfoList>(items_);
    sort_ = EvoItemSortHelper::GetSortCache();
  }

  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override {
    return {std::make_shared<NavigationBarRightItemReverseCoin>()};
  }

  void AddButtons(BoxHeader& header) override {
    header.AddFilterButton([this] {
      // Brought up to the present time just before the menu opens, as the screen may have stood
      // open for a while.
      filters_->UpdateTypeFilterInfoInSession(APIClock::Now());
      // The menu can answer after the screen has gone, and the callback uses its header and list,
      // hence WhileAlive.
      menus_.OpenFilter(filters_, WhileAlive([this] {
                          header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
                          UpdateDisplay(true);
                        }));
    });
    header.AddSortButton([this] {
      EvoItemSortViewController::Open(sort_, WhileAlive([this](EvolutionItemSort chosen) {
                                        sort_ = chosen;
                                        // The base class's UpdateDisplay does not touch the
                                        // header, so the label is changed here.
                                        header_->UpdateSortButton(EvoItemSortHelper::GetSortLabel(sort_));
                                        UpdateDisplay(true);
                                      }));
    });
    // A new header has to be told the order already in force.
    header.UpdateSortButton(EvoItemSortHelper::GetSortLabel(sort_));
  }

  Groups GetDisplayShopItemGroupList() override {
    // Each call starts again from a reset list, so that items hidden by an earlier filter can
    // return when it is loosened.
    items_->ResetFilterAndSort();
    items_->FilterBuyableItems(APIClock::Now());
    items_->SetSort(sort_);
    items_->SetFilter([this](const EvoItemListModel::List& items) { return filters_->Filter(items); });
    Groups groups;
    // Each item becomes a group of its own, which is why SelectShopItemCell can simply take the
    // front one.
    for (const auto& item : items_->Items()) groups.push_back({.ItemList = {item}});
    return groups;
  }

  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    // Keeps its own hold on the item: the group passed in is a temporary of the row's callback,
    // while the purchase goes on after this method has returned.
    const ShopItem item = group.ItemList.front();
    const auto bought = [this, item](int count, const ShopBuyResultModel&) {
      // There is no group with a common count here, so only this item is told of the purchase. The
      // refresh then sifts the list again by what can be bought now.
      item->Bought(count);
      UpdateDisplay(false);
    };
    Flows::Start(ShopItemBuyFlow{.shopType = ShopType::REVERSE_COIN,
                                 .item = item,
                                 .eventCoin = nullptr,
                                 .bought = WhileAlive(bought),
                                 .saleStateChanged = WhileAlive([this] { UpdateDisplay(false); })});
  }

  std::shared_ptr<EvoItemListModel> items_;
  std::shared_ptr<EvoItemFilterInfoList> filters_;
  EvolutionItemSort sort_ = EvolutionItemSort::RARITY;
  CardListMenus menus_;
};

// Its rows are of another kind.
class ShopItemEventViewController : public RebuiltViewController {
 public:
  explicit ShopItemEventViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, Content::SHOP_REVERSE_COIN_EVENT, "イベント交換",
                              {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SHOP,
                               .PreferredNavigationBarShadowHidden = true,
                               .ProfileHeaderHidden = false}) {}

  void Disappear(bool animated) override {
    GetNavigationBar()->SetRightItems();
    // An open filter menu goes with the screen instead of staying over the next one.
    menus_.Close();
    RebuiltViewController::Disappear(animated);
  }

  void Destroy() override {
    // The rows ask the same cache whether an event is new. Saving on the way out, not on entering,
    // keeps the marks while the screen is open.
    if (!IsDestroyed()) ShopStatusCache::ReverseCoinEvent().Save(APIClock::Now());
    RebuiltViewController::Destroy();
  }

 private:
  using Event = std::shared_ptr<ShopItemEventModel>;

  bool IsOfItsDay() const override { return true; }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::SHOP, LinkageSWF::CARD_BOX);
    const JsonNode answer =
        co_await APIRequest("/reversecoinshop/eventlist", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER).SendAsync();
    // UpdateDisplay dereferences events_, so it has to be filled before the first call; a later
    // Enter replaces the old list.
    events_.emplace(answer, APIClock::Now());
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemReverseCoin>()});
    // Before the list, whose upper edge is measured from the header.
    AddHeader();
    AddList();
    UpdateDisplay(false);
  }

  void AddHeader() {
    using namespace LayoutUtils;
    header_ = View().AddChild(std::make_shared<BoxHeader>());
    header_->y = SAFE_AREA_TOP_HEIGHT + PROFILE_HEADER_NAV_BAR_H - 1;
    header_->AddFilterButton([this] {
      // The name search may have the keyboard open when the filter button is tapped.
      header_->CloseKeyboard();
      menus_.OpenFilter(filters_, WhileAlive([this] { UpdateDisplay(true); }));
    });
    // The first callback only sifts the rows again, from the top. The second runs when the search
    // field opens or closes, which moves the header's lower edge and so needs a new list.
    AddNameSearch(
        *header_, searchText_, [this] { UpdateDisplay(true); },
        [this] {
          AddList();
          UpdateDisplay(false);
        });
  }

  void AddList() {
    using namespace LayoutUtils;
    EndView(list_);
    const auto create = [this] {
      return std::make_shared<ShopEventCell>(
          [this](int row) { Run(Select(shown_.at(static_cast<std::size_t>(row))), OnFailure::STAY); });
    };
    const auto update = [this](ShopEventCell& cell) {
      const ShopItemEventModel& event = *shown_.at(static_cast<std::size_t>(cell.Index));
      // Newness goes by the start of the event's current period.
      cell.Update(event, ShopStatusCache::ReverseCoinEvent().IsNew(event.CurrentFromTime()));
    };
    const auto height = [this](int row) {
      // Rows differ in height: at a scale of 0.5 an event with a negative remaining count takes
      // 205, and one that shows its count 237.
      return list_->ResizedScale() * ShopEventCell::Height(*shown_.at(static_cast<std::size_t>(row)));
    };
    list_ = std::make_shared<ListView<ShopEventCell>>(CreateShopClip("NoEventLabel"), create, update, nullptr, height);
    View().AddChildAt(list_, 0);
    list_->SetMaskEnabled(true);
    list_->UpdateTableRect(CalculateContentRect(header_->y + header_->HeightWithoutShadow(), TAB_BAR_H, false, true), 0,
                           30, 30);
  }

  void UpdateDisplay(bool toTop) {
    if (!list_) return;
    // Read before the rows change, because a shorter list could move the position.
    const float before = list_->ScrollY();
    // The search compares the name of the main reward card, not the title of the event.
    const auto namesOf = [](const Event& event) { return event->MainRewardCardName; };
    // Three sieves in turn: what can be bought now, the entered name, then the battle filters. The
    // nullptr says that no event has just been bought; Select passes one.
    shown_ = filters_->Filter(
        FilterHelper::FilterName(events_->UpdateBuyableList(APIClock::Now(), nullptr), searchText_, namesOf));
    header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
    list_->UpdateCellCount(static_cast<int>(shown_.size()));
    list_->SetScrollY(toTop ? ScrollView::TOP : before);
  }

  Task<> Select(Event event) {
    // Taken once, so that both checks judge the same moment.
    const double now = APIClock::Now();
    // Stays empty if the event can be bought, and that is what the test below relies on. An
    // earlier purchase is checked first, so its alert takes precedence over the one about the
    // schedule.
    Task<> refusal;
    if (event->IsPurchasedAndValid(now))
      refusal = AlertsFactory::CreateBuyEventAlreadyExchanged(event->TitleForAlert()).WaitUntilSelected();
    else if (event->IsNotPurchasedAndOutOfSchedule(now))
      refusal = AlertsFactory::CreateBuyEventOutOfSchedule(event->TitleForAlert()).WaitUntilSelected();
    if (refusal) {
      co_await refusal;
      // The tapped row was out of date, so the list is refreshed once the alert is closed.
      UpdateDisplay(false);
      co_return;
    }
    const auto bought = [this, event](int, const ShopBuyResultModel&) {
      // The lambda's copy of event keeps the raw pointer valid however long the purchase takes.
      // The returned list is not used here, as UpdateDisplay asks for it again.
      events_->UpdateBuyableList(APIClock::Now(), event.get());
      UpdateDisplay(false);
    };
    Flows::Start(ShopItemBuyFlow{.shopType = ShopType::REVERSE_COIN,
                                 .item = event,
                                 .eventCoin = nullptr,
                                 .bought = WhileAlive(bought),
                                 .saleStateChanged = WhileAlive([this] { UpdateDisplay(false); })});
  }

  void RemoveViews() override {
    // Only views go. The search text and the filters stay, so a rebuilt screen sifts as before.
    EndView(list_);
    EndView(header_);
  }

  std::optional<ShopItemEventListModel> events_;
  ShopItemEventListModel::Events shown_;
  // Made with the screen and not in Enter, so that fetching the events again does not clear the
  // checked filters.
  std::shared_ptr<FilterInfoList<Event>> filters_ = BattleFilterFactory::CreateFilterList<Event>();
  std::string searchText_;
  std::shared_ptr<BoxHeader> header_;
  std::shared_ptr<ListView<ShopEventCell>> list_;
  CardListMenus menus_;
};

}  // namespace

// Both classes are local to this file, so other code reaches them through these entries alone; it
// has to run before either screen is opened.
void RegisterItemShops() {
  Screens::Register(Content::SHOP_REVERSE_COIN_EVOITEM, Screens::Maker<ShopEvoItemViewController>);
  Screens::Register(Content::SHOP_REVERSE_COIN_EVENT, Screens::Maker<ShopItemEventViewController>);
}

}  // namespace game

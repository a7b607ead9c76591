// The root of the shop's tab, and the sets of cards that one of its plates opens.
#include "engine/run/loop_state.h"
#include "game/base/loggers.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/shop/purchase_results.h"
#include "game/models/shop/shop_status.h"
#include "game/screens/shop/event_coin_shop.h"
#include "game/screens/shop/goods_cells.h"
#include "game/screens/shop/shop.h"
#include "game/screens/shop/shop_top_views.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/shop/shop_top_header.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace Content;

// `bought` is called after a purchase; then the player may be led elsewhere.
void OpenPack(const ImmutablePurchaseSaleModel& sale, std::function<void()> bought) {
  // The order matters: bought redraws the screen behind the dialog, while following the link may
  // leave that screen. The two are independent, so a dialog closed without a purchase can still
  // lead elsewhere.
  const auto closed = [bought = std::move(bought)](bool isPurchased, game::Content::Name toContent) {
    if (isPurchased) bought();
    if (toContent != UNKNOWN) MainSceneHelper::NavigateByLink(ContentDefinition::GetLink(toContent));
  };
  // The dialog stays open after this call returns, so it gets its own copy of the sale instead of
  // the caller's reference.
  PresentModalPurchaseController(
      {.closeOnPurchased = true, .saleProduct = std::make_shared<ImmutablePurchaseSaleModel>(sale), .closed = closed},
      PURCHASE_SPECIAL_PACK);
}

ScreenLook ShopLook() {
  return {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SHOP, .ProfileHeaderHidden = false};
}

// Works from its own copy of the sale list. Purchase data replaces that copy, and ShowSets
// rebuilds the whole list from it on every appearance, update and purchase.
class StructureSetViewController : public RebuiltViewController {
 public:
  StructureSetViewController(DisplayObjectContainer& container, ImmutablePurchaseSaleListModel sales)
      : RebuiltViewController(container, SHOP_STRUCTURE_SET, "ストラクチャーセット", ShopLook()),
        sales_(std::move(sales)),
        updates_(UserManager::Instance().UpdateUserDataEvent.Subscribe([this](const UserDataUpdateEventArgs& event) {
          if (!event.PurchaseSyncData) return;
          // The new list is stored even while the screen is hidden; Appear then draws it, so
          // nothing is lost by skipping ShowSets here.
          sales_ = event.PurchaseSyncData->NewSaleList;
          if (IsAppeared()) ShowSets();
        })) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    ShowSets();
  }

 private:
  // Fills displayTime_ and sets_ before the list exists, because the cell callbacks read both by
  // index when they run. Sets and cell count must therefore change together, which is why the list
  // is rebuilt instead of patched.
  void ShowSets() {
    using namespace LayoutUtils;
    RemoveViews();
    // One reading of the clock serves both the choice of sets and the remaining time in every
    // cell, so the rows agree with each other.
    displayTime_ = APIClock::Now();
    sets_ = sales_.GetPurchasableProducts(TembrilProductType::STRUCTURE, displayTime_);
    std::vector<std::string> keys;
    for (const ImmutablePurchaseSaleModel& set : sets_) keys.push_back(set.TembrilUniqueKey);
    StructureSetCache::RemoveOldStructurePackCaches(keys);

    const auto create = [this] {
      return std::make_shared<StructurePackCell>([this](AbstractCell& cell) {
        // The row is looked up at the tap, since the cell may by then have been updated for
        // another set. It is a copy because ShowSets replaces sets_.
        const ImmutablePurchaseSaleModel set = sets_.at(static_cast<std::size_t>(cell.Index));
        StructureSetCache::ReadStructurePack(set.TembrilUniqueKey, set.FromTime);
        // Clears the icon on this cell directly, since the list isn't rebuilt unless a purchase or
        // an update follows.
        static_cast<StructurePackCell&>(cell).UpdateNew(false);
        OpenPack(set, WhileAlive([this] { ShowSets(); }));
      });
    };
    const auto update = [this](StructurePackCell& cell) {
      const ImmutablePurchaseSaleModel& set = sets_.at(static_cast<std::size_t>(cell.Index));
      cell.Update(displayTime_, StructureSetCache::IsNewStructurePack(set.TembrilUniqueKey, set.FromTime), set);
    };
    list_ = View().AddChild(
        std::make_shared<ListView<StructurePackCell>>(CreateShopClip("NoStructureLabel"), create, update));
    list_->UpdateTableRect(RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR, 0, 30, 30);
    list_->UpdateCellCount(static_cast<int>(sets_.size()));
    // Comes last, once the rectangle and the cell count have given the list something to scroll.
    list_->SetScrollY(scrollY_);
  }

  void RemoveViews() override {
    // The position has to be read before the list ends; ShowSets calls this first and restores the
    // value on the new list.
    if (list_) scrollY_ = list_->ScrollY();
    EndView(list_);
  }

  ImmutablePurchaseSaleListModel sales_;
  ImmutablePurchaseSaleListModel::Sales sets_;
  double displayTime_ = 0;
  float scrollY_ = ScrollView::TOP;
  std::shared_ptr<ListView<StructurePackCell>> list_;
  // Declared last, so it is initialised after the members its handler uses and destroyed before
  // them.
  Subscription updates_;
};

// The values double as tab indices, PACK as 0 and PURCHASE as 1: the tab view's callback is cast
// to this type and Update gets it cast back. Their order must match the artwork.
enum class ShopTopTab { PACK, PURCHASE };

// The next top opens at the tab that was shown last.
struct LastDisplay {
  ShopTopTab tab = ShopTopTab::PACK;
};

// Enter fetches the status, then shows the maintenance view, pushes a requested screen or shows
// the tabs. SelectTab swaps the scrolling list under them. All views are built from status_, whose
// sale list is also replaced by purchase data between fetches.
class ShopTopViewController : public RebuiltViewController {
 public:
  explicit ShopTopViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, SHOP_TOP, "ショップ", ShopLook()),
        updates_(UserManager::Instance().UpdateUserDataEvent.Subscribe(
            [this](const UserDataUpdateEventArgs& event) { OnUserDataUpdated(event); })) {}

  void Disappear(bool animated) override {
    RebuiltViewController::Disappear(animated);
    // RemoveList files a position for PACK only when it takes down a pack list, so the entry
    // proves that the player has seen that tab. Without it the read time stays as it was.
    if (scrollPositions_.contains(ShopTopTab::PACK)) ShopStatusCache::ShopTopPack().Save(APIClock::Now());
  }

  void Destroy() override {
    APICacheTable::Unset(APICacheKeys::CARD_TRADE_SHOP_CARDLIST);
    RebuiltViewController::Destroy();
  }

 private:
  // Repeats Retrieve until it succeeds, telling the player of each API error in between. C++
  // forbids co_await inside a catch handler, so the handler only keeps the task and the loop
  // awaits it afterwards.
  Task<> Enter() override {
    for (;;) {
      Task<> telling;
      try {
        co_await Retrieve();
      } catch (const APIErrorException& error) {
        telling = TellAPIError(error.APIError);
      }
      // An empty task means that Retrieve did not throw, so status_ is filled from here on.
      if (!telling) break;
      co_await telling;
    }
    ConnectPvP();
    // Maintenance is tested first, so OpenDestination, which uses up the requested destination,
    // isn't reached then.
    if (status_->Status.IsMaintenance)
      ShowMaintenance();
    else if (!OpenDestination())
      ShowTabs();
  }

  bool IsOfItsDay() const override { return true; }

  Task<> Retrieve() {
    // status_ stays empty until a fetch succeeds, so the checks run on the first entry and again
    // on retries before that, but not on later entries.
    if (!status_) {
      // They are awaited one by one in this order. The unary plus turns the lambda into a plain
      // function pointer, so that the braces hold a single type.
      for (Steps (*check)() : {CheckAssetLastModified, CheckLoginBonus, +[] { return CheckNews(true); }}) {
        co_await check();
      }
    }
    // Must finish before any view is made, because the clips come from this artwork.
    co_await LoadSwfBundles(LinkageSWF::SHOP, LinkageSWF::GACHA);
    // The clock is read when the answer is parsed, not when the request is sent.
    Task<ShopStatusModel> asking = Endpoints::ShopStatusAPI().SendAsync(
        [](const JsonNode& data) { return ShopStatusModel(data, APIClock::Now()); });
    status_ = co_await asking;
  }

  // Returns true if it pushed a screen, in which case Enter shows no tabs. The exchange resets the
  // destination, so that it leads there once and the next entry shows the tabs.
  bool OpenDestination() {
    const game::Content::Name destination = std::exchange(DestinationContent, UNKNOWN);
    if (destination == SHOP_EVENT_COIN) {
      // An event that has ended falls back to the tabs silently, without the alert that
      // OpenEventCoinShop would raise.
      if (!status_->EventCoins.GetCurrentEventCoin(CurrentNavigationOptions.Tag, APIClock::Now())) return false;
      OpenEventCoinShop(CurrentNavigationOptions.Tag);
      return true;
    }
    if (destination == SHOP_ROYAL_MEDAL_CARD) return Push(destination);
    // The selection isn't pushed directly: the card trade shop is pushed and receives it as its
    // own destination. Anything not named here yields false.
    return destination == SHOP_CARD_TRADE_SELECT && Push(SHOP_CARD_TRADE_CARD, destination, CurrentNavigationOptions);
  }

  // --- The views

  StarPieceHeaderActions HeaderActions(bool isCounted) {
    // Copied into both actions, which run long after this function has returned. Taps in the
    // maintenance view pass false and are not logged.
    const auto count = [isCounted](std::string_view label) {
      if (isCounted) KPILogger::SendWithUserDetail("Store", label);
    };
    return {.purchase =
                [count] {
                  count("Buy_Star_Piece _button");
                  PresentModalPurchaseController({});
                },
            .addMaxBoxSlot =
                [count] {
                  count("Expansion_button_for_piece_boxes");
                  // The flow's result is ignored, so the connection is made whatever it reports.
                  Flows::Start(AddMaxBoxSlotFlow{[](bool) { ConnectPvP(); }});
                }};
  }

  void ShowMaintenance() {
    APICacheTable::Unset(APICacheKeys::GACHA_LIST);
    APICacheTable::Unset(APICacheKeys::VS_CPU);
    RemoveViews();
    maintenance_ = View().AddChild(
        std::make_shared<GachaShopTopViewBase>(status_->VCItemList, status_->Status, HeaderActions(false)));
  }

  // The order is one of layout: the tabs give the header its place, and SelectTab comes last
  // because ContentRect measures both.
  void ShowTabs() {
    using namespace LayoutUtils;
    RemoveViews();
    tabs_ = View().AddChild(std::make_shared<TabView>(
        CreateShopClip("ShopTopTab"), 0, 2, [this](TabView&, int tab) { SelectTab(static_cast<ShopTopTab>(tab)); }));
    tabs_->Layout(SCALE_X_EXCLUDE_TAB_NAV_BAR, SAFE_AREA_TOP_HEIGHT + PROFILE_HEADER_NAV_BAR_H, 12);
    header_ = View().AddChild(std::make_shared<StarPieceHeaderView>(status_->VCItemList, HeaderActions(true)));
    header_->PlaceBelow(tabs_->y + tabs_->TabHeight());
    SelectTab(Tab());
  }

  // Lives outside the screen, and also names the tab whose list is on show, which RemoveList
  // relies on.
  static ShopTopTab& Tab() { return LoopState<LastDisplay>().tab; }

  // RemoveList must run before Tab() changes, as it files the scroll position under the current
  // tab. Going from PACK, scrolled to 300, to PURCHASE stores 300 for PACK; with the lines swapped
  // it would land on PURCHASE. Selecting the same tab again, as after a purchase, rebuilds the
  // list and keeps its place.
  void SelectTab(ShopTopTab tab) {
    RemoveList();
    Tab() = tab;
    tabs_->Update(static_cast<int>(tab));
    // Set before the list is added, since ContentRect asks whether the header is visible.
    header_->visible = tab == ShopTopTab::PACK;
    const double now = APIClock::Now();
    const ImmutablePurchaseSaleListModel& sales = status_->PurchaseSaleList;
    // A new set counts twice: for the icon on the pack tab and for the one on the plate that opens
    // the sets.
    const bool isSetNew = StructureSetCache::NewPackExists(now, sales.StructureSetLatestTime);
    tabs_->UpdateNewAt(0, ShopStatusCache::IsNewPackTab(sales.LatestTime, isSetNew));
    tabs_->UpdateNewAt(1, ShopStatusCache::IsNewPurchaseTab(LatestTimes()));
    tab == ShopTopTab::PACK ? AddPacks(now, isSetNew) : AddShops(now);
    // A tab not shown before has no entry, and its list keeps the position it was built with.
    if (const auto position = scrollPositions_.find(tab); position != scrollPositions_.end())
      list_->SetScrollY(position->second);
  }

  Rectangle ContentRect() const {
    using namespace LayoutUtils;
    // The list starts under the header when that is visible, otherwise 30 design units below the
    // tabs; at a scale of 0.5 that gap is 15.
    const float top = header_->visible ? header_->y + header_->BaseHeight()
                                       : tabs_->y + tabs_->TabHeight() + 30 * SCALE_X_EXCLUDE_TAB_NAV_BAR;
    return CalculateContentRect(top, TAB_BAR_H, false, true);
  }

  void AddPacks(double now, bool isSetNew) {
    const ImmutablePurchaseSaleListModel& sales = status_->PurchaseSaleList;
    const auto openSets = [this, isSetNew] {
      // Looked up at the tap, as purchase data may have replaced the sale list since the plate was
      // made.
      const ImmutablePurchaseSaleListModel& current = status_->PurchaseSaleList;
      if (isSetNew) StructureSetCache::ReadStructureSet(current.StructureSetLatestTime);
      Push(std::make_shared<StructureSetViewController>(Container(), current));
    };
    const auto openPack = [this](const ImmutablePurchaseSaleModel& pack) {
      OpenPack(pack, WhileAlive([this] {
                 // The views may have been removed while the dialog was open; then there is
                 // nothing to redraw, and the next ShowTabs builds the list afresh.
                 if (tabs_) SelectTab(ShopTopTab::PACK);
               }));
    };
    // Index 0 puts the list behind the tabs and the header.
    list_ = View().AddChildAt(
        std::make_shared<ShopTopPackView>(ContentRect(), sales.GetPurchasableProducts(TembrilProductType::PACK, now),
                                          sales.StructureSetEnabled, isSetNew, openPack, openSets),
        0);
  }

  void AddShops(double now) {
    shops_ = View().AddChildAt(std::make_shared<ShopTopPurchaseView>(
                                   ContentRect(), status_->EventCoins.GetCurrentEventCoins(now),
                                   [this](const std::string& coinId) { OpenEventCoinShop(coinId); },
                                   [this](game::Content::Name shop) { OpenShop(shop); }),
                               0);
    list_ = shops_;
    UpdateCoinCounts();
    const ShopStatusCache::PurchaseTab latest = LatestTimes();
    std::vector<std::string> coinIds;
    // Only coins with a running event are in latest, so only their keys are handed on as the ones
    // to keep.
    for (const ShopStatusCache::EventCoin& coin : latest.EventCoins) coinIds.push_back(coin.EventCoinId);
    ShopStatusCache::RemoveCloseEventCoinItemCache(coinIds);
    shops_->UpdateNewIcons(latest);
  }

  void UpdateCoinCounts() {
    const LoginUserModel& user = UserManager::Instance().User();
    // Does nothing while the packs are shown; AddShops calls this for each new view, so changes
    // missed meanwhile still appear.
    if (shops_) shops_->UpdateCoinCounts(user.ReverseCoin, user.BattleCoin);
  }

  ShopStatusCache::PurchaseTab LatestTimes() const {
    const ShopStatusModel& status = *status_;
    ShopStatusCache::PurchaseTab latest{
        .CardTrade = {status.CardTradeStatus.CardTermLatestTime, status.CardTradeStatus.CardPermanentLatestTime},
        .ReverseCoin = {status.ReverseCoinStatus.CardTermLatestTime, status.ReverseCoinStatus.CardPermanentLatestTime},
        .ReverseCoinEventLatestTime = status.ReverseCoinStatus.EventLatestTime,
        .BattleCoinCardLatestTime = status.BattleCoinStatus.CardLatestTime,
        .RoyalMedalCardLatestTimes = {},
        .EventCoins = {}};
    // The medal status is optional. Without it the times stay empty.
    if (const auto& medals = status.RoyalMedalStatus)
      latest.RoyalMedalCardLatestTimes.assign(medals->CardLatestTimes.begin(), medals->CardLatestTimes.end());
    // The order counts: UpdateNewIcons pairs these entries with the coin plates by index.
    for (const auto& coin : status.EventCoins.GetCurrentEventCoins(APIClock::Now()))
      latest.EventCoins.push_back({coin->EventCoinId, coin->ItemLatestTime});
    return latest;
  }

  // --- Where its plates lead

  // The event may have ended since its plate was shown.
  void OpenEventCoinShop(const std::string& coinId) {
    if (auto coin = status_->EventCoins.GetCurrentEventCoin(coinId, APIClock::Now()))
      Push(MakeEventCoinShop(Container(), std::move(coin)));
    else
      Alert::Create(std::nullopt, "イベントが終了しています。");
  }

  void OpenShop(game::Content::Name shop) {
    const CardTradeShopStatusModel& trade = status_->CardTradeStatus;
    // The shop is compared first, so the cache of seen cards is consulted for this shop alone.
    // When cards are new, the stored list is dropped before the push, so the screen can't open on
    // the old one.
    if (shop == SHOP_CARD_TRADE_CARD &&
        ShopStatusCache::IsNewCardTradeCard({trade.CardTermLatestTime, trade.CardPermanentLatestTime}))
      APICacheTable::Unset(APICacheKeys::CARD_TRADE_SHOP_CARDLIST);
    Push(shop);
  }

  void OnUserDataUpdated(const UserDataUpdateEventArgs& event) {
    if (event.PurchaseSyncData) {
      APICacheTable::Unset(APICacheKeys::GACHA_LIST);
      APICacheTable::Unset(APICacheKeys::VS_CPU);
      // An update can arrive before the first fetch, when there is no status to change. The
      // visible list isn't rebuilt here; after a purchase the callback given to OpenPack does
      // that.
      if (status_) status_->PurchaseSaleList = event.PurchaseSyncData->NewSaleList;
    }
    UpdateCoinCounts();
  }

  void RemoveList() {
    // The guard keeps a call without a list, as on first showing the tabs, from overwriting a
    // stored position.
    if (list_) scrollPositions_[Tab()] = list_->ScrollY();
    shops_ = nullptr;
    EndView(list_);
  }

  void RemoveViews() override {
    // Runs before the tabs go. The maintenance view and the tabs are not shown together, so some
    // of these pointers are empty here.
    RemoveList();
    EndView(tabs_);
    EndView(header_);
    EndView(maintenance_);
  }

  std::optional<ShopStatusModel> status_;
  std::map<ShopTopTab, float> scrollPositions_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<StarPieceHeaderView> header_;
  std::shared_ptr<ShopTopScrollView> list_;
  std::shared_ptr<ShopTopPurchaseView> shops_;  // the list, while it shows them
  std::shared_ptr<GachaShopTopViewBase> maintenance_;
  Subscription updates_;
};

}  // namespace

ScreenPtr MakeShopTop(DisplayObjectContainer& container) {
  return std::make_shared<ShopTopViewController>(container);
}

}  // namespace game

// The shops that sell cards for coins and medals, and the cards of one group in them.
#include "engine/base/number_text.h"
#include "game/definitions/app/screens/shop.h"
#include "game/screens/shop/goods_screen.h"
#include "game/screens/shop/shop.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/shop_alerts.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/menus/tutorial_view.h"

namespace game {
namespace {

// The cards of one tab, or of a shop without tabs.
struct CardGoods {
  // Besides the goods it carries TargetShopType and LatestTime. The screen takes its shop type
  // from here, and not from CardShop.
  ShopItemCardListModel list;
  std::optional<ReadMark> mark;                       // none: nothing is ever new
  ShopSalePeriods period = ShopSalePeriods::UNKNOWN;  // under which the order is remembered
  // Set by RestoreSort once the tab has been opened. SaveReadTime passes over tabs without it, so
  // their goods stay new for the next visit.
  bool isRead = false;
};
using CardGoodsByTab = std::vector<CardGoods>;

// One row for each shop: what differs between the three is held as data, so that one screen class
// serves them all.
struct CardShop {
  game::Content::Name content;
  const char* tabs;  // their symbol, or null
  APIRequest (*request)();
  // Gives one entry for each tab, in tab order. The screen uses its tab number as the index, so
  // the order is part of the contract.
  CardGoodsByTab (*read)(const JsonNode& answer, double now);
};

// The order of the loop numbers the tabs: TERM is 0 and PERMANENT is 1. Retrieve relies on this
// when it opens tab 1 for the lesson.
CardGoodsByTab ReadReverseCoinCards(const JsonNode& answer, double now) {
  const ReverseCoinShopCardListModel cards(answer, now);
  CardGoodsByTab tabs;
  for (const ShopSalePeriods period : {ShopSalePeriods::TERM, ShopSalePeriods::PERMANENT})
    tabs.push_back({cards.GetCardList(period), ShopStatusCache::ReverseCoinCard(period), period});
  return tabs;
}

// A single entry for a shop without tabs. Its period stays UNKNOWN, so the order of this shop is
// remembered once and not for each period.
CardGoodsByTab ReadBattleCoinCards(const JsonNode& answer, double now) {
  return {{ShopItemCardListModel(ShopType::BATTLE_COIN, answer, now), ShopStatusCache::BattleCoinCard()}};
}

// The marks are numbered from 1, while tabs count from 0. The size is read before the entry is
// added, so the first tab gets mark 1 and the second mark 2. Changing the order of
// AllRoyalMedalShopTypes would therefore give the shops each other's marks.
CardGoodsByTab ReadRoyalMedalCards(const JsonNode& answer, double now) {
  const RoyalMedalShopCardListModel cards(answer, now);
  CardGoodsByTab tabs;
  for (const ShopType shop : ShopDefinition::AllRoyalMedalShopTypes)
    tabs.push_back({*cards.GetCardList(shop), ShopStatusCache::RoyalMedalCard(static_cast<int>(tabs.size()) + 1)});
  return tabs;
}

// The screens keep a reference to such a row and RegisterCardShop takes it as a template argument,
// so the rows have to be objects of static storage.
constexpr CardShop REVERSE_COIN{Content::SHOP_REVERSE_COIN_CARD, "ReverseCoinShopTab",
                                Endpoints::ReverseCoinShopCardListAPI, ReadReverseCoinCards};
constexpr CardShop BATTLE_COIN{Content::SHOP_BATTLE_COIN_CARD, nullptr, Endpoints::BattleCoinShopCardListAPI,
                               ReadBattleCoinCards};
constexpr CardShop ROYAL_MEDAL{Content::SHOP_ROYAL_MEDAL_CARD, "RoyalMedalShopTab",
                               Endpoints::RoyalMedalShopCardListAPI, ReadRoyalMedalCards};

// Serves both a whole shop and one group of its cards. With group_ set, the goods come from the
// screen that pushed it and nothing is requested; otherwise Retrieve fills goods_. Current() picks
// the entry that the sort order, the marks and the list work on.
class CardShopViewController : public AbstractShopViewController {
 public:
  // goods_ is empty until Retrieve has run, and Current() throws on an empty vector. Nothing that
  // needs the shop type may be called before that.
  CardShopViewController(DisplayObjectContainer& container, const CardShop& shop)
      : AbstractShopViewController(container, shop.content, "駒交換"), shop_(shop) {}

  // One group of that shop's goods.
  CardShopViewController(DisplayObjectContainer& container, const CardShop& shop, const CardGoods& from,
                         const ShopItemGroupModel& group)
      : AbstractShopViewController(container, shop.content, "駒交換", group), shop_(shop), goods_{from} {
    // The entry is a copy of the other screen's, with just the cards of the group put in place of
    // its list. Shop type and period stay the same, so the group opens in the order remembered for
    // its tab.
    goods_.front().list.GroupItemList = ShopItemCardListModel(from.list.TargetShopType, group).GroupItemList;
    if (IsForMedals()) goods_.front().mark.reset();  // the whole shop's tabs keep them
  }

  void Disappear(bool animated) override {
    menus_.Close();
    AbstractShopViewController::Disappear(animated);
  }

 private:
  // A group screen has one entry whatever tab it was opened from, so tab_ counts only for a whole
  // shop.
  CardGoods& Current() { return goods_.at(static_cast<std::size_t>(group_ ? 0 : tab_)); }
  const CardGoods& Current() const { return goods_.at(static_cast<std::size_t>(group_ ? 0 : tab_)); }
  ShopType TargetShopType() const override { return Current().list.TargetShopType; }
  bool IsForMedals() const { return shop_.content == Content::SHOP_ROYAL_MEDAL_CARD; }
  const char* EmptyLabel() const override { return "GroupNoCardLabel"; }

  // Runs before anything that reads Current(). A group skips the request, the hint and the lesson,
  // and just restores its order.
  Task<> Retrieve() override {
    if (!group_) {
      const JsonNode answer = co_await shop_.request().SendAsync();
      CardGoodsByTab goods = shop_.read(answer, APIClock::Now());
      // New entries come with isRead unset, so the flags of tabs already opened are carried over.
      // On the first load goods_ is empty and nothing is copied. The answer must not have fewer
      // tabs than before, or at() throws.
      for (std::size_t tab = 0; tab < goods_.size(); ++tab) goods.at(tab).isRead = goods_[tab].isRead;
      goods_ = std::move(goods);
    }
    if (IsForMedals() && !group_) {
      co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_ROYALMEDAL);
    }
    const bool isReverseCoin = shop_.content == Content::SHOP_REVERSE_COIN_CARD;
    // Both the lesson goods and the tab must be set before RestoreSort, which marks the current
    // tab as read and picks the order for the lesson. Tab 1 is PERMANENT.
    if (isReverseCoin && !group_ && TutorialFlagList::GUIDE_REVERSE_COIN_CARD.IsDisplayRequired()) {
      lessonGoods_ = LessonGoods();
      tab_ = 1;
    }
    RestoreSort();
  }

  // The shop type is that of the loaded goods, so this needs Retrieve to be done. A group of the
  // medal shop gets no items, while groups in the coin shops still show the coins.
  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override {
    if (TargetShopType() == ShopType::REVERSE_COIN)
      return {reverseCoins_ = std::make_shared<NavigationBarRightItemReverseCoin>()};
    if (TargetShopType() == ShopType::BATTLE_COIN) return {std::make_shared<NavigationBarRightItemBattleCoin>()};
    if (group_) return {};
    const auto showHint = [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_ROYALMEDAL); };
    return {std::make_shared<NavigationBarRightItemHint>(showHint),
            std::make_shared<NavigationBarRightItemRoyalMedals>()};
  }

  // --- The lesson: a card for coins that the player need not have. The server gives it when it hears of the lesson's
  // end

  static ShopItemGroupModel LessonGoods() {
    // Built as JSON so that it goes through the same parser as goods from the server and needs no
    // second way to make a group.
    const JsonNode goods =
        JsonNode::Object({{"card_id", "e563"}, {"goods_id", 32}, {"price", 40000}, {"level", 1}, {"from_time", 0}});
    return ShopItemGroupModel::ParseGroupCards(goods, APIClock::Now());
  }

  // The coins are lent on the navigation bar alone. Teach passes the price before the purchase and
  // 0 after it.
  void ShowReverseCoins(int lent) {
    reverseCoins_->Lent = lent;
    reverseCoins_->Update();
    GetNavigationBar()->LayoutRightItems();
  }

  // Turns the two callbacks of the request into one task. The lambda holds its own copy of the
  // source, because this function returns long before the answer comes.
  static Task<> FinishLesson() {
    const TutorialReverseCoinCardFlag& lesson = TutorialFlagList::GUIDE_REVERSE_COIN_CARD;
    const CompletionSource<> noted;
    UserManager::Instance().ProgressTutorialStatus(
        lesson.Id, lesson.CARD_BOUGHT,
        [noted](const ImmutableTutorialProgressModel& progress) {
          if (progress.DistRewards.Cards.empty()) UserManager::Instance().DoubtPossessions();  // it was told before
          noted.SetResult();
        },
        APIRequest::FailureOf(noted.GetTask().Operation()));
    return noted.GetTask();
  }

  // Returns at once unless Retrieve has set up a lesson. The steps are hint, pointer to the first
  // row, confirmation, notice to the server, and thanks.
  Task<> Teach() override {
    if (!lessonGoods_) co_return;
    // Copied out of the group, since its name and price are still needed after lessonGoods_ is
    // reset.
    const ShopItem item = lessonGoods_->ItemList.front();
    const CompletionSource<> read;
    HintPanelFactory::PresentReverseCoinIfRequired([read] { read.SetResult(); });
    co_await read.GetTask();
    // Any answer but POSITIVE leads back to the pointer and the question, so the lesson goes on
    // only with the purchase.
    for (int answer = 0; answer != AlertIndex::POSITIVE;) {
      ShowReverseCoins(item->Price);
      co_await ShowTutorial(TutorialStep::ReverseCoinBuy, FirstRowRect());
      answer = co_await AlertsFactory::CreateShopItemBuyConfirm(ShopType::REVERSE_COIN, *item, item->Price, "")
                   .WaitUntilSelected();
    }
    // Waited for before the goods are dropped. If it throws, lessonGoods_ is still set and no
    // purchase is announced.
    co_await UnderLock(FinishLesson());
    lessonGoods_.reset();
    ShowReverseCoins(0);
    // Takes the lesson card out of the displayed list, where it was put in by hand.
    UpdateDisplay(true);
    co_await AlertsFactory::CreateBuyShopItemCompleted(ShopType::REVERSE_COIN, ShopItemType::CARD, item->Name, 1,
                                                       item->Price, "逆転コイン")
        .WaitUntilSelected();
    co_await ShowTutorial(TutorialStep::ReverseCoinComplete, std::vector<Rectangle>());
  }

  // --- Tabs, and what is new

  Tabs TabsOfShop() const override {
    // The number of tabs comes from the goods read, so it cannot differ from what IsTabNew and
    // Current() index.
    return group_ || !shop_.tabs ? Tabs() : Tabs{shop_.tabs, static_cast<int>(goods_.size())};
  }
  bool IsTabNew(int tab) const override {
    const CardGoods& goods = goods_.at(static_cast<std::size_t>(tab));
    return goods.mark && goods.mark->IsNew(goods.list.LatestTime);
  }
  void OnSelectTab() override { RestoreSort(); }
  // Daily goods are never marked as new here, whatever their start time. Without a mark, as in a
  // group of the medal shop, nothing is.
  bool IsItemNew(const AbstractShopItemModel& item) const override {
    return Current().mark && !item.IsDaily && Current().mark->IsNew(item.CurrentFromTime());
  }
  // Tabs are saved one by one. If only the first of the medal shop was opened, only mark 1 moves
  // on and the others keep their new goods.
  void SaveReadTime() override {
    for (const CardGoods& goods : goods_)
      if (goods.mark && goods.isRead) goods.mark->Save(APIClock::Now());
  }

  // --- The list

  void RestoreSort() {
    // This runs on loading and on each change of tab, so it is also the place where a tab becomes
    // read.
    Current().isRead = true;
    sort_.SetCardSort(UserPrefs::GetShopCardCardSort(CardSortInfoFactory::SHOP, TargetShopType(), Current().period));
    // Comes after the remembered order so as to win over it. It is not saved, so the player's own
    // choice stays as it was.
    if (lessonGoods_) sort_.SetCardSort(CardSort::ELEMENT);
    // The first load may come before there is a header. AddButtons then sets the label from sort_.
    if (header_) header_->UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
  }

  void AddButtons(BoxHeader& header) override {
    header.AddFilterButton([this] { OpenFilter(); });
    header.AddSortButton([this] { OpenSort(); });
    AddNameSearch(header);
    header.AddCardsPossession();
    header.UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
    header.UpdateFilterButton(filters_->IsExistCheckedFilter());
  }

  void OpenFilter() {
    header_->CloseKeyboard();
    // The menu changes the filter list that filters_ points to, so the callback has nothing to
    // take over and just refreshes the button and the list.
    menus_.OpenFilter(filters_, WhileAlive([this] {
                        header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
                        UpdateDisplay(true);
                      }));
  }

  void OpenSort() {
    header_->CloseKeyboard();
    menus_.OpenSort(sort_, WhileAlive([this](CardSort key) {
                      sort_.SetCardSort(key);
                      // An order chosen within a group lasts as long as that screen. In a whole
                      // shop it is kept for the shop type and period, so the tabs of the coin shop
                      // can differ.
                      if (!group_) UserPrefs::SaveShopCardCardSort(key, TargetShopType(), Current().period);
                      header_->UpdateSortButton(CardSorter::GetSortLabel(key));
                      UpdateDisplay(true);
                    }));
  }

  Groups GetDisplayShopItemGroupList() override {
    // The clock is read at each call, so goods whose sale has ended drop out when the list is next
    // built.
    Groups groups =
        FilterShopCards(*filters_, Current().list.GetBuyableList(APIClock::Now()), searchText_, sort_.GetCardSort());
    // Put in after filtering, so that no filter or search text can hide it, and at the front,
    // because Teach points at the first row.
    if (lessonGoods_) groups.insert(groups.begin(), *lessonGoods_);
    return groups;
  }

  // A group opens a further screen of this class, while a single item goes straight to the
  // purchase.
  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    if (group.HasGroup()) {
      Push(std::make_shared<CardShopViewController>(Container(), shop_, Current(), group));
      return;
    }
    const ShopItem item = group.ItemList.front();
    // The item is held by copy because the flow ends after this function has returned. The count
    // is noted first, so that the redraw shows it.
    const auto bought = [this, item](int count, const ShopBuyResultModel&) {
      MarkBought(*item, count);
      UpdateDisplay(false);
    };
    Flows::Start(ShopItemBuyFlow{.shopType = TargetShopType(),
                                 .item = item,
                                 .eventCoin = nullptr,
                                 .bought = WhileAlive(bought),
                                 .deckMasters = Current().list.GetDeckMasters,
                                 .saleStateChanged = WhileAlive([this] { UpdateDisplay(false); })});
  }

  const CardShop& shop_;
  CardGoodsByTab goods_;
  CardSortInfo sort_{std::nullopt, {CardSortInfoFactory::SHOP.begin(), CardSortInfoFactory::SHOP.end()}};
  CardFilterList filters_ = CardFilterFactory::CreateShopCard({});
  CardListMenus menus_;
  std::optional<ShopItemGroupModel> lessonGoods_;  // while the lesson lasts
  // Null outside the shop for reverse coins. ShowReverseCoins uses it unchecked, which holds
  // because Teach calls it only with lesson goods, and those exist in that shop alone.
  std::shared_ptr<NavigationBarRightItemReverseCoin> reverseCoins_;
};

// With the row as a template argument the maker needs no capture, and the reference it passes on
// stays valid for every screen.
template <const CardShop& SHOP>
void RegisterCardShop() {
  Screens::Register(SHOP.content, [](DisplayObjectContainer& container) {
    return std::make_shared<CardShopViewController>(container, SHOP);
  });
}

}  // namespace

void RegisterCardShops() {
  RegisterCardShop<REVERSE_COIN>();
  RegisterCardShop<BATTLE_COIN>();
  RegisterCardShop<ROYAL_MEDAL>();
}

}  // namespace game

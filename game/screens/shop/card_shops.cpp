// The shops that sell cards for coins and medals, and the cards of one group in them.
#include "game/screens/shop/goods_screen.h"
#include "game/screens/shop/shop.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/sort_info.h"

namespace game {
namespace {

// The cards of one tab, or of a shop without tabs.
struct CardGoods {
  ShopItemCardListModel list;
  std::optional<ReadMark> mark;                       // none: nothing is ever new
  ShopSalePeriods period = ShopSalePeriods::UNKNOWN;  // under which the order is remembered
  bool isRead = false;
};
using CardGoodsByTab = std::vector<CardGoods>;

struct CardShop {
  game::Content content;
  const char* tabs;  // their symbol, or null
  APIRequest (*request)();
  CardGoodsByTab (*read)(const JsonNode& answer, double now);
};

CardGoodsByTab ReadReverseCoinCards(const JsonNode& answer, double now) {
  const ReverseCoinShopCardListModel cards(answer, now);
  CardGoodsByTab tabs;
  for (const ShopSalePeriods period : {ShopSalePeriods::TERM, ShopSalePeriods::PERMANENT})
    tabs.push_back({cards.GetCardList(period), ShopStatusCache::ReverseCoinCard(period), period});
  return tabs;
}

CardGoodsByTab ReadBattleCoinCards(const JsonNode& answer, double now) {
  return {{ShopItemCardListModel(ShopType::BATTLE_COIN, answer, now), ShopStatusCache::BattleCoinCard()}};
}

CardGoodsByTab ReadRoyalMedalCards(const JsonNode& answer, double now) {
  const RoyalMedalShopCardListModel cards(answer, now);
  CardGoodsByTab tabs;
  for (const ShopType shop : ShopDefinition::AllRoyalMedalShopTypes)
    tabs.push_back({*cards.GetCardList(shop), ShopStatusCache::RoyalMedalCard(static_cast<int>(tabs.size()) + 1)});
  return tabs;
}

constexpr CardShop REVERSE_COIN{Content::SHOP_REVERSE_COIN_CARD, "ReverseCoinShopTab",
                                Endpoints::ReverseCoinShopCardListAPI, ReadReverseCoinCards};
constexpr CardShop BATTLE_COIN{Content::SHOP_BATTLE_COIN_CARD, nullptr, Endpoints::BattleCoinShopCardListAPI,
                               ReadBattleCoinCards};
constexpr CardShop ROYAL_MEDAL{Content::SHOP_ROYAL_MEDAL_CARD, "RoyalMedalShopTab",
                               Endpoints::RoyalMedalShopCardListAPI, ReadRoyalMedalCards};

class CardShopViewController : public AbstractShopViewController {
 public:
  CardShopViewController(DisplayObjectContainer& container, const CardShop& shop)
      : AbstractShopViewController(container, shop.content, "駒交換"), shop_(shop) {}

  // One group of that shop's goods.
  CardShopViewController(DisplayObjectContainer& container, const CardShop& shop, const CardGoods& from,
                         const ShopItemGroupModel& group)
      : AbstractShopViewController(container, shop.content, "駒交換", group), shop_(shop), goods_{from} {
    goods_.front().list.GroupItemList = ShopItemCardListModel(from.list.TargetShopType, group).GroupItemList;
  }

  void Disappear(bool animated) override {
    menus_.Close();
    AbstractShopViewController::Disappear(animated);
  }

 private:
  CardGoods& Current() { return goods_.at(static_cast<std::size_t>(group_ ? 0 : tab_)); }
  const CardGoods& Current() const { return goods_.at(static_cast<std::size_t>(group_ ? 0 : tab_)); }
  ShopType TargetShopType() const override { return Current().list.TargetShopType; }
  const char* EmptyLabel() const override { return "GroupNoCardLabel"; }

  Task<> Retrieve() override {
    if (!group_) {
      Task<JsonNode> asking = shop_.request().SendAsync();
      const JsonNode answer = co_await asking;
      CardGoodsByTab goods = shop_.read(answer, APIClock::Now());
      for (std::size_t tab = 0; tab < goods_.size(); ++tab) goods.at(tab).isRead = goods_[tab].isRead;
      goods_ = std::move(goods);
    }
    if (shop_.content == Content::SHOP_ROYAL_MEDAL_CARD) {
      Task<> hint = WaitFor(HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_ROYALMEDAL));
      co_await hint;
    }
    RestoreSort();
  }

  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override {
    if (TargetShopType() == ShopType::REVERSE_COIN) return {std::make_shared<NavigationBarRightItemReverseCoin>()};
    if (TargetShopType() == ShopType::BATTLE_COIN) return {std::make_shared<NavigationBarRightItemBattleCoin>()};
    const auto showHint = [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_ROYALMEDAL); };
    return {std::make_shared<NavigationBarRightItemHint>(showHint),
            std::make_shared<NavigationBarRightItemRoyalMedals>()};
  }

  // --- Tabs, and what is new

  Tabs TabsOfShop() const override {
    return group_ || !shop_.tabs ? Tabs() : Tabs{shop_.tabs, static_cast<int>(goods_.size())};
  }
  bool IsTabNew(int tab) const override {
    const CardGoods& goods = goods_.at(static_cast<std::size_t>(tab));
    return goods.mark && goods.mark->IsNew(goods.list.LatestTime);
  }
  void OnSelectTab() override { RestoreSort(); }
  bool IsItemNew(const AbstractShopItemModel& item) const override {
    return Current().mark && !item.IsDaily && Current().mark->IsNew(item.CurrentFromTime());
  }
  void SaveReadTime() override {
    for (const CardGoods& goods : goods_)
      if (goods.mark && goods.isRead) goods.mark->Save(APIClock::Now());
  }

  // --- The list

  void RestoreSort() {
    Current().isRead = true;
    sort_.SetCardSort(UserPrefs::GetShopCardCardSort(CardSortInfoFactory::SHOP, TargetShopType(), Current().period));
    if (header_) header_->UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
  }

  void AddButtons(BoxHeader& header) override {
    header.AddFilterButton([this] { OpenFilter(); });
    header.AddSortButton([this] { OpenSort(); });
    const auto search = [this](const std::optional<std::string>& entered) {
      const std::string text = entered.value_or("");
      if (std::exchange(searchText_, text) != text) UpdateDisplay(true);
    };
    const auto toggled = [this](bool isOpen) {
      header_->UpdateNameSearchButton(isOpen);
      AddList();
      UpdateDisplay(false);
    };
    header.AddSearchButton(search, toggled);
    header.AddCardsPossession();
    header.UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
    header.UpdateFilterButton(filters_->IsExistCheckedFilter());
    if (!searchText_.empty()) header.SetSearchText(searchText_);
  }

  void OpenFilter() {
    header_->CloseKeyboard();
    menus_.OpenFilter(filters_, WhileAlive([this] {
                        header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
                        UpdateDisplay(true);
                      }));
  }

  void OpenSort() {
    header_->CloseKeyboard();
    menus_.OpenSort(sort_, WhileAlive([this](CardSort key) {
                      sort_.SetCardSort(key);
                      if (!group_) UserPrefs::SaveShopCardCardSort(key, TargetShopType(), Current().period);
                      header_->UpdateSortButton(CardSorter::GetSortLabel(key));
                      UpdateDisplay(true);
                    }));
  }

  Groups GetDisplayShopItemGroupList() override {
    return FilterShopCards(*filters_, Current().list.GetBuyableList(APIClock::Now()), searchText_, sort_.GetCardSort());
  }

  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    if (group.HasGroup()) {
      Push(std::make_shared<CardShopViewController>(Container(), shop_, Current(), group));
      return;
    }
    const ShopItem item = group.ItemList.front();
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
  std::string searchText_;
  CardListMenus menus_;
};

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

// What profile cards are dressed with, for skin coins: parts in a list, characters in a grid.
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/profile/profile_card_items.h"
#include "game/models/shop/skin_coin_shop.h"
#include "game/screens/shop/goods_cells.h"
#include "game/screens/shop/goods_screen.h"
#include "game/screens/shop/shop.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/profile_card_master.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/menus/profile_filters.h"
#include "game/ui/profile_cards/item_details.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using enum ShopSalePeriods;

// The pointer cast yields null for anything but a skin, and the item is then taken as a character,
// identified by its card. The reference cast throws std::bad_cast if it is neither.
ProfileCardItemId IdOf(const AbstractShopItemModel& item) {
  if (const auto* skin = dynamic_cast<const ShopItemProfileCardSkin*>(&item)) return {skin->Category, skin->ItemId};
  return {ProfileCardItemCategory::CHARA, dynamic_cast<const ShopItemProfileCardChara&>(item).CardId};
}

// Runs in two modes. With a category it fetches goods and offers tabs, filters and new marks; with
// chosen_ set it shows that one character and skips all of these, so goods_ stays empty and must
// not be touched. SkinCharasViewController reuses the fetching and buying but replaces the list.
class SkinGoodsViewController : public AbstractShopViewController {
  static inline const ScreenLook LOOK{.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD,
                                      .PreferredNavigationBarShadowHidden = true};

 public:
  SkinGoodsViewController(DisplayObjectContainer& container, ProfileCardItemCategory category)
      : AbstractShopViewController(container, Content::SKIN_COIN_SHOP_ITEM_LIST, "スキン交換所", std::nullopt, LOOK),
        category_(category) {}

  // Of one character alone, which another screen shows too.
  SkinGoodsViewController(DisplayObjectContainer& container, ShopItemGroupModel chara)
      : AbstractShopViewController(container, Content::SKIN_COIN_SHOP_CHARA_LIST, "スキン交換所", std::nullopt, LOOK),
        category_(ProfileCardItemCategory::CHARA),
        chosen_(std::move(chara)) {}

 protected:
  ShopSalePeriods Period() const { return PeriodOf(tab_); }
  // Virtual so that the grid of characters can add its name search and sort order without
  // repeating the choice of goods.
  virtual Groups Sift(const Groups& goods) { return filters_->Filter(goods); }

  Groups GetDisplayShopItemGroupList() override {
    if (chosen_) return {*chosen_};
    // Notes that this period was on show. SaveReadTime marks only the noted ones, so a tab never
    // opened keeps its new marks.
    read_.insert(Period());
    return Sift(goods_->GetBuyableList(APIClock::Now(), Period()));
  }

  bool IsItemNew(const AbstractShopItemModel& item) const override {
    return !chosen_ && ShopStatusCache::IsNewSkinCoinShop(category_, Period(), item.CurrentFromTime());
  }

  void AddFilterButton(BoxHeader& header, std::shared_ptr<IFilterInfoList> filters) {
    // Shows the state of the filters when the header is made; the callback below repeats it after
    // each change.
    header.UpdateFilterButton(filters->IsExistCheckedFilter());
    header.AddFilterButton([this, filters] {
      header_->CloseKeyboard();
      menus_.OpenFilter(filters, WhileAlive([this, filters] {
                          header_->UpdateFilterButton(filters->IsExistCheckedFilter());
                          // A changed filter gives a different list, so the old position means
                          // nothing and the view returns to the top.
                          UpdateDisplay(true);
                        }));
    });
  }

  void OnSelectThumbnail(const ShopItemGroupModel& group, std::size_t) override {
    const auto& item = dynamic_cast<const ShopItemProfileCardItem&>(group.GetFirstItem());
    const ProfileCardItemId id = IdOf(item);
    // Holds this item alone, with the count on offer, and is passed for both sets of possessions.
    // The details therefore describe the goods, not what the player owns.
    const ProfileCardPossessions owned{{.ItemId = id, .Count = item.Count}};
    const ProfileCardItemService items(ProfileCardModelGenerator::Instance(), owned, owned);
    id.IsChara() ? PresentItemDetail(items.DetailCharaDTO(id))
                 : PresentItemDetail(items.DetailSkinDTO(id), FirstGrade::REACHED);
  }

 private:
  // With tabs, tab 0 is TERM and tab 1 is PERMANENT. Without them tab 0 is the sole list and means
  // PERMANENT.
  ShopSalePeriods PeriodOf(int tab) const { return hasTabs_ && tab == 0 ? TERM : PERMANENT; }
  ShopType TargetShopType() const override {
    return category_ == ProfileCardItemCategory::CHARA ? ShopType::SKIN_COIN_CHARA : ShopType::SKIN_COIN;
  }

  Task<> Retrieve() override {
    if (chosen_) co_return;
    // The category is copied into the reader, which runs when the answer arrives, and the reader
    // needs no access to the screen.
    const auto read = [category = category_](const JsonNode& answer) {
      return SkinCoinShopGoodsList(answer, category, ProfileCardModelGenerator::Instance(), APIClock::Now());
    };
    goods_ = co_await APIRequest("/skincoinshop/goodslist", APIFlags::PLAIN_ANSWER)
                 .With("category", ToLower(EnumName(category_)))
                 .SendAsync(read);
    // Tabs appear only if something for a limited term can be bought right now. The choice then
    // holds until the next fetch, so PeriodOf stays steady even when a term runs out meanwhile.
    hasTabs_ = !goods_->GetBuyableList(APIClock::Now(), TERM).empty();
  }

  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override {
    return {std::make_shared<NavigationBarRightItemSkinCoin>()};
  }

  Tabs TabsOfShop() const override { return hasTabs_ ? Tabs{"ReverseCoinShopTab", 2} : Tabs(); }
  bool IsTabNew(int tab) const override {
    const ShopSalePeriods period = PeriodOf(tab);
    // Asks with the latest time of the whole period, where IsItemNew asks with the item's own.
    // Reached only when there are tabs, so goods_ is filled.
    return ShopStatusCache::IsNewSkinCoinShop(category_, period, goods_->GetGoodsList(period).LatestTime);
  }
  void SaveReadTime() override {
    // Some combinations may have no mark, hence the test before saving.
    for (const ShopSalePeriods period : read_)
      if (const auto mark = ShopStatusCache::SkinCoinShop(category_, period)) mark->Save(APIClock::Now());
  }

  bool HasHeader() const override { return !chosen_; }
  void AddButtons(BoxHeader& header) override { AddFilterButton(header, filters_); }
  bool IsDisplayRemainCount() const override { return false; }

  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    // A copy, since the callback needs the item after this call, when the group it came from may
    // have been replaced.
    const ShopItem item = group.ItemList.front();
    const auto bought = [this, item](int count, const ShopBuyResultModel& result) {
      // The item is brought up to date before UpdateDisplay, which draws from it. The result may
      // carry no profile card item; then only the number bought is applied.
      item->Bought(count);
      if (!result.ProfileCardItem.empty())
        dynamic_cast<ShopItemProfileCardItem&>(*item).UpdateBuyResultCount(
            static_cast<int>(result.ProfileCardItem.front().After));
      // False keeps the scroll position, so the player stays at the item just bought.
      UpdateDisplay(false);
    };
    Flows::Start(ShopItemBuyFlow{
        .shopType = TargetShopType(), .item = item, .eventCoin = nullptr, .bought = WhileAlive(bought)});
  }

  CardListMenus menus_;
  const ProfileCardItemCategory category_;
  const std::optional<ShopItemGroupModel> chosen_;
  std::optional<SkinCoinShopGoodsList> goods_;
  bool hasTabs_ = false;
  std::set<ShopSalePeriods> read_;
  std::shared_ptr<ProfileCardShopFilterInfoList> filters_ = std::make_shared<ProfileCardShopFilterInfoList>();
};

// Shows charas_ as a grid. The grid's callbacks read charas_ whenever they run, so UpdateDisplay
// only replaces it and refreshes the cells. A short tap opens a screen for that one character,
// where it can be bought.
class SkinCharasViewController : public SkinGoodsViewController {
 public:
  explicit SkinCharasViewController(DisplayObjectContainer& container)
      : SkinGoodsViewController(container, ProfileCardItemCategory::CHARA) {}

 private:
  static constexpr float PICTURE_DELAY = 0.3f;  // seconds, for those that are only scrolled past

  // Stored per period, so each tab has its own order. That is why a change of tab has to refresh
  // the button's caption.
  SkinCoinShopCharaSort Sort() const {
    return UserPrefs::GetSkinCoinShopCharaSort(ShopDefinition::SKINSHOP, ShopType::SKIN_COIN_CHARA, Period());
  }
  void ShowSort() { header_->UpdateSortButton(ShopDefinition::GetName(Sort())); }
  Groups Sift(const Groups& goods) override { return filters_->Filter(goods, searchText_, Sort()); }
  void OnSelectTab() override { ShowSort(); }

  // Replaces the base version, so that the button works on the filters of this class.
  void AddButtons(BoxHeader& header) override {
    AddFilterButton(header, filters_);
    header.AddSortButton([this] { ChooseSort(); });
    AddNameSearch(header);
    ShowSort();
  }

  void ChooseSort() {
    header_->CloseKeyboard();
    PresentKeyMenu(
        "並び替え", ShopDefinition::SKINSHOP, Sort(),
        [](SkinCoinShopCharaSort key) { return ShopDefinition::GetName(key); },
        SelectMenuIconFactory::SkinCoinShopCharaSortParts, WhileAlive([this](SkinCoinShopCharaSort key) {
          // Saved first, because both ShowSort and the sifting in UpdateDisplay read the order
          // back from the preferences.
          UserPrefs::SaveSkinCoinShopCharaSort(key, ShopType::SKIN_COIN_CHARA, Period());
          ShowSort();
          UpdateDisplay(true);
        }));
  }

  // --- The grid

  void AddList() override {
    // Ends an earlier grid, so that adding a list twice doesn't leave two on the screen.
    EndView(grid_);
    const float top = header_->y + header_->HeightWithoutShadow();
    grid_ = SectionTableView::CreateCardBox(LayoutUtils::CalculateContentRect(top, LayoutUtils::TAB_BAR_H, false, true),
                                            30);
    grid_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(charas_.size()); };
    grid_->DelegateCellSize = [](IndexPath) { return Vector2(237, 240); };
    grid_->DelegateEmpty = [this] { return CreateShopClip(EmptyLabel()); };
    grid_->DelegateCell = [this](IndexPath path) { return CellAt(path); };
    View().AddChildAt(grid_, 0);
  }

  SectionTableView::Cell CellAt(IndexPath path) {
    auto cell = grid_->ReuseCell<ProfileCardSkinItemCharaThumbnailSwf>();
    // The tap handler is bound to the cell, not to a row, as a reused cell moves between rows.
    // OnTap finds the row at the time of the tap.
    if (!cell) cell = std::make_shared<ProfileCardSkinItemCharaThumbnailSwf>([this](auto& tapped) { OnTap(tapped); });
    // The first item stands for the group in picture, price and stock. The reference cast throws
    // for any item that is not a character.
    const auto& goods =
        dynamic_cast<const ShopItemProfileCardChara&>(charas_.at(static_cast<std::size_t>(path.Index)).GetFirstItem());
    cell->Update(goods.CharaMaster.Card->AssetId, goods.Rarity, PICTURE_DELAY);
    cell->Price(goods.Price);
    cell->UpdateColor(goods.RemainCount > 0);
    cell->SetIsNew(IsItemNew(goods));
    return cell;
  }

  void OnTap(ProfileCardSkinItemCharaThumbnailSwf& cell) {
    const IndexPath* path = grid_->GetIndexPath(cell.shared_from_this());
    // Null when the grid has no place for this cell at the moment; the tap is then dropped.
    if (!path) return;
    // A copy, because pushing a screen may remove the views, and RemoveViews clears charas_.
    const ShopItemGroupModel chara = charas_.at(static_cast<std::size_t>(path->Index));
    if (cell.IsLongTouch()) return OnSelectThumbnail(chara, 0);
    Push(std::make_shared<SkinGoodsViewController>(Container(), chara));
  }

  void UpdateDisplay(bool toTop) override {
    // An empty charas_ means the grid was just built or nothing matched, so its own position is of
    // no use and the stored one applies; try_emplace gives TOP on a first visit and leaves an
    // existing value alone. If RemoveViews stored 480, the next UpdateDisplay(false) returns to
    // 480. Otherwise the current position is read, before the cells change.
    const float before =
        charas_.empty() ? scrollPositions_.try_emplace(tab_, ScrollView::TOP).first->second : ScrollY();
    charas_ = GetDisplayShopItemGroupList();
    grid_->UpdateVisibleCells();
    grid_->SetScrollY(toTop ? ScrollView::TOP : before);
  }

  float ScrollY() const override { return grid_->ScrollY(); }
  void RemoveViews() override {
    // Stored while the grid still exists. Clearing charas_ next is what makes UpdateDisplay use
    // this value.
    if (grid_) scrollPositions_[tab_] = ScrollY();
    charas_.clear();
    EndView(grid_);
    SkinGoodsViewController::RemoveViews();
  }

  Groups charas_;
  std::shared_ptr<SectionTableView> grid_;
  // Hides the member of the same name in the base, which has another type. Code of the base still
  // uses its own, so both Sift and AddButtons are overridden here.
  std::shared_ptr<ProfileCardShopCharaFilterInfoList> filters_ = std::make_shared<ProfileCardShopCharaFilterInfoList>();
};

}  // namespace

void RegisterSkinGoods() {
  Screens::Register<SkinGoodsScreen>([](DisplayObjectContainer& container, const SkinGoodsScreen& opened) -> ScreenPtr {
    // Characters get the grid and every other category the plain list. The screen for one chosen
    // character isn't opened through this entry.
    if (opened.category == ProfileCardItemCategory::CHARA) return std::make_shared<SkinCharasViewController>(container);
    return std::make_shared<SkinGoodsViewController>(container, opened.category);
  });
}

}  // namespace game

/*
 * Builds a shop screen from top to bottom: Enter loads the artwork, waits for the shop's Retrieve,
 * then adds tabs, header, group heading and list, each placed below what already stands.
 * UpdateDisplay asks the shop for its groups and keeps them in shown_, and the callbacks of the
 * rows look up their row number there. AddList makes a list without giving it a row count, so it
 * is followed by UpdateDisplay. The free functions at the end also serve screens with other rows.
 */
#include "game/screens/shop/goods_screen.h"

#include "engine/base/number_text.h"
#include "engine/display/stage.h"
#include "game/base/view/layout_utils.h"
#include "game/screens/shop/goods_cells.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/api_clock.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace LayoutUtils;

// What the goods of a group have in common.
class ShopGroupHeaderView : public AppDisplayObjectContainer {
 public:
  // In units of the design; AddList multiplies it by the heading's scale to find where the list
  // begins.
  static constexpr float PSD_HEIGHT = 150;

  ShopGroupHeaderView() : AppDisplayObjectContainer(CreateShopClip("GroupItemsHeader")) {
    entries_ = AddNumber("entries_mc");
    remain_ = AddNumber("remain_mc");
  }

  void Update(const ShopItemGroupModel& group) {
    const auto [words, amount] = TextUtils::Split(group.GroupName);
    TextUtils::SetTextAndWidthWithAutoSize(*AsTextField(Asset(), "name_txt"), words, 900, {30, 44, amount, "…"});
    // The first entry can speak for the group because MarkBought lowers the count of every entry
    // alike. A negative count hides the label, and the clamp below keeps a minus sign out of the
    // number: -1 is hidden and set as 0.
    const int remain = group.GetFirstItem().RemainCount;
    entries_->SetString(NumberText(group.ItemList.size()));
    AsMovieClip(Asset(), "remain_mc")->visible = remain >= 0;
    remain_->SetString(NumberText(std::max(remain, 0)));
  }

 private:
  std::shared_ptr<BitmapFontDisplay> AddNumber(std::string_view place) {
    const auto number = ChromeParts::Number(NumberStyle::YELLOW100, 40, BitmapFontDisplay::Align::RIGHT);
    return AddDestroyableItem(ChromeParts::Place(*AsMovieClip(Asset(), place), number, 170, 8));
  }

  std::shared_ptr<BitmapFontDisplay> entries_, remain_;
};

AbstractShopViewController::AbstractShopViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                       std::string title, std::optional<ShopItemGroupModel> group,
                                                       ScreenLook look)
    : RebuiltViewController(container, content, std::move(title), std::move(look)), group_(std::move(group)) {}

// Static, because it is the default argument of the constructor and runs before there is an
// object.
ScreenLook AbstractShopViewController::ShopLook() {
  return {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SHOP,
          .PreferredNavigationBarShadowHidden = true,
          .ProfileHeaderHidden = false};
}

void AbstractShopViewController::Disappear(bool animated) {
  if (NavigationBar* bar = GetNavigationBar()) bar->SetRightItems();
  RebuiltViewController::Disappear(animated);
}

void AbstractShopViewController::Destroy() {
  // The time is saved before the base class takes the screen down, and a repeated Destroy does not
  // save it again.
  if (!IsDestroyed()) SaveReadTime();
  RebuiltViewController::Destroy();
}

Task<> AbstractShopViewController::Enter() {
  co_await LoadSwfBundles(LinkageSWF::SHOP, LinkageSWF::CARD_BOX, LinkageSWF::EVO_ITEM_BOX);
  // The hooks called further down may read what Retrieve fetched, such as the sort order shown on
  // a header button, so it has to finish first.
  co_await Retrieve();
  if (NavigationBar* bar = GetNavigationBar()) bar->SetRightItems(CreateRightItems());
  if (TabsOfShop().symbol) AddTabs();
  if (HasHeader()) AddHeader();
  // The shop hears of the tab before AddList and UpdateDisplay ask it for anything that depends on
  // the tab.
  if (tabs_) OnSelectTab();
  AddList();
  UpdateDisplay(false);
  // Unlocked before Teach is awaited, so that the lock is not held for as long as the lesson
  // takes.
  ApplicationLock::Unlock();
  co_await Teach();
}

Rectangle AbstractShopViewController::FirstRowRect() const {
  // Needs a list that already has at least one row.
  return list_->ScrollView()->CellAtIndex(0)->GetBounds(list_->stage());
}

// --- The views

// Below whatever stands there.
float AbstractShopViewController::TopOfList() const {
  // The lowest view wins, so the order of creation matters: tabs are placed while neither exists,
  // the header while only tabs may. The 1 taken off in the last case makes a header overlap the
  // bar; AddTabs adds it back.
  if (header_) return header_->y + header_->HeightWithoutShadow();
  if (tabs_) return tabs_->y + tabs_->TabHeight();
  return SAFE_AREA_TOP_HEIGHT + (Look.ProfileHeaderHidden ? NAV_BAR_H : PROFILE_HEADER_NAV_BAR_H) - 1;
}

void AbstractShopViewController::AddTabs() {
  const Tabs tabs = TabsOfShop();
  const float top = TopOfList() + 1;
  // tab_ outlives RemoveViews, so tabs that are built again open on the tab chosen before.
  tabs_ = View().AddChild(std::make_shared<TabView>(CreateShopClip(tabs.symbol), tab_, tabs.count,
                                                    [this](TabView&, int tab) { SelectTab(tab); }));
  tabs_->Layout(SCALE_X_EXCLUDE_TAB_NAV_BAR, top, 12);
  for (int tab = 0; tab < tabs.count; ++tab) tabs_->UpdateNewAt(tab, IsTabNew(tab));
  tabs_->SetNewIconY(2);
}

void AbstractShopViewController::SelectTab(int tab) {
  if (tab == tab_) return;
  // Must come before tab_ changes, or the position would be filed under the new tab.
  scrollPositions_[tab_] = ScrollY();
  tab_ = tab;
  tabs_->Update(tab);
  OnSelectTab();
  AddList();
  UpdateDisplay(false);
}

void AbstractShopViewController::AddHeader() {
  const float top = TopOfList();
  header_ = View().AddChild(std::make_shared<BoxHeader>());
  header_->y = top;
  AddButtons(*header_);
}

void AbstractShopViewController::AddNameSearch(BoxHeader& header) {
  game::AddNameSearch(
      header, searchText_, [this] { UpdateDisplay(true); },
      [this] {
        // The list's area starts at the header's lower edge, so a change of height needs a new
        // list, while a new text only needs other rows.
        AddList();
        UpdateDisplay(false);
      });
}

void AbstractShopViewController::AddList() {
  EndView(list_);
  EndView(groupHeader_);
  float top = TopOfList();
  if (group_) {
    groupHeader_ = View().AddChild(std::make_shared<ShopGroupHeaderView>());
    const float scale = groupHeader_->ToContentScale();
    // Centres the scaled heading: a stage 640 wide and a heading of 600 would give 20.
    groupHeader_->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
    groupHeader_->y = top + 5;
    groupHeader_->Update(*group_);
    top = groupHeader_->y + scale * ShopGroupHeaderView::PSD_HEIGHT;
  }
  // In the list of one group the heading already shows the common count, so the rows leave it out.
  const bool showsRemainCount = !group_ && IsDisplayRemainCount();
  // Each callback hands over a copy of the group, because the shop may call UpdateDisplay while
  // handling the tap, and that replaces shown_.
  const GoodsCellActions actions{
      .buy = [this](int row) { SelectShopItemCell(ShopItemGroupModel(shown_.at(static_cast<std::size_t>(row)))); },
      .detail = [this](int row) { SelectContentDetail(ShopItemGroupModel(shown_.at(static_cast<std::size_t>(row)))); },
      .thumbnail =
          [this](int row, int thumbnail) {
            OnSelectThumbnail(ShopItemGroupModel(shown_.at(static_cast<std::size_t>(row))),
                              static_cast<std::size_t>(thumbnail));
          }};
  const auto create = [this, actions] {
    return std::make_shared<ShopItemGroupCell>(TargetShopType(), EventCoinId(), actions);
  };
  const auto update = [this, showsRemainCount](ShopItemGroupCell& cell) {
    const ShopItemGroupModel& group = shown_.at(static_cast<std::size_t>(cell.Index));
    cell.Update(group, {.showsRemainCount = showsRemainCount,
                        .isBuyable = group.GetFirstItem().Buyable(APIClock::Now(), IsDisplayRemainCount()),
                        .isNew = IsItemNew(group.GetFirstItem())});
  };
  // Uses the same showsRemainCount as the update above, so that a row's height fits what it shows.
  const auto height = [this, showsRemainCount](int row) {
    return list_->ResizedScale() *
           ShopItemGroupCell::Height(shown_.at(static_cast<std::size_t>(row)), showsRemainCount);
  };
  list_ = std::make_shared<ListView<ShopItemGroupCell>>(CreateShopClip(EmptyLabel()), create, update, nullptr, height);
  // Index 0 puts the list behind tabs and header, although it is added after them.
  View().AddChildAt(list_, 0);
  list_->SetMaskEnabled(true);
  list_->UpdateTableRect(CalculateContentRect(top, TAB_BAR_H, false, true), 0, 30, 30);
}

void AbstractShopViewController::UpdateDisplay(bool toTop) {
  if (!list_) return;
  // With no rows shown yet, the saved position of the tab counts, or the top if none was saved.
  // After RemoveViews has stored 120 and emptied shown_, the rebuilt list returns to 120 instead
  // of the new list's own position.
  const float before =
      shown_.empty() ? scrollPositions_.try_emplace(tab_, ScrollView::TOP).first->second : list_->ScrollY();
  shown_ = GetDisplayShopItemGroupList();
  list_->UpdateCellCount(static_cast<int>(shown_.size()));
  list_->SetScrollY(toTop ? ScrollView::TOP : before);
  if (groupHeader_) groupHeader_->Update(*group_);
}

void AbstractShopViewController::RemoveViews() {
  // Read while the list still exists; clearing shown_ is what makes the next UpdateDisplay use
  // this value.
  if (list_) scrollPositions_[tab_] = list_->ScrollY();
  shown_.clear();
  EndView(list_);
  EndView(groupHeader_);
  EndView(header_);
  EndView(tabs_);
}

void AbstractShopViewController::OnSelectThumbnail(const ShopItemGroupModel& group, std::size_t thumbnail) {
  // A set is a single entry, so its thumbnails count through its contents; otherwise they count
  // through the group. Thumbnail 2 is the third piece of the set or the third entry of the group.
  const auto* set = dynamic_cast<const ShopItemSetModel*>(group.ItemList.front().get());
  ShowGoodsDetail(*this, *(set ? set->ContentsList : group.ItemList).at(thumbnail));
}

// --- What shops have in common

void AddNameSearch(BoxHeader& header, std::string& text, std::function<void()> changed,
                   std::function<void()> heightChanged) {
  // Holds text by reference, so the string must outlive the header. The exchange stores the new
  // text and returns the old one, so entering "ab" twice calls changed once; no text counts as an
  // empty one.
  const auto search = [&text, changed = std::move(changed)](const std::optional<std::string>& entered) {
    const std::string now = entered.value_or("");
    if (std::exchange(text, now) != now) changed();
  };
  header.AddSearchButton(search, [&header, heightChanged = std::move(heightChanged)](bool isOpen) {
    header.UpdateNameSearchButton(isOpen);
    heightChanged();
  });
  if (!text.empty()) header.SetSearchText(text);
}

void ShowGoodsDetail(AppViewController& from, const AbstractShopItemModel& item) {
  // The first matching kind decides, and goods of any other kind open nothing.
  if (const auto* goods = dynamic_cast<const IShopItemCard*>(&item))
    CardDetailFactory::PresentOther(goods->Card->Clone(), std::nullopt, nullptr);
  else if (const auto* tag = dynamic_cast<const ShopItemPlayerTagModel*>(&item))
    Flows::Start(TagDetailFlow{tag->Tag.Id});
  else if (const auto* box = dynamic_cast<const ShopItemProfileCardBoxModel*>(&item))
    PresentModalWebViewController(from, {.url = box->ProfileCardBox.DescURL});
}

void AbstractShopViewController::MarkBought(AbstractShopItemModel& item, int count) {
  // In a group the item itself is not looked at, so it must be one of the entries to be counted.
  // Buying 2 from a group of three calls Bought(2) on all three.
  if (!group_) return item.Bought(count);
  for (const ShopItem& entry : group_->ItemList) entry->Bought(count);
}

}  // namespace game

// The sale of surplus parts: a screen to choose them, and one that shows the choice once more and sells it.
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/text/html_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/screens/profile_cards/parts_grid.h"
#include "game/screens/profile_cards/surplus.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/profile_card_master.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/canvas_header_parts.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/profile_cards/item_details.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

constexpr const char *SALE_SHEET = "Safe/Sheet/", *SELLING = "売却";

// Both steps of the sale in one class, told apart by isConfirming_. The choosing step makes the
// surplus and hands the same object to the confirming step that it pushes, so a part unpicked
// there is unpicked here too. Enter loads the surplus, builds the parts once and calls Show, which
// after that redraws the screen on every change.
class ProfileCardSaleScreen : public AppViewController {
 public:
  // Without a surplus the player chooses; with one he is asked whether that is to go.
  ProfileCardSaleScreen(DisplayObjectContainer& container, std::shared_ptr<ProfileCardSurplus> chosen)
      : AppViewController(container, Content::PROFILE_CARD_SALE_ITEM, "スキンパーツ売却",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD,
                           .PreferredNavigationBarShadowHidden = !chosen}),
        isConfirming_(chosen != nullptr),
        surplus_(chosen ? std::move(chosen) : std::make_shared<ProfileCardSurplus>()) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemSkinCoin>()});
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    GetNavigationBar()->SetRightItems();
    // Saved on leaving and not on entering: the cells ask the same cache what is new whenever they
    // are drawn, so an earlier save would take the marks away while the list is still in view.
    ProfileCache::SkinCoinShopCategory("SALE").Save(APIClock::Now());
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    co_await surplus_->Load();
    view_ = co_await LoadTemplate("canvas/profile_card_item_sale", "ProfileCardItemSale");
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_9());
    // This is the list of the confirming step, taken once. In the choosing step Show replaces it
    // at once with what passes the filter.
    items_ = surplus_->Picked();
    // Must come before Show, which uses the grid and, while choosing, the two header buttons.
    AddParts();
    Show(true);
  }

  SceneObject& At(const std::string& node) const { return NodeAt(*view_, SALE_SHEET + node); }
  CanvasText& TextAt(const std::string& node) const { return NodeAt<CanvasText>(*view_, SALE_SHEET + node); }

  void AddParts() {
    const auto onTap = [this](const std::string& button, std::function<void()> action) {
      NodeAt<Button>(*view_, SALE_SHEET + button).onClick = std::move(action);
    };
    At("Header").SetActive(!isConfirming_);
    At("Footer/Select").SetActive(!isConfirming_);
    At("Footer/Confirm").SetActive(isConfirming_);
    TextAt("Notice/Text").text =
        isConfirming_ ? "以下のスキンパーツを売却します" : "売却するスキンパーツを選択してください";
    // The confirming step has no header, so sort_ and filter_ stay unset there; Show touches them
    // under the same condition.
    if (!isConfirming_) {
      sort_ = &AddHeaderButton(At("Header/Sort"), "SortHeaderButton", "", [this] { ChooseSort(); });
      filter_ = &AddHeaderButton(At("Header/Filter"), "FilterHeaderButton", "絞込み",
                                 [this] { menus_.OpenFilter(surplus_->Filter, WhileAlive([this] { Show(true); })); });
    }
    onTap("Footer/Select/ClearButton", [this] { PickOnly({}); });
    // "All" means what is listed at the moment of the tap, after the filter, and not the whole
    // surplus.
    onTap("Footer/Select/AllButton", [this] { PickOnly(items_); });
    onTap("Footer/Select/ConfirmButton", [this] {
      // The surplus is passed on, not a copy of the picks; that it is not null is what makes the
      // new screen the confirming one.
      if (IsAnyPicked()) Push(std::make_shared<ProfileCardSaleScreen>(Container(), surplus_));
    });
    onTap("Footer/Confirm/SellButton", [this] {
      // A sale that fails leaves the screen open, and another tap starts Sell from its beginning
      // with a fresh load.
      if (IsAnyPicked()) Run(Sell(), OnFailure::STAY);
    });

    grid_ = &At("SectionTableView").AddComponent<ProfileCardGrid>();
    // The callbacks read items_ when they are called, so replacing the list needs no new set-up,
    // only an update of the visible cells.
    grid_->SetUp(NodeAt(*view_, "Templates"),
                 {[this] { return static_cast<int>(items_.size()); }, [this](IndexPath path) { return CellAt(path); },
                  [this](ProfileEditThumbnail& cell) { OnTap(cell); }});
  }

  ITableViewContent* CellAt(IndexPath path) {
    const ProfileCardExtraItemDTO& item = items_.at(static_cast<std::size_t>(path.Index));
    const bool isPicked = surplus_->IsPicked(item.ExtraItem.ItemId);
    const bool isNew = ProfileCache::SkinCoinShopCategory("SALE").IsNew(item.LatestGetTime);
    // Generic because the two thumbnails are different types; it does what they have in common and
    // returns the cell as the table wants it.
    const auto finish = [&](auto& cell) {
      cell.SetIsChecked(isPicked);
      // The mark for new parts is a help in choosing: a picked part loses it, and the confirming
      // step shows none.
      cell.CheckNewExtra(!isConfirming_ && !isPicked && isNew);
      return &cell;
    };
    if (item.ExtraItem.ItemId.IsChara()) {
      auto& cell = grid_->CellAt<ProfileCardCharaThumbnail>(path);
      cell.UpdateNumView(item.CharaAssetId, item.Rarity, item.ExtraItem.ExtraCount);
      return finish(cell);
    }
    auto& cell = grid_->CellAt<ProfileCardSkinThumbnail>(path);
    // The count comes before the rarity here, the other way round than for a character above.
    cell.UpdateNumView(item.Asset, item.ExtraItem.ExtraCount, item.Rarity);
    return finish(cell);
  }

  // What was picked for the sale stays listed when the player thinks better of it.
  void Show(bool fromTop) {
    // Only the choosing step lists anew. The confirming step keeps its items_, of which Sell
    // removes what is gone.
    if (!isConfirming_) {
      items_ = surplus_->Shown();
      sort_->UpdateLabel(std::string(ProfileCardDefinition::GetName(surplus_->Sort)) + "順");
      filter_->UpdateStatus(surplus_->Filter->IsExistCheckedFilter());
    }
    // The two empty notes exclude each other. With parts in the surplus but none past the filter,
    // NoneOwned is off and NoneShown is on; with no surplus at all it is the reverse. The
    // confirming step never shows NoneShown.
    At("NoneOwned").SetActive(surplus_->IsEmpty());
    if (SceneObject* none = view_->Find(std::string(SALE_SHEET) + "NoneShown"))
      none->SetActive(!isConfirming_ && items_.empty() && !surplus_->IsEmpty());
    At("Notice").SetActive(!items_.empty());
    for (const char* button : {"ClearButton", "AllButton", "ConfirmButton"})
      NodeAt<Button>(*view_, std::string(SALE_SHEET) + "Footer/Select/" + button).interactable = !items_.empty();
    // The cells are brought up to date before scrolling. A new sort or filter goes back to the
    // top, while a tap on a cell keeps the place where the player was.
    grid_->Table().UpdateVisibleCells();
    if (fromTop) grid_->Table().ScrollToTop();
    TextAt("Footer/NumberPlate/Number").text = NumberText(surplus_->Pieces());
    TextAt("Footer/CoinsPlate/Coins").text = NumberText(surplus_->Coins());
  }

  void OnTap(ProfileEditThumbnail& cell) {
    const ProfileCardItemId id = items_.at(static_cast<std::size_t>(cell.IndexPath.Index)).ExtraItem.ItemId;
    // A long touch ends in a tap as well, so it is sorted out first; otherwise looking at the
    // details would also change the pick.
    if (cell.UIButton().IsLongTouch()) return ShowDetail(id);
    surplus_->Pick(id, !surplus_->IsPicked(id));
    Show(false);
  }

  void ShowDetail(const ProfileCardItemId& id) const {
    const ProfileCardItemService items = surplus_->Details();
    id.IsChara() ? PresentItemDetail(items.DetailCharaDTO(id))
                 : PresentItemDetail(items.DetailSkinDTO(id), FirstGrade::FIRST);
  }

  void PickOnly(const ProfileCardSurplus::Items& items) {
    surplus_->PickOnly(items);
    Show(false);
  }

  // Tells the player when nothing is picked, so callers need only stop. Sell asks it a second
  // time, because loading can leave nothing of the picks.
  bool IsAnyPicked() const {
    if (surplus_->Pieces() > 0) return true;
    Alert::Create(SELLING, "売却するスキンパーツを選択してください。");
    return false;
  }

  void ChooseSort() {
    PresentKeyMenu(
        "並び替え", ProfileCardDefinition::AllExtraItemSorts, surplus_->Sort,
        [](ProfileCardExtraItemSortType sort) { return ProfileCardDefinition::GetName(sort); },
        SelectMenuIconFactory::ProfileCardExtraItemSortParts, WhileAlive([this](ProfileCardExtraItemSortType sort) {
          // The sort lives in the surplus, from which Show takes both the list and the label of
          // the button.
          surplus_->Sort = sort;
          Show(true);
        }));
  }

  // After a sale that failed the server says first what is still there.
  Task<> Sell() {
    // The locks cover just the two requests; the question between them needs the player's tap.
    co_await UnderLock(surplus_->Load());
    // Show does not list anew in this step, so parts that the reloaded surplus lacks have to be
    // removed by hand.
    std::erase_if(items_, [this](const auto& item) { return !surplus_->Has(item.ExtraItem.ItemId); });
    Show(false);
    if (!IsAnyPicked()) co_return;
    if (const int answer =
            co_await Alert::Create("売却確認", "売却してもよろしいですか？", SELLING, "やめる").WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    // Noted before the sale, since afterwards the surplus no longer counts the sold pieces. The
    // coins are the result of the sale itself.
    const std::int64_t pieces = surplus_->Pieces();
    const std::int64_t coins = co_await UnderLock(surplus_->Sell());
    std::erase_if(items_, [this](const auto& item) { return !surplus_->Has(item.ExtraItem.ItemId); });
    Show(false);
    // With 3 pieces and 150 coins, {1} becomes 3 and {2} becomes 150; {0} and {2} are coloured by
    // markup.
    const std::string message = Format("{0}を{1}個、合計{2}スキンポイントで売却しました。",
                                       {HtmlUtils::FormatHtmlColor_Canvas("スキンパーツ", "b8006a"), NumberText(pieces),
                                        HtmlUtils::FormatHtmlColor_Canvas(NumberText(coins), "965000")});
    co_await Alert::Create("売却完了", message).WaitUntilSelected();
    // Leaves only after the message is answered, which brings back the choosing step below.
    Pop();
  }

  bool isConfirming_;
  // Never null: the constructor makes one when none is given.
  std::shared_ptr<ProfileCardSurplus> surplus_;
  ProfileCardSurplus::Items items_;  // listed
  CardListMenus menus_;
  ObjectRef view_;
  Handle<ProfileCardGrid> grid_;
  Handle<SortHeaderButton> sort_, filter_;
};

}  // namespace

// No surplus given means the choosing step.
ScreenPtr MakeItemSale(DisplayObjectContainer& container) {
  return std::make_shared<ProfileCardSaleScreen>(container, nullptr);
}

}  // namespace game

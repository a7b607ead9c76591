// The player's evolution items, which he can sell here.
#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/screens/growth/growth.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/paying.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/item_sort_menu.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/texts/cell_texts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Item = std::shared_ptr<EvoItemModel>;

// What the sale left of one item: its id, and its count before and after.
struct EvolutionItemResult {
  std::string Id;
  ImmutableBeforeAfterModel<int> Count;
};

struct EvoItemSaleResultModel {
  ImmutableBeforeAfterModel<std::int64_t> Gold;
  std::vector<EvolutionItemResult> ResultItems;

  // Reads the gold before and after, and one entry for each item under "evoitem". With no entries
  // there, ResultItems stays empty and the sale callback merges nothing into the list.
  explicit EvoItemSaleResultModel(const JsonNode& node)
      : Gold(ImmutableBeforeAfterModel<std::int64_t>::Read(node, "gold")) {
    for (const JsonNode& item : node["evoitem"].Items())
      ResultItems.push_back(
          {std::string(item["evoitem_id"].Value()), ImmutableBeforeAfterModel<int>::Read(item, "count")});
  }
};

class EvolutionItemCell : public AbstractCell {
 public:
  // The callback goes to the base class as its positive callback, and the sale button calls
  // SelectPositive(). The cell itself thus knows nothing of selling, and the screen finds the item
  // by the cell's index.
  explicit EvolutionItemCell(PositiveCallback saleCallback = nullptr) : AbstractCell(std::move(saleCallback)) {
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::EVO_ITEM_BOX, "EvolutionItemCell"));
    base_ = AsMovieClip(Asset(), "base_mc");
    // Without this the clip could play on through its frames. Update() picks the one that fits the
    // item's type.
    base_->Stop();
    thumbnail_ =
        ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<EvolutionItemThumbnailSwf>(false)), 45, 10);
    name_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<CellNameText>(400, 36)), 308, 31);
    rarity_ = ChromeParts::Place(*Asset(), std::make_shared<RarityStarViewSwf>(RarityStarStyle::PLAIN), 0, 35);
    count_ =
        AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, BitmapFontDisplay::Align::RIGHT, 40, 680, 98));
    price_ =
        AddDestroyableItem(AddNumber(*Asset(), NumberStyle::GOLD100, BitmapFontDisplay::Align::RIGHT, 40, 680, 146));
    sale_ = AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "sale_btn"), [this] { SelectPositive(); }));
  }

  void Update(const EvoItemModel& item) {
    using enum EvolutionItemType;
    // The frame is the background for the type: 3 for GENERAL, 2 for OTHER, 1 for the rest.
    base_->gotoAndStop(item.Type == GENERAL ? 3 : item.Type == OTHER ? 2 : 1);
    rarity_->Update(item.Rarity);
    // Sets the stars against the right edge with a margin of 38. It has to follow Update(), since
    // the width is that of the stars now shown: with a base of 700 and stars of 120, x is 700 -
    // 120 - 38 = 542.
    rarity_->x = base_->width() - rarity_->width() - 38;
    name_->SetText(item.Name);
    count_->SetString(NumberText(item.Count));
    price_->SetString(NumberText(item.SalePrice));
    sale_->SetEnabled(item.Count > 0);
    thumbnail_->Update(item, false);
    // The icon is made anew at each update, so the last one must go first, or a cell that is used
    // again would pile up icons.
    if (type_) type_->RemoveFromParent();
    type_ = ChromeParts::Place(*Asset(), IconFactory::EvoItem(item.Type, 45), 252, 25);
  }

  // Measured from the base clip alone, so that texts or icons reaching beyond it don't change the
  // size of a row. A base 700 wide at a scaleX of 0.5 gives 350.
  Rectangle GetRect() const override { return {0, 0, base_->width() * scaleX, base_->height() * scaleY}; }

 private:
  std::shared_ptr<MovieClip> base_, type_;
  std::shared_ptr<EvolutionItemThumbnailSwf> thumbnail_;
  std::shared_ptr<CellNameText> name_;
  std::shared_ptr<RarityStarViewSwf> rarity_;
  std::shared_ptr<BitmapFontDisplay> count_, price_;
  std::shared_ptr<UIButtonSwf> sale_;
};

// Stands outside the screen and holds the item by value, so a sale under way needs nothing of the
// screen. Only `done` reaches back to it, and the caller guards that with WhileAlive.
Task<> SellItem(Item item, int count, std::function<void(const EvoItemSaleResultModel&)> done) {
  const EvoItemSaleResultModel result =
      co_await UnderLock(SendPaying<EvoItemSaleResultModel>(Endpoints::EvolutionItemBoxSaleAPI(item->Id, count)));
  co_await SettlePossessions();  // it may be the answer to an earlier attempt
  done(result);
}

class EvolutionBoxViewController : public RebuiltViewController {
 public:
  explicit EvolutionBoxViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, Content::EVOLUTION_BOX, "進化アイテム",
                              {.PreferredNavigationBarShadowHidden = true}) {}

 private:
  // The bundle is loaded first because AddViews() makes clips from it. The filters are built from
  // the loaded items, and UpdateList() needs items, filters, sort and views together, so it comes
  // last.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::EVO_ITEM_BOX);
    // The clock is asked inside the reader, so the model gets the time at which the answer is
    // read, not the time at which it was asked for.
    const auto read = [](const JsonNode& data) { return std::make_shared<EvoItemListModel>(data, APIClock::Now()); };
    items_ = co_await Endpoints::EvolutionItemBoxListAPI().SendAsync(read);
    filters_ = std::make_shared<EvoItemFilterInfoList>(items_);
    sort_ = EvoItemSortHelper::GetSortCache();
    AddViews();
    UpdateList(true);
  }

  void AddViews() {
    // Takes away what an earlier Enter() has built, since a failed sale enters the screen anew.
    RemoveViews();
    header_ = View().AddChild(std::make_shared<BoxHeader>());
    header_->ToContentScale();
    // One unit higher than the bar's lower edge, so that no gap shows between the two.
    header_->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H - 1;
    header_->AddFilterButton([this] { OpenFilter(); });
    header_->AddSortButton([this] { OpenSort(); });

    const auto create = [this] {
      return std::make_shared<EvolutionItemCell>([this](AbstractCell& cell) { AskHowMany(ItemAt(cell)); });
    };
    const auto update = [this](EvolutionItemCell& cell) { cell.Update(*ItemAt(cell)); };
    list_ = std::make_shared<ListView<EvolutionItemCell>>(
        LinkageSWF::CreateMovieClip(LinkageSWF::EVO_ITEM_BOX, "EmptyItemText"), create, update);
    // Put at the very back, so that the header and its shadow lie over the rows. The list's area
    // therefore starts at the header's height without the shadow.
    View().AddChildAt(list_, 0);
    list_->UpdateTableRect(LayoutUtils::CalculateContentRect(header_->y + header_->HeightWithoutShadow(),
                                                             LayoutUtils::TAB_BAR_H, false, true),
                           16, 30, 30, 0);
  }

  void RemoveViews() override {
    menus_.Close();
    EndView(header_);
    EndView(list_);
  }

  // The index counts within the filtered and sorted items, so it fits only as long as UpdateList()
  // has told the list the current count. An index beyond the end throws.
  const Item& ItemAt(const AbstractCell& cell) const {
    return items_->Items().at(static_cast<std::size_t>(cell.Index));
  }

  // Rebuilds what is shown from the full list: old filter and sort off, items narrowed by the
  // current time, then the chosen sort and filter. The cell count is taken only after that,
  // because ItemAt() reads the same result. Before the list exists there is nothing to do.
  void UpdateList(bool scrollToTop) {
    if (!list_) return;
    items_->ResetFilterAndSort();
    items_->FilterItemsInSession(APIClock::Now());
    items_->SetSort(sort_);
    items_->SetFilter([this](const EvoItemListModel::List& all) { return filters_->Filter(all); });
    list_->UpdateCellCount(static_cast<int>(items_->Items().size()));
    if (scrollToTop) list_->ScrollToTop();
    header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
    header_->UpdateSortButton(EvoItemSortHelper::GetSortLabel(sort_));
  }

  void OpenFilter() {
    // Time has passed since the screen was entered, so the type choices are brought up to now
    // before the menu shows them.
    filters_->UpdateTypeFilterInfoInSession(APIClock::Now());
    menus_.OpenFilter(filters_, [this] { UpdateList(true); });
  }

  void OpenSort() {
    EvoItemSortViewController::Open(sort_, WhileAlive([this](EvolutionItemSort chosen) {
                                      sort_ = chosen;
                                      UpdateList(true);
                                    }));
  }

  // --- The sale

  void AskHowMany(const Item& item) {
    AlertsFactory::CreateSaleEvoItemInput(item->Name, item->SalePrice,
                                          WhileAlive([this, item](const InputAlert& alert, int) {
                                            // A confirmed 0 is treated like a refusal: nothing is
                                            // sent and no alert follows.
                                            if (alert.IsSelectPositive() && alert.Count() > 0)
                                              Sell(item, alert.Count());
                                          }));
  }

  void Sell(const Item& item, int count) {
    // Holding 5, he can sell 5, but 6 ends here with an alert and no request.
    if (count > item->Count) {
      AlertsFactory::CreateInvalidInputEvoItem();
      return;
    }
    // Takes the counts from the answer instead of subtracting by itself: of 5 held and 3 sold, the
    // answer's After of 2 is what is stored. The list keeps its scroll position, and the gold
    // shown comes from the answer as well.
    const auto sold = [this, item, count](const EvoItemSaleResultModel& result) {
      for (const EvolutionItemResult& left : result.ResultItems) items_->MergeSaleResult(left.Id, left.Count.After);
      UpdateList(false);
      AlertsFactory::CreateSaleEvolutionItemResult(item->Name, count, result.Gold.Before, result.Gold.After);
    };
    // Both callbacks fall silent once the screen is gone, while the sale itself goes on. After an
    // error the list is loaded again only if the screen is in view.
    CardParting::Send(SellItem(item, count, WhileAlive(sold)), WhileAlive([this](const APIError&) {
                        if (IsAppeared()) EnterAnew(OnFailure::POP);  // the server may have sold it all the same
                      }));
  }

  std::shared_ptr<EvoItemListModel> items_;
  std::shared_ptr<EvoItemFilterInfoList> filters_;
  // Holds only until Enter() replaces it with the remembered sort.
  EvolutionItemSort sort_ = EvolutionItemSort::RARITY;
  std::shared_ptr<BoxHeader> header_;
  std::shared_ptr<ListView<EvolutionItemCell>> list_;
  CardListMenus menus_;
};

}  // namespace

void RegisterEvolutionItemScreens() {
  Screens::Register(Content::EVOLUTION_BOX, Screens::Maker<EvolutionBoxViewController>);
}

}  // namespace game

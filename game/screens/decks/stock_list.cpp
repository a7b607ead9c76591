// The warehouse, in a modal of its own: one tab for decks and sets of decks, one for deck codes.
#include "game/definitions/app/screens/decks.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/stock_flows.h"
#include "game/screens/decks/stock_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/deck_requests.h"
#include "game/ui/cards/card_box_screens.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// ShowTab fetches the list of one tab, builds the table anew and sorts it; Sort ends in
// UpdateDisplay, which brings header and cells in line with `list_`. Taps on a cell go through
// Act, so that a failure which leaves the server's state unclear brings a fresh list. Changes and
// removals that succeed are shown from the list in hand, without another request. The sort order
// is kept in UserPrefs for each tab, and the scroll position here.
class StockDeckListViewController : public RebuiltViewController {
 public:
  StockDeckListViewController(DisplayObjectContainer& container, StockDeckLoadContext context, StockDeckChosen dismiss)
      : RebuiltViewController(container, game::Content::STOCK_DECK_LIST, "デッキ倉庫", StockFlows::Look()),
        context_(std::move(context)),
        dismiss_(std::move(dismiss)) {}

 private:
  using Tap = StockDeckCell::Tap;

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::STOCKDECK, LinkageSWF::CARD_BOX, LinkageSWF::DECK,
                            LinkageSWF::COMMON_SELECT_MENU);
    co_await ShowTab(type_);
  }

  // When its list cannot be had, the tab that was shown stays.
  Task<> ShowTab(StockType type) {
    Task<StockDeckListModel> asking = UnderLock(StockDeckRepository::GetList(type));
    try {
      list_ = co_await asking;
    } catch (const APIErrorException&) {
      // The tab bar may already mark the tapped tab, so it is set back to `type_`, which still
      // names the tab whose list is on show. On the first load there are no tabs yet.
      if (tabs_) tabs_->Update(static_cast<int>(type_));
      throw;
    }
    // This changes after the list has arrived, so that `type_` and `list_` belong together. The
    // table, the sorting and the scroll position below all go by it.
    type_ = type;
    if (!tabs_) AddTabs();
    AddTable();
    Sort();
  }

  // --- The views

  void AddTabs() {
    const auto selected = [this](int index) { Run(ShowTab(static_cast<StockType>(index)), OnFailure::STAY); };
    header_ = View().AddChild(std::make_shared<StockDeckListHeader>([this] { PresentSortMenu(); }));
    tabs_ = CardLists::AddTabs(View(), CreateStockClip("StockDeckTab"), static_cast<int>(type_),
                               StockFlows::ContentRect().y, selected);
    // The header is centred by its scaled width and then hung below the tabs, so the tabs have to
    // exist first.
    header_->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * header_->scaleX) / 2;
    header_->y = tabs_->y + tabs_->TabHeight();
  }

  void AddTable() {
    RemoveTable();
    Rectangle area = StockFlows::ContentRect();
    const float top = header_->y + header_->HeightExludeShadow();
    // The table takes what the header leaves of the content area: with the area from y 100 to 900
    // and the header ending at 220, it starts at 220 and is 680 high.
    area = {area.x, top, area.width, area.y + area.height - top};
    // Index 0 puts the table behind the header and tabs, which were added before it.
    table_ = View().AddChildAt(std::make_shared<SectionTableView>(area, 30, 30, 30), 0);
    table_->SetMaskEnabled(true);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(list_.Stocks.size()); };
    table_->DelegateCellSize = [](IndexPath) { return StockDeckCell::SIZE; };
    table_->DelegateCell = [this](IndexPath path) {
      return ShowCell(list_.Stocks.at(static_cast<std::size_t>(path.Index)));
    };
    table_->DelegateEmpty = [this] {
      const auto empty = CreateStockClip("EmptyMessage");
      empty->gotoAndStop(type_ == StockType::RECIPE ? 2 : 1);
      return empty;
    };
    // The button for typing in a code belongs to the tab of deck codes alone.
    if (type_ != StockType::RECIPE) return;
    const auto button = CreateStockClip("DeckRecipeSaveButton");
    table_->AddItemToTop(button, 10, 15, true);
    recipeButton_ = ChromeParts::ButtonOn(*button, [this] { Run(PreviewTypedCode(), OnFailure::STAY); });
  }

  std::shared_ptr<StockDeckCell> ShowCell(const StockDeck& entry) {
    auto cell = table_->ReuseCell<StockDeckCell>();
    // The cell hands its entry to the callback, which therefore captures none; a reused cell would
    // otherwise act on the entry it was made for.
    if (!cell) cell = std::make_shared<StockDeckCell>([this](Tap tap, const StockDeck& tapped) { OnTap(tap, tapped); });
    cell->Update(entry, context_.LoadableContext(entry->IsDeckSet));
    return cell;
  }

  void UpdateDisplay() {
    header_->Update(type_, static_cast<int>(list_.Stocks.size()), UserPrefs::GetStockDeckSort(type_));
    // The callback is off while the cells are updated and the position is restored, since
    // scrolling caused by these steps would overwrite the stored position. It is set again once
    // the position is back in place.
    table_->ScrollCallback = nullptr;
    table_->SetScrollEnabled(type_ == StockType::DECK || !list_.Stocks.empty());  // a lone button stays in its place
    table_->UpdateVisibleCells();
    table_->SetScrollY(ScrollPosition());
    table_->ScrollCallback = [this](float y) { ScrollPosition() = y; };
  }

  // The tab's type serves as index, so the types used as tabs must have the values 0 and 1.
  float& ScrollPosition() { return scrollPositions_.at(static_cast<std::size_t>(type_)); }

  void RemoveTable() {
    // The pointer is cleared as the button is destroyed, so a second call, as from RemoveViews and
    // then AddTable, does not destroy it twice.
    if (recipeButton_) std::exchange(recipeButton_, nullptr)->Destroy();
    EndView(table_);
  }

  void RemoveViews() override {
    RemoveTable();
    EndView(header_);
    EndView(tabs_);
  }

  // --- The order

  void Sort() {
    list_.Sort(UserPrefs::GetStockDeckSort(type_), DeckKindsOrder::AllDeckKinds());
    UpdateDisplay();
  }

  void SortAndScrollToTop() {
    ScrollPosition() = ScrollView::TOP;
    Sort();
  }

  void PresentSortMenu() {
    const auto chosen = [this](StockDeckSort sort) {
      // The menu can answer after the table has gone. Choosing the current order again changes
      // nothing and keeps the scroll position.
      if (!table_ || sort == UserPrefs::GetStockDeckSort(type_)) return;
      // Saved before sorting, because Sort reads the order from the preferences.
      UserPrefs::SaveStockDeckSort(sort, type_);
      SortAndScrollToTop();
    };
    DeckMenus::PresentStockDeckSortMenu(UserPrefs::GetStockDeckSort(type_), WhileAlive(chosen));
  }

  // --- The entries

  void OnTap(Tap tap, const StockDeck& entry) {
    switch (tap) {
      case Tap::LEADER:
        return CardDetailFactory::PresentOther(entry->Deck().LeaderCard->Clone(), std::nullopt, nullptr);
      case Tap::NAME:
        return Act(Change(StockFlows::Rename(entry), StockDeckSort::ALPHABET));
      case Tap::COMMENT:
        return Act(Change(StockFlows::ChangeComment(entry), std::nullopt));
      case Tap::FAVORITE:
        return Act(Change(StockFlows::SwitchFavorite(entry), StockDeckSort::FAVORITE));
      case Tap::TRASH:
        return Act(Remove(entry));
      case Tap::LOAD:
        return Act(Load(entry));
      case Tap::DETAIL:
        Push(MakeStockDeckDetail(Container(), context_, entry, dismiss_));
    }
  }

  void Act(Task<> action) { Run(ReloadIfInDoubt(std::move(action)), OnFailure::STAY); }

  // Errors are told to the player first. If the error leaves open whether the server carried out
  // the action, the current tab is fetched again; otherwise the list stays as it is.
  Task<> ReloadIfInDoubt(Task<> action) {
    const std::optional<APIError> error = co_await DeckSteps::TellingErrors(std::move(action));
    if (!error || !DeckRequests::LeavesDoubt(*error)) co_return;
    co_await ShowTab(type_);
  }

  // `affectedOrder` is the order in which the change can move the entry. A rename under ALPHABET
  // sorts again and scrolls to the top; under another order it redraws in place. A comment passes
  // nullopt, which equals no order, so it never sorts.
  Task<> Change(Task<bool> change, std::optional<StockDeckSort> affectedOrder) {
    if (const bool isChanged = co_await change; isChanged)
      affectedOrder == UserPrefs::GetStockDeckSort(type_) ? SortAndScrollToTop() : UpdateDisplay();
  }

  Task<> Remove(StockDeck entry) {
    if (const bool isRemoved = co_await StockFlows::Remove(entry); isRemoved) Drop(*entry);
  }

  Task<> Load(StockDeck entry) {
    const StockFlows::LoadAnswer answer = co_await StockFlows::ConfirmLoad(context_, entry);
    // ConfirmLoad has already removed the entry on the server, so here it just leaves the list.
    if (answer == StockFlows::LoadAnswer::USELESS) Drop(*entry);
    if (answer == StockFlows::LoadAnswer::LOAD) dismiss_(StockDeckLoadRequest{entry});
  }

  // Taking an entry out keeps the others in order, so no sorting is needed and the scroll position
  // is restored.
  void Drop(const StockDeckModel& entry) {
    list_.Remove(entry);
    UpdateDisplay();
  }

  Task<> PreviewTypedCode() {
    const std::string code = co_await DeckSteps::AskDeckCode();
    // An empty code means that there is nothing to preview.
    if (!code.empty()) Push(MakeRecipePreviewFromStock(Container(), code));
  }

  StockDeckLoadContext context_;
  StockDeckChosen dismiss_;
  StockType type_ = StockType::DECK;
  StockDeckListModel list_;
  std::array<float, 2> scrollPositions_{ScrollView::TOP, ScrollView::TOP};
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<StockDeckListHeader> header_;
  std::shared_ptr<SectionTableView> table_;
  std::shared_ptr<UIButtonSwf> recipeButton_;
};

// Holds the caller's callback and gives every way out of the warehouse, closing or choosing, the
// same end in DismissWith.
class StockDeckModalNavigationController : public ModalNavigationController {
 public:
  StockDeckModalNavigationController(StockDeckLoadContext context, StockDeckChosen chosen)
      : ModalNavigationController(*CameraHelper::ModalLayer(), true),
        context_(std::move(context)),
        chosen_(std::move(chosen)) {}

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    const auto dismiss = [this](const std::optional<StockDeckLoadRequest>& request) { DismissWith(request); };
    return std::make_shared<StockDeckListViewController>(ContentView(), context_, WhileAlive(dismiss));
  }

  void Dismiss() override { DismissWith(std::nullopt); }

  void DismissWith(std::optional<StockDeckLoadRequest> request) {
    Disappear(true);
    Destroy();
    // The callback is taken out before it is called, so it runs once at most, and by then the
    // modal has been taken down. Closing without a choice passes nullopt.
    if (const StockDeckChosen chosen = std::exchange(chosen_, nullptr)) chosen(request);
  }

  StockDeckLoadContext context_;
  StockDeckChosen chosen_;
};

}  // namespace

void PresentStockDecks(const StockDeckLoadContext& context, StockDeckChosen chosen) {
  const auto modal = std::make_shared<StockDeckModalNavigationController>(context, std::move(chosen));
  modal->AddCloseButton(nullptr);
  AppViewController::Present(modal);
}

}  // namespace game

/*
 * Runs a card list with tabs and sections from the cards, states and filters that a derived screen
 * supplies. AddCardBoxView builds the tab strip and the header, then ChangeTab leads to Refilter,
 * which filters and sorts the current tab's cards into displayCards_ and has AddTable build a
 * table that reads them. The header's menus and its search field write into the tab's state and go
 * through Refilter again. States and filters are kept when the views are removed, so a later
 * AddCardBoxView finds the same order, search and position.
 */
#include "game/ui/cards/section_card_list.h"

#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/card_box_screens.h"
#include "game/ui/cards/card_box_view.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using SectionCardList = AbstractSectionCardListViewController;

SectionCardList::AbstractSectionCardListViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                       std::optional<std::string> title, int tabIndex, ScreenLook look)
    : AppViewController(container, content, std::move(title), std::move(look)), tabIndex_(tabIndex) {
  Look.PreferredNavigationBarShadowHidden = true;
}

// --- Life

void SectionCardList::Appear(bool animated, game::Content::Name destinationContent,
                             const NavigationOptions& navigationOptions) {
  AppViewController::Appear(animated, destinationContent, navigationOptions);
  if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(true);
  // Both subscriptions last only while the screen is shown; Disappear and Destroy drop them before
  // the views go, so no event reaches a screen that is being taken down.
  userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe([this](const auto&) { UpdateTabCounts(); });
  alerts_ = CanvasAlert::OnAlertEvent([this](bool isAppear) {
    if (isAppear && header_) header_->CloseKeyboard();
  });
  LoopAnimationSynchronizer::Start();
}

void SectionCardList::Disappear(bool animated) {
  userUpdates_ = alerts_ = nullptr;
  RemoveCardBoxView();
  AppViewController::Disappear(animated);
}

void SectionCardList::Destroy() {
  userUpdates_ = alerts_ = nullptr;
  RemoveCardBoxView();
  AppViewController::Destroy();
}

// --- What holds unless a screen says otherwise

Rectangle SectionCardList::GetCardBoxContentRect() const {
  return LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
}

// Counts the cards left after filtering, not all that the tab owns.
int SectionCardList::NumOfCellsInSection(int, int section) const {
  return static_cast<int>(AllCards(section).size());
}

SectionCardList::Clip SectionCardList::CreateEmptyMessage() {
  return EmptyCardText(!HeaderHidden(tabIndex_));
}

SectionCardList::Clip SectionCardList::TabAsset() const {
  return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "CardBoxTab");
}

int SectionCardList::CurrentNormalCardCount() const {
  return UserManager::Instance().User().CurrentNormalCard;
}

int SectionCardList::CurrentReinforceCardCount() const {
  return UserManager::Instance().User().CurrentReinforceCard;
}

int SectionCardList::MaxNormalCardCount() const {
  return UserManager::Instance().User().MaxBoxSlot;
}

int SectionCardList::MaxReinforceCardCount() const {
  return UserManager::Instance().User().MaxBoxSlot;
}

void SectionCardList::UpdateThumbnail(CardThumbnailSwf& thumbnail) {
  // A cell without a card is left alone, as is every cell while there is no deck store.
  if (!DeckStore() || !thumbnail.Card) return;
  thumbnail.LeftIcon(CardIcon::RENTAL, thumbnail.Card->IsTagRental());
  thumbnail.LeftIcon(CardIcon::TAVELAB, thumbnail.Card->IsTavelabRental());
  CardLists::MarkUses(thumbnail, DeckStore());
}

// --- The tabs and their cards

CardBoxState& SectionCardList::CurrentState() const {
  // Throws when the tab has no state yet, so nothing may ask for it before the first
  // AddCardBoxView.
  return *tabStates_.at(static_cast<std::size_t>(tabIndex_));
}

const CardFilterList& SectionCardList::CurrentFilter() const {
  return tabFilters_.at(static_cast<std::size_t>(tabIndex_));
}

CardSort SectionCardList::CurrentCardSort() const {
  return CurrentState().CardSortInfo->GetCardSort();
}

const MetaCards& SectionCardList::AllCards(int section) const {
  // One empty list that lives on, so that a section out of range can still be answered by
  // reference.
  static const MetaCards none;
  return section >= 0 && section < std::ssize(displayCards_) ? displayCards_[static_cast<std::size_t>(section)] : none;
}

MetaCard SectionCardList::GetCardAt(IndexPath indexPath) const {
  const MetaCards& cards = AllCards(indexPath.Section);
  // A negative index turns into a huge one here, so the single comparison below rejects it too.
  const auto index = static_cast<std::size_t>(indexPath.Index);
  return index < cards.size() ? cards[index] : nullptr;
}

void SectionCardList::RemoveCard(const std::string& cardUqId) {
  for (MetaCards& cards : displayCards_)
    std::erase_if(cards, [cardUqId](const MetaCard& card) { return card->UqId == cardUqId; });
}

// Both vectors are filled in tab order, one entry for each tab, as they are looked up by tab index
// later. It runs once: AddCardBoxView skips it when states exist.
void SectionCardList::CreateStates() {
  for (int tab = 0; tab < NumOfTabs(); ++tab) {
    const State state = CreateState(tab);
    state->CardSortInfo = CreateSortInfo(tab);
    state->CardSortInfo->RestoreCardSort();
    tabStates_.push_back(state);
    tabFilters_.push_back(CreateFilterInfoList(tab));
  }
}

void SectionCardList::ChangeTab(int tabIndex) {
  tabIndex_ = tabIndex;
  // This must come before Refilter, because AddTable leaves room for the header only if it is
  // visible.
  header_->visible = !HeaderHidden(tabIndex);
  Refilter(false);
  header_->SetNameSearchText(std::string(CurrentState().NameSearchText), true);
}

// Rebuilds what is shown from the full lists of the current tab, never from the list already
// filtered, so that cards hidden by an earlier filter can return.
void SectionCardList::Refilter(bool scrollToTop) {
  CardBoxState& state = CurrentState();
  // The key is read once, before the loop writes it back, so every section works with the same
  // one.
  const CardSort key = CurrentCardSort();
  std::vector<MetaCards> sections = GetAllCards(tabIndex_);
  for (int section = 0; MetaCards & cards : sections) {
    const bool isSorted = SortEnabled(tabIndex_, section);
    // A section that may not be sorted falls back to rarity for itself alone; the tab's chosen key
    // stays as it is.
    const CardSort order = isSorted ? key : CardSort::RARITY;
    cards = FilterEnabled(tabIndex_, section) ? state.Filter(order, CurrentFilter().get(), cards)
                                              : CardSorter::Sort(cards, order, state.FirstSort);
    state.CardSortInfo->SetCardSort(key);  // a state without a menu takes over the key that it sorts by
    // Done after sorting, which would otherwise move the card away again. SortHook runs later
    // still and has the last word on the order.
    if (section == 0) CardLists::MoveToFront(cards, GetTutorialCardUqId());
    if (isSorted) cards = SortHook(tabIndex_, section, key, std::move(cards));
    ++section;
  }
  displayCards_ = std::move(sections);
  // The reset has to precede AddTable, which starts the new table at this position.
  if (scrollToTop) state.ResetScrollY();
  // Without a header the views are gone: the lists are up to date, but no table is made. The next
  // AddCardBoxView makes one.
  if (!header_) return;
  header_->SetCardSort(key);
  // With one key or none there is nothing to choose, so the button is hidden.
  header_->ChangeSortButtonVisible(state.CardSortInfo->List().size() > 1);
  header_->HighlightFilter(CurrentFilter() && CurrentFilter()->IsExistCheckedFilter());
  AddTable(state.ScrollY);
}

// --- Views

void SectionCardList::AddCardBoxView() {
  if (tabStates_.empty()) CreateStates();
  RemoveCardBoxView();
  if (NumOfTabs() == 2) {
    tabs_ =
        CardLists::AddTabs(View(), TabAsset(), tabIndex_, LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H,
                           [this](int index) { ChangeTab(index); });
    UpdateTabCounts();
  }
  // The order matters: the header stands below the tabs and needs their height, and ChangeTab
  // needs the header.
  AddHeader();
  ChangeTab(tabIndex_);
}

void SectionCardList::RemoveCardBoxView() {
  // The menus go first, as their callbacks work on the header and the table.
  menus_.Close();
  EndView(tabs_);
  EndView(header_);
  EndView(table_);
  UpdateFooterMessage(std::nullopt);
}

float SectionCardList::TabHeight() const {
  return tabs_ ? tabs_->TabHeight() : 0;
}

void SectionCardList::UpdateTabCounts() {
  // The strip exists only with two tabs, so indices 0 and 1 are both there.
  if (!tabs_ || !TabCountVisible()) return;
  tabs_->UpdateCurrentStatusValueTextAt(0, CurrentNormalCardCount(), MaxNormalCardCount());
  tabs_->UpdateCurrentStatusValueTextAt(1, CurrentReinforceCardCount(), MaxReinforceCardCount());
}

void SectionCardList::AddHeader() {
  header_ = View().AddChild(std::make_shared<CardBoxHeader>([this] { OpenFilterMenu(); }, [this] { OpenSortMenu(); },
                                                            [this] { header_->ToggleNameSearch(); }));
  header_->y = GetCardBoxContentRect().y + TabHeight();
  header_->SetPossessionCardHidden(true);
  header_->AddNameSearchInputField([this](const std::string& text) { OnChangeNameSearchText(text); },
                                   [this](bool) { AddTable(table_ ? table_->ScrollY() : ScrollView::TOP); });
}

// Replaces the table as a whole; its rectangle is worked out from the header and tabs as they are
// now.
void SectionCardList::AddTable(float scrollY) {
  EndView(table_);
  Rectangle rect = GetCardBoxContentRect();
  const float covered = (header_->visible ? header_->BaseHeight() : 0) + TabHeight();
  // Moves the top down and keeps the bottom. With 80 for the header and 60 for the tabs, a
  // rectangle at y 100 and 800 high becomes y 240 and 660 high, still ending at 900.
  rect.y += covered, rect.height -= covered;
  table_ = SectionTableView::CreateCardBox(rect, 30);
  View().AddChildAt(table_, 0);
  table_->DelegateNumOfSections = [this] { return NumOfSections(tabIndex_); };
  table_->DelegateNumOfCellsInSection = [this](int section) { return NumOfCellsInSection(tabIndex_, section); };
  table_->DelegateSectionTitleHeight = [this](int section) { return SectionTitleHeight(tabIndex_, section); };
  table_->DelegateSectionTitle = [this](int section) { return SectionTitle(tabIndex_, section); };
  table_->DelegateSectionVisible = [this](int section) { return DelegateSectionVisible(section); };
  table_->DelegateEmpty = [this] { return CreateEmptyMessage(); };
  table_->DelegateCell = [this](IndexPath indexPath) { return ShowCell(indexPath); };
  if (const auto top = CreateTableHeader())
    table_->AddItemToTop(top, TableHeaderTopMargin(), TableHeaderBottomMargin(), true);
  table_->UpdateVisibleCells();
  table_->SetScrollY(scrollY);
  // Set last, so that building the table and restoring its position are not reported to OnScroll,
  // which by default overwrites the tab's stored ScrollY.
  table_->ScrollCallback = [this](float value) { OnScroll(value); };
}

std::shared_ptr<CardThumbnailSwf> SectionCardList::ShowCell(IndexPath indexPath) {
  auto thumbnail = table_->ReuseCell<CardThumbnailSwf>();
  if (!thumbnail) {
    const auto onTap = [this](CardThumbnailSwf& tapped) {
      header_->CloseKeyboard();
      OnSelectCard(tapped);
    };
    thumbnail = CardThumbnailSwf::Create(onTap, true, false);
  }
  // A reused cell still carries its old path, so the new one is set before the card is filled in.
  // OnAppearCard comes last and can thus change what the filling did.
  thumbnail->IndexPath = indexPath;
  // Copies of a card are told apart by their levels, where no order says what matters.
  const CardSort order = CurrentCardSort();
  filler_.Fill(*thumbnail, GetCardAt(indexPath), order == CardSort::UNKNOWN ? CardSort::LEVEL : order,
               PieceLoadDelaySeconds());
  OnAppearCard(*thumbnail);
  return thumbnail;
}

void SectionCardList::UpdateVisibleThumbnails() {
  if (!table_) return;
  for (const auto& thumbnail : table_->VisibleCells<CardThumbnailSwf>()) UpdateThumbnail(*thumbnail);
}

void SectionCardList::UpdateFooterMessage(std::optional<std::string_view> linkageName) {
  // Any earlier message is removed first, so there is at most one; nullopt just removes it.
  if (footerMessage_) std::exchange(footerMessage_, nullptr)->RemoveFromParent();
  if (linkageName) footerMessage_ = AddCardBoxMessage(View(), *linkageName, GetCardBoxContentRect().Bottom());
}

// --- The header's buttons

void SectionCardList::OpenSortMenu() {
  header_->CloseKeyboard();
  // The callback looks up the state when a key is picked, so the key goes to the tab that is
  // current then.
  menus_.OpenSort(*CurrentState().CardSortInfo, [this](CardSort key) {
    CurrentState().CardSortInfo->SetCardSort(key);
    Refilter(true);
  });
}

void SectionCardList::OpenFilterMenu() {
  header_->CloseKeyboard();
  menus_.OpenFilter(CurrentFilter(), [this] {
    // The checks are copied into the tab's state, where CreateFilterInfoList can find them.
    CurrentState().CheckedFilterIndexList = CurrentFilter()->GetCheckedIndexList();
    Refilter(true);
  });
}

void SectionCardList::OnChangeNameSearchText(const std::string& text) {
  // Stores the new text and compares the old one with it. Equal text does nothing, so a report of
  // the text that ChangeTab puts back into the field causes no second rebuild.
  if (std::exchange(CurrentState().NameSearchText, text) != text) Refilter(true);
}

}  // namespace game

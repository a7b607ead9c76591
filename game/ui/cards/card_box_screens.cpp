/*
 * Builds the scrolling card screens: a shared grid base, one for the player's own box with tabs
 * per card type, and one for lists supplied by a subclass. Both keep the cards on show in cards_,
 * and the view reads that list through delegates. Search text, checked filters and scroll position
 * are kept in state_, which outlives the view. A change of filter or search rebuilds cards_ from
 * the full source, while a change of sort only reorders what is already there. A box screen needs
 * its deck store, then its tabs, then its card view.
 */
#include "game/ui/cards/card_box_screens.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/power_up.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

std::shared_ptr<TabView> CardLists::AddTabs(DisplayObjectContainer& parent, std::shared_ptr<MovieClip> asset,
                                            int selected, float y, std::function<void(int index)> onSelect) {
  const auto tabs = parent.AddChild(std::make_shared<TabView>(
      std::move(asset), selected, 2, [onSelect = std::move(onSelect)](TabView&, int index) { onSelect(index); }));
  tabs->AddTabCurrentStatusValueText(NumberStyle::CREAM100);
  tabs->Layout(LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR, y, 0);
  return tabs;
}

// Sets all three icons on every call, on or off, so a thumbnail reused for another card does not
// keep old marks. Without a store the leader icon is off.
void CardLists::MarkUses(CardThumbnailSwf& thumbnail, const DeckStore* store) {
  const LoginUserModel& user = UserManager::Instance().User();
  const MetaCardModel& card = *thumbnail.Card;
  thumbnail.LeftIcon(CardIcon::HELPER, user.Helper->IsExist(card));
  thumbnail.LeftIcon(CardIcon::LEADER, store && store->IsUsingLeaderCard(card));
  thumbnail.LeftIcon(CardIcon::FAVORITE, user.Favorite.IsExist(card));
}

void CardLists::MoveToFront(MetaCards& cards, const std::optional<std::string>& uqId) {
  if (!uqId) return;
  const auto found = std::ranges::find_if(cards, [&](const MetaCard& card) { return card->UqId == *uqId; });
  // Rotating keeps the order of the rest: with C wanted, A B C D becomes C A B D. An id that is
  // not in the list changes nothing.
  if (found != cards.end()) std::rotate(cards.begin(), found, found + 1);
}

// --- What the two bases share

void CardGridViewController::Appear(bool animated, game::Content::Name destinationContent,
                                    const NavigationOptions& navigationOptions) {
  AppViewController::Appear(animated, destinationContent, navigationOptions);
  LoopAnimationSynchronizer::Start();
  // The handler captures this, so the subscription kept in alerts_ must be dropped before the
  // screen goes; Disappear and Destroy both do so first.
  alerts_ = CanvasAlert::OnAlertEvent([this](bool isAppear) {
    if (isAppear && boxView_) boxView_->CloseKeyboard();
  });
}

void CardGridViewController::Disappear(bool animated) {
  alerts_ = nullptr;
  RemoveCardBoxView();
  AppViewController::Disappear(animated);
}

// Repeats the cleanup of Disappear, so a screen destroyed without having disappeared still lets go
// of its subscription and view.
void CardGridViewController::Destroy() {
  alerts_ = nullptr;
  RemoveCardBoxView();
  AppViewController::Destroy();
}

// Also runs before a first view exists, as CreateBoxView calls it to clear the way. Menus close
// first, because their callbacks act on this screen's list and view.
void CardGridViewController::RemoveCardBoxView() {
  menus_.Close();
  EndView(boxView_);
}

void CardGridViewController::CreateBoxView(const Rectangle& contentRect, float pieceLoadMaxDelaySeconds,
                                           bool showsFlags) {
  RemoveCardBoxView();
  boxView_ = std::make_shared<CardBoxView>(contentRect, pieceLoadMaxDelaySeconds);
  // Index 0 puts the grid beneath the children already there, such as the tabs, whenever it is
  // rebuilt.
  View().AddChildAt(boxView_, 0);
  CardBoxView& view = *boxView_;
  // Hands out the address of the live list, not a copy. Code that changes cards_ has to rebuild or
  // reload the table afterwards, or the view's rows no longer fit the list.
  view.DelegateCardList = [this] { return &cards_; };
  view.DelegateCardSort = [this] { return GetCurrentCardSort(); };
  view.DelegateCardThumbnailLabelCardSort = [this] { return GetCurrentCardThumbnailLabelCardSort(); };
  view.DelegateAppearCard = [this](int index, CardThumbnailSwf& thumbnail) { DelegateAppearCard(index, thumbnail); };
  view.DelegateSpecialEmptyMessage = [this] { return DelegateSpecialEmptyMessage(); };
  view.DelegateCreateCard = [this, showsFlags](int) {
    // Captures only this and reads boxView_ at the time of the tap.
    const auto onTap = [this](CardThumbnailSwf& thumbnail) {
      boxView_->CloseKeyboard();
      OnSelectCard(thumbnail);
    };
    return CardThumbnailSwf::Create(onTap, showsFlags, false);
  };
  view.SelectSortCallback = [this] { menus_.OpenSort(*state_->CardSortInfo, [this](auto key) { SortCardBox(key); }); };
  view.SelectFilterCallback = [this] { OpenFilterMenu(); };
  view.SelectNameSearchCallback = [this] { boxView_->ToggleNameSearch(); };
  view.ChangeNameSearchTextCallback = [this](const std::string& text) { OnChangeNameSearchText(text); };
}

// The scroll position is reset even without a view, so the next view starts at the top as well.
void CardGridViewController::ShowCards(bool isFiltered, bool scrollToTop) {
  if (scrollToTop) state_->ResetScrollY();
  if (!boxView_) return;
  // Reporting is off while the table is rebuilt; otherwise a position passed on the way could
  // overwrite the ScrollY that is restored two lines below.
  boxView_->ScrollCallback = nullptr;
  boxView_->BuildTable(isFiltered);
  boxView_->ScrollTo(state_->ScrollY);
  // Holds the state itself, not this, so late scroll reports go to the tab they belong to even
  // after state_ has moved to another.
  boxView_->ScrollCallback = [state = state_](float position) { state->ScrollY = position; };
}

void CardGridViewController::OpenFilterMenu() {
  const CardFilterList filters = FiltersForMenu();
  // The callback shares the list that the menu edits, so the checks it reads are the player's.
  // They are saved as indexes, from which CreateCurrentFilterInfoList builds its next list.
  menus_.OpenFilter(filters, [this, filters] {
    state_->CheckedFilterIndexList = filters->GetCheckedIndexList();
    FilterCardBox(true);
  });
}

void CardGridViewController::OnChangeNameSearchText(const std::string& text) {
  // std::exchange stores the new text and returns the old one, so an event that repeats the stored
  // text does not filter again or lose the scroll position.
  if (std::exchange(state_->NameSearchText, text) != text) FilterCardBox(true);
}

// --- The player's own cards

namespace {

ScreenLook CardBoxLook(DeckKind kind, bool isBarCovered) {
  ScreenLook look{.PreferredNavigationBarStyle = DeckDefinition::NavigationStyle(kind),
                  .PreferredNavigationBarTitleIcon = DeckDefinition::NavigationTitleIcon(kind),
                  .PreferredNavigationBarShadowHidden = isBarCovered,
                  .ContentNavigationBarShadowRequired = isBarCovered};
  // An empty subtitle leaves the field unset instead of setting it to an empty text.
  if (const std::string_view subTitle = DeckDefinition::NavigationSubTitle(kind); !subTitle.empty())
    look.PreferredNavigationBarSubTitle = subTitle;
  return look;
}

}  // namespace

AbstractCardBoxViewController::AbstractCardBoxViewController(DisplayObjectContainer& container,
                                                             game::Content::Name content, std::string title,
                                                             const Setup& setup)
    : CardGridViewController(
          container, content, std::move(title),
          CardBoxLook(setup.targetDeckKind, setup.CardBoxTabViewRequired || setup.CardBoxHeaderRequired)),
      deckStore_(setup.deckStore),
      targetDeckKind_(setup.targetDeckKind),
      hasTabs_(setup.CardBoxTabViewRequired),
      hasHeader_(setup.CardBoxHeaderRequired) {}

// The user data subscription only refreshes the counts on the tabs; the cards on show stay as they
// are until something filters them again.
void AbstractCardBoxViewController::Appear(bool animated, game::Content::Name destinationContent,
                                           const NavigationOptions& navigationOptions) {
  CardGridViewController::Appear(animated, destinationContent, navigationOptions);
  userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe([this](const auto&) {
    if (tabs_) UpdateCardBoxTab();
  });
  // The store's context can be changed from outside, so it is pointed at this screen's kind on
  // each appearance.
  if (deckStore_) deckStore_->ChangeContext(targetDeckKind_);
}

void AbstractCardBoxViewController::Disappear(bool animated) {
  userUpdates_ = nullptr;
  RemoveTabView();
  CardGridViewController::Disappear(animated);
}

void AbstractCardBoxViewController::Destroy() {
  userUpdates_ = nullptr;
  RemoveTabView();
  CardGridViewController::Destroy();
}

// deckStore_ keeps its old value until the request returns, which is why the other methods must
// cope with null. The screen must stay alive meanwhile, as the coroutine writes to its members.
Task<> AbstractCardBoxViewController::RefreshDeckStoreAsync() {
  const DeckStoreRequestContext context(targetDeckKind_, false);
  deckStore_ = co_await UserManager::Instance().RefreshDeckStoreAsync(context);
  deckStore_->ChangeContext(targetDeckKind_);
}

Task<> AbstractCardBoxViewController::Prepare(std::vector<LinkageSWF::Entry> artwork) {
  co_await LoadSwfBundles(std::move(artwork));
  co_await RefreshDeckStoreAsync();
}

MetaCards AbstractCardBoxViewController::GetCardBoxAllCardList() const {
  return deckStore_ ? deckStore_->GetAllPosessionCards() : MetaCards();
}

// The order is the order of the tabs: a tapped index is looked up in this list, and SelectState
// searches it for the tab to highlight. An override must keep to UpdateTab too, which writes
// normal counts at 0 and reinforce counts at 1.
std::vector<CardBoxStateType> AbstractCardBoxViewController::GetDisplayableCardBoxStateTypeList() const {
  return {CardBoxStateType::NORMAL, CardBoxStateType::REINFORCE};
}

CardBoxStateType AbstractCardBoxViewController::GetFirstCardBoxStateType() const {
  const std::vector<CardBoxStateType> types = GetDisplayableCardBoxStateTypeList();
  return types.empty() ? CardBoxStateType::UNKNOWN : types.front();
}

// Every type other than REINFORCE gets the normal state, UNKNOWN included.
CardBoxState AbstractCardBoxViewController::CreateCardBoxState(CardBoxStateType type) const {
  return type == CardBoxStateType::REINFORCE ? CardBoxReinforceState() : CardBoxNormalState();
}

// Null without a store; FilterCardBox passes that on and then treats the list as unfiltered.
CardFilterList AbstractCardBoxViewController::CreateCurrentFilterInfoList() const {
  if (!deckStore_) return nullptr;
  return CardFilterFactory::CreateCardBox(*deckStore_, state_->CheckedFilterIndexList, stateType_);
}

DeckKind AbstractCardBoxViewController::TargetDeckKind() const {
  return deckStore_ ? deckStore_->TargetDeckKind() : targetDeckKind_;
}

CardDeckList AbstractCardBoxViewController::TargetDeckList() const {
  return deckStore_ ? deckStore_->TargetDeckList() : nullptr;
}

float AbstractCardBoxViewController::GetResizedScale() {
  return LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR;
}

float AbstractCardBoxViewController::GetCardBoxTabViewHeight() {
  return TabView::GetTabHeight(GetResizedScale());
}

float AbstractCardBoxViewController::GetContentTopMargin() const {
  return LayoutUtils::NAV_BAR_H + LayoutUtils::SAFE_AREA_TOP_HEIGHT;
}

float AbstractCardBoxViewController::GetContentBottomMargin() const {
  return LayoutUtils::TAB_BAR_H + LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
}

// Tabs push the grid down by their height; this follows the setup flag, so the space is kept even
// before the tabs are added.
float AbstractCardBoxViewController::GetCardBoxTopMargin() const {
  return GetContentTopMargin() + (hasTabs_ ? GetCardBoxTabViewHeight() : 0);
}

Rectangle AbstractCardBoxViewController::GetCardBoxContentRect() const {
  return LayoutUtils::CalculateContentRect(GetCardBoxTopMargin(), GetCardBoxBottomMargin(), false, false);
}

// Centres art of width PSD_W and measures its height up from the bottom margin, both after
// scaling. At scale 1, on a stage 700 wide with art 640 wide, x is 30. The offset is in unscaled
// art units, so it grows with the scale.
void AbstractCardBoxViewController::AddToBottomCenter(const std::shared_ptr<DisplayObject>& view, float psdHeight,
                                                      float bottomOffset) {
  const float scale = GetResizedScale();
  View().AddChild(view);
  AppDisplayObjectContainer::Scale(*view, scale);
  view->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
  view->y = LayoutUtils::STAGE_H - GetContentBottomMargin() - (psdHeight + bottomOffset) * scale;
}

// Does nothing when the setup has no tabs or they already exist. It starts on tab 0 without
// selecting a state; the SelectState in AddCardBoxView then moves the highlight, so the tabs
// should come first.
void AbstractCardBoxViewController::AddTabView() {
  if (!hasTabs_ || tabs_) return;
  tabs_ = CardLists::AddTabs(
      View(), LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "CardBoxTab"), 0, GetContentTopMargin(),
      [this](int index) { SelectState(GetDisplayableCardBoxStateTypeList().at(static_cast<std::size_t>(index))); });
  UpdateCardBoxTab();
}

void AbstractCardBoxViewController::RemoveTabView() {
  EndView(tabs_);
}

void AbstractCardBoxViewController::UpdateCardBoxTab() {
  const LoginUserModel& user = UserManager::Instance().User();
  UpdateTab(user.CurrentNormalCard, user.MaxBoxSlot, user.CurrentReinforceCard, user.MaxBoxSlot);
}

void AbstractCardBoxViewController::UpdateTab(int currentNormal, int maxNormal, int currentReinforce,
                                              int maxReinforce) {
  if (!tabs_) return;
  tabs_->UpdateCurrentStatusValueTextAt(0, currentNormal, maxNormal);
  tabs_->UpdateCurrentStatusValueTextAt(1, currentReinforce, maxReinforce);
}

// The view must exist before SelectState, which sets its search text and fills its table; without
// a view only the list would be updated.
void AbstractCardBoxViewController::AddCardBoxView() {
  CreateBoxView(GetCardBoxContentRect(), GetPieceLoadMaxDelaySeconds(), true);
  BoxView()->SetHeaderHidden(!hasHeader_);
  SelectState(stateType_);
}

void AbstractCardBoxViewController::SelectState(CardBoxStateType type) {
  stateType_ = type == CardBoxStateType::UNKNOWN ? GetFirstCardBoxStateType() : type;
  // The reference points into the map, so a state is created once per type and found again later.
  // Each tab thereby keeps its own sort, filters, search text and scroll position.
  std::shared_ptr<CardBoxState>& state = states_[stateType_];
  if (!state) {
    state = std::make_shared<CardBoxState>(CreateCardBoxState(stateType_));
    // state_ still refers to the previous tab here, or is null the first time, so an override of
    // this factory must not read it.
    state->CardSortInfo = CreateCurrentCardSortInfo();
    state->CardSortInfo->RestoreCardSort();
  }
  state_ = state;
  const std::vector<CardBoxStateType> types = GetDisplayableCardBoxStateTypeList();
  if (const auto tab = std::ranges::find(types, stateType_); tabs_ && tab != types.end())
    tabs_->Update(static_cast<int>(tab - types.begin()));
  // Comes after the switch of state_, so a change event from the field compares with the new tab's
  // text and does nothing. The copy keeps the argument apart from the string that such an event
  // writes to.
  if (BoxView()) BoxView()->SetNameSearchText(std::string(state_->NameSearchText));
  FilterCardBox(false);
}

// Starts from the whole box each time, so cards taken out with RemoveCard come back if the store
// still has them. The tutorial card is moved last, or the sort would undo its place.
void AbstractCardBoxViewController::FilterCardBox(bool scrollToTop) {
  const CardFilterList filters = CreateCurrentFilterInfoList();
  cards_ = state_->Filter(GetCurrentCardSort(), filters.get(), GetCardBoxAllCardList());
  CardLists::MoveToFront(cards_, GetTutorialCardUqId());
  ShowCards(filters && filters->IsExistCheckedFilter(), scrollToTop);
}

// Reorders the cards already filtered and goes back to the top, since the old position means
// nothing in a new order.
void AbstractCardBoxViewController::SortCardBox(CardSort key) {
  cards_ = state_->Sort(key, cards_);
  CardLists::MoveToFront(cards_, GetTutorialCardUqId());
  state_->ResetScrollY();
  if (BoxView()) BoxView()->ReloadTable();
}

// For cards whose values have changed: the same sort key is applied again, the scroll position
// stays, and only visible thumbnails are reloaded.
void AbstractCardBoxViewController::ResortCardBox() {
  cards_ = state_->Sort(GetCurrentCardSort(), cards_);
  CardLists::MoveToFront(cards_, GetTutorialCardUqId());
  if (BoxView()) BoxView()->ReloadVisibleThumbnails();
}

void AbstractCardBoxViewController::UpdateVisibleThumbnails() {
  if (!BoxView()) return;
  for (const auto& thumbnail : BoxView()->VisibleThumbnails()) UpdateThumbnail(*thumbnail);
}

void AbstractCardBoxViewController::UpdateThumbnail(CardThumbnailSwf& thumbnail) {
  CardLists::MarkUses(thumbnail, deckStore_.get());
}

// Takes the card out of the shown list only and draws nothing; the caller must refresh the view.
// The id is copied because the card may be owned by the entry being erased.
void AbstractCardBoxViewController::RemoveCard(const MetaCardModel& card) {
  std::erase_if(cards_, [uqId = card.UqId](const MetaCard& shown) { return shown->UqId == uqId; });
}

// Matches the card's Id, not its UqId, so all copies of that card leave the list at once.
void AbstractCardBoxViewController::RemoveCard(const std::string& cardId) {
  std::erase_if(cards_, [cardId](const MetaCard& shown) { return shown->Id == cardId; });
}

MetaCard AbstractCardBoxViewController::GetCardAt(const std::string& cardId) const {
  const auto found = std::ranges::find_if(cards_, [&](const MetaCard& shown) { return shown->Id == cardId; });
  return found == cards_.end() ? nullptr : *found;
}

// --- Cards from elsewhere

AbstractCardListViewController::AbstractCardListViewController(DisplayObjectContainer& container,
                                                               game::Content::Name content, std::string title,
                                                               std::shared_ptr<ICardSortInfo> sortInfo,
                                                               CardFilterList filters)
    : CardGridViewController(container, content, std::move(title), {.PreferredNavigationBarShadowHidden = true}),
      filters_(std::move(filters)) {
  // One state serves the whole screen, as there are no tabs. The sort info is used at once and
  // must not be null; the filters are used without a check later.
  state_ = std::make_shared<CardBoxState>();
  state_->CardSortInfo = std::move(sortInfo);
  state_->CardSortInfo->RestoreCardSort();
}

void AbstractCardListViewController::Appear(bool animated, game::Content::Name destinationContent,
                                            const NavigationOptions& navigationOptions) {
  CardGridViewController::Appear(animated, destinationContent, navigationOptions);
  if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(true);
}

Rectangle AbstractCardListViewController::GetCardBoxContentRect() const {
  return LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
}

void AbstractCardListViewController::AddCardBoxView() {
  CreateBoxView(GetCardBoxContentRect(), GetPieceLoadMaxDelaySeconds(), false);
  BoxView()->SetNameSearchText(std::string(state_->NameSearchText));
  FilterCardBox(false);
}

// The filter applies search text and sort in one go; SortHook gets the result last and so has the
// final say on the order.
void AbstractCardListViewController::FilterCardBox(bool scrollToTop) {
  const CardSort key = GetCurrentCardSort();
  cards_ = SortHook(key, filters_->Filter(GetAllCardList(), state_->NameSearchText, key, CustomSort(key)));
  ShowCards(filters_->IsExistCheckedFilter(), scrollToTop);
}

void AbstractCardListViewController::SortCardBox(CardSort key) {
  // Stored before Resort, which takes the key from GetCurrentCardSort and not as an argument.
  state_->CardSortInfo->SetCardSort(key);
  Resort(true);
}

// Sorts without filtering again, so cards that changed stay listed even if they no longer match.
void AbstractCardListViewController::Resort(bool scrollToTop) {
  const CardSort key = GetCurrentCardSort();
  cards_ = SortHook(key, CardSorter::Sort(cards_, key, CustomSort(key)));
  ShowCards(filters_->IsExistCheckedFilter(), scrollToTop);
}

// The index counts in the order on show, so it is valid only until the next filter or sort. With
// three cards, 0 to 2 give a card, while -1 and 3 give null.
MetaCard AbstractCardListViewController::GetCardAt(int index) const {
  return index >= 0 && index < std::ssize(cards_) ? cards_[static_cast<std::size_t>(index)] : nullptr;
}

}  // namespace game

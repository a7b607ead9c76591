/*
 * Shows one kind of decks as horizontal pages, with the valid kinds as vertical pages. Entering
 * loads the artwork and, if needed, a new store; AddChildren then works out both page numbers,
 * makes the deck view and has ChangeDeck fill it. Turning a page goes through ChangeDeck again,
 * which draws a single deck or, in group mode, builds the view of a whole royal battle group. The
 * steps share store_, kind_ and pageHistory_, and AddChildren may only run once store_ is set and
 * has a list for kind_.
 */
#include "game/screens/decks/deck_list.h"

#include <algorithm>

#include "game/definitions/app/screens/decks.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_types.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/spotlight.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/decks/deck_group_views.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

DeckListViewController::DeckListViewController(DisplayObjectContainer& container, DeckKind kind)
    : PageViewController(container, 1, 1, game::Content::DECK_FORMATION, "デッキ編成",
                         {.PreferredNavigationBarStyle = DeckDefinition::NavigationStyle(kind),
                          .PreferredNavigationBarTitleIcon = DeckDefinition::NavigationTitleIcon(kind)}),
      kind_(kind),
      firstKind_(kind) {}

// --- Life

void DeckListViewController::Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) {
  PageViewController::Appear(animated, destination, options);
  LoopAnimationSynchronizer::Start();
  // Disappear has emptied the bar's right side, so the item is put back on each appearance, even
  // before a store is there.
  ShowKindItem();
}

Task<> DeckListViewController::Enter() {
  // The error comes back only after the player has been told, so FailAppear need not report it.
  // Exceptions other than API errors pass through.
  const std::optional<APIError> error = co_await DeckSteps::TellingErrors(UnderLock(RefreshDeckStore()));
  error ? FailAppear() : CompleteAppear();
}

Task<> DeckListViewController::RefreshDeckStore() {
  co_await LoadSwfBundles(Artwork());
  // A clean store is kept, which also lets a list that was handed its store by
  // PushRoyalBattleDeckList show it without a request.
  if (store_ && !store_->IsDirty()) co_return;
  RemoveChildren();  // they show what may be gone
  // Dropped before the request: if that throws, no stale decks stay reachable and the next entry
  // loads again.
  store_ = nullptr;
  const DeckStoreRequestContext context(firstKind_, true, TargetPvPReadyType());
  const std::shared_ptr<DeckStore> store = co_await UserManager::Instance().RefreshDeckStoreAsync(context);
  // Tested before store_ is assigned, so a store without normal decks is not kept. CompleteAppear
  // relies on this when it falls back to NORMAL.
  if (store->GetDeckListModel(DeckKind::NORMAL)->DeckCount() == 0)  // every player has some
    throw APIErrorException(APIStatus::ERRORS_DECK_NOSUCHDECK);
  store_ = store;
}

void DeckListViewController::CompleteAppear() {
  if (!TargetDeckList()) kind_ = DeckKind::NORMAL;  // its season has ended meanwhile
  ShowKindItem();
  AddChildren();
  // TargetCardDeck dereferences the list and the lesson asks deckView_ for its rectangles, so this
  // test has to follow AddChildren.
  if (kind_ == DeckKind::NORMAL && TargetCardDeck() && TutorialFlagList::GUIDE_DECK.IsTutorialStatusNow())
    Run(ShowTutorial(), OnFailure::STAY);
}

void DeckListViewController::Disappear(bool animated) {
  DeckSteps::ClearRightItems(*this);
  PageViewController::Disappear(animated);
}

void DeckListViewController::Destroy() {
  // Done here and not in Disappear, so the cached state of the card box outlasts a picker that
  // merely covers the list.
  CardBoxStateCache::Unset(CardBoxCacheKey::DECK_EDIT);
  PageViewController::Destroy();
}

bool DeckListViewController::BackableByAndroidBackButton() const {
  return !TutorialFlagList::GUIDE_DECK.IsTutorialStatusNow();
}

float DeckListViewController::GetChildContentBottomMargin() const {
  return LayoutUtils::TAB_BAR_H + LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
}

Rectangle DeckListViewController::DeckViewRect() const {
  return LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
}

CardDeckList DeckListViewController::TargetDeckList() const {
  return store_ ? store_->GetDeckListModel(kind_) : nullptr;
}

CardDeck DeckListViewController::TargetCardDeck() const {
  // Pages count from 1 and decks from 0, so page 3 reads index 2. The caller must know that
  // TargetDeckList is not null.
  return TargetDeckList()->DeckAtIndex(CurrentHorizontalPage - 1);
}

// --- The pages

void DeckListViewController::AddChildren() {
  // Screens pushed from here share the store, and AppearWithKind changes its context too, so it is
  // set to this list's kind before any deck is read.
  store_->ChangeContext(kind_);
  const std::vector<DeckKind> kinds = DeckKindsOrder::ValidAllDeckKinds(*store_);
  // Vertical pages count from 1 as well: a kind at index 2 is page 3. A kind that is not found
  // gives one past the last page, which UpdateVerticalPage ignores.
  CurrentVerticalPage = static_cast<int>(std::ranges::find(kinds, kind_) - kinds.begin()) + 1;
  const auto known = pageHistory_.find(kind_);
  // A page remembered for the kind wins. FirstPage has side effects, so it runs only while the
  // kind has no remembered page.
  const int page = known != pageHistory_.end() ? known->second : FirstPage();
  // The number of pages may have shrunk: a remembered page 5 among 3 pages becomes 3. With no
  // pages the inner min gives 0 and the outer max lifts it to 1.
  CurrentHorizontalPage = std::max(1, std::min(page, GetTotalHorizontalPages()));

  PageViewController::AddChildren();
  AddDeckView();
  // Has to follow AddDeckView, because ChangeDeck does nothing while deckView_ is null.
  UpdateHorizontalPage();
  // Only the first display shows the label from here; ChangeDeckKind shows it itself after a
  // switch.
  if (std::exchange(isInitialDisplay_, false)) ShowDeckKindLabel();
}

void DeckListViewController::RemoveChildren() {
  EndView(deckView_);
  EndView(groupsView_);
  PageViewController::RemoveChildren();
}

int DeckListViewController::FirstPage() {
  // A group's number is used directly as its page. This returns before the navigation options are
  // taken, so they stay as they are.
  if (IsGroupMode()) return store_->TargetRoyalDeckGroupNo().value_or(1);
  const CardDeckListModel& list = *TargetDeckList();
  // Taking the options out leaves empty ones behind, so a requested deck number serves one lookup
  // and does not carry over to the next kind.
  int deckNo = std::exchange(CurrentNavigationOptions, {}).DeckNo;
  if (!list.DeckByNo(deckNo))
    deckNo = FirstDisplayDeckService::GetFirstDisplayDeckNo(list, DeckEditableSpecification(), false);
  if (kind_ == DeckKind::TRIAL_DECK) TrialDeckService::SaveTrialDeckListDisplayTime(APIClock::Now());
  // Deck numbers are not positions: the deck found at index 4 is shown on page 5, whatever its
  // number.
  return list.GetIndexByNo(deckNo) + 1;
}

void DeckListViewController::AddDeckView() {
  const DeckViewEdit::Actions actions{
      .selectCard = [this](const MetaCard& card, bool isLongTouch) { SelectCard(*card, isLongTouch); },
      .editDeck = [this] { PushCardBoxMultiple(); },
      .changeLeader = [this] { PushChangeLeader(); },
      .showMenu = [this] { PresentDeckMenu(); },
      .changeName = [this] { Act(Rename()); },
      .recommend = [this] { PushRecommendSetting(); }};
  deckView_ = std::make_shared<DeckViewEdit>(store_->AIDeckStatus.GetAIDeckStatus(kind_), actions);
  AddPageContent(deckView_);
  LayoutUtils::ContainInRect(*deckView_, DeckView::StandardDisplayRect(DeckViewRect(), 110, 30));
  deckView_->LowerButtons(DeckViewRect());
}

int DeckListViewController::GetTotalHorizontalPages() const {
  if (!TargetDeckList()) return 0;
  // A page is a whole group in group mode and a single deck otherwise, so the same kind has
  // different totals in the outer and the pushed list.
  return IsGroupMode() ? static_cast<int>(store_->RoyalBattleDeckGroups().size()) : TargetDeckList()->DeckCount();
}

int DeckListViewController::GetTotalVerticalPages() const {
  return store_ ? static_cast<int>(DeckKindsOrder::ValidAllDeckKinds(*store_).size()) : 0;
}

std::shared_ptr<AbstractPageControl> DeckListViewController::CreatePageControl(int total,
                                                                               PageControlSwf::Style style) const {
  if (IsGroupMode()) return PageViewController::CreatePageControl(total, style);
  // This method is const, so a lambda written here could not call the non-const menu methods. The
  // two callbacks are therefore members, made at construction.
  return std::make_shared<DeckPageControl>(total, style, TargetDeckList()->Info()->UpdateLabel, showDeckSelectMenu_,
                                           showRulePage_);
}

void DeckListViewController::ShowRulePage() {
  DeckSteps::ShowRulePage(*this, *TargetDeckList()->Info());
}

void DeckListViewController::PresentDeckSelectMenu() {
  DeckMenus::PresentDeckSelectMenu(*TargetDeckList(), CurrentHorizontalPage - 1,
                                   WhileAlive([this](int index) { ChangeHorizontalPage(index + 1); }));
}

void DeckListViewController::UpdateHorizontalPage() {
  PageViewController::UpdateHorizontalPage();
  ChangeDeck();
}

// Redraws the current page, after a page turn and also when FollowDecks finds that the decks may
// have changed. The groups view is ended each time and built anew in group mode, while deckView_
// is kept and only hidden when there is no single deck to show.
void DeckListViewController::ChangeDeck() {
  if (!deckView_) return;
  pageHistory_[kind_] = CurrentHorizontalPage;
  EndView(groupsView_);
  const CardDeck deck = IsGroupMode() ? nullptr : TargetCardDeck();
  deckView_->visible = deck != nullptr;
  if (IsGroupMode()) return AddRoyalBattleDeckGroups();
  SetPageControlY(deckView_->y, 30);
  if (deck) ShowDeck(deck);
}

void DeckListViewController::ShowDeck(const CardDeck& stored) {
  const CardDeckListModel& list = *TargetDeckList();
  // The area is built from a raw pointer, so this local keeps the battle area alive until the
  // method ends.
  const BattleArea battle = TargetBattleArea();
  const DeckAreaOf area(battle.get());
  // What is shown can differ from the stored deck depending on the area, so everything below works
  // on the shown one. SelectCard goes back to the stored deck by UqId.
  const CardDeck shown = ShownDeckOf(stored, area);
  LastUseDeckService::SaveLastUseDeckNo(list, shown->No);
  deckView_->Update(DeckViewDTO::Of(shown, &list, area));

  // A usable deck gets its incompletion reasons, and its plate becomes a button to the picker only
  // if there are some. An unusable deck loses its editing controls, except a trial deck, which is
  // left as Update drew it.
  if (DeckEditableSpecification().Usable(*shown)) {
    const std::vector<IncompleteDeckReason> reasons = DeckIncompletionService::Reasons(*shown, list);
    deckView_->UpdateIncompleteRotationView(reasons);
    if (!reasons.empty()) deckView_->SetDeckPlateBaseButton([this] { PushCardBoxMultiple(); });
  } else if (!shown->IsTrialDeck()) {
    deckView_->DisableEditation();
  }
  if (kind_ == DeckKind::TRIAL_DECK) TrialDeckService::SaveTrialDeckDisplayTime(APIClock::Now(), shown->TrialDeckId);
}

// --- The royal battle's groups

void DeckListViewController::AddRoyalBattleDeckGroups() {
  // Must precede TargetDeckList: it makes the store's list the group of this page.
  store_->ChangeRoyalDeckGroupContext(CurrentHorizontalPage);
  const CardDeckListModel& group = *TargetDeckList();
  DeckGroupsView::Actions actions{.selectDeck = [this](int deckNo) { PushRoyalBattleDeckList(deckNo); },
                                  .showMenu = [this] { PresentDeckMenu(); }};
  // An empty group gets no rename action.
  if (!group.IsEmpty()) actions.changeName = [this] { Act(Rename()); };
  groupsView_ = std::make_shared<DeckGroupsView>(group.GroupName(), group.AllDecks(), actions);
  AddPageContent(groupsView_);
  FillWithDecks(*groupsView_, DeckView::StandardDisplayRect(DeckViewRect(), 50, 30));
  SetPageControlY(groupsView_->y, 40);

  std::vector<std::vector<IncompleteDeckReason>> reasons;
  std::vector<bool> skillWarnings;
  // Both vectors are filled in the order of AllDecks, the order in which the view received the
  // decks, so entry i of each belongs to deck i.
  for (const CardDeck& deck : group.AllDecks()) {
    reasons.push_back(DeckIncompletionService::Reasons(*deck, group));
    skillWarnings.push_back(SkillUnInvokableDeckService::UnInvokableExists(deck->CloneWithSkillAdjust().Cards()));
  }
  groupsView_->StartIncompleteReasonsRotation(reasons, skillWarnings);
  LastUseDeckService::SaveRoyalBattleDeckGroupNo(CurrentHorizontalPage);
}

std::shared_ptr<DeckListViewController> DeckListViewController::CreateRoyalBattleDeckList() const {
  return std::make_shared<DeckListViewController>(Container(), DeckKind::ROYAL_BATTLE);
}

void DeckListViewController::PushRoyalBattleDeckList(int deckNo) {
  const auto decks = CreateRoyalBattleDeckList();
  decks->Look = Look;
  // Turns group mode off in the pushed list, so its pages are decks and FirstPage looks up the
  // deck number given to Push. It must be set before the push.
  decks->showsDecksOfGroup_ = true;
  decks->store_ = store_;
  Push(decks, game::Content::UNKNOWN, {.DeckNo = deckNo});
}

// --- The kinds

void DeckListViewController::ShowKindItem() {
  NavigationBar* bar = GetNavigationBar();
  if (!bar) return;
  const auto item = std::make_shared<NavigationBarRightItemDeckKind>(kind_);
  item->SetInfoSelectCallback(WhileAlive([this] { ShowDeckRuleAlert(); }));
  item->SetTitleSelectCallback(WhileAlive([this] { PresentDeckKindMenu(); }));
  bar->SetRightItems({item});
}

void DeckListViewController::ShowDeckRuleAlert() {
  // The item is on the bar before the store has loaded; until then a tap does nothing.
  if (const CardDeckList list = TargetDeckList()) DeckSteps::ShowDeckRule(*this, *list->Info(), true);
}

void DeckListViewController::PresentDeckKindMenu() {
  if (!store_) return;
  const auto showRule = [this](DeckKind kind) { DeckSteps::ShowRulePage(*this, *store_->GetDeckKindInfo(kind)); };
  DeckMenus::PresentDeckGroupMenu(store_, kind_, WhileAlive(showRule),
                                  WhileAlive([this](DeckKind kind) { ChangeDeckKind(kind); }));
}

void DeckListViewController::UpdateVerticalPage() {
  const std::vector<DeckKind> kinds = DeckKindsOrder::ValidAllDeckKinds(*store_);
  if (CurrentVerticalPage >= 1 && CurrentVerticalPage <= std::ssize(kinds))
    ChangeDeckKind(kinds[static_cast<std::size_t>(CurrentVerticalPage - 1)]);
}

void DeckListViewController::ChangeDeckKind(DeckKind kind) {
  // The exchange sets the new kind and yields the old one, so choosing the current kind again
  // rebuilds nothing. AddChildren already reads the new kind.
  if (std::exchange(kind_, kind) == kind) return;
  AddChildren();
  ShowKindItem();
  ShowDeckKindLabel();
}

void DeckListViewController::ShowDeckKindLabel() {
  if (groupsView_) return groupsView_->ShowDeckKindLabel(kind_);
  const auto& colosseum = TargetDeckList()->Info()->Colosseum;
  deckView_->ShowDeckKindLabel(kind_, colosseum ? colosseum->ColosseumName : "");
}

// --- The lesson for beginners

// A page that the server could not note does not hold up the next.
Task<> DeckListViewController::ShowTutorial() {
  const TutorialDeckFlag& flag = TutorialFlagList::GUIDE_DECK;
  for (int page = TutorialDeckFlag::PAGE_1; page <= TutorialDeckFlag::PAGE_5; ++page) {
    // Skips what the player has finished: with the flag at PAGE_3, pages 1 and 2 are passed over
    // and page 3 is shown, after which PAGE_4 is reported.
    if (flag.Greater(page)) continue;
    co_await ShowTutorialPage(page);
    co_await DeckSteps::TellingErrors(ProgressTutorial(flag, page + 1));
  }
}

Task<> DeckListViewController::ShowTutorialPage(int page) {
  switch (page) {
    case TutorialDeckFlag::PAGE_1: {
      // Captured by value, so the callback still has its completion source after this method has
      // returned the task.
      const CompletionSource<> closed;
      HintPanelFactory::PresentDeckIfRequired([closed] { closed.SetResult(); });
      return closed.GetTask();
    }
    case TutorialDeckFlag::PAGE_2:
      return ShowSpotlights(
          {{deckView_->LeaderCardRect(), "左上の駒がリーダーです。\nリーダーは必ず最初の手駒に入ります。"}});
    case TutorialDeckFlag::PAGE_3:
      return ShowSpotlights(
          {{deckView_->DeckRect(), "デッキは16体の駒で作ります。\nコストの合計に気をつけましょう。"}});
    case TutorialDeckFlag::PAGE_4:
      return ShowSpotlights({{deckView_->BulkButtonRect(), "「まとめて変更」で、\nデッキの駒を一度に選べます。"}});
    default:
      return ShowSpotlights(
          {{deckView_->LastCardRect(), "駒をタップすると、\n1体ずつ入れ替えられます。"},
           {deckView_->RecommendButtonRect(), "迷ったときは「オススメ編成」に\nおまかせしましょう。"}});
  }
}

}  // namespace game

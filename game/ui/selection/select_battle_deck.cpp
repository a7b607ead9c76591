/*
 * Lets the player page through the decks of one kind, switch to trial decks, look at cards and
 * choose or edit a deck. Enter fetches the decks if needed, ShowDeckList picks the list and the
 * first page, AddChildren builds the views, and UpdateHorizontalPage fills them for the current
 * page. decks_ is whichever of myDecks_ and trialDecks_ is on show, and shownDeck_ is the deck of
 * the current page. Pages count from 1, while places in a deck list count from 0.
 */
#include "game/ui/selection/select_battle_deck.h"

#include <algorithm>

#include "game/definitions/app/screens/quests.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_recommend.h"
#include "game/models/decks/deck_types.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/frame/deck_screens.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

SelectBattleDeckViewController::SelectBattleDeckViewController(DisplayObjectContainer& container, DeckKind deckKind,
                                                               BattleAreaPtr area,
                                                               std::shared_ptr<const BattleStageModel> stage)
    : PageViewController(container, 1, 1, Content::SELECT_BATTLE_DECK, "デッキ選択"),
      ContentDisplayRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR),
      deckKind_(deckKind),
      area_(std::move(area)),
      stage_(std::move(stage)) {
  if (!area_) return;
  Look.PreferredNavigationBarStyle = BattleDefinition::GetNavigationBarStyle(area_->Category);
  Look.PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(area_->Category);
}

SelectBattleDeckViewController::SelectBattleDeckViewController(DisplayObjectContainer& container,
                                                               PvPReadyType readyType, bool isEditable,
                                                               bool isTrialDeckUsable, CardDeckList myDecks,
                                                               CardDeckList trialDecks, BattleAreaPtr area)
    : SelectBattleDeckViewController(container, myDecks->Kind(), std::move(area), nullptr) {
  readyType_ = readyType;
  isSelectable_ = false;
  isEditable_ = isEditable;
  isTrialDeckUsable_ = isTrialDeckUsable;
  myDecks_ = std::move(myDecks);
  if (isTrialDeckUsable) trialDecks_ = std::move(trialDecks);
}

void SelectBattleDeckViewController::Appear(bool animated, game::Content::Name destination,
                                            const NavigationOptions& options) {
  PageViewController::Appear(animated, destination, options);
  // While this registration is held, its function answers that the player can't be connected. The
  // test keeps a repeated Appear from registering again, and Destroy lets it go.
  if (!noInvitations_) noInvitations_ = PvPReadyHelper::RegisterConnectableFunc([] { return false; });
  swipeEnabled_ = true;
}

void SelectBattleDeckViewController::Destroy() {
  noInvitations_ = nullptr;
  PageViewController::Destroy();
}

// A store that another screen has replaced, as the recommendation does, holds the decks as they were.
Task<> SelectBattleDeckViewController::Enter() {
  // myDecks_ is null on a first entry without given lists and after the editor has closed.
  if (!myDecks_ || (store_ && store_->IsDirty())) {
    const DeckStoreRequestContext context(deckKind_, isTrialDeckUsable_, readyType_);
    store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(context);
    myDecks_ = store_->TargetDeckList();
    // A store also keeps the trial decks that another screen has asked for.
    trialDecks_ = isTrialDeckUsable_ ? store_->TrialDeckList : nullptr;
  }
  // The pages below need a deck to show, so an empty list ends the entry here.
  if (!myDecks_ || myDecks_->DeckCount() == 0) throw std::runtime_error("The server has sent no deck of that kind.");
  ShowDeckList(FirstDisplayDeckService::GetDisplayDeckKind(trialDecks_.get()));
}

void SelectBattleDeckViewController::ShowDeckList(DeckKind kind) {
  // A wish for trial decks falls back to the player's own when there are none.
  decks_ = kind == DeckKind::TRIAL_DECK && HasTrialDecks() ? trialDecks_ : myDecks_;
  const int firstDeckNo = FirstDisplayDeckService::GetFirstDisplayDeckNo(*decks_, specification_, false);
  if (decks_ == trialDecks_) TrialDeckService::SaveTrialDeckListDisplayTime(APIClock::Now());
  // Turns a place into a page: place 3 is page 4, and a place of -1, which would give page 0,
  // becomes page 1. It must be set before AddChildren, which fills the view for this page.
  CurrentHorizontalPage = std::max(decks_->GetIndexByNo(firstDeckNo) + 1, 1);
  AddChildren();
}

// --- Views

void SelectBattleDeckViewController::AddChildren() {
  constexpr float TOP_INSET = 33, BOTTOM_INSET = 60, PAGE_CONTROL_MARGIN = 30, KIND_BUTTON_ROOM = 96;
  PageViewController::AddChildren();
  AddPageContent(deckView_ = CreateDeckView());
  // The deck view is fitted first, as the page control and the kind button take their places from
  // its position and scale. With trial decks the bottom inset grows from 60 to 156 to make room
  // for that button.
  LayoutUtils::ContainInRect(
      *deckView_,
      ContentRectExceptPageControlHeight(ContentDisplayRect, TOP_INSET,
                                         BOTTOM_INSET + (HasTrialDecks() ? KIND_BUTTON_ROOM : 0), PAGE_CONTROL_MARGIN));
  deckView_->LowerButtons(ContentDisplayRect);
  SetPageControlY(deckView_->y, PAGE_CONTROL_MARGIN);
  if (HasTrialDecks()) AddDeckKindButton();
  UpdateHorizontalPage();
  const auto& colosseum = decks_->Info()->Colosseum;
  deckView_->ShowDeckKindLabel(decks_->Kind(), colosseum ? colosseum->ColosseumName : "");
}

void SelectBattleDeckViewController::RemoveChildren() {
  EndView(deckKindButton_);
  EndView(deckView_);
  PageViewController::RemoveChildren();
}

std::shared_ptr<DeckView> SelectBattleDeckViewController::CreateDeckView() {
  const auto showCard = [this](const MetaCard& card, bool) { ShowCardDetail(card); };
  // With nothing to choose or edit, a plain view without a footer is enough. UpdateHorizontalPage
  // tells the two kinds apart by a cast.
  if (!isSelectable_ && !isEditable_) return std::make_shared<DeckView>(showCard, nullptr);
  const SelectPvEDeckFooterView::Setup footer{
      .aiDeckStatus = store_ ? store_->AIDeckStatus.GetAIDeckStatus(deckKind_) : AIDeckStatus::OK,
      .useBeginner = BattleAreaHelper::IsBeginnerDeckUsable(area_.get()),
      .beginnerDeckCreated = CurrentNavigationOptions.IsBeginnerDeck,
      .selectSound = area_ ? area_->StageSelectClick : "",
      .selectDeck = [this] { Run(SelectDeckCallback(GetCurrentDeck()), OnFailure::STAY); },
      .editDeck = [this] { EditDeck(); },
      .beginner = [this] { Run(Recommend(), OnFailure::STAY); },
      .visibleEditButton = isEditable_,
      .visibleSelectButton = isSelectable_};
  return std::make_shared<DeckViewSelect>(showCard, footer);
}

void SelectBattleDeckViewController::AddDeckKindButton() {
  constexpr float GAP = 20;
  // The button offers the list that isn't on show, and a tap starts again at ShowDeckList with it.
  const DeckKind other = decks_ == trialDecks_ ? myDecks_->Kind() : DeckKind::TRIAL_DECK;
  const auto button = std::make_shared<SwitchDeckKindButton>(other, [this, other] { ShowDeckList(other); });
  const float scale = deckView_->scaleX;
  AppDisplayObjectContainer::Scale(*button, scale);
  // The button is scaled before its width is read, so that it is centred at its real size. The gap
  // is scaled with the deck, too.
  deckKindButton_ = ChromeParts::Place(View(), button, (LayoutUtils::STAGE_W - button->width()) / 2,
                                       deckView_->y + (deckView_->PSDHeight() + GAP) * scale);
  // The mark for new decks makes sense only while the button leads to the trial decks.
  if (other == DeckKind::TRIAL_DECK && TrialDeckService::ExistsNewTrialDeck(trialDecks_.get())) button->ShowNewIcon();
}

std::shared_ptr<AbstractPageControl> SelectBattleDeckViewController::CreatePageControl(
    int total, PageControlSwf::Style style) const {
  return std::make_shared<DeckPageControl>(total, style, myDecks_->Info()->UpdateLabel, showDeckMenu_,
                                           [this] { ShowRule(); });
}

void SelectBattleDeckViewController::UpdateHorizontalPage() {
  PageViewController::UpdateHorizontalPage();
  const DeckAreaOf area(area_.get());
  // Kept in a field because ShowCardDetail later looks up the tapped card in this very deck.
  shownDeck_ = ShownDeckOf(GetCurrentDeck(), area);
  const bool isUsable = specification_.Usable(*shownDeck_);
  DeckViewDTO dto = DeckViewDTO::Of(shownDeck_, decks_.get(), area);
  // Only the view with a footer also takes whether the deck is a trial deck and whether it can be
  // used.
  if (const auto withFooter = std::dynamic_pointer_cast<DeckViewSelect>(deckView_))
    withFooter->Update(!shownDeck_->IsTrialDeck(), isUsable, std::move(dto));
  else
    deckView_->Update(std::move(dto));
  deckView_->CheckIncompleteDeck(DeckIncompletionService::Reasons(*shownDeck_, *decks_), IsIncompleteDeckEditable,
                                 [this] { ShowRule(); });

  if (IsSaveDeckNoOnSwipe) LastUseDeckService::SaveLastUseDeckNo(*decks_, shownDeck_->No);
  if (shownDeck_->IsTrialDeck()) TrialDeckService::SaveTrialDeckDisplayTime(APIClock::Now(), shownDeck_->TrialDeckId);
  // Called last, when shownDeck_ and the view already match the new page.
  if (SwipeDeckCallback) SwipeDeckCallback(decks_, isUsable, shownDeck_->No);
}

// --- What the player does

void SelectBattleDeckViewController::ShowRule() const {
  AlertsFactory::CreateBattleDeckRule(*decks_->Info(), area_ ? area_->DeckRule.get() : nullptr, false);
}

void SelectBattleDeckViewController::ShowDeckMenu() {
  // The menu works with places, not pages: page 3 is passed as 2, and choosing place 4 opens page
  // 5. The views may be gone by the time the menu answers, hence the test of deckView_.
  DeckMenus::PresentDeckSelectMenu(*decks_, CurrentHorizontalPage - 1, WhileAlive([this](int index) {
    if (deckView_) ChangeHorizontalPage(index + 1);
  }));
}

void SelectBattleDeckViewController::ShowCardDetail(const MetaCard& card) {
  // Kept as a local since place points into it until the end of the method.
  const MetaCards cards = shownDeck_->Cards();
  const auto place =
      std::ranges::find_if(cards, [&](const MetaCard& held) { return card && held->UqId == card->UqId; });
  // An empty card, or one the deck doesn't hold, ends here before anything is locked, as no detail
  // would open to unlock it again.
  if (place == cards.end()) return;
  swipeEnabled_ = false;
  deckView_->Lock(true);
  // Each of the three ways to open the detail below gets this callback, which undoes the lock.
  // Swiping comes back even if the views are gone; otherwise the page is filled again to show the
  // deck as it is now.
  const auto comeBack = WhileAlive([this](const auto&...) {
    swipeEnabled_ = true;
    if (!deckView_) return;
    deckView_->Lock(false);
    UpdateHorizontalPage();
  });
  if (!DeckDefinition::EditableDeck(decks_->Kind())) return CardDetailFactory::PresentOther(*place, {}, comeBack);
  const CardSpecialInfo special = shownDeck_->KindInfo()->GetCardSpecialInfo(**place, DeckAreaOf(area_.get()));
  // A rental card is shown as a copy and, like the cards of decks that can't be edited, not as one
  // the player owns.
  if ((*place)->IsRental()) return CardDetailFactory::PresentOther((*place)->Clone(), special, comeBack);
  // The flag depends on the card's slot, so its index among the deck's cards is passed.
  const unsigned flag = SkillUnInvokableDeckService::Flag(cards, static_cast<int>(place - cards.begin()));
  CardDetailFactory::PresentPosession(
      *place, {.BattleArea = area_, .SpecialInfo = special, .SkillUnInvokableFlag = flag}, comeBack);
}

// The screen rests while the editor is open.
void SelectBattleDeckViewController::EditDeck() {
  const auto comeBack = WhileAlive([this](game::Content::Name toContent) {
    // A caller that has set this callback takes over entirely, and the screen doesn't come back by
    // itself.
    if (DeckEditedCallback) return DeckEditedCallback(toContent);
    // Any other value means that the editor leads on to another screen, so this one stays at rest.
    if (toContent != Content::UNKNOWN) return;
    // Forces Enter to fetch the decks again, with the changes made in the editor.
    myDecks_ = nullptr;
    AppearAndEnter(false, Content::UNKNOWN, {});
  });
  const EventDeckScreen editor{
      .targetDeckKind = deckKind_, .targetPvPReadyType = readyType_, .targetBattleArea = area_, .closed = comeBack};
  PresentEventDeckModalNavigationController(editor, GetDisplayDeckNo());
  Disappear(false);
}

Task<> SelectBattleDeckViewController::Recommend() {
  // The advice is for a stage and needs the store's status, so a screen built from given lists
  // does nothing here.
  if (!store_ || !stage_) co_return;
  const AIDeckStatusModel& status = store_->AIDeckStatus;
  if (status.GetAIDeckStatus(deckKind_) != AIDeckStatus::OK) {
    Alert::Create(status.GetAlertTitle(deckKind_), status.GetAlertMessage(deckKind_));
    co_return;
  }
  // Held across the wait for the server until the coroutine ends, so the player can't turn the
  // page or ask twice meanwhile.
  const InputLock lock;
  DeckRecommendModel advice = co_await Endpoints::DeckRecommendAPI(stage_->Id).SendAsync<DeckRecommendModel>();
  // The recommendation starts from an emptied copy, so clearing the cards leaves the deck on show
  // as it is.
  const auto emptied = std::make_shared<CardDeckModel>(GetCurrentDeck()->Clone(false));
  emptied->ClearAll();
  Push(Screens::Make(
      Container(),
      DeckRecommendScreen{.type = DeckRecommendType::BEGINNER,
                          .fromContent = Content,
                          .battleArea = area_,
                          .store = store_,
                          .deck = emptied,
                          .contentBottomMargin = LayoutUtils::TAB_BAR_H + LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT,
                          .recommend = std::make_shared<DeckRecommendModel>(std::move(advice)),
                          .stageId = stage_->Id}));
}

}  // namespace game

// The screens on which the player chooses what he plays with: before a search his deck or his group of decks, and
// against a friend his deck once the two have met.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/versus.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"
#include "game/models/modes/custom_battle.h"
#include "game/models/modes/royal_battle.h"
#include "game/screens/versus/opponent_views.h"
#include "game/screens/versus/ready_layer.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/decks/deck_group_views.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/selection/select_battle_deck.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char* SELECT_DECK_TITLE = "デッキ選択";

std::string MissingDecksMessage(DeckKind kind) {
  return "バトルに必要なデッキを取得できませんでした。\n[" + std::string(EnumName(kind)) + "]";
}

// With the values that will fight: outside the season's own battles its decks know that battle's corrections alone.
// Fails with an APIErrorException.
Task<std::shared_ptr<DeckStore>> RetrieveDecksFor(PvPReadyType type, DeckKind kind, bool withTrialDecks,
                                                  std::optional<ElementCorrectionModel> correction) {
  // The store comes back even when it holds no list of `kind`. Both callers therefore test the
  // list before they use it and show MissingDecksMessage when it is null.
  const std::shared_ptr<DeckStore> store =
      co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext(kind, withTrialDecks, type));
  const CardDeckList decks = store->GetDeckListModel(kind);
  // Both the battle type and the kind of deck have to ignore the season's correction. If one of
  // them does not, the decks keep the values with which the store delivered them.
  if (decks && PvPReadyDefinitionExtentions::IgnoreSeasonMatchElementCorrection(type) &&
      DeckDefinition::IgnoreElementCorrectionWithPracticeBattle(kind)) {
    // The correction is handed on even when it is nullopt, so a battle without one also goes
    // through Inject and ChangeContext.
    decks->Info()->Inject(correction, {});
    store->ChangeContext(kind, true);
  }
  co_return store;
}

bool AllowsTrialDecks(PvPReadyType type, const AbstractPvPReadyInfoModel& info) {
  // The facts stay in a local because the check takes their address. Without a battle area it gets
  // null and not the default-made facts, so it can tell the two cases apart.
  const BattleAreaFacts area = info.TargetBattleArea ? info.TargetBattleArea->Facts() : BattleAreaFacts();
  return PvPReadyDefinitionExtentions::IsUsableTrialDeck(type, info.TargetDeckKind,
                                                         info.TargetBattleArea ? &area : nullptr);
}

template <class Screen>
void EndScreen(std::shared_ptr<Screen>& screen) {
  // The exchange empties the caller's pointer before the screen is told to go, so a call that
  // comes back here meanwhile finds null and does nothing. `ended` keeps the screen alive until
  // Destroy has returned. This is also why Disappear and Destroy may both end the same pages.
  if (const auto ended = std::exchange(screen, nullptr)) {
    ended->Disappear(false);
    ended->Destroy();
  }
}

// --- Before a search

// A footer, and above it pages that are a screen of their own.
class AbstractSelectPvPDeckViewController : public AbstractPvPReadyViewController {
 public:
  AbstractSelectPvPDeckViewController(PvPReadyNavigationController& layer, PvPReadyType type)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_SELECT_DECK, SELECT_DECK_TITLE) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    OnBackKey(Cancelling());
    layer_.Ready.AuthLive();
  }

  void Disappear(bool animated) override {
    AbstractPvPReadyViewController::Disappear(animated);
    EndScreen(pages_);
  }

  void Destroy() override {
    // The pages go before the base class takes this screen down, since the royal ones are built
    // inside its View().
    EndScreen(pages_);
    AbstractPvPReadyViewController::Destroy();
  }

 protected:
  // Enter calls this once the store is loaded and the footer stands, so an implementation may read
  // store_ and its callbacks may use AllowSelect.
  virtual ScreenPtr MakePages() = 0;
  virtual void Next() { Push(MakeSearch(layer_, ReadyType)); }

  // Needs the footer that Enter shows. The callbacks of the pages keep to this, because the pages
  // are made after it.
  void AllowSelect(bool isAllowed) { footer_->SelectButton().SetEnabled(isAllowed); }

  // UNKNOWN means that the editor was closed without a destination, and the player goes on
  // choosing. With any other content he is on his way elsewhere, so the whole preparation is
  // cancelled. Staying restarts the screen: Disappear ends the old pages, and the new entry builds
  // others from fresh decks.
  void OnDeckEdited(game::Content::Name toContent) {
    if (toContent != Content::UNKNOWN) return layer_.CancelPvPReady();
    Disappear(false);
    // Without this Enter would find a store, skip the request and show the decks as they were
    // before the edit.
    store_ = nullptr;
    AppearAndEnter(true, Content::UNKNOWN, {});
  }

  // Null until an entry has loaded it, and again after an edit. The subclasses read it for their
  // pages and for the group that will fight.
  std::shared_ptr<DeckStore> store_;

 private:
  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    try {
      // An entry that finds the store still there asks the server nothing. Trial decks are
      // requested in any case; whether the single-deck pages offer them is decided later, by
      // AllowsTrialDecks.
      if (!store_) {
        store_ = co_await RetrieveDecksFor(ReadyType, Info().TargetDeckKind, true, Info().ElementCorrection);
      }
    } catch (const APIErrorException& failure) {
      co_return ShowAPIError(failure.APIError, false, Cancelling());
    }
    ConnectPvP();  // the deck editor, under which nobody listens, reports before it is gone
    if (!store_->GetDeckListModel(Info().TargetDeckKind))
      co_return TellAndCancel(std::nullopt, MissingDecksMessage(Info().TargetDeckKind));

    // The footer has to exist before the pages, whose first report about a deck may already reach
    // AllowSelect.
    footer_ = &ShowView(std::make_shared<SelectPvPDeckViewFooter>(WhileAlive([this] { Next(); }), Cancelling()));
    const BattleAreaPtr& area = Info().TargetBattleArea;
    if (ReadyType == PvPReadyType::CS && area && !area->StageSelectClick.empty())
      footer_->SelectButton().SeClickEnabled = area->StageSelectClick;
    // The button stays off until the pages report a deck or group that is usable.
    AllowSelect(false);
    pages_ = MakePages();
    pages_->AppearAndEnter(false, Content::UNKNOWN, NavigationOptions());
  }

  Handle<SelectPvPDeckViewFooter> footer_;
  ScreenPtr pages_;
};

class SelectPvPDeckViewController final : public AbstractSelectPvPDeckViewController {
 public:
  using AbstractSelectPvPDeckViewController::AbstractSelectPvPDeckViewController;

 private:
  ScreenPtr MakePages() override {
    // One answer steers both arguments below: the pages are told whether there are trial decks,
    // and get their list or null to match.
    const bool withTrialDecks = AllowsTrialDecks(ReadyType, Info());
    const auto pages = std::make_shared<SelectBattleDeckViewController>(
        CameraHelper::PvPReadyLayer(), ReadyType, true, withTrialDecks, store_->TargetDeckList(),
        withTrialDecks ? store_->TrialDeckList : nullptr, Info().TargetBattleArea);
    pages->ContentDisplayRect = ReadyContentRect();
    // An unusable deck only switches the button off. layer_.SelectedDeck then still holds the last
    // usable one, but the player cannot go on with it until a usable deck is in view again.
    pages->SwipeDeckCallback = WhileAlive([this](const CardDeckList& decks, bool isUsable, int deckNo) {
      AllowSelect(isUsable);
      if (isUsable) layer_.SelectedDeck = decks->DeckByNo(deckNo);
    });
    pages->DeckEditedCallback = WhileAlive([this](game::Content::Name toContent) { OnDeckEdited(toContent); });
    return pages;
  }

  void Next() override {
    // The cast gives null both for no battle area and for one that is not a tournament, and the
    // check is then skipped.
    const auto* tournament = dynamic_cast<const CustomBattleAreaModel*>(Info().TargetBattleArea.get());
    // Checked at the press and by the server's clock, since the time can run out while the player
    // is still choosing. When it fails he stays here with an alert and no search is opened.
    if (tournament && tournament->ConceptId.IsIkusaRule() &&
        !IkusaSettingModel(StaticData::Instance().IkusaSetting)
             .IsDurationAndValidDeck(APIClock::Now(), layer_.SelectedDeck.get())) {
      AlertsFactory::DeckValidationAlert();
      return;
    }
    AbstractSelectPvPDeckViewController::Next();
  }
};

// One group a page.
class SelectRoyalBattleDeckGroupPageViewController final : public PageViewController {
 public:
  // The start page is read from the parameter `store` while the base class is built, which comes
  // before the member takes it over by move. A page number is also the number of its group, and 1
  // stands in when none is recorded.
  SelectRoyalBattleDeckGroupPageViewController(DisplayObjectContainer& container, std::shared_ptr<DeckStore> store)
      : PageViewController(container, store->TargetRoyalDeckGroupNo().value_or(1), 1, Content::SELECT_BATTLE_DECK,
                           SELECT_DECK_TITLE),
        store_(std::move(store)) {}

  // Both callbacks must be set before the pages appear. Each page change calls SwipeCallback
  // untested, and an empty std::function would throw; SelectEditCallback is copied into the view
  // of each group.
  std::function<void(bool isUsable)> SwipeCallback;
  std::function<void()> SelectEditCallback;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    PageViewController::Appear(animated, destination, options);
    AddChildren();
    LoopAnimationSynchronizer::Start();
    // Shows the first group and reports whether it is usable. Without it the select button would
    // stay off until the first swipe.
    UpdateHorizontalPage();
  }

 private:
  int GetTotalHorizontalPages() const override { return static_cast<int>(store_->RoyalBattleDeckGroups().size()); }
  Rectangle GetDraggableRect() const override { return ReadyContentRect(); }

  void RemoveChildren() override {
    EndView(groups_);
    PageViewController::RemoveChildren();
  }

  void UpdateHorizontalPage() override {
    constexpr float INSET = 30;
    PageViewController::UpdateHorizontalPage();
    // Comes first, because TargetDeckList below is to give the group of this page. The choice
    // stays in the shared store, where Next of the owning screen reads the group number.
    store_->ChangeRoyalDeckGroupContext(CurrentHorizontalPage);
    const CardDeckList group = store_->TargetDeckList();
    EndView(groups_);
    groups_ = std::make_shared<DeckGroupsViewEdit>(group->GroupName(), group->AllDecks(), SelectEditCallback);
    AddPageContent(groups_);
    FillWithDecks(*groups_, ContentRectExceptPageControlHeight(ReadyContentRect(), INSET, INSET, INSET));
    // The page control is placed by the y of the groups, so it has to wait until FillWithDecks has
    // laid them out.
    SetPageControlY(groups_->y, INSET);
    // CheckGroup writes its findings into groups_, so the new view must already be there.
    SwipeCallback(CheckGroup(*group));
    // The number is kept for each page the player reaches, even when its group cannot fight.
    LastUseDeckService::SaveRoyalBattleDeckGroupNo(CurrentHorizontalPage);
  }

  // The view is updated in either case, so that an empty list of reasons reaches it too. Only
  // reasons make a group unusable; skills that cannot be invoked are shown but do not bar it.
  bool CheckGroup(const CardDeckListModel& group) const {
    const std::vector<std::string> reasons = DeckGroupUsableSpecification::UnusableReasonDescriptions(group);
    groups_->Update(reasons, [info = group.Info()] { AlertsFactory::CreateBattleDeckRule(*info, nullptr, false); });
    if (!reasons.empty()) return false;
    // One flag for each deck, in the order of AllDecks. If only the second of three decks has such
    // a skill, the view gets false, true, false.
    std::vector<bool> unInvokables;
    for (const CardDeck& deck : group.AllDecks())
      unInvokables.push_back(SkillUnInvokableDeckService::UnInvokableExists(deck->Cards()));
    groups_->ShowSkillUnInvokables(unInvokables);
    return true;
  }

  std::shared_ptr<DeckStore> store_;
  std::shared_ptr<DeckGroupsViewEdit> groups_;
};

class SelectRoyalBattleDeckGroupViewController final : public AbstractSelectPvPDeckViewController {
 public:
  using AbstractSelectPvPDeckViewController::AbstractSelectPvPDeckViewController;

 private:
  ScreenPtr MakePages() override {
    const auto pages = std::make_shared<SelectRoyalBattleDeckGroupPageViewController>(View(), store_);
    pages->SwipeCallback = WhileAlive([this](bool isUsable) { AllowSelect(isUsable); });
    pages->SelectEditCallback = WhileAlive([this] { EditGroup(); });
    return pages;
  }

  void EditGroup() {
    const auto closed = [this](game::Content::Name toContent) { OnDeckEdited(toContent); };
    PresentEventDeckModalNavigationController({.targetDeckKind = DeckKind::ROYAL_BATTLE,
                                               .targetPvPReadyType = ReadyType,
                                               .connectLiveServerOnDismiss = true,
                                               .clearAllMaterialsOnDestroy = true,
                                               .closed = WhileAlive(closed)},
                                              1);
  }

  // The group number has to be in the ready info before the search is pushed. Ready info of
  // another type is left alone, and 1 is written when the store names no group.
  void Next() override {
    if (auto* game = dynamic_cast<IPvPGameReadyInfo*>(layer_.ReadyInfo.get()))
      game->DeckGroupNo = store_->TargetRoyalDeckGroupNo().value_or(1);
    AbstractSelectPvPDeckViewController::Next();
  }
};

// --- With a friend

class PracticeBattlePreviewViewController final : public AbstractPvPReadyViewController {
 public:
  PracticeBattlePreviewViewController(PvPReadyNavigationController& layer, const PvPReadyConfirmDeckEventArgs& room)
      : AbstractPvPReadyViewController(layer, room.PvPType, Content::PVP_BATTLE_READY, "バトル準備",
                                       &layer.Container()),
        room_(room) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    LoopAnimationSynchronizer::Start();
    KeepAwake();
    AnnounceOpponent();
  }

  void Disappear(bool animated) override {
    AbstractPvPReadyViewController::Disappear(animated);
    ApplicationLock::Unlock();
    // The chooser is a screen of its own on another layer, so it has to be ended separately.
    CloseChooser();
  }

  // The question goes first: with the opponent gone there is nothing left to call off, and a late
  // yes would report a cancellation by the player.
  bool OnOpponentLeave() override {
    HideQuestion();
    Alert::Create(CANCEL_TITLE, "対戦相手により、対戦がキャンセルされました。");
    layer_.CancelPvPReady();
    return true;
  }

 private:
  // When these seconds are over the battle is not called off. The view reports ready with
  // isTimeout set, and the deck chosen by then is sent.
  static constexpr int TIMEOUT_SECONDS_BATTLE_INFO = 30;
  static constexpr const char* CANCEL_TITLE = "対戦中止";

  // Only the screen's own question has lost its sense. Others may wait for an answer.
  void HideQuestion() {
    if (question_) question_->Dismiss();
  }

  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    const DeckKind kind = Info().TargetDeckKind;
    const bool withTrialDecks = AllowsTrialDecks(ReadyType, Info());
    const std::vector<std::string> boardIds(1, room_.BoardId);
    BoardDetailListModel boards;
    try {
      // The board and the decks are awaited one after the other within one try, so a failure of
      // either ends in the same alert and the same failure reason.
      boards = co_await BoardAPIRepository::GetList(boardIds);
      const std::shared_ptr<DeckStore> store =
          co_await RetrieveDecksFor(ReadyType, kind, withTrialDecks, Info().ElementCorrection);
      myDecks_ = store->GetDeckListModel(kind);
      // Left null where trial decks are not allowed. FirstDeck and OpenChooser go by that null and
      // do not ask again.
      if (withTrialDecks) trialDecks_ = store->TrialDeckList;
    } catch (const APIErrorException& failure) {
      co_return ShowAPIError(failure.APIError, false, Failing(PvPFailureReason::API_ERROR));
    }

    // Takes whatever arguments an alert passes to its callback, so that it fits both alerts below.
    const auto thenFail = [fail = Failing(PvPFailureReason::API_ERROR)](auto&&...) { fail(); };
    // The order matters: FirstDeck dereferences myDecks_, and Build relies on a selected deck that
    // is not null.
    if (!myDecks_)
      Alert::Create(std::nullopt, MissingDecksMessage(kind), thenFail);
    else if (selectedDeck_ = FirstDeck(); !selectedDeck_)
      AlertsFactory::CreatePracticeBattleDeckNotExist(thenFail);
    else
      Build(boards.GetBoard(room_.BoardId));
  }

  // Null when he has none that may fight.
  CardDeck FirstDeck() const {
    // Looks first for the deck the player is shown by default, in the trial list only if there is
    // one and the display kind is a trial kind. That deck may be gone or unusable by now, so it is
    // tested before it is returned.
    const bool isTrialFirst =
        DeckDefinition::IsTrialDeck(FirstDisplayDeckService::GetDisplayDeckKind(trialDecks_.get()));
    const CardDeckListModel& list = trialDecks_ && isTrialFirst ? *trialDecks_ : *myDecks_;
    const CardDeck last = list.DeckByNo(FirstDisplayDeckService::GetFirstDisplayDeckNo(list, usable_, false));
    if (last && usable_.Usable(*last)) return last;
    // The fallback tries his own decks and then the trial ones. Of his own it takes one that is
    // usable, of the trial decks the one at index 0; a missing list is passed over. A deck counts
    // only if its number could be saved as the last used. With no usable deck of his own, for
    // instance, the answer is the trial deck at index 0.
    for (const CardDeckList& decks : {myDecks_, trialDecks_}) {
      const CardDeck deck = !decks              ? nullptr
                            : decks == myDecks_ ? usable_.GetUsableDeck(*decks)
                                                : decks->DeckAtIndex(0);
      if (deck && LastUseDeckService::SaveLastUseDeckNo(*decks, deck->No)) return deck;
    }
    return nullptr;
  }

  void Build(const BoardDetailModel* board) {
    // One footer button has two meanings. Pressed while the chooser is open, it only takes the
    // deck and returns to the plate; pressed again there, it completes. The end of the countdown
    // completes at once, even with the chooser open.
    const PracticeBattlePreviewView::Actions actions{
        .ready =
            WhileAlive([this](bool isTimeout) { chooser_ && !isTimeout ? CompleteDeckChoice() : CompleteReady(); }),
        .cancel = WhileAlive([this] { ConfirmCancel(); }),
        .showLeaderCard = WhileAlive([this] { ShowLeaderCardOf(*room_.Opponent); }),
        .changeDeck = WhileAlive([this] { OpenChooser(); })};
    view_ = &ShowView(std::make_shared<PracticeBattlePreviewView>(*room_.Opponent, board, actions));
    view_->ChangeDeck(selectedDeck_);
    view_->StartCountDown(TIMEOUT_SECONDS_BATTLE_INFO);
    // The back key leaves the chooser first, without taking its deck. Only on the plate does it
    // ask whether to call the battle off.
    OnBackKey([this] { chooser_ ? CloseChooser() : ConfirmCancel(); });
  }

  void ConfirmCancel() {
    // Kept so that HideQuestion can dismiss this alert and no other. Nothing here halts the
    // countdown while it is open; if that runs out, CompleteReady takes the question away and goes
    // on.
    question_ =
        &Alert::Create(CANCEL_TITLE, "このプレイヤーとの対戦を本当に\n中止してよいですか?", AlertLabel::POSITIVE,
                       AlertLabel::NEGATIVE, [cancel = Cancelling()](const CanvasAlert& alert, int) {
                         if (!alert.IsSelectPositive()) return;
                         Alert::Create(CANCEL_TITLE, "このプレイヤーとの対戦を中止しました。");
                         cancel();
                       });
  }

  void OpenChooser() {
    CloseChooser();
    chooser_ = std::make_shared<SelectBattleDeckViewController>(CameraHelper::PvPReadyLayer(), ReadyType, false,
                                                                trialDecks_ != nullptr, myDecks_, trialDecks_, nullptr);
    // Swiping through the chooser saves nothing. CompleteDeckChoice saves the number once the
    // player confirms, so leaving by the back key keeps both the selected deck and the last used
    // one.
    chooser_->IsSaveDeckNoOnSwipe = chooser_->IsIncompleteDeckEditable = false;
    chooser_->ContentDisplayRect = ReadyContentRect();
    chooser_->AppearAndEnter(false, Content::UNKNOWN, {});
    view_->SetChoosingDeck(true);
  }

  // May be called with no chooser open, as OpenChooser does to be sure there is only one, and
  // before Build has made the view.
  void CloseChooser() {
    EndScreen(chooser_);
    CardDetailFactory::Destroy();
    if (view_) view_->SetChoosingDeck(false);
  }

  void CompleteDeckChoice() {
    // Without a chooser there is no list, so the selected deck stays as it is. The same holds for
    // a missing or unusable deck in the chooser, which is closed all the same.
    const CardDeckList decks = chooser_ ? chooser_->GetCurrentDeckList() : nullptr;
    if (const CardDeck deck = decks ? chooser_->GetCurrentDeck() : nullptr; deck && usable_.Usable(*deck)) {
      LastUseDeckService::SaveLastUseDeckNo(*decks, deck->No);
      view_->ChangeDeck(selectedDeck_ = deck);
    }
    CloseChooser();
    LoopAnimationSynchronizer::Start();
  }

  // The open choice is taken before the deck is handed over, so at a timeout the deck just in view
  // fights if it is usable. The screen is locked and the back key made idle before SetOwnDeck,
  // because from then on the player can change neither his deck nor his mind here.
  void CompleteReady() {
    HideQuestion();
    CompleteDeckChoice();
    view_->Lock(true);
    OnBackKey([] {});
    layer_.SelectedDeck = selectedDeck_;
    layer_.Ready.SetOwnDeck(selectedDeck_);
  }

  const PvPReadyConfirmDeckEventArgs room_;
  const DeckUsableSpecification usable_{};
  CardDeckList myDecks_, trialDecks_;
  // Never null once Build has run: FirstDeck found it, and only a usable deck replaces it.
  CardDeck selectedDeck_;
  Handle<PracticeBattlePreviewView> view_;
  Handle<Alert> question_;  // whether to call the battle off
  // Set just while the player is choosing. The footer button and the back key decide by it what
  // they do.
  std::shared_ptr<SelectBattleDeckViewController> chooser_;
};

}  // namespace

ScreenPtr MakeSelectDeck(PvPReadyNavigationController& layer, PvPReadyType type) {
  if (PvPReadyDefinitionExtentions::IsRoyalBattle(type))
    return std::make_shared<SelectRoyalBattleDeckGroupViewController>(layer, type);
  return std::make_shared<SelectPvPDeckViewController>(layer, type);
}

ScreenPtr MakePracticeBattlePreview(PvPReadyNavigationController& layer, const PvPReadyConfirmDeckEventArgs& room) {
  return std::make_shared<PracticeBattlePreviewViewController>(layer, room);
}

}  // namespace game

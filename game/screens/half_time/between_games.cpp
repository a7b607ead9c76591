// The screen between the games of a series. It reads in the order in which the player meets it: load, build, react.
//
// It stands in the battle scene, in a stack of its own, and ends when the battle says so.
#include "game/ui/frame/bridge/between_games.h"

#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/versus.h"
#include "game/screens/half_time/deck_pages.h"
#include "game/screens/half_time/half_time.h"
#include "game/screens/half_time/match_up_views.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/selection/element_corrections.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The battle scene has none of it.
const std::vector<LinkageSWF::Entry> ARTWORK = {LinkageSWF::COMMON_CARDTYPE,
                                                LinkageSWF::COMMON_ICON,
                                                LinkageSWF::COMMON_SEASONMATCH_PLATE_S,
                                                LinkageSWF::COMMON_SKILL_ICON,
                                                LinkageSWF::CARD_DETAIL,
                                                LinkageSWF::DECK,
                                                LinkageSWF::FRIEND,
                                                LinkageSWF::MAIN_ASSETS,
                                                LinkageSWF::MAIN_PIECE,
                                                LinkageSWF::PVP_READY,
                                                LinkageSWF::ROYAL_BATTLE_DETAIL,
                                                LinkageSWF::ROYAL_BATTLE_GAME_READY,
                                                LinkageSWF::SEASONMATCH_INFO_PLATE,
                                                LinkageSWF::TAG_CELL};

constexpr const char* MATCH_UP_TITLE = "対戦準備";
constexpr const char* DECKS_TITLE = "デッキ選択";

// Only L3 gets the championship look; every other type falls back to the royal battle one.
ScreenLook LookOf(PvPReadyType type) {
  const bool isChampionship = type == PvPReadyType::L3;
  return {.PreferredNavigationBarStyle = isChampionship ? NavigationBarStyle::RED : NavigationBarStyle::GRAY,
          .PreferredNavigationBarTitleIcon =
              isChampionship ? NavigationBarTitleIcon::SKARVEL_TOP : NavigationBarTitleIcon::ROYAL_BATTLE,
          .PreferredNavigationBarSubTitle = isChampionship ? "チャンピオン" : "ロイヤルバトル"};
}

class RoyalBattleGameNavigationController final : public AppNavigationController {
 public:
  explicit RoyalBattleGameNavigationController(DisplayObjectContainer& container)
      : AppNavigationController(container,
                                {.bar = NavigationBarKind::PLAIN, .look = {.SafeAreaFillersRequired = true}}) {
    // Index 0 puts the background behind the bar and the screens.
    View().AddChildAt(std::make_shared<BackgroundView>(), 0);
    NavigationBar()->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT;
    NavigationBar()->SetHiddenBackButton(true);
  }
};

// Enter loads, AddViews builds, and Choose hands the decision to the battle. At most one of
// matchUp_ and deckPages_ is set, because showing either page first ends the other. The chosen
// deck is kept in decks_, so it survives the change of pages.
class RoyalBattleGamePreviewContainerViewController final : public AppViewController {
 public:
  RoyalBattleGamePreviewContainerViewController(DisplayObjectContainer& container, const BetweenGamesFlow& flow)
      : AppViewController(container, game::Content::PVP_BATTLE_READY,
                          flow.situation.BattlePrepare.IsFirstRound() ? MATCH_UP_TITLE : DECKS_TITLE,
                          LookOf(flow.readyType)),
        readyType_(flow.readyType),
        situation_(flow.situation),
        decks_(std::make_shared<SeriesDecks>(flow.deckGroupNo, flow.situation)),
        opened_(flow.opened),
        chosen_(flow.chosen) {}

  void Destroy() override {
    RemoveMatchUp();
    // The pages go before the base class tears down the view they stand in. Ending them also
    // writes the shown deck back to decks_.
    EndDeckPages();
    CloseCorrections();
    EndView(footer_);
    EndView(switch_);
    EndView(progress_);
    AppViewController::Destroy();
  }

  // Freezes the screen without removing it. It runs after the player's decision, and the battle
  // can call it through the flow's handle at any time, even while Enter is still loading; hence
  // the null checks. The open question and the card detail are closed too, so that nothing stays
  // in front of the waiting message.
  void Disable() {
    if (deckPages_) deckPages_->Disable();
    if (matchUp_) matchUp_->Lock(true);
    if (switch_) switch_->Disable();
    if (footer_) footer_->ShowWaitingMessage();
    if (question_) question_->Dismiss();
    CardDetailFactory::Destroy();
  }

 private:
  // --- load

  Task<> Enter() override {
    // Tries until both loads succeed. After an API error the player sees the message first, then
    // both steps run again; other exceptions leave the loop and Enter.
    for (bool isLoaded = false; !isLoaded;) {
      Task<> telling;
      try {
        co_await LoadSwfBundles(ARTWORK);
        co_await decks_->Load();
        isLoaded = true;
      } catch (const APIErrorException& failure) {
        // C++ forbids co_await inside a catch block, so the message is only started here and
        // awaited after it.
        telling = ShowAPIErrorAsync(failure.APIError);
      }
      if (telling) co_await telling;
    }
    NavigationController()->NavigationBar()->SetTitleIcon(Look.PreferredNavigationBarTitleIcon);  // it has come by now
    AddViews();
    // Called once the views stand, so whoever waits for it finds a complete screen.
    opened_();
  }

  // --- build

  void AddViews() {
    // The order matters: PageRect measures from progress_, and both pages talk to switch_, so the
    // page itself comes last.
    const ImmutableRoyalBattlePrepareModel& next = situation_.BattlePrepare;
    // A series of a single game has no progress bar. progress_ then stays null, and PageRect
    // starts right below the navigation bar.
    if (situation_.IsMultipleBattleRound()) {
      progress_ = View().AddChild(std::make_shared<RoyalBattleGameProgressView>(
          situation_.GameProgress, next.BattleRound, next.IsBo3FinalRound()));
      progress_->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * progress_->scaleX) / 2;
      progress_->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H;
    }
    AddFooter();
    switch_ = View().AddChild(std::make_shared<RoyalBattleSwitchFooterView>(
        RoyalBattleSwitchFooterView::Actions{.elementCorrection = [this] { OpenCorrections(); },
                                             .decks = [this] { ShowDecks(true); },
                                             .preview = [this] { ShowMatchUp(true); }}));
    // The bar begins where the page area ends; PageRect has already left room for it and for the
    // footer.
    switch_->y = PageRect().Bottom();
    // The first round opens on the match-up, later ones on the decks, in both cases without
    // sliding in.
    next.IsFirstRound() ? ShowMatchUp(false) : ShowDecks(false);
    // The balloon hangs on the button that leads to the decks, which is the one in view only while
    // the match-up is shown.
    if (next.IsFirstRound()) switch_->ShowDeckChangeBalloon();
  }

  void AddFooter() {
    // Surrender is offered only in a series of several games and only for RB. Otherwise its action
    // is an empty function and the footer uses the clip without that button.
    const bool maySurrender = situation_.IsMultipleBattleRound() && readyType_ == PvPReadyType::RB;
    const auto complete = [this] { Complete(); };
    const auto surrender = [this] { AskToSurrender(); };
    const PvPReadyCountDownFooter::Actions actions{complete, maySurrender ? surrender : std::function<void()>(),
                                                   complete};
    footer_ = View().AddChild(std::make_shared<PvPReadyCountDownFooter>(
        LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY,
                                    maySurrender ? "PvPReadySurrenderFooter" : "PvPReadyCompleteFooter"),
        "surrender_btn", actions));
    // This only greys the button. A tap still reaches AskToSurrender, which then explains why it
    // is refused.
    if (!situation_.IsCancelableBattleRound()) footer_->SetSecondaryButtonColor(UIButtonColor::DISABLED_COLOR);
    footer_->StartCountDown(ImmutableRoyalBattleGameModel::SelectDeckLimitSeconds);
  }

  // What remains between the bars at the top and the footers at the bottom. It is worked out anew
  // on each call, so progress_ must already be in place.
  Rectangle PageRect() const {
    const float top =
        progress_ ? progress_->y + progress_->height() : LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H;
    return LayoutUtils::CalculateContentRect(
        top, LayoutUtils::PVP_READY_FOOTER_H + RoyalBattleSwitchFooterView::BaseHeight(), false, true);
  }

  // --- the two pages

  void ShowMatchUp(bool animated) {
    // Ending the deck pages stores the deck last shown, so this must precede the read of
    // decks_->Selected() below.
    EndDeckPages();
    SetTitle(MATCH_UP_TITLE);
    switch_->SwitchToDeckButton(decks_->Selected());
    const ImmutableRoyalBattlePrepareModel& next = situation_.BattlePrepare;
    const UserModel& me = UserManager::Instance().User();
    // An opponent without a leader card leaves the tap without effect; the player's own side below
    // does the same.
    const auto showOpponents = [leader = next.OpponentDetail.LeaderCard] {
      if (leader) CardDetailFactory::PresentOther(leader, std::nullopt, nullptr);
    };
    const auto showOwn = [leader = me.LeaderCard] {
      if (leader) CardDetailFactory::PresentOther(leader, std::nullopt, nullptr);
    };
    matchUp_ =
        View().AddChildAt(std::make_shared<RoyalBattleGameReadyView>(
                              PageRect(), readyType_,
                              RoyalBattleGameReadyView::Side{next.OpponentDetail, next.OpponentInfo, showOpponents},
                              RoyalBattleGameReadyView::Side{me, next.PlayerInfo, showOwn}),
                          0);
    if (animated) SlideIn(*matchUp_, -1);
    matchUp_->StartVsIconAnimation();
  }

  void RemoveMatchUp() { EndView(matchUp_); }

  // The reverse of ShowMatchUp. The new pages get the shared decks_ and open on the deck selected
  // there.
  void ShowDecks(bool animated) {
    RemoveMatchUp();
    SetTitle(DECKS_TITLE);
    switch_->SwitchToPreviewButton();
    deckPages_ = std::make_shared<RoyalBattleGameSelectDeckViewController>(View(), decks_, PageRect());
    deckPages_->AppearAndEnter(animated, game::Content::UNKNOWN, {});
    if (animated) SlideIn(deckPages_->View(), 1);
  }

  void EndDeckPages() {
    // The member is emptied first, so a second call finds nothing to end. Disappear has to run
    // before Destroy, as it is the step that saves the shown deck.
    const auto pages = std::exchange(deckPages_, nullptr);
    if (!pages) return;
    pages->Disappear(false);
    pages->Destroy();
  }

  // Starts the page 60 units to one side, transparent, and brings it back to where it stood. With
  // x at 0 and side -1 it travels from -60 to 0; side 1 comes from the right.
  static void SlideIn(AppDisplayObjectContainer& page, float side) {
    constexpr float WAY = 60, SECONDS = 0.35f;
    const float x = page.x;
    page.x += side * WAY;
    page.alpha = 0;
    page.MoveTo(x, page.y, SECONDS);
    page.FadeIn(&page);
  }

  void SetTitle(const char* title) {
    Title = title;
    // Title keeps the text even when no navigation controller is there to show it.
    if (NavigationController()) NavigationController()->SetTitle(Title);
  }

  // --- the corrections

  void OpenCorrections() {
    constexpr float DIMMED = 0.8f;
    // Closes an earlier overlay first, so there are never two.
    CloseCorrections();
    corrections_ = View().AddChild(std::make_shared<AppDisplayObjectContainer>());
    const auto background = corrections_->AddChild(std::make_shared<BackgroundView>(DIMMED));
    // The dimmed background is itself the button: a tap on it closes the table.
    closeCorrections_ = std::make_shared<UIButtonSwf>(*background, [this](UIButtonSwf&) { CloseCorrections(); });
    closeCorrections_->PressedColor = UIButtonColor::DEFAULT_COLOR;
    const auto table = corrections_->AddChild(
        std::make_shared<RoyalBattleElementCorrectionView>(situation_.RoyalBattleInfo.ElementCorrections));
    const float scale = LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR;
    AppDisplayObjectContainer::Scale(*table, scale);
    // The bounds are in the table's own coordinates, before scaling, so the centre is multiplied
    // by the scale. With art.x 10, width 600 and scale 0.5 the centre lies at 310 * 0.5 = 155, and
    // x becomes STAGE_W / 2 - 155.
    const Rectangle art = table->GetBounds(table.get()), page = PageRect();
    table->x = LayoutUtils::STAGE_W / 2 - (art.x + art.width / 2) * scale;
    table->y = page.y + page.height / 2 - (art.y + art.height / 2) * scale;
  }

  void CloseCorrections() {
    // The tap on this very button leads here too, so the member is cleared before the button is
    // destroyed.
    if (const auto button = std::exchange(closeCorrections_, nullptr)) button->Destroy();
    EndView(corrections_);
  }

  // --- his decision

  void Complete() {
    // The time used, not the time left: a limit of 60 with 45 remaining would give 15. It is read
    // before Disable switches the footer to its waiting message.
    const int seconds = ImmutableRoyalBattleGameModel::SelectDeckLimitSeconds - footer_->RestSeconds();
    CloseCorrections();
    // Must come before Choose: it makes the deck pages store the deck in view, which SelectedNo
    // then returns.
    Disable();
    Choose({decks_->SelectedNo(), seconds});
  }

  void AskToSurrender() {
    constexpr const char* TITLE = "降参";
    if (!situation_.IsCancelableBattleRound()) {
      // The question is kept in question_ so that Disable can dismiss it if the battle moves on
      // first.
      question_ = &Alert::Create(TITLE, "1試合目で降参することはできません。");
      return;
    }
    const std::string message = "まだ" + NumberText(situation_.BattlePrepare.RestBattleRound()) +
                                "戦残っていますが、この対戦相手に降参しますか?\n"
                                "※降参するとこのバトルは終わり、あなたの敗北になります。";
    const auto answer = [this](const CanvasAlert& alert, int) {
      if (!alert.IsSelectPositive()) return;
      Disable();
      // An empty choice stands for surrender; Complete is the one that fills in a deck and the
      // seconds.
      Choose({});
    };
    question_ = &Alert::Create(TITLE, message, AlertLabel::POSITIVE, AlertLabel::NEGATIVE, WhileAlive(answer));
  }

  // Only the first decision goes out. chosen_ is emptied before the call, so a later tap or a
  // second Complete does nothing.
  void Choose(const SeriesDeckChoice& choice) {
    if (const auto chosen = std::exchange(chosen_, nullptr)) chosen(choice);
  }

  const PvPReadyType readyType_;
  // The screen's own copy, so references into it, such as BattlePrepare, hold as long as the
  // screen does.
  const ImmutableRoyalBattleGameModel situation_;
  const std::shared_ptr<SeriesDecks> decks_;
  std::function<void()> opened_;
  std::function<void(const SeriesDeckChoice&)> chosen_;
  std::shared_ptr<RoyalBattleGameProgressView> progress_;
  std::shared_ptr<PvPReadyCountDownFooter> footer_;
  std::shared_ptr<RoyalBattleSwitchFooterView> switch_;
  std::shared_ptr<RoyalBattleGameReadyView> matchUp_;
  std::shared_ptr<RoyalBattleGameSelectDeckViewController> deckPages_;
  std::shared_ptr<AppDisplayObjectContainer> corrections_;
  std::shared_ptr<UIButtonSwf> closeCorrections_;
  Handle<Alert> question_;
};

// Both handle functions are set before the screen is pushed, so the battle can call them as soon
// as it starts to load.
void Open(const BetweenGamesFlow& flow) {
  CameraHelper::SetFallbackModalLayer(&flow.container);
  const auto stack = std::make_shared<RoyalBattleGameNavigationController>(flow.container);
  stack->AppearAndEnter(false, Content::UNKNOWN, {});
  const auto screen = std::make_shared<RoyalBattleGamePreviewContainerViewController>(stack->ContentView(), flow);
  // Held weakly, so the handle doesn't keep the screen alive, and a call after its end does
  // nothing.
  flow.handle->disable = [weak = std::weak_ptr(screen)] {
    if (const auto open = weak.lock(); open && !open->IsDestroyed()) open->Disable();
  };
  // This one holds the stack strongly and so keeps it alive until the battle lets go of the
  // function. The modal layer is reset last, once everything that might use the container has been
  // taken down.
  flow.handle->destroy = [stack] {
    CardDetailFactory::Destroy();
    stack->Disappear(false);
    stack->Destroy();
    CameraHelper::SetFallbackModalLayer(nullptr);
  };
  stack->PushViewController(screen);
}

}  // namespace

void RegisterHalfTime() {
  Flows::Register<BetweenGamesFlow>(Open);
}

}  // namespace game

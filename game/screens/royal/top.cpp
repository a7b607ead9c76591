// The top of the royal battle. It reads in the order in which the player meets it: agree, ask, build, react.
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/modes/royal_battle.h"
#include "game/screens/royal/reports.h"
#include "game/screens/royal/royal.h"
#include "game/screens/royal/term_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/stock_challenges.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char* TITLE = "ロイヤルバトル";
constexpr const char* TERMS =
    "ロイヤルバトルでは通常のゲーム時と異なる遊び方を楽しんでいただくため、\nゲームバランス調整のためにスキルバッジに"
    "よるキャラ駒の能力調整、特定のキャラ駒の使用禁止、その他のルール設定をしております。\n"
    "また2022年4月実施のアップデートで同デッキ使用制限が追加されました。\n"
    "ゲームバランス調整の内容や運用ルールは適宜更新されますので、本利用条件およびロイヤルバトルのルールに同意の上ご利用"
    "ください。";
constexpr const char* DEVICES =
    "ロイヤルバトルでは推奨機種について同意の上ご利用ください。\n\n【ロイヤルバトル推奨機種】\niOS10.0以上\n"
    "(CPU64bit、RAM2.0GB以上)\n\n【注意事項】\n推奨機種の性能に満たない端末では、ロイヤルバトルの利用の際に、"
    "アプリケーションの停止、終了等といった事象が発生することがあります。そのため、ロイヤルバトルのご利用にあたっては、"
    "推奨機種以上の性能を有する端末でのご利用をお願いいたします。";

// Runs the entrance as one coroutine, Enter, and then reacts to taps on the views that AddViews
// has built. The views come and go, with the deck editor for one, while `info_`, `challenges_` and
// `scrollY_` stay, so the screen can be rebuilt without the server and at the same scroll
// position. Callbacks read `info_` when they are called. Setting it to null is the way to force a
// new request, and the views have to be gone by then.
class RoyalBattleTopViewController : public RebuiltViewController {
 public:
  explicit RoyalBattleTopViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, game::Content::ROYAL_BATTLE, TITLE,
                              {.PreferredNavigationBarStyle = NavigationBarStyle::GRAY,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::ROYAL_BATTLE,
                               .ProfileHeaderHidden = false}),
        challenges_(std::make_shared<StockChallengeUseCase>()) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    using Items = NavigationBar::RightItems;
    if (NavigationBar* bar = GetNavigationBar()) {
      // Set at each Appear, because Disappear clears them; the bar would otherwise keep buttons
      // that belong to this screen.
      bar->SetRightItems(Items{std::make_shared<NavigationBarRightItemDetail>(WhileAlive([this] { OpenRules(); })),
                               std::make_shared<NavigationBarRightItemHint>(WhileAlive([] { ShowHint(); }))});
    }
  }

  void Disappear(bool animated) override {
    if (NavigationBar* bar = GetNavigationBar()) bar->SetRightItems();
    RebuiltViewController::Disappear(animated);
  }

 private:
  // --- entering

  Task<> Enter() override {
    // Has to be finished before AddViews, whose clips come from these bundles.
    co_await LoadSwfBundles(LinkageSWF::ROYAL_BATTLE_DETAIL, LinkageSWF::STOCK_CHALLENGE, LinkageSWF::BATTLE_COMMON);
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_ROYALBATTLE);
    // Whoever declines leaves the screen before the server is asked for anything.
    if (const bool hasAgreed = co_await Agree(); !hasAgreed) co_return Pop();

    co_await RetrieveInfo();
    // The exchange empties `results_` before they are shown, so a later Enter does not tell them a
    // second time.
    if (const auto results = std::exchange(results_, std::nullopt)) {
      // When the messages have led elsewhere, no views are built here.
      if (const bool staysHere = co_await ResultMessagesController::PresentAt(*this, *results); !staysHere) co_return;
    }
    // For a visit meant for the badge list, which goes on top of this screen. If the push does not
    // succeed, the top is built as usual.
    if (DestinationContent == game::Content::ROYAL_BATTLE_SKILL_BADGE_LIST && Push(DestinationContent)) co_return;
    AddViews();
  }

  static Task<bool> Agree() {
    const TutorialFlag& flag = TutorialFlagList::ROYALBATTLE_AGREE_ALERT;
    // A completed flag skips both agreements.
    if (flag.IsCompleted()) co_return true;
    // The first agreement gets no flag, and the second gets it: accepting the terms but declining
    // the devices is not enough to enter, and declining the terms skips the second question.
    if (const bool hasAgreed = co_await AgreementController::Present("ロイヤルバトル\nについて", TERMS, nullptr);
        !hasAgreed)
      co_return false;
    co_return co_await AgreementController::Present("", DEVICES, &flag);
  }

  // Once: whoever comes back finds what he has left.
  Task<> RetrieveInfo() {
    if (info_) co_return;
    // Taken before the request and not after it. If midnight passes while the answer is on its
    // way, StartUnlessClosed still sees that the day has changed.
    askedAt_ = APIClock::Now();
    info_ = std::make_unique<RoyalBattleInfoModel>(
        co_await AskForNews<ReadNow<RoyalBattleInfoModel>>(Endpoints::RoyalBattleInfoAPI()));
    results_ = info_->Result;
    // An id of 0 or less is no real challenge, and the use case is then left without one. The
    // answer brings at most one, which is the one that the top shows.
    if (const auto& stock = info_->StockChallenge; stock && stock->Challenge.Id > 0)
      challenges_->SetChallenges({stock->Challenge}, stock->ChangeableCount);
  }

  // --- the views

  void AddViews() {
    // Also runs when the deck editor closes, so whatever is still there has to go first.
    RemoveViews();
    // One time for the term, the banners and the views, so that they cannot disagree at the edge
    // of a term.
    const double now = APIClock::Now();
    const BattleScheduleModel* term = info_->ScheduleList.GetNow(now, true);
    // Before the scroll view, whose lower edge depends on the footer's height. Outside battles
    // there is no footer, and the full height is used.
    if (term && term->Term == BattleScheduleTerm::BATTLE) AddFooter(now);
    Rectangle rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
    const float bottom = rect.Bottom() - (footer_ ? footer_->BaseHeight() : 0);
    if (const std::vector<BannerModel> banners = info_->CurrentBanners(now); !banners.empty()) {
      constexpr float INTERVAL = 5;
      banners_ = View().AddChild(std::make_shared<SlideBannerWithFrameView>(
          banners, SlideBannerWithFrameView::FrameColor::RED, INTERVAL,
          [this](const BannerModel& banner) { PresentModalWebViewController(*this, {.url = banner.Link}); }));
      banners_->Layout(LayoutUtils::CONTENT_SCALE(), rect.y, LayoutUtils::PSD_CONTENT_TOP_MARGIN);
      // The content begins where the banners end. `bottom` was fixed before: with it at 900 and
      // the banners ending at 220, the scroll view is 680 high.
      rect.y = banners_->y + banners_->height();
    }

    view_ = std::make_shared<RoyalBattleTermView>(*info_, now, *challenges_, Actions());
    const float margin = LayoutUtils::CONTENT_TOP_MARGIN, scale = rect.width / LayoutUtils::PSD_W;
    // At index 0, so it lies beneath the footer and the banners, which were added before it.
    scroll_ = View().AddChildAt(std::make_shared<ScrollView>(LayoutUtils::STAGE_W, bottom - rect.y, margin, margin), 0);
    scroll_->y = rect.y;
    scroll_->AddItem(view_, scale);
    // The scroll view is as wide as the stage and the content may be narrower: for a stage of 1000
    // and a content of 900, it starts at 50.
    view_->x = (LayoutUtils::STAGE_W - rect.width) / 2;
    scroll_->SetContentSize(LayoutUtils::STAGE_W, view_->height(), true);
    scroll_->SetMaskEnabled(true);
    // Comes after SetContentSize, which gives the range to scroll in, and before the callback,
    // which would write the position back. On the first visit there is nothing to restore.
    if (scrollY_) scroll_->SetScrollY(*scrollY_);
    scroll_->ScrollCallback = [this](float y) { scrollY_ = y; };
  }

  // Touches the views alone; the answer of the server, the challenges and the scroll position are
  // kept for the next AddViews.
  void RemoveViews() override {
    EndView(view_);
    EndView(scroll_);
    EndView(banners_);
    EndView(footer_);
  }

  // The dark button still takes taps: it tells when the next battles begin.
  void AddFooter(double now) {
    using Balloon = RoyalBattleModeBalloon::BalloonType;
    // The start button keeps this mode for as long as the footer lives. StartUnlessClosed guards
    // against a change of day in between.
    const RoyalBattleGameMode mode = info_->CurrentGameMode(now);
    footer_ = View().AddChild(std::make_shared<BattleStartFooterView>(
        DeckKind::ROYAL_BATTLE, [this] { EditDecks(); }, [this, mode] { StartUnlessClosed(mode); }, true));
    footer_->Update(info_->Stamina, 0);
    footer_->UpdateRoyalBattleModeBalloon(mode == RoyalBattleGameMode::BO1   ? Balloon::BO1
                                          : mode == RoyalBattleGameMode::BO3 ? Balloon::BO3
                                                                             : Balloon::NOGAME);
    if (mode == RoyalBattleGameMode::NONE) footer_->ChangeDarkStartButton(true, true);
  }

  RoyalBattleTermActions Actions() {
    RoyalBattleTermActions actions;
    // Each action looks at `info_` at the tap, so it sees the answer that is current then.
    actions.ranking = [this] { Push(MakeRoyalBattleRanking(Container(), *info_)); };
    actions.medalShop = [] { MainSceneHelper::SelectTab(TabContent::SHOP, game::Content::SHOP_ROYAL_MEDAL_CARD); };
    actions.report = [this] { Run(ShowReports(), OnFailure::STAY); };
    // Passes the use case itself and not a copy of its challenges, so both screens work on the
    // same state.
    actions.challengeList = [this] { Push(MakeStockChallengeList(Container(), challenges_)); };
    // The index is ignored, since the block has a single challenge. `info_->StockChallenge` is set
    // whenever this can be tapped, because the block is not built without it.
    actions.changeChallenge = [this](int) {
      AlertsFactory::CreateComfirmChangeStockChallenge(challenges_->ChangeableCount(), info_->StockChallenge->ToTime,
                                                       WhileAlive([this](const auto& alert, int) {
                                                         if (alert.IsSelectPositive())
                                                           Run(ChangeChallenge(), OnFailure::STAY);
                                                       }));
    };
    return actions;
  }

  void OpenRules() {
    // The bar is there before the answer is, and a tap in that time does nothing.
    if (info_) PresentModalWebViewController(*this, {.url = info_->DescURL});
  }
  static void ShowHint() { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_ROYALBATTLE); }

  Task<> ShowReports() {
    // Held until the menu has been presented, so it spans the whole request.
    const InputLock lock;
    const RoyalBattleReportListModel list =
        co_await Endpoints::RoyalBattleReportAPI().SendAsync<RoyalBattleReportListModel>();
    PresentRoyalBattleReportMenu(list.Reports, WhileAlive([this](const std::string& termId) {
                                   Push(MakeRoyalBattleReport(Container(), termId));
                                 }));
  }

  Task<> ChangeChallenge() {
    const InputLock lock;
    // Index 0 is the challenge that the block shows, the same that UpdateChallenge takes with
    // FirstChallenge.
    co_await challenges_->ChangeChallenge(0);
    view_->UpdateChallenge(*challenges_);
  }

  void EditDecks() {
    // The views are taken down while the editor is open and built again in `closed`, which also
    // picks up a term that has changed meanwhile.
    RemoveViews();
    EventDeckScreen decks{.targetDeckKind = DeckKind::ROYAL_BATTLE,
                          .targetPvPReadyType = PvPReadyType::RB,
                          .connectLiveServerOnDismiss = true};
    decks.closed = WhileAlive([this](game::Content::Name toContent) {
      // UNKNOWN means that the editor was closed without a destination. With one, another screen
      // follows, and the views are left down.
      if (toContent == game::Content::UNKNOWN) AddViews();
    });
    PresentEventDeckModalNavigationController(std::move(decks));
  }

  // --- starting a series

  void StartUnlessClosed(RoyalBattleGameMode mode) {
    const double now = APIClock::Now();
    // The order of the checks matters: a change of day goes first, because the maintenance status
    // and the mode both come from an answer that is then out of date. The remaining cases tell of
    // maintenance, start, or name the next battle; with no next battle the tap has no effect.
    const BattleScheduleModel* term = info_->ScheduleList.GetNow(now, true);
    const bool isBattleTerm = term && term->Term == BattleScheduleTerm::BATTLE;
    // Asked at 23:59 and tapped at 00:01 counts as another day, though just two minutes have
    // passed.
    if (isBattleTerm && !DateTimeUtils::IsSameLocalDate(askedAt_, now)) {  // each day has a mode of its own
      Alert::Create(TITLE, "日付が切り替わりました。もう一度お試しください。", WhileAlive([this](auto&&...) {
                      RemoveViews();
                      // Makes RetrieveInfo ask again, as it returns at once while there is an
                      // answer. The views go first, since their callbacks read it.
                      info_ = nullptr;
                      EnterAnew(OnFailure::POP);
                    }));
    } else if (info_->Status.IsMaintenance) {
      Alert::Create("メンテナンス中", info_->Status.Message);
    } else if (mode != RoyalBattleGameMode::NONE) {
      Start();
    } else if (info_->HasNextBttle()) {
      Alert::Create(TITLE,
                    "ただいま休戦期間中です。\n次は、" +
                        DateTimeUtils::FormatFromUnixTime(info_->NextBattleFromTime, true, "yyyy/MM/dd HH:mm:ss") +
                        "から!");
    }
  }

  void Start() {
    // Looked up again with the present time: the term can have ended since the footer was built,
    // even on the same day.
    const BattleScheduleModel* term = info_->ScheduleList.GetNow(APIClock::Now(), true);
    if (!term || term->Term != BattleScheduleTerm::BATTLE) {
      // Without a term at all, the alert gets UNKNOWN and an end time of 0.
      AlertsFactory::CreateOutOfBattleScheduleTerm(info_->TermName, term ? term->Term : BattleScheduleTerm::UNKNOWN,
                                                   term ? term->ToTime : 0);
      return;
    }
    CheckCanPlayBattle(*this, info_->Stamina, WhileAlive([this](BattleDisableReason reason) {
      // Any reason but OK ends in ConnectPvP, and no series is started.
      if (reason != BattleDisableReason::OK) return ConnectPvP();
      PvPReadyHelper::StartRoyalBattle(std::make_shared<RoyalBattleReadyInfoModel>(info_->TermId, info_->Date));
    }));
  }

  std::shared_ptr<StockChallengeUseCase> challenges_;  // also that of their list
  std::unique_ptr<RoyalBattleInfoModel> info_;
  // Compared by day with the time of a tap on start.
  double askedAt_ = 0;
  std::optional<ResultMessageListModel> results_;  // until they are told
  std::shared_ptr<BattleStartFooterView> footer_;
  std::shared_ptr<SlideBannerWithFrameView> banners_;
  std::shared_ptr<ScrollView> scroll_;
  std::shared_ptr<RoyalBattleTermView> view_;
  // Empty until the player has scrolled for the first time.
  std::optional<float> scrollY_;
};

}  // namespace

// Covers the screen and the announcement of a term's result, so one call sets up both.
void RegisterRoyalBattleScreens() {
  Screens::Register(Content::ROYAL_BATTLE, Screens::Maker<RoyalBattleTopViewController>);
  RegisterRoyalBattleResult();
}

}  // namespace game

// The top of the season match. It reads in the order in which the player meets it: agree, ask, build, react.
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/modes.h"
#include "game/models/decks/mode_rules.h"
#include "game/screens/class_match/class_match.h"
#include "game/screens/class_match/reports.h"
#include "game/screens/class_match/top_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/widgets/lists/list_places.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char *TITLE = "シーズンマッチ", *AFTER_GLORY_MODE_BATTLE = "after_glory_mode_battle";
constexpr const char* TERMS =
    "シーズンマッチでは通常のゲーム時と異なる遊び方を楽しんでいただくため、ゲームバランス調整のためにスキルバッジによ"
    "るキャラ駒の能力調整、特定のキャラ駒の使用禁止、その他のルール設定をしております。ゲームバランス調整の内容や運用"
    "ルールは適宜更新されますので、本利用条件およびシーズンマッチのルールに同意の上ご利用ください。";
constexpr const char* RULE_CHANGE =
    "2022年2月実施のアップデート以降、シーズン専用デッキへのデッキルール追加と適用クラスの変更がありました。\n"
    "また2022年4月実施のアップデートで同デッキ使用制限が追加されました。\n"
    "詳細をご確認いただき同意の上ご利用ください。";

// Enter asks the server and fills mode_; AddViews builds view_ from it; the taps come back through
// Actions. The views can be taken down and rebuilt from the same mode_, as around deck editing,
// while LookAnew goes through the whole entry again and replaces both.
class ClassMatchTopViewController : public RebuiltViewController {
 public:
  explicit ClassMatchTopViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, game::Content::CLASS_MATCH_TOP, TITLE,
                              {.PreferredNavigationBarStyle = NavigationBarStyle::NAVY,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SEASON_MATCH,
                               .ProfileHeaderHidden = false}) {}

  void Disappear(bool animated) override {
    // The detail and hint buttons were set by AddViews with callbacks into this screen, so they
    // leave the bar with it.
    if (NavigationBar* bar = GetNavigationBar()) bar->SetRightItems();
    RebuiltViewController::Disappear(animated);
  }

 private:
  // --- entering

  Task<> Enter() override {
    // An API error from any step of the entry ends up in the catch below. Other exceptions pass
    // through to the caller.
    Task<> entering = EnterUnlessUndecided(CurrentNavigationOptions.Tag == AFTER_GLORY_MODE_BATTLE);
    try {
      co_await entering;
    } catch (const APIErrorException& failure) {
      ShowModeAPIError(*this, failure.APIError, true);
    }
  }

  // The order matters: artwork first, then the agreement, and only then the request, so a player
  // who declines is sent back before the server is asked. Each later step needs mode_, and the
  // tutorial at the end needs view_ too.
  Task<> EnterUnlessUndecided(bool isAfterGloryModeBattle) {
    co_await LoadSwfBundles(LinkageSWF::CLASSMATCH, LinkageSWF::SEASONMATCH_INFO_PLATE,
                            LinkageSWF::COMMON_SEASONMATCH_PLATE_M, LinkageSWF::COMMON_SEASONMATCH_PLATE_S,
                            LinkageSWF::BATTLE_COMMON, LinkageSWF::PVP_READY);
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_SEASONMATCH);
    if (const bool hasAgreed = co_await PresentMatchAgreeIfRequired(); !hasAgreed) co_return Pop();

    co_await RetrieveClassMatchInfo();
    const bool staysHere = co_await ResultMessagesController::PresentAt(*this, mode_->ClassMatchInfo.ResultMessageList);
    // This runs before staysHere is looked at, so the new standing is noted even when a message
    // leads the player to another screen.
    LearnStanding();
    if (!staysHere) co_return;
    ApplicationLock::Unlock();
    GloryModeSetting::Update(APIClock::Now());
    AddViews();
    co_await CheckStockEvent();
    // This can turn the page and play an animation on view_, so it has to follow AddViews.
    co_await CheckGloryModeTutorial(isAfterGloryModeBattle);
  }

  static Task<bool> PresentMatchAgreeIfRequired() {
    return AgreementMastersShiftController::Present("シーズンマッチ利用条件", TERMS, RULE_CHANGE,
                                                    StaticData::Instance().ClassMatchURL,
                                                    TutorialFlagList::SEASONMATCH_AGREE_ALERT);
  }

  Task<> RetrieveClassMatchInfo() {
    // The new object replaces the old one once the answer is there. If the request throws, mode_
    // keeps what it had.
    mode_ = std::make_unique<ClassMatchTopModeUseCase>(co_await ClassMatchAPIRepository::Info(),
                                                       ClassMatchCache::TopPage(), APIClock::Now());
  }

  // After the messages, which tell of the season before.
  void LearnStanding() const {
    const ClassMatchInfoModel& info = mode_->ClassMatchInfo;
    LocalNotificationHelper::Occasions& known = LocalNotificationHelper::Known();
    known.ClassMatchStockRewardCount = info.StockReward.RewardRestCount;
    known.ClassMatchSeasonBattleToTime = info.Status.ClassMatchReport.Season.BattleToTime;
    LoginUserClassMatchStatus status;
    status.ClassPoint = info.Status.ClassPoint;
    status.ClassRankId = info.Status.ClassRankId;
    status.LastClassRankId = info.Status.LastClassRankId;
    status.CurrentClass = info.Status.CurrentClass;
    status.LastHighestClass = info.Status.LastHighestClass;
    UserManager::Instance().ChangeClassMatchStatus(std::move(status));
  }

  // The end of a campaign is told once.
  Task<> CheckStockEvent() {
    // While a campaign runs, each entry stores its id. The first entry without one finds the
    // stored id, tells of the end and removes it, so the next entry is silent. The id goes after
    // the message, so a message that is broken off by an exception is told again.
    if (const auto& event = mode_->ClassMatchInfo.StockReward.StockEvent) {
      ClassMatchCache::SaveStockEventId(event->EventId);
    } else if (ClassMatchCache::SavedStockEventIdExists()) {
      co_await Tell(std::nullopt, "キャンペーンが終了しました。");
      ClassMatchCache::RemoveStockEventId();
    }
  }

  // --- the views

  void AddViews() {
    // Taking down the old views stores their open pages, which the cache reads below then hand to
    // the new view. With the order turned round, the new view would open at older pages.
    RemoveViews();
    AddBonusPlateToNavigationBar(mode_->BonusList.List());
    using Items = NavigationBar::RightItems;
    if (NavigationBar* bar = GetNavigationBar()) {
      bar->SetRightItems(Items{std::make_shared<NavigationBarRightItemDetail>(WhileAlive([this] { OpenDetail(); })),
                               std::make_shared<NavigationBarRightItemHint>(WhileAlive([this] { ShowHint(); }))});
    }
    // The rules and plates are moved down by the height of the bonus plate when there is one to
    // show.
    const float paddingTop = mode_->BonusList.Exists() ? BonusPlateView::PSD_HEIGHT * LayoutUtils::SCALE_X : 0;
    const ClassMatchTopView::Pages pages{ClassMatchCache::RulePage(), ClassMatchCache::GloryRulePage()};
    view_ = std::make_shared<ClassMatchTopView>(*mode_, pages, paddingTop, Actions());
    // Index 0 puts the view beneath whatever else the screen already holds.
    View().AddChildAt(view_, 0);
    FollowClock();
    // The hint about the lock is armed for players who still need it. It is left out right after
    // an unlock, where CheckGloryModeTutorial takes over.
    if (mode_->GloryModeUnlockedJustNow || !mode_->TutorialSpec().LockTutorialRequired()) return;
    view_->SlideCompleteCallback = [this](int page) {
      if (page != ClassMatchTopModeUseCase::GLORY_MODE_PAGE) return;
      ShowGloryModeHint(GloryModeTutorialSpec::HINT_OF_LOCK);
      // The callback disarms itself, so the hint comes once for each view built. Clearing it while
      // it runs is possible because ClassMatchTopView calls a copy. Coming to rest on the class
      // match page leaves it armed.
      view_->SlideCompleteCallback = nullptr;
    };
  }

  // What a battle costs changes once, when the bonus that halves it is over.
  void FollowClock() {
    // While the bonus holds, a tick does nothing. The first tick without it refreshes the footer
    // and ends the subscription. If there was no such bonus to begin with, the very first tick
    // does this.
    ticks_ = APIClock::RegisterTickEvent([this](double now) {
      if (mode_->BonusList.ExistHalfStaminaBonusNow(now)) return;
      view_->UpdateFooter(*mode_);
      ticks_ = nullptr;
    });
  }

  // The pages that he leaves open are open when he comes back.
  void RemoveViews() override {
    // The tick handler uses view_, so it is stopped before the view goes.
    ticks_ = nullptr;
    RemoveBonusPlateFromNavigationBar();
    // Several paths call this, AddViews among them, so it must cope with there being no view yet.
    if (!view_) return;
    // A view gives no page where it has none to turn, as when there is no glory mode. The cache
    // then keeps its earlier value instead of a made-up one.
    if (const auto page = view_->CurrentSeasonRulePage()) ClassMatchCache::SaveRulePage(*page);
    if (const auto page = view_->CurrentGloryRulePage()) ClassMatchCache::SaveGloryRulePage(*page);
    if (const auto page = view_->CurrentTopPage()) ClassMatchCache::SaveTopPage(*page);
    EndView(view_);
  }

  // Built anew with each view, so conditions tested here, such as having joined the glory mode,
  // are those of the moment when the view is made.
  ClassMatchTopActions Actions() {
    ClassMatchTopActions actions;
    actions.start = [this] { CheckTutorial(); };
    actions.deck = [this] { EditDeck(); };
    actions.battleInfo = [this] { OpenPage(mode_->CurrentRule().RuleInfo.RuleUrl); };
    actions.lockedMode = [this] { ShowGloryModeHint(std::nullopt); };
    actions.report = [this] { Run(ShowReports(false), OnFailure::STAY); };
    actions.gloryReport = [this] {
      if (mode_->ClassMatchInfo.GloryModeInfo.ExistsReport) return Run(ShowReports(true), OnFailure::STAY);
      Alert::Create(std::nullopt, "グローリーモードに参加したことがありません。");
    };
    actions.ranking = [this] { Push(MakeClassMatchRanking(Container(), Season())); };
    if (mode_->ClassMatchInfo.GloryModeInfo.IsJoined())
      actions.gloryRanking = [this] { Push(MakeGloryModeRanking(Container(), Season())); };
    actions.leader = [](const MetaCard& card) { Flows::Start(ReferenceCardDetailFlow{card->Id}); };
    actions.banner = [this](const BannerModel& banner) { OpenPage(banner.Link); };
    actions.pageChanged = [this](int page) {
      // The mode learns the page first, because the footer takes stamina and lock from the mode's
      // current page.
      mode_->ChangePage(page);
      view_->UpdateFooter(*mode_);
    };
    return actions;
  }

  std::string Season() const { return mode_->ClassMatchInfo.Status.ClassMatchReport.Season.Name; }

  void OpenPage(const std::string& url, const std::string& hash = {}) {
    PresentModalWebViewController(*this, {.url = url, .hash = hash});
  }

  void OpenDetail() {
    const StaticData& links = StaticData::Instance();
    OpenPage(mode_->IsClassMatchPage() ? links.ClassMatchURL : links.GloryModeURL);
  }

  void ShowHint() {
    if (mode_->IsClassMatchPage()) return HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_SEASONMATCH);
    ShowGloryModeHint(std::nullopt);
  }

  Task<> ShowReports(bool isGloryMode) {
    // The lock lives until the coroutine ends, so input is held back during the request and until
    // the menu has been opened.
    const InputLock lock;
    Task<ClassMatchReportList> asking =
        isGloryMode ? GloryModeAPIRepository::ReportList() : ClassMatchAPIRepository::ReportList();
    const ClassMatchReportList list = co_await asking;
    // Both makers are used through one function pointer, so their signatures have to stay alike.
    const auto open = isGloryMode ? MakeGloryModeReport : MakeClassMatchReport;
    PresentSeasonReportMenu(list.Reports, Season(),
                            WhileAlive([this, open](const std::string& season) { Push(open(Container(), season)); }));
  }

  // --- starting a battle

  void CheckTutorial() {
    if (mode_->IsGloryModeLock()) return ShowGloryModeHint(std::nullopt);
    const std::string& warning = mode_->ClassMatchInfo.RecommendRule.RecommendRankAlert;
    if (warning.empty()) return StartMatch();
    AlertsFactory::CreateBattleRecommendEntry("推奨ランク外", warning, WhileAlive([this](const auto& alert, int) {
                                                if (alert.IsSelectPositive()) StartMatch();
                                              }));
  }

  // The rules change every day.
  void StartMatch() {
    // An answer fetched yesterday stops the start here, before stamina is looked at, and the
    // player is taken back to the top screen.
    if (!mode_->ClassMatchInfo.IsSameDate(APIClock::Now())) {
      Alert::Create(TITLE, "シーズンマッチの情報が古いため、開始できません。", WhileAlive([this](auto&&...) {
                      NavigationController()->PopToTopViewController(game::Content::UNKNOWN, {});
                    }));
      return;
    }
    // Stamina is worked out at this moment, with the bonuses that still hold. Any reason but OK
    // goes to ConnectPvP. After OK, the page on the screen decides between a class match and the
    // checks of the glory mode.
    CheckCanPlayBattle(*this, mode_->Stamina(), WhileAlive([this](BattleDisableReason reason) {
      if (reason != BattleDisableReason::OK) return ConnectPvP();
      if (!mode_->IsClassMatchPage()) return CheckGloryMode();
      PvPReadyHelper::StartClassMatch(
          std::make_shared<ClassMatchReadyInfoModel>(mode_->ClassMatchInfo, mode_->BonusList));
    }));
  }

  void EditDeck() {
    if (!mode_->ClassMatchInfo.IsSameDate(APIClock::Now())) {
      Alert::Create(TITLE, "シーズンマッチの情報が古いため、デッキ編成を行えません。");
      return;
    }
    // The places in the lists are read from the live views, so they are noted before RemoveViews
    // takes those away.
    lists_.Note(View());
    RemoveViews();
    const PvPReadyType type = mode_->CurrentPvPReadyType();
    EventDeckScreen decks{.targetDeckKind = mode_->IsClassMatchPage() ? DeckKind::CLASS_MATCH : DeckKind::GLORY_MODE,
                          .targetPvPReadyType = type,
                          .connectLiveServerOnDismiss = true};
    decks.closed = WhileAlive([this](game::Content::Name toContent) {
      // UNKNOWN means that the player comes back to this screen. The views are then rebuilt from
      // the same mode_ without a new request, and the lists are put back once they exist again.
      // With any other destination the views stay down.
      if (toContent != game::Content::UNKNOWN) return;
      AddViews();
      lists_.PutBack(View());
    });
    PresentEventDeckModalNavigationController(std::move(decks));
  }

  // --- the glory mode

  void CheckGloryMode() {
    const GloryModeInfo& glory = mode_->ClassMatchInfo.GloryModeInfo;
    if (glory.CurrentBattleTerm() == BattleScheduleTerm::TRUCE) {
      AlertsFactory::CreateGloryTruceTerm(glory.NextBattleFromTime);
      return;
    }
    if (glory.IsChallenge()) return StartGloryMode();
    // With 30 points and a price of 50 the stake shown is 30 and 0 remain; with 120 points it is
    // 50 and 70 remain. The cap keeps the shown remainder from falling below zero. It serves the
    // question alone, as PayChallenge sends the price itself.
    const int point = glory.Point.CurrentPoint, stake = std::min(glory.Point.ChallengePoint(), point);  // what he has
    const std::string question = Format(
        "<color=#a84800>{0}pt</color>を消費して\nバトルに挑戦しますか?\n\n現在のポイント\n{1}pt → "
        "<color=#a84800>{2}pt</color>\n\n※グローリーモードでは\nクラス降格はしません。\nランキングには消費前の"
        "ポイントが表示されます。",
        {NumberText(stake), NumberText(point), NumberText(point - stake)});
    Alert::Create(std::nullopt, question, "は い", "いいえ", WhileAlive([this](const auto& alert, int) {
                    if (!alert.IsSelectPositive()) return;
                    // LookAnew has taken the views down before it asks the server, so its failure
                    // has to leave the screen, which would otherwise stay empty. A failed payment
                    // leaves the views standing, hence STAY below.
                    const auto lookAnew = WhileAlive([this] { Run(LookAnew(), OnFailure::POP); });
                    Run(ShowFailureOf(ChallengeGloryMode(), lookAnew), OnFailure::STAY);
                  }));
  }

  void StartGloryMode() const {
    PvPReadyHelper::StartGloryMode(std::make_shared<GloryModeReadyInfoModel>(mode_->ClassMatchInfo, mode_->BonusList));
  }

  // Pays and then starts the battle. Where the server says that a challenge runs already, the
  // whole screen is loaded again first, so that the battle starts from the server's present state
  // and not from the unpaid one held here.
  Task<> ChallengeGloryMode() {
    const InputLock lock;
    if (const bool isPaid = co_await PayChallenge(); !isPaid) {
      // An earlier payment has taken effect, though its answer was lost.
      co_await LookAnew();
      if (!view_) co_return;  // the news have led him elsewhere
    }
    // The plate was drawn before the payment, so it is brought up to date with the challenge now
    // in mode_.
    view_->UpdateGloryModePlate(*mode_);
    StartGloryMode();
  }

  Task<> LookAnew() {
    RemoveViews();  // notes the open pages
    // False, because no battle has just ended: this keeps the explanation of the points from
    // coming up here. The task is handed on as it is, so its errors reach whoever awaits it.
    return EnterUnlessUndecided(false);
  }

  // False: a challenge runs already.
  Task<bool> PayChallenge() {
    // This reference points into mode_ and is used again after the answer, so mode_ must not be
    // replaced in between. The caller's InputLock spans the wait.
    GloryModeInfo& glory = mode_->ClassMatchInfo.GloryModeInfo;
    Task<GloryModeBattleChallenge> paying = GloryModeAPIRepository::Challenge(glory.Point.ChallengePoint());
    try {
      glory.Challenge(co_await paying);
    } catch (const APIErrorException& failure) {
      // Just this one status is turned into false. Any other error travels on to the ShowFailureOf
      // around the challenge.
      if (failure.APIError.Status != APIStatus::ERRORS_GLORYMODE_ALREADYCHALLENGING) throw;
      co_return false;
    }
    co_return true;
  }

  void ShowGloryModeHint(std::optional<int> progressValue) const {
    HintPanelFactory::PresentTutorialHint(GloryModeFlag(), progressValue);
  }

  TutorialFlag GloryModeFlag() const {
    return TutorialFlagList::GLORY_MODE(std::string(mode_->TutorialSpec().TutorialId()));
  }

  Task<> CheckGloryModeTutorial(bool isAfterGloryModeBattle) {
    const GloryModeTutorialSpec spec = mode_->TutorialSpec();
    // The exchange clears the mark as it reads it, so the unlocking is played at most once for
    // this mode_, even when the next line finds that no tutorial is needed.
    if (std::exchange(mode_->GloryModeUnlockedJustNow, false)) {
      if (!spec.UnlockedTutorialRequired()) co_return;
      const InputLock lock(false, false);
      ticks_ = nullptr;  // the footer stays locked until its padlock is open
      // The padlock to be opened is on the glory mode's page, so that page is brought up first if
      // the other one is showing.
      view_->ChangeMode(ClassMatchTopModeUseCase::GLORY_MODE_PAGE);
      co_await view_->StartUnlockAnimation(*mode_);
      co_await HintPanelFactory::PresentTutorialHint(GloryModeFlag(), true, GloryModeTutorialSpec::HINT_OF_UNLOCKING);
      // The clock was stopped above, so the footer is refreshed by hand and the clock is started
      // again after the hint.
      view_->UpdateFooter(*mode_);
      FollowClock();
    } else if (spec.AfterFirstBattleTutorialRequired(isAfterGloryModeBattle)) {
      ExplainPoints();
    }
  }

  void ExplainPoints() {
    // Progress is recorded before the alert appears, so closing it without a choice does not bring
    // it back at the next entry.
    UserManager::Instance().ProgressTutorialStatus(GloryModeTutorialSpec::FLAG_NUMBER,
                                                   GloryModeTutorialSpec::COMPLETE_VALUE);
    Alert::Create("新pt獲得方式\n【リザルト制】",
                  "グローリーモードでは\n5勝あるいは3敗した時点で\nまとめてポイントが獲得できるぞ！\n\n詳しくは詳細ペー"
                  "ジを確認しよう！",
                  WhileAlive([this](const auto& alert, int) {
                    if (alert.IsSelectPositive()) OpenPage(StaticData::Instance().GloryModeURL, "#pointresult");
                  }),
                  {{"詳細を確認する", AlertButtonStyle::DARK_BROWN_1, AlertIndex::POSITIVE}, AlertButton::Close()});
  }

  // Null until the first answer has arrived. The callbacks reach it through this and not through a
  // copy, so after a new answer they see the new object.
  std::unique_ptr<ClassMatchTopModeUseCase> mode_;  // anew at each appearance
  std::shared_ptr<ClassMatchTopView> view_;
  ListPlaces lists_;
  // Empty while nothing is left to wait for: after the bonus has run out, while the views are
  // down, and during the unlocking.
  Subscription ticks_;
};

}  // namespace

void RegisterClassMatchScreens() {
  Screens::Register(Content::CLASS_MATCH_TOP, Screens::Maker<ClassMatchTopViewController>);
  RegisterSeasonResults();
}

}  // namespace game

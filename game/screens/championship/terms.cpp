// The screen of the championship's present terms, which the versus menu opens. It reads in the order in which the
// player meets it: agree, be told, look, fight.
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/screens/championship/championship.h"
#include "game/screens/championship/season_views.h"
#include "game/screens/championship/seasons.h"
#include "game/screens/championship/term_views.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char* TITLE = "チャンピオンシップ";
constexpr const char* TERMS =
    "チャンピオンシップでは通常のゲーム時と異なる遊び方を楽しんでいただくため、ゲームバランス調整のためにスキルバッジに"
    "よ"
    "るキャラ駒の能力調整、特定のキャラ駒の使用禁止、その他のルール設定をしております。ゲームバランス調整の内容や運用ル"
    "ー"
    "ルは適宜更新されますので、本利用条件およびチャンピオンシップのルールに同意の上ご利用ください。";
constexpr const char* RULE_CHANGE =
    "2022年2月実施のアップデート以降、\n・シーズン専用デッキへのデッキルール追加\n"
    "・シーズン専用デッキへの同デッキ使用制限の追加\nの変更がありました。\n\nまた2023年1月以降、\n"
    "・カップ戦専用デッキへのデッキルール追加\nの変更がありました。\n\n詳細をご確認いただき同意の上ご利用ください。";

using enum SkarvelTerm;

// Asked of both the season's term and the screen's, which may be different rounds.
bool IsRound(SkarvelTerm term) {
  return term == ROUND1 || term == ROUND2 || term == ROUND3;
}

// Enter passes a chain of gates, then AddViews builds a header and the content of the selected
// season. A tab change rebuilds the content alone, the deck editor everything. The callbacks look
// up Season() when tapped, so they follow the selected tab, while term_ stays as the factory chose
// it.
class SkarvelTermViewController : public RebuiltViewController {
 public:
  SkarvelTermViewController(DisplayObjectContainer& container, const SkarvelTermScreen& screen, SkarvelTerm term)
      : RebuiltViewController(container, game::Content::BATTLE_CATEGORY_SKARVEL, TITLE,
                              {.PreferredNavigationBarStyle = NavigationBarStyle::RED,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SKARVEL_TOP,
                               .ProfileHeaderHidden = false}),
        context_(screen.context),
        messages_(screen.result),
        term_(term) {
    // One scroll memory for each season, at the same index. It is shared with the content view of
    // that tab, so it outlives the view when tabs are switched.
    for (std::size_t i = 0; i < context_.Seasons.size(); ++i)
      scrolls_.push_back(std::make_shared<std::optional<float>>());
  }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (term_ != QUALIFYING) AudioUtils::PlayBGM("mus069");
  }

  void Disappear(bool animated) override {
    if (HasNavigationBar()) GetNavigationBar()->SetRightItems();
    RebuiltViewController::Disappear(animated);
  }

  void Destroy() override {
    // Asks IsDestroyed before the base class runs, so that a repeated Destroy does not save a
    // later time over the moment of leaving.
    if (!IsDestroyed()) SkarvelCache::Top().Save(APIClock::Now());
    RebuiltViewController::Destroy();
  }

 private:
  // Needs selected_ to be a valid index: it starts at 0, and MakeSkarvelTerm refuses an empty
  // season list.
  const SkarvelSeasonModel& Season() const { return *context_.Seasons[selected_]; }

  // --- entering

  bool IsOfItsDay() const override { return HasTermChanged(); }

  // Compares, season by season, the term at the time of the context with the term now; one
  // difference is enough. A time without an entry counts as UNKNOWN, so a schedule that has begun
  // or run out since is a change too, while a gap at both times is none.
  bool HasTermChanged() const {
    return std::ranges::any_of(context_.Seasons, [this](const auto& season) {
      const auto termAt = [&season](double time) {
        const BattleScheduleModel* entry = season->ScheduleList.GetNow(time);
        return entry ? entry->ToSkarvelTerm() : UNKNOWN;
      };
      return termAt(askedAt_) != termAt(APIClock::Now());
    });
  }

  // The versus menu, from which he came, asks for another term.
  Task<> Enter() override {
    // Asked before anything is loaded or shown, since the context would describe a term that has
    // passed.
    if (HasTermChanged()) co_return Pop();
    co_await LoadSwfBundles(UserCellArtworkWith(LinkageSWF::SKARVEL, LinkageSWF::BATTLE_COMMON));
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_SKARVEL);
    if (const bool hasAgreed = co_await PresentAgreementIfRequired(); !hasAgreed) co_return Pop();
    // Moves the messages out of the member, so that they are not presented again should Enter run
    // twice.
    if (auto messages = std::exchange(messages_, std::nullopt)) {
      if (const bool staysHere = co_await ResultMessagesController::PresentAt(*this, *std::move(messages)); !staysHere)
        co_return;
    }
    const TutorialClearMarkFlag& visited = TutorialFlagList::CLEARMARK_SKARVEL;
    // Not awaited: the views are built while the request runs, and a failure is merely shown.
    if (visited.IsUnrecommend())
      UserManager::Instance().ProgressTutorialStatus(
          visited.Id, visited.UNRECOMMEND_AND_BATTLE, nullptr,
          WhileAlive([this](const APIError& failure) { ShowAPIError(failure, false); }));
    AddViews();
  }

  Task<bool> PresentAgreementIfRequired() const {
    return AgreementMastersShiftController::Present("チャンピオンシップについて", TERMS, RULE_CHANGE,
                                                    context_.Seasons.front()->DescURL,
                                                    TutorialFlagList::SKARVEL_AGREE_ALERT);
  }

  // --- the views

  void AddViews() {
    // Makes the method repeatable, as it runs on entering and again when the deck editor closes.
    RemoveViews();
    // One instant for the whole build: the header, the round view, the footer's balloon and
    // TermOfStart all go by it and so agree on the running term.
    context_.CurrentTime = APIClock::Now();
    const auto selectTab = [this](int index) {
      // Set before AddContentView, which finds its season and its scroll memory through this
      // index.
      selected_ = static_cast<std::size_t>(index);
      AddContentView();
    };
    // Passing selected_ brings the player back to his tab after a rebuild. The header is made even
    // without a navigation bar, because the content views take their rectangle from it.
    header_ = std::make_shared<SkarvelHeaderView>(context_.Seasons, static_cast<int>(selected_), selectTab, [this] {
      Push(MakeSkarvelRanking(Container(), Season().BaseInfo.SeasonId));
    });
    if (HasNavigationBar()) GetNavigationBar()->AddChild(header_);
    AddContentView();
  }

  void RemoveViews() override {
    RemoveContentView();
    EndView(header_);
  }

  void RemoveContentView() {
    EndView(content_);
    EndView(footer_);
  }

  // The screen is that of its term: another season's tab shows its missions, or how the player stands and no more.
  void AddContentView() {
    RemoveContentView();
    AddRightItems();
    const SkarvelSeasonModel& season = Season();
    header_->Update(season, season.Term, context_.CurrentTime);
    // The order matters: qualifying data wins whatever the terms are. Rounds need a round on both
    // sides but not the same one, so a season in ROUND2 shows its round on a ROUND1 screen. On
    // that screen a season in RESULT without qualifying data matches no branch, and the header
    // stands alone.
    if (season.Qualifying)
      content_ = CreateQualifyingView(season);
    else if (IsRound(season.Term) && IsRound(term_))
      content_ = CreateRoundView(season);
    else if (season.Term == TOTALIZATION && term_ == TOTALIZATION)
      content_ = std::make_shared<SkarvelTotalizationView>(header_->ContentRect(), ReportMenu());
    else if (season.Result && term_ == RESULT)
      content_ = CreateResultView(season);
    // Index 0 puts the content beneath the footer, which CreateRoundView has already added. When
    // no branch matched, this relies on RemoveContentView having emptied content_.
    if (content_) View().AddChildAt(content_, 0);
  }

  void AddRightItems() {
    if (!HasNavigationBar()) return;
    using Items = NavigationBar::RightItems;
    GetNavigationBar()->SetRightItems(
        Items{std::make_shared<NavigationBarRightItemDetail>(WhileAlive([this] { OpenPage(Season().DescURL); })),
              std::make_shared<NavigationBarRightItemHint>(
                  [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_SKARVEL); })});
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateQualifyingView(const SkarvelSeasonModel& season) {
    const auto follow = [](const std::string& link) {
      if (NavigationLink::IsURLValue(link))
        NavigationLink::OpenURL(link);
      else if (!link.empty())
        MainSceneHelper::NavigateByLink(link);
    };
    return std::make_shared<SkarvelQualifyingView>(*season.Qualifying, context_.CurrentTime, header_->ContentRect(),
                                                   scrolls_[selected_], follow, ReportMenu());
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateRoundView(const SkarvelSeasonModel& season) {
    const Round round = RoundOf(season);
    const BattleScheduleModel* term = season.ScheduleList.GetNow(context_.CurrentTime);
    // Has to come first, since the height of the footer made here is taken off the content's
    // rectangle below.
    AddFooter(season, round, term);
    Rectangle rect = header_->ContentRect();
    rect.height -= footer_->BaseHeight();
    return std::make_shared<SkarvelRoundView>(
        season, *round, term, rect, scrolls_[selected_], [this] { ShowRule(); }, ReportMenu());
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateResultView(const SkarvelSeasonModel& season) {
    const auto open = [](const UserModel& champion) {
      Flows::Start(PlayerInfoFlow{champion.UserId, "championshipresult"});
    };
    // Runs after this call has returned, so it looks the season up again instead of capturing the
    // parameter.
    const auto award = [this] {
      const SkarvelModel& season = Season().BaseInfo;
      Push(MakeSkarvelSummary(Container(), season.SeasonId, season.SeasonLongName()));
    };
    return std::make_shared<SkarvelSeasonResultView>(*season.Result, header_->ContentRect(), scrolls_[selected_], open,
                                                     award, ReportMenu());
  }

  void OpenPage(const std::string& url) { PresentModalWebViewController(*this, {.url = url}); }

  std::function<void()> ReportMenu() {
    return [this] {
      const auto open = [this](const SkarvelReportModel& report) { Push(MakeSkarvelReport(Container(), report)); };
      Run(PresentSkarvelReportMenu(WhileAlive(open)), OnFailure::STAY);
    };
  }

  // --- a round

  using Round = std::shared_ptr<const AbstractSkarvelRoundModel>;

  // Takes the first round that is set. Round3 is handed out unchecked, so callers need a season
  // with a round. The result shares ownership, which lets the ready info of StartBattle keep the
  // round.
  static Round RoundOf(const SkarvelSeasonModel& season) {
    if (season.Round1) return season.Round1;
    if (season.Round2) return season.Round2;
    return season.Round3;
  }

  void AddFooter(const SkarvelSeasonModel& season, const Round& round, const BattleScheduleModel* term) {
    if (season.CanRoundEntry()) {
      const auto footer = std::make_shared<BattleStartFooterView>(
          round->TargetDeckKind, [this] { EditDeck(); }, [this] { StartBattle(); }, true);
      footer->Update(round->Stamina, 0);
      footer->ShowBattleCountBaloon(round->GetBattleRestCount(), term ? term->Term : BattleScheduleTerm::UNKNOWN);
      footer_ = footer;
    } else {
      footer_ = std::make_shared<SkarvelViewingFooterView>(
          [] { MainSceneHelper::SelectTab(TabContent::PVP_BATTLE, game::Content::VIEWING_TOP); });
    }
    View().AddChild(footer_);
  }

  void ShowRule() {
    const SkarvelSeasonModel& season = Season();
    // The first round explains its rules on a screen of the game, the second on a web page, the
    // third on a web page from which the hook below can lead to a screen of the game.
    if (season.Round1) {
      Push(game::Content::SKILL_BADGE_LIST);
    } else if (season.Round2) {
      OpenPage(season.Round2->DescURL);
    } else {
      const auto follow = WhileAlive([this] { Push(game::Content::ROYAL_BATTLE_SKILL_BADGE_LIST); });
      PresentModalWebViewController(*this,
                                    {.url = season.Round3->DescURL, .moveToContentHook = [follow](const auto& page) {
                                       if (page != "royalBattleSkillBadge") return false;
                                       follow();
                                       return true;
                                     }});
    }
  }

  void EditDeck() {
    const Round round = RoundOf(Season());
    RemoveViews();
    EventDeckScreen decks{.targetDeckKind = round->TargetDeckKind,
                          .targetPvPReadyType = round->TargetPvPReadyType,
                          .connectLiveServerOnDismiss = true};
    decks.closed = WhileAlive([this](game::Content::Name toContent) {
      // UNKNOWN stands for no destination: the player is back here, and AddViews rebuilds with a
      // new time. Otherwise he is on his way elsewhere and the views stay down.
      if (toContent == game::Content::UNKNOWN) AddViews();
    });
    PresentEventDeckModalNavigationController(std::move(decks));
  }

  void StartBattle() {
    const BattleScheduleModel* term = TermOfStart();
    const Round round = RoundOf(Season());
    // A null term is refused here as well, which is what allows term->ToTime below.
    if (IsRefused(term, *round)) return;
    const auto info = std::make_shared<SkarvelRoundReadyInfoModel>(round, Season().BaseInfo.SeasonId, term->ToTime);
    CheckCanPlayBattle(*this, round->Stamina, WhileAlive([info](BattleDisableReason reason) {
      reason == BattleDisableReason::OK ? PvPReadyHelper::StartSkarvelRound(info) : ConnectPvP();
    }));
  }

  // The term that ran when the views were built, unless the wait for a battle is over since.
  const BattleScheduleModel* TermOfStart() const {
    const SkarvelScheduleListModel& terms = Season().ScheduleList;
    const BattleScheduleModel* shown = terms.GetNow(context_.CurrentTime);
    // A battle term that ran when the views were built is kept even past its end, and IsRefused
    // then finds it over. If the views were built in a truce and the battle has begun since, the
    // present term is taken, so the player need not reopen the screen. May be null.
    return shown && shown->Term == BattleScheduleTerm::BATTLE ? shown : terms.GetNow(APIClock::Now());
  }

  // Tells him why.
  bool IsRefused(const BattleScheduleModel* term, const AbstractSkarvelRoundModel& round) const {
    using enum BattleScheduleTerm;
    const bool isBattle = term && term->Term == BATTLE;
    const BattleScheduleModel* next = term ? Season().ScheduleList.GetNext(term) : nullptr;
    // Over in three cases: no term runs, the term is another round's, or the battle has passed its
    // end. The null test must stay first, as the others read term.
    const bool isOver = !term || term->Round != round.No || (isBattle && EndOf(term->ToTime) < APIClock::Now());
    // Outside a battle, the lack of a next entry means the end too. Catching it here guarantees
    // that next is set in the branch below.
    if (isOver || (!isBattle && !next)) {
      Alert::Create(TITLE, "対戦期間は終了しました。");
    } else if (!isBattle) {
      // In a truce with the next entry starting at 15:00, the alert is given 15:00 and a last
      // argument of true.
      AlertsFactory::CreateBattlePreparationTruncTerm(
          TITLE, DateTimeUtils::Format24LongFromUnixTime(next->FromTime, true), term->Term == TRUCE);
    } else if (round.GetBattleRestCount() < 1) {
      AlertsFactory::CreateBattleCountLimit(TITLE);
    } else {
      return false;
    }
    return true;
  }

  SkarvelSeasonContext context_;
  // Initialised from context_, so it must be declared after it. It keeps the first time for
  // HasTermChanged, as AddViews overwrites context_.CurrentTime.
  const double askedAt_ = context_.CurrentTime;
  std::optional<ResultMessageListModel> messages_;
  const SkarvelTerm term_;
  std::size_t selected_ = 0;
  std::vector<ScrollMemory> scrolls_;  // of each tab
  std::shared_ptr<SkarvelHeaderView> header_;
  std::shared_ptr<AppDisplayObjectContainer> content_;
  std::shared_ptr<AbstractFooterView> footer_;
};

// The first season that is past its qualifying term decides.
ScreenPtr MakeSkarvelTerm(DisplayObjectContainer& container, const SkarvelTermScreen& screen) {
  const auto& seasons = screen.context.Seasons;
  // The screen takes a first season for granted, so without one the caller gets null instead of a
  // screen.
  if (seasons.empty()) {
    Alert::Create(std::nullopt, "スケジュールが存在しません。");
    return nullptr;
  }
  // Relies on the order of SkarvelTerm. Seasons in QUALIFYING and ROUND2 give a ROUND2 screen; if
  // none is past qualifying, the screen is a QUALIFYING one.
  const auto main = std::ranges::find_if(seasons, [](const auto& season) { return season->Term > QUALIFYING; });
  return std::make_shared<SkarvelTermViewController>(container, screen,
                                                     main == seasons.end() ? QUALIFYING : (*main)->Term);
}

}  // namespace

void RegisterChampionshipScreens() {
  Screens::Register<SkarvelTermScreen>(MakeSkarvelTerm);
  RegisterChampionshipPortal();
  RegisterChampionshipResults();
}

}  // namespace game

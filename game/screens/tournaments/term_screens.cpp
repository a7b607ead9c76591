// The screens of the player's own tournament, one for each term of it.
#include "game/screens/tournaments/term_screens.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using enum TermPart;

CustomBattlePageViewController::CustomBattlePageViewController(DisplayObjectContainer& container,
                                                               game::Content::Name content, CustomBattleAreaPtr area,
                                                               std::string title)
    : AbstractCustomBattleViewController(container, content, std::move(title)), area_(std::move(area)) {}

// Fetches everything first and only then replaces the views, so an earlier page is not taken down
// before the new data is there. If a request throws, the lines that remove and build views are not
// reached.
Task<> CustomBattlePageViewController::Enter() {
  co_await LoadSwfBundles(TOURNAMENT_ARTWORK);
  if (Content != game::Content::CUSTOM_BATTLE_TOTALIZATION_TERM) {  // that page has no rules
    co_await RetrieveBoardDetail(area_);
  }
  co_await Retrieve();
  RemoveViews();
  // Made before the scroll view, because GetContentBottomMargin counts the footer's height. A page
  // without a footer returns null here.
  footer_ = CreateFooter();
  if (footer_) View().AddChild(footer_);
  AddScrollView();
  OnShown();
}

// The actions that pages share. Each page starts from this set and then adds, clears or picks out
// what it needs. The closures hold the controller, and the area is read when they run.
TermActions CustomBattlePageViewController::CommonActions() {
  TermActions actions;
  actions.members = [this] { Push(MakeCustomBattleMemberList(Container(), *area_)); };
  actions.share = [this] { PresentShareModalViewController(*area_); };
  actions.search = [this] { OpenTwitterSearchHashTag(area_->HashTag); };
  actions.ikusaPage = OpenIkusaPage;
  actions.gloryModeBans = [this] { PresentGloryModeBanCardList(); };
  return actions;
}

void CustomBattlePageViewController::RemoveViews() {
  EndView(footer_);
  AbstractCustomBattleViewController::RemoveViews();
  page_ = nullptr;
}

float CustomBattlePageViewController::GetContentBottomMargin() const {
  // With a tab bar of 100 and a footer of 150 the margin is 250. Without a footer only the tab bar
  // counts.
  return LayoutUtils::TAB_BAR_H + (footer_ ? footer_->BaseHeight() : 0);
}

namespace {

// --- The battles

class CustomBattleBattleTermViewController : public CustomBattlePageViewController {
 public:
  CustomBattleBattleTermViewController(DisplayObjectContainer& container, CustomBattleAreaPtr area,
                                       CustomBattleGloryModeStatus gloryModeStatus)
      : CustomBattlePageViewController(container, game::Content::CUSTOM_BATTLE_BATTLE_TERM, std::move(area)),
        gloryModeStatus_(std::move(gloryModeStatus)) {}

 private:
  std::shared_ptr<CustomBattleTermView> CreatePage() override {
    TermActions actions = CommonActions();
    actions.ranking = [this] {
      // The battle term can run out while the page is open, so it is checked again at the tap.
      if (ValidateTerm()) Push(MakeCustomBattleRanking(Container(), area_->Id));
    };
    return std::make_shared<CustomBattleTermView>(
        *area_, TermPage{"CustomBattleBattleTermView", {PLATE_WITH_TICKER, SNS, TOP3, RULES}}, std::move(actions));
  }

  std::shared_ptr<AbstractFooterView> CreateFooter() override {
    const auto footer = std::make_shared<BattleStartFooterView>(
        area_->TargetDeckKind, [this] { PresentDeckListViewController(area_, nullptr); }, [this] { StartBattle(); },
        false);
    footer->Update(Stamina(), 0);
    // A tournament without a limit on battles gets no balloon, as there is no remaining number to
    // show.
    if (area_->BattleCount.ExistsLimit())
      footer->ShowBattleCountBaloon(area_->BattleCount.RestCount(), BattleScheduleTerm::BATTLE);
    // Uses the same condition as StartBattle, so the button is dark exactly when glory mode would
    // refuse this kind of deck there.
    footer->ChangeDarkStartButton(!gloryModeStatus_.BattleEnable(area_->TargetDeckKind), true);
    return footer;
  }

  // Worked out afresh from the clock at each call. The footer shows the value from when it was
  // built, while StartBattle asks again.
  int Stamina() const { return BattleAreaHelper::GetBattleStaminaNow(area_.get(), APIClock::Now()); }

  // Returns false at once when the term is over. The alert stays open meanwhile, and the way back
  // to the top is taken only when it calls back, so callers just have to stop.
  bool ValidateTerm() {
    // The area keeps the term it last worked out, so it is brought up to the present time before
    // it is asked.
    area_->UpdateAll(APIClock::Now());
    if (area_->CurrentScheduleTerm() == BattleScheduleTerm::BATTLE) return true;
    Alert::Create(std::nullopt, "この大会はバトル期間外です。", WhileAlive([this](auto&&...) { PopToTop(); }));
    return false;
  }

  // The checks run from the term to the limit, then to glory mode, and the first that fails gives
  // the only message. A player without battles left is told about the limit even if glory mode is
  // closed too.
  void StartBattle() {
    if (!ValidateTerm()) return;
    if (area_->BattleCount.IsLimit()) {
      AlertsFactory::CreateBattleCountLimit(TITLE);
    } else if (!gloryModeStatus_.BattleEnable(area_->TargetDeckKind)) {
      Alert::Create(TITLE, gloryModeStatus_.Message);
    } else {
      CheckCanPlayBattle(*this, Stamina(), WhileAlive([this](BattleDisableReason reason) {
        if (reason != BattleDisableReason::OK) return ConnectPvP();
        PvPReadyHelper::StartCustomBattle(std::make_shared<CustomBattleReadyInfoModel>(area_));
      }));
    }
  }

  // Fixed when the page is made. The footer and StartBattle both read it, so they agree for as
  // long as the page lives.
  const CustomBattleGloryModeStatus gloryModeStatus_;
};

// --- Afterwards

class CustomBattleTotalizationTermViewController : public CustomBattlePageViewController {
 public:
  CustomBattleTotalizationTermViewController(DisplayObjectContainer& container, CustomBattleAreaPtr area)
      : CustomBattlePageViewController(container, game::Content::CUSTOM_BATTLE_TOTALIZATION_TERM, std::move(area)) {}

 private:
  std::shared_ptr<CustomBattleTermView> CreatePage() override {
    // Takes just the member list out of the common actions and leaves the others unset. Enter
    // fetches no board detail for this page, and the message is its only part.
    return std::make_shared<CustomBattleTermView>(*area_, TermPage{"CustomBattleTotalizationView", {MESSAGE}},
                                                  TermActions{.members = CommonActions().members});
  }
};

class CustomBattleResultTermViewController : public CustomBattlePageViewController {
 public:
  // The base class is initialised before report_, so the area is copied out of the report before
  // the report is moved away.
  CustomBattleResultTermViewController(DisplayObjectContainer& container, CustomBattleReportModel report)
      : CustomBattlePageViewController(container, game::Content::CUSTOM_BATTLE_RESULT_TERM, report.BattleArea),
        report_(std::move(report)) {}

 private:
  std::shared_ptr<CustomBattleTermView> CreatePage() override {
    TermActions actions = CommonActions();
    // Clears the action that CommonActions filled in, so this page offers no list of banned cards.
    actions.gloryModeBans = nullptr;
    // Opens without ValidateTerm, which accepts only the battle term and would turn the player
    // away here.
    actions.ranking = [this] { Push(MakeCustomBattleRanking(Container(), area_->Id)); };
    // The page receives a pointer to the report. It has to point at the member, since the
    // constructor's parameter is long gone when the page is built.
    return std::make_shared<CustomBattleTermView>(
        *area_, TermPage{"CustomBattleResultTermView", {RESULT_PLATE, SNS, TOP3, RULES}}, std::move(actions), &report_);
  }

  const CustomBattleReportModel report_;
};

}  // namespace

ScreenPtr MakeCustomBattleBattleTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area,
                                     CustomBattleGloryModeStatus gloryModeStatus) {
  return std::make_shared<CustomBattleBattleTermViewController>(container, std::move(area), std::move(gloryModeStatus));
}

ScreenPtr MakeCustomBattleTotalizationTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area) {
  return std::make_shared<CustomBattleTotalizationTermViewController>(container, std::move(area));
}

ScreenPtr MakeCustomBattleResultTerm(DisplayObjectContainer& container, CustomBattleReportModel report) {
  return std::make_shared<CustomBattleResultTermViewController>(container, std::move(report));
}

// The id is taken by value because the coroutine may go on after the caller's string has ended.
// The screen is only a reference and must still exist when the answer arrives.
Task<> ShowCustomBattleResult(AppViewController& from, std::string battleId) {
  // Held until the coroutine ends, so input stays locked during the request and is released even
  // when the request throws. In that case no screen is pushed.
  const InputLock lock;
  const CustomBattleReportModel report = co_await CustomBattleAPIRepository::GetReportDetail(battleId);
  from.NavigationController()->PushViewController(MakeCustomBattleResultTerm(from.Container(), report));
}

}  // namespace game

/*
 * Gives the app a cup's screen, the rankings of a cup and of campaigns, and the sheet that tells
 * how a season ended. The clock chooses the term when the screen is made; Enter then loads the
 * art, shows what is pending and builds the view. The view hands its taps back to the controller,
 * which asks the schedule again before it opens the deck or a battle. While the deck editor is up
 * the view is gone, and it is built anew on return.
 */
#include "game/screens/cups/cups.h"

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/modes/campaigns.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/cups/term_view.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/tabbed_ranking.h"
#include "game/ui/selection/battle_detail_screen.h"
#include "game/ui/widgets/lists/list_places.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using enum BattleScheduleTerm;

std::shared_ptr<AppViewController> MakeCupRanking(DisplayObjectContainer& container, std::string cupId, bool isFinal) {
  RankingLook look{NavigationBarStyle::PURPLE, NavigationBarTitleIcon::CUP, "cup"};
  if (isFinal) look.note = "TextRankingNote";
  return MakeTabbedRanking<CupRankingListModel, RankingCupCell>(
      container, look, [cupId](const char* type) { return Endpoints::CupRankingAPI(cupId, type); },
      [](RankingCupCell& cell, bool isSelf, const CupRankingModel& row) {
        cell.Update(isSelf, row, row.CurrentCupTitleId);
      });
}

std::shared_ptr<AppViewController> MakeCampaignRanking(DisplayObjectContainer& container) {
  RankingLook look{NavigationBarStyle::PURPLE, NavigationBarTitleIcon::EVENT, ""};
  look.rowHeight = 270;
  look.showsOwnPlace = true;
  return MakeTabbedRanking<CpRankingListModel, RankingCpCell>(
      container, look, [](const char* type) { return Endpoints::CpRankingAPI(CpRankingType::CP_GW, type); },
      [](RankingCpCell& cell, bool isSelf, const CpRankingModel& row) { cell.Update(isSelf, row); });
}

// Made for the term in which the player has opened the cup. It stays as it is when that ends: taps ask for the present
// one.
class CupTermViewController : public AbstractBattleDetailViewController {
 public:
  // The base takes its area out of info before info_ is moved from it: bases are initialised
  // before members, so the move cannot empty the pointer too early.
  CupTermViewController(DisplayObjectContainer& container, std::shared_ptr<CupInfoModel> info, BattleScheduleTerm term)
      : AbstractBattleDetailViewController(container, game::Content::PVP_CUP, info->BattleArea),
        info_(std::move(info)),
        term_(term) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractBattleDetailViewController::Appear(animated, destination, options);
    AudioUtils::PlayBGM("mus017");
    AddNavigationBarRightItemDescription(area_->DescriptionURL);
  }

 private:
  // The bundles come first, as the view's clips are taken from them. Messages and unlocks are
  // moved out of the shared model by std::exchange, which leaves nullopt behind, so a second entry
  // with the same info does not show them again.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CUP, LinkageSWF::BATTLE_COMMON);
    if (const auto messages = std::exchange(info_->ResultMessageList, std::nullopt)) {
      // When the player does not stay here the coroutine ends without views, and the unlocks are
      // still in the model for another entry.
      if (const bool staysHere = co_await ResultMessagesController::PresentAt(*this, *messages); !staysHere) co_return;
    }
    if (const auto unlocked = std::exchange(info_->UnlockContents, std::nullopt)) {
      co_await HintPanelFactory::PresentUnlockContentIfRequired(*unlocked);
    }
    UpdateBattleAreaModel();
    AddViews();
  }

  // Its terms end at midnight.
  bool IsOfItsDay() const override { return true; }

  void AddViews() override {
    AbstractBattleDetailViewController::AddViews();
    CupTermActions actions;
    actions.deck = [this] { EditDeck(); };
    actions.startBattle = [this] { StartBattle(); };
    actions.detail = [this] { PresentDescription(area_->DescriptionURL); };
    // term_ and not the clock decides on the final note: a screen opened in BATTLE asks for a
    // ranking without it, even if RESULT has begun meanwhile.
    actions.top100 = [this] { Push(MakeCupRanking(Container(), area_->Id, term_ == RESULT)); };
    view_ = std::make_shared<CupTermView>(*info_, term_, GetContentRect(), actions);
    View().AddChild(view_);
    // std::exchange returns the old value: false the first time, which animates, and true from
    // then on, so a view rebuilt after deck editing appears at rest.
    view_->StartAnimation(!std::exchange(hasStarted_, true));
  }

  void RemoveViews() override {
    EndView(view_);
    AbstractBattleDetailViewController::RemoveViews();
  }

  void EditDeck() {
    if (!BattleAreaHelper::EditableDeckTerm(area_.get(), APIClock::Now())) {
      AlertsFactory::CreateCantEditEventDeck();
      return;
    }
    // The places have to be noted while the lists still exist, so before RemoveViews; PutBack
    // needs the new lists, so it follows AddViews.
    lists_.Note(View());
    RemoveViews();
    EventDeckScreen decks{.targetDeckKind = DeckKind::CUP,
                          .targetPvPReadyType = PvPReadyType::CP,
                          .targetBattleArea = area_,
                          .connectLiveServerOnDismiss = true,
                          .clearAllMaterialsOnDestroy = true};
    decks.closed = WhileAlive([this](game::Content::Name toContent) {
      if (toContent != game::Content::UNKNOWN) return;
      AddViews();
      lists_.PutBack(View());
    });
    PresentEventDeckModalNavigationController(std::move(decks));
  }

  void StartBattle() {
    // One reading of the clock serves both the schedule and the stamina, so a term or bonus that
    // ends between two readings cannot give a mixed answer.
    const double now = APIClock::Now();
    if (IsRefused(BattleAreaHelper::GetScheduleNow(area_.get(), now), now)) return;
    const int stamina = BattleAreaHelper::GetBattleStaminaNow(area_.get(), now);
    CheckCanPlayBattle(*this, stamina, WhileAlive([this](BattleDisableReason reason) {
      if (reason != BattleDisableReason::OK) return ConnectPvP();
      PvPReadyHelper::StartCup(std::make_shared<CupReadyInfoModel>(area_));
    }));
  }

  // Tells him why.
  bool IsRefused(const BattleScheduleModel* schedule, double now) const {
    // The order matters: the null check guards the branches that read the schedule, and the battle
    // limit is told before the terms are looked at. A TRUCE with a battle schedule after it names
    // the time when that starts; one without falls to the next branch, which gives the term and
    // its end.
    if (!schedule) {
      AlertsFactory::CreateDeactiveEvent(area_->Name);
    } else if (info_->IsReachCupBattleLimitCount()) {
      TellOfLimit(now);
    } else if (const auto* next = BattleAreaHelper::GetNextBattleSchedule(area_.get(), schedule);
               schedule->Term == TRUCE && next) {
      AlertsFactory::CreateBattlePreparationTruncTerm(
          area_->Name, DateTimeUtils::Format24LongFromUnixTime(next->FromTime, true), true);
    } else if (schedule->Term != BATTLE) {
      AlertsFactory::CreateOutOfBattleScheduleTerm(area_->Name, schedule->Term, schedule->ToTime);
    } else {
      return false;
    }
    return true;
  }

  // On the last day of battles he is told when the results come, if the schedule knows that.
  void TellOfLimit(double now) const {
    const auto* result = BattleAreaHelper::GetTargetTermSchedule(area_.get(), RESULT);
    // Without a RESULT term there is no time to tell, and with battles on the next day the results
    // are not yet next; both give the plain notice. Past this check result is not null.
    if (!result || BattleAreaHelper::GetNextDayFirstBattleTermSchedule(area_.get(), now)) {
      AlertsFactory::CreateBattleCountLimit(area_->Name);
      return;
    }
    Alert::Create(area_->Name, "結果発表は\n" + DateTimeUtils::Format24LongFromUnixTime(result->FromTime, true) + "！");
  }

  std::shared_ptr<CupInfoModel> info_;
  BattleScheduleTerm term_;
  std::shared_ptr<CupTermView> view_;
  ListPlaces lists_;
  bool hasStarted_ = false;
};

// Returns null when the present term has no view. TRUCE is shown as BATTLE, since LOOKS has no row
// for it. No schedule gives UNKNOWN, which Exists refuses; without that check the view's
// constructor would look up a missing row.
std::shared_ptr<AppViewController> MakeCupTerm(DisplayObjectContainer& container, const CupTermScreen& cup) {
  const auto* schedule = BattleAreaHelper::GetScheduleNow(cup.info->BattleArea.get(), APIClock::Now());
  const BattleScheduleTerm term = !schedule ? UNKNOWN : schedule->Term == TRUCE ? BATTLE : schedule->Term;
  if (!CupTermView::Exists(term)) return nullptr;
  return std::make_shared<CupTermViewController>(container, cup.info, term);
}

void AnnounceResult(const SeasonResultFlow<SeasonOf::CUP>& flow) {
  const CupResultModel result(flow.result);
  const bool hasTitle = result.CupTitleId != CupTitleId::UNKNOWN;
  // A result with neither title nor rank has nothing to show, so the flow ends at once; otherwise
  // done is handed on with the sheet. A title with rank 0 is still shown, and so is rank 12
  // without a title.
  if (!hasTitle && result.Ranking < 1) return flow.done();
  const auto build = [result, hasTitle](SeasonResultSheet& sheet) {
    sheet.SetArt(LinkageSWF::CUP, "CupResultDisplay");
    sheet.Part("title_mc", SheetEntrance::TITLE);
    sheet.Part("subTitle_mc", SheetEntrance::SUBTITLE);
    const auto title = sheet.Part("cupTitleDetail_mc", SheetEntrance::FIGURE);
    title->visible = hasTitle;
    for (const char* part : {"icon_mc", "name_mc"})
      title->GetMovieClip(part)->gotoAndStop(static_cast<int>(result.CupTitleId));
    sheet.Number(NumberStyle::GOLD164, NumberText(result.Ranking) + "R", 0, 1133);
    sheet.Number(NumberStyle::SILVER164, NumberText(result.Point) + "P", 100, 1300);
  };
  AnnounceSeasonResult({LinkageSWF::CUP}, build, flow.done);
}

}  // namespace

void RegisterCupScreens() {
  Screens::Register<CupTermScreen>(MakeCupTerm);
  Screens::Register(Content::CP_RANKING, MakeCampaignRanking);
  Flows::Register<SeasonResultFlow<SeasonOf::CUP>>(AnnounceResult);
}

}  // namespace game

/*
 * Makes the ranking, report and review screens of one season, and the menu in which a season's
 * report is chosen. Report and review share a template that loads the artwork, asks the server and
 * hands the answer to AddViews; RemoveViews ends what AddViews has made. What has to survive such
 * a rebuild, the answer and the scroll position, is therefore kept in the controller and not in
 * its views. The report leads on to the ranking and, once the totals are finished, to the review.
 */
#include "game/screens/championship/seasons.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/screens/championship/season_views.h"
#include "game/screens/championship/term_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/report_menu.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/tabbed_ranking.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Asks once, and builds its views anew at each appearance.
template <class Answer>
class SeasonViewController : public RebuiltViewController {
 public:
  SeasonViewController(DisplayObjectContainer& container, std::string title, APIRequest request)
      : RebuiltViewController(container, game::Content::UNKNOWN, std::move(title),
                              {.PreferredNavigationBarStyle = NavigationBarStyle::RED,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::SKARVEL_TOP}),
        request_(std::move(request)) {}

 protected:
  virtual void AddViews(const Answer& answer) = 0;

 private:
  // The bundles are awaited first because the views take their symbols from them. The answer is
  // stored only after the request has returned, so one that throws leaves answer_ empty and the
  // next Enter asks again.
  Task<> Enter() override {
    co_await LoadSwfBundles(UserCellArtworkWith(LinkageSWF::SKARVEL, LinkageSWF::BATTLE_COMMON));
    if (!answer_) {
      answer_.emplace(co_await request_.SendAsync<Answer>());
    }
    AddViews(*answer_);
  }

  APIRequest request_;
  std::optional<Answer> answer_;
};

class SkarvelReportDetailViewController : public SeasonViewController<ReadNow<SkarvelReportDetailModel>> {
 public:
  // The base is initialised before report_, so report.Season is read before the report is moved
  // from.
  SkarvelReportDetailViewController(DisplayObjectContainer& container, SkarvelReportModel report)
      : SeasonViewController(container, "レポート", Endpoints::SkarvelReportDetailAPI(report.Season)),
        report_(std::move(report)) {
    Look.ProfileHeaderHidden = false;
  }

 private:
  void AddViews(const ReadNow<SkarvelReportDetailModel>& detail) override {
    // One reading of the clock serves the header, the award and the rounds, so they cannot
    // disagree when a term ends in between.
    const double now = APIClock::Now();
    const SkarvelSeasonModel& season = detail.SkarvelSeason;
    // An empty list of seasons makes a header without tabs, so the index and the null callback go
    // unused.
    header_ = std::make_shared<SkarvelHeaderView>(SkarvelHeaderView::Seasons{}, 0, nullptr,
                                                  [this] { Push(MakeSkarvelRanking(Container(), report_.Season)); });
    const BattleScheduleModel* term = season.ScheduleList.GetNow(now, true);
    // The schedule decides the term where it has a current entry; otherwise the season's own Term
    // stands in.
    header_->Update(season, term ? term->ToSkarvelTerm() : season.Term, now);
    // The header hangs on the navigation bar and the column on View(). With two parents,
    // RemoveViews has to end each of them.
    GetNavigationBar()->AddChild(header_);
    // Left empty, this makes the view leave out its award button. The id and the name are copied
    // into the handler, so a tap does not refer to this function's locals.
    std::function<void()> award;
    if (report_.IsTotalizationFinished(now)) {
      const SkarvelModel& base = season.BaseInfo;
      award = [this, id = base.SeasonId, name = base.SeasonLongName()] {
        Push(MakeSkarvelSummary(Container(), id, name));
      };
    }
    // Each new view gets the same scroll_, so after a rebuild it opens where the last one was
    // left.
    view_ = View().AddChild(
        std::make_shared<SkarvelReportDetailView>(detail, now, header_->ContentRect(), scroll_, std::move(award)));
  }

  void RemoveViews() override {
    EndView(header_);
    EndView(view_);
  }

  const SkarvelReportModel report_;
  const ScrollMemory scroll_ = std::make_shared<std::optional<float>>();
  std::shared_ptr<SkarvelHeaderView> header_;
  std::shared_ptr<SkarvelReportDetailView> view_;
};

class SkarvelSeasonSummaryViewController : public SeasonViewController<SkarvelSeasonSummaryModel> {
 public:
  SkarvelSeasonSummaryViewController(DisplayObjectContainer& container, const std::string& season,
                                     std::string seasonName)
      : SeasonViewController(container, seasonName + "    表彰と総評", Endpoints::SkarvelSummaryAPI(season)),
        seasonName_(std::move(seasonName)) {}

 private:
  void AddViews(const SkarvelSeasonSummaryModel& summary) override {
    // Deleted users keep their cells in the review, so the check is made at the tap: they get an
    // alert instead of the player's page.
    const auto open = [](const UserModel& champion) {
      if (champion.Deleted)
        AlertsFactory::CreateDeletedUser();
      else
        Flows::Start(PlayerInfoFlow{champion.UserId, "championshipsummary"});
    };
    view_ = View().AddChild(
        std::make_shared<SkarvelSeasonSummaryView>(seasonName_, summary, LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, open));
  }

  void RemoveViews() override { EndView(view_); }

  const std::string seasonName_;
  std::shared_ptr<SkarvelSeasonSummaryView> view_;
};

}  // namespace

// The season is copied into the lambda, which builds the request for whatever type of ranking it
// is given, possibly long after this call has returned.
ScreenPtr MakeSkarvelRanking(DisplayObjectContainer& container, std::string season) {
  RankingLook look{NavigationBarStyle::RED, NavigationBarTitleIcon::SKARVEL_TOP, "championship"};
  look.emptyText = "TextEmptySkarvelRanking";
  return MakeTabbedRanking<SkarvelRankingListModel, RankingSkarvelCell>(
      container, look, [season](const char* type) { return Endpoints::SkarvelRankingAPI(season, type); },
      [](RankingSkarvelCell& cell, bool isSelf, const SkarvelRankingModel& row) {
        cell.Update(isSelf, row, static_cast<int>(row.WinCount));
      });
}

ScreenPtr MakeSkarvelReport(DisplayObjectContainer& container, SkarvelReportModel report) {
  return std::make_shared<SkarvelReportDetailViewController>(container, std::move(report));
}

ScreenPtr MakeSkarvelSummary(DisplayObjectContainer& container, std::string season, std::string seasonName) {
  return std::make_shared<SkarvelSeasonSummaryViewController>(container, season, std::move(seasonName));
}

Task<> PresentSkarvelReportMenu(std::function<void(const SkarvelReportModel& report)> selected) {
  // The lock is a local of the coroutine, so it lasts across the request and is released at the
  // end, also when the request throws.
  const InputLock lock;
  const SkarvelReportListModel list = co_await Endpoints::SkarvelReportAPI().SendAsync<SkarvelReportListModel>();
  const double now = APIClock::Now();
  std::vector<ReportMenuEntry> terms;
  for (const SkarvelReportModel& report : list.Reports) {
    // Qualifying is tested first and wins over the battle term. It sets both the mark that says
    // there are no data and the entry's last flag, which is false for such a season alone.
    const bool isQualifying = report.IsQualifyingTerm(now);
    const char* mark = isQualifying ? "[予選開催中] ※NO DATA" : report.IsBattleTerm(now) ? "[本戦開催中] " : "";
    terms.push_back({report.DisplaySeasonName + mark, false, !isQualifying});
  }
  // The menu answers with an index into `terms`, which is used on the reports. This holds because
  // the loop adds one entry for each report in the same order; leaving one out there would shift
  // every choice after it.
  PresentReportMenu(
      "開催シーズン選択", terms,
      [reports = list.Reports, selected = std::move(selected)](std::size_t index) { selected(reports.at(index)); });
}

}  // namespace game

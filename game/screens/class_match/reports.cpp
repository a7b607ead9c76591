/*
 * Builds the ranking and report screens of a single season, and the menu that chooses one. The
 * Make functions at the end are the way in. A report controller loads its artwork, then its data,
 * and only then builds the view, in which a plate stands above the battle record; the plate's
 * button pushes the ranking of the same season. The two kinds of report share this course and
 * differ in their request, plate and colours.
 */
#include "game/screens/class_match/reports.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/modes.h"
#include "game/screens/class_match/plates.h"
#include "game/screens/class_match/top_mode.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/menus/report_menu.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/tabbed_ranking.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Both rankings use this look, that of the glory mode included.
RankingLook SeasonRanking() {
  RankingLook look{NavigationBarStyle::NAVY, NavigationBarTitleIcon::SEASON_MATCH, "season"};
  look.artwork = {LinkageSWF::COMMON_SEASONMATCH_PLATE_S};
  return look;
}

// The plate as it stood at the end, above all battles of that season.
class ReportDetailView : public AppDisplayObjectContainer {
 public:
  ReportDetailView(std::shared_ptr<AppDisplayObjectContainer> plate, BattleRecordView::HeaderStyle header,
                   BattleRecordView::BaseStyle base, const BattleRecordModel& battles) {
    // The plate and the record are placed in the units of the layout and scaled together
    // afterwards. This top must leave room for the plate above.
    constexpr float RECORD_TOP = 516;
    const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
    // A rect as wide as PSD_W gives 1; one of half that width gives 0.5, and the margins further
    // down shrink with it.
    const float scale = rect.width / LayoutUtils::PSD_W;
    const auto content = std::make_shared<DisplayObjectContainer>();
    ChromeParts::Place(*content, AddDestroyableItem(std::move(plate)), 10);
    ChromeParts::Place(*content,
                       AddDestroyableItem(std::make_shared<BattleRecordView>(header, base, "対戦成績", &battles)), 17,
                       RECORD_TOP);
    Scale(*content, scale);
    const auto scroll = AddChild(AddDestroyableItem(std::make_shared<ScrollView>(rect.width, rect.height, 6 * scale)));
    scroll->AddItem(content);
    // The content is already scaled here, so its height is in the same units as the rect. The
    // extra 20, scaled like the rest, leaves some space below the record.
    scroll->SetContentSize(rect.width, content->height() + 20 * scale);
    scroll->SetScrollBarHidden(true);
    scroll->x = rect.x;
    scroll->y = rect.y;
  }
};

class ReportDetailViewController : public RebuiltViewController {
 public:
  ReportDetailViewController(DisplayObjectContainer& container, std::string season, NavigationBarTitleIcon icon)
      : RebuiltViewController(container, game::Content::CLASS_MATCH_SEASON_REPORT, "レポート",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::NAVY,
                               .PreferredNavigationBarTitleIcon = icon,
                               .ProfileHeaderHidden = false}),
        season_(std::move(season)) {}

 protected:
  // Must have filled whatever CreateView reads by the time it completes, since the view is built
  // directly afterwards.
  virtual Task<> Retrieve() = 0;
  virtual std::shared_ptr<ReportDetailView> CreateView() = 0;
  // Ends only the view. Fetched data stays in the derived controller, which may use it again on
  // the next entry.
  void RemoveViews() override { EndView(view_); }

  const std::string season_;

 private:
  Task<> Enter() override {
    // The plates create clips from these bundles in their constructors, so the bundles have to be
    // there before CreateView.
    co_await LoadSwfBundles(LinkageSWF::SEASONMATCH_INFO_PLATE, LinkageSWF::BATTLE_COMMON,
                            LinkageSWF::COMMON_SEASONMATCH_PLATE_M);
    // CreateView dereferences the detail without a test, and so cannot come before this.
    co_await Retrieve();
    view_ = View().AddChild(CreateView());
  }

  std::shared_ptr<ReportDetailView> view_;
};

class SeasonReportDetailViewController : public ReportDetailViewController {
 public:
  SeasonReportDetailViewController(DisplayObjectContainer& container, std::string season)
      : ReportDetailViewController(container, std::move(season), NavigationBarTitleIcon::SEASON_MATCH) {}

 private:
  Task<> Retrieve() override {  // once
    // A second entry finds the detail and builds its view from it without another request.
    if (detail_) co_return;
    detail_ = co_await Endpoints::ClassMatchSeasonReportDetailAPI(season_).SendAsync<ClassMatchReportDetail>();
  }

  std::shared_ptr<ReportDetailView> CreateView() override {
    // Judged anew with each view, so a detail that was kept still shows the right state once the
    // totalization has begun or ended.
    const bool isTotalization = detail_->Status.ClassMatchReport.Season.IsTotalization(APIClock::Now());
    return std::make_shared<ReportDetailView>(
        std::make_shared<ClassMatchInfoPlateView>(detail_->Status, isTotalization,
                                                  [this] { Push(MakeClassMatchRanking(Container(), season_)); }),
        BattleRecordView::HeaderStyle::NAVY, BattleRecordView::BaseStyle::NORMAL, detail_->BattleRecord);
  }

  std::optional<ClassMatchReportDetail> detail_;
};

class GloryModeReportDetailViewController : public ReportDetailViewController {
 public:
  GloryModeReportDetailViewController(DisplayObjectContainer& container, std::string season)
      : ReportDetailViewController(container, std::move(season), NavigationBarTitleIcon::GLORY_MODE) {}

 private:
  // Unlike the class match report, this asks again on each entry and replaces what it had.
  Task<> Retrieve() override { detail_ = co_await GloryModeAPIRepository::ReportDetail(season_); }

  std::shared_ptr<ReportDetailView> CreateView() override {
    return std::make_shared<ReportDetailView>(
        std::make_shared<GloryModeInfoPlateView>(GloryModePlateDTO(*detail_),
                                                 [this] { Push(MakeGloryModeRanking(Container(), season_)); }),
        BattleRecordView::HeaderStyle::GRAY, BattleRecordView::BaseStyle::GLORY_MODE, detail_->BattleRecord);
  }

  std::optional<GloryModeReportDetail> detail_;
};

}  // namespace

// The season is captured by value, because the ranking asks for its lists by type after this
// function's own argument may be gone. The rank is passed to the cell separately from the row.
ScreenPtr MakeClassMatchRanking(DisplayObjectContainer& container, std::string season) {
  return MakeTabbedRanking<ClassMatchRankingListModel, RankingClassMatchCell>(
      container, SeasonRanking(), [season](const char* type) { return Endpoints::ClassMatchRankingAPI(season, type); },
      [](RankingClassMatchCell& cell, bool isSelf, const ClassMatchRankingModel& row) {
        cell.Update(isSelf, row, row.ClassRankId);
      });
}

// The same arrangement as for the class match, with its own list model and cell. The request is
// put together here, with season and type as its parameters.
ScreenPtr MakeGloryModeRanking(DisplayObjectContainer& container, std::string season) {
  const auto request = [season](const char* type) {
    return APIRequest("/glorymode/ranking", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
        .With("season", season)
        .With("type", type);
  };
  return MakeTabbedRanking<GloryModeRankingListModel, RankingGloryModeCell>(
      container, SeasonRanking(), request,
      [](RankingGloryModeCell& cell, bool isSelf, const GloryModeRankingModel& row) {
        cell.UpdateRanking(isSelf, row, row.CurrentGloryModeRankId);
      });
}

ScreenPtr MakeClassMatchReport(DisplayObjectContainer& container, std::string season) {
  return std::make_shared<SeasonReportDetailViewController>(container, std::move(season));
}

ScreenPtr MakeGloryModeReport(DisplayObjectContainer& container, std::string season) {
  return std::make_shared<GloryModeReportDetailViewController>(container, std::move(season));
}

// The entries keep the order of the reports, as the menu answers with nothing but an index. The
// caller is given the season's Name, not the DisplayName that the player reads.
void PresentSeasonReportMenu(std::vector<ClassMatchReport> reports, const std::string& currentSeason,
                             std::function<void(const std::string& season)> selected) {
  std::vector<ReportMenuEntry> terms;
  // The entry whose Name equals currentSeason is marked; if none does, no entry is.
  for (const ClassMatchReport& report : reports)
    terms.push_back({report.Season.DisplayName(), report.Season.Name == currentSeason});
  PresentReportMenu("開催月選択", terms,
                    [reports = std::move(reports), selected = std::move(selected)](std::size_t index) {
                      // An index outside the list throws here instead of reading past the end.
                      selected(reports.at(index).Season.Name);
                    });
}

}  // namespace game

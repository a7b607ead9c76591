/*
 * Builds the ranking of a royal battle term, the report of one, and the menu that picks which
 * report to open. The menu hands its caller a term id, which MakeRoyalBattleReport takes; that
 * screen loads its artwork, asks the server, and stacks the standing and three record plates in a
 * scroll view. The controller owns the report and the view does not, so views can be taken down
 * and built again without a new request. The ranking opened from a report comes from the same
 * MakeRoyalBattleRanking that other callers use.
 */
#include "game/screens/royal/reports.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/screens/royal/detail_view.h"
#include "game/services/data/selection_requests.h"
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

// How he stood at the end, above all his battles.
class RoyalBattleReportDetailView : public AppDisplayObjectContainer {
 public:
  RoyalBattleReportDetailView(const RoyalBattleReportDetailModel& report, std::function<void()> rankingSelected) {
    using enum BattleRecordView::BaseStyle;
    using Header = BattleRecordView::HeaderStyle;
    using ChromeParts::Place;
    const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
    const auto content = std::make_shared<DisplayObjectContainer>();
    Place(*content,
          AddDestroyableItem(std::make_shared<RoyalBattleDetailView>(report.RoyalBattleInfo, APIClock::Now(), true,
                                                                     std::move(rankingSelected))),
          7, 30);
    // Puts a plate 30 below the lowest edge of what `content` holds so far, so the order of the
    // calls is the order on the screen. A missing record becomes a null pointer, and its plate is
    // still placed.
    const auto add = [&](Header header, BattleRecordView::BaseStyle base, std::string_view title,
                         const std::optional<BattleRecordModel>& record) {
      const auto plate = std::make_shared<BattleRecordView>(header, base, title, record ? &*record : nullptr);
      Place(*content, AddDestroyableItem(plate), 17, content->GetBounds(content.get()).Bottom() + 30);
    };
    add(Header::GRAY, ROYAL_BATTLE, "全対戦成績", report.OverallBattleRecord);
    add(Header::RED, ROYAL_BATTLE_BO3, "BO3対戦成績", report.BO3BattleRecord);
    add(Header::BLUE, ROYAL_BATTLE, "BO1対戦成績", report.BO1BattleRecord);

    // Everything above is placed in the units of the design, so one factor fits it to the screen:
    // were `rect` half as wide as PSD_W, it would be 0.5.
    Scale(*content, rect.width / LayoutUtils::PSD_W);
    const auto scroll = AddChild(AddDestroyableItem(std::make_shared<ScrollView>(rect.width, rect.height)));
    scroll->AddItem(content);
    // Measured after the scaling, so that the range of the scroll matches what is drawn; 50 more
    // leave room under the last plate.
    scroll->SetContentSize(rect.width, content->height() + 50, true);
    scroll->x = rect.x;
    scroll->y = rect.y;
  }
};

class RoyalBattleReportDetailViewController : public RebuiltViewController {
 public:
  RoyalBattleReportDetailViewController(DisplayObjectContainer& container, std::string termId)
      : RebuiltViewController(container, game::Content::UNKNOWN, "レポート",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::GRAY,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::ROYAL_BATTLE,
                               .ProfileHeaderHidden = false}),
        termId_(std::move(termId)) {}

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::ROYAL_BATTLE_DETAIL, LinkageSWF::BATTLE_COMMON);
    // A later Enter finds the report and skips the request. If the request throws, `report_` stays
    // null and the next Enter asks again.
    if (!report_) {
      report_ = std::make_unique<RoyalBattleReportDetailModel>(
          co_await Endpoints::RoyalBattleReportDetailAPI(termId_).SendAsync<ReadNow<RoyalBattleReportDetailModel>>());
    }
    view_ = View().AddChild(std::make_shared<RoyalBattleReportDetailView>(
        *report_, [this] { Push(MakeRoyalBattleRanking(Container(), report_->RoyalBattleInfo)); }));
  }

  void RemoveViews() override { EndView(view_); }

  const std::string termId_;
  std::unique_ptr<RoyalBattleReportDetailModel> report_;
  std::shared_ptr<RoyalBattleReportDetailView> view_;
};

}  // namespace

ScreenPtr MakeRoyalBattleRanking(DisplayObjectContainer& container, const RoyalBattleInfoModel& term) {
  using enum BattleScheduleTerm;
  const bool isRunning = term.ScheduleList.IsInTerm(APIClock::Now(), {TOTALIZATION, RESULT});
  RankingLook look{NavigationBarStyle::GRAY, NavigationBarTitleIcon::ROYAL_BATTLE, "royalbattle"};
  look.textArtwork = LinkageSWF::RANKING;
  // One flag picks both this text and the note, so the two agree on whether the term is still
  // running.
  look.emptyText = isRunning ? "NotFoundRankerText" : "ReportNotFoundRankerText";
  look.note = isRunning ? "NowTermText" : "PastTermText";
  return MakeTabbedRanking<RoyalBattleRankingListModel, RankingRoyalBattleCell>(
      container, look,
      [termId = term.TermId](const char* type) { return Endpoints::RoyalBattleRankingAPI(termId, type); },
      [](RankingRoyalBattleCell& cell, bool isSelf, const RoyalBattleRankingModel& row) {
        cell.Update(isSelf, row, row.RoyalEloRating, row.GameWinCount);
      });
}

ScreenPtr MakeRoyalBattleReport(DisplayObjectContainer& container, std::string termId) {
  return std::make_shared<RoyalBattleReportDetailViewController>(container, std::move(termId));
}

void PresentRoyalBattleReportMenu(const std::vector<RoyalBattleReportModel>& reports,
                                  std::function<void(const std::string& termId)> selected) {
  // Filled in step with `ids`, so an index into one fits the other: the third entry has index 2
  // and opens ids[2].
  std::vector<ReportMenuEntry> terms;
  std::vector<std::string> ids;
  for (const RoyalBattleReportModel& report : reports) {
    terms.push_back({report.TermName, report.IsBattleTerm(APIClock::Now())});
    ids.push_back(report.TermId);
  }
  // The callback owns `ids` and `selected`, because it may be called after this function and its
  // locals are gone.
  PresentReportMenu("開催ターム選択", terms, [ids = std::move(ids), selected = std::move(selected)](std::size_t index) {
    selected(ids.at(index));
  });
}

}  // namespace game

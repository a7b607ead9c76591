// An event of the operator in which the tournaments that players hold are ranked against each other.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace ChromeParts;

// The event's banner, what its ranking is about, and the way to its page.
class CustomBattleCreateEventDetailView : public AppDisplayObjectContainer {
 public:
  // The column is laid out from fixed sizes. The text box starts at x (936 - 800) / 2 = 68 and y
  // 216 + 30 = 246, and the button's y is 246 + 220 + 20 = 486. The button depends on the height
  // of the box and not on the length of the text, so a longer text does not push it down.
  CustomBattleCreateEventDetailView(const BannerModel& banner, const std::string& rankingText,
                                    std::function<void()> detail) {
    constexpr Vector2 BANNER{936, 216};
    AddAsset();
    const auto picture =
        Place(*Asset(), AddDestroyableItem(std::make_shared<DurationBannerView>(BANNER, true, nullptr)));
    picture->Update(banner, ColorUtils::HexToColor(0x1D9577));
    const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 36,
                                                  TextFormat::CENTER, true, 1.5f);
    const auto label = Place(*Asset(), AddDestroyableItem(std::make_shared<DropshadowTextView>(format, TEXT.x, TEXT.y)),
                             (BANNER.x - TEXT.x) / 2, BANNER.y + 30);
    label->SetText(rankingText);
    const auto button = DetailClip("CampaignButton");
    Place(*Asset(), button, (BANNER.x - button->width()) / 2, label->y + TEXT.y + 20);
    AddDestroyableItem(ButtonOn(*button, std::move(detail)));
  }

 private:
  // Size of the text box. Its width centres the label and its height places the button.
  static constexpr Vector2 TEXT{800, 220};
};

// A tournament below its place and its score.
class CustomBattleRankingCell : public AbstractCell {
 public:
  CustomBattleRankingCell(CustomBattleCell::Action termSelected, CustomBattleCell::Action memberSelected) {
    AddAsset();
    header_ = Place(*Asset(), DetailClip("RankingHeader"), 9);
    climax_ = header_->AddChild(DetailClip("ClimaxIcon"));
    ranking_ =
        Place(*header_, AddDestroyableItem(Number(NumberStyle::GOLD164, 80, BitmapFontDisplay::Align::CENTER)), 75, 28);
    score_ = Place(
        *header_, AddDestroyableItem(Number(NumberStyle::CUSTOM_LIGHT_YELLOW100i, 47, BitmapFontDisplay::Align::RIGHT)),
        865, 38);
    // The 8 taken off the header's height let the tournament overlap the header's lower edge.
    cell_ = Place(*Asset(),
                  AddDestroyableItem(std::make_shared<CustomBattleCell>(
                      std::move(termSelected), std::move(memberSelected), CustomBattleCell::Footer::JOIN_AS)),
                  0, header_->height() - 8);
  }

  // Index must be set before this call, because it is copied on to the inner cell here. A reused
  // cell still carries the state of its last tournament, so each part is written again, the icon's
  // visibility included.
  void Update(double now, const CustomBattleCreateEventBattleModel& battle) {
    ranking_->SetNum(battle.Ranking);
    score_->SetString(NumberText(battle.ClimaxScore));
    climax_->visible = battle.IsClimaxBattle;
    // The score is aligned to the right, so its width is taken off its x to find its left edge.
    // With a score 200 wide and an icon 60 wide, the icon lands at 865 - 200 - 60 - 10 = 595. This
    // must follow SetString, or the width would be that of the previous score.
    climax_->x = score_->x - score_->width() - climax_->width() - 10;
    climax_->y = score_->y - 5;
    cell_->Index = Index;
    cell_->Update(now, *battle.BattleInfo);
    cell_->UpdateJoinAs(battle.JoinAs);
  }

 private:
  std::shared_ptr<MovieClip> header_, climax_;
  std::shared_ptr<BitmapFontDisplay> ranking_, score_;
  std::shared_ptr<CustomBattleCell> cell_;
};

// The plate behind the ranking. Without tournaments it says so.
std::shared_ptr<DisplayObjectContainer> RankingBackground(BattleScheduleTerm term, float cellHeight,
                                                          std::size_t cells) {
  const auto ground = std::make_shared<DisplayObjectContainer>();
  const auto body = Place(*ground, DetailClip("BackGroundStitched"), 12);
  // Three cells of 838 give 3 * 838 + 110 = 2624. An empty ranking gets a fixed 300, which leaves
  // room for the text placed below.
  body->SetHeight(cells == 0 ? 300 : static_cast<float>(cells) * cellHeight + 110);
  Place(*ground, DetailClip("BackGroundBottom"), 12, body->height());
  const auto title = Place(*ground, DetailClip("RankingTitle"), 0, -2);
  // Frame 1 is for the running event and frame 2 for any other term. Enter builds a ranking only
  // for EVENT and RESULT, so here frame 2 means the result.
  title->GetMovieClip("title_mc")->gotoAndStop(term == BattleScheduleTerm::EVENT ? 1 : 2);
  if (cells > 0) return ground;
  const float below = title->height() - 12;
  const auto empty = DetailClip("EmptyRankingText");
  // Centres the text in what the title leaves free of the plate. With a body of 300, below at 100
  // and a text 40 high, y is 100 + (300 - 100 - 40) / 2 = 180.
  Place(*ground, empty, 12 + (body->width() - empty->width()) / 2,
        below + (body->height() - below - empty->height()) / 2);
  return ground;
}

// Shows one event in one of two layouts: a plain scroll page while the scores are counted, or a
// table of ranked tournaments during the event and for its result. Both start with the same detail
// view, and both draw from event_ and now_, which Enter fills first.
class CustomBattleCreateEventViewController : public AbstractCustomBattleViewController {
 public:
  CustomBattleCreateEventViewController(DisplayObjectContainer& container, std::string eventId)
      : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_CREATE_EVEMT),
        eventId_(std::move(eventId)) {}

 private:
  // The table's cells and the height of the plate behind them both come from this size. They have
  // to agree, or the plate would end above or below the last cell.
  static constexpr Vector2 CELL_SIZE{966, 838};

  Task<> Enter() override {
    co_await LoadSwfBundles(TOURNAMENT_ARTWORK);
    event_ = co_await CustomBattleAPIRepository::GetCreateEventRanking(eventId_);
    // The time is taken once, after the answer has come, so that the term, the banner and the
    // cells are all judged by the same moment.
    now_ = APIClock::Now();
    // An event outside its term closes the page before a schedule is looked up or a view is built.
    if (!event_->EventDetail.IsInTerm(now_)) co_return Pop();
    const BattleScheduleTerm term = event_->EventDetail.TargetSchedule(now_)->Term;
    if (term == BattleScheduleTerm::TOTALIZATION) AddScrollView();
    if (term == BattleScheduleTerm::EVENT || term == BattleScheduleTerm::RESULT) AddRanking(term);
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateDetail() {
    const CustomBattleCreateEventDetailModel& detail = event_->EventDetail;
    // The address is read from event_ when the button is tapped. The local reference is gone by
    // then, so the action holds the controller instead.
    return std::make_shared<CustomBattleCreateEventDetailView>(*detail.GetBanner(now_), detail.RankingText, [this] {
      PresentModalWebViewController(*this, {.url = event_->EventDetail.DescURL});
    });
  }

  // While the scores are counted.
  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override {
    auto page = std::make_shared<AppDisplayObjectContainer>(nullptr);
    // Ends the detail view of an earlier build before the pointer is overwritten.
    EndView(detail_);
    detail_ = Place(*page->Asset(), CreateDetail(), 44);
    const auto notice = DetailClip("CustomBattleTotalizationText");
    Place(*page->Asset(), notice, (LayoutUtils::PSD_W - notice->width()) / 2, detail_->height() + 100);
    return page;
  }
  float GetScrollTopPadding() const override { return 35 * GetResizedScale(); }

  // The delegates are set before UpdateVisibleCells, which needs them to build cells. The spacing,
  // footer height and bottom text that belong to a filled list are left out when the count is 0.
  void AddRanking(BattleScheduleTerm term) {
    const std::size_t count = event_->EventBattles.size();
    table_ = std::make_shared<SectionTableView>(GetContentRect(), 35, count > 0 ? 200 : 0, 30);
    table_->DelegateNumOfCellsInSection = [count](int) { return static_cast<int>(count); };
    table_->DelegateCellSize = [](IndexPath) { return CELL_SIZE; };
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path.Index); };
    // Index 0 puts the table behind whatever the view already holds.
    View().AddChildAt(table_, 0);
    detail_ = CreateDetail();
    table_->AddItemToTop(detail_, 0, 150, true);
    table_->AddBackgroud(RankingBackground(term, CELL_SIZE.y, count), 628);
    if (count > 0) table_->SetFooterHeight(80);
    table_->UpdateVisibleCells();
    if (count > 0) table_->AddItemToBottom(DetailClip("BottomText"), 30);
    table_->SetScrollBarHidden(true);
    // Comes last, once the items above and below the cells are in place, and takes the player back
    // to where RemoveViews found him.
    table_->SetScrollY(scrollY_);
  }

  // The actions are handed over only when a cell is created. They look the tournament up by the
  // tapped index at the time of the tap, so a cell that is reused for another row needs no new
  // ones.
  std::shared_ptr<CustomBattleRankingCell> CellAt(int index) {
    auto cell = table_->ReuseCell<CustomBattleRankingCell>();
    if (!cell)
      cell = std::make_shared<CustomBattleRankingCell>(
          [this](int tapped) { Run(ShowCustomBattleResult(*this, BattleAt(tapped).BattleInfo->Id), OnFailure::STAY); },
          [this](int tapped) { Push(MakeCustomBattleMemberList(Container(), *BattleAt(tapped).BattleInfo)); });
    // Has to precede Update, which passes the index on to the inner cell.
    cell->Index = index;
    cell->Update(now_, BattleAt(index));
    return cell;
  }

  // An index outside the list makes at() throw. A negative one turns into a huge unsigned value
  // and is caught in the same way.
  const CustomBattleCreateEventBattleModel& BattleAt(int index) const {
    return event_->EventBattles.at(static_cast<std::size_t>(index));
  }

  void RemoveViews() override {
    // The position has to be read while the table still exists. The page for the counting of
    // scores has no table and leaves the stored value as it is.
    if (table_) scrollY_ = table_->ScrollY();
    EndView(detail_);
    EndView(table_);
    AbstractCustomBattleViewController::RemoveViews();
  }

  const std::string eventId_;
  double now_ = 0;  // of the last answer
  // Empty until Enter has its answer. CreateDetail and BattleAt read it without asking, so they
  // may only run after that.
  std::optional<CustombattleCreateEventRankingModel> event_;
  // Outlives the table, so that a rebuilt one can start from it.
  float scrollY_ = ScrollView::TOP;
  std::shared_ptr<AppDisplayObjectContainer> detail_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeCustomBattleCreateEvent(DisplayObjectContainer& container, std::string eventId) {
  return std::make_shared<CustomBattleCreateEventViewController>(container, std::move(eventId));
}

}  // namespace game

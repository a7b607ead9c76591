/*
 * Fills ready-made plate artwork with a player's standing in a season. The base class sets what
 * both plates share: title, streak, wins by deck type and the term. The class match plate then
 * picks one of three middle groups by mode and fills that one alone, once, in its constructor. The
 * glory plate creates its numbers with placeholders and lets Update write the values, so the same
 * path serves the first showing and later changes. Two local helpers do the layout: one queues
 * parts in a row, the other centres a finished row or number.
 */
#include "game/screens/class_match/plates.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/title_icons.h"

namespace game {
namespace {

using ChromeParts::Field, ChromeParts::Place;
using namespace CorvaneText;

constexpr Color WHITE{1, 1, 1, 1};
// Stands in for a rank or points that are missing.
constexpr std::string_view NO_RANKING = "-";

// Around the origin of its parent, and smaller where there is no room for all of it.
void CentreInRoom(DisplayObject& row, float room = 640) {
  // The width already includes the present scale, so the factor is applied on top of it: 800 wide
  // at scale 1 becomes 640 wide at 0.8.
  if (row.width() > room) AppDisplayObjectContainer::Scale(row, row.scaleX * room / row.width());
  // Measured after the scaling, in the parent's units. A row that reaches from -10 to 90 moves
  // left by 40 and then lies from -50 to 50.
  const Rectangle extent = row.GetBounds(row.parent());
  row.x -= extent.x + extent.width / 2;
}

// Adds parts to a row, each behind the last.
class Row {
 public:
  // The row is a child of the given parent from the start, so it can be measured against that
  // parent as soon as it has parts.
  explicit Row(DisplayObjectContainer& parent) : row_(parent.AddChild(std::make_shared<DisplayObjectContainer>())) {}
  void Add(const std::shared_ptr<DisplayObject>& part, float top = 0, float gap = 4) {
    // The first part starts at 0 without a gap. A later one starts at the right edge of all before
    // it plus the gap: after parts that end at 120, the default gap puts it at 124.
    Place(*row_, part, row_->numChildren() == 0 ? 0 : row_->GetBounds(row_.get()).Right() + gap, top);
  }
  DisplayObjectContainer& Clip() const { return *row_; }

 private:
  std::shared_ptr<DisplayObjectContainer> row_;
};

}  // namespace

// --- what both share

GloryModePlateDTO::GloryModePlateDTO(const ClassMatchStatusModel& status, const GloryModeInfo& glory,
                                     bool isTotalization)
    : BaseDto{std::string(GloryModeLastSeasonResultMessage::LastRankName), status.ClassMatchReport.Season,
              status.DeckTypeWinCount, glory.ContinuousWinCount, isTotalization},
      Progress(glory.Progress),
      Point(glory.Point),
      Ranking(glory.Ranking),
      IsJoined(glory.IsJoined()),
      ReachedRankId(glory.RankId) {}

// A report counts as joined and never as totalization, so its points are shown and its term is
// worked out from the end of the battles.
GloryModePlateDTO::GloryModePlateDTO(const GloryModeReportDetail& report)
    : BaseDto{std::string(GloryModeLastSeasonResultMessage::LastRankName), report.Season, report.DeckTypeWinCount,
              report.ContinuousWinCount, false},
      Progress(report.Progress),
      Point(report.Point),
      Ranking(report.Ranking),
      IsJoined(true),
      ReachedRankId(report.RankId) {}

// The symbol must hold the clips that are looked up here by name, as well as those the derived
// plate asks for.
ClassMatchInfoPlateViewBase::ClassMatchInfoPlateViewBase(std::string_view symbol, const ClassMatchPlateBaseDTO& plate)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::SEASONMATCH_INFO_PLATE, symbol)) {
  // Stops the artwork first, so that the frames chosen later by gotoAndStop are the ones that
  // stay.
  AssetAsMovieClip()->StopAll();
  const auto title = Part("title_view_mc");
  AddNumber(*title->GetMovieClip("title_date"), NumberStyle::WHITE100ibase, 46, plate.Season.DisplayName());
  Place(*title->GetMovieClip("class_name"), Field(FONT_MINCYO, WHITE, 34, 0, 420, plate.ClassName));
  // A single win is no streak: the view is made in any case, but shown only from two wins on.
  constexpr int SHORTEST_STREAK = 2;
  AddDestroyableItem(
      Asset()->AddChild(std::make_shared<ContinuousWinPlateView>(Part("streak_view_mc"), plate.ContinuousWinCount)))
      ->visible = plate.ContinuousWinCount >= SHORTEST_STREAK;
  AddTerm(plate);

  const DeckTypeWinCount& wins = plate.DeckTypeWinCount;
  const auto masteries = Part("simbol_point_view_mc");
  // The clip names do not match the deck types they stand for, so the calls below are what ties
  // each place to its count. Numbers are aligned right, to grow leftwards as they gain digits.
  const auto add = [&](std::string_view place, NumberStyle style, DeckType type) {
    AddNumber(*masteries->GetMovieClip(place), style, 36.8f, NumberText(wins.WinCount(type)), Align::RIGHT);
  };
  add("simbol_point_mix", NumberStyle::CLASS_SIMBOL_SILVER, DeckType::DECK);
  add("simbol_point_god", NumberStyle::CLASS_SIMBOL_YELLOW, DeckType::COMBINATION);
  add("simbol_point_evil", NumberStyle::CLASS_SIMBOL_PURPLE, DeckType::CONTROL);
  add("simbol_point_dragon", NumberStyle::CLASS_SIMBOL_RED, DeckType::BEATDOWN);
}

// Besides placing the number, this registers it among the view's destroyable items, so callers may
// drop the pointer if they will not change the text.
std::shared_ptr<BitmapFontDisplay> ClassMatchInfoPlateViewBase::AddNumber(DisplayObjectContainer& place,
                                                                          NumberStyle style, float size,
                                                                          std::string_view text, Align align) {
  return AddDestroyableItem(Place(place, ChromeParts::Number(style, size, align, text)));
}

// There are three cases. During totalization the title names the end of the count and the limit
// keeps its fixed words. While battles run, the title names their end and the limit the time left.
// After their end without totalization, as in an old report, the title stays empty.
void ClassMatchInfoPlateViewBase::AddTerm(const ClassMatchPlateBaseDTO& plate) {
  constexpr float SIZE = 30, TITLE_WIDTH = 720, LIMIT_WIDTH = 240;
  constexpr int RIGHT = 2;
  // The time is read once, so that the title and the limit judge the same moment.
  const double now = APIClock::Now(), toTime = plate.Season.BattleToTime;
  std::string title, limit = "集計中";
  if (plate.IsTotalization) {
    title = ChromeParts::EndText(plate.Season.TotalizeToTime, "集計期間");
  } else {
    if (toTime > now) title = ChromeParts::EndText(toTime, "開催期間");
    limit = ChromeParts::RestText(now, toTime);
  }
  const auto term = Part("term_view_mc");
  Place(*term->GetMovieClip("term_title"), Field(FONT_GOTHIC, WHITE, SIZE, 0, TITLE_WIDTH, title));
  // The field is 240 wide and starts at -240, so its right-aligned text ends at the origin of the
  // clip.
  Place(*term->GetMovieClip("term_limit"), Field(FONT_GOTHIC, COLOR_YELLOW_BASIC, SIZE, RIGHT, LIMIT_WIDTH, limit),
        -LIMIT_WIDTH);
}

// Both tests of the callback come before it is moved from. Without one, the artwork's button is
// hidden and nothing listens on it.
void ClassMatchInfoPlateViewBase::AddRankingButton(std::function<void()> rankingCallback) {
  const auto clip = Part("ranking_btn");
  clip->visible = rankingCallback != nullptr;
  if (rankingCallback) AddDestroyableItem(ChromeParts::ButtonOn(*clip, std::move(rankingCallback)));
}

// --- the class match

struct ClassMatchInfoPlateView::Colors {
  // The style is for the large number in the middle. dark tints words and light the points still
  // to go; frame tints the border and best the name of the highest class.
  NumberStyle number;
  Color dark, light, frame, best;
  Color iconBase, iconOverlay, iconHighlight;

  static const Colors& Of(ClassCategory category) {
    const auto hex = ColorUtils::HexToColor;
    // Built on the first call and kept, so the references handed out stay valid. The rows follow
    // the numeric order of ClassCategory.
    static const Colors TABLE[] = {
        {NumberStyle::CLASS_BRONZE164, COLOR_CLASS_BRONZE_DARK, COLOR_CLASS_BRONZE_LIGHT, hex(0x9C5418), hex(0xFDDABF),
         COLOR_CLASS_ICON_BASE_BRONZE, COLOR_CLASS_ICON_OVERLAY_BRONZE, COLOR_CLASS_ICON_HIGHLIGHT_BRONZE},
        {NumberStyle::CLASS_SILVER164, COLOR_CLASS_SILVER_DARK, COLOR_CLASS_SILVER_LIGHT, hex(0x4F5FB3), hex(0xC8CBDF),
         COLOR_CLASS_ICON_BASE_SILVER, COLOR_CLASS_ICON_OVERLAY_SILVER, COLOR_CLASS_ICON_HIGHLIGHT_SILVER},
        {NumberStyle::CLASS_GOLD164, COLOR_CLASS_GOLD_DARK, COLOR_CLASS_GOLD_LIGHT, hex(0x866010), hex(0xFFE992),
         COLOR_CLASS_ICON_BASE_GOLD, COLOR_CLASS_ICON_OVERLAY_GOLD, COLOR_CLASS_ICON_HIGHLIGHT_GOLD},
        {NumberStyle::CLASS_PLATINUM164, COLOR_CLASS_PLATINUM_DARK, COLOR_CLASS_PLATINUM_LIGHT, hex(0x1C6C88),
         hex(0xBFFBFD), COLOR_CLASS_ICON_BASE_PLATINUM, COLOR_CLASS_ICON_OVERLAY_PLATINUM,
         COLOR_CLASS_ICON_HIGHLIGHT_PLATINUM},
        {NumberStyle::CLASS_DIAMOND164, COLOR_CLASS_DIAMOND_DARK, COLOR_CLASS_DIAMOND_LIGHT, hex(0x6E58B8),
         hex(0xDADFFF), COLOR_CLASS_ICON_BASE_DIAMONDE, COLOR_CLASS_ICON_OVERLAY_DIAMONDE,
         COLOR_CLASS_ICON_HIGHLIGHT_DIAMONDE}};
    // Category 0 shares the first row with category 1, and category 5 takes the last. A category
    // above 5 would need a row of its own.
    return TABLE[std::max(static_cast<int>(category), 1) - 1];
  }
};

ClassMatchInfoPlateView::ClassMatchInfoPlateView(const ClassMatchStatusModel& status, bool isTotalization,
                                                 std::function<void()> rankingCallback)
    : ClassMatchInfoPlateViewBase("SeasonMatchInfoPlate",
                                  {status.CurrentClass.Name, status.ClassMatchReport.Season, status.DeckTypeWinCount,
                                   status.ContinuousWinCount, isTotalization}) {
  // The colours follow the current class, also for the part that shows the highest one.
  const Colors& colors = Colors::Of(status.CurrentClassCategory());
  const ClassMatchMode mode = status.CurrentClassMatchMode();
  Part("frame_mc")->colorTransform = colors.frame;
  // Frames count from 1 and modes from 0, so the order of the modes must match the frames of this
  // clip.
  Part("status_plate_mc")->gotoAndStop(static_cast<int>(mode) + 1);
  const auto icon = Place(*Part("class_icon_mc"), std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::M));
  icon->UpdateIcon(status.CurrentClass.Id, status.ClassRankId);
  AddHighestClass(status, colors);
  AddRankingButton(std::move(rankingCallback));

  // All three groups are present in the artwork, so the two that are not meant must be hidden as
  // well.
  Part("center_view_normal_mc")->visible = mode == ClassMatchMode::NORMAL;
  Part("center_view_promotion_mc")->visible = mode == ClassMatchMode::PROMOTION;
  Part("center_view_ranking_mc")->visible = mode == ClassMatchMode::RANKING;
  if (mode == ClassMatchMode::NORMAL) AddPoints(status, colors);
  // In this mode the status must carry a PromotionBattle, as it is dereferenced without a test.
  if (mode == ClassMatchMode::PROMOTION) AddPromotion(*status.PromotionBattle, colors);
  if (mode == ClassMatchMode::RANKING) AddRanking(status, colors);
}

void ClassMatchInfoPlateView::AddHighestClass(const ClassMatchStatusModel& status, const Colors& colors) {
  const auto best = Part("best_view_mc");
  best->visible = status.IsNeedDisplayCurrentHighestClass();
  // The status decides whether the highest class is worth showing. If not, neither its name nor
  // its icon is made.
  if (!best->visible) return;
  Place(*best->GetMovieClip("class_best_name"),
        Field(FONT_MINCYO, colors.best, 34, 0, 400, status.DisplayCurrentHighestClassName()));
  const auto icon =
      Place(*best->GetMovieClip("class_best_icon"), std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S));
  icon->UpdateIcon(status.CurrentHighestClass.Id, ClassRankId::UNKNOWN);
}

// The groups in the middle lie around their own origin.
void ClassMatchInfoPlateView::AddPoints(const ClassMatchStatusModel& status, const Colors& colors) {
  const auto centre = Part("center_view_normal_mc");
  const auto now =
      AddNumber(*centre->GetMovieClip("class_point_now"), colors.number, 103, NumberText(status.ClassPoint) + "P");
  CentreInRoom(*now);
  // The next class must begin above the present one. With equal or lower bounds there is nothing
  // to climb to, so the gauge, its base and the words below are left out.
  const bool hasNext = status.NextClassFromPoint > status.ClassFromPoint;
  centre->GetMovieClip("class_point_gauge_base")->visible = hasNext;
  const auto gauge = centre->GetMovieClip("class_point_gauge");
  gauge->visible = hasNext;
  if (!hasNext) return;
  // The width in the artwork stands for a full gauge: 500 at a ratio of 0.4 becomes 200, and a
  // ratio of 1.3 stays at 500. This shrinks the clip itself, so a second call would start from the
  // shortened width.
  gauge->SetWidth(gauge->width() * std::min(status.NeedNextRankRatio(), 1.0f));
  AddWayToNextClass(status, colors);
}

void ClassMatchInfoPlateView::AddWayToNextClass(const ClassMatchStatusModel& status, const Colors& colors) {
  const auto centre = Part("center_view_normal_mc");
  Row row(*centre->GetMovieClip("class_point_next"));
  const auto words = LinkageSWF::CreateMovieClip(LinkageSWF::SEASONMATCH_INFO_PLATE, "ClassPointNextText");
  // The words have a second frame for when a promotion battle exists.
  words->gotoAndStop(status.ExistsPromotionBattle ? 2 : 1);
  words->colorTransform = colors.dark;
  row.Add(words);
  // Made without AddNumber, because the row does the placing. With 1150 points and the next class
  // from 1200 it reads 50P; whoever is past the bound sees 0P rather than a negative number.
  const auto rest = AddDestroyableItem(
      ChromeParts::Number(NumberStyle::WHITE100ibase, 44, Align::LEFT,
                          NumberText(std::max(status.NextClassFromPoint - status.ClassPoint, 0)) + "P"));
  rest->colorTransform = colors.light;
  row.Add(rest, -4, 12);
  // Only now are both parts in, so the row has its final width.
  CentreInRoom(row.Clip());
}

void ClassMatchInfoPlateView::AddPromotion(const PromotionBattleModel& promotion, const Colors& colors) {
  const auto centre = Part("center_view_promotion_mc");
  // Five battles with three wins needed read 5戦中3勝で昇格.
  const std::string rule =
      Format("{0}戦中{1}勝で昇格", {NumberText(promotion.BattleCount), NumberText(promotion.NeedWinCount)});
  constexpr float WIDTH = 640;
  constexpr int CENTRE = 1;
  // A field 640 wide that starts at -320 has its middle on the origin, where the centred text then
  // lies.
  Place(*centre->GetMovieClip("promotion_text"), Field(FONT_MINCYO, colors.dark, 40, CENTRE, WIDTH, rule), -WIDTH / 2);
  Row row(*centre->GetMovieClip("promotion_icons"));
  for (const MatchResult result : *promotion.Progress) {
    const auto icon = LinkageSWF::CreateMovieClip(LinkageSWF::SEASONMATCH_INFO_PLATE, "PromotionIcon");
    // Wins take frame 1 and losses frame 2; every other result takes frame 3.
    const int frame = result == MatchResult::WIN ? 1 : result == MatchResult::LOSE ? 2 : 3;
    // The three layers have a tint each but must stand on the same frame, or the icon would mix
    // the shapes of two results.
    for (const auto& [layer, color] : {std::pair("base", colors.iconBase), std::pair("overlay", colors.iconOverlay),
                                       std::pair("highlight", colors.iconHighlight)}) {
      const auto clip = icon->GetMovieClip(layer);
      clip->colorTransform = color;
      clip->gotoAndStop(frame);
    }
    row.Add(icon, 0, 14);
  }
  // With no results there are no icons, and so no extent to centre.
  if (row.Clip().numChildren() > 0) CentreInRoom(row.Clip());
}

void ClassMatchInfoPlateView::AddRanking(const ClassMatchStatusModel& status, const Colors& colors) {
  const auto centre = Part("center_view_ranking_mc");
  // A rank of 0 or below means none and shows a bare dash, without the R.
  const auto rank = AddNumber(*centre->GetMovieClip("ranking_plate_rank_num"), colors.number, 105,
                              status.ClassRank > 0 ? NumberText(status.ClassRank) + "R" : std::string(NO_RANKING));
  CentreInRoom(*rank);
  const auto point = AddNumber(*centre->GetMovieClip("ranking_under_pt"), NumberStyle::CLASS_DIAMOND100i, 55,
                               NumberText(status.ClassPoint) + "P");
  CentreInRoom(*point);
}

// --- the glory mode

GloryModeInfoPlateView::GloryModeInfoPlateView(const GloryModePlateDTO& plate, std::function<void()> rankingCallback)
    : ClassMatchInfoPlateViewBase("GloryModeInfoPlate", plate.BaseDto) {
  const auto points = Part("point_mc");
  // The texts set here are placeholders. The numbers must all exist before Update runs at the end
  // of the constructor, since it writes to each of them.
  ranking_ = AddNumber(*points->GetMovieClip("ranking_mc"), NumberStyle::CLASS_DIAMOND164, 101, NO_RANKING);
  point_ = AddNumber(*points->GetMovieClip("now_mc"), NumberStyle::GLORY_POINT164, 60, NO_RANKING);
  highest_ = AddNumber(*points->GetMovieClip("highest_mc"), NumberStyle::GLORY_HIGHEST_POINT164, 38, NO_RANKING);
  stakeBrackets_ = Place(*points->GetMovieClip("now_mc"),
                         LinkageSWF::CreateMovieClip(LinkageSWF::SEASONMATCH_INFO_PLATE, "Parenthesis"), 0, 10);
  // The stake is a child of its brackets, so it is shown, hidden and moved with them.
  stake_ = AddNumber(*stakeBrackets_, NumberStyle::GLORY_POINT164, 42, NO_RANKING);
  // The icon is made here alone; a later Update leaves it as it is.
  AddIcon(plate);
  AddRankingButton(std::move(rankingCallback));
  Update(plate);
}

void GloryModeInfoPlateView::AddIcon(const GloryModePlateDTO& plate) {
  const auto place = Part("class_icon_mc");
  const auto icon = Place(*place, std::make_shared<GloryRankIconViewSwf>(GloryModeRankIconSize::M));
  icon->UpdateIcon(plate.RankId());
  // A highest score of 799, or none at all, is locked: RankId then gives the lowest rank, and the
  // icon is darkened to half and gets a lock. From 800 on the reached rank shows plainly.
  if (!plate.IsLockedIcon()) return;
  icon->colorTransform = {0.5f, 0.5f, 0.5f, 1};
  Place(*place, LinkageSWF::CreateMovieClip(LinkageSWF::SEASONMATCH_INFO_PLATE, "GloryIconLock"), icon->width() / 2,
        icon->height() / 2);
}

void GloryModeInfoPlateView::Update(const GloryModePlateDTO& plate) {
  constexpr float GAP = 10;
  // Whoever has not joined sees -P whatever the points are, and so does a joined player without a
  // value.
  const auto pointText = [&](std::optional<int> points) {
    return (plate.IsJoined && points ? NumberText(*points) : std::string(NO_RANKING)) + "P";
  };
  ranking_->SetString(plate.Ranking > 0 ? NumberText(plate.Ranking) + "R" : std::string(NO_RANKING));
  ranking_->x = 0;
  CentreInRoom(*ranking_);

  // What is left and the stake together are what he had; the stake stands behind it in brackets.
  const std::optional<int> stake = plate.Point.PaidPoint;
  // With 900 points left and 100 paid, this reads 1000P and the brackets behind it -100P.
  point_->SetString(pointText(plate.Point.CurrentPoint + stake.value_or(0)));
  stakeBrackets_->visible = stake.has_value();
  float width = point_->width();
  if (stake) {
    stake_->SetString("-" + NumberText(*stake) + "P");
    // From here the order matters: each x rests on the width of what was placed before it, and the
    // brackets can be measured only once the stake and the right bracket are in place.
    stakeBrackets_->x = width + 2 * GAP;
    const auto left = stakeBrackets_->GetMovieClip("left_mc");
    stake_->x = left->x + left->width() + GAP;
    stakeBrackets_->GetMovieClip("right_mc")->x = stake_->x + stake_->width() + GAP;
    width = stakeBrackets_->x + stakeBrackets_->width();
  }
  // Moves the clip that holds both, so that they are centred together. Points 200 wide alone put
  // it at -100; with brackets 150 wide behind them the whole is 370, and it goes to -185.
  point_->parent()->x = -width / 2;
  highest_->SetString(pointText(plate.Point.HighestPoint));

  Part("challenge")->visible = stake.has_value();
  // Without progress a default count is used, so the marks are still set.
  const GloryModeProgressCount count = plate.Progress ? plate.Progress->Count : GloryModeProgressCount{};
  // Once there is a win, the places still open fade to 0.3; before that they stay at full
  // strength. Marks for losses never fade.
  ShowMarks("win_", 5, count.Win, count.Win > 0 ? 0.3f : 1);
  ShowMarks("lose_", 3, count.Lose, 1);
}

void GloryModeInfoPlateView::ShowMarks(std::string_view kind, int total, int count, float restAlpha) {
  const auto progress = Part("progress_mc");
  for (int i = 1; i <= total; ++i) {
    const auto mark = progress->GetMovieClip(std::string(kind) + NumberText(i));
    // Both frame and alpha are set on every mark, so a later Update with a smaller count also
    // clears marks. With 2 wins of 5, marks 1 and 2 take frame 2 and the rest frame 1.
    mark->gotoAndStop(i <= count ? 2 : 1);
    mark->alpha = i > count ? restAlpha : 1;
  }
}

}  // namespace game

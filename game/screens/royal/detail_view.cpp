/*
 * Fills the artwork of the royal battle detail with a player's rating, wins, best rating, grade
 * borders and pyramid of grades. The constructor passes the info, or its rating alone, to one
 * method for each part, and the time decides which term counts. Those methods pick frames in their
 * part of the clip and draw texts through AddNumber, which also leaves them to the view to
 * destroy. Values that are absent become question marks or dashes, so that they differ from zero.
 */
#include "game/screens/royal/detail_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/battles/battle_selection.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/selection/battle_clip.h"

namespace game {
namespace {

using ChromeParts::Place;
using enum NumberStyle;

// A value of 0 is shown as 0; only an absent one gives way to the given text.
std::string TextOr(const std::optional<int>& value, std::string_view missing) {
  return value ? NumberText(*value) : std::string(missing);
}

// Without a grade the icon is hidden and keeps its frame; otherwise GradeId is the label of the
// frame to show.
void ShowGrade(MovieClip& icon, const GradeThresholdModel* grade) {
  icon.visible = grade != nullptr;
  if (grade) icon.gotoAndStop(std::string_view(grade->GradeId));
}

}  // namespace

RoyalBattleDetailView::RoyalBattleDetailView(const RoyalBattleInfoModel& info, double now, bool isReportDisplay,
                                             std::function<void()> rankingSelected)
    : AppDisplayObjectContainer(BattleClip("DetailView", LinkageSWF::ROYAL_BATTLE_DETAIL)) {
  using namespace CorvaneText;
  AddDestroyableItem(ChromeParts::ButtonOn(*Part("rankingButton"), std::move(rankingSelected)));
  constexpr float TITLE_WIDTH = 365;
  const auto title = ChromeParts::Field(FONT_NUMBER_ITALIC, ColorUtils::HexToColor(0xFFF4EE), 40, TextFormat::CENTER,
                                        TITLE_WIDTH, info.TermName);
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*title, TITLE_WIDTH);
  Place(*Asset(), title, 322, 8);

  // This term may be one that is not in session, hence the test in AddRating. The look-up without
  // the flag, further down, gives the footer its end time, or none.
  const BattleScheduleModel* term = info.ScheduleList.GetNow(now, true);
  AddRating(info, term, now);
  AddWins(info, isReportDisplay);
  AddHighestRating(info.EloRating);
  AddBorders(info);
  AddGrades(info.EloRating);

  const BattleScheduleModel* running = info.ScheduleList.GetNow(now);
  AddDestroyableItem(Asset()->AddChild(std::make_shared<TermDetailFooterView>(
      Part("footer_mc"), term ? BattleDefinition::GetRoyalBattleTermName(term->Term) : "",
      running ? std::optional(running->ToTime) : std::nullopt, now)));
}

std::shared_ptr<BitmapFontDisplay> RoyalBattleDetailView::AddNumber(DisplayObjectContainer& place, NumberStyle style,
                                                                    std::string_view text, float size,
                                                                    const Rectangle& rect, Align align) {
  return AddDestroyableItem(BitmapFontDisplayFactory::Create(place, style, text, size, rect, align));
}

// The first games of a term only place him; until they are played, it tells how many are left.
void RoyalBattleDetailView::AddRating(const RoyalBattleInfoModel& info, const BattleScheduleModel* term, double now) {
  const auto plate = Part("currentRateView");
  // All three are needed: outside a session he sees the ordinary plate even if placing games are
  // left. It also means that term is not null further down.
  const bool isPlacing = info.IsTemporaryGame() && term && term->IsInSession(now);
  plate->gotoAndStop(isPlacing ? 1 : 2);
  if (!isPlacing) {
    AddNumber(*plate, ROYAL_GOLD_114, TextOr(info.EloRating.Rating, "???"), 114, {150, 40, 320, 80});
    return;
  }
  plate->GetMovieClip("temporarygame_mc")->gotoAndStop(term->Term == BattleScheduleTerm::BATTLE ? 1 : 2);
  AddNumber(*plate, ROYAL_GOLD_114, TextOr(info.EloRating.Rating, "---"), 80, {130, 28, 300, 56});
  // With 3 of 10 games left this reads "3/10".
  AddNumber(*plate, ROYAL_GOLD_114,
            NumberText(info.TemporaryGameRemainingCount()) + "/" + NumberText(info.TemporaryGamePlayCount), 42,
            {200, 104, 170, 32});
}

void RoyalBattleDetailView::AddWins(const RoyalBattleInfoModel& info, bool isReportDisplay) {
  const auto plate = Part("boBattleCountView");
  // No wins read "0W" for a player with a rate, but "-W" in a report or before he has one.
  const bool showsZero = !isReportDisplay && info.EloRating.HasRate();
  const auto add = [&](std::string_view place, int wins) {
    const std::string text = wins > 0 || showsZero ? NumberText(wins) : "-";
    AddNumber(*plate->GetMovieClip(place), ROYAL_SILVER, text + "W", 42, {90, 20, 140, 44});
  };
  add("bo1View", info.GameWinCountBO1);
  add("bo3View", info.GameWinCountBO3);
  AddNumber(*plate, ROYAL_SILVER, TextOr(info.EloRating.Ranking, "???") + "R", 64, {84, 96, 196, 60}, Align::RIGHT);
  // Without a streak there is no icon. Whatever is to be shown regardless must be added before
  // this return.
  if (info.GameContinuousWinCount <= 0) return;
  const auto streak = AddDestroyableItem(std::make_shared<StreakIconView>(info.GameContinuousWinCount));
  Scale(*Place(*Asset(), streak, 205, 130), 0.8f);
}

void RoyalBattleDetailView::AddHighestRating(const RoyalBattleEloRatingModel& rating) {
  const auto plate = Part("maxRateView");
  ShowGrade(*plate->GetMovieClip("gradeIcon"), rating.HighestRatingGrade());
  AddNumber(*plate, ROYAL_GOLD_114, TextOr(rating.HighestEloRating, "???"), 64, {118, -20, 190, 45});
  const auto place = plate->GetMovieClip("provisionalView");
  const auto percent = AddNumber(*place, ROYAL_GRAY, TextOr(rating.ProvisionalHighestPercentToInt(), "??"), 45,
                                 {62, -11, 65, 35}, Align::LEFT);
  // The number varies in width, so the text behind it is moved to follow it: with x 62 and width
  // 48 it starts at 115.
  place->GetMovieClip("rear_text")->x = percent->x + percent->width() + 5;
}

void RoyalBattleDetailView::AddBorders(const RoyalBattleInfoModel& info) {
  const RoyalBattleEloRatingModel& rating = info.EloRating;
  const auto plate = Part("borderView");
  const auto add = [&](std::string_view part, int arrow, const std::optional<int>& border,
                       const GradeThresholdModel* grade) {
    const auto place = plate->GetMovieClip(part);
    ShowGrade(*place->GetMovieClip("tierIcon"), grade);
    place->GetMovieClip("borderIcon")->gotoAndStop(arrow);
    // While he is being placed the borders are hidden even if they are known. Unlike in AddRating,
    // it does not matter here whether a term is in session.
    const std::string text = info.IsTemporaryGame() ? "???" : TextOr(border, "-----");
    AddNumber(*place, ROYAL_SILVER, text, 42, {85, -18, 130, 35});
  };
  add("upIcon", 1, rating.GradeUpHighestEloRating, rating.UpHighestGrade());
  add("downIcon", 2, rating.GradeDownHighestEloRating, rating.DownHighestGrade());

  const auto near = Part("NearIcon");
  near->visible = rating.IsNearUpGrade() || rating.IsNearDownGrade();
  // If both are near, the way up wins. Frame 2 is also set when neither is, but the icon is then
  // hidden.
  near->gotoAndStop(rating.IsNearUpGrade() ? 1 : 2);
}

// The best grade on top. Those that he has reached are lit, and an arrow marks his place.
void RoyalBattleDetailView::AddGrades(const RoyalBattleEloRatingModel& rating) {
  constexpr int GRADES = 5;
  constexpr float CELL_HEIGHT = 80;
  const auto pyramid = Part("gradeBorderLineView");
  // Measured before the texts are added, for they could widen the pyramid and move the arrow.
  const float width = pyramid->width();
  const GradeThresholdModel* own = rating.HighestRatingGrade();
  // Index 0 is the best grade, while the clips count the other way, from grade5 down to grade1.
  // Without a grade of his own the index is 5, past the last step, so none is lit. With 2, the
  // steps 2, 3 and 4 are lit, which are grade3, grade2 and grade1.
  const int ownIndex = own ? rating.GradeIndex(*own) : GRADES;
  const std::optional<float> way = rating.WayThroughGrade();
  for (int index = 0; index < GRADES; ++index) {
    const int grade = GRADES - index;
    const auto step = pyramid->GetMovieClip("grade" + NumberText(grade));
    const bool isActive = way && index >= ownIndex;
    step->gotoAndStop(isActive ? 2 : 1);
    const auto unit = step->GetMovieClip("percent_mc");
    unit->gotoAndStop(isActive ? 2 : 1);
    // A step without thresholds keeps its frame but gets no text.
    if (index >= std::ssize(rating.GradeThresholds)) continue;
    const GradeThresholdModel& limits = rating.GradeThresholds[static_cast<std::size_t>(index)];
    // Limits of 1800 and 1500 read "1800 - 1500"; with an upper limit of 0 it is "-1500".
    const std::string from = limits.UpperLimitThreshold > 0 ? NumberText(limits.UpperLimitThreshold) + " " : "";
    const std::string to = (from.empty() ? "-" : "- ") + NumberText(limits.LowerLimitThreshold);
    // The styles lie in pairs, lit before unlit: index 2 takes ROYAL_GRADE1 + 4 when lit and + 5
    // when not. The ten values from ROYAL_GRADE1 on must keep this order in NumberStyle.
    const auto style = static_cast<NumberStyle>(static_cast<int>(ROYAL_GRADE1) + 2 * index + (isActive ? 0 : 1));
    Place(*step, AddDestroyableItem(ChromeParts::Number(style, 42, Align::RIGHT, from + to)), unit->x - 12,
          unit->y - 8);
  }
  if (!way) return;
  // The arrow stands at his place counted in cells: index 2 and a way of 0.25 give 2.25 * 80 + 5 =
  // 185. The cap of 5 cells keeps it at 405 at the lowest, also for a player without a grade.
  Place(*pyramid, BattleClip("GradeLine", LinkageSWF::ROYAL_BATTLE_DETAIL), width,
        std::min(*way + static_cast<float>(ownIndex), 1.0f * GRADES) * CELL_HEIGHT + 5);
}

}  // namespace game

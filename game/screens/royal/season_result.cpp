// The sheet that announces how the player has finished a term of the royal battle.
#include "game/ui/menus/season_result.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/models/modes/royal_battle.h"
#include "game/screens/royal/royal.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

using ChromeParts::Number, ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

// The clips grade1 to grade5, and also the divisor that turns a grade index into a height between
// 0 and 1.
constexpr int GRADES = 5;

// What he has reached is lit; the line with his percentage still lies at the foot.
void DressPyramid(MovieClip& pyramid, int gradeIndex, int percent) {
  const auto graph = pyramid.GetMovieClip("grade_graph_mc");
  // Counts from grade5 down: with a gradeIndex of 2, grade5 (0 < 2) and grade4 (1 < 2) stop at
  // frame 2 and the other three at frame 1. An index of 0 leaves all five at frame 1.
  for (int grade = 1; grade <= GRADES; ++grade)
    graph->GetMovieClip("grade" + NumberText(grade))->gotoAndStop(GRADES - grade < gradeIndex ? 2 : 1);
  const auto words = pyramid.GetMovieClip("percent_mc");
  Place(*words, Number(NumberStyle::WHITE50, 40, Align::LEFT, NumberText(percent) + "%"), words->width() + 3, -6);
  // Hidden until RaiseLine has finished its move and fades it in.
  words->alpha = 0;
}

// The pyramid is half as wide at its top, where `height` is 0.
void RaiseLine(MovieClip& pyramid, float height) {
  constexpr float DELAY = 0.1f, TIME = 0.8f;
  constexpr const char* EASING = "easeOutExpo";
  const auto graph = pyramid.GetMovieClip("grade_graph_mc"), line = pyramid.GetMovieClip("grade_line_mc"),
             bar = line->GetMovieClip("line_mc"), words = pyramid.GetMovieClip("percent_mc");
  // Runs from the top of the graph at 0 to where the line already lies at 1: with the graph at 100
  // and the line at 600, a height of 0.5 gives 350.
  const float y = graph->y + (line->y - graph->y) * height;
  // What the bar loses at either side. For a graph 400 wide it is 100 at height 0, which takes 200
  // off the bar, and 0 at height 1.
  const float inset = graph->width() * 0.25f * (1 - height), width = bar->width();
  AddTween(*line, {.y = y}, TIME, DELAY, EASING);
  AddTween(*bar, {.x = bar->x + inset, .scaleX = bar->scaleX * (width - 2 * inset) / width}, TIME, DELAY, EASING);
  AddTween(*words, {.x = words->x - inset, .y = y - words->height() / 4}, TIME, DELAY, EASING)
      ->OnComplete([&words = *words] { AddTween(words, {.alpha = 1}, 0.5f, 0, "easeInOutExpo"); });
}

// Dereferences Rating, HighestEloRating and WayThroughGrade; AnnounceResult returns early when one
// of them is missing, so call it by that way.
void Describe(SeasonResultSheet& sheet, const RoyalBattleResultModel& result) {
  const SheetEntrance DETAIL{3, 0.2f};
  const RoyalBattleEloRatingModel& rating = result.EloRating;
  const auto art = sheet.SetArt(LinkageSWF::ROYAL_BATTLE_RESULT, "ResultDisplay");
  art->StopAll();
  const auto title = art->GetMovieClip("title_mc");
  const auto words = title->GetMovieClip("term_title_mc");
  const auto term = ChromeParts::Field(CorvaneText::FONT_MINCYO, ColorUtils::HexToColor(0xF3D271), 60,
                                       TextFormat::CENTER, 1000, result.TermName);
  // The field is 1000 wide and centred, so starting 500 to the left puts its middle on `words->x`.
  Place(*title, term, words->x - 500, words->y - 116);
  sheet.Part("title_mc", SheetEntrance::TITLE);

  const GradeThresholdModel& grade = *rating.HighestRatingGrade();
  const int index = rating.GradeIndex(grade);
  const auto pyramid = art->GetMovieClip("grade_mc");
  DressPyramid(*pyramid, index, *rating.ProvisionalHighestPercentToInt());
  // Index 2 and half of the way through the grade give 2.5 / 5 = 0.5. The cap keeps the line from
  // going past the foot.
  const float height = std::min((static_cast<float>(index) + *rating.WayThroughGrade()) / GRADES, 1.0f);
  sheet.Part("grade_mc", {0.5f, 0.5f, 2, 0.5f, "easeInOutExpo", [pyramid, height] { RaiseLine(*pyramid, height); }});

  sheet.Part("highest_rating_text_mc", DETAIL);
  const auto highest = art->GetMovieClip("highest_rating_mc"), icon = highest->GetMovieClip("icon_mc");
  icon->gotoAndStop(std::string_view(result.GradeId));
  Place(*highest, Number(NumberStyle::GOLD164, 150, Align::LEFT, NumberText(*rating.HighestEloRating)),
        icon->x + icon->width() + 35, icon->y);
  sheet.Part("highest_rating_mc", DETAIL);
  const auto last = art->GetMovieClip("final_rating_mc"), label = last->GetMovieClip("elo_rating_mc");
  Place(*last, Number(NumberStyle::SILVER164, 120, Align::LEFT, NumberText(*rating.Rating)),
        label->x + label->width() + 20, label->y - 30);
  sheet.Part("final_rating_mc", DETAIL);
  // The place is optional, and without one the sheet simply has no such number; 12 reads "12R".
  if (rating.Ranking) sheet.Number(NumberStyle::GOLD164, NumberText(*rating.Ranking) + "R", 0, 1250, DETAIL);
}

// Without a rating there is nothing to announce.
void AnnounceResult(const SeasonResultFlow<SeasonOf::ROYAL_BATTLE>& flow) {
  const RoyalBattleResultModel result(flow.result);
  const RoyalBattleEloRatingModel& rating = result.EloRating;
  // `done` is called here too, so that whoever waits for the flow goes on.
  if (!rating.Rating || !rating.HighestEloRating || !rating.WayThroughGrade()) return flow.done();
  // Holds a copy of the result, since the sheet can be built after this function has returned.
  const auto build = [result](SeasonResultSheet& sheet) {
    sheet.EffectDelay = 0;
    sheet.Seconds = 7;
    Describe(sheet, result);
  };
  AnnounceSeasonResult({LinkageSWF::ROYAL_BATTLE_RESULT}, build, flow.done);
}

}  // namespace

// AnnounceResult is local to its file, so this registration is what makes it reachable.
void RegisterRoyalBattleResult() {
  Flows::Register<SeasonResultFlow<SeasonOf::ROYAL_BATTLE>>(AnnounceResult);
}

}  // namespace game

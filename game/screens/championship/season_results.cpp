// What is announced over the whole screen: that the player has qualified, and how he has finished the season.
#include "engine/base/number_text.h"
#include "game/models/modes/skarvel.h"
#include "game/screens/championship/championship.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/selection/battle_clip.h"

namespace game {
namespace {

// Both sheets share the season's name, the title, the detail and the points. The final one adds a
// frame for the title won and the ranking, the qualifying one a message instead.
void Describe(SeasonResultSheet& sheet, const SkarvelResultModel& result) {
  const bool isFinal = !result.IsQualifying;
  const auto art = sheet.SetArt(LinkageSWF::SKARVEL_RESULT, isFinal ? "FinalResultDisplay" : "QualifyingResultDisplay");
  AppDisplayObjectContainer::AsTextField(art->GetMovieClip("title_mc"), "season_txt")
      ->SetText(result.SeasonYear + " " + result.SeasonName + "シーズン");
  sheet.Part("title_mc", SheetEntrance::TITLE);
  if (isFinal) {
    // The last frame is for whoever has no title.
    const auto detail = art->GetMovieClip("detail_mc");
    const bool hasTitle = result.SkarvelTitleId != SkarvelTitleId::UNKNOWN;
    // The enum's value is used directly as the frame number, so titles and frames must stay in
    // step, and a title added to the enum needs its own frame before the last.
    detail->gotoAndStop(hasTitle ? static_cast<int>(result.SkarvelTitleId) : detail->totalFrames());
    sheet.Number(NumberStyle::GOLD164, NumberText(result.Ranking) + "R", 0, 1160);
  } else {
    sheet.Part("message_mc", SheetEntrance::NUMBER);
  }
  sheet.Part("detail_mc", SheetEntrance::FIGURE);

  const auto points = std::make_shared<DisplayObjectContainer>();
  const auto number =
      ChromeParts::Number(NumberStyle::SILVER164, 100, BitmapFontDisplay::Align::LEFT, NumberText(result.Point));
  const auto unit = BattleClip("Cp", LinkageSWF::SKARVEL_RESULT);
  ChromeParts::Place(*points, number);
  // The unit follows the number after a gap of 8, with the bottom edges level: a number 100 high
  // and a unit 40 high put the unit at y 60.
  ChromeParts::Place(*points, unit, number->width() + 8, number->height() - unit->height());
  sheet.Place(points, SheetEntrance::NUMBER, isFinal ? 1300 : 1150);
}

// The lambda holds its own copy of the result, so describing the sheet does not depend on this
// function's local still being there.
void Announce(bool isQualifying, const JsonNode& node, std::function<void()> done) {
  const SkarvelResultModel result(isQualifying, node, CurrentRewardReader());
  AnnounceSeasonResult(
      {LinkageSWF::SKARVEL_RESULT}, [result](SeasonResultSheet& sheet) { Describe(sheet, result); }, std::move(done));
}

}  // namespace

// The two flows differ only in the flag, which is handed to the model together with the node.
void RegisterChampionshipResults() {
  Flows::Register<SeasonResultFlow<SeasonOf::SKARVEL_QUALIFYING>>(
      [](const auto& flow) { Announce(true, flow.result, flow.done); });
  Flows::Register<SeasonResultFlow<SeasonOf::SKARVEL>>(
      [](const auto& flow) { Announce(false, flow.result, flow.done); });
}

}  // namespace game

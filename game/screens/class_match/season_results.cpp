// What is announced over the whole screen: how the last season has ended, and that the glory mode has been reached.
#include "engine/base/number_text.h"
#include "game/models/modes/class_match.h"
#include "game/screens/class_match/class_match.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/numbers/number_factory.h"

namespace game {
namespace {

// Frames of the artwork.
enum class ClassMatchResultDisplayTypes { MIGRATION = 1, RANKING, NORMAL, GLORY_MODE };
using enum ClassMatchResultDisplayTypes;

// The ranking is drawn for RANKING and GLORY_MODE alone, so callers may fill it in whatever the
// type is.
struct Outcome {
  ClassMatchResultDisplayTypes type;
  std::string season;
  int ranking, point;
};

// Lays out one finished season on the sheet, for the class match and the glory mode alike. The two
// differ in the figure they bring and in the type, which picks the frame of the artwork and the
// parts to fill.
void Describe(SeasonResultSheet& sheet, const Outcome& outcome, std::shared_ptr<DisplayObject> figure) {
  const auto art = sheet.SetArt(LinkageSWF::CLASSMATCH, "SeasonMatchResultDisplay");
  // The type's number is the frame's number, so the enum's values must stay in step with the
  // artwork. The frame is set before the parts and heights below are looked up in the clip.
  art->gotoAndStop(static_cast<int>(outcome.type));
  sheet.Part("Title", SheetEntrance::TITLE);
  // A migration shows its "Start" part where the other types show a subtitle and the season's
  // name.
  if (outcome.type == MIGRATION) {
    sheet.Part("Start", SheetEntrance::NUMBER);
  } else {
    sheet.Part("SubTitle", SheetEntrance::SUBTITLE);
    sheet.Number(NumberStyle::GOLD164, outcome.season, 73, art->GetMovieClip("SeasonView")->y, {0, 0.4f});
  }
  constexpr float MIDDLE = 768;
  sheet.Place(std::move(figure), SheetEntrance::FIGURE, MIDDLE);
  // A ranking of 12 is written as "12R"; NORMAL and MIGRATION go straight on to the points.
  if (outcome.type == RANKING || outcome.type == GLORY_MODE) {
    sheet.Number(NumberStyle::GOLD164, NumberText(outcome.ranking) + "R", 0, art->GetMovieClip("RankingView")->y);
  }
  sheet.Number(NumberStyle::SILVER164, NumberText(outcome.point) + "P", 100, art->GetMovieClip("Point")->y);
}

// A class with its name below, around the middle of the icon.
std::shared_ptr<DisplayObject> ClassFigure(ClassMatchId classId, ClassRankId rankId) {
  constexpr float HEIGHT = 310;
  const auto figure = std::make_shared<AppDisplayObjectContainer>(std::make_shared<DisplayObjectContainer>());
  const auto icon = figure->AddChild(std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::L));
  icon->UpdateIcon(classId, rankId);
  icon->SetHeight(HEIGHT);
  // SetHeight settles the vertical scale, and copying it to the horizontal one keeps the
  // proportions. Centring comes after, since it depends on the final size.
  icon->scaleX = icon->scaleY;
  CentreAt(*icon, 0, 0);
  const auto name = figure->AddChild(ChromeParts::Number(
      BitmapFontDisplayFactory::GetResultDisplayClassTextStyle(classId), 90, BitmapFontDisplay::Align::LEFT,
      ClassMatchDefinition::GetString(classId), LinkageSWF::COMMON_CLASSMATCH_TEXT));
  // The icon reaches from -155 to 155. A name 40 high gets its centre at 155 + 30 + 20 = 205, so
  // its upper edge is at 185, 30 below the icon.
  CentreAt(*name, 0, HEIGHT / 2 + 30 + name->height() / 2);
  return figure;
}

void AnnounceClassMatch(const SeasonResultFlow<SeasonOf::CLASS_MATCH>& flow) {
  const ClassMatchLastSeasonResultModel result(flow.result);
  // A player without a last class has nothing to be told. The flow is still finished through done,
  // or whoever waits for it would not go on.
  if (result.LastClass.Id == ClassMatchId::UNKNOWN) return flow.done();
  // The result is captured by value, so the builder does not depend on this function's locals
  // whenever it is run.
  const auto build = [result](SeasonResultSheet& sheet) {
    const ClassMatchId classId = result.LastClass.Id;
    // Migration is tested first and so wins even for a class that would otherwise show its
    // ranking.
    const auto type = result.IsMigration                                 ? MIGRATION
                      : DisplayTitleDefinition::IsDiamondMaster(classId) ? RANKING
                                                                         : NORMAL;
    Describe(sheet, {type, result.DisplayLastSeasonName(), result.LastClassRank, result.LastClassPoint},
             ClassFigure(classId, result.ClassMatchStatus.LastClassRankId));
  };
  AnnounceSeasonResult(
      {LinkageSWF::CLASSMATCH, LinkageSWF::COMMON_SEASONMATCH_PLATE_L, LinkageSWF::COMMON_CLASSMATCH_TEXT}, build,
      flow.done);
}

void AnnounceGloryMode(const SeasonResultFlow<SeasonOf::GLORY_MODE>& flow) {
  const GloryModeLastSeasonResultMessage result(flow.result);
  const auto build = [result](SeasonResultSheet& sheet) {
    const auto icon = std::make_shared<GloryRankIconViewSwf_L>();
    sheet.ShowsAfter(icon->Load(result.GloryModeRankId, true));
    Describe(sheet, {GLORY_MODE, result.DisplayLastSeasonName(), result.Ranking, result.Point}, icon);
  };
  AnnounceSeasonResult({LinkageSWF::CLASSMATCH, LinkageSWF::COMMON_CLASSMATCH_TEXT}, build, flow.done);
}

void AnnounceUnlock(const GloryModeUnlockFlow& flow) {
  // The announcement is skipped when both hold: the tutorial has come at least as far as the
  // unlocking hint, and the highest class is already a Diamond Master one. If either fails, it is
  // shown.
  const bool isKnown = !TutorialFlagList::GLORY_MODE("").Less(GloryModeTutorialSpec::HINT_OF_UNLOCKING);
  const ClassMatchId highest = UserManager::Instance().User().ClassMatch.LastHighestClass.Id;
  if (isKnown && DisplayTitleDefinition::IsDiamondMaster(highest)) return flow.done(false);
  const auto build = [](SeasonResultSheet& sheet) {
    const auto figure = std::make_shared<AppDisplayObjectContainer>(std::make_shared<DisplayObjectContainer>());
    const auto icon = figure->AddChild(std::make_shared<GloryRankIconViewSwf_L>());
    sheet.ShowsAfter(icon->Load(GloryModeRankId::R_1001, false));
    const auto words = figure->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::CLASSMATCH, "TextUnlockGloryMode"));
    CentreAt(*words, 0, GloryRankIconViewSwf_L::HEIGHT / 2 + 30 + words->height() / 2);
    sheet.SetArt(LinkageSWF::CLASSMATCH, "GloryModeUnlockDisplay");
    sheet.Place(figure, SheetEntrance::FIGURE, 668);
  };
  // The flow's done wants to know whether something was shown, true here and false on the early
  // return above, so it is wrapped into a callback without arguments.
  AnnounceSeasonResult({LinkageSWF::CLASSMATCH}, build, [done = flow.done] { done(true); });
}

}  // namespace

void RegisterSeasonResults() {
  Flows::Register<SeasonResultFlow<SeasonOf::CLASS_MATCH>>(AnnounceClassMatch);
  Flows::Register<SeasonResultFlow<SeasonOf::GLORY_MODE>>(AnnounceGloryMode);
  Flows::Register<GloryModeUnlockFlow>(AnnounceUnlock);
}

}  // namespace game

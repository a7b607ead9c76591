/*
 * Draws the player's standing on a plate whose kind depends on the term: a progress bar with
 * points for the qualifying term, a tapestry with the place for the others. The constructor first
 * has one of the two Add methods set `plate_`, and only then lays the buttons over it. ShowTimes
 * may be called afterwards to hang a footer on the same plate. The colour of a place is a free
 * function, so that other views can tint their panels alike.
 */
#include "game/screens/championship/personal_record.h"

#include "engine/base/number_text.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"

namespace game {
namespace {

using Align = BitmapFontDisplay::Align;

constexpr Color TAPESTRY_COLOR_TORALIZATION = ColorUtils::HexToColor(0x96867B);

std::shared_ptr<BitmapFontDisplay> Points(NumberStyle style, float size, std::string_view text) {
  return ChromeParts::Number(style, size, Align::RIGHT, text);
}

}  // namespace

// Places 1 to 3 have colours of their own. The last one serves for all other values, also for
// those below 1, which AddRoundTerm writes as "-".
Color TapestryColorOf(std::int64_t ranking) {
  return ColorUtils::HexToColor(ranking == 1 ? 0xC5A550 : ranking == 2 ? 0x828488 : ranking == 3 ? 0x654734 : 0x607E48);
}

PersonalRecordView::PersonalRecordView(const SkarvelSeasonModel& season, SkarvelTerm term,
                                       std::function<void()> selected, std::function<void()> ranking)
    : AppDisplayObjectContainer(nullptr) {
  if (term == SkarvelTerm::QUALIFYING)
    AddQualifyingTerm(season);
  else
    AddRoundTerm(season, term == SkarvelTerm::TOTALIZATION);
  if (selected) AddDestroyableItem(ChromeParts::ButtonOn(*plate_, std::move(selected)));
  if (term == SkarvelTerm::QUALIFYING || term == SkarvelTerm::TOTALIZATION) return;
  // Placed on the asset after the plate, not inside it, so that it lies above the plate and its
  // button.
  const auto button = ChromeParts::Place(*Asset(), BattleClip("SkarvelRankingButton", LinkageSWF::SKARVEL), 505, 26);
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(ranking)));
}

void PersonalRecordView::AddQualifyingTerm(const SkarvelSeasonModel& season) {
  constexpr std::int64_t MOST_MISSING_POINTS = 999;  // the balloon has room for three digits
  plate_ = ChromeParts::Place(*Asset(), BattleClip("PersonalRecordQulfyingTermView", LinkageSWF::SKARVEL));
  const auto body = AsMovieClip(plate_, "body");
  const auto bar = AsMovieClip(body, "bar");
  // Taken before the scaling, which changes width(), because the passing line needs the full
  // length. With a length of 400 and a progress of 0.5 for the threshold, the line stands at 200.
  const float length = bar->width();
  bar->scaleX = season.GetQualifyingProgress(season.Point);
  bar->visible = season.Point > 0;  // its edge alone would be seen
  AsMovieClip(body, "passing_line")->x = length * season.GetQualifyingProgress(season.QualifyingPointThreshold);

  const auto balloon = AsMovieClip(body, "qualfying_baloon");
  balloon->gotoAndStop(season.CanRoundEntry() ? 2 : 1);
  const auto missing = AsTextField(balloon, "digits");
  missing->visible = !season.CanRoundEntry();
  missing->SetText(NumberText(std::min(season.RestQualifyingNeedPoint(), MOST_MISSING_POINTS)));
  const std::string points = NumberText(season.Point) + "/" + NumberText(season.QualifyingMaxPoint);
  ChromeParts::Place(*plate_, AddDestroyableItem(Points(NumberStyle::WHITE84I, 50, points)), 935, 115);
}

void PersonalRecordView::AddRoundTerm(const SkarvelSeasonModel& season, bool isTotalization) {
  plate_ = ChromeParts::Place(*Asset(), BattleClip("PersonalRecordBattleTermView", LinkageSWF::SKARVEL));
  ChromeParts::Place(*plate_, AddDestroyableItem(Points(NumberStyle::CREAM100i, 55, NumberText(season.Point))), 645,
                     97);
  const bool takesPart = season.CanRoundEntry();
  const auto tapestry = AsMovieClip(AsMovieClip(plate_, "body"), "ranking");
  tapestry->gotoAndStop(!takesPart ? "NoEntry" : isTotalization ? "Totalization" : "Ranking");
  // In the totalization a player who takes part gets a colour that tells no place, and the number
  // is hidden as well.
  AsMovieClip(tapestry, "base")->colorTransform =
      takesPart && isTotalization ? TAPESTRY_COLOR_TORALIZATION : TapestryColorOf(season.Ranking);
  const auto place = AsTextField(tapestry, "ranking_numbers");
  place->visible = takesPart && !isTotalization;
  // Read before the text is set, so that a long place is fitted to the width the field had in the
  // clip.
  const float width = place->width();
  place->SetText(season.Ranking < 1 ? "-" : NumberText(season.Ranking) + "位");
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*place, width);
}

void PersonalRecordView::ShowTimes(std::string_view duration, std::string_view rest) {
  // Made at the first call and then reused, so the times can be refreshed. It starts at 180, where
  // the plain record ends, and HEIGHT_WITH_FOOTER allows 46 for it.
  if (!footer_) footer_ = ChromeParts::Place(*plate_, BattleClip("PersonalRecordViewFooter", LinkageSWF::SKARVEL));
  footer_->y = HEIGHT;
  AsTextField(footer_, "duration_txt")->SetText(duration);
  AsTextField(footer_, "rest_txt")->SetText(rest);
}

}  // namespace game

/*
 * Lays out the ranking rows: one shared design with leader, name, place and score, to which each
 * mode adds its own icon, unit or text. The constructors place the parts once. Update then only
 * overwrites their content and the positions that depend on it, so the same row can be filled
 * again with another ranker. A mode's update runs the shared Update first, because what follows is
 * measured from the score that it has just set.
 */
#include "game/ui/players/ranking_cells.h"

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/modes/campaigns.h"
#include "game/models/selection/rankings.h"
#include "game/services/server/request_values.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/players/mission_progress_text.h"
#include "game/ui/thumbnails/card_thumbnail.h"

namespace game {
namespace {

// Left edges of the score, which is aligned left and so grows to the right from here.
constexpr float SCORE_X = 500, SCORE_X_WITHOUT_ICON = 450;

// Gives the icon back in its own type, so that a constructor can register it for destruction and
// keep it for UpdateIcon in one expression.
template <class Icon>
std::shared_ptr<Icon> PlaceModeIcon(DisplayObjectContainer& cell, std::shared_ptr<Icon> icon, float left) {
  AppDisplayObjectContainer::Scale(*ChromeParts::Place(cell, icon, left, 48), 1.05f);
  return icon;
}

// Sets the position only. The icon gets its parent later, when the base constructor adds it to the
// row's artwork.
std::shared_ptr<MovieClip> IconAt(std::shared_ptr<MovieClip> icon, float left) {
  icon->x = left;
  icon->y = 52;
  return icon;
}

}  // namespace

AbstractRankingCell::AbstractRankingCell(PositiveCallback rankerSelected, std::shared_ptr<DisplayObject> icon,
                                         float pointX)
    : AbstractCell(std::move(rankerSelected)) {
  using ChromeParts::Number, ChromeParts::Place;
  using Align = BitmapFontDisplay::Align;
  AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "RankingCell"));
  if (icon) Asset()->AddChild(std::move(icon));
  base_ = AsMovieClip(Asset(), "base_mc");
  // Frame 1 is the look of the other players' rows, frame 2 that of the player's own; Update
  // switches between them.
  base_->gotoAndStop(1);
  cardThumb_ = Place(*Asset(), AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false)), 220, 5);
  // The thumbnail has no callback of its own, so it is locked to let taps through to the button of
  // the whole row.
  cardThumb_->Lock(true);
  const auto name = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
  usernameStatus_ = Place(*Asset(), AddDestroyableItem(name), 420, 135);
  rank_ = Place(*Asset(), AddDestroyableItem(Number(NumberStyle::GOLD164, 164, Align::CENTER)), 109, 60);
  point_ = Place(*Asset(), AddDestroyableItem(Number(NumberStyle::CREAM100i, 52, Align::LEFT)), pointX, 52);
  AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
}

std::shared_ptr<DisplayObject> AbstractRankingCell::CreatePointIcon() {
  return IconAt(IconFactory::CupPoint_Circle(45), 443);
}

std::shared_ptr<MovieClip> AbstractRankingCell::CreateFooter() const {
  auto footer = LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "RankingFooter");
  footer->x = Asset()->x;
  footer->y = 192;
  return footer;
}

// Measured from base_ alone, so a footer, an icon or a long score does not change the size of the
// row.
Rectangle AbstractRankingCell::GetRect() const {
  return {0, 0, base_->width(), base_->height()};
}

// The points with a "P" behind them: 950 points are shown as "950P".
void AbstractRankingCell::Update(bool isSelf, const RankingModel& ranking) {
  Update(isSelf, ranking, NumberText(ranking.Point) + "P");
}

void AbstractRankingCell::Update(bool isSelf, const RankingModel& ranking, std::string_view score) {
  cardThumb_->Update(ranking.User.LeaderCard, CardSort::GETTIME);
  base_->gotoAndStop(isSelf ? 2 : 1);
  usernameStatus_->Update(UserStatusTransformer::HighestClass(ranking.User));
  rank_->SetString(NumberText(ranking.Ranking));
  // The number shrinks as it gets more digits, to keep within its room: place 99 is drawn at 0.67,
  // place 100 at 0.5 and place 1000 at 0.37. With the font size of 164 this is about 110, 82 and
  // 61.
  Scale(*rank_, ranking.Ranking < 100 ? 0.67f : ranking.Ranking < 1000 ? 0.5f : 0.37f);
  // Has to come after the text and the scale, since both change the height. It centres the number
  // in a height of 190 and moves it 2 down: a height of 100 gives 47.
  rank_->y = (190 - rank_->height()) / 2 + 2;
  point_->SetString(score);
}

// Reads the width of the score as it is now, so it must be called after Update in each refresh. A
// score at 500 with a width of 120 puts the unit at 623.
void AbstractRankingCell::PlaceBehindScore(DisplayObject& unit, float top) const {
  unit.x = point_->x + point_->width() + 3;
  unit.y = top;
}

// The number is made at the first call, so modes without wins do not carry it. Without a value it
// is hidden rather than removed, as the next ranker in this row may have one; zero wins are a
// value and show as "0W".
void AbstractRankingCell::ShowWins(std::optional<int> wins) {
  if (!wins_) {
    const auto number = ChromeParts::Number(NumberStyle::CREAM100i, 44, BitmapFontDisplay::Align::CENTER);
    wins_ = ChromeParts::Place(*Asset(), AddDestroyableItem(number), 855, 60);
  }
  wins_->visible = wins.has_value();
  if (!wins) return;
  wins_->SetString(NumberText(*wins) + "W");
  // The number is centred on its x, so half its width is taken off to keep the right edge 40
  // inside the base. With a base from 0 to 960 and a width of 100, x is 870 and the edge 920.
  wins_->x = base_->x + base_->width() - wins_->width() / 2 - 40;
}

RankingCustomBattleCell::RankingCustomBattleCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), CreatePointIcon(), SCORE_X) {}

RankingClassMatchCell::RankingClassMatchCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), CreatePointIcon(), SCORE_X) {
  classIcon_ =
      AddDestroyableItem(PlaceModeIcon(*Asset(), std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S), 828));
}

// The class comes from the ranker himself, the rank within it from the caller.
void RankingClassMatchCell::Update(bool isSelf, const RankingModel& ranking, ClassRankId classRankId) {
  AbstractRankingCell::Update(isSelf, ranking);
  classIcon_->UpdateIcon(ranking.User.ClassMatchClassId, classRankId);
}

RankingCupCell::RankingCupCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), CreatePointIcon(), SCORE_X) {
  // UNKNOWN holds the place until the first Update brings the real title.
  titleIcon_ =
      AddDestroyableItem(PlaceModeIcon(*Asset(), std::make_shared<CupTitleIdIconViewSwf>(CupTitleId::UNKNOWN), 880));
}

void RankingCupCell::Update(bool isSelf, const RankingModel& ranking, CupTitleId currentCupTitleId) {
  AbstractRankingCell::Update(isSelf, ranking);
  titleIcon_->UpdateIcon(currentCupTitleId);
}

RankingGloryModeCell::RankingGloryModeCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), CreatePointIcon(), SCORE_X) {
  rankIcon_ = AddDestroyableItem(
      PlaceModeIcon(*Asset(), std::make_shared<GloryRankIconViewSwf>(GloryModeRankIconSize::S), 828));
}

void RankingGloryModeCell::UpdateRanking(bool isSelf, const RankingModel& ranking,
                                         GloryModeRankId currentGloryModeRankId) {
  // This class has no Update of its own, so the plain name finds the base's. In the rows that
  // declare one, it hides the base's overloads, and they have to name the class in the call.
  Update(isSelf, ranking);
  rankIcon_->UpdateIcon(currentGloryModeRankId);
}

RankingCpCell::RankingCpCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), nullptr, 447) {
  using namespace CorvaneText;
  ChromeParts::Place(*Asset(), IconFactory::CreateCpRanking(CpRankingType::CP_GW), 880, 48);
  const auto format = CreateFormat(FONT_MINCYO, COLOR_YELLOW_MIDDLE, 26, TextFormat::RIGHT);
  achieveTime_ = AddDestroyableItem(std::make_shared<DropshadowTextView>(format, 465.0f, 30.0f));
  // The text is a child of the footer, so its 470 and 10 count from the footer's corner, which
  // itself lies at 192.
  ChromeParts::Place(*Asset()->AddChild(CreateFooter()), achieveTime_, 470, 10);
}

void RankingCpCell::Update(bool isSelf, const CpRankingModel& ranking) {
  AbstractRankingCell::Update(isSelf, ranking);
  achieveTime_->SetText("pt到達時間：" + DateTimeUtils::Format24LongFromUnixTime(ranking.AchieveTime, true));
}

RankingSkarvelCell::RankingSkarvelCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), IconAt(IconFactory::CreateSkarvelPoint(), 415), SCORE_X) {
  // Placed without a position, because its x depends on the width of the score and is set in each
  // Update.
  unit_ = ChromeParts::Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, "LpPoint"));
}

void RankingSkarvelCell::Update(bool isSelf, const RankingModel& ranking, int winCnt) {
  // No "P" here: the unit is a clip of its own, set behind the number.
  AbstractRankingCell::Update(isSelf, ranking, NumberText(ranking.Point));
  PlaceBehindScore(*unit_, 70);
  ShowWins(winCnt);
}

RankingRoyalBattleCell::RankingRoyalBattleCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), nullptr, SCORE_X_WITHOUT_ICON) {}

// The rating takes the place of ranking.Point as the score. Without a win count the wins are
// hidden.
void RankingRoyalBattleCell::Update(bool isSelf, const RankingModel& ranking, int royalEloRating,
                                    std::optional<int> gameWinCount) {
  AbstractRankingCell::Update(isSelf, ranking, NumberText(royalEloRating));
  ShowWins(gameWinCount);
}

RankingMissionCell::RankingMissionCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), nullptr, SCORE_X) {
  const MissionProgressText::Style style{
      "RankingDigits", NumberStyle::CREAM100i, 46, CorvaneText::COLOR_CREAM, 28, 1, 0, 10};
  best_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<MissionProgressText>(style)), 0, 55);
}

void RankingMissionCell::Update(bool isSelf, const VsAllMissionRankingModel& ranking) {
  // The shared score is left empty, as best_ shows the result instead.
  AbstractRankingCell::Update(isSelf, ranking, "");
  // Values over the maximum get the label that means "damage or more".
  best_->Update(ranking.GetMyBestDigit(), ranking.IsOverMaxValue() ? "ダメージ以上" : "ダメージ", true, 10);
  // Keeps the right edge of the text 45 inside the base, so x has to follow each new text: a base
  // of 960 and a text of 300 give 615.
  best_->x = base_->width() - best_->TextWidth() - 45;
}

RankingTowerCell::RankingTowerCell(PositiveCallback rankerSelected)
    : AbstractRankingCell(std::move(rankerSelected), nullptr, SCORE_X_WITHOUT_ICON) {
  unit_ = ChromeParts::Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::TOWER, "CharacterLayerItalic"));
}

void RankingTowerCell::Update(bool isSelf, const TowerRankingModel& ranking) {
  AbstractRankingCell::Update(isSelf, ranking, NumberText(ranking.ClearedFloor));
  PlaceBehindScore(*unit_, 60);
}

}  // namespace game

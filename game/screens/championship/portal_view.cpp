/*
 * Builds the two halves of the portal from a model and hands taps back through callbacks. The
 * header shows season and term and holds a PersonalRecordView; its height tells the owner where
 * the list may begin. The scroll view stacks the best players and then one cell for each banner. A
 * cell's Index is its place in `portal.Banners`: a tap reports it, and UpdateNewIcon takes the
 * same number.
 */
#include "game/screens/championship/portal_view.h"

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/services/data/read_caches.h"
#include "game/ui/chrome/banner_images.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

// Preparation and truce share the words for a round still to come. Only these two and the battle
// carry the round's number: a battle in round 2 gives "チャンピオンシップ本戦ROUND2開催中！". A term not listed
// leaves the bare name.
std::string CaptionOf(const SkarvelSeasonModel& season, const BattleScheduleModel& term) {
  using enum BattleScheduleTerm;
  const std::string name = "チャンピオンシップ";
  switch (term.Term) {
    case PREPARATION:
    case TRUCE:
      return name + "本戦ROUND" + NumberText(term.Round) + "準備中";
    case BATTLE:
      return name + "本戦ROUND" + NumberText(term.Round) + "開催中！";
    case TOTALIZATION:
      return name + "本戦ROUND集計中･･･";
    case RESULT:
      return name + " " + NumberText(season.BaseInfo.SeasonYear) + " " + season.BaseInfo.SeasonName + "結果発表!";
    case QUALIFYING:
      return name + "予選開催中！";
    default:
      return name;
  }
}

}  // namespace

SkarvelPortalHeaderView::SkarvelPortalHeaderView(const SkarvelSeasonModel& season, const BattleScheduleModel& term,
                                                 double now, std::function<void()> record,
                                                 std::function<void()> ranking)
    : AppDisplayObjectContainer(BattleClip("SkarvelTopBanner", LinkageSWF::SKARVEL)) {
  const auto logo = AsMovieClip(Asset(), "skarvel_logo"), detail = AsMovieClip(Asset(), "detail");
  // Goes by frame label, so the clip needs a frame named like the season.
  logo->gotoAndStop(season.BaseInfo.SeasonName);
  detail->visible = season.BaseInfo.Is20202ndStarted();
  // Without the detail the header ends where that would begin; the rest is skipped, and neither
  // callback is used.
  height_ = detail->y;
  if (!detail->visible) return;

  const double end = season.ScheduleList.GetToTime(&term);
  AsTextField(detail, "caption_txt")->SetText(CaptionOf(season, term));
  AsTextField(detail, "period_txt")->SetText(ChromeParts::EndText(end, "開催期間"));
  const auto rest = AsMovieClip(detail, "rest_day");
  rest->visible = term.Term != BattleScheduleTerm::TOTALIZATION && term.Term != BattleScheduleTerm::RESULT;
  // With less than one day left, the number gives way to the clip's second frame.
  const bool isLastDay = DateTimeUtils::GetRestDays(now, end) < 1;
  AsTextField(rest, "days_txt")->SetText(isLastDay ? "" : DateTimeUtils::GetRestDaysString(now, end));
  rest->gotoAndStop(isLastDay ? 2 : 1);
  const auto plate = AsMovieClip(detail, "record");
  plate->AddChild(AddDestroyableItem(
      std::make_shared<PersonalRecordView>(season, term.ToSkarvelTerm(), std::move(record), std::move(ranking))));
  // Counted in the clip's own units, before scaling: a detail at 200 with a plate at 90 gives 200
  // + 90 + 180 = 470.
  height_ += plate->y + PersonalRecordView::HEIGHT;
}

// --- Banners

EventPlaneCell::EventPlaneCell(const SkarvelPortalBannerModel& banner, bool isNew, PositiveCallback selected)
    : AbstractCell(std::move(selected)) {
  AddAsset(BattleClip("PortalBanner", LinkageSWF::SKARVEL));
  // The start of the asset's name decides both frame and height: "news1" gets frame 2 and a
  // picture 178 high, another name frame 1 and 216.
  const bool isNews = banner.BannerAsset.starts_with("news");
  AssetAsMovieClip()->gotoAndStop(isNews ? 2 : 1);
  Asset()->name = banner.Id;  // only its picture tells which it is
  const auto picture = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<EventBanner>()), 15, 15);
  picture->Update(banner.BannerAsset, 936, isNews ? 178 : 216);
  new_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)), 850, -10);
  new_->visible = isNew;
  AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
}

void EventPlaneCell::UpdateNewIcon(bool isNew) {
  new_->visible = isNew;
}

SkarvelPortalScrollView::SkarvelPortalScrollView(const SkarvelPortalModel& portal, const Rectangle& rect,
                                                 const SkarvelPortalActions& actions) {
  constexpr float GAP = 22, LEFT = 29;
  const float scale = rect.width / LayoutUtils::PSD_W;
  const auto content = std::make_shared<DisplayObjectContainer>();
  float top = portal.TopRankings.empty() ? GAP : AddTopRankings(*content, portal, actions);
  for (const SkarvelPortalBannerModel& banner : portal.Banners) {
    // The cell keeps a copy of the callback, since `actions` may be a local of the caller that is
    // gone when the tap comes.
    const auto cell = AddDestroyableItem(
        std::make_shared<EventPlaneCell>(banner, SkarvelCache::Banner(banner.Id).IsNew(banner.FromTime),
                                         [banner = actions.banner](AbstractCell& tapped) { banner(tapped.Index); }));
    // Set before the cell joins `cells_`, so the size is the cell's own index: the first gets 0.
    cell->Index = static_cast<int>(cells_.size());
    cells_.push_back(ChromeParts::Place(*content, cell, LEFT, top));
    top += cell->Asset()->height() + GAP;
  }
  scroll_ = AddChild(AddDestroyableItem(std::make_shared<ScrollView>(rect.width, rect.height)));
  scroll_->AddItem(content, scale);
  // The width is already that of the stage, but `top` is in design units: at a scale of 0.5 a
  // `top` of 1000 gives (1000 + 22) * 0.5 = 511. As `top` ends with a gap of its own, 44 units
  // stay free below the last banner.
  scroll_->SetContentSize(rect.width, (top + GAP) * scale, true);
  scroll_->SetMaskEnabled(true);
  scroll_->x = rect.x;
  scroll_->y = rect.y;
}

// Those for whom there is a panel. The last panel has the words about a tie.
float SkarvelPortalScrollView::AddTopRankings(DisplayObjectContainer& content, const SkarvelPortalModel& portal,
                                              const SkarvelPortalActions& actions) {
  constexpr std::size_t PANELS = 3;
  const auto view = ChromeParts::Place(content, BattleClip("SkarvelTopRankingView", LinkageSWF::SKARVEL), 0, 12);
  // With two rankers the third panel is hidden, and the tie label, if there is a text, sits on the
  // second. Rankers after the third are left out.
  const std::size_t count = std::min(portal.TopRankings.size(), PANELS);
  for (std::size_t i = 0; i < PANELS; ++i) {
    const auto panel = AsMovieClip(view, "top_ranking_panel_" + NumberText(i + 1));
    panel->visible = i < count;
    if (!panel->visible) continue;
    const TopRankingModel& ranker = portal.TopRankings[i];
    const auto place = AsMovieClip(panel, "rank");
    // Keeps the frame within the clip: a ranking of 0 shows the first frame, one beyond the frames
    // the last.
    place->gotoAndStop(static_cast<int>(std::clamp<std::int64_t>(ranker.Ranking, 1, place->totalFrames())));
    AsMovieClip(panel, "base")->colorTransform = TapestryColorOf(ranker.Ranking);
    AsTextField(panel, "name_txt")->SetText(ranker.User.Username);
    const auto label = AsMovieClip(panel, "label");
    label->visible = i + 1 == count && !portal.TopTieText.empty();
    AsTextField(label, "tie_txt")->SetText(portal.TopTieText);
    const auto leader = AddDestroyableItem(CardThumbnailSwf::Create(
        [card = actions.card](CardThumbnailSwf& tapped) {
          if (!tapped.InvalidCard()) card(tapped.Card);
        },
        false, false));
    ChromeParts::Place(*panel, leader, 70, 46)->Update(ranker.User.LeaderCard, CardSort::GETTIME);
    leader->SetStatusLabelHidden(true);
  }
  // The top of the first banner, 16 below the panels, in design units.
  return view->y + view->height() + 16;
}

// Not converted to design units, so the value goes back unchanged into SetScrollY of a list built
// later.
float SkarvelPortalScrollView::ScrollY() const {
  return scroll_->ScrollY();
}

void SkarvelPortalScrollView::SetScrollY(float y) {
  scroll_->SetScrollY(y);
}

// `at` throws for an index without a cell.
void SkarvelPortalScrollView::UpdateNewIcon(int index, bool isNew) {
  cells_.at(static_cast<std::size_t>(index))->UpdateNewIcon(isNew);
}

}  // namespace game

/*
 * Lays out the end of a season as one scrolling column: the champions, the review and the player's
 * own battle records. The views share a base whose bottom_ is the running lower edge of the
 * column. A part is placed there and bottom_ is then moved down for the next, so the order of the
 * calls is the order on the screen. Each constructor fills the column before it calls Show, which
 * measures the content as it stands at that moment.
 */
#include "game/screens/championship/season_views.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/screens/championship/personal_record.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/selection/battle_clip.h"

namespace game {
namespace {

using ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

std::shared_ptr<MovieClip> Symbol(std::string_view name) {
  return BattleClip(name, LinkageSWF::SKARVEL);
}

// Gives the left edge, in design units, that leaves equal margins on both sides. A part wider than
// the design gets a negative one.
float Centred(const DisplayObject& part) {
  return (LayoutUtils::PSD_W - part.width()) / 2;
}

// One champion's cell. It is filled once, in the constructor, and has no update, so other data
// need a new cell.
class SkarvelSeasonAwardCell : public AppDisplayObjectContainer {
 public:
  SkarvelSeasonAwardCell(const SkarvelSeasonRankerModel& champion, const ChampionCallback& selected)
      : AppDisplayObjectContainer(Symbol("SkarvelSeasonAwardCell")) {
    const UserModel& user = champion.User;
    AsMovieClip(Asset(), "tapestry_mc")->colorTransform = TapestryColorOf(champion.Ranking);
    const auto leader = AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false));
    Place(*Asset(), leader, 45, 14)->Update(user.LeaderCard, CardSort::LEVEL);
    leader->Lock(true);
    const auto name = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
    Place(*Asset(), AddDestroyableItem(name), 282, 26)
        ->Update(UserStatusTransformer::SkarvelSeasonAward(user, champion.CurrentSkarvelTitleId));
    AddNumber(UserDisplayConverter::Rank(user), 44, 466, 86);
    const auto history = Place(*Asset(), AddDestroyableItem(std::make_shared<BattleHistoryLabel>()), 0, 89);
    history->Update(UserDisplayConverter::BattleWonCount(user), UserDisplayConverter::BattleCount(user));
    // The label's width depends on its counts, so it is placed at 0, updated, and only then moved
    // to end at 917: a label 200 wide starts at 717.
    history->x = 917 - history->TotalWidth();
    AddNumber(NumberText(champion.Point), 60, 860, 150);
    const auto comment = std::make_shared<CellUserCommentText>(900.0f, 100.0f);
    Place(*Asset(), AddDestroyableItem(comment), 50, 246)->SetText(UserDisplayConverter::UserComment(user));
    // The handler keeps copies of the callback and the user, so a tap does not reach back into the
    // list of champions.
    AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [selected, user] { selected(user); }));
  }

 private:
  // The number is aligned right, so `right` is where it ends and more digits grow to the left.
  void AddNumber(std::string_view text, float size, float right, float top) {
    Place(*Asset(), AddDestroyableItem(ChromeParts::Number(NumberStyle::CREAM100, size, Align::RIGHT, text)), right,
          top);
  }
};

}  // namespace

void SkarvelPodiumView::AddChampions(const std::vector<SkarvelSeasonRankerModel>& champions, const std::string& tieText,
                                     const ChampionCallback& selected) {
  constexpr float GAP = 14;
  constexpr std::int64_t HEADERS = 4;  // the last one serves all lower places
  std::int64_t last = 0;
  for (const SkarvelSeasonRankerModel& champion : champions) {
    // The exchange compares this ranking with the one before and remembers it in the same step:
    // rankings 1, 1, 3 give headers above the first and the third cell. It stands before the && so
    // that it also runs for a ranking of 0 or less, which gets a cell but no header.
    if (champion.Ranking != std::exchange(last, champion.Ranking) && champion.Ranking > 0) {
      const auto header = Symbol("AwardHeaderRank");
      // Only the frame is capped: ranking 7 stops at frame 4, while the text below still says 7.
      header->gotoAndStop(static_cast<int>(std::min(champion.Ranking, HEADERS)));
      AsTextField(header, "rank_txt")->SetText("第" + NumberText(champion.Ranking) + "位");
      Place(*content_, header, Centred(*header), bottom_);
      bottom_ += header->height();
    }
    const auto cell = AddDestroyableItem(std::make_shared<SkarvelSeasonAwardCell>(champion, selected));
    Place(*content_, cell, Centred(*cell), bottom_);
    bottom_ += cell->height() + GAP;
  }
  // An empty text leaves the panel out; the result view passes one for that reason.
  if (tieText.empty()) return;
  const auto panel = Symbol("TopTieTextPanel");
  AsTextField(panel, "tie_txt")->SetText(tieText);
  Place(*content_, panel, Centred(*panel), bottom_);
  bottom_ += panel->height() + GAP;
}

// The button lands where the column ends at the time of the call: below the champions in the
// result view, at the very top in the report.
void SkarvelPodiumView::AddAwardButton(std::function<void()> selected) {
  const auto button = Symbol("AwardButton");
  Place(*content_, button, Centred(*button), bottom_);
  bottom_ += button->height() + 20;
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(selected)));
}

SkarvelSeasonResultView::SkarvelSeasonResultView(const SkarvelSeasonResultModel& result, const Rectangle& rect,
                                                 const ScrollMemory& memory, const ChampionCallback& selected,
                                                 std::function<void()> award, std::function<void()> report) {
  AddChampions(result.Champions, {}, selected);
  AddAwardButton(std::move(award));
  // This button finds its place from the bounds of the content and does not move bottom_, so a
  // part placed by bottom_ must not follow it.
  AddReportButton(std::move(report));
  Show(rect, memory);
}

// --- The review

SkarvelSeasonSummaryView::SkarvelSeasonSummaryView(const std::string& seasonName,
                                                   const SkarvelSeasonSummaryModel& summary, const Rectangle& rect,
                                                   const ChampionCallback& selected) {
  AddChampions(summary.TopRankings, summary.TopTieText, selected);
  AddSummaryText(seasonName + "総評", summary.SummaryText);
  Show(rect, nullptr);
}

void SkarvelSeasonSummaryView::AddSummaryText(const std::string& title, const std::string& text) {
  using namespace CorvaneText;
  const auto paper = Symbol("SkarvelSummary");
  const auto stretch = AsMovieClip(paper, "stretch_mc");
  AsTextField(paper, "title_txt")->SetText(title);
  const auto body = CreateField(CreateFormat(FONT_GOTHIC, COLOR_BROWN_DARK, 36, TextFormat::LEFT, true, 1.67f));
  // The width has to be set before the text, because the lines wrap at it and textHeight() below
  // depends on the wrapping.
  body->SetWidth(880);
  HtmlUtils::SetHtmlText(*body, text);
  Place(*paper, body, 52, stretch->y + 20);
  // The middle of the paper grows with the text, and the footer is then moved to its new end. A
  // text 500 high gives a middle of 560: 20 above the text, since the body starts 20 below its
  // top, and 40 under it.
  stretch->SetHeight(body->textHeight() + 60);
  AsMovieClip(paper, "footer_mc")->y = stretch->y + stretch->height();
  // The paper is the last part of the column, so bottom_ is not moved past it. A part added after
  // it would have to do that first.
  Place(*content_, paper, Centred(*paper), bottom_ + 10);
}

// --- The player's battles

SkarvelReportDetailView::SkarvelReportDetailView(const SkarvelReportDetailModel& report, double now,
                                                 const Rectangle& rect, const ScrollMemory& memory,
                                                 std::function<void()> award) {
  using Base = BattleRecordView::BaseStyle;
  constexpr float GAP = 12;
  if (award) AddAwardButton(std::move(award));
  // `round` is the round whose start lets the record be shown. A record that is absent, or whose
  // round has not started, still gets its titled plate, but with a null record.
  const auto add = [&](const std::string& title, Base base, int round, const std::optional<BattleRecordModel>& record) {
    const bool isKnown = record && report.IsRoundStarted(round, now);
    const auto plate = AddDestroyableItem(std::make_shared<BattleRecordView>(BattleRecordView::HeaderStyle::BROWN, base,
                                                                             title, isKnown ? &*record : nullptr));
    Place(*content_, plate, Centred(*plate), bottom_);
    bottom_ += plate->height() + GAP;
  };
  if (report.CanRoundEntry()) {
    const Base final = report.IsRoyalBattleRule ? Base::ROYAL_BATTLE_BO3 : Base::NORMAL;
    // The overall record passes round 1, so it appears as soon as the first round has started.
    add("本戦全対戦成績", Base::NORMAL, 1, report.OverallBattleRecord);
    const auto line = Symbol("ReportSeparateBar");
    Place(*content_, line, Centred(*line), bottom_ + GAP);
    // The plate above has already left a gap of 12, so the line has 24 free on both sides: 12 + 12
    // above it, and 36 - 12 below.
    bottom_ += line->height() + 3 * GAP;
    add("ラウンド1対戦成績", Base::NORMAL, 1, report.Round1BattleRecord);
    add("ラウンド2対戦成績", Base::NORMAL, 2, report.Round2BattleRecord);
    add("ラウンド3対戦成績", final, 3, report.Round3BattleRecord);
  } else {
    // Whoever cannot enter the rounds gets this notice in place of all the plates. An award
    // button, if there is one, still stands above it.
    const auto notice = Symbol("NotFoundReport");
    Place(*content_, notice, Centred(*notice), bottom_ + 80);
  }
  Show(rect, memory);
}

}  // namespace game

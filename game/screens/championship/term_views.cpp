/*
 * Builds the parts of the term screens: the header with the player's record, the view of a round,
 * the notice during totalization and the footer for spectators. The header lasts: its tabs are
 * made once, while Update replaces the record at each call. The others are filled in their
 * constructors, and those that scroll end with Show. The round view derives one preparation flag
 * from its term and hands it to both the rules and the win counts, so that they agree on whether
 * the round has begun.
 */
#include "game/screens/championship/term_views.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr int ROUNDS = 3;

// Padded(7, 2) gives "07". The min keeps the unsigned subtraction from wrapping when the number is
// longer than asked: Padded(123, 2) stays "123".
std::string Padded(int value, std::size_t digits) {
  const std::string text = NumberText(value);
  return std::string(digits - std::min(digits, text.size()), '0') + text;
}

}  // namespace

// --- The header

SkarvelHeaderView::SkarvelHeaderView(const Seasons& tabs, int selected, std::function<void(int index)> tab,
                                     std::function<void()> ranking)
    : AppDisplayObjectContainer(nullptr), ranking_(std::move(ranking)) {
  constexpr int TABS = 2;
  Scale(*this, LayoutUtils::CONTENT_SCALE());
  x = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.x;
  y = 99 * LayoutUtils::SCALE_X;
  // Both early returns leave tabs_ null, which Update and ContentRect take to mean that the record
  // starts at the top. They also come before `tab` is used, so a caller without tabs may pass a
  // null callback.
  if (std::ssize(tabs) < TABS) return;
  const std::string& first = tabs.front()->BaseInfo.SeasonName;
  // The name picks the symbol: "1st" leads to "1stSeasonTab". Any name but these three gives a
  // header without tabs.
  if (first != "1st" && first != "2nd" && first != "3rd") return;
  const auto told = [tab = std::move(tab)](TabView&, int index) { tab(index); };
  tabs_ = std::make_shared<TabView>(BattleClip(first + "SeasonTab", LinkageSWF::SKARVEL), selected, TABS, told);
  ChromeParts::Place(*Asset(), AddDestroyableItem(tabs_), 0, PersonalRecordView::TOP);
}

// The name stands for the times of a season that is over. Between two terms there are none.
void SkarvelHeaderView::Update(const SkarvelSeasonModel& season, SkarvelTerm term, double now) {
  // The old record is ended before its pointer is overwritten; otherwise it would stay on the
  // asset beneath the new one.
  EndView(record_);
  record_ = std::make_shared<PersonalRecordView>(season, term, nullptr, ranking_);
  ChromeParts::Place(*Asset(), record_, 0, tabs_ ? TabView::PSD_HEIGHT : 0);
  const SkarvelScheduleListModel& terms = season.ScheduleList;
  const BattleScheduleModel* current = terms.GetNow(now, true);
  const std::string duration = terms.IsExpired(now) ? season.BaseInfo.SeasonLongName()
                               : current ? ChromeParts::EndText(current->ToTime, terms.GetSkarvelTermTitle(now))
                                         : "";
  record_->ShowTimes(duration, current ? ChromeParts::RestText(now, current->ToTime) : "");
}

Rectangle SkarvelHeaderView::ContentRect() const {
  // y was already scaled in the constructor, while the heights are in design units, so only they
  // are multiplied. The record's height is a constant, so this works before the first Update too.
  const float bottom = y + ((tabs_ ? TabView::PSD_HEIGHT : 0) + PersonalRecordView::HEIGHT_WITH_FOOTER) * scaleY;
  return LayoutUtils::CalculateContentRect(LayoutUtils::PROFILE_HEADER_H + bottom, LayoutUtils::TAB_BAR_H, true, true);
}

// Update replaces the record again and again, so it is not among the destroyable items and has to
// be ended here.
void SkarvelHeaderView::Destroy() {
  EndView(record_);
  AppDisplayObjectContainer::Destroy();
}

// --- A round

SkarvelRoundView::SkarvelRoundView(const SkarvelSeasonModel& season, const AbstractSkarvelRoundModel& round,
                                   const BattleScheduleModel* term, const Rectangle& rect, const ScrollMemory& memory,
                                   std::function<void()> rule, std::function<void()> report) {
  constexpr const char* RULES[ROUNDS] = {"スキルバッジ情報", "コスト調整情報", "バトルルール情報"};
  plate_ = ChromeParts::Place(*content_, BattleClip("SkarvelRoundView", LinkageSWF::SKARVEL));
  AsMovieClip(plate_, "header")->gotoAndStop(round.No);
  const auto button = AsMovieClip(plate_, "rulebutton");
  // round.No counts from 1 and must not exceed ROUNDS: round 2 shows frame 2 of the header and
  // takes RULES[1].
  AsTextField(button, "words_txt")->SetText(RULES[round.No - 1]);
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(rule)));

  // The time between two terms counts as preparation, so the round is then treated as not begun.
  const bool isPreparation = !term || term->Term == BattleScheduleTerm::PREPARATION;
  AddRules(round, isPreparation);
  AddWinCounts(season, isPreparation);
  const auto streak = AsMovieClip(plate_, "streak_plate");
  streak->visible = round.ContinuousWinCount != 0;
  plate_->AddChild(
      AddDestroyableItem(std::make_shared<ContinuousWinPlateView>(streak, static_cast<int>(round.ContinuousWinCount))));
  if (!season.CanRoundEntry()) {
    // Only the plate is darkened. The notices go on content_, over the plate's middle, and so keep
    // their full brightness.
    plate_->colorTransform = Color{0.7f, 0.7f, 0.7f, 1};
    const float x = LayoutUtils::PSD_W / 2, y = plate_->height() / 2;
    ChromeParts::Place(*content_, BattleClip("NonparticipationPlate", LinkageSWF::SKARVEL), x, y);
    const auto notice = std::make_shared<BlinkView>(BattleClip("NonparticipationText", LinkageSWF::SKARVEL));
    ChromeParts::Place(*content_, AddDestroyableItem(notice), x, y);
    notice->BlinkAlpha(2, 0, 1);
  }
  AddReportButton(std::move(report));
  Show(rect, memory);
}

void SkarvelRoundView::AddRules(const AbstractSkarvelRoundModel& round, bool isPreparation) {
  const auto cost = ChromeParts::Number(NumberStyle::SILVER100i, 56, BitmapFontDisplay::Align::RIGHT,
                                        NumberText(round.DeckRule.DeckCost));
  AsMovieClip(plate_, "cost")->AddChild(AddDestroyableItem(cost));
  const auto detail = AsMovieClip(plate_, "detail");
  // The round's type decides here, not its number: a SkarvelRound2Model fills frame 2 with its
  // date and cup and returns, and the others go on to the correction table in frame 1.
  const auto* cup = dynamic_cast<const SkarvelRound2Model*>(&round);
  detail->gotoAndStop(cup ? 2 : 1);
  const auto month = AsTextField(detail, "month_txt"), name = AsTextField(detail, "cup_txt");
  month->visible = name->visible = cup != nullptr;
  if (cup) {
    month->SetText(cup->GetDateText());
    // The field's width is read before the text is set, so that the cup's name is fitted to the
    // width of the artwork and not to its own.
    const float width = name->width();
    name->SetText(cup->CupName);
    return EngineTTFBitmapTextFieldExtensions::FitToWidth(*name, width);
  }
  // The default-built correction remains if the round is of neither type below, or if a third
  // round has an empty list. Of a longer list only the first entry is shown.
  ElementCorrectionModel correction;
  if (const auto* first = dynamic_cast<const SkarvelRound1Model*>(&round)) correction = first->ElementCorrection;
  if (const auto* third = dynamic_cast<const SkarvelRound3Model*>(&round); third && !third->ElementCorrections.empty())
    correction = third->ElementCorrections.front();
  AsMovieClip(detail, "ElementCorrectionView")
      ->AddChild(AddDestroyableItem(
          std::make_shared<ElementCorrectionTableView>(correction, 124, 48, round.No == 1 && isPreparation)));
}

// Rounds that have not begun have none.
void SkarvelRoundView::AddWinCounts(const SkarvelSeasonModel& season, bool isPreparation) {
  const auto show = [counts = AsMovieClip(plate_, "wincount")](const std::string& name, bool hasBegun, int wins,
                                                               std::size_t digits) {
    // "--" tells a round that has not begun from one without victories, which shows "00".
    AsTextField(counts, name)->SetText(hasBegun ? Padded(wins, digits) : "--");
  };
  const std::vector<int>& wins = season.RoundsWinCountList.Counts;
  bool hasAnyBegun = false;
  for (int n = 1; n <= ROUNDS; ++n) {
    // This relies on the rounds being consecutive in SkarvelTerm and in the order of play. While
    // round 2 is fought, rounds 1 and 2 have begun; during its preparation only round 1 has.
    const auto term = static_cast<SkarvelTerm>(static_cast<int>(SkarvelTerm::ROUND1) + n - 1);
    const bool hasBegun = season.CanRoundEntry() && (season.Term > term || (season.Term == term && !isPreparation));
    hasAnyBegun |= hasBegun;
    // The list may be shorter than the rounds: with two counts, a third round that has begun shows
    // "00".
    show("round" + NumberText(n), hasBegun, n <= std::ssize(wins) ? wins[static_cast<std::size_t>(n) - 1] : 0, 2);
  }
  show("total", hasAnyBegun, season.RoundsWinCountList.Total(), 3);
}

// --- The others

SkarvelTotalizationView::SkarvelTotalizationView(const Rectangle& rect, std::function<void()> report) {
  ChromeParts::Place(*content_, BattleClip("TotalizationText", LinkageSWF::SKARVEL), 0, 90);
  AddReportButton(std::move(report));
  // No memory is passed, so the position is not kept.
  Show(rect, nullptr);
}

SkarvelViewingFooterView::SkarvelViewingFooterView(std::function<void()> start)
    : AbstractFooterView(BattleClip("ViewingFooter", LinkageSWF::SKARVEL)) {
  // Only the inner clip reacts to a tap, not the whole footer.
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "button"), std::move(start)));
  Layout();
  SetTabBarY();
}

}  // namespace game

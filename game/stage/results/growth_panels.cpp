/*
 * Shows what a battle added to experience and rank, with one panel for each. Build stores a
 * RankUpInfo and sets the starting picture, so it has to run before ExpTask, Show or ExecTask,
 * which rely on that copy. The experience counts up frame by frame through ShowExperience, and
 * ShowEnd then draws the exact final state, whether the count ran out or a tap cut it short. The
 * rank panel plays its ceremony in Show and fades in its details in ExecTask, using the slots that
 * Build collected.
 */
#include "game/stage/results/growth_panels.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/saturate.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/crash_report.h"
#include "game/services/assets/sounds.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

enum ExpSlot { EXP_GAINED, EXP_RANK, EXP_REMAINING, EXP_UNDER_BAR, EXP_BAR, EXP_SPARK };
// The numbers from FIRST_NUMBER (2 to 5) and the lines from FIRST_LINE (7 to 10) follow the order
// of limits in RankUpView::Build: its last entry writes slot 5 and shows slot 10.
enum RankSlot {
  RANK_BEFORE,
  RANK_AFTER,
  FIRST_NUMBER,
  RANK_PART = 6,
  FIRST_LINE,
  VEIL = 11,
  WORD,
  EMBLEM,
  NEW_RANK,
  HEADLINE
};

// The start is widened to 64 bits so that the differences cannot overflow. Between 100 and 300 a
// value of 150 gives 0.25; an empty or reversed range counts as full.
float ShareOf(int value, int start, int end) {
  const std::int64_t from = start;
  return end > start ? std::clamp(static_cast<float>(value - from) / static_cast<float>(end - from), 0.0f, 1.0f) : 1;
}

Steps ShowHints(std::vector<std::string> contents) {
  for (const std::string& content : contents) {
    const UIAnchor middle = UIAnchor::CenterMiddle(Vector2());
    co_yield HintPanel::ShowAndClose(middle, "推奨条件クリア！", content);
  }
}

}  // namespace

void ExpUpView::Build(const RankUpInfo& info) {
  info_ = info;
  // Going from rank 10 to 12 takes at least three table entries. If a condition fails, the bar is
  // drawn empty, Count ends at once and ExpTask goes straight to ShowEnd.
  hasTable_ = info.EXP_Before >= 0 && info.Rank_Before > 0 && info.Rank_After >= info.Rank_Before &&
              std::ssize(info.ExpTable) > info.Rank_After - info.Rank_Before && !info.IsMaxRank();
  shownRank_ = info.Rank_Before;
  if (hasTable_) return ShowExperience(info.EXP_Before);
  CrashReportHelper::LogException(std::invalid_argument("The table of experience does not cover the ranks."));
  UpdateBar(0, 0, 0, 0, info.Rank_Before);
}

// The top rank has no length: its bar is that of the rank before.
std::pair<int, int> ExpUpView::LastSegment() const {
  const ExpTable table(info_);
  // With a MaxRank of 50 just reached, the segment runs from RankToNextExp(48) to
  // RankToNextExp(49).
  const int rank = info_.Rank_After - (info_.Rank_After == info_.MaxRank ? 1 : 0);
  return {table.RankToNextExp(rank - 1), table.RankToNextExp(rank)};
}

void ExpUpView::ShowExperience(int current) {
  const ExpTable table(info_);
  const int rank = std::min(table.ExpToRank(current), info_.Rank_After);
  const int end = table.RankToNextExp(rank);
  const auto [lastStart, lastEnd] = LastSegment();
  // The under bar shows where the count will stop: full while a higher rank is still to come, then
  // the final share of the last segment.
  UpdateBar(ShareOf(current, table.RankToNextExp(rank - 1), end),
            rank == info_.Rank_After ? ShareOf(info_.EXP_After, lastStart, lastEnd) : 1, current - info_.EXP_Before,
            end - current, rank);
}

void ExpUpView::ShowEnd() {
  // Without a table the range (0, 0) makes both bars full, and UpdateBar raises the negative
  // remainder to 0.
  const auto [start, end] = hasTable_ ? LastSegment() : std::pair(0, 0);
  const float fill = ShareOf(info_.EXP_After, start, end);
  UpdateBar(fill, fill, info_.AquiredEXP(), end - info_.EXP_After, info_.Rank_After);
}

void ExpUpView::UpdateBar(float fill, float underFill, int gained, int remaining, int rank) {
  Slot<CanvasImage>(EXP_BAR).fillAmount = fill;
  Slot<CanvasImage>(EXP_UNDER_BAR).fillAmount = underFill;
  RectOf(Slot(EXP_SPARK)).SetAnchors({fill, 0.5f}, {fill, 0.5f});
  SetNumber(EXP_GAINED, gained);
  SetNumber(EXP_REMAINING, std::max(remaining, 0));
  SetNumber(EXP_RANK, rank);
  // The rank pops from 1.3 back to its normal size only when it differs from the one last shown.
  if (std::exchange(shownRank_, rank) != rank)
    StartStageRoutine(
        Animate(1.3f, 1, 0.2f, 0, Easing::easeOutExpo, [this](float scale) { SetScale(EXP_RANK, scale); }));
}

Steps ExpUpView::Count(Handle<ExpUpView> self) {
  if (!self || !self->hasTable_) co_return;
  // A copy, because the panel may be destroyed while the coroutine waits for the next frame.
  const RankUpInfo info = self->info_;
  const auto next = [&info](int current) {
    // StepOfCount gives at least 1, and the saturated sum stops at the limit of int instead of
    // wrapping, so the loop comes to an end.
    return SaturatedSum(current, StepOfCount(SaturatedDifference(current, info.EXP_Before), info.AquiredEXP()));
  };
  for (int current = info.EXP_Before; self && current < info.EXP_After; current = next(current)) {
    self->ShowExperience(current);
    co_yield NEXT_FRAME;
  }
}

Routine2Ptr ExpUpView::ExpTask(bool reqWaitTap) {
  return Routine2::Serial(Skippable(ToRoutine(Count(this)), [this] { ShowEnd(); }),
                          reqWaitTap ? WaitTap() : Routine2::Empty());
}

void RankUpView::Build(const RankUpInfo& info) {
  info_ = info;
  SetNumber(RANK_BEFORE, info.Rank_Before);
  SetNumber(RANK_AFTER, info.Rank_After);
  SetNumber(NEW_RANK, info.Rank_After);
  SetAlpha(VEIL, 0);
  const std::pair<int, int> limits[] = {{info.Stamina_Before, info.Stamina_After},
                                        {info.DeckCost_Before, info.DeckCost_After},
                                        {info.Friends_Before, info.Friends_After},
                                        {info.BoxSlot_Before, info.BoxSlot_After}};
  details_ = {HEADLINE, RANK_PART};  // the ceremony's letters would cross the headline
  for (int line = 0; line < std::ssize(limits); ++line) {
    const auto [before, after] = limits[line];
    // A limit that did not change loses its line and stays out of details_, so it takes up no time
    // in the fades either.
    Slot(FIRST_LINE + line).SetActive(before != after);
    SetNumber(FIRST_NUMBER + line, after);
    if (before != after) details_.push_back(FIRST_LINE + line);
  }
  for (const int slot : details_) SetAlpha(slot, 0);
}

// First the new rank alone, before everything.
Routine2Ptr RankUpView::Show() {
  constexpr float SECONDS = 1.6f;
  // The wait holds the ceremony for at least 1.6 seconds, unless a tap ends it.
  const Routine2Ptr show = Routine2::Parallel(
      Celebrate({.veil = VEIL, .word = WORD, .emblem = EMBLEM, .interval = 0.07f}), Routine2::Wait(SECONDS));
  return Routine2::Parallel(PlaySound(Jingle::RANKUP), ResultPanel::Show(),
                            Skippable(show, [this] { EndCeremony(VEIL); }));
}

Routine2Ptr RankUpView::ExecTask(bool waitTapAndNext, std::vector<std::string> recommendContents,
                                 const ResultActions& actions) {
  const Routine2Ptr fades = Routine2::Parallel();
  for (float delay = 0; const int slot : details_) {
    fades->Add(Animate(0, 1, 0.4f, delay, Easing::easeOutBack, [this, slot](float alpha) { SetAlpha(slot, alpha); }));
    // The headline adds no delay, so it fades in together with RANK_PART at 0; the lines follow at
    // 0.2, 0.4 and so on.
    if (slot != HEADLINE) delay += 0.2f;
  }
  const Routine2Ptr all = Routine2::Serial(fades);
  // The hints run as a stage routine of their own, and the steps after them do not wait for them
  // to close.
  if (!recommendContents.empty())
    all->Add(Func([contents = std::move(recommendContents)] { StartStageRoutine(ShowHints(contents)); }));
  // The callback is copied, since actions is only a reference and this step runs later. The player
  // has to deal with it before the wait for a tap begins.
  if (info_.MaxRank == info_.Rank_After && actions.reachMaxRank)
    all->Add(Lazy([this, alert = actions.reachMaxRank] { return WaitForPlayer(Hosted(alert(info_.MaxRank))); }));
  if (waitTapAndNext) all->Add(WaitTap());
  return all;
}

}  // namespace game

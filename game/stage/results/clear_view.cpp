/*
 * Runs the closing screens of a battle: one with growth, event ending and rewards, and one that
 * names the winner of a watched battle. Create makes the view and puts it on the overlay layer
 * with a navigation bar; Show returns the routine that plays it. Panels are looked up by type, and
 * one that is absent is left out. The back button comes last, once the rest has been shown.
 */
#include "game/stage/results/clear_view.h"

#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/setup/reward_registry.h"
#include "game/stage/results/growth_panels.h"
#include "game/stage/results/reward_view.h"
#include "game/stage/results/versus_panels.h"
#include "game/stage/sequence/routines.h"

namespace game {
namespace {

constexpr float CLEAR_TOP = CanvasHeaderDisplay::HEIGHT + 100, MARGIN = 50;

}  // namespace

std::shared_ptr<BattleClearView> BattleClearView::Create(Situation situation, const RewardRegistry& registry,
                                                         ResultActions actions) {
  const auto view = std::make_shared<BattleClearView>(std::move(situation), registry, std::move(actions));
  SwfUtils::AddToDisplayList(view, false, Layer::OVERLAY)->AddNavigationBar();
  return view;
}

BattleClearView::BattleClearView(Situation situation, const RewardRegistry& registry, ResultActions actions)
    : ResultScreen(std::move(actions)),
      situation_(std::move(situation)),
      rankUpInfo_(registry.RankUpInfo),
      recommendContents_(registry.RecommendContents) {
  // CLEAR is folded into WIN before anything reads the result, so the frame, the retry test and
  // Show need to know just one kind of victory.
  BattleResult& result = situation_.result;
  if (result == BattleResult::CLEAR) result = BattleResult::WIN;
  // The result is cast to the frame by its number, so the two enums have to agree in their values.
  ShowResultFrame(BattleResultViewContext::PvE, static_cast<CanvasHeaderDisplay::Frame>(result), situation_.headerLabel,
                  {.result = result, .category = situation_.category, .isProhibitedRetry = IsProhibitedRetry()});
  ArrangePanels(registry);
}

void BattleClearView::ArrangePanels(const RewardRegistry& registry) {
  // Panels that stand together with the back button end above it; those for experience and rank
  // leave just the margin.
  const float aboveBar = BackButtonView::InstanceHeight() + MARGIN;
  if (auto* exp = ThePanel<ExpUpView>()) exp->SetContentArea(CLEAR_TOP, MARGIN);
  if (auto* rank = ThePanel<RankUpView>()) rank->SetContentArea(CLEAR_TOP, MARGIN);
  if (auto* label = ThePanel<ExhibitRetryView>()) label->SetContentArea(CLEAR_TOP, aboveBar);
  if (auto* rewards = ThePanel<RewardView>()) {
    rewards->SetContentArea(CLEAR_TOP, aboveBar);
    rewards->SetSituation(situation_.result, registry,
                          situation_.category == BattleCategory::QUEST ? registry.QuestRewards() : registry.Rewards,
                          situation_.hasChanceFstTmReward, actions_);
  }
}

// Bars a retry after a defeat alone; a victory is not affected by the flag.
bool BattleClearView::IsProhibitedRetry() const {
  return !situation_.isRetryEnable && situation_.result == BattleResult::LOSE;
}

Vector2 BattleClearView::FstTimeRewardLabelGlobalLoc() const {
  const auto* rewards = ThePanel<RewardView>();
  // Without a reward panel, the left end at the stage's full height serves instead.
  return rewards ? rewards->ExcellentPos() : Vector2{0, LayoutUtils::STAGE_H};
}

// Growth and event ending belong to a victory. Each part is Lazy, so its panels are filled when
// its turn comes. Where a retry is barred, the retry label takes the place of the rewards.
Routine2Ptr BattleClearView::Show() {
  const Routine2Ptr all = Routine2::Serial(ShowContainer());
  if (situation_.result == BattleResult::WIN) {
    all->Add(Lazy([this] { return ShowGrowth(); }));
    all->Add(Lazy([this] { return WaitForPlayer(Hosted(ShowEventEnding())); }));
  }
  all->Add(Lazy([this] {
    auto* label = ThePanel<ExhibitRetryView>();
    auto* rewards = ThePanel<RewardView>();
    if (IsProhibitedRetry()) return label ? label->Show() : Routine2::Empty();
    return rewards ? Routine2::Serial({rewards->Build(), rewards->Show()}) : Routine2::Empty();
  }));
  all->Add(ShowBackBtn());
  return all;
}

Routine2Ptr BattleClearView::ShowGrowth() const {
  // At the highest rank both panels are left out, not just the one for the rank.
  if (!rankUpInfo_ || rankUpInfo_->IsMaxRank()) return Routine2::Empty();
  const Routine2Ptr all = Routine2::Serial();
  if (auto* exp = ThePanel<ExpUpView>()) {
    // Both panels are filled during this call, but played one after the other: experience is
    // hidden before the rank appears.
    exp->Build(*rankUpInfo_);
    all->Add(Routine2::Serial(exp->Show(), exp->ExpTask(true), exp->Hide()));
  }
  if (auto* rank = ThePanel<RankUpView>(); rank && rankUpInfo_->DidRankUp()) {
    rank->Build(*rankUpInfo_);
    all->Add(Routine2::Serial(rank->Show(), rank->ExecTask(true, recommendContents_, actions_), rank->Hide()));
  }
  return all;
}

// Shows at most one ending. A picture goes before a movie, and each needs both its name and its
// callback; a picture without a callback lets the movie have its chance.
Steps BattleClearView::ShowEventEnding() const {
  if (!situation_.afterPicture.empty() && actions_.showEventPicture)
    return actions_.showEventPicture(situation_.afterPicture, situation_.afterSound);
  if (!situation_.afterMovie.empty() && actions_.showEventMovie) return actions_.showEventMovie(situation_.afterMovie);
  return Routine2::Empty();
}

std::shared_ptr<PlaybackEndView> PlaybackEndView::Create(BattleResult result, ViewingWinner winner,
                                                         ResultActions actions) {
  // The frame is set up here, before the view exists, whereas BattleClearView does it in its
  // constructor.
  ShowResultFrame(BattleResultViewContext::Viewing, CanvasHeaderDisplay::Frame::FINISH, "",
                  {.result = result, .category = BattleCategory::VIEWING, .isPlayback = true});
  const auto view = std::make_shared<PlaybackEndView>(std::move(winner), std::move(actions));
  SwfUtils::AddToDisplayList(view, false, Layer::OVERLAY)->AddNavigationBar();
  return view;
}

Routine2Ptr PlaybackEndView::Show() {
  const auto showWinner = [this] {
    auto* panel = ThePanel<WinnerView>();
    if (!panel) return Routine2::Empty();
    panel->SetContentArea(CanvasHeaderDisplay::HEIGHT, BackButtonView::InstanceHeight() + MARGIN);
    return panel->Show(winner_);
  };
  // The winner appears along with the container, and the back button waits for both.
  return Routine2::Serial(Routine2::Parallel(ShowContainer(), Lazy(showWinner)), ShowBackBtn());
}

}  // namespace game

// The end of a battle against the computer: experience, rank and rewards after a win; what is at stake after a loss,
// and when the player is about to give up. And the end of a game that was played back.
#pragma once

#include <optional>
#include <vector>

#include "game/definitions/battles/battle_category.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/rewards/rank_up.h"
#include "game/stage/results/result_screen.h"
#include "game/stage/results/versus_result.h"

namespace game {

class RewardRegistry;

class BattleClearView : public ResultScreen {
 public:
  struct Situation {
    BattleResult result = BattleResult::WIN;  // WIN, CLEAR, LOSE, or GIVEUP for the confirmation
    bool isRetryEnable = true, hasChanceFstTmReward = false;
    std::string headerLabel{};
    BattleCategory category = BattleCategory::QUEST;
    std::string afterPicture{}, afterSound{}, afterMovie{};  // of an event that was won; empty: none
  };

  // It stands on the vector stage at once, and the background covers the battle.
  static std::shared_ptr<BattleClearView> Create(Situation situation, const RewardRegistry& registry,
                                                 ResultActions actions);
  BattleClearView(Situation situation, const RewardRegistry& registry, ResultActions actions);

  Routine2Ptr Show() override;
  bool IsProhibitedRetry() const;
  Vector2 FstTimeRewardLabelGlobalLoc() const;  // pixels, y down

 private:
  void ArrangePanels(const RewardRegistry& registry);
  Routine2Ptr ShowGrowth() const;
  Steps ShowEventEnding() const;

  Situation situation_;
  std::optional<RankUpInfo> rankUpInfo_;
  std::vector<std::string> recommendContents_;
};

// Needs the background, the button bar and the winner's panel. Its only button is Back.
class PlaybackEndView : public ResultScreen {
 public:
  static std::shared_ptr<PlaybackEndView> Create(BattleResult result, ViewingWinner winner, ResultActions actions);
  PlaybackEndView(ViewingWinner winner, ResultActions actions)
      : ResultScreen(std::move(actions)), winner_(std::move(winner)) {}

  Routine2Ptr Show() override;

 private:
  const ViewingWinner winner_;
};

}  // namespace game

// The result of an online battle: the opponent, and then the panels of the mode, with a tap after each but the last.
#pragma once

#include <optional>
#include <vector>

#include "game/base/waiting/tween.h"
#include "game/definitions/rewards/rank_up.h"
#include "game/stage/results/result_screen.h"
#include "game/stage/results/versus_result.h"

namespace game {

class ResultPanel;
class RewardRegistry;

class ResultView : public ResultScreen {
 public:
  // It stands on the vector stage at once, and the background covers the battle.
  static std::shared_ptr<ResultView> Create(VersusResult values, const RewardRegistry& registry, ResultActions actions);
  ResultView(VersusResult values, const RewardRegistry& registry, ResultActions actions);

  Routine2Ptr Show() override;
  void Destroy() override;

 private:
  struct Page;
  std::vector<Page> Pages();
  void AddColosseumPages(std::vector<Page>& pages);
  void AddClassMatchPages(std::vector<Page>& pages);
  void AddRewardPages(std::vector<Page>& pages);
  void AddSeriesPages(std::vector<Page>& pages);
  void AddChallengePages(std::vector<Page>& pages);
  void AddExpPage(std::vector<Page>& pages);
  void ShowHeader(BattleResult result) const;
  bool GoesOn() const { return values_.series && values_.series->hasNextRound; }
  Page OpponentPage();
  Page PointPage();
  Page ClassPage();
  Routine2Ptr ShowModeRewards();
  Routine2Ptr ShowPage(const Page& page, bool isLast);
  Routine2Ptr ShowRankup();
  Routine2Ptr TellOutcome();
  Routine2Ptr PlayRewardSound() const;
  Routine2Ptr ShowCampaignPlate(ResultPanel& before);
  Routine2Ptr ShowPlate(std::function<ResultActions::Part()> create, std::function<Vector2()> locate);
  Routine2Ptr HidePlate();
  Routine2Ptr ScalePlate(float from, float to, float seconds, Easing easing) const;
  void DestroyPlate();
  Routine2Ptr WaitTap(ResultPanel& panel);

  VersusResult values_;
  std::optional<RankUpInfo> rankUpInfo_;
  std::vector<std::string> recommendContents_;
  ResultActions::Part plate_;  // a reward on the vector stage, in front of the panels
  int usedTaps_ = 0;           // a tap that comes before its wait counts, but only one
};

}  // namespace game

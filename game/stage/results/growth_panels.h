// What a battle has done for the player's experience and rank.
#pragma once

#include <string>
#include <vector>

#include "game/definitions/rewards/rank_up.h"
#include "game/stage/results/result_panels.h"

namespace game {

class ExpUpView : public ResultPanel {
 public:
  void Build(const RankUpInfo& info);  // as it was before the battle
  Routine2Ptr ExpTask(bool reqWaitTap);

 private:
  static Steps Count(Handle<ExpUpView> self);
  void ShowExperience(int current);
  void ShowEnd();
  void UpdateBar(float fill, float underFill, int gained, int remaining, int rank);
  std::pair<int, int> LastSegment() const;

  RankUpInfo info_;
  bool hasTable_ = false;
  int shownRank_ = 0;
};

class RankUpView : public ResultPanel {
 public:
  void Build(const RankUpInfo& info);
  Routine2Ptr Show();
  Routine2Ptr ExecTask(bool waitTapAndNext, std::vector<std::string> recommendContents, const ResultActions& actions);

 private:
  RankUpInfo info_;
  std::vector<int> details_;  // the slots that fade in
};

}  // namespace game

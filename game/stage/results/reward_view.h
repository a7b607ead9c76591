// What a battle against the computer yields. After a win it is revealed piece by piece; otherwise it is shown at once,
// with the pieces' faces down.
#pragma once

#include <memory>
#include <vector>

#include "game/definitions/rewards/rank_up.h"
#include "game/stage/results/result_panels.h"

namespace game {

class RewardRegistry;
class CanvasRewardDisplay;

class RewardView : public ResultPanel {
 public:
  static constexpr int SLOTS = 12;  // further pieces are not shown

  void SetSituation(BattleResult result, const RewardRegistry& registry, std::vector<Reward> rewards,
                    bool hasChanceFstTmReward, ResultActions actions);
  Routine2Ptr Build();  // loads the pictures
  Routine2Ptr Show();
  Vector2 ExcellentPos() const;  // pixels, y down

 private:
  CanvasRewardDisplay& Coin(int index) const;
  void ArrangeCoins();
  Routine2Ptr CountUp(int slot, std::int64_t amount);
  Routine2Ptr PopUp(int index);
  Routine2Ptr ShowFirstGet(const Reward& card);
  Routine2Ptr Stamp();
  void OnRewardClick(int index);

  std::vector<Reward> pieces_;
  std::vector<std::shared_ptr<MetaCardModel>> cards_;
  std::int64_t gold_ = 0, eventCoins_ = 0;
  std::string eventCoinId_;
  ResultActions actions_;
  bool isWin_ = false, isRequiredFirstClearBonus_ = false, isRevealed_ = false;
  float popupDelay_ = 1;
};

}  // namespace game

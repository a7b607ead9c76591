// What the royal battle's top shows in each of its terms: how the player stands, his stock challenge while battles are
// held, and a footer with the rules of the day. They need LinkageSWF::ROYAL_BATTLE_DETAIL and STOCK_CHALLENGE.
#pragma once

#include <functional>

#include "game/ui/widgets/views/view.h"

namespace game {

class RoyalBattleInfoModel;
class RoyalBattleTopChallengeView;
class StockChallengeUseCase;

struct RoyalBattleTermActions {
  std::function<void()> ranking, medalShop, report, challengeList;
  std::function<void(int index)> changeChallenge;
};

class RoyalBattleTermView : public AppDisplayObjectContainer {
 public:
  RoyalBattleTermView(const RoyalBattleInfoModel& info, double now, const StockChallengeUseCase& challenges,
                      const RoyalBattleTermActions& actions);
  void UpdateChallenge(const StockChallengeUseCase& challenges);

 private:
  void AddFooter(const RoyalBattleInfoModel& info, double now, float top, const RoyalBattleTermActions& actions);

  std::shared_ptr<RoyalBattleTopChallengeView> challenge_;
};

}  // namespace game

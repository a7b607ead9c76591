// The stock challenges of the royal battle, as its top and their list share them. The tasks fail with an
// APIErrorException, and then nothing has changed. It has to outlive them.
#pragma once

#include "engine/run/task.h"
#include "game/models/modes/royal_battle.h"

namespace game {

class StockChallengeUseCase {
 public:
  int ChangeableCount() const { return changeableCount_; }
  bool IsChangeable() const { return changeableCount_ > 0; }
  int ChallengeCount() const { return static_cast<int>(challenges_.size()); }
  const StockChallengeModel* GetChallenge(int index) const;  // null outside
  const StockChallengeModel* FirstChallenge() const { return GetChallenge(0); }

  void SetChallenges(std::vector<StockChallengeModel> challenges, int changeableCount);
  Task<StockChallengeListModel> FetchChallengeList();
  Task<StockChallengeModel> ChangeChallenge(int index);  // the new one takes its place
  void MarkAsRead();

 private:
  std::vector<StockChallengeModel> challenges_;
  int changeableCount_ = 0;
};

}  // namespace game

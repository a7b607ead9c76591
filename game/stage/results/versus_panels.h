// The panels of an online battle's result. Each Show fills its panel at once, and ends when all has been counted.
#pragma once

#include <string>
#include <vector>

#include "game/stage/results/result_panels.h"
#include "game/stage/results/versus_result.h"

namespace game {

// Loads the panels that no group of bundles names: the opponent, and an event's rewards and achievements.
Routine2Ptr InitializeVersusPanels();

// With the button for reporting a problem; a battle is reported once.
class OpponentPanel : public ResultPanel {
 protected:
  void OfferReport(int slot, const ResultActions& actions);

 private:
  bool isReporting_ = false;
};

class OpponentView : public OpponentPanel {  // his plate
 public:
  Routine2Ptr Show(const VersusResult& values, const ResultActions& actions);
};

class OpponentProfileView : public OpponentPanel {
 public:
  Routine2Ptr Show(BattleResult result, const ResultActions& actions);
};

class WinnerView : public ResultPanel {
 public:
  Routine2Ptr Show(const ViewingWinner& winner);
};

// The points of a class match, a cup, a custom battle, a colosseum or the championship, row by row.
class PointView : public ResultPanel {
 public:
  Routine2Ptr Show(BattleResult result, const BattlePoints& points, float firstDelay);

 private:
  Routine2Ptr Reveal(int slot, std::int64_t point, float delay);
  Routine2Ptr LoadPieces(int firstSlot, int slots, const std::vector<BattlePoints::Card>& cards);
};

class AccumulativePointView : public ResultPanel {
 public:
  Routine2Ptr Show(int points);
};

class WinCountView : public ResultPanel {
 public:
  Routine2Ptr Show(int wins);
};

// What was reached for a reward of an event, and the place for the reward's plate.
class RewardsView : public ResultPanel {
 public:
  Routine2Ptr Show(const std::string& reached);
  Vector2 PlateLocation() const;  // pixels, y down
};

// What a battle has achieved. Each comes from its side; those for which there is no place are counted.
class AchievementsView : public ResultPanel {
 protected:
  Routine2Ptr ShowRows(const std::vector<int>& rows, int perLine, std::ptrdiff_t further, int furtherSlot);
};

class ClearChallengesView : public AchievementsView {
 public:
  Routine2Ptr Show(const std::vector<ImmutableClearChallengeModel>& challenges, const ResultActions& actions);
};

class RewardTagsView : public AchievementsView {
 public:
  Routine2Ptr Show(const std::vector<TagModel>& tags, const ResultActions& actions);
};

}  // namespace game

// The stock challenges of a term: one of them in a block of the royal battle's top, and all in a list. They need
// LinkageSWF::STOCK_CHALLENGE.
#pragma once

#include "game/models/modes/royal_battle.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class GaugeView;
class NewIcon;
class RewardThumbnailSwf;

class StockChallengeCell : public AbstractCell {
 public:
  using ChangeCallback = std::function<void(int index)>;

  explicit StockChallengeCell(ChangeCallback change = nullptr);
  StockChallengeCell(std::shared_ptr<MovieClip> asset, ChangeCallback change);
  void Update(const StockChallengeModel& challenge, bool isChangeable);

 private:
  std::shared_ptr<TextField> text_;
  std::shared_ptr<MovieClip> change_;
  std::shared_ptr<RewardThumbnailSwf> reward_;
  std::shared_ptr<GaugeView> gauge_;
  std::shared_ptr<NewIcon> new_;
};

class RoyalBattleTopChallengeView : public AppDisplayObjectContainer {
 public:
  RoyalBattleTopChallengeView(int stockCount, ChallengeEmptyStatus status, std::function<void()> openList,
                              StockChallengeCell::ChangeCallback change);
  void Update(const StockChallengeModel* challenge, bool isChangeable);  // null: there is none to show

 private:
  void AddTitle(int stockCount, std::function<void()> openList);

  std::shared_ptr<StockChallengeCell> challenge_;  // none when all are cleared
};

// How many are done, and until when.
class StockChallengeListHeader : public AppDisplayObjectContainer {
 public:
  explicit StockChallengeListHeader(const StockChallengeListModel& challenges);
  void Layout() override;
};

}  // namespace game

// The floors of the tower and the headers of its screens. They need LinkageSWF::TOWER.
#pragma once

#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class NotificationIconView;
class RewardThumbnailSwf;
struct BattleStageModel;
struct TowerRuleLabelView;

class TowerStageCell : public AbstractCell {
 public:
  static constexpr float HEIGHT = 210;
  static constexpr float CLEAR_ANIMATION_TIME = 0.3f;

  TowerStageCell(PositiveCallback rewardSelected, PositiveCallback selected, PositiveCallback friendsSelected);

  void Update(const BattleStageModel& stage);
  bool Updated() const { return floorNumber_ != nullptr; }
  void StartClearAnimation();              // its stamp comes down
  void StartFocusInAnimation(float time);  // a frame closes on it from both sides
  Rectangle GetRect() const override { return {0, 0, width_, HEIGHT}; }
  void Destroy() override;

 private:
  void UpdateFloorNumber(const BattleStageModel& stage);
  void SlideInFrame(std::string_view side, float direction, float time);

  float width_;
  std::shared_ptr<MovieClip> cell_, body_, floor_, completed_, you_, skipped_, clearIcon_, frameTop_, frameBottom_;
  std::shared_ptr<RewardThumbnailSwf> reward_;
  std::shared_ptr<TextField> name_;
  std::shared_ptr<BitmapFontDisplay> floorNumber_, floorNumberShadow_, friendCount_;
  std::shared_ptr<TowerRuleLabelView> ruleLabels_;
  std::shared_ptr<NotificationIconView> notification_;
};

// The tower's banner, and below it the highest floor that the player has cleared.
class BattleAreaTowerHeaderView : public BattleAreaHeaderViewSwf {
 public:
  BattleAreaTowerHeaderView(std::shared_ptr<const AbstractBattleAreaModel> area, std::function<void()> friendSituation);
  void SetClearBestNo(int bestFloor);
  float Bottom() const override;

 private:
  std::shared_ptr<MovieClip> statusBar_, caption_;
  std::shared_ptr<BitmapFontDisplay> best_, bestShadow_;
};

// One floor in place of the banner.
struct TowerStageHeaderView : BattleAreaHeaderViewSwf {
  TowerStageHeaderView(const BattleStageModel& stage, AbstractCell::PositiveCallback rewardSelected,
                       AbstractCell::PositiveCallback friendsSelected);
};

struct SkipCheckView : AppDisplayObjectContainer {
  explicit SkipCheckView(std::function<void()> skip);
};

}  // namespace game

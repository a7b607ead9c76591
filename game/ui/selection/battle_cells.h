// The cells of battle areas and of their stages on the vector screens. They need LinkageSWF::BATTLE_COMMON.
#pragma once

#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class AbstractBattleAreaModel;
class BitmapText;
class BitmapFontDisplay;
class EffectView;
class NotificationIconView;
class RecommendRankLabel;
class RotationLabelView;
class RotationMessageDurationView;
class UnlockLabel;
struct BattleAccess;
struct BattleAreaRuleLabelView;
struct BattleStageModel;
struct EventBanner;
struct ImmutableRecommendEntryRuleModel;
enum class BattleFlag;

// A lock with one line that says how it opens.
class CellLockView : public AppDisplayObjectContainer {
 public:
  static constexpr float MAX_TEXT_WIDTH = 650;

  CellLockView();
  void Update(std::shared_ptr<MovieClip> lockClip, float textX, float textY, std::string_view text);
  void SetTextPosition(float textX, float textY);
  void RemoveLockView();

 private:
  std::shared_ptr<MovieClip> lock_;
  std::shared_ptr<TextField> text_;
};

// "New" or "cleared".
class BattleFlagIconView : public AppDisplayObjectContainer {
 public:
  explicit BattleFlagIconView(bool isSmallNewIcon = false, Vector2 clearIconOffset = {});
  void Update(BattleFlag flag);

 private:
  bool isSmallNewIcon_;
  Vector2 clearIconOffset_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<MovieClip> cleared_;
};

// The recommended rank and the hint at a lock, in turns and around its origin.
class BattleAreaCellBlinkRule : public AppDisplayObjectContainer {
 public:
  BattleAreaCellBlinkRule();
  void Update(bool isUnlockAlert, std::string_view howToUnlock, const ImmutableRecommendEntryRuleModel& rule);
  void Reset();

 private:
  std::shared_ptr<RecommendRankLabel> recommend_;
  std::shared_ptr<UnlockLabel> unlock_;
  std::shared_ptr<DisplayObjectContainer> recommendPlace_, unlockPlace_;
  std::shared_ptr<RotationLabelView> rotation_;
};

// Without a callback it takes no taps.
class BattleAreaCellSwf : public AbstractCell {
 public:
  using Area = std::shared_ptr<const AbstractBattleAreaModel>;

  virtual void Update(Area area);
  const Area& TargetArea() const { return area_; }
  // Locks or darkens it as that says. `useKeepOut`: a barrier in place of the lock.
  void UpdateAttention(const BattleAccess& access, bool useKeepOut);
  void UpdateDurationText(std::string_view prefix, double toTime);
  void StartAutoRotateMessageIfExists();
  void AnimateNextMessageIfExists();

  void SetFlagIconVisibility(bool isVisible);
  void SetNotificationIconVisibility(bool isVisible);
  void SetEntryRuleLabelVisibility(bool isVisible);
  void SetDeckRuleLabelVisibility(bool isVisible);
  void SetButtonEnabled(bool enabled);
  void SetBodyColor(const Color& color) { body_->colorTransform = color; }

  Rectangle GetRect() const override;
  void Layout() override;
  void Destroy() override;

 protected:
  enum class Kind { EVENT, GRAND_BATTLE, PLANE };
  BattleAreaCellSwf(Kind kind, PositiveCallback selectedCallback);

 private:
  int FrameNumber() const;
  void UpdateEffect();

  Kind kind_;
  Area area_;
  std::shared_ptr<MovieClip> body_, frame_;
  std::shared_ptr<EventBanner> banner_;
  std::shared_ptr<EffectView> effect_;
  std::shared_ptr<RotationMessageDurationView> duration_;  // a plane cell has none
  std::shared_ptr<BattleAreaRuleLabelView> ruleLabels_;
  std::shared_ptr<BattleAreaCellBlinkRule> blinkRule_;
  std::shared_ptr<CellLockView> lock_;
  std::shared_ptr<BattleFlagIconView> flagIcon_;
  std::shared_ptr<NotificationIconView> notification_;
  std::shared_ptr<UIButtonSwf> button_;
};

struct BattleAreaEventCell : BattleAreaCellSwf {
  explicit BattleAreaEventCell(PositiveCallback selected = nullptr)
      : BattleAreaCellSwf(Kind::EVENT, std::move(selected)) {}
};

// One of the areas of a world.
struct BattleAreaGrandBattleCell : BattleAreaCellSwf {
  explicit BattleAreaGrandBattleCell(PositiveCallback selected = nullptr)
      : BattleAreaCellSwf(Kind::GRAND_BATTLE, std::move(selected)) {}
};

// Without a period or rules.
struct BattleAreaEventPlaneCell : BattleAreaCellSwf {
  explicit BattleAreaEventPlaneCell(PositiveCallback selected = nullptr)
      : BattleAreaCellSwf(Kind::PLANE, std::move(selected)) {}
};

// Shows a world of one area as that area, and ignores what is no world.
struct BattleAreaWorldCell : BattleAreaEventCell, INavigationBarHeaderFrameDetail {
  using BattleAreaEventCell::BattleAreaEventCell;
  void Update(Area battle) override;
  std::shared_ptr<DisplayObject> CreateHeaderFrameBase() override;
  float GetDetailOffsetY() const override { return 10; }
};

// In the colour of its area's kind of event.
class BattleStageEventCell : public AbstractCell {
 public:
  explicit BattleStageEventCell(PositiveCallback selectCallback = nullptr);

  void Update(bool staminaShortage, int requiredStamina, const AbstractBattleAreaModel& area,
              const BattleStageModel& stage);
  UIButtonSwf& Button() const { return *button_; }
  void SetFlagIconVisibility(bool isVisible) { flagIcon_->visible = isVisible; }
  void SetBodyColor(const Color& color) { body_->colorTransform = color; }
  Rectangle GetRect() const override;

 private:
  void UpdateName(const BattleStageModel& stage, bool staminaShortage);
  void UpdateAttention(const BattleStageModel& stage);

  std::shared_ptr<MovieClip> body_, base_, lock_;
  std::shared_ptr<DropshadowTextView> name_;
  std::shared_ptr<BitmapText> stageNo_;
  std::shared_ptr<BitmapFontDisplay> stamina_, waves_;
  std::shared_ptr<CellLockView> unlock_;
  std::shared_ptr<BattleFlagIconView> flagIcon_;
  std::shared_ptr<NotificationIconView> notification_;
  std::shared_ptr<RecommendRankLabel> recommend_;
  std::shared_ptr<UIButtonSwf> button_;
};

}  // namespace game

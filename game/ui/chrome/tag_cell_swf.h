// A player's tag on the vector screens. It needs LinkageSWF::TAG_CELL; tag_label.h has the same for canvases.
#pragma once

#include <optional>

#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapText;
class BundlePicture;
class DropshadowTextView;
class EffectView;
class TagThumbnailSwf;
struct TagDetailModel;
struct TagModel;

// The plate with icon and name. It appears when its plate has been drawn.
class TagLabelSwf : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_BASE_WIDTH = 482, PSD_BASE_HEIGHT = 130;

  TagLabelSwf();
  static std::shared_ptr<TextFormat> TagNameTextFormat(float fontSize);

  std::function<void()> BaseImageLoadedCallback;
  void Update(const TagModel& tag);
  float GetWidth() const override;
  float GetHeight() const override;
  void Destroy() override;

 private:
  std::shared_ptr<BundlePicture> base_;
  std::shared_ptr<TagThumbnailSwf> thumb_;
  std::shared_ptr<DropshadowTextView> name_;
  std::shared_ptr<EffectView> effect_;
};

// A mark for each level. After a rise an arrow and the highest filled mark blink.
class LevelProgressViewSwf : public AppDisplayObjectContainer {
 public:
  static constexpr int LEVEL_QUANTINY = 5;

  LevelProgressViewSwf();
  void UpdateProgress(int currentLevel, int maxLevel);
  bool IsLevelUp() const { return levelUpIcon_->visible; }
  void SetIsLevelUp(bool isLevelUp);
  void Destroy() override;

 private:
  void UpdateBlinkMark();

  std::vector<std::shared_ptr<MovieClip>> marks_;
  std::shared_ptr<BlinkView> levelUpIcon_, blinkMark_;
  int filled_ = 0;
};

class TagCellSwf : public AbstractCell {
 public:
  static constexpr Vector2 CELL_SIZE{474, 144};

  TagCellSwf();
  std::shared_ptr<UIButtonSwf> TagButton;  // given by the list, and destroyed with the cell

  void Update(const TagDetailModel& detail);
  void SetIsGet(bool isGet);                            // one that is not owned is dark and has no count
  void SetEditing(bool isEditing);                      // dims the mark of a profile tag
  void SetProfileTagNumber(std::optional<int> number);  // 1 or 2
  void SetLevelProgressToRight(bool toRight);
  bool IsNew() const { return new_->visible; }
  void SetIsNew(bool isNew) { new_->visible = isNew; }
  bool IsUp() const { return upIcon_ && upIcon_->visible; }
  void SetIsUp(bool isUp);
  bool IsLevelUp() const { return levels_->IsLevelUp(); }
  void SetIsLevelUp(bool isLevelUp) { levels_->SetIsLevelUp(isLevelUp); }
  bool IsShowCount() const { return countLabel_->visible; }
  void SetIsShowCount(bool isShown) { countLabel_->visible = isShown; }

  float GetWidth() const override { return CELL_SIZE.x; }
  float GetHeight() const override { return CELL_SIZE.y; }
  Rectangle GetRect() const override { return {0, 0, CELL_SIZE.x, CELL_SIZE.y}; }
  void Destroy() override;

 private:
  std::shared_ptr<TagLabelSwf> label_;
  std::shared_ptr<LevelProgressViewSwf> levels_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<BlinkView> countLabel_;
  std::shared_ptr<BitmapText> count_;
  std::shared_ptr<MovieClip> upIcon_, profileTagIcon_;
};

}  // namespace game

// One record of player tags: in the list of all, and above the players who hold it.
#pragma once

#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class TagThumbnailSwf;
struct TagAchievementModel;

// It needs LinkageSWF::TAG_ACHIEVEMENT.
class TagAchievementCell : public AbstractCell, public INavigationBarHeaderFrameDetail {
 public:
  static constexpr float WIDTH = 960;

  explicit TagAchievementCell(PositiveCallback selected = nullptr);  // without it, it cannot be tapped
  void Update(bool isNew, const TagAchievementModel& achievement);

  std::shared_ptr<DisplayObject> CreateHeaderFrameBase() override;
  float GetDetailOffsetY() const override { return 10; }

 private:
  std::shared_ptr<MovieClip> base_;
  std::shared_ptr<TagThumbnailSwf> thumb_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<DropshadowTextView> name_;
  std::shared_ptr<TextField> description_;
};

}  // namespace game

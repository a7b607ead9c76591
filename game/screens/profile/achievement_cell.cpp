/*
 * Builds the display of one tag record once and refills it later, so that a list can reuse the
 * same cell for other records. The constructor places the background, thumbnail, texts and new
 * mark on the cell's asset, and Update changes nothing but their contents. A cell therefore shows
 * no record until Update has run. The same object can hang from the navigation bar as a header,
 * for which CreateHeaderFrameBase makes a fresh frame on each call.
 */
#include "game/screens/profile/achievement_cell.h"

#include "game/models/profile/tag_achievements.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/item_thumbnails.h"

namespace game {

using namespace ChromeParts;

TagAchievementCell::TagAchievementCell(PositiveCallback selected) : AbstractCell(selected) {
  AddAsset();
  base_ = Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::TAG_ACHIEVEMENT, "RecordBase"));
  base_->gotoAndStop(1);
  thumb_ = Place(*Asset(), AddDestroyableItem(std::make_shared<TagThumbnailSwf>()), 426, 4);
  Scale(*thumb_, 0.85f);
  const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, Color(), 48, TextFormat::CENTER);
  name_ = Place(*Asset(), AddDestroyableItem(std::make_shared<DropshadowTextView>(format, WIDTH, 70)), 0, 122);
  description_ = Place(
      *Asset(), Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_YELLOW_ULTRA_LIGHT, 28, TextFormat::CENTER, WIDTH),
      0, 192);
  new_ = Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CARD)), 855, 28);
  if (selected) AddDestroyableItem(ButtonOn(*Asset(), [this] { SelectPositive(); }));
}

void TagAchievementCell::Update(bool isNew, const TagAchievementModel& achievement) {
  // The frame is found by label, so the clip needs one for each BaseColor that a tag can carry.
  base_->gotoAndStop(std::string_view(achievement.Tag.BaseColor));
  thumb_->Update(achievement.Tag, true);
  name_->SetText(achievement.Name);
  description_->SetText(achievement.Desc);
  new_->visible = isNew;
}

std::shared_ptr<DisplayObject> TagAchievementCell::CreateHeaderFrameBase() {
  auto frame = LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "BannerFrame");
  frame->y = -10;
  return frame;
}

}  // namespace game

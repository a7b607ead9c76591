/*
 * Builds a list row from a thumbnail that is made once and a name field that is made anew on every
 * update. The reward itself is kept by the thumbnail, from which Reward and CellHeight read it.
 */
#include "game/ui/thumbnails/reward_cell.h"

#include "game/models/shared/shared_records.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

RewardCell::RewardCell(bool showAmount)
    : thumbnail_(AddChild(std::make_shared<RewardThumbnailSwf>(showAmount, true, true))) {}

void RewardCell::Update(const ImmutableRewardModel& reward, float nameFontSize, float nameWidth) {
  using namespace CorvaneText;
  // The field is replaced because its format, with the font size, is fixed when it is created.
  if (name_) name_->RemoveFromParent();
  name_ = AddChild(CreateField(CreateFormat(FONT_GOTHIC, COLOR_BROWN_DARK, nameFontSize, TextFormat::LEFT, true)));
  name_->SetWidth(nameWidth);
  if (reward.Item) name_->SetText(RewardExtentions::TruncatedDescription(*reward.Item));
  name_->x = 200, name_->y = 12;
  thumbnail_->Update(reward);
}

float RewardCell::CellHeight() const {
  // Before the first Update there is no reward, and the height is 230.
  return Reward() && Reward()->Type == RewardType::CARD ? 260 : 230;
}

void RewardCell::Destroy() {
  thumbnail_->Destroy();
  AbstractCell::Destroy();
}

}  // namespace game

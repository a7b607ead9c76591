/*
 * Places a reward's thumbnail, name and description once in the constructor; each Update refills
 * them and swaps the icon.
 */
#include "game/ui/chrome/reward_plate.h"

#include <algorithm>

#include "game/definitions/rewards/rewards.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"

namespace game {

using namespace ChromeParts;
using namespace CorvaneText;

RewardPlateView::RewardPlateView()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "RewardPlate")) {
  thumbnail_ = Place(*Asset(), AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(false, true, true)), 60, 35);
  name_ = Place(*Asset(), Field(FONT_MINCYO, Color::FromHex(0xEEE1BA), 33, TextFormat::LEFT, 1000), 333, 49);
  description_ = Place(
      *Asset(), CreateField(CreateFormat(FONT_GOTHIC, Color::FromHex(0xB2AA92), 32, TextFormat::LEFT, true)), 282, 138);
  description_->SetWidth(610);
}

void RewardPlateView::Update(const ImmutableRewardModel& reward) {
  thumbnail_->Update(reward);
  // The old icon goes first, or icons of earlier rewards would pile up.
  if (icon_) icon_->RemoveFromParent();
  if ((icon_ = IconFactory::Reward(reward))) {
    Place(*Asset(), icon_, 270, 37);
    // Makes the longer side 55: an icon of 110 x 80 is scaled by 0.5. The 1 guards against
    // dividing by a size of zero.
    Scale(*icon_, 55 / std::max({icon_->width(), icon_->height(), 1.0f}));
  }
  name_->SetText(reward.Item ? reward.Item->DetailName : "");
  // From the name's x of 333 to 30 before the edge: 923 - 333 - 30 = 560.
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*name_, WIDTH - 333 - 30);
  description_->SetText(reward.Text);
}

}  // namespace game

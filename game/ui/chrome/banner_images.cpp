/*
 * Loads a banner's picture from a bundle and turns a busy indicator until that load ends, whether
 * it succeeds or fails.
 */
#include "game/ui/chrome/banner_images.h"

#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

BannerView::BannerView(NameOf nameOf) : nameOf_(std::move(nameOf)) {
  AddAsset();
  picture_ = Place(*Asset(), AddDestroyableItem(std::make_shared<BundlePicture>()));
  picture_->Failed = [this] { EndView(indicator_); };
}

void BannerView::Update(const std::string& bannerId, float width, float height) {
  if (!indicator_)
    indicator_ = Place(*Asset(), std::make_shared<ActivityIndicator>(ActivityIndicatorStyle::LOADING), indicatorAt_.x,
                       indicatorAt_.y);
  picture_->Load(nameOf_(bannerId), {width, height}, [this] { EndView(indicator_); });
}

void BannerView::Destroy() {
  // The indicator, unlike the picture, is not handed to AddDestroyableItem, so the view ends it
  // itself, as when it goes in the middle of a load.
  EndView(indicator_);
  AppDisplayObjectContainer::Destroy();
}

EventBanner::EventBanner() : BannerView([](const std::string& id) { return AssetName{"eventbanner/" + id, id}; }) {
  picture_->Crops = true;
}

}  // namespace game

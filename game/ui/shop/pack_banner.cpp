/*
 * Looks up a pack's picture under "packbanner/" plus its name, and passes the size kept from
 * construction along with each update.
 */
#include "game/ui/shop/pack_banner.h"

#include "game/services/assets/linkage_swf.h"

namespace game {

PackBanner::PackBanner(float width, float height, bool backgroundRequired)
    : BannerView([](const std::string& name) {
        return AssetName{"packbanner/" + name, name};
      }),
      size_(width, height) {
  indicatorAt_ = {width * 0.5f, height * 0.45f};
  // Index 0 puts the background behind whatever the asset already holds.
  if (backgroundRequired) Asset()->AddChildAt(LinkageSWF::CreateRect(width, height + 10, Color{0, 0, 0, 0.1f}), 0);
}

void PackBanner::Update(const std::string& bundleName) {
  BannerView::Update(bundleName, size_.x, size_.y);
}

}  // namespace game

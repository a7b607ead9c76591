// Banners whose pictures lie in bundles. A busy indicator turns until the picture is there.
#pragma once

#include "game/ui/widgets/views/bundle_picture.h"

namespace game {

class ActivityIndicator;

// The picture is scaled to the size that is asked for.
class BannerView : public AppDisplayObjectContainer {
 public:
  using NameOf = std::function<AssetName(const std::string& bannerId)>;
  explicit BannerView(NameOf nameOf);

  void Update(const std::string& bannerId, float width, float height);  // a side of 0 is the picture's own
  bool IsLoaded() const { return !picture_->graphics.IsEmpty(); }
  void Destroy() override;

 protected:
  std::shared_ptr<BundlePicture> picture_;
  Vector2 indicatorAt_{470, 90};

 private:
  NameOf nameOf_;
  std::shared_ptr<ActivityIndicator> indicator_;
};

// The picture is cut to that size.
struct EventBanner : BannerView {
  EventBanner();
};

}  // namespace game

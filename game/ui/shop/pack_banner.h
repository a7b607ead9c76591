// The picture of a pack that is sold for money. It is scaled to its size, and stays empty when it cannot be had.
#pragma once

#include "game/ui/chrome/banner_images.h"

namespace game {

class PackBanner : public BannerView {
 public:
  // With a background it keeps its place while it loads.
  PackBanner(float width, float height, bool backgroundRequired = false);
  void Update(const std::string& bundleName);

 private:
  Vector2 size_;
};

}  // namespace game

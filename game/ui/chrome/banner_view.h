// A strip of banners that the player pages through, and that turns by itself.
#pragma once

#include <functional>
#include <vector>

#include "engine/run/component.h"
#include "game/models/selection/banners.h"

namespace game {

// On a template with an InfiniteScroll and a ScrollRectSnap, whose item is a button with a MaterialImage inside.
class UIBannerView : public Component {
 public:
  // Once. A film's page stays empty.
  void Show(std::vector<UIBannerModel> banners, std::function<void(int index)> selectCallback);
  void SetTurning(bool isTurning);
};

}  // namespace game

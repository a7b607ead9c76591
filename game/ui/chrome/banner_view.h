// A strip of banners that the player pages through, and that turns by itself.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/run/component.h"
#include "game/models/selection/banners.h"
#include "game/ui/widgets/lists/canvas_paging.h"

namespace engine {
class VideoPlayer;
}

namespace game {

// On a template with an InfiniteScroll and a ScrollRectSnap, whose item is a button with a MaterialImage inside, and
// with a MovieDisplay where there may be films.
class UIBannerView : public Component, public IFocusTarget {
 public:
  // Once.
  void Show(std::vector<UIBannerModel> banners, std::function<void(int index)> selectCallback);
  std::function<void(int index)> movieLeft;  // another page has taken the place of that film
  void SetTurning(bool isTurning);
  CanvasRect* rectTransform() override;
  void OnFocus(bool focused) override;  // films play only while it has the focus

 private:
  void FollowMovies(std::vector<UIBannerModel> banners);
  void PlayMovie(bool rewind);
  void OnUpdate() override;

  Handle<ScrollRectSnap> pages_;
  Handle<VideoPlayer> player_;  // only where a banner is a film; then the pages are turned from here
  std::string movieUrl_;        // of the current page; empty for a picture
  float elapsed_ = 0;
  bool isFocused_ = false;
};

}  // namespace game

// The list of the menu's entries, with the banners above it.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/component.h"
#include "game/definitions/app/screens.h"
#include "game/models/selection/banners.h"

namespace game {

// On a copy of the template "MenuTopCanvas".
class MenuTopCanvas : public Component {
 public:
  using ContentMap = std::map<std::string, Content::Name, std::less<>>;  // by an entry's name in lower case

  // An entry that the map lacks is an error.
  void Initialize(const std::vector<MenuTopBannerModel>& banners, const ContentMap& contentMap,
                  const std::function<void(Content::Name)>& menuCallback,
                  const std::function<void(const MenuTopBannerModel&)>& bannerCallback);

  float ScrollY() const;  // 1 at the top, 0 at the bottom
  void ScrollTo(std::optional<float> scrollHistory);

 private:
  enum class Part { SCROLL_VIEW, CONTENT, BANNER_VIEW };
  template <class T>
  T& Get(Part part) const;
  void AddBanners(const std::vector<MenuTopBannerModel>& banners,
                  const std::function<void(const MenuTopBannerModel&)>& bannerCallback);
};

}  // namespace game

// Pictures that the server names by web address, as banners of the vector screens.
//
//   auto banner = std::make_shared<Banner>(url, 600, 200, Color{1, 1, 1, 0.1f});
//   banner->ShowIndicator();
//   ...                              // the picture comes from the ImageStore
//   banner->SetMaterial(material);
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/run/routine.h"
#include "engine/run/signal.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class ActivityIndicator;
class PageControlSwf;

class Banner : public AppDisplayObjectContainer {
 public:
  explicit Banner(std::string bannerURL, float fadeTime = 0.2f);  // as large as its picture
  Banner(std::string bannerURL, float width, float height, const Color& baseColor, float fadeTime = 0);

  std::string BannerURL;
  float BaseHeight() const { return base_ ? base_->height() : 0; }

  void SetUpButton(std::function<void(Banner&)> selectedCallback);  // once: later calls change nothing
  const std::shared_ptr<UIButtonSwf>& Button() const { return button_; }
  bool Enabled() const;
  void SetEnabled(bool enabled);

  // The one that is there, or a new one: in the middle unless told where.
  std::shared_ptr<ActivityIndicator> ShowIndicator();
  std::shared_ptr<ActivityIndicator> ShowIndicator(float indicatorX, float indicatorY);
  void AddIndicator(float indicatorX, float indicatorY);  // in place of the one that is there
  void RemoveIndicator();

  void SetMaterial(const std::shared_ptr<Material>& material, float delay = 0);  // none: no picture
  void Destroy() override;

 private:
  float fadeTime_;
  std::shared_ptr<MovieClip> base_, image_;
  std::shared_ptr<ActivityIndicator> indicator_;
  std::shared_ptr<UIButtonSwf> button_;
};

// Fetches several pictures, one after the other, and then shows them in turn.
class SlideBanner : public Banner {
 public:
  SlideBanner(std::vector<std::string> urls, Vector2 size, float switchTime = 4, float fadeTime = 0.2f,
              bool pageControlEnabled = false);

  static constexpr float RETRY_SECONDS = 3;  // after which a failed picture is fetched again
  const std::vector<std::string> BannerURLs;
  const Vector2 Size;
  void Load(float indicatorX, float indicatorY);
  void Destroy() override;

 private:
  float SlideX(int index) const { return (Size.x + 0.5f) * static_cast<float>(index); }
  void LoadImages();
  static Steps AutoSlideImage(Handle<SlideBanner> self);

  float switchTime_, fadeTime_;
  bool pageControlEnabled_;
  std::shared_ptr<MovieClip> container_, slides_;
  std::vector<std::shared_ptr<MovieClip>> images_;
  std::shared_ptr<PageControlSwf> pageControl_;
  int currentBannerIndex_ = 0;
  size_t loadIndex_ = 0;  // the next one to fetch
  Subscription loading_;
  RoutineHandle sliding_;
};

}  // namespace game

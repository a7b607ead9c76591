/*
 * Draws pictures into banners, either one handed in from outside or a row that fetches its own and
 * slides by itself. A plain banner can wait with an indicator until SetMaterial draws the picture,
 * takes the indicator away and fades the banner in. The slide show begins with Load, which
 * subscribes to the image store. LoadImages then works through the list, with loadIndex_ as its
 * place, and goes on after events of the store. Once the list is done, AutoSlideImage moves the
 * row until the banner goes or Destroy stops it.
 */
#include "game/ui/widgets/views/banner.h"

#include <utility>

#include "game/base/view/swf_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

Banner::Banner(std::string bannerURL, float fadeTime) : BannerURL(std::move(bannerURL)), fadeTime_(fadeTime) {
  image_ = AddChild(std::make_shared<MovieClip>());
}

Banner::Banner(std::string bannerURL, float width, float height, const Color& baseColor, float fadeTime)
    : Banner(std::move(bannerURL), fadeTime) {
  // Index 0 puts the base beneath image_, which the delegated constructor has already added.
  base_ = AddChildAt(LinkageSWF::CreateRect(width, height, baseColor), 0);
}

void Banner::SetUpButton(std::function<void(Banner&)> selectedCallback) {
  if (button_) return;
  // The handle lets the callback notice that the banner is gone, which a bare pointer could not.
  const Handle<Banner> self = this;
  auto selected = [self, selectedCallback = std::move(selectedCallback)](UIButtonSwf&) {
    if (self && selectedCallback) selectedCallback(*self);
  };
  button_ = AddDestroyableItem(std::make_shared<UIButtonSwf>(*this, std::move(selected)));
}

bool Banner::Enabled() const {
  return button_ && button_->Enabled();
}

void Banner::SetEnabled(bool enabled) {
  if (button_) button_->SetEnabled(enabled);
}

std::shared_ptr<ActivityIndicator> Banner::ShowIndicator() {
  return base_ ? ShowIndicator(base_->width() / 2, base_->height() / 2) : ShowIndicator(0, 0);
}

std::shared_ptr<ActivityIndicator> Banner::ShowIndicator(float indicatorX, float indicatorY) {
  // An indicator that is already there keeps its place, whatever coordinates are passed.
  if (!indicator_) AddIndicator(indicatorX, indicatorY);
  return indicator_;
}

void Banner::AddIndicator(float indicatorX, float indicatorY) {
  RemoveIndicator();
  indicator_ = AddChild(std::make_shared<ActivityIndicator>(ActivityIndicatorStyle::LOADING));
  indicator_->x = indicatorX;
  indicator_->y = indicatorY;
  indicator_->StartAnimation();
}

void Banner::RemoveIndicator() {
  if (!indicator_) return;
  indicator_->Destroy();
  std::exchange(indicator_, nullptr)->RemoveFromParent();
}

void Banner::SetMaterial(const std::shared_ptr<Material>& material, float delay) {
  SwfUtils::DrawMaterial(material, image_.get());
  // Without a material the work ends here, so an indicator stays and no fade starts.
  if (!material) return;
  RemoveIndicator();
  FadeIn(nullptr, fadeTime_, delay, true);
  SetEnabled(Enabled());  // the new picture looks like the button's state
  if (!base_) return;
  // Stretches the picture to the base without keeping its proportions: 300 by 300 on a base of 600
  // by 200 becomes 600 by 200.
  image_->SetWidth(base_->width());
  image_->SetHeight(base_->height());
}

void Banner::Destroy() {
  SetMaterial(nullptr);
  RemoveIndicator();
  AppDisplayObjectContainer::Destroy();
}

SlideBanner::SlideBanner(std::vector<std::string> urls, Vector2 size, float switchTime, float fadeTime,
                         bool pageControlEnabled)
    : Banner("", fadeTime),
      BannerURLs(std::move(urls)),
      Size(size),
      switchTime_(switchTime),
      fadeTime_(fadeTime),
      pageControlEnabled_(pageControlEnabled) {
  container_ = AddChild(std::make_shared<MovieClip>());
  container_->clipRect = {0, 0, size.x, size.y};
  container_->clipEnabled = true;
  container_->alpha = 0;
  slides_ = container_->AddChild(std::make_shared<MovieClip>());
  const int count = static_cast<int>(BannerURLs.size());
  for (int i = 0; i < count; ++i) {
    images_.push_back(slides_->AddChild(std::make_shared<MovieClip>()));
    // A gap of half a unit parts the slides: at width 600 they stand at 0, 600.5 and 1201.
    images_.back()->x = SlideX(i);
  }
  pageControl_ = AddChild(std::make_shared<PageControlSwf>(count, PageControlSwf::Style::DARK));
  pageControl_->x = (size.x - pageControl_->width()) / 2;
  pageControl_->y = size.y - 40;
  pageControl_->visible = false;
}

void SlideBanner::Load(float indicatorX, float indicatorY) {
  ShowIndicator(indicatorX, indicatorY);
  ImageStore* store = ImageStore::Instance();
  // An empty list stops here, so AutoSlideImage never takes a remainder by zero.
  if (!store || loadIndex_ >= images_.size()) return;
  const Handle<SlideBanner> self = this;
  // Subscribes before the first pass, because LoadImages clears loading_ when it finishes. The
  // other way round, a list that is ready at once would leave the subscription standing.
  loading_ = store->ImageStoreEvent([self](const ImageStoreEventArgs& event) {
    if (!self) return;
    if (event.Mat) return self->LoadImages();
    // A picture that cannot be had is asked for again, but not without a pause.
    EngineUtils::StartAsyncRoutine(EngineUtils::DelayedAction(RETRY_SECONDS, [self] {
      // loading_ is null once the list is complete or the banner destroyed, so a late retry does
      // nothing.
      if (self && self->loading_) self->LoadImages();
    }));
  });
  LoadImages();
}

// Goes on whenever the store has fetched something, until all pictures are here.
void SlideBanner::LoadImages() {
  for (; loadIndex_ < images_.size(); ++loadIndex_) {
    const auto material = ImageStore::Instance()->GetImage(BannerURLs[loadIndex_]);
    // loadIndex_ stays on this picture, so the next pass asks for it again.
    if (!material) return;
    SwfUtils::DrawMaterial(material, images_[loadIndex_].get());
    // The constructor left the container at alpha 0; the first picture brings it in, while later
    // ones may still be missing.
    if (loadIndex_ == 0) FadeIn(container_.get(), fadeTime_, 0, true);
  }
  loading_ = nullptr;
  SetEnabled(Enabled());
  RemoveIndicator();
  sliding_ = EngineUtils::StartAsyncRoutine(AutoSlideImage(this));
  pageControl_->visible = pageControlEnabled_;
}

Steps SlideBanner::AutoSlideImage(Handle<SlideBanner> self) {
  while (self) {
    co_yield WaitForSeconds(self->switchTime_);
    // The banner may have gone during the wait, so the handle is tested again before use.
    if (!self) co_return;
    int& index = self->currentBannerIndex_;
    // Three pictures run 0, 1, 2, 0; for index 2 at width 600 the row moves to -1201.
    index = (index + 1) % static_cast<int>(self->images_.size());
    self->pageControl_->SetSelectedIndex(index);
    self->MoveTo(-self->SlideX(index), self->slides_->y, 0.6f, self->slides_.get());
  }
}

void SlideBanner::Destroy() {
  loading_ = nullptr;
  EngineUtils::StopAsyncRoutine(std::exchange(sliding_, nullptr));
  pageControl_->Destroy();
  pageControl_->RemoveFromParent();
  container_->RemoveFromParent();
  Banner::Destroy();
}

}  // namespace game

// Carousels that slide by themselves, can be swiped or stepped, and have no end. They need LinkageSWF::MAIN_ASSETS.
#pragma once

#include <deque>

#include "engine/run/signal.h"
#include "game/models/shared/shared_records.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class Banner;
class PageControlSwf;
class SwipeRecognizerSwf;
enum class GestureType;

// Shows any number of items with three views.
class AbstractSlideItemView : public AppDisplayObjectContainer {
 public:
  // Between two pages the window shows parts of both, and the third view waits at one side.
  static constexpr int TOTAL_REUSE_VIEW = 3;

  // OnSwiping runs at each sideways move of the finger, OnSwipeStop when a slide ends the touch,
  // even if the finger never moved. Both may be left empty.
  std::function<void()> OnSwiping, OnSwipeStop;
  bool IsItemSwiping() const { return isSwiping_; }
  int Total() const { return total_; }
  // The item the strip is going to: it changes when a slide starts, not when it arrives, and stays
  // the same while a finger drags.
  int CurrentIndex() const { return IndexOf(page_); }
  void Next() { SlideTo(page_ + 1, true); }
  void Prev() { SlideTo(page_ - 1, true); }
  void SetBackGround(const Color& color);
  void Destroy() override;

 protected:
  // Makes no views yet, because CreateItemView has no body until the subclass is being
  // constructed.
  AbstractSlideItemView(int total, Vector2 itemSize, float slideInterval)
      : total_(total), itemSize_(itemSize), interval_(slideInterval) {}
  virtual std::shared_ptr<AppDisplayObjectContainer> CreateItemView(Vector2 size) = 0;
  // Has to replace all that the view showed before, since the same view comes back for other
  // items.
  virtual void UpdateItemView(int index, AppDisplayObjectContainer& view) = 0;

  // A carousel calls these once, from its constructor.
  void AddItems(Vector2 position);
  void AddArrows(Vector2 left, Vector2 right);
  // Centres the dots below items that were added at {0, 0}; it does not know of another position.
  void AddPageControl();

 private:
  // The remainder of a negative page is negative, hence the added total: with 4 items, page -1
  // gives -1 + 4 = 3, and page 9 gives (1 + 4) % 4 = 1.
  int IndexOf(int page) const { return total_ > 0 ? (page % total_ + total_) % total_ : 0; }
  void Show(int page, AppDisplayObjectContainer& view);
  void Recycle();
  void SlideTo(int page, bool withSound, float time = 0.3f);
  void OnSwipe(const SwipeRecognizerSwf& recognizer, Vector2 way, GestureType gesture);

  int total_;
  Vector2 itemSize_;
  float interval_, swipeBeganX_ = 0;
  // page_ is the page to rest on, firstPage_ the one in views_.front(). With several items the
  // views hold firstPage_ to firstPage_ + 2 without a gap.
  int page_ = 0, firstPage_ = 0;  // they count on in both directions
  bool isSwiping_ = false;
  // Its x is minus the page times the item width when at rest.
  std::shared_ptr<MovieClip> strip_;
  std::deque<std::shared_ptr<AppDisplayObjectContainer>> views_;  // from the left
  std::shared_ptr<PageControlSwf> dots_;
  TimmingSync timer_;
};

// A picture from the web, perhaps with a strip that tells when its event ends.
class DurationBannerView : public AppDisplayObjectContainer {
 public:
  static constexpr float DURATION_BASE_HEIGHT = 38;
  using Callback = std::function<void(const BannerModel&)>;

  DurationBannerView(Vector2 size, bool isDisplayDuration, Callback selected);
  const BannerModel& Item() const { return item_; }
  void Update(const BannerModel& banner, const Color& footerColor);
  void Destroy() override;

 private:
  Vector2 size_;
  bool isDisplayDuration_;
  Callback selected_;
  BannerModel item_;
  std::shared_ptr<Banner> picture_;
  std::shared_ptr<AppDisplayObjectContainer> footer_;
  // Its handler uses this view, so Destroy drops it before the picture.
  Subscription images_;
};

class SlideBannerView : public AbstractSlideItemView {
 public:
  using Callback = DurationBannerView::Callback;
  // Builds the whole carousel, with arrows 30 outside its left and right edges. An empty list
  // throws.
  SlideBannerView(std::vector<BannerModel> banners, Vector2 size, float slideInterval, bool isPageControll,
                  bool isDisplayDuration, Callback selected);

 protected:
  // For subclasses that put artwork below the items; they call AddItems themselves.
  SlideBannerView(std::vector<BannerModel> banners, Vector2 size, float slideInterval, Callback selected);  // empty

 private:
  std::shared_ptr<AppDisplayObjectContainer> CreateItemView(Vector2 size) final;
  void UpdateItemView(int index, AppDisplayObjectContainer& view) final;

  std::vector<BannerModel> banners_;
  Callback selected_;
  bool isDisplayDuration_ = false;
};

class SlideBannerWithFrameView : public SlideBannerView {
 public:
  // UNKNOWN leaves the frame out; the others pick one from the artwork.
  enum class FrameColor { UNKNOWN, BLUE, RED, PINK };
  SlideBannerWithFrameView(std::vector<BannerModel> banners, FrameColor color, float slideInterval, Callback selected);
  float BaseWidth() const { return base_->width() * scaleX; }
  using SlideBannerView::Layout;
  void Layout(float scale, float toY, float topMargin);

 private:
  std::shared_ptr<MovieClip> base_;
};

// At the foot of a screen's content. It needs LinkageSWF::BATTLE_COMMON, too.
class BannerFooterView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_FOOTER_HEIGHT = 292, PSD_SHORT_FOOTER_HEIGHT = 271;
  BannerFooterView(std::vector<BannerModel> banners, DurationBannerView::Callback selected);
  // The height on the stage, right only after Layout has set the scale.
  float BaseHeight() const { return height_ * Asset()->scaleX; }
  void Layout() override;

 private:
  float height_, width_;
};

}  // namespace game

/*
 * Shows an endless row of banners by moving one strip behind a clipped window and refilling the
 * views that leave it. Arrows, swipes and the timer all end in SlideTo, which sets the page, moves
 * the strip and starts the wait for the next one. On each frame Recycle compares the strip with
 * its views and has the subclass fill a view for the page that comes near. Constructors call
 * AddItems before the arrows and dots, as it makes the strip they move.
 */
#include "game/ui/chrome/slide_banners.h"

#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/input/swipe_recognizer.h"
#include "game/ui/widgets/views/banner.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

// An empty list throws, too. With a width of zero all pages would stand at x 0, and the first loop
// of Recycle would not end once the strip was left of it.
void AbstractSlideItemView::AddItems(Vector2 position) {
  if (total_ < 1 || itemSize_.x <= 0) throw std::invalid_argument("A carousel needs items that have a width.");
  const auto window = Place(*this, std::make_shared<MovieClip>(), position.x, position.y);
  window->clipRect = {0, 0, itemSize_.x, itemSize_.y};
  window->clipEnabled = true;
  strip_ = window->AddChild(std::make_shared<MovieClip>());
  for (int page = 0; page < (total_ > 1 ? TOTAL_REUSE_VIEW : 1); ++page) {
    views_.push_back(strip_->AddChild(AddDestroyableItem(CreateItemView(itemSize_))));
    Show(page, *views_.back());
  }
  // A single item stays still: no swipe, no timer, and no Recycle, which counts on three views.
  if (total_ == 1) return;
  AddDestroyableItem(
      std::make_shared<SwipeRecognizerSwf>(*window, std::bind_front(&AbstractSlideItemView::OnSwipe, this)));
  addEventListener(Event::ENTER_FRAME, [this] { Recycle(); });
  SlideTo(0, false);
}

void AbstractSlideItemView::AddArrows(Vector2 left, Vector2 right) {
  if (total_ < 2) return;
  const auto add = [this](const char* symbol, Vector2 place, int step) {
    const auto arrow = Place(*this, LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, symbol), place.x, place.y);
    Scale(*arrow, 0.9f);
    AddDestroyableItem(ButtonOn(*arrow, [this, step] { SlideTo(page_ + step, true); }));
  };
  add("ArrowLeft", left, -1);
  add("ArrowRight", right, 1);
}

void AbstractSlideItemView::AddPageControl() {
  if (total_ < 2) return;
  dots_ = AddDestroyableItem(std::make_shared<PageControlSwf>(total_));
  Place(*this, dots_, (itemSize_.x - dots_->width()) / 2, itemSize_.y + 9);
}

void AbstractSlideItemView::SetBackGround(const Color& color) {
  AddChildAt(LinkageSWF::CreateRect(itemSize_.x, itemSize_.y, color), 0);
}

// The place comes from the page as counted, the content from the page wrapped to the list: with 4
// items of width 936, page 5 stands at x 4680 and shows item 1.
void AbstractSlideItemView::Show(int page, AppDisplayObjectContainer& view) {
  view.x = itemSize_.x * static_cast<float>(page);
  UpdateItemView(IndexOf(page), view);
}

// Keeps the window's left edge between the left edges of the first and last view. With a width of
// 936 and pages 0 to 2, a strip at -1900 puts the last view at -28, so the view of page 0 goes to
// the right end and shows page 3. The loops catch up even if the strip passes several pages in one
// frame.
void AbstractSlideItemView::Recycle() {
  while (strip_->x + views_.back()->x < 0) {
    std::ranges::rotate(views_, views_.begin() + 1);
    Show(firstPage_++ + TOTAL_REUSE_VIEW, *views_.back());
  }
  while (strip_->x + views_.front()->x > 0) {
    std::ranges::rotate(views_, views_.end() - 1);
    Show(--firstPage_, *views_.front());
  }
}

// The page is not wrapped here, so the step from the last item to the first goes on in the same
// direction instead of running back through the strip.
void AbstractSlideItemView::SlideTo(int page, bool withSound, float time) {
  if (total_ < 2) return;
  // The flag is cleared before the call, so a slide started from OnSwipeStop does not call it
  // again.
  if (std::exchange(isSwiping_, false) && OnSwipeStop) OnSwipeStop();
  page_ = page;
  if (dots_) dots_->SetSelectedIndex(CurrentIndex());
  const float target = -itemSize_.x * static_cast<float>(page);
  MoveTo(target, 0, time, strip_.get(), 0, true)->OnComplete([this, target] { strip_->x = target; });
  if (withSound) AudioManager::PlayAudioEvent(SE::PAGING);
  // Each slide starts the wait anew: with an interval of 5, an arrow pressed at 4 puts off the
  // next slide to 9.
  timer_.Stop();
  timer_.Start(interval_, [this] { SlideTo(page_ + 1, false); });
}

// A touch counts only if it began on the items. SlideTo clears isSwiping_, so whatever else is
// reported of the same touch is ignored until the next TOUCH_BEGAN.
void AbstractSlideItemView::OnSwipe(const SwipeRecognizerSwf& recognizer, Vector2 way, GestureType gesture) {
  using enum GestureType;
  if (gesture == TOUCH_BEGAN) {
    const Vector2 touch = strip_->parent()->globalToLocal(recognizer.TouchBeganPosition());
    isSwiping_ = touch.x >= 0 && touch.y >= 0 && touch.x <= itemSize_.x && touch.y <= itemSize_.y;
    swipeBeganX_ = strip_->x;
    if (isSwiping_) timer_.Stop();
  } else if (isSwiping_) {
    const bool isSideways = !recognizer.IsVerticalSwipe();
    if (isSideways && gesture == SWIPE_TO_LEFT) return Next();
    if (isSideways && gesture == SWIPE_TO_RIGHT) return Prev();
    // Takes the strip back to the current page and restarts the timer, which the touch had
    // stopped.
    if (!isSideways || gesture != MOVING_FINGER) return SlideTo(page_, false, 0.2f);
    if (OnSwiping) OnSwiping();
    // A slide still under way would pull the strip from the finger. The way is added to where the
    // strip was when the touch began: -936 and -100 give -1036.
    RemoveTweens(strip_.get());
    strip_->x = swipeBeganX_ + way.x;
  }
}

void AbstractSlideItemView::Destroy() {
  // The timer and the frame listener call into this object, so both end before the base class
  // takes it down.
  timer_.Stop();
  removeAllEventListeners(Event::ENTER_FRAME);
  AppDisplayObjectContainer::Destroy();
}

DurationBannerView::DurationBannerView(Vector2 size, bool isDisplayDuration, Callback selected)
    : size_(size), isDisplayDuration_(isDisplayDuration), selected_(std::move(selected)) {
  if (!ImageStore::Instance()) return;
  images_ = ImageStore::Instance()->ImageStoreEvent([this](const ImageStoreEventArgs& loaded) {
    // Views are reused, so a picture that arrives late may belong to a former banner; only the URL
    // of the current one is accepted.
    if (picture_ && loaded.Mat && loaded.Url == item_.BannerUrl) picture_->SetMaterial(loaded.Mat);
  });
}

void DurationBannerView::Update(const BannerModel& banner, const Color& footerColor) {
  // The footer is a child of the picture, so it ends first.
  EndView(footer_);
  EndView(picture_);
  item_ = banner;
  const bool hasFooter = isDisplayDuration_ && banner.HasDuration();
  // A height of 216 with a footer leaves 178 for the picture; without one the picture takes it
  // all.
  const float pictureHeight = size_.y - (hasFooter ? DURATION_BASE_HEIGHT : 0);
  picture_ = AddChild(std::make_shared<Banner>("", size_.x, pictureHeight, Color{0, 0, 0, 0}));
  if (hasFooter) {
    const auto footer = RotationMessageDurationView::CreateWithDurationBase(size_.x, DURATION_BASE_HEIGHT);
    if (!banner.Title.empty()) footer->ToTimePrefix = banner.Title;
    footer->Update(footerColor, banner.ToTime, nullptr);
    footer_ = Place(*picture_, footer, 0, pictureHeight);
  }
  // The handler holds copies of the callback and the banner, because item_ changes when the view
  // is reused.
  if (!banner.Link.empty() && selected_)
    picture_->SetUpButton([selected = selected_, banner](Banner&) { selected(banner); });
  picture_->ShowIndicator(size_.x / 2, size_.y / 2);
  if (!ImageStore::Instance()) return;
  if (const auto material = ImageStore::Instance()->GetImage(banner.BannerUrl)) picture_->SetMaterial(material);
}

void DurationBannerView::Destroy() {
  // Ends the subscription first, so that no loaded picture reaches a view that is being taken
  // down.
  images_ = nullptr;
  EndView(footer_);
  EndView(picture_);
  AppDisplayObjectContainer::Destroy();
}

SlideBannerView::SlideBannerView(std::vector<BannerModel> banners, Vector2 size, float slideInterval, Callback selected)
    : AbstractSlideItemView(static_cast<int>(banners.size()), size, slideInterval),
      banners_(std::move(banners)),
      selected_(std::move(selected)) {}

SlideBannerView::SlideBannerView(std::vector<BannerModel> banners, Vector2 size, float slideInterval,
                                 bool isPageControll, bool isDisplayDuration, Callback selected)
    : SlideBannerView(std::move(banners), size, slideInterval, std::move(selected)) {
  // CreateItemView reads this flag during AddItems, so it has to be set before.
  isDisplayDuration_ = isDisplayDuration;
  AddItems({0, 0});
  AddArrows({-30, size.y / 2}, {size.x + 30, size.y / 2});
  if (isPageControll) AddPageControl();
}

std::shared_ptr<AppDisplayObjectContainer> SlideBannerView::CreateItemView(Vector2 size) {
  return std::make_shared<DurationBannerView>(size, isDisplayDuration_, selected_);
}

void SlideBannerView::UpdateItemView(int index, AppDisplayObjectContainer& view) {
  static_cast<DurationBannerView&>(view).Update(banners_.at(static_cast<std::size_t>(index)),
                                                ColorUtils::HexToColor(0x1D9577));
}

SlideBannerWithFrameView::SlideBannerWithFrameView(std::vector<BannerModel> banners, FrameColor color,
                                                   float slideInterval, Callback selected)
    : SlideBannerView(std::move(banners), {936, 178}, slideInterval, std::move(selected)) {
  base_ = Place(*this, LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BannerBase"));
  AddItems({17, 11});
  if (color != FrameColor::UNKNOWN) {
    const auto frame = Place(
        *this, IconFactory::AtFrame(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BannerFrames"), color), 7, 3);
    // The frame lies over the items and would otherwise take their taps and swipes.
    frame->mouseEnabled = frame->mouseChildrenEnabled = false;
  }
  const float middle = base_->height() / 2 - 10;
  AddArrows({0, middle}, {base_->width(), middle});
}

void SlideBannerWithFrameView::Layout(float scale, float toY, float topMargin) {
  // The scale comes first, as BaseWidth multiplies by it.
  Scale(*this, scale);
  x = (LayoutUtils::STAGE_W - BaseWidth()) / 2;
  y = toY + scale * topMargin;
}

// The height is chosen before the body moves the list away; a single banner has no dots and takes
// the lower one. The width is read before Layout scales the asset, since Layout applies the scale
// to it itself.
BannerFooterView::BannerFooterView(std::vector<BannerModel> banners, DurationBannerView::Callback selected)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "BannerFooterView")),
      height_(banners.size() > 1 ? PSD_FOOTER_HEIGHT : PSD_SHORT_FOOTER_HEIGHT),
      width_(Asset()->width()) {
  const auto carousel =
      std::make_shared<SlideBannerView>(std::move(banners), Vector2{936, 216}, 5, true, true, std::move(selected));
  Place(*Asset(), AddDestroyableItem(carousel), 214, 31);
  Layout();
}

void BannerFooterView::Layout() {
  const Rectangle& content = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  // Both lines below use the new scale: at 0.5 the height of 292 becomes 146. The foot ends 1
  // below the content.
  Scale(*Asset(), content.width / LayoutUtils::PSD_W);
  Asset()->x = (LayoutUtils::STAGE_W - Asset()->scaleX * width_) / 2;
  Asset()->y = content.y + content.height + 1 - BaseHeight();
}

}  // namespace game

/*
 * Lays the pages in a strip behind a clipped window and shows one at a time. A swipe, an arrow or
 * a caller's ChangePage all end in SlideTo, which brings the strip to rest and then reports it.
 * While the finger moves, OnSwipe drags the strip directly, and the shared manager settles which
 * of several nested pagers may do so.
 */
#include "game/screens/class_match/pager.h"

#include <algorithm>
#include <utility>

#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/input/swipe_recognizer.h"

namespace game {

// At least one page is needed, since the clamp has no valid range when total_ is 0. total_ is
// declared before page_, so it is already set when page_ is worked out.
ClassMatchPageView::ClassMatchPageView(int startPage, std::vector<std::shared_ptr<AppDisplayObjectContainer>> pages,
                                       Vector2 pageSize, std::shared_ptr<ClassMatchPageManager> manager, float arrowY,
                                       float arrowScale)
    : pageSize_(pageSize),
      total_(static_cast<int>(pages.size())),
      page_(std::clamp(startPage, 1, total_)),
      manager_(std::move(manager)) {
  const auto window = AddChild(std::make_shared<MovieClip>());
  window->clipRect = {0, 0, pageSize.x, pageSize.y};
  window->clipEnabled = true;
  strip_ = window->AddChild(std::make_shared<MovieClip>());
  for (const auto& page : pages) {
    // Pages 640 wide start at 0, 640 and 1280, on top of the x they came with. The children are
    // counted before the page joins them.
    page->x += pageSize.x * static_cast<float>(strip_->numChildren());
    strip_->AddChild(AddDestroyableItem(page));
  }
  strip_->x = PlaceOf(page_);
  AddDestroyableItem(
      std::make_shared<SwipeRecognizerSwf>(*window, std::bind_front(&ClassMatchPageView::OnSwipe, this)));
  leftArrow_ = AddArrow("ArrowLeft", -1, 30 * arrowScale, arrowY, arrowScale);
  rightArrow_ = AddArrow("ArrowRight", 1, pageSize.x - 30 * arrowScale, arrowY, arrowScale);
  UpdateArrows();
}

std::shared_ptr<MovieClip> ClassMatchPageView::AddArrow(const char* symbol, int step, float x, float y, float scale) {
  const auto arrow = ChromeParts::Place(*this, LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, symbol), x, y);
  arrow->name = symbol;
  Scale(*arrow, scale);
  AddDestroyableItem(ChromeParts::ButtonOn(*arrow, [this, step] { ChangePage(page_ + step); }));
  return arrow;
}

void ClassMatchPageView::UpdateArrows() {
  leftArrow_->visible = page_ > 1;
  rightArrow_->visible = page_ < total_;
}

void ClassMatchPageView::ChangePage(int page) {
  // A swipe past either end asks for page 0 or total_ + 1, and the strip slides back.
  if (page < 1 || page > total_ || page == page_) return SlideTo(page_);
  page_ = page;
  AudioManager::PlayAudioEvent(SE::PAGING);
  UpdateArrows();
  SlideTo(page);
  if (ChangePageCallback) ChangePageCallback(page);
}

// A tap moves nothing, and is no slide. A finger that has come back to where it began has moved the pages.
void ClassMatchPageView::SlideTo(int page) {
  const float target = PlaceOf(page);
  if (const bool wasMoved = std::exchange(isMoved_, false); !wasMoved && strip_->x == target) return;
  MoveTo(target, 0, 0.3f, strip_.get(), 0, true)->OnComplete([this, target, page] {
    strip_->x = target;
    if (SlideCompleteCallback) SlideCompleteCallback(page);
  });
}

void ClassMatchPageView::OnSwipe(const SwipeRecognizerSwf& recognizer, Vector2 way, GestureType gesture) {
  using enum GestureType;
  if (gesture == TOUCH_BEGAN) {
    // The first pager to hear a touch in a frame takes it. The others find that frame already
    // noted and leave the owner alone.
    if (std::exchange(manager_->touchFrame, GameTime().FrameCount()) != GameTime().FrameCount()) manager_->owner = this;
    swipeBeganX_ = strip_->x;
    return;
  }
  if (manager_->owner != this) return;
  if (recognizer.IsVerticalSwipe()) return SlideTo(page_);
  if (gesture == SWIPE_TO_LEFT) return ChangePage(page_ + 1);
  if (gesture == SWIPE_TO_RIGHT) return ChangePage(page_ - 1);
  if (gesture != MOVING_FINGER) return SlideTo(page_);
  isMoved_ = true;
  if (MovingCallback) MovingCallback();
  // A slide still running would pull the strip away from the finger.
  RemoveTweens(strip_.get());
  const Matrix toStage = fullMatrix();
  // One local unit as measured on the stage: at a scale of 2, a way of 100 moves the strip by 50.
  const float scale = (toStage * Vector2{1, 0}).x - (toStage * Vector2{0, 0}).x;
  strip_->x = swipeBeganX_ + (scale > 0 ? way.x / scale : way.x);
}

}  // namespace game

/*
 * Moves one content element about so that its pages seem to turn. SwipeRecognizer makes gestures
 * of pointer events, and PageView answers them by dragging the content along, turning the page or
 * letting it slide back. A turn puts the content one stage away with Displace; Settle then starts
 * the way home, which OnUpdate walks, while a callback brings the new page. Initialize must come
 * first, for it finds the content and the dots that the other methods use.
 */
#include "game/ui/widgets/lists/canvas_page_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/easing.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr float PAGE_TURN_SECONDS = 0.3f, PAGE_RETURN_SECONDS = 0.2f;

}  // namespace

bool SwipeRecognizer::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  return kind == BEGIN_DRAG || kind == DRAG || kind == END_DRAG;
}

void SwipeRecognizer::OnPointer(const PointerEvent& event) {
  GestureType gesture = GestureType::MOVING_FINGER;
  if (event.kind == PointerEvent::Kind::BEGIN_DRAG) {
    start_ = event.position;
    direction_ = SwipeDirection::UNDETECTED;
    gesture = GestureType::TOUCH_BEGAN;
  }
  // Event positions count y upwards and ways count it downwards, so y is subtracted the other way
  // round: from 300 to 200 is 100 down.
  const Vector2 way{event.position.x - start_.x, start_.y - event.position.y};
  if (event.kind == PointerEvent::Kind::END_DRAG) gesture = GestureOfRelease(way);
  if (event.kind == PointerEvent::Kind::DRAG && direction_ == SwipeDirection::UNDETECTED) {
    if (way.x == 0 || way.y == 0) return;
    // The axis holds until the next BEGIN_DRAG, so a bent drag does not change over to the other
    // pages. (3, -4) is vertical, (4, 4) horizontal.
    direction_ = std::abs(way.y) > std::abs(way.x) ? SwipeDirection::VERTICAL : SwipeDirection::HORIZONTAL;
  }
  if (const auto callback = OnSwipe) callback(*this, way, gesture);
}

void PageControl::Reload(int total, int index, Style style) {
  style_ = style;
  while (std::ssize(dots_) < total) {
    dots_.push_back(&ListedNode(Object(), "IndexTemplate").Clone(&ListedNode(Object(), "Content")));
    dots_.back()->SetActive(true);
  }
  SetSelectedIndex(index);
}

void PageControl::SetSelectedIndex(int index) {
  // With three dots, 5 becomes 2 and -1 becomes 0; with none, the outer max still gives 0.
  index_ = std::max(0, std::min(index, static_cast<int>(dots_.size()) - 1));
  int position = 0;
  for (const ObjectRef& dot : dots_) {
    const bool isSelected = position++ == index_;
    auto& image = ListedNode(*dot, "Indicator").GetOrAddComponent<CanvasImage>();
    if (style_ == Style::DARK) {
      image.sprite = dot->GetComponent<UIContainer>()->GetSprite(isSelected ? 0 : 1);
    } else {
      image.color = isSelected ? Color() : Color::FromHex(0x524337);
    }
  }
}

void PageView::Initialize(int currentHorizontal, int currentVertical, int totalHorizontal, int totalVertical,
                          PageControl::Style style, std::function<void()> onHorizontalPage,
                          std::function<void()> onVerticalPage) {
  CurrentHorizontalPage = currentHorizontal, CurrentVerticalPage = currentVertical;
  TotalHorizontalPage = totalHorizontal, TotalVerticalPage = totalVertical;
  style_ = style;
  onHorizontalPage_ = std::move(onHorizontalPage);
  onVerticalPage_ = std::move(onVerticalPage);
  // Done once only: a second Initialize would otherwise add the same components again.
  if (!content_) {
    content_ = &RectOf(ListedNode(Object(), "Content"));
    dots_ = &ListedNode(Object(), "PageControl").AddComponent<PageControl>();
    ListedNode(Object(), "SwipeRecognizer").AddComponent<SwipeRecognizer>().OnSwipe =
        [this](SwipeRecognizer& swipe, Vector2 way, GestureType gesture) {
          OnSwipe(swipe.IsVerticalSwipe(), way, gesture);
        };
    for (const int step : {-1, 1}) {
      auto& arrow = ListedNode(Object(), step < 0 ? "LeftButton" : "RightButton").AddComponent<UIShiftDownButton>();
      arrow.Initialize([this, step](UIButton&) { ChangeHorizontalPage(CurrentHorizontalPage + step); });
    }
  }
  ReloadPageControl();
  Settle(PAGE_TURN_SECONDS);
  ArrowVisible(true);
}

void PageView::AddPageContent(SceneObject& child) {
  UIUtils::SetParent(content_->Object(), child);
}

void PageView::RemoveAllPageContent() {
  for (SceneObject* child : content_->Object().Children()) child->Destroy();
}

void PageView::ChangeHorizontalPage(int newPage) {
  // Compared before the index goes round, so that the side fits the step: after page 2 of three, 3
  // comes in from the right and then becomes 0. The same page gives no sound and no jump, but the
  // callback is still called.
  if (newPage != CurrentHorizontalPage) {
    AudioManager::PlayAudioEvent(SE::PAGING);
    Displace({newPage < CurrentHorizontalPage ? -LayoutUtils::STAGE_W : LayoutUtils::STAGE_W, 0});
  }
  CurrentHorizontalPage = newPage < 0 ? TotalHorizontalPage - 1 : newPage >= TotalHorizontalPage ? 0 : newPage;
  Settle(PAGE_TURN_SECONDS);
  dots_->SetSelectedIndex(CurrentHorizontalPage);
  ArrowVisible(true);
  if (onHorizontalPage_) onHorizontalPage_();
}

// These pages do not go round, and newPage is taken as it is; OnSwipe keeps it between 1 and the
// total.
void PageView::ChangeVerticalPage(int newPage) {
  if (newPage != CurrentVerticalPage) {
    AudioManager::PlayAudioEvent(SE::PAGING);
    Displace({0, newPage < CurrentVerticalPage ? -LayoutUtils::STAGE_H : LayoutUtils::STAGE_H});
  }
  CurrentVerticalPage = newPage;
  Settle(PAGE_TURN_SECONDS);
  if (onVerticalPage_) onVerticalPage_();
}

void PageView::ArrowVisible(bool isVisible) {
  for (const char* arrow : {"LeftButton", "RightButton"})
    ListedNode(Object(), arrow).SetActive(isVisible && TotalHorizontalPage != 1);
  PageControlVisible(isVisible);
}

void PageView::PageControlVisible(bool isVisible) {
  dots_->Object().SetActive(isVisible && TotalHorizontalPage > 1);
}

Rectangle PageView::ContentRectExceptPageControlHeight(Rectangle rect, float topInset, float bottomInset,
                                                       float pageControlBottomMargin) {
  // At a scale of 1, insets of 100 and 50 with a margin of 20 move y down by 120 and take 170 off
  // the height.
  const float scale = LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR, top = (topInset + pageControlBottomMargin) * scale;
  rect.y += top;
  rect.height -= top + bottomInset * scale;
  return rect;
}

void PageView::OnSwipe(bool isVertical, Vector2 way, GestureType gesture) {
  using enum GestureType;
  if (!SwipeEnabled || ApplicationLock::IsLocked() || (isVertical ? TotalVerticalPage : TotalHorizontalPage) <= 1)
    return;
  if (gesture == MOVING_FINGER) {
    Displace(isVertical ? Vector2{0, way.y} : Vector2{way.x, 0});
    // The dots fade while the finger goes up or down: half gone at 25 pixels, wholly from 50 on.
    dots_->SetAlpha(isVertical ? 1 - std::min(std::abs(way.y) * 0.02f, 1.0f) : 1);
  } else if (!isVertical && (gesture == SWIPE_TO_LEFT || gesture == SWIPE_TO_RIGHT)) {
    ChangeHorizontalPage(CurrentHorizontalPage + (gesture == SWIPE_TO_LEFT ? 1 : -1));
  } else if (isVertical && gesture == SWIPE_TO_UP && CurrentVerticalPage < TotalVerticalPage) {
    ChangeVerticalPage(CurrentVerticalPage + 1);
  } else if (isVertical && gesture == SWIPE_TO_DOWN && CurrentVerticalPage > 1) {
    ChangeVerticalPage(CurrentVerticalPage - 1);
  } else {
    // Reached by a press, by too short a way, and by a swipe beyond the first or last of the
    // vertical pages.
    Settle(PAGE_RETURN_SECONDS);
  }
}

void PageView::Displace(Vector2 pixels) {
  const float unit = Canvas::REFERENCE_WIDTH / LayoutUtils::STAGE_W;
  // Counts a running slide as finished, or OnUpdate would pull the content away from the finger.
  settled_ = settleSeconds_;
  content_->SetAnchoredPosition({pixels.x * unit, -pixels.y * unit, 0});
}

void PageView::Settle(float seconds) {
  // The slide starts from where the content is now, so a new page must be displaced before this is
  // called.
  settlesFrom_ = content_->AnchoredPosition();
  settled_ = 0, settleSeconds_ = seconds;
  dots_->SetAlpha(0);
}

void PageView::OnUpdate() {
  if (settled_ >= settleSeconds_) return;
  settled_ += GameTime().DeltaTime();
  // The last frame counts as exactly 1, so the content ends at zero however long that frame was.
  const float share = settled_ >= settleSeconds_ ? 1 : EaseType::easeOutExpo(0, 1, settled_ / settleSeconds_);
  content_->SetAnchoredPosition(settlesFrom_ * (1 - share));
  dots_->SetAlpha(share);
}

}  // namespace game

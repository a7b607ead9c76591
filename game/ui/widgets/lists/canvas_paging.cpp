/*
 * Helpers for scrolled canvas content, each working on its own object. ScrollRectSnap and
 * PageController make at most one page step of a drag: the first slides the content to a multiple
 * of unit, the second puts it one page away and lets the elastic scroll rect bring it back.
 * InfiniteScroll reuses a fixed set of items for an endless row. The others pass drags on to the
 * objects above, tell which child is in view, and speed up fast flings.
 */
#include "game/ui/widgets/lists/canvas_paging.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/log.h"
#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"

namespace game {
namespace {

using Kind = PointerEvent::Kind;

bool IsDrag(Kind kind) {
  return kind == Kind::BEGIN_DRAG || kind == Kind::DRAG || kind == Kind::END_DRAG;
}

}  // namespace

// --- ScrollRectSnap

void ScrollRectSnap::Setup() {
  if (std::exchange(isSetUp_, true)) return;
  for (int i = 0; originalToggle && i < length; ++i) {
    SceneObject& mark = originalToggle->Object().Clone(originalToggle->Object().Parent());
    mark.SetActive(true);
    toggles_.emplace_back(mark.GetComponent<Toggle>());
    toggles_.back()->interactable = false;
  }
  const auto hook = [this](const Handle<Button>& button, int direction) {
    if (!button) return;
    button->onClick = [snap = Handle<ScrollRectSnap>(this), direction] {
      if (snap) snap->ScrollToNextIndex(direction);
    };
  };
  hook(prevButton, -1);
  hook(nextButton, 1);
  scroll_ = Object().GetComponent<ScrollRect>();
  SetTargetIndex(0);
}

int ScrollRectSnap::GetLoopIndex(int index, int max) {
  // The remainder of a negative index is not positive, hence the added max: -1 of 5 gives 4, and 7
  // gives 2.
  if (max != 0) return (index % max + max) % max;
  LogError("ゼロで割れません！！");
  return -1;
}

int ScrollRectSnap::GetCurrentIndex() const {
  if (unit <= 0) return 0;
  // Pages lie at -unit times their index, and the nearest is meant. With a unit of 100, x = -250
  // gives 2 and x = -251 gives ceil(2.01) = 3.
  return static_cast<int>(std::ceil((-unit / 2 - Content->AnchoredPosition().x) / unit));
}

void ScrollRectSnap::Aim(int index) {
  targetIndex = limited ? std::min(std::max(index, 0), length - 1) : index;
  // A running snap is ended first, so that onScrollPage hears of its end before a new one begins.
  StopScrolling();
}

void ScrollRectSnap::MoveTo(float x) {
  Content->SetAnchoredPosition({x, Content->AnchoredPosition().y, 0});
}

void ScrollRectSnap::SetTargetIndex(int index) {
  Aim(index);
  MoveTo(-unit * static_cast<float>(targetIndex));
  Publish();
}

void ScrollRectSnap::ScrollToTargetIndex(int index) {
  if (!IsActiveAndEnabled()) return SetTargetIndex(index);  // nobody sees the way
  Aim(index);
  way_ = StartRoutine(Snap());
  Publish();
}

Steps ScrollRectSnap::Snap() {
  isSnapping_ = true;
  // OnPointer and IsAutoReady read this switch, so neither a drag nor an automatic turn begins
  // during a snap.
  if (scroll_) scroll_->SetEnabled(false);
  if (onScrollPage) onScrollPage(true);
  const float from = Content->AnchoredPosition().x, to = -unit * static_cast<float>(targetIndex);
  // The time grows with the way: at 0.2 a unit, two units take 0.4 seconds. Without a way or a
  // unit it is 0, and the loop with its division is skipped.
  const float duration = unit > 0 ? durationPerUnit * std::abs(to - from) / unit : 0;
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += GameTime().DeltaTime();
    MoveTo(from + (to - from) * curve.At(elapsed / duration));
    co_yield NEXT_FRAME;
  }
  MoveTo(to);
  EndSnap();
}

void ScrollRectSnap::EndSnap() {
  isSnapping_ = false;
  if (scroll_) scroll_->SetEnabled(true);
  if (onScrollPage) onScrollPage(false);
}

void ScrollRectSnap::StopScrolling() {
  if (!isSnapping_) return;
  // A stopped routine does not reach its own EndSnap, so that is called here.
  StopRoutine(way_);
  EndSnap();
}

void ScrollRectSnap::Publish() {
  if (prevButton) prevButton->Object().SetActive(!limited || targetIndex != 0);
  if (nextButton) nextButton->Object().SetActive(!limited || targetIndex != length - 1);
  // With a length of 5, an unlimited target of 7 is told as page 2; targetIndex stays 7, so the
  // content moves on in the same direction.
  const int page = limited ? targetIndex : GetLoopIndex(targetIndex, length);
  for (size_t i = 0; i < toggles_.size(); ++i)
    if (toggles_[i]) toggles_[i]->SetIsOn(static_cast<int>(i) == page);
  if (onTargetChanged) onTargetChanged(page);
}

bool ScrollRectSnap::IsAutoReady() const {
  return length > 1 && scroll_ && scroll_->IsEnabled() && !isDragging_;
}

void ScrollRectSnap::OnUpdate() {
  // A frame that is not ready starts the wait anew, so a full autoTime follows each drag or snap.
  waited_ = autoTime > 0 && IsAutoReady() ? waited_ + GameTime().DeltaTime() : 0;
  if (waited_ == 0 || waited_ <= autoTime) return;
  waited_ = 0;
  ScrollToNextIndex(1);
}

void ScrollRectSnap::OnDisable() {
  waited_ = 0;
  // A drag that is cut off goes back to targetIndex, which only its end would have changed.
  // isSnapping_ then stays set until OnEnable, where EndSnap gives the late notice.
  if (!std::exchange(isDragging_, false) && !isSnapping_) return;
  // Nobody would bring the page there any more. Who listens may be going away, too, and hears of it when this is back.
  isSnapping_ = true;
  StopRoutine(way_);
  MoveTo(-unit * static_cast<float>(targetIndex));
  if (scroll_) scroll_->SetEnabled(true);
}

void ScrollRectSnap::OnEnable() {
  if (isSnapping_) EndSnap();
}

bool ScrollRectSnap::Takes(Kind kind) const {
  return IsDrag(kind);
}

void ScrollRectSnap::OnPointer(const PointerEvent& event) {
  if (event.kind == Kind::BEGIN_DRAG && scroll_ && scroll_->IsEnabled()) {
    isDragging_ = true;
    beginDragPosition_ = event.position;
    beginDragIndex_ = GetCurrentIndex();
    if (onScrollPage) onScrollPage(true);
  }
  if (event.kind == Kind::END_DRAG && std::exchange(isDragging_, false)) {
    const float way = event.position.x - beginDragPosition_.x;
    // With a threshold of 50, a way of -80 gives 1, 80 gives -1, and 50 gives 0, which slides back
    // to the page where the drag began.
    const int step = std::abs(way) <= dragThreshold ? 0 : way > 0 ? -1 : 1;
    ScrollToTargetIndex(beginDragIndex_ + step);
  }
}

// Callbacks, marks and the state of a drag or snap are not taken over, so the copy needs a Setup
// of its own.
void ScrollRectSnap::CopyFrom(const ScrollRectSnap& original, const Copies& copies) {
  unit = original.unit;
  length = original.length;
  limited = original.limited;
  dragThreshold = original.dragThreshold;
  durationPerUnit = original.durationPerUnit;
  curve = original.curve;
  autoTime = original.autoTime;
  Content = copies(original.Content);
  prevButton = copies(original.prevButton);
  nextButton = copies(original.nextButton);
  originalToggle = copies(original.originalToggle);
}

// --- InfiniteScroll

void InfiniteScroll::SetUp(Component& (*find)(SceneObject&), const std::function<void(Component&)>& setUp,
                           Update update) {
  if (std::exchange(isSetUp_, true)) return;
  update_ = std::move(update);
  for (int i = 0; i < instantateItemCount; ++i) {
    SceneObject& copy = originalItem->Object().Clone(originalItem->Object().Parent());
    copy.name = "item " + std::to_string(i);
    copy.SetActive(true);
    const Item& item = items_.emplace_back(Item{&RectOf(copy), &find(copy)});
    item.rect->SetAnchoredPosition({originalItem->Size().x * static_cast<float>(i), 0, 0});
    setUp(*item.component);
    update_(i, *item.component);
  }
}

void InfiniteScroll::OnStart() {
  Setup<CanvasRect>(nullptr, nullptr);
}

void InfiniteScroll::Show(const Item& item, int index) {
  item.rect->SetAnchoredPosition({originalItem->Size().x * static_cast<float>(index), 0, 0});
  if (item.component) update_(index, *item.component);
}

void InfiniteScroll::OnLateUpdate() {
  const float width = originalItem->Size().x, x = content->AnchoredPosition().x;
  // With a width of 0 the loops below could run for ever, as filledSize_ would not change.
  if (width <= 0 || items_.empty()) return;
  // Say width 100, offset 0, five items, and both counters at 0. At x = -130 the first item goes
  // to the end as index 5 and filledSize_ becomes 100; -30 ends the loop. Back at x = -90 the same
  // item returns to the front as index 0. A leap over several items takes several rounds.
  while (x + filledSize_ < -width - offset) {
    items_.splice(items_.end(), items_, items_.begin());
    filledSize_ += width;
    Show(items_.back(), currentItemIndex_++ + instantateItemCount);
  }
  while (x + filledSize_ > -offset) {
    items_.splice(items_.begin(), items_, std::prev(items_.end()));
    filledSize_ -= width;
    Show(items_.front(), --currentItemIndex_);
  }
}

void InfiniteScroll::CopyFrom(const InfiniteScroll& original, const Copies& copies) {
  instantateItemCount = original.instantateItemCount;
  offset = original.offset;
  originalItem = copies(original.originalItem);
  content = copies(original.content);
}

// --- PageController

void PageController::OnStart() {
  const auto hook = [this](const Handle<Button>& button, int x) {
    if (!button) return;
    button->onClick = [pages = Handle<PageController>(this), x] {
      if (pages) pages->ChangePage(x, 0);
    };
  };
  hook(prevButton, -1);
  hook(nextButton, 1);
}

void PageController::OnDisable() {
  if (scrollRect) UpdateScrollRect(true);  // the end of a drag would not be heard
}

void PageController::UpdateScrollRect(bool restricted) {
  scrollRect->horizontal = scrollRect->vertical = scrollRect->isElastic = restricted;
}

void PageController::ChangePage(int x, int y) {
  if (x != 0 || y != 0) {
    const Vector2 page = RectOf(Object()).Size();
    // With x = 1 and a page 800 wide the content is put at 800 and slides back to 0 as the new
    // page.
    scrollRect->content->SetAnchoredPosition({page.x * static_cast<float>(x), page.y * static_cast<float>(y), 0});
    AudioManager::PlayAudioEvent(SE::PAGING);
    if (OnPageChanged) OnPageChanged(x, y);
  }
  UpdateScrollRect(true);  // slides the content back to its place
}

bool PageController::Takes(Kind kind) const {
  // The press is taken, too, because start_ is set there and all ways are measured from it.
  return IsDrag(kind) || kind == Kind::POTENTIAL_DRAG;
}

void PageController::OnPointer(const PointerEvent& event) {
  const Vector2 way = event.position - start_;
  const float across = std::abs(way.x), along = std::abs(way.y);
  if (event.kind == Kind::POTENTIAL_DRAG) {
    direction_ = SwipeDirection::UNDETECTED;
    start_ = event.position;
  }
  // Not before: a mere tap must not keep a page from sliding back.
  if (event.kind == Kind::BEGIN_DRAG) UpdateScrollRect(false);
  if (event.kind == Kind::DRAG && direction_ == SwipeDirection::UNDETECTED) {
    // Equal sides, or an axis that is not allowed, leave the direction open: both axes stay off
    // and the next DRAG decides again.
    if (across < along && vertical) direction_ = SwipeDirection::VERTICAL;
    if (across > along && horizontal) direction_ = SwipeDirection::HORIZONTAL;
    scrollRect->vertical = direction_ == SwipeDirection::VERTICAL;
    scrollRect->horizontal = direction_ == SwipeDirection::HORIZONTAL;
  }
  if (event.kind != Kind::END_DRAG) return;
  int x = 0, y = 0;
  const float least = SwipeRecognizerSwf::SWIPE_DISTANCE();
  // The release must still agree with the chosen axis. On a screen 1000 wide, (-200, 40) gives x =
  // 1, but (-200, 250) after a horizontal start gives 0 and the page slides back.
  if (direction_ == SwipeDirection::HORIZONTAL && across > along && across > least) x = way.x < 0 ? 1 : -1;
  if (direction_ == SwipeDirection::VERTICAL && across < along && along > least) y = way.y < 0 ? 1 : -1;
  ChangePage(x, y);
}

void PageController::CopyFrom(const PageController& original, const Copies& copies) {
  scrollRect = copies(original.scrollRect);
  horizontal = original.horizontal;
  vertical = original.vertical;
  prevButton = copies(original.prevButton);
  nextButton = copies(original.nextButton);
}

// --- MultiScroll

void MultiScroll::OnEnable() {
  // Begins at the parent, for with its own object in the list OnPointer would call itself without
  // end.
  above_.clear();
  for (const SceneObject* object = Object().Parent(); object; object = object->Parent())
    for (Component* component : object->Components())
      if (dynamic_cast<PointerReceiver*>(component)) above_.emplace_back(component);
}

bool MultiScroll::Takes(Kind kind) const {
  return IsDrag(kind);
}

void MultiScroll::OnPointer(const PointerEvent& event) {
  // Walks through a copy, as a receiver may switch this off and on and so rebuild above_.
  for (const Handle<Component>& component : std::vector(above_)) {
    if (!component || !component->IsActiveAndEnabled()) continue;
    auto& receiver = dynamic_cast<PointerReceiver&>(*component);
    if (receiver.Takes(event.kind)) receiver.OnPointer(event);
  }
}

// --- ScrollFocus

void ScrollFocus::Collect() {
  targets_.clear();
  for (IFocusTarget* target : Object().GetComponentsInChildren<IFocusTarget>()) targets_.emplace_back(target);
  // Subscribed once only, so Collect may be called again whenever the children have changed.
  if (!scroll_) {
    scroll_ = Object().GetComponent<ScrollRect>();
    scrolled_ = scroll_->onValueChanged.Subscribe([this] {
      if (IsActiveAndEnabled()) Update();
    });
  }
  Update();
}

void ScrollFocus::Update() {
  const auto window = scroll_->viewport->WorldCorners();
  for (const auto& target : targets_) {
    CanvasRect* rect = target ? target->rectTransform() : nullptr;
    if (!rect) continue;
    const auto corners = rect->WorldCorners();
    // The first target with its middle inside the window gets the focus. In a window from 0 to
    // 600, a rect from 500 to 800 has its middle at 650 and does not.
    const float middle = (corners[0].y + corners[1].y) / 2;
    if (middle > window[0].y && middle < window[1].y) return Focus(target);
  }
  Focus(nullptr);
}

void ScrollFocus::Focus(Handle<IFocusTarget> target) {
  // focus_ changes before anybody is told, so a callback that leads back here finds the new state.
  const Handle<IFocusTarget> before = std::exchange(focus_, target);
  if (before == target) return;
  if (before) before->OnFocus(false);
  if (target) target->OnFocus(true);
}

// --- ScrollRectVelocityMultiplyer

bool ScrollRectVelocityMultiplyer::Takes(Kind kind) const {
  return IsDrag(kind);
}

void ScrollRectVelocityMultiplyer::OnPointer(const PointerEvent& event) {
  constexpr float FAST = 1000;  // units a second
  auto* scroll = event.kind == Kind::END_DRAG ? Object().GetComponent<ScrollRect>() : nullptr;
  // Only the vertical speed is judged, but the whole velocity is tripled: 1200 becomes 3600, while
  // 1000 stays.
  if (scroll && std::abs(scroll->velocity.y) > FAST) scroll->velocity = scroll->velocity * 3;
}

}  // namespace game

/*
 * Scrolls content in a window by finger, wheel, bar or call. Pointer events feed motion_, and a
 * routine steps it once a frame while it is moving; scroll_->y is the position, and range_, set
 * anew by SetContentSize, holds its ends. OnScroll passes changes on to the bar and to
 * ScrollCallback, while a dragged bar sends its share back to the view. ScrollContainerView puts a
 * single scaled content into such a view and replaces the view with each build.
 */
#include "game/ui/widgets/lists/scroll_view.h"

#include <algorithm>
#include <utility>

#include "game/base/waiting/routine_host.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {

using Pointer = PointerEvent::Kind;

ScrollView::ScrollView(float clipW, float clipH, float paddingTop, float paddingBottom, float paddingLeft)
    : container_(AddChild(std::make_shared<DisplayObjectContainer>())),
      maskRect_{0, 0, clipW, clipH},
      paddingTop_(paddingTop),
      paddingBottom_(paddingBottom),
      paddingLeft_(paddingLeft),
      contentSize_{clipW, clipH} {
  // Until SetContentSize is called both ends coincide, so there is nowhere to scroll.
  range_.top = range_.end = paddingTop;
  // Invisible and behind the items, it fills the window so that gaps between them still belong to
  // the container.
  draggableBase_ = container_->AddChild(LinkageSWF::CreateRect(clipW, clipH, {1, 1, 1, 1}));
  draggableBase_->alpha = 0;
  scroll_ = container_->AddChild(std::make_shared<DisplayObjectContainer>());
  scroll_->x = paddingLeft;
  scroll_->y = paddingTop;
  bar_ = AddChild(std::make_shared<ScrollBar>(*this, clipH - paddingTop - paddingBottom));
  bar_->x = clipW * 0.967f;
  bar_->y = paddingTop;
  addEventListener(Event::ADDED_TO_STAGE, [this] { OnAddedToStage(); });
}

void ScrollView::OnAddedToStage() {
  // Removes the stage listener too, so this setup runs for the first addition to the stage and is
  // not doubled by later ones.
  StopListening();
  update_ = EngineUtils::StartAsyncRoutine(UpdateTask(this));
  auto& trigger = DisplayObjectEventTrigger::Register(*container_);
  const auto listen = [&](Pointer kind, void (*act)(ScrollView&, float pointerY)) {
    trigger.AddListener(kind, [kind, act, view = Handle<ScrollView>(this)](const PointerEvent& event) {
      if (!view || !view->isEnabled_) return;
      // The latest pointer to press becomes the one that counts; moves and releases of others are
      // ignored.
      if (kind == Pointer::POTENTIAL_DRAG) view->finger_ = event.pointerId;
      if (event.pointerId == view->finger_) act(*view, DisplayObjectRaycaster::GetMousePosition(event).y);
    });
  };
  listen(Pointer::POTENTIAL_DRAG, [](ScrollView& view, float pointerY) { view.motion_.Press(pointerY); });
  listen(Pointer::DRAG, [](ScrollView& view, float pointerY) {
    // The bar and the callback follow with the next frame: Drag sets isMoving, and OnFrameChanged
    // then calls OnScroll even though Step holds the position.
    view.scroll_->y = view.motion_.Drag(view.range_, view.scroll_->y, pointerY);
  });
  listen(Pointer::END_DRAG, [](ScrollView& view, float) { view.motion_.Release(); });
  listen(Pointer::UP, [](ScrollView& view, float) { view.motion_.Release(); });
  trigger.AddListener(Pointer::WHEEL, [view = Handle<ScrollView>(this)](const PointerEvent& event) {
    if (!view || !view->isEnabled_) return;
    // Brings the wheel's step into the view's own units: a delta of 30 at scale 1.5 moves the
    // content by 20.
    const float y = view->ScrollY() - event.delta.y / view->fullMatrix().ScaleY();
    view->SetScrollY(y);
    // SetScrollY runs ScrollCallback, which may destroy the view, hence the second test of the
    // handle. y is still unclamped: with the end at -410, a wish for -430 puts the content at
    // -411, and motion_ then brings it back.
    if (!view || !view->range_.isRequired || !view->range_.IsPastEnd(y)) return;
    view->scroll_->y = view->range_.end - 1;  // as a pull past the end, for which lists load their next page
    view->motion_.isMoving = true;
    view->OnScroll();
  });
}

void ScrollView::StopListening() {
  removeAllEventListeners(Event::ADDED_TO_STAGE);
  EngineUtils::StopAsyncRoutine(std::exchange(update_, nullptr));
  DisplayObjectEventTrigger::Unregister(*this);
  DisplayObjectEventTrigger::Unregister(*container_);
}

Steps ScrollView::UpdateTask(Handle<ScrollView> view) {
  // The handle is tested anew each frame, so the routine ends by itself once the view is gone.
  while (view) {
    view->OnFrameChanged();
    co_yield NEXT_FRAME;
  }
}

void ScrollView::OnFrameChanged() {
  // Otherwise speed left from a flick would pull the content away from where the bar puts it.
  if (bar_->Dragging) motion_.StopCoasting();
  if (!isEnabled_ || !motion_.isMoving) return;
  scroll_->y = motion_.Step(range_, scroll_->y);
  OnScroll();
}

void ScrollView::OnScroll() {
  bar_->Update(Percent());
  const auto callback = ScrollCallback;  // it may replace itself
  if (callback) callback(ScrollY());
}

void ScrollView::AddItem(const std::shared_ptr<DisplayObject>& item) {
  scroll_->AddChild(item);
  items_.push_back(item);
}

void ScrollView::AddItem(const std::shared_ptr<DisplayObject>& item, float scale, bool toCenter) {
  AddItem(item);
  Scale(*item, scale);
  // Has to follow Scale, since the width counts as scaled.
  if (toCenter) item->x = (maskRect_.width - item->width()) / 2;
}

void ScrollView::RemoveItem(const std::shared_ptr<DisplayObject>& item) {
  scroll_->RemoveChild(item);
  std::erase(items_, item);
}

void ScrollView::SetContentSize(float width, float height) {
  contentSize_ = {width, height};
  // The range comes first: the bar's visibility, the thumb's size and the step in Scroll all
  // depend on it.
  range_ = ScrollRange(maskRect_.height, height, paddingTop_, paddingBottom_);
  SetScrollBarHidden(!range_.isRequired);
  // Keeps the thumb big enough to grab: content twenty times as long as the view would give 0.05,
  // but the thumb takes a fifth of the bar.
  bar_->UpdateThumbSize(std::max(range_.visibleShare, 0.2f));
  Scroll();
}

void ScrollView::SetContentSize(float width, float height, bool scrollBarHidden) {
  SetContentSize(width, height);
  // Comes second, because the call above shows or hides the bar by the content's length.
  SetScrollBarHidden(scrollBarHidden);
}

void ScrollView::SetMaskEnabled(bool enabled) {
  container_->clipEnabled = enabled;
  if (!enabled) return;
  container_->clipRect = maskRect_;
  if (!FitMaskWidthToStageWidthFlag) return;
  // Widens the clip to the stage and centres it on the view: a mask of 600 on a stage of 800 gets
  // x = -100 and width 800.
  container_->clipRect.x = (maskRect_.width - LayoutUtils::STAGE_W) / 2;
  container_->clipRect.width = LayoutUtils::STAGE_W;
}

void ScrollView::SetScrollY(float y) {
  motion_.StopCoasting();
  // A running ScrollTo would overwrite the position in its next update.
  RemoveTweens(scroll_.get());
  scroll_->y = range_.Clamp(y);
  OnScroll();
}

TweenHandle ScrollView::ScrollTo(float toY, float time, std::string_view easing) {
  const auto tell = [view = Handle<ScrollView>(this)] {
    if (view) view->OnScroll();
  };
  // The target is clamped to the range of this moment; content that changes its size during the
  // tween does not correct it. The handle in tell covers a view that goes before the tween ends.
  return MoveTo(scroll_->x, range_.Clamp(toY), time, scroll_.get(), 0, false, easing)->OnUpdate(tell)->OnComplete(tell);
}

void ScrollView::SetScrollEnabled(bool enabled) {
  // While disabled, the view ignores the event that would end the press, and motion_ would stay
  // pressed after it is enabled again.
  if (!enabled) motion_.Release();
  isEnabled_ = enabled;
  SetScrollBarHidden(!enabled);
}

void ScrollView::Scroll() {
  // Takes one step at once instead of waiting for the next frame; content left outside a new range
  // begins its way back here.
  motion_.isMoving = true;
  OnFrameChanged();
}

void ScrollView::SetScrollBarHidden(bool hidden) {
  isBarHidden_ = hidden;
  bar_->visible = !hidden;
  // Starts from the padding each time, so repeated calls do not add up. A visible bar shifts the
  // content left, by 20 scaled units unless OffsetXByScrollBar says otherwise.
  scroll_->x = paddingLeft_;
  if (!hidden) scroll_->x -= OffsetXByScrollBar != 0 ? OffsetXByScrollBar : 20 * RESIZED_SCALE();
}

float ScrollView::ScrollBarX() const {
  return bar_->x;
}

void ScrollView::SetScrollBarX(float x) {
  bar_->x = x;
}

void ScrollView::DestroyItems() {
  // Items of other classes are merely let go.
  for (const auto& item : std::exchange(items_, {}))
    if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(item.get())) view->Destroy();
}

void ScrollView::Destroy() {
  // Cleared first, so that nothing below can call back into the owner.
  ScrollCallback = nullptr;
  bar_->Destroy();
  bar_->RemoveFromParent();
  StopListening();
  RemoveTweens(scroll_.get());
  DestroyItems();
  draggableBase_->RemoveFromParent();
  AppDisplayObjectContainer::Destroy();
}

// --- ScrollBar

ScrollBar::ScrollBar(ScrollView& view, float toHeight)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "ScrollBar")),
      view_(&view),
      container_(AsMovieClip(Asset(), "container_mc")),
      thumb_(AsMovieClip(container_, "thumb_mc")),
      track_(AsMovieClip(container_, "track_mc")),
      area_(AsMovieClip(container_, "area_mc")),
      height_(toHeight) {
  area_->alpha = 0;
  ResizeToScale(ScrollView::RESIZED_SCALE());
  auto& trigger = DisplayObjectEventTrigger::Register(*this);
  const auto listen = [&](Pointer kind, void (*act)(ScrollBar&, Vector2 pointer)) {
    trigger.AddListener(kind, [act, bar = Handle<ScrollBar>(this)](const PointerEvent& event) {
      if (bar) act(*bar, DisplayObjectRaycaster::GetMousePosition(event));
    });
  };
  listen(Pointer::DOWN, [](ScrollBar& bar, Vector2 pointer) { bar.OnStartDrag(pointer); });
  listen(Pointer::POTENTIAL_DRAG, [](ScrollBar& bar, Vector2 pointer) { bar.OnStartDrag(pointer); });
  listen(Pointer::DRAG, [](ScrollBar& bar, Vector2 pointer) { bar.OnDrag(pointer); });
  listen(Pointer::END_DRAG, [](ScrollBar& bar, Vector2) { bar.OnEndDrag(); });
  listen(Pointer::UP, [](ScrollBar& bar, Vector2) { bar.OnEndDrag(); });
  ChangeScrollBarColor(0xD8CBAE);
}

void ScrollBar::ResizeToScale(float toScale) {
  scale_ = toScale;
  // The end pieces keep their proportions and the middle fills the rest: a length of 300 with ends
  // of 10 gives a middle of 280 and the bottom at 290. A length shorter than the ends leaves the
  // middle at zero.
  const auto stack = [&](const std::shared_ptr<MovieClip>& pieces, float length) {
    const auto top = AsMovieClip(pieces, "top_mc"), middle = AsMovieClip(pieces, "middle_mc"),
               bottom = AsMovieClip(pieces, "bottom_mc");
    for (const auto& piece : {top, middle, bottom}) Scale(*piece, toScale);
    middle->y = top->height();
    middle->SetHeight(std::max(length - top->height() - bottom->height(), 0.0f));
    bottom->y = middle->y + middle->height();
  };
  stack(track_, height_);
  stack(thumb_, height_ * thumbScale_);
  // Ten times as wide as the track and invisible, it makes the thin bar easier to hit; it is
  // measured after the track has been scaled.
  area_->SetWidth(track_->width() * 10);
  area_->SetHeight(track_->height());
}

void ScrollBar::UpdateThumbSize(float thumbScale) {
  thumbScale_ = thumbScale;
  ResizeToScale(scale_);
}

void ScrollBar::Update(float percent) {
  // While the thumb is held it follows the pointer, and reports from the view must not move it.
  if (!Dragging) thumb_->y = std::clamp(percent, 0.0f, 1.0f) * TotalDraggableHeight();
}

void ScrollBar::ChangeScrollBarColor(int colorHex) {
  container_->colorTransform = ColorUtils::HexToColor(colorHex);
}

void ScrollBar::SetThumbY(float y) {
  // The lower limit is applied last, so a thumb longer than its track rests at 0.
  thumb_->y = std::max(std::min(y, TotalDraggableHeight()), 0.0f);
}

void ScrollBar::OnStartDrag(Vector2 pointer) {
  Dragging = true;
  scaleX = 2.1f;
  // The thumb jumps to the pointer on the press already, before any movement.
  OnDrag(pointer);
}

void ScrollBar::OnDrag(Vector2 pointer) {
  if (!Dragging || !view_) return;
  // Centres the thumb on the pointer: at 130, a thumb of 60 goes to 100, which is half of a
  // draggable height of 200. The test below avoids dividing by zero when the thumb fills the
  // track.
  SetThumbY(globalToLocal(pointer).y - thumb_->height() / 2);
  if (TotalDraggableHeight() > 0) view_->SetPercent(ThumbY() / TotalDraggableHeight());
}

void ScrollBar::OnEndDrag() {
  Dragging = false;
  scaleX = 1;
}

void ScrollBar::Destroy() {
  AppDisplayObjectContainer::Destroy();
  DisplayObjectEventTrigger::Unregister(*this);
}

// --- ScrollContainerView

ScrollContainerView::ScrollContainerView(float paddingTop, const Rectangle& contentRect)
    : ResizedScale(contentRect.width / LayoutUtils::PSD_W), paddingTop_(paddingTop), contentRect_(contentRect) {
  AddAsset();
}

void ScrollContainerView::Build(const std::shared_ptr<DisplayObject>& content, Vector2 contentSize) {
  content_ = content;
  // The size is given in design units: 600 by 2000 at scale 0.5 becomes 300 by 1000.
  AddScrollView(contentSize * ResizedScale);
}

void ScrollContainerView::AddScrollView(Vector2 contentSize) {
  // Destroys the former content too if it is an AppDisplayObjectContainer, so each Build needs a
  // fresh one.
  RemoveScrollView();
  view_ = std::make_shared<ScrollView>(contentRect_.width, contentRect_.height, paddingTop_);
  if (content_) view_->AddItem(content_, ResizedScale, true);
  view_->SetContentSize(contentSize.x, contentSize.y, true);
  // At index 0 it lies beneath whatever else the asset holds.
  Asset()->AddChildAt(view_, 0);
  view_->x = contentRect_.x;
  view_->y = contentRect_.y;
}

void ScrollContainerView::RemoveScrollView() {
  if (!view_) return;
  view_->Destroy();
  view_->RemoveFromParent();
  view_ = nullptr;
}

void ScrollContainerView::SetScrollY(float y) {
  if (view_) view_->SetScrollY(y);
}

void ScrollContainerView::Destroy() {
  RemoveScrollView();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game

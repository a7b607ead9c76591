// The scroller of the vector screens: a window over content that is longer than it, with a bar at its right edge.
//
//   auto list = std::make_shared<ScrollView>(rect.width, rect.height);
//   list->AddItem(rules);
//   list->SetContentSize(rect.width, rules->height());
//   list->SetMaskEnabled(true);
//
// The scroll position is the content's y: PaddingTop at the beginning, down to MinScrollY at the end. Everything is in
// stage units, speeds are per frame.
#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <string_view>
#include <vector>

#include "game/base/view/layout_utils.h"
#include "game/ui/widgets/lists/scroll_motion.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class ScrollBar;

class ScrollView : public AppDisplayObjectContainer {
 public:
  static constexpr float TOP = std::numeric_limits<float>::max();  // as a scroll position: the beginning
  static float RESIZED_SCALE() { return LayoutUtils::MIN_SCALE; }

  ScrollView(float clipW, float clipH, float paddingTop = 0, float paddingBottom = 0, float paddingLeft = 0);

  // --- What it shows
  void AddItem(const std::shared_ptr<DisplayObject>& item);
  void AddItem(const std::shared_ptr<DisplayObject>& item, float scale, bool toCenter = false);
  void RemoveItem(const std::shared_ptr<DisplayObject>& item);
  const std::vector<std::shared_ptr<DisplayObject>>& ScrollItems() const { return items_; }
  DisplayObjectContainer& ScrollContainer() const { return *scroll_; }
  DisplayObject& DraggableBaseView() const { return *draggableBase_; }  // unseen, takes the drags between the items

  Vector2 ContentSize() const { return contentSize_; }
  void SetContentSize(float width, float height);  // shows the bar when there is something to scroll
  void SetContentSize(float width, float height, bool scrollBarHidden);
  const Rectangle& MaskRect() const { return maskRect_; }
  float TotalContentHeight() const { return range_.length; }
  bool ScrollRequired() const { return range_.isRequired; }
  bool MaskEnabled() const { return container_->clipEnabled; }
  void SetMaskEnabled(bool enabled);         // cuts off what lies outside the window
  bool FitMaskWidthToStageWidthFlag = true;  // only above and below it; counts when the mask is switched on

  // --- The position
  float ScrollY() const { return scroll_->y; }
  void SetScrollY(float y);  // ends all motion
  float Percent() const { return range_.ShareOf(ScrollY()); }
  void SetPercent(float percent) { SetScrollY(PaddingTop() - TotalScrollHeight() * percent); }
  // Told to ScrollCallback all the way. "easeOutExpo" and the like.
  TweenHandle ScrollTo(float toY, float time, std::string_view easing);
  float ConvertValidScrollY(float to) const { return range_.Clamp(to); }
  float MaxScrollY() const { return range_.top; }
  float MinScrollY() const { return range_.end; }
  float TotalScrollHeight() const { return range_.Hidden(); }
  bool IsMaxScrollY() const { return range_.IsBeforeTop(ScrollY()); }  // pulled past the beginning
  bool IsMinScrollY() const { return range_.IsPastEnd(ScrollY()); }    // pulled past the end
  float PaddingTop() const { return paddingTop_; }
  float PaddingBottom() const { return paddingBottom_; }
  float PaddingLeft() const { return paddingLeft_; }

  // --- Motion
  std::function<void(float scrollY)> ScrollCallback;
  bool ScrollEnabled() const { return isEnabled_; }
  void SetScrollEnabled(bool enabled);  // shows or hides the bar, too
  bool Scrolling() const { return motion_.isMoving; }
  void Scroll();  // one step now
  void StopScroll() { motion_.StopCoasting(); }
  void SetScrollVelocity(float distance) { motion_.Push(distance); }  // as a drag step of that length does

  // --- The bar
  bool ScrollBarHidden() const { return isBarHidden_; }
  void SetScrollBarHidden(bool hidden);
  float ScrollBarX() const;
  void SetScrollBarX(float x);
  float OffsetXByScrollBar = 0;  // how far the content gives way to the bar; 0: 20 x RESIZED_SCALE

  void Destroy() override;

 protected:
  virtual void OnScroll();  // whenever the position may have changed
  virtual void DestroyItems();
  ScrollBar& Bar() const { return *bar_; }

 private:
  static Steps UpdateTask(Handle<ScrollView> view);
  void OnAddedToStage();
  void OnFrameChanged();
  void StopListening();

  std::shared_ptr<DisplayObjectContainer> container_, scroll_;
  std::shared_ptr<DisplayObject> draggableBase_;
  std::shared_ptr<ScrollBar> bar_;
  std::vector<std::shared_ptr<DisplayObject>> items_;
  Rectangle maskRect_;
  float paddingTop_, paddingBottom_, paddingLeft_;
  Vector2 contentSize_;
  ScrollRange range_;
  ScrollMotion motion_;
  int64_t finger_ = 0;  // of several, the last one that came moves the content
  bool isEnabled_ = true, isBarHidden_ = false;
  RoutineHandle update_;
};

// Shows how much of the content is seen, and can be dragged itself.
class ScrollBar : public AppDisplayObjectContainer {
 public:
  ScrollBar(ScrollView& view, float toHeight);

  bool Dragging = false;
  void ResizeToScale(float toScale);
  void UpdateThumbSize(float thumbScale);  // its share of the track
  void Update(float percent);              // does nothing while it is held
  void ChangeScrollBarColor(int colorHex);
  float ThumbY() const { return thumb_->y; }
  void SetThumbY(float y);
  float TotalDraggableHeight() const { return track_->height() - thumb_->height(); }
  void Destroy() override;

 private:
  void OnStartDrag(Vector2 pointer);
  void OnDrag(Vector2 pointer);
  void OnEndDrag();

  Handle<ScrollView> view_;
  std::shared_ptr<MovieClip> container_, thumb_, track_, area_;
  float height_, scale_ = 1, thumbScale_ = 0.4f;
};

// One ready-made clip of a screen in a scroll view.
class ScrollContainerView : public AppDisplayObjectContainer {
 public:
  ScrollContainerView(float paddingTop, const Rectangle& contentRect);

  float ResizedScale;
  void Build(const std::shared_ptr<DisplayObject>& content, Vector2 contentSize);  // in units of the design
  void AddScrollView(Vector2 contentSize);
  void RemoveScrollView();
  float ScrollY() const { return view_ ? view_->ScrollY() : ScrollView::TOP; }
  void SetScrollY(float y);
  void ScrollToTop() { SetScrollY(ScrollView::TOP); }
  void Destroy() override;

 private:
  float paddingTop_;
  Rectangle contentRect_;
  std::shared_ptr<ScrollView> view_;
  std::shared_ptr<DisplayObject> content_;
};

}  // namespace game

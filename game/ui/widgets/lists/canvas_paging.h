// What canvas screens put beside a ScrollRect to page, to scroll without an end, and to follow what is seen. All but
// the callbacks is set in the screens' templates.
#pragma once

#include <functional>
#include <list>
#include <string>
#include <vector>

#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/run/curve.h"
#include "game/base/names.h"
#include "game/ui/widgets/input/swipe_recognizer.h"

namespace game {

// Pages side by side: the content comes to rest on one of them. Without limits the last is followed by the first.
class ScrollRectSnap : public Component, public PointerReceiver {
 public:
  float unit = 0;  // the width of a page
  int length = 0;  // how many there are
  bool limited = false;
  float dragThreshold = 0;    // pixels that a drag to the next page is longer than
  float durationPerUnit = 0;  // seconds that the way of one page takes
  AnimationCurve curve{{{0, 0}, {1, 1}}};
  float autoTime = 0;  // seconds until the next page comes by itself; 0: never
  Handle<CanvasRect> Content;
  Handle<Button> prevButton, nextButton;
  Handle<Toggle> originalToggle;  // the template of the marks that show the page

  std::function<void(int page)> onTargetChanged;
  std::function<void(bool isScrolling)> onScrollPage;  // a drag or a way begins, or it has ended

  int targetIndex = 0;  // the page shown or on its way; beyond the pages where these go round

  void Setup();  // once; before the first frame at the latest
  void SetTargetIndex(int index);
  void ScrollToTargetIndex(int index);
  void ScrollToNextIndex(int direction) { ScrollToTargetIndex(GetCurrentIndex() + direction); }
  int GetCurrentIndex() const;  // the nearest page
  void StopScrolling();         // where it is
  bool IsAutoReady() const;
  // Within 0 and max - 1; -1 where there is none.
  static int GetLoopIndex(int index, int max);

  bool Takes(PointerEvent::Kind kind) const override;
  bool Follows(Vector2 way) const override { return IsAcross(way); }
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const ScrollRectSnap& original, const Copies& copies);

 private:
  void OnStart() override { Setup(); }
  void OnUpdate() override;
  void OnEnable() override;
  void OnDisable() override;
  Steps Snap();
  void EndSnap();
  void Aim(int index);
  void MoveTo(float x);
  void Publish();

  std::vector<Handle<Toggle>> toggles_;
  Handle<ScrollRect> scroll_;
  RoutineHandle way_;
  Vector2 beginDragPosition_;
  int beginDragIndex_ = 0;
  bool isDragging_ = false, isSnapping_ = false, isSetUp_ = false;
  float waited_ = 0;
};

// A row without an end: copies of one item that show ever other indexes, negative ones to the left of the first.
class InfiniteScroll : public Component {
 public:
  int instantateItemCount = 0;      // how many copies there are
  float offset = 0;                 // kept filled to the left of the window
  Handle<CanvasRect> originalItem;  // the template, inside the content
  Handle<CanvasRect> content;

  // Once: what nobody sets up shows only its copies. T is the component of an item that the callbacks want.
  template <class T>
  void Setup(std::function<void(T&)> setupCallback, std::function<void(int index, T&)> updateCallback) {
    SetUp([](SceneObject& item) -> Component& { return item.GetOrAddComponent<T>(); },
          [=](Component& item) {
            if (setupCallback) setupCallback(static_cast<T&>(item));
          },
          [=](int index, Component& item) {
            if (updateCallback) updateCallback(index, static_cast<T&>(item));
          });
  }
  void CopyFrom(const InfiniteScroll& original, const Copies& copies);

 private:
  using Update = std::function<void(int, Component&)>;
  struct Item {
    Handle<CanvasRect> rect;
    Handle<Component> component;
  };
  void SetUp(Component& (*find)(SceneObject&), const std::function<void(Component&)>& setUp, Update update);
  void Show(const Item& item, int index);
  void OnStart() override;
  void OnLateUpdate() override;

  std::list<Item> items_;  // from left to right
  float filledSize_ = 0;   // where the leftmost item stands
  int currentItemIndex_ = 0;
  Update update_;
  bool isSetUp_ = false;
};

// One page at a time: a swipe brings another content in from its side. A drag goes along one axis.
class PageController : public Component, public PointerReceiver {
 public:
  Handle<ScrollRect> scrollRect;  // shows the page
  bool horizontal = false, vertical = false;
  Handle<Button> prevButton, nextButton;
  std::function<void(int x, int y)> OnPageChanged;  // puts the neighbour's data into the content

  void ChangePage(int x, int y);  // (1, 0) is the next one to the right, (0, 1) the next one down
  void UpdateScrollRect(bool restricted);

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const PageController& original, const Copies& copies);

 private:
  void OnStart() override;
  void OnDisable() override;

  Vector2 start_;
  SwipeDirection direction_ = SwipeDirection::UNDETECTED;
};

// Passes the drags of its object on to everything above it that takes them. What only follows its own way needs none.
class MultiScroll : public Component, public PointerReceiver {
 public:
  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 private:
  void OnEnable() override;
  std::vector<Handle<Component>> above_;
};

struct IFocusTarget {
  virtual ~IFocusTarget() = default;
  virtual CanvasRect* rectTransform() = 0;  // null: it cannot be in focus now
  virtual void OnFocus(bool hasFocus) = 0;
};

// Tells the first item of a vertical list whose middle is in the window that it is in focus.
class ScrollFocus : public Component {
 public:
  void Collect();  // after items have come

 private:
  void OnEnable() override { Collect(); }
  void OnDisable() override { Focus(nullptr); }
  void Update();
  void Focus(Handle<IFocusTarget> target);

  std::vector<Handle<IFocusTarget>> targets_;
  Handle<ScrollRect> scroll_;
  Subscription scrolled_;
  Handle<IFocusTarget> focus_;
};

// Fast flicks go three times as far.
class ScrollRectVelocityMultiplyer : public Component, public PointerReceiver {
 public:
  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;
};

}  // namespace game

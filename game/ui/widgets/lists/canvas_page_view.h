// Pages of a canvas screen that are turned by swipes and arrows. The bundle "ui/pages" has a template.
#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/pointer.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/input/swipe_recognizer.h"

namespace game {

// Tells the drags on its element. Ways are pixels, y downwards.
class SwipeRecognizer : public Component, public PointerReceiver {
 public:
  std::function<void(SwipeRecognizer&, Vector2 way, GestureType)> OnSwipe;
  bool IsVerticalSwipe() const { return direction_ == SwipeDirection::VERTICAL; }

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 private:
  Vector2 start_;
  SwipeDirection direction_ = SwipeDirection::UNDETECTED;
};

// The dots. Its container names the row "Content" and the "IndexTemplate"; that of a dot names its "Indicator" and
// lists two sprites: chosen and not.
class PageControl : public Component {
 public:
  using Style = PageControlSwf::Style;

  void Reload(int total, int index, Style style);  // adds the dots that are missing
  int SelectedIndex() const { return index_; }
  void SetSelectedIndex(int index);  // the nearest that there is
  void SetAlpha(float alpha) { Object().GetOrAddComponent<CanvasGroup>().alpha = alpha; }

 private:
  std::vector<ObjectRef> dots_;
  Style style_ = Style::DARK;
  int index_ = 0;
};

// Its container names "Content", "SwipeRecognizer", "PageControl", "LeftButton" and "RightButton". Pages side by side
// count from 0 and go round; those above each other count from 1.
class PageView : public Component {
 public:
  int CurrentHorizontalPage = 0, CurrentVerticalPage = 1, TotalHorizontalPage = 1, TotalVerticalPage = 1;
  bool SwipeEnabled = true;

  // The callbacks put the new page into the content.
  void Initialize(int currentHorizontal, int currentVertical, int totalHorizontal, int totalVertical,
                  PageControl::Style style, std::function<void()> onHorizontalPage,
                  std::function<void()> onVerticalPage = nullptr);
  void AddPageContent(SceneObject& child);
  void RemoveAllPageContent();
  void ChangeHorizontalPage(int newPage);
  void ChangeVerticalPage(int newPage);
  void ArrowVisible(bool isVisible);  // and the dots
  void PageControlVisible(bool isVisible);
  void ReloadPageControl() { dots_->Reload(TotalHorizontalPage, CurrentHorizontalPage, style_); }
  static Rectangle ContentRectExceptPageControlHeight(Rectangle rect, float topInset, float bottomInset,
                                                      float pageControlBottomMargin);

 private:
  void OnSwipe(bool isVertical, Vector2 way, GestureType gesture);
  void Displace(Vector2 pixels);
  void Settle(float seconds);
  void OnUpdate() override;

  Handle<CanvasRect> content_;
  Handle<PageControl> dots_;
  PageControl::Style style_ = PageControl::Style::DARK;
  std::function<void()> onHorizontalPage_, onVerticalPage_;
  Vector3 settlesFrom_;
  float settled_ = 0, settleSeconds_ = 0;
};

}  // namespace game

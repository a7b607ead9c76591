// The base of vector screens whose content is a row of pages, turned by swipes and arrows. Pages count from 1.
//
// A screen calls AddChildren when it builds its view, puts the current page in with AddPageContent, and exchanges it in
// UpdateHorizontalPage.
#pragma once

#include "game/ui/frame/app_view_controller.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/input/swipe_recognizer.h"

namespace game {

class PageViewController : public AppViewController {
 public:
  PageViewController(DisplayObjectContainer& container, int firstHorizontalPage, int firstVerticalPage,
                     game::Content::Name content = {}, std::optional<std::string> title = std::nullopt,
                     ScreenLook look = {});

  int CurrentHorizontalPage, CurrentVerticalPage;

  void Disappear(bool animated) override;
  void Destroy() override;

  void ChangeHorizontalPage(int newPage);  // wraps around
  void ChangeVerticalPage(int newPage);    // neither wraps nor stops
  void NextHorizontalPage() { ChangeHorizontalPage(CurrentHorizontalPage + 1); }
  void PrevHorizontalPage() { ChangeHorizontalPage(CurrentHorizontalPage - 1); }
  void NextVerticalPage() { ChangeVerticalPage(CurrentVerticalPage + 1); }
  void PrevVerticalPage() { ChangeVerticalPage(CurrentVerticalPage - 1); }
  Vector2 CurrentPageViewPosition() const;  // from its place of rest

 protected:
  virtual void AddChildren();  // again: anew, with an empty page
  virtual void RemoveChildren();
  virtual int GetTotalHorizontalPages() const { return 0; }
  virtual int GetTotalVerticalPages() const { return 0; }
  virtual void UpdateHorizontalPage();  // the page has changed; overrides call it, too
  virtual void UpdateVerticalPage() {}
  virtual void UpdateSwipeTransition();  // the page has moved

  virtual bool HorizontalPageRotationEnabled() const { return true; }
  virtual bool SendPageViewToBackFlag() const { return true; }
  virtual bool GetHorizontalSwipeEnabled() const;
  virtual bool GetVerticalSwipeEnabled() const;
  virtual Rectangle GetDraggableRect() const;
  virtual PageControlSwf::Style GetPageControlStyle() const { return PageControlSwf::Style::DARK; }
  virtual std::shared_ptr<AbstractPageControl> CreatePageControl(int total, PageControlSwf::Style style) const;

  void AddPageContent(const std::shared_ptr<DisplayObject>& content);
  void RemovePageContent(const std::shared_ptr<DisplayObject>& content);
  void HidePageView();
  void ArrowVisible(bool visible);  // and the dots
  void PagaControllVisible(bool visible);
  void ReloadPageControl();
  void SetPageControlY(float toY, float offsetY);  // of their lower edge
  Rectangle ContentRectExceptPageControlHeight(Rectangle rect, float topInset, float bottomInset,
                                               float pageControlBottomMargin) const;

  bool swipeEnabled_ = true;

 private:
  struct Arrow {
    std::shared_ptr<MovieClip> clip;
    std::shared_ptr<UIButtonSwf> button;
  };

  Arrow AddArrow(std::string_view symbol, float x, int step);
  void UpdateHorizontalArrows();
  void AnimatePageViewToZero(float duration);
  void SlideIn(float DisplayObject::*axis, int step, float distance);
  void Drag(float DisplayObject::*axis, float way);
  void OnHorizontalSwipe(float way, GestureType gesture);
  void OnVerticalSwipe(float way, GestureType gesture);

  std::shared_ptr<DisplayObjectContainer> pageContainer_;
  std::shared_ptr<AppDisplayObjectContainer> pageView_;
  std::shared_ptr<AbstractPageControl> pageControl_;
  std::shared_ptr<SwipeRecognizerSwf> swipeRecognizer_;
  Arrow left_, right_;
};

}  // namespace game

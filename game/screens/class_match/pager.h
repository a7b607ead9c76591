// Two pages side by side, between which the player swipes or steps.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/ui/widgets/views/view.h"

namespace game {

class SwipeRecognizerSwf;
enum class GestureType;

// Pagers may lie in the pages of others. All of a screen share one of these: the innermost hears a touch first, and it
// alone follows that touch.
struct ClassMatchPageManager {
  const void* owner = nullptr;
  std::int64_t touchFrame = -1;  // in which the last touch began
};

class ClassMatchPageView : public AppDisplayObjectContainer {
 public:
  // It owns its pages.
  ClassMatchPageView(int startPage, std::vector<std::shared_ptr<AppDisplayObjectContainer>> pages, Vector2 pageSize,
                     std::shared_ptr<ClassMatchPageManager> manager, float arrowY, float arrowScale);

  std::function<void()> MovingCallback;                 // the finger moves the pages
  std::function<void(int page)> ChangePageCallback;     // it has left for another page
  std::function<void(int page)> SlideCompleteCallback;  // and come to rest, perhaps where it was

  int CurrentPage() const { return page_; }  // from 1
  void ChangePage(int page);

 private:
  std::shared_ptr<MovieClip> AddArrow(const char* symbol, int step, float x, float y, float scale);
  void SlideTo(int page);
  void UpdateArrows();
  void OnSwipe(const SwipeRecognizerSwf& recognizer, Vector2 way, GestureType gesture);
  float PlaceOf(int page) const { return -pageSize_.x * static_cast<float>(page - 1); }

  Vector2 pageSize_;
  int total_, page_;
  std::shared_ptr<ClassMatchPageManager> manager_;
  std::shared_ptr<MovieClip> strip_, leftArrow_, rightArrow_;
  float swipeBeganX_ = 0;
  bool isMoved_ = false;  // by the finger, since the last slide
};

}  // namespace game

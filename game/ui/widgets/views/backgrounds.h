// Small views that many screens share: grounds, the busy indicator, and plain displays.
#pragma once

#include <memory>

#include "game/ui/widgets/views/view.h"

namespace game {

enum class BackgroundStyle {
  UNKNOWN = 0,
  DEBUG = 1,
  BLACK = 2,
  WHITE = 3,
  PATTERN_BROWN = 4,
  PATTERN_RED = 5,
  GOD = 6,
  DEMON = 7,
  DRAGON = 8,
  EVENT = 9,
};

// Covers the stage. One that takes touches keeps them from what lies below.
class BackgroundView : public AppDisplayObjectContainer {
 public:
  explicit BackgroundView(BackgroundStyle style = BackgroundStyle::PATTERN_BROWN, float toAlpha = 1,
                          bool mouseEnabled = true);
  explicit BackgroundView(float toAlpha, bool mouseEnabled = true)
      : BackgroundView(BackgroundStyle::BLACK, toAlpha, mouseEnabled) {}
  explicit BackgroundView(std::shared_ptr<DisplayObjectContainer> asset)
      : AppDisplayObjectContainer(std::move(asset)) {}

  void ChangeStyle(BackgroundStyle newStyle);  // as opaque and as touchable as before
  void ShowPlace(std::string_view name);       // "road", "market" ...; without one the plain ground
  void AddBase(BackgroundStyle newStyle, float toAlpha, bool mouseEnabled = true);
  void RemoveBase();

 private:
  BackgroundStyle style_ = BackgroundStyle::UNKNOWN;
  std::string_view place_;
  std::shared_ptr<MovieClip> base_;
};

enum class ActivityIndicatorStyle { LOADING, PIECE_WHITE, PIECE_BLACK };

// Never in the way of touches.
class ActivityIndicator : public AppDisplayObjectContainer {
 public:
  explicit ActivityIndicator(ActivityIndicatorStyle style = ActivityIndicatorStyle::PIECE_WHITE);
  void StartAnimation();
  void StopAnimation();  // and hides it
};

// Shows and hides whatever it is given.
class Display : public DisplayObjectContainer, public IDisplay {
 public:
  explicit Display(std::shared_ptr<DisplayObject> child = nullptr) { Initialize(std::move(child)); }
  void Initialize(std::shared_ptr<DisplayObject> child);
  const std::shared_ptr<DisplayObject>& Child() const { return child_; }

  Steps Show() override { return Become(shared_from_this(), 1); }
  Steps Hide() override { return Become(shared_from_this(), 0); }
  void Destroy() override { RemoveFromParent(); }

 private:
  static Steps Become(std::shared_ptr<DisplayObject> display, float toAlpha);
  std::shared_ptr<DisplayObject> child_;
};

}  // namespace game

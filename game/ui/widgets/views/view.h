// The base of everything that stands on the vector screens: a container around a piece of artwork.
//
//   class NamePlate : public AppDisplayObjectContainer {
//    public:
//     explicit NamePlate(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(std::move(asset)) {
//       name_ = AsTextField(Asset(), "name_txt");
//       AddDestroyableItem(std::make_shared<UIButtonSwf>(*AsMovieClip(Asset(), "base_btn"), [this](auto&) { ... }));
//     }
//   };
//
// Views are made with std::make_shared and destroyed by whoever made them: Destroy, then RemoveFromParent.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/display/movie_clip.h"
#include "engine/display/text_field.h"
#include "engine/display/tweener.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

class UIButtonSwf;

struct IDestroyable {
  virtual ~IDestroyable() = default;
  virtual void Destroy() = 0;
};

// Shown and hidden over time.
struct IDisplay {
  virtual ~IDisplay() = default;
  virtual Steps Show() = 0;
  virtual Steps Hide() = 0;
  virtual void Destroy() = 0;
};

// What can be switched on and off, in either family of screens.
struct IVisible {
  virtual ~IVisible() = default;
  virtual void SetActive(bool isActive) = 0;
  virtual bool ActiveSelf() const = 0;
};

class AppDisplayObjectContainer : public DisplayObjectContainer, public IDestroyable {
 public:
  AppDisplayObjectContainer() = default;  // the artwork comes with AddAsset
  explicit AppDisplayObjectContainer(std::shared_ptr<DisplayObjectContainer> asset) { AddAsset(std::move(asset)); }

  // --- The artwork and its parts
  const std::shared_ptr<DisplayObjectContainer>& Asset() const { return asset_; }
  std::shared_ptr<MovieClip> AssetAsMovieClip() const { return std::dynamic_pointer_cast<MovieClip>(asset_); }
  virtual float GetWidth() const { return asset_ ? asset_->width() : 0; }
  virtual float GetHeight() const { return asset_ ? asset_->height() : 0; }
  // Among the direct children. What a symbol lacks is made up; null where nothing can be.
  static std::shared_ptr<MovieClip> AsMovieClip(const std::shared_ptr<DisplayObject>& target, std::string_view name);
  static std::shared_ptr<TextField> AsTextField(const std::shared_ptr<DisplayObject>& target, std::string_view name);

  virtual void Lock(bool isLock);  // a locked clip takes no touches
  virtual void Layout() {}
  // Ends what the view owns; the last thing that an override does.
  void Destroy() override;

  static void Scale(DisplayObject& target, float newScale);
  static void Scale(DisplayObject& target, float newScale, float maxWidth);
  float ToContentScale();  // fits the content column; returns the scale

  // --- Animations: seconds; `removedTweens` ends what moves the target already. No target means the view itself.
  TweenHandle ColorTo(DisplayObject& target, const Color& color, float time, float delay = 0,
                      bool removedTweens = false);  // null when it takes no time
  TweenHandle FadeIn(DisplayObject* target = nullptr, float time = 0.3f, float delay = 0, bool removedTweens = false,
                     std::string_view transition = "linear");
  TweenHandle FadeOut(DisplayObject* target = nullptr, float time = 0.1f, float delay = 0, bool removedTweens = false,
                      std::string_view transition = "linear");  // it stays visible
  TweenHandle MoveTo(float toX, float toY, float time, DisplayObject* target = nullptr, float delay = 0,
                     bool removedTweens = false, std::string_view transition = "easeOutExpo");
  TweenHandle ScaleTo(DisplayObject& target, float toScale, float time, float delay = 0, bool removedTweens = false,
                      std::string_view transition = "easeInOutExpo");
  TweenHandle ScaleXTo(DisplayObject& target, float toScale, float time, float delay = 0, bool removedTweens = false,
                       std::string_view transition = "easeInOutExpo");
  TweenHandle ScaleYTo(DisplayObject& target, float toScale, float time, float delay = 0, bool removedTweens = false,
                       std::string_view transition = "easeInOutExpo");
  TweenHandle RotateTo(DisplayObject& target, float toRotation, float time, float delay = 0, bool removedTweens = false,
                       std::string_view transition = "easeInOutExpo");
  void RemoveTweens(const DisplayObject* target = nullptr);

 protected:
  // Takes the artwork over, on top of what is there: the view stands where the artwork stood. None: an empty clip.
  void AddAsset(std::shared_ptr<DisplayObjectContainer> asset = nullptr);
  // Destroyed with the view, once, in the order of their coming.
  template <class T>
  std::shared_ptr<T> AddDestroyableItem(std::shared_ptr<T> item) {
    Own(item);
    return item;
  }
  static void UpdateHighlightButtonAt(UIButtonSwf* button, bool enabled);

 private:
  void Own(std::shared_ptr<IDestroyable> item);

  std::shared_ptr<DisplayObjectContainer> asset_;
  std::vector<std::shared_ptr<IDestroyable>> owned_;
};

}  // namespace game

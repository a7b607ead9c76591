// Small behaviours for the elements of canvas screens.
#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/media/video_player.h"
#include "game/base/names.h"

namespace game {

namespace UITextEllipsisOverflowService {

inline constexpr std::string_view Ellipsis = "…";
void Apply(CanvasText& text);  // shortens what does not fit

}  // namespace UITextEllipsisOverflowService

// Shows the children of its element one after another, for 1.5 seconds each.
class BlinkChildren : public Component {
 public:
  void Setup();  // begins with the first child; so does every activation
  void UpdateIndex(int index);

 private:
  void OnEnable() override { Setup(); }
  Steps Blink();
  Steps Fade(float from, float to);

  Handle<CanvasGroup> group_;
  int index_ = 0;
  RoutineHandle blinking_;
};

// Sounds when the button or toggle beside it is used.
class ButtonSE : public Component {
 public:
  std::string seClick;  // empty: the sound of a tap on a selection

  void Setup();  // at the latest when it starts
  void CopyFrom(const ButtonSE& original, const Copies&) { seClick = original.seClick; }

 private:
  void OnStart() override { Setup(); }
  Subscription clicks_;
};
using ToggleButtonSE = ButtonSE;

// As large as the room allows, in the proportions of its picture.
void FitPicture(CanvasRawImage& image, Vector2 room);

// Where a film is seen: a sign that it is loading, then its picture, and a sign while it is paused.
class MovieDisplay : public Component {
 public:
  Handle<CanvasRawImage> display;
  Handle<VideoPlayer> player;  // none: the nearest on its object or above
  ObjectRef indicator, pauseIcon;
  std::string videoPath;  // the film that belongs here; the player may still show another one

  void CopyFrom(const MovieDisplay& original, const Copies& copies);

 private:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { Show(false, false); }
  void Show(bool isReady, bool isPaused);
};

}  // namespace game

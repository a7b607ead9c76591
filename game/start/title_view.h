// What the title shows: its picture and buttons, the server's banners, and the bar of the download.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/ui/widgets/views/view.h"

namespace engine {
class Animator;
class Button;
class CanvasRawImage;
class CanvasRect;
class SpriteImage;
}  // namespace engine

namespace game {

// Shows one banner after another, each for some seconds from when its picture has come.
class TitleViewRotationBanner : public Component {
 public:
  static constexpr float ROTATION_INTERVAL_SECONDS = 7;

  void Setup(const std::vector<JsonNode>& banners, SceneObject& place, SceneObject& indicator);

 private:
  Steps Rotate();

  std::vector<std::string> urls_;
  Handle<CanvasRawImage> image_;
  ObjectRef indicator_;
};

// A bar that glides towards the progress it is told.
class LoadingBarView : public Component {
 public:
  Task<> Setup(CanvasRect& bar);  // ends when the bar has become full and its animator has played "LoadComplete"
  void SetProgress(float progress);

 private:
  Task<> Glide();

  Handle<CanvasRect> bar_;
  float fullWidth_ = 0, target_ = 0;
};

class TitleView : public Component {
 public:
  static constexpr const char* SCENE_NAME = "Title";
  static void RegisterScenes();
  static void ShowPictureAlone();  // until the title comes, or another scene
  static TitleView* Find();        // null unless the scene is loaded

  struct Buttons {
    std::function<void()> start, google, data, support;
  };
  void Setup(std::uint64_t userId, const std::vector<JsonNode>& banners, Buttons buttons);
  void ShowUI(bool isActive);  // all but the picture and the banners
  void HideBanner();
  void SetStartable(bool isStartable);
  void SetLockPanel(bool isOn);
  void SetSeasonLogo(std::shared_ptr<const SpriteImage> logo);

  // The download. The tasks end when the bar is full, and when the notice is tapped.
  Task<> ShowDownloadBar();
  void SetDownloadProgress(float progress);
  SceneObject& TipsPlace() const;
  void ShowAudioNotice();
  Task<> WaitForAudioNoticeTap();

 private:
  enum class Part;
  SceneObject& Get(Part part) const;
  template <class T>
  T& Get(Part part) const;
  void SetBackground();

  std::uint64_t userId_ = 0;
  bool isDefaultLogo_ = false;
};

// How far the removal of unused bundles has come.
class CacheRemovingView : public AppDisplayObjectContainer {
 public:
  CacheRemovingView();
  void SetProgress(float percent);

 private:
  std::shared_ptr<TextField> text_;
};

}  // namespace game

// The title card that covers the screen while a battle against the computer is being loaded.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/display/movie_clip.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/sides.h"

namespace game {

class BundlePicture;
enum class Env;

class BattleStartView : public DisplayObjectContainer {
 public:
  struct Title {
    Env env{};
    int areaNo = 0;
    Tribe stageBossTribe = Tribe::UNKNOWN;
    int stageNo = 0;
    std::string areaName, stageName;
    bool isEvent = false, isPlayingMovie = false;
    std::string bossAssetId = {};  // stands behind the title; empty: nobody
  };
  // What the application's frame lends it, each as wide as the screen; any may be missing.
  struct Frame {
    using Part = std::shared_ptr<DisplayObject>;
    std::function<Part(const std::string& title)> createNavigationBar;
    // These two place themselves in the container, which stands for the screen.
    std::function<Part(DisplayObjectContainer&, std::function<void()> completed)> createLoadingBar;
    std::function<void(Part& loadingBar, float progress)> setProgress;
    std::function<Steps(std::shared_ptr<DisplayObjectContainer>, std::function<void(Part)> created)> createTipsView;
    std::function<void(Part&)> destroy;
  };

  // Needs the artwork BATTLE_START. It is not seen before Show.
  static std::shared_ptr<BattleStartView> Create(Title title, Frame frame);
  static std::shared_ptr<BattleStartView> Instance();

  Routine2Ptr Show();
  Routine2Ptr Hide();  // and destroys it
  void SetProgress(float progress);
  Routine2Ptr MakeSureCompleteProgress();  // until the bar has said that it is full
  void ShowFirstTimeBonus();
  void Destroy();

 private:
  void Build();
  void AddBoss();
  void AddSurroundings();
  float GetPositionY(int row) const;
  void LayoutChild(DisplayObject& child, float globalX, float globalY);
  Routine2Ptr Fade(float from, float to);
  void TakeTips(Frame::Part tips);
  std::shared_ptr<BattleStartView> Self();

  Title title_;
  Frame frame_;
  Frame::Part nav_, loading_, tips_;
  std::shared_ptr<DisplayObjectContainer> screen_;
  std::shared_ptr<MovieClip> fstTmBonus_;
  std::shared_ptr<BundlePicture> boss_;
  bool isDestroyed_ = false, isComplete_ = false;
};

}  // namespace game

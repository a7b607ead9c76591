// How the sides speak: stamps in online battles, and the balloons of a boss in all others.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/definitions/battles/sides.h"
#include "game/stage/hud/hud_view.h"

namespace game {

enum class StampButtonState { STAMP, BLANK, ADD, UNKNOWN };

struct StampInfo {
  std::string id;
  int tab = 0, position = 0;
  std::shared_ptr<const SpriteImage> sprite = nullptr;  // the panel loads it
};

class StampUIView : public HudView {
 public:
  static constexpr int BUTTON_COUNT = 9;

  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static StampUIView* Instance();
  static bool IsShow();

  void SetData(std::vector<StampInfo> stamps, int tabs, std::function<void(const std::string& id)> selectedCallback,
               std::function<void()> closeCallback);
  void Show();
  void Hide();
  void OnSelectTab(int tab);
  void OnClick(int position);

 private:
  void SetReference() override;
  void OnAnimationEvent(const std::string& event);
  const StampInfo* StampAt(int position) const;

  std::vector<StampInfo> stamps_;  // those that have their picture
  std::vector<int> filledTabs_;    // those with stamps, whose pictures may still be on the way
  int tabs_ = 0, currentTab_ = 0;
  std::function<void(const std::string&)> selectedCallback_;
  std::function<void()> closeCallback_;
};

class SerifUIView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static SerifUIView* Instance();

  // Without a character the balloon has no picture.
  Routine2Ptr AddSerifUI(std::string text, Region region, std::string charaAssetId, Tribe tribe);
  Routine2Ptr WaitTap();  // on the shade
  void BalloonRemove();

 private:
  void SetReference() override;
  void SetBalloonSpace(float height);
  Vector3 serifNextPos_;
};

}  // namespace game

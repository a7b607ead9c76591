// A board of missions on a copy of the template "PanelMissionView": its tabs, the banner of the chosen one, the panels
// of its missions, and what clearing them all brings.
#pragma once

#include <functional>

#include "engine/canvas/canvas_rect.h"
#include "engine/run/task.h"
#include "game/models/missions/panel_mission.h"

namespace game {

class BadgedTabView;
class CanvasSectionTableView;

class PanelMissionView : public Component {
 public:
  struct Callbacks {
    std::function<void(int tab)> tab;
    std::function<void(const MissionData&)> mission;
    std::function<void(const ImmutableRewardModel&)> reward;  // one that has a page about it
    std::function<void(const std::string& url)> banner;
    std::function<void()> resumed;  // the player is back from outside the program
  };

  // Once. The board may change afterwards, but has to outlive the view.
  void Show(const PanelMissionModel& board, double now, Callbacks callbacks);
  void Refresh(bool scrollsToTop);  // the board has changed

  Task<> ScrollTo(std::pair<float, float> position);  // as the board gives it
  Task<> StampAchieved();                             // the panels that were reached
  Task<> ShowCompleteReward();                        // until the player taps it

  float ViewportHeight() const;
  float ContentHeight() const;

 private:
  void AddTabs();
  void AddTable();
  void ShowTabs() const;
  void ShowBanner();
  // A phone stops the program meanwhile, a desktop only takes the focus.
  void OnPause(bool isPaused) override { TellReturn(!isPaused); }
  void OnFocus(bool hasFocus) override { TellReturn(hasFocus); }
  void TellReturn(bool isBack) const;

  const PanelMissionModel* board_ = nullptr;
  Callbacks callbacks_;
  Handle<BadgedTabView> tabs_;
  Handle<CanvasSectionTableView> table_;
  Handle<CanvasRect> banner_;  // of the tab, if it has one
};

}  // namespace game

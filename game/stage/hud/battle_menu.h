// The menu of a running battle: volumes and switches, where the battle is fought, and the way out.
#pragma once

#include <functional>
#include <string>

#include "game/services/app/device_setting.h"
#include "game/stage/hud/hud_view.h"

namespace game {

class BattleEnvironment;
enum class GameMode;
enum class PvPType;

// "AREA3  STAGE12", or "EVENT STAGE".
std::string StageLocationText(bool isEvent, int areaNo, std::string_view stageNo);

class BattleMenuView : public HudView {
 public:
  static Routine2Ptr Initialize(GameMode gameMode, SceneObject& parent);  // the first battle of all has none
  static BattleMenuView* Instance();
  static bool IsShow();
  static std::string PvPTypeToString(PvPType type, bool isSkarvel, const std::string& stageName);

  std::function<void(bool)> onToggleStamp;  // for the chat of an online battle; the setting is stored in any case

  void SetStage(const BattleEnvironment& environment);
  void SetWaves(int waveId, int battleTotal);
  void SetVersus(std::string pvpType, std::string opponent);

  void Show(std::function<void()> onQuit, std::function<void()> onClose);
  void Hide() { Object().SetActive(false); }
  void Close(bool callback);
  void OnClickQuit();
  void OnClickClose();
  void OnClickWatchingClose();

 private:
  struct Samples;
  void Wire(GameMode mode);
  void WireButton(int slot, void (BattleMenuView::*click)());
  void WireToggle(int slot, const DeviceSetting::Switch& setting, std::function<void(bool)> changed = nullptr);
  void WireVibration(int slot);
  void WireCommon(int effectSlot);

  GameMode mode_{};
  std::function<void()> quitCallback_, closeCallback_;
  std::shared_ptr<Samples> samples_;
};

}  // namespace game

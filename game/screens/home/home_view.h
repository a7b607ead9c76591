// What the home shows: its picture, the figure, the banners and the menu. It asks nobody and opens nothing.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/camera.h"
#include "engine/draw/rectangle.h"
#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

class HomeFigure;
class MutableTopInfoModel;
class UIBannerView;
struct SummaryModel;
enum class BattleScheduleTerm;

// On the template "canvas/battle_top". Its parts are found by their names.
class HomeView : public Component {
 public:
  void OnTap(std::string_view button, std::function<void()> action);
  void SetBackground(const std::string& textureName);
  void UpdateIcons(const MutableTopInfoModel& topInfo, const SummaryModel& summary);
  void SetLogo(const std::string& textureName);
  std::optional<Rectangle> GetGuideButtonRect(const Camera& camera) const;  // none while he has no guide

  // Each shows its button.
  void UpdateEventPortalButton(const std::string& portalId, bool isNew);
  void UpdatePanelMissionButton(const std::string& panelId, bool isNew, int badge);
  void UpdateSkarvelButton(bool isNew, const std::string& seasonName, BattleScheduleTerm term);
  void UpdateCollaboPortalButton(bool isNew, bool isUpdatePanel, const std::string& remainingTimeText, bool isPhase1);

  void UpdateFavoriteTutorial(bool isActive);
  void HideUI(bool isHidden);  // and shows the logo

  void ShowPenalty(double restMilliseconds);  // counts down while the computer plays for the player
  void ShowPenaltyEnd();
  void HidePenalty();

  HomeFigure& Figure();
  UIBannerView& Banners();

 private:
  void OnCreate() override;
  SceneObject& Part(std::string_view name) const;
  void ShowPortal(std::string_view name, const std::string& id);
  void Mark(std::string_view button, bool isNew, int badge, bool isLiked = false);
  Steps CountDown(int seconds);

  RoutineHandle countdown_;
};

}  // namespace game

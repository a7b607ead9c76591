// What the home shows: its picture, the figure, the banners and the menu. It asks nobody and opens nothing.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

class HomeFigure;
class MutableTopInfoModel;
class UIBannerView;
struct SummaryModel;

// On the template "canvas/battle_top". Its parts are found by their names.
class HomeView : public Component {
 public:
  void OnTap(std::string_view button, std::function<void()> action);
  void SetBackground(const std::string& textureName);
  void UpdateIcons(const MutableTopInfoModel& topInfo, const SummaryModel& summary);
  void UpdateFavoriteTutorial(bool isActive);
  void HideUI(bool isHidden);  // and shows the logo

  void ShowPenalty(double restMilliseconds);  // counts down while the computer plays for the player
  void ShowPenaltyEnd();
  void HidePenalty();

  HomeFigure& Figure();
  UIBannerView& Banners();

 private:
  SceneObject& Part(std::string_view name) const;
  void Mark(std::string_view button, bool isNew, int badge);
  Steps CountDown(int seconds);
};

}  // namespace game

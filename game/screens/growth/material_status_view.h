// The bar below the lists of materials of a power-up. It needs LinkageSWF::CARD_POWERUP.
#pragma once

#include <functional>

#include "game/models/growth/power_up.h"
#include "game/ui/thumbnails/card_widgets.h"

namespace game {

// Purely a display: the picks, the rules and what the buttons do belong to the screen that makes
// it.
class PowerUpMaterialsStatusView : public AppDisplayObjectContainer {
 public:
  // Unscaled. The list multiplies it by the bar's scale to place the bar.
  static constexpr float PSD_HEIGHT = 252;
  using Action = std::function<void()>;
  PowerUpMaterialsStatusView(Action completeCallback, Action clearCallback, Action powerUpCardSelectCallback);

  void Update(const MetaCard& powerUpCard, const PowerUpForecast& forecast);
  Rectangle CompleteArea() const;  // on the stage
  void Destroy() override;

 private:
  using Number = std::shared_ptr<BitmapFontDisplay>;
  // Called from Update() alone, so the captions always match the figures beside them.
  void UpdateLevel(const MetaCardModel& card, const PowerUpForecast& forecast) const;

  // Three captions for one place on the board, of which one is visible after an update.
  std::shared_ptr<MovieClip> board_, nextLevelEXP_, nextLevel_, maxLevel_;
  Number exp_, nextLevelEXPNumber_, nextLevelNumber_, gold_, skillRate_, comboSkillRate_, hpPlus_, atkPlus_;
  std::shared_ptr<CardThumbnailSwf> thumbnail_;
  std::shared_ptr<NextLevelProgressBar> progress_;
};

}  // namespace game

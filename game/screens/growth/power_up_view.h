// The screen on which a card meets its materials, on the template "PowerUpTopView".
#pragma once

#include <functional>

#include "engine/draw/camera.h"
#include "engine/run/component.h"
#include "game/models/growth/power_up.h"

namespace game {

struct CardTypeIconView;

enum class PowerUpMaterialCardBox { NORMAL, REINFORCE, SAME_SKILL };

// "14%": halves to even, at most a hundred; a skill that cannot rise has none.
std::string SkillLevelUpText(double rate);

class PowerUpTopView : public Component {
 public:
  struct Callbacks {
    std::function<void(const MetaCard& card, bool isLongTouch)> card;  // the one that grows, or the first of a material
    std::function<void(PowerUpMaterialCardBox)> materialBox;
    std::function<void()> exec, autoSelect;
  };

  // The other two are templates of which it takes copies.
  void Initialize(const SceneObject& cardThumbnail, const SceneObject& cardTypeIcon, bool isModal, Callbacks callbacks);
  void UpdateView(const MetaCard& card, const PowerUpMaterials& materials, const PowerUpForecast& forecast,
                  bool autoPowerUpEnable);
  Rectangle ButtonArea(const std::string& part, const Camera& camera) const;  // on the stage

 private:
  SceneObject& Part(const std::string& path) const;
  void Write(const std::string& part, std::string text) const;
  void AddThumbnail(const std::string& place, const SceneObject& original, std::function<MetaCard()> card);
  void Scale() const;
  void UpdateMaterials(const PowerUpMaterials& materials);
  void UpdateLevel(const MetaCardModel& card, const PowerUpForecast& forecast) const;

  Callbacks callbacks_;
  Handle<CardTypeIconView> cardType_;
  MetaCard card_;
  MetaCards materials_;  // one of each kind
};

}  // namespace game

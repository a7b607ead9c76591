// The icon of its combo skill above a piece on the board.
#pragma once

#include "game/services/assets/skill_assets.h"
#include "game/stage/hud/hud_view.h"

namespace game {

enum class SkillAdjustType;

// On a copy of the template "BoardComboIcon" of the bundle "ui/battle/boardcomboicon".
class BoardComboIconView : public HudView {
 public:
  static constexpr std::string_view SEALED = "AVOID";

  // Takes an object from the battle's pool; the callback comes a frame later, unless the parent is gone by then.
  static Routine2Ptr Create(SceneObject& parent, std::function<void(BoardComboIconView&)> callback);
  static Routine2Ptr HideAll();
  static Routine2Ptr ShowAll();  // after a frame, each as it is meant to be

  bool IsAllowedVisible = false, IsSealed = false, IsBlink = false, IsTrap = false, IsNoSkill = true;
  bool IsShow() const { return IsAllowedVisible && !IsNoSkill && !IsTrap; }

  Routine2Ptr SetSkill(const SkillIconAssetData& data, int lv, SkillAdjustType badgeType, bool isFrozen);
  void Reset();
  void Seal();  // the skill will never fire again
  void ShowImmediately() { isVisible_ = IsShow(); }
  void SetIce();
  void RemoveIce();

 private:
  void SetReference() override;
  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;

  void ShowLevel(const SkillIconAssetData& data, int lv, SkillAdjustType badgeType);

  bool isVisible_ = false;
  SkillAdjustType badgeType_{};
  SkillColor skillColor_ = SkillColor::Unknown;
};

}  // namespace game

// The panel below a piece of the player's hand: level, the attack as it will hit, and both skills.
#pragma once

#include "engine/base/decimal.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/stage/hud/hand_card.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/hud_view.h"

namespace game {

class RichTextCountAnimation;
class SkillIconView;
enum class SkillAdjustType;

class PieceStatusView : public HudView {
 public:
  static constexpr int MAX_COERCION = 9999;

  void SetUp(const HandCard& card, SkillAdjustType skillBadge_primary, SkillAdjustType skillBadge_secondary);
  Routine2Ptr SetATKBonus(const Decimal& value, ExpressionType type);
  void StartBlinkBSSkillIcon();
  void StopBlinkBSSkillIcon();
  SkillIconView& GetIconContainer(std::string_view iconType) const;  // "skill", else the combo's

  const std::string& UqID() const { return uqId_; }
  const Decimal& Buff() const { return buff_; }
  const Decimal& Debuff() const { return debuff_; }
  int Coercion() const { return coercion_; }

 private:
  void SetReference() override;
  void OnEnable() override;
  void SetUpSkill(int iconSlot, const std::optional<SkillIconAssetData>& skill, int level, SkillAdjustType badge);
  void Aim(const Decimal& value, ExpressionType type);
  void SettleFactors();
  void SettleAtk();

  std::string uqId_;
  int atk_ = 0, coercion_ = 0, finalAtk_ = 0;
  Decimal buff_ = 1, debuff_ = 1;
};

// A label of four segments: the three badges, and the level. It shows one of them.
void ShowSkillLevel(RichTextCountAnimation& label, int level, SkillColor color, SkillAdjustType badge);
SkillColorPicker::NameColor LevelColor(SkillColor color, SkillAdjustType badge);

}  // namespace game

/*
 * Fills the panel of one hand card and counts its numbers when a bonus, penalty or coercion
 * changes. SetUp takes the card's values and shows them at once. SetATKBonus later gives the
 * labels a start and an end value through Aim, and when a label has finished counting, its
 * OnFinish settles it, hiding what no longer matters. The fields hold the newest values, not those
 * on screen, so each change starts from the last target.
 */
#include "game/stage/hud/piece_status.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/battle/setup/display_values.h"
#include "game/definitions/skills/skill_adjust.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/stage/hud/side_hud.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// Each level slot directly follows its icon's slot; SetUpSkill relies on that and uses iconSlot +
// 1.
enum StatusPanelSlot {
  STATUS_LEVEL,
  STATUS_ATK,
  STATUS_PRIMARY_ICON,
  STATUS_PRIMARY_LEVEL,
  STATUS_SECONDARY_ICON,
  STATUS_SECONDARY_LEVEL,
  STATUS_FACTORS,
  STATUS_ATK_LABEL
};

// Groups are three segments around a number.
constexpr int PENALTY_NUMBER = 1, FINAL_ATK = 3;
// Segments 0 to 2 are the buff, 3 the separator and 4 to 6 the debuff. In the attack label 0 to 2
// are the penalty and 3 is the final attack.
constexpr int BUFF_NUMBER = 1, SEPARATOR = 3, DEBUFF_NUMBER = 5;
constexpr int LEVEL_NUMBER = 3;

bool IsOne(const Decimal& factor) {
  return Thousandths(factor) == 1000;
}

// Hides or shows the number together with the segments before and after it, so none of the text
// around it is left standing alone.
void AimGroup(RichTextCountAnimation& label, int number, const Decimal& from, const Decimal& to, bool isHidden) {
  label.SetFrom(number, from.ToDouble());
  label.SetTo(number, to.ToDouble());
  for (int segment = number - 1; segment <= number + 1; ++segment) label.SetSkip(segment, isHidden);
}

}  // namespace

void ShowSkillLevel(RichTextCountAnimation& label, int level, SkillColor color, SkillAdjustType badge) {
  // The badges come first: a badge of value 1 shows segment 0, one of value 3 shows segment 2.
  // Without a badge the level itself is shown.
  const int shown = badge == SkillAdjustType::NONE ? LEVEL_NUMBER : static_cast<int>(badge) - 1;
  for (int segment = 0; segment <= LEVEL_NUMBER; ++segment) label.SetSkip(segment, segment != shown);
  label.SetBoth(LEVEL_NUMBER, level);
  LevelColor(color, badge).ApplyTo(label.Target());
  label.UpdateText();
}

SkillColorPicker::NameColor LevelColor(SkillColor color, SkillAdjustType badge) {
  return badge == SkillAdjustType::NONE ? SkillColorPicker::Standard().GetSkillLevelColor(color)
                                        : SkillColorPicker::GetBadgeColor();
}

void PieceStatusView::SetReference() {
  // While counting, a factor that returns to 1 is still visible; these calls hide it at the end.
  Slot<RichTextCountAnimation>(STATUS_FACTORS).OnFinish = [this] { SettleFactors(); };
  Slot<RichTextCountAnimation>(STATUS_ATK).OnFinish = [this] { SettleAtk(); };
}

void PieceStatusView::OnEnable() {
  GetAnimator().SetTrigger("Show");
}

void PieceStatusView::SetUp(const HandCard& card, SkillAdjustType skillBadge_primary,
                            SkillAdjustType skillBadge_secondary) {
  uqId_ = card.uqid;
  GetAnimator().SetInteger("Tribe", static_cast<int>(card.tribe));
  StopBlinkBSSkillIcon();
  auto& level = Slot<CanvasText>(STATUS_LEVEL);
  // A level of 0 stands for the highest one, and also gets the gradient.
  level.text = card.lv == 0 ? "Max" : NumberText(card.lv);
  level.hasGradient = card.lv == 0;

  // A buff below 1 or a debuff above 1 is taken as 1, which hides it.
  buff_ = Decimal(std::max(card.buffBonus, 1.0f));
  debuff_ = Decimal(std::min(card.debuffBonus, 1.0f));
  atk_ = finalAtk_ = card.atk;
  coercion_ = 0;
  SettleAtk();
  SettleFactors();
  SetUpSkill(STATUS_PRIMARY_ICON, card.skillID_primary, card.skillLv_primary, skillBadge_primary);
  SetUpSkill(STATUS_SECONDARY_ICON, card.skillID_secondary, card.skillLv_secondary, skillBadge_secondary);
}

void PieceStatusView::SetUpSkill(int iconSlot, const std::optional<SkillIconAssetData>& skill, int level,
                                 SkillAdjustType badge) {
  const bool isThere = IsRealSkill(skill);
  Slot(iconSlot).SetActive(isThere);
  Slot(iconSlot + 1).SetActive(isThere);
  if (!isThere) return;
  ShowSkillLevel(Slot<RichTextCountAnimation>(iconSlot + 1), level, skill->Color, badge);
  Slot<SkillIconView>(iconSlot).SetSkillIconID(skill->AssetId);
}

Routine2Ptr PieceStatusView::SetATKBonus(const Decimal& value, ExpressionType type) {
  return Func([this, value, type] {
           Aim(value, type);
           // A bonus that falls back to 1 plays "Debuff", as do penalties and coercion.
           GetAnimator().SetTrigger(type == ExpressionType::BONUS && !IsOne(value) ? "Buff" : "Debuff");
         })
      ->EndTime(0.7f);
}

// A change from or to 1 stays in sight while it counts.
void PieceStatusView::Aim(const Decimal& value, ExpressionType type) {
  auto &factors = Slot<RichTextCountAnimation>(STATUS_FACTORS), &atk = Slot<RichTextCountAnimation>(STATUS_ATK);
  if (type == ExpressionType::BONUS || type == ExpressionType::PENALTY) {
    const bool isBuff = type == ExpressionType::BONUS;
    const Decimal before = std::exchange(isBuff ? buff_ : debuff_, value);
    // Hidden only if it was 1 and stays 1. From 1.5 to 1 it stays visible until SettleFactors.
    AimGroup(factors, isBuff ? BUFF_NUMBER : DEBUFF_NUMBER, before, value, before == value && IsOne(value));
  } else {
    // Every type other than BONUS and PENALTY is a coercion: a whole number taken off the attack,
    // at most MAX_COERCION.
    const int before = std::exchange(coercion_, std::min(value, Decimal(MAX_COERCION)).ToInt());
    const bool isHidden = before == 0 && coercion_ == 0;
    AimGroup(atk, PENALTY_NUMBER, before, coercion_, isHidden);
    Slot(STATUS_ATK_LABEL).SetActive(isHidden);
  }
  // Must come before finalAtk_ is replaced, or the count would start at its own end.
  atk.SetFrom(FINAL_ATK, finalAtk_);
  // The coercion comes off before the factors apply: 1000 with a coercion of 200, a buff of 1.5
  // and a debuff of 0.5 gives 800 * 1.5 * 0.5 = 600. A coercion above the attack gives 0, not a
  // negative value.
  finalAtk_ = DisplayValue(std::max(0, atk_ - coercion_) * buff_ * debuff_);
  atk.SetTo(FINAL_ATK, finalAtk_);
  // The separator needs a visible factor on both sides.
  factors.SetSkip(SEPARATOR, factors.Segment(BUFF_NUMBER).skip || factors.Segment(DEBUFF_NUMBER).skip);
  factors.ResetAlpha();
  atk.ResetAlpha();
}

void PieceStatusView::SettleFactors() {
  auto& factors = Slot<RichTextCountAnimation>(STATUS_FACTORS);
  // Start and end are the same here, so the label rests at the value.
  AimGroup(factors, BUFF_NUMBER, buff_, buff_, IsOne(buff_));
  AimGroup(factors, DEBUFF_NUMBER, debuff_, debuff_, IsOne(debuff_));
  factors.SetSkip(SEPARATOR, IsOne(buff_) || IsOne(debuff_));
  factors.UpdateText();
}

void PieceStatusView::SettleAtk() {
  auto& atk = Slot<RichTextCountAnimation>(STATUS_ATK);
  AimGroup(atk, PENALTY_NUMBER, coercion_, coercion_, coercion_ == 0);
  atk.SetBoth(FINAL_ATK, finalAtk_);
  // The plain label and the penalty take turns: one is shown when the other is not.
  Slot(STATUS_ATK_LABEL).SetActive(coercion_ == 0);
  atk.UpdateText();
}

void PieceStatusView::StartBlinkBSSkillIcon() {
  GetAnimator().SetBool("SkillAvailable", true);
}

void PieceStatusView::StopBlinkBSSkillIcon() {
  GetAnimator().SetBool("SkillAvailable", false);
}

SkillIconView& PieceStatusView::GetIconContainer(std::string_view iconType) const {
  return Slot<SkillIconView>(iconType == "skill" ? STATUS_PRIMARY_ICON : STATUS_SECONDARY_ICON);
}

}  // namespace game

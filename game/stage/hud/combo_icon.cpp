/*
 * Shows combo skill icons on objects from the battle's pool. Each icon enters itself in a list
 * kept in the stage state, through which HideAll and ShowAll reach them all. Setters change flags,
 * pictures and colours; OnUpdate copies the show, seal and blink flags into the animator each
 * frame. Whether an icon may be seen (IsShow) is kept apart from whether it is seen now
 * (isVisible_), and ShowImmediately carries the first over to the second.
 */
#include "game/stage/hud/combo_icon.h"

#include "game/definitions/skills/skill_adjust.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/pools/battle_pools.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

enum ComboSlot { COMBO_SKILL_ICON, COMBO_LEVEL, COMBO_SEAL };

struct ComboIcons {
  std::vector<Handle<BoardComboIconView>> all;
};

std::vector<Handle<BoardComboIconView>>& AllIcons() {
  auto& all = StageState<ComboIcons>().all;
  // Handles that have become null are dropped on each access, so the loops can use the rest
  // without a test.
  std::erase(all, nullptr);
  return all;
}

}  // namespace

Routine2Ptr BoardComboIconView::Create(SceneObject& parent, std::function<void(BoardComboIconView&)> callback) {
  return Routine2::Serial(Routine2::WaitOneFrame(), Routine2::Func([parent = ObjectRef(&parent), callback] {
                            SceneObject* object = parent ? BattleObjectPool::Get(PoolId::ComboIconPool).New() : nullptr;
                            if (!object) return;
                            PlaceBelow(*object, *parent);
                            auto& icon = AddTo<BoardComboIconView>(*object);
                            // A pooled object may still carry the state of its last use. All of it
                            // is cleared before SetActive, because OnEnable passes the flags
                            // straight to the animator.
                            icon.Reset();
                            icon.RemoveIce();
                            icon.IsSealed = icon.IsBlink = icon.IsTrap = icon.isVisible_ = false;
                            object->SetActive(true);
                            callback(icon);
                          }));
}

Routine2Ptr BoardComboIconView::HideAll() {
  return Routine2::Func([] {
    // The other flags stay as they are, so ShowAll can work out from them which icons come back.
    for (const auto& icon : AllIcons()) icon->isVisible_ = false;
  });
}

Routine2Ptr BoardComboIconView::ShowAll() {
  return Routine2::Serial(Routine2::WaitOneFrame(), Routine2::Func([] {
                            for (const auto& icon : AllIcons()) icon->ShowImmediately();
                          }));
}

void BoardComboIconView::SetReference() {
  AllIcons().emplace_back(this);
}

void BoardComboIconView::OnUpdate() {
  Animator& animator = GetAnimator();
  animator.SetBool("isShow", isVisible_);
  animator.SetBool("isSeal", IsSealed);
  animator.SetBool("isBlink", IsBlink);
}

// Leaves seal, blink, trap and ice untouched. It also withdraws the permission to be seen, so
// after SetSkill a caller has to set IsAllowedVisible again before ShowImmediately has an effect.
void BoardComboIconView::Reset() {
  IsAllowedVisible = false;
  IsNoSkill = true;
  Slot<SkillIconView>(COMBO_SKILL_ICON).SetSkillIconID("");
  Slot(COMBO_LEVEL).SetActive(false);
}

void BoardComboIconView::Seal() {
  IsSealed = true;
  Slot<SkillIconView>(COMBO_SKILL_ICON).SetSkillIconID("");
  Slot(COMBO_LEVEL).SetActive(false);
}

Routine2Ptr BoardComboIconView::SetSkill(const SkillIconAssetData& data, int lv, SkillAdjustType badgeType,
                                         bool isFrozen) {
  return Func([this, data, lv, badgeType, isFrozen] {
    Reset();
    IsNoSkill = !IsRealSkill(data);
    // The seal is recognised by its id before the test for a real skill, so it works whatever that
    // test says of it.
    if (data.SkillId == SEALED) {
      Seal();
    } else if (!IsNoSkill) {
      Slot<SkillIconView>(COMBO_SKILL_ICON).SetSkillIconID(data.AssetId);
      ShowLevel(data, lv, badgeType);
    }
    // Ice goes on last, so that its level colour lies over the one chosen by ShowLevel.
    if (isFrozen) SetIce();
  });
}

void BoardComboIconView::ShowLevel(const SkillIconAssetData& data, int lv, SkillAdjustType badgeType) {
  // Colour and badge are remembered because SetIce paints over them and RemoveIce has to bring
  // them back.
  skillColor_ = data.Color;
  badgeType_ = badgeType;
  Slot(COMBO_LEVEL).SetActive(true);
  ShowSkillLevel(Slot<RichTextCountAnimation>(COMBO_LEVEL), lv, skillColor_, badgeType);
}

void BoardComboIconView::SetIce() {
  Slot<SkillIconView>(COMBO_SKILL_ICON).SetIce();
  LevelColor(SkillColor::IceBlue, SkillAdjustType::NONE).ApplyTo(Slot<CanvasText>(COMBO_LEVEL));
  GetAnimator().SetBool("isIce", true);
}

void BoardComboIconView::RemoveIce() {
  Slot<SkillIconView>(COMBO_SKILL_ICON).RemoveIce();
  LevelColor(skillColor_, badgeType_).ApplyTo(Slot<CanvasText>(COMBO_LEVEL));
  GetAnimator().SetBool("isIce", false);
}

}  // namespace game

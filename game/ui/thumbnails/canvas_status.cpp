/*
 * Writes names, numbers, colours and icons into named nodes of a template copy. Each call sets the
 * visibility again from its arguments, so the same copy can be filled repeatedly, with or without
 * a skill. Skill colours come from the skill itself through the standard picker, except for the
 * highlighted maximum.
 */
#include "game/ui/thumbnails/canvas_status.h"

#include "engine/base/number_text.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/ui/widgets/icons/skill_icon_view.h"

namespace game {

void ShowSpriteAt(SceneObject& root, const std::string& path, const std::string& sprite) {
  // The name is looked up in the UIContainer on the root, not on the node at the path; a root
  // without one gets it here.
  OptionalNode<CanvasImage>(root, path).sprite = root.GetOrAddComponent<UIContainer>().GetSprite(sprite);
}

void CardTypeIconView::Set(const std::string& name, const std::string& iconSprite) {
  OptionalNode<CanvasText>(Object(), "Name").text = name;
  OptionalNode(Object(), "Icon").SetActive(!iconSprite.empty());
  ShowSpriteAt(Object(), "Icon", iconSprite);
}

void StatusParamView::Set(int normal, int plus, bool isMaxDisplay) {
  auto& value = OptionalNode<CanvasText>(Object(), "ParamNormal");
  value.text = NumberText(normal);
  value.color = isMaxDisplay ? MaxColor : DefaultColor;
  auto& added = OptionalNode<CanvasText>(Object(), "ParamPlus");
  // The brackets and the plus icon go away for zero or less; the text is still written but not
  // seen.
  added.Object().SetActive(plus > 0);
  added.text = "(  " + NumberText(plus) + ")";
  added.color = OptionalNode<CanvasImage>(Object(), "ParamPlus/PlusIcon").color =
      isMaxDisplay ? MaxColor : DefaultPlusColor;
}

void ShowSkillLabel(SceneObject& label, const ISkillDef* skill) {
  // A null pointer and a null-object skill both count as no skill.
  label.SetActive(skill && !skill->IsNull());
  if (!label.ActiveSelf()) return;
  OptionalNode<SkillIconView>(label, "Icon").SetSkillIconID(SkillPresentation::ToSkillIconAssetData(*skill).AssetId);
  auto& level = OptionalNode<CanvasText>(label, "Lv");
  level.text = NumberText(skill->Level);
  SkillColorPicker::Standard().GetSkillLevelColor(SkillAssetMapper::GetSkillColor(*skill)).ApplyTo(level);
}

void StatusSkillView::Set(const ISkillDef* skill, bool maxLabelEnabled, bool isReference) {
  const bool hasSkill = skill && !skill->IsNull();
  // This also turns "LvMax" on, so its own flag has to be applied after the loop.
  for (SceneObject* part : Object().Children()) part->SetActive(hasSkill);
  if (!hasSkill) return;
  OptionalNode<SkillIconView>(Object(), "Icon").SetSkillIconID(SkillPresentation::ToSkillIconAssetData(*skill).AssetId);
  OptionalNode(Object(), "LvMax").SetActive(maxLabelEnabled);

  const auto own = SkillColorPicker::Standard().GetSkillLevelColor(SkillAssetMapper::GetSkillColor(*skill));
  const auto show = [this](const char* path, std::string words, const SkillColorPicker::NameColor& color) {
    auto& text = OptionalNode<CanvasText>(Object(), path);
    text.text = std::move(words);
    color.ApplyTo(text);
  };
  const SkillColorPicker::NameColor highest{false, {}, StatusParamView::MaxColor};
  show("Name", skill->Name, own);
  show("LvTitle", "Lv.", own);
  // At the highest level the number gives way to "Max", and only a reference view paints it in
  // MaxColor. Level 5 of 10 reads "5", with "/10" beside it if that label is enabled.
  show("Lv", skill->IsMaxLevel() ? "Max" : NumberText(skill->Level),
       skill->IsMaxLevel() && isReference ? highest : own);
  show("LvMax", "/" + NumberText(skill->MaxLevel), own);
}

}  // namespace game

// A card's values on the canvas screens. Each stands on a copy of the template of its name in "canvas/thumbnail".
#pragma once

#include <string>

#include "engine/draw/color.h"
#include "engine/run/component.h"
#include "game/base/names.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {

struct ISkillDef;

struct CardTypeIconView : Component {
  void Set(const std::string& name, const std::string& iconSprite);
};

struct StatusParamView : Component {
  static constexpr Color MaxColor{1, 0.49f, 0.64f, 1}, DefaultColor{0.9f, 0.87f, 0.79f, 1},
      DefaultPlusColor{1, 1, 0, 1};

  void Set(int normal, int plus, bool isMaxDisplay);
};

struct StatusSkillView : Component {
  void Set(const ISkillDef* skill, bool maxLabelEnabled, bool isReference);  // empty without a skill
};

// On a node with an "Icon" and a "Lv"; it is hidden without a skill.
void ShowSkillLabel(SceneObject& label, const ISkillDef* skill);

void ShowSpriteAt(SceneObject& root, const std::string& path, const std::string& sprite);  // one that the root lists

}  // namespace game

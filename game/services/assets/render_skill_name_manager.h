// The names of skills as pictures, for the vector screens: those cannot draw the coloured letters themselves. Each name
// is drawn once for each size, one in a frame.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/material.h"
#include "engine/run/routine.h"
#include "game/services/assets/skill_assets.h"

namespace game {

// The letters' colours for each colour of skills. A template may bring its own as an asset.
struct SkillColorPicker : DataAsset {
  struct Gradient {
    Color top, bottom;
  };
  std::vector<Gradient> skillColors;  // of the plain ones, in their order
  Gradient rainbow;
  Color plain, wave;  // of all others

  static const SkillColorPicker& Standard();

  struct NameColor {
    bool hasGradient;
    Gradient gradient;
    Color color;
    void ApplyTo(CanvasText& text) const;
  };
  NameColor GetSkillNameColor(SkillColor color) const;
  NameColor GetSkillLevelColor(SkillColor color) const { return GetSkillNameColor(color); }
  NameColor GetSkillNameColorInBattle(SkillColor color) const { return GetSkillNameColor(color); }
  NameColor GetSkillEffectTextColor(SkillColor color) const;  // several colours run from the first to the last
  static NameColor GetBadgeColor();
};

class RenderSkillNameManager : public Component {
 public:
  static Steps Initialize();  // loads the text that is drawn; once

  // Calls back as soon as the picture is there: at once when it was drawn before. Without a size it is the text's own.
  using Callback = std::function<void(const std::shared_ptr<Material>&)>;
  static Steps GetMaterial(std::shared_ptr<const ISkillDef> skill, Callback callback);
  static Steps GetMaterial(std::shared_ptr<const ISkillDef> skill, int width, int height, Callback callback);

  static void UpdateQueue();  // draws the next name
  static void ClearAll();

 private:
  void OnUpdate() override { UpdateQueue(); }
};

// Makes the words "component SkillColorPicker #top #bottom ..." known to the templates.
void RegisterSkillNameTemplate();

}  // namespace game

// Skills on the vector screens: icons, levels, and names as pictures.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "game/base/waiting/routine2.h"
#include "game/definitions/skills/skill_adjust.h"
#include "game/services/assets/skill_assets.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

struct ISkillDef;

// Shows the rendered name of a skill beside its icon; empty until that is drawn.
class SkillNameDisplay : public Display {
 public:
  std::string SkillId = "empty";
};

namespace SkillDisplayFactory {

using Container = std::shared_ptr<DisplayObjectContainer>;

// Empty for the null skill and where the artwork lacks the icon.
Container CreateSkillIcon(const SkillIconAssetData& data, int iconSize);
Container CreateSkillIcon(std::string_view skillId, int iconSize);
Container CreateSkillIcon(const ISkillDef& skill, int iconSize);

// What a composed display is made of; parts that it lacks are null.
struct Parts {
  Container container = std::make_shared<DisplayObjectContainer>(), skillIcon = {};
  std::shared_ptr<BitmapFontDisplay> number = {}, lvString = {};
};

// The highest level is shown as "max", in red when `useMaxLevelColor` is set. Level 0 shows none.
struct LevelLook {
  int level = 0, maxLevel = 0, size = 0;
  bool useMaxLevelColor = false;
  SkillAdjustType adjustType = SkillAdjustType::NONE;
};
Container CreateSkillIconAndLv(std::string_view skillId, int iconSize, const LevelLook& look);
Parts CreateSkillIconAndLvBase(Container icon, std::string_view skillId, const LevelLook& look);
Container CreateSkillLv(std::string_view skillId, const LevelLook& look);  // with "lv" before it
Parts CreateSkillLvBase(std::string_view skillId, const LevelLook& look);
std::shared_ptr<BitmapFontDisplay> CreateSkillLv_Internal(std::string_view skillId, const LevelLook& look);
// "/10"
Container CreateSkillLvDenominator(std::string_view skillId, int maxLevel, int size, SkillAdjustType adjustType);

// The callback comes when the name has been drawn, but never for the null skill.
std::shared_ptr<SkillNameDisplay> CreateSkillNameAndIcon(std::shared_ptr<const ISkillDef> skill, int fontSize,
                                                         int iconSize, int margin,
                                                         std::function<void(SkillNameDisplay&)> callback = nullptr);

}  // namespace SkillDisplayFactory

// An icon with its level that floats over a thing of the scene.
class SkillIconLv : public DisplayObjectContainer {
 public:
  static std::shared_ptr<SkillIconLv> Create(SceneObject& guide, std::string_view skillId, int level);
  // Of all that are active.
  static Steps HideAll();
  static Routine2Ptr ShowAll();

  float InitialScale = 1;
  bool IsActive = false;

  void Initialize();
  void Activate();
  void DeActivate() { IsActive = false; }
  Routine2Ptr Show();
  void Hide();
  void Recovery();
  void Reset();
  void ResetScale() { scaleX = scaleY = InitialScale; }
  void AdjustPosition();
  void Destroy();

 private:
  void PlaceOnScreen();
  ObjectRef guide_;
  Routine2Ptr fade_;
};

}  // namespace game

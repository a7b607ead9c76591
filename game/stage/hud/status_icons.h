// The row of icons for the lasting skills of a side. Skills with the same icon share one, which counts them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/battle/fwd.h"
#include "game/stage/hud/hud_view.h"
#include "game/ui/widgets/icons/skill_icon_view.h"

namespace game {

class SkillStatusIconListView : public HudView {
 public:
  bool IsEmpty() const { return statusIcons_.empty(); }
  bool HasIcon(std::string_view uqid) const { return statusIcons_.contains(uqid); }
  bool IsAdded(const Skill& skill) const;
  int GetIconCount() const;
  std::vector<std::string> UqIds() const;
  Vector3 GetIconPosition(std::string_view skillUqId) const;  // of its middle, in the world; zero without one

  Routine2Ptr AddIcon(SkillDefPtr skillDef, std::string skillUqId, bool withoutFlash, float delay);
  Routine2Ptr RemoveIcon(std::string_view skillUqId);
  Routine2Ptr FlashIcon(std::string skillUqId);
  Routine2Ptr SetPrevent(bool isPrevent, std::string_view skillUqId);
  Routine2Ptr UpdateAnchor(bool isPlayer);  // of the side's counters
  void Clear();

 private:
  struct StatusIconBudle {
    std::string IconId;
    Handle<SkillStatusIconView> Icon;
  };

  void SetReference() override;
  SkillStatusIconView* IconOf(std::string_view skillUqId) const;
  SkillStatusIconView* IconWith(std::string_view iconId) const;
  SkillStatusIconView* Enter(const ISkillDef& skillDef, const std::string& skillUqId);
  bool IsInUse(const SkillStatusIconView& icon) const;
  SkillStatusIconView& Take();
  void Return(SkillStatusIconView& icon);

  std::map<std::string, StatusIconBudle, std::less<>> statusIcons_;  // by the skill's uqid
  std::vector<Handle<SkillStatusIconView>> pool_;
};

}  // namespace game

// The icons of the skills that stay in effect: who gets one, on which side, and under which id. And the auras that have
// been introduced.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/run/vector.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"

namespace game {

namespace StatusIconPresentation {
std::string GetUqId(std::string_view skillUqId, bool isPrimary);  // "uqid[True]"
std::string GetUqId(const ISkillDef& skill);
std::string GetDragonBloodUqId(const ISkillDef& skill);  // of its second icon
int GetIconCount(bool isPlayer);

bool IsRequiredStatusIcon(const Skill* skill, Region playersRegion, bool isForced);
Region DetermineTargetRegion(const Skill& skill, Region playersRegion);  // UNKNOWN: nowhere
bool ShouldBeRemoveByFlip(const Skill& skill);
Vector3 GetStatusIconPosition(const Skill& skill, Region playersRegion, Region targetRegion);

// Where it gets one, and under which id.
struct IconPlace {
  std::string uqId;
  bool isPlayers;
};
std::vector<IconPlace> IconsOf(const SkillPtr& skill, Region playersRegion, bool isForced);

// A null skill has no icon.
Routine2Ptr AddStatusIcon(const SkillPtr& skill, Region playersRegion, bool isForced = false, bool withoutFlash = false,
                          float delay = 0);
Routine2Ptr AddStatusIcons(const SkillList& skills, Region playersRegion);
Routine2Ptr FlashStatusIcon(const SkillPtr& skill, bool isPlayers);
Routine2Ptr RemoveStatusIcon(const SkillPtr& deadSkill, bool updateAnchor = true);
Routine2Ptr RemoveStatusIcon(std::string statusIconUqId, bool updateAnchor = true);
Routine2Ptr RemoveStatusIcons(const SkillList& deadSkills);
Routine2Ptr RemoveStatusIcons(const std::vector<std::string>& skillUqIds);  // of primary skills
Routine2Ptr UpdateAnchor();
}  // namespace StatusIconPresentation

namespace AuraPresentation {
const SkillList& IntroducedAuras(Region region);
SkillList IntroducedAuras_BothRegion();  // BLACK's first
void AddIntroducedAura(const SkillPtr& aura);
void RemoveIntroducedAura(const SkillPtr& aura);
void Clear();

// A snapshot keeps them by their ids; a restored battle finds them again among its live skills.
std::vector<std::string> IntroducedAuraIds();
void Recovery(const std::vector<std::string>& ids, const TurnStateMachine& stateMachine);
}  // namespace AuraPresentation

}  // namespace game

// Skills of one group, as the levels of one skill, look alike: their effects, colours and icons go by the group id.
#pragma once

#include <string>
#include <string_view>

namespace game::SkillGroupIdRegistry {

// Safe to call from any thread. Entries last as long as the program; the last one for a skill counts.
void Register(std::string_view skillId, std::string_view groupId);
std::string ToSkillGroupID(std::string_view skillId);

// "DMG_S1_3" without the level: "DMG_S1".
std::string ToSkillGroupIdByRegEx(std::string_view skillId);

}  // namespace game::SkillGroupIdRegistry

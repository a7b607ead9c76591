// Skills of one group, as the levels of one skill, look alike: their effects, colours and icons go by the group id.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct ICard;
struct ISkillDef;

namespace SkillGroupIdRegistry {

// Safe to call from any thread. Entries last as long as the program; the last one for a skill counts.
void Register(std::string_view skillId, std::string_view groupId);
std::string ToSkillGroupID(std::string_view skillId);

// "DMG_S1_3" without the level: "DMG_S1".
std::string ToSkillGroupIdByRegEx(std::string_view skillId);

// A restored or replayed battle has definitions that were not built in this run of the program: registers the groups of
// all skills that `cards` can bring into play. `compositeChildren` builds the children of a skill with several effects.
using CompositeChildren = std::function<std::vector<std::shared_ptr<const ISkillDef>>(const ISkillDef&)>;
void Recovery(std::span<const ICard* const> cards, const CompositeChildren& compositeChildren);

}  // namespace SkillGroupIdRegistry
}  // namespace game

/*
 * Maps skill ids to group ids through one table that threads share under a reader-writer lock.
 * ToSkillGroupID prefers a registered entry and otherwise derives the group from the wording of
 * the id. Recovery walks the skills of cards and what they lead to, and registers the derived
 * group for each id it gathers, replacing an entry that differs.
 */
#include "game/definitions/skills/skill_group_ids.h"

#include <mutex>
#include <shared_mutex>
#include <unordered_map>

#include "game/definitions/cards/card.h"

namespace game::SkillGroupIdRegistry {
namespace {

// Being transparent, it lets find take a string_view without building a string. The standard
// guarantees equal hashes for both types.
struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};

struct Groups {
  std::shared_mutex mutex;
  std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> ids{{"DR_S", "DR_S"}};
};

Groups& Shared() {
  static Groups groups;
  return groups;
}

bool IsDigit(std::string_view text, std::size_t at) {
  return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

}  // namespace

void Register(std::string_view skillId, std::string_view groupId) {
  if (skillId.empty() || groupId.empty()) return;
  Groups& groups = Shared();
  {
    // Searches of the computer opponent register the same skills over and over.
    std::shared_lock lock(groups.mutex);
    const auto found = groups.ids.find(skillId);
    if (found != groups.ids.end() && found->second == groupId) return;
  }
  // The shared lock is released first, since it cannot be upgraded and waiting here while holding
  // it would deadlock. If another thread writes in between, the later write stays.
  std::unique_lock lock(groups.mutex);
  groups.ids.insert_or_assign(std::string(skillId), std::string(groupId));
}

std::string ToSkillGroupID(std::string_view skillId) {
  // Such ids are their own group, even when the table holds an entry for them.
  if (skillId.find("CELL") != std::string_view::npos) return std::string(skillId);
  {
    Groups& groups = Shared();
    std::shared_lock lock(groups.mutex);
    const auto found = groups.ids.find(skillId);
    if (found != groups.ids.end()) return found->second;
  }
  return ToSkillGroupIdByRegEx(skillId);
}

// (.*_(S|T|A)?C?\d+)_\d+ with the last part dropped: the last place where it fits counts.
std::string ToSkillGroupIdByRegEx(std::string_view skillId) {
  // Works backwards from the last '_'. "DMG_S1_2" gives "DMG_S1", "DMG_S1_2_3" loses only its last
  // part, and "DR_S" has no digits and stays whole. The test for 0 ends the loop: start - 1 would
  // wrap round and search from the end again.
  for (std::size_t start = skillId.rfind('_'); start != std::string_view::npos;
       start = start == 0 ? std::string_view::npos : skillId.rfind('_', start - 1)) {
    std::size_t at = start + 1;
    if (at < skillId.size() && (skillId[at] == 'S' || skillId[at] == 'T' || skillId[at] == 'A')) ++at;
    if (at < skillId.size() && skillId[at] == 'C') ++at;
    if (!IsDigit(skillId, at)) continue;
    while (IsDigit(skillId, at)) ++at;
    if (at == skillId.size() || skillId[at] != '_' || !IsDigit(skillId, at + 1)) continue;
    std::size_t end = at + 1;
    while (IsDigit(skillId, end)) ++end;
    // Text behind the dropped part is kept: "DMG_S1_2_X" gives "DMG_S1_X".
    return std::string(skillId.substr(0, at)).append(skillId.substr(end));
  }
  return std::string(skillId);
}

namespace {

// Visited skills are not remembered, so definitions must not lead back to themselves. Children of
// a composite add just their id and are not followed further.
void AddAll(const ISkillDef* skill, const CompositeChildren& compositeChildren, std::vector<std::string>& ids) {
  if (!skill || skill->IsNull()) return;
  const auto add = [&](const std::shared_ptr<ISkillDef>& other) { AddAll(other.get(), compositeChildren, ids); };
  const auto addSkills = [&](const std::shared_ptr<ICard>& card) {
    if (!card) return;
    add(card->Skill_Primary);
    add(card->Skill_Secondary);
  };
  if (const TwinSkillModel* twin = skill->AsTwin()) {
    add(twin->TwinChild_First);
    add(twin->TwinChild_Second);
  }
  addSkills(skill->Summon);
  for (const std::shared_ptr<ICard>& card : skill->GenerativeCards) addSkills(card);
  if (const DesireSkillModel* desire = skill->AsDesire()) add(desire->DesireChild);
  if (skill->IsComposite) {
    for (const std::shared_ptr<const ISkillDef>& child : compositeChildren(*skill)) ids.push_back(child->Id);
  }
  ids.push_back(skill->Id);
}

}  // namespace

void Recovery(std::span<const ICard* const> cards, const CompositeChildren& compositeChildren) {
  std::vector<std::string> ids;
  for (const ICard* card : cards) {
    AddAll(card->Skill_Primary.get(), compositeChildren, ids);
    AddAll(card->Skill_Secondary.get(), compositeChildren, ids);
  }
  // Registering comes after the walk, so no lock is held while compositeChildren runs.
  for (const std::string& id : ids) Register(id, ToSkillGroupIdByRegEx(id));
}

}  // namespace game::SkillGroupIdRegistry

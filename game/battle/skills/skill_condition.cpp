/*
 * Answers for groups of conditions and adds a damage test to an existing condition. A group tells
 * its members that a group is asking, whatever it was told itself, so this also holds for nested
 * groups.
 */
#include "game/battle/skills/skill_condition.h"

#include <algorithm>

#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill_factory.h"

namespace game {

// A group without members answers true here, while an empty OR group answers false.
bool AndCondGroup::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                             bool) const {
  return std::ranges::all_of(
      Children(), [&](const SkillConditionPtr& child) { return child->CanInvoke(skill, mVisitor, visitor, true); });
}

std::string AndCondGroup::CondsStr() const {
  std::string text;
  for (const SkillConditionPtr& child : Children()) {
    if (!text.empty()) text += '&';
    text += child->Name();
  }
  return text;
}

bool OrCondGroup::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                            bool) const {
  return std::ranges::any_of(
      Children(), [&](const SkillConditionPtr& child) { return child->CanInvoke(skill, mVisitor, visitor, true); });
}

SkillConditionPtr AndDamaged(const SkillConditionPtr& condition, AntiDamageInterest interest) {
  const std::string_view name = interest == AntiDamageInterest::Skill         ? "SkillDMGGreater"
                                : interest == AntiDamageInterest::Thunderbolt ? "ThunderboltDMGGreater"
                                : interest == AntiDamageInterest::Poison      ? "PoisonDMGGreater"
                                                                              : "";
  // An empty name marks a kind without a damage test.
  if (name.empty()) return condition;
  std::vector<SkillConditionPtr> children;
  // The old group may serve other skills, so its members are copied into a new one. A&B becomes
  // A&B&X in one flat group, which keeps A and B within reach of GetSkillCondition; A|B stays
  // whole as the first member beside X.
  if (auto group = dynamic_cast<const AndCondGroup*>(condition.get()))
    children = group->Children();
  else
    children.push_back(condition);
  const JsonNode anyDamage = JsonNode::Object({{"param", JsonNode::Object({{"absl_cond", 1}, {"absl", 1}})}});
  children.push_back(SkillFactory::Condition(name, anyDamage));
  return std::make_shared<AndCondGroup>(std::move(children));
}

}  // namespace game

// Skills that other skills make up while a battle runs. A generated skill has the uqid of its parent and an ending that
// names its family; each family can tell its children and give back the parent's uqid.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/battle/fwd.h"
#include "game/definitions/skill_builder.h"

namespace game {

// Which of the acquired elements an element skill looks at.
enum class SkillGenContext : int { None = 0, Latest = 1, Most = 2, All = 3 };

// The amounts of the skills that an element skill makes, by what they do.
struct SkillGenData {
  SkillGenContext Context = SkillGenContext::None;
  int AbslS = 0;  // damage
  int AbslP = 0;  // poison
  int AbslF = 0;  // fireball
  int AbslD = 0;  // drain, heal
};

// What the children of all families have in common; each family adds the rest.
GeneratedSkill ChildOf(const ISkillDef& parent);

// Makes the live skill: it is ready, waits at its steps and, where `isKilledAtEnd`, dies at the end of its life-time.
SkillPtr CreateChild(const SkillDefPtr& definition, bool isKilledAtEnd, ModelVisitor& mVisitor,
                     TurnStateMachine& machine);

// The same for a live skill.
void RegisterChild(const SkillPtr& child, bool isKilledAtEnd, ModelVisitor& mVisitor, TurnStateMachine& machine);

// Makes the live skill of a child that lasts for several turns: it also gets its clock, and one that guards against
// several kinds of damage is parted.
SkillPtr CreateLastingChild(const SkillDefPtr& definition, ModelVisitor& mVisitor, TurnStateMachine& machine);

// A turn begins: the children of the turn before leave the battle.
void RemoveChildren(const SkillList& children, ModelVisitor& mVisitor, TurnStateMachine& machine);

}  // namespace game

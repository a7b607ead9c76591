// Skills that come into play while a battle runs: those that other skills make up, and those of cards that they bring.
//
// A skill that was made up has the uqid of its parent and an ending that names its family; each family can tell its
// children and give back the parent's uqid.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/battle/fwd.h"
#include "game/definitions/skills/skill_builder.h"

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

// --- skills that others make up
// What they all have in common; each family adds the rest.
GeneratedSkill ChildOf(const ISkillDef& parent);

// Makes a definition of it, of the parent's side.
std::shared_ptr<ISkillDef> ChildDefinition(GeneratedSkill child, const ISkillDef& parent);

// The ending of families that also name the parent's slot: "_skill_Senki_" for the family "Senki_". The second one
// finds where it begins; npos when the uqid has none, or when nothing follows it.
std::string SlotEnding(bool isPrimary, std::string_view family);
std::size_t FindSlotEnding(std::string_view uqId, std::string_view family);

// It is ready, waits at its steps, and dies where its life-time ends; or else at the step where it has fired.
void RegisterChild(const SkillPtr& child, ModelVisitor& mVisitor, TurnStateMachine& machine, bool diesAtItsEnd = true);

// Makes the live skill of a child that lasts until its side draws again. It has a clock, and a guard against several
// kinds of damage is parted.
SkillPtr CreateLastingChild(const SkillDefPtr& definition, ModelVisitor& mVisitor, TurnStateMachine& machine);

// The side draws: they are dead, and leave the battle.
void RemoveChildren(const SkillList& children, ModelVisitor& mVisitor, TurnStateMachine& machine);

// --- skills of a card that comes onto the board
// In a clock-bomb walk the battle's own machine.
TurnStateMachine& OriginalMachine(const ModelVisitor& mVisitor, TurnStateMachine& machine);

// A live skill that is ready, but waits at no step yet.
SkillPtr EnterSkill(const SkillDefPtr& definition, ModelVisitor& mVisitor, TurnStateMachine& machine);
void RegisterAtItsSteps(const SkillPtr& skill, TurnStateMachine& machine);

// A primary skill now acts at its steps, by its parts or, as a clock bomb, when it has run out. Its life time counts in
// the turns of that side.
void BringIntoPlay(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& machine, Region side);

// The card's combo skill, at all its steps; null when it has none.
SkillPtr EnterCombo(const BattleCard& card, Location location, ModelVisitor& mVisitor, TurnStateMachine& machine);

}  // namespace game

/*
 * Builds definitions for skills that other skills create, and enters skills from children or cards
 * into the turn state machine. A child starts from ChildOf, gets its own fields from the caller
 * and becomes a definition in ChildDefinition; RegisterChild or CreateLastingChild then brings it
 * into play. Entering means being listed in AllSkills and, for most kinds, being registered at the
 * steps of its InvokeTiming. Cards use EnterSkill and EnterCombo, while BringIntoPlay picks the
 * registration that suits the kind of skill.
 */
#include "game/battle/states/generated_skills.h"

#include <algorithm>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/cards/card.h"

namespace game {

// The caller still has to set the id, the end of life and what the skill executes, and must
// overwrite IsPrimary when the child belongs to a secondary skill.
GeneratedSkill ChildOf(const ISkillDef& parent) {
  return {.Name = parent.Name,
          .LifeTime_Begin = "3D",
          .Method = "DefaultCalcMethod",
          .Condition_Start = "DefaultCondition",
          .Condition = "DefaultCondition",
          .IsPrimary = true};
}

std::shared_ptr<ISkillDef> ChildDefinition(GeneratedSkill child, const ISkillDef& parent) {
  const std::shared_ptr<ISkillDef> definition = CreateGeneratedSkill(std::move(child));
  definition->SetRegion(parent.Region);
  return definition;
}

std::string SlotEnding(bool isPrimary, std::string_view family) {
  return std::string(isPrimary ? "_skill_" : "_combo_").append(family);
}

// Finds where the earliest ending of either slot begins, so an id with several of them is cut back
// to its root. An ending with nothing after it does not count; npos, the largest value, loses to
// any real position in min.
std::size_t FindSlotEnding(std::string_view uqId, std::string_view family) {
  std::size_t first = uqId.npos;
  for (bool isPrimary : {true, false}) {
    const std::string ending = SlotEnding(isPrimary, family);
    const std::size_t at = uqId.find(ending);
    if (at != uqId.npos && at + ending.size() < uqId.size()) first = std::min(first, at);
  }
  return first;
}

void RegisterAtItsSteps(const SkillPtr& skill, TurnStateMachine& machine) {
  for (const std::string& code : skill->SkillDef()->InvokeTiming) machine.RegisterInvokingSkill(ToStep(code), skill);
}

void RegisterChild(const SkillPtr& child, ModelVisitor& mVisitor, TurnStateMachine& machine, bool diesAtItsEnd) {
  mVisitor.ForceResetActivity(*child);
  RegisterAtItsSteps(child, machine);
  machine.AllSkills.push_back(child);
  mVisitor.RVisitor->Invoked_AllSkills.push_back(child);
  const std::string& end = child->SkillDef()->LifeTime_End;
  if (diesAtItsEnd && !end.empty()) machine.RegisterKillingSkill(ToStep(end), child);
}

SkillPtr CreateLastingChild(const SkillDefPtr& definition, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  SkillLocationRegistry& locations = mVisitor.SkillLocationRegistry;
  locations.UnRegister(*definition);
  const SkillPtr child =
      SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(definition, locations), mVisitor);
  mVisitor.ForceResetActivity(*child);
  machine.CreateLifeTimeWatcherIfNeed(*child, mVisitor, mVisitor.TurnRegion);
  // Such a skill is handed to RegisterMultipleInterest in place of its own steps and the entry in
  // AllSkills made here.
  if (IsMultipleAntiDamageInterest(*child)) {
    machine.RegisterMultipleInterest(child, mVisitor);
  } else {
    RegisterAtItsSteps(child, machine);
    machine.AllSkills.push_back(child);
  }
  mVisitor.RVisitor->Invoked_AllSkills.push_back(child);
  return child;
}

// Compares by UqId and not by pointer, so another instance of the same child is removed too. Each
// is killed before it leaves AllSkills; other lists are not touched here.
void RemoveChildren(const SkillList& children, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  if (children.empty()) return;
  std::erase_if(machine.AllSkills, [&](const SkillPtr& skill) {
    auto isIt = [&](const SkillPtr& child) { return child->UqId() == skill->UqId(); };
    if (std::ranges::none_of(children, isIt)) return false;
    mVisitor.Kill(*skill);
    return true;
  });
}

// --- cards

void BringIntoPlay(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& machine, Region side) {
  // The first kind that fits wins, so a clock bomb is not registered at its own steps here. The
  // watcher for its lifetime is asked for whatever the kind.
  if (SkillUtils::IsClockBombSkill(*skill)) {
    machine.CreateClockBombWatcherIfNeed(*skill, mVisitor);
  } else if (IsMultipleAntiDamageInterest(*skill)) {
    machine.RegisterMultipleInterest(skill, mVisitor);
  } else if (IsChakra(*skill)) {
    mVisitor.AntiDamageSkillRegistry.Register(skill);
  } else if (skill->IsComposite()) {
    skill->Invoke(mVisitor, machine);  // its parts live on
  } else {
    RegisterAtItsSteps(skill, machine);
  }
  machine.CreateLifeTimeWatcherIfNeed(*skill, mVisitor, side);
}

// During a clock-bomb walk this is the parent's machine if one is set, otherwise the one passed
// in.
TurnStateMachine& OriginalMachine(const ModelVisitor& mVisitor, TurnStateMachine& machine) {
  TurnStateMachine* parent = mVisitor.IsClockBombTraverse ? mVisitor.RVisitor->StateMachine_Parent : nullptr;
  return parent ? *parent : machine;
}

SkillPtr EnterSkill(const SkillDefPtr& definition, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  const SkillPtr skill = SkillFactory::Create(definition, mVisitor);
  machine.AllSkills.push_back(skill);
  mVisitor.ForceResetActivity(*skill);
  return skill;
}

SkillPtr EnterCombo(const BattleCard& card, Location location, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  const SkillDefPtr definition = card.Skill_Secondary;
  if (!definition || definition->IsNull()) return nullptr;
  mVisitor.SkillLocationRegistry.Register(*definition, location);
  const SkillPtr combo = EnterSkill(definition, mVisitor, machine);
  // Every combo is registered at S4E. One that is not composite also gets its own steps, and its
  // definition is taken off the list for creation at END.
  machine.RegisterInvokingSkill(Step::S4E, combo);
  if (!definition->IsComposite) {
    RegisterAtItsSteps(combo, machine);
    std::erase(machine.Creating(Step::END), definition);
  }
  return combo;
}

}  // namespace game

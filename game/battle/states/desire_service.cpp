/*
 * Keeps desire skills in two lists, those that wait and those that are used up.
 * AddInvokedDesireSkill puts a desire into the first list together with a cell.
 * CreateAndRegisterAdditionalSkills compares the HP at the start of the turn with the threshold of
 * each waiting desire, moves those that reach it to the second list and brings their children into
 * play. Since a new desire is checked against both lists, one that has been granted does not wait
 * again.
 */
#include "game/battle/states/desire_service.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/generated_skills.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

constexpr std::string_view DESIRE_CHILD = "_desirechild";

void DesireService::AddInvokedDesireSkill(const Skill& skill, Location location) {
  // The desire arrives wrapped in a life-time clock. The cast below relies on this test.
  if (!SkillUtils::IsLifeTimeClockSkill(skill)) return;
  const SkillDefPtr& desire = static_cast<const LifeTimeClockDef&>(*skill.SkillDef()).OriginDef;
  if (!IsDesireSkill(*desire)) return;
  // Compares the definitions themselves, not the pointers, so an equal definition in another
  // object counts as the same desire.
  auto isIt = [&](const SkillDefPtr& other) { return *other == *desire; };
  if (std::ranges::none_of(*invoked_, isIt, &Waiting::skill) && std::ranges::none_of(*expired_, isIt))
    invoked_.Write().push_back({desire, location});
}

static SkillPtr CreateDesireChild(const ISkillDef& desire, Location location, ModelVisitor& mVisitor,
                                  TurnStateMachine& machine) {
  const SkillDefPtr definition =
      SkillUtils::ReplaceSkillDefForClockSkill(desire.AsDesire()->DesireChild, mVisitor.SkillLocationRegistry);
  // The child takes over the cell that was stored with its desire.
  mVisitor.SkillLocationRegistry.Register(*definition, location);
  const SkillPtr child = EnterSkill(definition, mVisitor, machine);
  mVisitor.RVisitor->Invoked_AllSkills.push_back(child);
  const bool isMultiple = IsMultipleAntiDamageInterest(*child);
  if (SkillUtils::IsClockBombSkill(*child))
    machine.CreateClockBombWatcherIfNeed(*child, mVisitor);
  else if (!isMultiple && !child->IsComposite())  // these act by their parts
    RegisterAtItsSteps(child, machine);
  machine.CreateLifeTimeWatcherIfNeed(*child, mVisitor, mVisitor.TurnRegion);
  // This choice is separate from the one above, so a clock bomb passes through it as well.
  // Composites and multiple guards, left out above, come into play here; Effect() and Method() are
  // asked only of the remaining skills.
  if (child->IsComposite())
    child->Invoke(mVisitor, machine);
  else if (isMultiple)
    machine.RegisterMultipleInterest(child, mVisitor);
  else if (child->Effect()->AntiDamageInterest() || child->Method()->Name() == "ByEffect")
    mVisitor.AntiDamageSkillRegistry.Register(child);
  return child;
}

SkillList DesireService::CreateAndRegisterAdditionalSkills(ModelVisitor& mVisitor, TurnStateMachine& machine) {
  SkillList children;
  // A simulation leaves both lists untouched, so the desires go on waiting for the real draw.
  if (mVisitor.IsSimulation() || invoked_->empty()) return children;
  const TurnStartHP& hp = mVisitor.AtTurnStart;
  std::vector<Waiting> released;
  std::ranges::copy_if(*invoked_, std::back_inserter(released), [&](const Waiting& waiting) {
    const int percent = SkillParamParser::Parse("per@DesireService", waiting.skill->Param, 0);
    // Multiplies instead of dividing, so nothing is rounded, and in 64 bits, so large HP do not
    // overflow. With 30000 HP in total and 50 percent, 15000 HP release the wish (1500000 on both
    // sides) and 15001 do not. Without a percentage the threshold is 0 HP.
    return hp.Self_CurrentHP * 100LL <= static_cast<long long>(hp.Self_TotalHP) * percent;
  });
  // Works on a separate list, because the loop erases from invoked_.
  for (const Waiting& waiting : released) {
    std::erase_if(invoked_.Write(), [&](const Waiting& other) { return other.skill == waiting.skill; });
    // Noted as expired before the child is made, so that the desire is already refused should it
    // be added again meanwhile.
    expired_.Write().push_back(waiting.skill);
    children.push_back(CreateDesireChild(*waiting.skill, waiting.location, mVisitor, machine));
  }
  return children;
}

DesireService::Skills DesireService::GetAllSkill(Region region) const {
  Skills skills;
  for (const Waiting& waiting : *invoked_) {
    if (waiting.skill->Region == region) skills.Invoked.push_back(waiting.skill);
  }
  std::ranges::copy_if(*expired_, std::back_inserter(skills.Expired),
                       [&](const SkillDefPtr& skill) { return skill->Region == region; });
  return skills;
}

std::string TrimDesireChildSkillUqIDPostfix(std::string_view uqId) {
  return Replace(uqId, DESIRE_CHILD, "");
}
bool IsDesireChild(std::string_view uqId) {
  return Contains(uqId, DESIRE_CHILD);
}
bool IsDesireChild(const ISkillDef& definition) {
  return IsDesireChild(definition.UqId);
}
bool IsDesireSkill(const ISkillDef& definition) {
  return definition.AsDesire() != nullptr;
}

std::string FixDescriptionForDesireSkill(std::string_view childDescription) {
  static const Regex whileOnBoard("盤面で表になっている間、");
  static const Regex forTurns("盤面で表になっている(.*?ターンの間、)(毎ターン)?");
  // "盤面で表になっている3ターンの間、毎ターン" becomes "3ターンの間、". The plain phrase has to go first, since forTurns
  // could otherwise begin at it and run on to a later "ターンの間、".
  return forTurns.Replace(whileOnBoard.Replace(childDescription, ""), "$1");
}

void DesireService::Waiting::Describe(Members& m) {
  m("Skill", skill)("Location", location);
}

void DesireService::Describe(Members& m) {
  m("InvokedDesireSkills", invoked_)("ExpiredDesireSkills", expired_);
}

}  // namespace game

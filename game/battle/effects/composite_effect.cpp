/*
 * Splits a composite skill into one child skill for each of its effects and brings the children
 * into the running turn. When the composite fires, it has the child definitions built from its
 * own, creates all the skills, and then enters them one by one at its location. Entering puts a
 * child into the state machine's lists and queues, so that it fires and ends by its own timing
 * from then on. The definitions can also be built without firing anything, from the parent's
 * definition alone.
 */
#include "game/battle/effects/composite_effect.h"

#include <optional>
#include <string>

#include "engine/base/enum_names.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/skills/skill_codes.h"

namespace game {
namespace {

// What a text of the parent says to the child of that type.
std::string PartFor(std::string_view typeName, std::string_view text) {
  // A child for which nothing is found gets an empty text, not the whole text of the parent.
  return SkillUtils::ExtractMetaParam('#', typeName, text).value_or(std::string());
}

// Puts a comma before each code except at the start: "1A" and "2B" become "1A,2B", and an empty
// list becomes an empty text.
std::string Joined(const std::vector<std::string>& codes) {
  std::string text;
  for (const std::string& code : codes) text += (text.empty() ? "" : ",") + code;
  return text;
}

class CompositeEffect final : public SkillEffect {
 public:
  explicit CompositeEffect(std::vector<SkillEffectPtr> children) : children_(std::move(children)) {}

  SkillType Type() const override { return SkillType::COMPOSISION; }
  const std::vector<SkillEffectPtr>& Children() const { return children_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // The location is looked up once, and all children share it.
    const std::optional<Location> location = mVisitor.GetSkillLocation(*skill);
    SkillList children;
    for (const SkillDefPtr& definition :
         CreateCompositeSkillChildren(*skill->SkillDef(), children_, mVisitor.SkillLocationRegistry)) {
      children.push_back(SkillFactory::Create(definition, mVisitor));
    }
    // Children enter only after all of them have been created, so no child is made while a sibling
    // is already in play.
    for (const SkillPtr& child : children) Enter(child, location, mVisitor, stateMachine);
  }

 private:
  static void Enter(const SkillPtr& child, std::optional<Location> location, ModelVisitor& mVisitor,
                    TurnStateMachine& stateMachine) {
    const ISkillDef& definition = *child->SkillDef();
    // A parent without a location still has its children entered; they just get no location
    // either.
    if (location) mVisitor.SkillLocationRegistry.Register(definition, *location);
    mVisitor.ForceResetActivity(*child);
    stateMachine.AllSkills.push_back(child);
    // An empty end means that no step is set to kill the child.
    if (!definition.LifeTime_End.empty()) stateMachine.RegisterKillingSkill(ToStep(definition.LifeTime_End), child);
    mVisitor.AddInvokedCompositeChildSkill(child);
    // A multiple interest is registered in its own way and skips the loop over the timings. Other
    // children are queued once for each of their timings.
    if (IsMultipleAntiDamageInterest(*child)) {
      stateMachine.RegisterMultipleInterest(child, mVisitor);
    } else {
      for (const std::string& code : definition.InvokeTiming) {
        stateMachine.RegisterInvokingSkill(ToStep(code), child, true);
      }
    }
    if (definition.IsAura) mVisitor.EntriedAura.push_back(child);
    // The life time watcher of an aura child is created for both sides; that of another child is
    // tied to the side whose turn it is now.
    const bool isAuraChild = child->IsAura() && child->IsCompositeChild();
    stateMachine.CreateLifeTimeWatcherIfNeed(*child, mVisitor, isAuraChild ? Region::BOTH : mVisitor.TurnRegion);
  }

  std::vector<SkillEffectPtr> children_;
};

}  // namespace

// The place of an effect in the list goes into its child's UqId, so a change of the order changes
// which child has which UqId. Name, Keep, LifeTime_Begin and Condition_Start are handed on whole,
// while the end, timing, method and condition are cut to the child's own part.
SkillDefList CreateCompositeSkillChildren(const ISkillDef& parent, const std::vector<SkillEffectPtr>& effects,
                                          SkillLocationRegistry& locations) {
  SkillDefList children;
  for (std::size_t i = 0; i < effects.size(); ++i) {
    const SkillEffect& effect = *effects[i];
    const std::string_view type = EnumName(effect.Type());
    // Parameters are cut by the effect's name, while the texts below are cut by the name of its
    // type. The two can differ, so both must fit what the parent's data uses.
    const JsonNode param = SkillUtils::TrimMetaParam('.', effect.Name(), parent.Param);
    GeneratedSkill child;
    child.UqId = SkillUtils::AddCompositeSkillUqIDPostfix(parent.UqId, static_cast<int>(i));
    child.Id = ProtectionCounterModel::ToCompositeChildProtectionCounterId(
        std::string(SkillUtils::SkillTypeToGroupId(effect.Type())) + (parent.IsAura ? "_A" : "_S"), &effect);
    child.Name = parent.Name;
    child.Keep = parent.Keep;
    child.LifeTime_Begin = parent.LifeTime_Begin;
    child.LifeTime_End = PartFor(type, parent.LifeTime_End);
    // The timings are a list in the parent, so they are joined into one text before the child's
    // part is cut out.
    child.Exec = PartFor(type, Joined(parent.InvokeTiming));
    child.Method = PartFor(type, parent.Method);
    child.Condition_Start = parent.Condition_Start;
    child.Condition = PartFor(type, parent.Condition);
    child.IsPrimary = parent.IsPrimary;
    child.IsAura = parent.IsAura;
    child.Param = param["param"];
    child.Var = param["var"];
    child.Const = param["const"];
    child.ParentSkillId = parent.Id;
    // Only the first child carries the flag on, so one composite doesn't yield several children
    // that change the card.
    child.IsMetamorphosis = i == 0 && parent.IsMetamorphosis;

    const std::shared_ptr<ISkillDef> definition = CreateGeneratedSkill(std::move(child));
    definition->SetRegion(parent.Region);
    // A parent that is split again gives the same UqIds, so an entry left from an earlier split is
    // cleared. This comes before the replacement for clock skills, which is given the same
    // registry.
    locations.UnRegister(*definition);
    children.push_back(SkillUtils::ReplaceSkillDefForClockSkill(definition, locations));
  }
  return children;
}

SkillEffectPtr SkillEffectRegistry::CreateComposite(const ISkillDef&, std::vector<SkillEffectPtr> children) {
  return std::make_shared<CompositeEffect>(std::move(children));
}

SkillDefList CreateCompositeSkillChildren(const ISkillDef& parent, SkillLocationRegistry& locations) {
  const auto* composite = dynamic_cast<const CompositeEffect*>(SkillFactory::ElementsOf(parent).Effect.get());
  return composite ? CreateCompositeSkillChildren(parent, composite->Children(), locations) : SkillDefList();
}

}  // namespace game

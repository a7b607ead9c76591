// How definitions become live skills at the steps of a battle, and the skills that others need beside them.
#include <algorithm>
#include <exception>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/skills/skill_def.h"

namespace game {
namespace {

bool IsWatcher(const ISkillDef& definition) {
  return dynamic_cast<const LifeTimeWatcherDef*>(&definition) || dynamic_cast<const ClockBombWatcherDef*>(&definition);
}

// Whether a definition that waits may be created in an action of `region`: in its turn and on the board, or an aura.
bool IsReady(const ISkillDef& definition, Region region, const ModelVisitor& mVisitor) {
  // BOTH lets either side's definitions through. A child generated by metamorphosis passes
  // whatever its region, but still needs a location unless it is an aura.
  const bool isAsked = region == Region::BOTH || definition.Region == region ||
                       mVisitor.IsGeneratedCompositeChildByMetamorphosis(definition);
  return isAsked && (definition.IsAura || mVisitor.HasLocation(definition));
}

}  // namespace

void TurnStateMachine::RegisterSkill(const SkillDefPtr& definition, SkillLocationRegistry& locations) {
  // A missing or null definition is an ordinary case and is skipped, while the incomplete ones
  // below are errors that throw.
  if (!definition || definition->IsNull()) return;
  if (definition->Region == Region::UNKNOWN) {
    throw std::logic_error(definition->ToString() + "'s region is unknown");
  }
  if (definition->LifeTime_Begin.empty()) {
    throw std::logic_error("invalid lifetime_begin in skill def[" + definition->ToString() + "]");
  }
  // Only one placed skill may wait at 3D. A waiting definition blocks the new one only if it has a
  // location, though the message lists the ids of everything that waits there.
  if (!definition->IsAura && (definition->IsPrimary || definition->IsTrap)) {
    const SkillDefList& waiting = Creating(Step::S3D);
    if (std::ranges::any_of(waiting, [&](const SkillDefPtr& other) { return locations.HasLocation(*other); })) {
      std::string ids;
      for (const SkillDefPtr& other : waiting) ids += (ids.empty() ? "" : ",") + other->Id;
      throw std::logic_error("already registerd place skill <<" + ids + ">>");
    }
  }
  // Declared outside the try block so that the error message names the definition that was being
  // registered, which may already be the clock variant.
  SkillDefPtr registered = definition;
  try {
    registered = SkillUtils::ReplaceSkillDefForClockSkill(definition, locations);
    // A primary skill waits at the step named by its LifeTime_Begin; others wait at END. An
    // unusable step code therefore matters only for primary skills.
    RegisterCreatingSkill(registered->IsPrimary ? ToStep(registered->LifeTime_Begin) : Step::END, registered);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    std::throw_with_nested(std::logic_error("attempt to register skill<<" + registered->ToString() + ">> failed"));
  }
}

SkillList TurnStateMachine::CreateSkillThenRegisterInvokeAndRemove(Step step, ModelVisitor& mVisitor, Region region,
                                                                   bool registerAt4CIfPrimary) {
  SkillList created;
  if (Creating(step).empty()) return created;

  // The choice is made before anything is created. Definitions that are not ready, such as those
  // of the other side, stay in the list for a later call.
  SkillDefList ready;
  std::ranges::copy_if(Creating(step), std::back_inserter(ready),
                       [&](const SkillDefPtr& definition) { return IsReady(*definition, region, mVisitor); });
  for (const SkillDefPtr& definition : ready) {
    created.push_back(CreateLiveSkill(definition, mVisitor, registerAt4CIfPrimary));
  }
  // Removal compares pointers with the chosen ones, so a definition that joined the list in the
  // meantime would stay. A definition whose creation failed is removed too and is not tried again;
  // its place in the result is taken by a null skill.
  std::erase_if(Creating(step),
                [&](const SkillDefPtr& waiting) { return std::ranges::find(ready, waiting) != ready.end(); });
  return created;
}

SkillPtr TurnStateMachine::CreateLiveSkill(const SkillDefPtr& definition, ModelVisitor& mVisitor,
                                           bool registerAt4CIfPrimary) {
  SkillPtr skill;
  try {
    skill = SkillFactory::Create(definition, mVisitor);
    mVisitor.TrapComboStatusManager.Register(*skill);
  } catch (const std::exception& error) {  // the battle goes on without this skill
    CrashReportHelper::LogException(error);
    // Returning here keeps the failed skill out of AllSkills and out of the step lists filled
    // below.
    return SkillFactory::CreateNullSkill();
  }

  const bool isWatcher = IsWatcher(*definition);
  // Non-primary skills go to 4E and have their activity reset at once. Primary ones go to 4C only
  // when the caller asks for it. Auras, watchers and wedge consumers take neither path.
  if (!skill->IsAura() && !isWatcher && !dynamic_cast<const WedgeConsumerDef*>(definition.get())) {
    if (!skill->IsPrimary()) {
      RegisterInvokingSkill(Step::S4E, skill);
      mVisitor.ForceResetActivity(*skill);
    } else if (registerAt4CIfPrimary) {
      RegisterInvokingSkill(Step::S4C, skill);
    }
  }

  // Clock bombs, composites, guards with several interests and auras have machinery of their own that decides.
  const bool firesByItself = !dynamic_cast<const ClockBombDef*>(definition.get()) && !definition->IsComposite &&
                             !skill->IsAura() && !IsMultipleAntiDamageInterest(*skill);
  // A watcher is registered at its timings even if one of the exclusions above applies to it.
  if (isWatcher || firesByItself) {
    for (const std::string& code : definition->InvokeTiming) RegisterInvokingSkill(ToStep(code), skill);
  }
  // The block for 4E and 4C passed watchers over, so their activity is reset here.
  if (isWatcher) mVisitor.ForceResetActivity(*skill);

  if (definition->IsPrimary) {
    // A composite dies at 4G whatever its LifeTime_End says. For other primary skills an empty
    // LifeTime_End means that no killing step is registered here.
    if (definition->IsComposite) {
      RegisterKillingSkill(Step::S4G, skill);
    } else if (!definition->LifeTime_End.empty()) {
      RegisterKillingSkill(ToStep(definition->LifeTime_End), skill);
    }
  }
  AllSkills.push_back(skill);
  return skill;
}

// --- clocks and wedges

void TurnStateMachine::CreateWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor, Region region) {
  // A watcher shares the UqId of the skill it watches, which is how an existing one is recognised.
  // A live watcher ends the call, so repeated calls do not add a second one.
  const auto watches = [&](const ISkillDef& watcher) { return watcher.UqId == skill.UqId(); };
  if (std::ranges::any_of(GetSkills(Step::S10B), [&](const SkillPtr& other) { return watches(*other); })) return;

  // It waits already when the skill works from the hand.
  if (std::ranges::none_of(Creating(Step::S10B), [&](const SkillDefPtr& other) { return watches(*other); })) {
    RegisterSkill(CreateWatcher(skill.SkillDef(), mVisitor.ClockSkillWatcherRegistry), mVisitor.SkillLocationRegistry);
  }
  // This creates every definition that is ready at 10B for the region, not just the one for this
  // skill. If the watcher is not ready yet, it goes on waiting.
  CreateSkillThenRegisterInvokeAndRemove(Step::S10B, mVisitor, region, true);
}

void TurnStateMachine::CreateLifeTimeWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor, Region region) {
  if (skill.IsComposite() || !dynamic_cast<const LifeTimeClockDef*>(skill.SkillDef().get())) return;
  CreateWatcherIfNeed(skill, mVisitor, region);
}

void TurnStateMachine::CreateClockBombWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor) {
  if (!dynamic_cast<const ClockBombDef*>(skill.SkillDef().get())) return;
  // The skill's own region is used, so the watcher can be created in either side's turn.
  CreateWatcherIfNeed(skill, mVisitor, skill.Region());
}

void TurnStateMachine::CreateWedgeConsumerIfNeed(const Skill& skill, ModelVisitor& mVisitor, RoutingVisitor& routing) {
  if (!skill.SkillDef()->IsWedgeConsumer) return;
  // The consumer waits at the step where its skill's kind is registered to be invoked, 4C for
  // primary skills and 4E for others, and is made live at once if it is ready.
  const Step step = skill.IsPrimary() ? Step::S4C : Step::S4E;
  RegisterCreatingSkill(step, std::make_shared<WedgeConsumerDef>(skill.SkillDef()));
  for (const SkillPtr& consumer : CreateSkillThenRegisterInvokeAndRemove(step, mVisitor, mVisitor.TurnRegion, true)) {
    // Being listed as invoked gives the consumer an index for the sorting methods of
    // RoutingVisitor.
    routing.Invoked_AllSkills.push_back(consumer);
    RegisterKillingSkill(Step::END, consumer);
  }
}

// --- guards against several kinds of damage

void TurnStateMachine::RegisterMultipleInterest(const SkillPtr& startedSkill, ModelVisitor& mVisitor) {
  // The children take the place of the started skill, and RegisterChildInterest adds each of them
  // to AllSkills. Leaving the original in would list the same guard twice.
  std::erase(AllSkills, startedSkill);
  const bool isFlipTrigger = SkillUtils::IsPieceFlippedTrigger(*startedSkill->SkillDef());
  SkillList children;
  // One child is made for each interest that is set, so a guard against two kinds of damage
  // becomes two skills with timings of their own. Only invalid_argument skips an interest; other
  // exceptions leave the method.
  ForEachFlag(ToAntiDamageInterest(*startedSkill), [&](AntiDamageInterest interest) {
    try {
      children.push_back(RegisterChildInterest(interest, *startedSkill, mVisitor, isFlipTrigger));
    } catch (const std::invalid_argument& error) {  // it guards against nothing: the battle goes on without it
      CrashReportHelper::LogException(error);
    }
  });
  mVisitor.AntiDamageSkillService.RegisterMultipleInterest(startedSkill, children);
}

SkillPtr TurnStateMachine::RegisterChildInterest(AntiDamageInterest interest, const Skill& startedSkill,
                                                 ModelVisitor& mVisitor, bool isFlipTrigger) {
  const std::vector<Step> timings = ToChildInvokingTimings(
      startedSkill, interest, isFlipTrigger ? AntiDamageTriggerType::Piece : AntiDamageTriggerType::Whole);

  const auto copy = std::make_shared<ImmutableSkillModel>();
  // Assigning through the base class copies just the ISkillDef part. The copy can then get its own
  // timings without changing the definition that the started skill still uses.
  static_cast<ISkillDef&>(*copy) = *startedSkill.SkillDef();  // without the clock that it may have had
  copy->InvokeTiming.clear();
  for (Step step : timings) copy->InvokeTiming.emplace_back(CodeOf(step));
  // The clock variant is chosen anew from the copy, after its timings have been replaced, so the
  // child's definition carries the new ones.
  const SkillPtr child =
      SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(copy, mVisitor.SkillLocationRegistry));
  mVisitor.ForceResetActivity(*child);

  // Read before the effect is overridden and used again below to decide on the registration.
  const bool isAntiDamage = child->Effect()->AntiDamageInterest().has_value();
  if (isAntiDamage) child->OverrideEffect(child->Effect()->OverrideInterest(interest));
  OverrideChildConditionByInterest(*child, interest);
  if (startedSkill.Method()->Name() == "ByTotalDamaged") OverrideChildMethodByInterest(*child, interest);
  const auto* byEffect = GetSkillCalcMethod<ByEffect>(*child);
  if (IsChakra(*child) && byEffect) child->OverrideMethod(byEffect->OverrideInterest(interest));

  // A counter answers what was really dealt.
  if (startedSkill.Type() == SkillType::COUNTER) {
    // A thunderbolt counter that is no trap may answer without damage. In the other cases the
    // damage test is joined to the condition that the overrides above left, so this must come
    // after them.
    const bool needsDamage = interest != AntiDamageInterest::Thunderbolt || startedSkill.IsTrap();
    if (needsDamage) child->OverrideCondition(AndDamaged(child->Condition(), interest));
  }

  // The child does not go through CreateLiveSkill: it is registered just at the timings of its
  // interest, and no killing step is set here.
  for (Step step : timings) RegisterInvokingSkill(step, child);
  AllSkills.push_back(child);
  if ((isAntiDamage || byEffect) && !mVisitor.IsSimulation()) mVisitor.AntiDamageSkillRegistry.Register(child);
  return child;
}

// --- auras

void TurnStateMachine::KillAura(const SkillPtr& aura, ModelVisitor& mVisitor) {
  // Killing the aura is not enough, because its effect is also held in a registry or in skills of
  // its own. Each branch withdraws it where its kind is kept.
  mVisitor.Kill(*aura);
  RegistryFacade& registries = mVisitor.Registries;
  if (aura->Type() == SkillType::SOUL_CONSUMER) {
    registries.SoulRegistry.Quit(mVisitor.TurnRegion, aura->UqId());
  } else if (aura->Type() == SkillType::DAMAGE_FIELD) {
    registries.DamageFieldService.Remove(*aura);
  } else if (aura->Type() == SkillType::ORDER) {
    registries.OrderRegistry(mVisitor.TurnRegion).Quit(*aura, mVisitor, *this);
  } else if (aura->Type() == SkillType::STELLARSTREAM) {
    registries.StellarStreamService.RemoveAura(*aura, mVisitor, *this);
  } else {
    // The aura's own skills wait at the step where its kind acts.
    std::optional<Step> step;
    // Tested before the general HEAL branch, so a predator heal is looked for at 5J and not at 8F.
    if (SkillUtils::IsPredatorHealSkill(*aura->SkillDef())) {
      step = Step::S5J;
    } else if (aura->Type() == SkillType::HEAL) {
      step = Step::S8F;
    } else if (aura->Type() == SkillType::WEDGE_GENERATOR) {
      step = Step::S6K;
    }
    // For the remaining kinds, killing the aura itself is all that is done.
    if (!step) return;
    for (const SkillPtr& skill : GetSkills(*step)) {
      // The skills of an aura share its UqId, so those of other auras at the same step are left
      // alone.
      if (skill->UqId() == aura->UqId()) mVisitor.Kill(*skill);
    }
  }
}

}  // namespace game

/*
 * Sorts heal skills by the kind of damage they answer and selects those that can fire when such
 * damage comes. Register fills a lasting list for each kind. TryInvokableRegister filters that
 * list into a second one, which InvokedChakra hands out until the next selection for the same kind
 * replaces it.
 */
#include "game/battle/states/chakra_skill_registry.h"

#include <algorithm>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/value_methods.h"

namespace game {

// The results are places in chakras_, so a new kind needs both a new number here and a larger
// array.
static int IndexOf(AntiDamageInterest interest) {
  switch (interest) {
    case AntiDamageInterest::Atk:
      return 0;
    case AntiDamageInterest::Skill:
      return 1;
    case AntiDamageInterest::Curse:
      return 2;
    case AntiDamageInterest::Fire:
      return 3;
    case AntiDamageInterest::Thunderbolt:
      return 4;
    default:
      throw std::invalid_argument("no chakras against " + std::string(EnumName(interest)));
  }
}

void AntiDamageSkillRegistry::Register(const SkillPtr& skill) {
  if (skill->Type() != SkillType::HEAL) return;
  // The effect's own interest goes before that of a ByEffect method. With neither, None remains,
  // IndexOf throws, and the skill is logged and left out.
  AntiDamageInterest interest = AntiDamageInterest::None;
  if (const auto ofEffect = skill->Effect()->AntiDamageInterest())
    interest = *ofEffect;
  else if (const auto* method = dynamic_cast<const ByEffect*>(skill->Method().get()))
    interest = method->Interest();
  // This happens between the effects of a step: a skill with faulty parameters must not stop the others.
  try {
    chakras_[IndexOf(interest)].Registered.push_back(skill);
  } catch (const std::invalid_argument& error) {
    CrashReportHelper::Log(skill->ToString());
    CrashReportHelper::LogException(error);
  }
}

bool AntiDamageSkillRegistry::TryInvokableRegister(AntiDamageInterest interest, const ModelVisitor& mVisitor,
                                                   const RoutingVisitor& rVisitor, const Condition& extraCondition) {
  // Comes before the clear, so a simulation leaves the last real selection as it was.
  if (mVisitor.IsSimulation()) return false;
  Chakras& chakras = chakras_[IndexOf(interest)];
  chakras.Invoked.clear();
  std::ranges::copy_if(chakras.Registered, std::back_inserter(chakras.Invoked), [&](const SkillPtr& skill) {
    // Without an extraCondition this test passes for every skill. CanInvoke is asked only of
    // skills that passed all the others.
    return (!extraCondition || extraCondition(*skill)) && skill->IsKeep() && !mVisitor.IsPrevented(*skill) &&
           skill->CanInvoke(mVisitor, rVisitor);
  });
  return !chakras.Invoked.empty();
}

// Gives the list itself, so a caller's changes to it last until the next selection of this kind.
SkillList& AntiDamageSkillRegistry::InvokedChakra(AntiDamageInterest interest) {
  return chakras_[IndexOf(interest)].Invoked;
}
const SkillList& AntiDamageSkillRegistry::InvokedChakra(AntiDamageInterest interest) const {
  return chakras_[IndexOf(interest)].Invoked;
}

void AntiDamageSkillRegistry::Chakras::Describe(Members& m) {
  m("Registered", Registered)("Invoked", Invoked);
}

void AntiDamageSkillRegistry::Describe(Members& m) {
  m("chakras", chakras_);
}

}  // namespace game

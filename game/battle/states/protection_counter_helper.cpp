/*
 * Sorts the guards offered at each step of an action into those that fire and those that do not,
 * and then sets off the former. RegisterInvokable turns skills into THVO records, asks CanInvoke
 * about each and appends the able ones to invoked_, which Invoke and the getters later read
 * through a GuardFilter. Registering therefore has to come before Invoke, with a filter that still
 * matches the stored interest and element. Guards triggered by their own piece are also tracked in
 * pieceTriggerSkills_, pieceCounters_ and FailedPieceCounterProtections, the last two of which are
 * kept disjoint.
 */
#include "game/battle/states/protection_counter_helper.h"

#include <algorithm>

#include "game/battle/board/cell.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/skill_location_registry.h"

namespace game {
namespace {

// One common bit is enough: NormalAndTrap, which is 5 (bits 4 and 1), overlaps a value of 1 or 4
// but not 2. A value of 0 overlaps nothing, not even itself.
template <class E>
constexpr bool Overlap(E a, E b) {
  return (static_cast<int>(a) & static_cast<int>(b)) != 0;
}

void Merge(SkillList& into, const SkillList& skills) {
  for (const SkillPtr& skill : skills) {
    if (!HasSkill(into, *skill)) into.push_back(skill);
  }
}

void Remove(SkillList& from, const SkillList& skills) {
  std::erase_if(from, [&](const SkillPtr& skill) { return HasSkill(skills, *skill); });
}

// Whether the piece of this guard has been flipped: for a protection, whether it is being flipped right now.
bool IsFlippedSkill(const Skill& skill, const RoutingVisitor& rVisitor, const ModelVisitor& mVisitor) {
  // A guard on the side whose turn it is never counts as flipped.
  if (skill.Region() == mVisitor.TurnRegion) return false;
  switch (skill.Type()) {
    case SkillType::COUNTER:
    case SkillType::HEAL:
      return mVisitor.IsFlipped(skill);
    case SkillType::PROTECTION:
      // Only the piece flipped last counts, so the answer changes as the action goes on. The check
      // for an empty list must come first, since back() needs an element.
      return !rVisitor.Flipped.empty() && mVisitor.IsLocationAt(rVisitor.Flipped.back()->Location(), skill);
    default:
      return false;
  }
}

ProtectionCounterHelper::THVO ToTHVO(const SkillPtr& skill, DamageElement element) {
  return {skill,
          ToAntiDamageTriggerType(*skill),
          ToSkillCategory(*skill),
          ToAntiDamageInterest(*skill),
          ToAntiDamageType(*skill),
          element};
}

}  // namespace

bool ProtectionCounterHelper::THVO::IsMatchOfAnyElement(const GuardFilter& filter) const {
  return (filter.Side == Region::BOTH || filter.Side == Skill->Region()) && Overlap(filter.Trigger, Trigger) &&
         Overlap(filter.Interest, Interest) && Overlap(filter.Category, Category) &&
         Overlap(filter.SkillType, SkillType);
}

// The element has to be equal, and UNKNOWN is no wildcard: a filter left at its default finds only
// guards that were stored with UNKNOWN.
bool ProtectionCounterHelper::THVO::IsMatch(const GuardFilter& filter) const {
  return DamageElement == filter.Element && IsMatchOfAnyElement(filter);
}

bool ProtectionCounterHelper::CanInvoke(const THVO& guard, const RoutingVisitor& rVisitor,
                                        const ModelVisitor& mVisitor) const {
  const bool isPlacement = !mVisitor.IsPassTraverse() && !mVisitor.IsClockBombTraverse;
  const bool isTrap = guard.Category == SkillCategory::TRAP;
  if (guard.Trigger == AntiDamageTriggerType::Piece &&
      (!isPlacement || !IsFlippedSkill(*guard.Skill, rVisitor, mVisitor)))
    return false;

  // This compares the whole value, not one flag, so a guard that answers Atk together with
  // something else takes the other branch.
  if (guard.Interest == AntiDamageInterest::Atk) {
    if (!isPlacement) return false;
    if (isTrap &&
        (mVisitor.DmgRegistry.HasVanish(ToVanishType(DmgType::ATK)) || mVisitor.ConversionRegistry.HasConvertInfo()))
      return false;
  } else {
    // What has fired against one kind of damage answers the others, too, even if it is dead by now.
    const GuardFilter alike{guard.Skill->Region(), AntiDamageInterest::Any, guard.Trigger, guard.SkillType,
                            guard.Category};
    // Comes before the vanish check and the skill's own CanInvoke, so a sibling with the same UqId
    // skips both. The piece check above still applies to it.
    if (std::ranges::any_of(invoked_, [&](const THVO& fired) {
          return fired.IsMatchOfAnyElement(alike) && fired.Skill->UqId() == guard.Skill->UqId();
        }))
      return true;
    const bool isOfOneKind =
        guard.Interest == AntiDamageInterest::Poison || guard.Interest == AntiDamageInterest::Skill;
    if (isTrap && isOfOneKind && mVisitor.DmgRegistry.HasVanish(ToVanishType(guard.DamageElement))) return false;
  }
  return guard.Skill->CanInvoke(mVisitor, rVisitor);
}

// Offering a skill again stores it again, and Invoke would then fire it twice, because nothing
// here looks for duplicates.
bool ProtectionCounterHelper::RegisterInvokable(const GuardFilter& filter, const SkillList& skills,
                                                const RoutingVisitor& rVisitor, const ModelVisitor& mVisitor,
                                                AntiDamageInterest overrideInterest) {
  std::vector<THVO> invokable;
  SkillList firedPieceCounters, failed;
  for (const SkillPtr& skill : skills) {
    THVO guard = ToTHVO(skill, filter.Element);
    if (!guard.IsMatch(filter)) continue;
    // Has to follow the match, which goes by the skill's own interest. From here on CanInvoke and
    // later filters see only the override.
    if (overrideInterest != AntiDamageInterest::None) guard.Interest = overrideInterest;

    const bool isPiece = guard.Trigger == AntiDamageTriggerType::Piece;
    const bool isFlipped = isPiece && IsFlippedSkill(*skill, rVisitor, mVisitor);
    // Noted whether or not the guard can fire, since RemovePieceTriggerSkills kills both kinds.
    if (isFlipped) Merge(pieceTriggerSkills_, {skill});
    if (CanInvoke(guard, rVisitor, mVisitor)) {
      if (isPiece && guard.SkillType != AntiDamageType::PROTECTION) firedPieceCounters.push_back(skill);
      invokable.push_back(std::move(guard));
    } else if (isFlipped) {
      failed.push_back(skill);
    }
  }
  // Added only after the loop, so siblings offered in one call do not count as fired for each
  // other in CanInvoke.
  invoked_.insert(invoked_.end(), invokable.begin(), invokable.end());
  AddPieceCounters(firedPieceCounters);
  AddFailed(failed);
  return !invokable.empty();
}

// Together with AddFailed this keeps a skill out of one list while it is in the other; the later
// call decides.
void ProtectionCounterHelper::AddPieceCounters(const SkillList& skills) {
  Merge(pieceCounters_, skills);
  Remove(FailedPieceCounterProtections, skills);
}

void ProtectionCounterHelper::AddFailed(const SkillList& skills) {
  Merge(FailedPieceCounterProtections, skills);
  Remove(pieceCounters_, skills);
}

// Entries stay in invoked_ after they fire, so a second call with the same filter fires them
// again. The loop runs over a copy, which stays valid even if invoked_ grows meanwhile.
void ProtectionCounterHelper::Invoke(const GuardFilter& filter, ModelVisitor& mVisitor,
                                     TurnStateMachine& stateMachine) {
  for (const THVO& guard : GetInvoked(filter)) {
    guard.Skill->Invoke(mVisitor, stateMachine);
    if (guard.Category == SkillCategory::TRAP) mVisitor.Kill(*guard.Skill);
  }
}

std::vector<ProtectionCounterHelper::THVO> ProtectionCounterHelper::GetInvoked(const GuardFilter& filter) const {
  std::vector<THVO> matching;
  std::ranges::copy_if(invoked_, std::back_inserter(matching),
                       [&](const THVO& guard) { return guard.IsMatch(filter); });
  return matching;
}

SkillList ProtectionCounterHelper::GetInvokedSkills(const GuardFilter& filter) const {
  SkillList skills;
  for (const THVO& guard : invoked_) {
    if (guard.IsMatch(filter)) skills.push_back(guard.Skill);
  }
  return skills;
}

SkillList ProtectionCounterHelper::GetAllInvokedTraps() const {
  SkillList traps;
  for (const THVO& guard : invoked_) {
    if (guard.Category == SkillCategory::TRAP) traps.push_back(guard.Skill);
  }
  return traps;
}

// Matches siblings by UqId and does not ask CanInvoke. If a trap fired under `interest` and
// `targetSkills` holds a skill with the same UqId, that skill is stored under `interest` as well
// and returned.
SkillList ProtectionCounterHelper::ForceInvokeSeparatedSkill(Region region, AntiDamageInterest interest,
                                                             AntiDamageTriggerType trigger, SkillCategory category,
                                                             AntiDamageInterest targetInterest,
                                                             const SkillList& targetSkills, DamageElement element) {
  if (targetSkills.empty()) return {};
  const GuardFilter alreadyFired{region, targetInterest, trigger, AntiDamageType::COUNTER, category};
  SkillList siblings;
  for (const SkillPtr& fired :
       GetInvokedSkills({region, interest, trigger, AntiDamageType::COUNTER, category, element})) {
    const auto sibling =
        std::ranges::find_if(targetSkills, [&](const SkillPtr& skill) { return skill->UqId() == fired->UqId(); });
    // Two fired entries can lead to the same sibling, which is taken once.
    if (sibling == targetSkills.end() || HasSkill(siblings, **sibling)) continue;
    const bool hasFired = std::ranges::any_of(invoked_, [&](const THVO& guard) {
      return guard.IsMatchOfAnyElement(alreadyFired) && *guard.Skill == **sibling;
    });
    if (!hasFired) siblings.push_back(*sibling);
  }
  for (const SkillPtr& sibling : siblings)
    invoked_.push_back({sibling, trigger, category, interest, AntiDamageType::COUNTER, element});
  // Lets HasPieceCounter find the siblings, and takes them off the failed list.
  if (trigger == AntiDamageTriggerType::Piece) AddPieceCounters(siblings);
  return siblings;
}

SkillList ProtectionCounterHelper::RegisterSeparatedTrap(Region region, AntiDamageInterest interest,
                                                         AntiDamageInterest targetInterest,
                                                         const SkillList& targetSkills, DamageElement element) {
  SkillList traps = ForceInvokeSeparatedSkill(region, interest, AntiDamageTriggerType::Whole, SkillCategory::TRAP,
                                              targetInterest, targetSkills, element);
  const SkillList ofPieces = ForceInvokeSeparatedSkill(region, interest, AntiDamageTriggerType::Piece,
                                                       SkillCategory::TRAP, targetInterest, targetSkills, element);
  traps.insert(traps.end(), ofPieces.begin(), ofPieces.end());
  return traps;
}

void ProtectionCounterHelper::RegisterFailedPieceTrap(Region region, const SkillList& skills,
                                                      const RoutingVisitor& rVisitor, const ModelVisitor& mVisitor) {
  const GuardFilter pieceTraps{region, AntiDamageInterest::Any, AntiDamageTriggerType::Piece, AntiDamageType::COUNTER,
                               SkillCategory::TRAP};
  SkillList failed;
  for (const SkillPtr& skill : skills) {
    // UNKNOWN is also the filter's default element, so the element test passes. Traps in
    // pieceCounters_ are left out because AddFailed would strike them from that list although they
    // fired.
    if (ToTHVO(skill, DmgType::UNKNOWN).IsMatch(pieceTraps) && IsFlippedSkill(*skill, rVisitor, mVisitor) &&
        !HasSkill(pieceCounters_, *skill))
      failed.push_back(skill);
  }
  AddFailed(failed);
}

void ProtectionCounterHelper::RemovePieceTriggerSkills(ModelVisitor& mVisitor) {
  for (const SkillPtr& skill : pieceTriggerSkills_) mVisitor.Kill(*skill);
}

bool ProtectionCounterHelper::HasPieceCounter(Location location, const SkillLocationRegistry& locations) const {
  return std::ranges::any_of(pieceCounters_,
                             [&](const SkillPtr& skill) { return locations.IsLocationAt(location, *skill); });
}

bool ProtectionCounterHelper::IsCounter(const Skill& skill) {
  return skill.Type() == SkillType::COUNTER || (skill.Type() == SkillType::HEAL && skill.IsTrap());
}

// Takes the first child whose name is none of the three below, and gives null when the group has
// no other. The pointer is borrowed, so it must not outlive the method group.
const CalcMethod* ProtectionCounterHelper::ExtractFixedDamageCounterCalcMethod(const Skill& skill) {
  const auto* group = dynamic_cast<const CalcMethodGroup*>(skill.Method().get());
  if (!group) return nullptr;
  for (const CalcMethodPtr& method : group->Children()) {
    const std::string_view name = method->Name();
    if (name != "ByPhysicalDamaged" && name != "BySkillDamaged" && name != "ByPoisonDamaged") return method.get();
  }
  return nullptr;
}

}  // namespace game

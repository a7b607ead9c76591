/*
 * Ties one walk through the step graph to its ModelVisitor and sorts skills by when that walk
 * invoked them. The constructor publishes the walk through the ModelVisitor's RVisitor, and the
 * destructor withdraws it. Steps append to Invoked_AllSkills, and the sorting methods turn
 * positions in that list into keys, so they must be called after the skills in question have been
 * added. Two variants put rules about kinds of skill ahead of these keys.
 */
#include "game/battle/board/routing_visitor.h"

#include <algorithm>

#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/steps/burning_cell.h"

namespace game {
namespace {

// Sorts by `before`, which need not be transitive: every client must then go through the list in the same way.
template <class Before>
void InsertionSort(SkillList& skills, Before before) {
  // Only neighbours are compared, and a swap needs a strict "before", so equal skills keep their
  // order.
  for (std::size_t i = 1; i < skills.size(); ++i) {
    for (std::size_t j = i; j > 0 && before(skills[j], skills[j - 1]); --j) std::swap(skills[j], skills[j - 1]);
  }
}

// Auras come first and timed skills next; 0 where neither says anything.
int CompareKinds(const Skill& a, const Skill& b) {
  if (a.IsAura() != b.IsAura()) return a.IsAura() ? -1 : 1;
  const bool isTimedA = SkillUtils::IsLifeTimeClockSkill(*a.SkillDef());
  const bool isTimedB = SkillUtils::IsLifeTimeClockSkill(*b.SkillDef());
  return isTimedA == isTimedB ? 0 : isTimedA ? -1 : 1;
}

// Of two skills of one piece, what consumes its wedges comes before what lives on them.
bool IsConsumerFor(const Skill& a, const Skill& b) {
  // The flag on b's definition says that it has a consumer; the type test keeps a consumer from
  // preceding another consumer.
  return a.Type() == SkillType::WEDGE_CONSUMER && b.SkillDef()->IsWedgeConsumer &&
         b.Type() != SkillType::WEDGE_CONSUMER && a.UqId() == b.UqId();
}

}  // namespace

RoutingVisitor::RoutingVisitor(ModelVisitor& mVisitor, TurnStateMachine& machine, Step begin, Step end, bool byAI)
    : MVisitor(mVisitor), StateMachine(machine), Begin(begin), End(end), ByAI(byAI) {
  mVisitor.RVisitor = this;
}

RoutingVisitor::~RoutingVisitor() {
  // A later walk may have taken the pointer over, and its registration must survive this one's
  // end.
  if (MVisitor.RVisitor == this) MVisitor.RVisitor = nullptr;
}

ProtectionCounterHelper& RoutingVisitor::PCHelper() const {
  return MVisitor.AntiDamageSkillService.CounterService.Helper;
}

int RoutingVisitor::InvokedIndex(const Skill& skill, bool ofSameSlot) const {
  // A part of a composite carries a postfix, while the list holds the id without it.
  const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId());
  const auto found = std::ranges::find_if(Invoked_AllSkills, [&](const SkillPtr& invoked) {
    return invoked->UqId() == uqId && (!ofSameSlot || invoked->IsPrimary() == skill.IsPrimary());
  });
  return found == Invoked_AllSkills.end() ? -1 : static_cast<int>(found - Invoked_AllSkills.begin());
}

void RoutingVisitor::SortAsInvokedOrder(SkillList& skills) const {
  if (skills.size() < 2) return;
  // With A, B invoked, the list B, X, A gets the keys 1, -1, 0 and becomes X, A, B.
  std::ranges::stable_sort(skills, {}, [this](const SkillPtr& skill) { return InvokedIndex(*skill, false); });
}

void RoutingVisitor::SortAsInvokedOrder_6A(SkillList& skills) const {
  if (skills.size() < 2) return;
  std::ranges::stable_sort(skills, {}, [this](const SkillPtr& skill) { return InvokedIndex(*skill, true); });
}

void RoutingVisitor::SortAsInvokedOrder_6K(SkillList& skills) const {
  InsertionSort(skills, [this](const SkillPtr& a, const SkillPtr& b) {
    if (const int kinds = CompareKinds(*a, *b)) return kinds < 0;
    if (a->IsAura() || SkillUtils::IsLifeTimeClockSkill(*a->SkillDef())) return false;
    // This outranks the invocation order and can form a cycle: a consumer at index 5 precedes its
    // sibling at 1, which precedes a stranger at 3, which precedes the consumer. A standard sort
    // does not allow such a comparison.
    if (IsConsumerFor(*a, *b)) return true;
    if (IsConsumerFor(*b, *a)) return false;
    return InvokedIndex(*a, false) < InvokedIndex(*b, false);
  });
}

void RoutingVisitor::SortAsInvokedOrder_10A(SkillList& skills) const {
  InsertionSort(skills, [this](const SkillPtr& a, const SkillPtr& b) {
    if (const int kinds = CompareKinds(*a, *b)) return kinds < 0;
    // CompareKinds gave 0, so both are auras or both are timed here, and they stay as they came.
    if (a->IsAura() || SkillUtils::IsLifeTimeClockSkill(*a->SkillDef())) return false;
    return InvokedIndex(*a, false) < InvokedIndex(*b, false);
  });
}

}  // namespace game

/*
 * Makes live skills, asks whether they may act, fires them and carries them through snapshots. The
 * constructor puts a default in place of an absent element, so the calls that follow use the
 * elements without a null check; a skill from the default constructor has none until a snapshot
 * has filled it. Construction and snapshot reading share one counter of serial numbers.
 */
#include "game/battle/skills/skill.h"

#include <atomic>
#include <stdexcept>
#include <typeinfo>

#include "engine/base/number_text.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/record/effect_recorders.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/method_groups.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/order_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// How the crash reports know errors inside a skill's effect.
struct SkillInvokationException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::atomic<std::uint64_t> lastSerialNo = 0;

// New skills must not get the number of one that a snapshot brought back.
void SkipSerialNo(std::uint64_t used) {
  // A failed exchange loads the current counter into `last`, so the loop ends once the counter has
  // reached `used`, whichever thread raised it. With the counter at 5, a used 9 moves it to 9 and
  // the next skill gets 10; a counter at 12 stays.
  std::uint64_t last = lastSerialNo;
  while (last < used && !lastSerialNo.compare_exchange_weak(last, used)) {
  }
}

}  // namespace

// The definition must not be null. The parameter has been moved from by the time the number is
// decided, so the member is asked, which needs definition_ to be declared before serialNo_.
// Counting starts at 1, as 0 is kept for null skills.
Skill::Skill(SkillDefPtr definition, SkillElements elements)
    : definition_(std::move(definition)),
      elements_(std::move(elements)),
      serialNo_(definition_->IsNull() ? 0 : ++lastSerialNo) {
  static const SkillConditionPtr never = SkillFactory::Condition("NullCondition");
  static const SkillConditionPtr always = SkillFactory::Condition("AlwaysSuccess");
  static const CalcMethodPtr nothing = std::make_shared<NullCalcMethod>();
  // The factory leaves the start condition null only where the condition is null too, as for a
  // text with "#". A start condition taken over from Condition is therefore not replaced here.
  if (!elements_.Condition_Start) elements_.Condition_Start = IsTrap() ? always : never;
  if (!elements_.Condition) elements_.Condition = never;
  if (!elements_.Effect) elements_.Effect = SkillEffectRegistry::Null();
  if (!elements_.Method) elements_.Method = nothing;
}

bool Skill::CanStart(const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const {
  return !mVisitor.IsFrozen(*this) && !mVisitor.IsDead(*this) &&
         elements_.Condition_Start->CanInvoke(*this, mVisitor, visitor, false);
}

bool Skill::CanInvoke(const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const {
  return !mVisitor.IsFrozen(*this) && !mVisitor.IsDead(*this) &&
         elements_.Condition->CanInvoke(*this, mVisitor, visitor, false);
}

void Skill::Invoke(ModelVisitor& mVisitor, TurnStateMachine& stateMachine) {
  // Keeps the skill alive through the call even if its effect drops the last other owner. The
  // skill must already belong to a shared_ptr; otherwise this throws, and outside the try.
  const SkillPtr self = shared_from_this();
  try {
    if (IsRecorded && mVisitor.IsRecording())
      InvokeRecorded(*elements_.Effect, self, mVisitor, stateMachine, *elements_.Method);
    else
      elements_.Effect->Invoke(self, mVisitor, stateMachine, *elements_.Method);
    // These two steps follow the effect and are skipped when it throws, so a skill that failed is
    // not added here as an invoked one.
    mVisitor.TrapComboStatusManager.InvokeTrap(*this);
    mVisitor.Registries.OrderRegistry(mVisitor.TurnRegion).AddInvokedSkill(*this, mVisitor);
  } catch (const std::exception& error) {
    // The exception ends here, so the message must carry what identifies the case: skill, battle
    // and turn.
    CrashReportHelper::LogException(SkillInvokationException(std::string(error.what()) + " [" + Id() + "（" + Name() +
                                                             "） " + mVisitor.Battle.BattleNO + " / turn " +
                                                             NumberText(mVisitor.TurnCount) + "]"));
  }
}

// The copy takes the current elements, overrides included. The constructor gives it a new serial
// number, so a clone of a real skill is unequal to its original under ==. The two flags are no
// constructor arguments and have to be copied by hand.
SkillPtr Skill::Clone() const {
  auto clone = std::make_shared<Skill>(definition_, elements_);
  clone->IsSummonedSkill = IsSummonedSkill;
  clone->IsRecorded = IsRecorded;
  return clone;
}

std::string Skill::ToString(std::string_view format) const {
  return definition_->ToString(format);
}

// Looks at the definitions and not at serial numbers: a skill and its clone match here although ==
// tells them apart. The typeid compares the dynamic classes of the two definitions.
bool SkillComparer::operator()(const Skill& a, const Skill& b) const {
  return &a == &b ||
         (a.UqId() == b.UqId() && a.IsPrimary() == b.IsPrimary() && typeid(*a.SkillDef()) == typeid(*b.SkillDef()));
}

// Looks at the method itself and then one level into a group; a group within a group is compared
// by its own name only. The skill's method owns the result, so overriding the method can end its
// life.
const CalcMethod* GetSkillCalcMethod(const Skill& skill, std::string_view name) {
  const CalcMethod* method = skill.Method().get();
  if (method->Name() == name) return method;
  if (auto group = dynamic_cast<const CalcMethodGroup*>(method)) {
    for (const CalcMethodPtr& child : group->Children()) {
      if (child->Name() == name) return child.get();
    }
  }
  return nullptr;
}

// --- snapshots. Elements that are still the definition's own are left out and made again from it.

namespace {

// An element as its name and parameters, a group as its members.
template <class Group, class Element>
JsonNode Stored(const std::shared_ptr<const Element>& element) {
  JsonNode node = JsonNode::Object({{"name", element->Name()}});
  // The presence of "members" is what tells a group from a single element on reading. A group's
  // own param is not written.
  if (auto group = dynamic_cast<const Group*>(element.get())) {
    JsonNode members = JsonNode::Array();
    for (const auto& child : group->Children()) members.Add(Stored<Group>(child));
    node.Set("members", members);
  } else if (element->Param()) {
    node.Set("param", element->Param());
  }
  return node;
}

SkillConditionPtr RestoreCondition(const JsonNode& node) {
  if (node["members"] == nullptr) return SkillFactory::Condition(node["name"].Value(), node["param"]);
  std::vector<SkillConditionPtr> members;
  for (const JsonNode& member : node["members"].Items()) members.push_back(RestoreCondition(member));
  // Any other name with members is read as an AND group, so a new kind of condition group needs
  // its own case here.
  if (node["name"].Value() == "OrCondGroup") return std::make_shared<OrCondGroup>(std::move(members));
  return std::make_shared<AndCondGroup>(std::move(members));
}

// Only groups whose members are asked one by one are ever put into a skill in the place of its own method.
CalcMethodPtr RestoreMethod(const JsonNode& node, const BattleCardPtr& card) {
  // This picker is made from a card and not from a param, so Describe stores the card beside the
  // method and hands it in here. The check must come before the lookup by name.
  if (node["name"].Value() == "SpecificPicker") return std::make_shared<SpecificPicker>(card);
  if (node["members"] == nullptr) return SkillFactory::Method(node["name"].Value(), node["param"]);
  std::vector<CalcMethodPtr> members;
  for (const JsonNode& member : node["members"].Items()) members.push_back(RestoreMethod(member, card));
  return MakeMethodGroup(',', std::move(members));
}

}  // namespace

// Serves both writing and reading: the fields are listed once, and `replaced` carries what needs
// converting. It is shared with the callback, which holds its own reference and so doesn't depend
// on this call's locals.
void Skill::Describe(Members& m) {
  struct Replaced {
    JsonNode conditionStart, condition, method;
    BattleCardPtr card;
    int interest = 0;
  };
  auto replaced = std::make_shared<Replaced>();
  if (!m.IsReading() && !IsNull()) {
    // Going through a temporary Skill fills in the same defaults as for a real one; otherwise each
    // default would look like a replacement. The comparisons below are by pointer, which works
    // because ElementsOf keeps one set for each definition. The temporary uses up a serial number,
    // so numbers can have gaps.
    const SkillElements own = Skill(definition_, SkillFactory::ElementsOf(*definition_)).elements_;
    const auto& [start, condition, effect, method] = elements_;
    if (start != own.Condition_Start) replaced->conditionStart = Stored<ConditionGroup>(start);
    if (condition != own.Condition) replaced->condition = Stored<ConditionGroup>(condition);
    if (method != own.Method) replaced->method = Stored<CalcMethodGroup>(method);
    if (auto picker = GetSkillCalcMethod<SpecificPicker>(*this)) replaced->card = picker->Card();
    // Of a replaced effect only the interest is stored; on reading, 0 means that there is nothing
    // to override.
    if (effect != own.Effect)
      replaced->interest = static_cast<int>(effect->AntiDamageInterest().value_or(AntiDamageInterest::None));
  }
  m("SkillDef", definition_)("SerialNo", serialNo_)("IsSummonedSkill", IsSummonedSkill)("IsRecorded", IsRecorded);
  m("Condition_Start", replaced->conditionStart)("Condition", replaced->condition)("Method", replaced->method);
  m("Card", replaced->card)("Interest", replaced->interest);
  m.AfterReading([this, replaced] {
    SkipSerialNo(serialNo_);
    // The definition's elements must be in place before the stored ones, since this assignment
    // overwrites all four, and OverrideInterest below works on the definition's effect.
    elements_ = IsNull() ? SkillFactory::CreateNullSkill()->elements_
                         : Skill(definition_, SkillFactory::ElementsOf(*definition_)).elements_;
    if (replaced->conditionStart) elements_.Condition_Start = RestoreCondition(replaced->conditionStart);
    if (replaced->condition) elements_.Condition = RestoreCondition(replaced->condition);
    if (replaced->method) elements_.Method = RestoreMethod(replaced->method, replaced->card);
    if (replaced->interest)
      elements_.Effect = elements_.Effect->OverrideInterest(static_cast<AntiDamageInterest>(replaced->interest));
  });
}

}  // namespace game

/*
 * Makes the skills of a side's orders and keeps track of which orders are done. RegisterSkill
 * takes the tribe's table, builds a definition for each open order from the parameters of the
 * order skill, and enters it at its steps. When one fires, AddInvokedSkill reads the order from
 * its condition, marks it in InvokedOrder and ends the skill. Quit ends the rest but keeps the
 * uqid and the marks, so the same order skill can return and go on where it stopped.
 */
#include "game/battle/states/order_registry.h"

#include <span>
#include <string_view>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/generated_skills.h"
#include "game/definitions/skills/skill_group_ids.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

// The index must be unique within a tribe, as it becomes the ending of the skill's uqid. Index 4
// is the second skill of order A, and ParamOf tests for it.
struct OrderSkill {
  OrderType order;
  std::string_view id;
  int index;  // in the uqid
};

// What each tribe's orders do, as they are made.
constexpr OrderSkill OF_GODS[] = {{OrderType::A, "DMG_A1", 0},
                                  {OrderType::A, "HL_A1", 4},
                                  {OrderType::B, "DMG_A1", 1},
                                  {OrderType::C, "TB_A1", 2},
                                  {OrderType::D, "HL_A1", 3}};
constexpr OrderSkill OF_DEMONS[] = {{OrderType::A, "PS_A1", 0},
                                    {OrderType::A, "DR_A1", 4},
                                    {OrderType::B, "DMG_A1", 1},
                                    {OrderType::C, "PS_A1", 2},
                                    {OrderType::D, "DR_A1", 3}};
constexpr OrderSkill OF_DRAGONS[] = {
    {OrderType::A, "EATK_A1", 0}, {OrderType::B, "TB_A1", 1}, {OrderType::C, "FB_A1", 2}, {OrderType::D, "HL_A1", 3}};

// Another tribe gets an empty span: RegisterSkill then makes no skill, yet counts as set up.
std::span<const OrderSkill> OrdersOf(Tribe tribe) {
  if (tribe == Tribe::GOD) return OF_GODS;
  if (tribe == Tribe::DEMON) return OF_DEMONS;
  if (tribe == Tribe::DRAGON) return OF_DRAGONS;
  return {};
}

std::string_view StepOf(std::string_view id) {
  if (id == "HL_A1") return "8F";
  if (id == "DMG_A1") return "5F";
  if (id == "PS_A1") return "9B";
  if (id == "DR_A1") return "7B";
  if (id == "FB_A1") return "9G";
  if (id == "TB_A1") return "7F";
  return "4L";
}

// The condition that an order is carried out under also tells which one it was.
struct OrderCondition {
  OrderType order;
  std::string_view condition;
};
// AddInvokedSkill compares the whole text to find the order, so the four must differ. C and D also
// contain "PlacedCell", but are not equal to A's condition.
constexpr OrderCondition CONDITIONS[] = {{OrderType::A, "PlacedCell"},
                                         {OrderType::B, "ExactlyFlipCount"},
                                         {OrderType::C, "DefaultCondition&PlacedCell&ComboInvokeCount"},
                                         {OrderType::D, "DefaultCondition&PlacedCell&HPLess"}};

// The parameters of the order skill hold those of all its orders. Each gets its own amount under the common name, and C
// and D may be carried out on any cell.
JsonNode ParamOf(const OrderSkill& skill, const ISkillDef& orderSkill) {
  std::string text = orderSkill.ParamStr();
  switch (skill.order) {
    case OrderType::A:
      // The plain key has to move away first: "absl":5, "absl_1":3 becomes "absl_cond":5,
      // "absl":3. The other way round, the renamed absl_1 would be moved away as well.
      if (skill.index == 4) text = Replace(Replace(text, "\"absl\"", "\"absl_cond\""), "absl_1", "absl");
      break;
    case OrderType::B:
      text = Replace(text, "absl_2", "absl");
      break;
    default:
      text = Replace(text, skill.order == OrderType::C ? "absl_3" : "absl_4", "absl");
      const CellPattern pattern = SkillParamParser::Parse("pic_pattern", orderSkill.Param, CellPattern::NONE);
      // The quotes are part of the pattern, so only a complete JSON string with the pattern's name
      // is replaced, in upper or lower case.
      text = Regex('"' + std::string(EnumName(pattern)) + '"', RegexFlags::IgnoreCase).Replace(text, "\"all\"");
  }
  return JsonNode::Parse(text);
}

}  // namespace

static SkillDefPtr CreateDefinition(const OrderSkill& order, const ISkillDef& orderSkill) {
  const bool isExtraAttack = order.id == "EATK_A1";
  const JsonNode param = ParamOf(order, orderSkill);
  GeneratedSkill skill = ChildOf(orderSkill);
  // This ending ties the skill to its order skill: IsCreatedByOrderSkill trims it and compares the
  // rest.
  skill.UqId = SkillUtils::AddCompositeSkillUqIDPostfix(orderSkill.UqId, order.index);
  skill.Id = order.id;
  skill.Keep = true;
  skill.LifeTime_Begin = isExtraAttack ? "3D" : "2A";
  skill.LifeTime_End = isExtraAttack ? "5B" : "3D";
  skill.Exec = StepOf(order.id);
  skill.Condition_Start = "";
  for (const OrderCondition& condition : CONDITIONS) {
    if (condition.order == order.order) skill.Condition = condition.condition;
  }
  skill.IsAura = true;
  skill.Param = param["param"];
  skill.Var = param["var"];
  skill.Const = param["const"];
  return ChildDefinition(std::move(skill), orderSkill);
}

void OrderRegistry::RegisterSkill(const Skill& orderSkill, game::Tribe tribe, ModelVisitor& mVisitor,
                                  TurnStateMachine& machine) {
  if (IsRegistered) return;
  IsRegistered = true;
  // The same order skill coming back keeps its marks, while another one starts afresh. With A and
  // C done, InvokedOrder is 5, and only the skills of B and D are made again.
  if (orderSkill.UqId() != UqId) {
    UqId = orderSkill.UqId();
    Tribe = tribe;
    InvokedOrder = OrderType::NONE;
  }
  for (const OrderSkill& order : OrdersOf(Tribe)) {
    if (Flag(InvokedOrder, order.order)) continue;
    RegisterAtItsSteps(EnterSkill(SkillUtils::ReplaceSkillDefForClockSkill(
                                      CreateDefinition(order, *orderSkill.SkillDef()), mVisitor.SkillLocationRegistry),
                                  mVisitor, machine),
                       machine);
  }
}

// Each id is registered as its own group. Before a first order skill the tribe is UNKNOWN, so
// nothing is registered.
void OrderRegistry::RegisterGroupId() const {
  for (const OrderSkill& order : OrdersOf(Tribe)) SkillGroupIdRegistry::Register(order.id, order.id);
}

// The test for an empty UqId comes first because every uqid starts with an empty text. The order
// skill itself would pass the comparison too, so it is ruled out by its type.
bool OrderRegistry::IsCreatedByOrderSkill(const ISkillDef& skill) const {
  return !UqId.empty() && !IsOrderSkill(skill) && skill.UqId.starts_with(UqId) &&
         SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId) == UqId;
}

void OrderRegistry::AddInvokedSkill(const Skill& skill, ModelVisitor& mVisitor) {
  // A simulation may go on without a registered order skill, as long as UqId still names the one
  // the skill came from.
  if ((!IsRegistered && !mVisitor.IsSimulation()) || !IsCreatedByOrderSkill(skill)) return;
  for (const OrderCondition& condition : CONDITIONS) {
    // Marks add up as bits: B and then D give 2 | 8 = 10. The second skill of A sets the same bit
    // again.
    if (skill.SkillDef()->Condition == condition.condition)
      InvokedOrder = static_cast<OrderType>(static_cast<int>(InvokedOrder) | static_cast<int>(condition.order));
  }
  // Ends just the skill that fired. Where A has two skills, the other one stays until it fires,
  // its life time ends or Quit comes.
  mVisitor.Kill(skill);
}

void OrderRegistry::Quit(const Skill& orderSkill, ModelVisitor& mVisitor, const TurnStateMachine& machine) {
  // Another order skill that leaves does not touch the orders of the one set up here, and a second
  // call does nothing.
  if (orderSkill.UqId() != UqId || !IsRegistered) return;
  IsRegistered = false;
  for (const SkillPtr& skill : machine.AllSkills) {
    if (IsCreatedByOrderSkill(*skill)) mVisitor.Kill(*skill);
  }
}

bool IsOrderSkill(const ISkillDef& skill) {
  return skill.Type == SkillType::ORDER;
}

std::vector<std::string> ToList(OrderType orders) {
  std::vector<std::string> names;
  ForEachFlag(orders, [&](OrderType order) { names.emplace_back(EnumName(order)); });
  return names;
}

// The uqid and the marks matter even while IsRegistered is false, since RegisterSkill compares
// with them when an order skill comes.
void OrderRegistry::Describe(Members& m) {
  m("IsRegistered", IsRegistered)("UqId", UqId)("Tribe", Tribe)("InvokedOrder", InvokedOrder);
}

void ComboInvokeCounter::Describe(Members& m) {
  m("Count", count_);
}

}  // namespace game

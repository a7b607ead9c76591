/*
 * Turns a stream skill that fires into one to three child skills. RegisterAndCreateSkill takes
 * their types from the tribe of the owning card and picks among them by the acting side's HP at
 * the start of the turn, has CreateDefinition build each one, and lists them for the side of the
 * skill. Reset removes the acting side's children and keeps that list as the dead ones until its
 * next call. Children are known by their uqid alone, which RemoveAura and the helpers at the end
 * rely on.
 */
#include "game/battle/states/stellar_stream_service.h"

#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/generated_skills.h"
#include "game/definitions/cards/card.h"

namespace game {

// Stands in a child's uqid between the parent's uqid and the names of pattern and type: a child of
// "x" in pattern B begins with "x_StellarStreamChildB". A parent's own uqid must not contain it,
// or trimming would cut too early.
constexpr std::string_view STREAM_FAMILY = "_StellarStreamChild";

StellarStreamPattern StellarStreamService::GetPattern(const Decimal& currentHP, const Decimal& totalHP, int perHigh,
                                                      int perLow) {
  const Decimal ratio = currentHP / totalHP;
  // Both bounds are inclusive. With 70 and 30, 700 of 1000 HP is A, 699 is B, 300 is still B and
  // 299 is C.
  return ratio >= perHigh * 0.01_d  ? StellarStreamPattern::A
         : ratio >= perLow * 0.01_d ? StellarStreamPattern::B
                                    : StellarStreamPattern::C;
}

// Must match the ids that CreateDefinition can give. The protection and the debuff have a single
// id, without an aura form.
const std::array<std::string_view, 14>& StellarStreamService::GetChildIds() {
  static constexpr std::array<std::string_view, 14> ids = {"TB_S1",  "HL_S1", "PR_S_BOTH", "DMG_S1", "DR_S1",
                                                           "PS_S1",  "FB_S1", "DBF_S1",    "TB_A1",  "HL_A1",
                                                           "DMG_A1", "DR_A1", "PS_A1",     "FB_A1"};
  return ids;
}

// Finds the card whose uqid equals the skill's, on the board first and then in the acting side's
// deck. A skill found in neither place throws.
static Tribe OwnerTribeOf(const Skill& skill, const ModelVisitor& mVisitor) {
  for (const GameBoardCellModel& cell : mVisitor.Board.AllCells()) {
    if (cell.HasCard() && cell.CardUqID() == skill.UqId()) return cell.CardTribe();
  }
  const BattleCardPtr card = mVisitor.Deck_self->GetCardByUqId(skill.UqId());
  if (!card) throw std::logic_error("no card has the skill " + skill.UqId());
  return card->Tribe;
}

// A child by its type. `amount` is written as "absl", or for a protection and a debuff as "per".
static SkillDefPtr CreateDefinition(const ISkillDef& parent, StellarStreamPattern pattern, SkillType type, int amount,
                                    Tribe tribe) {
  GeneratedSkill child = ChildOf(parent);
  // Holds pattern and type but no counter, so the children of one firing must all differ in type.
  child.UqId = parent.UqId + std::string(STREAM_FAMILY) + std::string(EnumName(pattern)) + std::string(EnumName(type));
  child.Keep = true;
  child.LifeTime_End = "5B";
  child.IsAura = parent.IsAura;
  child.Param = JsonNode::Object();
  child.Const = JsonNode::Object({{"clock", JsonNode::Object({{"type", "lifetime"}})}});
  std::string_view value = "absl";
  // For types whose id depends on the parent: a drain under an aura becomes "DR_A1", otherwise
  // "DR_S1".
  auto set = [&](std::string_view code, std::string_view step) {
    child.Id = std::string(code) + (parent.IsAura ? "_A1" : "_S1");
    child.Exec = step;
  };
  switch (type) {
    case SkillType::DEBUFF:
      child.Id = "DBF_S1";
      child.Exec = "2F";
      child.Method = "PercentDown";
      child.Condition = "OpponentTurn";
      // A debuff is no aura even if its parent is one; the same holds for the protection below.
      child.IsAura = false;
      child.Param.Set("tribe", EnumName(tribe));
      value = "per";
      break;
    case SkillType::PROTECTION:
      child.Id = "PR_S_BOTH";
      child.Exec = "5K";
      child.Condition = "BothTurn";
      child.IsAura = false;
      child.Const.Set("interest", "Both");
      value = "per";
      break;
    case SkillType::HEAL:
      set("HL", "8F");
      break;
    case SkillType::DAMAGE:
      set("DMG", "5F");
      break;
    case SkillType::POISON:
      set("PS", parent.IsAura ? "9B" : "9A");
      break;
    case SkillType::DRAIN:
      set("DR", "7B");
      break;
    case SkillType::BOLIDE:
      set("FB", "9G");
      break;
    // Thunderbolts come here, and so would any type without a case of its own.
    default:
      set("TB", "7F");
  }
  // Written after the switch, because the cases decide which key it goes under.
  child.Param.Set(value, NumberText(amount));
  return ChildDefinition(std::move(child), parent);
}

void StellarStreamService::RegisterAndCreateSkill(const SkillPtr& skill, const StellarStreamSkillGenData& genData,
                                                  ModelVisitor& mVisitor, TurnStateMachine& machine) {
  struct Types {
    SkillType first, second, third;
  };
  // The owner's tribe chooses the types; the tribe in genData is only handed on to the definition,
  // where the debuff uses it.
  const Tribe tribe = OwnerTribeOf(*skill, mVisitor);
  // The first type serves in every pattern, the second only in B and the third only in C.
  const Types types = tribe == Tribe::DEMON ? Types{SkillType::DAMAGE, SkillType::DRAIN, SkillType::POISON}
                      : tribe == Tribe::DRAGON
                          ? Types{SkillType::BOLIDE, SkillType::THUNDERBOLT, SkillType::THUNDERBOLT}
                          : Types{SkillType::THUNDERBOLT, SkillType::HEAL, SkillType::PROTECTION};
  // HP from the start of the turn is used, so damage and heals during the turn don't shift the
  // pattern.
  const StellarStreamPattern pattern = GetPattern(mVisitor.AtTurnStart.Self_CurrentHP,
                                                  mVisitor.AtTurnStart.Self_TotalHP, genData.PerHigh, genData.PerLow);
  auto create = [&](SkillType type, int amount) {
    const SkillPtr child = CreateLastingChild(
        CreateDefinition(*skill->SkillDef(), pattern, type, amount, genData.Tribe), mVisitor, machine);
    sides_(skill->Region()).children.Write().push_back(child);
  };
  if (pattern == StellarStreamPattern::A) {
    create(types.first, genData.Absl);
  } else if (pattern == StellarStreamPattern::B) {
    create(types.first, genData.Absl1);
    create(types.second, genData.Absl2);
  } else {
    create(types.first, genData.Absl3);
    // A protection is measured in percent and so takes Per; the other types take the plain amount
    // Absl4.
    create(types.third, types.third == SkillType::PROTECTION ? genData.Per : genData.Absl4);
    // Dragons alone get a third child here: a bolide, a thunderbolt and this debuff.
    if (tribe == Tribe::DRAGON) create(SkillType::DEBUFF, genData.Per);
  }
  sides_(mVisitor.TurnRegion).invoked.Write().push_back({skill, pattern});
}

void StellarStreamService::Reset(ModelVisitor& mVisitor, TurnStateMachine& machine) {
  Side& side = sides_(mVisitor.TurnRegion);
  // The children are removed and then kept as dead before the list is cleared; clearing first
  // would leave nothing for either step.
  RemoveChildren(*side.children, mVisitor, machine);
  side.deadChildren = side.children;
  side.children.Clear();
  side.invoked.Clear();
}

void StellarStreamService::RemoveAura(const Skill& aura, ModelVisitor& mVisitor, const TurnStateMachine& machine) {
  for (const SkillPtr& skill : machine.AllSkills) {
    // The prefix test is a quick sieve, and the trimmed comparison decides: for aura "x1" the
    // prefix alone would also hit "x10". The aura itself passes too, as trimming leaves its uqid
    // whole.
    if (skill->UqId().starts_with(aura.UqId()) && TrimStellarStreamChildUqIDPostfix(skill->UqId()) == aura.UqId())
      mVisitor.Kill(*skill);
  }
}

// Black always comes before white, whoever's turn it is.
SkillList StellarStreamService::InvokedSkills_BothRegion() const {
  SkillList all;
  for (Region region : {Region::BLACK, Region::WHITE}) {
    for (const InvokedSkill& invoked : InvokedSkills(region)) all.push_back(invoked.Skill);
  }
  return all;
}

SkillList StellarStreamService::InvokedChildSkills_BothRegion() const {
  SkillList all = InvokedChildSkills(Region::BLACK);
  const SkillList& white = InvokedChildSkills(Region::WHITE);
  all.insert(all.end(), white.begin(), white.end());
  return all;
}

bool IsStellarStream(const ISkillDef& skill) {
  return skill.Type == SkillType::STELLARSTREAM;
}
bool IsStellarStreamChild(std::string_view uqId) {
  return Contains(uqId, STREAM_FAMILY);
}
bool IsStellarStreamChild(const ISkillDef& skill) {
  return IsStellarStreamChild(skill.UqId);
}
std::string TrimStellarStreamChildUqIDPostfix(std::string_view uqId) {
  // Without the family name find gives npos, and substr then returns the whole uqid.
  return std::string(uqId.substr(0, uqId.find(STREAM_FAMILY)));
}

void StellarStreamService::InvokedSkill::Describe(Members& m) {
  m("Skill", Skill)("Pattern", Pattern);
}
void StellarStreamService::Side::Describe(Members& m) {
  m("InvokedSkills", invoked)("InvokedChildSkills", children)("DeadChildSkills", deadChildren);
}
void StellarStreamService::Describe(Members& m) {
  m("Sides", sides_);
}

}  // namespace game

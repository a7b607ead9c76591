/*
 * Defines the special cells of the board and carries out what they do to the side that places a
 * piece on them. One table describes the kinds, and a single shared object per kind is built from
 * it; board JSON, a CellKind or a tribe is mapped to one of these. HasToBeExec decides whether the
 * cell acts, and Invoke then registers damage, a bonus, heat or points, heals, or builds a skill
 * for the placed piece. A question cell must go through ResolveQuestionCell first, since Invoke
 * and Value throw for it.
 */
#include "game/battle/board/special_cell.h"

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

#include "engine/base/json.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_group_ids.h"

namespace game {

// A line of the table of kinds.
struct SpecialCell::Entry {
  Kind kind;
  // UNKNOWN means that the cell does not depend on a tribe.
  Tribe tribeBonus;
  // The CellKind flags that are matched when a cell is looked up by CellKind.
  std::uint32_t accepts;
  std::string_view jsonKey, jsonValue;  // by which a cell of the board JSON says that it is one
  std::string_view recordName, changeName, placedTypeName;
};

namespace {

using enum SpecialCell::Kind;
constexpr std::uint32_t SPECIAL = CellKind::IsSpecial;
constexpr std::uint32_t TRIBE_CELL = SPECIAL | CellKind::IsBuff | CellKind::IsTribe;
constexpr std::uint32_t DAMAGE_CELL = SPECIAL | CellKind::IsDmg;
constexpr std::uint32_t FIRE_CELL = SPECIAL | CellKind::IsFireWall;

// Whoever looks for a kind takes the first that fits.
constexpr SpecialCell::Entry ENTRIES[] = {
    {NORMAL, Tribe::UNKNOWN, 0, "", "", "", "empty", ""},
    {GOD, Tribe::GOD, TRIBE_CELL | CellKind::IsGod, "ta", "g", "god", "god", "god"},
    {DEMON, Tribe::DEMON, TRIBE_CELL | CellKind::IsDemon, "ta", "e", "demon", "demon", "demon"},
    {DRAGON, Tribe::DRAGON, TRIBE_CELL | CellKind::IsDragon, "ta", "d", "dragon", "dragon", "dragon"},
    {BUFF, Tribe::ALL, SPECIAL | CellKind::IsBuff | CellKind::IsCharaBuff, "ta", "a", "charabuff", "charabuff",
     "charabuff"},
    {HEAL, Tribe::UNKNOWN, SPECIAL | CellKind::IsHeal, "t", "h", "heal", "heal", "heal"},
    {DMG_A, Tribe::UNKNOWN, DAMAGE_CELL | CellKind::IsDmgA, "t", "da", "dmgA", "dmgA", "dmga"},
    {DMG_B, Tribe::UNKNOWN, DAMAGE_CELL | CellKind::IsDmgB, "t", "db", "dmgB", "dmgB", "dmgb"},
    {DMG_C, Tribe::UNKNOWN, DAMAGE_CELL | CellKind::IsDmgC, "t", "dc", "dmgC", "dmgC", "dmgc"},
    {SAVOID, Tribe::UNKNOWN, SPECIAL | CellKind::IsSAvoid, "t", "sa", "savoid", "savoid", "savoid"},
    {QUESTION, Tribe::UNKNOWN, SPECIAL | CellKind::IsQuestion, "t", "q", "question", "question", "question"},
    {PENETRATE, Tribe::UNKNOWN, SPECIAL | CellKind::IsPenetrate, "t", "pe", "pen", "pen", "pe"},
    {PREDATOR, Tribe::UNKNOWN, SPECIAL | CellKind::IsPredator, "t", "pr", "pre", "pre", "pr"},
    {DELAY, Tribe::UNKNOWN, SPECIAL | CellKind::IsDelay1, "t", "de1", "delay", "delay", "de1"},
    {FIREWALL_S, Tribe::UNKNOWN, FIRE_CELL | CellKind::IsFireWallS, "s", "s", "fireS", "fireS", "fires"},
    {FIREWALL_M, Tribe::UNKNOWN, FIRE_CELL | CellKind::IsFireWallM, "s", "m", "fireM", "fireM", "firem"},
    {FIREWALL_L, Tribe::UNKNOWN, FIRE_CELL | CellKind::IsFireWallL, "s", "l", "fireL", "fireL", "firel"},
    {POINT, Tribe::UNKNOWN, SPECIAL | CellKind::IsPoint, "t", "pg", "pointup", "", "pt"},
};

constexpr int POINT_OF_CELL = 20;

// --- what the kinds do

// A share of the placing side's HP, at least 1, in single precision.
void DealToSelf(ModelVisitor& mVisitor, int hp, float share) {
  // 1234 HP at a share of 0.1 give 123. With 4 HP the product 0.4 rounds to 0, and the lower bound
  // makes it 1.
  const int damage = KWMath::Clamp(KWMath::RoundToInt(hp * share), 1, std::numeric_limits<int>::max());
  mVisitor.DmgRegistry.ResetAndRegister(DmgType::CELL_DMG, damage);
}

int TotalHP(const ModelVisitor& mVisitor) {
  return mVisitor.DmgRegistry.Value(DmgType::SELF_INCLEASED_TOTAL_HP).ToInt();
}

void HealMissing(ModelVisitor& mVisitor) {
  if (mVisitor.IsSimulation()) return;
  const int hp = mVisitor.CalculateHP(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL);
  // A tenth of the HP missing from the total before the attack, with the fraction cut off: 345 of
  // 1000 HP leaves 655 missing and heals 65. Fewer than 10 missing HP heal 0.
  const int heal = static_cast<int>((mVisitor.Self_TotalHP_BeforeATK - hp) * 0.1f);
  mVisitor.AntiDamageSkillService.HealService.Process({heal});
}

// --- cells that act through a skill, as if the placed piece had a second one

struct CellSkill {
  // The step codes are only copied into the definition. Penetrate and Predate register the
  // matching steps themselves, so the codes and those calls must change together.
  std::string_view id, name, invokeTiming, dies, condition, method, effect;
  SkillType type;
  std::string_view param;
};
constexpr CellSkill PENETRATE_SKILL = {"PEN_CELL",  "貫通マス",           "3H",
                                       "4G",        "AlwaysSuccess",      "DefaultCalcMethod",
                                       "Penetrate", SkillType::PENETRATE, R"({"param":{"mlt":1}})"};
constexpr CellSkill PREDATOR_SKILL = {"PRE_CELL", "捕食マス",      "5J",
                                      "END",      "AlwaysSuccess", "ByPhysicalDamaged",
                                      "Heal",     SkillType::HEAL, R"({"param":{"per":30}})"};
constexpr CellSkill DELAY_SKILL = {
    "DLY_CELL",
    "ディレイマス",
    "3H",
    "3H",
    "HasSkillOnBoard",
    "FetchSkills",
    "ChangeClockCount",
    SkillType::DELAY,
    R"({"param":{"piece_long2":-1,"turn":1},"var":{"target":"enemy","tribe_filter":"all"},)"
    R"("const":{"is_clockbomb":"true"}})"};

SkillPtr CreateSkillByCell(const CellSkill& skill, ModelVisitor& mVisitor) {
  const auto definition = std::make_shared<ImmutableSkillModel>();
  definition->Id = skill.id;
  // Turn and side are part of the id: a penetrate cell in the player's turn 3 gives
  // "PEN_CELL3True". Cells of the same kind used in different turns thus stay apart in registries
  // that go by id.
  definition->UqId =
      definition->Id + std::to_string(mVisitor.TurnCount) + (mVisitor.IsPlayersTurn() ? "True" : "False");
  definition->Name = skill.name;
  definition->Level = definition->MaxLevel = 1;
  definition->LifeTime_Begin = "3H";
  definition->LifeTime_End = skill.dies;
  definition->InvokeTiming = {std::string(skill.invokeTiming)};
  definition->Effect = skill.effect;
  definition->Method = skill.method;
  definition->Condition = skill.condition;
  definition->IsPrimary = true;
  definition->Type = skill.type;
  definition->Region = mVisitor.TurnRegion;
  definition->Param = definition->BuiltParam = JsonNode::Parse(skill.param);

  SkillGroupIdRegistry::Register(skill.id, skill.id);
  // The skill is located at the head of the flip lines, so FLines and its head must exist;
  // HasToBeExec has checked both for the kinds that come here.
  mVisitor.SkillLocationRegistry.Register(*definition, mVisitor.FLines->Head()->Location());
  // The skill is made directly and not through the machine's waiting lists, so each caller has to
  // register the steps that it needs.
  const SkillPtr created = SkillFactory::CreateSkill(definition);
  mVisitor.ForceResetActivity(*created);
  return created;
}

SkillPtr Penetrate(ModelVisitor& mVisitor, TurnStateMachine& machine) {
  const SkillPtr skill = CreateSkillByCell(PENETRATE_SKILL, mVisitor);
  machine.RegisterInvokingSkill(Step::S3H, skill);
  machine.RegisterKillingSkill(Step::S4G, skill);
  // The skill is entered here as well as at its steps, with 4G as the step where it dies.
  mVisitor.Registries.PenetrateRegistory.Register(skill);
  return skill;
}

SkillPtr Predate(ModelVisitor& mVisitor, TurnStateMachine& machine) {
  const SkillPtr skill = CreateSkillByCell(PREDATOR_SKILL, mVisitor);
  machine.AllSkills.push_back(skill);
  // The heal is calculated by ByPhysicalDamaged, so it is left to fire at 5J instead of being
  // invoked on the spot.
  machine.RegisterInvokingSkill(Step::S5J, skill);
  machine.RegisterKillingSkill(Step::END, skill);
  return skill;
}

SkillPtr Delay(ModelVisitor& mVisitor, RoutingVisitor& visitor) {
  const SkillPtr skill = CreateSkillByCell(DELAY_SKILL, mVisitor);
  // Null tells the caller that the condition did not hold and nothing was delayed. Otherwise the
  // skill fires at once, which is why it is not registered at a step.
  if (!skill->CanInvoke(mVisitor, visitor)) return nullptr;
  skill->Invoke(mVisitor, visitor.StateMachine);
  return skill;
}

void HeatHead(ModelVisitor& mVisitor, HeatRate rate) {
  mVisitor.FLines->Head()->AddHeat("FIREWALL_CELL", rate, mVisitor.TurnRegion);
}

template <std::size_t... I>
const auto& AllCells(std::index_sequence<I...>) {
  // Built on the first call and kept until the program ends, so the references and pointers handed
  // out stay valid.
  static const SpecialCell cells[] = {SpecialCell(ENTRIES[I])...};
  return cells;
}
const auto& AllCells() {
  return AllCells(std::make_index_sequence<std::size(ENTRIES)>());
}

}  // namespace

SpecialCell::SpecialCell(const Entry& entry)
    : kind(entry.kind),
      TribeBonus(entry.tribeBonus),
      Accepts(entry.accepts),
      RecordName(entry.recordName),
      ChangeName(entry.changeName),
      PlacedTypeName(entry.placedTypeName) {}

const SpecialCell& SpecialCell::Of(Kind kind) {
  // The kind's number is used as the index, so the rows of ENTRIES must stand in the order of the
  // enum.
  return AllCells()[static_cast<int>(kind)];
}

const SpecialCell& SpecialCell::Create(const JsonNode& json) {
  // An empty "t" settles it as a normal cell before "ta" or "s" is read, so tribe and fire cells
  // need some value in "t" too.
  if (json["t"].Value().empty()) return Normal();
  // The campaign is asked before the table and can replace any kind but the normal cell found
  // above.
  if (const SpecialCell* own = BattleCampaign::Ask(&CampaignModule::CreateCampaignSpecialCell, json)) return *own;
  const auto found = std::ranges::find_if(ENTRIES, [&](const Entry& entry) {
    // The row of the normal cell has an empty key and value and must not take part in the
    // comparison. The rows for "ta" stand first, so "ta" = "g" wins over "t" = "h" and gives GOD.
    return entry.kind != NORMAL && json[entry.jsonKey].Value() == entry.jsonValue;
  });
  return found == std::end(ENTRIES) ? Normal() : Of(found->kind);
}

const SpecialCell& SpecialCell::Create(const CellKind& cellKind) {
  return *std::ranges::find_if(AllCells(),
                               [&](const SpecialCell& cell) { return cellKind.IsMatchCellKind(cell.Accepts); });
}

const SpecialCell& SpecialCell::ToSpecialCell(Tribe tribe) {
  switch (tribe) {
    case Tribe::GOD:
      return Of(GOD);
    case Tribe::DEMON:
      return Of(DEMON);
    case Tribe::DRAGON:
      return Of(DRAGON);
    case Tribe::ALL:
      return Of(BUFF);
    default:
      return Normal();
  }
}

bool SpecialCell::HasToBeExec(const ModelVisitor& mVisitor) const {
  if (kind == NORMAL) return false;
  // Decided before the flip lines are looked at, so a question cell does not need them.
  if (kind == QUESTION) return !mVisitor.IsSimulation();
  if (!mVisitor.FLines || !mVisitor.FLines->Head()) return false;
  // Stands before the owner test, so points do not depend on who owns the cell.
  if (kind == POINT) return !mVisitor.IsSimulation();
  const Region owner = mVisitor.FLines->Head()->SpecialCellOwner();
  if (owner != Region::BOTH && owner != mVisitor.TurnRegion) return false;
  // BUFF has the bonus tribe ALL, which would fail the comparison with a card's tribe, so it is
  // let through by name. Cells without a tribe act for whatever is placed, even when there is no
  // card.
  return kind == BUFF || TribeBonus == Tribe::UNKNOWN || (mVisitor.Card && mVisitor.Card->Tribe == TribeBonus);
}

// Returns the skill that the cell created, or null when the effect needed none or a delay could
// not fire.
SkillPtr SpecialCell::Invoke(RoutingVisitor& visitor, ModelVisitor& mVisitor) const {
  switch (kind) {
    case GOD:
    case DEMON:
    case DRAGON:
    case BUFF:
      mVisitor.DmgRegistry.Register(DmgType::CELL_BUFF, Value(mVisitor));
      return nullptr;
    case HEAL:
      HealMissing(mVisitor);
      return nullptr;
    case DMG_A:
      // This kind goes by the HP left, the next two by the total. At 500 of 1000 HP the damage is
      // 50 for DMG_A, 100 for DMG_B and 150 for DMG_C.
      DealToSelf(mVisitor, mVisitor.CalculateHP(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL), 0.1f);
      return nullptr;
    case DMG_B:
      DealToSelf(mVisitor, TotalHP(mVisitor), 0.1f);
      return nullptr;
    case DMG_C:
      DealToSelf(mVisitor, TotalHP(mVisitor), 0.15f);
      return nullptr;
    case SAVOID:
      // The piece may have been placed without a skill, and then nothing happens.
      if (mVisitor.PlacedSkill) mVisitor.Kill(*mVisitor.PlacedSkill);
      return nullptr;
    case PENETRATE:
      return Penetrate(mVisitor, visitor.StateMachine);
    case PREDATOR:
      return Predate(mVisitor, visitor.StateMachine);
    case DELAY:
      return Delay(mVisitor, visitor);
    case FIREWALL_S:
      HeatHead(mVisitor, HeatRate::LOW);
      return nullptr;
    case FIREWALL_M:
      HeatHead(mVisitor, HeatRate::MEDIUM);
      return nullptr;
    case FIREWALL_L:
      HeatHead(mVisitor, HeatRate::HIGH);
      return nullptr;
    case POINT:
      // The opponent's placements earn no points.
      if (mVisitor.IsPlayersTurn()) mVisitor.RegistCellPoint(POINT_OF_CELL);
      return nullptr;
    case NORMAL:
      return nullptr;
    case QUESTION:
      break;
  }
  throw std::logic_error("a question cell acts as the kind that it is resolved to");
}

Decimal SpecialCell::Value(const ModelVisitor& mVisitor) const {
  switch (kind) {
    case NORMAL:
      throw std::logic_error("通常マスです");
    case QUESTION:
      throw std::logic_error("a question cell has no value of its own");
    case GOD:
    case DEMON:
    case DRAGON:
      return 1.5_d;
    case BUFF:
      return 1.3_d;
    case HEAL:
      return mVisitor.AntiDamageSkillService.UndeadService.GetHealValueWithUndead(DmgType::CELL_HEAL);
    case DMG_A:
    case DMG_B:
    case DMG_C:
      // Reads back what Invoke registered, so it describes this cell only after Invoke has run.
      return mVisitor.DmgRegistry.Value(DmgType::CELL_DMG).Truncate();
    case POINT:
      return POINT_OF_CELL;
    default:
      // The kinds that act through a skill, by heat or by killing the placed skill have no number
      // of their own.
      return 0;
  }
}

const SpecialCell& SpecialCell::ResolveQuestionCell(const ModelVisitor& mVisitor) const {
  // Other kinds return themselves, so callers need not test the kind first.
  if (kind != QUESTION) return *this;
  constexpr std::array Kinds = {BUFF, HEAL, DMG_A, DMG_B};
  // The pick depends only on the seed, so the same seed gives the same kind each time. The bounds
  // passed to Next must follow the size of Kinds.
  return Of(Kinds[LegacyRandom(mVisitor.GetRandomSeedForQuestionCell().Seed).Next(0, 4)]);
}

std::string SpecialCell::ToPlacedCellType(bool isBoth, bool isPrivate, Tribe placedCardTribe) const {
  // A question cell is named without a suffix and regardless of tribe or owner, so this comes
  // before the tests below.
  if (kind == QUESTION) return std::string(PlacedTypeName);
  if (kind == NORMAL) return {};
  // BUFF takes any known tribe, while a tribe cell wants its own: a demon card on a god cell gives
  // an empty string.
  if (kind == BUFF ? placedCardTribe == Tribe::UNKNOWN
                   : TribeBonus != Tribe::UNKNOWN && TribeBonus != placedCardTribe) {
    return {};
  }
  // A shared cell counts as public even if isPrivate is set too, as in "god_public". A cell that
  // is neither shared nor private gives an empty string.
  if (isBoth) return std::string(PlacedTypeName) + "_public";
  return isPrivate ? std::string(PlacedTypeName) + "_self" : std::string();
}

}  // namespace game

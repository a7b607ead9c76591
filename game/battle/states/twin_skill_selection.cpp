/*
 * Remembers the chosen half of a twin as an id under the twin's uqid, and turns definitions and
 * live skills into the half that applies. For a plain twin the choice is registered beforehand and
 * read back later, with the first half as the default. For an alternating twin the half is worked
 * out from the turn, the board or the count at the moment it is invoked, and then goes through the
 * same registry. The last function joins both ways: it invokes the twin and returns the skill
 * created for its half.
 */
#include "game/battle/states/twin_skill_selection.h"

#include "engine/base/describe.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/board_area.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/cards/card.h"

namespace game {

void TwinSkillSelectionRegistry::RegisterSelectedTwinChild(std::string_view uqId, std::string_view childId) {
  // An empty id removes the entry instead of storing it, so the lookups fall back to their
  // defaults.
  if (childId.empty())
    selected_.Remove(uqId);
  else
    selected_[uqId] = childId;
}

void TwinSkillSelectionRegistry::RegisterSelectedTwinChild(const TwinSkillModel& twin, int child) {
  RegisterSelectedTwinChild(twin.UqId, (child == 0 ? twin.TwinChild_First : twin.TwinChild_Second)->Id);
}

void TwinSkillSelectionRegistry::RegisterTheOtherTwinChild(const TwinSkillModel& twin) {
  // The comparison serves as the index of the new half: with the first half registered it is true,
  // so 1 and the second half; with the second registered it is 0 and the first.
  RegisterSelectedTwinChild(twin, GetCurrentTwinChild(twin.UqId) == twin.TwinChild_First->Id);
}

std::string TwinSkillSelectionRegistry::GetCurrentTwinChild(std::string_view uqId) const {
  const std::string* id = selected_.Find(uqId);
  return id ? *id : "";
}

const ISkillDef& TwinSkillSelectionRegistry::GetCurrentTwinChild(const TwinSkillModel& twin) const {
  const std::string* id = selected_.Find(twin.UqId);
  // With no entry, or with an id that is not the second half's, the first half is the answer, so
  // there is always a half to return.
  return id && *id == twin.TwinChild_Second->Id ? *twin.TwinChild_Second : *twin.TwinChild_First;
}

bool TwinSkillSelectionRegistry::IsSelectedTwinSecond(const ISkillDef& definition) const {
  // Addresses are compared, which works because GetCurrentTwinChild returns a reference to one of
  // the twin's own halves, not a copy.
  return IsTwinSkill(definition) &&
         &GetCurrentTwinChild(*definition.AsTwin()) != definition.AsTwin()->TwinChild_First.get();
}

TwinSkillSelectionRegistry::Choice TwinSkillSelectionRegistry::SelectChild(const BattleCard& card, int child) {
  if (!card.Skill_Primary || !IsTwinSkill(*card.Skill_Primary)) return {card.UqId, ""};
  RegisterSelectedTwinChild(*card.Skill_Primary->AsTwin(), child);
  // The pair carries the card's uqid, but the choice is stored and read back under the uqid of its
  // primary skill.
  return {card.UqId, GetCurrentTwinChild(card.Skill_Primary->UqId)};
}

TwinSkillSelectionRegistry::Choice TwinSkillSelectionRegistry::SelectChildAtRandom(const BattleCard& card,
                                                                                   const RandomSeed* seed) {
  // The generator is made anew in each call, so the same seed gives the same half, whatever was
  // drawn before.
  LegacyRandom random = seed ? LegacyRandom(seed->Seed) : LegacyRandom();
  return SelectChild(card, random.Next(0, 2));
}

void TwinSkillSelectionRegistry::Describe(Members& m) {
  m("SelectedTwinChild", selected_);
}

// --- halves

SkillDefPtr ToSelectedTwinChild(const SkillDefPtr& definition, const ModelVisitor& mVisitor) {
  if (!definition || !IsTwinSkill(*definition)) return definition;
  const TwinSkillModel& twin = *definition->AsTwin();
  return mVisitor.Registries.TwinSkillSelectionRegistry.IsSelectedTwinSecond(twin) ? twin.TwinChild_Second
                                                                                   : twin.TwinChild_First;
}

SkillDefList ToTwinOrAlternaSkillChildren(const SkillDefPtr& definition, bool includeSelf) {
  const TwinSkillModel* twin = definition->AsTwin();
  if (!twin) return {definition};
  // Callers get the first half, the second half and then, if asked for, the twin itself, in this
  // order.
  SkillDefList children{twin->TwinChild_First, twin->TwinChild_Second};
  if (includeSelf) children.push_back(definition);
  return children;
}

SkillDefList ToTwinOrAlternaSkillChildren(const BattleCard& card) {
  SkillDefList children = ToTwinOrAlternaSkillChildren(card.Skill_Primary);
  const SkillDefList ofCombo = ToTwinOrAlternaSkillChildren(card.Skill_Secondary);
  children.insert(children.end(), ofCombo.begin(), ofCombo.end());
  return children;
}

// --- halves that take turns

// Each half has two turns, one for each side.
static bool IsFirstInTurn(int turnCount) {
  // Integer division pairs the turns: 1 and 2 give 1, so the first half; 3 and 4 give 2, so the
  // second; 5 and 6 give 3, the first again.
  return (turnCount + 1) / 2 % 2 != 0;
}

SkillDefPtr ToExpectedAlternTurnSkillChild(const SkillDefPtr& definition, int turnCount) {
  if (!definition || !IsAlternaSkill(*definition)) return definition;
  const auto& alterna = static_cast<const AlternaSkillModel&>(*definition);
  // Halves that depend on the board or the count cannot be told from a turn number, so such a twin
  // is returned whole.
  if (alterna.AlternaviveType != AlternaviveType::TURN) return definition;
  return IsFirstInTurn(turnCount) ? alterna.TwinChild_First : alterna.TwinChild_Second;
}

// The id of the half that fires now.
static std::string GetInvokableAlternaChild(const AlternaSkillModel& skill, const ModelVisitor& mVisitor) {
  bool isFirst = true;
  if (skill.AlternaviveType == AlternaviveType::TURN) {
    isFirst = IsFirstInTurn(mVisitor.TurnCount);
  } else if (skill.AlternaviveType == AlternaviveType::BOARD) {
    // A primary skill is judged by its own cell. A combo skill is judged by the cell of the placed
    // skill, if there is one.
    const ISkillDef& placed = skill.IsPrimary || !mVisitor.PlacedSkill ? skill : *mVisitor.PlacedSkill->SkillDef();
    const std::optional<Location> location = mVisitor.GetSkillLocation(placed);
    // Off the edge the first half fires, on the edge the second; without a location it is the
    // first.
    isFirst = !location || IsInArea(*location, CellPattern::NOTEDGE);
  } else if (skill.AlternaviveType == AlternaviveType::COUNT) {
    isFirst = mVisitor.FLines != nullptr;
  }
  return (isFirst ? skill.TwinChild_First : skill.TwinChild_Second)->Id;
}

SkillPtr ToTwinOrAlternaChildWithInvocation(const SkillPtr& skill, RoutingVisitor& routing, ModelVisitor& mVisitor,
                                            TurnStateMachine& machine) {
  if (skill->Type() != SkillType::TWIN || (skill->IsPrimary() && !skill->CanStart(mVisitor, routing))) return skill;
  const SkillDefPtr& definition = skill->SkillDef();
  if (IsAlternaSkill(*definition)) {
    // Has to come before Invoke, which hands over the half. The entry is overwritten at each
    // invocation, while a plain twin keeps the choice made earlier.
    mVisitor.Registries.TwinSkillSelectionRegistry.RegisterSelectedTwinChild(
        definition->UqId, GetInvokableAlternaChild(static_cast<const AlternaSkillModel&>(*definition), mVisitor));
  }
  skill->Invoke(mVisitor, machine);  // hands the half over for creation
  if (skill->IsPrimary()) mVisitor.Kill(*skill);
  const SkillList created = machine.CreateSkillThenRegisterInvokeAndRemove(skill->IsPrimary() ? Step::S3D : Step::S4E,
                                                                           mVisitor, mVisitor.TurnRegion, false);
  // Callers get a null skill object here, not a null pointer.
  if (created.empty()) return SkillFactory::CreateNullSkill();
  // A primary twin was killed above and its half stays on. The half of a combo skill is instead
  // registered to be killed at the END step.
  if (!skill->IsPrimary()) machine.RegisterKillingSkill(Step::END, created.front());
  return created.front();
}

}  // namespace game

/*
 * Settles the dragon blood of one side for a turn. Process collects the skills that take part,
 * adds up their gains, then what they consume, books damage for blood that is missing, and moves
 * the balance last. The gains must be complete before the first consumption, because
 * RegisterConsume counts them as available. The sums and the registered entries describe one
 * settlement and start afresh with the next, while the balance and the keep skills carry over.
 * Whether gains count at all depends on the leader, which CheckLeader examines.
 */
#include "game/battle/states/dragon_blood.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/battle/steps/combos.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

using SkillParamParser::Parse;

bool IsDragonBlood(const ISkillDef& definition) {
  return SkillParamParser::ExtractJsonNode("db_gain", definition.Param) != nullptr ||
         SkillParamParser::ExtractJsonNode("db_consume", definition.Param) != nullptr;
}

bool IsDragonBloodExpansion(const ISkillDef& definition) {
  return Parse<std::string>("dbtype", definition.Param) == "expansion";
}

void DragonBloodRegistryFacade::Initialize(const BattleDeck& player, const BattleDeck& opponent) {
  for (const BattleDeck* deck : {&player, &opponent}) {
    // A deck of any other region is skipped, not looked up.
    if (deck->Region == Region::BLACK || deck->Region == Region::WHITE) (*this)(deck->Region).CheckLeader(deck->Leader);
  }
}

void DragonBloodRegistry::CheckLeader(const BattleCardPtr& leader) {
  // One child with an expansion is enough. No leader, or a leader without a primary skill, means
  // no expansion.
  hasExpansion_ = leader && leader->Skill_Primary &&
                  std::ranges::any_of(ToTwinOrAlternaSkillChildren(leader->Skill_Primary),
                                      [](const SkillDefPtr& skill) { return IsDragonBloodExpansion(*skill); });
}

// --- the settlement of a turn

static int CalculateConsume(const Skill& skill, ModelVisitor& mVisitor) {
  using enum DBConsumeType;
  const JsonNode& param = skill.SkillDef()->Param;
  const int base = Parse("db_consume", param, 0);
  const int delta = Parse("db_c_delta", param, 0);
  if (Parse("db_consume_type", param, FIXED) == FIXED || delta < 1) return base;
  const CellList counted = SkillFactory::Method("AdvancedBoardPiecePicker", param)->Cells(mVisitor, skill, {});
  // With a base of 2, a delta of 1, three counted pieces and a maximum of 4, the result is min(5,
  // 4) = 4. A growing consumption needs "db_c_max": without it the cap is 0.
  return std::min(base + delta * static_cast<int>(counted.size()), Parse("db_c_max", param, 0));
}

void DragonBloodRegistry::RegisterGain(const SkillPtr& skill) {
  const int gain = Parse("db_gain", skill->SkillDef()->Param, 0);
  if (gain < 1) return;
  gain_ += gain;
  registered_.Write().push_back({skill, gain, 0});
}

void DragonBloodRegistry::RegisterConsume(const SkillPtr& skill, ModelVisitor& mVisitor) {
  const int consume = CalculateConsume(*skill, mVisitor);
  if (consume < 1) return;
  // Earlier skills of the same turn are served first, so the order decides who lacks blood. With 2
  // in stock and a gain of 1, a first skill that consumes 2 finds 3 and lacks nothing; a second
  // one finds 1, lacks 1 and takes "db_damage" once.
  const int available = std::max(0, current_ + gain_ - consume_);
  const int missing = std::max(0, consume - available);
  const int damage = missing * Parse("db_damage", skill->SkillDef()->Param, 0);
  damage_ += damage;
  consume_ += consume;
  // Consumption is stored as a negative value, which tells it from a gain in the same list.
  registered_.Write().push_back({skill, -consume, damage});
}

// Some skills act through others: a composite through its parts, a guard through one for each kind of damage.
static bool HasPart(const Skill& skill, const TurnStateMachine& machine, auto test) {
  return std::ranges::any_of(machine.AllSkills, [&](const SkillPtr& other) {
    return SkillUtils::NearlyEquals(*other, skill) && test(*other);
  });
}

// Whether a keep skill is still on the board.
static bool IsAvailableDragonBloodKeepSkill(const Skill& skill, const ModelVisitor& mVisitor,
                                            const TurnStateMachine& machine) {
  auto isAlive = [&](const Skill& part) { return !mVisitor.IsDead(part); };
  // A composite stays while it or one of its parts is alive; a multiple guard needs both itself
  // and a part.
  if (skill.IsComposite()) return isAlive(skill) || HasPart(skill, machine, isAlive);
  if (IsMultipleAntiDamageInterest(skill)) return isAlive(skill) && HasPart(skill, machine, isAlive);
  return isAlive(skill);
}

// Whether a skill settles in this turn.
static bool IsInvokableDragonBloodKeepSkill(const Skill& skill, const ModelVisitor& mVisitor,
                                            const RoutingVisitor& routing, const TurnStateMachine& machine) {
  auto isFree = [&](const Skill& part) { return !mVisitor.SkillLocationRegistry.IsFrozen(part); };
  const bool canStart = skill.CanStart(mVisitor, routing);
  if (skill.IsComposite()) {
    if (&skill == mVisitor.PlacedSkill.get() && !canStart) return false;
    // A dead composite is judged by its parts, of which one must not be frozen. Keep composites
    // without a living part have already been dropped when Process filters its keep skills.
    return mVisitor.IsDead(skill) ? HasPart(skill, machine, isFree) : canStart;
  }
  if (IsMultipleAntiDamageInterest(skill)) return canStart && HasPart(skill, machine, isFree);
  return canStart;
}

void DragonBloodRegistry::Process(RoutingVisitor& routing, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  auto isInvokable = [&](const SkillPtr& skill) {
    return IsInvokableDragonBloodKeepSkill(*skill, mVisitor, routing, machine);
  };
  // On a pass no skill was placed, but the keep skills still settle below.
  const SkillPtr placed = mVisitor.IsPassTraverse() ? nullptr : mVisitor.PlacedSkill;
  const bool settles = placed && isInvokable(placed);
  // A gimmick turn moves no blood and leaves the last settlement as it is. A keep skill placed now
  // is only stored and can settle from the next settlement on.
  if (mVisitor.IsGimmickTurn()) {
    if (settles && placed->IsKeep()) keepSkills_.Write().push_back(placed);
    return;
  }

  gain_ = consume_ = damage_ = 0;
  registered_.Clear();
  if (!keepSkills_->empty()) {
    std::erase_if(keepSkills_.Write(),
                  [&](const SkillPtr& skill) { return !IsAvailableDragonBloodKeepSkill(*skill, mVisitor, machine); });
  }

  // The placed skill, the combos that it will set off, and the keep skills.
  SkillList settling;
  if (settles && !placed->IsKeep()) settling.push_back(placed);
  // Depends on CanStart alone, not on settles: a multiple guard whose parts are all frozen does
  // not settle itself, yet its combos do.
  if (placed && placed->CanStart(mVisitor, routing)) {
    const SkillList combos = GetInvokableCombos(routing, mVisitor);
    settling.insert(settling.end(), combos.begin(), combos.end());
  }
  // Stored before the copy below, so that it already settles this turn. It gets into the list only
  // by that copy, which is why the placed skill was added above only if it is no keep skill;
  // otherwise it would settle twice.
  if (settles && placed->IsKeep()) keepSkills_.Write().push_back(placed);
  std::ranges::copy_if(*keepSkills_, std::back_inserter(settling), isInvokable);

  // Without an expansion the gains are ignored, but consumption still applies and can cause
  // damage.
  if (hasExpansion_) {
    for (const SkillPtr& skill : settling) RegisterGain(skill);
  }
  for (const SkillPtr& skill : settling) RegisterConsume(skill, mVisitor);
  mVisitor.DmgRegistry.Register(DmgType::DRAGONBLOOD_DMG, damage_);

  last_ = current_;
  // The gain is capped before the consumption is taken off. If MaxBlood were 10, a stock of 9 with
  // a gain of 3 and a consumption of 4 would go to 10 and then to 6, not to 8. The lower bound
  // absorbs blood that was missing and has been booked as damage.
  current_ = std::clamp(current_ + gain_, 0, MaxBlood);
  current_ = std::clamp(current_ - consume_, 0, MaxBlood);
  processed_ = true;
}

void DragonBloodRegistry::RegisteredBlood::Describe(Members& m) {
  m("Skill", Skill)("Value", Value)("Damage", Damage);
}

void DragonBloodRegistry::Describe(Members& m) {
  m("Current", current_)("Gain", gain_)("Consume", consume_)("Damage", damage_)("KeepSkills", keepSkills_);
  m("RegisteredValue", registered_)("Last", last_)("HasDrgonBloodExpansion", hasExpansion_)("Processed", processed_);
}

}  // namespace game

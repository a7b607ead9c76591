/*
 * Does shared work on skills: ids of composite parts, parameter texts cut down to one effect,
 * clock definitions wrapped around plain ones, and changes to the skills of a running battle. The
 * comparisons of ids build on TrimCompositeSkillUqIDPostfix, so its idea of an ending decides
 * which skills count as related. Nothing is stored here; the functions that change the battle do
 * so through the TurnStateMachine, ModelVisitor or SkillLocationRegistry handed to them.
 */
#include "game/battle/skills/skill_utils.h"

#include <algorithm>
#include <limits>

#include "game/base/text/json_node_utils.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/desire_service.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game::SkillUtils {

// --- uqids

constexpr std::string_view COMPOSITE_ENDING = "_comp";

std::string AddCompositeSkillUqIDPostfix(std::string_view uqId, int index) {
  return std::string(uqId).append(COMPOSITE_ENDING).append(NumberText(index));
}

bool HasCompositeSkillUqIDPostfix(std::string_view uqId) {
  return Contains(uqId, COMPOSITE_ENDING);
}

// Cuts each "_comp" with the digits after it, wherever it stands: "a1_comp2_comp0" becomes "a1". A
// "_comp" without digits stays, and the search moves on behind it, since it would otherwise find
// the same one for ever.
std::string TrimCompositeSkillUqIDPostfix(std::string_view uqId) {
  std::string result(uqId);
  for (std::size_t at = result.find(COMPOSITE_ENDING); at != result.npos; at = result.find(COMPOSITE_ENDING, at)) {
    const std::size_t digits = at + COMPOSITE_ENDING.size();
    const std::size_t end = std::min(result.find_first_not_of("0123456789", digits), result.size());
    if (end == digits)
      at = digits;
    else
      result.erase(at, end - at);
  }
  return result;
}

// Parts of one composite are nearly equal: "a1_comp0" and "a1_comp1" both trim to "a1". IsPrimary
// has to agree as well, so a primary and a secondary skill differ even with one uqId.
bool NearlyEquals(const ISkillDef& skill, const ISkillDef& other) {
  return skill.IsPrimary == other.IsPrimary &&
         (skill.UqId == other.UqId ||
          TrimCompositeSkillUqIDPostfix(skill.UqId) == TrimCompositeSkillUqIDPostfix(other.UqId));
}

bool IsSameSkill(const ISkillDef& skill, const ISkillDef& other) {
  return skill.IsPrimary == other.IsPrimary && skill.UqId == other.UqId;
}

// All numbered endings are trimmed, so parts at any depth below the same root are brothers. The
// skill itself is left out by its full uqId, and secondary skills do not count.
SkillList GetCompositeBrotherSkills(const TurnStateMachine& stateMachine, const Skill& skill) {
  SkillList brothers;
  if (!skill.IsCompositeChild()) return brothers;
  const std::string parent = TrimCompositeSkillUqIDPostfix(skill.UqId());
  for (const SkillPtr& other : stateMachine.AllSkills) {
    if (other->IsPrimary() && other->UqId() != skill.UqId() && TrimCompositeSkillUqIDPostfix(other->UqId()) == parent)
      brothers.push_back(other);
  }
  return brothers;
}

// --- texts for several effects

std::optional<std::string> ExtractMetaParam(char separator, std::string_view effectTypeName,
                                            std::string_view fullText) {
  const std::string_view sign(&separator, 1);
  std::vector<std::string> own;
  for (std::string& entry : Split(fullText, ",")) {
    const std::vector<std::string> parts = Split(entry, sign);
    // An entry without the sign is for all effects, one with it only for the effect named behind
    // it, in upper or lower case. With '@' and "heal", "3,5@Heal,7@Damage" gives "3,5".
    if (parts.size() > 1) entry = EqualsIgnoreCase(parts[1], effectTypeName) ? parts[0] : "";
    if (!entry.empty()) own.push_back(std::move(entry));
  }
  return own.empty() ? std::nullopt : std::optional(Join(own, ","));
}

JsonNode TrimMetaParam(char separator, std::string_view effectClassName, const JsonNode& param) {
  if (param == nullptr) return param;
  const std::string ending = separator + std::string(effectClassName);
  const std::string text = param.Write();
  // Without the ending in the written text there is nothing to cut, and param goes back as it is,
  // with no clone made.
  if (!Contains(text, ending)) return param;

  // A key that stands with and without the ending is the effect's own: the general one goes.
  std::vector<std::string> keys = JsonNodeUtils::GetKeys(param);
  std::erase_if(keys, [](const std::string& key) { return !Contains(key, "@"); });
  for (std::string& key : keys) key = Replace(key, ending, "");
  std::ranges::sort(keys);
  JsonNode own = param.Clone();
  for (std::size_t i = 1; i < keys.size(); ++i) {
    if (keys[i] == keys[i - 1]) JsonNodeUtils::RemoveChild(own, keys[i]);
  }
  return JsonNode::Parse(Replace(own.Write(), ending, ""));
}

// --- generative cards

std::vector<std::shared_ptr<ISkillDef>> GetAllGenerativeSkills(const ISkillDef& definition) {
  std::vector<std::shared_ptr<ISkillDef>> skills;
  if (!definition.IsMetamorphosisRoot) return skills;
  for (const std::shared_ptr<ICard>& card : definition.GenerativeCards) {
    for (const auto& skill : {card->Skill_Primary, card->Skill_Secondary}) {
      if (skill) skills.push_back(skill);
    }
  }
  return skills;
}

std::vector<std::shared_ptr<ISkillDef>> GetGenerativePrimarySkills(const ISkillDef& definition) {
  std::vector<std::shared_ptr<ISkillDef>> skills = GetAllGenerativeSkills(definition);
  std::erase_if(skills, [](const auto& skill) { return !skill->IsPrimary; });
  return skills;
}

SkillTarget InvertSkillTarget(SkillTarget target) {
  switch (target) {
    case SkillTarget::SELF:
      return SkillTarget::ENEMY;
    case SkillTarget::ENEMY:
      return SkillTarget::SELF;
    case SkillTarget::BOTH:
      return target;
    default:
      return SkillTarget::UNKNOWN;
  }
}

// --- clock skills

template <class T>
static bool Is(const ISkillDef& definition) {
  // The class decides and not the clock in the parameters, so a definition counts as a clock skill
  // only once a clock class wraps it.
  return dynamic_cast<const T*>(&definition) != nullptr;
}

bool IsClockBombSkill(const ISkillDef& definition) {
  return Is<ClockBombDef>(definition);
}
bool IsLifeTimeClockSkill(const ISkillDef& definition) {
  return Is<LifeTimeClockDef>(definition);
}
bool IsLifeTimeWatcherSkill(const ISkillDef& definition) {
  return Is<LifeTimeWatcherDef>(definition);
}
bool IsClockWatcher(const ISkillDef& definition) {
  return Is<LifeTimeWatcherDef>(definition) || Is<ClockBombWatcherDef>(definition);
}

ClockType GetClockSkillType(const ISkillDef& definition) {
  if (Is<LifeTimeClockDef>(definition) || Is<LifeTimeWatcherDef>(definition)) return ClockType::LIFETIME;
  if (Is<ClockBombDef>(definition) || Is<ClockBombWatcherDef>(definition)) return ClockType::CLOCKBOMB;
  return ClockType::UNKNOWN;
}

SkillDefPtr ReplaceSkillDefForClockSkill(const SkillDefPtr& definition, SkillLocationRegistry& locations) {
  if (IsClockWatcher(*definition) || definition->IsTrap || !definition->Keep || definition->Type == SkillType::LOCK_BS)
    return definition;
  const ClockType type = SkillParamParser::Parse("clock.type", definition->Param, ClockType::UNKNOWN);
  if (type == ClockType::UNKNOWN) return definition;
  SkillDefPtr clock;
  if (type == ClockType::LIFETIME)
    clock = std::make_shared<LifeTimeClockDef>(definition);
  else
    clock = std::make_shared<ClockBombDef>(definition);
  // The location known for the wrapped definition is registered for the clock as well. Auras are
  // passed over; SkillFilter::Match does not ask them for a location either.
  if (!definition->IsAura) {
    if (const auto location = locations.GetLocation(*definition)) locations.Register(*clock, *location);
  }
  return clock;
}

// The parameters with a clock of one turn in the place of their own.
static JsonNode WithOneTurnClock(const JsonNode& old) {
  // The changes go into a clone, so the definition's own parameters keep their clock. Clocks in
  // "param" and "const" are removed so that the one set in "var" does not compete with them.
  JsonNode param = old.Clone();
  for (std::string_view section : {"param", "const"}) {
    if (JsonNode values = param[section]; values.Kind() == JsonKind::Object) values.Remove("clock");
  }
  if (param["var"] == nullptr) param.Set("var", JsonNode::Object());
  JsonNode(param["var"]).Set("clock", JsonNode::Object({{"type", "lifetime"}, {"turn", 1}}));
  return param;
}

SkillList ConvertClockbombToLifetime(const SkillList& clockBombs, TurnStateMachine& stateMachine,
                                     ModelVisitor& mVisitor, bool invokeAtOnce) {
  SkillList converted;
  // The loop appends to AllSkills and to the lists of steps; the copy keeps it valid if the caller
  // passed one of those.
  for (const SkillPtr& bomb : SkillList(clockBombs)) {
    const std::shared_ptr<ISkillDef> definition = bomb->SkillDef()->Clone();
    definition->Override_UqId(bomb->UqId() + "_conv");
    mVisitor.SkillLocationRegistry.UnRegister(*definition);
    definition->Override_Param(WithOneTurnClock(definition->BuiltParam));

    const SkillPtr skill =
        SkillFactory::Create(ReplaceSkillDefForClockSkill(definition, mVisitor.SkillLocationRegistry), mVisitor);
    stateMachine.AllSkills.push_back(skill);
    mVisitor.ForceResetActivity(*skill);
    // A protection does not follow its InvokeTiming: with several interests it goes through
    // RegisterMultipleInterest, otherwise it waits at S5K.
    if (definition->Type != SkillType::PROTECTION) {
      for (const std::string& step : definition->InvokeTiming) stateMachine.RegisterInvokingSkill(ToStep(step), skill);
    } else if (IsMultipleAntiDamageInterest(*skill)) {
      stateMachine.RegisterMultipleInterest(skill, mVisitor);
    } else {
      stateMachine.RegisterInvokingSkill(Step::S5K, skill);
    }
    stateMachine.CreateLifeTimeWatcherIfNeed(*skill, mVisitor, mVisitor.TurnRegion);
    if (invokeAtOnce) skill->Invoke(mVisitor, stateMachine);
    converted.push_back(skill);
  }
  return converted;
}

// --- all skills of a battle

void RemoveCurse(std::string_view cardUqId, TurnStateMachine& stateMachine) {
  // Only the list of S2M loses the curse; AllSkills is not touched. The card is found through the
  // first child of the method group, so a curse whose method is no such group, or whose first
  // child is no SpecificPicker with a card, stays.
  std::erase_if(stateMachine.GetSkills(Step::S2M), [&](const SkillPtr& curse) {
    auto group = dynamic_cast<const IndependentCalcMethodGroup*>(curse->Method().get());
    if (!group || group->Children().empty()) return false;
    auto picker = dynamic_cast<const SpecificPicker*>(group->Children().front().get());
    return picker && picker->Card() && picker->Card()->UqId == cardUqId;
  });
}

void KillSeparatedCounter(const TurnStateMachine& stateMachine, ModelVisitor& mVisitor) {
  // What happened to one part of a counter happens to all.
  auto settle = [&](auto isSettled, auto settleOne) {
    SkillList parts;
    for (Step step : {Step::S5D, Step::S7D, Step::S7H, Step::S9O, Step::S9K, Step::S9L}) {
      if (step == Step::S9L && mVisitor.IsClockBombTraverse) continue;
      const SkillList& skills = stateMachine.GetSkills(step);
      parts.insert(parts.end(), skills.begin(), skills.end());
    }
    if (parts.size() < 2) return;
    // The uqIds are collected before anything is settled, so the new marks cannot add others to
    // the same pass. With three parts under one uqId, one dead part is enough to kill all three; a
    // counter that stands here only once is left as it is.
    std::vector<std::string_view> uqIds;
    for (const SkillPtr& part : parts) {
      auto isPart = [&](const SkillPtr& other) { return other->UqId() == part->UqId(); };
      if (isSettled(*part) && std::ranges::find(uqIds, part->UqId()) == uqIds.end() &&
          std::ranges::count_if(parts, isPart) > 1) {
        uqIds.push_back(part->UqId());
      }
    }
    for (const SkillPtr& part : parts) {
      if (std::ranges::find(uqIds, part->UqId()) != uqIds.end()) settleOne(*part);
    }
  };
  settle([&](const Skill& skill) { return mVisitor.IsPrevented(skill); },
         [&](const Skill& skill) { mVisitor.Avoid(skill); });
  settle([&](const Skill& skill) { return mVisitor.IsDead(skill); }, [&](const Skill& skill) { mVisitor.Kill(skill); });
}

// Skills that IsDesireChild accepts are untouched either way. LOCK_BS is spared only from
// ScapeGoat; Kill reaches it too.
void UpdateDeadOrAliveAt(Location location, const TurnStateMachine& stateMachine, bool kill, ModelVisitor& mVisitor) {
  for (const SkillPtr& skill : stateMachine.AllSkills) {
    if (IsDesireChild(*skill) || !mVisitor.IsLocationAt(location, *skill)) continue;
    if (kill)
      mVisitor.Kill(*skill);
    else if (skill->Type() != SkillType::LOCK_BS)
      mVisitor.ScapeGoat(*skill);
  }
}

// Freezes the answer of conditions that depend on the place: a started skill gets
// DefaultCondition, another AlwaysFails. A group is looked through one level deep and replaced
// whole, so its other conditions go as well.
void ChangeStartedSkillCondition(const TurnStateMachine& stateMachine, Location target, ModelVisitor& mVisitor) {
  auto asksForPlace = [](const Skill& skill) {
    auto isOne = [](const SkillConditionPtr& condition) {
      return condition->Name() == "PlacedCorner" || condition->Name() == "AroundTribe";
    };
    auto group = dynamic_cast<const AndCondGroup*>(skill.Condition().get());
    return group ? std::ranges::any_of(group->Children(), isOne) : isOne(skill.Condition());
  };
  for (const SkillPtr& skill : stateMachine.AllSkills) {
    if (mVisitor.IsLocationAt(target, *skill) && asksForPlace(*skill))
      skill->OverrideCondition(
          SkillFactory::Condition(mVisitor.IsStarted(*skill) ? "DefaultCondition" : "AlwaysFails"));
  }
}

// heatSide says whose heat counts, side whose cells are looked at. TURN_START takes the cells
// recorded as filled when the turn began, any other context all cells of the board. The list holds
// pointers to cells and does not own them.
CellList GetBurningCell(const ModelVisitor& mVisitor, Region heatSide, Region side, SkillInvokeContext context) {
  CellList burning;
  auto use = [&](const GameBoardCellModel& cell) {
    if (cell.Region() == side && cell.HeatRate(heatSide) != HeatRate::NONE) burning.push_back(&cell);
  };
  if (context == SkillInvokeContext::TURN_START)
    std::ranges::for_each(mVisitor.Board.FilledCells_AtTurnStart, use);
  else
    std::ranges::for_each(mVisitor.Board.AllCells(), use);
  return burning;
}

// An amount of -1 asks for all. Lower numbers become 0, which also keeps them from turning into
// huge ones when joined with the unsigned size().
SkillList GetRandomElements(std::int32_t seed, const SkillList& targetList, int amount) {
  return ChooseSeeded(seed, targetList, amount == -1 ? targetList.size() : std::max(amount, 0));
}

// A delay on SELF gives 1, a haste on SELF 2, a delay on another target 3 and a haste there 4. A
// skill of another type or method gets the greatest int and so comes last in ascending order.
int GetHasteDelayPriority(const Skill& skill) {
  auto fetch = dynamic_cast<const FetchSkills*>(skill.Method().get());
  const bool isDelay = skill.Type() == SkillType::DELAY;
  if (!fetch || !(isDelay || skill.Type() == SkillType::HASTE)) return std::numeric_limits<int>::max();
  return (fetch->GetTarget() == SkillTarget::SELF ? 1 : 3) + (isDelay ? 0 : 1);
}

}  // namespace game::SkillUtils

/*
 * Makes the routine of a battle step release its successor after a time looked up for that step.
 * Load fills the rows of the shared Timing, and Initialize calls it unless that has been done, so
 * one of them has to run before AttachEndTime can find a time. AttachEndTime takes the step's row,
 * lets EndTimeOf adjust it to the turn, the cell and the invoked skills, and notes the step's code
 * when the routine starts. A step without a row keeps its routine unchanged.
 */
#include "game/stage/sequence/animation_scheduler.h"

#include <array>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "engine/bundles/resources.h"
#include "engine/run/loop_state.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"

namespace game::BattleAnimationScheduler {
namespace {

struct AnimationData {
  float Time_long = 0;
  // When absent, the long time serves for the short form too.
  std::optional<float> Time_short;
  std::string Comment;
};

struct Timing {
  bool isLoaded = false, withRichEffect = true;
  std::array<std::optional<AnimationData>, StepCount> rows;
  std::string currentAt;
};

Timing& SharedTiming() {
  return LoopState<Timing>();
}

bool IsCell(const SpecialCell* cell, SpecialCell::Kind kind) {
  return cell && cell->kind == kind;
}

const Skill* FirstOf(const SkillList& skills) {
  return skills.empty() ? nullptr : skills.front().get();
}

// 0: the routine holds the next one until it has ended.
float EndTimeOf(Step at, const AnimationData& row, bool noSkill, const RoutingVisitor& routing) {
  using enum Step;
  const bool isMine = routing.MVisitor.IsPlayersTurn();
  // The missing skill shortens other steps but not S3D. With long 1.2 and short 0.4, a step on the
  // opponent's turn starts from 0.4; with no short time it starts from 1.2.
  const bool isShort = !WithRichEffect() || !isMine || (noSkill && at != S3D);
  const float time = isShort ? row.Time_short.value_or(row.Time_long) : row.Time_long;
  const SpecialCell* cell = routing.Invoke_3H_Reason;
  const bool cellGivesSkill = SkillUtils::IsPredetorCell(cell) || SkillUtils::IsPenetrateCell(cell);
  const bool isSecret = routing.IsPlacedSkillTrap && !isMine;

  switch (at) {
    case S3D:
      // The placed trap is tested first, so a damage field doesn't cut its time: a short time of
      // 0.4 gives 0.7.
      return isSecret ? time + 0.3f : routing.HasDamageFieldEffect ? 0.05f : time;
    case S3H:
      if (IsCell(cell, SpecialCell::Kind::DELAY)) return 0;
      if (IsCell(cell, SpecialCell::Kind::SAVOID)) return 0.5f;
      if (cellGivesSkill) return 1;
      return IsCell(cell, SpecialCell::Kind::HEAL) ? time + routing.HealCellEndTime : time;
    case S4A:
      return isShort ? 0.01f : time;
    case S4B:
      if (noSkill && !cellGivesSkill) return 0;
      return isSecret ? 0.01f : time;
    case S4C:
      // Just the first invoked skill decides. If it is no buff, or the placed skill can't be
      // invoked, the ordinary time below applies.
      if (const Skill* skill = FirstOf(routing.Invoked(S4C)); IsSKillBuff(skill) && routing.CanInvokePlacedSkill) {
        return SkillUtils::HasCellText(*skill, cell) ? 0.3f : 0.1f;
      }
      return isSecret ? 0.01f : time;
    case S4E:
      return IsComboBuff(routing) ? 0.1f : time;
    case S5A:
      return routing.ShootEnd ? 0 : time;
    default:
      return time;
  }
}

}  // namespace

void Initialize(bool withRichEffect) {
  SharedTiming().withRichEffect = withRichEffect;
  SharedTiming().currentAt.clear();
  // The flag and the current code are set anew on each call, while a loaded table stays, also one
  // that came through Load.
  if (SharedTiming().isLoaded) return;
  const auto table = Resources::Load<JsonNode>("Jsons/animation");
  if (!table) throw std::runtime_error("animation json's not found.");
  Load(*table);
}

void Load(const JsonNode& table) {
  // The rows are gathered aside and moved in at the end, so a duplicate step throws without
  // disturbing the table in use.
  decltype(Timing::rows) rows;
  const auto add = [&](const JsonNode& json) {
    const std::optional<Step> at = FindStep(json["at"].Value());
    if (!at) return;
    std::optional<AnimationData>& row = rows[static_cast<int>(*at)];
    if (row) throw std::invalid_argument("The timing table has two rows for " + std::string(CodeOf(*at)) + ".");
    row = AnimationData{JsonNodeUtils::ToValue(json["long"], 0.0f), std::nullopt, std::string(json["comment"].Value())};
    if (json.Has("short")) row->Time_short = JsonNodeUtils::ToValue(json["short"], 0.0f);
  };
  for (const JsonNode& item : table.Items()) add(item);
  for (const JsonMember& member : table.Members()) add(member.value);
  SharedTiming().rows = std::move(rows);
  SharedTiming().isLoaded = true;
}

std::string Serialize() {
  JsonNode table = JsonNode::Array();
  for (int i = 0; i < StepCount; ++i) {
    const std::optional<AnimationData>& row = SharedTiming().rows[i];
    if (!row) continue;
    JsonNode json = JsonNode::Object({{"at", CodeOf(static_cast<Step>(i))}, {"long", row->Time_long}});
    // Left out when unset, so that loading the text again keeps the fallback to the long time.
    if (row->Time_short) json.Set("short", *row->Time_short);
    table.Add(json.Set("comment", row->Comment));
  }
  return table.Write(JsonScalars::Typed);
}

bool& WithRichEffect() {
  return SharedTiming().withRichEffect;
}

const std::string& CurrentAt() {
  return SharedTiming().currentAt;
}

Routine2Ptr AttachEndTime(Step at, Routine2Ptr routine, bool noSkill, const RoutingVisitor& routing) {
  const std::optional<AnimationData>& row = SharedTiming().rows[static_cast<int>(at)];
  // END needs no row because its time is fixed at 0; for the other steps this test makes `*row`
  // below valid. A step that leaves here is not noted in CurrentAt.
  if (!routine || (!row && at != Step::END)) return routine;
  const float endTime = at == Step::END ? 0 : EndTimeOf(at, *row, noSkill, routing);
  // The code is set when the routine runs, not when it is built. A time within 0.005 of 0 attaches
  // no end time, so the next step waits for the whole routine.
  return Routine2::Parallel({Routine2::Func([at] { SharedTiming().currentAt = CodeOf(at); }),
                             std::abs(endTime) < 0.005f ? routine : routine->EndTime(endTime)});
}

bool IsSKillBuff(const Skill* skill) {
  // A clock bomb doesn't count as a buff, whatever its type.
  if (!skill || SkillUtils::IsClockBombSkill(*skill)) return false;
  const SkillType type = skill->Type();
  return type == SkillType::BUFF || type == SkillType::PENETRATE || type == SkillType::EXPAND_HP;
}

bool HasCombo(const RoutingVisitor& routing) {
  return !routing.Invoked_Combos.empty();
}

bool IsComboBuff(const RoutingVisitor& routing) {
  return HasCombo(routing) && IsSKillBuff(routing.Invoked_Combos.back().get());
}

}  // namespace game::BattleAnimationScheduler

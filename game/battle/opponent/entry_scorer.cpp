/*
 * Judges a card by a trial walk that has already taken place: which live skills stem from the
 * card, and what was invoked at step S4C. Score adds three independent parts, and a part that
 * doesn't apply gives 0. HP and board are read through the walk's ModelVisitor, whereas `activity`
 * tells which skills were prevented before the trial.
 */
#include "game/battle/opponent/entry_scorer.h"

#include <algorithm>

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/skill_activity_registry.h"

namespace game::EntryScorer {
namespace {

// The first live skill of that kind which the card, or something that its skill made, has brought; or null.
const game::Skill* Brought(const ISkillDef& skill, const RoutingVisitor& visitor,
                           bool (game::Skill::*isOfKind)() const) {
  const SkillList& all = visitor.StateMachine.AllSkills;
  // Ids are compared by containment, not equality, so a live skill whose id merely includes that
  // of the card's skill is found as well.
  const auto found = std::ranges::find_if(
      all, [&](const SkillPtr& live) { return (live.get()->*isOfKind)() && Contains(live->UqId(), skill.UqId); });
  return found == all.end() ? nullptr : found->get();
}

float HPShare(const RoutingVisitor& visitor) {
  return visitor.MVisitor.Deck_self->HPPercent();
}

bool CanTakeCorner(const GameBoardModel& board, Region side) {
  return std::ranges::any_of(board.PuttableCells(side),
                             [&](Location cell) { return board.GetCellByLocation(cell).IsCorner; });
}

bool CanFlipThreeInLine(GameBoardModel& board, Region side) {
  return std::ranges::any_of(board.PuttableCells(side), [&](Location cell) {
    const FlipLineList flips = board.TestPuttingPiece(side, cell);
    // More than two cells means three or more in one line; two lines of two don't count.
    return std::ranges::any_of(flips.Lines(), [](const FlipLine& line) { return line.Cells().size() > 2; });
  });
}

}  // namespace

float Score(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity) {
  return Aura(skill, visitor, activity) + Trap(skill, visitor, activity) + Skill(skill, visitor, activity);
}

float Aura(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity) {
  const game::Skill* aura = Brought(skill, visitor, &game::Skill::IsAura);
  if (!aura) return 0;
  return activity.IsPrevented(*aura) ? 2 : -4;
}

float Trap(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity) {
  const game::Skill* trap = Brought(skill, visitor, &game::Skill::IsTrap);
  if (!trap || activity.IsPrevented(*trap) || !Contains(trap->Id(), "CTR_T1_")) return 0;
  // A trap gains worth as HP falls: -1 at full HP, 0 at half, 0.5 at a quarter.
  return 1 - 2 * HPShare(visitor);
}

float Skill(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity) {
  // A card without a skill gets a small plus, which ranks it above one whose skill would not fire.
  if (skill.IsNull()) return 1;
  const ModelVisitor& mVisitor = visitor.MVisitor;
  const SkillPtr& placed = mVisitor.PlacedSkill;
  // Auras and traps have their own parts, so they must not be counted again here.
  if (!placed || placed->IsAura() || placed->IsTrap()) return 0;

  float total = activity.IsPrevented(*placed) ? 1 : 0;
  const SkillList& fired = visitor.Invoked(Step::S4C);
  // A skill that fires nothing ends at -3, or at -2 when it was prevented.
  if (fired.empty()) return total - 3;

  // Only the first skill fired is judged. The rules below are not exclusive: a keeping skill that
  // heals collects both amounts.
  const game::Skill& entry = *fired.front();
  GameBoardModel& board = mVisitor.Board;
  const Region side = mVisitor.TurnRegion;
  if (entry.IsKeep() && CanTakeCorner(board, side)) total += 2;
  if (entry.Type() == SkillType::AVOID) total += 1;
  if (entry.Type() == SkillType::DRAIN) total += 2;
  if (entry.Type() == SkillType::LOCK_BS && mVisitor.Deck_opponent->BackStage.HasAura()) total += 3;
  // Healing pays by what is lost: -1 at full HP, 0 at 80 percent, 3 at 20 percent.
  if (entry.Type() == SkillType::HEAL) total += (1 - HPShare(visitor)) * 5 - 1;

  static const Regex strongWithLongLines(R"(DMG_SC3_?\d+|HL_SC2_?\d+)");
  static const Regex strongWithManyPieces(R"(DMG_SC2_?\d+|HL_SC3_?\d+)");
  // An unmet condition costs a point, so such a card tends to wait for a better board.
  if (strongWithLongLines.IsMatch(entry.Id())) total += CanFlipThreeInLine(board, side) ? 2 : -1;
  // Five pieces are the least that count. The trial puts none down, so the card itself is not
  // among them.
  if (strongWithManyPieces.IsMatch(entry.Id())) total += board.CountPieces(side) > 4 ? 2 : -1;
  return total;
}

}  // namespace game::EntryScorer

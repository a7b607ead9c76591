// The board has flipped the enclosed pieces already. Here their skills learn of it, one piece after the other: a shot,
// the flip, at most a few reactions, and the next shot.
#include "game/battle/board/board.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/bounce_service.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

Location FlippedPlace(const Walk& walk) {
  // Needs at least one entry in Flipped, as back() on an empty vector is undefined. 5A adds the
  // entry, so the steps that use this must come after a shot.
  return walk.routing.Flipped.back()->Location();
}

// Asking for a shot fires it: it picks the next of the flipped cells.
class TurnState_5A final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Not a pure question: each call that returns true moves on by one cell, so it must be asked
  // once per shot. With three flips, calls one to three take cells 0, 1 and 2, ShootEnd turns true
  // on the third, and a fourth call returns false.
  bool HasToBeExec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    std::vector<GameBoardCellModel*>& flipped = walk.routing.Flipped;
    if (mVisitor.IsPassTraverse() || !mVisitor.FLines) return false;
    const std::span<const CellPtr> flips = mVisitor.FLines->Flips();
    if (flipped.size() >= flips.size()) return false;

    // The size before the push is the index of the next flip, so Flipped is both the record and
    // the counter.
    flipped.push_back(flips[flipped.size()]);
    walk.routing.ShootEnd = flipped.size() == flips.size();

    std::vector<GameBoardCellModel>& cells = mVisitor.Board.FilledCells_AtTurnStart;
    // The board already shows the flipped state. The piece as it was, with its old side, is found
    // only among the cells kept from the start of the turn.
    const auto before =
        std::ranges::find(cells, FlippedPlace(walk), [](const GameBoardCellModel& cell) { return cell.Location(); });
    // A flipped cell must have held a piece before the placement. If it did not, the records
    // disagree and the walk cannot go on.
    if (before == cells.end()) {
      throw std::logic_error("a cell was flipped that held no piece before the placement");
    }
    // Points into FilledCells_AtTurnStart, so that vector must not grow or be replaced while
    // FlippedCell is in use.
    mVisitor.FlippedCell = &*before;
    // Read now, because 5B removes the ice from this cell.
    mVisitor.FlippedCell_IceCount = mVisitor.SkillLocationRegistry.GetIceTime(*before);
    if (before->HasCard()) mVisitor.AddToCemetery(before->Card(), before->Region());
    return true;
  }
};

// The skills of the piece end.
class TurnState_5B final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    // In a pass 5A takes no cell, so there may be no flipped place to ask for.
    if (mVisitor.IsPassTraverse()) return;
    const Location place = FlippedPlace(walk);
    mVisitor.SkillLocationRegistry.RemoveIce(place);
    walk.routing.Flipped.back()->RemoveHeat("FIREWALL_CELL");

    // The skills are picked before any is killed, so the kills below cannot change which ones are
    // chosen.
    const SkillList skills =
        Select(walk.machine.AllSkills, [&](const Skill& skill) { return IsEndedByFlip(skill, place, mVisitor); });
    for (const SkillPtr& skill : skills) {
      // A bounce that the flip itself can set off is spared, since 6L refuses dead skills and the
      // piece could then not return to the hand.
      if (!BounceService::IsInvokableFlipBounce(mVisitor, *skill)) mVisitor.Kill(*skill);
      // Heat is removed by the skill's id across the board, because a wall heats more than the
      // cell it stands on.
      if (skill->Type() == SkillType::FIRE_WALL) mVisitor.Board.RemoveHeat(skill->UqId());
    }
    // Both values are computed again after the kills, so protections that ended with the piece no
    // longer count.
    mVisitor.AntiDamageSkillService.UpdateProtectionCounterValue();
    mVisitor.AntiDamageSkillService.UpdateDamageVanishingValue();
    // Appends, so the list gathers the ended skills of all shots in the action.
    Append(walk.Invoked(step), skills);
  }

 private:
  // Those that wait for this flip, and those that outlive their piece, go on.
  static bool IsEndedByFlip(const Skill& skill, Location place, const ModelVisitor& mVisitor) {
    // Skills named with CELL belong to the cell and stay, as do redraws and the two kinds of child
    // skills. A FlippedSelf condition marks a skill that waits for this flip; ending it here would
    // keep it from reacting.
    return skill.Type() != SkillType::REDRAW && mVisitor.IsLocationAt(place, skill) &&
           skill.Name().find("CELL") == std::string::npos && !GetSkillCondition<FlippedSelf>(skill) &&
           !IsChildReversalSkill(skill) && !IsDesireChild(skill);
  }
};

// The piece evades.
class TurnState_6C final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    const Location place = FlippedPlace(walk);
    for (const SkillPtr& skill : walk.Waiting(step)) {
      // The first waiting skill at the flipped place decides alone; further ones there are not
      // looked at.
      if (!walk.mVisitor.IsLocationAt(place, *skill)) continue;
      if (!walk.mVisitor.IsDead(*skill) && walk.CanInvoke(*skill)) {
        // Replaces the list, so an evasion from an earlier shot is not invoked again.
        walk.Invoked(step) = {skill};
        return true;
      }
      // The piece has an evasion but cannot use it, so the state of the skills at this place is
      // updated before the step is declined.
      SkillUtils::UpdateDeadOrAliveAt(place, walk.machine, true, walk.mVisitor);
      return false;
    }
    return false;
  }
  void Exec(const Walk& walk) const override { walk.InvokeAll(walk.Invoked(step)); }
};

// Another piece stands in for it: the one whose skill has the fewest turns left.
class TurnState_6D final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    const ModelVisitor& mVisitor = walk.mVisitor;
    const Location place = FlippedPlace(walk);
    // An escape counts only if it has a target. A piece that has already moved away needs no other
    // to stand in for it.
    const bool hasEscaped = std::ranges::any_of(mVisitor.SwapList_ESC, [&](const SwapInfo& escape) {
      return escape.swapSkillLocation == place && escape.targetLocation;
    });
    if (hasEscaped) return false;

    const SkillList scapegoats = Select(walk.Waiting(step), [&](const Skill& skill) {
      return skill.Type() == SkillType::SCAPEGOAT && !mVisitor.IsDead(skill) && !mVisitor.IsFlipped(skill) &&
             walk.CanInvoke(skill);
    });
    // Cleared before the early return, so that the scapegoat of an earlier shot does not remain
    // when this one has none.
    walk.Invoked(step).clear();
    if (scapegoats.empty()) return false;
    // The list is known to hold something, so the result may be dereferenced. On a tie the first
    // wins: with 3, 1 and 1 turns left it is the second skill.
    walk.Invoked(step) = {*std::ranges::min_element(
        scapegoats, {}, [&](const SkillPtr& skill) { return mVisitor.ClockSkillWatcherRegistry.GetDuration(*skill); })};
    return true;
  }
  void Exec(const Walk& walk) const override { walk.InvokeAll(walk.Invoked(step)); }
};

// It goes back into the hand, if there is room.
class TurnState_6L final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Without an empty slot in the hand, Collect is not even run.
    if (!walk.mVisitor.Deck_opponent->BackStage.HasEmptySlots() || !Collect(walk)) return false;
    // Kept for the end of the turn, when 10F walks this list and clears away what the bounced
    // pieces have left.
    Append(walk.routing.Invoked_BounceSkills_Opponent, walk.Invoked(step));
    return true;
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // CanInvoke is not asked here. Not being frozen or dead and standing at the flipped place is
    // enough.
    return !walk.mVisitor.IsFrozen(skill) && !walk.mVisitor.IsDead(skill) &&
           walk.mVisitor.IsLocationAt(FlippedPlace(walk), skill);
  }
  void After(Skill& skill, const Walk& walk) const override { walk.mVisitor.Kill(skill); }
};

// Notes its reversal. The skill acts later, when damage and heals are settled.
class TurnState_6O final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    for (const SkillPtr& skill : walk.Waiting(step)) {
      if (walk.mVisitor.IsDead(*skill) || walk.mVisitor.IsFrozen(*skill) ||
          !walk.mVisitor.IsLocationAt(FlippedPlace(walk), *skill)) {
        continue;
      }
      // Added to the list rather than replacing it, so reversals from several shots add up. At
      // most one skill is noted per shot, since the loop ends here.
      walk.Invoked(step).push_back(skill);
      return true;
    }
    return false;
  }
};

// It protects its side.
class TurnState_5C final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Registering and invoking use the same filter from Protections. If the two differed, Exec
    // could miss what was registered here.
    return walk.routing.PCHelper().RegisterInvokable(Protections(walk), walk.Waiting(step), walk.routing,
                                                     walk.mVisitor);
  }
  void Exec(const Walk& walk) const override {
    walk.routing.PCHelper().Invoke(Protections(walk), walk.mVisitor, walk.machine);
  }

 private:
  static GuardFilter Protections(const Walk& walk) {
    // Limited to normal protections of the other side that a piece triggers, against any kind of
    // damage.
    return {walk.OtherSide(), AntiDamageInterest::Any, AntiDamageTriggerType::Piece, AntiDamageType::PROTECTION,
            SkillCategory::NORMAL};
  }
};

// All pieces are flipped. Fire walls of pieces that have changed places burn around the new ones.
class TurnState_6E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    // Gathered into a list of its own first, so that invoking a skill cannot disturb the loops
    // over the swap lists.
    SkillList moved;
    for (const SwapInfo& swap : walk.mVisitor.SwapList_SG) moved.push_back(swap.targetSkill);
    for (const SwapInfo& escape : walk.mVisitor.SwapList_ESC) {
      // An escape without a target has not moved, so its wall has no new place to burn.
      if (escape.targetLocation) moved.push_back(escape.targetSkill);
    }
    for (const SkillPtr& skill : moved) {
      // The target skill may be null. Of the rest only fire walls that have started are invoked;
      // other moved skills need nothing here.
      if (skill && skill->Type() == SkillType::FIRE_WALL && walk.mVisitor.IsStarted(*skill)) walk.Invoke(skill);
    }
  }
};

}  // namespace

// Except for 5A, 5B and 6E, the steps added here take their place from the last entry of Flipped
// or act for that shot, so they depend on 5A having run.
void AddFlipSteps(StepTable& steps) {
  steps.Add<TurnState_5A>(Step::S5A);
  steps.Add<TurnState_5B>(Step::S5B);
  steps.Add<TurnState_5C>(Step::S5C);
  steps.Add<TurnState_6C>(Step::S6C);
  steps.Add<TurnState_6D>(Step::S6D);
  steps.Add<TurnState_6E>(Step::S6E);
  steps.Add<TurnState_6L>(Step::S6L);
  steps.Add<TurnState_6O>(Step::S6O);
}

}  // namespace game

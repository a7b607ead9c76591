// Fire: pieces on cells that fire walls heat burn at the end of the turn, and fireballs strike with them.
#include "game/battle/board/cell.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/barrier_service.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/steps/burning_cell.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"
#include "game/definitions/battles/cell_kind.h"

namespace game {
namespace {

// The cards of a side that burn.
std::vector<BurningCell> FindBurningCells(const Walk& walk, Region side) {
  // Depends on which side the player has, not on whose turn it is. The same side therefore maps to
  // the same bar whether it burns in 9E or in 9I.
  const SkillTarget hpBar = side == walk.mVisitor.PlayersRegion ? SkillTarget::SELF : SkillTarget::ENEMY;
  std::vector<BurningCell> burning;
  for (const GameBoardCellModel* cell :
       SkillUtils::GetBurningCell(walk.mVisitor, side, side, SkillInvokeContext::TURN_END)) {
    // A heated cell without a card does no damage and is not listed.
    if (!cell->HasCard()) continue;
    // The cell's heat for this side serves as an index into HeatDamage, so that table needs an
    // entry for every rate a cell can reach.
    const int damage = walk.mVisitor.HeatDamage[static_cast<int>(cell->HeatRate(side))];
    burning.push_back({cell->Location(), damage, hpBar});
  }
  return burning;
}

// Lays fire walls. Also shown when a cell has done so.
class TurnState_9F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    static const CellKind fireCell("fire");
    const SpecialCell* cell = walk.routing.Invoke_3H_Reason;
    // Collect is asked first and fills the list in either case. If it finds nothing, the step
    // still runs when the cell behind 3H accepts fire. That cell may be null.
    return Collect(walk) || (cell && fireCell.IsMatchCellKind(cell->Accepts));
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return !walk.mVisitor.IsDead(skill) && walk.CanInvoke(skill);
  }
};

// Fireballs get ready. 9E fires them.
class TurnState_9G final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // Auras and kept skills are always candidates; others must have been nearly invoked.
    return (skill.IsAura() || skill.IsKeep() || walk.WasNearlyInvoked(skill)) && walk.CanInvoke(skill);
  }
  // Left empty so that the collected fireballs stay in the invoked list of S9G. 9E reads them from
  // there, so 9G has to be decided before 9E.
  void Exec(const Walk&) const override {}
};

using TurnState_9K = HolderStep;  // counters against the fire of 9E
using TurnState_9L = HolderStep;  // and of 9I

// The other side burns.
class TurnState_9E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    const bool hasFireballs = !walk.Invoked(Step::S9G).empty();
    // A simulation counts fireballs alone and returns before the burning cells are looked up or
    // stored.
    if (walk.mVisitor.IsSimulation()) return hasFireballs;

    const bool converts = walk.mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_FIREWALL);
    std::vector<BurningCell> burning;
    // In a clock bomb traverse no cell burns, but fireballs or a conversion can still make the
    // step run.
    if (!walk.mVisitor.IsClockBombTraverse) burning = FindBurningCells(walk, walk.OtherSide());
    if (!hasFireballs && !converts && burning.empty()) return false;
    if (!walk.IsAlive(SkillTarget::SELF, StageInWalk(walk, DamageCalculationContext::AFTER_POISON))) return false;
    // Stored only once it is certain that the step runs. Exec reads the cells from here and does
    // not search the board again.
    walk.routing.Invoked_9E_HasFireWallConvertion = converts;
    walk.routing.Invoked_9E = std::move(burning);
    return true;
  }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    // Works on a copy, since invoking may change the list. Each fireball is counted before
    // KillIfSpent can end it.
    for (const SkillPtr& fireball : SkillList(walk.Invoked(Step::S9G))) {
      walk.Invoke(fireball);
      CountCumulativeDamage(walk, *fireball);
      KillIfSpent(*fireball, walk);
    }
    mVisitor.ConversionRegistry.RegisterConvertToFireWall(mVisitor);
    // The acting side's enhancement applies, and it multiplies each cell's damage separately. With
    // cells of 10 and 20 and a factor of 1.5, the enemy takes 15 and then 30.
    const Decimal enhancement = mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(walk.Side());
    for (const BurningCell& cell : walk.routing.Invoked_9E) mVisitor.FireWallToEnemy(cell.Damage * enhancement);

    // One key stands for all fire damage of this step, so freezing, barrier and counters work on
    // the same entry. It must be settled after the fireballs and cells above have added to it.
    const DamageElement damage = KeyInWalk(walk, DmgType::FIRE_WALL_TO_ENEMY);
    Freeze(walk, {damage});
    EndBarrierWithBurst(walk, BurstType::FIRE_WALL);
    // The barrier is consumed before the counters run. In 9I it is the other way round.
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(damage));
    Counter(walk, damage);
    SettleChakra(walk, KeyInWalk(walk, DmgType::FW_CHAKRA_ENEMY), AntiDamageInterest::Fire, walk.OtherSide());
  }
};

// The acting side burns. Here counters come before the barrier.
class TurnState_9I final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // A simulation never burns the acting side.
    if (walk.mVisitor.IsSimulation()) return false;
    std::vector<BurningCell> burning = FindBurningCells(walk, walk.Side());
    // Nothing burns if no card stands on a heated cell or if the enemy is already beaten. The
    // cells are stored only after both tests.
    if (burning.empty() || !walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL)) return false;
    walk.routing.Invoked_9I = std::move(burning);
    return true;
  }

  void Exec(const Walk& walk) const override {
    // The enhancement comes from the other side, whose fire this is; 9E takes it from the acting
    // side.
    const Decimal enhancement = walk.mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(walk.OtherSide());
    for (const BurningCell& cell : walk.routing.Invoked_9I) walk.mVisitor.FireWallToSelf(cell.Damage * enhancement);

    Freeze(walk, {DmgType::FIRE_WALL_TO_SELF});
    // Countering has to stay ahead of the barrier here, so these calls cannot simply be shared
    // with 9E. Chakra is settled last in both.
    Counter(walk, DmgType::FIRE_WALL_TO_SELF);
    ConsumeBarrier(walk, walk.Side(), WithProtection(DmgType::FIRE_WALL_TO_SELF));
    SettleChakra(walk, DmgType::FW_CHAKRA_SELF, AntiDamageInterest::Fire, walk.Side());
  }
};

}  // namespace

// S9K and S9L are plain HolderSteps without code of their own here.
void AddFireSteps(StepTable& steps) {
  steps.Add<TurnState_9E>(Step::S9E);
  steps.Add<TurnState_9F>(Step::S9F);
  steps.Add<TurnState_9G>(Step::S9G);
  steps.Add<TurnState_9I>(Step::S9I);
  steps.Add<TurnState_9K>(Step::S9K);
  steps.Add<TurnState_9L>(Step::S9L);
}

}  // namespace game

// The frame of every walk. END does the bookkeeping of an action.
#include "game/battle/board/board.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/steps/walk.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

using TurnState_Start = ShownStep;

// The order matters: fields go while AllSkills still lists the dead, then what ends with the
// action is killed, new skills are created, and only then are the dead dropped. On a pass it stops
// after the fields.
class TurnState_End final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    if (!mVisitor.IsClockBombTraverse) walk.Waiting(Step::S4C).clear();  // the placed skill has had its turn
    RemoveFields(walk);
    if (mVisitor.IsPassTraverse()) return;

    for (const SkillPtr& skill : walk.machine.Killing(Step::END)) mVisitor.Kill(*skill);
    SkillUtils::KillSeparatedCounter(walk.machine, mVisitor);
    for (Step counters : {Step::S7D, Step::S7H, Step::S9O, Step::S9K, Step::S9L}) {
      if (counters == Step::S9L && mVisitor.IsClockBombTraverse) continue;
      mVisitor.KillFlippedCounter(walk.Waiting(counters));
    }

    // The combo skills of the cards that this action has placed.
    walk.machine.CreateSkillThenRegisterInvokeAndRemove(Step::END, mVisitor, walk.Side(), true);
    RemoveDeadSkills(walk);

    mVisitor.TryToAvoidDamage();
    ResetRegistries(walk);
  }

 private:
  // What dead skills have left on the board.
  static void RemoveFields(const Walk& walk) {
    for (const SkillPtr& skill : walk.machine.AllSkills) {
      if (!walk.mVisitor.IsDead(*skill)) continue;
      if (skill->Type() == SkillType::FIRE_WALL) walk.mVisitor.Board.RemoveHeat(skill->UqId());
      if (skill->Type() == SkillType::DAMAGE_FIELD) walk.mVisitor.Registries.DamageFieldService.Remove(*skill);
    }
  }

  static void RemoveDeadSkills(const Walk& walk) {
    const ModelVisitor& mVisitor = walk.mVisitor;
    SkillList living;
    for (const SkillPtr& skill : walk.machine.AllSkills) {
      if (!mVisitor.IsDead(*skill)) {
        // AddNew also drops a skill that is listed twice.
        AddNew(living, skill);
        continue;
      }
      Detach(*skill, walk);
      if (skill->IsTrap() && !SkillUtils::IsLifeTimeWatcherSkill(*skill)) walk.machine.DeadTraps.push_back(skill);
    }
    walk.machine.AllSkills = std::move(living);
    // Goes over traps of earlier actions too: a dead trap stays listed as long as it has a
    // location and is not flipped.
    std::erase_if(walk.machine.DeadTraps,
                  [&](const SkillPtr& trap) { return !mVisitor.HasLocation(*trap) || mVisitor.IsFlipped(*trap); });
  }

  // Takes it out of every step that its definition names, and of those at which reactions plant skills. A code that
  // names no step cannot hold it.
  static void Detach(const Skill& skill, const Walk& walk) {
    const ISkillDef& definition = *skill.SkillDef();
    // If a definition equal to this one still waits to be created, it goes too, so that no new
    // skill comes from it there.
    if (const std::optional<Step> begin = FindStep(definition.LifeTime_Begin)) {
      std::erase_if(walk.machine.Creating(*begin), [&](const SkillDefPtr& waiting) { return *waiting == definition; });
    }
    // Composites are looked for at 4C or 4E and at END, whatever timings their definition names;
    // the other branch follows the named timings.
    if (definition.IsComposite) {
      Remove(walk.Waiting(definition.IsPrimary ? Step::S4C : Step::S4E), skill);
      Remove(walk.machine.Killing(Step::END), skill);
    } else {
      for (const std::string& timing : definition.InvokeTiming) {
        if (const std::optional<Step> step = FindStep(timing)) Remove(walk.Waiting(*step), skill);
      }
      if (const std::optional<Step> end = FindStep(definition.LifeTime_End)) Remove(walk.machine.Killing(*end), skill);
    }
    // Of these lists, 3F and 1A are filled by 6A, 2Q by 5E and 2S by 6B, whatever the definition
    // says. Left there, a dead skill would still be asked at those steps in a coming draw.
    for (Step step : {Step::S4C, Step::S3F, Step::S1A, Step::S2Q, Step::S2S}) Remove(walk.Waiting(step), skill);
  }

  static void ResetRegistries(const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    RegistryFacade& registries = mVisitor.Registries;
    registries.PenetrateRegistory.Update(mVisitor);
    registries.ConfusionRegistry.Reset();
    // There may be no card, and then there is no curse to lift from it.
    if (mVisitor.Card) SkillUtils::RemoveCurse(mVisitor.Card->UqId, walk.machine);
    for (const ShiftCurseInfo& shifted : mVisitor.ShiftedCurseSkills) {
      for (const SkillPtr& curse : shifted.ShiftingCurse) mVisitor.Curse.UnRegister(curse->UqId());
    }
    // Souls and power are reset for the acting side alone; the other side keeps its own.
    registries.SoulRegistry.ResetSoul(walk.Side());
    registries.SpiritualPower.ResetPower(walk.Side());
  }
};

}  // namespace

void AddStartAndEndSteps(StepTable& steps) {
  steps.Add<TurnState_Start>(Step::START);
  steps.Add<TurnState_End>(Step::END);
}

}  // namespace game

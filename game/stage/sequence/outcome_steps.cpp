// The steps after the flips: who comes onto the board, the damage with all that answers it, and the end of the turn.
#include "game/battle/board/action.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/summon_presentation_count.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/protection_values.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/sequence/step_table.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/arrivals.h"
#include "game/stage/shows/counters.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/heals.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/soul_damage.h"
#include "game/stage/shows/special_cells.h"
#include "game/stage/shows/star_skills.h"

namespace game {
namespace {

using namespace BattlePresentation;
using Interest = AntiDamageInterest;

// The const view keeps this query to the registry's const interface. The list comes back by
// reference, so a caller that wants only part of it builds its own, as FireChakras does with
// Where.
const SkillList& Chakras(const StepContext& at, Interest interest) {
  return std::as_const(at.mVisitor.AntiDamageSkillRegistry).InvokedChakra(interest);
}

// The clocks of the bombs that go off at that step.
Routine2Ptr BombsFire(const StepContext& at, Step step) {
  // Outside a clock bomb traverse this is an empty routine, so the steps below can put it into a
  // Parallel without asking first.
  return at.mVisitor.IsClockBombTraverse ? FireClockView(at.mVisitor, at.rVisitor.Invoked(step)) : R::Empty();
}

// --- guards of the other side

GuardFilter Counters(const StepContext& at, Interest interest, DmgType damage = DmgType::UNKNOWN) {
  // The widest of the three filters: whatever the trigger, and both normal skills and traps. The
  // damage type can narrow it to answers to one kind of damage, as SkillDamage does.
  return {OtherSide(at.mVisitor),     interest, AntiDamageTriggerType::Any, AntiDamageType::COUNTER,
          GuardFilter::NormalAndTrap, damage};
}

// Only traps count here, and only those that heal as their answer.
GuardFilter HealTraps(const StepContext& at, Interest interest, DmgType damage = DmgType::UNKNOWN) {
  return {OtherSide(at.mVisitor), interest, AntiDamageTriggerType::Any, AntiDamageType::COUNTERHEAL,
          SkillCategory::TRAP,    damage};
}

// Narrower than Counters: the trigger must be Whole and the skill a normal one, so traps have no
// part in the answers to waves and drains.
GuardFilter MagicSeals(const StepContext& at, Interest interest) {
  return {OtherSide(at.mVisitor), interest, AntiDamageTriggerType::Whole, AntiDamageType::COUNTER,
          SkillCategory::NORMAL};
}

// Into the lanes of the attack or of the skill damage.
void AddToLanes(const StepContext& at, const GuardFilter& guards, Interest lanes, const SkillList& more = {}) {
  // The skills found by the filter come first, the extra ones after them. The lanes need not match
  // the interest in the filter: SkillDamage also sends answers to skill damage into the lanes of
  // the attack.
  SkillList skills = at.rVisitor.PCHelper().GetInvokedSkills(guards);
  skills.insert(skills.end(), more.begin(), more.end());
  CounterPresentation::CounterTask(at.rVisitor, at.mVisitor, at.pVisitor, skills, lanes, guards.Side, guards.Element);
}

// The work is done while the step is being built, and nullptr says that the step itself has
// nothing to play. A pass has no attack, so nothing is there to be countered.
Routine2Ptr AttackCounters(StepContext at) {
  if (!at.mVisitor.IsPassTraverse()) AddToLanes(at, Counters(at, Interest::Atk), Interest::Atk);
  return nullptr;
}

Routine2Ptr AttackHealTraps(StepContext at) {
  // Besides the traps that answer the attack, the heals that are children of a reversal heal join
  // its lanes. They are picked from the skills invoked at S6O, not at this step.
  AddToLanes(
      at, HealTraps(at, Interest::Atk), Interest::Atk,
      Where(at.rVisitor.Invoked(Step::S6O), [](const Skill& skill) { return IsChildHealOfReversalHeal(skill); }));
  return nullptr;
}

Routine2Ptr AttackChakras(StepContext at) {
  const SkillList& skills = Chakras(at, Interest::Atk);
  // The routine goes to the visitor as a task and is not returned, so this step plays nothing
  // itself. With no chakra, no task is added.
  if (!skills.empty())
    at.pVisitor.AddPhysicalChakraTask(ChakraPresentation::AtkChakra(skills, at.mVisitor, at.pVisitor, at.rVisitor));
  return nullptr;
}

// Sets HasPhysicalProtection from the guards that cover the attack. The other side's guards are
// read first, then the acting side's own SkillFire guards, and each match overwrites the one
// before. If a guard of the other side sets true and one of the acting side follows, the flag ends
// as false. The order of the two lists therefore matters.
Routine2Ptr NoteProtections(StepContext at) {
  const auto guards = [&](Region side, Interest interest) {
    return at.rVisitor.PCHelper().GetInvokedSkills(
        {side, interest, AntiDamageTriggerType::Whole, AntiDamageType::PROTECTION, SkillCategory::NORMAL});
  };
  // A penetrating attack leaves the flag as it was, for no guard is even looked up.
  if (at.mVisitor.IsPenetrating()) return nullptr;
  for (const SkillList& ofSide :
       {guards(OtherSide(at.mVisitor), Interest::Any), guards(at.mVisitor.TurnRegion, Interest::SkillFire)}) {
    for (const SkillPtr& guard : ofSide) {  // the last one decides
      // A guard found under another interest may not cover the attack. Such a guard is passed over
      // and leaves the flag alone.
      if (Flag(ToAntiDamageInterest(*guard), Interest::Atk))
        at.pVisitor.HasPhysicalProtection = guard->Region() != at.mVisitor.TurnRegion;
    }
  }
  return nullptr;
}

// Splits the invoked brakes in two: those that brake debuffs are registered with the inspiration
// effects, the rest are shown here.
Routine2Ptr Brakes(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const SkillList& all = at.rVisitor.Invoked(at.step);
  const SkillList ofGuards = Where(all, [](const Skill& brake) { return !brake.Effect()->Parameters().BrakesDebuffs; });
  // Fewer guards than brakes means that at least one brakes debuffs. Of three brakes with one
  // such, 2 < 3 registers the brake, and the other two go on to be shown.
  if (ofGuards.size() < all.size()) InspirationPresentation::RegisterBrake(m, at.pVisitor);
  if (ofGuards.empty()) return nullptr;
  // The list is captured by value, because the lambda runs after this function has returned. Of
  // the brakes in it, only those of the acting side have an effect to show.
  const auto show = [&m, ofGuards] {
    return ParallelOver(ofGuards, [&](const SkillPtr& brake) {
      return brake->Region() == m.TurnRegion ? ShowBrakeFx(m, brake) : R::Empty();
    });
  };
  // The UI comes in at once, while the brake effects wait for the summon effects and the revivals
  // to finish.
  return R::Parallel(
      {ShowUI(), R::Serial({WaitSummonEffects(at.pVisitor), at.pVisitor.WaitRevivalPresentation(), R::Lazy(show)})});
}

Routine2Ptr Barrier(StepContext at) {
  return BarrierPresentation::ShowBarrier(at.mVisitor);
}

Routine2Ptr BombProtections(StepContext at) {
  return ParallelOver(at.rVisitor.Invoked(at.step),
                      [&](const SkillPtr& skill) { return ClockbombProtection(at.mVisitor, skill); });
}

// --- who comes onto the board

Routine2Ptr SummonsOfOneSkill(const StepContext& at, const std::vector<GenerativeInfo>& summons) {
  // The list must hold at least one summon, and all of them must come from one skill, since the
  // first one speaks for the rest. Summons gets such lists from GroupBy.
  ModelVisitor& m = at.mVisitor;
  const SkillPtr summoner = summons.front().OriginalSkill;
  // The list and the shared count are captured by value: the lambda runs later, when the caller's
  // group is gone. All pieces of one skill appear together, and each is told whether it has
  // company.
  const auto appear = [&m, summons, count = at.pVisitor.SummonPresentation] {
    return ParallelOver(summons, [&](const GenerativeInfo& info) {
      return SummonPresentation::Presentation(info, m, summons.size() > 1, count);
    });
  };
  // A clock bomb is kept too, but does not count as lasting here. A lasting skill flashes its
  // status icon, and also shows its name unless it is the placed skill.
  const bool isLasting = summoner->IsKeep() && !SkillUtils::IsClockBombSkill(*summoner);
  return R::Parallel({R::Lazy(appear), SummonPresentation::ClockBombSummonEffect(m, summoner, m.IsClockBombTraverse),
                      isLasting ? StatusIconPresentation::FlashStatusIcon(summoner, m.IsPlayersTurn()) : R::Empty(),
                      isLasting && !IsPlacedSkill(*summoner, m) ? ShowSkillName(summoner, m) : R::Empty()});
}

Routine2Ptr Summons(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  PresentationVisitor& p = at.pVisitor;
  // The new count must be in the visitor before the groups are built, as SummonsOfOneSkill copies
  // the pointer from there. It is made even when nothing is summoned, so a count from an earlier
  // call does not linger.
  const auto count = p.SummonPresentation = std::make_shared<SummonPresentationCount>();
  const Routine2Ptr all = R::Serial();
  if (!m.SummonInfos.empty()) {
    // Skills take turns, but the pieces of one skill come together: if one skill summons two
    // pieces and another one, there are two groups, played one after the other.
    const auto bySkill = GroupBy(m.SummonInfos, [](const GenerativeInfo& info) { return info.OriginalSkill; });
    // IsSummoning is raised once the piece counters are done and falls only when the count reports
    // that all is finished. The icons and counts of the board come back before that wait. The
    // lambdas hold the visitor by reference, so it must outlive the routine.
    all->Add(R::Serial({p.WaitPieceCounterEffects(), R::Func([&p] { p.IsSummoning = true; }),
                        SerialOver(bySkill, [&](const auto& summons) { return SummonsOfOneSkill(at, summons); }),
                        BoardComboIconView::ShowAll(), CountView::ShowAll(),
                        WaitWhile("summoned pieces", [count] { return !count->IsFinished(); }),
                        R::Func([&p] { p.IsSummoning = false; })}));
  }
  if (!p.IsClockBombVisitor()) return all;

  // A bomb that found no cell goes off all the same.
  all->Add(ParallelOver(at.rVisitor.Invoked(at.step), [&](const SkillPtr& bomb) {
    // Bomb and summon are matched by UqId. A bomb with a summon has had its effect from
    // SummonsOfOneSkill, so an empty routine here keeps it from being shown twice.
    const auto isOfBomb = [&](const GenerativeInfo& info) { return info.OriginalSkill->UqId() == bomb->UqId(); };
    return std::ranges::any_of(m.SummonInfos, isOfBomb) ? R::Empty()
                                                        : SummonPresentation::ClockBombSummonEffect(m, bomb, true);
  }));
  return all;
}

// How many entries of RevivalInfos have been shown so far. It starts at zero and is kept in the
// state of the outer visitor, so that both visits of this step find the same number.
struct ShownRevivals {
  std::size_t count = 0;
};

Routine2Ptr Revivals(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // In a pass this step comes twice, first among the clock bombs, and the list only grows.
  auto& outer = at.rVisitor.Action ? static_cast<PresentationVisitor&>(*at.rVisitor.Action->Collector) : at.pVisitor;
  // Stores the new length and takes the old one in a single step. With two revivals at the first
  // visit, 0 comes back and both are shown; if the list has three at the second, 2 comes back and
  // only the third is left. Were the count kept in the inner visitor, the first two would appear
  // again.
  const std::size_t shown = std::exchange(outer.State<ShownRevivals>().count, m.RevivalInfos.size());
  // Nothing new to revive, but the bombs of this step still have to go off.
  if (shown == m.RevivalInfos.size()) return BombsFire(at, at.step);
  // A copy of the new tail alone, so that entries added to the list afterwards cannot get into
  // this routine.
  const std::vector<RevivalInfo> revivals(m.RevivalInfos.begin() + static_cast<std::ptrdiff_t>(shown),
                                          m.RevivalInfos.end());
  return R::Serial(
      {at.pVisitor.WaitPieceCounterEffects(),
       R::Parallel({BombsFire(at, at.step), RevivalPresentation::Presentation(revivals, m, at.pVisitor)})});
}

Routine2Ptr Wedges(StepContext at) {
  // The wedges wait until the revived pieces are in place.
  return R::Serial(
      {at.pVisitor.WaitRevivalPresentation(),
       WedgePresentation::Presentation(at.mVisitor.Registries.WedgeRegistry, at.mVisitor.TurnRegion, at.pVisitor)});
}

// --- damage

Routine2Ptr Attack(StepContext at) {
  // Neither a pass nor a clock bomb has an attack of its own.
  if (at.mVisitor.IsPassTraverse() || at.pVisitor.IsClockBombVisitor()) return nullptr;
  // The damage is put together only when the step plays, from what the visitors hold by then. The
  // context is captured by value, as this call has ended by that time.
  return R::Lazy([at] {
    return R::Parallel(
        {OpponentDMGByATK(at.pVisitor, at.rVisitor, at.mVisitor),
         StatusIconPresentation::RemoveStatusIcons(at.rVisitor.PCHelper().FailedPieceCounterProtections)});
  });
}

Routine2Ptr SkillDamage(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // One aura among the skills is enough to hold the damage back by 0.3.
  const bool hasAura = std::ranges::any_of(at.rVisitor.Invoked(at.step), &Skill::IsAura);
  const Routine2Ptr damage = R::Parallel({SkillDMGTask(m, at.pVisitor, at.rVisitor), BombsFire(at, at.step)});

  // The kind narrows the guards below, so that those answering a bomb's damage are told from those
  // answering ordinary skill damage.
  const DmgType kind = m.IsClockBombTraverse ? DmgType::CLOCKBOMB_SKILL_DMG : DmgType::SKILL_DMG;
  // In an ordinary turn the counters go into the lanes of the attack as well as into those of the
  // skill. A pass or a bomb has no attack, and there they go into the skill's lanes only.
  if (!m.IsPassTraverse() && !m.IsClockBombTraverse) AddToLanes(at, Counters(at, Interest::Skill, kind), Interest::Atk);
  AddToLanes(at, Counters(at, Interest::Skill, kind), Interest::Skill);
  AddToLanes(at, HealTraps(at, Interest::Skill, kind), Interest::Skill);
  // The chakras answer after the damage, and the clocks of the bombs go off along with it.
  return R::Serial({ShowUI(), hasAura ? R::Wait(0.3f) : R::Empty(), damage,
                    ChakraPresentation::SkillDmgChakra(SkillTarget::ENEMY, Chakras(at, Interest::Skill), m, at.pVisitor,
                                                       at.rVisitor)});
}

Routine2Ptr ReversalEnergy(StepContext at) {
  return ReversalPresentation::ReversalEnergy(at.mVisitor, at.rVisitor, at.pVisitor);
}

Routine2Ptr Souls(StepContext at) {
  // The damage to the user is prepared as the step is built, before the presentation is asked for
  // its routine.
  SoulPresentation::PrepareSoulUserDamage(at.mVisitor, at.pVisitor);
  return SoulPresentation::Presentation(at.mVisitor, at.pVisitor)->EndTime(0.1f);
}

Routine2Ptr StellarStreams(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // The locations are brought up to date once, before the routines of the single skills are built.
  StellarStreamPresentation::UpdateLocationToPattern(m);
  return ParallelOver(at.rVisitor.Invoked(at.step), [&](const SkillPtr& skill) {
    return R::Parallel({StellarStreamPresentation::AddStatusIcon(skill, m.PlayersRegion),
                        StellarStreamPresentation::ShowHPBarFx(m, skill)});
  });
}

Routine2Ptr Elements(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  return ElementPresentation::UpdateCounter(m.Registries.ElementalZoneService, m.TurnRegion, m.IsPlayersTurn());
}

Routine2Ptr Thunderbolts(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // The kind is handed to IndependentCounters beside the filter, which itself asks for no
  // particular damage type. In a bomb's traverse it is the clock bomb form of the same damage.
  const DmgType kind = m.IsClockBombTraverse ? ToClockBomb(DmgType::THUNDERBOLT) : DmgType::THUNDERBOLT;
  return R::Parallel(
      {BombsFire(at, at.step),
       R::Serial({WedgePresentation::ThunderboltPresentation(m, at.pVisitor, at.rVisitor),
                  IndependentCounters(at.rVisitor, at.pVisitor, Counters(at, Interest::Thunderbolt), kind),
                  ChakraPresentation::ThunderboltChakra(m, at.pVisitor, at.rVisitor)})});
}

Routine2Ptr Waves(StepContext at) {
  // Decided while the step is built: an enemy that the wave leaves dead gives no answer.
  const bool isAnswered = IsAlive(at.mVisitor, SkillTarget::ENEMY, DamageCalculationContext::AFTER_WAVE);
  return R::Parallel(
      {ShowUI(), R::Serial({WavePresentation::CreateWaveDamageTask(at.mVisitor, at.rVisitor, at.pVisitor),
                            isAnswered ? IndependentCounters(at.rVisitor, at.pVisitor, MagicSeals(at, Interest::Wave))
                                       : R::Empty()})});
}

// --- drains and heals

// Those of the board's skills, then those at the hand's auras.
Displays DisplaysOf(SkillList skills, SkillDisplayType ofAuras, bool needsPiece, ModelVisitor& m) {
  // The auras must be picked out before the erase below drops them. The list is a parameter by
  // value, so erasing leaves the caller's skills whole. Given aura A and board skills B and C, the
  // displays of B and C come first, then those of A.
  const Displays auras =
      SkillDisplayPresentation::CreateAuraDisplays(ofAuras, Where(skills, &Skill::IsAura), m, needsPiece);
  std::erase_if(skills, [](const SkillPtr& skill) { return skill->IsAura(); });
  Displays displays = SkillDisplayPresentation::CreateSkillDisplays(skills, m);
  displays.insert(displays.end(), auras.begin(), auras.end());
  return displays;
}

Routine2Ptr Predators(StepContext at) {
  const Displays displays = DisplaysOf(at.rVisitor.Invoked(at.step), SkillDisplayType::BACKSTAGE, false, at.mVisitor);
  // Displays of cell skills get a fixed place, set before PredatorHeal receives them.
  for (const auto& display : displays) {
    if (IsCellSkill(display->SkillId())) display->SetPosition(0, -150);
  }
  return PredatorHeal(at.rVisitor, at.pVisitor, at.mVisitor, displays);
}

Routine2Ptr Drains(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // A copy, since the skill of a conversion to drain may be added to it and must not end up in the
  // visitor's own list.
  SkillList skills = at.rVisitor.Invoked(at.step);
  if (m.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_DRAIN)) skills.push_back(m.ConversionRegistry.Skill);
  // With skill damage the UI is left out here, because SkillDamage brings it in itself.
  return R::Parallel(
      {m.HasSkillDamage() ? R::Empty() : ShowUI(),
       Drain(m, at.pVisitor, at.rVisitor, DisplaysOf(skills, SkillDisplayType::BACKSTAGE_DRAIN, true, m))});
}

Routine2Ptr DrainCounters(StepContext at) {
  // Two things are needed for an answer: an enemy still alive after the drain counters, and a
  // drain above zero. Otherwise the step has nothing to play.
  const bool isAnswered = IsAlive(at.mVisitor, SkillTarget::ENEMY, DamageCalculationContext::AFTER_DRAIN_COUNTER) &&
                          at.mVisitor.DmgRegistry.Value(DmgType::DRAIN_WITH_DRAGONSCALE) > 0;
  return isAnswered ? IndependentCounters(at.rVisitor, at.pVisitor, MagicSeals(at, Interest::Drain)) : nullptr;
}

Routine2Ptr Heals(StepContext at) {
  return R::Parallel(
      {Heal(at.rVisitor, at.mVisitor, at.pVisitor, at.rVisitor.Invoked(at.step)), BombsFire(at, at.step)});
}

// --- poison, curses and fire

Routine2Ptr Poison(StepContext at) {
  return PoisonPresentation::RegisterPoisonTask(at.mVisitor, at.pVisitor, at.rVisitor, at.rVisitor.Invoked(at.step));
}

Routine2Ptr PoisonAuras(StepContext at) {
  // Runs while the step is being built and leaves nothing to play.
  PoisonPresentation::RegisterPoisonAuraTask(at.mVisitor, at.pVisitor, at.rVisitor.Invoked(at.step));
  return nullptr;
}

Routine2Ptr DeadlyPoisonGrows(StepContext at) {
  // Unlike the poison auras, this registration waits until the step plays, which is why the
  // context is captured by value.
  return R::Func(
      [at] { PoisonPresentation::RegisterDeadlyPoisonTask(at.mVisitor, at.pVisitor, at.rVisitor.Invoked(at.step)); });
}

Routine2Ptr PoisonCounters(StepContext at) {
  PoisonPresentation::RegisterPoisonCounterTask(at.mVisitor, at.rVisitor, at.pVisitor);
  return nullptr;
}

Routine2Ptr CursesShift(StepContext at) {
  // The names of the skills are shown to their end before the curses move.
  return R::Serial({ShowLifetimeSkillNames(at.rVisitor.Invoked(at.step), at.mVisitor),
                    CursePresentation::ShiftCurseEffect(at.mVisitor)});
}

Routine2Ptr FireChakras(const StepContext& at, SkillTarget burnt) {
  // Only the chakras of the burnt side answer. If the enemy burns, the acting side's chakras are
  // filtered out, though both come in the same list.
  const Region side = burnt == SkillTarget::SELF ? at.mVisitor.TurnRegion : OtherSide(at.mVisitor);
  const SkillList skills =
      Where(Chakras(at, Interest::Fire), [&](const Skill& skill) { return skill.Region() == side; });
  return ChakraPresentation::FireWallChakra(burnt, skills, at.mVisitor, at.pVisitor, at.rVisitor);
}

Routine2Ptr FireBurnsEnemy(StepContext at) {
  // The bombs are those of S9G, not of the step under which this function stands in the table; S9G
  // has no row of its own there. The chakras follow once the fire and the bombs are done.
  return R::Serial({R::Parallel({BombsFire(at, Step::S9G),
                                 FireWallPresentation::FireWall_ToEnemy(at.mVisitor, at.rVisitor, at.pVisitor)}),
                    FireChakras(at, SkillTarget::ENEMY)});
}

Routine2Ptr FireBurnsSelf(StepContext at) {
  return R::Serial({FireWallPresentation::FireWall_ToSelf(at.mVisitor, at.rVisitor, at.pVisitor),
                    FireChakras(at, SkillTarget::SELF)});
}

Routine2Ptr FireWalls(StepContext at) {
  return FireWallPresentation::Presentation(at.mVisitor.Board, false);
}

// --- the end of the turn

// A manalize fills the acting side's counter, a collapse empties the other's.
Routine2Ptr ManaChanges(StepContext at) {
  // Serves two steps and tells them apart by at.step: S9M changes the acting side's counter, S9N
  // the other side's.
  ModelVisitor& m = at.mVisitor;
  const Displays names =
      SkillDisplayPresentation::CreateSkillDisplays(SkillDisplayType::NO_VALUE, at.rVisitor.Invoked(at.step), m);
  const Region side = at.step == Step::S9M ? m.TurnRegion : OtherSide(m);
  // The names stand for half a second before the counter moves. Afterwards they leave together,
  // and each is destroyed only when its own hiding has ended.
  return R::Serial({SkillDisplayPresentation::ShowAll(names), R::Wait(0.5f),
                    ManaPresentation::UpdateCounter(side, m.PlayersRegion, m.Registries.ManaRegistry),
                    ParallelOver(names, [](const auto& name) {
                      return R::Serial({name->Hide(), R::Func([name] { name->Destroy(); })});
                    })});
}

Routine2Ptr CellsChange(StepContext at) {
  // The registry is read when the step plays, not when it is built.
  return R::Lazy([at] { return CellModifierPresentation::Presentation(at.mVisitor.CellModifyRegistroy); });
}

Routine2Ptr ClocksCountDown(StepContext at) {
  // The count goes down as the step is built, while IceCountsDown below leaves its work until the
  // step plays.
  CountDown(at.rVisitor, at.pVisitor, at.mVisitor);
  return nullptr;
}

Routine2Ptr ClocksTurn(StepContext at) {
  return ChangeCount(at.mVisitor.ChangedClockCount);
}

Routine2Ptr IceCountsDown(StepContext at) {
  return R::Func([at] { IceCountDown(at.mVisitor, at.pVisitor, at.rVisitor.Invoked(at.step)); });
}

Routine2Ptr GuardsSettle(StepContext at) {
  ProtectionPresentation::Initialize(at.mVisitor);
  BrakePresentation::Initialize(at.mVisitor);
  // Only the trigger is named, so the filter's other fields keep their defaults. Of the skills
  // found, just the dead ones lose their icons.
  const SkillList ofFlipped = at.rVisitor.PCHelper().GetInvokedSkills({.Trigger = AntiDamageTriggerType::Piece});
  return R::Parallel({BackstageSenkiPresentation::HideSenki(Hud(at.pVisitor.IsPlayersTurn)),
                      StatusIconPresentation::RemoveStatusIcons(DeadAmong(ofFlipped, at.mVisitor))});
}

// A placement that is stopped before its shots leaves the enclosed pieces their colour, but not their characters.
Routine2Ptr EnclosedCharasLeave(const ModelVisitor& m) {
  // Two cases need nothing: no flip lines at all, or a flip bonus in the registry, which shows
  // that the shots were reached.
  if (!m.FLines || m.DmgRegistry.Pick(DmgType::FLIP_BONUS) != 0) return R::Empty();
  return R::Func([&m] {
    for (const GameBoardCellModel* cell : m.FLines->Flips()) {
      GamePiece* piece = PieceAt(cell->Location());
      if (!piece || !piece->HasChara()) continue;
      // The pool, the piece and the cell each know of the figure and are cleared one by one, and
      // the board effect goes too. The piece itself stays on its cell.
      BattleWarmup::RemoveCharaAssetPool(m.WaveID(), piece->CardUqId);
      piece->RemoveCharaForBounce();
      CellAt(cell->Location())->RemoveChara();
      BoardEffects::Instance().RemoveBoardEffect(cell->Location());
    }
  });
}

Routine2Ptr End(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // Both sides must outlive all damage of the turn. If either is dead, the soul counters are left
  // as they are.
  const bool goesOn = IsAlive(m, SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL) &&
                      IsAlive(m, SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL);
  // The UI and the lights are restored first, then the figures leave and the HUDs are refreshed.
  // The clock bomb buffs are fetched and forgotten while this list is being built, not when its
  // turn comes, so a second call of End would not find them again.
  return R::Serial({RevertUIAndLight(at.rVisitor, at.pVisitor), EnclosedCharasLeave(m),
                    OnBothHuds([&m](IBattleUI& hud) { return hud.RefreshAllFx(m.SkillActivityRegistry); }),
                    StatusIconPresentation::RemoveStatusIcons(PresentationVisitor::GetInvokedClockBomBuff_ThenForget()),
                    FireWallPresentation::Presentation(m.Board, false), BarrierPresentation::RemoveSpentStatusIcons(m),
                    goesOn ? SoulCounterPresentation::UpdateCounter(m) : R::Empty(),
                    ElementPresentation::ClearService()});
}

}  // namespace

// Ties each step to the function that builds its routine. Most functions look up their skills by
// at.step, so moving one to another row also changes which skills it finds.
void AddOutcomePresentations(TurnStatePresentation& table) {
  using enum Step;
  table.Add(S5D, AttackCounters);
  table.Add(S5F, SkillDamage);
  table.Add(S5H, Summons);
  table.Add(S5J, Predators);
  table.Add(S5K, NoteProtections);
  table.Add(S5L, Brakes);
  table.Add(S5M, AttackChakras);
  table.Add(S5N, Barrier);
  table.Add(S5P, ReversalEnergy);
  table.Add(S5Q, StellarStreams);
  table.Add(S6I, Revivals);
  table.Add(S6K, Wedges);
  table.Add(S6N, Souls);
  table.Add(S6P, Elements);
  table.Add(S7A, BombProtections);
  table.Add(S7B, Drains);
  table.Add(S7E, Attack);
  table.Add(S7F, Thunderbolts);
  table.Add(S7I, DrainCounters);
  table.Add(S7J, Waves);
  table.Add(S8B, AttackHealTraps);
  table.Add(S8F, Heals);
  table.Add(S9A, Poison);
  table.Add(S9B, PoisonAuras);
  table.Add(S9C, DeadlyPoisonGrows);
  table.Add(S9D, CursesShift);
  table.Add(S9E, FireBurnsEnemy);
  table.Add(S9F, FireWalls);
  table.Add(S9I, FireBurnsSelf);
  // One function in two rows; it reads the step to choose the side.
  table.Add(S9M, ManaChanges);
  table.Add(S9N, ManaChanges);
  table.Add(S9O, PoisonCounters);
  table.Add(S10A, CellsChange);
  table.Add(S10B, ClocksCountDown);
  table.Add(S10D, ClocksTurn);
  table.Add(S10E, IceCountsDown);
  table.Add(S10F, GuardsSettle);
  table.Add(END, End);
}

}  // namespace game

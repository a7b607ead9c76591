// The normal attack, skill damage, drains and heals: in which order their numbers count up and fly to the HP bars.
#include "engine/run/time.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/shows/arrivals.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/counters.h"
#include "game/stage/shows/heals.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/soul_damage.h"

namespace game::BattlePresentation {
namespace {

namespace Numbers = SkillDisplayPresentation;

// The latch opens when the sequence reaches this routine, not when it is built. The waits hold
// their own copies of the TimeKeeper, so they depend on copies sharing one state.
Routine2Ptr Open(TimeKeeper latch) {
  return R::Func([latch]() mutable { latch.Complete(); });
}

bool Vanishes(const ModelVisitor& mVisitor, DmgType damage) {
  return mVisitor.DmgRegistry.HasVanish(ToVanishType(damage));
}

SkillList VanishingSkills(const ModelVisitor& mVisitor, DmgType damage) {
  return mVisitor.AntiDamageSkillService.GetDamageVanishingSkills(ToVanishType(damage));
}

// --- the normal attack

Routine2Ptr FlyAttack(PresentationVisitor& pVisitor, ModelVisitor& mVisitor) {
  // A conversion takes precedence over vanishing. The branch is chosen while PlayAttack puts its
  // sequence together, before the waits in it have run, and PlayAttack has made sure by then that
  // ATKDisp exists.
  if (mVisitor.ConversionRegistry.HasConvertInfo()) return ConvertPresentation::Convert(mVisitor, pVisitor);
  if (Vanishes(mVisitor, DmgType::ATK)) {
    return DamageVanishingDisplay::DamageVanishing(VanishingSkills(mVisitor, DmgType::ATK), pVisitor.ATKDisp);
  }
  return R::Parallel({pVisitor.ATKDisp->GoToHPBar(mVisitor.TurnCount),
                      mVisitor.IsPenetrating() ? PenetrateEffect::ChangeToShockWave() : R::Empty()});
}

Routine2Ptr PlayAttack(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Decimal& extra, TimeKeeper latch) {
  // For a clock bomb no attack flies: whoever waits for the latch is let go at once, and just the
  // traps play.
  if (pVisitor.IsClockBombVisitor()) return R::Serial({Open(latch), pVisitor.PhysicalCounterTrapTask});
  const std::shared_ptr<ATKDisplay> atk = pVisitor.ATKDisp;
  if (!atk) return R::Empty();
  // A buff may still be counting, and a calculation that begins meanwhile is none: what the shots have added were lost.
  return R::Serial({WedgePresentation::WaitPresentation(pVisitor), pVisitor.WaitPieceCounterTrapTask(),
                    atk->WaitCalcurating(),
                    extra > 0 ? R::Serial({atk->Calc(), atk->AddExtraATK(extra.ToInt())}) : R::Empty(), atk->Calc(),
                    pVisitor.PhysicalCounterTrapTask, WaitAvoidRepairTask(pVisitor),
                    R::Func([&] { pVisitor.SetATK_SKILL_Delay(mVisitor); }), FlyAttack(pVisitor, mVisitor),
                    pVisitor.PredatorHealTask, Open(latch), pVisitor.PhysicalCounterTask,
                    pVisitor.PhysicalCounterEndTask, pVisitor.PhysicalChakraTask});
}

// --- skill damage

// What its step knows; the routine is built from it when it is reached.
struct DamageBySkill {
  // The visitors are held by reference and have to outlive the routine; the other members are
  // copied along with the struct.
  ModelVisitor& mVisitor;
  PresentationVisitor& pVisitor;
  SkillList skills;
  bool isClockBomb = false, isSpiritualPowerOnly = false;
  TimeKeeper predatorHeal = {};
  Routine2Ptr bombTraps = {}, soulUsers = {};
  // SkillDMGTask puts in a converted attack and the soul displays, and Play appends the displays
  // of the skills.
  std::vector<std::shared_ptr<IHpBarEffector>> numbers = {};  // all that fly
  BarrierPresentation::Burst burst = {};

  Routine2Ptr Play();
  Routine2Ptr Strike() const;
};

Routine2Ptr DamageBySkill::Play() {
  const Displays displays = Numbers::CreateAuraAndSkillDisplays(skills, mVisitor);
  // This has to come before Strike() below, which is called while the list is being built and
  // makes a flight for each number it finds.
  numbers.insert(numbers.end(), displays.begin(), displays.end());
  // Only a placed card waits for the counters to the physical attack; a pass and a clock bomb skip
  // them.
  const bool isPlacement = !mVisitor.IsPassTraverse() && !isClockBomb;
  return R::Serial({WaitATKFix(pVisitor, mVisitor.IsPassTraverse()),
                    isPlacement ? pVisitor.WaitPhysicalCounterPresentation() : R::Empty(),
                    RevivalPresentation::WaitRevivalTask(pVisitor),
                    BarrierPresentation::WaitBurst(mVisitor, isClockBomb),
                    SoulPresentation::WaitSpiritualPowerToDamageShowing(pVisitor),
                    R::Parallel({burst.StandBy, Numbers::ShowAll(displays), soulUsers}), Numbers::EnhanceAll(displays),
                    Numbers::CountOnBoard(displays), isSpiritualPowerOnly ? R::Wait(0.5f) : R::Empty(), bombTraps,
                    ConvertPresentation::WaitConvertTask(pVisitor), pVisitor.WaitReversalHealPresentation(),
                    SoulPresentation::WaitSoulTask(pVisitor), pVisitor.SkillCounterTrapTask, Strike()});
}

Routine2Ptr DamageBySkill::Strike() const {
  using enum DamageCalculationContext;
  const auto before = isClockBomb ? AFTER_PHYSICAL_COUNTER_IN_CLOCKBOMB_TRAVERSE : AFTER_SKILLDMG_CHAKRA_BY_REVERSAL;
  // Tested when Play builds the sequence, not after its waits. A target that is no longer alive
  // gets no flight, while the numbers still show and count on the board.
  if (!IsAlive(mVisitor, SkillTarget::SELF, before)) return R::Empty();

  const Routine2Ptr ready = R::Serial(
      {WaitWhile("the moment of the skill damage",
                 [&collector = pVisitor] { return GameTime().Time() < collector.ATK_SKILL_Delay.value_or(0); }),
       ChakraPresentation::WaitAtkChakraTask(pVisitor)});
  const DmgType kind = isClockBomb ? DmgType::CLOCKBOMB_SKILL_DMG : DmgType::SKILL_DMG;
  // Damage that vanishes stops the burst standing by and skips both the wait for a predator's heal
  // and the skill counters.
  if (Vanishes(mVisitor, kind)) {
    return R::Serial({ready, R::Parallel({burst.StandByStop, DamageVanishingDisplay::DamageVanishing(
                                                                 VanishingSkills(mVisitor, kind), numbers)})});
  }
  const auto fly = [&](const auto& number) { return number->GoToHPBar(mVisitor.TurnCount, 0, burst.IsRequired); };
  // The burst is released together with the flight of the numbers, 0.3 seconds after a predator's
  // heal if there is one.
  return R::Serial({ready, WaitPredatorHeal(pVisitor, predatorHeal, 0.3f),
                    R::Parallel({burst.Release, ParallelOver(numbers, fly)}), pVisitor.SkillCounterTask});
}

// --- heals

// To the bar, unless it has become damage that vanishes.
Routine2Ptr FlyHeal(const Displays& displays, const TurnedHeal& heal, const CounterRoutines& answer, int turnCount) {
  // A turned heal that vanishes triggers neither traps nor counters; otherwise the traps come
  // before the flight and the counters after it.
  if (heal.IsTurned() && heal.Vanishes) return heal.Vanish(displays);
  return R::Serial({answer.Traps, Numbers::GoToHPBar(displays, turnCount), answer.Counters});
}

Routine2Ptr VanishDrain(const Displays& displays, ModelVisitor& mVisitor, Routine2Ptr hideAttack) {
  // Even with nothing to show, a converted attack still has to be hidden.
  if (displays.empty()) return hideAttack;
  std::shared_ptr<SkillDisplay_Drain> first;
  for (const auto& display : displays) {
    const auto drain = std::dynamic_pointer_cast<SkillDisplay_Drain>(display);
    // Each drain gets its subtotal, but only the first one plays the drain effect, and the front
    // display alone goes to the vanishing.
    if (drain) drain->CreateSubTotalDMGDisplayForVanish();
    if (!first) first = drain;
  }
  return R::Serial(
      {first ? first->DrainEffectForVanish(mVisitor.ConversionRegistry.HasConvertInfo()) : R::Empty(), hideAttack,
       DamageVanishingDisplay::DamageVanishing(VanishingSkills(mVisitor, DmgType::DRAIN), Displays{displays.front()})});
}

Routine2Ptr PlayDrain(const Displays& displays, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                      const TurnedHeal& heal, const CounterRoutines& answer) {
  const bool isConverted = mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_DRAIN) && pVisitor.ATKDisp;
  const Routine2Ptr hideAttack = isConverted ? ToRoutine(pVisitor.ATKDisp->Hide()) : R::Empty();
  if (Vanishes(mVisitor, DmgType::DRAIN)) return VanishDrain(displays, mVisitor, hideAttack);
  // A converted drain takes the place of the attack number, so it shows while that one hides;
  // otherwise it appears 0.6 seconds later. Turning is lazy so that it begins after the count on
  // the board.
  return R::Serial({R::Parallel({hideAttack, R::Then(isConverted ? 0 : 0.6f, Numbers::ShowAll(displays))}),
                    Numbers::CountOnBoard(displays), R::Lazy([=] { return heal.Turn(displays); }),
                    FlyHeal(displays, heal, answer, mVisitor.TurnCount)});
}

HealType HealTypeOf(const Skill& skill) {
  // Aura is tested first, so an aura that is also kept still counts as an aura.
  if (skill.IsAura()) return HealType::Aura;
  return skill.IsKeep() || IsGeneratedByClockSengeki(skill) ? HealType::LifetimeClock : HealType::Single;
}

}  // namespace

// --- waits

Routine2Ptr WaitATKFix(PresentationVisitor& pVisitor, bool isPassTraverse) {
  // On a pass or for a clock bomb no attack sets the delay, so waiting for it could go on forever.
  if (isPassTraverse || pVisitor.IsClockBombVisitor()) return R::Empty();
  return WaitWhile("the flight of the attack", [&pVisitor] { return !pVisitor.ATK_SKILL_Delay; });
}

Routine2Ptr WaitPredatorHeal(PresentationVisitor& pVisitor, TimeKeeper latch, float delay) {
  // Looks for the task at the moment of the call. It should therefore be called late, from a lazy
  // routine, when the heal has had its chance to register.
  if (!pVisitor.PredatorHealTask) return R::Empty();
  return R::Serial({WaitWhile("a predator's heal", [latch] { return !latch.IsComplete(); }), R::Wait(delay)});
}

Routine2Ptr WaitAvoidRepairTask(PresentationVisitor& pVisitor) {
  return WaitUntilEnded("avoided and repaired traps", pVisitor.AvoidRepairTask_Trap);
}

Routine2Ptr WaitSummonEffects(PresentationVisitor& pVisitor) {
  return WaitWhile("summons", [&pVisitor] { return pVisitor.IsSummoning; });
}

Routine2Ptr ShowUI() {
  // The short end time lets the next routine start after 0.01 seconds while the UI is still
  // sliding in.
  return UIPresentation::SlideIn(PlayerType::PLAYER_AND_OPPONENT)->EndTime(0.01f);
}

// --- attacks

Routine2Ptr GetNormalATKTask(PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                             TimeKeeper latch) {
  // The attack belongs to whoever asks first. A later caller, such as a drain after skill damage,
  // gets a routine that merely opens its latch, so its own waits don't hang.
  if (mVisitor.IsPassTraverse() || pVisitor.HasNormalATKTask) return Open(latch);
  return NormalATKTask(pVisitor, rVisitor, mVisitor, latch);
}

Routine2Ptr NormalATKTask(PresentationVisitor& pVisitor, RoutingVisitor&, ModelVisitor& mVisitor, TimeKeeper latch) {
  // Set while building, not while playing, so that a second request made before the attack starts
  // doesn't play it twice.
  pVisitor.HasNormalATKTask = true;
  const Decimal extra = mVisitor.DmgRegistry.Value(DmgType::EXTRA_ATK);
  // The extra attack is read now, but PlayAttack is built only when its turn comes. The second
  // Open covers the case without an attack display, where PlayAttack returns an empty routine and
  // leaves the latch shut.
  return R::Serial(
      {R::Lazy([&pVisitor, &mVisitor, extra, latch] { return PlayAttack(pVisitor, mVisitor, extra, latch); }),
       Open(latch), R::Func([&pVisitor] { pVisitor.EndNormalATK(); })});
}

Routine2Ptr OpponentDMGByATK(PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, ModelVisitor& mVisitor) {
  // Nobody waits for this latch, so a fresh one will do.
  return R::Serial({ShowUI(), R::Lazy([&] { return GetNormalATKTask(pVisitor, rVisitor, mVisitor, {}); }),
                    WaitSummonEffects(pVisitor)});
}

Routine2Ptr SkillDMGTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  DamageBySkill damage{mVisitor, pVisitor, rVisitor.Invoked(Step::S5F), mVisitor.IsClockBombTraverse};
  Routine2Ptr attack = GetNormalATKTask(pVisitor, rVisitor, mVisitor, damage.predatorHeal);
  // For a clock bomb the routine moves into Play, where it runs after the numbers have been
  // counted, instead of beside it. The latch is completed here so that the flight needn't wait for
  // it, and the parallel below gets a null in place of the attack.
  if (pVisitor.IsClockBombVisitor()) {
    damage.predatorHeal.Complete();
    damage.bombTraps = std::exchange(attack, nullptr);
  }
  const bool isConverted = mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_DAMAGE);
  // The attack number then flies along with the skill damage instead of in its own flight.
  if (isConverted && pVisitor.ATKDisp) damage.numbers.push_back(pVisitor.ATKDisp);
  // True when no skill, conversion or soul user brings a number; Play then pauses for half a
  // second in place of the count.
  damage.isSpiritualPowerOnly =
      damage.skills.empty() && !isConverted && !mVisitor.HasSoulUserDamage(DmgType::SKILL_DMG);
  damage.soulUsers = SoulPresentation::ShowSoulUserDamagePresentation(pVisitor, DmgType::SKILL_DMG);
  for (const auto& soul : SoulPresentation::TakeSkillDisplays(pVisitor, DmgType::SKILL_DMG))
    damage.numbers.push_back(soul);
  // Other traverses keep an empty burst. This has to be filled in before the lambda below, which
  // takes its own copy of `damage`.
  if (damage.isClockBomb) damage.burst = BarrierPresentation::BurstBarrier(mVisitor, BurstType::SKILL_DMG);

  // Whoever waits for the counters to skill damage goes on, also when that damage was never dealt.
  const Routine2Ptr skills = R::Serial({R::Lazy([damage]() mutable { return damage.Play(); }),
                                        R::Lazy([&pVisitor] { return pVisitor.EndSkillCounters(); })});
  // They start together, but Play holds back until the attack has set its delay, unless it is a
  // pass or a clock bomb.
  return R::Parallel({attack, skills});
}

Routine2Ptr BoardFx(Displays displays) {
  return R::Lazy([displays = std::move(displays)] {
    const auto calc = [](const std::shared_ptr<ISkillDisplay>& display) {
      // A display that can't calculate, or a null one, yields an empty routine.
      auto* number = dynamic_cast<CalculatableDisplay*>(display.get());
      return number ? number->Calc() : R::Empty();
    };
    const auto count = [&](const std::shared_ptr<ISkillDisplay>& display) {
      return display && display->HasOnBoardEffect() ? display->FxOnBoard(calc(display)) : R::Empty();
    };
    // A number with an effect on the board counts inside that effect first; the second pass then
    // calls Calc for the numbers, with or without an effect.
    return R::Serial({ParallelOver(displays, count), ParallelOver(displays, calc)});
  });
}

// --- drains and heals

Routine2Ptr Drain(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, Displays displays) {
  const TimeKeeper latch;
  // The attack is claimed at once, while the waits below are built lazily and so see the collector
  // as it is when they begin.
  const Routine2Ptr attack = GetNormalATKTask(pVisitor, rVisitor, mVisitor, latch);
  const TurnedHeal heal = TurnedHeal::Of(mVisitor, DmgType::DRAINS_HEAL);
  const CounterRoutines answer = heal.Counters(rVisitor, mVisitor, pVisitor);
  return R::Parallel({attack, R::Lazy([=, &mVisitor, &pVisitor] {
                        return R::Serial({WaitATKFix(pVisitor, mVisitor.IsPassTraverse()),
                                          WaitPredatorHeal(pVisitor, latch, 0), pVisitor.WaitCounterPresentation2(),
                                          ChakraPresentation::WaitAtkChakraTask(pVisitor),
                                          ConvertPresentation::WaitConvertTask(pVisitor),
                                          PlayDrain(displays, mVisitor, pVisitor, heal, answer)});
                      })});
}

// Its numbers show at once, and fly right after the attack.
Routine2Ptr PredatorHeal(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, ModelVisitor& mVisitor,
                         Displays displays) {
  const TurnedHeal heal = TurnedHeal::Of(mVisitor, DmgType::HEAL_BY_PREDATOR);
  const CounterRoutines answer = heal.Counters(rVisitor, mVisitor, pVisitor);
  return R::Lazy([=, &mVisitor, &pVisitor] {
    // HealDisplayTask receives this latch, and the flight waits for it, so a heal can't leave
    // before its numbers are ready.
    const TimeKeeper shown;
    const Routine2Ptr flight =
        R::Serial({WaitWhile("the numbers of a predator's heal", [shown] { return !shown.IsComplete(); }),
                   FlyHeal(displays, heal, answer, mVisitor.TurnCount)});
    // Handed to the attack, which plays it between its own flight and the opening of its latch. A
    // plain heal holds the attack's sequence for 0.2 seconds, a turned one until it has ended.
    pVisitor.AddPredatorHealTask(heal.IsTurned() ? flight : flight->EndTime(0.2f));
    return R::Serial({Numbers::ShowAll(displays), HealPresentation::HealDisplayTask(displays, heal, shown)});
  });
}

Routine2Ptr Heal(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                 const SkillList& skills) {
  const Routine2Ptr all = R::Parallel();
  for (HealType type : {HealType::Single, HealType::LifetimeClock, HealType::Aura}) {
    const SkillList heals = Where(skills, [&](const Skill& skill) { return HealTypeOf(skill) == type; });
    // Empty types are skipped, and the count so far becomes the position: with only single and
    // aura heals, these get 0 and 1.
    if (!heals.empty())
      all->Add(HealPresentation::HealTask(rVisitor, mVisitor, pVisitor, type, static_cast<int>(all->Count()), heals));
  }
  if (Displays souls = SoulPresentation::TakeSkillDisplays(pVisitor, DmgType::HEAL); !souls.empty()) {
    all->Add(HealPresentation::SoulUserHeal(rVisitor, mVisitor, pVisitor, std::move(souls)));
  }
  // Only without any heal skill does the conversion need a routine of its own; soul heals don't
  // prevent it.
  if (skills.empty() && mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_HEAL)) {
    all->Add(HealPresentation::ConvertHealOnly(rVisitor, mVisitor, pVisitor));
  }
  // With nothing to heal this is an empty parallel, not null.
  return all;
}

}  // namespace game::BattlePresentation

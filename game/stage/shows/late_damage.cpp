/*
 * Builds the routines for damage by waves, thunderbolts, poison and fire walls, and for the
 * barriers and wedges that go with it. The numbers of one kind are gathered in a Volley, which is
 * shown, enhanced and flown to the bar, with waits, traps and counters placed in between. Poison
 * outside a clock bomb is not returned for playing but registered in parts with the presentation
 * visitor. Wedges and the last shown heat live in the stage state beyond a single action, so
 * ClearWedgeDisplay and ClearAll must reset them together with their pools.
 */
#include "game/stage/shows/late_damage.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/draw/renderers.h"
#include "engine/run/time.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/hud/board_marks.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/counters.h"
#include "game/stage/shows/heals.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/soul_damage.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;
using Stage = DamageCalculationContext;
using BarrierPresentation::Burst;
namespace Numbers = SkillDisplayPresentation;

// The numbers of one kind of damage, on their way to a bar together.
struct Volley {
  SkillDisplayList own;                     // of its skills and cells
  SkillDisplayList souls = {};              // taken over
  std::shared_ptr<ATKDisplay> attack = {};  // converted into this kind
  // Stays at its default unless BurstOfBomb finds a barrier that bursts.
  Burst burst = {};

  // Leaves out a missing attack, so callers can use each entry without testing for it.
  std::vector<std::shared_ptr<IHpBarEffector>> All() const {
    std::vector<std::shared_ptr<IHpBarEffector>> all;
    if (attack) all.push_back(attack);
    all.insert(all.end(), souls.begin(), souls.end());
    all.insert(all.end(), own.begin(), own.end());
    return all;
  }
  // Has to be called before Show, Enhance or Fly, because the routines they return work on the
  // numbers present at that time.
  void Add(const SkillDisplayList& more) { own.insert(own.end(), more.begin(), more.end()); }
  // Shows and counts the own numbers alone: souls have a show routine of their own, and the
  // converted attack is not shown again here.
  Routine2Ptr Show() const {
    return R::Serial({R::Parallel({burst.StandBy, Numbers::ShowAll(own)}), Numbers::CountOnBoard(own)});
  }
  // Covers the attack and the souls too, so conversions and souls must be finished before this is
  // played. The attack may be null.
  Routine2Ptr Enhance(const ModelVisitor& mVisitor) const {
    return R::Parallel({ConvertPresentation::GetEnhanceExpressions(mVisitor, attack), Numbers::EnhanceAll(own),
                        Numbers::EnhanceAll(souls)});
  }
  // The list is put together at the call, while the flights are created when the routine starts.
  // Each number is told whether a barrier bursts along with it.
  Routine2Ptr Fly(int turnCount) const {
    return R::Lazy([all = All(), turnCount, isBurst = burst.IsRequired] {
      return ParallelOver(all, [&](const auto& number) { return number->GoToHPBar(turnCount, 0, isBurst); });
    });
  }
};

// Outside a clock bomb no barrier bursts here, so the default is returned.
Burst BurstOfBomb(const ModelVisitor& mVisitor, BurstType type) {
  return mVisitor.IsClockBombTraverse ? BarrierPresentation::BurstBarrier(mVisitor, type) : Burst();
}

Routine2Ptr WaitBurst(const ModelVisitor& mVisitor) {
  return BarrierPresentation::WaitBurst(mVisitor, mVisitor.IsClockBombTraverse);
}

// Asks the bar on the stage, not the barrier service, so the answer follows what has been shown so
// far.
bool HasBarrier(bool isPlayers) {
  return Props::Hud(isPlayers).Hpbar().CurrentBarrier() > 0;
}

// --- poison

struct PoisonLanes {
  // Kept apart so that traps can be played between the change of the numbers and their flight.
  Routine2Ptr main, end;
};

// Whether it heals the undead, vanishes or hurts. Later steps may still add to the poison, so this is asked late.
PoisonLanes PoisonOutcome(ModelVisitor& mVisitor, const Volley& volley, DmgType kind) {
  // Healing is settled when the routines are built; vanishing is asked again at each use.
  const bool heals = mVisitor.ReqUndeadHealByPoison();
  // Healing takes precedence: poison that heals never counts as vanishing.
  const auto vanishes = [&mVisitor, heals, kind] {
    return !heals && mVisitor.DmgRegistry.HasVanish(ToVanishType(kind));
  };
  // Turns the numbers into heals, lets them vanish or leaves them as they are. Vanishing also ends
  // the stand-by of the barrier, as nothing will hit it.
  const Routine2Ptr change = R::Lazy([=, &mVisitor] {
    if (heals) return ParallelOver(volley.All(), [](const auto& number) { return number->PoisonToHeal(); });
    if (!vanishes()) return R::Empty();
    return R::Parallel(
        {volley.burst.StandByStop,
         DamageVanishingDisplay::DamageVanishing(
             mVisitor.AntiDamageSkillService.GetDamageVanishingSkills(ToVanishType(kind)), volley.All())});
  });
  // Vanished numbers have no flight. Healing ones fly, but the barrier merely ends its stand-by;
  // only poison that hurts releases the burst.
  const Routine2Ptr end = R::Lazy([=, turnCount = mVisitor.TurnCount] {
    return vanishes() ? R::Empty()
                      : R::Parallel({heals ? volley.burst.StandByStop : volley.burst.Release, volley.Fly(turnCount)});
  });
  return {R::Serial({volley.Enhance(mVisitor), change}), end};
}

// The board keeps the mark under the id without its composite postfix, so the postfix is trimmed
// before the lookup. Null if there is no mark or it lacks the component.
DeadlyPoison* DeadlyPoisonOf(const Skill& skill) {
  SceneObject* mark =
      BoardEffects::Instance().GetBoardParticle(SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId()));
  return mark ? mark->GetComponent<DeadlyPoison>() : nullptr;
}

// Until the marks on the board, which all pulse together, are 0.6 s into their cycle.
Routine2Ptr WaitDeadlyLvupTiming() {
  // Lazy, so the clock is read when the wait starts and not when it is built.
  return R::Lazy([] {
    // Adding a cycle keeps the difference from going negative, and the outer fmod drops a whole
    // cycle too many. If the cycle were 2 s and the clock at 5.5 s, the marks would be 1.5 s in,
    // and the wait fmod(2 + 0.6 - 1.5, 2) = 1.1 s, ending at 6.6 s.
    constexpr double CYCLE = BattleParticleUtils::PARTICLE_CYCLE_TIME;
    return R::Wait(
        static_cast<float>(std::fmod(CYCLE + 0.6 - std::fmod(GameTime().RealtimeSinceStartup(), CYCLE), CYCLE)));
  });
}

// --- wedges

struct Wedges {
  // Holds at most one wedge for a cell; TakeOff removes the entry before the wedge is hidden or
  // returned.
  std::map<int, Handle<WedgeDisplay>> onBoard;  // by cell
  // An entry stays here even after its wedge went back to the pool, until OnCameraRevert or
  // ClearWedgeDisplay empties the list.
  std::vector<Handle<WedgeDisplay>> consumed;   // they follow the camera until it is back
};

// Lets WaitPresentation find the animations that Presentation has built for this action.
struct ActionWedges {
  Routine2Ptr animations;
};

void SwitchWedgeLight(bool isOn) {
  if (WedgeLight* light = WedgeLight::Instance()) isOn ? light->LightOn() : light->LightOff();
}

// The light stays on as long as a single wedge is left on the board.
void DimWithoutWedges() {
  if (StageState<Wedges>().onBoard.empty()) SwitchWedgeLight(false);
}

// Frees the cell at once, so a new wedge can be put there while the old one is still vanishing.
// Null if the cell has none.
Handle<WedgeDisplay> TakeOff(Location location) {
  auto node = StageState<Wedges>().onBoard.extract(location.Index());
  return node ? node.mapped() : nullptr;
}

Routine2Ptr ReturnWedge(Handle<WedgeDisplay> wedge) {
  return R::Func([wedge] { BattleObjectPool::WedgePool().Return(wedge.Get()); });
}

// Uses the wedge already on the cell or takes a new one from the pool. The wedge enters the board
// state at the call, before its animation runs.
Routine2Ptr ShowWedge(Location location, Region region) {
  GameBoardCellView* cell = Props::Cell(location);
  auto& onBoard = StageState<Wedges>().onBoard;
  if (cell && !onBoard.contains(location.Index())) {
    // If the pool yields nothing, no entry is made and the lookup below ends in an empty routine.
    if (WedgeDisplay* made = BattleObjectPool::WedgePool().New()) {
      made->Initialize(cell->Object());
      onBoard[location.Index()] = made;
    }
  }
  const auto found = onBoard.find(location.Index());
  if (found == onBoard.end() || !found->second) return R::Empty();
  const Handle<WedgeDisplay> wedge = found->second;
  // The wait also ends when the handle has lost its wedge, so a wedge cleared away early does not
  // block the sequence.
  return R::Serial(
      {wedge->Show(region), WaitWhile("a wedge that grows", [wedge] { return wedge && !wedge->IsShowFinished(); })});
}

Routine2Ptr ConsumeWedge(Location location) {
  const Handle<WedgeDisplay> wedge = TakeOff(location);
  if (!wedge) return R::Empty();
  // It has just left the board state, so without this entry TellWedges would no longer reach it
  // while it vanishes.
  StageState<Wedges>().consumed.push_back(wedge);
  // It goes back to the pool only after its animation, since the pool may hand it out again.
  return R::Serial({wedge->Hide(),
                    WaitWhile("a wedge that is used up", [wedge] { return wedge && !wedge->IsConsumeFinished(); }),
                    ReturnWedge(wedge)});
}

// Calls one method on the consumed wedges and on those on the board. The handles are collected
// first, and those without a wedge are skipped.
void TellWedges(void (WedgeDisplay::*call)()) {
  std::vector<Handle<WedgeDisplay>> wedges = StageState<Wedges>().consumed;
  for (const auto& [cell, wedge] : StageState<Wedges>().onBoard) wedges.push_back(wedge);
  for (const Handle<WedgeDisplay>& wedge : wedges) {
    if (wedge) (wedge.Get()->*call)();
  }
}

// --- fire

struct Heat {
  // Seen from the player's region, whoever's turn it is.
  HeatRate self = HeatRate::NONE, enemy = HeatRate::NONE;
};

// The heat last handed to the stage, by cell index; the next Presentation compares against it.
struct Flames {
  std::map<int, Heat> cells;
};

// Traps and counters against fire. The hit points are read at the call, not when the answers are
// played.
CounterRoutines AnswersToFire(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor,
                              DmgType kind, SkillTarget burnt) {
  // Fire that does no damage after protection is not answered.
  if (!(mVisitor.DmgRegistry.Value(WithProtection(kind)) > 0)) return {};
  CounterRoutines answers =
      CounterPresentation::IndependentPresentation(rVisitor, mVisitor, pVisitor, AntiDamageInterest::Fire, kind);
  // A burnt side with less than 1 hit point left does not strike back, but its traps are kept.
  if (mVisitor.CalculateHP(burnt, Stage::CALUCULATE_ALL) < 1) answers.Counters = R::Empty();
  return answers;
}

}  // namespace

namespace BarrierPresentation {

// Puts the total barrier of the side whose turn it is on its bar and adds the status icons. A
// total of 0 shows nothing.
Routine2Ptr ShowBarrier(const ModelVisitor& mVisitor) {
  const BarrierService& barriers = mVisitor.Registries.BarrierService;
  const int total = barriers.GetTotalBarrier(mVisitor.TurnRegion);
  if (total == 0) return R::Empty();
  // The total is captured by value, so the bar gets the amount from the time of building.
  const Routine2Ptr raise = R::Func([total, isPlayers = mVisitor.IsPlayersTurn()] {
    Props::Hud(isPlayers).SetBarrier(total);
    Props::Hud(isPlayers).ShowBarrier();
  });
  return R::Parallel(
      {raise, StatusIconPresentation::AddStatusIcons(
                  barriers.GetBarrierSkillIfExist(mVisitor.TurnRegion, BurstType::UNKNOWN), mVisitor.PlayersRegion)});
}

// Prepares the burst for the side whose turn it is. A caller plays the stand-by and then one of
// the two endings, as PoisonOutcome does.
Burst BurstBarrier(const ModelVisitor& mVisitor, BurstType type) {
  const BarrierService& barriers = mVisitor.Registries.BarrierService;
  const bool isPlayers = mVisitor.IsPlayersTurn(), isFinal = barriers.IsFinalBurstType(mVisitor.TurnRegion, type);
  // Both are required: a barrier still visible on the bar and a barrier skill for this type of
  // burst.
  if (!HasBarrier(isPlayers) || !barriers.IsExistBarrierSkill(mVisitor.TurnRegion, type)) return {};
  // Either ending also removes the status icons, with the skills looked up now. The inner lambda
  // copies what it needs, because this one is gone when the routine runs.
  const auto ending = [&](void (IBattleUI::*call)()) {
    return R::Parallel(
        {R::Func([=] { (Props::Hud(isPlayers).*call)(); }),
         StatusIconPresentation::RemoveStatusIcons(barriers.GetBarrierSkillIfExist(mVisitor.TurnRegion, type))});
  };
  return {R::Func([=] { Props::Hud(isPlayers).BurstBarrierStandBy(type, isFinal); }),
          ending(&IBattleUI::BurstBarrierStandByStop), ending(&IBattleUI::BurstBarrier), true};
}

Routine2Ptr WaitBurst(const ModelVisitor& mVisitor, bool isClockBombTraverse) {
  if (!isClockBombTraverse) return R::Empty();
  // Checks the bar again each time and also ends when no barrier is left on it.
  return WaitWhile("a barrier that bursts", [isPlayers = mVisitor.IsPlayersTurn()] {
    return HasBarrier(isPlayers) && !Props::Hud(isPlayers).IsBurstStateIdle();
  });
}

// Covers both sides, whichever has the turn.
Routine2Ptr RemoveSpentStatusIcons(const ModelVisitor& mVisitor) {
  const auto ofSide = [&](Region side) {
    const SkillList skills = mVisitor.Registries.BarrierService.GetBarrierSkillIfExist(side, BurstType::UNKNOWN);
    // The skills were collected at the call, but the bar is read when the routine runs, so a burst
    // played in the meantime counts. Icons stay while the bar still shows a barrier.
    return R::Lazy([skills, isPlayers = side == mVisitor.PlayersRegion] {
      return skills.empty() || HasBarrier(isPlayers) ? R::Empty() : StatusIconPresentation::RemoveStatusIcons(skills);
    });
  };
  return R::Parallel({ofSide(mVisitor.PlayersRegion), ofSide(mVisitor.OpponentsRegion)});
}

}  // namespace BarrierPresentation

Routine2Ptr WavePresentation::CreateWaveDamageTask(ModelVisitor& mVisitor, RoutingVisitor& rVisitor,
                                                   PresentationVisitor& pVisitor) {
  // Shared by the attack task and the wait inside the strike, so the waves do not overtake the
  // predator heal.
  const TimeKeeper predatorHeal;
  const Routine2Ptr attack = BattlePresentation::GetNormalATKTask(pVisitor, rVisitor, mVisitor, predatorHeal);
  Volley waves;
  // If SELF is already beaten the volley stays empty, but the attack and the waits are still
  // played.
  if (mVisitor.CalculateHP(SkillTarget::SELF, Stage::AFTER_SKILLDMG_CHAKRA) >= 1)
    waves.own = Numbers::CreateAuraAndSkillDisplays(rVisitor.Invoked(Step::S7J), mVisitor);
  return R::Parallel({attack, R::Lazy([=, &mVisitor, &pVisitor] {
                        // The attack, its counters, the predator heal and the attack chakras come
                        // first; only then do the wave numbers appear.
                        return R::Serial({BattlePresentation::WaitATKFix(pVisitor, mVisitor.IsPassTraverse()),
                                          pVisitor.WaitCounterPresentation(),
                                          BattlePresentation::WaitPredatorHeal(pVisitor, predatorHeal, 0),
                                          ChakraPresentation::WaitAtkChakraTask(pVisitor), waves.Show(),
                                          waves.Enhance(mVisitor), waves.Fly(mVisitor.TurnCount)});
                      })});
}

namespace WedgePresentation {

// Plays the recorded changes one after the other, with the cells of one change side by side.
Routine2Ptr Presentation(WedgeRegistry& wedgeRegistry, Region turnRegion, PresentationVisitor& pVisitor) {
  if (wedgeRegistry.PresentationInfos().empty()) return R::Empty();
  // The lambda borrows turnRegion and the infos are cleared below, so the routines have to be
  // built within this statement.
  const Routine2Ptr animations = SerialOver(wedgeRegistry.PresentationInfos(), [&](const WedgePresentationInfo& info) {
    // Any type other than GENERATE is treated as consumption.
    const bool grows = info.Type == WedgePresentationType::GENERATE;
    return R::Serial({R::Func(grows ? WedgeDisplay::PlayGenerateSound : WedgeDisplay::PlayConsumeSound), R::Wait(0.1f),
                      ParallelOver(info.Locations, [&](Location cell) {
                        return grows ? ShowWedge(cell, turnRegion) : ConsumeWedge(cell);
                      })});
  });
  // Emptied so that a second call does not play the same changes again.
  wedgeRegistry.ClearPresentationInfos();
  // Stored without the light switching around it, so WaitPresentation waits for the animations
  // alone.
  pVisitor.State<ActionWedges>().animations = animations;
  // The light goes on before the first change, and off afterwards only if no wedge remains. A step
  // that needs the wedges to be finished uses WaitPresentation, as the thunderbolt does.
  return R::Serial({R::Func([] { SwitchWedgeLight(true); }), animations, R::Func(DimWithoutWedges)})->EndTime(0);
}

Routine2Ptr WaitPresentation(PresentationVisitor& pVisitor) {
  // The state is read when the wait starts, so it may be built before Presentation has stored the
  // animations.
  return R::Lazy([&pVisitor] { return WaitUntilEnded("the wedges", pVisitor.State<ActionWedges>().animations); });
}

// Takes a wedge away without animation or sound. The cell is free at the call; the pool gets the
// wedge back when the routine runs.
Routine2Ptr RemoveWedge(Location location) {
  const Handle<WedgeDisplay> wedge = TakeOff(location);
  return wedge ? R::Serial({ReturnWedge(wedge), R::Func(DimWithoutWedges)}) : R::Empty();
}

// Puts the registered wedges back on the board without their growing. The infos are copied, so
// later changes to the registry do not matter.
Routine2Ptr RecoveryPresentation(const WedgeRegistry& wedgeRegistry) {
  return R::Func([wedges = wedgeRegistry.WedgeInfos()] {
    auto& onBoard = StageState<Wedges>().onBoard;
    for (const WedgeInfo& info : wedges) {
      GameBoardCellView* cell = Props::Cell(info.Location);
      // Cells that already have a wedge are skipped before the pool is asked, so running this
      // again neither doubles a wedge nor takes one for nothing.
      WedgeDisplay* wedge =
          cell && !onBoard.contains(info.Location.Index()) ? BattleObjectPool::WedgePool().New() : nullptr;
      if (!wedge) continue;
      wedge->Recovery(cell->Object(), info.Region);
      onBoard[info.Location.Index()] = wedge;
      // Inside the loop, so the light stays as it is when no wedge was placed.
      SwitchWedgeLight(true);
    }
  });
}

void OnCameraZoom() {
  TellWedges(&WedgeDisplay::OnCameraZoom);
}

// The consumed wedges are told first and forgotten afterwards; in the other order they would miss
// the call.
void OnCameraRevert() {
  TellWedges(&WedgeDisplay::OnCameraRevert);
  StageState<Wedges>().consumed.clear();
}

// Pool and state are reset together, otherwise the state would still refer to wedges that the pool
// hands out again.
void ClearWedgeDisplay() {
  BattleObjectPool::WedgePool().ReturnAll();
  StageState<Wedges>() = {};
}

// Plays the normal attack side by side with the strike, which waits for it before showing its
// bolts.
Routine2Ptr ThunderboltPresentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  const TimeKeeper predatorHeal;
  const Routine2Ptr attack = BattlePresentation::GetNormalATKTask(pVisitor, rVisitor, mVisitor, predatorHeal);
  SkillList skills = rVisitor.Invoked(Step::S7F);
  // The step can hold skills of other types, which do not belong in this volley. The list is a
  // copy, so the visitor keeps its own.
  std::erase_if(skills, [](const SkillPtr& skill) { return skill->Type() != SkillType::THUNDERBOLT; });
  Volley bolts{Numbers::CreateAuraAndSkillDisplays(skills, mVisitor)};
  // During a clock bomb the volley has just the skills' numbers and any souls; the board's
  // thunderbolt and a converted attack are added otherwise.
  if (!mVisitor.IsClockBombTraverse) {
    bolts.Add(Numbers::CreateThunderboltDisplay(mVisitor));
    if (mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_THUNDERBOLT)) bolts.attack = pVisitor.ATKDisp;
  }
  // Requested before the next line takes the displays over; RegisterPoisonTask keeps the same
  // order.
  const Routine2Ptr showSouls = SoulPresentation::ShowSoulUserDamagePresentation(pVisitor, DmgType::THUNDERBOLT);
  bolts.souls = SoulPresentation::TakeSkillDisplays(pVisitor, DmgType::THUNDERBOLT);
  bolts.burst = BurstOfBomb(mVisitor, BurstType::THUNDERBOLT);
  const Routine2Ptr strike = R::Lazy([=, &mVisitor, &pVisitor, waitBurst = WaitBurst(mVisitor)] {
    // Attack, chakras, counters, wedges and an earlier burst must be over before the bolts show.
    // Conversions and souls are awaited before the enhancing, which covers their numbers too. The
    // traps come before the flight, and the barrier bursts as the numbers fly.
    return R::Serial({BattlePresentation::WaitATKFix(pVisitor, mVisitor.IsPassTraverse()),
                      ChakraPresentation::WaitAtkChakraTask(pVisitor), pVisitor.WaitCounterPresentation(),
                      WaitPresentation(pVisitor), waitBurst,
                      SoulPresentation::WaitSpiritualPowerToDamageShowing(pVisitor), bolts.Show(), showSouls,
                      ConvertPresentation::WaitConvertTask(pVisitor), SoulPresentation::WaitSoulTask(pVisitor),
                      bolts.Enhance(mVisitor), OrEmpty(pVisitor.ThunderboltCounterTrapTask),
                      BattlePresentation::WaitPredatorHeal(pVisitor, predatorHeal, 0),
                      R::Parallel({bolts.burst.Release, bolts.Fly(mVisitor.TurnCount)})});
  });
  return R::Parallel({mVisitor.HasSkillDamage() ? R::Empty() : BattlePresentation::ShowUI(), attack, strike});
}

}  // namespace WedgePresentation

namespace PoisonPresentation {

// During a clock bomb this returns the whole poison sequence to be played. Otherwise it registers
// the parts with the presentation visitor and returns an empty routine.
Routine2Ptr RegisterPoisonTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor,
                               const SkillList& skills) {
  const DmgType kind = mVisitor.IsClockBombTraverse ? DmgType::CLOCKBOMB_POISON : DmgType::POISON;
  Volley poison{Numbers::CreateSkillDisplays(SkillDisplayType::SINGLE, skills, mVisitor)};
  // If there is no attack display this stays null, and Volley leaves it out.
  if (mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_POISON)) poison.attack = pVisitor.ATKDisp;
  const Routine2Ptr showSouls = SoulPresentation::ShowSoulUserDamagePresentation(pVisitor, DmgType::POISON);
  poison.souls = SoulPresentation::TakeSkillDisplays(pVisitor, DmgType::POISON);
  poison.burst = BurstOfBomb(mVisitor, BurstType::POISON);
  // Ends with the waits for conversions and souls, because the main part that follows enhances and
  // may change their numbers.
  const Routine2Ptr begin =
      R::Serial({WaitBurst(mVisitor), SoulPresentation::WaitSpiritualPowerToDamageShowing(pVisitor), poison.Show(),
                 showSouls, ConvertPresentation::WaitConvertTask(pVisitor), SoulPresentation::WaitSoulTask(pVisitor)});
  const auto [main, end] = PoisonOutcome(mVisitor, poison, kind);
  if (mVisitor.IsClockBombTraverse) {
    // A clock bomb brings its own answers along, while ordinary poison gets them from
    // RegisterPoisonCounterTask.
    const CounterRoutines answers =
        CounterPresentation::IndependentPresentation(rVisitor, mVisitor, pVisitor, AntiDamageInterest::Poison, kind);
    return R::Parallel({BattlePresentation::FireClockView(mVisitor, skills),
                        R::Serial({begin, main, answers.Traps, end, answers.Counters})});
  }
  // Registered apart, so parts of skills, auras and traps can be joined stage by stage.
  pVisitor.AddPoisonBeginTask(begin);
  pVisitor.AddPoisonTask(main);
  pVisitor.AddPoisonEndTask(end);
  return R::Empty();
}

// Auras bring neither souls nor a converted attack nor a burst, and they count as ordinary poison
// even during a clock bomb.
void RegisterPoisonAuraTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& auras) {
  const Volley poison{Numbers::CreateAuraDisplays(SkillDisplayType::BACKSTAGE, auras, mVisitor, true)};
  const auto [main, end] = PoisonOutcome(mVisitor, poison, DmgType::POISON);
  pVisitor.AddPoisonBeginTask(poison.Show());
  pVisitor.AddPoisonTask(main);
  pVisitor.AddPoisonEndTask(end);
}

// Lets the marks of the given skills grow, all in parallel.
void RegisterDeadlyPoisonTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& poison) {
  const Routine2Ptr growth = ParallelOver(poison, [&](const SkillPtr& skill) {
    // Auras have no mark of their own here, and a dead piece's mark does not grow.
    if (skill->IsAura() || mVisitor.IsDead(*skill)) return R::Empty();
    // The location is taken at the call, but the mark is looked up when the routine runs: an
    // existing one levels up, otherwise a new one is placed.
    return R::Lazy([skill, location = mVisitor.GetSkillLocation(*skill)] {
      DeadlyPoison* mark = DeadlyPoisonOf(*skill);
      return mark ? mark->LvUp() : Props::ShowMark("B_PS_DEADLY", location, skill);
    });
  });
  pVisitor.AddDeadlyPoisonTask(growth->EndTime(0.1f));
}

void RegisterPoisonCounterTask(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor) {
  // Poison that heals does no damage, so there is nothing to counter.
  if (mVisitor.ReqUndeadHealByPoison()) return;
  const CounterRoutines answers = CounterPresentation::IndependentPresentation(
      rVisitor, mVisitor, pVisitor, AntiDamageInterest::Poison, DmgType::POISON);
  // Traps and counters are registered apart, as the damage falls between them.
  pVisitor.AddPoisonTrapTask(answers.Traps);
  pVisitor.AddPoisonCounterTask(answers.Counters);
}

// Sets the level without waiting for the pulse; a skill without a mark is ignored.
void DeadlyPoisonLvUpImmediately(const Skill& skill, int level) {
  if (DeadlyPoison* mark = DeadlyPoisonOf(skill)) mark->LvUpImmediately(level);
}

void DeadlyPoisonLvUpImmediately(const Skill& skill, const ModelVisitor& mVisitor) {
  // The level is one above the cumulative count: 0 gives level 1, and 2 gives level 3.
  DeadlyPoisonLvUpImmediately(skill,
                              mVisitor.Registries.CumulativeDamageRegistory.GetCumulativeDamage(skill.UqId()) + 1);
}

}  // namespace PoisonPresentation

Routine2Ptr DeadlyPoison::LvUp() {
  // While an earlier rise is still running, another call does nothing, so the level does not go up
  // twice.
  if (const Routine2Ptr running = lvUp_.lock(); running && !running->IsEmpty()) return R::Empty();
  // The mark may be gone before the waits are over, so the steps below hold a handle and test it.
  const Handle<DeadlyPoison> self = this;
  const Routine2Ptr bubble = R::Func([self] {
    // A vanished mark gets no bubble, but the sound is played all the same.
    if (self && self->Location) Props::PlayPooled(PoolId::DeadlyUpdatePool, *self->Location, 2.5f, {0, 2, 0});
    AudioManager::PlayAudioEvent(SE::POISON);
  });
  // Waits for the common pulse, plays the bubble and changes the look 1.4 s later. The level is
  // read at that moment, so one set in between is built upon.
  const Routine2Ptr routine = R::Serial({WaitDeadlyLvupTiming(), bubble, R::Wait(1.4f), R::Func([self] {
                                           if (self && self->IsActiveAndEnabled())
                                             self->LvUpImmediately(self->level_ + 1);
                                         })});
  lvUp_ = routine;
  return routine;
}

void DeadlyPoison::LvUpImmediately(int newLevel) {
  // Stored without a limit; ResetByLevel limits the look alone.
  level_ = newLevel;
  ResetByLevel();
}

void DeadlyPoison::ResetByLevel() {
  struct Look {
    float size;
    std::uint32_t glow;
  };
  // One row for each of the levels 1 to 5. The clamp below relies on there being five.
  static constexpr Look LOOKS[] = {
      {0.9f, 0x5E1EAD}, {0.9f, 0xD672F9}, {0.9f, 0xF972BD}, {1, 0xF972BD}, {1.2f, 0xF97280}};
  // Level 0 and level 1 both use index 0, level 3 uses 2, and level 9 stays at 4.
  const int index = std::clamp(level_, 1, 5) - 1;
  SceneObject* icon = Object().Find("Icon_PS_DEADLY");
  if (!icon) return;
  icon->transform.SetLocalScale(Vector3::One() * LOOKS[index].size);
  // The index of the look also selects the frame of the symbol, so its sheet must follow the same
  // order.
  if (auto* symbol = icon->GetComponent<ParticleSystem>()) symbol->sheetFrame = index;
  if (SceneObject* glow = icon->Find("Glow_PS_DEADLY"))
    glow->GetOrAddComponent<ParticleSystem>().startColor = Color::FromHex(LOOKS[index].glow);
}

namespace FireWallPresentation {

// Takes a snapshot of the heat on the board, compares it with the last one for the sound and hands
// it to the cells.
Routine2Ptr Presentation(const GameBoardModel& board, bool resume) {
  // Without a running game BLACK stands in as the player's region.
  const Region players = CurrentScene().Game ? CurrentScene().Game->PlayersRegion() : Region::BLACK;
  std::map<int, Heat> cells;
  for (const GameBoardCellModel& cell : board.AllCells()) {
    if (!cell.IsHole())
      cells[cell.Location().Index()] = {cell.HeatRate(players), cell.HeatRate(BattleUtils::Invert(players))};
  }
  bool isHotter = false;
  // Stores the new snapshot and walks through the old one in a single step. A cell missing from
  // the old one is not compared, so the first call after ClearAll plays no sound.
  for (const auto& [index, before] : std::exchange(StageState<Flames>().cells, cells)) {
    const auto now = cells.find(index);
    // A rise on one side is enough, even if the other side cools down in the same cell.
    isHotter |= now != cells.end() && (now->second.self > before.self || now->second.enemy > before.enemy);
  }
  return R::Serial({Props::Sound(SE::FIRE_WALL, isHotter), R::Lazy([cells, resume] {
                      // Cells without heat are passed on as well, so a cell whose fire went out
                      // also learns its new state.
                      return ParallelOver(cells, [&](const auto& entry) {
                        GameBoardCellView* cell = Props::Cell(Location::At(entry.first));
                        return cell ? cell->FireWallEffect(entry.second.self, entry.second.enemy, resume) : R::Empty();
                      });
                    })});
}

// Gathers the fire walls, the skills of the later step and a converted attack in one volley, so
// they share one flight and one set of answers.
Routine2Ptr FireWall_ToEnemy(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor) {
  Volley fire{Numbers::CreateFireWallDisplay(rVisitor.Invoked_9E, mVisitor)};
  fire.Add(Numbers::CreateAuraAndSkillDisplays(rVisitor.Invoked(Step::S9G), mVisitor));
  // Depends on the flag of the routing visitor, not on the conversion registry as with poison and
  // thunderbolts.
  if (rVisitor.Invoked_9E_HasFireWallConvertion) fire.attack = pVisitor.ATKDisp;
  fire.burst = BurstOfBomb(mVisitor, BurstType::FIRE_WALL);
  const DmgType kind =
      mVisitor.IsClockBombTraverse ? ToClockBomb(DmgType::FIRE_WALL_TO_ENEMY) : DmgType::FIRE_WALL_TO_ENEMY;
  const CounterRoutines answers = AnswersToFire(mVisitor, rVisitor, pVisitor, kind, SkillTarget::ENEMY);
  // Traps come before the flight and counters after it. The barrier bursts together with the
  // flying numbers, once an earlier burst is over.
  return R::Serial({WaitBurst(mVisitor), fire.Show(), ConvertPresentation::WaitConvertTask(pVisitor),
                    fire.Enhance(mVisitor), answers.Traps,
                    R::Parallel({fire.burst.Release, fire.Fly(mVisitor.TurnCount)}), answers.Counters});
}

// The simpler case: no burst, no converted attack and no separate kind for clock bombs. The burnt
// side is SELF.
Routine2Ptr FireWall_ToSelf(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor) {
  const Volley fire{Numbers::CreateFireWallDisplay(rVisitor.Invoked_9I, mVisitor)};
  const CounterRoutines answers =
      AnswersToFire(mVisitor, rVisitor, pVisitor, DmgType::FIRE_WALL_TO_SELF, SkillTarget::SELF);
  return R::Serial(
      {fire.Show(), fire.Enhance(mVisitor), answers.Traps, fire.Fly(mVisitor.TurnCount), answers.Counters});
}

void ClearAll() {
  if (const GameBoardView* board = GameBoardView::Instance()) {
    // The cells give back their effects before the pools are emptied, so none keeps an effect that
    // the pool may hand out again. Without a board view just the pools are reset.
    for (GameBoardCellView* cell : board->AllCells()) cell->FireWallEffect_ReturnToPool();
  }
  BattleObjectPool::FireWallBluePool().ReturnAll();
  BattleObjectPool::FireWallRedPool().ReturnAll();
  // Forgetting the heat makes the next Presentation start without a comparison.
  StageState<Flames>() = {};
}

}  // namespace FireWallPresentation

}  // namespace game
